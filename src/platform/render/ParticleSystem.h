#pragma once

#include "platform/scene/Component.h"

namespace brigade
{

/// The particles of an effect.
class ParticleSystem : public Component
{
public:
    int ParticleCount() const { return mParticleCount; }

    /// Adds particles at once.
    void Emit(int count) { mParticleCount += count; }

    /// Takes away all particles of this system, not of those below it.
    void Clear() { mParticleCount = 0; }

private:
    int mParticleCount = 0;
};

} // namespace brigade

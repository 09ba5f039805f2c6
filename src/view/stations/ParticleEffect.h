#pragma once

#include "platform/render/ParticleSystem.h"
#include "view/base/PooledObject.h"

namespace brigade
{

/// A pooled effect that waits under a node of a model, and plays its particles when asked. An empty one does nothing.
class ParticleEffect
{
public:
    ParticleEffect() = default;
    ParticleEffect(int resId, Transform* parent) : mInstance(resId, parent)
    {
        if (!mInstance)
            return;
        const auto systems = mInstance->GetComponentsInChildren<ParticleSystem>(true);
        mParticles = systems.empty() ? nullptr : systems.front();
    }

    void Play() const
    {
        if (mParticles)
            mParticles->Play();
    }

private:
    PooledObject mInstance;
    Handle<ParticleSystem> mParticles;
};

} // namespace brigade

#pragma once

#include "platform/scene/Component.h"

namespace brigade
{

/// The ears of the scene: without one nothing is heard.
class AudioListener : public Component
{
public:
    static bool HasActiveListener() { return sListening > 0; }

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    static inline int sListening = 0;
};

} // namespace brigade

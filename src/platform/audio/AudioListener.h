#pragma once

#include "platform/scene/Component.h"

namespace brigade
{

/// The scene's listener: without an active one nothing is heard.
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

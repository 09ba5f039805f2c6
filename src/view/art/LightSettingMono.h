#pragma once

#include "framework/device/GraphicSettings.h"
#include "platform/render/Light.h"

namespace brigade
{

/// Gives the object's light the shadows of the graphics setting.
class LightSettingMono final : public Component
{
protected:
    void Awake() override
    {
        if (auto* const light = GetComponent<Light>())
            light->shadows = static_cast<LightShadows>(GraphicSettings::GetLightShadows());
    }
};

} // namespace brigade

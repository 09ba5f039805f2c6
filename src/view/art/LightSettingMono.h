#pragma once

#include "framework/device/GraphicSettings.h"
#include "platform/render/Light.h"

namespace brigade
{

/// Gives the object's light the shadows of the graphics setting; until there is one, the light keeps its own.
class LightSettingMono final : public Component
{
protected:
    void Awake() override
    {
        auto* const light = GetComponent<Light>();
        if (light && GraphicSettings::PB_GraphicsSetting())
            light->shadows = static_cast<LightShadows>(GraphicSettings::GetLightShadows());
    }
};

} // namespace brigade

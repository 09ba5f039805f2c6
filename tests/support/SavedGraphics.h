#pragma once

#include "framework/device/GraphicSettings.h"
#include "platform/device/Application.h"
#include "support/SavedValue.h"

namespace brigade
{

/// Takes the graphics levels back that a test applies.
class SavedGraphics
{
public:
    ~SavedGraphics() { GraphicSettings::Clear(); }

private:
    const SavedValue<int> mSettings[4]{SavedValue(Application::qualityLevel), SavedValue(Application::maxRenderWidth),
                                       SavedValue(Application::maxShaderLod), SavedValue(Application::maxSounds)};
};

} // namespace brigade

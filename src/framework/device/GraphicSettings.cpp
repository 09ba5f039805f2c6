/*
 * Looks up the settings row of a graphics level by the level's name, keeps a copy of it and pushes
 * its values into the application's global limits. The other methods answer from that copy or from
 * the stored level. Clear resets only these two and leaves the limits as they were.
 */
#include "framework/device/GraphicSettings.h"

#include "config/DataManager.h"
#include "core/Console.h"
#include "core/TypeName.h"
#include "framework/ports/ScreenshotCache.h"
#include "platform/animation/MotionBone.h"
#include "platform/device/Application.h"
#include "platform/scene/Blueprint.h"

#include "common.pb.h"

#include <optional>

namespace brigade
{

namespace
{

/// A copy, so that the tables can be read anew.
std::optional<RES::PB_GraphicsSetting> sSettings;

/// The widest picture of a level. It holds for any size of the window, which the player may change at any time.
int MaxRenderWidth(const RES::PB_GraphicsSetting& settings)
{
    const bool hasWidthOfWindow = settings.screen_resolution_rate() >= 1;
    return hasWidthOfWindow ? 0 : settings.screen_resolution();
}

} // namespace

const RES::PB_GraphicsSetting* GraphicSettings::PB_GraphicsSetting()
{
    // The pointer leads into sSettings: a later refresh overwrites what it shows, and after Clear
    // it must not be used.
    return sSettings ? &*sSettings : nullptr;
}

void GraphicSettings::RefreshGraphicsQuality(RES::GraphicLevel level)
{
    const std::string& name = RES::GraphicLevel_Name(level);
    Console::Write(LogLevel::Info, name);
    const auto* settings = DataManager::Instance()->Get<RES::PB_GraphicsSetting>(name);
    // A level without a row returns before anything changes, so the previous level and its
    // settings stay in force together.
    if (!settings)
        return;
    sLevel = level;
    sSettings = *settings;

    Application::qualityLevel = settings->quality();
    Application::maxRenderWidth = MaxRenderWidth(*settings);
    Application::maxShaderLod = settings->maxshaderlod();
    if (level == RES::Low)
        ScreenshotCache::Instance().ClearScreenshot();
    Application::maxSounds = settings->maxnumofplayingaudio();
}

void GraphicSettings::Clear()
{
    sLevel = {};
    sSettings.reset();
}

int GraphicSettings::GetLightShadows()
{
    return sSettings ? sSettings->lightshadows() : 0;
}

void GraphicSettings::CheckMotionBones(const std::string& path, Blueprint& model)
{
    if (sLevel != RES::Low || !(path.empty() || path.starts_with("Character/")))
        return;
    model.Disable(TypeName<MotionBone>());
    model.Disable(TypeName<MotionBoneCollider>());
}

} // namespace brigade

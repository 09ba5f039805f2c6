/*
 * Answers what a setting is, asking the scripts with the stored preferences as fallback, and hands
 * changes to the code that carries them out. It also grades the device: CheckDeviceQuality times
 * some arithmetic, and repeats this on later calls until a configured number of checks is reached.
 * The count, the last level and the level of each check are kept in the preferences, so the
 * grading carries on across starts.
 */
#include "frontend/settings/SettingManager.h"

#include "config/DataManager.h"
#include "framework/device/GraphicSettings.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/scene/UtilsTime.h"
#include "framework/ui/ShortName.h"
#include "frontend/lua/LuaManager.h"
#include "frontend/settings/LocalizationManager.h"
#include "platform/device/Application.h"
#include "platform/device/Device.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"

#include <cmath>

#include "common.pb.h"

namespace brigade
{

namespace
{

constexpr const char* LastLevelKey = "T_KEY_check_device_quality";
constexpr const char* CheckCountKey = "T_KEY_check_device_quality_num";

/// The key of the level that one check found; they count from 1.
std::string LevelKeyOf(int check)
{
    // The key of the count doubles as a prefix: check 2 is stored under
    // "T_KEY_check_device_quality_num2".
    return CheckCountKey + std::to_string(check);
}

std::string QualityString(int level)
{
    // Numbers other than the three named levels come out as "max".
    return level == RES::Low ? "low" : level == RES::Middle ? "middle" : level == RES::High ? "high" : "max";
}

int QualityOption(RES::CommonOptionType option)
{
    const auto* const row = DataManager::Instance()->Get<RES::PB_CommonOption>(option);
    // A missing or empty option counts as 0: as the total it means no checks, and as the loop
    // count no arithmetic.
    return row && row->value_size() > 0 ? row->value(0) : 0;
}

/// The seconds that a fixed amount of arithmetic takes.
float TimeArithmetic()
{
    const int count = QualityOption(RES::COMMON_QUALITY_TEST_COUNT);
    UtilsTime::Start("CheckDeviceQuality");
    // Volatile, or the compiler would remove the loop.
    volatile float exponent = 90;
    for (int i = 0; i < count; ++i)
        [[maybe_unused]] volatile float result = std::exp(exponent);
    return UtilsTime::Stop("CheckDeviceQuality");
}

RES::GraphicLevel GradeDevice(float seconds)
{
    // A row for the model overrules the measured time. Its absence is only a warning, since the
    // time can decide instead.
    if (const auto* const row =
            DataManager::Instance()->Get<RES::PB_Device>(Device::Current().model, Missing::IsWarning))
        return row->level();
    // The options are in ten-thousandths of a second. With 500 for high and 1500 for low, 0.04 s
    // is High, 0.05 s is already Middle and 0.2 s is Low.
    if (seconds < static_cast<float>(QualityOption(RES::COMMON_QUALITY_TEST_HIGH)) / 10000)
        return RES::High;
    return seconds <= static_cast<float>(QualityOption(RES::COMMON_QUALITY_TEST_LOW)) / 10000 ? RES::Middle : RES::Low;
}

void ReportFirstGrade(RES::GraphicLevel level, float seconds)
{
    // Both services get the same two values, but monitoring takes the level's name and the time as
    // text, and analytics takes numbers.
    APMManager& monitoring = *APMManager::Instance();
    monitoring.RUMStartParam();
    monitoring.RUMAddParam("level", RES::GraphicLevel_Name(level));
    monitoring.RUMAddParam("dt", fmt::format("{}", seconds));
    monitoring.RUM("DEVICE_GRAPHIC_LEVEL_EVENT");

    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartParam();
    analytics.AddParam("level", static_cast<int>(level));
    analytics.AddParam("dt", seconds);
    analytics.LogAppEvent("device_graphic_level");
}

void ReportDifferingGrades(int checks)
{
    const int first = PlayerprefsManager::GetInt(LevelKeyOf(1), 0);
    // Compares each later check with the first and stops at the first difference, so the levels of
    // one device raise at most one event per call.
    for (int check = 2; check <= checks; ++check)
        if (PlayerprefsManager::GetInt(LevelKeyOf(check), 0) != first)
            return DataStatManager::Instance()->LogAppEventWithStart("CHECK_DEVICE_QUALITY_INCONSISTENT");
}

} // namespace

int SettingManager::GetSettingInt(RES::SettingItemType type)
{
    // Passed on as a function, so the preferences are read only if it is called. A language that
    // was never stored follows the device; other settings start at 0.
    const auto stored = [type]
    {
        const int fallback =
            type == RES::SETTING_ITEM_TYPE_Language ? LocalizationManager::SysLanguageMapping(DeviceLanguage()) : 0;
        return PlayerprefsManager::GetInt(GetKey(type), fallback);
    };
    return LuaManager::Instance()->GetSettingSystemValue.CallOr(stored, type);
}

std::string SettingManager::GetKey(RES::SettingItemType type)
{
    const auto* const value = RES::SettingItemType_descriptor()->FindValueByNumber(type);
    // A number that the enum does not define still gets a key of its own, such as "Setting_99".
    return "Setting_" + (value ? ShortName(*value) : std::to_string(type));
}

int SettingManager::GetFrameTarget(bool isGamePlay)
{
    // Power saving counts only outside play: with both settings on, the target is 60 in play and
    // 30 elsewhere.
    const bool isHigh = GetSettingBool(RES::SETTING_ITEM_TYPE_FrameRate) &&
                        (isGamePlay || !GetSettingBool(RES::SETTING_ITEM_TYPE_SavePowerMode));
    return isHigh ? 60 : 30;
}

void SettingManager::ChangeFrameRate(int rate)
{
    Application::targetFrameRate = rate;
}

void SettingManager::SetGraphicsQuality(RES::GraphicLevel level)
{
    GraphicSettings::RefreshGraphicsQuality(level);
}

void SettingManager::ChangeLanguage(RES::LanguageType type)
{
    // Does not store the setting. The font is chosen by the setting and not by this argument, so
    // the new value must be stored before the call.
    LocalizationManager::Instance()->ChangeLanguage(type);
}

std::string SettingManager::GetDeviceQualityString()
{
    return QualityString(sDeviceGraphicLevel);
}

std::string SettingManager::GetGraphicsQualityString()
{
    return QualityString(GetSettingInt(RES::SETTING_ITEM_TYPE_GraphicQuality));
}

void SettingManager::CheckDeviceQuality()
{
    const int done = PlayerprefsManager::GetInt(CheckCountKey, 0);
    const int total = QualityOption(RES::COMMON_QUALITY_TEST_TOTAL_COUNT);
    // With a total of 3, the first three calls measure and later ones take the level of the last
    // check.
    if (done >= total)
    {
        sDeviceGraphicLevel = PlayerprefsManager::GetInt(LastLevelKey, 0);
        return;
    }

    const float seconds = TimeArithmetic();
    const RES::GraphicLevel level = GradeDevice(seconds);
    sDeviceGraphicLevel = level;
    PlayerprefsManager::SetInt(LastLevelKey, level);
    PlayerprefsManager::SetInt(CheckCountKey, done + 1);
    // Must precede the comparison below, which reads this level back from the preferences.
    PlayerprefsManager::SetInt(LevelKeyOf(done + 1), level);

    // With a total of 1 only the first report is made, as there is nothing to compare.
    if (done == 0)
        ReportFirstGrade(level, seconds);
    else if (done + 1 == total)
        ReportDifferingGrades(total);
}

} // namespace brigade

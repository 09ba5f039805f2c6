#pragma once

#include <string>

namespace RES
{
enum GraphicLevel : int;
enum LanguageType : int;
enum SettingItemType : int;
} // namespace RES

namespace brigade
{

/// Reads the player's settings, which the scripts own, and grades the device on the first starts of an installation.
class SettingManager
{
public:
    /// The scripts' answer; without one, or when they fail, the device's preference.
    static int GetSettingInt(RES::SettingItemType type);
    static bool GetSettingBool(RES::SettingItemType type) { return GetSettingInt(type) != 0; }

    /// Floats are stored in thousandths.
    static float GetSettingFloat(RES::SettingItemType type) { return static_cast<float>(GetSettingInt(type)) / 1000; }

    /// The setting's key among the preferences.
    static std::string GetKey(RES::SettingItemType type);

    /// 60 or 30; saving power never slows a battle down.
    static int GetFrameTarget(bool isGamePlay);

    static void ChangeFrameRate(int rate);
    static void SetGraphicsQuality(RES::GraphicLevel level);
    static void ChangeLanguage(RES::LanguageType type);

    /// The device's GraphicLevel; -1 before CheckDeviceQuality.
    static int GetDeviceGraphicLevel() { return sDeviceGraphicLevel; }

    /// "low", "middle", "high" or "max": of the device, and of the setting.
    static std::string GetDeviceQualityString();
    static std::string GetGraphicsQualityString();

    /// Grades the device, or takes the stored grade once it has been graded often enough.
    static void CheckDeviceQuality();

private:
    static inline int sDeviceGraphicLevel = -1;
};

} // namespace brigade

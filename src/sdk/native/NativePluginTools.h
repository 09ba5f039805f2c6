#pragma once

#include "platform/device/AndroidObject.h"
#include "sdk/records/SdkValue.h"

namespace brigade
{

/// Device services of the native plugin-tools object.
class NativePluginTools
{
public:
    /// Shows a native message box.
    static void ShowDialog(const std::string& title, const std::string& message);

    /// In bytes.
    static int64_t FreeDiskSize();
    static int64_t MemoryUsage();
    static int64_t MemoryAvailable();

    static void CopyToClipboard(const std::string& text);
    static std::string PasteFromClipboard();
    static bool IsNotchScreen();

    /// Android leaves its status bar as it is.
    static void TryHideStatusBar(bool /*hidden*/) {}

    /// Answers whether the screen has a notch.
    static bool StatusBarHidden(bool hidden);

    /// Opens the system's share sheet.
    static void SystemShare(const std::string& text, const std::string& url,
                            const std::optional<AndroidObject::Bytes>& image);

    static void Restart();

    /// Files inside the application's package.
    static bool AssetFileExist(const std::string& srcPath);
    static void CopyAssetsFile(const std::string& srcFile, const std::string& destFile);

    static int GetNetState();

    /// In percent; 100 when it is not known.
    static float GetBatteryLevel();

    static bool CheckAppExist(const std::string& packageName);
    static std::string GetCPUInfo();

    /// The device's unique id, never its IMEI.
    static std::string GetPhoneIdentifier(bool readImei);
    static int GetIOSDeviceGeneration() { return 0; }

    /// The digest as 32 lowercase hexadecimal digits.
    static std::string MD5(std::string_view text);

    /// Releases the native object; the next call makes a new one.
    static void Shutdown() { sTools.reset(); }

private:
    static AndroidObject& Tools();

    /// Calls a method whose first argument is the activity.
    template <class Result = std::monostate, class... Arguments>
    static Result CallInActivity(std::string_view method, const Arguments&... arguments);

    static inline AndroidObject::Pointer sTools;
};

} // namespace brigade

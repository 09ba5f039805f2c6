/*
 * Turns device requests into calls, by method name, on one shared native object. Tools creates
 * that object on first use and every later call reuses it until Shutdown drops it. CallInActivity
 * serves the methods that take the activity as their first argument; the others go to Tools
 * directly. A few answers are tidied here before they are returned, and GetPhoneIdentifier and MD5
 * do without the native object.
 */
#include "sdk/native/NativePluginTools.h"

#include "platform/device/AndroidHost.h"
#include "platform/device/Device.h"
#include "platform/io/Digest.h"
#include "sdk/native/DesktopTools.h"
#include "sdk/native/NativeNames.h"

#include <fmt/format.h>

namespace brigade
{

AndroidObject& NativePluginTools::Tools()
{
    // The host is asked first. If it yields no object, DesktopTools fills the same pointer, so the
    // dereference below has a target.
    if (!sTools)
        sTools = AndroidHost::Instance().NewObject(NativeClass::PluginTools);
    if (!sTools)
        sTools = std::make_shared<DesktopTools>();
    return *sTools;
}

template <class Result, class... Arguments>
Result NativePluginTools::CallInActivity(std::string_view method, const Arguments&... arguments)
{
    return Tools().Call<Result>(method, AndroidHost::Instance().Activity(), arguments...);
}

void NativePluginTools::ShowDialog(const std::string& title, const std::string& message)
{
    CallInActivity(ToolsMethod::ShowMessageBox, title, message);
}

int64_t NativePluginTools::FreeDiskSize()
{
    return Tools().Call<int64_t>(ToolsMethod::GetFreeDiskSpace);
}

int64_t NativePluginTools::MemoryUsage()
{
    return CallInActivity<int64_t>(ToolsMethod::GetMemorySize);
}

int64_t NativePluginTools::MemoryAvailable()
{
    return CallInActivity<int64_t>(ToolsMethod::GetMemoryAvailable);
}

void NativePluginTools::CopyToClipboard(const std::string& text)
{
    CallInActivity<bool>(ToolsMethod::CopyToClipboard, text);
}

std::string NativePluginTools::PasteFromClipboard()
{
    return CallInActivity<std::string>(ToolsMethod::PasteFromClipboard);
}

bool NativePluginTools::IsNotchScreen()
{
    return CallInActivity<bool>(ToolsMethod::HasNotchInScreen);
}

bool NativePluginTools::StatusBarHidden(bool hidden)
{
    // The answer comes from the notch query alone and does not depend on hidden.
    TryHideStatusBar(hidden);
    return IsNotchScreen();
}

void NativePluginTools::SystemShare(const std::string& text, const std::string& url,
                                    const std::optional<AndroidObject::Bytes>& image)
{
    const SdkValue content = MakeSdkMap({{"text", text}, {"url", url}});
    // Text and link travel as one JSON object. The image goes as its bytes followed by their
    // count; without one, an empty Value and 0 keep the argument count the same.
    CallInActivity(ToolsMethod::ShareBySystem, content.ToJson(),
                   image ? AndroidObject::Value(*image) : AndroidObject::Value(),
                   image ? static_cast<int>(image->size()) : 0);
}

void NativePluginTools::Restart()
{
    CallInActivity(ToolsMethod::RestartApp);
}

bool NativePluginTools::AssetFileExist(const std::string& srcPath)
{
    return CallInActivity<bool>(ToolsMethod::CheckAssetsFileExist, srcPath);
}

void NativePluginTools::CopyAssetsFile(const std::string& srcFile, const std::string& destFile)
{
    // With either path empty the native side is not called at all.
    if (!srcFile.empty() && !destFile.empty())
        CallInActivity(ToolsMethod::CopyAssetsFile, srcFile, destFile);
}

int NativePluginTools::GetNetState()
{
    return CallInActivity<int>(ToolsMethod::GetNetState);
}

float NativePluginTools::GetBatteryLevel()
{
    // The last character is the unit.
    const std::string level = Tools().Call<std::string>(ToolsMethod::GetBatteryLevel);
    // "85%" becomes "85" and then 85. An empty answer also ends at 100: size() - 1 wraps to the
    // largest size_t, substr clamps it, and the empty text parses to nothing.
    return static_cast<float>(SdkValue(level.substr(0, level.size() - 1)).ToDouble().value_or(100));
}

bool NativePluginTools::CheckAppExist(const std::string& packageName)
{
    return CallInActivity<bool>(ToolsMethod::AppIsInstall, packageName);
}

std::string NativePluginTools::GetCPUInfo()
{
    const std::string info = Tools().Call<std::string>(ToolsMethod::GetCpuInfo);
    // Drops a single leading space; further ones stay.
    return info.starts_with(' ') ? info.substr(1) : info;
}

std::string NativePluginTools::GetPhoneIdentifier(bool /*readImei*/)
{
    return Device::Current().uniqueId;
}

std::string NativePluginTools::MD5(std::string_view text)
{
    // The format applies to each byte, and its zero padding keeps two digits for small ones: 0x0a
    // gives "0a", not "a".
    return fmt::format("{:02x}", fmt::join(Digest::Of(text), ""));
}

} // namespace brigade

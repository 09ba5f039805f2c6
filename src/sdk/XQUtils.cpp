/*
 * Small helpers for the SDK: the wall clock in milliseconds, a description of the device as a
 * nested map, gzip in both directions, and deletion of files. They keep no state of their own and
 * can be called in any order.
 */
#include "sdk/XQUtils.h"

#include "platform/device/Device.h"
#include "platform/io/Zip.h"
#include "sdk/native/NativePluginTools.h"

#include <fmt/core.h>

#include <chrono>
#include <filesystem>

namespace brigade
{

int64_t XQUtils::Timestamp()
{
    // This is the system's wall clock, which can be set back while the client runs, so a
    // difference between two stamps may be negative.
    return std::chrono::floor<std::chrono::milliseconds>(std::chrono::system_clock::now().time_since_epoch()).count();
}

SdkMap XQUtils::DeviceExtAttrs()
{
    const Device& device = Device::Current();
    const BatteryState battery = Device::Battery();

    // OpenGL ES 3.0 guarantees every feature that is asked about, and tells no PCI ids.
    const bool hasGraphics = !device.graphicsVersion.empty();
    // The short keys are part of the data that is sent. An empty graphics version stands for no
    // graphics: "gdt" becomes "Null", "ns" becomes "None" and the flags taken from hasGraphics
    // turn false. The screen is written as width*height, so 1920 by 1080 gives "1920*1080".
    const SdkMap facts = MakeSdkMap({{"gdid", 0},
                                     {"gdname", device.graphicsName},
                                     {"gdt", hasGraphics ? "OpenGLES3" : "Null"},
                                     {"gdv", device.graphicsVendor},
                                     {"gdvid", 0},
                                     {"gdver", device.graphicsVersion},
                                     {"gms", device.graphicsMemory},
                                     {"gmt", false},
                                     {"gsl", device.graphicsShaderLevel},
                                     {"mts", device.maxTextureSize},
                                     {"ns", hasGraphics ? "Full" : "None"},
                                     {"pc", device.processorCount},
                                     {"pf", device.processorFrequency},
                                     {"pt", device.processorType},
                                     {"sif", hasGraphics},
                                     {"si", hasGraphics},
                                     {"srsds", hasGraphics},
                                     {"srt", hasGraphics},
                                     {"ss", hasGraphics},
                                     {"sms", device.systemMemory},
                                     {"fms", NativePluginTools::FreeDiskSize()},
                                     {"bl", battery.level},
                                     {"bs", battery.status},
                                     {"dm", device.model},
                                     {"wh", fmt::format("{}*{}", device.screenWidth, device.screenHeight)}});
    // The facts sit one level down, under the single key "device".
    return MakeSdkMap({{"device", facts}});
}

std::string XQUtils::GZip(std::string_view data)
{
    return Gzip::Compress(data);
}

std::optional<std::string> XQUtils::DeGZip(std::string_view data)
{
    try
    {
        // Only std::runtime_error and what derives from it turn into nothing. Other exceptions,
        // such as std::bad_alloc, reach the caller.
        return Gzip::Decompress(data);
    }
    catch (const std::runtime_error&)
    {
        return std::nullopt;
    }
}

void XQFileUtils::Delete(const std::string& path)
{
    // A symbolic link is removed itself, not what it points to. A failure of the file system
    // throws std::filesystem::filesystem_error.
    std::filesystem::remove_all(path);
}

} // namespace brigade

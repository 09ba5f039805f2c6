/*
 * Answers questions about the device: the notch inset, a JSON description, the kind of network and
 * the memory in use. The inset comes from a configured row for the model or, without one, from the
 * screen's size. CheckNotch and CheckNotchBG then apply it to UI rectangles in opposite
 * directions.
 */
#include "framework/device/Platform.h"

#include "config/DataManager.h"
#include "framework/ports/SdkProperties.h"
#include "framework/scene/UtilsTime.h"
#include "platform/device/AndroidHost.h"
#include "platform/device/AndroidObject.h"
#include "platform/device/Device.h"
#include "platform/io/Json.h"
#include "platform/scene/RectTransform.h"
#include "platform/scene/SceneObject.h"

#include "common.pb.h"

namespace brigade
{

float Platform::SaftArea()
{
    // Worked out on the first call and kept for the rest of the process, so a table row that is
    // loaded later has no effect.
    static const float inset = SaftAreaOf(Device::Current());
    return inset;
}

float Platform::SaftAreaOf(const Device& device)
{
    // A row decides alone, even when it says that there is no notch; the screen's size counts only
    // for models without one.
    if (const auto* row = DataManager::Instance()->Get<RES::PB_DeviceNotch>(device.model, Missing::IsWarning))
        return row->notch() ? row->saft_area() : 0;

    if (device.screenWidth == 2436 && device.screenHeight == 1125)
        return 58.67f;
    // The limit is about 2.07: a 2400 x 1080 screen has 2.22 and gets 62.5, a 1920 x 1080 one has
    // 1.78 and gets 0. The check above must come first, because 2436 x 1125 has 2.17 and would
    // pass here too.
    constexpr float LongScreen = 2240.0f / 1080;
    const float ratio = static_cast<float>(device.screenWidth) / static_cast<float>(device.screenHeight);
    return ratio >= LongScreen ? 62.5f : 0;
}

void Platform::CheckNotch(const SceneObject& object)
{
    auto* const rectangle = dynamic_cast<RectTransform*>(&object.GetTransform());
    if (const float inset = SaftArea(); rectangle && inset > 0)
        rectangle->SetOffsets({inset, 0}, {-inset, 0});
}

void Platform::CheckNotchBG(RectTransform& background)
{
    const Vector2 inset{SaftArea(), 0};
    // With an inset of 62.5, offsets of 0 and 0 become -62.5 and 62.5. The change is relative, so
    // each further call widens the background again.
    if (inset.x > 0 && background.anchorMax.x == 1)
        background.SetOffsets(background.OffsetMin() - inset, background.OffsetMax() + inset);
}

std::string Platform::GetDeviceSystemInfo()
{
    const Device& device = Device::Current();
    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    const auto text = [&](const char* key, const std::string& value)
    {
        writer.Key(key);
        writer.String(value);
    };
    const auto number = [&](const char* key, int value)
    {
        writer.Key(key);
        writer.Int(value);
    };

    writer.StartObject();
    text("phone_type", device.model);
    text("phone_id", device.uniqueId);
    text("cpu", device.processorType + "_" + std::to_string(device.processorCount) + "_" +
                    std::to_string(device.processorFrequency));
    number("memory", device.systemMemory);
    text("opengl_render_info", device.graphicsName);
    text("opengl_render_verion", device.graphicsVersion);
    number("screen_px_width", device.screenWidth);
    number("screen_px_high", device.screenHeight);
    writer.Key("screen_px_density");
    writer.Double(device.screenDpi);
    text("network_type", GetNetwokType());
    text("network_provider", "");

    auto properties = SdkProperties::Instance().AnalyticsProperties();
    if (!properties.empty())
        properties["qvid_reg_ip"].clear();
    // A whitelist: other properties stay out of the text, and a listed one that is absent is
    // skipped.
    for (const char* key : {"app_id", "pkg_channel", "session_id", "launch_id", "qvid_reg_ip", "qvid_create_ts", "gaid",
                            "imei", "android_id", "idfa", "idfv", "os", "os_version"})
        if (const auto found = properties.find(key); found != properties.end())
            text(key, found->second);
    writer.EndObject();
    return {buffer.GetString(), buffer.GetSize()};
}

std::string Platform::GetNetwokType()
{
    return Device::Reachability() == NetworkReachability::LocalArea ? "WIFI" : "4G";
}

int Platform::GetPSS()
{
    constexpr int KilobytesInMegabyte = 1024;
    UtilsTime::Start("GetPSS");
    const int kilobytes = AndroidHost::Instance().Activity()->Call<int>("GetPSS");
    UtilsTime::Stop("GetPSS");
    return kilobytes / KilobytesInMegabyte;
}

} // namespace brigade

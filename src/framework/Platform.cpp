/*
 * Answers questions about the device from three sources: the Device record, the plugged-in
 * ClientServices and the Android activity. The description is written straight into one JSON
 * buffer, hardware first and the client's own properties after it.
 */
#include "framework/Platform.h"

#include "framework/ClientServices.h"
#include "platform/AndroidObject.h"
#include "platform/Device.h"
#include "platform/Json.h"

namespace brigade
{

std::string Platform::GetDeviceSystemInfo()
{
    const Device& device = Device::Current();
    rapidjson::StringBuffer buffer;
    JsonWriter writer(buffer);
    // Both helpers write the key and its value together, because the writer needs them in strict
    // alternation. The explicit length keeps a text whole even if it holds a null character.
    const auto text = [&](const char* key, const std::string& value)
    {
        writer.Key(key);
        writer.String(value.data(), static_cast<rapidjson::SizeType>(value.size()));
    };
    const auto number = [&](const char* key, int value)
    {
        writer.Key(key);
        writer.Int(value);
    };

    writer.StartObject();
    text("phone_type", device.model);
    text("phone_id", device.uniqueId);
    // Type, core count and frequency in one text: "ARM", 8 and 2400 give "ARM_8_2400".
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

    auto properties = ClientServices::Instance().AnalyticsProperties();
    // The index operator adds the key when it is missing, so this field is written as an empty
    // text whenever the client supplies any properties, and a value it gave is blanked.
    if (!properties.empty())
        properties["qvid_reg_ip"].clear();
    // Only these keys pass, in this order; other properties are dropped, and a missing key is left
    // out rather than written empty.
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
    // Whole-number division drops the remainder: 204799 gives 199.
    return AndroidObject::Activity()->Call<int>("GetPSS") / KilobytesInMegabyte;
}

} // namespace brigade

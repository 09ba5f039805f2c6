/*
 * Checks the device layer in two settings: on a desktop, where the platform answers for itself,
 * and with an Android activity plugged in that records each call by name. The notch tests go from
 * screen size and model table to a safe area, and from there to the offsets of a panel. The device
 * description is checked as text, since the order of its last fields matters as well as their
 * values.
 */
#include "framework/device/Platform.h"
#include "framework/device/PermissionManager.h"
#include "framework/io/GFUtils.h"
#include "framework/ports/SdkProperties.h"
#include "platform/device/AndroidHost.h"
#include "platform/device/Device.h"
#include "platform/io/Json.h"
#include "platform/scene/RectTransform.h"
#include "support/CapturedLog.h"
#include "support/PackedTables.h"
#include "support/Plugged.h"
#include "support/Scene.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

/// An Android half that notes what is asked of it.
class NotedActivity : public AndroidObject
{
public:
    Value Invoke(std::string_view method, const std::vector<Value>& arguments) override
    {
        // The argument count is noted beside the name, so a call with a wrong signature shows up
        // too.
        calls += std::string(method) + "/" + std::to_string(arguments.size()) + " ";
        if (method == "GetPSS")
            return 2047;
        if (method == "checkSelfPermission")
            return std::get<std::string>(arguments[0]) == "granted" ? 0 : -1;
        return {};
    }

    std::string calls;
};

struct NotedHost : Plugged<AndroidHost>
{
    AndroidObject::Pointer Activity() override { return activity; }

    const std::shared_ptr<NotedActivity> activity = std::make_shared<NotedActivity>();
};

TEST(Platform, KnowsWhatANotchTakes)
{
    PackedTables tables;
    tables.AddTable("device_notch", R"(items { name: "Flat" saft_area: 80 }
                                       items { name: "Notched" notch: true saft_area: 80 })");
    tables.Open();

    // A model that is not in the table, the default here, leaves the decision to the screen's
    // shape.
    const auto areaOf = [](int width, int height, const char* model = "Unknown")
    {
        Device device;
        device.model = model;
        device.screenWidth = width;
        device.screenHeight = height;
        return Platform::SaftAreaOf(device);
    };
    EXPECT_EQ(areaOf(2436, 1125), 58.67f);
    EXPECT_EQ(areaOf(2340, 1080), 62.5f);
    // 2240 by 1080 is about 2.07 to 1 and counts as notched, while 1920 by 1080, about 1.78 to 1,
    // does not.
    EXPECT_EQ(areaOf(2240, 1080), 62.5f);
    EXPECT_EQ(areaOf(1920, 1080), 0);
    EXPECT_EQ(areaOf(0, 0), 0) << "without a screen";
    // The table overrides the shape both ways: Flat gives 0 on a screen that would otherwise give
    // 58.67, and Notched gives its 80 on a plain one.
    EXPECT_EQ(areaOf(2436, 1125, "Flat"), 0);
    EXPECT_EQ(areaOf(1920, 1080, "Notched"), 80);
}

class Layout : public SceneTest
{
};

TEST_F(Layout, KeepsClearOfTheNotch)
{
    Device::Current().screenWidth = 2340;
    Device::Current().screenHeight = 1080;

    auto& panel = SceneObject::Create("panel").AddComponent<RectTransform>();
    // Off centre, so the offsets come out right only if the pivot is taken into account.
    panel.pivot = {0.25f, 1};
    Platform::CheckNotch(panel.Object());
    // Both sides move in by the full 62.5 for this screen, not just the side with the notch.
    EXPECT_EQ(panel.OffsetMin(), (Vector2{62.5f, 0}));
    EXPECT_EQ(panel.OffsetMax(), (Vector2{-62.5f, 0}));

    const auto widen = [&](float rightAnchor)
    {
        panel.SetOffsets({1, 2}, {3, 4});
        panel.anchorMax.x = rightAnchor;
        Platform::CheckNotchBG(panel);
        return std::pair(panel.OffsetMin(), panel.OffsetMax());
    };
    // A background goes the other way, outwards under the notch: 1 - 62.5 = -61.5 and 3 + 62.5 =
    // 65.5, with the heights untouched.
    EXPECT_EQ(widen(1), std::pair(Vector2{-61.5f, 2}, Vector2{65.5f, 4}));
    // With its right anchor at 0.5 the panel does not span the screen and is left alone.
    EXPECT_EQ(widen(0.5f), std::pair(Vector2{1, 2}, Vector2{3, 4}));
}

TEST(Platform, DescribesTheDevice)
{
    class Sdk : public SdkProperties
    {
        std::map<std::string, std::string> AnalyticsProperties() override { return {{"os", "9"}, {"app_id", "7"}}; }
    } sdk;

    const SavedValue device(Device::Current());
    // The quotes belong to the value, so the text parses again only if they are escaped.
    Device::Current().model = "\"Phone\"";
    SdkProperties::Plug(&sdk);
    const std::string text = Platform::GetDeviceSystemInfo();
    // Unplugged before the second description below, which therefore has to end without the SDK's
    // fields.
    SdkProperties::Plug(nullptr);

    const auto info = Json::Parse(text);
    ASSERT_TRUE(info);
    EXPECT_EQ(Json::Get(*info, "phone_type", std::string()), "\"Phone\"");
    EXPECT_GT(Json::Get(*info, "memory", 0), 0);
    // The fields keep an order of their own, not the map's, and a property the SDK does not give
    // appears as an empty string.
    EXPECT_THAT(text, testing::EndsWith(R"("network_provider":"","app_id":"7","qvid_reg_ip":"","os":"9"})"));
    EXPECT_THAT(Platform::GetDeviceSystemInfo(), testing::EndsWith(R"("network_provider":""})"));
}

TEST(Android, IsCalledByName)
{
    EXPECT_GT(Platform::GetPSS(), 0) << "a desktop answers for itself";
    EXPECT_NE(GFUtils::GetVersion(), "");
    EXPECT_TRUE(PermissionManager::HasUserAuthorizedPermission("any"));

    // From here on the calls reach the recorded activity; the lines above ran without one.
    NotedHost host;
    // 2047 is one short of twice 1024 and comes back as 1, so the conversion rounds down.
    EXPECT_EQ(Platform::GetPSS(), 1);
    PermissionManager::RequestUserPermission("granted");
    PermissionManager::RequestUserPermission("refused");
    GFUtils::CopyFileJava("from", "to");
    GFUtils::CopyDirJava("from", "to");
    GFUtils::MoveTaskToBack_Android();
    GFUtils::Finish_Android();
    // "granted" costs one check and nothing more, while "refused" is checked and then requested.
    EXPECT_EQ(host.activity->calls, "GetPSS/0 checkSelfPermission/1 checkSelfPermission/1 requestPermissions/1 "
                                    "CopyFile/2 CopyDir/2 moveTaskToBack/1 finish/0 ");
}

} // namespace
} // namespace brigade

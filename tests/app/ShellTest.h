#pragma once

#include "client/states/GameStateManager.h"
#include "platform/device/AndroidHost.h"
#include "sdk/ports/MonitoringService.h"
#include "support/Plugged.h"
#include "support/TemporaryFolder.h"
#include "support/app/AppTest.h"

#include <gmock/gmock.h>

namespace brigade
{

/// The application on a device whose data folder outlasts a restart, with a package that a test may damage, and with
/// what it tells monitoring.
class ShellTest : public AppTest, private Plugged<MonitoringService>
{
protected:
    using Lines = std::vector<std::string>;

    ShellTest()
    {
        std::filesystem::create_directories(package);
        for (const char* const part : {"/Resources", "/assetbundle", "/content"})
            std::filesystem::copy(std::string(BRIGADE_PACKAGE) + part, package + part,
                                  std::filesystem::copy_options::recursive);
        Files::Write(data + "/SDKConfig_Editor.json",
                     R"({"RUM": {"appId_debug": "9", "token_debug": "t", "appId": "9", "token": "t", "url": "u"}})");
    }

    ~ShellTest() override { Close(); }

    RunningApp& Start(AppOptions options = {})
    {
        Close();
        points.clear();
        options.dataFolder = data;
        options.packageFolder = package;
        return AppTest::Start(std::move(options));
    }

    /// Takes the bundle of a path such as "scenes_login" out of the package.
    void LoseBundle(const std::string& name)
    {
        ASSERT_TRUE(std::filesystem::remove(package + "/assetbundle/assets_abresources_" + name + ".bundle"));
    }

    /// Runs until a log point has been reported; gives all that were, from `first` on.
    Lines PointsUntil(const std::string& last, const std::string& first = "InitSDK")
    {
        EXPECT_TRUE(app->RunUntil([&] { return std::ranges::count(points, last) > 0; }, 10))
            << last << " is not among " << testing::PrintToString(points);
        const Lines reported = std::exchange(points, {});
        return {std::ranges::find(reported, first), reported.end()};
    }

    TemporaryFolder device;
    const std::string data = device / "data";
    const std::string package = device / "package";
    GameStateManager& states = *GameStateManager::Instance();
    Lines points;
    std::map<std::string, std::string> firstParameters; ///< of each point's last report
    std::map<std::string, int> events;                  ///< how often each was sent

private:
    void CustomEvent(const std::string& name, const SdkMap& /*attributes*/) override { ++events[name]; }

    void RawEvent(const std::string& name, const SdkMap& event) override
    {
        ++events[name];
        if (name != "LOGIN_EVENT")
            return;
        const SdkMap& attributes = *event.Find("pvp_event")->As<SdkMap>();
        points.push_back(attributes.Find("log_point")->ToText());
        if (const SdkValue* const parameter = attributes.Find("param_1"))
            firstParameters[points.back()] = parameter->ToText();
    }
};

} // namespace brigade

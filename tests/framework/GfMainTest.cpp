/*
 * Loads a scene with a start-up component and checks the order in which the plugged client is
 * called around it. Boot and Client append to one shared list, so a single comparison covers both
 * the telemetry points and the moment Init runs. The other tests check component lookup by name
 * and the two switches that let a manager log.
 */
#include "framework/GfMain.h"
#include "framework/ComponentClasses.h"
#include "framework/ports/AppTelemetry.h"
#include "framework/ports/VersionCheck.h"
#include "framework/scene/ManagerBase.h"
#include "platform/scene/Blueprint.h"
#include "platform/scene/ComponentTypes.h"
#include "support/CapturedLog.h"
#include "support/Plugged.h"
#include "support/Scene.h"

#include <gmock/gmock.h>
#include <string>
#include <vector>

namespace brigade
{
namespace
{

using testing::ElementsAre;

// Outlives a single test, so a test that reads it empties it first.
std::vector<std::string> steps;

struct Boot : GfMain<Boot>
{
    void Clear() override {}

protected:
    void Init() override { steps.push_back("init"); }
};

struct Client : Plugged<AppTelemetry, VersionCheck>
{
    void LogPoint(int point, const std::map<std::string, std::string>&) override
    {
        steps.push_back(std::to_string(point));
    }
    void LogAppDeviceInfo() override { steps.push_back("device"); }
    void CheckVersion() override { steps.push_back("version"); }
};

class GfMainTest : public SceneTest
{
};

TEST_F(GfMainTest, StartsTheClientInOrderAndStays)
{
    steps.clear();
    const SavedValue neverSleeps(Application::neverSleeps);
    const SavedValue runsInBackground(Application::runsInBackground);
    Client client;
    // The scene names the type as a string, so the type is registered before the scene is loaded.
    ComponentTypes::Register<Boot>();
    const auto boot = Blueprint::Parse(R"({"children": [{"name": "Boot", "components": [{"type": "Boot"}]}]})");
    SceneManager::AddScene("boot", boot);
    const auto empty = Blueprint::Parse("{}");
    SceneManager::AddScene("empty", empty);

    SceneManager::LoadScene("boot");
    // Init comes last: the device report falls between points 10 and 11, the version check between
    // 11 and 15.
    EXPECT_THAT(steps, ElementsAre("10", "device", "11", "version", "15", "init"));
    EXPECT_TRUE(Application::neverSleeps);

    const Boot* const main = Boot::Instance();
    EXPECT_EQ(main->Object().Name(), "Boot");
    SceneManager::LoadScene("empty");
    // The same pointer after another scene has loaded shows that the instance was neither
    // destroyed nor replaced.
    EXPECT_EQ(Boot::Instance(), main);
}

TEST_F(GfMainTest, ScenesFindTheFrameworksComponentsByTheirNames)
{
    RegisterFrameworkComponents();
    SceneObject& object = SceneObject::Create("screen");
    Component* const component = object.AddComponent("LuaLifecycleHandler");
    ASSERT_NE(component, nullptr);
    // Added under one type name and found under another, so the lookup has to accept more than the
    // exact name.
    EXPECT_EQ(object.GetComponent("LuaComponent"), component);
    Component* const menu = object.AddComponent("UIFollowingMenu");
    EXPECT_EQ(object.GetComponent("UIFollowing3D"), menu);
}

TEST(ManagerBase, LogsOnlyWhenAskedTo)
{
    CapturedLog log;
    ManagerBase manager;
    manager.DebugLog("quiet", false);
    manager.DebugLog("forced", true);
    manager.IsDebugLog = true;
    manager.DebugLog("on", false);
    // "quiet" is dropped because both the flag and the argument are false; either one alone lets a
    // line through.
    ASSERT_EQ(log.lines.size(), 2u);
    EXPECT_TRUE(log.Has(LogLevel::Info, "<color=yellow>forced</color>"));
}

} // namespace
} // namespace brigade

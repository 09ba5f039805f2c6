/*
 * Switches graphic levels and checks what follows from them: render width, shader detail, number
 * of sounds, hair physics and the asset path chosen for a resource id. Levels take their values
 * from a packed settings table, which each test opens after adding its own entries.
 * RefreshGraphicsQuality is the one way in, and the tests then read the results from Application,
 * the audio manager, pooled instances or ResManager. The order of the switches matters, because
 * some checks depend on the level that was set before.
 */
#include "framework/ports/ScreenshotCache.h"
#include "framework/resources/InstancePoolManager.h"
#include "framework/sound/AudioManager.h"
#include "platform/animation/MotionBone.h"
#include "platform/device/Device.h"
#include "support/CapturedLog.h"
#include "support/PackedTables.h"
#include "support/Plugged.h"
#include "support/SavedGraphics.h"
#include "support/Scene.h"
#include "support/Tone.h"

#include "common.pb.h"

namespace brigade
{

namespace
{

class GraphicSettingsTest : public SceneTest
{
protected:
    GraphicSettingsTest()
    {
        // The rows differ on purpose: Low and High give a width without a rate, Middle gives both,
        // and Max has no row at all.
        tables.AddTable("graphics_setting", R"(
            items { key_key: "Low" quality: 1 screen_resolution: 1279 MaxShaderLod: 200 MaxNumOfPlayingAudio: 1 }
            items { key_key: "Middle" quality: 2 screen_resolution: 1280 screen_resolution_rate: 1 LightShadows: 2
                    MaxNumOfPlayingAudio: 5 }
            items { key_key: "High" screen_resolution: 3000 MaxNumOfPlayingAudio: 5 })");
    }

    const SavedGraphics graphics;
    CapturedLog log;
    PackedTables tables;
};

/// A client that notes when its screenshot is forgotten.
class NotedClient : public Plugged<ScreenshotCache>
{
public:
    void ClearScreenshot() override { ++clearedScreenshots; }

    int clearedScreenshots = 0;
};

} // namespace

TEST_F(GraphicSettingsTest, AppliesALevel)
{
    tables.Open();
    NotedClient client;
    const SavedValue width(Device::Current().screenWidth);
    // Narrower than the 1279 of the Low row, so the test can tell a stored limit from one cut down
    // to the present window.
    Device::Current().screenWidth = 1000;

    GraphicSettings::RefreshGraphicsQuality(RES::Low);
    EXPECT_TRUE(log.Has(LogLevel::Info, "Low"));
    EXPECT_EQ(Application::qualityLevel, 1);
    EXPECT_EQ(Application::maxRenderWidth, 1279) << "a window that is smaller now may grow";
    EXPECT_EQ(Application::maxShaderLod, 200);
    EXPECT_EQ(client.clearedScreenshots, 1);

    AudioManager& audio = *AudioManager::Instance();
    const auto clip = AudioClip::Parse(Tone(10));
    EXPECT_TRUE(audio.PlaySound(clip, AudioSourceType::Effect, false, 0));
    // Low sets MaxNumOfPlayingAudio to 1 and the first clip still holds that place, so the second
    // is refused.
    EXPECT_FALSE(audio.PlaySound(clip, AudioSourceType::Effect, false, 0)) << "one sound at a time";

    GraphicSettings::RefreshGraphicsQuality(RES::Middle);
    // Middle has screen_resolution 1280 but also a rate of 1, and the rate wins: 0 stands for no
    // limit.
    EXPECT_EQ(Application::maxRenderWidth, 0) << "as wide as the window, whatever that will be";
    // Still 1 from the change to Low; this switch does not forget the screenshot again.
    EXPECT_EQ(client.clearedScreenshots, 1);

    GraphicSettings::RefreshGraphicsQuality(RES::Max);
    EXPECT_TRUE(log.Has(LogLevel::Error, "_GetString:PB_GraphicsSetting NO FIND key: Max"));
    // The missing row is reported and the earlier level stays in force, so LightShadows still
    // reads 2 from the Middle row.
    EXPECT_EQ(GraphicSettings::Level(), RES::Middle) << "a level without settings changes nothing";
    EXPECT_EQ(GraphicSettings::GetLightShadows(), 2);

    GraphicSettings::RefreshGraphicsQuality(RES::High);
    // Without a rate the width of the row is used as it is, even though it is far above the
    // window's 1000.
    EXPECT_EQ(Application::maxRenderWidth, 3000);
}

TEST_F(GraphicSettingsTest, LetsHairHangAtTheLowestLevel)
{
    // The bone leaves its enabled state to the default while the collider sets it, so both start
    // switched on.
    constexpr const char* Model = R"({"children": [{"components": [{"type": "MotionBone"}]},
                                                   {"components": [{"type": "MotionBoneCollider", "enabled": true}]}]})";
    // Two character paths let each level be tried on a model that was not fetched before; the
    // station model is the one outside the Character folder.
    for (const char* path : {"Character/a.model", "Character/b.model", "Station/a.model"})
        tables.Add(path, Model);
    tables.Open();

    // Returns whether the bone is enabled and checks on the way that its collider agrees, since
    // the two have to be switched together. A model without either component makes at(0) throw.
    const auto swings = [](const std::string& path)
    {
        SceneObject& object = *InstancePoolManager::Instance()->Get(path, nullptr);
        const bool bone = object.GetComponentsInChildren<MotionBone>().at(0)->Enabled();
        EXPECT_EQ(object.GetComponentsInChildren<MotionBoneCollider>().at(0)->Enabled(), bone);
        return bone;
    };
    GraphicSettings::RefreshGraphicsQuality(RES::Middle);
    EXPECT_TRUE(swings("Character/a.model"));
    GraphicSettings::RefreshGraphicsQuality(RES::Low);
    EXPECT_FALSE(swings("Character/b.model"));
    // Low stops the motion for paths under Character, while the same model under Station keeps it.
    EXPECT_TRUE(swings("Station/a.model"));
}

TEST_F(GraphicSettingsTest, ChoosesTheAssetsOfResourceIds)
{
    // Each id lacks a different set of paths, so together they show which path stands in for a
    // missing one.
    tables.AddTable("res", R"(
        items { id_key: 1 high_path: "high" middle_path: "middle" low_path: "low" }
        items { id_key: 2 high_path: "high" middle_path: "middle" }
        items { id_key: 3 high_path: "high" low_path: "low" }
        items { id_key: 4 high_path: "high" }
        items { id_key: 5 low_path: "low" })");
    // A level without a row would leave the previous one in force, so all four get a row, though
    // an empty one.
    tables.AddTable("graphics_setting", R"(items { key_key: "Low" } items { key_key: "Middle" }
                                           items { key_key: "High" } items { key_key: "Max" })");
    tables.Open();

    const auto pathsAt = [](RES::GraphicLevel level)
    {
        GraphicSettings::RefreshGraphicsQuality(level);
        std::string paths;
        // The space after each path makes an empty path show up as two spaces in a row.
        for (int id = 1; id <= 5; ++id)
            paths += ResManager::GetResourcePath(id) + " ";
        return paths;
    };
    // Low falls back upwards: id 2 has no low path and gives its middle one, id 4 has neither and
    // gives its high one.
    EXPECT_EQ(pathsAt(RES::Low), "low middle low high low ");
    EXPECT_FALSE(log.Has(LogLevel::Error, ""));
    // Middle also falls back upwards but not down: id 3 skips its low path for the high one, and
    // id 5, which has just a low path, comes out empty with an error.
    EXPECT_EQ(pathsAt(RES::Middle), "middle middle high high  ");
    EXPECT_TRUE(log.Has(LogLevel::Error, "5 路径为空 ！！！"));
    EXPECT_EQ(pathsAt(RES::High), "high high high high  ");
    EXPECT_EQ(pathsAt(RES::Max), "high high high high  ");
    // An id without a row gives an empty path as well, but with a different message than a row
    // without a usable path.
    EXPECT_EQ(ResManager::GetResourcePath(9), "");
    EXPECT_TRUE(log.Has(LogLevel::Error, " res表没有配置9 ！！！"));
}

} // namespace brigade

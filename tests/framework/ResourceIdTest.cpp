/*
 * Fills config tables with numbered rows and checks which sprites, models and sounds those numbers
 * lead to. PackedTables takes asset files with Add and rows as protobuf text with AddTable, and
 * Open comes after both. A row gives a path, the loaders complete it to a packed asset, and the
 * captured log shows whether a broken link in that chain counts as an error.
 */
#include "framework/resources/InstancePoolManager.h"
#include "framework/sound/AudioManager.h"
#include "framework/sound/MusicManager.h"
#include "platform/render/Renderer.h"
#include "support/CapturedLog.h"
#include "support/PackedTables.h"
#include "support/Scene.h"
#include "support/Tone.h"

namespace brigade
{

namespace
{

class ResourceIdTest : public SceneTest
{
protected:
    // Comes before the tables, so errors from packing and opening them are captured too.
    CapturedLog log;
    PackedTables tables;
};

} // namespace

TEST_F(ResourceIdTest, LoadsSprites)
{
    tables.Add("NoAtlas/icons/a.png", "a");
    tables.Add("NoAtlas/@icons/b.png", "b");
    tables.Add("UI/coin.png", "coin");
    tables.Add("SpriteAtlas/icons/a.spriteatlas", R"({"coin": "UI/coin.png"})");
    // A path with an extension names a single picture below NoAtlas. One without names an atlas
    // below SpriteAtlas, in which the name picks the sprite: row 2 goes from icons/a to
    // a.spriteatlas and there from coin to UI/coin.png.
    tables.AddTable("res_sprite", R"(items { id_key: 1 path: "icons/a.png" }
                                     items { id_key: 2 path: "icons/a" name: "coin" }
                                     items { id_key: 3 path: "icons/a" name: "gem" }
                                     items { id_key: 4 path: "icons/b" name: "coin" }
                                     items { id_key: 6 path: "@icons/lost.png" })");
    tables.Open();

    EXPECT_EQ(ResManager::LoadAtlasSprite(1)->Name(), "assets/abresources/noatlas/icons/a.png");
    EXPECT_EQ(ResManager::LoadAtlasSprite(2)->Name(), "assets/abresources/ui/coin.png");
    EXPECT_FALSE(ResManager::LoadAtlasSprite(3));
    // Neither 0 nor 5 has a row, but 0 passes silently while 5 is logged as an error.
    EXPECT_FALSE(ResManager::LoadAtlasSprite(0));
    EXPECT_FALSE(log.Has(LogLevel::Error, ""));
    EXPECT_FALSE(ResManager::LoadAtlasSprite(4));
    EXPECT_FALSE(ResManager::LoadAtlasSprite(5));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Not Found ResId:5"));
    EXPECT_FALSE(ResManager::LoadAtlasSprite(6));
    EXPECT_TRUE(log.Has(LogLevel::Error, "NoAtlas/@icons/lost.png"));
    EXPECT_EQ(ResManager::LoadAllSprite("icons/a.png").size(), 1u);
}

TEST_F(ResourceIdTest, MakesInstances)
{
    tables.Add("food/rice.model", R"({"name": "Rice", "active": false})");
    tables.AddTable("res", R"(items { id_key: 1 high_path: "food/rice.model" })");
    tables.Open();
    EXPECT_TRUE(ResManager::InstantiateForPathId(1)->ActiveSelf());

    InstancePoolManager& pools = *InstancePoolManager::Instance();
    pools.PreLoad(1, 2);
    pools.StartPreLoad();
    // The pool is found by the path that row 1 gives, and holds the two copies asked for by
    // number.
    EXPECT_EQ(pools.TryGetInstancePool("food/rice.model").TotalCount(), 2);
    EXPECT_EQ(pools.Get(1, nullptr)->Name(), "Rice");

    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& doomed = SceneObject::Create("doomed");
    std::vector<SceneObject*> made;
    const auto keep = [&made](SceneObject* object) { made.push_back(object); };
    pools.GetAsync(1, &parent.GetTransform(), keep);
    pools.GetAsync(1, &doomed.GetTransform(), keep);
    pools.GetAsync(1, nullptr, keep);
    // This parent goes after the request and before the frame that serves it. Its callback must
    // still come, with null, so made has three entries in the order of the requests.
    doomed.Destroy();
    EXPECT_TRUE(made.empty());
    Run();
    ASSERT_EQ(made.size(), 3u);
    EXPECT_EQ(made[0]->GetTransform().Parent(), &parent.GetTransform());
    EXPECT_FALSE(made[1]);
    EXPECT_TRUE(made[2]);
}

TEST_F(ResourceIdTest, ModelsFindWhatTheyNameInOtherBundles)
{
    // The color takes four steps: the pot names the lid, the lid names the paint, and the paint
    // names red, which the palette turns into #FF0000 or {1, 0, 0, 1}.
    tables.Add("Common/@common/Colors.palette", R"({"red": "#FF0000"})");
    tables.Add("Paint.mat", R"({"_Color": "red"})");
    tables.Add("@parts/Lid.model", R"({"shapes": [{"ball": 1}], "material": "Paint.mat"})");
    tables.Add("Pot.model", R"({"model": "@parts/Lid.model"})");
    tables.Open();

    const auto* const renderer = ResManager::InstantiateForPath("Pot.model")->GetComponent<Renderer>();
    EXPECT_EQ(renderer->SharedMaterial()->GetColor("_Color"), (Color{1, 0, 0, 1}));
    EXPECT_FALSE(log.Has(LogLevel::Error, ""));
}

TEST_F(ResourceIdTest, PlaysSounds)
{
    tables.Add("SoundClips/CG/bell.wav", Tone(10));
    tables.AddTable("res", R"(items { id_key: 1 high_path: "SoundClips/CG/bell.wav" })");
    tables.Open();

    AudioManager& audio = *AudioManager::Instance();
    const AudioSource* const source = audio.PlaySound(1, false, 0);
    ASSERT_TRUE(source);
    // The folder CG in the path decides the mixer group.
    EXPECT_EQ(source->OutputGroup()->path, "VolumeMusic/CG");
    EXPECT_FALSE(audio.PlaySound(2, false, 0));
    EXPECT_TRUE(log.Has(LogLevel::Error, "not found the sound, path = "));

    MusicManager::Instance()->Play(0);
    EXPECT_FALSE(audio.GetBgmSource()->IsPlaying());
    MusicManager::Instance()->Play(1);
    EXPECT_TRUE(audio.GetBgmSource()->IsPlaying());
    // MusicManager outlives the test and would keep this music for the next one.
    MusicManager::Instance()->Clear();
}

} // namespace brigade

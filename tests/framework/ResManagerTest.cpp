/*
 * Packs small made-up assets, loads them through ResManager and checks what comes back and what
 * stays loaded afterwards. A PackedAssets collects files with Add and has to be opened before a
 * load can succeed. The state of a bundle is not visible directly, so Furniture::IsOpen loads an
 * asset with ResLoaderType::Temp, lets the pointer go and sees whether the asset survives. The
 * bundles belong to the ResManager singleton, so the number and order of loads and removals within
 * a test decide each result.
 */
#include "framework/resources/ResManager.h"
#include "platform/scene/MainThread.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"
#include "support/Scene.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

// A null pointer becomes "(none)", so a failed load shows up as a text that differs instead of a
// crash.
std::string Text(const std::shared_ptr<TextAsset>& asset)
{
    return asset ? asset->Bytes() : "(none)";
}

TEST(ResManager, LoadsByAnySpellingOfThePath)
{
    PackedAssets assets;
    assets.Add("Data/@Db/res.bytes", "rows");
    assets.Add("Data/@Db/item.bytes", "items");
    assets.Add("UI/Icon.txt", "picture");
    assets.Open();

    const auto icon = ResManager::Load<TextAsset>("Assets/ABResources/UI/Icon.txt", ResLoaderType::Add);
    EXPECT_EQ(Text(icon), "picture");
    // The pointers are equal, so both spellings, with the prefix or without and in either case,
    // lead to one asset object.
    EXPECT_EQ(ResManager::Load<TextAsset>("ui/icon.txt", ResLoaderType::Add), icon);
    // The path names one file, yet two come back: LoadAll returns what lies beside it in the @Db
    // folder as well.
    EXPECT_EQ(ResManager::LoadAll<TextAsset>("data/@db/res.bytes", ResLoaderType::Add).size(), 2);
    // The asset exists but is a text, so asking for another type gives null.
    EXPECT_EQ(ResManager::Load<BundleManifest>("ui/icon.txt", ResLoaderType::Add), nullptr);
}

TEST(ResManager, GivesNothingWhenItCannotLoad)
{
    CapturedLog log;
    {
        PackedAssets assets;
        EXPECT_EQ(ResManager::Load<Asset>("ui/icon.txt", ResLoaderType::Add), nullptr);
        EXPECT_TRUE(log.lines.empty()) << "not started yet is no failure";

        assets.Add("ui/icon.txt", "picture");
        assets.Add("data/@db/res.bytes", "rows");
        assets.Open();
        EXPECT_EQ(ResManager::Load<Asset>("", ResLoaderType::Add), nullptr);
        // The folder data/@db is packed, only this file in it is missing, and that stays silent.
        // The paths in the loop below lead to nothing that was packed, and those are logged as
        // errors.
        EXPECT_EQ(ResManager::Load<Asset>("data/@db/missing.bytes", ResLoaderType::Add), nullptr);
        EXPECT_TRUE(log.lines.empty());

        for (const char* path : {"ui/missing.png", "ui/@odd"})
        {
            EXPECT_EQ(ResManager::Load<Asset>(path, ResLoaderType::Add), nullptr);
            EXPECT_TRUE(log.Has(LogLevel::Error, path));
        }

        Files::Write(assets.Folder() / "bundles/manifest", "damaged");
        // Init reads the manifest again and throws on the damaged one. The load after it then
        // behaves as it did before the start: null, with nothing logged.
        EXPECT_THROW(ResManager::Instance()->Init(), std::runtime_error);
        log.lines.clear();
        EXPECT_EQ(ResManager::Load<Asset>("ui/icon.txt", ResLoaderType::Add), nullptr);
        EXPECT_TRUE(log.lines.empty());
    }
}

TEST(ResManager, KeepsWhatMustAlwaysBePresentThroughLoadingScenes)
{
    CapturedLog log; // most of it is missing here, which stops nothing
    PackedAssets assets;
    assets.Add("Data/proto.bytes", "schema");
    assets.Add("SoundClips/UISounds/@ui_ogg/click.txt", "click");
    assets.Open();
    ResManager::Instance()->LoadPublicRes();
    ResManager::Instance()->ClearLoading();

    for (const char* path : {"data/proto.bytes", "soundclips/uisounds/@ui_ogg/click.txt"})
    {
        // The shared pointer that Load returns dies with this statement. The asset outlives it
        // because LoadPublicRes keeps its bundle open, even after ClearLoading.
        const std::weak_ptr<Asset> asset = ResManager::Load<Asset>(path, ResLoaderType::Temp);
        EXPECT_FALSE(asset.expired()) << path;
    }
}

/// Two scenes that show the same table, which is made of wood; and a chair, which is made of it too.
class Furniture : public SceneTest
{
protected:
    Furniture()
    {
        // The scenes spell the table in different case, and the models name the wood with and
        // without its prefix, so these names must resolve to the same bundles. The attic lacks a
        // comma between its fields, which makes it fail when it is loaded, not when it is packed.
        assets.Add("hall.scene", R"({"children": [{"name": "Hall", "table": "table.model"}]})");
        assets.Add("yard.scene", R"({"children": [{"name": "Yard", "table": "Table.model"}]})");
        assets.Add("attic.scene", R"({"name": "Attic" "children": []})");
        assets.Add("table.model", R"({"name": "Table", "active": false, "made of": ["assets/abresources/Wood.txt"]})");
        assets.Add("chair.model", R"({"made of": "wood.txt"})");
        assets.Add("wood.txt", "oak");
        assets.Open();
    }

    /// Whether the bundle that holds the asset is open: only then an asset that nobody holds stays.
    static bool IsOpen(const char* path)
    {
        // Temp matters here: the probe must not keep the bundle open itself, or one check would
        // change the result of the next.
        const std::weak_ptr<Asset> asset = ResManager::Load<Asset>(path, ResLoaderType::Temp);
        return !asset.expired();
    }

    // Declared before the assets, so it is already capturing when they are packed and still there
    // when they are taken away.
    CapturedLog log;
    PackedAssets assets;
};

TEST_F(Furniture, ABundleHoldsWhatItDependsOn)
{
    ResManager::LoadScene("hall.scene", false);
    ResManager::LoadScene("yard.scene", false);
    ResManager::LoadScene("yard.scene", false);
    // Now the hall is loaded once and the yard twice. The table was not loaded by itself and is
    // open only through the scenes, while the chair holds the wood without the table.
    ResManager::Load<Asset>("chair.model", ResLoaderType::Add);
    EXPECT_TRUE(IsOpen("table.model"));

    ResManager::RemoveScene("yard.scene");
    EXPECT_TRUE(IsOpen("yard.scene")) << "it was loaded twice";
    ResManager::RemoveScene("yard.scene");
    EXPECT_FALSE(IsOpen("yard.scene"));
    EXPECT_TRUE(IsOpen("table.model")) << "the hall needs it";

    ResManager::RemoveScene("hall.scene");
    EXPECT_FALSE(IsOpen("table.model"));
    EXPECT_TRUE(IsOpen("wood.txt")) << "the chair needs it";

    // This lets go of the chair, the last holder of the wood.
    ResManager::Instance()->ClearLoading();
    EXPECT_FALSE(IsOpen("wood.txt"));
}

TEST_F(Furniture, APersistentBundleStaysWithItsDependencies)
{
    ResManager::Load<Asset>("wood.txt", ResLoaderType::Add);
    ResManager::Load<Asset>("table.model", ResLoaderType::PersistentAB);
    // Loading the table once more with Add must not turn the persistent bundle into an ordinary
    // one. The wood, first loaded with Add alone, is now held by the table too.
    ResManager::Load<Asset>("table.model", ResLoaderType::Add);

    ResManager::RemoveScene("table.model");
    ResManager::Instance()->ClearLoading();
    EXPECT_TRUE(IsOpen("table.model"));
    EXPECT_TRUE(IsOpen("wood.txt"));

    ResManager::Instance()->Clear();
    EXPECT_FALSE(IsOpen("table.model"));
    EXPECT_FALSE(IsOpen("wood.txt"));
}

TEST_F(Furniture, UnusedAssetsGoInTheNextFrame)
{
    Run(); // ends what the test before began
    const auto used = ResManager::Load<Asset>("wood.txt", ResLoaderType::Add);
    const std::weak_ptr<Asset> unused = ResManager::Load<Asset>("chair.model", ResLoaderType::Add);
    const std::weak_ptr<Asset> persistent = ResManager::Load<Asset>("table.model", ResLoaderType::PersistentAB);

    log.lines.clear();
    ResManager::UnloadUnusedAssets();
    ResManager::UnloadUnusedAssets();
    // Two requests before the next frame count as one, hence a single line in the log, and nothing
    // is unloaded until Run lets that frame pass.
    EXPECT_EQ(log.lines.size(), 1);
    EXPECT_FALSE(unused.expired());

    Run();
    EXPECT_TRUE(unused.expired());
    EXPECT_FALSE(persistent.expired());
    EXPECT_EQ(ResManager::Load<Asset>("wood.txt", ResLoaderType::Add), used);
}

TEST(LoaderAB, RemembersWhereFilesAreUntilItIsCleared)
{
    LoaderAB loader;
    LoaderAB::SetABDict({});
    EXPECT_EQ(loader.GetABPath("a.bundle"), "");
    LoaderAB::SetABDict({{"a.bundle", "folder/a.bundle"}});
    // The loader remembers the first answer, even the empty one for an unknown file, so a new
    // dictionary takes effect only after Clear.
    EXPECT_EQ(loader.GetABPath("a.bundle"), "");
    loader.Clear();
    EXPECT_EQ(loader.GetABPath("a.bundle"), "folder/a.bundle");
    // The dictionary is static and would otherwise reach the tests that follow.
    LoaderAB::SetABDict({});
}

TEST_F(Furniture, ScenesReplaceEachOther)
{
    ResManager::LoadScene("hall.scene", false);
    EXPECT_TRUE(SceneManager::Find("Hall"));

    const auto loading = ResManager::LoadSceneAsync("yard.scene");
    // The load of the yard has begun but not ended. Clearing in between must not stop it.
    ResManager::Instance()->ClearLoading();
    Run(2);
    EXPECT_TRUE(loading->IsDone());
    EXPECT_TRUE(SceneManager::Find("Yard"));
    EXPECT_FALSE(SceneManager::Find("Hall"));
    EXPECT_THROW(ResManager::LoadScene("table.model", false), std::runtime_error);
    EXPECT_THAT([] { ResManager::LoadScene("attic.scene", false); },
                testing::ThrowsMessage<std::runtime_error>(testing::HasSubstr("attic.scene")));
}

TEST_F(Furniture, CopiesKeepTheirPlaceInTheWorldOrBelowTheParent)
{
    SceneObject* const table = ResManager::InstantiateForPath("table.model");
    ASSERT_TRUE(table);
    // The model says that it is inactive, yet the copy is active.
    EXPECT_TRUE(table->ActiveSelf());
    EXPECT_EQ(ResManager::InstantiateForPath("wood.txt"), nullptr);

    table->GetTransform().SetPosition({1, 2, 3});
    Transform& parent = SceneObject::Create("parent").GetTransform();
    parent.SetPosition({10, 0, 0});
    EXPECT_EQ(ResManager::Instantiate(*table, &parent, true)->GetTransform().Position(), (Vector3{1, 2, 3}));
    // With false the position counts from the parent: {10, 0, 0} plus {1, 2, 3} is {11, 2, 3}.
    // With true the copy stays where the table is in the world.
    EXPECT_EQ(ResManager::Instantiate(*table, &parent, false)->GetTransform().Position(), (Vector3{11, 2, 3}));

    const Handle handle(table);
    ResManager::Destroy(handle, 0.25f);
    Run();
    EXPECT_TRUE(handle);
    Run(2);
    EXPECT_FALSE(handle);
    // The object is already gone, and destroying it through its empty handle must do nothing.
    ResManager::Destroy(handle);
}

TEST(ResManager, LoadsAnIntactBundleWhoseDependencyIsMissing)
{
    CapturedLog log;
    PackedAssets assets;
    assets.Add("wood.txt", "oak");
    assets.Open();

    // The index lists neither dependency, and the manifest only one of them.
    const std::string manifest = assets.Folder() / "bundles/manifest";
    std::filesystem::remove(manifest);
    ZipWriter writer(manifest);
    writer.Add("bundles.manifest", R"({"assets_abresources_wood.bundle": ["listed", "unlisted"], "listed": []})");
    writer.Close();
    // The manifest was replaced after Open, so Init has to run again to read the new one.
    ResManager::Instance()->Init();

    EXPECT_EQ(Text(ResManager::Load<TextAsset>("wood.txt", ResLoaderType::Add)), "oak");
    EXPECT_TRUE(log.Has(LogLevel::Error, "_LoadAB listed"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "_LoadAB unlisted"));
}

} // namespace
} // namespace brigade

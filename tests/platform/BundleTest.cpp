/*
 * Follows packed assets from the name of their bundle to their content. The tests write archives
 * into a temporary folder with ZipWriter or BundlePacker, in some cases alter the bytes, and then
 * open and load them. Damage shows at two points: a file that is no bundle gives null and a log
 * line on opening, while a bad entry is noticed only on loading and throws.
 */
#include "platform/assets/Bundle.h"
#include "platform/assets/AssetPath.h"
#include "platform/assets/BundleManifest.h"
#include "platform/assets/BundlePacker.h"
#include "platform/io/Digest.h"
#include "platform/io/Json.h"
#include "support/CapturedLog.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace brigade
{

TEST(Digest, ShortTextIsTheMiddleOfTheLongOne)
{
    const TemporaryFolder folder;
    EXPECT_EQ(Digest::ShortText(Digest::Of("")), "8f00b204e9800998");

    const std::string large(200'000, 'x');
    Files::Write(folder / "large", large);
    // A file's digest must equal that of the same bytes in memory, and a file that is not there
    // gives no value instead of an exception.
    EXPECT_EQ(Digest::OfFile(folder / "large"), Digest::Of(large));
    EXPECT_EQ(Digest::OfFile(folder / "missing"), std::nullopt);
}

TEST(AssetPath, TellsTheBundle)
{
    // Normalise lowers the case, turns backslashes and adds the assets/abresources prefix where it
    // is absent. The bundle is then named after the path down to its first folder with an @, or
    // after the whole path without its last extension. So @er below @db does not count, and the
    // dots in a.b and v1.2 stay.
    const std::pair<const char*, const char*> cases[] = {
        {"Data/@db/res.bytes", "assets_abresources_data_@db.bundle"},
        {"Assets/ABResources/Data/@db/deep/@er/item.bytes", "assets_abresources_data_@db.bundle"},
        {"SpriteAtlas/common.spriteatlas", "assets_abresources_spriteatlas_common.bundle"},
        {"ui/common/@head/frame.png", "assets_abresources_ui_common_@head.bundle"},
        {"a.b/c", "assets_abresources_a.b_c.bundle"},
        {"data\\v1.2.txt", "assets_abresources_data_v1.2.bundle"},
    };
    for (const auto& [path, bundle] : cases)
        EXPECT_EQ(AssetPath::BundleOf(AssetPath::Normalise(path)), bundle);
    // The part with the @ comes last here, so it is no folder that could hold an asset.
    EXPECT_THROW(AssetPath::BundleOf("assets/abresources/@lua"), std::invalid_argument);
}

TEST(Bundle, GivesEachAssetOnceAndItOutlivesTheBundle)
{
    const TemporaryFolder folder;
    ZipWriter writer(folder / "some.bundle");
    writer.Add("b.txt", "bee");
    writer.Add("a.txt", "");
    writer.Add("list.manifest", R"({"x":["y","z"]})");
    writer.Close();

    auto bundle = Bundle::Open(folder / "some.bundle");
    ASSERT_TRUE(bundle);
    EXPECT_THAT(bundle->AssetNames(), testing::ElementsAre("b.txt", "a.txt", "list.manifest"));

    const auto text = bundle->Load<TextAsset>("b.txt");
    const auto manifest = bundle->Load<BundleManifest>("list.manifest");
    // Asking by the base type gives the very same object, whereas a type that does not fit gives
    // null, just as a missing name does.
    EXPECT_EQ(bundle->Load<Asset>("b.txt"), text);
    EXPECT_EQ(bundle->Load<TextAsset>("list.manifest"), nullptr);
    EXPECT_EQ(bundle->Load<Asset>("missing"), nullptr);
    EXPECT_EQ(bundle->LoadAll<TextAsset>().size(), 2);

    bundle.reset();
    EXPECT_EQ(text->Bytes(), "bee");
    EXPECT_EQ(text->Name(), "b.txt");
    EXPECT_THAT(manifest->DependenciesOf("x"), testing::ElementsAre("y", "z"));
    // y is known only as something x depends on and has no entry of its own.
    EXPECT_THROW(manifest->DependenciesOf("y"), std::out_of_range);
}

TEST(Bundle, TakesTheByteOrderMarkOffAText)
{
    // The last escape ends before the r, which is no hex digit; a text beginning with a to f would
    // be drawn into it.
    const auto script = Bundle::ReadAsset("main.lua.txt", "\xEF\xBB\xBFreturn");
    EXPECT_EQ(std::dynamic_pointer_cast<TextAsset>(script)->Bytes(), "return");
}

TEST(Bundle, RefusesDamagedFiles)
{
    const TemporaryFolder folder;
    CapturedLog log;
    EXPECT_EQ(Bundle::Open(folder / "missing"), nullptr);
    Files::Write(folder / "text", "no bundle at all");
    EXPECT_EQ(Bundle::Open(folder / "text"), nullptr);
    EXPECT_EQ(log.lines.size(), 2);

    // One flipped bit in the content: the directory is sound, the asset is not.
    ZipWriter writer(folder / "flipped");
    writer.Add("a.txt", "some content that is long enough to be squeezed, squeezed, squeezed");
    writer.Close();
    std::string bytes = *Files::Read(folder / "flipped");
    // The local header takes 30 bytes and the name another 5, so byte 50 lies within the
    // compressed content.
    bytes[50] ^= 1;
    Files::Write(folder / "flipped", bytes);
    const auto bundle = Bundle::Open(folder / "flipped");
    ASSERT_TRUE(bundle);
    EXPECT_THROW(bundle->Load<Asset>("a.txt"), std::runtime_error);
}

TEST(Bundle, RefusesJsonThatIsNestedTooDeeply)
{
    const auto nested = [](size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    EXPECT_TRUE(Json::Parse(nested(400)));
    // The string opens with an escaped quote. A count of depth that took it for the closing one
    // would run into 1000 open brackets.
    EXPECT_TRUE(Json::Parse(R"(["\")" + std::string(1000, '[') + R"("])")) << "brackets in a string do not nest";

    const TemporaryFolder folder;
    Files::Write(folder / "source/deep.model",
                 R"({"components":[{"type":"Transform","position":)" + nested(300'000) + "}]}");
    // Packing takes the file as it is, and the depth is refused only on loading, by an exception
    // instead of an exhausted stack.
    BundlePacker::Pack(folder / "source", folder / "bundles");
    const auto bundle = Bundle::Open(folder / "bundles/assets_abresources_deep.bundle");
    ASSERT_TRUE(bundle);
    EXPECT_THROW(bundle->Load<Asset>("assets/abresources/deep.model"), std::runtime_error);
}

TEST(Bundle, RefusesAnEntryThatIsLargerThanItDeclares)
{
    const TemporaryFolder folder;
    ZipWriter writer(folder / "bomb");
    writer.Add("a.txt", std::string(1'000'000, 'x'));
    writer.Close();

    // The uncompressed size stands in the local header and in the central directory.
    std::string bytes = *Files::Read(folder / "bomb");
    // The field lies 22 bytes into the local header and 24 bytes into the central one, which
    // begins with PK\1\2. Octal 12 is 10, stored lowest byte first; the length of 4 is given
    // because the text would otherwise end at its first zero byte.
    for (const size_t size : {size_t{22}, bytes.rfind("PK\1\2") + 24})
        bytes.replace(size, 4, std::string("\12\0\0\0", 4));
    Files::Write(folder / "bomb", bytes);

    const ZipReader reader(folder / "bomb");
    ASSERT_EQ(reader.Entries()[0].size, 10);
    // The content unpacks to far more than the 10 bytes now declared, so reading has to stop with
    // an error.
    EXPECT_THROW(reader.Read(0), std::runtime_error);
}

} // namespace brigade

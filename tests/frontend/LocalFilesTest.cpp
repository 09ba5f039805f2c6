/*
 * Checks what the frontend keeps on disk: the list of bundles, the check of a bundle, the memory
 * of finished downloads and the saved layout of the controls, plus a few small helpers. The tests
 * write and read real files in the folder of the fixture's assets. They compare exact bytes or
 * texts where the format itself matters, and otherwise read back through the same classes.
 */
#include "framework/io/HashHelper.h"
#include "frontend/FrontendTest.h"
#include "frontend/helpers/PerformanceHelper.h"
#include "frontend/helpers/Utils.h"
#include "frontend/hotupdate/AbPathHelper.h"
#include "frontend/hotupdate/ResumeFile.h"
#include "frontend/hotupdate/XmlHelper.h"
#include "frontend/settings/DataSaveManager.h"

namespace brigade
{
namespace
{

using LocalFiles = FrontendTest;

TEST_F(LocalFiles, ABundleListKeepsItsOrderAndLargeSizes)
{
    // The name b comes twice: the later entry wins but keeps the first one's place. The size of a
    // is given as text and is above 4294967296, so it would not fit in 32 bits.
    const auto index = XmlHelper::DocToList(R"({"BundleList": [{"N": "b", "H": "old", "S": 1},
        {"R": "", "N": "a", "H": "x", "S": "5000000000"}, {"R": 105, "N": "b", "H": "new", "S": 2}]})");
    ASSERT_TRUE(index);
    // An entry with an R lies in the download folder under that R; one without lies in the
    // package.
    EXPECT_EQ(index->Find("b")->LocalPath, assets.Folder() / "assetbundle/105/b");
    EXPECT_EQ(index->Find("a")->LocalPath, assets.Folder() / "package/assetbundle/a");
    EXPECT_EQ(AbPathHelper::GetRaletivePath(index->Find("b")->LocalPath), "/assetbundle/105/b");
    EXPECT_THAT(XmlHelper::ListToJson(*index),
                testing::EndsWith(
                    R"("},"BundleList":[{"R":"105","N":"b","H":"new","S":2},{"N":"a","H":"x","S":5000000000}]})"));
}

TEST_F(LocalFiles, AListWithOneBadEntryIsRefused)
{
    // The first entry is valid, so a refusal can only come from the one put in after it.
    const auto read = [](const std::string& entry)
    { return XmlHelper::DocToList(R"({"BundleList": [{"N": "a", "H": "x", "S": 1}, )" + entry + "]}"); };
    for (const std::string name : {"", ".", "..", "../up", R"(a\\b)", R"(a\u0000)"})
    {
        EXPECT_FALSE(read(R"({"H": "x", "S": 1, "N": ")" + name + "\"}")) << name;
        // N and R both become parts of a path, so the same names are refused for both. Only an
        // empty R is fine, as it means the package.
        EXPECT_EQ(read(R"({"H": "x", "S": 1, "N": "b", "R": ")" + name + "\"}").has_value(), name.empty()) << name;
    }
    for (const char* const entry : {"7", R"({"N": "b", "S": 1})", R"({"N": "b", "H": "x", "S": 1.5})", "{"})
        EXPECT_FALSE(read(entry)) << entry;
    EXPECT_FALSE(XmlHelper::DocToList("[]"));
    // An empty list is a valid result, unlike a refused one.
    EXPECT_TRUE(XmlHelper::DocToList(R"({"BundleList": []})")->empty());
}

TEST_F(LocalFiles, ABundleIsCheckedAndItsDownloadRemembered)
{
    const std::string path = assets.Folder() / "b";
    const ResInfo target{"1", path, HashHelper::MD5Data("soup"), "b", 4};
    // True means that the bundle has to be fetched. First there is no file; then "soap" has the
    // right size of 4 but another hash; "soup" matches in both.
    EXPECT_TRUE(ResInfo::CheckInfo(path, target));
    Files::Write(path, "soap");
    EXPECT_TRUE(ResInfo::CheckInfo(path, target));
    Files::Write(path, "soup");
    EXPECT_FALSE(ResInfo::CheckInfo(path, target));

    const ResumeFile resume("7");
    for (const char* const name : {"a", "b", "", "a"})
        resume.Append(name);
    EXPECT_EQ(Files::Read(assets.Folder() / "assetbundle/ResumeTemp7.txt"), "|a|b||a");
    // Reading drops the empty name and the repeated one, though the file keeps them.
    EXPECT_THAT(resume.Read(), testing::ElementsAre("a", "b"));
}

TEST_F(LocalFiles, TheControlLayoutFallsBackToTheRowOfTheScreen)
{
    assets.AddTable("button_location", R"(
        items { id_key: 1 height_weight_ratio_max_limit: 0.5 click_x_axis: 1 }
        items { id_key: 2 height_weight_ratio_min_limit: 0.5 height_weight_ratio_max_limit: 0.7 click_x_axis: 2 })");
    assets.Open();
    const std::string path = assets.Folder() / "player_data_local.bin";
    DataSaveManager::CachePlayerDataControlPos(0, {{1.25f, -3.37f}});
    const std::string saved = *Files::Read(path);
    DataSaveManager::ResetPlayerDataControlPos(0);
    // A reset leaves a frame of length 0, not a missing file.
    EXPECT_EQ(Files::Read(path), std::string(4, '\0'));

    // The last whole frame counts.
    Files::Write(path, std::string(4, '\0') + saved + "\x7f\xff\xff\xff!");
    const auto positions = DataSaveManager::GetVector2s(0);
    ASSERT_EQ(positions.size(), 7u);
    // Positions are kept in tenths and cut toward zero: 1.25 becomes 1.2 and -3.37 becomes -3.3.
    // The other six controls were not saved and come from the table row whose ratio limits fit the
    // screen.
    EXPECT_EQ(positions[0], (Vector2{1.2f, -3.3f}));
    EXPECT_EQ(positions[1].x, 2);

    DataSaveManager::ResetPlayerDataControlPos(0);
    // A square screen has a ratio of 1, above the limits of both rows, so the seven positions stay
    // zero.
    Resize(1000, 1000);
    EXPECT_EQ(DataSaveManager::GetVector2s(0), std::vector<Vector2>(7));
}

TEST_F(LocalFiles, AZeroInTheControlLayoutTakesNoBytes)
{
    using namespace std::string_literals;
    assets.Open();
    DataSaveManager::CachePlayerDataControlPos(0, {{}, {12.3f, 0}});
    EXPECT_EQ(Files::Read(assets.Folder() / "player_data_local.bin"),
              "\0\0\0\x0c\x0a\x02\x12\0\x0a\x06\x08\x01\x12\x02\x08\x7b"s);
    // A value with one decimal survives exactly, and the missing Y reads back as 0.
    EXPECT_EQ(DataSaveManager::GetVector2s(0).at(1).x, 12.3f);
    DataSaveManager::ResetPlayerDataControlPos(0);
}

TEST_F(LocalFiles, TheControlsAreSavedInTheOrderOfTheirIndexes)
{
    assets.Open();
    std::vector<Vector2> positions;
    for (const char mark : std::string_view("ABCDEFG"))
        positions.push_back({(static_cast<float>(mark) + 0.5f) / 10, 0});
    DataSaveManager::CachePlayerDataControlPos(0, positions);

    // In tenths, each X is the one byte of its letter.
    std::string marks = *Files::Read(assets.Folder() / "player_data_local.bin");
    std::erase_if(marks, [](char byte) { return byte < 'A' || byte > 'G'; });
    EXPECT_EQ(marks, "ABCDEFG");
    DataSaveManager::ResetPlayerDataControlPos(0);
}

TEST_F(LocalFiles, SmallHelpers)
{
    // Each character of the second text separates on its own. An empty part is an error, not a 0.
    EXPECT_EQ(Utils::SplitString2Int32s("1,-2;3", ",;"), (std::vector{1, -2, 3}));
    EXPECT_THROW(Utils::SplitString2Int32s("1,,3", ","), std::invalid_argument);
    EXPECT_TRUE(Utils::FloatEqual(1, 1.0000009f) && !Utils::FloatEqual(1, 1.000002f));

    // Run is in the loop's increment, so a frame follows each BeginTime. The second BeginTime does
    // not restart the measurement, which is why two frames of 125 ms give 250.
    for (int i = 0; i < 2; ++i, Run())
        PerformanceHelper::BeginTime("load");
    PerformanceHelper::EndTime("load");
    EXPECT_EQ(CountLogged("key = load, ms = 250"), 1);
}

} // namespace
} // namespace brigade

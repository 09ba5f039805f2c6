/*
 * Covers the helpers for files, hashes, interned strings, preferences and archives, each on a
 * temporary folder of its own. File helpers take local paths and web addresses alike, so some
 * tests start a small local server. Results that need time are tasks or routines, which tests
 * drive by running frames until they are done. Many checks are about failing input: a missing
 * file, a wrong password, a damaged archive or a path that leads outside the target.
 */
#include "framework/io/GFUtils.h"
#include "framework/io/HashHelper.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/io/ZipUtils.h"
#include "framework/resources/UniqueString.h"
#include "support/CapturedLog.h"
#include "support/HttpServer.h"
#include "support/RunFrames.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

namespace brigade
{

namespace
{

using testing::ElementsAre;

// Gives paths relative to the folder by cutting off its name and the separator behind it. The
// order is that of Recursive: a folder's own files come before those of its subfolders.
std::vector<std::string> FilesBelow(const std::string& folder)
{
    std::vector<std::string> files;
    GFUtils::Recursive(folder, files);
    for (std::string& file : files)
        file.erase(0, folder.size() + 1);
    return files;
}

} // namespace

TEST(GFUtils, CopiesAndDeletesFolders)
{
    const TemporaryFolder folder;
    CapturedLog log;
    GFUtils::WriteFile(folder / "a/z", "old");
    GFUtils::WriteFile(folder / "a/b/2", "two");
    GFUtils::WriteFile(folder / "copy/z", "to be replaced");
    // Writing to a web address does nothing and logs nothing, as the check for an empty log
    // further down shows.
    GFUtils::WriteFile("http://nowhere/file", "ignored");

    // Merges into an existing folder: copy/z is overwritten, and copy/b/2 is added along with its
    // folder.
    GFUtils::CopyDirectory(folder / "a", folder / "copy");
    // For a folder, CopyFile takes only the files directly inside, so flat gets z but not b/2.
    GFUtils::CopyFile(folder / "a", folder / "flat");
    GFUtils::CopyFile(folder / "a/b/2", folder / "single");
    EXPECT_THAT(FilesBelow(folder.Path()), ElementsAre("single", "a/z", "a/b/2", "copy/z", "copy/b/2", "flat/z"));
    EXPECT_EQ(GFUtils::ReadFile(folder / "copy/z").Result(), "old");

    GFUtils::DeleteDir(folder / "copy");
    GFUtils::DeleteDir(folder / "single");
    EXPECT_FALSE(GFUtils::isFileExist(folder / "copy/z"));
    EXPECT_TRUE(GFUtils::isFileExist(folder / "single")) << "only folders are deleted";
    EXPECT_TRUE(log.lines.empty());

    // A missing file reads as an empty text and is logged, so the result alone doesn't tell it
    // from an empty file.
    EXPECT_EQ(GFUtils::ReadFile(folder / "missing").Result(), "");
    GFUtils::CopyDirectory(folder / "missing", folder / "copy");
    EXPECT_EQ(log.lines.size(), 2);
}

TEST(GFUtils, ReadsContentAddresses)
{
    const TemporaryFolder folder;
    CapturedLog log;
    const HttpServer server(
        [](const HttpServer::Request& request) -> HttpServer::Answer
        {
            if (request.head.starts_with("GET /here "))
                return {"content"};
            return {"", "404 Not Found"};
        });

    // The file is complete when the call returns, without running frames, unlike the reads below.
    GFUtils::CopyFile(server.Url() + "/here", folder / "file");
    EXPECT_EQ(Files::Read(folder / "file"), "content");
    EXPECT_TRUE(GFUtils::isFileExist(server.Url() + "/here"));
    EXPECT_FALSE(GFUtils::isFileExist(server.Url() + "/gone"));

    auto here = GFUtils::ReadFile(server.Url() + "/here");
    auto gone = GFUtils::ReadFileBytes(server.Url() + "/gone");
    EXPECT_TRUE(RunFramesUntil([&] { return here.IsDone() && gone.IsDone(); }));
    EXPECT_EQ(here.Result(), "content");
    // Bytes tell a failed read from an empty file, which the text version can't do.
    EXPECT_EQ(gone.Result(), std::nullopt);
}

TEST(HashHelper, TellsTheShortText)
{
    const TemporaryFolder folder;
    Files::Write(folder / "empty", "");
    // The short text is the middle 16 of the 32 hex digits of an MD5 sum.
    EXPECT_EQ(HashHelper::MD5String(""), "8f00b204e9800998");
    EXPECT_EQ(HashHelper::MD5File(folder / "empty"), "8f00b204e9800998");
    // A file that can't be read gives an empty text and not the sum of empty content, so callers
    // can tell the two apart.
    EXPECT_EQ(HashHelper::MD5File(folder / "missing"), "");
}

TEST(UniqueString, ForgetsOnlyRemovableCopies)
{
    const auto removable = UniqueString::Intern(std::string("removable"), true);
    const auto permanent = UniqueString::Intern(std::string("permanent"), false);
    // Asking again with false returns the existing copy and does not make it permanent: Clear
    // forgets it all the same.
    EXPECT_EQ(UniqueString::Intern("removable", false), removable);

    UniqueString::Clear();
    EXPECT_EQ(UniqueString::IsInterned("removable"), nullptr);
    EXPECT_EQ(UniqueString::IsInterned("permanent"), permanent);
    // Clear only drops the entry from the table. A holder keeps its text alive, but interning the
    // same text later may give a different pointer.
    EXPECT_EQ(*removable, "removable");
}

TEST(PlayerprefsManager, KeepsBoolsAsInts)
{
    const TemporaryFolder folder;

    PlayerprefsManager::SetBool("yes", true);
    PlayerprefsManager::SetInt("five", 5);
    EXPECT_EQ(PlayerprefsManager::GetInt("yes", 0), 1);
    // The stored 5 reads as false although the default is true: the default is only for missing
    // keys, and a number other than 0 is not enough to count as true.
    EXPECT_FALSE(PlayerprefsManager::GetBool("five", true));
    EXPECT_TRUE(PlayerprefsManager::GetBool("missing", true));
    PlayerprefsManager::Delete("yes");
    EXPECT_FALSE(PlayerprefsManager::HasKey("yes"));

    PlayerprefsManager::Save();
    // Clear empties the values in memory and leaves the file alone, so what was saved before can
    // still be read from disk.
    PlayerprefsManager::Clear();
    EXPECT_FALSE(PlayerprefsManager::HasKey("five"));
    EXPECT_EQ(Preferences(folder / "preferences.json").Get("five", 0), 5);
}

TEST(ZipUtils, PacksOneArchiveOrPartsOfALength)
{
    const TemporaryFolder folder;
    std::vector<std::string> paths{folder / "in/one", folder / "in/two", folder / "in/deep/three"};
    for (const std::string& path : paths)
        Files::Write(path, "content of " + path);
    std::filesystem::create_directories(folder / "parts");

    // With -1 everything goes into one archive. Entries carry only the file name, so in/deep/three
    // becomes "three", and the list of paths is left as it was.
    ZipUtils::Zip(folder / "all.zip", paths, -1, "secret");
    const ZipReader all(folder / "all.zip", "secret");
    ASSERT_EQ(all.Entries().size(), 3);
    EXPECT_EQ(all.Entries()[2].name, "three");
    EXPECT_EQ(all.Read(2), "content of " + paths[2]);
    EXPECT_THROW(ZipReader(folder / "all.zip", "wrong").Read(2), std::runtime_error);

    // Each content is longer than 10 bytes, so every file fills a part of its own. Parts are
    // numbered from 1 before the extension, and this way of packing empties the caller's list.
    ZipUtils::Zip(folder / "parts/logs.zip", paths, 10, "");
    EXPECT_THAT(FilesBelow(folder / "parts"), ElementsAre("logs_1.zip", "logs_2.zip", "logs_3.zip"));
    EXPECT_THAT(paths, testing::IsEmpty());
}

TEST(ZipUtils, UnpacksOneFileAFrameAndNothingOutside)
{
    const TemporaryFolder folder;
    ZipWriter writer(folder / "archive");
    // Five of the eight names lead out of the target by dots, a leading slash or backslashes, and
    // must be skipped. Only "a" has content; the rest are empty.
    for (const char* name : {"a", "../b", "/c", "x/../../d", "..\\e", "deep/f", "..\\folder/", "g"})
        writer.Add(name, name[0] == 'a' ? "four" : "");
    writer.Close();

    std::vector<float> progress;
    auto routine = ZipUtils::UnZip(
        folder / "archive", folder / "out", [&](float done) { progress.push_back(done); }, "");
    // The first file is unpacked in the call itself, before any frame. Progress goes by bytes, and
    // "a" holds all of them, so it already stands at 1.
    EXPECT_THAT(progress, ElementsAre(1));
    EXPECT_TRUE(RunFramesUntil([&] { return routine.IsDone(); }));
    // One report for each of the three files written; the skipped entries make none.
    EXPECT_EQ(progress.size(), 3);
    EXPECT_THAT(FilesBelow(folder.Path()), ElementsAre("archive", "out/a", "out/g", "out/deep/f"));
    EXPECT_FALSE(std::filesystem::exists(folder / "folder"));

    ZipWriter empty(folder / "empty");
    // An archive with no bytes in it has to report 1 and not the result of dividing 0 by 0.
    empty.Add("nothing", "");
    empty.Close();
    auto unpacked = ZipUtils::UnZip(
        folder / "empty", folder / "out", [](float done) { EXPECT_EQ(done, 1); }, "");
}

TEST(ZipUtils, GzipGoesThereAndBack)
{
    // The different ending shows that the last bytes survive, which a text of equal letters would
    // not.
    const std::string text = std::string(100'000, 'x') + "end";
    const std::string packed = ZipUtils::Zip(text);
    EXPECT_LT(packed.size(), 1000);
    EXPECT_EQ(ZipUtils::UnZip(packed), text);
    EXPECT_EQ(ZipUtils::UnZip(ZipUtils::Zip("")), "");
    // Half an archive throws instead of returning the part that could be read, and so does text
    // that was never packed.
    EXPECT_THROW(ZipUtils::UnZip(packed.substr(0, packed.size() / 2)), std::runtime_error);
    EXPECT_THROW(ZipUtils::UnZip(text), std::runtime_error);
}

TEST(GFUtils, DoesNotWaitForeverForAServerThatDripsBytes)
{
    CapturedLog log;
    // The server sends its body in drips, so a limit on silence alone would not end the wait. The
    // blocking call has to give up on its own, answer false and log the address.
    const HttpServer server([](const HttpServer::Request&)
                            { return HttpServer::Answer{.body = std::string(100'000, 'x'), .drips = true}; });
    EXPECT_FALSE(GFUtils::isFileExist(server.Url()));
    EXPECT_TRUE(log.Has(LogLevel::Error, server.Url()));
}

} // namespace brigade

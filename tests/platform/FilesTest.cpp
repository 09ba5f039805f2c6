#include "platform/io/Files.h"
#include "platform/io/Preferences.h"
#include "support/CapturedLog.h"
#include "support/TemporaryFolder.h"

#include <cmath>
#include <csignal>
#include <functional>
#include <gmock/gmock.h>
#include <sys/syscall.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>

namespace
{

std::function<void(int descriptor)> sOnSync;

} // namespace

/// Stands in for the C library's, which is the only way to see the call without a power cut.
extern "C" int fsync(int descriptor)
{
    if (sOnSync)
        sOnSync(descriptor);
    return static_cast<int>(syscall(SYS_fsync, descriptor));
}

namespace brigade
{

namespace
{

std::ptrdiff_t CountFiles(const std::string& folder)
{
    const std::filesystem::directory_iterator files(folder);
    return std::distance(begin(files), end(files));
}

} // namespace

TEST(Files, ReplaceTheOldContentAndLeaveNothingBeside)
{
    const TemporaryFolder folder;
    const std::string path = folder / "deep/er/file";

    EXPECT_TRUE(Files::Write(path, "a longer first content"));
    EXPECT_TRUE(Files::Write(path, std::string("a\0b", 3)));

    EXPECT_EQ(Files::Read(path), std::string("a\0b", 3));
    EXPECT_EQ(CountFiles(folder / "deep/er"), 1);
}

TEST(Files, SyncTheNewContentBeforeItReplacesTheOld)
{
    const TemporaryFolder folder;
    Files::Write(folder / "file", "old");

    std::string seen;
    sOnSync = [&](int descriptor) {
        seen +=
            *Files::Read("/proc/self/fd/" + std::to_string(descriptor)) + " beside " + *Files::Read(folder / "file");
    };
    Files::Write(folder / "file", "new");
    sOnSync = nullptr;
    EXPECT_EQ(seen, "new beside old");
}

TEST(Files, LeaveNothingOfAKilledProcessBesideTheNextContent)
{
    const TemporaryFolder folder;
    Files::Write(folder / "file", "old");
    if (const pid_t writer = fork(); writer == 0)
    {
        sOnSync = [](int) { std::raise(SIGKILL); };
        Files::Write(folder / "file", "a content that is never finished");
        std::_Exit(0);
    }
    else
        waitpid(writer, nullptr, 0);
    EXPECT_EQ(CountFiles(folder.Path()), 2);
    EXPECT_EQ(Files::Read(folder / "file"), "old");

    Files::Write(folder / "file", "new");
    EXPECT_EQ(Files::Read(folder / "file"), "new");
    EXPECT_EQ(CountFiles(folder.Path()), 1);
}

TEST(Files, HoldOneWholeContentWhenSeveralAreWrittenAtOnce)
{
    const TemporaryFolder folder;
    std::vector<std::jthread> writers;
    for (const char letter : {'a', 'b', 'c'})
        writers.emplace_back(
            [path = folder / "file", ours = std::string(100'000, letter)]
            {
                for (int i = 0; i < 20; ++i)
                {
                    EXPECT_TRUE(Files::Write(path, ours));
                    const std::string text = *Files::Read(path);
                    EXPECT_TRUE(text == std::string(ours.size(), text[0]));
                }
            });
}

TEST(Files, ReportWhatTheyCannotDo)
{
    const TemporaryFolder folder;
    CapturedLog log;

    EXPECT_EQ(Files::Read(folder / "missing"), std::nullopt);
    EXPECT_EQ(Files::Read(folder.Path()), std::nullopt);
    EXPECT_FALSE(Files::Write(folder.Path(), "a folder stands there"));
    Files::Write(folder / "file", "");
    std::string reason;
    EXPECT_FALSE(Files::Write(folder / "file/inside", "", &reason));

    EXPECT_EQ(reason, "Not a directory");
    EXPECT_TRUE(log.Has(LogLevel::Error, folder / "missing"));
    EXPECT_EQ(log.lines.size(), 4);
}

TEST(Files, AreKeptInTheAccountsHomeWhenTheEnvironmentNamesNone)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a process looks for its folders only once
    const auto printFolder = []
    {
        unsetenv("HOME");
        unsetenv("XDG_DATA_HOME");
        std::fputs(Files::WritableFolder().c_str(), stderr);
        std::_Exit(0);
    };
    EXPECT_EXIT(printFolder(), testing::ExitedWithCode(0), "^/.+/\\.local/share/brigade$");
}

TEST(Preferences, KeepEveryKindOfValueAcrossRuns)
{
    const TemporaryFolder folder;
    const std::string path = folder / "preferences.json";
    const std::string text("\xff\0\"", 3);
    {
        Preferences preferences(path);
        preferences.Set("whole", -2147483647 - 1);
        preferences.Set("float", 0.1f);
        preferences.Set("round float", 3.0f);
        preferences.Set("no number", std::nanf(""));
        preferences.Set("text", text);
        preferences.Set("gone", 1);
        preferences.Delete("gone");
        preferences.Save();
    }

    const Preferences preferences(path);
    EXPECT_EQ(preferences.Get("whole", 0), -2147483647 - 1);
    EXPECT_EQ(preferences.Get("float", 0.0f), 0.1f);
    EXPECT_EQ(preferences.Get("round float", 0.0f), 3.0f);
    EXPECT_EQ(preferences.Get("text", std::string()), text);
    EXPECT_FALSE(preferences.Has("gone"));
    EXPECT_EQ(preferences.Get("text", 7), 7) << "a value of another kind counts as absent";
}

TEST(Preferences, WriteOnlyWhatChangedHere)
{
    const TemporaryFolder folder;
    const std::string path = folder / "preferences.json";
    Preferences ours(path);
    for (const char* const key : {"kept", "changed", "deleted"})
        ours.Set(key, 1);
    ours.Save();

    Preferences theirs(path);
    theirs.Set("changed", 2);
    theirs.Delete("deleted");
    theirs.Set("new", 2);
    theirs.Save();
    ours.Set("kept", 3);
    ours.Set("changed", 1); // which it is here
    ours.Save();

    Preferences merged(path);
    EXPECT_EQ(merged.Get("kept", 0), 3);
    EXPECT_EQ(merged.Get("changed", 0), 2);
    EXPECT_EQ(merged.Get("new", 0), 2);
    EXPECT_FALSE(merged.Has("deleted"));

    ours.Clear();
    ours.Set("after", 4);
    ours.Save();
    EXPECT_FALSE(Preferences(path).Has("new"));
    EXPECT_TRUE(Preferences(path).Has("after"));
}

TEST(Preferences, SaveOnceTheDiskTakesThemAgain)
{
    const TemporaryFolder folder;
    CapturedLog log;
    const std::string path = folder / "home/preferences.json";
    Files::Write(folder / "home", "no room for a folder");
    Preferences preferences(path);
    preferences.Set("volume", 7);
    EXPECT_EQ(preferences.Save(), "Not a directory");
    std::filesystem::remove(folder / "home");
    EXPECT_EQ(preferences.Save(), "");
    EXPECT_EQ(Preferences(path).Get("volume", 0), 7);
}

TEST(Preferences, SetADamagedFileAside)
{
    const TemporaryFolder folder;
    CapturedLog log;
    for (const char* damaged : {"", "{\"a\":", "[1]"})
    {
        Files::Write(folder / "file", damaged);
        Preferences preferences(folder / "file");
        EXPECT_FALSE(preferences.Has("a"));
        preferences.Set("b", 2);
        preferences.Save();
        EXPECT_EQ(Preferences(folder / "file").Get("b", 0), 2);
        EXPECT_EQ(Files::Read(folder / "file.damaged"), damaged);

        const std::string later = std::string("later ") + damaged;
        Files::Write(folder / "file", later);
        preferences.Set("c", 3);
        preferences.Save();
        EXPECT_EQ(Preferences(folder / "file").Get("b", 0), 2);
        EXPECT_EQ(Files::Read(folder / "file.damaged"), later);
    }
    EXPECT_EQ(log.lines.size(), 6);
}

} // namespace brigade

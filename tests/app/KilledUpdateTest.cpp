/*
 * Kills a real client process again and again during its update and checks what it leaves on disk.
 * A round starts the client against a content server that also injects faults, kills it, and then
 * boots the resource manager in this process on the same data folder. The bundles found there must
 * all belong to one version, either the served one or the one before. A further version is
 * published only once the served one has been reached. A last client is left to finish
 * undisturbed.
 */
#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/config/VersionManager.h"
#include "client/update/HotResourceManager.h"
#include "framework/resources/LoaderAB.h"
#include "frontend/hotupdate/PublishedLists.h"
#include "platform/io/Zip.h"
#include "support/CapturedLog.h"
#include "support/ContentServer.h"
#include "support/TemporaryFolder.h"
#include "support/app/RunningApp.h"

#include <fcntl.h>
#include <spawn.h>
#include <sys/wait.h>

#include <fmt/core.h>
#include <gtest/gtest.h>

#include <atomic>
#include <random>
#include <set>

namespace brigade
{
namespace
{

namespace fs = std::filesystem;
using namespace std::chrono_literals;

/// A device with the real client, in a process of its own, and a content server that publishes version after version.
class KilledUpdate : public testing::Test
{
protected:
    // Version 1 is a copy of the packaged bundles. Publish builds each version from the one
    // before, so this folder has to exist before version 2 is published.
    KilledUpdate()
    {
        Files::SetFolders(data, BRIGADE_PACKAGE);
        Config::Unload();
        fs::create_directories(Served(1));
        fs::copy(AbPath(), Served(1));
    }

    // The bundle dictionary and the configuration outlive the fixture, so they are cleared for the
    // tests that follow.
    ~KilledUpdate() override
    {
        LoaderAB::SetABDict({});
        Config::Unload();
    }

    static std::string AbPath() { return BRIGADE_PACKAGE "/assetbundle"; }
    std::string ConfigFolder() const { return ConfigServer::GetConfigUrl(folder / "served"); }
    std::string Served(int version) const { return fmt::format("{}/{}", ConfigFolder(), version); }
    std::string Downloaded(int version) const { return fmt::format("{}/assetbundle/{}", data, version); }

    /// The version before, with other tables and scripts and a few other bundles.
    void Publish(int version)
    {
        // Hard links spare copying the bytes of the bundles that stay the same.
        fs::copy(Served(version - 1), Served(version),
                 fs::copy_options::create_hard_links | fs::copy_options::recursive);
        for (const std::string_view name : PublishedLists::CheckedBundles)
        {
            ZipWriter bundle(fmt::format("{}/{}", Served(version), name));
            bundle.Add(fmt::format("assets/abresources/version{}.txt", version), "new");
            bundle.Close();
        }
        // Five draws from ten names may coincide, so one to five extra bundles change, each 1 to
        // 300,000 bytes long and filled with the version's number.
        for (int i = 0; i < 5; ++i)
            Files::Write(fmt::format("{}/extra{}.bundle", Served(version), random() % 10),
                         std::string(1 + random() % 300'000, static_cast<char>(version)));
        // The lists come after the bundles they describe, and the server configuration comes last,
        // so it names a version whose folder is already filled.
        PublishedLists::Write(Served(version));
        Files::Write(ConfigFolder() + "/" + ConfigServer::CONFIG_SERVER,
                     RunningApp::ServerConfigText(
                         {{"res_ver", std::to_string(version)}, {"res_update", "true"}, {"down_thread", "3"}}));
    }

    // The caller has to wait for the returned process. Its standard output goes to a file that is
    // emptied at each start, so a failure message shows the last client's words only.
    pid_t StartClient(const char* command) const
    {
        const std::string address = "cdn_path=" + server.Url();
        const std::string scratch = "TMPDIR=" + folder.Path(); // a killed client leaves its temporary folder
        const char* const words[] = {"/usr/bin/env", scratch.c_str(), BRIGADE_DRIVE,   "--real-time", "--data",
                                     data.c_str(),   "--local",       address.c_str(), command,       nullptr};
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, STDOUT_FILENO, output.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
        pid_t client = 0;
        // posix_spawn returns its error instead of setting errno, so the result is kept while the
        // file actions are released, and only then checked.
        const int error = posix_spawn(&client, words[0], &files, nullptr, const_cast<char* const*>(words), environ);
        posix_spawn_file_actions_destroy(&files);
        if (error)
            throw std::runtime_error("the client does not start");
        return client;
    }

    /// Kills a client a moment after one of its first requests, or after it has written the new list.
    void RunAndKill(int version)
    {
        std::atomic<int> requestsLeft = static_cast<int>(1 + random() % 9);
        // The callback refers to a local counter, so it must be taken off the server before this
        // method returns. It has a generator of its own, which keeps the fixture's generator out
        // of the callback.
        server.SetFaults(
            [&requestsLeft, dice = std::mt19937(random())](const std::string& name) mutable
            {
                // One bundle in four is spoilt, but only one other file in twenty. A spoilt list
                // takes 100 off a counter of at most 9, which ends the waiting at once.
                const bool isSpoilt = dice() % (name.ends_with(".bundle") ? 4 : 20) == 0;
                // Without its lists the client only shows a dialog.
                requestsLeft -= isSpoilt && !name.ends_with(".bundle") ? 100 : 1;
                return static_cast<ContentServer::Fault>(isSpoilt ? 1 + dice() % 5 : 0);
            });

        const std::string list = Downloaded(version) + "/SkarnelBundleList.json";
        // For a missing file this gives the smallest time instead of throwing, so the creation of
        // the list counts as a change too.
        const auto written = [&]
        {
            std::error_code none;
            return fs::last_write_time(list, none);
        };
        const auto before = written();
        const pid_t client = StartClient("state Never");
        const auto giveUp = std::chrono::steady_clock::now() + 20s;
        while (requestsLeft > 0 && written() == before && std::chrono::steady_clock::now() < giveUp)
            std::this_thread::sleep_for(100us);
        // Up to 8 milliseconds more spread the kills over different points of the client's work.
        std::this_thread::sleep_for(random() % 8000 * 1us);

        int status = 0;
        kill(client, SIGKILL);
        waitpid(client, &status, 0);
        // A client that had already exited would report its exit code here, and the round would
        // have interrupted nothing.
        EXPECT_TRUE(WIFSIGNALED(status) && WTERMSIG(status) == SIGKILL)
            << "it ended by itself: " << Files::Read(output).value_or("");
        server.SetFaults({});
    }

    /// The version that the next start would have, after checking that every bundle is that version's.
    int VersionAtNextStart()
    {
        // The killed client's preferences are read from disk before the boot, as a fresh process
        // would find them.
        Preferences::OfDevice() = Preferences(data + "/preferences.json");
        HotResourceManager boot;
        EXPECT_TRUE(boot.CollectResource().IsDone());
        EXPECT_FALSE(boot.ForceHotUpdate());
        EXPECT_EQ(Names(data + "/assetbundle/parts"), std::set<std::string>());

        const int version = std::stoi(VersionManager::GetResVersion());
        LoaderAB loader;
        for (const auto& file : fs::directory_iterator(Served(version)))
        {
            const std::string name = file.path().filename();
            const std::string& used = loader.GetABPath(name);
            // A packaged bundle counts as right when its size matches, which saves reading it. A
            // downloaded one is compared byte for byte.
            const bool isPackaged = used.starts_with(AbPath()) && fs::file_size(used) == file.file_size();
            EXPECT_TRUE(name.ends_with(".json") || isPackaged || Files::Read(used) == Files::Read(file.path())) << name;
        }
        return version;
    }

    // A missing folder gives an empty set, just like an empty one, because the error code keeps
    // the iterator from throwing.
    static std::set<std::string> Names(const std::string& folder)
    {
        std::set<std::string> names;
        std::error_code none;
        for (const auto& file : fs::directory_iterator(folder, none))
            names.insert(file.path().filename());
        return names;
    }

    CapturedLog log;
    // The folder is declared before the paths and the server that are built from it. Members are
    // destroyed in reverse, so the server goes before its files do.
    TemporaryFolder folder;
    const std::string data = folder / "device";
    const std::string output = folder / "output"; ///< what the last client has printed
    ContentServer server{folder / "served"};
    // The runner's seed decides the random draws. The moment of a kill still depends on timing.
    std::mt19937 random{static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed())};
};

TEST_F(KilledUpdate, AlwaysLeavesAWholeVersionAndFetchesNoFinishedBundleTwice)
{
    int served = 2;
    Publish(served);
    for (int kills = 0; kills < 100 && !HasFailure(); ++kills)
    {
        // Taken before the client starts: whatever already lies under its final name must not be
        // requested in this round.
        const std::set<std::string> finished = Names(Downloaded(served));
        RunAndKill(served);
        for (const std::string& name : server.TakeRequests())
            EXPECT_FALSE(finished.contains(name)) << name;

        const int version = VersionAtNextStart();
        // While version 5 is served, the device may hold 4 or 5. It cannot be further behind,
        // since 5 was published only after 4 had been reached.
        EXPECT_TRUE(version == served || version == served - 1) << version << " while " << served << " is served";
        if (version == served)
            Publish(++served);
    }
    RecordProperty("versions", served);

    // Left alone, it updates and plays on without an error.
    int status = -1;
    waitpid(StartClient("lobby"), &status, 0);
    // The status is zero only for a client that exited by itself with code 0.
    EXPECT_EQ(status, 0) << Files::Read(output).value_or("");
    EXPECT_EQ(VersionAtNextStart(), served);
}

} // namespace
} // namespace brigade

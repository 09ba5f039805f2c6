#include "client/config/Config.h"
#include "client/config/ConfigPorts.h"
#include "client/config/ConfigServer.h"
#include "client/config/VersionManager.h"
#include "client/update/HotResourceManager.h"
#include "events/BaseEventType.h"
#include "events/EventManager1.h"
#include "framework/resources/LoaderAB.h"
#include "frontend/hotupdate/PublishedLists.h"
#include "frontend/hotupdate/ResumeFile.h"
#include "support/ContentServer.h"
#include "support/RecordingSdk.h"
#include "support/RunFrames.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

class Update : public RecordingSdkTest
{
protected:
    using Bundles = std::map<std::string, std::string>;
    using Fault = ContentServer::Fault;

    static inline const std::string Tables{PublishedLists::CheckedBundles[0]}, Lua{PublishedLists::CheckedBundles[1]};
    static inline const Bundles Packaged{{Tables, "tables 1"}, {Lua, "scripts 1"}, {"art", "art 1"}};
    static inline const Bundles Second{
        {Tables, "tables 2"}, {Lua, "scripts 2"}, {"art", "art 1"}, {"a b?#", "new"}, {Lua + ".part", "newer"}};

    Update()
    {
        Files::SetFolders(folder.Path(), folder / "package");
        WriteVersion(folder / "package/assetbundle", Packaged);
        SetServers(first, second);
        Start();
        EventManager1::Instance()->AddEvent(BaseEventType::ResourceErrorQuit, Listen<&Update::OnGivenUp>(this));
    }

    ~Update() override
    {
        EventManager1::Instance()->RemoveEvent(BaseEventType::ResourceErrorQuit, Listen<&Update::OnGivenUp>(this));
        LoaderAB::SetABDict({});
        ConfigServer::Shutdown();
        Config::Unload();
    }

    void SetServers(const ContentServer& one, const ContentServer& other) const
    {
        Files::Write(folder / "pre_config.bytes",
                     "[CONFIG]\napk_ver=1.2\nres_ver=1\nchannel=7\ncdn_path=" + one.Url() + "|" + other.Url());
        Config::Unload();
    }

    static void WriteVersion(const std::string& path, const Bundles& bundles)
    {
        for (const auto& [name, bytes] : bundles)
            Files::Write(path + "/" + name, bytes);
        PublishedLists::Write(path);
    }

    void Publish(const std::string& version, const Bundles& bundles, const std::string& more = "down_thread=2")
    {
        WriteVersion(folder / ("served/1.2/7/" + version), bundles);
        Files::Write(folder / "pre_configserver.bytes", "[CONFIG]\nres_ver=" + version + "\n" + more);
        ConfigServer::ReInit([](bool) {});
    }

    template <class T>
    T Await(Routine<T> routine)
    {
        EXPECT_TRUE(RunFramesUntil([&] { return routine.IsDone() || hasGivenUp; }));
        return routine.IsDone() ? routine.Result() : T();
    }

    void Boot()
    {
        hasGivenUp = false;
        monitoring.clear();
        first.TakeRequests();
        second.TakeRequests();
        Await(update.emplace().CollectResource());
    }

    /// A whole start, in the splash's order; false when it stops at a dialog.
    bool BootAndUpdate()
    {
        Boot();
        const bool differs = VersionManager::GetResVersion() != ConfigServer::Get("res_ver");
        if (!Await(update->CheckResourceForce(differs || update->ForceHotUpdate())))
            return false;
        if (!differs && !update->ForceHotUpdate())
            return true;
        if (!Await(update->CheckResource()))
            return false;
        if (update->Downloads().GetFileNumber() == 0)
            update->Commit();
        else
            Await(update->StartDownload());
        return !hasGivenUp;
    }

    /// What the loader would read for these names.
    static Bundles Loaded(const Bundles& names)
    {
        Bundles loaded;
        for (const auto& [name, bytes] : names)
            loaded[name] = Files::Read(LoaderAB().GetABPath(name)).value_or("missing");
        return loaded;
    }

    int Reports(const std::string& point) const
    {
        const std::string text = "\"log_point\":\"" + point + "\"";
        return static_cast<int>(std::ranges::count_if(monitoring, [&](auto& e) { return e.find(text) != e.npos; }));
    }

    void OnGivenUp() { hasGivenUp = true; }

    ConfigPorts ports;
    ContentServer first{folder / "served"}, second{folder / "served"};
    std::optional<HotResourceManager> update;
    bool hasGivenUp = false;
};

TEST_F(Update, FetchesWhatChangedAndKeepsTheRestWhereItIs)
{
    Publish("2", Second);
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_THAT(first.TakeRequests(), UnorderedElementsAre(Tables, Lua, "a b?#", Lua + ".part"));
    EXPECT_EQ(Loaded(Second), Second);
    EXPECT_EQ(VersionManager::GetResVersion(), "2");
    EXPECT_EQ(update->State(), UpdateState::Animing);
    EXPECT_EQ(update->Downloads().GetDownSize(), 25);
    EXPECT_EQ(update->Downloads().TotalSize(), 25);
    EXPECT_TRUE(update->IndexChanged());
    EXPECT_THAT(ResumeFile("2").Read(), IsEmpty());

    ASSERT_TRUE(BootAndUpdate());
    EXPECT_EQ(update->State(), UpdateState::Started);
    EXPECT_EQ(Loaded(Second), Second);

    // What the third version no longer lists stays usable.
    Publish("3", {{Tables, "tables 2"}, {Lua, "scripts 3"}, {"art", "art 1"}});
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_THAT(first.TakeRequests(), ElementsAre(Lua));
    Boot();
    EXPECT_EQ(LoaderAB().GetABPath(Lua), folder / ("assetbundle/3/" + Lua));
    EXPECT_EQ(LoaderAB().GetABPath("a b?#"), folder / "assetbundle/2/a b?#");
    EXPECT_EQ(LoaderAB().GetABPath("art"), folder / "package/assetbundle/art");
}

TEST_F(Update, AVersionWithNothingToDownloadStillGetsItsList)
{
    Publish("2", Second);
    ASSERT_TRUE(BootAndUpdate());
    Publish("3", Second);
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_FALSE(update->IndexChanged());
    Boot();
    EXPECT_FALSE(update->ForceHotUpdate());
    EXPECT_EQ(VersionManager::GetResVersion(), "3");
    EXPECT_EQ(Loaded(Second), Second);

    // Going back needs no download either, but what was loaded is stale.
    Publish("1", Packaged);
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_THAT(first.TakeRequests(), IsEmpty());
    EXPECT_TRUE(update->IndexChanged());
    EXPECT_EQ(Loaded(Packaged), Packaged);
}

TEST_F(Update, ABadServerIsPassedOverAndTheGoodOneIsAskedFirstFromThenOn)
{
    const std::pair<Fault, const char*> cases[] = {{Fault::Missing, "ResourceError"},
                                                   {Fault::Cut, "ResourceError"},
                                                   {Fault::Longer, "ResourceError"},
                                                   {Fault::Shorter, "ResourceError1"},
                                                   {Fault::Wrong, "ResourceError2"}};
    int version = 1;
    for (const auto& [fault, point] : cases)
    {
        const std::string name = std::to_string(++version);
        const Bundles bundles{{Tables, "tables " + name}, {Lua, "scripts " + name}};
        ConfigServer::Shutdown();
        Publish(name, bundles, "down_thread=0");
        first.SetFaults([&](const std::string& file) { return file.ends_with(".bundle") ? fault : Fault::None; });
        ASSERT_TRUE(BootAndUpdate()) << name;
        EXPECT_EQ(Loaded(bundles), bundles);
        EXPECT_EQ(Reports(point), 1) << name;
        EXPECT_EQ(first.TakeRequests().size(), 1u);
    }
}

TEST_F(Update, GivesUpAfterFourPassesAndGoesOnFromThereAtTheNextStart)
{
    Publish("2", Second, "down_thread=1");
    for (ContentServer* server : {&first, &second})
        server->SetFaults([](const std::string& file) { return file == Lua ? Fault::Wrong : Fault::None; });
    ASSERT_FALSE(BootAndUpdate());
    EXPECT_EQ(Reports("ResourceErrorAll"), 4);
    EXPECT_EQ(Reports("ResourceErrorQuit"), 1);
    EXPECT_FALSE(Files::Exists(folder / ("assetbundle/2/" + Lua)));
    Boot();
    EXPECT_EQ(VersionManager::GetResVersion(), "1");
    EXPECT_EQ(Loaded(Packaged), Packaged);

    // Of the finished bundles one rots meanwhile.
    Files::Write(folder / ("assetbundle/2/" + Tables), "tables ?");
    first.SetFaults({});
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_THAT(first.TakeRequests(), UnorderedElementsAre(Lua, Tables));
    EXPECT_EQ(Reports("ResourceErrorbreak"), 1);
    EXPECT_EQ(Loaded(Second), Second);
}

TEST_F(Update, WhatIsDamagedOnTheDeviceIsNotUsedAndIsFetchedAgain)
{
    struct Case
    {
        std::string file;
        std::optional<std::string> content;
        const char* point;
        std::string packagedAgain;
    };
    Publish("2", Second);
    for (const Case& each :
         {Case{Lua, "scripts ?", "ResourceInitError", Lua}, Case{Tables, "", "ForceHotUpdate1", Tables},
          Case{Lua, std::nullopt, "ForceHotUpdate1", Lua},
          Case{"SkarnelBundleList.json", "{\"BundleL", "BundleListMissing", Tables},
          Case{"SkarnelBundleList.json", std::nullopt, "BundleListMissing", Lua}})
    {
        SCOPED_TRACE(each.file);
        ASSERT_TRUE(BootAndUpdate());
        const std::string path = folder / ("assetbundle/2/" + each.file);
        each.content ? Files::Write(path, *each.content) : std::filesystem::remove(path);
        Boot();
        EXPECT_EQ(Reports(each.point), 1);
        EXPECT_TRUE(update->ForceHotUpdate());
        EXPECT_EQ(Loaded(Packaged)[each.packagedAgain], Packaged.at(each.packagedAgain));

        ASSERT_TRUE(BootAndUpdate());
        EXPECT_TRUE(update->IndexChanged());
        EXPECT_EQ(Loaded(Second), Second);
    }
}

TEST_F(Update, AnOlderPackageDoesNotPassItsBundlesOffAsThoseOfANewerOne)
{
    const Bundles newer{{Tables, "tables 2"}, {Lua, "scripts 2"}, {"art", "art 2"}};
    const Bundles updated{{Tables, "tables 2"}, {Lua, "scripts 3"}, {"art", "art 2"}};
    WriteVersion(folder / "package/assetbundle", newer);
    Publish("3", updated);
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_THAT(first.TakeRequests(), ElementsAre(Lua));

    WriteVersion(folder / "package/assetbundle", Packaged);
    Boot();
    EXPECT_EQ(VersionManager::GetResVersion(), "1");
    EXPECT_EQ(Loaded(Packaged), Packaged);
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_THAT(first.TakeRequests(), UnorderedElementsAre(Tables, "art"));
    EXPECT_EQ(Loaded(updated), updated);

    // Both copies go on with that, and a package whose list cannot be read is no reason to fetch everything.
    for (const Bundles& package : {newer, Packaged, newer})
    {
        WriteVersion(folder / "package/assetbundle", package);
        if (package == Packaged)
            Files::Write(folder / "package/assetbundle/SkarnelBundleList.json", "damaged");
        Boot();
        EXPECT_FALSE(update->ForceHotUpdate());
        EXPECT_EQ(Loaded(updated), updated);
    }
}

TEST_F(Update, TheCheckListNoticesABundleReplacedUnderTheSameVersion)
{
    Publish("2", Second);
    ASSERT_TRUE(BootAndUpdate());
    Publish("2", {{Lua, "scripts 2, mended"}});
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_EQ(Reports("ForceHotUpdate3"), 1);
    EXPECT_TRUE(update->IndexChanged());
    EXPECT_EQ(Loaded(Second)[Lua], "scripts 2, mended");
}

TEST_F(Update, NeedsBothListsFromOneOfTheServers)
{
    Publish("2", Second);
    for (const std::string list : {"SkarnelBundleListCheck.json", "SkarnelBundleList.json"})
        for (const Fault fault : {Fault::Missing, Fault::Shorter, Fault::Wrong})
        {
            for (ContentServer* server : {&first, &second})
                server->SetFaults([=](const std::string& file) { return file == list ? fault : Fault::None; });
            EXPECT_FALSE(BootAndUpdate());
            EXPECT_EQ(VersionManager::GetResVersion(), "1");
        }
    second.SetFaults({});
    EXPECT_TRUE(BootAndUpdate());
}

TEST_F(Update, AServerWithEmptyListsIsPassedOver)
{
    std::filesystem::create_directories(folder / "empty/1.2/7/2");
    WriteVersion(folder / "empty/1.2/7/2", {});
    const ContentServer empty{folder / "empty"};
    SetServers(empty, empty);
    Publish("2", Second);
    EXPECT_FALSE(BootAndUpdate());
    EXPECT_EQ(VersionManager::GetResVersion(), "1");

    SetServers(empty, second);
    Publish("2", Second);
    EXPECT_TRUE(BootAndUpdate());
    EXPECT_EQ(Loaded(Second), Second);
}

TEST_F(Update, AListThatCannotBeWrittenLeavesTheVersionAsItWas)
{
    Publish("2", Second);
    std::filesystem::create_directories(folder / "assetbundle/2/SkarnelBundleList.json/in the way");
    ASSERT_TRUE(BootAndUpdate());
    EXPECT_EQ(Reports("ResourceErrorEndSave"), 1);
    EXPECT_EQ(Loaded(Second), Second);
    EXPECT_EQ(VersionManager::GetResVersion(), "1");
    EXPECT_THAT(ResumeFile("2").Read(), Contains(Lua));
}

TEST_F(Update, AStartLeavesTheHalfDownloadedBundlesOfAnotherWindowAlone)
{
    ResInfo bundle;
    bundle.FileName = "art";
    const std::string running = DownloadAgent::TemporaryPath(bundle);
    const std::string ended = running.substr(0, running.rfind('.')) + ".999999999";
    Files::Write(running, "half");
    Files::Write(ended, "half");
    DownloadAgent::DeleteLeftovers();
    EXPECT_TRUE(Files::Exists(running));
    EXPECT_FALSE(Files::Exists(ended));
}

TEST_F(Update, TheTimeoutGrowsWithTheSizeAndThePass)
{
    const auto timeout = [&](const std::string& threshold, int64_t size, int times)
    {
        Publish("2", Packaged, threshold);
        ResInfo bundle;
        bundle.Size = size;
        bundle.DownloadTimeoutTimes = times;
        return DownloadAgent::Timeout(bundle);
    };
    EXPECT_EQ(timeout("down_threshold=10", 100 << 10, 4), 80);
    EXPECT_EQ(timeout("down_threshold=10", 10 << 20, 8), 8192);
    EXPECT_EQ(timeout("down_threshold=0", 10 << 20, 2), 40);
    EXPECT_EQ(timeout("", 10 << 20, 1), 20);
    EXPECT_GT(timeout("down_threshold=1", INT64_MAX, 8), 0);
}

} // namespace
} // namespace brigade

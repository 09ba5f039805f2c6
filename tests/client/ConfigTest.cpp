/*
 * Feeds the client's configuration code from files, small local servers and recorded reports, and
 * checks which version, server, channel or address it settles on. SetLocal and SetServed replace
 * the local and the served text, while ContentServer makes a folder that Fetch can then ask.
 * Values are cached, so a new text counts only after an unload or ReInit. Reports gather in
 * monitoring, which TakePoints empties as it reads, so each check sees what came since the last
 * one.
 */
#include "client/config/Config.h"
#include "client/config/ChannelManager.h"
#include "client/config/ConfigPorts.h"
#include "client/config/ConfigServer.h"
#include "client/config/IPManager.h"
#include "client/config/SplashLogHelper.h"
#include "client/config/VersionManager.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "support/HttpServer.h"
#include "support/RecordingSdk.h"
#include "support/RunFrames.h"

#include <atomic>
#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class Configuration : public RecordingSdkTest
{
protected:
    Configuration()
    {
        // The local text has to be in place before Start runs.
        SetLocal("");
        Start();
    }

    // Both hold static state, which would otherwise carry over into the next test.
    ~Configuration() override
    {
        ConfigServer::Shutdown();
        Config::Unload();
    }

    /// These lines win over the usual ones.
    void SetLocal(const std::string& lines)
    {
        // The first line with a key counts, so the usual values come last: a given apk_ver=1.3
        // stands before apk_ver=1.2.
        Files::Write(folder / "pre_config.bytes", "[CONFIG]\n" + lines + "\napk_ver=1.2\nres_ver=118\nchannel=7");
        Config::Unload();
    }

    // The answer has to come before init returns, as no frames are run here. Passing Init instead
    // of ReInit keeps the typed values that were already asked for.
    void SetServed(const std::string& lines, void (*init)(ConfigServer::Callback) = ConfigServer::ReInit)
    {
        Files::Write(folder / "pre_configserver.bytes", "[CONFIG]\n" + lines);
        bool isThere = false;
        init([&](bool success) { isThere = success; });
        EXPECT_TRUE(isThere);
    }

    /// A content server in a folder, with this text as its configuration.
    std::string ContentServer(const std::string& name, const std::string& text)
    {
        // The path holds the usual version 1.2 and channel 7; with other local values this file
        // would not be found.
        Files::Write(folder / (name + "/1.2/7/configserver.bytes"), text);
        return "file://" + folder / name;
    }

    static bool Fetch()
    {
        // Stays empty until the callback runs, which tells a missing answer from a failed one. A
        // missing one fails the test and counts as false.
        std::optional<bool> outcome;
        ConfigServer::Init([&](bool success) { outcome = success; });
        EXPECT_TRUE(RunFramesUntil([&] { return outcome.has_value(); }));
        return outcome.value_or(false);
    }

    /// The names of the log points since the last time.
    Lines TakePoints()
    {
        // Cuts out what stands between this key and the next quotation mark; events without the
        // key are dropped.
        constexpr std::string_view Key = "\"log_point\":\"";
        Lines points;
        for (const std::string& event : std::exchange(monitoring, {}))
            if (size_t at = event.find(Key); at != std::string::npos)
            {
                at += Key.size();
                points.push_back(event.substr(at, event.find('"', at) - at));
            }
        return points;
    }

    ConfigPorts ports;
};

TEST_F(Configuration, TheOverrideReplacesThePackagedTextAsAWhole)
{
    Files::SetFolders(folder.Path(), folder / "package");
    Files::Write(folder / "package/Resources/config.bytes", "[CONFIG]\napk_ver=9\ngm=true");
    // The packaged gm=true does not show through, since the two texts are not merged key by key.
    EXPECT_EQ(Config::Get("apk_ver") + Config::Get("gm"), "1.2");

    std::filesystem::remove(folder / "pre_config.bytes");
    EXPECT_EQ(Config::Get("apk_ver"), "1.2") << "it is read once";
    Config::Unload();
    EXPECT_EQ(Config::Get("apk_ver") + Config::Get("gm"), "9true");
    EXPECT_FALSE(Config::HasObb());
}

TEST_F(Configuration, TheResourceVersionIsTheNewerNumber)
{
    // The versions compare as numbers: 99 loses to the local 118, although as text it would sort
    // behind it. "0118" ties and is kept as written, while a path or a number that is too large
    // falls back to 118.
    for (const auto& [stored, expected] : std::map<std::string, std::string>{
             {"", "118"}, {"120", "120"}, {"99", "118"}, {"0118", "0118"}, {"../x", "118"}, {"99999999999", "118"}})
    {
        VersionManager::SetResVersion(stored);
        EXPECT_EQ(VersionManager::GetFullVersion(), "1.2." + expected) << stored;
    }
}

TEST_F(Configuration, OnlyAnotherPackageWipesPreferencesAndDownloads)
{
    Files::Write(folder / "assetbundle/120/data", "x");
    VersionManager::SetResVersion("120");
    VersionCheck::Instance().CheckVersion();
    // The second call for the same package adds no log point and deletes nothing.
    VersionCheck::Instance().CheckVersion();
    EXPECT_THAT(TakePoints(), ElementsAre("CheckVersionFirst"));
    EXPECT_TRUE(Files::Exists(folder / "assetbundle/120/data"));

    SetLocal("apk_ver=1.3");
    VersionCheck::Instance().CheckVersion();
    VersionCheck::Instance().CheckVersion();
    EXPECT_THAT(TakePoints(), ElementsAre("CheckVersionCover", "CheckVersionDelSuccess"));
    EXPECT_FALSE(std::filesystem::exists(folder / "assetbundle"));
    // The stored 120 went with the downloads, so the local 118 counts again.
    EXPECT_EQ(VersionManager::GetFullVersion(), "1.3.118");
}

TEST_F(Configuration, PreferencesThatCannotBeCopiedAreNotWiped)
{
    const auto startPackage = [&](const std::string& version)
    {
        SetLocal("apk_ver=" + version);
        VersionCheck::Instance().CheckVersion();
        return PlayerprefsManager::GetInt("Profile_Chef", 0);
    };
    const std::string copy = folder / "preferences.json.old", stored = folder / "preferences.json";
    // After the failed copy, the wipe must still happen whether the same package starts again
    // (1.3) or the former one returns (1.2).
    for (const char* const next : {"1.3", "1.2"})
    {
        startPackage("1.2");
        PlayerprefsManager::SetInt("Profile_Chef", 3);
        PlayerprefsManager::SetInt(PlayerprefsConst::T_KEY_fight_check_num, 5);
        VersionManager::SetResVersion("120");

        // A folder is in the way of the copy.
        std::filesystem::remove(copy);
        // The folder has something in it, so it cannot simply be replaced by the file.
        std::filesystem::create_directories(copy + "/in the way");
        // The profile survives the failed copy, but the values that belong to the former package
        // are dropped all the same.
        EXPECT_EQ(startPackage("1.3"), 3);
        EXPECT_EQ(VersionManager::GetFightCheckNum(), 0) << "this package's battles run differently";
        EXPECT_EQ(VersionManager::GetResVersion(), "118") << "the update was the other package's";
        std::filesystem::remove_all(copy);
        EXPECT_EQ(startPackage(next), 0);
        // The wiped value must be found in the copy.
        EXPECT_EQ(Preferences(copy).Get("Profile_Chef", 0), 3);
    }

    // What another window stores from now on is not wiped when this one closes.
    Preferences other(stored);
    other.Set("theirs", 1);
    other.Save();
    PlayerprefsManager::SetInt("ours", 1);
    PlayerprefsManager::Save();
    EXPECT_TRUE(Preferences(stored).Has("theirs"));
}

TEST_F(Configuration, TheFightCheckNumberFallsOnlyWhenTheServerAllowsIt)
{
    // The stored number rises to 5, stays there when the server says 3, and falls to 3 only
    // together with hot_update_back.
    for (const auto& [served, expected] : {std::pair("fight_check_num=5", 5), std::pair("fight_check_num=3", 5),
                                           std::pair("fight_check_num=3\nhot_update_back=true", 3)})
    {
        SetServed(served);
        VersionManager::SetFightCheckNum();
        EXPECT_EQ(VersionManager::GetFightCheckNum(), expected) << served;
    }
}

TEST_F(Configuration, AChannelThatIsNoNumberIsReportedAndChangesNothing)
{
    ChannelManager channel;
    EXPECT_EQ(channel.GetPB(), nullptr);
    channel.Init();
    SetLocal("channel=beta");
    channel.Init();
    // "beta" is no number, so the 7 from the first Init stays.
    EXPECT_EQ(channel.channelId, 7);
    EXPECT_THAT(TakePoints(), ElementsAre("ChannelInit", "ChannelInitError"));
}

TEST_F(Configuration, ALogPointReachesTheServicesThatItsNumberCallsFor)
{
    const auto report = [&](LOG_POINT point)
    {
        SplashLogHelper::Log(point, {{"param_1", "why"}});
        return bridge->TakeRequests();
    };
    EXPECT_THAT(report(LOG_POINT::CheckVersionFirst), ElementsAre());
    // The first point reaches monitoring only. GotoLogin also makes one request, without the sid,
    // and ResourceErrorQuit makes requests under both spellings of its name.
    EXPECT_THAT(monitoring, ElementsAre(AllOf(HasSubstr("LOGIN_EVENT"), HasSubstr(R"("param_1":"why","sid":)"))));
    EXPECT_THAT(report(LOG_POINT::GotoLogin),
                ElementsAre(AllOf(HasSubstr("'goto_login'"), HasSubstr("why"), Not(HasSubstr("\"sid\"")))));
    EXPECT_THAT(report(LOG_POINT::ResourceErrorQuit),
                AllOf(Contains(HasSubstr("'ResourceErrorQuit'")), Contains(HasSubstr("'resource_error_quit'"))));
}

TEST_F(Configuration, TheFirstGoodServerWinsAndAllOfItsListServeResources)
{
    const std::string bad = ContentServer("bad", "<html>"), good = ContentServer("good", "[CONFIG]\nres_ver=45");
    SetLocal("cdn_path=" + bad + "|" + good + "|file:///none");
    ASSERT_TRUE(Fetch());
    // Index 0 is still the first server of the list, even though its text was no configuration,
    // and it gets the resource version 45 from the good one. Index 3 lies past the three servers.
    EXPECT_EQ(ConfigServer::GetResourceUrl(0), bad + "/1.2/7/45");
    EXPECT_EQ(ConfigServer::GetResourceUrl(3), std::nullopt);

    // Bytes are credited by a server's fixed index, also after the list was reordered.
    ConfigServer::FreshDownloadSize(1, 5'000'000'000);
    ConfigServer::GetResourceUrlOrder();
    ConfigServer::FreshDownloadSize(2, 300);
    // No server has index 9. Its byte goes to server 1, which makes 5,000,000,000 + 1, a total
    // that also needs more than 32 bits.
    ConfigServer::FreshDownloadSize(9, 1);
    Lines order;
    for (const ServerData& server : ConfigServer::GetResourceUrlOrder())
        order.push_back(server.ToString());
    EXPECT_THAT(order, ElementsAre("1 / " + good + " / 5000000001", "2 / file:///none / 300", "0 / " + bad + " / 0"));
    // After the sort by downloaded bytes, index 0 means the good server.
    EXPECT_EQ(ConfigServer::GetResourceUrl(0), good + "/1.2/7/45");
    RunFramesUntil(
        [&]
        {
            return std::ranges::count_if(
                       monitoring, [](auto& event)
                       { return event.find("\"log_point\":\"ConfigServerError1") != std::string::npos; }) == 2;
        });
}

TEST_F(Configuration, TheSecondListIsAskedAfterThePing)
{
    const std::string lists = "ping_address=127.0.0.1\ncdn_path=" + ContentServer("empty", "") + "\nip_path=";
    SetLocal(lists);
    EXPECT_FALSE(Fetch());
    // The first list fails, then the ping is reported, and only then does the second list,
    // ip_path, get its turn.
    EXPECT_THAT(TakePoints(), ElementsAre("ConfigServerStart", "ConfigServerStartEach", "ConfigServerError1",
                                          "ConfigServerErrorPing", "ConfigServerStartEach", "ConfigServerError1"));
    EXPECT_EQ(ConfigServer::GetInt("down_thread"), -1);

    const std::string spare = ContentServer("spare", "[CONFIG]\nres_ver=45\ndown_thread=4");
    SetLocal(lists + spare);
    // The list now ends with a server that answers, so the same order of attempts succeeds.
    EXPECT_TRUE(Fetch());
    EXPECT_EQ(ConfigServer::GetInt("down_thread"), 4) << "nothing is cached without a configuration";
    EXPECT_EQ(ConfigServer::GetResourceUrl(0), spare + "/1.2/7/45");
}

TEST_F(Configuration, TheNextTryLeavesTheConnectionThatALoginPageAnswers)
{
    std::atomic<int> connections = 0;
    const LoopbackServer network(
        [&](LoopbackServer::Connection& connection)
        {
            // The text is chosen once for each connection and kept for all its requests. The
            // second Fetch can therefore succeed only over a new connection.
            const std::string text = ++connections == 1 ? "<html>Log in" : "[CONFIG]\nn=1";
            const std::string length = std::to_string(text.size());
            for (std::string request; connection.Receive(request); request.clear())
                connection.Send("HTTP/1.1 200 OK\r\nContent-Length: " + length + "\r\n\r\n" + text);
        });
    SetLocal("cdn_path=http://127.0.0.1:" + std::to_string(network.Port()));
    EXPECT_FALSE(Fetch());
    EXPECT_TRUE(Fetch());
}

TEST_F(Configuration, TypedValuesStayCachedUntilReInit)
{
    SetServed("on=True\nres_ver=../../other");
    EXPECT_EQ(ConfigServer::GetInt("n"), -1);
    // Only the lower-case "true" counts, so "True" reads as false.
    EXPECT_FALSE(ConfigServer::GetBool("on"));
    EXPECT_TRUE(Logged("ConfigServer GetInt n"));
    EXPECT_EQ(ConfigServer::GetResourceUrl("s"), std::nullopt);

    SetServed("n=3\non=true", ConfigServer::Init);
    // Init brings the new text, but the -1 from before is still cached for GetInt. GetLong was not
    // asked until now and reads 3.
    EXPECT_EQ(ConfigServer::GetInt("n"), -1);
    EXPECT_EQ(ConfigServer::GetLong("n"), 3u);
    // ReInit drops the cached values, so the same text now gives 3 and true.
    SetServed("n=3\non=true");
    EXPECT_EQ(ConfigValues::Instance().ServerConfigInt("n"), 3);
    EXPECT_TRUE(ConfigValues::Instance().ServerConfigBool("on"));
}

TEST_F(Configuration, ThePublicAddressIsTheFirstAnswerThatIsNotEmpty)
{
    const HttpServer server([](const HttpServer::Request& request)
                            { return HttpServer::Answer{request.head.starts_with("GET /a") ? "" : "10.0.0.8\n"}; });
    SetLocal(fmt::format("ip_web_list={0}/a|{0}/b|{0}/c", server.Url()));
    const Routine<> lookUp = IPManager::TryGetIp();
    ASSERT_TRUE(RunFramesUntil([&] { return lookUp.IsDone(); }));
    // The answer of /a is empty, so /b decides, and its line break is cut off.
    EXPECT_EQ(IPManager::Ip(), "10.0.0.8");
    EXPECT_THAT(TakePoints(), ElementsAre("GetIP"));
}

} // namespace
} // namespace brigade

/*
 * Follows the start of the application from its first log point to the login, and shows how
 * versions, permissions, networks, expansion files and damaged bundles change its course. The base
 * fixture gives each test its own copy of the package and collects the log points; asking for them
 * up to a given one also empties the list, so later checks see just what came since. The fixture
 * here adds a telephone whose answers the tests set, and a content server that is a folder reached
 * by a file address. Many tests start several times over the same data, since what one start
 * stored decides what the next one does.
 */
#include "app/ShellTest.h"
#include "client/boot/DebugConfig.h"
#include "client/boot/HotResource.h"
#include "client/config/ConfigServer.h"
#include "client/config/VersionManager.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/io/ZipUtils.h"
#include "frontend/hotupdate/PublishedLists.h"
#include "platform/device/Device.h"
#include "platform/input/Lifecycle.h"
#include "platform/ui/controls/Slider.h"

#include <fmt/format.h>

namespace brigade
{
namespace
{

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

/// An Android half with a storage permission and a store.
struct Phone : Plugged<AndroidHost>
{
    // Answers the calls that the application makes by method name. A method it does not know gets
    // an empty value.
    struct PhoneActivity : AndroidObject
    {
        Value Invoke(std::string_view method, const std::vector<Value>& arguments) override
        {
            // Zero means granted. Just the storage permission can be granted, and the microphone
            // is refused whatever isGranted says.
            if (method == "checkSelfPermission")
                return isGranted && std::get<std::string>(arguments[0]).ends_with("STORAGE") ? 0 : -1;
            // A request is merely noted and changes nothing. The test itself sets isGranted to
            // play the user's answer.
            if (method == "requestPermissions")
                requests.push_back(std::get<std::string>(arguments[0]));
            downloads += method == "DownloadExpansionFile";
            return method == "ExpansionFolder" ? folder : method == "MainExpansionFile" ? file : Value();
        }

        bool isGranted = true;
        std::vector<std::string> requests;
        std::string folder = "/obb";
        // Empty as long as the store has not brought the expansion file.
        std::string file;
        int downloads = 0;
    };

    AndroidObject::Pointer Activity() override { return activity; }
    void OpenStorePage(std::string_view, std::string_view) override { ++storePages; }

    // Held by a shared pointer, so a test can change the answers while the application keeps using
    // the same object.
    std::shared_ptr<PhoneActivity> activity = std::make_shared<PhoneActivity>();
    int storePages = 0;
};

class Startup : public ShellTest
{
protected:
    /// Starts against a content server of the test's own, which has the package's bundles as its version.
    void StartWithServer(AppOptions::Keys keys, const std::string& localVersion = "120")
    {
        Start({.localConfig = {{"cdn_path", "file://" + content}, {"res_ver", localVersion}}});
        // Emplace leaves an existing key alone, so a test that passes its own res_update keeps it.
        keys.emplace("res_update", "true");
        const std::string folder = ConfigServer::GetConfigUrl(content);
        Files::Write(folder + "/configserver.bytes", RunningApp::ServerConfigText(keys));
        served = folder + "/" + keys["res_ver"];
        // The bundles are copied for the first start with a version and not again. What a test
        // then changes in the served folder stays for its later starts.
        if (!std::filesystem::exists(served))
            std::filesystem::copy(BRIGADE_PACKAGE "/assetbundle", served);
    }

    /// Has the package's list claim another hash for its first bundle, so that an update fetches that.
    void OutdateABundle()
    {
        // The list is stored zipped. The five characters "H":" are skipped and a 0 is put before
        // the first hash, so a hash such as ab12 becomes 0ab12 and no longer matches the served
        // one. This has to be done before the start that should notice it.
        const std::string path = package + "/assetbundle/SkarnelBundleList.json";
        std::string list = ZipUtils::UnZip(*Files::Read(path));
        Files::Write(path, ZipUtils::Zip(list.insert(list.find("\"H\":\"") + 5, "0")));
    }

    /// Adds a file to a bundle of the served version.
    void AddToServed(const std::string& bundle, const std::string& file, const std::string& text = "new")
    {
        ZipWriter writer(served + "/" + bundle);
        writer.Add(file, text);
        writer.Close();
        // The lists carry the hashes of the bundles, so they are written again after the change.
        // Otherwise the download would not match them.
        PublishedLists::Write(served);
    }

    // The title is read after the click, while the application is already quitting. The empty
    // state shows that it did not get as far as the login.
    void ExpectDialogThatQuits(const std::string& textKey)
    {
        app->Click("_btn_yes1");
        EXPECT_EQ(app->TextOf("_txt_title"), app->Text(textKey));
        EXPECT_TRUE(Lifecycle::IsQuitting);
        EXPECT_EQ(app->State(), "");
    }

    Phone phone;
    const std::string content = device / "content";
    std::string served;
};

TEST_F(Startup, PassesEveryStageAndKeepsWhatItStored)
{
    Start();
    // The whole sequence is compared, so a new, missing or reordered log point fails here first.
    EXPECT_THAT(PointsUntil("GameLogin"),
                ElementsAre("InitSDK", "Permission", "CheckOBB", "NormalOBB", "GoBootScene", "Awake",
                            "CheckVersionStart", "CheckVersionFirst", "CheckVersionEnd", "MainInit", "CollectResource",
                            "ChannelInit", "ResManagerInit1", "ResManagerInit2", "ResManagerInit", "SplashInit",
                            "GetServerConfigStart", "ConfigServerStart", "ConfigServerStartEach",
                            "ConfigServerSucccessEach", "ConfigServerSucccess", "CoroutineInNext", "EnableHotUpdate",
                            "GotoLogin", "GetFightCheckNum", "GameLogin"));
    // The login is the first state of all: nothing came before it.
    EXPECT_EQ(states.GetLastState(), nullptr);
    EXPECT_EQ(app->Find("Splash"), nullptr);
    EXPECT_EQ(app->Find("FirstBg"), nullptr);
    PlayerprefsManager::SetString("T_XQSDK_DEVICE_ID", "kept");

    Start({.localConfig = {{"gm", "True"}}});
    // The first start has stored the version, so the second does not report itself as a first one.
    EXPECT_THAT(PointsUntil("GameLogin"), Not(Contains("CheckVersionFirst")));
    EXPECT_EQ(PlayerprefsManager::GetString("T_XQSDK_DEVICE_ID", ""), "kept");
    // The list covers both starts. Storage was granted and did not need a request, and the
    // microphone is asked for once, not again at the next start.
    EXPECT_THAT(phone.activity->requests, ElementsAre("android.permission.RECORD_AUDIO"));
    EXPECT_FALSE(DebugConfig::SHOW_GM);
}

TEST_F(Startup, TheWindowMayCloseWhileItWaits)
{
    OutdateABundle();
    // The last may come with the whole download, after which no start needs one.
    for (const char* const point : {"MainInit", "ConfigServerStartEach", "ResourceStart", "CheckResource"})
    {
        SCOPED_TRACE(point);
        StartWithServer({{"res_ver", "121"}});
        PointsUntil(point);
    }
    StartWithServer({{"res_ver", "121"}});
    app->WaitForState("GameLogin");
    EXPECT_EQ(VersionManager::GetResVersion(), "121");
}

TEST_F(Startup, WaitsForANetworkAndCountsTheAttempts)
{
    Start();
    // The network is taken away after the start has been set up but before the application looks
    // for it.
    Device::Current().assumedReachability = NetworkReachability::None;
    app->Click("_transform_dialog2/_btn_ok");
    app->Run(0.5);
    EXPECT_EQ(app->Find("_transform_dialog2"), nullptr) << "the click would seem to do nothing";
    app->Run(0.5);
    EXPECT_NE(app->TextOf("_transform_dialog2/_txt_notice"), "");
    // Without a network nothing is reported. The first point comes later and carries the number of
    // attempts.
    EXPECT_THAT(points, ElementsAre());

    Device::Current().assumedReachability = NetworkReachability::Carrier;
    app->Click("_transform_dialog2/_btn_ok");
    app->WaitForState("GameLogin");
    // The first look and the first click both found no network, which makes 2. After the success
    // the stored count is back at 0; the default of -1 would show that it was missing.
    EXPECT_EQ(firstParameters["InitSDK"], "2");
    EXPECT_EQ(PlayerprefsManager::GetInt("T_KEY_LOG_NO_NET", -1), 0);
}

TEST_F(Startup, AsksForTheStorageUntilItIsGranted)
{
    phone.activity->isGranted = false;
    Start().Click("_transform_dialog5/_btn_ok");
    app->Run(1);
    // Each refusal gives the same pair of points, once for the start and once for the click.
    EXPECT_THAT(std::exchange(points, {}),
                ElementsAre("InitSDK", "Permission", "PermissionError", "Permission", "PermissionError"));
    // The microphone is asked for in the first round only, while the storage is asked for in both.
    EXPECT_THAT(phone.activity->requests, ElementsAre(HasSubstr("STORAGE"), HasSubstr("AUDIO"), HasSubstr("STORAGE")));

    phone.activity->isGranted = true;
    app->Click("_transform_dialog5/_btn_ok");
    app->WaitForState("GameLogin");
}

TEST_F(Startup, OffersAMissingExpansionFileUntilTheStoreHasBroughtIt)
{
    // Without this resource the package counts as one whose expansion file is missing.
    std::filesystem::remove(package + "/Resources/checkobb.bytes");
    const auto visitStore = [&]
    {
        app->Click("_transform_dialog6/_btn_ok");
        app->Run(0.2);
        EXPECT_EQ(points.back(), "DownloadOBBStart");
        // Going to the store pauses the application, and coming back resumes it. The return is
        // what makes it look for the file again.
        Lifecycle::SetPaused(true);
        Lifecycle::SetPaused(false);
    };
    Start();
    visitStore();
    EXPECT_THAT(PointsUntil("DownloadOBBReInit", "MissingOBB"),
                ElementsAre("MissingOBB", "DownloadOBBInit", "DownloadOBBStart", "DownloadOBBReInit"));
    // Nothing has been stored on this device by an earlier start, hence "new". The next test has
    // one complete start behind it and gets "old".
    EXPECT_EQ(firstParameters["MissingOBB"], "new");

    // Now the store has brought the file, so the second return goes on to the boot scene instead
    // of offering the download again.
    phone.activity->file = "/obb/main";
    visitStore();
    EXPECT_THAT(PointsUntil("GameLogin", "DownloadOBBSuccess"), Contains("GoBootScene"));
    EXPECT_EQ(phone.activity->downloads, 2);
}

TEST_F(Startup, SaysWhenThereIsNoStorageForTheExpansionFile)
{
    // A complete start comes first, so that the device is already known when the file is lost.
    Start().WaitForState("GameLogin");
    std::filesystem::remove(package + "/Resources/checkobb.bytes");
    phone.activity->folder = "";
    Start().ExpectError("External storage");
    app->Run(1);
    EXPECT_EQ(points.back(), "NoExpansionFilePath");
    // There would be nowhere to put the download, so it is not offered.
    EXPECT_EQ(app->Find("_transform_dialog6"), nullptr);
    EXPECT_EQ(firstParameters["MissingOBB"], "old");
    EXPECT_EQ(app->CountInLog("Error: External storage is not available!"), 1);
}

TEST_F(Startup, AsksForTheServerConfigurationAgainAndAgain)
{
    Start({.localConfig = {{"cdn_path", "file://" + content}}});
    PointsUntil("ConfigServerErrorDialog");
    EXPECT_EQ(app->TextOf("_txt_VersionNum"), "v" + VersionManager::GetFullVersion());
    app->Click("_btn_yes1");
    app->Run(0.5);
    // The dialog has to stay away for a moment even though the folder is still missing and the
    // request fails at once.
    EXPECT_EQ(app->Find("_btn_yes1"), nullptr);
    EXPECT_EQ(points.back(), "ConfigServerErrorClick") << "one that fails at once would seem to do nothing";
    EXPECT_EQ(app->TextOf("_txt_Describe"), app->Text("Login_check"));
    EXPECT_THAT(PointsUntil("ConfigServerErrorDialog", "ConfigServerErrorClick"), Not(ElementsAre()));

    // The configuration appears while the application is running, and the next click must find it
    // without a restart.
    Files::Write(ConfigServer::GetConfigUrl(content) + "/configserver.bytes", RunningApp::ServerConfigText({}));
    app->Click("_btn_yes1");
    app->WaitForState("GameLogin");
}

TEST_F(Startup, AnotherPackageVersionLeadsToTheStoreIfThereIsOneOrOut)
{
    const AppOptions options{.serverConfig = {{"apk_ver", "99"}}};
    Start(options);
    app->Click("_btn_yes");
    // With a store, accepting opens its page and the application stays. Refusing is what quits.
    EXPECT_EQ(phone.storePages, 1);
    EXPECT_FALSE(Lifecycle::IsQuitting);
    app->Click("_btn_no");
    EXPECT_TRUE(Lifecycle::IsQuitting);
    EXPECT_EQ(points.back(), "Forceupdate");

    // Without the Android half there is no store to lead to, so the dialog has a single button and
    // that one quits.
    AndroidHost::Plug(nullptr);
    Start(options);
    ExpectDialogThatQuits("Login_ForcedUpdate");
}

TEST_F(Startup, EnterAndEscapeAnswerItsDialogsOncePerPress)
{
    Start({.serverConfig = {{"apk_ver", "99"}}});
    PointsUntil("Forceupdate");
    // Return is held for a whole second, and the store page must open once, not in each frame.
    app->Hold(Key::Return);
    app->Run(1);
    EXPECT_EQ(phone.storePages, 1);
    EXPECT_FALSE(Lifecycle::IsQuitting);
    app->Press(Key::Escape);
    EXPECT_TRUE(Lifecycle::IsQuitting);

    // The next dialog opens while the key is still held.
    for (const Key key : {Key::Return, Key::Escape})
    {
        Start({.localConfig = {{"cdn_path", "file://" + content}}});
        PointsUntil("ConfigServerErrorDialog");
        app->Hold(key);
        // The held key answers the first dialog, and the request fails again. The second dialog
        // must then wait for a new press, so no further point may come within the next second.
        PointsUntil("ConfigServerErrorDialog", "ConfigServerErrorClick");
        app->Run(1);
        EXPECT_THAT(points, ElementsAre());
    }
}

TEST_F(Startup, TheVersionsDecideHowMuchIsChecked)
{
    // Each case gives the server's keys, the points expected between EnableHotUpdate and
    // GotoLogin, and the resource version afterwards. The package has version 120. Versions are
    // compared as numbers, so 0120 equals 120. An older 119 is passed over unless hot_update_back
    // is set, and even then nothing has to be fetched and 120 remains.
    const struct
    {
        AppOptions::Keys server;
        Lines points;
        const char* version;
    } cases[] = {
        {{{"res_ver", "121"}, {"res_update", "false"}}, {}, "120"},
        {{{"res_ver", "119"}}, {"NoResource1"}, "120"},
        {{{"res_ver", "120"}}, {"NoResource"}, "120"},
        {{{"res_ver", "0120"}}, {"NoResource"}, "120"},
        {{{"res_ver", "12x"}, {"hot_update_back", "true"}}, {}, "120"},
        {{{"res_ver", "120"}, {"hot_update_back", "true"}}, {"NoResource"}, "120"},
        {{{"res_ver", "119"}, {"hot_update_back", "true"}}, {"CheckResource", "HasResourceZero"}, "120"},
        {{{"res_ver", "121"}}, {"CheckResource", "HasResourceZero"}, "121"},
    };
    for (const auto& [server, expected, version] : cases)
    {
        SCOPED_TRACE(testing::PrintToString(server));
        StartWithServer(server);
        app->ExpectError("res_ver is no number: 12x");
        const Lines reported = PointsUntil("GameLogin", "EnableHotUpdate");
        // This has to stop the case when it fails: the slice below skips the first point and ends
        // at GotoLogin, so it needs a list that holds both.
        ASSERT_THAT(reported, Contains("GotoLogin"));
        EXPECT_EQ(Lines(reported.begin() + 1, std::ranges::find(reported, "GotoLogin")), expected);
        EXPECT_EQ(VersionManager::GetResVersion(), version);
    }
}

TEST_F(Startup, AFailedBundleCheckStopsItAndIsNotStoredAsDone)
{
    // The served folder is kept between the passes, so in the second one both lists are missing.
    // The check list is then the one reported.
    for (const auto& [list, point] : {std::pair{"SkarnelBundleList.json", "ResourceErrorBundleList"},
                                      {"SkarnelBundleListCheck.json", "ResourceErrorCheckList"}})
    {
        StartWithServer({{"res_ver", "121"}});
        std::filesystem::remove(served + "/" + list);
        app->ExpectError(list);
        ExpectDialogThatQuits("ResErrorTip1");
        EXPECT_EQ(points.back(), point);
        // The version must not have moved to 121, or the next start would take the failed update
        // for a finished one.
        EXPECT_EQ(VersionManager::GetResVersion(), "120");
    }
}

TEST_F(Startup, DownloadsAtOnceOnWifiAndShowsHowFarItIs)
{
    OutdateABundle();
    StartWithServer({{"res_ver", "121"}});
    EXPECT_THAT(PointsUntil("ResourceSuccess2", "HasResource"), Contains("ResourceWIFI"));
    EXPECT_THAT(app->TextOf("_txt_VersionNum"), testing::EndsWith(".121"));
    EXPECT_THAT(app->TextOf("_txt_Describe"), testing::StartsWith(app->Text("Login_Downloading")));
    // The amount loaded and the total are both shown, each with its unit.
    EXPECT_THAT(app->TextOf("_txt_Describe"), testing::ContainsRegex(" [0-9.]+KB/[0-9.]+KB$"));
    EXPECT_EQ(app->Find("Slider")->GetComponent<Slider>()->Value(), 1);
    app->EnterLobby();
}

TEST_F(Startup, AsksBeforeADownloadOnCarrierData)
{
    OutdateABundle();
    // Refusing comes first. As it fetches nothing, the second start has to ask the same question
    // again.
    for (const bool accepts : {false, true})
    {
        StartWithServer({{"res_ver", "121"}});
        Device::Current().assumedReachability = NetworkReachability::Carrier;
        PointsUntil("HasResource");
        const std::string question = app->TextOf("_txt_title");
        // The size depends on the bundle, so it is cut out of the question, from the first digit
        // to the end of the number. The whole sentence is then built again with it and compared.
        const size_t size = question.find_first_of("0123456789");
        ASSERT_NE(size, question.npos);
        const size_t end = question.find_first_not_of("0123456789.", size);
        EXPECT_EQ(question, app->Text("Login_HotUpdate", {question.substr(size, end - size), "KB"}));
        app->Click(accepts ? "_btn_yes" : "_btn_no");
        // The points were emptied before the click, so the first one now is the answer to it.
        EXPECT_EQ(points.front(), accepts ? "Resource3G" : "Resource3GQuit");
        EXPECT_NE(Lifecycle::IsQuitting, accepts);
    }
    app->WaitForState("GameLogin");
}

TEST_F(Startup, ABundleThatNeverComesEndsInTheQuitDialog)
{
    OutdateABundle();
    StartWithServer({{"res_ver", "121"}});
    // The bundles are cut to one byte but the lists are left as they were, so what arrives cannot
    // match its hash however often it is fetched.
    for (const auto& file : std::filesystem::directory_iterator(served))
        if (file.path().extension() == ".bundle")
            std::filesystem::resize_file(file, 1);
    app->ExpectError("");
    PointsUntil("ResourceErrorQuit");
    ExpectDialogThatQuits("ResErrorTip1");
}

TEST_F(Startup, AnUpdatesScriptsRunInTheSameStart)
{
    StartWithServer({{"res_ver", "121"}});
    AddToServed("assets_abresources_@lua.bundle", "assets/abresources/@lua/news.lua.txt", "return 'fresh'");
    app->WaitForState("GameLogin");
    // The parentheses keep just the first result of require, which is what the new script returns.
    EXPECT_EQ(app->Lua("return (require '@Lua.news')"), "fresh");
}

TEST_F(Startup, AVersionThatCannotShowTheSplashGivesWayToThePackageAndIsRepaired)
{
    const std::string bundle = "assets_abresources_ui_@splash.bundle";
    StartWithServer({{"res_ver", "121"}});
    // The old bundle has to go first, because the writer would add to it. The new one holds
    // nothing but a model that cannot be read.
    std::filesystem::remove(served + "/" + bundle);
    AddToServed(bundle, "assets/abresources/ui/@splash/splash.model", "no model");
    PointsUntil("ResourceSuccess2");

    StartWithServer({{"res_ver", "121"}});
    // The server now has a good bundle again, and the lists are renewed to match. The device still
    // holds the bad one from the first start.
    std::filesystem::copy(BRIGADE_PACKAGE "/assetbundle/" + bundle, served + "/" + bundle,
                          std::filesystem::copy_options::overwrite_existing);
    PublishedLists::Write(served);
    app->ExpectError("");
    // The version that cannot show the splash is given up, yet the same start has to end with 121
    // again, now repaired.
    ASSERT_THAT(PointsUntil("GameLogin"), Contains("BundleListMissing"));
    EXPECT_EQ(VersionManager::GetResVersion(), "121");
}

TEST_F(Startup, DamagedDownloadsKeepNobodyOutOfTheLobby)
{
    using Damage = void (*)(std::string & bytes);
    // Four ways to spoil a file. The last keeps the beginning and the end: of 100 bytes it
    // overwrites those from 25 to 74, so damage in the middle must be noticed too.
    constexpr std::pair<const char*, Damage> Damages[] = {
        {"cut", [](std::string& bytes) { bytes.resize(bytes.size() / 2); }},
        {"emptied", [](std::string& bytes) { bytes.clear(); }},
        {"overwritten", [](std::string& bytes) { std::ranges::fill(bytes, '?'); }},
        {"partly overwritten",
         [](std::string& bytes) { std::fill_n(bytes.begin() + std::ssize(bytes) / 4, bytes.size() / 2, '?'); }}};

    // Every bundle comes with the update.
    StartWithServer({{"res_ver", "121"}});
    std::vector<std::string> bundles;
    for (const auto& file : std::filesystem::directory_iterator(served))
    {
        const std::string name = file.path().filename();
        if (name.ends_with(".json"))
            continue;
        // With those that the splash needs, the whole version would give way.
        if (name.find("scenes_") != name.npos || name.find("lobby") != name.npos || name.find("login") != name.npos)
            bundles.push_back(name);
        // One more file changes each bundle, so none of them matches the package's copy.
        ZipWriter writer(file.path());
        writer.Add("news.txt", "new");
        writer.Close();
    }
    PublishedLists::Write(served);
    // The first lobby visit downloads the version undamaged. The loop then spoils the files on the
    // device.
    app->EnterLobby();

    const std::string downloaded = data + "/assetbundle/121/";
    for (const auto& [name, damage] : Damages)
    {
        SCOPED_TRACE(name);
        for (const std::string& bundle : bundles)
        {
            // The bytes are taken from the server each time, so the kinds of damage do not add up.
            std::string bytes = Files::Read(served + "/" + bundle).value();
            damage(bytes);
            Files::Write(downloaded + bundle, bytes);
        }
        // This start may log errors, but it still has to reach the lobby.
        StartWithServer({{"res_ver", "121"}});
        app->ExpectError("");
        app->EnterLobby();

        // What this start noticed too late, the next one has fetched again: no error is left.
        StartWithServer({{"res_ver", "121"}});
        app->EnterLobby();
    }
}

TEST_F(Startup, APackageWithoutTheTitleOrTheLobbyEndsWithAMessage)
{
    const std::string bundles = package + "/assetbundle/";
    for (const std::string file :
         {"manifest", "assets_abresources_data_@db.bundle", "assets_abresources_ui_@splash.bundle",
          "assets_abresources_ui_@login.bundle", "assets_abresources_ui_@lobby.bundle"})
    {
        SCOPED_TRACE(file);
        // One file at a time is moved away and put back at the end of the pass, so each is missing
        // alone.
        std::filesystem::rename(bundles + file, package + "/away");
        Start().ExpectError("");
        // The lobby's bundle is not needed before the login, so the player has to log in before
        // its absence shows. The others stop the start by themselves.
        if (file.ends_with("lobby.bundle"))
            app->Click("Guest");
        EXPECT_TRUE(app->RunUntil([] { return Lifecycle::IsQuitting; }, 5));
        EXPECT_EQ(app->CountInLog("Install the game again."), 1);
        std::filesystem::rename(package + "/away", bundles + file);
    }
}

TEST_F(Startup, ScriptsThatCannotStartEndInTheQuitDialog)
{
    // Without this bundle the main script cannot be found. The dialog must still appear, so it
    // cannot depend on the scripts.
    LoseBundle("@lua");
    Start().ExpectError("");
    ExpectDialogThatQuits("ResErrorTip1");
    EXPECT_EQ(points.back(), "ResourceErrorException");
    EXPECT_GT(app->CountInLog("'@Lua.main' not found"), 0);
}

TEST(HotResource, CutsSizesToTwoDecimals)
{
    // The total decides the unit for both numbers, so an amount and its total can be compared at a
    // glance.
    const auto text = [](int64_t bytes, int64_t total)
    { return fmt::format("{}{}", HotResource::Amount(bytes, total), HotResource::Unit(total)); };
    // One byte less than a megabyte is 1023.999 KB. Cut, it reads 1023.99; rounded, it would read
    // 1024KB.
    EXPECT_EQ(text(1048575, 1048575), "1023.99KB");
    EXPECT_EQ(text(1048576, 1048576), "1MB");
    // 25 times 2 to the power of 19 is 13107200 bytes, or 12.5 MB. The total of 5 GB still gives
    // MB, and it needs 64 bits because it does not fit in an int.
    EXPECT_EQ(text(25 << 19, int64_t{5} << 30), "12.5MB");
}

} // namespace
} // namespace brigade

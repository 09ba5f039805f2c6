/*
 * Restarts the application over one data folder and checks which of the player's things come
 * through. The tests read and change them through the game's own scripts, then start again and
 * compare. Other parties are played by writing the files directly: a second window, an older
 * package, a damaged or an unreadable file. Records and settings lie in separate files, which
 * matters because a new package clears the settings but has to keep the records.
 */
#include "client/config/VersionManager.h"
#include "framework/io/PlayerprefsManager.h"
#include "support/TemporaryFolder.h"
#include "support/app/AppTest.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::HasSubstr;

/// What a player owns: the account, the records and the settings, in a folder that outlasts the application.
class SavedGame : public AppTest
{
protected:
    // The running application is closed before the next one opens the same folder. Whatever data
    // folder the options name is replaced by the fixture's own.
    void EnterLobby(AppOptions options = {})
    {
        Close();
        options.dataFolder = data;
        Start(std::move(options));
        GoOnToLobby();
    }

    /// Logs in, with chefs of the tests' own on offer.
    void GoOnToLobby()
    {
        // The chefs have to be replaced between login and lobby: the scripts are running by then,
        // and the lobby has not yet looked at the list. Three fixed entries make the indices 1 to
        // 3 valid whatever the game's own data offers.
        app->WaitForState("GameLogin");
        app->Lua(R"(
            local chefs = {}
            for key = 1, 3 do
                chefs[key] = { hero = key, skin = key, name = "robot_basil" }
            end
            require("@Lua.core.profile").Chefs = chefs)");
        app->EnterLobby();
    }

    std::string Account() const { return app->Lua("return require('@Lua.core.profile').account"); }
    // The script returns score and stars as two values, which arrive as one text with a tab
    // between them: 90 points and 2 stars give "90\t2".
    std::string Record(int stage) const
    {
        return app->Lua(fmt::format("return require('@Lua.core.profile').Record({})", stage));
    }
    void AddResult(int stage, int score, int stars) const
    {
        app->Lua(fmt::format("require('@Lua.core.profile').AddResult({}, {}, {})", stage, score, stars));
    }

    // Starts a package without going on to the lobby, so that a test can act while it is still
    // starting. If the two versions differ, the start stops at a dialog.
    void StartPackage(const std::string& version, const std::string& required)
    {
        Close();
        Start({.localConfig = {{"apk_ver", version}}, .serverConfig = {{"apk_ver", required}}, .dataFolder = data});
    }
    std::string Chef() const { return app->Lua("return require('@Lua.core.profile').ChefIndex()"); }

    // The folder has to be declared before the paths, since members are initialised in the order
    // of their declaration.
    const TemporaryFolder folder;
    const std::string data = folder / "data";
    const std::string account = data + "/sdk_guest.json";
    const std::string preferences = data + "/preferences.json";
};

TEST_F(SavedGame, RecordsOutliveANewPackage)
{
    EnterLobby();
    const std::string player = Account();
    AddResult(1001, 90, 2);
    PlayerprefsManager::SetBool("of the old package", true);

    // The server asks for the same version that the package has, so the start is not stopped by a
    // demand for an update.
    const AppOptions next{.localConfig = {{"apk_ver", "9.9"}}, .serverConfig = {{"apk_ver", "9.9"}}};
    EnterLobby(next);
    EXPECT_EQ(VersionManager::GetApkVersion(), "9.9");
    // The missing key proves that the settings really were cleared. Only then does the surviving
    // record say something.
    EXPECT_FALSE(PlayerprefsManager::HasKey("of the old package"));
    EXPECT_EQ(Record(1001), "90\t2");
    EXPECT_EQ(Account(), player);

    // Those of a game that still kept them with the settings move to the file, also when a new package clears these.
    PlayerprefsManager::SetInt("Profile_Score1002", 70);
    PlayerprefsManager::SetInt("Profile_Stars1002", 3);
    // The first pass starts the same package again, so the settings are still in place. The second
    // starts one with another version, which clears them, and the old results must be moved before
    // that.
    for (const AppOptions& package : {next, AppOptions()})
    {
        // Without the file, the result can come from nowhere but the settings.
        std::filesystem::remove(data + "/records.json");
        EnterLobby(package);
        EXPECT_EQ(Record(1002), "70\t3");
    }
}

TEST_F(SavedGame, ChoicesOutliveNewPackages)
{
    // The script's four values arrive as one text, so a single comparison covers language, volume,
    // chef and the passed tutorial.
    const auto choices = [&]
    {
        return app->Lua(R"(
            local Settings = require("@Lua.core.settings")
            return LocalizationManager.Instance.CurLanguageType, Settings.Get(SettingItemType.VolumeMusic),
                   require("@Lua.core.profile").ChefIndex(), require("@Lua.tutorial.tutorial").IsPassed())");
    };
    StartPackage("1", "1");
    GoOnToLobby();
    app->Lua(R"(
        local Settings, Profile = require("@Lua.core.settings"), require("@Lua.core.profile")
        Settings.Set(SettingItemType.Language, LanguageType.Chinese)
        Settings.Set(SettingItemType.VolumeMusic, 250)
        Profile.ChooseChef(2)
        require("@Lua.tutorial.tutorial").SetPassed())");
    const std::string chosen = choices();

    // One package never gets as far as its scripts.
    StartPackage("2", "3");
    // This package has version 2 where 3 is required, so it ends at this dialog. The choices must
    // outlast it although its scripts had no chance to restore them.
    app->Click("_btn_yes1");
    StartPackage("3", "3");
    GoOnToLobby();
    EXPECT_EQ(choices(), chosen);

    // A choice made after a restoration must win over the older copy: the next package has to
    // bring back 3 and not the 2 chosen first.
    app->Lua("require('@Lua.core.profile').ChooseChef(3)");
    StartPackage("4", "4");
    GoOnToLobby();
    EXPECT_EQ(Chef(), "3");

    // An old package that restores nothing is started again: it copies, clears, and stores its defaults.
    Close();
    std::filesystem::rename(preferences, preferences + ".old");
    // The file now looks as that old package would leave it, with the default chef 1, while the
    // choice of 3 is in the copy beside it. The next start must take the copy.
    Files::Write(preferences, R"({"T_KEY_BUILD_VERSION": "0.1", "Profile_Chef": 1})");
    StartPackage("4", "4");
    GoOnToLobby();
    EXPECT_EQ(Chef(), "3");
}

TEST_F(SavedGame, ChoicesAreNotRestoredOverThoseOfAnotherWindow)
{
    Files::Write(preferences, R"({"T_KEY_BUILD_VERSION": "1", "Profile_Chef": 2})");
    StartPackage("2", "2");
    // The file is read anew on each check, so this waits until the cleared settings have reached
    // the disk. Opened any earlier, the other window would still see the chef.
    app->RunUntil([&] { return !Preferences(preferences).Has("Profile_Chef"); });

    // While this one still shows its splash, the other restores them, and the player goes on choosing there.
    Preferences other(preferences);
    other.Set("Profile_Restored", 1);
    other.Set("Profile_Chef", 3);
    other.Save();
    GoOnToLobby();
    Close();
    // The value is read from the file after closing. A 2 here would mean that this window had
    // restored its older copy over the choice made in the other.
    EXPECT_EQ(Preferences(preferences).Get("Profile_Chef", 0), 3);
}

TEST_F(SavedGame, AChosenChefStaysChosenWhileHeIsOffered)
{
    EnterLobby();
    // With the first chef gone the list is 2, 3, so index 1 means the chef with key 2. After the
    // restart the full list is back and the same chef has index 2.
    app->Lua(R"(
        local Profile = require "@Lua.core.profile"
        table.remove(Profile.Chefs, 1)
        Profile.ChooseChef(1))");
    EnterLobby();
    EXPECT_EQ(Chef(), "2");
    app->Lua("table.remove(require('@Lua.core.profile').Chefs, 2)");
    // The chosen chef is no longer on offer, and the choice falls back to the first in the list.
    EXPECT_EQ(Chef(), "1");
}

TEST_F(SavedGame, ACopyOfThePreferencesMayBeEditedByHand)
{
    // The first copy is a list where an object is expected. The second holds 2 to the power of 32,
    // too large for a 32-bit integer, beside a good value that must still be restored. Both have
    // to let the player into the lobby.
    for (const char* const copy : {R"([1, "Profile_Chef"])", R"({"Profile_Stage": 4294967296, "Profile_Chef": 2})"})
    {
        Close();
        std::filesystem::remove(preferences);
        Files::Write(preferences + ".old", copy);
        EnterLobby();
    }
    EXPECT_EQ(Chef(), "2");
}

TEST_F(SavedGame, SettingsThatCannotBeSavedAreNotLeftInSilence)
{
    EnterLobby();
    app->Click("Settings");
    app->Click("Low");
    // The new file cannot be written beside the old one.
    std::filesystem::create_directories(preferences + ".new");
    // A directory now occupies the name of the new file, so opening it for writing fails even for
    // root. The reason must reach the player in the tip as well as the log.
    app->ExpectError("preferences.json: Is a directory");
    app->Click("Done");
    EXPECT_EQ(app->TextOf("Tip"), app->Text("lobby_cannot_save", {"Is a directory"}));
}

TEST_F(SavedGame, TwoWindowsKeepEachOthersResultsAndSettings)
{
    EnterLobby();
    AddResult(1001, 90, 1);
    PlayerprefsManager::SetInt("ours", 1);

    // The other window opens the settings before this one is closed, so each holds a key that the
    // other has not seen.
    Preferences other(preferences);
    other.Set("theirs", 2);
    other.Save();
    // This overwrites the whole file, including the 90 points just stored. They survive only if
    // the next result is merged with what the file holds and with what this window remembers.
    Files::Write(data + "/records.json", R"({"1001": {"score": 50, "stars": 3}, "1002": {"score": 10, "stars": 1}})");

    AddResult(1003, 20, 2);
    EnterLobby();
    EXPECT_EQ(PlayerprefsManager::GetInt("ours", 0), 1);
    EXPECT_EQ(PlayerprefsManager::GetInt("theirs", 0), 2);
    // Score and stars are merged separately, the better of each: 90 from this window with 1 star
    // and 50 from the other with 3 stars make 90 and 3.
    EXPECT_EQ(Record(1001), "90\t3");
    EXPECT_EQ(Record(1002), "10\t1");
    EXPECT_EQ(Record(1003), "20\t2");
}

TEST_F(SavedGame, ABattleBeginsWithTheSettingsSaved)
{
    EnterLobby();
    app->Lua("require('@Lua.core.profile').ChooseChef(3)");
    app->EnterBattle(1001);
    // The file is read while the battle is running, so the choice must have been saved without
    // closing the application.
    EXPECT_EQ(Preferences(preferences).Get("Profile_Chef", 0), 3);
}

TEST_F(SavedGame, NoOtherWindowSavesBetweenReadingTheRecordsAndWritingThem)
{
    EnterLobby();
    // The encoder is replaced for one call, because it runs after the records have been read and
    // before they are written. From there another process tries to lock the data folder without
    // waiting; os.execute gives nil when that fails. The settings are saved just before, so this
    // nested save must not give up the lock that the records hold.
    EXPECT_EQ(app->Lua(fmt::format(R"(
        local json = require "rapidjson"
        local encode, couldLock = json.encode, nil
        json.encode = function(...)
            PlayerprefsManager.SetInt("saved meanwhile", 1)
            PlayerprefsManager.Save()
            couldLock = os.execute("flock --nonblock '{}' true")
            return encode(...)
        end
        require("@Lua.core.records").Save()
        json.encode = encode
        return couldLock)",
                                   data)),
              "nil");
}

TEST_F(SavedGame, DamagedFilesAreSetAside)
{
    // Both files break off in the middle, as after an interrupted write.
    Files::Write(account, R"({"qvId": "1234)");
    Files::Write(data + "/records.json", "{");
    const AppOptions options{.dataFolder = data};
    Start(options).ExpectError("account is damaged");
    app->EnterLobby();
    const std::string player = Account();
    // The damaged text is kept word for word under another name, and a new account takes its
    // place. The restart below shows that this new account is stored.
    EXPECT_EQ(Files::Read(account + ".damaged"), R"({"qvId": "1234)");
    EXPECT_EQ(Files::Read(data + "/records.json.damaged"), "{");

    EnterLobby();
    EXPECT_EQ(Account(), player);
}

TEST_F(SavedGame, AnUnreadableAccountIsLeftAloneAndPlaysOnlyOffline)
{
    struct Case
    {
        std::string gateway, link, reason;
    };
    // One leads to itself. The other can be opened, but no byte of it can be read, whoever asks.
    std::filesystem::create_directories(data);
    // With a gateway the login must fail and name the file. Without one the guest gets into the
    // lobby. In neither case may a new account be put in the place of the old.
    for (const auto& [gateway, link, reason] : {Case{"localhost:1", account, "Too many levels of symbolic links"},
                                                Case{"", "/proc/self/mem", "Input/output error"}})
    {
        // Removing works on the link itself, not on what it leads to.
        std::filesystem::remove(account);
        std::filesystem::create_symlink(link, account);
        Start({.localConfig = {{"gateway", gateway}}, .dataFolder = data}).ExpectError(reason);
        app->WaitForState("GameLogin");
        app->Click("Guest");
        app->Run(1);
        const bool isOnline = !gateway.empty();
        EXPECT_EQ(app->State(), isOnline ? "GameLogin" : "GameMain");
        EXPECT_THAT(isOnline ? app->TextOf("Tip") : "", isOnline ? HasSubstr("cannot read " + account) : HasSubstr(""));
        // Writing a new file over the name would have replaced the link, so a link that is still
        // there shows that nothing was written.
        EXPECT_TRUE(std::filesystem::is_symlink(account));
    }
}

TEST_F(SavedGame, UnreadableRecordsAreLeftAloneAndThePlayerIsTold)
{
    // It can be opened, but no byte of it can be read, whoever asks.
    std::filesystem::create_directories(data);
    std::filesystem::create_symlink("/proc/self/mem", data + "/records.json");
    EnterLobby();
    EXPECT_THAT(app->TextOf("Unsaved"), HasSubstr("Input/output error"));
    // Adding a result normally writes the records. Here it must not, as the unread file may hold
    // better ones.
    AddResult(1001, 90, 1);
    EXPECT_TRUE(std::filesystem::is_symlink(data + "/records.json"));
}

TEST_F(SavedGame, WithoutAFolderToWriteToAGuestPlaysAndIsTold)
{
    // Not even root can make a file here.
    Start({.dataFolder = "/proc/self/fdinfo", .offersTutorial = true}).ExpectError("/proc/self/fdinfo");
    app->EnterLobby();
    app->Run(0.5);
    // Saving returns the problem as text, so the expected message is built from the same reason
    // that the lobby shows.
    const std::string problem = app->Lua("return require('@Lua.core.records').Save()");
    EXPECT_EQ(app->TextOf("Unsaved"), app->Text("lobby_cannot_save", {problem}));
    // The guest has an account although no file could be made for it.
    EXPECT_NE(Account(), "");
}

} // namespace
} // namespace brigade

/*
 * Decides which package and resource versions are in force, and cleans up when the package has
 * changed. The last package version, the hot-updated resource version and the battle check number
 * share the device's preferences. CheckVersion compares the stored package version with the
 * installed one; on a difference it deletes the bundles, copies the preferences, clears them and
 * stores the new version. The getters read the stored values afresh at each call, so they see such
 * a reset at once.
 */
#include "client/config/VersionManager.h"

#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/config/IniValues.h"
#include "client/config/SplashLogHelper.h"
#include "core/Console.h"
#include "framework/io/GFUtils.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/resources/ResManager.h"
#include "platform/io/Files.h"
#include "sdk/XQGameClient.h"

#include <fmt/format.h>

#include <filesystem>

namespace brigade
{

namespace
{

/// Copies the preferences to where the scripts restore the player's choices from. False when they cannot be written.
bool KeepChoices()
{
    const Preferences& current = Preferences::OfDevice();
    Preferences kept(ResManager::persistentDataPath() + "/preferences.json.old");
    // A package that did not restore them must not hide them: it holds little more than defaults.
    const char* const isRestored = PlayerprefsConst::Profile_Restored;
    // Counts as success although nothing is copied: the earlier copy stays, and the caller may
    // clear the preferences.
    if (kept.Has(isRestored) && !current.Has(isRestored))
        return true;
    kept.SetAll(current);
    return kept.Save().empty();
}

/// False when the folder is still there.
bool DeleteDownloadedBundles()
{
    const std::string writable = ResManager::persistentDataPath();
    // Without a writable folder there is nothing to delete.
    if (writable.empty())
        return true;
    const std::string folder = writable + "/assetbundle";
    GFUtils::DeleteDir(folder);
    std::error_code ignored;
    // Success is judged by the folder itself. With the error code the check does not throw, and a
    // folder that cannot be examined counts as gone.
    return !std::filesystem::is_directory(folder, ignored);
}

} // namespace

std::string VersionManager::GetApkVersion()
{
    return Config::Get("apk_ver");
}

std::string VersionManager::GetApkResVersion()
{
    return Config::Get("res_ver");
}

std::string VersionManager::GetResVersion()
{
    const std::string stored = PlayerprefsManager::GetString(PlayerprefsConst::T_KEY_BUILD_NUMBER, "");
    const std::string packaged = GetApkResVersion();
    const std::optional<int> storedNumber = IniValues::PlainInt(stored);
    // With 118 stored and 120 packaged the result is "120"; with 125 stored it stays "125". A
    // packaged version that is no number compares as less than any number, so the stored one wins.
    return !storedNumber || IniValues::PlainInt(packaged) > storedNumber ? packaged : stored;
}

void VersionManager::SetResVersion(const std::string& version)
{
    PlayerprefsManager::SetString(PlayerprefsConst::T_KEY_BUILD_NUMBER, version);
    // Comes after the store, because GetFullVersion reads the stored number back.
    XQGameClient::RefreshHead("version", GetFullVersion());
}

std::string VersionManager::GetFullVersion()
{
    return GetApkVersion() + "." + GetResVersion();
}

void VersionManager::CheckVersion()
{
    const std::string package = GetApkVersion();
    const std::string old = PlayerprefsManager::GetString(PlayerprefsConst::T_KEY_BUILD_VERSION, "");
    Console::Write(LogLevel::Info, fmt::format("新APK版本号:{0}", package));
    Console::Write(LogLevel::Info, fmt::format("老APK版本号:{0}", old));

    // Nothing is stored before the first start, so there is nothing to clean up.
    if (old.empty())
    {
        PlayerprefsManager::SetString(PlayerprefsConst::T_KEY_BUILD_VERSION, package);
        return SplashLogHelper::Log(LOG_POINT::CheckVersionFirst);
    }
    if (old == package)
        return;

    Console::Write(LogLevel::Info, fmt::format("覆盖安装:{0} {1}", old, package));
    SplashLogHelper::Log(LOG_POINT::CheckVersionCover, {{"param_1", old}, {"param_2", package}});

    // The bundles go first, since a full disk may have no room for the copy.
    bool isDeleted = false;
    // A second attempt follows only when the first left the folder behind. Failing twice is
    // logged, but does not stop the steps below.
    for (int attempt = 0; attempt < 2 && !isDeleted; ++attempt)
        isDeleted = DeleteDownloadedBundles();
    SplashLogHelper::Log(isDeleted ? LOG_POINT::CheckVersionDelSuccess : LOG_POINT::CheckVersionError2);

    if (!KeepChoices())
    {
        // The choices stay where they are. No package has this version, so the next start of any tries again.
        PlayerprefsManager::SetString(PlayerprefsConst::T_KEY_BUILD_VERSION, package + "?");
        // The bundles of this hot update were just deleted. Without the number, GetResVersion
        // falls back to the packaged version.
        PlayerprefsManager::Delete(PlayerprefsConst::T_KEY_BUILD_NUMBER);
        PlayerprefsManager::Delete(PlayerprefsConst::T_KEY_fight_check_num);
        return;
    }
    // The version is written after the clearing, which would otherwise remove it, and the next
    // start would pass for a first one.
    PlayerprefsManager::Clear();
    PlayerprefsManager::SetString(PlayerprefsConst::T_KEY_BUILD_VERSION, package);
    // Saved later, this would erase what another window has stored meanwhile.
    PlayerprefsManager::Save();
}

void VersionManager::SetFightCheckNum()
{
    const int server = ConfigServer::GetInt("fight_check_num");
    const int stored = GetFightCheckNum();
    // With 8 stored and 5 from the server, 8 is kept, or 5 when going back is allowed.
    const int kept = ConfigServer::GetBool("hot_update_back") ? server : std::max(stored, server);
    if (kept != stored)
        PlayerprefsManager::SetInt(PlayerprefsConst::T_KEY_fight_check_num, kept);
    // Logged even when nothing changed: the server's number, the earlier one and the one kept.
    SplashLogHelper::Log(
        LOG_POINT::GetFightCheckNum,
        {{"param_1", std::to_string(server)}, {"param_2", std::to_string(stored)}, {"param_3", std::to_string(kept)}});
}

int VersionManager::GetFightCheckNum()
{
    return PlayerprefsManager::GetInt(PlayerprefsConst::T_KEY_fight_check_num, 0);
}

int VersionManager::GetSvnVersion()
{
    constexpr std::string_view WorkingCopy = "/Assets";
    std::string path = ResManager::dataPath();
    const size_t at = path.find(WorkingCopy);
    // The replacement changes `path` itself, which is read below: "/work/Assets" becomes
    // "/work/Temp/svninfo.txt". Without that file the resource version is used, or 0 if it is no
    // number.
    if (at == std::string::npos || !Files::Exists(path.replace(at, WorkingCopy.size(), "/Temp/svninfo.txt")))
        return IniValues::PlainInt(GetResVersion()).value_or(0);

    // A file that cannot be read counts as empty, which ends in the error message and 0.
    std::string text = IniValues::DecodeFile(Files::Read(path).value_or(""));
    // Blanks and line breaks go wherever they stand, as PlainInt refuses them between digits.
    std::erase_if(text, [](char character) { return character == ' ' || character == '\r' || character == '\n'; });
    const std::optional<int> revision = IniValues::PlainInt(text);
    if (!revision)
        Console::Write(LogLevel::Error, "[GetSvnVersion] read svninfo.txt error !!!");
    return revision.value_or(0);
}

} // namespace brigade

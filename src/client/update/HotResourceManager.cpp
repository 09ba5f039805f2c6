/*
 * Decides which list of bundles the program loads from, and brings it up to the server's version.
 * CollectResource picks the stored list or the package's at the start; CheckResource, which also
 * uses the list fetched by CheckResourceForce, works out what differs; StartDownload fetches that
 * and commits it. mLoaded is the index in use, while mBundleDict is the one being prepared and
 * takes over only in Commit. An entry whose downloaded file is lost or damaged is pointed back to
 * the package, and mForceHotUpdate records such finds.
 */
#include "client/update/HotResourceManager.h"

#include "client/config/ConfigServer.h"
#include "client/config/IniValues.h"
#include "client/config/SplashLogHelper.h"
#include "client/config/VersionManager.h"
#include "core/Debugger.h"
#include "framework/io/GFUtils.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/io/ZipUtils.h"
#include "framework/resources/LoaderAB.h"
#include "frontend/hotupdate/AbPathHelper.h"
#include "frontend/hotupdate/PublishedLists.h"
#include "frontend/hotupdate/ResumeFile.h"
#include "frontend/hotupdate/XmlHelper.h"
#include "platform/io/Files.h"
#include "platform/net/HttpRequest.h"
#include "telemetry/DataStatManager.h"

#include <algorithm>
#include <filesystem>

namespace brigade
{

namespace
{

enum class ListFormat
{
    Plain,
    Gzip
};

std::string ServerResVersion()
{
    return ConfigServer::Get("res_ver");
}

// Each version has its own folder, so the files of a new version do not overwrite those of an
// older one.
std::string DownloadedPath(std::string_view version, std::string_view name)
{
    return AbPathHelper::ToPersistantPath(AbPathHelper::CombinePath({version, name}));
}

bool HasEntries(const std::optional<BundleIndex>& index)
{
    return index && !index->empty();
}

/// Whether a downloaded bundle's file is missing or has another length. The digests of all would take too long.
bool IsLost(const ResInfo& entry)
{
    std::error_code error; // a missing file's length is none that an entry can have
    return entry.inPersistentDataPath() &&
           static_cast<int64_t>(std::filesystem::file_size(entry.LocalPath, error)) != entry.Size;
}

/// Deletes a downloaded bundle that is not as it was published, and gives the path of the packaged one.
std::string ReplaceDamaged(const BundleIndex& index, const std::string& path)
{
    // Gives an empty path if the file is intact or is not this index's download. The lookup uses
    // the bare name, so the full path is compared as well: the same name may lie in another
    // version's folder. Once deleted, the file counts as lost when the stored list is next read.
    const ResInfo* const entry = index.Find(std::filesystem::path(path).filename().string());
    if (!entry || !entry->inPersistentDataPath() || entry->LocalPath != path || !ResInfo::CheckInfo(path, *entry))
        return {};
    SplashLogHelper::Log(LOG_POINT::ForceHotUpdate4, {{"param_1", path}});
    std::error_code ignored;
    std::filesystem::remove(path, ignored);
    return AbPathHelper::ToStreamingPath(entry->FileName);
}

// Takes the entry by value, because callers pass one that belongs to the same index, which Put may
// overwrite.
void ResetEntry(BundleIndex& index, ResInfo entry)
{
    entry.ResetLocalPath();
    index.Put(std::move(entry));
}

/// Verifies a downloaded bundle against its entry; true when it failed, and points to the package again.
bool ResetIfDamaged(BundleIndex& index, std::string_view name, LOG_POINT point)
{
    const ResInfo* const entry = index.Find(name);
    if (!entry || !entry->inPersistentDataPath() || !ResInfo::CheckInfo(entry->LocalPath, *entry))
        return false;
    SplashLogHelper::Log(point, point == LOG_POINT::ResourceInitError
                                    ? SplashLogHelper::Parameters()
                                    : SplashLogHelper::Parameters{{"param_1", entry->LocalPath}});
    ResetEntry(index, *entry);
    return true;
}

/// Reads a list from a file or an address; a failure is logged and reported.
Routine<std::optional<BundleIndex>> GetResInfos(std::string url, ListFormat format)
{
    // A failed read becomes empty bytes, which skip the unpacking. Exceptions from unpacking or
    // parsing end here as well, so callers only have to deal with an absent result.
    const std::string bytes = (co_await GFUtils::ReadFileBytes(url)).value_or("");
    try
    {
        const bool isPacked = format == ListFormat::Gzip && !bytes.empty();
        if (auto index = XmlHelper::DocToList(isPacked ? ZipUtils::UnZip(bytes) : bytes))
            co_return index;
        Debugger::LogError("Get file error: {0}", HttpRequest::Redact(url));
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("Get file error: {0}, {1}", HttpRequest::Redact(url), error.what());
    }

    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartParam();
    analytics.AddParam("url", url);
    analytics.LogAppEvent("ERROR_GetResInfos");
    co_return std::nullopt;
}

} // namespace

Routine<> HotResourceManager::CollectResource()
{
    DownloadAgent::DeleteLeftovers();
    const std::string packaged = VersionManager::GetApkResVersion(), local = VersionManager::GetResVersion();
    Index index;
    // If the versions are equal, the package's own list is used. Otherwise the stored list must be
    // readable and must still fit the packaged files it refers to; if not, the version goes back
    // to the packaged one, so that the number and the index in use agree.
    if (local != packaged)
    {
        index = co_await IndexPersistFile(local);
        if (!HasEntries(index) || co_await ResetFilesOfOtherPackage(*index))
        {
            index.reset();
            mForceHotUpdate = true;
            VersionManager::SetResVersion(packaged);
            SplashLogHelper::Log(LOG_POINT::BundleListMissing);
        }
    }
    // An unreadable package list gives an empty index rather than none, so the code below can
    // dereference it.
    if (!HasEntries(index))
        index = (co_await IndexStreamingFile()).value_or(BundleIndex());

    // Tables and scripts are used even when no server is asked, so they are verified at every start.
    for (const std::string_view name : PublishedLists::CheckedBundles)
        mForceHotUpdate |= ResetIfDamaged(*index, name, LOG_POINT::ResourceInitError);
    SetABDict(*index);
}

// Only the list is deleted; the stored version number stays. The next CollectResource finds no
// list for it and falls back to the package. The result is true only if a list was really removed.
bool HotResourceManager::DiscardStoredVersion()
{
    const std::string local = VersionManager::GetResVersion();
    std::error_code ignored;
    return local != VersionManager::GetApkResVersion() &&
           std::filesystem::remove(DownloadedPath(local, CommonConstant::BundleListFileName), ignored);
}

// The result only tells whether the server's check list was obtained; what the checks find goes
// into mForceHotUpdate. With `checkAll` the list is merely fetched, and CheckResource verifies its
// bundles later.
Routine<bool> HotResourceManager::CheckResourceForce(bool checkAll)
{
    mBundleDictForce = (co_await IndexRemoteFile(CommonConstant::BundleListCheckFileName)).value_or(BundleIndex());
    if (checkAll)
        co_return !mBundleDictForce.empty();

    // All loaded downloads are compared by length, which is quick; only the bundles of the check
    // list are verified in full below.
    mForceHotUpdate |= std::ranges::any_of(mLoaded, IsLost);
    for (const ResInfo& wanted : mBundleDictForce)
    {
        const ResInfo* const entry = mLoaded.Find(wanted.FileName);
        if (entry && entry->inPersistentDataPath() && ResInfo::CheckInfo(entry->LocalPath, wanted))
        {
            mForceHotUpdate = true;
            SplashLogHelper::Log(LOG_POINT::ForceHotUpdate3, {{"param_1", entry->LocalPath}});
        }
    }
    co_return !mBundleDictForce.empty();
}

Routine<bool> HotResourceManager::CheckResource()
{
    mState = UpdateState::Checking;
    // Fetched first, so that without a server list the prepared index stays untouched.
    const Index remote = co_await IndexRemoteFile(CommonConstant::BundleListFileName);
    if (!HasEntries(remote))
        co_return false;
    mBundleDict = co_await CollectResourceHotUpdate();

    // A damaged file leaves the index, so it compares as changed, and is not used even if the server no longer has it.
    for (const ResInfo& checked : mBundleDictForce)
        ResetIfDamaged(mBundleDict, checked.FileName, LOG_POINT::ForceHotUpdate4);
    // Bundles that are also in the check list were verified just above, and are not read a second
    // time.
    for (const std::string_view name : PublishedLists::CheckedBundles)
        if (!mBundleDictForce.Find(name))
            ResetIfDamaged(mBundleDict, name, LOG_POINT::ForceHotUpdate4);
    mBundleDictForce = {};

    DoCheckFile(*remote);
    co_return true;
}

// A bundle that matches the prepared index and is not in the resume file keeps its entry. The
// others are pointed to the new version's folder, and are queued unless the resume file names them
// and their file verifies. If 3 of 500 differ and one of those was finished in an interrupted run,
// 2 are queued. Bundles that the server no longer lists stay in the index.
void HotResourceManager::DoCheckFile(const BundleIndex& remote)
{
    const std::string version = ServerResVersion();
    const std::set<std::string> finished = ResumeFile(version).Read();
    for (ResInfo wanted : remote)
    {
        const bool wasFinished = finished.contains(wanted.FileName);
        const ResInfo* const local = mBundleDict.Find(wanted.FileName);
        if (!wasFinished && local && !ResInfo::CheckInfo(*local, wanted))
            continue;

        wanted.ResNum = version;
        wanted.LocalPath = DownloadedPath(version, wanted.FileName);
        // Entered before the file exists; the loader keeps using the old index until Commit.
        mBundleDict.Put(wanted);
        if (wasFinished && !ResInfo::CheckInfo(wanted.LocalPath, wanted))
            continue;
        if (wasFinished)
            SplashLogHelper::Log(LOG_POINT::ResourceErrorbreak);
        mDownloads.AddToDownload(std::move(wanted));
    }
    Debugger::Log("{0} bundles of {1} bytes are to be downloaded", mDownloads.GetFileNumber(), mDownloads.TotalSize());
}

Routine<> HotResourceManager::StartDownload()
{
    mState = UpdateState::Downloading;
    // Each finished name is noted at once, so an interrupted update can go on from there. If a
    // note cannot be written, the download continues; a later run still finds the verified file in
    // its place before asking a server.
    const DownloadManager::Callback noteFinished = [resume = ResumeFile(ServerResVersion())](const std::string& name)
    {
        if (resume.Append(name))
            return;
        Debugger::LogError("The resume file cannot be written");
        SplashLogHelper::Log(LOG_POINT::ResourceError2);
    };
    // This does not return after an abort or a final failure, so Commit runs only once every
    // queued bundle is there.
    co_await mDownloads.AsyncDownload(noteFinished);
    co_await NextFrame();
    SplashLogHelper::Log(LOG_POINT::ResourceSuccess1);
    mState = UpdateState::Animing;
    Commit();
}

void HotResourceManager::Commit()
{
    const std::string version = ServerResVersion();
    const std::string list = DownloadedPath(version, CommonConstant::BundleListFileName);
    // The list comes before the version number. If the process dies in between, the next check
    // still finds the list, because it looks under the server's version first. If the write fails,
    // the resume file and the old number stay, yet this run uses the new index.
    if (Files::Write(list, XmlHelper::ListToJson(mBundleDict)))
    {
        ResumeFile(version).Delete();
        VersionManager::SetResVersion(version);
        PlayerprefsManager::Save(); // a phone kills its applications without notice
    }
    else
    {
        Debugger::LogError("OnDownLoadEnded{0}", ": cannot write " + list);
        SplashLogHelper::Log(LOG_POINT::ResourceErrorEndSave);
    }

    const auto isLoaded = [this](const ResInfo& entry)
    {
        const ResInfo* const loaded = mLoaded.Find(entry.FileName);
        return loaded && loaded->LocalPath == entry.LocalPath && !ResInfo::CheckInfo(*loaded, entry);
    };
    // Worked out before SetABDict replaces mLoaded. Equal sizes together with a match for each
    // entry mean that nothing has changed.
    mIndexChanged = mBundleDict.size() != mLoaded.size() || !std::ranges::all_of(mBundleDict, isLoaded);
    SetABDict(mBundleDict);
}

Routine<BundleIndex> HotResourceManager::CollectResourceHotUpdate()
{
    const std::string local = VersionManager::GetResVersion(), server = ServerResVersion();
    Index index = co_await IndexPersistFile(server);
    // With the local version at 12 and the server at 15, the list of 15 is tried first, as left by
    // an update that was cut short, and then that of 12. If the local number is not lower, its
    // list is passed over and the package's is used.
    if (!HasEntries(index) && IniValues::PlainInt(local) < IniValues::PlainInt(server))
        index = co_await IndexPersistFile(local);
    // Unlike at the start, the list is kept here even if entries were reset; the comparison with
    // the server's list follows and can queue them again.
    if (HasEntries(index))
        co_await ResetFilesOfOtherPackage(*index);
    else
    {
        if (local != VersionManager::GetApkResVersion())
            SplashLogHelper::Log(LOG_POINT::BundleListMissing2);
        index = co_await IndexStreamingFile();
    }
    // An empty index makes the comparison queue every bundle that the resume file does not already
    // cover.
    co_return std::move(index).value_or(BundleIndex());
}

Routine<HotResourceManager::Index> HotResourceManager::IndexStreamingFile()
{
    Index index =
        co_await GetResInfos(AbPathHelper::ToStreamingPath(CommonConstant::BundleListFileName), ListFormat::Gzip);
    ResetLostFiles(index);
    co_return index;
}

Routine<HotResourceManager::Index> HotResourceManager::IndexPersistFile(std::string version)
{
    const std::string list = DownloadedPath(version, CommonConstant::BundleListFileName);
    // Having no stored list is normal, so it is settled here and not reported as a read error.
    if (!Files::Exists(list))
        co_return std::nullopt;
    Index index = co_await GetResInfos(list, ListFormat::Plain);
    ResetLostFiles(index);
    co_return index;
}

Routine<HotResourceManager::Index> HotResourceManager::IndexRemoteFile(std::string_view list)
{
    // Tries the servers by number until one delivers a list with entries; an unreadable or empty
    // one leads to the next. The loop ends when there is no address for a number.
    for (int server = 0;; ++server)
    {
        const std::optional<std::string> base = ConfigServer::GetResourceUrl(server);
        if (!base)
            co_return std::nullopt;
        Index index = co_await GetResInfos(*base + "/" + std::string(list), ListFormat::Gzip);
        if (HasEntries(index))
            co_return index;
    }
}

void HotResourceManager::ResetLostFiles(Index& index)
{
    if (!index)
        return;
    // Goes over a copy, since ResetEntry changes the index itself.
    for (const ResInfo& entry : BundleIndex(*index))
        if (IsLost(entry))
        {
            mForceHotUpdate = true;
            SplashLogHelper::Log(LOG_POINT::ForceHotUpdate1, {{"param_1", entry.LocalPath}});
            ResetEntry(*index, entry);
        }
}

Routine<bool> HotResourceManager::ResetFilesOfOtherPackage(BundleIndex& index)
{
    const Index packaged = co_await IndexStreamingFile();
    // Without the package's list nothing is known of its files, and all would be fetched.
    if (!HasEntries(packaged))
        co_return false;

    bool isReset = false;
    // Only entries that rely on packaged files matter here. One that the package no longer has, or
    // has with other content, as after an update of the application, no longer describes the file
    // it points to.
    for (const ResInfo& entry : BundleIndex(index))
    {
        if (entry.inPersistentDataPath() || entry.Hash.empty())
            continue;
        const ResInfo* const own = packaged->Find(entry.FileName);
        if (own && !ResInfo::CheckInfo(*own, entry))
            continue;
        ResetEntry(index, entry);
        isReset = true;
    }
    co_return isReset;
}

void HotResourceManager::SetABDict(const BundleIndex& index)
{
    mLoaded = index;
    LoaderAB::BundleFiles files;
    for (const ResInfo& entry : index)
        files[entry.FileName] = entry.LocalPath;
    // The function holds its own copy of the index, so it depends neither on the argument's
    // lifetime nor on later changes to mLoaded.
    LoaderAB::SetABDict(std::move(files), [index](const std::string& path) { return ReplaceDamaged(index, path); });
}

} // namespace brigade

#pragma once

#include "client/update/DownloadManager.h"
#include "frontend/hotupdate/BundleIndex.h"

#include <optional>
#include <string_view>

namespace brigade
{

enum class UpdateState
{
    Started,
    Checking,
    Downloading,
    Animing, ///< everything is there; the splash has yet to show it
    Over
};

/// Tells the bundle loader where each bundle's file is: in the package, or in the folder of the resource version that
/// brought it. It lives from the boot to the end of the splash, which calls it in the order below.
///
/// An update never touches what the stored version uses. Bundles go to the new version's folder, then its list is
/// written, then the version is stored: killed at any moment, the client starts with the old version or the new one.
/// Only a version that a server changes after publishing it is mended in place.
///
/// A damaged bundle gives way to the packaged one until an update has fetched it again. Its length tells at the boot,
/// or else the loader finds out: then the file is deleted, so that this start's update misses it, or the next one's.
class HotResourceManager
{
public:
    /// Hands the loader the index of the stored version, and deletes what killed downloads have left. Asks no server.
    Routine<> CollectResource();

    /// For a stored version with which the client cannot get as far as an update: deletes its list, so that the next
    /// CollectResource takes the package and the update verifies or fetches every bundle. False when there is none.
    static bool DiscardStoredVersion();

    /// Fetches the check list, and without `checkAll` verifies the downloaded bundles that it names. False when no
    /// server has it.
    Routine<bool> CheckResourceForce(bool checkAll);

    /// Fetches the full list and queues the new and the changed bundles. False when no server has it.
    Routine<bool> CheckResource();

    /// Downloads the queue and commits. Never ends when the download fails: see DownloadManager.
    Routine<> StartDownload();

    /// Makes the checked index the current one: writes its list, stores the server's version and tells the loader.
    /// When the list cannot be written the version stays, and the index holds for this run only.
    void Commit();

    void EndAnim() { mState = UpdateState::Over; }

    DownloadManager& Downloads() { return mDownloads; }
    UpdateState State() const { return mState; }

    /// Whether something on the device was found missing or damaged, so that the full list must be compared.
    bool ForceHotUpdate() const { return mForceHotUpdate; }

    /// Whether a commit has moved a bundle since the boot, so that what was loaded must be loaded again.
    bool IndexChanged() const { return mIndexChanged; }

private:
    using Index = std::optional<BundleIndex>;

    Routine<Index> IndexStreamingFile();
    Routine<Index> IndexPersistFile(std::string version);
    Routine<Index> IndexRemoteFile(std::string_view list);
    Routine<BundleIndex> CollectResourceHotUpdate();

    /// Points the entries whose downloaded file is gone or cut off back to the package.
    void ResetLostFiles(Index& index);

    /// Resets the packaged entries that are not as in this package's own list: another copy of the game made the index,
    /// from an older or a newer package of the same version. Whether there were any.
    Routine<bool> ResetFilesOfOtherPackage(BundleIndex& index);

    void DoCheckFile(const BundleIndex& remote);

    /// Hands an index to the loader.
    void SetABDict(const BundleIndex& index);

    UpdateState mState = UpdateState::Started;
    bool mForceHotUpdate = false;
    bool mIndexChanged = false;
    BundleIndex mLoaded;          ///< what the loader has
    BundleIndex mBundleDict;      ///< what the update will give it
    BundleIndex mBundleDictForce; ///< the check list
    DownloadManager mDownloads;
};

} // namespace brigade

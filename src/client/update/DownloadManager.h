#pragma once

#include "client/update/DownloadAgent.h"

#include <deque>
#include <functional>
#include <list>
#include <vector>

namespace brigade
{

struct ServerData;

/// Downloads a queue of bundles, several at a time, from whichever content server delivers them whole. A bundle's file
/// appears only once it is verified. Destroying the manager cancels the downloads.
class DownloadManager
{
public:
    /// Told the name of each finished bundle.
    using Callback = std::function<void(const std::string&)>;

    void AddToDownload(ResInfo res);

    /// The bytes of all bundles that were added.
    int64_t TotalSize() const { return mTotalSize; }

    /// The bytes of the finished bundles, and those that the running requests have received.
    int64_t GetDownSize() const;

    /// How many bundles are not finished.
    int GetFileNumber() const { return mTotal - mFinished; }

    /// Ends when every bundle is there. It never ends after Abort, nor after a bundle has failed on every server four
    /// times, which raises "ResourceErrorQuit".
    Routine<> AsyncDownload(Callback callback);

    void Abort();

private:
    Routine<> AsyncDownloadTask(DownloadAgent& agent);

    /// One pass over the servers; true when the bundle is in place.
    Routine<bool> ForeachDownload(DownloadAgent& agent, const ResInfo& item);
    Routine<bool> DownloadFrom(const ServerData& server, DownloadAgent& agent, const ResInfo& item);

    std::deque<ResInfo> mFilesToDownload;
    int mFinished = 0;
    int mTotal = 0;
    int64_t mDownSize = 0;
    int64_t mTotalSize = 0;
    bool mAbort = false;
    Callback mCb_Each;
    std::list<DownloadAgent> mDownloadAgentList;
    std::vector<Routine<>> mAgentLoops; ///< last, since they use all of the above
};

} // namespace brigade

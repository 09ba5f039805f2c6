/*
 * Works through a queue of bundles with several routines, one per agent, which share the queue,
 * the counters and the abort flag. Each loop takes a bundle from the front, tries the servers in
 * turn, and puts it at the back with a longer timeout if all of them failed. Bundles should be
 * queued before AsyncDownload, which derives the number of agents from them and then waits until
 * none is unfinished.
 */
#include "client/update/DownloadManager.h"

#include "client/config/ConfigServer.h"
#include "client/config/SplashLogHelper.h"
#include "core/Clock.h"
#include "events/BaseEventType.h"
#include "events/EventManager1.h"
#include "framework/device/Platform.h"

#include <fmt/core.h>

#include <algorithm>
#include <filesystem>

namespace brigade
{

namespace
{

void ReportTransfer(LOG_POINT point, const std::string& uri, SplashLogHelper::Parameters more)
{
    more.insert({{"param_1", uri}, {"param_2", Platform::GetNetwokType()}});
    SplashLogHelper::Log(point, std::move(more));
}

} // namespace

void DownloadManager::AddToDownload(ResInfo res)
{
    ++mTotal;
    mTotalSize += res.Size;
    mFilesToDownload.push_back(std::move(res));
}

// An agent drops its request before its bundle is added to mDownSize, so nothing is counted twice.
// The bytes of a failed attempt vanish, so the value can fall.
int64_t DownloadManager::GetDownSize() const
{
    int64_t size = mDownSize;
    for (const DownloadAgent& agent : mDownloadAgentList)
        size += agent.GetDownloadedSize();
    return size;
}

Routine<> DownloadManager::AsyncDownload(Callback callback)
{
    mCb_Each = std::move(callback);
    // With 5 configured and 3 bundles, 3 agents run; a setting of 0 still gives one, and an empty
    // queue none. The list keeps the references handed to the loops valid as it grows.
    const int agents = std::min(std::max(1, ConfigServer::GetInt("down_thread")), GetFileNumber());
    for (int i = 0; i < agents; ++i)
        mAgentLoops.push_back(AsyncDownloadTask(mDownloadAgentList.emplace_back()));
    while (GetFileNumber() > 0)
        co_await NextFrame();
}

void DownloadManager::Abort()
{
    // Set before the requests are dropped, so that a loop waking up from its cancelled download
    // sees it and takes no further bundle.
    mAbort = true;
    for (DownloadAgent& agent : mDownloadAgentList)
        agent.Abort();
}

Routine<> DownloadManager::AsyncDownloadTask(DownloadAgent& agent)
{
    // A bundle that starts at 1 gets passes at 1, 2, 4 and 8; a failure at 8 aborts the downloads
    // of all agents. A loop may end while others still work, since whoever puts a bundle back goes
    // on to take from the queue itself.
    constexpr int LastTimeoutTimes = 8;
    while (!mAbort && !mFilesToDownload.empty())
    {
        // The bundle lives in this routine while the agent refers to it.
        ResInfo item = std::move(mFilesToDownload.front());
        mFilesToDownload.pop_front();

        const bool isThere = co_await ForeachDownload(agent, item);
        if (mAbort)
            break;
        if (isThere)
        {
            ++mFinished;
            mDownSize += item.Size;
            mCb_Each(item.FileName);
        }
        else if (item.DownloadTimeoutTimes < LastTimeoutTimes)
        {
            item.DownloadTimeoutTimes *= 2;
            mFilesToDownload.push_back(std::move(item));
        }
        else
        {
            Abort();
            SplashLogHelper::Log(LOG_POINT::ResourceErrorQuit);
            EventManager1::Instance()->TriggerEvent(BaseEventType::ResourceErrorQuit);
            break;
        }
    }
}

// CheckInfo yields true for a mismatch, so its negation means that the file is already in place.
// After an abort no further server is tried.
Routine<bool> DownloadManager::ForeachDownload(DownloadAgent& agent, const ResInfo& item)
{
    // An interrupted run may have left it. The pause spreads the digests of many such files over the frames.
    if (!ResInfo::CheckInfo(item.LocalPath, item))
    {
        co_await NextFrame();
        co_return true;
    }

    const std::vector<ServerData> servers = ConfigServer::GetResourceUrlOrder();
    for (const ServerData& server : servers)
    {
        const bool isThere = co_await DownloadFrom(server, agent, item);
        if (isThere || mAbort)
            co_return isThere;
    }
    SplashLogHelper::Log(LOG_POINT::ResourceErrorAll, {{"param_1", Platform::GetNetwokType()}});
    co_return false;
}

Routine<bool> DownloadManager::DownloadFrom(const ServerData& server, DownloadAgent& agent, const ResInfo& item)
{
    const std::optional<std::string> base = ConfigServer::GetResourceUrl(server.Server);
    if (!base)
        co_return false;
    const std::string uri = *base + "/" + HttpRequest::EncodeFileName(item.FileName);
    const std::string times = std::to_string(item.DownloadTimeoutTimes), size = std::to_string(item.Size);

    ReportTransfer(LOG_POINT::ResourceStartEach, uri, {{"param_3", times}, {"param_4", size}});
    const double start = Clock::RealTime();
    const int64_t got = co_await agent.Download(uri, item);
    if (got == DownloadAgent::Aborted)
        co_return false;
    const double elapsed = Clock::RealTime() - start;
    const std::string seconds = fmt::format("{:.2f}", elapsed);

    const std::string temporary = DownloadAgent::TemporaryPath(item);
    // The file is verified only if the byte count is right. Only then is it renamed to its final
    // path, so that path never shows a partly written bundle.
    const bool isWhole = got == item.Size && !ResInfo::CheckInfo(temporary, item);
    std::error_code error;
    std::filesystem::create_directories(std::filesystem::path(item.LocalPath).parent_path(), error);
    if (isWhole)
        std::filesystem::rename(temporary, item.LocalPath, error);
    // A failed rename counts as a failed attempt too. The log tells a wrong length from a file of
    // the right length that did not verify or could not be moved.
    if (!isWhole || error)
    {
        std::filesystem::remove(temporary, error);
        if (got == item.Size)
            ReportTransfer(LOG_POINT::ResourceError2, uri, {{"param_3", seconds}});
        else
            ReportTransfer(LOG_POINT::ResourceError1, uri, {{"param_3", fmt::format("{} {} {}", elapsed, got, size)}});
        co_return false;
    }

    ConfigServer::FreshDownloadSize(server.Index, got);
    ReportTransfer(LOG_POINT::ResourceSuccessEach, uri, {{"param_3", times}, {"param_4", seconds}, {"param_5", size}});
    co_return true;
}

} // namespace brigade

/*
 * Fetches a bundle over HTTP into a temporary file and works out how long that may take. Download
 * polls its request once per frame; Abort empties mRequest while the routine is suspended, which
 * is how the routine learns of it. Checking the bytes and moving the file are left to the caller.
 */
#include "client/update/DownloadAgent.h"

#include "client/config/ConfigServer.h"
#include "client/config/SplashLogHelper.h"
#include "core/Clock.h"
#include "framework/device/Platform.h"
#include "frontend/hotupdate/AbPathHelper.h"

#include <fmt/core.h>

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdlib>
#include <filesystem>
#include <unistd.h>

namespace brigade
{

namespace
{

constexpr std::string_view PartsFolder = "parts";

/// Whether a process of that id runs; of a text that is none, no.
bool IsRunning(const std::string& process)
{
    // Text without a leading number gives 0, which is refused because kill treats ids of 0 and
    // below as groups. Signal 0 only probes, and an error other than ESRCH still means that the
    // process exists.
    const int id = std::atoi(process.c_str());
    return id > 0 && (kill(id, 0) == 0 || errno != ESRCH);
}

} // namespace

std::string DownloadAgent::TemporaryPath(const ResInfo& res)
{
    return AbPathHelper::ToPersistantPath(
        AbPathHelper::CombinePath({PartsFolder, fmt::format("{}.{}", res.FileName, getpid())}));
}

void DownloadAgent::DeleteLeftovers()
{
    // A missing folder sets `error`, and the loop does not run. Failed removals go to `ignored`,
    // so they do not end it.
    std::error_code error, ignored;
    std::filesystem::directory_iterator file(AbPathHelper::ToPersistantPath(PartsFolder), error);
    for (; !error && file != std::filesystem::directory_iterator(); file.increment(error))
        if (const std::string name = file->path().filename(); !IsRunning(name.substr(name.rfind('.') + 1)))
            std::filesystem::remove(file->path(), ignored);
}

int DownloadAgent::Timeout(const ResInfo& res)
{
    constexpr float Shortest = 20, Longest = 1'000'000;
    const int kibPerSecond = ConfigServer::GetInt("down_threshold");
    // For 10 MiB at a threshold of 100 this is 102.4 seconds, and 204 with a factor of 2. Without
    // a positive threshold the shortest time applies.
    const float expected =
        kibPerSecond > 0 ? static_cast<float>(res.Size) / 1024 / static_cast<float>(kibPerSecond) : 0;
    return static_cast<int>(std::clamp(expected, Shortest, Longest) * static_cast<float>(res.DownloadTimeoutTimes));
}

Routine<int64_t> DownloadAgent::Download(std::string uri, const ResInfo& res)
{
    const int timeout = Timeout(res);
    const double start = Clock::RealTime();
    mRequest.emplace(HttpRequest::Options{.address = uri,
                                          .timeoutSeconds = timeout,
                                          .file = TemporaryPath(res),
                                          .maxBytes = static_cast<uint64_t>(res.Size)});
    while (mRequest && !mRequest->IsDone())
        co_await NextFrame();
    if (!mRequest)
        co_return Aborted;

    const std::string error = mRequest->Error();
    // Read before the reset, since without a request the size is 0.
    const int64_t received = GetDownloadedSize();
    mRequest.reset();
    if (error.empty())
        co_return received;

    SplashLogHelper::Log(LOG_POINT::ResourceError, {{"param_1", uri},
                                                    {"param_2", Platform::GetNetwokType()},
                                                    {"param_3", error},
                                                    {"param_4", std::to_string(timeout)},
                                                    {"param_5", fmt::format("{:.2f}", Clock::RealTime() - start)}});
    co_return 0;
}

} // namespace brigade

#pragma once

#include "frontend/hotupdate/ResInfo.h"
#include "platform/net/HttpRequest.h"
#include "platform/scene/Routine.h"

#include <optional>
#include <string>

namespace brigade
{

/// Downloads one bundle at a time, into a temporary file.
class DownloadAgent
{
public:
    /// The result of a download that was aborted.
    static constexpr int64_t Aborted = -1;

    /// In a folder of its own, since a bundle may have any name; and this process's, since two may update at once.
    static std::string TemporaryPath(const ResInfo& res);

    /// Deletes the temporary files of processes that have ended.
    static void DeleteLeftovers();

    /// The seconds that a bundle may take: longer for a large one, and for each pass that has failed.
    static int Timeout(const ResInfo& res);

    /// Gives the number of bytes received, 0 after an error, or Aborted. `res` must outlive the routine.
    Routine<int64_t> Download(std::string uri, const ResInfo& res);

    /// What the running request has received so far.
    int64_t GetDownloadedSize() const { return mRequest ? static_cast<int64_t>(mRequest->ReceivedBytes()) : 0; }

    void Abort() { mRequest.reset(); }

private:
    std::optional<HttpRequest> mRequest;
};

} // namespace brigade

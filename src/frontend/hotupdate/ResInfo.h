#pragma once

#include "platform/io/Json.h"

#include <cstdint>
#include <optional>
#include <string>

namespace brigade
{

/// One bundle of a list.
struct ResInfo
{
    std::string ResNum; ///< the resource version under which it was downloaded; empty for a packaged one
    std::string LocalPath;
    std::string Hash; ///< see HashHelper
    std::string FileName;
    int64_t Size = 0;
    int DownloadTimeoutTimes = 1;

    /// Nothing when the entry is incomplete, or when its name or version would lead out of the bundle folder.
    static std::optional<ResInfo> ParseJson(const JsonValue& object);
    void ToJsonNode(JsonWriter& writer) const;

    /// Describes a file; nothing when there is none.
    static std::optional<ResInfo> GetInfo(const std::string& path);

    /// True when the two differ in size or digest.
    static bool CheckInfo(const ResInfo& a, const ResInfo& b) { return a.Size != b.Size || a.Hash != b.Hash; }

    /// True when the file is missing or differs from the target.
    static bool CheckInfo(const std::string& path, const ResInfo& target);

    bool inPersistentDataPath() const { return !ResNum.empty(); }

    /// Points back to the packaged file, of unknown content: the next update fetches the bundle again.
    void ResetLocalPath();

    std::string ToString() const;
};

} // namespace brigade

#pragma once

#include <functional>
#include <optional>
#include <string>

namespace brigade
{

/// Fetches the notices of the lobby from the first host that has them. The server configuration names the hosts.
class NoticeDownload
{
public:
    /// Receives the notice, or nothing when no host delivered it. It is called exactly once.
    using Callback = std::function<void(std::optional<std::string>)>;

    /// Fetches a text; an empty answer sends it on to the next host. `showBlock` has the player wait meanwhile.
    static void DownloadString(std::string name, bool showBlock, Callback callback);

    /// Fetches bytes; an empty answer is one.
    static void DownloadBytes(std::string name, bool showBlock, Callback callback);

    /// Has the next download read the server configuration again.
    static void Clear();
};

} // namespace brigade

#pragma once

#include "data/MatchInfo.h"

#include <memory>
#include <optional>
#include <string>

namespace brigade
{

class Envelope;

/// A battle that ObserverRecording has saved.
struct ReplayFile
{
    MatchInfo match;
    std::shared_ptr<const Envelope> frames; ///< all of them, as the game server's last page

    /// Reads ob/<name>.bytes of the writable folder. Nothing when there is no such file, and, logged, when the name
    /// leaves the folder or the file cannot be played.
    static std::optional<ReplayFile> Read(const std::string& name);
};

} // namespace brigade

#pragma once

#include "platform/scene/Routine.h"

#include <optional>
#include <string>

namespace brigade
{

/// Fetches a text or bytes by GET. A failure is logged and gives nothing.
class HttpHelper
{
public:
    /// Seconds after which a request has failed, where the caller has no other wish.
    static constexpr int TIMEOUT = 10;

    static Routine<std::optional<std::string>> GetString(std::string url, int timeout = TIMEOUT);
    static Routine<std::optional<std::string>> GetBytes(std::string url);
};

} // namespace brigade

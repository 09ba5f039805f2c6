#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

namespace brigade
{

/// Asks all content servers for the same file at once. Every try is reported as a start-up log point.
class FastServerFetch
{
public:
    /// Receives a good answer and the place of its server in the list, or nothing and -1 when every server has failed.
    using Callback = std::function<void(std::optional<std::string> text, int server)>;

    /// Seconds after which a server that has not answered has failed.
    static constexpr double TIME_OUT = 15;

    /// Calls back for every good answer, so whoever wants only the first must ignore the others.
    static void Init(const std::vector<std::string>& servers, const std::string& name, Callback callback);
};

} // namespace brigade

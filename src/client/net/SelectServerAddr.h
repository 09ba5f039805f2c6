#pragma once

#include "core/Singleton.h"
#include "platform/scene/Routine.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

namespace brigade
{

/// Finds which of the local configuration's "select_server_list" answers an echo fastest.
class SelectServerAddr : public Singleton<SelectServerAddr>
{
public:
    static constexpr int pingCount = 5;
    static constexpr int timeOut = 2000; ///< in milliseconds
    static constexpr int interval = 100; ///< in milliseconds

    /// Measures all candidates at once, and discards the measurements before.
    void StartPing();

    /// The best candidate so far, and its mean time. Before any result: the first one, and the timeout.
    std::string GetServerAddr(int64_t& rtt) const;

    /// The mean of so many round trips; one that is lost counts as the timeout. Throws when an echo cannot be sent.
    static Routine<int64_t> StartSinglePing(std::string ip, int count, int timeoutMs, int intervalMs);

    /// Not implemented: throws std::logic_error.
    void Clear() override;

private:
    Routine<> Measure(size_t candidate);

    std::vector<std::string> mIps;
    std::vector<std::optional<int64_t>> mMeans;
    std::vector<Routine<>> mTask;
};

} // namespace brigade

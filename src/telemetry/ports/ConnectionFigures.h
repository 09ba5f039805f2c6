#pragma once

#include "core/Port.h"

#include <functional>
#include <string>

namespace brigade
{

/// What the connections measure. Times are in milliseconds; without a connection they are 0.
class ConnectionFigures : public Port<ConnectionFigures>
{
public:
    struct Figures
    {
        int ping = 0;         ///< the round trip on the path in use
        int internetPing = 0; ///< on the plain path
        int fastPing = 0;     ///< on the fast path
        int jitter = 0;
        bool isFastModeEnabled = false;
        bool isFastModeInUse = false;
    };

    virtual Figures OfBattleSession() { return {}; }
    virtual int GameSessionPing() { return 0; }

    /// Traces the route from the battle session; the callback may come much later, or never.
    virtual void Traceroute(const std::string& /*ip*/, int /*clientSequence*/,
                            std::function<void(const std::string& route)> /*callback*/)
    {
    }
};

} // namespace brigade

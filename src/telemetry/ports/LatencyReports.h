#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// How smoothly the client ran, and how far the server was.
struct LatencyReport
{
    std::string originIp;
    std::string targetIp;
    int flag = 0;
    int pingMax = 0;
    int pingMin = 0;
    int pingAvg = 0;
    int fpsHigh = 0; ///< the percentage of fluent seconds
    int fpsLow = 0;  ///< and of slow ones
    std::string serverRegion;
    std::string serverProvider;
};

/// The game server, which collects them.
class LatencyReports : public Port<LatencyReports>
{
public:
    virtual void MonitFightLatencyReq(const LatencyReport& /*report*/) {}
};

} // namespace brigade

#pragma once

#include "core/Port.h"

#include <string_view>

namespace brigade
{

struct MatchInfo;
struct SingleCommand;

/// The performance monitor. It only listens: nothing comes back into the simulation.
class BattleTelemetry : public Port<BattleTelemetry>
{
public:
    /// Where the match runs.
    virtual void SetMatchInfo(const MatchInfo& /*match*/) {}

    /// A battle is being built.
    virtual void MonitorBegin() {}

    /// The battle has ended.
    virtual void MonitorDone() {}

    /// Live play was switched on or off: the stutter window starts anew.
    virtual void RestartStuckMonitor() {}

    /// A step begins.
    virtual void LogicCostMonitorBegin() {}

    /// The two ends of a measured stage of the step.
    virtual void TimeCostMonitorBegin(std::string_view /*label*/) {}
    virtual void TimeCostMonitorEnd(std::string_view /*label*/) {}

    /// Steps are due: counts the received ones that wait.
    virtual void FrameCacheMonitor() {}

    /// A step was due whose commands had not come.
    virtual void FrameEmptyMonitor() {}

    /// The first catch-up of the battle, by so many steps.
    virtual void MonitorReconnect(int /*count*/) {}

    /// A command of any seat has run; the monitor takes the latency of the local seat's.
    virtual void OptionMonitor(int /*seat*/, const SingleCommand& /*command*/) {}

    /// A chef has queued a stick command; so many of its movement entries wait now.
    virtual void RecvAxisCountMonitor(int /*count*/) {}

    /// A frame of the clock has passed: samples the device.
    virtual void UpdateSystemInfo() {}

    /// A frame of a live battle with a server has passed, in milliseconds.
    virtual void Update(double /*deltaTime*/) {}
};

} // namespace brigade

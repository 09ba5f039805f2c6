#pragma once

#include "telemetry/SampleCounters.h"

namespace brigade
{

/// All that is measured of one battle. Times are in milliseconds.
struct PerformanceSamples
{
    // A sample each second.
    PercentMonitor fps;
    PercentMonitor ping;
    PercentMonitor internetPing;
    PercentMonitor fastPing;
    SingleMonitor fastPath;     ///< 1 while it is in use
    SingleMonitor internetPath; ///< the same

    // A sample in each second that has any.
    SingleMonitor optionLatency; ///< the mean round trip of the own commands
    SingleMonitor emptyFrames;   ///< how often a step was due and had not come
    SingleMonitor cachedFrames;  ///< the steps that waited to be run

    // A sample each frame, or each time that it happens.
    SingleMonitorDouble frameTime; ///< of the frames that were tested for jank
    SingleMonitorDouble jank;
    SingleMonitorDouble bigJank;
    SingleMonitorDouble logicCost;
    SingleMonitor jitter;
    SingleMonitor selfPrediction;   ///< the length of the own chef's queue of predictions
    SingleMonitor otherPrediction;  ///< of the other chefs'
    SingleMonitor failedPrediction; ///< 1 for one that failed, 0 for one that held
    SingleMonitor recvAxis;         ///< the length of a chef's movement queue
    SingleMonitor option;           ///< from sending an own command to running it
    SingleMonitor optionRecv;       ///< from receiving it to running it
    SingleMonitor empty;            ///< 1 for each step that had not come
    SingleMonitor cache;            ///< the steps that wait

    int reconnectTimes = 0;

    /// The share of the time that was spent in jank frames, in ten-thousandths.
    int Stutter(ReportWindow window) const
    {
        const double total = frameTime.Over(window).sum;
        return total > 0 ? static_cast<int>((jank.Over(window).sum + bigJank.Over(window).sum) / total * 10000) : 0;
    }

    /// The share of the predictions that failed, in ten-thousandths.
    static int FailedRate(const SingleMonitor::Totals& checks)
    {
        return checks.count == 0 ? 0 : static_cast<int>(checks.sum * 10000LL / checks.count);
    }

    void ClearSecond()
    {
        for (SingleMonitor* counter : {&jitter, &selfPrediction, &otherPrediction, &failedPrediction, &recvAxis,
                                       &option, &optionRecv, &empty, &cache})
            counter->ClearSecond();
    }

    void ClearMinute()
    {
        for (PercentMonitor* list : {&fps, &ping, &internetPing, &fastPing})
            list->ClearMinute();
        for (SingleMonitorDouble* counter : {&frameTime, &jank, &bigJank, &logicCost})
            counter->ClearMinute();
        for (SingleMonitor* counter : {&fastPath, &internetPath, &optionLatency, &emptyFrames, &cachedFrames, &jitter,
                                       &selfPrediction, &otherPrediction, &failedPrediction})
            counter->ClearMinute();
    }
};

} // namespace brigade

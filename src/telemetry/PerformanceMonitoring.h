#pragma once

#include "battle/ports/BattleTelemetry.h"
#include "core/Singleton.h"
#include "telemetry/PerformanceSamples.h"

#include <array>
#include <string>

namespace brigade
{

/// Measures how a battle with a server runs on this device, and reports it at its start, each minute and at its end.
/// The probes count only once the battle has caught up with the server, and allocate nothing when they are warm.
class PerformanceMonitoring : public Singleton<PerformanceMonitoring>, public BattleTelemetry
{
public:
    using Singleton::Instance;

    /// A frame that takes twice as long as the three before it is a jank beyond these, in milliseconds.
    static constexpr double sTwoFilmFrame = 2000.0 / 24;
    static constexpr double sThreeFilmFrame = 125;

    bool FrameRate60 = false; ///< the battle runs with the high frame rate
    std::string ServerBattleUid;
    int ServerMatchType = 0;
    std::string ServerRegion;
    std::string ServerProvider;
    std::string ServerIp;

    PerformanceMonitoring();

    /// Whether the probes count.
    static bool CheckEnable();

    // The course of a battle.

    void SetMatchInfo(const MatchInfo& match) override;
    void MonitorBegin() override;

    /// The battle's view is built, so many seconds after the loading began.
    void MonitorLoading(int time) const;
    void MonitorReconnect(int count) override;
    void MonitorDone() override;

    /// Forgets what was measured, but not which battle it is.
    void Clear() override;

    // Each frame.

    void Update(double dt) override;
    void UpdateSystemInfo() override;
    void RestartStuckMonitor() override { mFrames.known = 0; }

    // The battle's probes.

    void LogicCostMonitorBegin() override { TimeCostMonitorBegin("Logic"); }
    void TimeCostMonitorBegin(std::string_view type) override;
    void TimeCostMonitorEnd(std::string_view type) override;
    void OptionMonitor(int seat, const SingleCommand& command) override;
    void FrameEmptyMonitor() override { Probe(mSamples.empty, 1); }
    void FrameCacheMonitor() override;
    void RecvAxisCountMonitor(int count) override { Probe(mSamples.recvAxis, count); }

    // The chef views' probes.

    void FailedPredictionMonitor(bool success) { Probe(mSamples.failedPrediction, success ? 0 : 1); }
    void SelfPredictionCountMonitor(int count) { Probe(mSamples.selfPrediction, count); }
    void PredictionCountMonitor(int count) { Probe(mSamples.otherPrediction, count); }

private:
    struct Frames
    {
        std::array<double, 3> previous{}; ///< oldest first
        size_t known = 0;                 ///< how many of those, from the newest, are since the last restart
        int countPerSecond = 0;
        double millisecondsPerSecond = 0;
        double millisecondsPerMinute = 0;
    };

    /// Milliseconds by the name of a section of the step.
    using SectionTimes = std::vector<std::pair<std::string, double>>;

    static void Probe(SingleMonitor& counter, int sample);
    void TestForJank(double dt);
    void EndSecond();
    void ShowSecond() const;

    bool mMonitoring = false;
    bool mShowMonitor = false;
    std::string mSampledBattle; ///< the id of the battle that began last; empty for a local one
    PerformanceSamples mSamples;
    Frames mFrames;
    SectionTimes mTimeCostBegin;
    SectionTimes mTimeCostMaxPerSecond; ///< in the order in which they first ended
};

} // namespace brigade

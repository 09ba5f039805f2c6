#pragma once

#include "sdk/records/SdkValue.h"
#include "telemetry/PerformanceSamples.h"

namespace brigade
{

class PerformanceMonitoring;

/// One report about a battle, which goes out twice: to monitoring with typed values, and to analytics as texts. Make
/// one for each report.
class PerformanceReports
{
public:
    explicit PerformanceReports(const PerformanceMonitoring& battle) : mBattle(battle) {}

    /// Also starts a route trace to the battle server, and reports that when it answers.
    void SendStart();
    void SendLoading(int time);
    void SendReconnect(int count);
    void SendMinute(const PerformanceSamples& samples);
    void SendEnd(const PerformanceSamples& samples);

private:
    /// Which end of the sorted samples is the bad one.
    enum class Worst
    {
        Lowest,
        Highest
    };

    void Add(const std::string& key, const SdkValue& value);
    void AddHead();
    void AddModes(const SdkValue& fightModeForAnalytics);
    void AddFigures(const PerformanceSamples& samples, ReportWindow window);
    void AddPercentiles(const std::string& prefix, std::vector<int> samples, Worst worst);
    void AddMaxAndAverage(const std::string& prefix, const SingleMonitor::Totals& totals);
    void Send(const std::string& monitoringEvent, const std::string& analyticsEvent) const;

    const PerformanceMonitoring& mBattle;
    SdkMap mMonitoring;
    SdkMap mAnalytics;
};

} // namespace brigade

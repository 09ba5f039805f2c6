/*
 * Turns the state and samples of a battle into named events for two SDKs, monitoring and
 * analytics. Each public method fills two key-value maps, one per SDK, with the battle's id and
 * the facts that suit the moment, and then passes both on through Send. The maps are not emptied
 * afterwards, so a second report from the same object would still carry the keys of the first.
 * Percentiles, averages and rates are worked out from the samples just before sending.
 */
#include "telemetry/PerformanceReports.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/types/FightModeNames.h"
#include "framework/device/Platform.h"
#include "framework/ports/ConfigValues.h"
#include "platform/device/Device.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"
#include "telemetry/PerformanceMonitoring.h"
#include "telemetry/ports/ConnectionFigures.h"
#include "telemetry/ports/PlayerOrigin.h"
#include "telemetry/ports/QualitySettings.h"

#include <cmath>
#include <numeric>

#include "chef.pb.h"

namespace brigade
{

namespace
{

int FightModeNumber()
{
    return static_cast<int>(EngineBattle::Instance()->GetFightMode());
}

// Gives the mode's name from the table, or the bare number when the table has no entry for it. A
// negative mode needs no test of its own, since the cast to an unsigned type makes it larger than
// any table size.
SdkValue FightModeName()
{
    const auto mode = static_cast<size_t>(FightModeNumber());
    return mode < FightModeNames.size() ? SdkValue(FightModeNames[mode]) : SdkValue(FightModeNumber());
}

} // namespace

void PerformanceReports::SendStart()
{
    const GameRoom& room = *GameRoom::Instance();
    const Device& device = Device::Current();
    const auto origin = PlayerOrigin::Instance().Origin();
    const auto connection = ConnectionFigures::Instance().OfBattleSession();

    AddHead();
    Add("network", Platform::GetNetwokType());
    Add("country", origin.country);
    Add("match_type", mBattle.ServerMatchType);
    // Monitoring gets the mode as a number and analytics as a name, under different keys, so this
    // pair can't go through Add.
    mMonitoring["battle_mode"] = FightModeNumber();
    mAnalytics["fight_mode"] = FightModeName();
    Add("map_id", room.StageId);
    mMonitoring["device"] = device.model;
    Add("device_quality", QualitySettings::Instance().GetDeviceQualityString());
    Add("graphics_quality", QualitySettings::Instance().GetGraphicsQualityString());
    mMonitoring["os"] = device.operatingSystem;
    mAnalytics["system_memory_size"] = device.systemMemory;
    Add("server_region", mBattle.ServerRegion);
    Add("server_provider", mBattle.ServerProvider);
    mMonitoring["system_memory_size"] = device.systemMemory;
    Add("server_ip", mBattle.ServerIp);
    Add("fps_h_mode", mBattle.FrameRate60 ? 1 : 0);
    // One key carries two facts: monitoring learns whether fast mode is enabled, as 1 or 0, and
    // analytics whether it is in use.
    mMonitoring["fast_mode"] = connection.isFastModeEnabled ? 1 : 0;
    mAnalytics["fast_mode"] = connection.isFastModeInUse;
    Add("isp", origin.isp);
    Add("asn", origin.asn);
    Add("city", origin.city);
    Add("client_ip", origin.clientIp);
    // The key is left out when there is no own player or the player has no hero data.
    if (const RoomPlayer* const self = room.GetSelfPlayer(); self && self->HeroData)
        Add("hero_id", self->HeroData->id_key());
    Send("BATTLE_START_EVENT", "battle_start");

    // The answer may come after this report is gone, so the callback captures the monitor that
    // mBattle refers to, not this object, and builds a report of its own. The battle id is copied
    // now, because the monitor may hold another battle's id by then; for the same reason the
    // callback adds the id itself and doesn't call AddHead, which reads the current one.
    const auto onRoute = [&battle = mBattle, uid = mBattle.ServerBattleUid](const std::string& route)
    {
        PerformanceReports report(battle);
        report.Add("battle_uid", uid);
        report.Add("traceroute", route);
        report.Add("flag", "START");
        report.Send("TRACEROUTE_EVENT", "battle_traceroute");
    };
    ConnectionFigures::Instance().Traceroute(mBattle.ServerIp, /*clientSequence=*/1, onRoute);
}

void PerformanceReports::SendLoading(int time)
{
    AddHead();
    Add("time", time);
    Send("BATTLE_LOADING_EVENT", "battle_loading");
}

void PerformanceReports::SendReconnect(int count)
{
    AddHead();
    Add("frame_count", count);
    Send("BATTLE_RECON_EVENT", "battle_recon");
}

void PerformanceReports::SendMinute(const PerformanceSamples& samples)
{
    AddHead();
    // Here analytics gets the mode as a number, while the reports at the start and the end give it
    // the name.
    AddModes(FightModeNumber());
    AddFigures(samples, ReportWindow::Minute);
    Send("BATTLE_PERF_EVENT", "battle_perf");
}

void PerformanceReports::SendEnd(const PerformanceSamples& samples)
{
    AddHead();
    Add("total_time", LogicStageManager::Instance()->ElapsedTime() / 1000);
    Add("recon_count", samples.reconnectTimes);
    AddModes(FightModeName());
    AddFigures(samples, ReportWindow::Battle);
    Send("BATTLE_END_EVENT", "battle_end");
}

void PerformanceReports::Add(const std::string& key, const SdkValue& value)
{
    mMonitoring[key] = value;
    mAnalytics[key] = value;
}

void PerformanceReports::AddHead()
{
    mAnalytics["env"] = ConfigValues::Instance().LocalConfig("server_channel");
    Add("battle_uid", mBattle.ServerBattleUid);
}

void PerformanceReports::AddModes(const SdkValue& fightModeForAnalytics)
{
    Add("match_type", mBattle.ServerMatchType);
    mMonitoring["battle_mode"] = FightModeNumber();
    mAnalytics["fight_mode"] = fightModeForAnalytics;
    Add("fps_h_mode", mBattle.FrameRate60 ? 1 : 0);
}

// Adds the figures that the minute's and the end's reports share, read from the totals of the
// given window. Latencies, frame rates and prediction lengths without samples add no keys, whereas
// the jank figures and the failure rate are sent even when they are 0.
void PerformanceReports::AddFigures(const PerformanceSamples& samples, ReportWindow window)
{
    const bool isMinute = window == ReportWindow::Minute;
    const auto addIfAny = [this](const char* key, int value)
    {
        if (value > 0)
            Add(key, value);
    };

    AddPercentiles("fps", samples.fps.Over(window), Worst::Lowest);

    // The battle's count leaves the big ones out; a minute's does not.
    const int bigJanks = samples.bigJank.Over(window).count;
    // With 5 janks and 2 big ones, a minute reports a jank_count of 7 and the whole battle 5;
    // big_jank_count is 2 in both.
    Add("jank_count", samples.jank.Over(window).count + (isMinute ? bigJanks : 0));
    Add("big_jank_count", bigJanks);
    Add("stutter", samples.Stutter(window));

    AddPercentiles("latency", samples.ping.Over(window), Worst::Highest);
    AddPercentiles("internet_latency", samples.internetPing.Over(window), Worst::Highest);
    AddPercentiles("fast_latency", samples.fastPing.Over(window), Worst::Highest);
    addIfAny("fast_addr_use_count", samples.fastPath.Over(window).count);
    addIfAny("internet_addr_use_count", samples.internetPath.Over(window).count);
    AddMaxAndAverage("latency_jitter", samples.jitter.Over(window));

    if (isMinute)
    {
        addIfAny("avg_op_latency", samples.optionLatency.PerMinute.Average());
        addIfAny("empty_frame_count", samples.emptyFrames.PerMinute.Average());
        addIfAny("cache_frame_count", samples.cachedFrames.PerMinute.Average());
        // Tests the count and not the value, so that a cost that rounds down to 0 is still sent.
        // The factor keeps three decimals in an integer: an average of 1.25 goes out as 1250.
        if (samples.logicCost.PerMinute.count > 0)
            Add("battle_logic_cost", static_cast<int>(samples.logicCost.PerMinute.Average() * 1000));
    }

    AddMaxAndAverage("self_pre_frame_count", samples.selfPrediction.Over(window));
    AddMaxAndAverage("other_pre_frame_count", samples.otherPrediction.Over(window));
    // 3 failures in 40 checks give 750, and no checks give 0.
    Add("pre_failed_rate", PerformanceSamples::FailedRate(samples.failedPrediction.Over(window)));
}

// Takes the list by value, because sorting must not reorder the samples that the caller keeps. An
// empty list adds no keys, which also keeps back, front and the division below valid.
void PerformanceReports::AddPercentiles(const std::string& prefix, std::vector<int> samples, Worst worst)
{
    if (samples.empty())
        return;
    std::ranges::sort(samples);
    const int count = static_cast<int>(samples.size());

    // The products are in single precision, which decides some indexes.
    struct Percentile
    {
        const char* suffix;
        float fromLowest, fromHighest;
    };
    Add(prefix + "_max", samples.back());
    for (const auto& [suffix, low, high] :
         {Percentile{"_p95", 0.05f, 0.95f}, {"_p90", 0.1f, 0.9f}, {"_p85", 0.15f, 0.85f}, {"_p80", 0.2f, 0.8f}})
    {
        // Counts from the bad end: of 50 samples, _p95 is at index 2 (2.5 rounded down) when low
        // values are bad, and at index 48 (47.5 rounded up) when high ones are.
        const float index = worst == Worst::Lowest ? std::floor(static_cast<float>(count) * low)
                                                   : std::ceil(static_cast<float>(count) * high);
        // Rounding up can reach the count itself: 10 samples give 9.5, so 10, and the limit brings
        // that back to the last index, 9.
        Add(prefix + suffix, samples[std::min(static_cast<int>(index), count - 1)]);
    }
    // Integer division drops the fraction: 58, 59 and 59 average 58.
    Add(prefix + "_avg", std::accumulate(samples.begin(), samples.end(), 0) / count);
    Add(prefix + "_min", samples.front());
}

void PerformanceReports::AddMaxAndAverage(const std::string& prefix, const SingleMonitor::Totals& totals)
{
    if (totals.count == 0)
        return;
    Add(prefix + "_max", totals.max);
    Add(prefix + "_avg", totals.Average());
}

// For each SDK the parameters are started, then filled, and the event is named last, which hands
// them over.
void PerformanceReports::Send(const std::string& monitoringEvent, const std::string& analyticsEvent) const
{
    APMManager& monitoring = *APMManager::Instance();
    monitoring.RUMStartParam();
    for (const auto& [key, value] : mMonitoring)
        monitoring.RUMAddParam(key, value);
    monitoring.RUM(monitoringEvent);

    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartQdaParam();
    for (const auto& [key, value] : mAnalytics)
        analytics.AddQdaParam(key, value);
    analytics.LogAppQdaEvent(analyticsEvent, false);
}

} // namespace brigade

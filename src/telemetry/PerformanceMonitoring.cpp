/*
 * Gathers frame, latency and prediction samples of a battle, shows them through FPSCounter and
 * hands them to PerformanceReports. SetMatchInfo comes before MonitorBegin, which decides whether
 * older samples go on; MonitorDone reports and clears them. In between, Update takes the length of
 * each frame in milliseconds, closes each second in EndSecond and sends a report each minute.
 * Probe, OptionMonitor and the TimeCostMonitor pair add samples while CheckEnable holds.
 */
#include "telemetry/PerformanceMonitoring.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/entities/MoveableManager.h"
#include "core/Clock.h"
#include "data/MatchInfo.h"
#include "data/SingleCommand.h"
#include "framework/ports/ConfigValues.h"
#include "telemetry/FPSCounter.h"
#include "telemetry/PerformanceReports.h"
#include "telemetry/SystemInfoMgr.h"
#include "telemetry/ports/ConnectionFigures.h"

#include <chrono>

namespace brigade
{

namespace
{

using Ticks = std::chrono::duration<int64_t, std::ratio<1, 10'000'000>>;

/// The ticks from the year 1, by which commands are stamped, to 1970.
constexpr int64_t TicksUntil1970 = 621'355'968'000'000'000;
// A tick is 100 nanoseconds.
constexpr int64_t TicksPerMillisecond = 10'000;

// Searches in order, which suits a handful of sections. Null means that the name is not there.
template <class Times>
double* FindSection(Times& times, std::string_view name)
{
    const auto found = std::ranges::find(times, name, &Times::value_type::first);
    return found == times.end() ? nullptr : &found->second;
}

// Adding a section may move the others, so use the reference before entering another one.
template <class Times>
double& EnterSection(Times& times, std::string_view name)
{
    double* const time = FindSection(times, name);
    return time ? *time : times.emplace_back(name, 0).second;
}

bool NeedsServer()
{
    return EngineBattle::Instance()->CheckNeedServer();
}

} // namespace

PerformanceMonitoring::PerformanceMonitoring()
{
    mTimeCostBegin.reserve(4);
    mTimeCostMaxPerSecond.reserve(4);
}

// Keeps samples out until a battle that needs a server has finished loading.
bool PerformanceMonitoring::CheckEnable()
{
    return NeedsServer() && EngineBattle::Instance()->EngineLoadingReady();
}

// Must run before MonitorBegin, which tells a new battle from a continued one by ServerBattleUid.
void PerformanceMonitoring::SetMatchInfo(const MatchInfo& match)
{
    ServerBattleUid = std::to_string(match.battleUid);
    ServerMatchType = match.matchType;
    ServerRegion = match.serverRegion;
    ServerProvider = match.serverProvider;
    ServerIp = match.serverIp;
}

void PerformanceMonitoring::MonitorBegin()
{
    // A battle that was left before its end has not cleared its samples: they go on only if it is entered again.
    const std::string battle = NeedsServer() ? ServerBattleUid : "";
    // The exchange stores the new battle and returns the old one. Going from battle 7 to 8 clears
    // the samples; entering 7 again keeps them.
    if (std::exchange(mSampledBattle, battle) != battle)
        Clear();
    mMonitoring = true;
    mShowMonitor = ConfigValues::Instance().ServerConfigBool("fps_show");
    if (NeedsServer())
        PerformanceReports(*this).SendStart();
}

void PerformanceMonitoring::MonitorLoading(int time) const
{
    if (mMonitoring && NeedsServer())
        PerformanceReports(*this).SendLoading(time);
}

void PerformanceMonitoring::MonitorReconnect(int count)
{
    if (!mMonitoring)
        return;
    // Counted for each monitored battle, though the report below goes out only when there is a
    // server.
    ++mSamples.reconnectTimes;
    if (NeedsServer())
        PerformanceReports(*this).SendReconnect(count);
}

void PerformanceMonitoring::MonitorDone()
{
    // A second call finds false and does nothing, so the end is reported once. Clear has to follow
    // the report, which reads the samples.
    if (!std::exchange(mMonitoring, false))
        return;
    if (NeedsServer())
        PerformanceReports(*this).SendEnd(mSamples);
    Clear();
}

// Leaves mMonitoring and mSampledBattle as they are, because MonitorBegin calls this halfway
// through setting them.
void PerformanceMonitoring::Clear()
{
    mSamples = {};
    mFrames = {};
    mTimeCostBegin.clear();
    mTimeCostMaxPerSecond.clear();
    FPSCounter::ClearAppend();
}

void PerformanceMonitoring::Update(double dt)
{
    TestForJank(dt);
    mSamples.jitter.Monitor(ConnectionFigures::Instance().OfBattleSession().jitter);

    // What a long frame takes beyond the second or the minute is dropped.
    ++mFrames.countPerSecond;
    if ((mFrames.millisecondsPerSecond += dt) >= 1000)
    {
        EndSecond();
        mFrames.countPerSecond = 0;
        mFrames.millisecondsPerSecond = 0;
    }
    // Comes after the second is closed, so that the samples EndSecond adds are still part of this
    // minute's report.
    if ((mFrames.millisecondsPerMinute += dt) >= 60000)
    {
        PerformanceReports(*this).SendMinute(mSamples);
        mSamples.ClearMinute();
        mFrames.millisecondsPerMinute = 0;
    }
}

void PerformanceMonitoring::UpdateSystemInfo()
{
    SystemInfoMgr::Instance()->Update();
}

void PerformanceMonitoring::TestForJank(double dt)
{
    auto& previous = mFrames.previous;
    // A frame is judged against the three before it, so the first three after a clear give no
    // sample.
    if (mFrames.known == previous.size())
    {
        // Jank is a frame longer than twice the mean of the last three and longer than
        // sTwoFilmFrame. After 16, 17 and 18 the first limit is 2 * 51 / 3 = 34. A frame counts as
        // jank or big jank, not both.
        if (dt > 2 * (previous[0] + previous[1] + previous[2]) / 3 && dt > sTwoFilmFrame)
            (dt > sThreeFilmFrame ? mSamples.bigJank : mSamples.jank).Monitor(dt);
        mSamples.frameTime.Monitor(dt);
    }
    previous = {previous[1], previous[2], dt};
    mFrames.known = std::min(mFrames.known + 1, previous.size());
}

void PerformanceMonitoring::EndSecond()
{
    // Has to run first, since it shows the values of the second that are cleared at the end.
    if (mShowMonitor)
        ShowSecond();
    // Frames drawn while the battle loads would distort the rate.
    if (EngineBattle::Instance()->EngineLoadingReady())
        mSamples.fps.Monitor(mFrames.countPerSecond);

    // Of the two paths, the one in use gets a 1, so its sum is the number of seconds spent on it.
    const auto connection = ConnectionFigures::Instance().OfBattleSession();
    mSamples.ping.Monitor(connection.ping);
    mSamples.internetPing.Monitor(connection.internetPing);
    mSamples.fastPing.Monitor(connection.fastPing);
    (connection.isFastModeInUse ? mSamples.fastPath : mSamples.internetPath).Monitor(1);

    // Seconds without a positive value leave no sample, so they do not pull the averages down.
    const auto keepIfAny = [](SingleMonitor& counter, int value)
    {
        if (value > 0)
            counter.Monitor(value);
    };
    keepIfAny(mSamples.optionLatency, mSamples.option.PerSecond.Average());
    keepIfAny(mSamples.emptyFrames, mSamples.empty.PerSecond.sum);
    keepIfAny(mSamples.cachedFrames, mSamples.cache.PerSecond.sum);

    mSamples.ClearSecond();
    // A section that is open at this moment loses its start, and TimeCostMonitorEnd then skips it.
    mTimeCostBegin.clear();
    mTimeCostMaxPerSecond.clear();
}

void PerformanceMonitoring::ShowSecond() const
{
    const LockStepActionManager& commands = *LockStepActionManager::Instance();
    // The lines are static and would pile up second after second without this.
    FPSCounter::ClearAppend();
    FPSCounter::AppendStepClient(EngineBattle::Instance()->StepCountClient());
    FPSCounter::AppendStepServer(commands.StepCountServer());
    FPSCounter::AppendStepView(commands.StepCountAxes());
    FPSCounter::AppendCount("Ping Jitter", mSamples.jitter.PerSecond.max);
    FPSCounter::AppendCount("AxisCount", mSamples.recvAxis.PerSecond.max);
    FPSCounter::AppendCount("Other Prediction", mSamples.otherPrediction.PerSecond.max);
    FPSCounter::AppendCount("Self Prediction", mSamples.selfPrediction.PerSecond.max);
    FPSCounter::AppendCount("Failed Prediction", PerformanceSamples::FailedRate(mSamples.failedPrediction.PerSecond));
    FPSCounter::AppendOption(mSamples.option.PerSecond.Average());
    FPSCounter::AppendOptionRecv(mSamples.optionRecv.PerSecond.Average());
    FPSCounter::AppendFrameEmpty(mSamples.empty.PerSecond.sum);
    FPSCounter::AppendFrameCache(mSamples.cache.PerSecond.sum);
    for (const auto& [section, longest] : mTimeCostMaxPerSecond)
        FPSCounter::AppendFrameCost(section, longest);
    // These last two lines cover the whole battle, unlike the figures above them. Both kinds are
    // added because each long frame is in just one of them.
    FPSCounter::AppendCount("Jank", mSamples.jank.PerAll.count + mSamples.bigJank.PerAll.count);
    FPSCounter::AppendCount("Stutter", mSamples.Stutter(ReportWindow::Battle));
}

void PerformanceMonitoring::Probe(SingleMonitor& counter, int sample)
{
    if (CheckEnable())
        counter.Monitor(sample);
}

void PerformanceMonitoring::TimeCostMonitorBegin(std::string_view type)
{
    // Seconds become milliseconds. Beginning the same section again overwrites its start.
    if (CheckEnable())
        EnterSection(mTimeCostBegin, type) = Clock::RealTime() * 1000;
}

void PerformanceMonitoring::TimeCostMonitorEnd(std::string_view type)
{
    // There may be no start, if the section began before loading was done or in an earlier second.
    const double* const begin = CheckEnable() ? FindSection(mTimeCostBegin, type) : nullptr;
    if (!begin)
        return;
    const double elapsed = Clock::RealTime() * 1000 - *begin;
    double& longest = EnterSection(mTimeCostMaxPerSecond, type);
    longest = std::max(longest, elapsed);
    // The other sections are only shown on the label; this one also goes into the samples.
    if (type == "Logic")
        mSamples.logicCost.Monitor(elapsed);
}

void PerformanceMonitoring::OptionMonitor(int seat, const SingleCommand& command)
{
    // Only the commands of the player's own seat tell this device's latency.
    if (!CheckEnable() || seat != MoveableManager::Instance()->GetPlayerSeatIndex())
        return;
    const int64_t now = std::chrono::floor<Ticks>(std::chrono::system_clock::now().time_since_epoch()).count();
    // receiveTime is in milliseconds since 1970, and 0 means not stamped. With now at 50,000,000
    // ticks, or 5000 ms, a receiveTime of 4960 gives 40.
    if (command.receiveTime != 0)
        mSamples.optionRecv.Monitor(static_cast<int>(now / TicksPerMillisecond - command.receiveTime));
    // startTime counts ticks from the year 1, so now is moved to that origin first. A difference
    // of 1,000,000 ticks gives 100 ms.
    if (command.startTime != 0)
        mSamples.option.Monitor(static_cast<int>((TicksUntil1970 + now - command.startTime) / TicksPerMillisecond));
}

void PerformanceMonitoring::FrameCacheMonitor()
{
    // Counts the steps from the client's to the server's, both included: server 120 and client 118
    // give 3. A server step of 0 gives no sample.
    if (const int server = LockStepActionManager::Instance()->StepCountServer(); server != 0)
        Probe(mSamples.cache, server - EngineBattle::Instance()->StepCountClient() + 1);
}

} // namespace brigade

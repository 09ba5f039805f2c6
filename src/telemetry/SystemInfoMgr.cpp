/*
 * Keeps a running record of frame rate and ping, and sends it on request as one latency report.
 * Each update counts a frame towards the current second and, at intervals, takes a ping sample;
 * both end up in mRecord. SendPerformanceData turns the record into percentages and extremes,
 * passes them to the latency service and to analytics, and then starts a new record.
 */
#include "telemetry/SystemInfoMgr.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "core/Clock.h"
#include "telemetry/DataStatManager.h"
#include "telemetry/ports/ClientPhase.h"
#include "telemetry/ports/ConnectionFigures.h"
#include "telemetry/ports/LatencyReports.h"
#include "telemetry/ports/PlayerOrigin.h"

namespace brigade
{

void SystemInfoMgr::Update()
{
    CountFrame();
    SamplePing();
}

void SystemInfoMgr::CountFrame()
{
    using Phase = ClientPhase::Phase;
    const Phase phase = ClientPhase::Instance().Current();
    // Frames drawn while loading say nothing about play, so the second in progress is thrown away
    // and starts afresh afterwards. Seconds already recorded stay.
    if (phase == Phase::Loading || (phase == Phase::Battle && !EngineBattle::Instance()->EngineLoadingReady()))
    {
        mTimeCount = 0;
        mFrameCount = 0;
        return;
    }

    ++mFrameCount;
    mTimeCount += Clock::DeltaTime();
    if (mTimeCount <= 1)
        return;
    ++mRecord.seconds;
    // Each comparison adds 0 or 1. A second with 16 to 24 frames is neither slow nor fluent and
    // raises only the total.
    mRecord.slowSeconds += mFrameCount <= LowFrameRate;
    mRecord.fluentSeconds += mFrameCount >= HighFrameRate;
    mFrameCount = 0;
    // Keeps the remainder, so 1.02 leaves 0.02 for the next second. After a stall of several
    // seconds, each following update closes one more second until the surplus is used up.
    mTimeCount -= 1;
}

void SystemInfoMgr::SamplePing()
{
    mRecord.sincePing += Clock::DeltaTime();
    if (mRecord.sincePing < PingUpdateRate)
        return;
    // Unlike the frame clock, this one drops the excess, so samples are never closer together than
    // PingUpdateRate.
    mRecord.sincePing = 0;

    ConnectionFigures& connections = ConnectionFigures::Instance();
    const bool isInBattle = EngineBattle::Instance()->GetEnginePeriod() != EnginePeriod::None;
    const int ping = isInBattle ? connections.OfBattleSession().ping : connections.GameSessionPing();
    // Updates the mean without keeping a sum, so it must run before pingCount is raised: a mean of
    // 40 over 3 samples and a ping of 60 give (60 + 120) / 4 = 45. The fraction is dropped at each
    // step.
    mRecord.averagePing = (ping + mRecord.pingCount * mRecord.averagePing) / (mRecord.pingCount + 1);
    ++mRecord.pingCount;
    mRecord.highestPing = std::max(mRecord.highestPing, ping);
    mRecord.lowestPing = std::min(mRecord.lowestPing, ping);
}

void SystemInfoMgr::SendPerformanceData(const std::string& origin_ip, const std::string& target_ip, int flag)
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const bool isInLobby = ClientPhase::Instance().Current() == ClientPhase::Phase::Lobby;
    const bool isInBattle =
        engine.GetEnginePeriod() == EnginePeriod::Running && engine.GetLockStepMode() == LockStepMode::Server;
    // The test for recorded seconds also protects the divisions by it below. A refused call leaves
    // the record as it is, so it goes on growing until a later call succeeds.
    if ((flag == LobbyReport && !isInLobby) || (flag == BattleReport && !isInBattle) || mRecord.seconds == 0)
        return;

    const GameRoom& room = *GameRoom::Instance();
    const PlayerOrigin::Facts lobby = flag == LobbyReport ? PlayerOrigin::Instance().Origin() : PlayerOrigin::Facts();
    // The percentages are whole numbers: 45 fluent seconds of 60 give 75. The two need not add up
    // to 100, as seconds in between count for neither.
    const LatencyReport report{.originIp = origin_ip,
                               .targetIp = target_ip,
                               .flag = flag,
                               .pingMax = mRecord.highestPing,
                               .pingMin = mRecord.lowestPing,
                               .pingAvg = mRecord.averagePing,
                               .fpsHigh = mRecord.fluentSeconds * 100 / mRecord.seconds,
                               .fpsLow = mRecord.slowSeconds * 100 / mRecord.seconds,
                               .serverRegion = flag == BattleReport ? room.ServerRegion : lobby.serverRegion,
                               .serverProvider = flag == BattleReport ? room.ServerProvider : lobby.serverProvider};
    LatencyReports::Instance().MonitFightLatencyReq(report);

    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartParam();
    analytics.AddParam("origin_ip", origin_ip);
    analytics.AddParam("target_ip", target_ip);
    analytics.AddParam("flag", flag);
    analytics.AddParam("ping_max", report.pingMax);
    analytics.AddParam("ping_min", report.pingMin);
    analytics.AddParam("ping_avg", report.pingAvg);
    analytics.AddParam("fps_high", report.fpsHigh);
    analytics.AddParam("fps_low", report.fpsLow);
    analytics.LogAppEvent("MonitFightLatencyReq");
    Reset();
}

} // namespace brigade

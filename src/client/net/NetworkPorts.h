/*
 * Implements three ports, through which the battle and its telemetry reach the network without
 * knowing its classes. The inheritance is private, so callers get at the methods through the port
 * interfaces, not through this type.
 */
#pragma once

#include "battle/ports/BattleServer.h"
#include "telemetry/ports/ConnectionFigures.h"
#include "telemetry/ports/LatencyReports.h"

namespace brigade
{

/// While it lives, the battle and its monitor reach the servers. The application holds one.
class NetworkPorts : private BattleServer, private ConnectionFigures, private LatencyReports
{
private:
    void SendCommand(const SingleCommand& command) override;
    void SendStatusHash(int step, uint64_t hash) override;
    void ReportHistoryReq(int startFrame, int count) override;
    void GetObserverBattleDataReq(uint64_t battleUid, int startFrame, int count) override;
    void SendResult(const BattleStatistics& statistics) override;
    std::string SendPveStageEnd(const BattleStatistics& statistics) override;
    std::string EncodePveStageEnd(const BattleStatistics& statistics) override;
    void SendMissionEnd(bool win, bool quit) override;
    void CloseBattleSession() override;
    Figures OfBattleSession() override;
    int GameSessionPing() override;
    void Traceroute(const std::string& ip, int clientSequence,
                    std::function<void(const std::string& route)> callback) override;
    void MonitFightLatencyReq(const LatencyReport& report) override;

    // Members are constructed after the base classes and destroyed before them, so a plug never
    // refers to a port that does not exist. The conversion to a private base is allowed only
    // inside the class.
    ScopedPlug<BattleServer> mServer{*this};
    ScopedPlug<ConnectionFigures> mFigures{*this};
    ScopedPlug<LatencyReports> mReports{*this};
};

} // namespace brigade

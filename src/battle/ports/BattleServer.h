#pragma once

#include "core/Port.h"

#include <cstdint>
#include <string>

namespace brigade
{

struct BattleStatistics;
struct SingleCommand;

/// What the battle sends to the servers.
class BattleServer : public Port<BattleServer>
{
public:
    /// An input of the local player.
    virtual void SendCommand(const SingleCommand& /*command*/) {}

    /// The state hash after a step.
    virtual void SendStatusHash(int /*step*/, uint64_t /*hash*/) {}

    /// Asks the battle server for steps that were missed.
    virtual void ReportHistoryReq(int /*startFrame*/, int /*count*/) {}

    /// Asks the game server for the next steps of an observed battle, without its match.
    virtual void GetObserverBattleDataReq(uint64_t /*battleUid*/, int /*startFrame*/, int /*count*/) {}

    /// The report of a battle, in every lockstep mode: the mode decides whether it goes to the battle server.
    virtual void SendResult(const BattleStatistics& /*statistics*/) {}

    /// The report of a story stage without a battle server, to the game server. Returns the encoded message.
    virtual std::string SendPveStageEnd(const BattleStatistics& /*statistics*/) { return {}; }

    /// The same message, not sent.
    virtual std::string EncodePveStageEnd(const BattleStatistics& /*statistics*/) { return {}; }

    /// Tells the game server how a mission ended.
    virtual void SendMissionEnd(bool /*win*/, bool /*quit*/) {}

    /// Closes the session with the battle server.
    virtual void CloseBattleSession() {}
};

} // namespace brigade

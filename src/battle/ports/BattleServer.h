#pragma once

#include "core/Port.h"

#include <cstdint>

namespace brigade
{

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
};

} // namespace brigade

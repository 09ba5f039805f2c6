#pragma once

#include "protocol/Envelope.h"

#include <cstdint>

namespace ProtoComm
{
class FrameStatus;
class SingleCommand;
} // namespace ProtoComm

namespace brigade
{

struct SingleCommand;

/// What a client sends to the battle server during a battle: one input of its player, or one state hash for desync
/// detection, never both. The envelopes are reused, so sending allocates nothing.
class BattleRequest
{
public:
    BattleRequest();

    /// The request with that input, until the next input.
    Envelope& WithCommand(const SingleCommand& command);

    /// The request with the state hash after a step, until the next hash.
    Envelope& WithStatus(int32_t step, uint64_t hash);

private:
    Envelope mCommandEnvelope;
    Envelope mStatusEnvelope;
    ProtoComm::SingleCommand* mCommand; ///< the one inside mCommandEnvelope
    ProtoComm::FrameStatus* mStatus;    ///< the one inside mStatusEnvelope
};

} // namespace brigade

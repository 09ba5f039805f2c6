/*
 * Keeps two prebuilt envelopes, one for inputs and one for state hashes, and rewrites only the
 * entry inside before handing one out. A returned envelope must be encoded before the next call of
 * the same kind.
 */
#include "protocol/BattleRequest.h"

#include "protocol/BattleCodec.h"

#include <msg.pb.h>

namespace brigade
{

BattleRequest::BattleRequest()
    : mCommandEnvelope(ProtoPkg::CSBody::kProcBattleReq), mStatusEnvelope(ProtoPkg::CSBody::kProcBattleReq),
      mCommand(mCommandEnvelope.Body().mutable_proc_battle_req()->mutable_operate_command()->add_cmds()),
      mStatus(mStatusEnvelope.Body().mutable_proc_battle_req()->add_frame_status())
{
}

Envelope& BattleRequest::WithCommand(const SingleCommand& command)
{
    // WriteCommand appends its arguments, so without this they would pile up behind those of the
    // previous input.
    mCommand->Clear();
    BattleCodec::WriteCommand(command, *mCommand);
    return mCommandEnvelope;
}

Envelope& BattleRequest::WithStatus(int32_t step, uint64_t hash)
{
    mStatus->set_frame(step);
    mStatus->set_status_hash(hash);
    return mStatusEnvelope;
}

} // namespace brigade

/*
 * Looks up a received message by its command in the registered table and decides whether the
 * scripts get it too. Error results are dealt with before the lookup, so they end the loading
 * display even for commands without a handler.
 */
#include "client/net/MsgHandler.h"

#include "client/states/GamePlay.h"
#include "client/states/GameStateManager.h"
#include "core/Debugger.h"
#include "framework/ports/LoadingIndicator.h"
#include "protocol/Envelope.h"

#include <algorithm>

#include "error_code.pb.h"
#include "msg.pb.h"

namespace brigade
{

bool MsgHandler::HandleMsg(const Envelope& msg, int64_t time)
{
    HandleError(msg);
    const int32_t command = msg.Command();
    const auto handler = std::ranges::find(sHandlers, command, &Handler::command);
    if (handler == sHandlers.end())
        return false;

    if (msg.Result() == 0 && command != ProtoPkg::CSBody::kBattleFrameNtf &&
        command != ProtoPkg::CSBody::kPlayerInfoNtf)
        Debugger::Log("[{0}]", Envelope::CommandName(command));
    // An entry without a function and without alsoToLua swallows its message: nothing runs, and
    // the scripts never see it.
    if (handler->handle)
        handler->handle(msg, time);
    // Read after the handler has run, so the table must still exist even if the handler cleared
    // it.
    return !handler->alsoToLua;
}

void MsgHandler::HandleError(const Envelope& msg)
{
    const int32_t result = msg.Result();
    if (result == 0)
        return;
#ifndef NDEBUG
    if (GameStateManager::Instance()->IsState<GamePlay>() && result != RET_TEAM_NOT_EXIST &&
        result != RET_JOIN_BATTLE_ERROR)
        Debugger::LogError("MsgError:{0}, {1}", Envelope::CommandName(msg.Command()),
                           RetErrorCode_IsValid(result) ? RetErrorCode_Name(result) : std::to_string(result));
#endif
    LoadingIndicator::Instance().CloseCmdLoading();
}

} // namespace brigade

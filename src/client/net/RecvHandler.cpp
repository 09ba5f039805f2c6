/*
 * Fills the table by which MsgHandler finds the handler for an arriving message, keyed by the case
 * of its body. The handlers themselves are the static methods of RecvMsg.
 */
#include "client/net/RecvHandler.h"

#include "client/net/MsgHandler.h"
#include "client/net/RecvMsg.h"

#include "msg.pb.h"

namespace brigade
{

void RecvHandler::RegisterHandlers()
{
    using Body = ProtoPkg::CSBody;
    constexpr bool AlsoToLua = true, Consumed = false;
    // The last column tells whether the scripts get the message as well. A null handler means that
    // the client does nothing with it: such a message either ends here, as with kGmCmdRsp, or is
    // left to the scripts, as with kBattleStageNtf.
    static constexpr MsgHandler::Handler Handlers[] = {
        {Body::kBattleFrameNtf, RecvMsg::BattleFrameNtf, Consumed},
        {Body::kGetHistoryFrameRsp, RecvMsg::GetHistoryFrameRsp, Consumed},
        {Body::kGetBattleCheckStatRsp, RecvMsg::GetBattleCheckStatRsp, Consumed},
        {Body::kReportLoadingNtf, RecvMsg::ReportLoadingNtf, Consumed},
        {Body::kBattleStartNtf, RecvMsg::BattleStartNtf, Consumed},
        {Body::kBattleHashInconsistentNtf, RecvMsg::BattleHashInconsistentNtf, Consumed},
        {Body::kGmCmdRsp, nullptr, Consumed},
        {Body::kReportBattleRsp, nullptr, Consumed},
        {Body::kSomeoneReportBattleNtf, nullptr, Consumed},
        {Body::kMakeMatchNtf, RecvMsg::MakeMatchNtf, AlsoToLua},
        {Body::kBattleReportNtf, RecvMsg::BattleReportNtf, AlsoToLua},
        {Body::kPlayerInfoNtf, RecvMsg::PlayerInfoNtf, AlsoToLua},
        {Body::kGetObserverBattleDataRsp, RecvMsg::GetObserverBattleDataRsp, AlsoToLua},
        {Body::kBattleStageNtf, nullptr, AlsoToLua},
        {Body::kBattleStateNtf, nullptr, AlsoToLua}};
    MsgHandler::SetHandlers(Handlers);
}

void RecvHandler::ClearHandlers()
{
    MsgHandler::ClearHandlers();
}

} // namespace brigade

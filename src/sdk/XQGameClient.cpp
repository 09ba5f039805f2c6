/*
 * Wraps a battle event in a head and a body and sends it to monitoring, with the head's time and
 * rank read anew for each event.
 */
#include "sdk/XQGameClient.h"

#include "battle/ports/LocalPlayer.h"
#include "framework/scene/UtilsTime.h"
#include "sdk/XQInternal.h"

namespace brigade
{

void XQGameClient::BattleTraceEvent(const std::string& eventName, SdkMap& payload)
{
    // The service's queries spell it "timetamp".
    SdkMap head = MakeSdkMap({{"timetamp", std::to_string(UtilsTime::GetGameServerTime())},
                              {"rank_grade_id", std::to_string(LocalPlayer::Instance().SelfPlayerInfo().rank)}});
    // Values set through RefreshHead come last, so they replace the two above under the same key.
    for (const auto& [key, value] : mHeadDic)
        head[key] = value;

    payload["event_type"] = eventName;
    SdkMap event = MakeSdkMap({{"pvp_head", std::move(head)}, {"pvp_event", payload}});
    XQInternal::TraceEvent(XQEventType::CRUM, eventName, event);
}

} // namespace brigade

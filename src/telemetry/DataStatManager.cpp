/*
 * Sends events through XQManager by three routes, each with its own parameters. Analytics events
 * use m_paraDic, business-intelligence events use m_qdaParaDic, and attribution events go out with
 * none. The package's distribution channel decides about analytics and attribution, and the marks
 * for first times come from APMManager.
 */
#include "telemetry/DataStatManager.h"

#include "battle/engine/room/GameRoom.h"
#include "core/Debugger.h"
#include "framework/ports/ConfigValues.h"
#include "framework/ui/TweenUtil.h"
#include "sdk/XQManager.h"
#include "telemetry/APMManager.h"
#include "telemetry/ports/Distribution.h"

#include <algorithm>

#include "common.pb.h"

namespace brigade
{

namespace
{

// clang-format off
constexpr std::string_view AttributionEvents[] = {
    "login", "add_three_friend", "first_open_app", "first_sum_chest", "guide_finished", "newcomer_over_30min",
    "open_app", "over_two_chef", "rank_over_10", "resource_loaded", "payuser", "First_Open", "Register",
    "The_First_Challenge", "The_Second_Challenge", "Tutorial", "Tutorial_End", "First_Recharge", "Login",
    "LV1", "LV2", "LV3", "LV4", "LV5", "LV6", "LV7", "LV8", "LV9", "LV10", "LV15", "LV20", "LV30"};
// clang-format on

} // namespace

void DataStatManager::Clear()
{
    throw std::logic_error("DataStatManager::Clear is not implemented");
}

void DataStatManager::LogAppEvent(const std::string& logEvent)
{
    // Asked once for both types, because asking also sets the mark: a second call would answer
    // false, and the later type would lose its "FT_" event.
    const bool isFirst = APMManager::IsFirstAndSet(logEvent);
    // The first "login" on a device sends "FT_login" and then "login"; later ones send just
    // "login".
    const auto trace = [&](XQEventType type)
    {
        if (isFirst)
            XQManager::TraceEvent(type, "FT_" + logEvent, m_paraDic);
        XQManager::TraceEvent(type, logEvent, m_paraDic);
    };

    // Without channel data both types are sent, whereas Track then sends nothing.
    const RES::PB_Channel* const channel = Distribution::Instance().Channel();
    if (!channel || channel->xqsdk_firebase())
        trace(XQEventType::FIR);
    if (!channel || channel->xqsdk_rum())
        trace(XQEventType::RUM);
}

void DataStatManager::LogAppEventWithStart(const std::string& logEvent)
{
    StartParam();
    LogAppEvent(logEvent);
}

void DataStatManager::LogAppEventChangeState2GamePlay(const std::string& className, const std::string& functionName)
{
    const GameRoom& room = *GameRoom::Instance();
    // Replaces the whole map, so parameters added before are not sent with this event.
    m_paraDic = MakeSdkMap({{"match_type", room.CurMatchType},
                            {"spec_fight_mode", room.SpecFightMode},
                            {"class_name", className},
                            {"function_name", functionName}});
    LogAppEvent("ChangeState2GamePlay");
}

void DataStatManager::AddQdaParam(const std::string& key, const SdkValue& value)
{
    m_qdaParaDic[key] = value.IsNull() ? value : SdkValue(value.ToText());
}

void DataStatManager::LogAppQdaEvent(const std::string& logEvent, bool firstTime)
{
    // The suffix keeps this mark apart from the one that LogAppEvent sets for the same name. The
    // value is "true" for the first sending.
    if (firstTime)
        m_qdaParaDic["first_time"] = APMManager::IsFirstAndSet(logEvent + "QDA") ? "true" : "false";
    XQManager::TraceEvent(XQEventType::QDA, logEvent, m_qdaParaDic);
}

void DataStatManager::LogAppQdaEventWithStart(const std::string& logEvent, bool firstTime)
{
    StartQdaParam();
    LogAppQdaEvent(logEvent, firstTime);
}

void DataStatManager::Track(const std::string& typ)
{
    const RES::PB_Channel* const channel = Distribution::Instance().Channel();
    if (!channel || !channel->xqsdk_adjust())
        return;

    // The comparison is case-sensitive: "login" and "Login" are two events with a token each. An
    // unknown name is not looked up and ends in the same error as a missing token.
    const bool isKnown = std::ranges::count(AttributionEvents, typ) > 0;
    const std::string token = isKnown ? ConfigValues::Instance().LocalConfig("adjust_token_" + typ) : "";
    if (token.empty())
        return Debugger::LogError("The attribution event {0} has no token", typ);
    // Empty on purpose of the call: parameters gathered for analytics do not go along.
    SdkMap parameters;
    XQManager::TraceEvent(XQEventType::ADJ, token, parameters);
}

void DataStatManager::NewComerOver30min()
{
    // A timer that is already armed is neither restarted nor doubled.
    if (mNewComerOver30minSequence)
        return;
    const auto onTime = [this]
    {
        Track("newcomer_over_30min");
        TweenUtil::RemoveForeverCache(mNewComerOver30minSequence);
    };
    // The delay is in seconds: 1800 / 60 = 30 minutes. The callback holds this object, which must
    // outlive the timer.
    mNewComerOver30minSequence = TweenUtil::DelayCallBack("NewComerOver30min", 1800, onTime, /*realTime=*/false);
    TweenUtil::AddForeverCache(mNewComerOver30minSequence);
}

} // namespace brigade

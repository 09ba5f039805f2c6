/*
 * Gives scripts the SDK: its enumerations, its records for users, orders and results, the static
 * calls of XQManager and XQGameClient, and the telemetry objects. BindSdk runs three helpers,
 * which register everything with the ScriptMachine they are given. A few free functions wrap SDK
 * calls to fix the types that a script has to pass, so that its tables arrive as SdkMap and image
 * data as a string. The conversions for those tables come from SdkValues, which therefore has to
 * be included here.
 */
#include "bindings/Bindings.h"
#include "bindings/SdkValues.h"
#include "core/Enumerators.h"
#include "platform/script/ScriptType.h"
#include "sdk/XQManager.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"
#include "telemetry/SystemInfoMgr.h"

namespace brigade
{
namespace
{

void BindSdkRecords(ScriptMachine& scripts)
{
    // Each template argument names the last enumerator of its type that scripts receive. When a
    // type grows past it, the new last one has to be named here.
    scripts.SetConstants("XQLoginType", EnumeratorsUpTo<XQLoginType::SIWA>());
    scripts.SetConstants("XQSocialType", EnumeratorsUpTo<XQSocialType::LINE>());
    scripts.SetConstants("XQEventType", EnumeratorsUpTo<XQEventType::QDA>());
    scripts.SetConstants("XQOrderType", EnumeratorsUpTo<XQOrderType::AutoRenewable>());
    scripts.SetConstants("XQGrantType", EnumeratorsUpTo<XQGrantType::Notification>());

    using Social = XQSocialUser;
    ScriptType<Social>(scripts, "XQSocialUser")
        .Fields<&Social::OpenId, &Social::Token, &Social::Nickname, &Social::AvatarUrl, &Social::Email,
                &Social::Type>();
    ScriptType<XQGameParams>(scripts, "XQGameParams")
        .Fields<&XQGameParams::Host, &XQGameParams::Port, &XQGameParams::Status>();
    ScriptType<XQUser>(scripts, "XQUser")
        .Fields<&XQUser::ClientId, &XQUser::QvId, &XQUser::SessionKey, &XQUser::CreateTime, &XQUser::IsNew,
                &XQUser::Facebook, &XQUser::Google, &XQUser::Gamecenter, &XQUser::Twitter, &XQUser::Siwa,
                &XQUser::GameParams>();
    ScriptType<XQOrder>(scripts, "XQOrder")
        .Fields<&XQOrder::ProductId, &XQOrder::ProductName, &XQOrder::OrderId, &XQOrder::Payload, &XQOrder::QvId,
                &XQOrder::PlayerId, &XQOrder::ServerId, &XQOrder::Amount, &XQOrder::Currency,
                &XQOrder::TransactionId>();
    using Note = XQNotification;
    // The one record in this function with a constructor: a script makes it without arguments and
    // then fills in the fields.
    ScriptType<Note>(scripts, "XQNotification")
        .Constructor<Note()>()
        .Fields<&Note::Title, &Note::Subtitle, &Note::Message, &Note::Data, &Note::AudioName, &Note::Delay,
                &Note::Style>();

    // Comes before the four results that name it as their base. They share its Code and Message
    // and add only what their own request yields.
    ScriptType<XQResult>(scripts, "XQResult").Fields<&XQResult::Code, &XQResult::Message>();
    ScriptType<XQPassportResult, XQResult>(scripts, "XQPassportResult").Fields<&XQPassportResult::User>();
    ScriptType<XQPaymentResult, XQResult>(scripts, "XQPaymentResult").Fields<&XQPaymentResult::Order>();
    ScriptType<XQOrdersResult, XQResult>(scripts, "XQOrdersResult").Fields<&XQOrdersResult::Orders>();
    ScriptType<XQGameReqResult, XQResult>(scripts, "XQGameReqResult")
        .Fields<&XQGameReqResult::RequestId, &XQGameReqResult::Recipients>();
}

// Takes the payload as an SdkMap, so a script may pass a table with text keys, or nil for an empty
// map. Both XQManager and XQGameClient offer this function.
void BattleTraceEvent(const std::string& eventName, SdkMap payload)
{
    XQGameClient::BattleTraceEvent(eventName, payload);
}

// Serves in place of XQManager's own TraceEvent, again to have the payload converted as an SdkMap.
void TraceEvent(XQEventType type, const std::string& key, SdkMap payload)
{
    XQManager::TraceEvent(type, key, payload);
}

void SharePhoto(XQSocialType type, std::optional<std::string_view> image, const std::string& caption,
                SdkHandler<XQResult> cb)
{
    // No image leaves this empty, while an empty string gives a present array of no bytes. A
    // string of three bytes becomes three elements. The copy matters because the view points into
    // memory that belongs to the script's string.
    std::optional<AndroidObject::Bytes> bytes;
    if (image)
        bytes.emplace(image->begin(), image->end());
    XQManager::SharePhoto(type, std::move(bytes), caption, std::move(cb));
}

// All of these are called without an object, so no XQManager has to exist. Functions takes no
// names, so the name in scripts can come only from the function itself: renaming a wrapper such as
// SharePhoto would rename it for scripts as well.
void BindFacade(ScriptMachine& scripts)
{
    using Sdk = XQManager;
    // ErrorLogTrace is registered as a variable, not as a call. TraceEvent, BattleTraceEvent and
    // SharePhoto are the wrappers above; the other entries are XQManager's own functions.
    ScriptType<Sdk>(scripts, "XQManager")
        .Variables<&Sdk::ErrorLogTrace>()
        .Functions<&Sdk::Init, &Sdk::Login, &Sdk::ResetAccount, &Sdk::SwitchAccount, &Sdk::BindAccount,
                   &Sdk::UpdateBindAccount, &Sdk::IsBound, &Sdk::IsConnected, &Sdk::Disconnect, &Sdk::EnterGame>()
        .Functions<&TraceEvent, &Sdk::TraceRTBIEvent, &BattleTraceEvent, &Sdk::TraceCompleteTutorial,
                   &Sdk::SetUserProperties, &Sdk::SetSessionTimeout, &Sdk::SetTracerUserId,
                   &Sdk::SetCrashlyticsProperties>()
        .Functions<&Sdk::RegistNotifications, &Sdk::ClearAllNotifications, &Sdk::CancelAllNotifications,
                   &Sdk::SendLocalNotification, &Sdk::HasGranted, &Sdk::ShowFAQs, &Sdk::ShowWebView,
                   &Sdk::ShowSurveyMonkey, &Sdk::StoreReview>()
        .Functions<&Sdk::LocalizedProducts, &Sdk::Pay, &Sdk::HistoryOrders, &Sdk::Restore>()
        .Functions<&Sdk::IsInstalled, &SharePhoto, &Sdk::Friends, &Sdk::Request, &Sdk::Invite, &Sdk::ShowCommunity>()
        .Functions<&Sdk::GetRumRid, &Sdk::GetRumSid, &Sdk::GetQDABasics, &Sdk::GetQDAProperties, &Sdk::GetDeviceId,
                   &Sdk::CopyPasteboard, &Sdk::PastePasteboard, &Sdk::ShowDialog>();

    ScriptType<XQGameClient>(scripts, "XQGameClient").Functions<&XQGameClient::RefreshHead, &BattleTraceEvent>();
}

// Scripts reach each of the three objects through its Instance property and call the methods on
// what they get.
void BindTelemetry(ScriptMachine& scripts)
{
    using Stats = DataStatManager;
    ScriptType<Stats>(scripts, "DataStatManager")
        .Property<&Stats::Instance>("Instance")
        .Methods<&Stats::Clear, &Stats::StartParam, &Stats::AddParam, &Stats::LogAppEvent, &Stats::LogAppEventWithStart,
                 &Stats::LogAppEventChangeState2GamePlay, &Stats::StartQdaParam, &Stats::AddQdaParam,
                 &Stats::LogAppQdaEvent, &Stats::LogAppQdaEventWithStart, &Stats::Track, &Stats::NewComerOver30min>();

    using Monitor = APMManager;
    // IsFirstAndSet is called on the class and needs no object. The unnamed Monitor parameter lets
    // scripts call it on the instance like the other methods.
    ScriptType<Monitor>(scripts, "APMManager")
        .Property<&Monitor::Instance>("Instance")
        .Methods<&Monitor::Init, &Monitor::Clear, &Monitor::RUMStartParam, &Monitor::RUMAddParam, &Monitor::RUM,
                 &Monitor::RUMWithStart, &Monitor::LogAppDeviceInfo>()
        .Method<[](Monitor&, const std::string& key) { return Monitor::IsFirstAndSet(key); }>("IsFirstAndSet");

    using Sampler = SystemInfoMgr;
    ScriptType<Sampler, Component>(scripts, "SystemInfoMgr")
        .Property<&Sampler::Instance>("Instance")
        .Methods<&Sampler::Update, &Sampler::Reset, &Sampler::SendPerformanceData, &Sampler::Clear>();
}

} // namespace

// The records come first, then the calls that take or return them. The order matters to a reader
// only, as no base type is shared between the helpers.
void BindSdk(ScriptMachine& scripts)
{
    BindSdkRecords(scripts);
    BindFacade(scripts);
    BindTelemetry(scripts);
}

} // namespace brigade

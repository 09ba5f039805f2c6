/*
 * Turns SDK requests into named calls on one bridge object, which the first call creates.
 * Arguments pass through Marshal on the way out, and the CallFor helpers turn direct answers into
 * a flag, a text or a map. Answers that come later go to XQSDKCallback::Slots: Ask fills a slot
 * that holds one handler, while the Add methods append to lists. The bridge, the started flag and
 * the pause listener live in sCore, which Init fills in and Shutdown resets. Some requests also go
 * to the monitoring and customer service helpers, or only to them.
 */
#include "sdk/XQInternal.h"

#include "platform/device/AndroidHost.h"
#include "platform/input/Lifecycle.h"
#include "sdk/XQEventHelper.h"
#include "sdk/XQLog.h"
#include "sdk/XQSDKConfig.h"
#include "sdk/native/DesktopBridge.h"
#include "sdk/native/NativeNames.h"
#include "sdk/native/NativePluginTools.h"
#include "sdk/services/XQECHelper.h"
#include "sdk/services/XQExceptionHelper.h"
#include "sdk/services/XQRUMHelper.h"

namespace brigade
{

namespace
{

struct CoreState
{
    // Null until the first call. After Shutdown it is null again, and a later call creates a new
    // object.
    AndroidObject::Pointer bridge;
    // Set by the first Init. TraceEvent drops events while it is false.
    bool isInitialized = false;
    // What AddListener returned, kept because Shutdown needs it to remove the listener.
    int pauseListener = 0;
};

CoreState sCore;

AndroidObject& Bridge()
{
    // The two checks are separate on purpose: NewObject may leave the pointer null, and only then
    // does the second one put the desktop object in its place. After that both are skipped, so all
    // calls share one object.
    if (!sCore.bridge)
        sCore.bridge = AndroidHost::Instance().NewObject(NativeClass::GameBridge);
    if (!sCore.bridge)
        sCore.bridge = std::make_shared<DesktopBridge>();
    return *sCore.bridge;
}

/// An argument as the Android half takes it.
template <class T>
AndroidObject::Value Marshal(const T& argument)
{
    // The order of the branches decides the form. An enumeration becomes its number, and a record
    // or map becomes JSON text. An optional is unwrapped and marshalled again, so an optional map
    // with content also ends as JSON text, while an empty one becomes an empty Value. Whatever is
    // left must convert to Value by itself, such as a text, a number or a flag. A new argument
    // type that does not convert needs its own branch.
    if constexpr (std::is_enum_v<T>)
        return static_cast<int>(argument);
    else if constexpr (SdkRecord<T>)
        return XQKVObject::ToJSON(argument);
    else if constexpr (std::is_same_v<T, SdkMap>)
        return SdkValue(argument).ToJson();
    else if constexpr (requires { argument.has_value(); })
        return argument ? Marshal(*argument) : AndroidObject::Value();
    else
        return argument;
}

// Marshals each argument and passes them on in the order written, which has to be the order that
// the native method expects.
template <class... Arguments>
AndroidObject::Value Call(std::string_view method, const Arguments&... arguments)
{
    return Bridge().Invoke(method, {Marshal(arguments)...});
}

/// Makes a request whose answer goes to a single slot.
template <class Handler, class... Arguments>
void Ask(Handler& slot, Handler handler, std::string_view method, const Arguments&... arguments)
{
    // The handler is stored before the call, so an answer that arrives while the call still runs
    // finds it. A second request of the same kind replaces the handler of the first, even if that
    // one is still waiting.
    slot = std::move(handler);
    Call(method, arguments...);
}

// Uses the bridge's typed call, so the answer comes back as a bool and not as a Value that must be
// examined.
bool CallForFlag(std::string_view method, XQSocialType type)
{
    return Bridge().Call<bool>(method, Marshal(type));
}

// Gives no text when the answer holds anything but a string. An empty string still counts as a
// text, so callers that use value_or("") cannot tell the two apart.
SdkText CallForText(std::string_view method)
{
    const AndroidObject::Value answer = Call(method);
    const std::string* const text = std::get_if<std::string>(&answer);
    return text ? SdkText(*text) : std::nullopt;
}

// A missing answer is parsed as an empty text, so ParseMap alone decides what counts as a map.
std::optional<SdkMap> CallForMap(std::string_view method)
{
    return SdkValue::ParseMap(CallForText(method).value_or(""));
}

} // namespace

void XQInternal::Init()
{
    // The exception handler goes first, so it is in place while the native SDK and the services
    // start.
    XQExceptionHelper::RegistExceptionHandler();
    Call(BridgeMethod::InitNativeSDK);
    XQRUMHelper::Init();
    XQECHelper::Init();
    // exchange returns the old flag: false on the first Init, which adds the listener, and true on
    // a repeated one, which skips it. Without this a second Init would report each pause twice,
    // and the first listener could no longer be removed. The other steps run again on each call.
    if (!std::exchange(sCore.isInitialized, true))
        sCore.pauseListener =
            Lifecycle::OnPause.AddListener([](bool isPaused) { XQSDKCallback::OnApplicationFocus(!isPaused); });

    // These come after the flag is set, because TraceEvent refuses events before that.
    XQEventHelper::TraceLaunch();
    XQEventHelper::TraceNetwork("start");
}

bool XQInternal::Initialized()
{
    return sCore.isInitialized;
}

// The order matters. The services end while the bridge still exists, and the listener is removed
// while its number is still known. Clearing sCore comes last: a bridge call made after it would
// create a new object. It also resets the flag, so a later Init adds its listener again.
void XQInternal::Shutdown()
{
    XQExceptionHelper::Shutdown();
    XQRUMHelper::Shutdown();
    XQECHelper::Shutdown();
    NativePluginTools::Shutdown();
    Lifecycle::OnPause.RemoveListener(sCore.pauseListener);
    XQSDKCallback::Slots = {};
    sCore = {};
}

// Works before Init, since the first call creates the bridge; XQManager::Init relies on this. The
// native side gets the whole record and customer service only the language, as an empty text if
// there is none.
void XQInternal::SetGameInfo(const XQGame& game)
{
    Call(BridgeMethod::SetGameInfo, game);
    XQECHelper::SetLanguage(game.Language.value_or(""));
}

void XQInternal::EnterGame(const XQPlayer& player)
{
    Call(BridgeMethod::EnterGame, player);
    XQECHelper::SetPlayer(player);
}

void XQInternal::SetTracerUserId(const std::string& userId)
{
    XQRUMHelper::SetUserId(userId);
    Call(BridgeMethod::SetCrashlyticsUserId, userId);
}

// Picks one route for each event. RUM and CRUM go to the monitoring helper and ISADJ to the event
// helper, with a missing name turned into an empty text. Any other type goes to the bridge, where
// a missing name stays an empty Value. Before Init the event is logged as refused and lost, not
// queued.
void XQInternal::TraceEvent(XQEventType type, const SdkText& eventName, SdkMap& payload)
{
    if (!Initialized())
        XQLog::Log("Trace event must after initialized SDK");
    else if (type == XQEventType::RUM)
        XQRUMHelper::TraceEvent(eventName.value_or(""), payload);
    else if (type == XQEventType::CRUM)
        XQRUMHelper::WriteEvent(eventName.value_or(""), payload);
    else if (type == XQEventType::ISADJ)
        XQEventHelper::TraceISADJEvent(eventName.value_or(""), payload);
    else
        Call(BridgeMethod::TraceEvent, type, eventName, payload);
}

SdkMap XQInternal::BIAttrs()
{
    // Starts from the KPI attributes, or from an empty map if there are none. The identity is
    // written afterwards, so it wins where both have the same key.
    SdkMap attributes = KPIAttrs().value_or(SdkMap());
    AddIdentity(attributes);

    // Here these two stay null when they are not known.
    attributes["sdk_version"] = Version();
    // Overwrites the empty text that AddIdentity has just set: an unknown device id is "" after
    // that call and null after this line.
    attributes["device_id"] = DeviceId();
    return attributes;
}

// Asks the bridge anew each time and keeps nothing, so after a change of account the next call
// gives the new ids. Existing values under these keys are overwritten.
void XQInternal::AddIdentity(SdkMap& attributes)
{
    attributes["app_id"] = XQSDKConfig::GameId().value_or("");
    attributes["sdk_version"] = Version().value_or("");
    attributes["device_id"] = DeviceId().value_or("");
    attributes["client_uuid"] = CurrentClientId().value_or("");
    attributes["qvid"] = CurrentQvId().value_or("");
}

// Appends and never replaces: adding the same handler twice stores it twice. Only Shutdown empties
// the list.
void XQInternal::AddPassportHandler(SdkPassportHandler handler)
{
    XQSDKCallback::Slots.PassportHandler.push_back(std::move(handler));
}

void XQInternal::Login(XQLoginType type)
{
    Call(BridgeMethod::Login, type);
}

// Calls the same native method as the other Login. The argument tells them apart: a text here, a
// number there.
void XQInternal::Login(const std::string& deviceId)
{
    Call(BridgeMethod::Login, deviceId);
}

void XQInternal::Logout()
{
    Call(BridgeMethod::Logout);
}

void XQInternal::ResetAccount()
{
    Call(BridgeMethod::ResetAccount);
}

void XQInternal::ResetAccount(const std::string& clientId)
{
    Call(BridgeMethod::ResetAccount, clientId);
}

void XQInternal::SwitchAccount(XQSocialType type, bool silent)
{
    Call(BridgeMethod::SwitchAccount, type, silent);
}

void XQInternal::BindAccount(XQSocialType type, bool silent)
{
    Call(BridgeMethod::BindAccount, type, silent);
}

void XQInternal::UpdateBindAccount(XQSocialType type)
{
    Call(BridgeMethod::UpdateBind, type);
}

void XQInternal::Disconnect(XQSocialType type)
{
    Call(BridgeMethod::Disconnect, type);
}

bool XQInternal::IsBound(XQSocialType type)
{
    return CallForFlag(BridgeMethod::IsBound, type);
}

bool XQInternal::IsConnected(XQSocialType type)
{
    return CallForFlag(BridgeMethod::IsConnected, type);
}

// Goes from text to value to record. Without an answer an empty text is parsed, and ModelObject
// builds the user from that result.
XQUser XQInternal::OfflineUser()
{
    return XQKVObject::ModelObject<XQUser>(SdkValue::Parse(CallForText(BridgeMethod::GetOfflineUser).value_or("")));
}

SdkText XQInternal::CurrentQvId()
{
    return CallForText(BridgeMethod::GetCurrentUserId);
}

SdkText XQInternal::CurrentClientId()
{
    return CallForText(BridgeMethod::GetCurrentClientId);
}

void XQInternal::AddPaymentHandler(SdkPaymentHandler handler)
{
    XQSDKCallback::Slots.PaymentHandler.push_back(std::move(handler));
}

void XQInternal::LocalizedProducts(const std::vector<std::string>& productIds, SdkHandler<XQProductsResult> handler)
{
    // The list is turned into JSON here, because Marshal has no branch for vectors. The ids a and
    // b travel as the one text ["a","b"], which Marshal then passes on unchanged.
    Ask(XQSDKCallback::Slots.ProductsHandler, std::move(handler), BridgeMethod::LocalizedProducts,
        SdkValue(SdkList(productIds.begin(), productIds.end())).ToJson());
}

void XQInternal::Pay(const XQProduct& product)
{
    Call(BridgeMethod::Pay, product);
}

void XQInternal::HistoryOrders(XQOrderType type, SdkHandler<XQOrdersResult> handler)
{
    Ask(XQSDKCallback::Slots.HistoryOrdersHandler, std::move(handler), BridgeMethod::HistoryOrders, type);
}

void XQInternal::TraceCompleteTutorial()
{
    Call(BridgeMethod::TraceCompleteTutorial);
}

void XQInternal::SetUserProperties(const SdkMap& properties)
{
    // The native side reads only texts, and scripts give numbers too.
    SdkMap texts;
    // Builds a new map, so the caller's values keep their types. A level of 7 is sent as "7".
    for (const auto& [key, value] : properties)
        texts[key] = value.ToText();
    Call(BridgeMethod::SetUserProperties, texts);
}

void XQInternal::SetSessionTimeout(int64_t interval)
{
    Call(BridgeMethod::SetSessionTimeoutDuration, interval);
}

// Unlike SetUserProperties, this sends the values with the types they have.
void XQInternal::SetCrashlyticsProperties(const SdkMap& properties)
{
    Call(BridgeMethod::SetCrashlyticsCustomKey, properties);
}

void XQInternal::RecordException(const std::string& name, const std::string& reason, const std::string& stackTrace)
{
    Call(BridgeMethod::RecordException, name, reason, stackTrace);
}

std::optional<SdkMap> XQInternal::KPIAttrs()
{
    return CallForMap(BridgeMethod::GetKPIAttrs);
}

std::optional<SdkMap> XQInternal::QDABasics()
{
    return CallForMap(BridgeMethod::GetQDABasics);
}

std::optional<SdkMap> XQInternal::QDAProperties()
{
    return CallForMap(BridgeMethod::GetQDAProperties);
}

void XQInternal::AddPushDeviceTokenHandler(SdkHandler<std::string> handler)
{
    XQSDKCallback::Slots.PushDeviceTokenHandler.push_back(std::move(handler));
}

// Appended like the other listening handlers, so several parts of the game can listen at once.
void XQInternal::AddRecvNotificationHandler(SdkHandler<std::string> handler)
{
    XQSDKCallback::Slots.RecvNotificationHandler.push_back(std::move(handler));
}

// Shares its native method with RequestAuthorization, but each keeps its handler in its own slot.
void XQInternal::RegistNotifications(SdkHandler<bool> handler)
{
    Ask(XQSDKCallback::Slots.RegistNotificationsHandler, std::move(handler), BridgeMethod::OpenNotificationSetting);
}

void XQInternal::ClearAllNotifications()
{
    Call(BridgeMethod::ClearAllNotifications);
}

void XQInternal::CancelAllNotifications()
{
    Call(BridgeMethod::CancelAllNotifications);
}

void XQInternal::SendLocalNotification(const XQNotification& notification)
{
    Call(BridgeMethod::DisplayLocalNotification, notification);
}

std::optional<SdkMap> XQInternal::PushDeviceAttrs()
{
    return CallForMap(BridgeMethod::GetPushDeviceTokenMessage);
}

void XQInternal::Invite(XQSocialType type, const XQInviteContent& content, SdkHandler<XQGameReqResult> handler)
{
    Ask(XQSDKCallback::Slots.InviteHandler, std::move(handler), BridgeMethod::Invite, type, content);
}

void XQInternal::ShareLink(XQSocialType type, const XQLinkContent& content, SdkHandler<XQResult> handler)
{
    Ask(XQSDKCallback::Slots.ShareLinkHandler, std::move(handler), BridgeMethod::ShareLink, type, content);
}

void XQInternal::SharePhoto(XQSocialType type, const XQPhotoContent& content, SdkHandler<XQResult> handler)
{
    // Besides the record, the image travels as raw bytes followed by their count: 2048 bytes give
    // 2048. Without an image the two arguments are an empty Value and 0, so the native method gets
    // the same number of arguments either way.
    Ask(XQSDKCallback::Slots.SharePhotoHandler, std::move(handler), BridgeMethod::SharePhoto, type, content,
        content.ImageData, content.ImageData ? static_cast<int>(content.ImageData->size()) : 0);
}

void XQInternal::Request(XQSocialType type, const XQRequestContent& content, SdkHandler<XQGameReqResult> handler)
{
    Ask(XQSDKCallback::Slots.RequestHandler, std::move(handler), BridgeMethod::Request, type, content);
}

void XQInternal::Friends(XQSocialType type, SdkHandler<XQFriendsResult> handler)
{
    Ask(XQSDKCallback::Slots.FriendsHandler, std::move(handler), BridgeMethod::Friends, type);
}

void XQInternal::ShowCommunity(XQSocialType type)
{
    Call(BridgeMethod::ShowCommunity, type);
}

bool XQInternal::IsInstalled(XQSocialType type)
{
    return CallForFlag(BridgeMethod::IsPackageInstalled, type);
}

void XQInternal::AddDeepLinkHandler(SdkHandler<std::string> handler)
{
    XQSDKCallback::Slots.DeepLinkHandler.push_back(std::move(handler));
}

void XQInternal::StoreReview()
{
    Call(BridgeMethod::StoreReview);
}

// Handled by the customer service helper, with no bridge call made here.
void XQInternal::ShowFAQs()
{
    XQECHelper::ShowFAQs();
}

void XQInternal::ShowWebView(const std::string& url, bool hidden, const std::string& color,
                             SdkHandler<XQResult> handler)
{
    Ask(XQSDKCallback::Slots.WebViewHandler, std::move(handler), BridgeMethod::ShowWebView, url, hidden, color);
}

void XQInternal::ShowSurvey(const std::string& hash, const std::optional<SdkMap>& payload, SdkHandler<XQResult> handler)
{
    // A missing payload reaches the native side as an empty Value, and a present one as JSON text.
    Ask(XQSDKCallback::Slots.SurveyHandler, std::move(handler), BridgeMethod::ShowSurvey, hash, payload);
}

void XQInternal::HasGranted(XQGrantType type, SdkHandler<bool> handler)
{
    Ask(XQSDKCallback::Slots.HasGrantedHandler, std::move(handler), BridgeMethod::HasGranted, type);
}

void XQInternal::Authorized(XQAuthorizationType type, SdkHandler<bool> handler)
{
    Ask(XQSDKCallback::Slots.AuthorizedHandler, std::move(handler), BridgeMethod::HasGranted, type);
}

void XQInternal::RequestAuthorization(XQAuthorizationType type, SdkHandler<bool> handler)
{
    // The handler is stored for each type, but only the notification type makes a native call.
    XQSDKCallback::Slots.RequestAuthorizationHandler = std::move(handler);
    if (type == XQAuthorizationType::Notification)
        Call(BridgeMethod::OpenNotificationSetting);
}

void XQInternal::AddExitHandler(SdkHandler<XQResult> handler)
{
    XQSDKCallback::Slots.ExitHandler.push_back(std::move(handler));
}

void XQInternal::Exit()
{
    Call(BridgeMethod::Exit);
}

SdkText XQInternal::Version()
{
    return CallForText(BridgeMethod::GetSDKVersion);
}

SdkText XQInternal::AppVersion()
{
    return CallForText(BridgeMethod::GetAppVersion);
}

SdkText XQInternal::DeviceId()
{
    return CallForText(BridgeMethod::GetDeviceId);
}

// Returns the text as it came, without parsing it as KPIAttrs does.
SdkText XQInternal::ConfigAttrs()
{
    return CallForText(BridgeMethod::GetConfigAttrs);
}

} // namespace brigade

#pragma once

#include "sdk/XQGameClient.h"
#include "sdk/XQInternal.h"
#include "sdk/native/NativePluginTools.h"
#include "sdk/services/XQRUMHelper.h"

namespace brigade
{

/// The game's and the scripts' one door to the platform SDK. An `int type` is the number of the enumeration that the
/// core takes. Each kind of request keeps only its last callback, which may be empty. Main thread only.
class XQManager
{
public:
    /// The code with which Pay answers while no product is known.
    static constexpr int NoProducts = 56666;

    /// Hears of every answer about products, friends, shares, requests and native screens, good or bad.
    static inline std::function<void(const std::string& key, int code, const std::string& message)> ErrorLogTrace;

    static void Init(const std::string& apkVersion, const std::string& resVersion);

    /// Ends monitoring and forgets all state. The application calls it when it quits, before the script host ends:
    /// callbacks may hold script functions.
    static void Shutdown();

    // Account.

    static void Login(int type, SdkHandler<XQPassportResult> cb);
    static void ResetAccount(SdkHandler<XQPassportResult> cb);
    static void SwitchAccount(int type, bool silent, SdkHandler<XQPassportResult> cb);
    static void BindAccount(int type, bool silent, SdkHandler<XQPassportResult> cb);
    static void UpdateBindAccount(int type) { XQInternal::UpdateBindAccount(XQSocialType(type)); }
    static bool IsBound(int type) { return XQInternal::IsBound(XQSocialType(type)); }
    static bool IsConnected(int type) { return XQInternal::IsConnected(XQSocialType(type)); }
    static void Disconnect(int type) { XQInternal::Disconnect(XQSocialType(type)); }

    /// Sends the chosen role: an object with all of "PlayerId", "PlayerName", "ServerId", "Level", "VipLevel" and
    /// "CreateTime", or else std::invalid_argument is thrown. Any other text sends the last role again.
    static void EnterGame(std::string_view json);

    // Events and crash keys. The first two log their errors and throw nothing.

    /// On the channel RUM, "msg_type" and the standard attributes are added to the payload.
    static void TraceEvent(XQEventType type, const std::string& key, SdkMap& payload);

    /// Uploads an event straight to the business-intelligence endpoint.
    static void TraceRTBIEvent(const std::string& tag, bool gzip, const SdkMap& payload, SdkHandler<XQResult> handler);

    static void BattleTraceEvent(const std::string& eventName, SdkMap& payload)
    {
        XQGameClient::BattleTraceEvent(eventName, payload);
    }
    static void TraceCompleteTutorial() { XQInternal::TraceCompleteTutorial(); }
    static void SetUserProperties(const SdkMap& properties) { XQInternal::SetUserProperties(properties); }
    static void SetSessionTimeout(int64_t interval) { XQInternal::SetSessionTimeout(interval); }
    static void SetTracerUserId(const std::string& userId) { XQInternal::SetTracerUserId(userId); }
    static void SetCrashlyticsProperties(const std::string& key, const std::string& value);

    // Notifications and native screens.

    static void RegistNotifications(SdkHandler<bool> handler) { XQInternal::RegistNotifications(std::move(handler)); }
    static void ClearAllNotifications() { XQInternal::ClearAllNotifications(); }
    static void CancelAllNotifications() { XQInternal::CancelAllNotifications(); }
    static void SendLocalNotification(const XQNotification& content) { XQInternal::SendLocalNotification(content); }
    static void HasGranted(XQGrantType type, SdkHandler<bool> cb) { XQInternal::HasGranted(type, std::move(cb)); }
    static void ShowFAQs() { XQInternal::ShowFAQs(); }
    static void ShowWebView(const std::string& url, bool hidden, const std::string& color, SdkHandler<XQResult> cb);
    static void ShowSurveyMonkey(const std::string& hash, std::string_view json, SdkHandler<XQResult> cb);
    static void StoreReview() { XQInternal::StoreReview(); }

    // Store.

    /// Asks for the products of ids joined by '|'. The callback gets a JSON array, and nothing after a failure.
    static void LocalizedProducts(std::string_view bundleIdList, SdkHandler<std::string> cb);

    /// Buys a product that LocalizedProducts has answered; throws std::out_of_range for any other.
    static void Pay(const std::string& productId, const std::string& payload, SdkHandler<XQPaymentResult> cb);

    static void HistoryOrders(XQOrderType type, SdkHandler<XQOrdersResult> handler);
    static void Restore() { XQInternal::Restore(); }

    // Social platforms.

    static bool IsInstalled(int type) { return XQInternal::IsInstalled(XQSocialType(type)); }
    static void SharePhoto(XQSocialType type, std::optional<AndroidObject::Bytes> image, const std::string& caption,
                           SdkHandler<XQResult> cb);

    /// The callback gets a JSON array, and nothing after a failure.
    static void Friends(int type, SdkHandler<std::string> cb);

    /// The object needs "Title" and "Message", and for a request also "Data" and "FilterType", or else
    /// std::invalid_argument is thrown. A text that is no object sends nothing.
    static void Request(int type, std::string_view json, SdkHandler<XQGameReqResult> cb);
    static void Invite(int type, std::string_view json, SdkHandler<XQGameReqResult> cb);

    static void ShowCommunity(int type) { XQInternal::ShowCommunity(XQSocialType(type)); }

    // Monitoring, device and clipboard.

    /// The monitoring client's record id and session number; empty without a client.
    static std::string GetRumRid() { return XQRUMHelper::RecordId(); }
    static std::string GetRumSid() { return XQRUMHelper::SessionId(); }

    static std::optional<SdkMap> GetQDABasics() { return XQInternal::QDABasics(); }
    static std::optional<SdkMap> GetQDAProperties() { return XQInternal::QDAProperties(); }

    /// The SDK's id of the device, else the engine's.
    static std::string GetDeviceId();

    static void CopyPasteboard(const std::string& text) { NativePluginTools::CopyToClipboard(text); }
    static std::string PastePasteboard() { return NativePluginTools::PasteFromClipboard(); }
    static void ShowDialog(const std::string& title, const std::string& text)
    {
        NativePluginTools::ShowDialog(title, text);
    }

private:
    static void AddSdkHandler();
};

} // namespace brigade

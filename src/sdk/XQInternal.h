#pragma once

#include "sdk/XQSDKCallback.h"

namespace brigade
{

/// The SDK's core: one call of the Android bridge object for each request, with records and maps as JSON. Without
/// Android, DesktopBridge answers. Requests may be made before Init; events may not. Main thread only.
class XQInternal
{
public:
    /// Starts the exception reports, the native SDK, monitoring and customer service, and traces the launch.
    static void Init();

    static bool Initialized();

    /// Ends what Init started, forgets all handlers and releases the bridge object.
    static void Shutdown();

    // These also tell customer service or monitoring.

    static void SetGameInfo(const XQGame& game);
    static void EnterGame(const XQPlayer& player);
    static void SetTracerUserId(const std::string& userId);

    /// Sends an event on a channel. What the channel adds to the payload stays in it.
    static void TraceEvent(XQEventType type, const SdkText& eventName, SdkMap& payload);

    /// The KPI attributes and the identity.
    static SdkMap BIAttrs();

    /// Sets "app_id", "sdk_version", "device_id", "client_uuid" and "qvid"; what is not known is an empty text.
    static void AddIdentity(SdkMap& attributes);

    // Account. The answers go to the passport handlers.

    static void AddPassportHandler(SdkPassportHandler handler);
    static void Login(XQLoginType type);
    static void Login(const std::string& deviceId);
    static void Logout();
    static void ResetAccount();
    static void ResetAccount(const std::string& clientId);
    static void SwitchAccount(XQSocialType type, bool silent);
    static void BindAccount(XQSocialType type, bool silent);
    static void UpdateBindAccount(XQSocialType type);
    static void Disconnect(XQSocialType type);
    static bool IsBound(XQSocialType type);
    static bool IsConnected(XQSocialType type);
    static XQUser OfflineUser();
    static SdkText CurrentQvId();
    static SdkText CurrentClientId();

    // Store. Payments are answered to the payment handlers.

    static void AddPaymentHandler(SdkPaymentHandler handler);
    static void LocalizedProducts(const std::vector<std::string>& productIds, SdkHandler<XQProductsResult> handler);
    static void Pay(const XQProduct& product);
    static void HistoryOrders(XQOrderType type, SdkHandler<XQOrdersResult> handler);

    // Android's store restores and finishes orders by itself.

    static void Restore() {}
    static void Finish(const SdkText& /*orderId*/) {}

    // Analytics and crash reports.

    static void TraceCompleteTutorial();
    static void SetUserProperties(const SdkMap& properties);
    static void SetSessionTimeout(int64_t interval);
    static void SetCrashlyticsProperties(const SdkMap& properties);
    static void RecordException(const std::string& name, const std::string& reason, const std::string& stackTrace);
    static std::optional<SdkMap> KPIAttrs();
    static std::optional<SdkMap> QDABasics();
    static std::optional<SdkMap> QDAProperties();

    // Notifications.

    static void AddPushDeviceTokenHandler(SdkHandler<std::string> handler);
    static void AddRecvNotificationHandler(SdkHandler<std::string> handler);
    static void RegistNotifications(SdkHandler<bool> handler);
    static void ClearAllNotifications();
    static void CancelAllNotifications();
    static void SendLocalNotification(const XQNotification& notification);
    static std::optional<SdkMap> PushDeviceAttrs();

    // Social platforms.

    static void Invite(XQSocialType type, const XQInviteContent& content, SdkHandler<XQGameReqResult> handler);
    static void ShareLink(XQSocialType type, const XQLinkContent& content, SdkHandler<XQResult> handler);
    static void SharePhoto(XQSocialType type, const XQPhotoContent& content, SdkHandler<XQResult> handler);
    static void Request(XQSocialType type, const XQRequestContent& content, SdkHandler<XQGameReqResult> handler);
    static void Friends(XQSocialType type, SdkHandler<XQFriendsResult> handler);
    static void ShowCommunity(XQSocialType type);
    static bool IsInstalled(XQSocialType type);

    // Links, native screens and permissions.

    static void AddDeepLinkHandler(SdkHandler<std::string> handler);
    static void StoreReview();
    static void ShowFAQs();
    static void ShowWebView(const std::string& url, bool hidden, const std::string& color,
                            SdkHandler<XQResult> handler);
    static void ShowSurvey(const std::string& hash, const std::optional<SdkMap>& payload, SdkHandler<XQResult> handler);
    static void HasGranted(XQGrantType type, SdkHandler<bool> handler);
    static void Authorized(XQAuthorizationType type, SdkHandler<bool> handler);
    static void RequestAuthorization(XQAuthorizationType type, SdkHandler<bool> handler);

    // The SDK and the application.

    static void AddExitHandler(SdkHandler<XQResult> handler);
    static void Exit();
    static SdkText Version();
    static SdkText AppVersion();
    static SdkText BuildVersion() { return std::nullopt; }
    static SdkText DeviceId();
    static SdkText ConfigAttrs();
};

} // namespace brigade

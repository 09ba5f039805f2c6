#pragma once

#include <string_view>

namespace brigade
{

// The Android half finds classes, methods and receivers by these texts: none may change on one side alone.

struct NativeClass
{
    // Class names carry their package with dots, as Java's Class.forName takes them. JNI's
    // FindClass would want slashes instead.
    static constexpr std::string_view GameBridge = "com.Talvek.sdk.game.GameBridge";
    static constexpr std::string_view PluginTools = "com.Talvek.plugin.tools.PluginTools";
};

/// The methods of the bridge object.
struct BridgeMethod
{
    // DesktopBridge has no branch for some of these names, this one among them. Such a call does
    // nothing there and returns a default Value.
    static constexpr std::string_view InitNativeSDK = "initNativeSDK";
    static constexpr std::string_view SetGameInfo = "setGameInfo";
    // On the desktop this gives the application's version, the same text as GetAppVersion.
    static constexpr std::string_view GetSDKVersion = "getSDKVersion";
    static constexpr std::string_view Exit = "exit";
    // DesktopBridge takes the first argument as an XQLoginType in an int. The answer comes as a
    // Passport message.
    static constexpr std::string_view Login = "login";
    static constexpr std::string_view Logout = "logout";
    // The number of arguments matters to DesktopBridge: without any, a new guest replaces the old
    // one, and with one or more the reset is refused.
    static constexpr std::string_view ResetAccount = "resetAccount";
    static constexpr std::string_view SwitchAccount = "switchAccount";
    static constexpr std::string_view BindAccount = "bindAccount";
    static constexpr std::string_view UpdateBind = "updateBind";
    static constexpr std::string_view EnterGame = "enterGame";
    // Returns the user as JSON text, directly and not by a message.
    static constexpr std::string_view GetOfflineUser = "getOfflineUser";
    static constexpr std::string_view GetCurrentUserId = "getCurrentUserId";
    static constexpr std::string_view GetCurrentClientId = "getCurrentClientId";
    static constexpr std::string_view IsBound = "isBound";
    static constexpr std::string_view IsConnected = "isConnected";
    static constexpr std::string_view Disconnect = "disconnect";
    // The answer has another name than the request: it arrives as Products.
    static constexpr std::string_view LocalizedProducts = "localizedProducts";
    static constexpr std::string_view Pay = "pay";
    static constexpr std::string_view HistoryOrders = "historyOrders";
    // DesktopBridge expects the channel as an int first and the event's name or token second; with
    // fewer arguments it logs nothing.
    static constexpr std::string_view TraceEvent = "traceEvent";
    static constexpr std::string_view TraceCompleteTutorial = "traceCompleteTutorial";
    static constexpr std::string_view SetUserProperties = "setUserProperties";
    static constexpr std::string_view SetSessionTimeoutDuration = "setSessionTimeoutDuration";
    static constexpr std::string_view SetCrashlyticsUserId = "setCrashlyticsUserId";
    static constexpr std::string_view SetCrashlyticsCustomKey = "setCrashlyticsCustomKey";
    // One call brings two answers on the desktop, RequestAuthorization and RegistNotifications.
    static constexpr std::string_view OpenNotificationSetting = "openNotificationSetting";
    static constexpr std::string_view ClearAllNotifications = "clearAllNotifications";
    static constexpr std::string_view CancelAllNotifications = "cancelAllNotifications";
    static constexpr std::string_view DisplayLocalNotification = "displayLocalNotification";
    static constexpr std::string_view GetPushDeviceTokenMessage = "getPushDeviceTokenMessage";
    static constexpr std::string_view Invite = "invite";
    static constexpr std::string_view ShareLink = "shareLink";
    static constexpr std::string_view SharePhoto = "sharePhoto";
    static constexpr std::string_view Request = "request";
    static constexpr std::string_view Friends = "friends";
    static constexpr std::string_view ShowCommunity = "showCommunity";
    static constexpr std::string_view IsPackageInstalled = "isPackageInstalled";
    static constexpr std::string_view StoreReview = "storeReview";
    // Answered by WebView, without the "show"; ShowSurvey and Survey differ in the same way.
    static constexpr std::string_view ShowWebView = "showWebView";
    static constexpr std::string_view ShowSurvey = "showSurvey";
    // Answered twice on the desktop, as HasGranted and as Authorized, because two kinds of request
    // share the call.
    static constexpr std::string_view HasGranted = "hasGranted";
    // On the desktop this is the text of SDKConfig_Editor.json, or an empty one when there is no
    // such file.
    static constexpr std::string_view GetConfigAttrs = "getConfigAttrs";
    static constexpr std::string_view GetKPIAttrs = "getKPIAttrs";
    static constexpr std::string_view GetAppVersion = "getAppVersion";
    static constexpr std::string_view GetDeviceId = "getDeviceId";
    static constexpr std::string_view GetQDABasics = "getQDABasics";
    static constexpr std::string_view GetQDAProperties = "getQDAProperties";
    static constexpr std::string_view RecordException = "recordException";
};

/// The methods of the plugin-tools object.
struct ToolsMethod
{
    // Takes two texts after the activity.
    static constexpr std::string_view ShowMessageBox = "showMessageBox";
    // DesktopTools returns the bytes as a 64-bit integer.
    static constexpr std::string_view GetFreeDiskSpace = "getFreeDiskSpace";
    // DesktopTools does not answer this one or GetMemoryAvailable; both give a default Value
    // there.
    static constexpr std::string_view GetMemorySize = "getMemorySize";
    static constexpr std::string_view GetMemoryAvailable = "getMemoryAvailable";
    static constexpr std::string_view CopyToClipboard = "copyToClipboard";
    static constexpr std::string_view PasteFromClipboard = "pasteFromClipboard";
    static constexpr std::string_view HasNotchInScreen = "hasNotchInScreen";
    static constexpr std::string_view ShareBySystem = "shareBySystem";
    static constexpr std::string_view RestartApp = "restartApp";
    static constexpr std::string_view CheckAssetsFileExist = "checkAssetsFileExist";
    static constexpr std::string_view CopyAssetsFile = "copyAssetsFile";
    static constexpr std::string_view GetNetState = "getNetState";
    static constexpr std::string_view GetBatteryLevel = "getBatteryLevel";
    static constexpr std::string_view AppIsInstall = "appIsInstall";
    static constexpr std::string_view GetCpuInfo = "getCpuInfo";
};

/// The messages that the Android half sends to the receiver "XQSDKCallback".
struct NativeMessage
{
    // An envelope: "type" tells which account action is answered, and "result" holds the record.
    // One message thus serves login, reset, switch, bind and logout.
    static constexpr std::string_view Passport = "PassportCallback";
    static constexpr std::string_view Products = "ProductsCallback";
    // An envelope like Passport, with a payment type and a payment result.
    static constexpr std::string_view Payment = "PaymentCallback";
    static constexpr std::string_view Exit = "ExitCallback";
    static constexpr std::string_view HistoryOrders = "HistoryOrdersCallback";
    // An object with the event's name under "ev" and its attributes under "attrs". Both keys are
    // required.
    static constexpr std::string_view RUM = "RUMCallback";
    // Carries an order record that goes straight to tracing. No handler slot waits for it.
    static constexpr std::string_view Purchased = "PurchasedCallback";
    // The text is the answer itself and is not parsed as JSON; RecvNotification and DeepLink work
    // alike.
    static constexpr std::string_view PushDeviceToken = "PushDeviceTokenCallback";
    static constexpr std::string_view RecvNotification = "RecvNotificationCallback";
    // A flag, sent as "1" or "0". The spelling is part of the agreed name and has to stay.
    static constexpr std::string_view RegistNotifications = "RegistNotificationsCallback";
    static constexpr std::string_view Invite = "InviteCallback";
    static constexpr std::string_view ShareLink = "ShareLinkCallback";
    static constexpr std::string_view SharePhoto = "SharePhotoCallback";
    static constexpr std::string_view Request = "RequestCallback";
    static constexpr std::string_view Friends = "FriendsCallback";
    static constexpr std::string_view DeepLink = "DeepLinkCallback";
    static constexpr std::string_view WebView = "WebViewCallback";
    static constexpr std::string_view Survey = "SurveyCallback";
    static constexpr std::string_view HasGranted = "HasGrantedCallback";
    static constexpr std::string_view RequestAuthorization = "RequestAuthorizationCallback";
    static constexpr std::string_view Authorized = "AuthorizedCallback";
    // XQSDKCallback accepts this message and ignores it. Without its entry in the table, each one
    // would be logged as an error.
    static constexpr std::string_view Store = "StoreCallback";
};

} // namespace brigade

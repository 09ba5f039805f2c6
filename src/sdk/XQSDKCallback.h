#pragma once

#include "sdk/records/AccountRecords.h"
#include "sdk/records/SocialRecords.h"
#include "sdk/records/StoreRecords.h"

#include <functional>

namespace brigade
{

/// Takes the answer of a request.
template <class Answer>
using SdkHandler = std::function<void(const Answer&)>;

using SdkPassportHandler = std::function<void(XQPassportHandlerType, const XQPassportResult&)>;
using SdkPaymentHandler = std::function<void(XQPaymentHandlerType, const XQPaymentResult&)>;

/// The handlers that wait for answers. A list only grows. A single slot is replaced by the next request of its kind,
/// and no answer empties it.
struct SdkHandlerSlots
{
    std::vector<SdkPassportHandler> PassportHandler;
    SdkHandler<XQProductsResult> ProductsHandler;
    std::vector<SdkPaymentHandler> PaymentHandler;
    std::vector<SdkHandler<XQResult>> ExitHandler;
    SdkHandler<XQOrdersResult> HistoryOrdersHandler;
    std::vector<SdkHandler<std::string>> PushDeviceTokenHandler;
    std::vector<SdkHandler<std::string>> RecvNotificationHandler;
    SdkHandler<bool> RegistNotificationsHandler;
    SdkHandler<XQGameReqResult> InviteHandler;
    SdkHandler<XQResult> ShareLinkHandler;
    SdkHandler<XQResult> SharePhotoHandler;
    SdkHandler<XQGameReqResult> RequestHandler;
    SdkHandler<XQFriendsResult> FriendsHandler;
    std::vector<SdkHandler<std::string>> DeepLinkHandler;
    SdkHandler<XQResult> WebViewHandler;
    SdkHandler<XQResult> SurveyHandler;
    SdkHandler<bool> HasGrantedHandler;
    SdkHandler<bool> RequestAuthorizationHandler;
    SdkHandler<bool> AuthorizedHandler;
};

/// Turns the native side's messages into records and calls their handlers, on the main thread. A message's text is an
/// envelope {"type", "result"}, a record, or plain.
class XQSDKCallback
{
public:
    static inline SdkHandlerSlots Slots;

    /// Handles one message. A text that cannot be read, or a handler's exception, is logged and ends only this message.
    static void Receive(std::string_view method, const std::string& text);

    /// Traces the state of the network as the client comes to the front or leaves it.
    static void OnApplicationFocus(bool hasFocus);

private:
    static void Dispatch(std::string_view method, const std::string& text);
    static void PassportCallback(const std::string& text);
    static void PaymentCallback(const std::string& text);
    static void RUMCallback(const std::string& text);
};

} // namespace brigade

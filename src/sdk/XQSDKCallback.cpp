/*
 * Turns each message from the native side, a method name and a text, into a typed answer and hands
 * it to the handlers in Slots. Receive is the way in and holds back exceptions, while Dispatch
 * finds the receiver by name. Plain answers go through Deliver, which parses the text and calls
 * one slot. Passport and payment messages have receivers of their own, since they also update
 * tracing, monitoring and the order around the call of the handlers. RUM and purchase messages go
 * to tracing alone and touch no slot.
 */
#include "sdk/XQSDKCallback.h"

#include "core/Console.h"
#include "sdk/XQEventHelper.h"
#include "sdk/XQInternal.h"
#include "sdk/XQLog.h"
#include "sdk/XQSDKConfig.h"
#include "sdk/native/NativeNames.h"
#include "sdk/services/XQRUMHelper.h"

#include <fmt/core.h>

#include <map>

namespace brigade
{

namespace
{

/// Slots are taken by value, since a handler may make the next request and so replace itself.
template <class Signature, class... Arguments>
void CallSlot(std::function<Signature> handler, const Arguments&... arguments)
{
    // A slot that nobody has filled is an empty std::function, and calling one would throw
    // std::bad_function_call. The message is then dropped quietly.
    if (handler)
        handler(arguments...);
}

template <class Handler, class... Arguments>
void CallSlot(std::vector<Handler> handlers, const Arguments&... arguments)
{
    // The loop runs over a copy, so a handler that is added during the calls first hears the next
    // message. An exception from one handler ends the loop, and those behind it are not called.
    for (const Handler& handler : handlers)
        CallSlot(handler, arguments...);
}

template <class Answer>
Answer ReadAnswer(const std::string& text)
{
    // The type of the answer picks the reading at compile time: a string stays as it came, a
    // record is parsed from JSON, and what remains is a flag. For a flag only the integer 1 is
    // true: "1" gives true, "0" and "2" give false, and a text without an integer throws.
    if constexpr (std::is_same_v<Answer, std::string>)
        return text;
    else if constexpr (SdkRecord<Answer>)
        return XQKVObject::ModelObject<Answer>(SdkValue::Parse(text));
    else if (const auto number = SdkValue(text).ToInt())
        return *number == 1;
    else
        throw std::invalid_argument("not an integer");
}

/// Handles a message that only carries an answer to its slot.
template <class Answer, auto Slot>
void Deliver(const std::string& text)
{
    // Slot is a pointer to a member, so each instance is a plain function that fits the table in
    // Dispatch. Whether the member is a single handler or a list selects the CallSlot. The text is
    // read first, so an unreadable one reaches no handler.
    CallSlot(XQSDKCallback::Slots.*Slot, ReadAnswer<Answer>(text));
}

const SdkValue& RequiredMember(const SdkValue& message, const std::string& key)
{
    // A message that is no object and one that lacks the key end in the same exception. The result
    // refers into the message, so callers keep that in a variable while they use it.
    const SdkMap* const map = message.As<SdkMap>();
    const SdkValue* const member = map ? map->Find(key) : nullptr;
    if (!member)
        throw std::invalid_argument("not a JSON object with the key " + key);
    return *member;
}

template <class Type, class Result>
std::pair<Type, Result> ReadEnvelope(const std::string& text)
{
    const SdkValue envelope = SdkValue::Parse(text);
    // Both members must be there. An envelope with a type but no result throws before any handler
    // or trace runs.
    return {XQKVObject::ConvertObject<Type>(RequiredMember(envelope, "type")),
            XQKVObject::ModelObject<Result>(RequiredMember(envelope, "result"))};
}

} // namespace

void XQSDKCallback::Receive(std::string_view method, const std::string& text)
{
    try
    {
        Dispatch(method, text);
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, fmt::format("XQSDKCallback.{}: {}", method, error.what()));
    }
}

void XQSDKCallback::Dispatch(std::string_view method, const std::string& text)
{
    using Message = NativeMessage;
    using Slot = SdkHandlerSlots;
    // Built once, on the first message. The keys are views of the constants in NativeNames.h,
    // which live as long as the program, so a lookup copies no text.
    static const std::map<std::string_view, void (*)(const std::string&)> receivers{
        {Message::Passport, PassportCallback},
        {Message::Payment, PaymentCallback},
        {Message::RUM, RUMCallback},
        {Message::Purchased,
         [](const std::string& order) { XQEventHelper::TracePurchased(ReadAnswer<XQOrder>(order)); }},
        {Message::Products, Deliver<XQProductsResult, &Slot::ProductsHandler>},
        {Message::Exit, Deliver<XQResult, &Slot::ExitHandler>},
        {Message::HistoryOrders, Deliver<XQOrdersResult, &Slot::HistoryOrdersHandler>},
        {Message::PushDeviceToken, Deliver<std::string, &Slot::PushDeviceTokenHandler>},
        {Message::RecvNotification, Deliver<std::string, &Slot::RecvNotificationHandler>},
        {Message::RegistNotifications, Deliver<bool, &Slot::RegistNotificationsHandler>},
        {Message::Invite, Deliver<XQGameReqResult, &Slot::InviteHandler>},
        {Message::ShareLink, Deliver<XQResult, &Slot::ShareLinkHandler>},
        {Message::SharePhoto, Deliver<XQResult, &Slot::SharePhotoHandler>},
        {Message::Request, Deliver<XQGameReqResult, &Slot::RequestHandler>},
        {Message::Friends, Deliver<XQFriendsResult, &Slot::FriendsHandler>},
        {Message::DeepLink, Deliver<std::string, &Slot::DeepLinkHandler>},
        {Message::WebView, Deliver<XQResult, &Slot::WebViewHandler>},
        {Message::Survey, Deliver<XQResult, &Slot::SurveyHandler>},
        {Message::HasGranted, Deliver<bool, &Slot::HasGrantedHandler>},
        {Message::RequestAuthorization, Deliver<bool, &Slot::RequestAuthorizationHandler>},
        {Message::Authorized, Deliver<bool, &Slot::AuthorizedHandler>},
        // Meant for the SDK's advertising module, which the client does not have.
        {Message::Store, [](const std::string&) {}}};

    const auto receiver = receivers.find(method);
    // The exception ends in Receive, which logs the unknown name together with this reason.
    if (receiver == receivers.end())
        throw std::invalid_argument("no such method");
    receiver->second(text);
}

void XQSDKCallback::PassportCallback(const std::string& text)
{
    using enum XQPassportHandlerType;
    const auto [type, result] = ReadEnvelope<XQPassportHandlerType, XQPassportResult>(text);
    if (type == Login || type == Reset || type == Switch)
    {
        // This does not depend on the code: a guest who plays under Passport_Success_offline still
        // gives monitoring a client id, though no login is traced. With RUMUID set, the client id
        // is not passed on.
        if (result.User && !XQSDKConfig::RUMUID())
            XQLog::Try([&user = *result.User] { XQRUMHelper::SetClientId(user.ClientId.value_or("")); });
        if (result.Code == XQCode::Success)
        {
            XQEventHelper::TraceLogin();
            if (result.User && result.User->IsNew)
                XQEventHelper::TraceNewUser();
        }
    }
    // Handlers come last and hear every type and code, failures included. By then monitoring
    // already has its client id.
    CallSlot(Slots.PassportHandler, type, result);
}

void XQSDKCallback::PaymentCallback(const std::string& text)
{
    const auto [type, result] = ReadEnvelope<XQPaymentHandlerType, XQPaymentResult>(text);
    // A success that carries no order does not count as paid, so the order may be dereferenced
    // wherever isPaid holds.
    const bool isPaid = result.Code == XQCode::Success && result.Order;
    // Finishing comes before the handlers, so an exception from one of them cannot prevent it.
    if (isPaid)
        XQInternal::Finish(result.Order->OrderId);
    CallSlot(Slots.PaymentHandler, type, result);
    // Other payment types that bring a successful order are finished as well, but only Pay is
    // traced as a payment.
    if (isPaid && type == XQPaymentHandlerType::Pay)
        XQEventHelper::TracePayment(*result.Order);
}

void XQSDKCallback::RUMCallback(const std::string& text)
{
    const SdkValue message = SdkValue::Parse(text);
    // The key "attrs" must exist, but a value that is no object, such as null, counts as an empty
    // set of attributes.
    const SdkMap* const attributes = RequiredMember(message, "attrs").As<SdkMap>();
    XQEventHelper::TraceKPIEvent(RequiredMember(message, "ev").ToText(), attributes ? *attributes : SdkMap());
}

void XQSDKCallback::OnApplicationFocus(bool hasFocus)
{
    XQEventHelper::TraceNetwork(hasFocus ? "fg" : "bg");
}

} // namespace brigade

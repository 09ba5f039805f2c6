/*
 * Takes the plain arguments of game and scripts, such as numbers, JSON texts and joined ids, and
 * turns them into the typed records that XQInternal sends. Passport and payment answers arrive
 * through two dispatchers, installed once, which look up the waiting callback in sFacade. Other
 * requests wrap their callback in a handler, in most cases one that also reports and logs the
 * answer. Products have to be answered before Pay can buy one, because Pay reads them from the
 * table that TakeProducts fills. Shutdown drops all of this state, after which Init can start
 * afresh.
 */
#include "sdk/XQManager.h"

#include "core/Console.h"
#include "platform/device/Device.h"
#include "sdk/XQLog.h"
#include "sdk/services/RTMManager.h"
#include "sdk/services/XQNetwork.h"
#include "sdk/services/XQRTBIHelper.h"

#include <fmt/core.h>

#include <map>

namespace brigade
{

namespace
{

// The state between a request and its answer. Shutdown replaces the whole of it, which also
// destroys the stored callbacks.
struct FacadeState
{
    // Keeps a repeated Init from adding the handlers again. The core appends handlers, so each
    // answer would otherwise be dispatched twice.
    bool hasHandlers = false;
    // One callback for each kind of request. It stays after an answer, so a further answer of that
    // kind calls it again.
    std::map<XQPassportHandlerType, SdkHandler<XQPassportResult>> passportCallbacks;
    // Replaced only by a Pay that finds its product, and kept after the answer.
    SdkHandler<XQPaymentResult> payCallback;
    // A new answer adds products or overwrites those with the same id; the others stay.
    std::map<std::string, XQProduct> products; ///< by id, as last answered
};

FacadeState sFacade;

void LogInfo(const std::string& text)
{
    Console::Write(LogLevel::Info, "[XQSDK] " + text);
}

// A missing message is shown as empty: code 3 without one gives "code = 3 message = ".
std::string CodeAndMessage(const XQResult& result)
{
    return fmt::format("code = {} message = {}", result.Code, result.Message.value_or(""));
}

void LogFailure(const std::string& what, const XQResult& result)
{
    Console::Write(LogLevel::Error, "[XQSDK] " + what + " error: " + CodeAndMessage(result));
}

/// Shows the answer to the observer and logs a failure. True for a success.
bool CheckError(const std::string& key, const XQResult& result)
{
    // The observer is copied before the call, so it may replace or clear ErrorLogTrace while it
    // runs.
    if (const auto observer = XQManager::ErrorLogTrace)
        observer(key, result.Code, result.Message.value_or(""));
    if (result.Code != XQCode::Success)
        LogFailure(key, result);
    return result.Code == XQCode::Success;
}

/// A handler that checks the answer, calls back whatever it is, and logs it when it has a label.
template <class Result>
SdkHandler<Result> Checked(std::string key, SdkHandler<Result> cb, std::string label = {})
{
    // The handler owns its key, callback and label, since the answer may come long after the
    // request has returned. The observer and the failure log come first, then the callback with
    // the full result, and the labelled line last. An exception from the callback therefore skips
    // only that last line.
    return [key = std::move(key), cb = std::move(cb), label = std::move(label)](const Result& result)
    {
        CheckError(key, result);
        if (cb)
            cb(result);
        if (!label.empty())
            LogInfo(label + CodeAndMessage(result));
    };
}

// Logs only the size of the text, since device tokens and links may be private: a token of 12
// bytes appears as "<12 bytes>".
SdkHandler<std::string> ArrivalLog(std::string label)
{
    return [label = std::move(label)](const std::string& text) { LogInfo(label + XQLog::Redact(text)); };
}

template <class Type>
void RequireType(Type type, Type last)
{
    // Accepts the numbers from zero to the last enumerator. With a last value of 3, both -1 and 4
    // throw. An enumerator added after the last one is refused until the dispatcher names it as
    // the new end.
    if (type < Type() || type > last)
        throw std::out_of_range(fmt::format("type is out of range: {}", static_cast<int>(type)));
}

// The dispatchers call a copy of the callback, since it may make the next request.

void DispatchPassport(XQPassportHandlerType type, const XQPassportResult& result)
{
    RequireType(type, XQPassportHandlerType::Bind);
    // The index operator adds an empty callback for a kind that was never requested; the test then
    // skips it.
    if (const auto cb = sFacade.passportCallbacks[type])
        cb(result);
}

void DispatchPayment(XQPaymentHandlerType type, const XQPaymentResult& result)
{
    RequireType(type, XQPaymentHandlerType::Restore);
    // Only answers to a purchase reach the callback. Other valid types pass the range check and
    // are ignored.
    if (const auto cb = sFacade.payCallback; cb && type == XQPaymentHandlerType::Pay)
        cb(result);
}

// Throws for a key that is absent or null, but accepts an empty text. Other values are converted,
// so a level may be given as 7 or "7".
std::string RequiredText(const SdkMap& object, const std::string& key)
{
    const SdkValue* const value = object.Find(key);
    if (!value || value->IsNull())
        throw std::invalid_argument("missing key " + key);
    return value->ToText();
}

void TakeProducts(const XQProductsResult& result, const SdkHandler<std::string>& cb)
{
    // CheckError has already told the observer and logged the failure; this adds a second line
    // under "init". The callback is not called.
    if (!CheckError("LocalizedProducts", result))
        return LogFailure("init", result);
    // A success without a list also ends here with no callback, whereas an empty list gives "[]".
    if (!result.Products)
        return;

    LogInfo(fmt::format("init product list ：{}", result.Products->size()));
    SdkList list;
    for (const XQProduct& product : *result.Products)
    {
        LogInfo("LocalizedProducts productId = " + product.ProductId.value_or(""));
        list.push_back(MakeSdkMap({{"productId", product.ProductId},
                                   {"title", product.Title},
                                   {"description", product.Description},
                                   {"currency", product.Currency},
                                   {"price", product.Price},
                                   {"amount", product.Amount},
                                   {"payload", product.Payload}}));
        // A product without an id is still listed for the callback, but it cannot be stored and so
        // cannot be bought.
        if (product.ProductId)
            sFacade.products[*product.ProductId] = product;
    }
    // Runs after the table is filled, so the callback may call Pay at once.
    if (cb)
        cb(SdkValue(std::move(list)).ToJson());
}

void TakeFriends(const XQFriendsResult& result, const SdkHandler<std::string>& cb)
{
    if (!CheckError("Friends", result))
        return LogFailure("friends", result);

    // Unlike with products, a success without a list still calls back, with an empty array.
    SdkList list;
    if (result.Friends)
        LogInfo(fmt::format("init Friends List :{}", result.Friends->size()));
    for (const XQFriend& person : result.Friends.value_or(std::vector<XQFriend>()))
    {
        LogInfo("Friend OpenId = " + person.OpenId.value_or(""));
        // The id is sent as a number: "123" becomes 123, and a missing one becomes 0. A friend
        // whose id does not convert is logged and left out, and the rest are still delivered.
        if (const auto id = SdkValue(person.OpenId.value_or("0")).ToInt64())
            list.push_back(
                MakeSdkMap({{"openId", *id}, {"nickname", person.Nickname}, {"avatarUrl", person.AvatarUrl}}));
        else
            Console::Write(LogLevel::Error, "[XQSDK] a friend is left out: the OpenId is not an integer");
    }
    if (cb)
        cb(SdkValue(std::move(list)).ToJson());
}

} // namespace

void XQManager::Init(const std::string& apkVersion, const std::string& resVersion)
{
    // The handlers are added before the core starts, so answers that arrive during the start
    // already find them.
    if (!std::exchange(sFacade.hasHandlers, true))
        AddSdkHandler();
    // Replaces the whole record, so any field not named here goes back to its default.
    XQGame::Instance() = {.GameVersion = apkVersion, .ResVersion = resVersion, .Language = "zh-CN"};
    // Sent before the core starts, so the native SDK already has the game's data when it is
    // initialized.
    XQInternal::SetGameInfo(XQGame::Instance());
    XQInternal::Init();
    ClearAllNotifications();
}

void XQManager::AddSdkHandler()
{
    XQInternal::AddPushDeviceTokenHandler(ArrivalLog("push deviceToken = "));
    XQInternal::AddRecvNotificationHandler(ArrivalLog("push notification = "));
    XQInternal::AddDeepLinkHandler(ArrivalLog("DeepLinkHandler result = "));
    XQInternal::AddPaymentHandler(DispatchPayment);
    XQInternal::AddPassportHandler(DispatchPassport);
}

void XQManager::Shutdown()
{
    // Looks for an existing component, and when there is none there is nothing to clear. The same
    // holds for the requests below.
    if (auto* const uploads = SceneManager::FindComponent<XQRTBIHelper>())
        uploads->Clear();
    if (auto* const requests = SceneManager::FindComponent<XQNetwork>())
        requests->Clear();
    RTMManager::Destroy();
    XQGameClient::Shutdown();
    XQInternal::Shutdown();
    XQPlayer::Instance() = {};
    ErrorLogTrace = nullptr;
    // Comes after the core has dropped its handler lists. Resetting hasHandlers then matches those
    // empty lists, and the next Init adds the handlers once.
    sFacade = {};
}

void XQManager::Login(int type, SdkHandler<XQPassportResult> cb)
{
    // Stored before the request, so even an immediate answer finds it. An empty callback is stored
    // too, and silences the one before.
    sFacade.passportCallbacks[XQPassportHandlerType::Login] = std::move(cb);
    XQInternal::Login(XQLoginType(type));
}

void XQManager::ResetAccount(SdkHandler<XQPassportResult> cb)
{
    sFacade.passportCallbacks[XQPassportHandlerType::Reset] = std::move(cb);
    XQInternal::ResetAccount();
}

// The callback is kept apart from those of Login, Reset and Bind, so these requests do not
// displace one another.
void XQManager::SwitchAccount(int type, bool silent, SdkHandler<XQPassportResult> cb)
{
    sFacade.passportCallbacks[XQPassportHandlerType::Switch] = std::move(cb);
    XQInternal::SwitchAccount(XQSocialType(type), silent);
}

void XQManager::BindAccount(int type, bool silent, SdkHandler<XQPassportResult> cb)
{
    sFacade.passportCallbacks[XQPassportHandlerType::Bind] = std::move(cb);
    XQInternal::BindAccount(XQSocialType(type), silent);
}

void XQManager::EnterGame(std::string_view json)
{
    if (const auto role = SdkValue::ParseMap(json))
    {
        // Filled as a local copy and stored only when all six keys are found. If one is missing,
        // the exception leaves the last role as it was.
        XQPlayer player;
        player.PlayerId = RequiredText(*role, "PlayerId");
        player.PlayerName = RequiredText(*role, "PlayerName");
        player.ServerId = RequiredText(*role, "ServerId");
        player.Level = RequiredText(*role, "Level");
        player.VipLevel = RequiredText(*role, "VipLevel");
        player.CreateTime = RequiredText(*role, "CreateTime");
        XQPlayer::Instance() = std::move(player);
    }
    XQInternal::EnterGame(XQPlayer::Instance());
}

void XQManager::TraceEvent(XQEventType type, const std::string& key, SdkMap& payload)
{
    // Written into the caller's own map, where it remains after the call.
    if (type == XQEventType::RUM)
        payload["msg_type"] = key;
    XQLog::Try([&] { XQInternal::TraceEvent(type, key, payload); });
}

void XQManager::TraceRTBIEvent(const std::string& tag, bool gzip, const SdkMap& payload, SdkHandler<XQResult> handler)
{
    // Instance is called inside the guarded part, so a failure to get the helper is logged like a
    // failure of the upload.
    XQLog::Try([&] { XQRTBIHelper::Instance()->TraceEvent(tag, gzip, payload, std::move(handler)); });
}

void XQManager::SetCrashlyticsProperties(const std::string& key, const std::string& value)
{
    XQInternal::SetCrashlyticsProperties(MakeSdkMap({{key, value}}));
}

void XQManager::ShowWebView(const std::string& url, bool hidden, const std::string& color, SdkHandler<XQResult> cb)
{
    XQInternal::ShowWebView(url, hidden, color, Checked("ShowWebView", std::move(cb)));
}

void XQManager::ShowSurveyMonkey(const std::string& hash, std::string_view json, SdkHandler<XQResult> cb)
{
    // A text that ParseMap does not accept opens the survey without a payload.
    XQInternal::ShowSurvey(hash, SdkValue::ParseMap(json), Checked("ShowSurveyMonkey", std::move(cb)));
}

void XQManager::LocalizedProducts(std::string_view bundleIdList, SdkHandler<std::string> cb)
{
    // Starts with one empty id, and each '|' begins another: "a|b" gives a and b, "a||b" gives an
    // empty id between them, and an empty text gives a single empty id.
    std::vector<std::string> ids(1);
    for (const char letter : bundleIdList)
    {
        if (letter == '|')
            ids.emplace_back();
        else
            ids.back() += letter;
    }
    XQInternal::LocalizedProducts(ids,
                                  [cb = std::move(cb)](const XQProductsResult& result) { TakeProducts(result, cb); });
}

void XQManager::Pay(const std::string& productId, const std::string& payload, SdkHandler<XQPaymentResult> cb)
{
    if (sFacade.products.empty())
    {
        // Answers at once, without a native call and without telling the observer. The callback of
        // an earlier purchase stays in place.
        if (cb)
            cb({{.Code = NoProducts}});
        return;
    }

    const auto found = sFacade.products.find(productId);
    if (found == sFacade.products.end())
        throw std::out_of_range("unknown product " + productId);
    // Set only after the product is found, so an unknown id throws without displacing the earlier
    // callback.
    sFacade.payCallback = std::move(cb);
    // The payload is written into the stored product, where it stays until the next Pay or product
    // answer overwrites it.
    found->second.Payload = payload;
    XQInternal::Pay(found->second);
}

void XQManager::HistoryOrders(XQOrderType type, SdkHandler<XQOrdersResult> handler)
{
    // Passed on as it is: the observer does not hear of these answers, and nothing is logged here.
    XQInternal::HistoryOrders(type, std::move(handler));
}

void XQManager::SharePhoto(XQSocialType type, std::optional<AndroidObject::Bytes> image, const std::string& caption,
                           SdkHandler<XQResult> cb)
{
    const XQPhotoContent content{
        .Caption = caption, .ImageData = std::move(image), .DialogMode = XQShareDialogMode::Native};
    XQInternal::SharePhoto(type, content, Checked("SharePhoto", std::move(cb)));
}

void XQManager::Friends(int type, SdkHandler<std::string> cb)
{
    XQInternal::Friends(XQSocialType(type),
                        [cb = std::move(cb)](const XQFriendsResult& result) { TakeFriends(result, cb); });
}

void XQManager::Request(int type, std::string_view json, SdkHandler<XQGameReqResult> cb)
{
    const auto object = SdkValue::ParseMap(json);
    // The callback is not called in this case.
    if (!object)
        return;
    // Read as text and then converted, so both 2 and "2" are accepted.
    const auto filter = SdkValue(RequiredText(*object, "FilterType")).ToInt();
    if (!filter)
        throw std::invalid_argument("FilterType is not an integer");

    const XQRequestContent content{.Title = RequiredText(*object, "Title"),
                                   .Message = RequiredText(*object, "Message"),
                                   .Data = RequiredText(*object, "Data"),
                                   .FilterType = XQSocialFilterType(*filter)};
    XQInternal::Request(XQSocialType(type), content, Checked("Request", std::move(cb), "request result: "));
}

void XQManager::Invite(int type, std::string_view json, SdkHandler<XQGameReqResult> cb)
{
    const auto object = SdkValue::ParseMap(json);
    if (!object)
        return;
    // Both texts are checked before the core is called, so an exception leaves the handler of an
    // earlier invitation in its slot.
    const XQInviteContent content{.Title = RequiredText(*object, "Title"), .Message = RequiredText(*object, "Message")};
    XQInternal::Invite(XQSocialType(type), content, Checked("Invite", std::move(cb), "invite result: "));
}

std::string XQManager::GetDeviceId()
{
    // The engine's id is used only when the SDK gives no text at all; an empty text from the SDK
    // is returned as it is.
    return XQInternal::DeviceId().value_or(Device::Current().uniqueId);
}

} // namespace brigade

/*
 * Drives the SDK's requests against a recorded Android half and checks both directions: the text
 * of the call that a request makes, and the callback that an answer reaches. Requests enter
 * through XQManager, XQInternal and NativePluginTools and are read back from the bridge or the
 * tools. Answers are posted to SdkInbox and delivered by Run, and callbacks made by Note turn them
 * into lines of text to compare. A payment needs the product list first, which StockTheStore
 * delivers. The last tests feed in refused, failing and malformed input and check that later
 * messages still arrive.
 */
#include "sdk/native/SdkInbox.h"
#include "support/RecordingSdk.h"

#include <random>

namespace brigade
{

namespace
{

using testing::ElementsAre;
using testing::HasSubstr;
using testing::StartsWith;

class Requests : public RecordingSdkTest
{
protected:
    /// Delivers a message of the Android half.
    static void Answer(std::string_view method, std::string text)
    {
        SdkInbox::Post(method, std::move(text));
        // Posting alone calls no callback; Run gives the message its turn, so a test may look at
        // the answers as soon as this returns.
        Run();
    }

    /// A callback that notes its answer as JSON.
    template <class Result>
    SdkHandler<Result> Note(std::string label = {})
    {
        // The callback keeps a pointer to the fixture and its own copy of the label, so it must
        // not be called once the test is over.
        return [this, label](const Result& result)
        {
            // Records are written as JSON objects, while plain results go through SdkValue, which
            // is why a true flag is expected as "True" with a capital letter.
            if constexpr (SdkRecord<Result>)
                answers.push_back(label + XQKVObject::ToJSON(result));
            else
                answers.push_back(label + SdkValue(result).ToText());
        };
    }

    // Puts the product gem at 4.99 into the list from which Pay takes the amount. It leaves a
    // localizedProducts call in the bridge's record, so a test that compares whole records has to
    // clear them afterwards.
    void StockTheStore()
    {
        XQManager::LocalizedProducts("gem", {});
        Answer("ProductsCallback", R"({"products":[{"productId":"gem","amount":4.99}]})");
    }

    // In the order in which the callbacks ran; a callback that runs twice leaves two lines.
    Lines answers;
};

TEST_F(Requests, InitStartsEverythingInOrderAndOnlyOnce)
{
    // An event before Init is only logged. The list of requests below begins with setGameInfo, so
    // this one was neither sent nor kept for later.
    SdkMap early;
    XQManager::TraceEvent(XQEventType::FIR, "early", early);
    EXPECT_TRUE(Logged("Trace event must after initialized SDK"));

    XQManager::Init("1.2", "34");
    // ElementsAre fixes the number and the order of the calls: the game's versions go out before
    // the native SDK starts, and events follow after it. StartsWith leaves open the parts that
    // depend on the device.
    EXPECT_THAT(bridge->TakeRequests(),
                ElementsAre(R"(setGameInfo('{"gameVersion":"1.2","resVersion":"34","language":"zh-CN"}'))",
                            "initNativeSDK()", StartsWith(R"(traceEvent(6, 'qda', '{"device":{"gdid":)"),
                            StartsWith(R"(traceEvent(6, 'qda', '{"point":"start","status":")"),
                            "clearAllNotifications()"));
    EXPECT_THAT(monitoring, ElementsAre("create 9 t", "connect u", HasSubstr(R"("msg_type":"launch")"),
                                        HasSubstr(R"("msg_type":"network")")));

    // After this further start, one login answer must still give one line and not two.
    Start();
    XQManager::Login(1, Note<XQPassportResult>());
    Answer("PassportCallback", R"({"type":0,"result":{}})");
    EXPECT_EQ(answers.size(), 1u);
}

TEST_F(Requests, EachMakesItsAndroidCall)
{
    Start();
    StockTheStore();
    // Each case below compares the whole record, so the calls made by the preparation have to go
    // first.
    bridge->calls.clear();
    using enum XQSocialType;
    // 9007199254740993 is 2^53 + 1, which a double would round to 9007199254740992, so the digits
    // show that whole numbers stay whole. The key z stands before a to show that the order of
    // insertion is kept and not sorted.
    SdkMap payload = MakeSdkMap({{"z", 9007199254740993}, {"a", ""}});
    // Pairs a request with the one call that it must make. An empty text means that nothing may be
    // sent, as for Restore, for a Request whose text is no object, and for asking for the tracking
    // permission.
    const std::pair<std::function<void()>, std::string> cases[] = {
        {[] { XQInternal::Exit(); }, "exit()"},
        {[] { XQManager::Login(13, {}); }, "login(13)"},
        {[] { XQInternal::Login(std::string("d")); }, "login('d')"},
        {[] { XQInternal::Logout(); }, "logout()"},
        {[] { XQManager::ResetAccount({}); }, "resetAccount()"},
        {[] { XQInternal::ResetAccount("c"); }, "resetAccount('c')"},
        {[] { XQManager::SwitchAccount(10, true, {}); }, "switchAccount(10, true)"},
        {[] { XQManager::BindAccount(15, false, {}); }, "bindAccount(15, false)"},
        {[] { XQManager::UpdateBindAccount(14); }, "updateBind(14)"},
        {[]
         {
             // The id is the largest unsigned 64-bit number, too large for a signed one and for
             // the exact range of a double. The call carries it as text with all its digits, and
             // the other numbers become text as well: level 3 is sent as "3".
             XQManager::EnterGame(
                 R"({"PlayerId":18446744073709551615,"PlayerName":"","ServerId":"s","Level":3,"VipLevel":0,"CreateTime":5})");
         },
         R"(enterGame('{"playerId":"18446744073709551615","playerName":"","serverId":"s","level":"3","vipLevel":"0","createTime":"5"}'))"},
        {[] { XQInternal::OfflineUser(); }, "getOfflineUser()"},
        {[] { XQInternal::CurrentQvId(); }, "getCurrentUserId()"},
        {[] { XQInternal::CurrentClientId(); }, "getCurrentClientId()"},
        {[] { XQManager::IsBound(10); }, "isBound(10)"},
        {[] { XQManager::IsConnected(13); }, "isConnected(13)"},
        {[] { XQManager::Disconnect(16); }, "disconnect(16)"},
        {[] { XQManager::LocalizedProducts("a||b", {}); }, R"(localizedProducts('["a","","b"]'))"},
        {[] { XQManager::Pay("gem", "p", {}); }, R"(pay('{"productId":"gem","amount":4.99,"payload":"p"}'))"},
        {[] { XQManager::Restore(); }, ""},
        {[] { XQManager::HistoryOrders(XQOrderType::AutoRenewable, {}); }, "historyOrders(2)"},
        {[&] { XQManager::TraceEvent(XQEventType(7), "e", payload); },
         R"(traceEvent(7, 'e', '{"z":9007199254740993,"a":""}'))"},
        {[] { XQManager::TraceCompleteTutorial(); }, "traceCompleteTutorial()"},
        {[] {
             // User properties are sent as text, so 5 becomes "5", whereas the event payload above
             // keeps its number a number.
             XQManager::SetUserProperties(MakeSdkMap({{"k", "v"}, {"level", 5}}));
         },
         R"(setUserProperties('{"k":"v","level":"5"}'))"},
        {[] { XQManager::SetSessionTimeout(5); }, "setSessionTimeoutDuration(5L)"},
        {[] { XQManager::SetTracerUserId("42"); }, "setCrashlyticsUserId('42')"},
        {[] { XQManager::SetCrashlyticsProperties("k", "v"); }, R"(setCrashlyticsCustomKey('{"k":"v"}'))"},
        {[] { XQManager::RegistNotifications({}); }, "openNotificationSetting()"},
        {[] { XQManager::ClearAllNotifications(); }, "clearAllNotifications()"},
        {[] { XQManager::CancelAllNotifications(); }, "cancelAllNotifications()"},
        {[] { XQManager::SendLocalNotification({.Title = "t", .Delay = 3}); },
         R"(displayLocalNotification('{"title":"t","delay":3,"style":0}'))"},
        {[] { XQInternal::PushDeviceAttrs(); }, "getPushDeviceTokenMessage()"},
        {[] { XQManager::Invite(10, R"({"Title":"t","Message":"m"})", {}); },
         R"(invite(10, '{"title":"t","message":"m"}'))"},
        {[] { XQInternal::ShareLink(YT, {.LinkUrl = "l"}, {}); }, R"(shareLink(18, '{"linkUrl":"l","dialogMode":0}'))"},
        {[] {
             // The bytes travel twice, as a list of numbers in the JSON and as an array with its
             // length. 255 shows that they count as unsigned. A photo without bytes leaves
             // imageData out and passes null and 0.
             XQManager::SharePhoto(FB, AndroidObject::Bytes{1, 255}, "c", {});
         },
         R"(sharePhoto(10, '{"caption":"c","imageData":[1,255],"dialogMode":1}', bytes[2], 2))"},
        {[] { XQManager::SharePhoto(FB, {}, "c", {}); },
         R"(sharePhoto(10, '{"caption":"c","dialogMode":1}', null, 0))"},
        {[] { XQManager::Request(10, R"({"Title":"t","Message":"m","Data":1,"FilterType":"2"})", {}); },
         R"(request(10, '{"title":"t","message":"m","data":"1","filterType":2}'))"},
        {[] { XQManager::Request(10, "[]", {}); }, ""},
        {[] { XQManager::Friends(10, {}); }, "friends(10)"},
        {[] { XQManager::ShowCommunity(19); }, "showCommunity(19)"},
        {[] { XQManager::IsInstalled(17); }, "isPackageInstalled(17)"},
        {[] { XQManager::StoreReview(); }, "storeReview()"},
        {[] { XQManager::ShowWebView("u", true, "c", {}); }, "showWebView('u', true, 'c')"},
        {[] { XQManager::ShowSurveyMonkey("h", R"({"a":1})", {}); }, R"(showSurvey('h', '{"a":1}'))"},
        {[] { XQManager::ShowSurveyMonkey("h", "", {}); }, "showSurvey('h', null)"},
        {[] { XQManager::HasGranted(XQGrantType::Notification, {}); }, "hasGranted(0)"},
        {[] { XQInternal::Authorized(XQAuthorizationType::Tracking, {}); }, "hasGranted(1)"},
        {[] { XQInternal::RequestAuthorization(XQAuthorizationType::Notification, {}); }, "openNotificationSetting()"},
        {[] { XQInternal::RequestAuthorization(XQAuthorizationType::Tracking, {}); }, ""},
        {[] { XQInternal::Version(); }, "getSDKVersion()"},
        {[] { XQInternal::AppVersion(); }, "getAppVersion()"},
        {[] { XQInternal::KPIAttrs(); }, "getKPIAttrs()"},
        {[] { XQManager::GetDeviceId(); }, "getDeviceId()"},
        {[] { XQManager::GetQDABasics(); }, "getQDABasics()"},
        {[] { XQManager::GetQDAProperties(); }, "getQDAProperties()"}};
    for (const auto& [request, call] : cases)
    {
        request();
        // This lookup can come along with a request and is not what a case is about, so it is
        // taken out before the comparison.
        std::erase(bridge->calls, "getConfigAttrs()");
        // The exchange empties the record for the next case. An empty expectation must become an
        // empty list, since Lines{call} would be a list holding one empty line.
        EXPECT_EQ(std::exchange(bridge->calls, {}), call.empty() ? Lines() : Lines{call});
    }
}

TEST_F(Requests, ThePluginToolsMakeTheirCalls)
{
    // The values are the tools' raw answers, which the getters still have to read: "57%" becomes
    // 57, and the processor's name loses one of its two leading spaces.
    tools->answers = {
        {"getBatteryLevel", "57%"}, {"getCpuInfo", "  arm"}, {"hasNotchInScreen", true}, {"pasteFromClipboard", "x"}};
    XQManager::ShowDialog("t", "m");
    XQManager::CopyPasteboard("c");
    EXPECT_EQ(XQManager::PastePasteboard(), "x");
    EXPECT_TRUE(NativePluginTools::StatusBarHidden(true));
    NativePluginTools::SystemShare("\"", "u", {});
    // A copy without a target makes no call; the list below holds only the second copy.
    NativePluginTools::CopyAssetsFile("a", "");
    NativePluginTools::CopyAssetsFile("a", "b");
    EXPECT_THAT(tools->calls, ElementsAre("showMessageBox(activity, 't', 'm')", "copyToClipboard(activity, 'c')",
                                          "pasteFromClipboard(activity)", "hasNotchInScreen(activity)",
                                          R"(shareBySystem(activity, '{"text":"\"","url":"u"}', null, 0))",
                                          "copyAssetsFile(activity, 'a', 'b')"));
    EXPECT_EQ(NativePluginTools::GetBatteryLevel(), 57);
    EXPECT_EQ(NativePluginTools::GetCPUInfo(), " arm");
    // With no answer to read, the battery counts as full. The MD5 value is the well-known digest
    // of "abc".
    tools->answers.clear();
    EXPECT_EQ(NativePluginTools::GetBatteryLevel(), 100);
    EXPECT_EQ(NativePluginTools::MD5("abc"), "900150983cd24fb0d6963f7d28e17f72");
}

TEST_F(Requests, EachAnswerReachesItsCallbackAndNoOther)
{
    Start();
    StockTheStore();
    // Of two logins the later callback replaces the earlier one, so no expected line begins with
    // "stale ".
    XQManager::Login(1, Note<XQPassportResult>("stale "));
    XQManager::Login(1, Note<XQPassportResult>("login "));
    XQManager::ResetAccount(Note<XQPassportResult>("reset "));
    XQManager::SwitchAccount(10, false, Note<XQPassportResult>("switch "));
    XQManager::BindAccount(10, false, Note<XQPassportResult>("bind "));
    XQManager::Pay("gem", "", Note<XQPaymentResult>("pay "));
    // With a product list present, an unknown product throws before the callback is exchanged: the
    // payment answer below still has to reach the one labelled "pay ".
    EXPECT_THROW(XQManager::Pay("no such", "", Note<XQPaymentResult>("stale ")), std::out_of_range);
    XQManager::LocalizedProducts("", Note<std::string>("products "));
    XQManager::HistoryOrders({}, Note<XQOrdersResult>("orders "));
    XQManager::RegistNotifications(Note<bool>("regist "));
    XQManager::HasGranted({}, Note<bool>("granted "));
    // HasGranted and Authorized both end in a hasGranted call on Android, but their answers come
    // under different names and must not be mixed up.
    XQInternal::Authorized({}, Note<bool>("authorized "));
    XQInternal::RequestAuthorization({}, Note<bool>("asked "));
    XQManager::Invite(10, R"({"Title":"","Message":""})", Note<XQGameReqResult>("invite "));
    XQManager::Request(10, R"({"Title":"","Message":"","Data":"","FilterType":0})", Note<XQGameReqResult>("request "));
    XQInternal::ShareLink({}, {}, Note<XQResult>("link "));
    XQManager::SharePhoto({}, {}, "", Note<XQResult>("photo "));
    XQManager::Friends(10, Note<std::string>("friends "));
    XQManager::ShowWebView("", false, "", Note<XQResult>("web "));
    XQManager::ShowSurveyMonkey("", "", Note<XQResult>("survey "));
    XQInternal::AddExitHandler(Note<XQResult>("exit "));
    XQInternal::AddPushDeviceTokenHandler(Note<std::string>("token "));
    XQInternal::AddRecvNotificationHandler(Note<std::string>("note "));
    XQInternal::AddDeepLinkHandler(Note<std::string>("deep "));

    // Holds the message's name without its ending, its text and the expected line, empty where no
    // callback may run. A passport type may be a name, a number or a number as text: "1" answers
    // the reset, 2 the switch. Keys match in any case and the first of several wins, so "Code":"3"
    // beats "CODE":4. An unknown social name becomes 0, 2.5 is cut to 2, and a code that is no
    // number becomes 0. A friend whose openId is not a number is left out.
    const std::array<const char*, 3> cases[] = {
        {"Passport",
         R"({"type":"Login","result":{"Code":"3","user":{"qvId":42,"createTime":9007199254740993,"facebook":{"type":"FB"}},"CODE":4}})",
         R"(login {"user":{"qvId":"42","createTime":9007199254740993,"isNew":false,"facebook":{"type":10}},"code":3})"},
        {"Passport", R"({"type":"Login","result":{"user":{"facebook":{"type":"NEWER"}}}})",
         R"(login {"user":{"createTime":0,"isNew":false,"facebook":{"type":0}},"code":0})"},
        {"Passport", R"({"type":"1","result":null})", R"(reset {"code":0})"},
        {"Passport", R"({"type":2,"result":{"code":"x","message":true}})", R"(switch {"code":0,"message":"True"})"},
        {"Passport", R"({"type":"Bind","result":{"code":2.5}})", R"(bind {"code":2})"},
        {"Passport", R"({"type":"Logout","result":{}})", ""},
        {"Payment", R"({"type":"Pay","result":{}})", R"(pay {"code":0})"},
        {"Payment", R"({"type":"Restore","result":{}})", ""},
        {"Products", R"({"products":[{"productId":"a","price":"$1","amount":1.5}]})",
         R"(products [{"productId":"a","title":null,"description":null,"currency":null,"price":"$1","amount":1.5,"payload":null}])"},
        {"Products", R"({"code":5,"products":[]})", ""},
        {"HistoryOrders", R"({"orders":[{"orderId":"o"}]})",
         R"(orders {"orders":[{"orderId":"o","amount":0}],"code":0})"},
        {"RegistNotifications", "1", "regist True"},
        {"HasGranted", "2", "granted False"},
        {"HasGranted", "yes", ""},
        {"Authorized", "1", "authorized True"},
        {"RequestAuthorization", "0", "asked False"},
        {"Invite", R"({"requestId":"r","recipients":["a"]})",
         R"(invite {"requestId":"r","recipients":["a"],"code":0})"},
        {"Request", R"({"code":1})", R"(request {"code":1})"},
        {"ShareLink", "no JSON", R"(link {"code":0})"},
        {"SharePhoto", R"({"code":41002})", R"(photo {"code":41002})"},
        {"Friends", R"({"friends":[{"openId":"text"},{"openId":"9007199254740993","nickname":"n"}]})",
         R"(friends [{"openId":9007199254740993,"nickname":"n","avatarUrl":null}])"},
        {"Friends", "{}", "friends []"},
        {"Friends", R"({"code":1})", ""},
        {"WebView", "{}", R"(web {"code":0})"},
        {"Survey", "{}", R"(survey {"code":0})"},
        {"Exit", "{}", R"(exit {"code":0})"},
        {"PushDeviceToken", "SECRET", "token SECRET"},
        {"RecvNotification", "SECRET", "note SECRET"},
        {"DeepLink", "SECRET", "deep SECRET"},
        {"Store", "x", ""}};
    for (const auto& [method, text, expected] : cases)
    {
        // The callbacks stay registered between cases: the login and friends ones answer twice.
        // The silence after a friends message with code 1 therefore comes from the code and not
        // from a callback that was used up.
        Answer(method + std::string("Callback"), text);
        // The first character tells whether a line is expected at all. The exchange empties the
        // answers, so a stray line is blamed on the message that caused it.
        EXPECT_EQ(std::exchange(answers, {}), *expected ? Lines{expected} : Lines()) << method << text;
    }
    // Device tokens, notifications and deep links reach their callbacks in full, but their text
    // must stay out of the log.
    EXPECT_FALSE(Logged("SECRET"));
}

TEST_F(Requests, ACallbackMayRepeatItsRequestAtThePriceOfToday)
{
    Start();
    StockTheStore();
    // A newer list replaces the price, so the payment made from the callback has to say 5.99 and
    // not 4.99.
    Answer("ProductsCallback", R"({"products":[{"productId":"gem","amount":5.99}]})");
    // A hundred characters do not fit into the string object itself, so they live on the heap and
    // go away with the callback that owns them.
    const std::string owned(100, 'x');
    XQManager::ShowWebView("", false, "",
                           [owned](const XQResult&)
                           {
                               // Registers a new callback in the place of the running one. If that
                               // destroyed the running one at once, the next line would read a
                               // string already freed, so the SDK must keep a callback alive until
                               // it returns.
                               XQManager::ShowWebView("", false, "", {});
                               XQManager::Pay("gem", owned, {});
                           });
    bridge->calls.clear();
    Answer("WebViewCallback", "{}");
    // The payment is the last request made. Doubled braces are fmt's way to write single ones.
    EXPECT_EQ(bridge->TakeRequests().back(),
              fmt::format(R"(pay('{{"productId":"gem","amount":5.99,"payload":"{}"}}'))", owned));
}

TEST_F(Requests, RefusalsSendNothingAndChangeNothing)
{
    Start();
    // The store has not been stocked here. Without a list the payment is answered at once with
    // 56666, before any Run, while a product missing from a list throws.
    XQManager::Pay("gem", "", Note<XQPaymentResult>());
    EXPECT_THAT(answers, ElementsAre(R"({"code":56666})"));
    // Missing or null fields and a filter that is not a number throw to the caller. The text "2"
    // passes as a filter in the table above, "all" does not.
    EXPECT_THROW(XQManager::EnterGame(R"({"PlayerId":1,"PlayerName":null})"), std::invalid_argument);
    EXPECT_THROW(XQManager::Request(10, R"({"Title":"","Message":"","Data":"","FilterType":"all"})", {}),
                 std::invalid_argument);
    // Text that is no object is no error here and sends an empty one. As the only request in the
    // list, it also proves that the refused calls before it sent nothing.
    XQManager::EnterGame("no object");
    EXPECT_THAT(bridge->TakeRequests(), ElementsAre("enterGame('{}')"));
}

TEST_F(Requests, TheObserverHearsOfEveryCheckedAnswerAndTheLogOfFailures)
{
    Start();
    // The observer gets the name of the request, not that of the message, and it is told of
    // successes too: "ShowWebView 0 " ends in a space because the message is empty.
    XQManager::ErrorLogTrace = [&](const std::string& key, int code, const std::string& message)
    { answers.push_back(fmt::format("{} {} {}", key, code, message)); };
    XQManager::ShowWebView("", false, "", {});
    Answer("WebViewCallback", "{}");
    // Looked at between the two answers, because only the second has a failing code and may leave
    // an error in the log.
    EXPECT_FALSE(log.Has(LogLevel::Error, ""));
    Answer("WebViewCallback", R"({"code":3,"message":"m"})");
    EXPECT_THAT(answers, ElementsAre("ShowWebView 0 ", "ShowWebView 3 m"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "[XQSDK] ShowWebView error: code = 3 message = m"));
}

TEST_F(Requests, HostileMessagesCrashNothingAndBlockNothing)
{
    Start();
    // The exception has to be caught around the callback itself. If it escaped into the delivery,
    // the log would show "A posted action failed", which the last line forbids.
    XQManager::Login(1, [](const XQPassportResult&) { throw std::runtime_error("a callback fails"); });
    XQManager::ShowWebView("", false, "", Note<XQResult>());
    // Each text strains another step of the reading. The 300000 brackets would exhaust the stack
    // of a parser that recurses without limit, 1e999 exceeds a double, and 1e300 fits a double but
    // no integer. The text of two bytes is given its length because it starts with a zero byte, at
    // which a plain literal would end; 0xff is never valid in UTF-8.
    Lines texts{"",
                "null",
                "[]",
                "{",
                std::string(300000, '['),
                std::string("\0\xff", 2),
                R"({"type":"Nobody","result":{}})",
                R"({"type":-7,"result":{}})",
                R"({"type":[],"result":[]})",
                R"({"":1})",
                R"({"code":1e999})",
                R"({"code":1e300,"amount":1e300})",
                R"({"message":{}})",
                R"({"products":[1,null,[]],"friends":{},"orders":"x"})",
                R"({"ev":{},"attrs":3})"};

    // And good ones with a few bytes changed.
    std::minstd_rand random(1);
    // The generator's sequence is fixed by the C++ standard for a given seed, so a failing text
    // comes again in the next run. The remainder of i by 3 is the number of bytes to change: texts
    // 0, 3 and 6 stay whole, 1 has one change and 2 has two.
    for (int i = 0; i < 300; ++i)
    {
        std::string text =
            R"({"type":0,"ev":"e","attrs":{"a":[1]},"result":{"code":0,"user":{"isNew":true,"siwa":{"type":16}},"order":{"amount":1}},"products":[{"productId":"a"}]})";
        // Picks one of eleven characters that mean something in JSON, so changes tend to hit its
        // structure; the literal's closing zero is out of reach. A change may also write the byte
        // that was already there.
        for (int k = i % 3; k > 0; --k)
            text[random() % text.size()] = "{}[]\":,0-e\\"[random() % 11];
        texts.push_back(text);
    }
    // Gives 315 texts for ten names, one of which nobody handles. They are only posted here and
    // run when the next Answer delivers its own message.
    for (const std::string& text : texts)
        for (const char* method : {"Passport", "Payment", "Products", "HistoryOrders", "Friends", "Invite", "Purchased",
                                   "RUM", "HasGranted", "NoSuch"})
            SdkInbox::Post(method + std::string("Callback"), text);
    // WebView is not among the names above, so the single line can only come from this message,
    // which was posted last. It proves that none of the others held up the delivery.
    Answer("WebViewCallback", "{}");
    EXPECT_EQ(answers.size(), 1u);
    EXPECT_FALSE(Logged("A posted action failed"));
}

} // namespace

} // namespace brigade

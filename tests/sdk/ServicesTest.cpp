/*
 * Checks what the SDK's services do with answers, events and errors: analytics and monitoring,
 * configuration, error reports, customer service, chat, and the accounts of the desktop. The
 * Services tests hand messages straight to XQSDKCallback::Receive or call a service, then compare
 * what the bridge, the monitoring client or a plugged-in service recorded. The Desktop tests run
 * the SDK without the recorded bridge and wait a frame for answers. The SDK's state is shared by
 * the whole process, so a test that starts it repeatedly shuts it down in between, and a
 * configuration has to be set before the start that reads it.
 */
#include "framework/ports/ConfigValues.h"
#include "platform/input/Lifecycle.h"
#include "platform/io/Files.h"
#include "platform/io/FolderLock.h"
#include "sdk/XQConfigServer.h"
#include "sdk/XQSDKConfig.h"
#include "sdk/native/SdkInbox.h"
#include "sdk/ports/CustomerService.h"
#include "sdk/services/RTMManager.h"
#include "sdk/services/XQExceptionHelper.h"
#include "support/RecordingSdk.h"

#include <filesystem>
#include <semaphore>
#include <thread>

namespace brigade
{

namespace
{

using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;

class Services : public RecordingSdkTest
{
};

TEST_F(Services, ALoginIsTracedToAnalyticsWithoutTheKpiAttributesAndToMonitoringWithThem)
{
    Start();
    bridge->answers["getKPIAttrs"] = R"({"k":1})";
    bridge->answers["getCurrentClientId"] = "c";
    // A bind leaves the monitoring user alone, while a switch sets it even with a failing code.
    // Neither counts as a login, so both traces expected below come from the third message.
    XQSDKCallback::Receive("PassportCallback", R"({"type":"Bind","result":{"user":{"clientId":"b"}}})");
    XQSDKCallback::Receive("PassportCallback", R"({"type":"Switch","result":{"code":1,"user":{"clientId":"s"}}})");
    EXPECT_THAT(std::exchange(monitoring, {}), ElementsAre("user s"));
    XQSDKCallback::Receive("PassportCallback", R"({"type":"Login","result":{"user":{"clientId":"c","isNew":true}}})");
    EXPECT_THAT(bridge->TakeRequests(), ElementsAre(R"(traceEvent(6, 'qda', '{"msg_type":"login"}'))",
                                                    R"(traceEvent(6, 'qda', '{"msg_type":"new_user"}'))"));
    // isNew adds a second event to the login. The key k from getKPIAttrs appears only here; the
    // lines for analytics above must match exactly and do not have it.
    EXPECT_THAT(
        monitoring,
        ElementsAre(
            "user c",
            R"(kpi {"msg_type":"login","k":1,"app_id":"7","sdk_version":"","device_id":"","client_uuid":"c","qvid":"","rum_version":"r1"})",
            HasSubstr("new_user")));
}

TEST_F(Services, EventsTakeTheRoadOfTheirChannel)
{
    Configure(R"({"RUM":{"appId_debug":1,"token_debug":"t"},"Adjust":{"iaa_is":"tok"}})");
    Start();
    SdkMap ad, battle;
    // This event is sent under the token configured as iaa_is, so 'tok' stands where the event's
    // name would be, and the name moves into the payload.
    XQManager::TraceEvent(XQEventType::ISADJ, "iaa_imps", ad);
    // A restored purchase must not count as a payment. The list has one payment event, that of
    // order "o", and fields that the order lacks are filled with empty text.
    XQSDKCallback::Receive("PaymentCallback", R"({"type":"Restore","result":{"order":{}}})");
    XQSDKCallback::Receive("PaymentCallback", R"({"type":"Pay","result":{"order":{"amount":4.99,"orderId":"o"}}})");
    XQSDKCallback::Receive("PurchasedCallback", "{}");
    Lifecycle::SetPaused(true);
    Lifecycle::SetPaused(false);
    EXPECT_THAT(
        bridge->TakeRequests(),
        ElementsAre(
            R"(traceEvent(3, 'tok', '{"msg_type":"iaa_imps"}'))",
            EndsWith(
                R"({"currency":"","amount":4.99,"transaction_id":"","payment_processor":"googleplay","iap_product_id":"","order_id":"o","action":"success","msg_type":"payment"}'))"),
            HasSubstr(R"("msg_type":"purchased")"), HasSubstr(R"("point":"bg")"), HasSubstr(R"("point":"fg")")));

    // The value is kept and joined to the head of the battle event that follows. The two matchers
    // leave out the time between them, which differs in every run.
    XQGameClient::RefreshHead("rank_grade_id", "5");
    XQManager::BattleTraceEvent("E", battle);
    EXPECT_THAT(monitoring.back(),
                testing::AllOf(testing::StartsWith(R"(raw E {"pvp_head":{"timetamp":")"),
                               EndsWith(R"(","rank_grade_id":"5"},"pvp_event":{"event_type":"E"}})")));
}

TEST_F(Services, ABadConfigurationIsLoggedAndStopsNeitherStartNorLogin)
{
    // The text " FALSE" counts as false despite its space and capitals and selects appId and
    // token, while 1 leads to the keys ending in _debug. With uid true the monitoring user is the
    // id given by the game, otherwise the client id of the login. The last three documents create
    // no client at all.
    const std::pair<const char*, Lines> cases[] = {
        {R"({"Talvek":{"debug":" FALSE"},"RUM":{"appId":7,"token":"r","uid":true}})", {"create 7 r", "user game"}},
        {R"({"Talvek":{"debug":1},"RUM":{"appId_debug":9,"token_debug":"d","uid":1}})", {"create 9 d", "user client"}},
        {R"({"RUM":{"appId_debug":"x","token_debug":"d"}})", {}},
        {R"({"RUM":"x"})", {}},
        {"", {}}};
    for (const auto& [document, expected] : cases)
    {
        Configure(document);
        monitoring.clear();
        XQManager::Init("1", "1");
        bool isIn = false;
        XQManager::Login(1, [&](const XQPassportResult&) { isIn = true; });
        XQSDKCallback::Receive("PassportCallback", R"({"type":0,"result":{"user":{"clientId":"client"}}})");
        XQManager::SetTracerUserId("game");
        // The cases are about the client and its user, so the other lines are dropped before the
        // comparison.
        std::erase_if(monitoring,
                      [](const std::string& line) { return line.starts_with("kpi") || line.starts_with("connect"); });
        EXPECT_EQ(monitoring, expected) << document;
        EXPECT_TRUE(isIn) << document;
        // Init starts things only once, so the next document is read only after a shutdown.
        XQManager::Shutdown();
    }
    // The log has gathered the lines of all cases, and each faulty value must be named there by
    // its path.
    for (const char* key : {"Talvek.debug", "RUM.uid", "RUM.appId"})
        EXPECT_TRUE(log.Has(LogLevel::Error, key));
}

TEST_F(Services, AFailingTraceStopsNeitherTheStartNorALogin)
{
    for (const std::string broken : {"traceEvent", "getKPIAttrs"})
    {
        // The name is captured by value because the bridge keeps this function beyond the turn of
        // the loop in which the name lives.
        bridge->onCall = [broken](std::string_view method)
        {
            if (method == broken)
                throw std::runtime_error(broken + " is broken");
        };
        XQManager::Init("1", "1");
        bool isIn = false;
        XQManager::Login(1, [&](const XQPassportResult&) { isIn = true; });
        XQSDKCallback::Receive("PassportCallback", R"({"type":0,"result":{}})");
        EXPECT_TRUE(isIn);
        // The failure may not vanish either: the login goes through and the reason is in the log.
        EXPECT_TRUE(log.Has(LogLevel::Error, broken + " is broken"));
        XQManager::Shutdown();
    }
}

TEST_F(Services, NothingReachesADestroyedMonitoringClient)
{
    Start();
    // The second call has no effect, and the Init after it creates no new client, so one "destroy"
    // is all that may be recorded.
    XQRUMHelper::Destroy();
    XQRUMHelper::Destroy();
    XQRUMHelper::Init();
    XQRUMHelper::SetClientId("c");
    XQRUMHelper::WriteEvent("e", {});
    EXPECT_THAT(monitoring, ElementsAre("destroy"));
}

TEST_F(Services, EveryErrorLineIsReportedOnceAndOnTheMainThread)
{
    Start();
    bridge->onCall = [](std::string_view)
    {
        // Runs in the middle of a report. If this error were reported as well, the report would
        // call itself without end.
        Console::Write(LogLevel::Error, "the reporter's own");
        // Joining waits for the other thread's line. If the console held a lock while reporting,
        // that thread would wait for it and neither could go on.
        std::jthread([] { Console::Write(LogLevel::Info, "another thread need not wait"); }).join();
    };
    Console::Write(LogLevel::Warning, "Ignored: x");
    // The leading "1-25-" is dropped, and the rest is split into the exception's name and its
    // message. "Failed to load: bundle" below has a colon too but names no exception, so it is
    // reported whole as an 'Exception'.
    Console::Write(LogLevel::Error, "1-25-: NullReferenceException: not set");
    // Although the thread has ended by now, its error is missing from the first list: it waits for
    // a frame of the main thread.
    std::jthread([] { Console::Write(LogLevel::Error, "Failed to load: bundle"); }).join();
    EXPECT_THAT(bridge->TakeRequests(), ElementsAre("recordException('NullReferenceException', 'not set', '[]')"));

    MainThread::Post([] { throw std::runtime_error("in a frame"); });
    Run(2);
    EXPECT_THAT(bridge->TakeRequests(),
                ElementsAre("recordException('Exception', 'Failed to load: bundle', '[]')",
                            "recordException('runtime_error', 'A posted action failed: in a frame', '[]')"));

    // Neither of these needs a Run. The trace "A.B ()" has no place in a file, so the file falls
    // back to the class and the line to 0.
    XQExceptionHelper::LogException(XQLoggedException::FromException(std::out_of_range("r")));
    XQExceptionHelper::HandleLog("Oops", "A.B ()");
    EXPECT_THAT(bridge->TakeRequests(),
                ElementsAre("recordException('out_of_range', 'r', '[]')",
                            EndsWith(R"('[{"class":"A","method":"B","file":"A","line":"0","symbol":""}]'))")));
}

TEST(StackTraces, AreReadLineByLine)
{
    // A path is cut to its last part, so path/File:42 gives File and 42. With an unknown file name
    // the number 7 is dropped too, and the class and 0 are used. The symbol is filled only where a
    // line names a place, and lines that are no frame are skipped.
    EXPECT_THAT(StackTraceParser::ParseStackTraceString("A.B.C.Method (int x) (at path/File:42)\n\nno frame here\n  at "
                                                        "A.B.Method()\nA.M () (at x/<filename unknown>:7)"),
                ElementsAre(StackFrame{"A.B.C", "Method", "File", "42", "A.B.C.Method (int x)"},
                            StackFrame{"A.B", "Method", "A.B", "0", ""}, StackFrame{"A", "M", "A", "0", "A.M ()"}));
}

TEST_F(Services, CustomerServiceStartsOnlyWithAnApplicationId)
{
    struct : Plugged<CustomerService>
    {
        void Init(const std::string& key, const std::string& domain, const std::string& id) override
        {
            calls.push_back("init " + key + domain + id);
        }
        void SetLanguage(const std::string& language) override { calls.push_back(language); }
        void SetUser(const std::string& id, const std::string& name, const std::string& server) override
        {
            calls.push_back(id + name + server);
        }
        void ShowFAQs() override { calls.push_back("faqs"); }
        Lines calls;
    } service;
    Start();
    XQManager::ShowFAQs();
    // Without an appId only the language is passed on; the request to show the FAQs does not reach
    // the service.
    EXPECT_THAT(std::exchange(service.calls, {}), ElementsAre("zh-CN"));

    Configure(R"({"CustomerService":{"appId":"I","appKey":"K","domain":"D"}})");
    Start();
    bridge->answers["getCurrentUserId"] = "account ";
    XQInternal::EnterGame({.PlayerId = "role", .PlayerName = "Basil", .ServerId = " server"});
    XQManager::ShowFAQs();
    // The id is the account's, from getCurrentUserId, and not the PlayerId "role". The second
    // start sets the language both before and after Init, and the user comes before the FAQs open.
    EXPECT_THAT(service.calls, ElementsAre("zh-CN", "init KDI", "zh-CN", "account Basil server", "faqs"));
}

TEST_F(Services, ChatAnswersComeOnTheMainThreadAndEndWithTheirClient)
{
    struct : Plugged<MessagingService, ConfigValues>
    {
        std::string LocalConfig(std::string_view) override { return "1"; }
        void Create(const Settings&) override { ++clients; }
        void Destroy() override { --clients; }
        void Profanity(const std::string&, const std::string&, Reply reply) override
        {
            // The temporary thread is joined at the end of the statement, so the reference to
            // reply stays valid and the answer has been given before this returns, though from
            // another thread.
            std::jthread([&] { reply(MakeSdkMap({{"text", "PRIVATE"}}), ""); });
        }
        int clients = 0;
    } service;
    Lines texts;
    const auto note = [&](const std::string& text) { texts.push_back(text); };
    RTMManager::Init();
    // Its answer is already waiting when the next Init replaces the client. It must be dropped:
    // both answers read "PRIVATE", so only their number tells, and one is expected.
    RTMManager::Profanity("of the old client", "", note);
    RTMManager::Init();
    EXPECT_EQ(service.clients, 1);
    RTMManager::Profanity("PRIVATE", "", note);
    // Has no override above, so the request fails: the failure is logged and the callback is not
    // called.
    RTMManager::Translate("refused", "en", "zh", note);
    EXPECT_THAT(texts, IsEmpty());
    Run();
    EXPECT_THAT(texts, ElementsAre("PRIVATE"));
    EXPECT_TRUE(Logged("[RTM_Error] Translate: "));
    EXPECT_FALSE(Logged("PRIVATE"));
    RTMManager::Destroy();
}

TEST_F(Services, ThePackagerSwitchesBetweenConfigurations)
{
    const SavedValue saved(XQConfigServer::configPath_Android);
    XQConfigServer::configPath_Android = folder.Path();
    Files::Write(folder / "SDKConfig_Android_Debug.json", R"({"Talvek":{"debug":false}})");
    // Called in this order, the two leave the content of the Debug document, unchanged, under the
    // name of the Release one.
    XQConfigServer::SetXQSDKConfig(true);
    XQConfigServer::CopyXQSDKConfigToEditor(1);
    EXPECT_EQ(Files::Read(folder / "SDKConfig_Android_Release.json"), R"({"Talvek":{"debug":false}})");
}

struct Desktop : SceneTest
{
    // The body of a destructor runs before the members go, so the SDK ends while its folder and
    // the log still exist.
    ~Desktop() override { XQManager::Shutdown(); }

    /// The answer, which must come in the next frame.
    static XQPassportResult LogIn(XQLoginType type)
    {
        std::optional<XQPassportResult> answer;
        XQManager::Login(static_cast<int>(type), [&](const XQPassportResult& result) { answer = result; });
        // An answer inside Login itself would surprise callers that have not finished their own
        // step. The callback writes to a local variable, so the Run below has to deliver it before
        // the return; value() throws if nothing came.
        EXPECT_FALSE(answer);
        Run();
        return answer.value();
    }

    TemporaryFolder folder;
    CapturedLog log;
};

TEST_F(Desktop, KeepsItsGuestAndPretendsNoOtherSuccess)
{
    XQManager::Init("1", "1");
    const XQUser first = LogIn(XQLoginType::Guest).User.value();
    // Plays the end of one run and the start of the next. The guest must come back from the folder
    // with the same id, and only the first login may call it new.
    XQManager::Shutdown();
    XQManager::Init("1", "1");
    const XQUser second = LogIn(XQLoginType::Auto).User.value();
    EXPECT_TRUE(first.IsNew && !second.IsNew);
    EXPECT_EQ(first.QvId, second.QvId);
    EXPECT_TRUE(log.Has(LogLevel::Info, "qda"));
    EXPECT_FALSE(log.Has(LogLevel::Error, ""));

    std::vector<int> codes{LogIn(XQLoginType::FB).Code};
    std::vector<bool> flags;
    XQInternal::AddPaymentHandler([&](auto, const XQResult& result) { codes.push_back(result.Code); });
    XQInternal::Pay({});
    XQManager::SharePhoto(XQSocialType::FB, {}, "", [&](const XQResult& result) { codes.push_back(result.Code); });
    XQManager::TraceRTBIEvent("tag", false, {}, [&](const XQResult& result) { codes.push_back(result.Code); });
    XQManager::HasGranted(XQGrantType::Notification, [&](bool flag) { flags.push_back(flag); });
    XQManager::RegistNotifications([&](bool flag) { flags.push_back(flag); });
    // The answers arrive in the order of the requests: login, payment and photo fail with 10004
    // instead of feigning success, and the traced event gets 10000. Permission counts as granted,
    // but registering for notifications answers false.
    Run(2);
    EXPECT_THAT(codes, ElementsAre(10004, 10004, 10004, 10000));
    EXPECT_THAT(flags, ElementsAre(true, false));
}

TEST_F(Desktop, TwoWindowsThatStartTogetherGetOneAccount)
{
    XQManager::Init("1", "1");
    std::binary_semaphore isLocked{0};
    const std::jthread otherWindow(
        [&]
        {
            const FolderLock lock(folder.Path());
            isLocked.release();
            std::this_thread::sleep_for(std::chrono::milliseconds(50)); // in which nobody else may look for an account
            Files::Write(folder / "sdk_guest.json", R"({"qvId": "4711", "createTime": 1})");
        });
    // Waits until the other thread holds the folder, so the login surely starts while it is
    // locked. It must take the lock before it looks for an account; looking earlier, it would find
    // none and make a second one instead of 4711.
    isLocked.acquire();
    EXPECT_EQ(LogIn(XQLoginType::Guest).User->QvId, "4711");
}

} // namespace

} // namespace brigade

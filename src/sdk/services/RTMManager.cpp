/*
 * Runs one client of the messaging service and matches its answers to the callers' callbacks. A
 * request stores its callback in a table under a number and gives the service a reply that knows
 * only that number. The reply posts to the main thread, where the callback is taken out of the
 * table and run. The table has no lock, so the methods here belong on the main thread too. Init
 * has to succeed before a request is sent; until then requests are logged and dropped.
 */
#include "sdk/services/RTMManager.h"

#include "framework/ports/ConfigValues.h"
#include "platform/scene/MainThread.h"
#include "sdk/XQLog.h"

#include <map>

namespace brigade
{

namespace
{

// Set once Init has created a client and cleared by Destroy. Close leaves it set, so Login can
// follow.
bool sHasChatClient = false;

/// The requests under way, by number. Callbacks may hold script functions, so the library's threads never touch them.
std::map<int, std::function<void(const SdkMap&)>> sChatRequests;
// Never reset, not even by Destroy, so a late reply cannot hit a newer request. If 1 and 2 were
// under way when the client ended, the next request is 3, and reply 2 finds nothing.
int sLastChatRequest = 0;

void LogChat(const std::string& line)
{
    Console::Write(LogLevel::Info, line);
}

void LogChatEvent(std::string_view event, const SdkText& failure)
{
    // The order decides: a close is logged as such even with a failure, and a login that failed
    // logs its failure instead of "RTM Login!".
    if (event == "close")
        LogChat("RTM Closed!");
    else if (failure)
        LogChat(*failure);
    else if (event == "login")
        LogChat("RTM Login!");
}

bool CheckChatClient(const std::string& operation)
{
    if (!sHasChatClient)
        LogChat("[RTM_Error] " + operation + ": no client");
    return sHasChatClient;
}

/// A reply that logs the outcome and hands a payload on, on the main thread.
MessagingService::Reply ReplyTo(const std::string& operation, std::function<void(const SdkMap&)> take)
{
    const int number = ++sLastChatRequest;
    sChatRequests[number] = std::move(take);
    // Captures no callback, so the library may copy or destroy the reply on its own thread without
    // touching a script function.
    return [operation, number](const std::optional<SdkMap>& payload, const std::string& failure)
    {
        // Copies the payload and the failure, as the references need not outlive the reply's call.
        MainThread::Post(
            [=]
            {
                // Taking the entry out first means a callback runs at most once. It also keeps the
                // callback alive while it runs, even if it calls Destroy or starts another
                // request.
                const auto request = sChatRequests.extract(number);
                if (!request)
                    return;
                if (!payload)
                    return LogChat("[RTM_Error] " + operation + ": " + failure);
                LogChat("[RTM] " + operation + ": " + XQLog::Redact(SdkValue(*payload).ToJson()));
                // Empty for requests that want only the log line, such as SetTranslationLanguage.
                if (request.mapped())
                    request.mapped()(*payload);
            });
    };
}

/// One that calls back with a text of the payload.
MessagingService::Reply ReplyWithText(const std::string& operation, const std::string& key, const std::string& label,
                                      RTMManager::Callback cb)
{
    // Key and label are captured by copy because the callers pass literals, whose temporary
    // strings are gone before the answer arrives.
    return ReplyTo(operation,
                   [=, cb = std::move(cb)](const SdkMap& payload)
                   {
                       const SdkValue* const text = payload.Find(key);
                       // A payload without the text counts as a failure, so the callback is not
                       // called.
                       if (!text || text->IsNull())
                           return LogChat("[RTM_Error] " + operation + ": no " + key);
                       LogChat(label + XQLog::Redact(text->ToText()));
                       if (cb)
                           cb(text->ToText());
                   });
}

} // namespace

void RTMManager::Init()
{
    // Comes before the configuration is checked, so an Init that finds no account leaves no client
    // behind.
    Destroy();

    ConfigValues& config = ConfigValues::Instance();
    const std::string dispatch = config.LocalConfig("rtm_dispatch");
    const auto pid = SdkValue(config.LocalConfig("rtm_pid")).ToInt();
    const auto uid = SdkValue(config.LocalConfig("rtm_uid")).ToInt64();
    // The two numbers must parse and the dispatch address must be there; the token is passed on
    // unchecked.
    if (dispatch.empty() || !pid || !uid)
        return LogChat("[RTM_Error] Init: no account is configured");

    MessagingService::Instance().Create({.dispatch = dispatch,
                                         .pid = *pid,
                                         .uid = *uid,
                                         .token = config.LocalConfig("rtm_token"),
                                         .language = "en",
                                         .reconnects = true,
                                         .timeout = timeout,
                                         .debug = true,
                                         .onEvent = LogChatEvent});
    // Must precede Login, which does nothing without a client.
    sHasChatClient = true;
    Login(std::nullopt);
}

void RTMManager::Login(const SdkText& endpoint)
{
    if (CheckChatClient("Login"))
        MessagingService::Instance().Login(endpoint);
}

void RTMManager::Close()
{
    if (sHasChatClient)
        MessagingService::Instance().Close();
}

void RTMManager::Destroy()
{
    // Clears the flag as it reads it, so a second call does not reach the service again.
    if (std::exchange(sHasChatClient, false))
        MessagingService::Instance().Destroy();
    // Replies still to come find no entry and end without a log line.
    sChatRequests.clear();
}

void RTMManager::SetTranslationLanguage(const std::string& targetLanguage)
{
    if (CheckChatClient("SetTranslationLanguage"))
        MessagingService::Instance().SetTranslationLanguage(targetLanguage, ReplyTo("SetTranslationLanguage", {}));
}

void RTMManager::Translate(const std::string& originalMessage, const std::string& originalLanguage,
                           const std::string& targetLanguage, Callback cb)
{
    if (CheckChatClient("Translate"))
        MessagingService::Instance().Translate(
            originalMessage, originalLanguage, targetLanguage, "chat", "censor",
            ReplyWithText("Translate", "targetText", "[RTM] targetText: ", std::move(cb)));
}

void RTMManager::Profanity(const std::string& text, const std::string& action, Callback cb)
{
    if (CheckChatClient("Profanity"))
        MessagingService::Instance().Profanity(
            text, action, ReplyWithText("Profanity", "text", "[RTM] Profanity Text: ", std::move(cb)));
}

} // namespace brigade

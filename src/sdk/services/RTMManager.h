#pragma once

#include "sdk/ports/MessagingService.h"

namespace brigade
{

/// Translation and profanity checks of chat texts by the messaging service. Answers arrive on the main thread; a failed
/// request is logged and never calls back. Chat texts stay out of the log.
class RTMManager
{
public:
    using Callback = std::function<void(const std::string& text)>;

    /// In milliseconds.
    static constexpr int timeout = 20000;

    /// Ends the old client, if any, and logs a new one in under the account of the local configuration's
    /// "rtm_dispatch", "rtm_pid", "rtm_uid" and "rtm_token".
    static void Init();

    /// Without an endpoint the dispatch endpoint names one.
    static void Login(const SdkText& endpoint);
    static void Close();

    /// Ends the client; answers that are under way are dropped.
    static void Destroy();

    static void SetTranslationLanguage(const std::string& targetLanguage);
    static void Translate(const std::string& originalMessage, const std::string& originalLanguage,
                          const std::string& targetLanguage, Callback cb);

    /// The callback gets the text as the service returns it.
    static void Profanity(const std::string& text, const std::string& action, Callback cb);
};

} // namespace brigade

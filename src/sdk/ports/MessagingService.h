#pragma once

#include "core/Port.h"
#include "sdk/records/SdkValue.h"

#include <functional>

namespace brigade
{

/// The client library of the real-time messaging service, with its one client. Events and answers may come on any
/// thread. By default every request fails.
class MessagingService : public Port<MessagingService>
{
public:
    struct Settings
    {
        std::string dispatch; ///< "host:port"
        int pid = 0;          ///< the project
        int64_t uid = 0;      ///< the service account
        std::string token;
        std::string language;
        bool reconnects = false;
        int timeout = 0; ///< of the client and of each request, in milliseconds
        bool debug = false;

        /// Hears of "login", "close" and "error", each with its failure if there is one.
        std::function<void(std::string_view event, const SdkText& failure)> onEvent;
    };

    /// Takes the payload of an answer, or else the reason for the failure.
    using Reply = std::function<void(const std::optional<SdkMap>& payload, const std::string& failure)>;

    /// Registers the library and creates the client. All that follows needs it.
    virtual void Create(const Settings& /*settings*/) {}

    /// Without an endpoint the client asks the dispatch endpoint for one.
    virtual void Login(const SdkText& /*endpoint*/) {}
    virtual void Close() {}
    virtual void Destroy() {}

    virtual void SetTranslationLanguage(const std::string& /*language*/, Reply reply) { Refuse(reply); }

    virtual void Translate(const std::string& /*text*/, const std::string& /*from*/, const std::string& /*to*/,
                           std::string_view /*type*/, std::string_view /*profanityMode*/, Reply reply)
    {
        Refuse(reply);
    }

    virtual void Profanity(const std::string& /*text*/, const std::string& /*action*/, Reply reply) { Refuse(reply); }

private:
    static void Refuse(const Reply& reply) { reply(std::nullopt, "no messaging service"); }
};

} // namespace brigade

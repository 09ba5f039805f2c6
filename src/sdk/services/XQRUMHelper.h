#pragma once

#include "sdk/records/SdkValue.h"

namespace brigade
{

class MonitoringService;

/// Owns the one client of the monitoring service. Without a client, before Init or after Destroy, calls only log.
class XQRUMHelper
{
public:
    /// Creates and connects the client, once, when the configuration has a project and a token.
    static void Init();
    static void Connect();

    /// Ends the client; Init makes no other.
    static void Destroy();

    /// Ends the client, if any, and allows a new one.
    static void Shutdown();

    /// Makes the SDK's client id the user id.
    static void SetClientId(const std::string& clientId);

    /// Makes the game's own id the user id, when the configuration asks for that.
    static void SetUserId(const std::string& userId);

    /// Adds the standard attributes and sends a custom event.
    static void TraceEvent(const std::string& ev, SdkMap& attrs);

    /// Sends a raw event.
    static void WriteEvent(const std::string& ev, const SdkMap& attrs);

    /// Empty without a client.
    static std::string RecordId();
    static std::string SessionId();

private:
    enum class State
    {
        NoClient,
        Running,
        Destroyed
    };

    /// Null without a client, which is logged with the name of what is dropped.
    static MonitoringService* ClientFor(const std::string& what);

    static inline State sState = State::NoClient;
};

} // namespace brigade

/*
 * Guards the monitoring service with a small state machine. Init leads from NoClient to Running,
 * Destroy to Destroyed, and Shutdown back to NoClient. Calls that need a client get it from
 * ClientFor or test the state themselves, so nothing is sent to the service outside Running.
 */
#include "sdk/services/XQRUMHelper.h"

#include "sdk/XQInternal.h"
#include "sdk/XQLog.h"
#include "sdk/XQSDKConfig.h"
#include "sdk/ports/MonitoringService.h"

namespace brigade
{

void XQRUMHelper::Init()
{
    // Destroyed returns here too, so a new client needs a Shutdown first.
    if (sState != State::NoClient)
        return;
    MonitoringService& service = MonitoringService::Instance();
    XQLog::Log("RUM SDK version: " + service.Version());

    const std::string appId = XQSDKConfig::RUMAppId().value_or("");
    const std::string token = XQSDKConfig::RUMToken().value_or("");
    // This return and the next leave the state at NoClient, so a later Init can try again.
    if (appId.empty() || token.empty())
        return XQLog::Log("Missing RUMAppId or RUMToken");
    const auto projectId = SdkValue(appId).ToInt();
    if (!projectId)
        return Console::Write(LogLevel::Error, "[XQSDK] config RUM.appId is not a number");

    service.Create({.projectId = *projectId,
                    .token = token,
                    .userId = XQInternal::CurrentClientId().value_or(""),
                    .appVersion = XQInternal::AppVersion().value_or(""),
                    .onError = [](const std::string& message) { XQLog::Log("RUM callback error: " + message); },
                    .onClose = [] { XQLog::Log("RUM callback closed!"); },
                    .onReady = [] { XQLog::Log("RUM callback ready!"); },
                    .onConfig = [] { XQLog::Log("RUM callback receive a config!"); }});
    // Must come before Connect, which refuses to work in any other state.
    sState = State::Running;
    Connect();
}

void XQRUMHelper::Connect()
{
    if (sState != State::Running)
        return XQLog::Log("[XQRUM] client null");
    XQLog::Log("[XQRUM] connecting...");
    MonitoringService::Instance().Connect(XQSDKConfig::RUMUrl().value_or(""));
}

void XQRUMHelper::Destroy()
{
    if (MonitoringService* const client = ClientFor("Destroy"))
    {
        // Set before the call, so that ClientFor gives no client to anything that runs while the
        // service ends.
        sState = State::Destroyed;
        client->Destroy();
    }
}

void XQRUMHelper::Shutdown()
{
    // The test avoids the log line that Destroy would write without a client.
    if (sState == State::Running)
        Destroy();
    sState = State::NoClient;
}

void XQRUMHelper::SetClientId(const std::string& clientId)
{
    // An empty id is dropped without a log line, as ClientFor is not asked.
    if (MonitoringService* const client = clientId.empty() ? nullptr : ClientFor("SetClientId"))
    {
        XQLog::Log("Set ClientId to RUM : " + clientId);
        client->SetUserId(clientId);
    }
}

void XQRUMHelper::SetUserId(const std::string& userId)
{
    if (MonitoringService* const client = XQSDKConfig::RUMUID() && !userId.empty() ? ClientFor("SetUserId") : nullptr)
    {
        XQLog::Log("Set UserId to RUM : " + userId);
        client->SetUserId(userId);
    }
}

// The attributes are added to the caller's own map and stay there after the call.
void XQRUMHelper::TraceEvent(const std::string& ev, SdkMap& attrs)
{
    if (MonitoringService* const client = ClientFor(ev))
    {
        XQInternal::AddIdentity(attrs);
        attrs["rum_version"] = client->Version();
        client->CustomEvent(ev, attrs);
    }
}

void XQRUMHelper::WriteEvent(const std::string& ev, const SdkMap& attrs)
{
    if (MonitoringService* const client = ClientFor(ev))
        client->RawEvent(ev, attrs);
}

std::string XQRUMHelper::RecordId()
{
    // Unlike ClientFor, this logs nothing when there is no client.
    return sState == State::Running ? MonitoringService::Instance().SkarnelGetRumRid() : "";
}

std::string XQRUMHelper::SessionId()
{
    return sState == State::Running ? MonitoringService::Instance().SkarnelGetRumSid() : "";
}

MonitoringService* XQRUMHelper::ClientFor(const std::string& what)
{
    if (sState == State::Running)
        return &MonitoringService::Instance();
    XQLog::Log("RUMClient object is null: " + what);
    return nullptr;
}

} // namespace brigade

#pragma once

#include "core/Port.h"
#include "sdk/XQLog.h"
#include "sdk/records/SdkValue.h"

#include <functional>

namespace brigade
{

/// The client library of the real-user monitoring service, with its one client. The default sends nothing and logs
/// events by name.
class MonitoringService : public Port<MonitoringService>
{
public:
    /// What the client is made with. Its handlers may run on any thread.
    struct Settings
    {
        int projectId = 0;
        std::string token;
        std::string userId;
        std::string appVersion;
        std::function<void(const std::string& message)> onError;
        std::function<void()> onClose;
        std::function<void()> onReady;
        std::function<void()> onConfig;
    };

    virtual std::string Version() { return {}; }

    /// Registers the library and creates the client, without debug output. All that follows needs it.
    virtual void Create(const Settings& /*settings*/) {}

    /// Returns at once.
    virtual void Connect(const std::string& /*endpoint*/) {}
    virtual void Destroy() {}
    virtual void SetUserId(const std::string& /*userId*/) {}
    virtual void CustomEvent(const std::string& name, const SdkMap& /*attributes*/)
    {
        XQLog::Log("RUM event: " + name);
    }
    virtual void RawEvent(const std::string& name, const SdkMap& /*attributes*/) { XQLog::Log("RUM event: " + name); }

    /// The client's current record id, and its session number in decimal.
    virtual std::string SkarnelGetRumRid() { return {}; }
    virtual std::string SkarnelGetRumSid() { return {}; }
};

} // namespace brigade

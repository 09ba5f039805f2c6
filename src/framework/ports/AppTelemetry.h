#pragma once

#include "core/Port.h"

#include <map>
#include <string>

namespace brigade
{

/// Where the framework reports how far the start-up came, and its failures.
class AppTelemetry : public Port<AppTelemetry>
{
public:
    /// Reports one numbered log point.
    virtual void LogPoint(int /*point*/, const std::map<std::string, std::string>& /*parameters*/ = {}) {}

    /// Sends the event that describes the device.
    virtual void LogAppDeviceInfo() {}
};

} // namespace brigade

#pragma once

#include "client/config/LogPoint.h"

#include <map>
#include <string>

namespace brigade
{

/// Reports how far the start-up came: to monitoring, to business intelligence and, above 100, to analytics.
class SplashLogHelper
{
public:
    /// By the keys "param_1" to "param_5".
    using Parameters = std::map<std::string, std::string>;

    /// Reports a point together with the monitoring session's id.
    static void Log(LOG_POINT index, Parameters param = {});

    /// Sends only the analytics event, which is named after the point.
    static void LogData(LOG_POINT index, const Parameters& param = {});
};

} // namespace brigade

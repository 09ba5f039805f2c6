/*
 * Sends a start-up point to several receivers in turn. Log adds the session id and reports to
 * monitoring, passes points above 100 to LogData, and last sends the statistics event without the
 * id. For each receiver a start call comes first, then the parameters, then the event itself.
 */
#include "client/config/SplashLogHelper.h"

#include "sdk/XQManager.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"

namespace brigade
{

namespace
{

struct PointNames
{
    std::string point;
    std::string qdaEvent; ///< its name as a QDA_LOGIN_LOG_POINT
};

PointNames NamesOf(LOG_POINT index)
{
    switch (index)
    {
// Each row of the table becomes a case that returns its two names as text.
#define BRIGADE_LOG_POINT(number, name, event)                                                                         \
    case LOG_POINT::name:                                                                                              \
        return {#name, #event};
#include "client/config/LogPoint.inc"
#undef BRIGADE_LOG_POINT
    }
    // A value outside the table is reported by its number under both names.
    const std::string number = std::to_string(static_cast<int>(index));
    return {number, number};
}

} // namespace

void SplashLogHelper::Log(LOG_POINT index, Parameters param)
{
    constexpr int LastRegularPoint = 100;
    const PointNames names = NamesOf(index);
    // `param` is a copy, so the caller's map stays as it was. An "sid" of the caller is
    // overwritten.
    param["sid"] = XQManager::GetRumSid();

    APMManager& monitoring = *APMManager::Instance();
    monitoring.RUMStartParam();
    monitoring.RUMAddParam("log_point", names.point);
    for (const auto& [key, value] : param)
        monitoring.RUMAddParam(key, value);
    monitoring.RUM("LOGIN_EVENT");

    // Runs before the id is erased below, so analytics receives it too.
    if (static_cast<int>(index) > LastRegularPoint)
        LogData(index, param);

    DataStatManager& statistics = *DataStatManager::Instance();
    statistics.StartQdaParam();
    param.erase("sid");
    for (const auto& [key, value] : param)
        statistics.AddQdaParam(key, value);
    if (index != LOG_POINT::CheckVersionFirst)
        statistics.LogAppQdaEvent(names.qdaEvent, true);
}

void SplashLogHelper::LogData(LOG_POINT index, const Parameters& param)
{
    DataStatManager& statistics = *DataStatManager::Instance();
    statistics.StartParam();
    for (const auto& [key, value] : param)
        statistics.AddParam(key, value);
    statistics.LogAppEvent(NamesOf(index).point);
}

} // namespace brigade

/*
 * Connects the battle and the framework to the telemetry SDKs. Events come in as a name with a
 * list of typed parameters, are converted one by one, and go to the analytics or the monitoring
 * manager. In the other direction, it supplies the battle's id and the SDK's properties as text.
 */
#include "telemetry/Telemetry.h"

#include "platform/scene/ComponentTypes.h"
#include "sdk/XQManager.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"
#include "telemetry/FPSCounter.h"
#include "telemetry/PerformanceMonitoring.h"

namespace brigade
{

namespace
{

// Works for whichever type the variant holds, as long as SdkValue can be built from each of them;
// a new alternative without such a constructor fails to compile.
SdkValue SdkValueOf(const AnalyticsParam& param)
{
    return std::visit([](auto value) { return SdkValue(value); }, param.value);
}

} // namespace

Telemetry::Telemetry() : mMonitor(*PerformanceMonitoring::Instance())
{
    ComponentTypes::Register<FPSCounter>();
}

void Telemetry::LogAppEvent(std::string_view name, Params params)
{
    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartParam();
    for (const AnalyticsParam& param : params)
        analytics.AddParam(std::string(param.key), SdkValueOf(param));
    analytics.LogAppEvent(std::string(name));
}

void Telemetry::LogAppQdaEvent(std::string_view name, Params params)
{
    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartQdaParam();
    for (const AnalyticsParam& param : params)
        analytics.AddQdaParam(std::string(param.key), SdkValueOf(param));
    analytics.LogAppQdaEvent(std::string(name), false);
}

void Telemetry::RUM(std::string_view name, Params params)
{
    APMManager& monitoring = *APMManager::Instance();
    monitoring.RUMStartParam();
    for (const AnalyticsParam& param : params)
        monitoring.RUMAddParam(std::string(param.key), SdkValueOf(param));
    monitoring.RUM(std::string(name));
}

std::string Telemetry::ServerBattleUid()
{
    return PerformanceMonitoring::Instance()->ServerBattleUid;
}

std::map<std::string, std::string> Telemetry::AnalyticsProperties()
{
    std::map<std::string, std::string> properties;
    // A source without a value counts as an empty map. As emplace keeps an existing entry, the
    // basics win when both sources have the same key, so their order matters.
    for (const auto& source : {XQManager::GetQDABasics(), XQManager::GetQDAProperties()})
        for (const auto& [key, value] : source.value_or(SdkMap()))
            properties.emplace(key, value.ToText());
    return properties;
}

} // namespace brigade

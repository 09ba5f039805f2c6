#pragma once

#include "battle/ports/BattleAnalytics.h"
#include "battle/ports/BattleTelemetry.h"
#include "framework/ports/SdkProperties.h"

namespace brigade
{

/// While it lives, the battle's measurements and events reach the monitor and the SDK, and the framework gets the SDK's
/// properties. The application holds one.
class Telemetry : private BattleAnalytics, private SdkProperties
{
public:
    /// Also makes the components of this library known to blueprints.
    Telemetry();

private:
    void LogAppEvent(std::string_view name, Params params) override;
    void LogAppQdaEvent(std::string_view name, Params params) override;
    void RUM(std::string_view name, Params params) override;
    std::string ServerBattleUid() override;
    std::map<std::string, std::string> AnalyticsProperties() override;

    ScopedPlug<BattleTelemetry> mMonitor;
    ScopedPlug<BattleAnalytics> mAnalytics{*this};
    ScopedPlug<SdkProperties> mProperties{*this};
};

} // namespace brigade

#pragma once

#include "framework/ports/AppTelemetry.h"
#include "framework/ports/ConfigValues.h"
#include "framework/ports/VersionCheck.h"
#include "telemetry/ports/Distribution.h"

namespace brigade
{

/// While it lives, the libraries above the client see its configuration and versions, and their log points are
/// reported. The application holds one.
class ConfigPorts : private ConfigValues, private AppTelemetry, private VersionCheck, private Distribution
{
private:
    std::string ServerConfig(std::string_view key) override;
    int ServerConfigInt(std::string_view key) override;
    bool ServerConfigBool(std::string_view key) override;
    std::string ConfigUrl(std::string_view server) override;
    std::string LocalConfig(std::string_view key) override;
    void LogPoint(int point, const std::map<std::string, std::string>& parameters) override;
    void LogAppDeviceInfo() override;
    void CheckVersion() override;
    const RES::PB_Channel* Channel() override;
    std::string ApkVersion() override;

    ScopedPlug<ConfigValues> mValues{*this};
    ScopedPlug<AppTelemetry> mTelemetry{*this};
    ScopedPlug<VersionCheck> mVersionCheck{*this};
    ScopedPlug<Distribution> mDistribution{*this};
};

} // namespace brigade

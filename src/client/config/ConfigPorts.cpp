/*
 * Lets other libraries reach the client's configuration, versions, channel row and log points
 * through four interfaces. Each method here hands its call straight to the class that does the
 * work and keeps nothing itself, so the rules on missing keys and on the order of calls are those
 * of that class.
 */
#include "client/config/ConfigPorts.h"

#include "client/config/ChannelManager.h"
#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/config/SplashLogHelper.h"
#include "client/config/VersionManager.h"
#include "telemetry/APMManager.h"

namespace brigade
{

std::string ConfigPorts::ServerConfig(std::string_view key)
{
    // The explicit copy is needed because a string_view does not convert to std::string by itself.
    return ConfigServer::Get(std::string(key));
}

int ConfigPorts::ServerConfigInt(std::string_view key)
{
    return ConfigServer::GetInt(std::string(key));
}

bool ConfigPorts::ServerConfigBool(std::string_view key)
{
    return ConfigServer::GetBool(std::string(key));
}

std::string ConfigPorts::ConfigUrl(std::string_view server)
{
    return ConfigServer::GetConfigUrl(std::string(server));
}

std::string ConfigPorts::LocalConfig(std::string_view key)
{
    return Config::Get(std::string(key));
}

void ConfigPorts::LogPoint(int point, const std::map<std::string, std::string>& parameters)
{
    SplashLogHelper::Log(static_cast<LOG_POINT>(point), parameters);
}

void ConfigPorts::LogAppDeviceInfo()
{
    APMManager::Instance()->LogAppDeviceInfo();
}

void ConfigPorts::CheckVersion()
{
    VersionManager::CheckVersion();
}

const RES::PB_Channel* ConfigPorts::Channel()
{
    return ChannelManager::Instance()->GetPB();
}

std::string ConfigPorts::ApkVersion()
{
    return VersionManager::GetApkVersion();
}

} // namespace brigade

/*
 * Tries the configured services one after another and keeps the first non-empty answer in sIp,
 * where Ip() finds it. The address and the network type then go out as one log point.
 */
#include "client/config/IPManager.h"

#include "client/config/Config.h"
#include "client/config/SplashLogHelper.h"
#include "core/Debugger.h"
#include "framework/device/Platform.h"
#include "framework/io/HttpHelper.h"

namespace brigade
{

Routine<> IPManager::TryGetIp()
{
    try
    {
        for (const std::string& service : Config::GetList("ip_web_list"))
        {
            const std::optional<std::string> answer = co_await HttpHelper::GetString(service);
            // When no service gives an answer, sIp keeps what it held before.
            if (!answer || answer->empty())
                continue;
            sIp = *answer;
            std::erase(sIp, '\n');
            SplashLogHelper::Log(LOG_POINT::GetIP, {{"param_1", sIp}, {"param_2", Platform::GetNetwokType()}});
            co_return;
        }
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("TryGetIp {0}", error.what());
    }
}

} // namespace brigade

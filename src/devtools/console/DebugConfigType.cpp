/*
 * Keeps one player preference for each debug switch and passes a switch's value on to the scripts
 * and to the subsystem that heeds it.
 */
#include "devtools/console/DebugConfigType.h"

#include "client/boot/DebugConfig.h"
#include "client/net/LocalNetwork.h"
#include "client/net/NetManager.h"
#include "framework/io/PlayerprefsManager.h"
#include "frontend/lua/LuaManager.h"

#include <string>

namespace brigade
{

namespace
{

std::string KeyOfSwitch(int type)
{
    // The number becomes part of the stored key, such as "Debugger.Console.6" for LocalNetwork, so
    // reordering the enum would attach stored values to other switches.
    return "Debugger.Console." + std::to_string(type);
}

} // namespace

bool DebugConfigType::GetState(int type, bool fallback)
{
    return PlayerprefsManager::GetInt(KeyOfSwitch(type), fallback ? 1 : 0) > 0;
}

void DebugConfigType::SetState(int type, bool value)
{
    PlayerprefsManager::SetBool(KeyOfSwitch(type), value);
}

void DebugConfigType::UpdateState(int type, bool value)
{
    // The scripts are told of every type, while only the three below also have a native setting
    // here.
    LuaManager::Instance()->set_debug(type, value);
    if (type == Debug)
        DebugConfig::SetDebug(value);
    else if (type == DebugNet)
        NetManager::Instance()->SetDebug(value);
    else if (type == LocalNetwork)
        brigade::LocalNetwork::Enable = value;
}

} // namespace brigade

/*
 * Reads the debug switch from the local configuration and sets the loggers and the scripts to
 * match.
 */
#include "client/boot/DebugConfig.h"

#include "client/config/Config.h"
#include "client/ports/DeveloperTools.h"
#include "core/DebugModel.h"
#include "frontend/lua/LuaManager.h"

namespace brigade
{

void DebugConfig::Init(SceneObject& parent)
{
    SHOW_GM = Config::Get("gm") == "true";
    if (SHOW_GM)
        DeveloperTools::Instance().AddConsole(parent);
    // A release build stays at errors only, even when the switch has added the console.
    SetDebug(IsDevelopmentBuild && SHOW_GM);
}

void DebugConfig::SetDebug(bool debug)
{
    Debugger::isDebugLog = debug;
    GFDebug::SetDebug(debug);
    LuaManager::Instance()->SetDebug(debug);
}

} // namespace brigade

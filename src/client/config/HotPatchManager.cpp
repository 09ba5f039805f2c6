/*
 * Logs a warning at Init when the server's switch is on and patches nothing; ConfigServer needs
 * its configuration by then, since GetBool gives false without one.
 */
#include "client/config/HotPatchManager.h"

#include "client/config/ConfigServer.h"
#include "core/Console.h"

#include <stdexcept>

namespace brigade
{

void HotPatchManager::Init()
{
    IsInit = true;
    if (ConfigServer::GetBool("ifix"))
        Console::Write(LogLevel::Warning,
                       "The server asks for a hot patch (ifix), but compiled code cannot be patched");
}

void HotPatchManager::Clear()
{
    throw std::logic_error("HotPatchManager::Clear is not implemented");
}

} // namespace brigade

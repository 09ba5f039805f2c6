#pragma once

#include "client/net/ESessionType.h"

#include <functional>
#include <string_view>

namespace brigade
{

class ScriptMachine;

/// The developers' emulation of the servers, which is written in Lua. A function that the scripts lack does nothing.
class LocalNetwork
{
public:
    /// While set, NetManager hands all traffic to the emulation.
    static inline bool Enable = false;

    /// Fetches the emulation's functions, and drops them before their state closes.
    static void InitLua(const ScriptMachine& scripts);
    static void DropLua();

    /// Has the emulation save the account that it plays.
    static void Save();

    /// A message of the client.
    static void Receive(ESessionType type, std::string_view packet);

    /// A request to connect, which the emulation answers through the callback.
    static void BeginConnect(ESessionType type, std::function<void(int)> action);
};

} // namespace brigade

/*
 * Links the client to an emulation of the servers written in Lua. Messages and connect requests go
 * out through script functions looked up by name; the answer to a connect request comes back
 * through a native function made for its session, which runs the stored callback. All of it lives
 * in one global, filled by InitLua and emptied by DropLua.
 */
#include "client/net/LocalNetwork.h"

#include "platform/script/ScriptEntry.h"
#include "platform/script/ScriptMachine.h"
#include "platform/script/ScriptSlot.h"

#include <array>

namespace brigade
{

namespace
{

struct EmulationSlots
{
    ScriptSlot<void()> save;
    ScriptSlot<void(int, std::string_view)> receive;
    ScriptSlot<void(int, ScriptFunction)> beginConnect;
    std::array<ScriptFunction, 3> answers;           ///< by session: what the emulation calls with a connection code
    std::array<std::function<void(int)>, 3> actions; ///< and who then gets the code
};

EmulationSlots gEmulation;

// The emulation passes only a code, so the session is fixed at compile time, with one function for
// each. The action is copied because it may begin another connect, which replaces the stored one
// while it runs.
template <size_t Session>
void AnswerConnect(int code)
{
    if (const std::function<void(int)> action = gEmulation.actions[Session])
        action(code);
}

// Leaves the Lua stack as it was: the pushed function is popped once the wrapper has been made
// from it.
ScriptFunction ScriptFunctionOf(const ScriptMachine& scripts, lua_CFunction entry)
{
    lua_pushcfunction(scripts.Lua(), entry);
    ScriptFunction function(scripts.Lua(), -1);
    lua_pop(scripts.Lua(), 1);
    return function;
}

} // namespace

void LocalNetwork::InitLua(const ScriptMachine& scripts)
{
    gEmulation.save = scripts.Global<ScriptFunction>("local_network_save");
    gEmulation.receive = scripts.Global<ScriptFunction>("local_network_receive");
    if (!gEmulation.receive) // it goes by two names
        gEmulation.receive = scripts.Global<ScriptFunction>("local_network_receive_from_host");
    gEmulation.beginConnect = scripts.Global<ScriptFunction>("local_network_begin_connect");
    gEmulation.answers = {ScriptFunctionOf(scripts, ScriptEntry<&AnswerConnect<0>>),
                          ScriptFunctionOf(scripts, ScriptEntry<&AnswerConnect<1>>),
                          ScriptFunctionOf(scripts, ScriptEntry<&AnswerConnect<2>>)};
}

void LocalNetwork::DropLua()
{
    // Callbacks still waiting for an answer are dropped too, without being called.
    gEmulation = {};
}

void LocalNetwork::Save()
{
    gEmulation.save();
}

void LocalNetwork::Receive(ESessionType type, std::string_view packet)
{
    gEmulation.receive(static_cast<int>(type), packet);
}

void LocalNetwork::BeginConnect(ESessionType type, std::function<void(int)> action)
{
    const int session = static_cast<int>(type);
    // Stored before the request, since the emulation may answer within the call. A session outside
    // 0 to 2 throws here, before the unchecked index below.
    gEmulation.actions.at(session) = std::move(action);
    gEmulation.beginConnect(session, gEmulation.answers[session]);
}

} // namespace brigade

/*
 * Runs script functions in protected mode and lets scripts call C++ callables. A ScriptCall notes
 * the stack height and pushes its message handler; the caller then pushes the function and its
 * arguments, and Run turns a failure into a ScriptError. The stack falls back only when the object
 * ends, so results must be read before that.
 */
#include "platform/script/ScriptFunction.h"

#include "platform/script/ScriptEntry.h"

#include <cstring>

namespace brigade
{
namespace
{

/// The message handler: appends a traceback, unless a nested call has done so.
int AddTraceback(lua_State* lua)
{
    const char* const text = luaL_tolstring(lua, 1, nullptr);
    if (!std::strstr(text, "\nstack traceback:"))
        luaL_traceback(lua, lua, text, 1);
    return 1;
}

} // namespace

ScriptCall::ScriptCall(lua_State* lua) : mLua(lua), mTop(lua ? lua_gettop(lua) : 0)
{
    if (!lua)
        throw ScriptError("there is nothing to call: no script value, or no machine any more");
    if (!lua_checkstack(lua, LUA_MINSTACK))
        throw ScriptError("too many calls inside each other");
    lua_pushcfunction(lua, &AddTraceback);
}

void ScriptCall::Run(int results)
{
    // Above the old top lie the handler and the function, neither of them an argument: from an old
    // top of 3, a call with two arguments has the top at 7, and 7 - 3 - 2 = 2.
    const int arguments = lua_gettop(mLua) - mTop - 2;
    if (lua_pcall(mLua, arguments, results, mTop + 1) != LUA_OK)
        throw ScriptError(luaL_tolstring(mLua, -1, nullptr));
}

void ScriptCall::Refuse(const char* expected) const
{
    throw ScriptError(std::string("a script returned ") + luaL_typename(mLua, -1) + " in place of " + expected);
}

void PushScriptCallback(lua_State* lua, std::function<int(lua_State*)> callback)
{
    using Callback = std::function<int(lua_State*)>;
    new (lua_newuserdatauv(lua, sizeof(Callback), 0)) Callback(std::move(callback));
    if (luaL_newmetatable(lua, "callback"))
    {
        // Emptied, not destroyed: another finalizer may still call it.
        const lua_CFunction release = [](lua_State* state)
        {
            *static_cast<Callback*>(lua_touserdata(state, 1)) = nullptr;
            return 0;
        };
        lua_pushcfunction(lua, release);
        lua_setfield(lua, -2, "__gc");
    }
    // Comes after __gc is in the metatable, since Lua marks a value for finalization only if that
    // field exists at this point.
    lua_setmetatable(lua, -2);

    static constexpr lua_CFunction call = [](lua_State* state)
    { return (*static_cast<Callback*>(lua_touserdata(state, lua_upvalueindex(1))))(state); };
    lua_pushcclosure(
        lua, [](lua_State* state) { return RunForScript(state, call); }, 1);
}

} // namespace brigade

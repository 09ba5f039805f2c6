#include "platform/script/ScriptEntry.h"

#include "platform/script/ScriptError.h"

namespace brigade
{

void RefuseScriptArgument(lua_State* lua, int index, const char* expected)
{
    const ScriptBox* const box = ScriptBox::At(lua, index);
    const char* const given = box ? box->Class().Name() : luaL_typename(lua, index);
    luaL_argerror(lua, index,
                  lua_pushfstring(lua, "%s expected, got %s%s", expected ? expected : "object of an unknown class",
                                  box && !box->Object() ? "destroyed " : "", given));
    std::abort(); // luaL_argerror has thrown
}

int RunForScript(lua_State* lua, lua_CFunction function)
{
    const auto call = [](lua_State* state, const void* plain)
    { return (*static_cast<const lua_CFunction*>(plain))(state); };
    return RunForScript(lua, {ScriptOverload{&function, call}});
}

int RunForScript(lua_State* lua, std::initializer_list<ScriptOverload> overloads)
{
    try
    {
        for (const bool loosely : {false, true})
            for (const ScriptOverload& overload : overloads)
                if (!overload.takes || overload.takes(lua, loosely))
                    return overload.call(lua, overload.function);
        return luaL_error(lua, "no form of this function takes these arguments");
    }
    catch (const ScriptError& error)
    {
        // A script below this call failed, and the text says where.
        lua_pushstring(lua, error.what());
        return lua_error(lua);
    }
    catch (const std::exception& error)
    {
        // Lua's own errors are no std::exception and pass through.
        return luaL_error(lua, "%s", error.what());
    }
}

} // namespace brigade

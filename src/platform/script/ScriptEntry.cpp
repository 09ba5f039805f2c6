#include "platform/script/ScriptEntry.h"

#include "platform/script/ScriptError.h"

#include <functional>
#include <stdexcept>
#include <string_view>

namespace brigade
{
namespace
{

/// The function that the script has called, as it is named there.
std::string NameOfCall(lua_State* lua)
{
    lua_Debug call;
    const bool hasName = lua_getstack(lua, 0, &call) && lua_getinfo(lua, "n", &call) && call.name;
    return hasName ? "'" + std::string(call.name) + "'" : "this function";
}

} // namespace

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
        throw std::invalid_argument("no form of " + NameOfCall(lua) + " takes these arguments");
    }
    catch (const ScriptError& error)
    {
        // A script below this call failed, and the text says where.
        lua_pushstring(lua, error.what());
        return lua_error(lua);
    }
    catch (const std::bad_function_call&)
    {
        return luaL_error(lua, "%s needs a function", NameOfCall(lua).c_str());
    }
    catch (const std::out_of_range& error)
    {
        // The standard library's texts tell of the client's own containers.
        if (std::string_view(error.what()).find("::") == std::string_view::npos)
            return luaL_error(lua, "%s", error.what());
        return luaL_error(lua, "%s got a number that is out of range", NameOfCall(lua).c_str());
    }
    catch (const std::exception& error)
    {
        // Lua's own errors are no std::exception and pass through.
        return luaL_error(lua, "%s", error.what());
    }
}

} // namespace brigade

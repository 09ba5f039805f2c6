/*
 * Turns SDK values into Lua values and back. The conversions of SdkValue and SdkMap call each
 * other for nested tables, and on the way in they pass a depth along that limits the nesting.
 * Errors in a script's data are thrown as std::invalid_argument.
 */
#include "bindings/SdkValues.h"

#include <stdexcept>

namespace brigade
{

void ScriptConversion<SdkValue>::Push(lua_State* lua, const SdkValue& value)
{
    // A map needs three slots at once, for its table, a key and a value. Each nested value passes
    // through here and reserves its own.
    luaL_checkstack(lua, 3, "nested values");
    // Returns whether the value held a T, so the chain below stops at the first type that fits and
    // pushes exactly one Lua value.
    const auto pushAs = [&]<class T>(const T* one)
    {
        if (one)
            ScriptConversion<T>::Push(lua, *one);
        return one != nullptr;
    };
    if (!pushAs(value.As<bool>()) && !pushAs(value.As<int64_t>()) && !pushAs(value.As<uint64_t>()) &&
        !pushAs(value.As<float>()) && !pushAs(value.As<double>()) && !pushAs(value.As<std::string>()) &&
        !pushAs(value.As<SdkList>()) && !pushAs(value.As<SdkMap>()))
        lua_pushnil(lua);
}

SdkValue ScriptConversion<SdkValue>::Get(lua_State* lua, int index, int depth)
{
    // The outermost table has depth 0, so depths 0 to 32 pass and 33 throws. A table that contains
    // itself ends there instead of recursing without end.
    constexpr int MaxDepth = 32;
    switch (lua_type(lua, index))
    {
    case LUA_TNONE:
    case LUA_TNIL:
        return {};
    case LUA_TBOOLEAN:
        return ScriptConversion<bool>::Get(lua, index);
    case LUA_TNUMBER:
        // Keeps Lua's two kinds of number apart: 3 is sent as an integer, 3.0 as a floating-point
        // number.
        return lua_isinteger(lua, index) ? SdkValue(lua_tointeger(lua, index)) : SdkValue(lua_tonumber(lua, index));
    case LUA_TSTRING:
        return ScriptConversion<std::string>::Get(lua, index);
    case LUA_TTABLE:
        break;
    default:
        throw std::invalid_argument(std::string("a ") + luaL_typename(lua, index) + " cannot be sent");
    }

    if (depth > MaxDepth)
        throw std::invalid_argument("the tables are nested too deeply");
    // An empty table has length 0 and so becomes a map, not a list. A table with both kinds of
    // entry is a list and loses its text keys: {1, 2, x = 3} gives 1 and 2.
    if (lua_rawlen(lua, index) == 0)
        return ScriptConversion<SdkMap>::Get(lua, index, depth);

    luaL_checkstack(lua, 1, "nested values");
    SdkList list;
    for (lua_Unsigned i = 1; i <= lua_rawlen(lua, index); ++i)
    {
        lua_rawgeti(lua, index, static_cast<lua_Integer>(i));
        list.push_back(Get(lua, -1, depth + 1));
        // Restores the stack for the next turn, so that a relative index such as -1 names the
        // table again.
        lua_pop(lua, 1);
    }
    return list;
}

void ScriptConversion<SdkMap>::Push(lua_State* lua, const SdkMap& map)
{
    lua_newtable(lua);
    for (const auto& [key, value] : map)
    {
        ScriptConversion<std::string>::Push(lua, key);
        ScriptConversion<SdkValue>::Push(lua, value);
        lua_rawset(lua, -3);
    }
}

SdkMap ScriptConversion<SdkMap>::Get(lua_State* lua, int index, int depth)
{
    if (lua_isnoneornil(lua, index))
        return {};

    // Lua's own order differs from one start to the next.
    std::map<std::string, SdkValue> sorted;
    luaL_checkstack(lua, 2, "nested values");
    // The pushes below would shift a relative index, and nested calls do pass -1.
    index = lua_absindex(lua, index);
    for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1))
    {
        // Tested before the conversion, because reading a number key as a string changes it in
        // place and confuses lua_next.
        if (lua_type(lua, -2) != LUA_TSTRING)
            throw std::invalid_argument("the keys of a map must be strings");
        sorted[ScriptConversion<std::string>::Get(lua, -2)] = ScriptConversion<SdkValue>::Get(lua, -1, depth + 1);
    }

    SdkMap map;
    for (auto& [key, value] : sorted)
        map[key] = std::move(value);
    return map;
}

} // namespace brigade

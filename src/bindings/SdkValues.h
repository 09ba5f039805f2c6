#pragma once

#include "platform/script/ScriptConversion.h"
#include "sdk/records/SdkValue.h"

namespace brigade
{

/// A plain value or a table of such. A table with a first element is a list, any other a map with sorted text keys.
template <>
struct ScriptConversion<SdkValue>
{
    static const char* Name() { return "value"; }
    static void Push(lua_State* lua, const SdkValue& value);
    static bool Is(lua_State*, int) { return true; }

    /// Throws std::invalid_argument for a function, an object, a key that is no text, or a table inside itself.
    static SdkValue Get(lua_State* lua, int index, int depth = 0);
};

/// Nil is the empty map.
template <>
struct ScriptConversion<SdkMap>
{
    static const char* Name() { return "table"; }
    static void Push(lua_State* lua, const SdkMap& map);
    static bool Is(lua_State* lua, int index) { return lua_istable(lua, index) || lua_isnoneornil(lua, index); }
    static SdkMap Get(lua_State* lua, int index, int depth = 0);
};

} // namespace brigade

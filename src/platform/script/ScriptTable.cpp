/*
 * Shortens a script's list without metamethods and reads a member with them. The member stays on
 * the stack, where the caller's ScriptCall converts it and later removes it.
 */
#include "platform/script/ScriptTable.h"

namespace brigade
{

void ScriptTable::Truncate(size_t count) const
{
    lua_State* const lua = Lua();
    const ScriptCall restoreStack(lua);
    Push(lua);
    // Counts down from the raw length: with 5 elements and a count of 3, slots 5 and 4 are
    // cleared.
    for (lua_Unsigned i = lua_rawlen(lua, -1); i > count; --i)
    {
        lua_pushnil(lua);
        lua_rawseti(lua, -2, static_cast<lua_Integer>(i));
    }
}

void ScriptTable::PushMember(std::string_view name, ScriptCall& call) const
{
    // In a protected call, since the table may have an __index metamethod.
    lua_State* const lua = Lua();
    lua_pushcfunction(lua,
                      [](lua_State* state)
                      {
                          lua_gettable(state, 1);
                          return 1;
                      });
    Push(lua);
    lua_pushlstring(lua, name.data(), name.size());
    call.Run(1);
}

} // namespace brigade

#include "platform/script/ScriptTable.h"

namespace brigade
{

void ScriptTable::PushMember(std::string_view name, ScriptCall& call) const
{
    // In a call of its own, since the scripts may have given the table a way to make up its members.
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

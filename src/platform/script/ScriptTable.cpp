#include "platform/script/ScriptTable.h"

namespace brigade
{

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

#pragma once

#include <lua.hpp>

/// Opens the module "lpeg".
extern "C" int luaopen_lpeg(lua_State* lua);

namespace brigade
{

// The built-in modules; docs/scripting.md lists their functions.

/// Opens the module "rapidjson".
int OpenJsonModule(lua_State* lua);

/// Opens the module "pb".
int OpenProtobufModule(lua_State* lua);

} // namespace brigade

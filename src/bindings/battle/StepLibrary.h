#pragma once

struct lua_State;

namespace brigade
{

/// Makes Lua's library deterministic inside the step, and as far as it can be while a module loads.
///
/// `pairs` and `next` go by the order of the keys: false, true, numbers, strings, battle objects by guid. A table with
/// several keys of other kinds has no order and raises an error, and so does `math.random`. `table.sort` is stable.
/// While a module loads, what would be an error is left to Lua. Inside the step, bound functions insist on exact types.
void OpenStepLibrary(lua_State* lua);

} // namespace brigade

#pragma once

#include <lua.hpp>

namespace brigade
{

/// Keeps the scripts that run on one client only, such as the interface's, out of the state hash.
class BattleAccess
{
public:
    /// Runs a bound function that only reads. Outside the step it traces nothing and creates no cell of the lattice.
    static int Query(lua_State* lua, lua_CFunction function);

    /// Runs a bound function that changes the battle. Outside the step it raises an error while a battle runs that
    /// others compute as well, and while there is none: the change would reach the next.
    static int Command(lua_State* lua, lua_CFunction function);

    /// The same for a function that sets the next battle up, and so needs none.
    static int Setup(lua_State* lua, lua_CFunction function);

    /// Runs a bound function that changes the battle only if its argument `valid`, at this index, is true: then it is a
    /// command, else a query.
    static int Attempt(lua_State* lua, lua_CFunction function, int valid);

    /// Runs a bound function that takes the place of the lockstep clock. It is a command that neither a step nor a
    /// listener may give.
    static int Driver(lua_State* lua, lua_CFunction function);

    /// Runs a bound function that is meant for the interface: input, pace, leaving.
    static int Control(lua_State* lua, lua_CFunction function) { return function(lua); }
};

} // namespace brigade

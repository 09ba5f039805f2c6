/*
 * Stands between a script's call and the bound function, and decides by the state of the
 * simulation whether that function may run. The checks build on one another: Driver adds its own
 * and goes on to Command, which asks for a battle and goes on to Setup. Attempt picks Command or
 * Query for each call.
 */
#include "bindings/battle/BattleAccess.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/SimulationScope.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "events/EventBus.h"

namespace brigade
{

int BattleAccess::Query(lua_State* lua, lua_CFunction function)
{
    if (SimulationScope::IsActive())
        return function(lua);
    // Both scopes last until the bound function has returned, so they cover all it reads.
    const UntracedScope untraced;
    const LatticeReadOnlyScope readOnly;
    return function(lua);
}

int BattleAccess::Command(lua_State* lua, lua_CFunction function)
{
    if (!SimulationScope::IsActive() && !EngineBattle::Instance()->DataStage())
        return luaL_error(lua, "there is no battle to change");
    return Setup(lua, function);
}

int BattleAccess::Setup(lua_State* lua, lua_CFunction function)
{
    if (!SimulationScope::MayChangeBattle())
        return luaL_error(lua, "only a script that runs inside the step may change a shared battle");
    return function(lua);
}

int BattleAccess::Attempt(lua_State* lua, lua_CFunction function, int valid)
{
    // Lua counts nil and a missing argument as false, so such a call goes the way of a query.
    return lua_toboolean(lua, valid) ? Command(lua, function) : Query(lua, function);
}

int BattleAccess::Driver(lua_State* lua, lua_CFunction function)
{
    if (SimulationScope::IsActive() || EventManager.DispatchDepth() > 0)
        return luaL_error(lua, "the battle cannot be driven from inside a step or a listener");
    return Command(lua, function);
}

} // namespace brigade

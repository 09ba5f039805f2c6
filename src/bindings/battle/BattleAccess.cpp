#include "bindings/battle/BattleAccess.h"

#include "battle/ai/queries/SimulationScope.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/map/LatticeReadOnlyScope.h"
#include "events/EventBus.h"

namespace brigade
{
namespace
{

bool SharedBattleRuns()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const LockStepMode mode = engine.GetLockStepMode();
    const EnginePeriod period = engine.GetEnginePeriod();
    return (mode == LockStepMode::Server || mode == LockStepMode::Observer || mode == LockStepMode::Replay) &&
           period > EnginePeriod::None && period < EnginePeriod::End;
}

} // namespace

int BattleAccess::Query(lua_State* lua, lua_CFunction function)
{
    if (SimulationScope::IsActive())
        return function(lua);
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
    if (!SimulationScope::IsActive() && SharedBattleRuns())
        return luaL_error(lua, "only a script that runs inside the step may change a shared battle");
    return function(lua);
}

int BattleAccess::Driver(lua_State* lua, lua_CFunction function)
{
    if (SimulationScope::IsActive() || EventManager.DispatchDepth() > 0)
        return luaL_error(lua, "the battle cannot be driven from inside a step or a listener");
    return Command(lua, function);
}

} // namespace brigade

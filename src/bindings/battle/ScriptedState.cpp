/*
 * Holds the parts of a script's buff that need more than a plain field read, and hands a buff back
 * to scripts as its own table.
 */
#include "bindings/battle/ScriptedState.h"

#include "bindings/battle/BattleObjects.h"

#include <algorithm>

namespace brigade
{

// The base is built first, so the table is already in place when Read needs it.
ScriptedState::ScriptedState(ScriptTable table)
    : ScriptedObject(std::move(table)), mStateId(Read<std::string>("_state_id"))
{
}

bool ScriptedState::HasEffectType(EffectType type) const
{
    // A missing list reads as empty, so the answer is false.
    return std::ranges::count(Read<std::vector<EffectType>>("_buff_effect_types"), type) > 0;
}

void ScriptConversion<IState*>::Push(lua_State* lua, const IState* state)
{
    if (const auto* const scripted = dynamic_cast<const ScriptedState*>(state))
        scripted->Table().Push(lua);
    else
        lua_pushnil(lua);
}

} // namespace brigade

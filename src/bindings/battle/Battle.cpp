/*
 * Assembles the battle's script bindings: one binding function after another runs on the same
 * script machine, then the pusher for event objects and the step library are added. It also tells
 * script holders whether the stage mode they keep is still the stage manager's.
 */
#include "battle/stages/LogicStageManager.h"
#include "bindings/Bindings.h"
#include "bindings/battle/BattleType.h"
#include "bindings/battle/StepLibrary.h"

namespace brigade
{
namespace
{

/// Events carry their objects as pointers to the common root.
void PushEventObject(lua_State* lua, const void* stored)
{
    EventObject* const object = *static_cast<EventObject* const*>(stored);
    // Room members have a holder of their own, so they are tried first. An object that is neither
    // kind fails both casts and reaches the script as nil.
    if (auto* const member = dynamic_cast<RoomPlayer*>(object))
        ScriptConversion<RoomPlayer*>::Push(lua, member);
    else
        ScriptConversion<AbstractGuidObject*>::Push(lua, dynamic_cast<AbstractGuidObject*>(object));
}

} // namespace

bool IsCurrentStageMode(const AbstractStageMode* mode)
{
    return mode == LogicStageManager::Instance()->RaceMode();
}

void BindBattle(ScriptMachine& scripts)
{
    BindBattleEnumerations(scripts);
    BindEngine(scripts);
    BindEntities(scripts);
    BindKitchen(scripts);
    BindOrders(scripts);
    BindStages(scripts);
    BindProperties(scripts);
    BindMap(scripts);
    BindStatistics(scripts);
    ScriptClass::RegisterPusher(typeid(EventObject*), &PushEventObject);
    OpenStepLibrary(scripts.Lua());
}

} // namespace brigade

#pragma once

namespace brigade
{

class ScriptMachine;

// What scripts can call: one function, in a source file of its own, for each module.

void BindFixedPoint(ScriptMachine& scripts);
void BindPlatform(ScriptMachine& scripts);
void BindUi(ScriptMachine& scripts);
void BindFramework(ScriptMachine& scripts);
void BindSound(ScriptMachine& scripts);
void BindEvents(ScriptMachine& scripts);
void BindRecords(ScriptMachine& scripts);
void BindLuaUtils(ScriptMachine& scripts);
void BindFrontend(ScriptMachine& scripts);
void BindEffects(ScriptMachine& scripts);
void BindRestaurant(ScriptMachine& scripts);

/// All of them, in this order: classes come before those that derive from them.
inline void BindAll(ScriptMachine& scripts)
{
    BindFixedPoint(scripts);
    BindPlatform(scripts);
    BindUi(scripts);
    BindFramework(scripts);
    BindSound(scripts);
    BindEvents(scripts);
    BindRecords(scripts);
    BindLuaUtils(scripts);
    BindFrontend(scripts);
    BindEffects(scripts);
    BindRestaurant(scripts);
}

} // namespace brigade

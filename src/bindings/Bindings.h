/*
 * Declares one binding function per script module and runs them all through BindAll, which passes
 * the same ScriptMachine to each in turn. The functions return nothing, so their whole effect is
 * what they register in that machine. A new module needs both a declaration here and a call at a
 * fitting place in BindAll.
 */
#pragma once

namespace brigade
{

// A forward declaration is enough, since the machine is only passed on by reference here.
class ScriptMachine;

// What scripts can call: one function, in a source file of its own, for each module.

void BindFixedPoint(ScriptMachine& scripts);
void BindPlatform(ScriptMachine& scripts);
void BindInput(ScriptMachine& scripts);
void BindRender(ScriptMachine& scripts);
void BindUi(ScriptMachine& scripts);
void BindFramework(ScriptMachine& scripts);
void BindSound(ScriptMachine& scripts);
void BindEvents(ScriptMachine& scripts);
void BindRecords(ScriptMachine& scripts);
void BindLuaUtils(ScriptMachine& scripts);
void BindBattle(ScriptMachine& scripts);
void BindFrontend(ScriptMachine& scripts);
void BindEffects(ScriptMachine& scripts);
void BindRestaurant(ScriptMachine& scripts);
void BindSdk(ScriptMachine& scripts);
void BindClient(ScriptMachine& scripts);
void BindStates(ScriptMachine& scripts);
void BindNetwork(ScriptMachine& scripts);
void BindObserverRecording(ScriptMachine& scripts);
void BindViews(ScriptMachine& scripts);
void BindViewManagers(ScriptMachine& scripts);
void BindViewEffects(ScriptMachine& scripts);
void BindTutorial(ScriptMachine& scripts);

/// All of them, in this order: classes come before those that derive from them.
inline void BindAll(ScriptMachine& scripts)
{
    // BindEffects, for example, names Component as the base of several types, so whichever call
    // registers Component has to stay above it.
    BindFixedPoint(scripts);
    BindPlatform(scripts);
    BindInput(scripts);
    BindRender(scripts);
    BindUi(scripts);
    BindFramework(scripts);
    BindSound(scripts);
    BindEvents(scripts);
    BindRecords(scripts);
    BindLuaUtils(scripts);
    BindBattle(scripts);
    BindFrontend(scripts);
    BindEffects(scripts);
    BindRestaurant(scripts);
    BindSdk(scripts);
    BindClient(scripts);
    BindStates(scripts);
    BindNetwork(scripts);
    BindObserverRecording(scripts);
    BindViews(scripts);
    BindViewManagers(scripts);
    BindViewEffects(scripts);
    BindTutorial(scripts);
}

} // namespace brigade

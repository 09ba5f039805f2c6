#pragma once

#include "bindings/battle/ScriptedBattle.h"
#include "platform/script/ScriptMachine.h"

namespace brigade
{

/// The sample's scripts as far as they rule a battle, for battles without a client: the chefs' skills, the states that
/// a stage brings, and how the lobby sets up the room.
class SampleScripts
{
public:
    SampleScripts();
    ~SampleScripts();

    /// Robots are then as quick as tests count on, whatever the lobby's lines say of 1001 and 1004.
    void UseTestLines();

    /// Gives the robots heroes by the room's seed, and applies the lobby's rules of the stage. For
    /// RoomSetup::beforeInit.
    void SetUpRoom();

private:
    ScriptMachine mScripts;
    ScriptedBattle mSkills;
};

} // namespace brigade

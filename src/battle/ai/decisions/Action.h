#pragma once

#include "battle/ai/trees/TreeStatus.h"
#include "battle/types/ContainerType.h"
#include "fixedpoint/FPVector.h"

namespace brigade
{

class Character;
class Player;

/// What the behaviour trees can make a chef do. An action that answers Running is called again at the next tick. They
/// use the chef's own operations, never input commands; the hands work on the station that the chef faces. Without a
/// chef they fail.
class Action
{
public:
    /// Traces the start of a battle. What the actions remember is in the chefs' components.
    static void Clear();

    // Walking and facing

    /// Walks to a point of the floor.
    static TreeStatus GotoPoint(Character* chef, FPVector point);

    /// Walks to the nearest such station of the chef's side.
    static TreeStatus GotoStation(Character* chef, ContainerType stationType);

    /// Walks to a station, to something on one, or to a chef; fails for what somebody carries.
    static TreeStatus GotoTarget(Character* chef, int targetGuid);

    /// Drops the walk.
    static TreeStatus StopMove(Character* chef);

    /// Turns towards an object.
    static TreeStatus LookAtTarget(Player* chef, int target);

    /// Turns to an angle.
    static TreeStatus SetRotation(Player* chef, int degree);

    // Hands

    /// Takes a food that is made of that one raw element, from the station's stack or from its supply.
    static TreeStatus PickUpSourceFood(Player* chef, int elementId);

    /// Takes an object of the station's stack, with whatever it lies in.
    static TreeStatus PickUpTarget(Player* chef, int targetGuid);

    /// Gives the station what the chef holds; the guid is only traced.
    static TreeStatus PutDown(Player* chef, int guid);

    /// The same for emptying a plate or a cooker.
    static TreeStatus Pour(Player* chef);

    /// Takes, or else gives, or else swaps.
    static TreeStatus Mix(Player* chef);

    /// Fills the plate in hand from the station.
    static TreeStatus DishUp(Player* chef);

    /// Hands a plate to a customer or the lucky cat, if the serve handicap allows it.
    static TreeStatus Serve(Player* chef);

    // Work

    /// Chops until the food on the board is done.
    static TreeStatus Cut(Player* chef);

    /// Cuts until the chef holds a portion; the target is only traced.
    static TreeStatus CutHugeFood(Player* chef, int target);

    /// Pulls until the chef holds the catch.
    static TreeStatus Fishing(Player* chef);

    /// Pulls the lever.
    static TreeStatus ShakeSlotMachine(Player* chef);

    /// Presses the action button.
    static TreeStatus ClickButton(Player* chef);

    // Skills

    /// Releases the skill, and runs for as long as its row says that it lasts.
    static TreeStatus CastSkill(Player* chef);

    /// Both ask the chef's component to fire an event after this tick.
    static TreeStatus TriggerSkill(Player* chef);
    static TreeStatus TriggerDealSkillInfluence(Player* chef);

    /// Robots cannot dodge: always fails.
    static TreeStatus DealDodgeBubble(Player* /*chef*/) { return TreeStatus::Failure; }

    /// Tells the queries whether to leave charged stations out.
    static TreeStatus SetAvoidThorStation(Player* chef, bool avoid);

    // Doing nothing

    /// Wanders about for so much stage time.
    static TreeStatus Idle(Player* chef, int millisecond);

    /// Ends the wandering; the chef walks on until it is steered anew.
    static TreeStatus StopIdle(Player* chef);

    /// Runs while the chef is dead.
    static TreeStatus WaitPlayerReborn(Player* chef);
};

} // namespace brigade

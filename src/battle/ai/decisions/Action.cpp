/*
 * Carries out the leaves of the behaviour trees: each call tests whether the chef may act, does
 * one tick's share of the work and answers with a TreeStatus. The walking actions steer the
 * navigation component, while the hand and work actions operate on the station that the chef
 * currently faces, so a walk has to bring the chef there first. Failures leave through small
 * helpers that can also halt the walk or end the work. What must outlast a tick, such as the start
 * of a cast or the wandering, is kept in the chef's AI component or in the station, not here.
 */
#include "battle/ai/decisions/Action.h"

#include "battle/ai/decisions/AiExtension.h"
#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/Function.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/ai/queries/AiFood.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/ai/queries/AiTool.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationChoppingBoard.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationFoodBox.h"
#include "battle/kitchen/stations/StationHugeFood.h"
#include "battle/kitchen/stations/StationLuckyCat.h"
#include "battle/kitchen/stations/StationSlotMachine.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/properties/PropertyData.h"

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

// Lets a return statement log and answer in one expression. The status argument is evaluated
// first, so in Traced(id, QuitWork(...)) the work has already ended when the id is logged.
TreeStatus Traced(TraceOf<> id, TreeStatus status)
{
    EvolutionManager::LogTrack(id);
    return status;
}

// A character without data counts as unrestricted.
bool Restricted(const Character& chef, PlayerStateType state)
{
    return chef.Data() && chef.Data()->CheckRestrictState(state);
}

bool Charged(Character& chef, AbstractMoveable& target)
{
    return AiTool::IsInfluenceByThorSkill(&chef, &target);
}

// Walking

TreeStatus StatusOf(MoveStatus walk)
{
    // The cast carries the number over unchanged, so MoveStatus and TreeStatus must keep the same
    // values for the same meanings. A change to either enum has to be matched in the other.
    return static_cast<TreeStatus>(walk);
}

// The walking helpers below use the navigation component without testing it, so a public action
// has to pass this check before it calls them.
bool CanWalk(const Character* chef)
{
    return chef && chef->GetNavigateComponent();
}

TreeStatus StopWalking(Character& chef, TreeStatus status)
{
    chef.GetNavigateComponent()->Stop();
    return status;
}

TreeStatus GiveUpWalk(Character& chef, TraceOf<> reason)
{
    return Traced(reason, StopWalking(chef, TreeStatus::Failure));
}

// Ends the Serve state of a chef who holds nothing, so that it does not walk on in the carrying
// state. A character that is not a Player is left as it is.
void LowerEmptyHands(Character& character)
{
    Player* const chef = As<Player>(&character);
    if (chef && !chef->HasContent() && chef->CheckInState(PlayerStateType::Serve))
        chef->ExitState(PlayerStateType::Serve);
}

// Shared by both kinds of target: chefs are approached by distance, everything else by way of the
// station under it. The refusals come before the arrival tests, so a restricted chef, or one with
// a charged target, fails even when already there.
TreeStatus WalkTo(Character& chef, AbstractMoveable* target)
{
    if (!target)
        return StopWalking(chef, TreeStatus::Failure);

    LowerEmptyHands(chef);
    const bool toChef = target->Is<Player>();
    // An object whose root is a chef is being carried. A chef as the target itself is let through
    // by toChef.
    if (!toChef && target->GetRoot()->Is<Player>())
        return StopWalking(chef, TreeStatus::Failure);
    if (Restricted(chef, PlayerStateType::Run))
        return GiveUpWalk(chef, TraceId::AiGotoTargetRestricted);
    if (Charged(chef, *target))
        return GiveUpWalk(chef, TraceId::AiGotoTargetCharged);

    if (toChef)
    {
        // Chefs are never a highlighted station, so arrival is measured: with radii of 0.4 each,
        // the walk ends at a distance of 0.8 plus the margin EN1. The position is read again at
        // each call, so a moving chef is followed.
        if (FPVector::Distance(chef.Position(), target->Position()) <= chef.Radius() + target->Radius() + FP::EN1)
            return TreeStatus::Success;
        return StatusOf(chef.GetNavigateComponent()->MoveTo(target->Position()));
    }

    // The target may lie deep in a stack, but the chef faces the station at the bottom, so the
    // root is what gets compared. An object that has no station as its root is simply walked to.
    Station* const station = As<Station>(target->GetRoot());
    if (station && chef.IsHighLightTarget(station))
        return StopWalking(chef, TreeStatus::Success);
    return StatusOf(chef.GetNavigateComponent()->MoveTo(target->GetGuid()));
}

// Hands

template <class Kind = Station>
Kind* Faced(Player* chef)
{
    // Null stands for no chef, nothing faced and the wrong kind of station alike. A caller that
    // has tested the result may therefore use the chef without another check.
    return chef ? As<Kind>(chef->GetHighLightTarget()) : nullptr;
}

// Two separate bars: the station can refuse this one chef by guid, or the chef can be barred from
// the Serve state altogether.
bool Blocked(const Player& chef, const Station& station)
{
    return station.HasRestrictHandler(chef.GetGuid()) || Restricted(chef, PlayerStateType::Serve);
}

// The object on which TryMix is called is the receiving side: the chef here, the station in
// GiveTo. The guid is the acting chef's in both directions.
bool TakeFrom(Player& chef, Station& station)
{
    return chef.TryMix(&station, chef.GetGuid(), true, false);
}

bool GiveTo(Player& chef, Station& station)
{
    return station.TryMix(&chef, chef.GetGuid(), true, false);
}

bool SwapWith(Player& chef, Station& station)
{
    return chef.TryExchange(&station, chef.GetGuid(), true);
}

// Whatever lies on the station decides first, even on a supply. A supply of element 3 with a food
// of element 7 on it does not offer 3; once it is empty, its own element counts.
bool OffersSourceFood(Station& station, int elementId)
{
    if (station.HasContent())
        return AiFood::IsMadeOfOnly(AiTool::GetFoodInContainer(&station), elementId);
    return station.Is<FoodSupply>() && station.ElementId() == elementId;
}

// Follows the top contents from the object itself until the guid matches or there is nothing
// further. With station 10 holding plate 20 holding food 30, a search for 30 takes three steps,
// while a search for 99 runs past the food to null and answers false.
bool IsInStack(const AbstractMoveable* object, int guid)
{
    while (object && object->GetGuid() != guid)
    {
        const auto* const container = As<AbstractContainer>(object);
        object = container ? container->GetTopContent() : nullptr;
    }
    return object != nullptr;
}

// Work

TreeStatus QuitWork(Player& chef, Station& station)
{
    // The chef may still be at work from an earlier tick, so the work is ended before the failure
    // is reported; otherwise it could go on after the tree has moved to something else.
    station.StopWork(&chef);
    return TreeStatus::Failure;
}

TreeStatus KeepWorking(const Player& chef)
{
    // Recorded on each tick that the work goes on, not just when it begins.
    AiManager::Instance()->RecordPlayerDoSomething(&chef);
    return TreeStatus::Running;
}

// Turns the three phases of a skill, given in milliseconds, into steps, rounding up and adding two
// spare ones. At 30 frames per second, phases that add up to 1510 ms make 45.3 frames, so 46, and
// the result is 48.
int CastSteps(const RES::PB_Skill& skill)
{
    const FP milliseconds =
        skill.skill_before_release_time() + skill.skill_release_total_time() + skill.skill_after_release_time();
    return FPMath::Ceiling(milliseconds / FP(1000) * FP(GameRoom::Instance()->FramesPerSecond)).AsInt() + 2;
}

// Wandering

FP SpeedOf(const Player& chef)
{
    return chef.Data()->GetPropertyValue(CPropType::PlayerMoveSpeed);
}

// Tries up to ten random angles and takes the first whose cell, a third of the speed value away,
// is walkable: for a speed of 6 it probes 2 units ahead. A chef who is hemmed in keeps the present
// direction, so the result may point at an obstacle.
FPVector GetRandomDirection(const Player& chef)
{
    constexpr int tries = 10;
    const FP reach = SpeedOf(chef) / FP(3);
    for (int i = 0; i < tries; ++i)
    {
        const FPVector direction = FPMath::GetDirection(RandomManager::Instance()->Range(0, 360, chef.GetTeam()));
        if (AiExtension::IsWalkable(AiExtension::CellAt(chef.Position() + direction * reach)))
            return direction;
    }
    return chef.PhyMoveDirection();
}

// Steers one tick of wandering. The direction is kept between turns and applied again at each
// call, because the chef is moved by MoveInDirection and not by the navigation component.
void UpdateIdleBehavior(Player& chef, PlayerAiComponent::Wander& wander)
{
    constexpr int patienceAtStation = 500;
    const int now = Function::GetStageElapsedTime();
    const int sinceTurn = now - wander.lastTurnTime;
    const FPVector ahead = chef.Position() + chef.PhyMoveDirection() * (SpeedOf(chef) / FP(10));

    // Three things cause a turn: an unwalkable cell a tenth of the speed value ahead, an interval
    // that has run out, or a station in front. The station counts only after 500 ms, measured from
    // the last turn and not from reaching it, which leaves the chef time to turn away. With an
    // interval of 1500, the turn comes at 1501 ms at the earliest if the way is free.
    if (!AiExtension::IsWalkable(AiExtension::CellAt(ahead)) || wander.turnInterval < sinceTurn ||
        (chef.GetHighLightTarget() && sinceTurn > patienceAtStation))
    {
        wander.lastTurnTime = now;
        wander.turnInterval = RandomManager::Instance()->Range(1000, 2000, chef.GetTeam());
        EvolutionManager::LogTrack(TraceId::AiIdleTurn, chef.GetGuid());
        wander.direction = GetRandomDirection(chef);
    }
    chef.MoveInDirection(wander.direction);
}

void StopIdleBehavior(const Player& chef, PlayerAiComponent::Wander& wander)
{
    EvolutionManager::LogTrack(TraceId::AiStopIdleBehavior, chef.GetGuid());
    // Clearing the whole record also empties startTime, which is how the next Idle knows that it
    // has to begin anew.
    wander = {};
}

} // namespace

void Action::Clear()
{
    EvolutionManager::LogTrack(TraceId::AiActionClear);
}

TreeStatus Action::GotoPoint(Character* chef, FPVector point)
{
    if (!CanWalk(chef))
        return TreeStatus::Failure;

    LowerEmptyHands(*chef);
    if (Restricted(*chef, PlayerStateType::Run))
        return GiveUpWalk(*chef, TraceId::AiGotoPointRestricted);
    return StatusOf(chef->GetNavigateComponent()->MoveTo(point));
}

TreeStatus Action::GotoStation(Character* chef, ContainerType stationType)
{
    if (!CanWalk(chef))
        return TreeStatus::Failure;

    // The station is looked up again at each call, so the destination can change during a walk
    // when another one becomes the better answer.
    AbstractMoveable* const station = AiExtension::GetMoveable(
        AiStation::GetStation(chef, stationType, {.reach = AI_ReachableType::Can, .camp = AI_CampType::Ally_Neutral}));
    if (!station)
        return Traced(TraceId::AiGotoStationMissing, TreeStatus::Failure);

    LowerEmptyHands(*chef);
    if (Restricted(*chef, PlayerStateType::Run))
        return GiveUpWalk(*chef, TraceId::AiGotoStationRestricted);
    if (Charged(*chef, *station))
        return GiveUpWalk(*chef, TraceId::AiGotoStationCharged);
    if (station == chef->GetHighLightTarget())
        return StopWalking(*chef, TreeStatus::Success);
    return StatusOf(chef->GetNavigateComponent()->MoveTo(station->GetGuid()));
}

TreeStatus Action::GotoTarget(Character* chef, int targetGuid)
{
    if (!CanWalk(chef))
        return TreeStatus::Failure;

    const TreeStatus status = WalkTo(*chef, AiExtension::GetMoveable(targetGuid));
    // The component knows the guid only while the walk is going on. Arrival and failure both set
    // it back to 0, so no finished target lingers there.
    if (AiComponent* const component = chef->AIComponent())
        component->SetGotoTargetId(status == TreeStatus::Running ? targetGuid : 0);
    return status;
}

TreeStatus Action::StopMove(Character* chef)
{
    return CanWalk(chef) ? StopWalking(*chef, TreeStatus::Success) : TreeStatus::Failure;
}

TreeStatus Action::LookAtTarget(Player* chef, int target)
{
    // Traced ahead of the checks, so that a call which fails still shows up in the track. The hand
    // and work actions do the same.
    EvolutionManager::LogTrack(TraceId::AiLookAtTarget, target);
    AbstractMoveable* const object = AiExtension::GetMoveable(target);
    if (!chef || !object)
        return TreeStatus::Failure;

    // The root's position is used, so for a food on a plate the chef turns towards the station
    // that carries both.
    chef->SetPlayerDegree(FPMath::GetDegree((object->GetRoot()->Position() - chef->Position()).Normalized()));
    return TreeStatus::Success;
}

TreeStatus Action::SetRotation(Player* chef, int degree)
{
    EvolutionManager::LogTrack(TraceId::AiSetRotation, degree);
    if (chef)
        chef->SetPlayerDegree(degree);
    return SuccessIf(chef);
}

TreeStatus Action::PickUpSourceFood(Player* chef, int elementId)
{
    EvolutionManager::LogTrack(TraceId::AiPickUpSourceFood, elementId);
    Station* const station = Faced(chef);
    if (!station || Blocked(*chef, *station))
        return TreeStatus::Failure;
    if (Charged(*chef, *station))
        return Traced(TraceId::AiPickUpSourceFoodCharged, TreeStatus::Failure);
    // The offer is examined before anything moves: a station with the wrong food fails with the
    // chef's hands unchanged.
    if (!OffersSourceFood(*station, elementId) || !TakeFrom(*chef, *station))
        return TreeStatus::Failure;

    chef->Transition2State(PlayerStateType::Serve);
    // The take may have merged with something already in hand, so the result is judged by what the
    // chef now holds. A mixture with another element fails here although the food has changed
    // hands.
    return SuccessIf(AiFood::IsMadeOfOnly(AiTool::GetFoodInContainer(chef), elementId));
}

TreeStatus Action::PickUpTarget(Player* chef, int targetGuid)
{
    EvolutionManager::LogTrack(TraceId::AiPickUpTarget, targetGuid);
    Station* const station = Faced(chef);
    if (!station || Blocked(*chef, *station))
        return TreeStatus::Failure;
    if (Charged(*chef, *station))
        return Traced(TraceId::AiPickUpTargetCharged, TreeStatus::Failure);
    // The guid is sought in the station's stack before the take and in the chef's stack after it,
    // because the take does not name the object and may move only part of the stack.
    if (!IsInStack(station, targetGuid) || !TakeFrom(*chef, *station))
        return TreeStatus::Failure;

    chef->Transition2State(PlayerStateType::Serve);
    return SuccessIf(IsInStack(chef, targetGuid));
}

TreeStatus Action::PutDown(Player* chef, int guid)
{
    EvolutionManager::LogTrack(TraceId::AiPutDown, guid);
    if (!chef)
        return TreeStatus::Failure;

    bool given = false;
    if (Station* const station = Faced(chef))
    {
        // A charged station only prevents the giving; the code goes on to tidy the Serve state
        // below and then fails. A blocked station returns at once and leaves that state alone.
        if (Charged(*chef, *station))
            EvolutionManager::LogTrack(TraceId::AiPutDownCharged);
        else if (Blocked(*chef, *station))
            return TreeStatus::Failure;
        else
            given = chef->HasContent() && GiveTo(*chef, *station);
    }
    // Also reached when no station is faced, so a call with empty hands fails but still brings the
    // chef out of Serve.
    if (!chef->HasContent())
        chef->ExitState(PlayerStateType::Serve);
    return SuccessIf(given);
}

TreeStatus Action::Pour(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiPour);
    Station* const station = Faced(chef);
    if (!station)
        return TreeStatus::Failure;
    if (Charged(*chef, *station))
        return Traced(TraceId::AiPourCharged, TreeStatus::Failure);
    if (Blocked(*chef, *station) || !chef->HasContent() || !GiveTo(*chef, *station))
        return TreeStatus::Failure;

    // The station may take just the contents and leave the plate or cooker in the chef's hands.
    // Serve then has to stay.
    if (!chef->HasContent())
        chef->ExitState(PlayerStateType::Serve);
    return TreeStatus::Success;
}

TreeStatus Action::Mix(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiMix);
    Station* const station = Faced(chef);
    if (!station || Blocked(*chef, *station))
        return TreeStatus::Failure;

    // The order matters, since evaluation stops at the first operation that succeeds: the swap is
    // tried only when neither side could take from the other.
    const bool mixed = TakeFrom(*chef, *station) || GiveTo(*chef, *station) || SwapWith(*chef, *station);
    // Any of the three operations may leave the hands full or empty, so the state is derived from
    // what is held now and not from which one worked.
    if (chef->HasContent() && !chef->CheckInState(PlayerStateType::Serve))
        chef->Transition2State(PlayerStateType::Serve);
    LowerEmptyHands(*chef);
    return SuccessIf(mixed);
}

TreeStatus Action::DishUp(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiDishUp);
    Station* const station = Faced(chef);
    if (!station || Blocked(*chef, *station))
        return TreeStatus::Failure;
    if (Charged(*chef, *station))
        return Traced(TraceId::AiDishUpCharged, TreeStatus::Failure);
    // The take alone is not enough: a chef who comes away with an empty plate gets Failure,
    // because there is no food in it.
    return SuccessIf(TakeFrom(*chef, *station) && AiTool::GetFoodInContainer(chef));
}

TreeStatus Action::Serve(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiServe);
    Station* const station = Faced(chef);
    // Two station types are accepted, so the faced station is fetched untyped and tested for both.
    // This test also covers facing nothing.
    if (!(As<StationCustomer>(station) || As<StationLuckyCat>(station)) || Blocked(*chef, *station))
        return TreeStatus::Failure;
    if (Charged(*chef, *station))
        return Traced(TraceId::AiServeCharged, TreeStatus::Failure);

    const PlayerAiComponent* const robot = PlayerAiComponent::Of(chef);
    if (!robot || !robot->CanServe() || !As<UtensilPlate>(chef->GetTopContent()))
        return TreeStatus::Failure;
    // When the plain handover is refused, a swap is tried. After a swap the chef holds what the
    // station had, so the Serve state is left only on the direct path.
    if (!GiveTo(*chef, *station))
        return SuccessIf(SwapWith(*chef, *station));

    chef->ExitState(PlayerStateType::Serve);
    return TreeStatus::Success;
}

// Called tick after tick: the first successful call begins the work and answers Running, later
// ones find the chef at work, and the one that finds the food done answers Success. The food's
// state therefore has to be tested before the work is continued or begun.
TreeStatus Action::Cut(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiCut);
    if (!chef)
        return TreeStatus::Failure;
    Station* const board = Faced<StationChoppingBoard>(chef);
    if (!board)
        return Traced(TraceId::AiCutNoBoard, TreeStatus::Failure);
    if (Blocked(*chef, *board))
        return TreeStatus::Failure;
    // This bar, death and a charged board can all strike in the middle of chopping, so each ends
    // the work as well as failing.
    if (Restricted(*chef, PlayerStateType::Cut))
        return Traced(TraceId::AiCutRestricted, QuitWork(*chef, *board));
    if (chef->CheckInState(PlayerStateType::Death))
        return Traced(TraceId::AiCutDead, QuitWork(*chef, *board));
    if (Charged(*chef, *board))
        return Traced(TraceId::AiCutCharged, QuitWork(*chef, *board));

    Food* const food = As<Food>(board->GetTopContent());
    // Overcooked food is turned away here, so that it cannot pass for finished in the next test.
    if (chef->HasContent() || !food || food->WorkingState() == KitchenUtensilState::OverCooked)
        return TreeStatus::Failure;
    // Done means that the board can do nothing more with the food, or that it is complete and not
    // wanted for a further cut. Food that arrives in that state succeeds without a single chop.
    if (!food->CanAction(ContainerType::ChoppingBoard) ||
        (food->WorkingState() >= KitchenUtensilState::Complete && !AiFood::IsForAnotherCut(chef, food)))
        return Traced(TraceId::AiCutDone, TreeStatus::Success);

    if (board->HasWorkingPlayer(chef))
        return KeepWorking(*chef);
    if (!board->TryBeginWork(chef, true))
        return TreeStatus::Failure;
    return Traced(TraceId::AiCutBegin, TreeStatus::Running);
}

TreeStatus Action::CutHugeFood(Player* chef, int target)
{
    EvolutionManager::LogTrack(TraceId::AiCutHugeFood, target);
    Station* const station = Faced<StationHugeFood>(chef);
    if (!station || Blocked(*chef, *station))
        return TreeStatus::Failure;
    if (Restricted(*chef, PlayerStateType::Cut) || chef->CheckInState(PlayerStateType::Death))
        return QuitWork(*chef, *station);
    if (Charged(*chef, *station))
        return TreeStatus::Failure;

    const Food* const portion = As<Food>(chef->GetTopContent());
    // The portion is recognised by its first element: at a station of element 7, a held food whose
    // list starts with 7 ends the work. Any other food in hand does not count as the catch of this
    // action.
    if (portion && !portion->ElementIds().empty() && portion->ElementIds().front() == station->ElementId())
    {
        chef->WorkStop();
        return TreeStatus::Success;
    }

    if (station->HasWorkingPlayer(chef))
        return TreeStatus::Running;
    // The call with false must pass before the one with true is made. The following tick's
    // HasWorkingPlayer test shows whether the chef is at work; if not, both calls are made again.
    if (!station->TryBeginWork(chef, false))
        return TreeStatus::Failure;
    station->TryBeginWork(chef, true);
    return TreeStatus::Running;
}

TreeStatus Action::Fishing(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiFishing);
    StationFishingRod* const rod = Faced<StationFishingRod>(chef);
    if (!rod || Restricted(*chef, PlayerStateType::Serve))
        return TreeStatus::Failure;
    if (Restricted(*chef, PlayerStateType::Fishing))
        return Traced(TraceId::AiFishingRestricted, QuitWork(*chef, *rod));
    if (chef->CheckInState(PlayerStateType::Death))
        return QuitWork(*chef, *rod);
    if (Charged(*chef, *rod))
        return Traced(TraceId::AiFishingCharged, TreeStatus::Failure);

    using State = StationFishingRod::FishingRodState;
    // The rod's own state decides what this tick does: a waiting rod is begun, a working one is
    // continued only by the chef who works it, and in START a chef with something in hand has
    // finished. A rod that another chef is working fails at once.
    switch (rod->FishingState())
    {
    case State::WAITING:
        // Whoever has just landed a fish may come to face the next rod.
        if (chef->HasContent())
            return Traced(TraceId::AiFishingDone, TreeStatus::Success);
        if (!rod->TryBeginWork(chef, true))
            return Traced(TraceId::AiFishingRefused, TreeStatus::Failure);
        return Traced(TraceId::AiFishingBegin, KeepWorking(*chef));
    case State::WORKING:
        return rod->HasWorkingPlayer(chef) ? KeepWorking(*chef) : TreeStatus::Failure;
    case State::START:
        return chef->HasContent() ? Traced(TraceId::AiFishingDone, TreeStatus::Success) : TreeStatus::Failure;
    default:
        return TreeStatus::Failure;
    }
}

TreeStatus Action::ShakeSlotMachine(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiShakeSlotMachine);
    Station* const machine = Faced<StationSlotMachine>(chef);
    if (!machine || chef->HasContent() || Restricted(*chef, PlayerStateType::Serve))
        return TreeStatus::Failure;
    // The second call is made only if the first passes, and both must succeed. The action never
    // answers Running, so it is over within one tick.
    return SuccessIf(machine->TryBeginWork(chef, false) && machine->TryBeginWork(chef, true));
}

TreeStatus Action::ClickButton(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiClickButton);
    return SuccessIf(chef && chef->DealClick(0));
}

// The first call releases the skill and notes the step; the following calls only compare steps
// until the cast has lasted long enough.
TreeStatus Action::CastSkill(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiCastSkill);
    PlayerAiComponent* const robot = PlayerAiComponent::Of(chef);
    if (!robot || !chef->GetRoomPlayer() || !chef->GetRoomPlayer()->PbSkill)
        return TreeStatus::Failure;

    chef->WorkStop();
    const int step = EngineBattle::Instance()->StepCountClient();
    // A reference into the component, so that setting or resetting it here carries over to the
    // next tick.
    std::optional<int>& beginFrame = robot->CastBeginFrame();
    if (beginFrame)
    {
        // With CastSteps at 48 and a release in step 100, the action runs up to step 148 and
        // succeeds in step 149. The reset then lets the next call release the skill again.
        if (step - *beginFrame <= CastSteps(*chef->GetRoomPlayer()->PbSkill))
            return TreeStatus::Running;
        beginFrame.reset();
        return TreeStatus::Success;
    }

    // Reached only when no cast is under way, so a cooldown that runs during the cast cannot turn
    // it into a failure.
    if (chef->IsSkillInCD())
        return Traced(TraceId::AiCastSkillCoolingDown, TreeStatus::Failure);
    if (!chef->ReleaseSkill(0))
        return Traced(TraceId::AiCastSkillRefused, TreeStatus::Failure);
    beginFrame = step;
    return TreeStatus::Running;
}

TreeStatus Action::TriggerSkill(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiTriggerSkill);
    PlayerAiComponent* const robot = PlayerAiComponent::Of(chef);
    if (robot)
        robot->TriggerSkill();
    return SuccessIf(robot);
}

TreeStatus Action::TriggerDealSkillInfluence(Player* chef)
{
    EvolutionManager::LogTrack(TraceId::AiTriggerDealSkillInfluence);
    PlayerAiComponent* const robot = PlayerAiComponent::Of(chef);
    if (robot)
        robot->TriggerDealSkillInfluence();
    return SuccessIf(robot);
}

TreeStatus Action::SetAvoidThorStation(Player* chef, bool avoid)
{
    PlayerAiComponent* const robot = PlayerAiComponent::Of(chef);
    if (robot)
        robot->SetAvoidThorStation(avoid);
    return SuccessIf(robot);
}

TreeStatus Action::Idle(Player* chef, int millisecond)
{
    PlayerAiComponent* const robot = PlayerAiComponent::Of(chef);
    if (!robot)
        return TreeStatus::Failure;

    PlayerAiComponent::Wander& wander = robot->Wandering();
    const int now = Function::GetStageElapsedTime();
    // An empty startTime marks a new spell of wandering. This first call answers Running whatever
    // the duration, even for 0.
    if (!wander.startTime)
    {
        wander.startTime = now;
        wander.lastTurnTime = now;
        // The first turn comes sooner than the later ones, which UpdateIdleBehavior spaces by 1000
        // to 2000.
        wander.turnInterval = RandomManager::Instance()->Range(500, 1000, chef->GetTeam());
        wander.direction = GetRandomDirection(*chef);
        UpdateIdleBehavior(*chef, wander);
        EvolutionManager::LogTrack(TraceId::AiIdleBegin, millisecond);
        return TreeStatus::Running;
    }
    // With a start at 10000 and a duration of 3000, the chef wanders through 12999 and the call at
    // 13000 ends it.
    if (now - *wander.startTime < millisecond)
    {
        UpdateIdleBehavior(*chef, wander);
        return TreeStatus::Running;
    }

    StopIdleBehavior(*chef, wander);
    EvolutionManager::LogTrack(TraceId::AiIdleDone, millisecond);
    return TreeStatus::Success;
}

TreeStatus Action::StopIdle(Player* chef)
{
    PlayerAiComponent* const robot = PlayerAiComponent::Of(chef);
    if (!robot)
        return TreeStatus::Failure;

    EvolutionManager::LogTrack(TraceId::AiStopIdle, chef->GetGuid());
    StopIdleBehavior(*chef, robot->Wandering());
    return TreeStatus::Success;
}

TreeStatus Action::WaitPlayerReborn(Player* chef)
{
    if (!chef)
        return TreeStatus::Failure;
    return chef->CheckInState(PlayerStateType::Death) ? TreeStatus::Running : TreeStatus::Success;
}

} // namespace brigade

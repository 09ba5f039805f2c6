/*
 * Checks a running battle for states that must not occur between two steps, and words the first
 * one found. FirstBreach goes through the registered objects, then the stations, the chefs and the
 * rides, and stops at the first text that is not empty. The functions in the unnamed namespace
 * judge from the present state alone. The members of BattleRules also compare with what they
 * stored at earlier calls, so leaving out steps between calls would blur what they see.
 */
#include "support/battle/BattleRules.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationChoppingBoard.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "battle/properties/PropertyData.h"
#include "battle/stages/items/ItemMove.h"
#include "physics/PhysicsManager.h"

#include <algorithm>
#include <fmt/core.h>

namespace brigade
{
namespace
{

std::string BreachOf(const AbstractContainer& container)
{
    // An object and its holder must name each other: this follows the link from the container
    // down, FirstBreach from the object up.
    for (const AbstractMoveable* content : container.GetContents())
    {
        if (!content->IsAlive())
            return "holds an object that was released";
        if (content->Parent() != &container)
            return "holds an object that lies elsewhere";
        // Counts over the whole list, so contents such as a, b, a already fail at the first a,
        // with a count of 2.
        if (std::ranges::count(container.GetContents(), content) != 1)
            return "holds an object twice";
    }
    return {};
}

bool IsInItsCells(const Station& station)
{
    const auto cells = station.GetPhysicsBoxComponent()->OwnGrids();
    // Every cell that the body claims must list the station exactly once. all_of is true for an
    // empty range, so a body without cells has to be ruled out first.
    return !cells.empty() && std::ranges::all_of(cells, [&](const Grid* cell)
                                                 { return std::ranges::count(cell->Stations(), &station) == 1; });
}

std::string BreachOf(const Station& station)
{
    const PhysicsBoxComponent* const box = station.GetPhysicsBoxComponent();
    // A station stands on the map when nothing holds it and it is active. Its box must be active
    // exactly then, so a difference either way is a breach.
    const bool stands = !station.Parent() && station.ActiveSelf();
    if (box->GetActive() != stands)
        return stands ? "stands there without a body" : "has a body, although it is held or hidden";
    // Groups are exempt from the cell check, and so is a station that is held or hidden.
    if (stands && station.GetStationType() != StationType::StationGroup && !IsInItsCells(station))
        return "is missing in its cells";

    // The opposite link, from the chef to his workplace, is checked in the overload for chefs.
    for (const Player* worker : station.WorkingPlayers())
        if (worker->OperationStation() != &station)
            return fmt::format("lists {}, who does not work there", worker->GetGuid());
    return {};
}

/// Whether a chef walks through the floor.
bool IsSunk(const Player& chef)
{
    // He is sunk only if every ground he touches lies more than LandingHeight above him. One
    // ground below that, or a guid that has no object any more, clears him.
    const auto grounds = chef.GetContactGroundIDs();
    const auto isAbove = [&](int guid)
    {
        const AbstractMoveable* const ground = MoveableManager::Instance()->GetMoveable(guid);
        return ground && ground->Position().Y > chef.Position().Y + ItemMove::LandingHeight;
    };
    // A chef without any contact is not sunk, and neither is one who is just dropping.
    return !grounds.empty() && std::ranges::all_of(grounds, isAbove) &&
           !PhysicsManager::Instance()->IsDroping(*chef.GetPhysicsComponent());
}

std::string BreachOf(const Player& chef)
{
    using enum PlayerStateType;
    const Station* const workplace = chef.OperationStation();
    if (workplace && !workplace->HasWorkingPlayer(&chef))
        return "works where nobody knows of it";
    // Whoever operates a chopping board needs a food on top of it that the board can still act on;
    // an empty board or anything but a food there is a breach.
    const auto* const board = As<StationChoppingBoard>(workplace);
    const auto* const food = board ? As<Food>(board->GetTopContent()) : nullptr;
    if (board && (!food || !food->CanAction(ContainerType::ChoppingBoard)))
        return "chops nothing";
    if (!workplace && (chef.CheckInState(Cut, Wash) || chef.CheckInState(Fishing)))
        return "works nowhere";
    // Both sides are bools, so this fails in either direction: a station without the Push state,
    // or the state without a station.
    if ((chef.PushStation() != nullptr) != chef.CheckInState(Push))
        return "is welded to a station without pushing it, or pushes nothing";

    // Death, fishing or an entry in States() may account for a count that is not 0. Without them,
    // each count must be back at 0, or a restriction has outlived its cause.
    const bool isBusy = chef.CheckInState(Death, Fishing) || !chef.Data()->States().empty();
    if (!isBusy && std::ranges::any_of(chef.Data()->PlayerStateLables(), [](int count) { return count != 0; }))
        return "is restricted for no reason";

    if (chef.ContentCount() > 1)
        return "holds two things";
    if (IsSunk(chef))
        return "walks below the floor";
    if (chef.Failed() && (workplace || chef.PushStation() || chef.CheckInState(Run, Dash)))
        return "is out, and goes on";

    // Robots leave here, because the two rules below are about what a robot left behind when it
    // stopped steering this chef.
    if (chef.AIComponent()->IsRobot())
        return chef.CheckInState(Push) ? "pushes, and no robot ever stops that" : "";
    if (chef.GetNavigateComponent()->IsNavigating())
        return "is walked by a robot that has left";
    if (AiManager::Instance()->IsProcessingCookerWarning(&chef))
        return "is on the way to a pot for a robot that has left";
    return {};
}

/// Whether an object moves only by mistake: it is hidden, or a platform that waits.
bool MustRest(const AbstractMoveable& object)
{
    const MoveComponent* const mover = object.GetMoveComponent();
    // An idle mover obliges only an ItemMove to rest; other objects with one are judged by the
    // next line alone.
    const bool waits = mover && mover->CurrMoveState() == MoveState::Idle && As<ItemMove>(&object);
    return waits || (!object.ActiveSelf() && !object.Parent() && !object.EnableMoved());
}

/// Whether a body is a platform's passenger only by mistake.
bool IsAstray(const PhysicsComponent& passenger, const MoveComponent& platform)
{
    const PhysicsComponent& deck = *platform.BindMoveable()->GetPhysicsComponent();
    // Standing beside the platform or overlapping its box is enough to belong to it; only a
    // passenger for whom both fail is astray.
    return !platform.StandsBeside(passenger) && !passenger.BoundingBox().Overlaps(deck.BoundingBox());
}

} // namespace

std::string BattleRules::BreachOfLife(const Player& chef)
{
    using enum PlayerStateType;
    // A chef who is seen for the first time starts as alive and without a cause.
    Life& life = mLives[chef.GetGuid()];
    // Stores the new state and yields the old one, so that the two together show a change since
    // the last call.
    const bool wasDead = std::exchange(life.isDead, chef.CheckInState(Death));
    // He has just been reborn: causes from his former life no longer count.
    if (wasDead && !life.isDead)
        life = {};

    // Another chef less than 2 away is taken as a possible pusher, without proof that he pushed.
    const auto mayPushHim = [&](const Player* other)
    { return other != &chef && FPVector::Distance(other->Position(), chef.Position()) < 2; };
    // Once set, the cause stays until the next rebirth. It is updated before the test below, so a
    // dash in the very step of the death still counts.
    life.hasCause |=
        chef.CheckInState(Run, Dash) || std::ranges::any_of(MoveableManager::Instance()->GetAllPlayers(), mayPushHim);
    // Only the step in which he dies counts, and only with a height below -1; later steps of the
    // same death report nothing.
    const bool drowns = life.isDead && !wasDead && chef.Position().Y < -1;
    return drowns && !life.hasCause ? "is reborn and drowns again, without a cause" : "";
}

bool BattleRules::HasMovedAtRest(const AbstractMoveable& object)
{
    if (!MustRest(object))
    {
        // Forgets the place, so that the next rest is measured from where it begins.
        mResting.erase(object.GetGuid());
        return false;
    }
    // try_emplace leaves an existing entry alone, so this compares with the place where the rest
    // began, not with the last step, and even a slow drift is found. The first call of a rest only
    // records.
    const auto [last, isNew] = mResting.try_emplace(object.GetGuid(), object.Position());
    return !isNew && last->second != object.Position();
}

std::string BattleRules::BreachOfRides()
{
    // The pairs are raw pointers. One from the last step is dereferenced only when the new set
    // holds it too, so its objects still exist; otherwise it is merely compared. A passenger who
    // is astray at step 10 is thus reported at step 11, if he still is.
    std::set<std::pair<const MoveComponent*, const PhysicsComponent*>> astray;
    for (const auto& mover : MoveComponentManager::Instance()->AllMoveComponents())
    {
        if (mover->GetMoveType() != MoveType::Plane || !As<ItemMove>(mover->BindMoveable()))
            continue;
        for (const PhysicsComponent* passenger : mover->BindPhysicsComponents())
            if (IsAstray(*passenger, *mover))
                astray.emplace(mover.get(), passenger);
    }

    // Who has just been taken elsewhere gets off in the next step.
    for (const auto& ride : std::exchange(mAstray, astray))
        if (astray.contains(ride))
            return fmt::format("{} carries {}, which is elsewhere", ride.first->BindObjectKey(), ride.second->GUID());
    return {};
}

std::string BattleRules::FirstBreach()
{
    const MoveableManager& registry = *MoveableManager::Instance();
    // A station with key K2 and guid 17 reads "station K2 17 is missing in its cells".
    const auto name = [](const AbstractMoveable& object, const std::string& breach)
    {
        const auto* const station = As<Station>(&object);
        return fmt::format("{} {} {}",
                           object.Is<Player>() ? "chef"
                           : station           ? "station " + station->Key()
                                               : "object",
                           object.GetGuid(), breach);
    };

    for (const AbstractMoveable* object : registry.GetAllMoveables())
    {
        const AbstractContainer* const parent = object->Parent();
        if (parent && std::ranges::count(parent->GetContents(), object) != 1)
            return name(*object, "is held by a container that does not hold it");
        if (HasMovedAtRest(*object))
            return name(*object, "is hidden or waits, and moves");
        if (const auto* const container = As<AbstractContainer>(object))
            if (const std::string breach = BreachOf(*container); !breach.empty())
                return name(*object, breach);
    }
    for (const Station* station : registry.GetAllStation())
        if (const std::string breach = BreachOf(*station); !breach.empty())
            return name(*station, breach);
    for (const Player* chef : registry.GetAllPlayers())
    {
        if (const std::string breach = BreachOf(*chef); !breach.empty())
            return name(*chef, breach);
        if (const std::string breach = BreachOfLife(*chef); !breach.empty())
            return name(*chef, breach);
    }
    // Reached only when no other rule is broken, so mAstray keeps its older content after a step
    // with another breach.
    return BreachOfRides();
}

} // namespace brigade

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
#include "battle/properties/PropertyData.h"

#include <algorithm>
#include <fmt/core.h>

namespace brigade
{
namespace
{

std::string BreachOf(const AbstractContainer& container)
{
    for (const AbstractMoveable* content : container.GetContents())
    {
        if (!content->IsAlive())
            return "holds an object that was released";
        if (content->Parent() != &container)
            return "holds an object that lies elsewhere";
        if (std::ranges::count(container.GetContents(), content) != 1)
            return "holds an object twice";
    }
    return {};
}

bool IsInItsCells(const Station& station)
{
    const auto cells = station.GetPhysicsBoxComponent()->OwnGrids();
    return !cells.empty() && std::ranges::all_of(cells, [&](const Grid* cell)
                                                 { return std::ranges::count(cell->Stations(), &station) == 1; });
}

std::string BreachOf(const Station& station)
{
    const PhysicsBoxComponent* const box = station.GetPhysicsBoxComponent();
    const bool stands = !station.Parent() && station.ActiveSelf();
    if (box->GetActive() != stands)
        return stands ? "stands there without a body" : "has a body, although it is held or hidden";
    if (stands && station.GetStationType() != StationType::StationGroup && !IsInItsCells(station))
        return "is missing in its cells";

    for (const Player* worker : station.WorkingPlayers())
        if (worker->OperationStation() != &station)
            return fmt::format("lists {}, who does not work there", worker->GetGuid());
    return {};
}

std::string BreachOf(const Player& chef)
{
    using enum PlayerStateType;
    const Station* const workplace = chef.OperationStation();
    if (workplace && !workplace->HasWorkingPlayer(&chef))
        return "works where nobody knows of it";
    const auto* const board = As<StationChoppingBoard>(workplace);
    const auto* const food = board ? As<Food>(board->GetTopContent()) : nullptr;
    if (board && (!food || !food->CanAction(ContainerType::ChoppingBoard)))
        return "chops nothing";
    if (!workplace && (chef.CheckInState(Cut, Wash) || chef.CheckInState(Fishing)))
        return "works nowhere";
    if ((chef.PushStation() != nullptr) != chef.CheckInState(Push))
        return "is welded to a station without pushing it, or pushes nothing";

    const bool isBusy = chef.CheckInState(Death, Fishing) || !chef.Data()->States().empty();
    if (!isBusy && std::ranges::any_of(chef.Data()->PlayerStateLables(), [](int count) { return count != 0; }))
        return "is restricted for no reason";

    if (chef.AIComponent()->IsRobot())
        return chef.CheckInState(Push) ? "pushes, and no robot ever stops that" : "";
    if (chef.GetNavigateComponent()->IsNavigating())
        return "is walked by a robot that has left";
    if (AiManager::Instance()->IsProcessingCookerWarning(&chef))
        return "is on the way to a pot for a robot that has left";
    return {};
}

} // namespace

std::string BattleRules::FirstBreach()
{
    const MoveableManager& registry = *MoveableManager::Instance();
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
        if (const auto* const container = As<AbstractContainer>(object))
            if (const std::string breach = BreachOf(*container); !breach.empty())
                return name(*object, breach);
    }
    for (const Station* station : registry.GetAllStation())
        if (const std::string breach = BreachOf(*station); !breach.empty())
            return name(*station, breach);
    for (const Player* chef : registry.GetAllPlayers())
        if (const std::string breach = BreachOf(*chef); !breach.empty())
            return name(*chef, breach);
    return {};
}

} // namespace brigade

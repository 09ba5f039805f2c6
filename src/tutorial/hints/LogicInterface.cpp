/*
 * Answers hint questions from the current state of the chef's hands, the plates and the orders.
 * The questions about serving share one test, which looks up the food on a plate among a team's
 * orders. The questions about all plates fetch the full list first and then narrow it by state or
 * by holder.
 */
#include "tutorial/hints/LogicInterface.h"

#include "battle/engine/DbStageManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationAutoSink.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/stations/StationPlateTable.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/OrderManager.h"

#include <algorithm>

namespace brigade
{

namespace
{

Order* OrderCompletedBy(AbstractMoveable* object, Team team)
{
    const auto* const plate = As<UtensilPlate>(object);
    // Only the first content of the plate is looked up. An empty plate, or an object that is no
    // plate, gives null without asking the orders.
    const Food* const food = plate ? As<Food>(plate->GetContent(0)) : nullptr;
    return food ? OrderManager::Instance()->CheckFood(food, team) : nullptr;
}

bool IsDirtyPlate(AbstractMoveable* object)
{
    const auto* const plate = As<UtensilPlate>(object);
    return plate && plate->GetPlateState() == PlateState::Dirty;
}

} // namespace

bool LogicInterface::PlayerHasFoodSourceToCut(const Player& chef)
{
    const Food* const food = As<Food>(chef.GetContent(0));
    // The recipe check goes by the first element id alone, so a source food must have at least
    // one.
    return food && food->IsSourceFood() &&
           DbStageManager::Instance()->CheckElementAction(food->ElementIds().front(), CookingFoodAction::Cut);
}

Order* LogicInterface::GetServeDish(const Player& chef)
{
    return OrderCompletedBy(chef.GetContent(0), chef.GetTeam());
}

bool LogicInterface::GetCanServePlate(const Player& chef)
{
    const auto all = MoveableManager::Instance()->GetAllContainers(ContainerType::Plate);
    // FilterPlates erases in place and takes base pointers, hence this separate list.
    std::vector<AbstractMoveable*> plates(all.begin(), all.end());
    FilterPlates(plates);
    // Narrowing to the reachable ones would not change the answer: it never empties a list.
    return std::ranges::any_of(plates,
                               [&](AbstractMoveable* plate) { return OrderCompletedBy(plate, chef.GetTeam()); });
}

void LogicInterface::FilterPlates(std::vector<AbstractMoveable*>& plates)
{
    std::erase_if(plates,
                  [](AbstractMoveable* object)
                  {
                      // The null test has to stay first, since the later ones use the plate.
                      const auto* const plate = As<UtensilPlate>(object);
                      return !plate || !plate->HasContent() || As<StationCustomer>(plate->Parent()) ||
                             IsDirtyPlate(object) || plate->WorkingState() == KitchenUtensilState::OverCooked;
                  });
}

bool LogicInterface::PlayerHasDirtyPlate(const Player& chef)
{
    return IsDirtyPlate(chef.GetContent(0));
}

bool LogicInterface::NeedWashPlate(const Player& chef, std::vector<AbstractMoveable*>& target)
{
    const auto all = MoveableManager::Instance()->GetAllContainers(ContainerType::Plate);
    std::vector<AbstractContainer*> plates(all.begin(), all.end());
    GetSelfTeamPlates(chef.GetTeam(), plates, false);
    // Cleared even when nothing is found, so the caller never keeps plates from an earlier call.
    target.clear();
    // The parent must be a station, so a dirty plate in a chef's hands does not count.
    for (AbstractContainer* const plate : plates)
        if (As<Station>(plate->Parent()) && !As<StationAutoSink>(plate->Parent()) && IsDirtyPlate(plate))
            target.push_back(plate);
    return !target.empty();
}

void LogicInterface::GetSelfTeamPlates(Team team, std::vector<AbstractContainer*>& plates, bool isGet)
{
    std::erase_if(plates,
                  [&](const AbstractContainer* plate)
                  {
                      AbstractContainer* const holder = plate->Parent();
                      // A plate that nobody holds belongs to no rival and stays.
                      if (!holder || holder->GetTeam() == team)
                          return false;
                      // These holders lose their plates whatever isGet says, and even when they
                      // belong to no team.
                      if (As<StationAutoSink>(holder) || As<StationPlateTable>(holder) || As<Player>(holder))
                          return true;
                      // For example, a plate on a rival's table goes when isGet is false and stays
                      // when it is true, while one on a table of Team::NoTeam stays in both cases.
                      return As<Station>(holder) && !isGet && holder->GetTeam() != Team::NoTeam;
                  });
}

} // namespace brigade

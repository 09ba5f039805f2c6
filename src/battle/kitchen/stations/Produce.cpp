/*
 * Reads a station's food list for the current stage, counts how many production intervals have
 * passed and creates the items. PutOn hands the id to Make, which tells elements from element
 * models by its size and builds the food, with a plate if needed.
 */
#include "battle/kitchen/stations/Produce.h"

#include "battle/engine/EngineBattle.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

std::optional<FoodCreatorConfig> Produce::ListOf(const Station& station)
{
    const int stageId = EngineBattle::Instance()->DataStage()->id();
    auto list = FoodCreatorConfigData::GetFoodCreatorConfig(stageId, station.GetStationId());
    // An empty list is logged but still returned, so callers must cope with having nothing to draw
    // from.
    if (list && list->ElementIds().empty() && list->ElementModelIds().empty())
        Debugger::LogError("The food list of station {0} is empty.", station.GetStationId());
    return list;
}

std::optional<FoodCreatorConfig> Produce::RequiredListOf(const Station& station)
{
    auto list = ListOf(station);
    if (!list)
        Debugger::LogError("The stage has no food list for station {0}.", station.GetStationId());
    return list;
}

std::pair<int, int> Produce::IntervalsIn(int milliseconds, const FoodCreatorConfig& list)
{
    const int64_t interval = list.IntervalTime().AsLong();
    // Guards the division. Otherwise 2500 ms at an interval of 1000 gives {2, 500}, and the
    // remainder can be carried into the next call.
    if (interval == 0)
        return {0, milliseconds};
    return {static_cast<int>(milliseconds / interval), static_cast<int>(milliseconds % interval)};
}

void Produce::PutOn(Station& target, int id)
{
    // An id that yields no item leaves the station as it was.
    if (AbstractMoveable* const item = Make(id))
        target.PutContent(item, 0, true);
}

AbstractMoveable* Produce::Make(int id)
{
    constexpr int LastElementId = 10000;

    // An empty list draws 0, and has been logged.
    if (id == 0)
        return nullptr;
    // The limit is inclusive: 10000 is still an element, 10001 a model.
    if (id <= LastElementId)
        return FoodFactory::Get(id, ContainerType::Table, Team::NoTeam);

    const auto* const model = DataManager::Instance()->Get<RES::PB_ElementsModel>(id);
    if (!model)
        return nullptr;
    if (static_cast<ContainerType>(model->container_type()) != ContainerType::Plate)
        return FoodFactory::Get(model, Team::NoTeam);

    Utensil* const plate = UtensilFactory::Get(ContainerType::Plate, Team::NoTeam);
    // If the food cannot be made, the plate is returned empty.
    if (Food* const food = FoodFactory::Get(model, Team::NoTeam))
        plate->PutContent(food, 0, true);
    return plate;
}

} // namespace brigade

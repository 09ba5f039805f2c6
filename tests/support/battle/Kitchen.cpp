/*
 * Starts a battle on the sample tables with some rows changed, and lets a test place chefs, fill
 * holders and use stations. The tables must be in place before the battle begins and outlast it,
 * which the order of the base classes ensures: KitchenSurroundings is built before LocalBattle and
 * destroyed after it. StandAt and Use set a chef's position directly, whereas WalkAndUse and
 * WalkTo steer him with a Walker while the battle runs.
 */
#include "support/battle/Kitchen.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/FoodFactory.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "config/DataManager.h"
#include "fixedpoint/FPMath.h"
#include "plans/MapBuilder.h"
#include "support/battle/Walker.h"

#include "PB_MapStationData.pb.h"
#include "element.pb.h"
#include "keywords_client.pb.h"

#include <fmt/core.h>
#include <fstream>
#include <sstream>
#include <stdexcept>

namespace brigade
{

TableRowTexts::value_type MenuRow(int id, const std::vector<int>& formulas)
{
    std::string row = fmt::format("id: {}", id);
    // Doubled braces are fmt's way to write single ones. Each formula adds an entry of weight 1,
    // which makes all of them equally likely.
    for (const int formula : formulas)
        row += fmt::format(" single_order_config_array {{ order_id: {} order_weight: 1 order_group_id: -1 }}", formula);
    return {"battle_order_config", row};
}

TableRowTexts::value_type RecipeRow(int element, const std::string& action, int result)
{
    // Rises with every call, to 20001, then 20002, even when the id goes unused because a row is
    // found below.
    static int lastId = 20000;
    const std::string type = "COOKING_FOOD_ACTION_" + action;
    // The row is made before the kitchen that will take it, so this loads tables of its own for
    // the search in DataManager.
    SampleTables tables(BRIGADE_SAMPLE_FILES);
    tables.UseTestTables();
    int id = ++lastId;
    // Reusing the id of the recipe for the same element and action makes the new row take its
    // place, instead of standing beside it.
    for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_ElementsTransform>())
        if (row.element_id() == element && RES::CookingFoodAction_Name(row.transform_type()) == type)
            id = row.id();
    return {"elements_transform",
            fmt::format("id: {} element_id: {} transform_type: {} result_element_id: {}", id, element, type, result)};
}

KitchenSurroundings::KitchenSurroundings(const TableRowTexts& rows, TablesOf whose) : tables(BRIGADE_SAMPLE_FILES)
{
    if (whose == TablesOf::Tests)
        tables.UseTestTables();
    for (const int stage : Stages::All)
        tables.Set("battle_info", "id: " + std::to_string(stage) + " begin_show_joystick_time: 0");
    // Set after the rows above, so that a caller's row for the same stage has the last word.
    for (const auto& [table, row] : rows)
        tables.Set(table, row);
}

Kitchen::Kitchen(std::string_view plan, const RoomSetup& setup, const TableRowTexts& rows)
    : Kitchen(MapOf(plan), setup, rows)
{
}

Kitchen::Kitchen(const PB_MapStationData::PB_MapStations& map, const RoomSetup& setup, const TableRowTexts& rows,
                 TablesOf whose)
    : KitchenSurroundings(rows, whose), LocalBattle(map, setup)
{
    Run();
}

Kitchen::Kitchen(const RoomSetup& setup, const TableRowTexts& rows, TablesOf whose)
    : KitchenSurroundings(rows, whose), LocalBattle(tables.MapOf(setup.stage), setup)
{
    Run();
}

PB_MapStationData::PB_MapStations Kitchen::MapOf(std::string_view text)
{
    std::ostringstream legend;
    legend << std::ifstream(BRIGADE_SAMPLE_LEGEND).rdbuf();
    // The legend and the text go into the same plan, the legend first.
    Plan plan;
    plan.Read(legend.str());
    plan.Read(text);
    return BuildMap(plan);
}

Station& Kitchen::At(std::string_view key) const
{
    // "K" becomes "K1", while "K2" stays as it is.
    const std::string whole = std::string(key) + (key.size() == 1 ? "1" : "");
    Station* const station = MoveableManager::Instance()->GetStationByKey(whole);
    // The errors logged so far go into the exception, since they may tell why the station is
    // missing.
    if (!station)
        throw std::out_of_range("no station " + whole + "\n" + Errors());
    return *station;
}

void Kitchen::StandAt(std::string_view key, int seat)
{
    const Station& station = At(key);
    Player& chef = Chef(seat);
    const Cell target = Walker::CellOf(station.Position());

    // Of the free sides, the nearest.
    std::optional<FPVector> place;
    for (const Cell side : Sides)
    {
        // The distance is measured from where the chef is now. The comparison is strict, so on a
        // tie the earlier of the Sides stays.
        const FPVector front(target.x + side.x, 0, target.z + side.z);
        if (Walker::IsFloor(target + side) &&
            (!place || FPVector::Distance(front, chef.Position()) < FPVector::Distance(*place, chef.Position())))
            place = front;
    }
    if (!place)
        throw std::out_of_range("no floor beside " + std::string(key));
    chef.SetPosition(*place);
    // Both points are at height 0, so the chef turns level, however high the station lies.
    chef.SetPlayerDegree(chef.GetDegree(FPVector(target.x, 0, target.z) - *place));
}

void Kitchen::Use(std::string_view key, int seat)
{
    StandAt(key, seat);
    Click(seat, At(key).GetGuid());
    Run();
}

void Kitchen::WalkAndUse(std::string_view key, int seat)
{
    if (!Walk(At(key), seat))
        throw std::runtime_error("seat " + std::to_string(seat) + " does not get to " + std::string(key));
    Click(seat);
    Run();
}

bool Kitchen::WalkTo(FPVector place, int seat)
{
    return Walk(place, seat);
}

template <class Target>
bool Kitchen::Walk(const Target& target, int seat)
{
    Walker walker(*this, seat);
    // Each approach is followed by two steps, so the loop ends after 15 seconds of battle time at
    // the latest.
    for (int steps = 0; steps < Seconds(15) && !IsOver(); steps += 2)
    {
        if (walker.Approach(target))
            return true;
        Run(2);
    }
    // Centres the stick after a failure, or the chef would go on walking in the steps that the
    // test runs next.
    Stick(seat, {});
    Run(2);
    return false;
}

Food& Kitchen::PutFood(AbstractContainer& holder, const std::vector<int>& elements)
{
    for (const auto& model : DataManager::Instance()->GetIntALL<RES::PB_ElementsModel>())
    {
        // The elements are compared in order and in full: {11, 31} matches a model that lists 11
        // and 31, {31, 11} or {11} does not.
        if (static_cast<ContainerType>(model.container_type()) != holder.GetVirtualType() ||
            !std::equal(elements.begin(), elements.end(), model.element_ids().begin(), model.element_ids().end()))
            continue;
        Food& food = *FoodFactory::Get(&model, Team::NoTeam);
        holder.PutContent(&food, 0, true);
        return food;
    }
    throw std::invalid_argument("these elements have no form in that holder");
}

Utensil& Kitchen::PutUtensil(AbstractContainer& holder, ContainerType type, const std::vector<int>& elements)
{
    // The utensil is filled before it is put down. If PutFood throws because there is no such
    // form, the holder has not been touched.
    Utensil& utensil = *UtensilFactory::Get(type, holder.GetTeam());
    if (!elements.empty())
        PutFood(utensil, elements);
    holder.PutContent(&utensil, 0, true);
    return utensil;
}

std::vector<int> Kitchen::ElementsIn(const AbstractContainer& holder)
{
    const auto* const food = dynamic_cast<const Food*>(holder.GetInsideContent());
    return food ? std::vector<int>(food->ElementIds().begin(), food->ElementIds().end()) : std::vector<int>();
}

std::string Kitchen::Errors() const
{
    std::string errors;
    for (const auto& line : log.lines)
        if (line.level == LogLevel::Error)
            errors += line.text + '\n';
    return errors;
}

} // namespace brigade

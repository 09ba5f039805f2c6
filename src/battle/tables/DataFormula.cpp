/*
 * Gives the battle code access to a stage's order row, with some durations converted, and to the
 * row of its mode. Nothing is copied or cached: each call reads the rows, which must outlive the
 * object. The mode's class chooses at construction whether the special order group counts beside
 * the normal one. Visiting the orders and checking a cuisine both follow that choice, so they
 * cover the same groups.
 */
#include "battle/tables/DataFormula.h"

#include <algorithm>

#include "battle_mode_info.pb.h"

namespace brigade
{

namespace
{

/// Whether the visitor stopped the walk.
bool VisitGroup(const RES::PB_BattleOrderConfigGroup& group, const OnVisitOrderIds& visitor)
{
    // The visitor's true ends the loop at once and is passed on, so that the caller can skip the
    // next group too.
    for (const RES::SingleOrderConfig& entry : group.single_order_config_array())
        if (visitor(entry.order_id()))
            return true;
    return false;
}

bool AllowsCuisine(const RES::PB_BattleOrderConfigGroup& group, int groupId)
{
    const auto& cuisines = group.formula_group_ids();
    // An empty list allows no cuisine.
    return std::find(cuisines.begin(), cuisines.end(), groupId) != cuisines.end();
}

} // namespace

int DataFormula::Id() const
{
    return mOrder.id_key();
}

int DataFormula::FormulaFirstNum() const
{
    return mOrder.first_order_count();
}

int DataFormula::FormulaMinNum() const
{
    return mOrder.min_order_count();
}

int DataFormula::FormulaMaxNum() const
{
    return mOrder.max_order_count();
}

int DataFormula::RefParam1() const
{
    return mOrder.order_refresh_param1();
}

int DataFormula::RefParam2() const
{
    return mOrder.order_refresh_param2();
}

int DataFormula::RefParam3() const
{
    return mOrder.order_refresh_param3();
}

int DataFormula::BattleTime() const
{
    // The table has seconds: 180 becomes 180000.
    return mOrder.battle_time() * 1000;
}

int DataFormula::ShowSecondTime() const
{
    return mOrder.battle_show_second_time();
}

int DataFormula::CountDownTime() const
{
    return mOrder.battle_show_count_down_time();
}

int DataFormula::FinalTime() const
{
    // Unlike the battle time, this value is handed on without a factor.
    return mOrder.final_time();
}

const std::string& DataFormula::FinalTimeBuffKey() const
{
    return mOrder.final_time_buff_id_str();
}

int DataFormula::FinishIncreaseTime() const
{
    // Scaled by 1000 like the two reductions below, so that the three can be combined with the
    // battle time.
    return mOrder.serve_increase_time() * 1000;
}

int DataFormula::FinishReduceTime() const
{
    return mOrder.serve_reduce_time() * 1000;
}

int DataFormula::OutReduceTime() const
{
    return mOrder.order_out_reduce_time() * 1000;
}

void DataFormula::VisitAllOrderIds(const OnVisitOrderIds& visitor) const
{
    // The special group is visited only if the visitor did not stop in the normal one. An order
    // listed in both groups is visited twice.
    if (!VisitGroup(mOrder.order_group(), visitor) && mGroups == Groups::NormalAndSpecial)
        VisitGroup(mOrder.spec_order_group(), visitor);
}

bool DataFormula::IsContainGroupId(int groupId) const
{
    // One group is enough; the special group is ignored for a mode that uses only the normal one.
    return AllowsCuisine(mOrder.order_group(), groupId) ||
           (mGroups == Groups::NormalAndSpecial && AllowsCuisine(mOrder.spec_order_group(), groupId));
}

int DataCustomerRace::WinCondition() const
{
    return mRow.win_customer_count();
}

int DataCustomerRace::Round() const
{
    return mRow.round_count();
}

bool DataCustomerRace::AllAppear() const
{
    // Only 1 means yes; any other number counts as no.
    return mRow.show_all_order() == 1;
}

int DataSlotMachine::SlotRefreshFood() const
{
    return mRow.slot_refresh_food_count();
}

} // namespace brigade

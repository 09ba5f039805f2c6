/*
 * Completes freshly read table rows: each public method takes ids from its row, looks up the rows
 * they name through Find and stores copies inside the row, leaving the ids in place. Methods that
 * fill lists append to them, so a second run on the same row would double the entries. The casts
 * from Message are unchecked, so the caller must pass the row type that the method expects.
 */
#include "config/TableLinks.h"

#include "config/DataManager.h"

#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

using google::protobuf::Message;
using google::protobuf::RepeatedField;
using google::protobuf::RepeatedPtrField;

template <class Row>
const Row* Find(int id)
{
    return DataManager::Instance()->Get<Row>(id);
}

/// A condition of the catalogue, with the parameters that a stage gives it.
void AddCondition(const RES::OverConditionParam& parameters, RepeatedPtrField<RES::PB_OverCondition>& conditions)
{
    if (const auto* catalogued = Find<RES::PB_OverCondition>(parameters.condition_id()))
    {
        RES::PB_OverCondition& condition = *conditions.Add();
        // This assignment replaces the whole message, so the stage's parameters must follow it.
        // Working on a copy keeps the catalogue's row unchanged for other stages.
        condition = *catalogued;
        *condition.mutable_condition_param() = parameters;
    }
}

void AddPerformances(const RepeatedField<int32_t>& ids,
                     RepeatedPtrField<RES::PB_BMSlotMachinePerformance>& performances)
{
    // Positions need not match the ids: for 4, 9, 4 with no row 9, the result is two copies of row
    // 4.
    for (const int id : ids)
        if (const auto* performance = Find<RES::PB_BMSlotMachinePerformance>(id))
            *performances.Add() = *performance;
}

} // namespace

void TableLinks::Order(Message& row)
{
    auto& order = static_cast<RES::PB_Order&>(row);
    // An id of 0 or less counts as no group: nothing is looked up and the field stays unset.
    if (order.order_group_id() > 0)
        if (const auto* group = Find<RES::PB_BattleOrderConfigGroup>(order.order_group_id()))
            *order.mutable_order_group() = *group;
    if (order.spec_order_group_id() > 0)
        if (const auto* group = Find<RES::PB_BattleOrderConfigGroup>(order.spec_order_group_id()))
            *order.mutable_spec_order_group() = *group;
}

void TableLinks::Formula(Message& row)
{
    auto& formula = static_cast<RES::PB_Formula&>(row);
    // Unlike in Order, an id of 0 is looked up too.
    if (const auto* group = Find<RES::PB_FormulaGroup>(formula.formula_group_id()))
        *formula.mutable_formula_group() = *group;
}

void TableLinks::SlotMachine(Message& row)
{
    auto& machine = static_cast<RES::PB_BMSlotMachine&>(row);
    AddPerformances(machine.gold_order_performance_id(), *machine.mutable_gold_order_performance_array());
    AddPerformances(machine.sliver_order_performance_id(), *machine.mutable_sliver_order_performance_array());
}

void TableLinks::Endless(Message& row)
{
    auto& endless = static_cast<RES::PB_BMEndless&>(row);
    if (const auto* periods = Find<RES::PB_BMEndlessTimeConfigGroup>(endless.time_config_group_id()))
        *endless.mutable_time_config_group() = *periods;
    // The loop reads one list and grows another, so its iterators stay valid.
    for (const auto& parameters : endless.over_condition_param_array())
        AddCondition(parameters, *endless.mutable_over_condition_array());
}

void TableLinks::Pve(Message& row)
{
    auto& stage = static_cast<RES::PB_BMPVE&>(row);
    for (const auto& parameters : stage.over_condition_param_array())
        if (!parameters.star_param().empty())
            AddCondition(parameters, *stage.mutable_over_condition_array());
}

void TableLinks::School(Message& row)
{
    auto& stage = static_cast<RES::BM_School&>(row);
    for (const auto& parameters : stage.over_condition_param_array())
        if (parameters.condition_id() != 0)
            AddCondition(parameters, *stage.mutable_over_condition_array());
}

} // namespace brigade

/*
 * Fills the property sets of stations and orders when each is set up. Both Init methods hand the
 * team and the owner to PropertyData, attach formulas, copy numbers of the config row into part B
 * of the properties, and call InitDefaultValues last. The formulas go from a property back to its
 * owner's team and read that team's values, so results depend on the team as well as on the row.
 */
#include "battle/properties/KitchenData.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/kitchen/Station.h"
#include "battle/orders/Order.h"
#include "battle/properties/PropertyCatalogue.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/TeamManager.h"

#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

/// The properties of the team that a property's owner belongs to; null when that team takes no part.
const PropertyData* TeamDataOf(const Property& property)
{
    const Team team = property.GetPropertyGroup().GetPropertyData().GetTeam();
    const TeamController* const record = TeamManager::Instance()->GetTeamController(team);
    return record ? record->Data() : nullptr;
}

// The result grows with the team's ability x but levels off towards A + B / C. With A = 1, B = 2,
// C = 1 and D = 100, an x of 100 gives 1 + 200 / 200 = 2.
FP CookingSpeedTerm(const Property& p)
{
    const PropertyData* const team = TeamDataOf(p);
    if (!team)
        return 0;
    // The distance from StationWashValue picks the matching ability, so both enum runs must keep
    // the same order: StationWashValue + 2 reads TeamWashAbility + 2.
    const FP x = team->GetPropertyValue(CPropType::TeamWashAbility + (p.PropType() - CPropType::StationWashValue));
    return p.A() + p.B() * x / (p.C() * x + p.D());
}

template <CPropType TeamProperty>
FP TeamValueTerm(const Property& p)
{
    const PropertyData* const team = TeamDataOf(p);
    return team ? team->GetPropertyValue(TeamProperty) : FP::Zero;
}

} // namespace

void TableData::Init(Station& station)
{
    PropertyData::Init(station.GetTeam(), PropGroup::StationProp, &station);
    SetBaseFormula(CPropType::StationWashValue, CPropType::StationOtherValue, CookingSpeedTerm);

    // A station without a row still gets its formulas, but none of the warning numbers.
    if (const RES::PB_Station* row = station.PbStation())
    {
        SetPropOpValue(CPropType::StationBeforeWarningSpeed, PropOPType::B, row->to_warn_speed());
        SetPropOpValue(CPropType::StationBeforeWarningValue, PropOPType::B, row->to_warn_value());
        // At school the warning comes at a pace of its own, and nothing burns.
        if (GameRoom::Instance()->IsSchool())
            SetPropOpValue(CPropType::StationBeforeWarningSpeed, PropOPType::B, row->warning_speed_school());
        else
            SetPropOpValue(CPropType::StationWarningSpeed, PropOPType::B, row->warning_speed());
        SetPropOpValue(CPropType::StationWarningValue, PropOPType::B, row->warning_value());
        SetPropOpValue(CPropType::StationExtraWarningValue, PropOPType::B, row->warning_keeping());
    }
    InitDefaultValues();
}

// The order must already have its dish, because the dish's row is dereferenced here.
void OrderData::Init(Order& order)
{
    PropertyData::Init(order.GetTeam(), PropGroup::OrderProp, &order);
    SetBaseFormula(CPropType::FormulaBasePriceRatio, TeamValueTerm<CPropType::TeamBasePriceRatio>);
    SetBaseFormula(CPropType::FormulaExtraTipsRatio, TeamValueTerm<CPropType::TeamExtraTipsRatio>);
    SetBaseFormula(CPropType::FormulaTimeOutSpeedRatio, TeamValueTerm<CPropType::TeamFormulaTimeOutSpeedRatio>);

    const RES::PB_Formula& dish = *order.Formula();
    SetPropOpValue(CPropType::FormulaBasePrice, PropOPType::B, dish.order_base_price());
    SetPropOpValue(CPropType::FormulaBaseTipsValue, PropOPType::B, dish.order_tips_price());
    SetPropOpValue(CPropType::FormulaTimeOutSpeed, PropOPType::B, dish.order_count_down_speed());
    SetPropOpValue(CPropType::FormulaTimeRecoverySpeed, PropOPType::B, 0);
    InitDefaultValues();
}

} // namespace brigade

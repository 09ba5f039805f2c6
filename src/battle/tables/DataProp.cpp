/*
 * Converts a property row from the table's scaled integers to the battle's numbers, once, at
 * construction.
 */
#include "battle/tables/DataProp.h"

#include "cprop.pb.h"

namespace brigade
{

// Bounds are divided by 100 before they become FP, so 250 gives 2. Ratio keeps the fraction: 250
// gives 2.5 over 100, and 0.025 over 10000 for the two P values.
DataProp::DataProp(const RES::PB_CProp& row)
    : propType(static_cast<CPropType>(row.prop_type_key())), propName(row.prop_name()),
      type(static_cast<PropGroup>(row.prop_group())), isFloat(row.is_float()), isPercent(row.is_percent()),
      decimalPlace(row.decimal_place()), minValue(row.min_value() / 100), maxValue(row.max_value() / 100),
      initB(FP::Ratio(row.init_prop_value().cprop_b(), 100)), initBD(FP::Ratio(row.init_prop_value().cprop_bd(), 100)),
      initBP(FP::Ratio(row.init_prop_value().cprop_bp(), 10000)),
      initD(FP::Ratio(row.init_prop_value().cprop_d(), 100)), initP(FP::Ratio(row.init_prop_value().cprop_p(), 10000)),
      baseValue(row.no_team_station_prop_b())
{
    // Keeps the row's order, since a formula knows its parameters by position.
    for (const std::string& text : row.param_array())
        params.push_back(FP::StringToFix(text));
}

} // namespace brigade

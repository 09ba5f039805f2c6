#pragma once

#include "battle/types/CPropType.h"
#include "battle/types/PropGroup.h"
#include "fixedpoint/FP.h"

#include <string>
#include <vector>

namespace RES
{
class PB_CProp;
} // namespace RES

namespace brigade
{

/// The definition of one property, in the battle's units.
struct DataProp
{
    /// Throws std::invalid_argument when a parameter is no number.
    explicit DataProp(const RES::PB_CProp& row);

    CPropType propType;
    std::string propName;
    PropGroup type; ///< the kind of owner
    bool isFloat;
    bool isPercent;
    int decimalPlace;
    FP minValue; ///< the bounds are whole numbers
    FP maxValue;
    FP initB; ///< the accumulators at the start
    FP initBD;
    FP initBP;
    FP initD;
    FP initP;
    FP baseValue;           ///< the base for a station of no team
    std::vector<FP> params; ///< A, B, C ... of the property's formula
};

} // namespace brigade

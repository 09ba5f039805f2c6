#pragma once

#include "battle/types/CPropType.h"
#include "battle/types/PropOPType.h"
#include "fixedpoint/FP.h"

#include <optional>
#include <string>
#include <string_view>

namespace brigade
{

/// An operation on a property: a value for one of its accumulators.
struct COMPropOpValue
{
    CPropType PropType = CPropType::Invalid;
    PropOPType PropOpType = PropOPType::B;
    FP Value;
};

/// Reads the property operations that scripts and tables write as texts.
class PropUtils
{
public:
    /// Reads "PlayerMoveSpeed_P:0.2"; nothing for an empty text. Throws std::invalid_argument for a malformed one.
    static std::optional<COMPropOpValue> StringToPropOpValue(std::string_view text);

    /// An operation on the accumulator of that name; an unknown name gives one that changes nothing.
    static COMPropOpValue GenerateComPropOpValue(CPropType type, std::string_view accumulator, FP value);

    /// Turns "1.25" into the script expression "FP.Mix(1,25,100)". A text that starts like no number stays as it is.
    static std::string FloatStrToFixStr(std::string_view text);

    /// The name of a property, or its number when it has none.
    static std::string NameOf(CPropType type);
};

} // namespace brigade

#pragma once

#include "fixedpoint/FPVector.h"

#include <array>
#include <string_view>
#include <variant>

namespace brigade
{

/// Something that can make an agent switch to another tree.
struct TreeEvent
{
    std::string_view name;

    /// They arrive in the parameters of that tree; a parameter without an argument keeps its value.
    std::array<std::variant<std::monostate, int, FPVector>, 3> arguments = {};
};

} // namespace brigade

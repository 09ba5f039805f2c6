#pragma once

#include "fixedpoint/FP.h"

#include <initializer_list>
#include <string>

namespace brigade
{

/// "(1.5, -2.0)": the components with one decimal each.
std::string VectorText(std::initializer_list<FP> components);

} // namespace brigade

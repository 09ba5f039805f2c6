#pragma once

#include "fixedpoint/FP.h"
#include "tutorial/chart/ChartArguments.h"

#include <string>
#include <string_view>

namespace brigade
{

/// What a rectangle calls once. The step id names the node that runs.
using GraphAction = void (*)(const std::string& stepId, const ChartArguments& args);

/// What a hexagon polls and a diamond asks once; `dt` is in seconds.
using GraphCondition = bool (*)(const std::string& stepId, FP dt, const ChartArguments& args);

/// A function that charts can name as "Group:Name": an action or a condition.
struct CommonInterface
{
    std::string_view Group;
    std::string_view Name;
    GraphAction action = nullptr;
    GraphCondition condition = nullptr;
};

} // namespace brigade

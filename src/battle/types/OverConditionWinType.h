#pragma once

namespace brigade
{

/// What follows when an end condition reaches its limit.
enum class OverConditionWinType : int
{
    Invalid = 0,
    AddWin = 1,
    AddQuit = 2,
    DeductionQuit = 3,
    Quit = 4,
    AddContinue = 5,
    DeductionContinue = 6,
    Continue = 7
};

/// Whether the condition is a penalty: its thresholds take stars instead of giving them.
constexpr bool TakesStars(OverConditionWinType outcome)
{
    return outcome == OverConditionWinType::DeductionQuit || outcome == OverConditionWinType::DeductionContinue;
}

} // namespace brigade

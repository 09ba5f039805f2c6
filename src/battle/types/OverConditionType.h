/*
 * Numbers the quantities that an end condition can watch. The values are written out and run
 * without a gap from 0 to 26, and a value-initialized variable is Invalid because that is zero.
 */
#pragma once

namespace brigade
{

/// What an end condition watches.
enum class OverConditionType : int
{
    Invalid = 0,
    Timeout = 1,
    Score = 2,
    Expire = 3,
    Dead = 4,
    Burn = 5,
    Bin = 6,
    Forcewin = 7,
    ScoreLastMinute = 8,
    TipScore = 9,
    PassFood = 10,
    GetFoodSecond = 11,
    CutFoodSecond = 12,
    CookSecond = 13,
    WashSecond = 14,
    GetFood = 15,
    CutFood = 16,
    Cook = 17,
    Wash = 18,
    FinishOrder = 19,
    FinishOrderInOrder = 20,
    UseSkill = 21,
    ScoreOverEnemy = 22,
    WarningSecond = 23,
    NextOrder = 24,
    DeductionScore = 25,
    FinishSpecificOrder = 26
};

} // namespace brigade

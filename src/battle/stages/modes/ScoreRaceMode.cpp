/*
 * Builds a ranked race from three event names, adds the clock as end condition and logs the entry.
 */
#include "battle/stages/modes/ScoreRaceMode.h"

namespace brigade
{

ScoreRaceMode::ScoreRaceMode() : RankedRaceMode({"Rank_Mode1_Enter", "Rank_Mode1_Finish", "Rank_Mode1_Win"})
{
}

void ScoreRaceMode::Initialize(const DataFormula* data)
{
    RankedRaceMode::Initialize(data);
    AddClockCondition(OverConditionWinType::AddQuit);
    LogEnter();
}

} // namespace brigade

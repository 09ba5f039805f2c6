#pragma once

#include "battle/stages/AbstractStageMode.h"

#include <optional>
#include <string_view>

namespace RES
{
class PB_OverCondition;
}

namespace brigade
{

/// What the modes have in common in which TeamA plays for stars against the end conditions of a stage.
class StarStageMode : public AbstractStageMode
{
protected:
    /// Adds the end conditions of a mode's row, then that of the clock.
    template <class Row>
    void AddConditions(const Row& row) const
    {
        for (const RES::PB_OverCondition& condition : row.over_condition_array())
            AddCondition(condition);
        AddClockCondition(OverConditionWinType::AddQuit);
    }

    /// Makes TeamA the winner of a stage that is won, and TeamB of one that is lost.
    static void SetStageWon(bool won);

    /// Sends an analytics event that names the stage, and the seconds played when they are given.
    static void LogStageEvent(std::string_view name, std::optional<int> gameTime = std::nullopt);

private:
    static void AddCondition(const RES::PB_OverCondition& condition);
};

} // namespace brigade

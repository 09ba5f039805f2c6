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
public:
    /// Gives TeamA every star, or none.
    void Decide(Team team, bool wins) override;

protected:
    /// Adds the end conditions of a mode's row, then that of the clock.
    template <class Row>
    void AddConditions(const Row& row)
    {
        mAllStars = StartCount();
        for (const RES::PB_OverCondition& condition : row.over_condition_array())
            AddCondition(condition);
        AddClockCondition(OverConditionWinType::AddQuit);
    }

    /// The stars of whoever passes every threshold that gives one.
    int AllStars() const { return mAllStars; }

    /// Makes TeamA the winner of a stage that is won, and TeamB of one that is lost.
    static void SetStageWon(bool won);

    /// Sends an analytics event that names the stage, and the seconds played when they are given.
    static void LogStageEvent(std::string_view name, std::optional<int> gameTime = std::nullopt);

private:
    void AddCondition(const RES::PB_OverCondition& condition);

    int mAllStars = 0;
};

} // namespace brigade

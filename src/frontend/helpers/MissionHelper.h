#pragma once

#include <string_view>

namespace brigade
{

/// Judges a training mission by the scores of the running battle.
class MissionHelper
{
public:
    enum class MissionKey
    {
        Zero,                           ///< never met
        CondKey_Finish_Training,        ///< always met
        CondKey_Training_Win,           ///< team A is ahead of team B
        CondKey_Training_Win_ScoreMoreX ///< by at least the target number
    };

    /// The key is a MissionKey's name or number.
    static bool IsMissionSuccess(std::string_view missionKey, int targetId, int targetNum);

    /// By the mission's row; without one, whether the local player's team is ahead of team B.
    static bool IsMissionSuccess(int missionId);
};

} // namespace brigade

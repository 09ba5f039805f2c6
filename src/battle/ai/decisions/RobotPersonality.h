#pragma once

#include "battle/ai/decisions/IdleType.h"
#include "fixedpoint/FP.h"

#include <array>
#include <vector>

namespace brigade
{

/// How well a computer chef plays: the row of its intelligence level in the robot behaviour table.
struct RobotPersonality
{
    /// Chances and factors count in ten-thousandths.
    static constexpr int Certain = 10000;

    struct Idle
    {
        FP probability;
        int milliSeconds = 0;
    };

    /// While the team's lead lies in [min, max), each correction adds the factor times the table's idle chances.
    struct Correction
    {
        int min = 0;
        int max = 0;
        FP factor;
    };

    /// Reads a level's row. A missing one is logged and level 1 taken; without that, all is zero.
    static RobotPersonality OfLevel(int iqLevel);

    /// The factor of the last range that holds the lead, or zero.
    FP CorrectionFactor(int lead) const;

    int serveWhenBehindBy = 0; ///< serves only while the weakest opponent leads by more than this
    int skillIqLevel = 0;
    std::array<Idle, IdleTypeCount> idles;
    int correctionInterval = 0; ///< milliseconds of stage time
    std::vector<Correction> corrections;
};

} // namespace brigade

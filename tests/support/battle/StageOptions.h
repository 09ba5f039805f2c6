#pragma once

#include "support/battle/Kitchen.h"

#include <string>
#include <vector>

namespace brigade
{

/// Something that the tables or a kitchen's map can ask of a stage, and that no sample stage does.
struct StageOption
{
    std::string name;
    TableRowTexts rows = {};
    int stage = Stages::ScoreRace;
    std::string plan = {};       ///< the kitchen; a small one if empty
    bool isInOwnKitchen = false; ///< plays in the sample stage's kitchen, with its menu
    bool isMission = false;      ///< plays the stage as one of the school
};

/// How two robots got on with an option.
struct OptionPlay
{
    int dishes = 0;
    int longestPause = 0; ///< in steps
    std::string fault;    ///< the first thing that went wrong, such as that the orders stopped; empty when nothing did
};

class StageOptions
{
public:
    static const std::vector<StageOption>& All();

    /// Has robots play a minute under the rules that hold in any battle.
    static OptionPlay Play(const StageOption& option);
};

} // namespace brigade

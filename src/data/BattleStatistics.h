#pragma once

#include <cstdint>
#include <vector>

namespace brigade
{

/// A counter by id; each list says what both are.
struct IdAndCount
{
    int32_t id = 0;
    int32_t count = 0;

    bool operator==(const IdAndCount&) const = default;
};

/// How a chef used its skill.
struct UseSkillMsg
{
    int32_t skillId = 0;
    int32_t useCount = 0;
    int32_t hitTarget = 0;
};

/// What a player did, as quests count it. What does not apply to the fight mode stays 0 or empty.
struct FighterTask
{
    // Every mode.
    std::vector<IdAndCount> getFoodFromFoodBoxCount; ///< by element
    std::vector<IdAndCount> cutFood;                 ///< by source element
    std::vector<IdAndCount> cutFoodTypeCount;        ///< by food type
    std::vector<IdAndCount> useStation;              ///< by station type
    std::vector<IdAndCount> useCooker;               ///< by utensil row
    std::vector<IdAndCount> finishOrder;             ///< by formula
    std::vector<UseSkillMsg> useSkill;               ///< one at most
    int32_t orderOverTimeTimes = 0;                  ///< the team's
    int32_t useBinCount = 0;
    int32_t robToFinishOrderTimes = 0; ///< stolen ingredients in served dishes
    int32_t dieCount = 0;
    int32_t washCount = 0;
    int32_t tipsScore = 0;
    int32_t washIn10SecondCount = 0; ///< the most within ten seconds, as are the next two
    int32_t cutIn10SecondCount = 0;
    int32_t finishOrderIn10SecondCount = 0;

    // Modes with a score.
    int32_t score = 0; ///< the player's own
    int32_t scoreInLastMinute = 0;
    int32_t finishOrderInLastMinute = 0;
    int32_t scoreOverOpponent = 0;
    bool comeFromBehindAndWinInLast10Second = false;

    // Customer race.
    std::vector<IdAndCount> timeToRobCustomer;     ///< round, and seconds since the race began
    std::vector<IdAndCount> restTimeToRobCustomer; ///< round, and seconds left of it
    int32_t unknownFoodToRobCustomer = 0;          ///< customers won without revealing an element
    int32_t knownFoodToRobCustomer = 0;            ///< customers won after revealing all elements
    bool winCustomerIn2Round = false;              ///< no other team won one

    // Live race.
    int32_t liveRaceTime = 0; ///< milliseconds

    // Slot machine.
    int32_t goldenOrderCount = 0;
    int32_t silverOrderCount = 0;
    int32_t finishGoldenOrderCount = 0;
    int32_t finishSilverOrderCount = 0;
    int32_t goldenOrderGetScore = 0;

    // Modes with stars.
    std::vector<IdAndCount> endlessCondition; ///< end condition, and its value
    int32_t endlessTime = 0;                  ///< seconds
    int32_t endlessStarCount = 0;
    std::vector<int32_t> pveStarIndex; ///< the conditions that were met, counted from 1
    int32_t pveLuckyCatOrders = 0;
};

/// The times that a player was offline or idle, in seconds.
struct AbsenceStatistics
{
    int32_t longest = 0;
    int32_t total = 0;
    int32_t count = 0;
};

/// The report on one member of the room.
struct FighterStatistics
{
    uint64_t uid = 0;
    int32_t teamFlag = 0;
    int32_t heroId = 0;
    int32_t skinId = 0;
    int32_t rankPa = 0;  ///< the behaviour score
    int32_t rankPac = 0; ///< the same, corrected for the fight mode
    AbsenceStatistics offline;
    AbsenceStatistics hangUp;
    FighterTask fighterTask;
};

/// The report on one team.
struct TeamStatistics
{
    int32_t teamFlag = 0;
    int32_t score = 0;
    int32_t rank = 0;
    int32_t foodNum = 0; ///< orders served
    int32_t snatchCount = 0;
    int32_t overCookCount = 0;
};

/// A step in which teams were eliminated from a live race.
struct StageStatistics
{
    int32_t reportSvrFrame = 0;
    std::vector<int32_t> loseTeamFlag;
};

/// What a client reports of a battle. Modes and teams are the numbers of their enumerations.
struct BattleStatistics
{
    int32_t fightMode = 0;
    int32_t specFightMode = 0;
    int32_t matchType = 0;
    int32_t battleId = 0; ///< the stage
    int32_t pveStageId = 0;
    int32_t pveStageDifficulty = 0;
    int32_t framesPerSecond = 0;
    int32_t winTeamFlag = 0;
    int32_t reportSvrFrame = 0; ///< the step in which the report was made
    int32_t totalTime = 0;      ///< seconds
    uint64_t statusHash = 0;
    bool endFlag = false; ///< false for the reports in the middle of a live race
    int32_t wonderfulScore = 0;
    std::vector<StageStatistics> stageStatistics;
    std::vector<TeamStatistics> teamStatistics;
    std::vector<FighterStatistics> fighterStatistics;
};

} // namespace brigade

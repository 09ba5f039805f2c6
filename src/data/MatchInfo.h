#pragma once

#include "data/MatchMember.h"

#include <cstdint>
#include <string>
#include <vector>

namespace brigade
{

/// A match that was made: the battle's stage, seed and pace, where it runs, and who fights.
struct MatchInfo
{
    int32_t battleId = 0; ///< the stage's row
    int32_t randSeed = 0;
    int32_t framesPerSecond = 30;
    bool isRandBattle = false; ///< the stage's random events are on
    int32_t matchType = 0;
    int32_t specFightMode = 0;
    int32_t warmBattleType = 0;
    int32_t pveStageId = 0;
    int32_t pveDifficulty = 0;
    int64_t startTime = 0;

    uint64_t battleUid = 0;
    uint32_t battleKey = 0;
    int32_t battleHandle = 0;
    int32_t fightServerId = 0;
    std::string serverIp;
    std::string serverRegion;
    std::string serverProvider;

    std::vector<MatchMember> members; ///< in seat order
};

} // namespace brigade

/*
 * Splits a batch test into single battles, so that the harness can play them one after another.
 */
#include "devtools/harness/GameTestMainVo.h"

#include "config/DataManager.h"

#include "battleinfo.pb.h"

namespace brigade
{

std::queue<GameTestMainVo> GameTestMainVo::Plan(std::span<const int> stageIds, std::span<const int> robotIds)
{
    DataManager& tables = *DataManager::Instance();
    std::queue<GameTestMainVo> battles;
    for (const int stageId : stageIds)
    {
        const auto* const stage = tables.Get<RES::PB_BattleInfo>(stageId);
        if (!stage || stage->player_count() < 1)
            continue;
        // The index runs on from battle to battle and wraps only in the last: robots 1 to 5 on 2
        // seats give (1,2), (3,4), (5,1). Without robots there is no battle.
        for (size_t next = 0; next < robotIds.size();)
        {
            GameTestMainVo& battle = battles.emplace();
            battle.battleInfo = {tables.OwnerOf(*stage), stage};
            for (int seat = 0; seat < stage->player_count(); ++seat)
                battle.aiList.push_back(robotIds[next++ % robotIds.size()]);
        }
    }
    return battles;
}

} // namespace brigade

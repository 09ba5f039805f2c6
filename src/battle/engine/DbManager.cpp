/*
 * Looks up mission rows through DataManager, either directly by id or by going through all
 * missions until one has the wanted stage as its battle_id.
 */
#include "battle/engine/DbManager.h"

#include "config/DataManager.h"

#include "mission.pb.h"

namespace brigade
{

const RES::PB_MissionProp* DbManager::GetMission(int id) const
{
    return DataManager::Instance()->Get<RES::PB_MissionProp>(id);
}

const RES::PB_MissionProp* DbManager::GetMissionByStageId(int stageId) const
{
    for (const RES::PB_MissionProp& mission : DataManager::Instance()->GetIntALL<RES::PB_MissionProp>())
    {
        if (mission.battle_id() == stageId)
            return &mission;
    }
    return nullptr;
}

} // namespace brigade

/*
 * Carries a battle from its stage row to its end. The constructor turns the room's stage into
 * scene and map paths, Enter reads the map and starts the engine, and Exit clears the battle and
 * restores the frame rate.
 */
#include "client/states/GamePlay.h"

#include "authoring/MapDataUtil.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "client/input/PlayerInputManager.h"
#include "client/net/NetManager.h"
#include "client/ports/DeveloperTools.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "framework/resources/ResManager.h"
#include "frontend/settings/SettingManager.h"
#include "telemetry/PerformanceMonitoring.h"

#include "battleinfo.pb.h"
#include "keywords_client.pb.h"

namespace brigade
{

GamePlay::GamePlay() : GameState(GameStates::State::Play, "")
{
    // The room must have its StageId before this state is constructed, as the paths are not looked
    // up again.
    if (const RES::PB_Stage* const stage = StageOf(GameRoom::Instance()->StageId))
    {
        SceneName = ResManager::GetResourcePath(stage->map_name());
        SceneDataPath = ResManager::GetResourcePath(stage->data_path());
    }
}

void GamePlay::Enter()
{
    SettingManager::ChangeFrameRate(SettingManager::GetFrameTarget(true));
    PerformanceMonitoring::Instance()->FrameRate60 = SettingManager::GetSettingBool(RES::SETTING_ITEM_TYPE_FrameRate);

    const auto map = MapDataUtil::GetMapData(SceneDataPath);
    // Neither input nor engine is started without a map, yet the state stays current and Exit
    // still runs.
    if (!map)
        return Debugger::LogError("[Error] 场景没有导出数据 {0} !!!", SceneDataPath);
    SceneObject::Create("Keyboard").AddComponent<PlayerInputManager>();
    // A replay is fed only into a battle that was set up.
    if (EngineBattle::Instance()->InitBattle(*map))
        DeveloperTools::Instance().FeedReplay();
}

void GamePlay::Exit()
{
    DeveloperTools::Instance().CloseGamePlay();
    EngineBattle::Instance()->ClearBattle();
    SettingManager::ChangeFrameRate(SettingManager::GetFrameTarget(false));
}

// ChangeState calls this when a loading towards a battle gives way to another state. Enter has not
// run then, so there is no frame rate to restore.
void GamePlay::Abandon()
{
    EngineBattle::Instance()->ClearBattle();
    NetManager::Instance()->Close(ESessionType::Battle);
}

const RES::PB_Stage* GamePlay::StageOf(int stageId)
{
    DataManager& tables = *DataManager::Instance();
    const auto* const battle = tables.Get<RES::PB_BattleInfo>(stageId);
    // Two steps: the stage id finds the battle row, whose state_id finds the kitchen.
    return battle ? tables.Get<RES::PB_Stage>(battle->state_id()) : nullptr;
}

} // namespace brigade

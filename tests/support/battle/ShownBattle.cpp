/*
 * Puts a battle and its views together for tests. A SampleGame comes first, because ShownBattle
 * takes its map from that object's tables. The battle runs its first steps without views,
 * BuildViews then loads the stage's scene and joins views to the running battle, and Play
 * alternates battle steps with engine frames.
 */
#include "support/battle/ShownBattle.h"

#include "battle/engine/BattleDef.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "config/DataManager.h"
#include "core/Clock.h"
#include "framework/ComponentClasses.h"
#include "platform/FrameLoop.h"
#include "platform/animation/Tweens.h"
#include "platform/render/Camera.h"
#include "platform/scene/SceneManager.h"
#include "support/Existing.h"
#include "view/ViewComponents.h"
#include "view/flow/MonoEngineBattle.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/model/ThemeManager.h"

#include <PB_MapStationData.pb.h>
#include <battleinfo.pb.h>

namespace brigade
{

SampleGame::SampleGame(TablesOf whose)
{
    RegisterFrameworkComponents();
    RegisterViewComponents();
    SceneManager::Clear();
    Clock::DriveByHand();
    PackedAssets::Open(BRIGADE_SAMPLES);
    mTables.emplace(BRIGADE_SAMPLE_FILES);
    if (whose == TablesOf::Tests)
        mTables->UseTestTables();
}

SampleGame::~SampleGame()
{
    Tweens::KillAll(false);
    SceneManager::Clear();
    // Reset by hand, because a member is otherwise destroyed only after this body, when the
    // earlier sources are already plugged in again.
    mTables.reset();
    ConfigSource::Plug(mConfigBefore);
    AssetSource::Plug(mAssetsBefore);
}

ShownBattle::ShownBattle(SampleGame& game, const RoomSetup& setup, int stepsWithoutViews)
    : LocalBattle(game.Tables().MapOf(setup.stage), setup)
{
    Run(stepsWithoutViews);
    BuildViews();
}

void ShownBattle::BuildViews()
{
    const RES::PB_Stage& stage = *DataManager::Instance()->Get<RES::PB_Stage>(GameRoom::Instance()->StageId);
    ResManager::LoadScene(stage.map_name()); // ends the old views, which clear the theme
    ThemeManager::Instance()->ChangeTheme(static_cast<StageThemeType>(stage.theme_type()));

    BattleDef::EventEnable = true;
    MonoEngineBattle::Instance()->InitBattle();
    EngineBattle::Instance()->Rebuild();
    MonoEngineBattle::Instance()->InitView();
    EngineBattle::Instance()->SetEngineLoadingReady(true);

    Existing(Camera::Main(), "the stage's scene, or its camera,");
    for (const Player* const chef : MoveableManager::Instance()->GetAllPlayers())
        Existing(MonoMoveableManager::Instance()->Find(chef->GetGuid()), "a chef's model");
}

RoomSetup ShownBattle::ByRobots(int stage)
{
    // The stage number is also the seed, so two calls for one stage give equal setups.
    return {.stage = stage, .seed = stage, .robots = "0123", .mode = LockStepMode::Replay, .randomEvents = true};
}

void ShownBattle::Play(int steps, int stepsPerFrame)
{
    for (int i = 0; i < steps && !IsOver(); ++i)
    {
        Run();
        LockStepActionManager::Instance()->AxesPredictionEnd();
        // With stepsPerFrame at 3, a frame of 3 / 30.0 = 0.1 seconds follows steps 3, 6 and 9. The
        // battle's own count decides, so after 4 steps without views the first frame follows step
        // 6, two steps into Play.
        if (Step() % stepsPerFrame == 0)
            FrameLoop::Run(stepsPerFrame / 30.0);
    }
}

} // namespace brigade

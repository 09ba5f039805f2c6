#include "battle/stages/modes/PVERaceMode.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/engine/BattleDef.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/BattleServer.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/tables/DataFormula.h"
#include "events/EventToView.h"

#include <battle_mode_info.pb.h>

namespace brigade
{

namespace
{

/// Tells the scripts which message an EVT_BATTLE_REPORT carries.
constexpr int PveStageEndReport = 2;

bool ShowsClosingStory()
{
    return GameRoom::Instance()->HasPVEStory && TeamManager::Instance()->CheckTeamWinner(Team::TeamA);
}

} // namespace

void PVERaceMode::Initialize(const DataFormula* data)
{
    // The chefs do not exist yet and cannot be held back: robots play during the opening story, on every client alike.
    SetHasStarted(!GameRoom::Instance()->HasPVEStory);
    LogicStageManager::Instance()->ChangeCountDown(HasStarted());

    StarStageMode::Initialize(data);
    mRow = &static_cast<const DataPVE*>(data)->PBPVE();
    SetStartCount(mRow->init_start_count());
    if (EngineBattle::Instance()->CheckNeedServer())
        LogStageEvent("PVE_Enter");
    AddConditions(*mRow);
}

void PVERaceMode::StartBattle()
{
    LogicStageManager::Instance()->ChangeCountDown(true);
    SetHasStarted(true);
    OrderManager::Instance()->ContinuePrepareOrder();
    for (Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        if (AiComponent* ai = chef->AIComponent())
            ai->SetAiEnable(true);
    }
}

bool PVERaceMode::SetDone()
{
    if (!StarStageMode::SetDone())
        return false;

    SetStageWon(GetStarCount() > 0);
    if (ShowsClosingStory())
    {
        // Nobody would end the pause for who comes back to the last steps, while the battle still loads.
        mTellsClosingStory = BattleDef::EventEnable;
        if (mTellsClosingStory)
            EngineBattle::Instance()->SetEnginePeriod(EnginePeriod::FlagPause);
        DispatchEvent(EventToView::EVT_SHOW_PVE_STORY);
    }
    return true;
}

void PVERaceMode::SetStoryDone()
{
    // A script may have paused the battle itself. Or the server has settled it meanwhile: it waits only so long for who
    // reads longer than the others.
    EngineBattle& engine = *EngineBattle::Instance();
    if (engine.GetEnginePeriod() == EnginePeriod::FlagPause ||
        (mTellsClosingStory && !engine.EngineDoneSelf() && !engine.IsForceEnded()))
        engine.SetEnginePeriod(EnginePeriod::FlagEnd);
}

void PVERaceMode::GameOver()
{
    if (!ShowsClosingStory())
        DispatchEvent(EventToView::EVT_TIME_UP);

    if (EngineBattle::Instance()->CheckNeedServer())
        SendBattleResult();
    else
        SendGameResult();
}

void PVERaceMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::PVERaceModeClear);
    StarStageMode::Clear();
    SetStartCount(0); // scripts hear it a second time
    mRow = nullptr;
    mTellsClosingStory = false;
    SetHasStarted(false);
}

void PVERaceMode::SendBattleResult()
{
    if (!GameRoom::Instance()->IsSceneList)
        BattleServer::Instance().SendResult(Settle(true));
}

void PVERaceMode::SendGameResult()
{
    if (GameRoom::Instance()->IsSceneList)
        return;

    // Who watches has not earned the stars, but the scripts show them to him as well.
    BattleServer& server = BattleServer::Instance();
    const BattleStatistics& report = Settle(true);
    const std::string message =
        EngineBattle::Instance()->IsWatched() ? server.EncodePveStageEnd(report) : server.SendPveStageEnd(report);
    const std::span bytes(reinterpret_cast<const uint8_t*>(message.data()), message.size());
    EventManager.DispatchEvent(EventToView::EVT_BATTLE_REPORT, PveStageEndReport, bytes);
}

void PVERaceMode::SetHasStarted(bool started)
{
    mStartStep = started ? EngineBattle::Instance()->StepCountClient() : 0;
}

int PVERaceMode::GetBattleTime() const
{
    return DataRace() ? DataRace()->BattleTime() : 0;
}

} // namespace brigade

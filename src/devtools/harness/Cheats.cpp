/*
 * Changes the running battle directly, through the singletons that own its clock, score and
 * players. Each cheat asks AreAllowed first and silently does nothing when the answer is no, so
 * callers need no check of their own.
 */
#include "devtools/harness/Cheats.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/OrderManager.h"
#include "battle/properties/PropertyData.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "tutorial/actions/TutorialAction.h"

namespace brigade
{

bool Cheats::AreAllowed()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    const EnginePeriod period = engine.GetEnginePeriod();
    // Relies on the order of EnginePeriod: None and End themselves are excluded, and whatever lies
    // between them counts as a running battle.
    return !engine.CheckNeedServer() && period > EnginePeriod::None && period < EnginePeriod::End;
}

void Cheats::AddScoreToTeamA()
{
    if (!AreAllowed())
        return;
    // A replay may be changed too: nobody else computes it at the same time.
    const SimulationScope step;
    // The view gets this event in every fight mode, with a ratio of 50/240, about 0.21; only the
    // two modes below also change the battle.
    EventManager.DispatchEvent(EventToView::EVT_ADD_LIVE_RACE_TIME, Team::TeamA, FP::Ratio(50, 240));
    const FightMode mode = EngineBattle::Instance()->GetFightMode();
    if (mode == FightMode::CustomerRace)
        OrderManager::Instance()->FinishSpeOrder(Team::TeamA);
    else if (mode == FightMode::LiveRace)
        TeamManager::Instance()->AddScore(Team::TeamA, 1, 0);
}

void Cheats::StretchRace()
{
    constexpr int Day = 86'400'000;
    if (!AreAllowed())
        return;
    const LogicStageManager& stage = *LogicStageManager::Instance();
    stage.RaceMode()->SetSeconds(Day);
    // Where there are stars to win, the first condition is theirs, and the clock has another.
    for (const auto& condition : stage.GetOverObservers())
        if (condition == stage.GetOverObservers().front() || condition->ObserverType() == OverConditionType::Timeout)
            condition->SetLimit(Day);
}

void Cheats::ChargeSkill()
{
    // Reuses the tutorial's action, which takes its arguments in the split form of a
    // comma-separated text.
    if (AreAllowed())
        TutorialAction::AddSkillEnergy(ChartArguments::Split("1,10000"));
}

void Cheats::SpeedUp(int percent)
{
    // The pointer is null both when cheats are not allowed and when there is no own player, so one
    // test covers both.
    if (const Player* const chef = AreAllowed() ? MoveableManager::Instance()->GetSelfPlayer() : nullptr)
        chef->Data()->SetPropOpValue(CPropType::PlayerMoveSpeed, PropOPType::P, FP::Ratio(percent, 100));
}

void Cheats::EndBattle()
{
    if (AreAllowed())
        LogicStageManager::Instance()->RaceMode()->SetDone();
}

} // namespace brigade

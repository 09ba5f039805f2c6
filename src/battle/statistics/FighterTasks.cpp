/*
 * Fills the report on a player with the figures that matter to one fight mode. Each public
 * function takes the player's own totals from the record and adds what the team, the orders or the
 * running stage mode know, so they must run while those managers still hold the state of the
 * battle. Fields that a mode does not supply keep the value they came with. The helpers translate
 * the stage's end conditions into values and into a list of those met.
 */
#include "battle/statistics/FighterTasks.h"

#include "battle/engine/EngineBattle.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamExtension.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/LiveRaceMode.h"
#include "battle/stages/modes/PVERaceMode.h"
#include "battle/statistics/GameInfoRecorder.h"

#include <algorithm>

#include <battle_mode_info.pb.h>

namespace brigade
{

namespace
{

/// The stage mode when it is of that kind: a school mission has its own, whatever the fight mode.
template <class Mode>
const Mode* StageModeAs()
{
    // Null when the running mode is of another kind, which the callers must handle.
    return dynamic_cast<const Mode*>(LogicStageManager::Instance()->RaceMode());
}

std::vector<IdAndCount> ConditionValues()
{
    std::vector<IdAndCount> values;
    for (const std::unique_ptr<OverObserver>& observer : LogicStageManager::Instance()->GetOverObservers())
    {
        // Id 0 marks an observer that no condition row stands behind, so it is left out.
        if (observer->Id() != 0)
            values.push_back({observer->Id(), observer->ObserverValue()});
    }
    return values;
}

/// A condition that gives stars is met when its limit is reached, one that takes them when it is not.
bool IsConditionMet(const RES::PB_BMPVE& stage, const RES::OverConditionParam& condition)
{
    const auto observers = LogicStageManager::Instance()->GetOverObservers();
    const auto observer = std::ranges::find(observers, condition.condition_id(), &OverObserver::Id);
    // A condition without an observer counts as not reached.
    const bool reached = observer != observers.end() && (*observer)->ObserverValue() >= condition.condition_param();

    for (const RES::PB_OverCondition& row : stage.over_condition_array())
    {
        if (row.id_key() != condition.condition_id())
            continue;
        // With a limit of 3 and a value of 2, a condition that gives stars is not met, but one
        // that takes them is. At 3 both answers turn round.
        return reached != TakesStars(static_cast<OverConditionWinType>(row.outcome_type()));
    }
    // Without a row of that id the outcome is unknown, and reaching the limit decides.
    return reached;
}

std::vector<int> MetConditions()
{
    const auto* mode = StageModeAs<PVERaceMode>();
    const RES::PB_BMPVE* stage = mode ? mode->GetPVEData() : nullptr;
    std::vector<int> met;
    // Without PVE data the loop does not start and the list stays empty.
    for (int i = 0; stage && i < stage->over_condition_param_array_size(); ++i)
    {
        if (IsConditionMet(*stage, stage->over_condition_param_array(i)))
            met.push_back(i + 1);
    }
    return met;
}

} // namespace

void FighterTasks::AddScoreRace(FighterTask& task, const PlayerRecord& record, Team team)
{
    task.score = record.score;
    task.finishOrderInLastMinute = record.ordersInLastMinute;
    task.scoreInLastMinute = record.scoreInLastMinute;
    // A License battle gets only the player's own figures, without the comparison with an
    // opponent.
    if (EngineBattle::Instance()->GetLockStepMode() == LockStepMode::License)
        return;

    const TeamManager& teams = *TeamManager::Instance();
    // Negative for the team behind: 120 against 150 gives -30.
    task.scoreOverOpponent = teams.GetScore(team) - teams.GetScore(TeamExtension::Opponent(team));
    task.comeFromBehindAndWinInLast10Second = GameInfoRecorder::WinInLast10s(team);
}

void FighterTasks::AddCustomerRace(FighterTask& task, const PlayerRecord& record, Team team)
{
    if (record.winCustomers.empty())
        return;

    for (const WinCustomer& won : record.winCustomers)
    {
        task.timeToRobCustomer.push_back({won.round, won.currRoundTime});
        task.restTimeToRobCustomer.push_back({won.round, won.currRoundLeftTime});
        // Only the extremes are counted. Wins with 0, 2 and AllElements revealed give one unknown
        // and one known, while the times list all three.
        task.unknownFoodToRobCustomer += won.elementCount == 0 ? 1 : 0;
        task.knownFoodToRobCustomer += won.elementCount == WinCustomer::AllElements ? 1 : 0;
    }

    task.winCustomerIn2Round = GameInfoRecorder::Instance()->OnlyWinnerOfCustomers(team);
}

void FighterTasks::AddLiveRace(FighterTask& task, const PlayerRecord& /*record*/, Team team)
{
    if (const auto* mode = StageModeAs<LiveRaceMode>())
        task.liveRaceTime = mode->GetTeamLiveTime(team);
}

void FighterTasks::AddEndless(FighterTask& task, const PlayerRecord& record, Team /*team*/)
{
    // Any stage mode will do here, but there must be one.
    const AbstractStageMode& mode = *LogicStageManager::Instance()->RaceMode();
    task.score = record.score;
    task.endlessTime = mode.ElapsedTime() / 1000;
    task.endlessStarCount = mode.GetStarCount();
    task.endlessCondition = ConditionValues();
}

void FighterTasks::AddSlotMachine(FighterTask& task, const PlayerRecord& record, Team team)
{
    const OrderManager& orders = *OrderManager::Instance();
    task.score = record.score;
    task.finishOrderInLastMinute = record.ordersInLastMinute;
    task.scoreInLastMinute = record.scoreInLastMinute;
    // The order counts are those of the whole team, while the scores and golden coins are the
    // player's own.
    task.goldenOrderCount = orders.GetGoldOrderAmount(team);
    task.silverOrderCount = orders.GetSilverOrderAmount(team);
    task.finishGoldenOrderCount = orders.GetGoldFinishedOrderNumber(team);
    task.finishSilverOrderCount = orders.GetSilverFinishedOrderNumber(team);
    task.goldenOrderGetScore = record.goldenCoins;
}

void FighterTasks::AddPve(FighterTask& task, const PlayerRecord& record, Team /*team*/)
{
    task.score = record.score;
    task.endlessCondition = ConditionValues();
    task.pveStarIndex = MetConditions();
    task.pveLuckyCatOrders = record.luckyCatOrders;
}

} // namespace brigade

/*
 * Turns the end conditions of a stage into observers for TeamA and keeps the sum of the stars they
 * can give. That sum is what Decide awards when a result is forced, so the conditions must have
 * been added before it.
 */
#include "battle/stages/modes/StarStageMode.h"

#include "battle/engine/room/GameRoom.h"
#include "battle/ports/BattleAnalytics.h"
#include "battle/ports/BattleScripts.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"

#include <battle_mode_info.pb.h>

namespace brigade
{

void StarStageMode::Decide(Team team, bool wins)
{
    // TeamA passes when it wins or when another team loses.
    const bool isPassed = wins == (team == Team::TeamA);
    // The start count makes up what the scored stars lack: with 3 in all and 1 scored it becomes
    // 2, or -1 on a failure.
    SetStartCount((isPassed ? mAllStars : 0) - ScoreStarCount());
}

void StarStageMode::SetStageWon(bool won)
{
    TeamManager::Instance()->SetWinnerTeam(won ? Team::TeamA : Team::TeamB);
}

void StarStageMode::LogStageEvent(std::string_view name, std::optional<int> gameTime)
{
    // GameTime must stay last, because it is cut off when no time is given.
    const AnalyticsParam params[] = {
        {"StageClearThisRound", BattleScripts::Instance().get_cur_round_finished_stage_count()},
        {"BattleId", GameRoom::Instance()->StageId},
        {"GameTime", gameTime.value_or(0)}};
    BattleAnalytics::Instance().LogAppEvent(name, std::span(params).first(gameTime ? 3 : 2));
}

void StarStageMode::AddCondition(const RES::PB_OverCondition& condition)
{
    const auto numbers = [](const auto& list) { return std::span(list.data(), static_cast<size_t>(list.size())); };
    const RES::OverConditionParam& params = condition.condition_param();
    const auto outcome = static_cast<OverConditionWinType>(condition.outcome_type());
    // Conditions that take stars add nothing to the sum.
    if (!TakesStars(outcome))
        mAllStars += params.star_param_size();
    LogicStageManager::Instance()->AddOverObserver(
        static_cast<OverConditionType>(condition.condition_type()), params.condition_param(), condition.id_key(),
        outcome, numbers(params.star_param()), numbers(params.special_param()), Team::TeamA);
}

} // namespace brigade

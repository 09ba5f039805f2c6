/*
 * Reports a battle in two ways: a settle event with the local player's counts, sent to a
 * monitoring and an analytics channel, and an error log line for computer chefs that look stuck in
 * a batch run. For the event, one table pairs each count with its name on both channels, and the
 * sender copies the rows into two parameter lists. The stuck check uses no recorder counts; it
 * reads the step lists that the AI components keep. The event reads the records as they stand, so
 * it has to be sent before they are cleared.
 */
#include "battle/statistics/GameInfoRecorder.h"

#include "battle/ai/decisions/AiComponent.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/ports/BattleAnalytics.h"
#include "battle/ports/LocalPlayer.h"
#include "battle/stages/TeamExtension.h"
#include "core/Debugger.h"

#include <algorithm>

#include <battleinfo.pb.h>

namespace brigade
{

namespace
{

/// A value of the settle event, with its name on each of the two channels.
struct SettleValue
{
    // The keys are views of string literals, so they stay valid after the row that holds them is
    // gone.
    std::string_view monitoringKey;
    std::string_view analyticsKey;
    int value;
};

// Counts are stored under three different keys: player id, chef guid and team. A guid passed where
// a player id is expected still compiles, because it converts to the wider integer, and would
// quietly read another record or 0. The team rows have the same value for all chefs of a team.
std::vector<SettleValue> SettleValues(const GameInfoRecorder& recorder, const Player& chef)
{
    const uint64_t id = chef.PlayerId();
    const int guid = chef.GetGuid();
    const Team team = chef.GetTeam();
    // These bind the guid, so the station rows below differ just in the container type.
    const auto failedPuts = [&](ContainerType type) { return recorder.GetPutToStationFailedCount(guid, type); };
    const auto failedTakes = [&](ContainerType type) { return recorder.GetTakeFromStationFailedCount(guid, type); };
    // Both names are written out because one can't be derived from the other: many monitoring keys
    // add "_n", but "transmit" and "behavior_score" are the same on both channels. A row added
    // here reaches both of them.
    return {
        {"use_skill_n", "use_skill", recorder.GetUseSkillCount(id)},
        {"use_skill_in_last_75s_n", "use_skill_in_last_75s", recorder.GetUseSkillCountInLast75Seconds(id)},
        {"effective_take_food_n", "effective_take_food", recorder.GetEffTakeSourceFoodCount(id)},
        {"effective_cut_food_n", "effective_cut_food", recorder.GetEffChopFoodCount(id)},
        {"effective_mix_food_n", "effective_mix_food", recorder.GetEffMixFoodCount(id)},
        {"effective_dish_out_n", "effective_dish_out", recorder.GetEffTakeCookFoodCount(id)},
        {"finish_order_n", "finish_order", recorder.GetFinishOrderTimes(id)},
        {"put_dirty_plate_n", "put_dirty_plate", recorder.GetPutDirtyPlateCount(guid)},
        {"take_clean_plate_n", "take_clean_plate", recorder.GetTakeCleanPlateCount(guid)},
        {"transmit", "transmit", recorder.GetEffPassFoodCount(id)},
        {"score_catch_up_n", "score_catch_up", recorder.GetTeamScoreCatchUpCount(team)},
        {"over_cook_n", "over_cook", recorder.GetTeamOverCookCount(team)},
        {"order_over_time_n", "order_over_time", recorder.GetTeamOrderOverTimeCount(team)},
        {"death_n", "death", recorder.GetDeathCountTotal(id)},
        {"team_rob_n", "team_rob", recorder.GetTeamRobBehaviourCount(team)},
        {"no_operation_time", "no_operation_time", recorder.GetNoOperationTime(id)},
        {"ai_trusteeship_time", "ai_trusteeship_time", recorder.GetAITrusteeshipTime(id)},
        {"player_hang_up_max_time", "player_hang_up_max_time", recorder.GetPlayerMaxHangUp(id)},
        {"take_food_n", "take_food", recorder.GetTakeSourceFoodCount(id)},
        {"cut_food_n", "cut_food", recorder.GetChopFoodCount(id)},
        {"mix_food_n", "mix_food", recorder.GetMixFoodCount(id)},
        {"take_dish_out_n", "take_dish_out", recorder.GetTakeCookFoodCount(id)},
        {"quick_chat_n", "quick_chat", recorder.GetSendSignalCommandQuickChatCount(id)},
        {"pour_n", "pour", recorder.GetPourTotal(id)},
        {"pour_waste_n", "pour_waste", recorder.GetPourWaste(id)},
        {"failed_stove_n", "failed_stove", failedPuts(ContainerType::Stove)},
        {"failed_blender_n", "failed_blender", failedPuts(ContainerType::Blender)},
        {"failed_foodsteamer_n", "failed_foodsteamer", failedPuts(ContainerType::FoodSteamer)},
        {"failed_ricecooker_n", "failed_ricecooker", failedPuts(ContainerType::RiceCooker)},
        {"failed_oil_n", "failed_oil", failedPuts(ContainerType::Oil)},
        {"failed_fridge_n", "failed_fridge", failedPuts(ContainerType::Fridge)},
        {"failed_oven_n", "failed_oven", failedPuts(ContainerType::Oven)},
        {"failed_out_fridge_n", "failed_out_fridge", failedTakes(ContainerType::Fridge)},
        {"failed_out_oven_n", "failed_out_oven", failedTakes(ContainerType::Oven)},
        {"error_order_n", "error_order", recorder.GetErrorOrderCount(id)},
        {"order_need_plate_n", "order_need_plate", recorder.GetOrderNeedPlateCount(id)},
        {"behavior_score", "behavior_score", recorder.GetBattleBehaviorScorePA(id).AsInt()},
        {"step_on_banana_peel_n", "step_on_banana_peel", recorder.GetStepOnBananaPeelCount(id)},
        {"step_on_honey_n", "step_on_honey", recorder.GetStepOnHoneyCount(id)},
        {"killed_by_pumpkin_n", "killed_by_pumpkin", recorder.GetDeathCountByDeathType(id, DeathTriggerType::None)},
        {"chop_charge_value", "chop_charge_value", recorder.GetSkillChopChargeValue(id)},
        {"send_charge_value", "send_charge_value", recorder.GetSkillSendChargeValue(id)},
    };
}

/// Whether a computer chef that acted in these steps has hardly acted, or stood still for long.
bool LooksStuck(const std::vector<int>& steps)
{
    // Ten actions or fewer are enough to look stuck, whatever their spacing, which also covers an
    // empty list. With more, one gap above 600 steps decides: acting at 100 and next at 700
    // passes, at 701 it does not. Gaps are measured between recorded actions.
    constexpr size_t fewActions = 10;
    constexpr int longestPause = 600;
    const auto isLongPause = [](int step, int next) { return next - step > longestPause; };
    return steps.size() <= fewActions || std::ranges::adjacent_find(steps, isLongPause) != steps.end();
}

} // namespace

void GameInfoRecorder::SendBattleRecordToRUM() const
{
    const Player* chef = MoveableManager::Instance()->GetPlayerByPlayerId(LocalPlayer::Instance().SelfPlayerInfo().id);
    // Without a chef for the local player there is nothing to report, so neither channel gets an
    // event.
    if (!chef)
        return;

    BattleAnalytics& services = BattleAnalytics::Instance();
    // The parameters view this string instead of a temporary, so it must live until both sends
    // below are done.
    const std::string battleUid = services.ServerBattleUid();
    std::vector<AnalyticsParam> monitoring{{"battle_uid", std::string_view(battleUid)}};
    // Copied while it holds just the battle id, so that both lists begin with it and then take
    // their own keys.
    std::vector<AnalyticsParam> analytics = monitoring;
    for (const SettleValue& row : SettleValues(*this, *chef))
    {
        monitoring.push_back({row.monitoringKey, row.value});
        analytics.push_back({row.analyticsKey, row.value});
    }
    services.RUM("BATTLE_SETTLE_EVENT", monitoring);
    services.LogAppQdaEvent("battle_settle", analytics);
}

void GameInfoRecorder::CheckAIAction()
{
    const EngineBattle& engine = *EngineBattle::Instance();
    // The order matters: the stage data is tested for null before its robot switch is read. Stages
    // that disable robots are left out.
    if (engine.GetLockStepMode() != LockStepMode::Batch || !engine.DataStage() || engine.DataStage()->disable_robot())
        return;

    for (const Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        const AiComponent* ai = chef->AIComponent();
        // Chefs without an AI component or an agent are passed over before their step list is
        // judged.
        if (!ai || !ai->Agent() || !LooksStuck(ai->GetAiActionCount()))
            continue;
        Debugger::LogError("跑图出现不动的AI, StageId = {0}, team = {1}, playerId = {2}, actionCount = {3}",
                           GameRoom::Instance()->StageId, TeamExtension::GetString(chef->GetTeam()), chef->PlayerId(),
                           ai->GetAiActionCount().size());
    }
}

} // namespace brigade

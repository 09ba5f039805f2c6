/*
 * Copies the statistics of a battle field by field into protobuf messages, either inside a request
 * envelope or as bare bytes. WriteBattle is the root: it calls WriteElimination, WriteTeam and
 * WriteFighter for the entries of its lists, and WriteFighter fills one task message through
 * WriteWork and WriteModeResults. The writers do not clear the message they are given, so running
 * one twice on the same message would double any lists in it. The Encode overloads run a single
 * writer on a fresh message.
 */
#include "protocol/BattleReport.h"

#include "data/BattleStatistics.h"

#include <msg.pb.h>

namespace brigade
{

namespace
{

// Appends one message per entry, in order and without merging: {3, 2} followed by {3, 1} stays two
// entries with the id 3. An empty vector leaves the list as it was.
void WriteCounts(const std::vector<IdAndCount>& counts, google::protobuf::RepeatedPtrField<ProtoComm::IdAndCount>* list)
{
    for (const IdAndCount& entry : counts)
    {
        ProtoComm::IdAndCount& message = *list->Add();
        message.set_id(entry.id);
        message.set_count(entry.count);
    }
}

// Fills only a part of the task message; WriteModeResults adds the rest. The two have no field in
// common, and a new statistic belongs in just one of them: a list written by both would hold its
// entries twice.
void WriteWork(const FighterTask& task, ProtoComm::FighterTask& message)
{
    WriteCounts(task.getFoodFromFoodBoxCount, message.mutable_get_food_from_food_box_count());
    WriteCounts(task.cutFood, message.mutable_cut_food());
    WriteCounts(task.cutFoodTypeCount, message.mutable_cut_food_type_count());
    WriteCounts(task.useStation, message.mutable_use_station());
    WriteCounts(task.useCooker, message.mutable_use_cooker());
    WriteCounts(task.finishOrder, message.mutable_finish_order());
    // A skill carries three values instead of an id and a count, so WriteCounts cannot take it.
    for (const UseSkillMsg& skill : task.useSkill)
    {
        ProtoComm::UseSkillMsg& use = *message.add_use_skill();
        use.set_skill_id(skill.skillId);
        use.set_use_count(skill.useCount);
        use.set_hit_target(skill.hitTarget);
    }
    message.set_order_over_time_times(task.orderOverTimeTimes);
    message.set_use_bin_count(task.useBinCount);
    message.set_rob_to_finish_order_times(task.robToFinishOrderTimes);
    message.set_die_count(task.dieCount);
    message.set_wash_count(task.washCount);
    message.set_tips_score(task.tipsScore);
    // The spelling "scond" belongs to the generated message, and these calls have to follow it.
    message.set_wash_in_10_scond_count(task.washIn10SecondCount);
    message.set_cut_in_10_scond_count(task.cutIn10SecondCount);
    message.set_finish_order_in_10_scond_count(task.finishOrderIn10SecondCount);
}

void WriteModeResults(const FighterTask& task, ProtoComm::FighterTask& message)
{
    message.set_score(task.score);
    message.set_score_in_last_minute(task.scoreInLastMinute);
    message.set_finish_order_in_last_minute(task.finishOrderInLastMinute);
    message.set_score_over_opponent(task.scoreOverOpponent);
    message.set_come_from_behind_and_win_in_last_10_second(task.comeFromBehindAndWinInLast10Second);

    WriteCounts(task.timeToRobCustomer, message.mutable_time_to_rob_customer());
    WriteCounts(task.restTimeToRobCustomer, message.mutable_rest_time_to_rob_customer());
    message.set_unknow_food_to_rob_customer(task.unknownFoodToRobCustomer);
    message.set_know_food_to_rob_customer(task.knownFoodToRobCustomer);
    message.set_win_customer_in_2_round(task.winCustomerIn2Round);

    message.set_live_race_time(task.liveRaceTime);

    message.set_golden_order_count(task.goldenOrderCount);
    message.set_silver_order_count(task.silverOrderCount);
    message.set_finish_golden_order_count(task.finishGoldenOrderCount);
    message.set_finish_silver_order_count(task.finishSilverOrderCount);
    message.set_golden_order_get_score(task.goldenOrderGetScore);

    WriteCounts(task.endlessCondition, message.mutable_endless_condition());
    message.set_endless_time(task.endlessTime);
    message.set_endless_star_count(task.endlessStarCount);
    // These are plain numbers rather than messages, so the whole range is appended in one call, in
    // its order.
    message.mutable_pve_star_index()->Add(task.pveStarIndex.begin(), task.pveStarIndex.end());
    message.set_pve_lucky_cat_orders(task.pveLuckyCatOrders);
}

void WriteFighter(const FighterStatistics& fighter, ProtoComm::FighterStatistics& message)
{
    message.set_uid(fighter.uid);
    message.set_team_flag(fighter.teamFlag);
    message.set_hero_id(fighter.heroId);
    // The skin has no field of its own here: it travels inside the nested hero message, and is the
    // only thing set in it.
    message.mutable_hero_info()->set_cur_skin_id(fighter.skinId);
    message.set_rank_pa(fighter.rankPa);
    message.set_rank_pac(fighter.rankPac);
    // For offline and hangUp alike, the longest value goes into the "single" field, and the sum
    // and the count into the "total" ones.
    message.set_single_offline_time(fighter.offline.longest);
    message.set_total_offline_time(fighter.offline.total);
    message.set_total_effect_offline_count(fighter.offline.count);
    message.set_single_hang_up_time(fighter.hangUp.longest);
    message.set_total_hang_up_time(fighter.hangUp.total);
    message.set_total_effect_hang_up_count(fighter.hangUp.count);
    WriteWork(fighter.fighterTask, *message.mutable_fighter_task());
    // mutable_fighter_task returns the same nested message both times, so this adds to what
    // WriteWork has written instead of replacing it.
    WriteModeResults(fighter.fighterTask, *message.mutable_fighter_task());
}

void WriteTeam(const TeamStatistics& team, ProtoComm::TeamStatistics& message)
{
    message.set_team_flag(team.teamFlag);
    message.set_score(team.score);
    message.set_rank(team.rank);
    message.set_food_num(team.foodNum);
    message.set_snatch_count(team.snatchCount);
    message.set_over_cook_count(team.overCookCount);
}

void WriteElimination(const StageStatistics& stage, ProtoComm::StageStatistics& message)
{
    message.set_report_svr_frame(stage.reportSvrFrame);
    // One stage can name several losing teams; with none the list stays empty.
    message.mutable_lose_team_flag()->Add(stage.loseTeamFlag.begin(), stage.loseTeamFlag.end());
}

void WriteBattle(const BattleStatistics& battle, ProtoComm::BattleStatistics& message)
{
    message.set_fight_mode(battle.fightMode);
    message.set_spec_fight_mode(battle.specFightMode);
    message.set_match_type(battle.matchType);
    message.set_battle_id(battle.battleId);
    message.set_pve_stage_id(battle.pveStageId);
    message.set_pve_stage_difficulty(battle.pveStageDifficulty);
    message.set_frames_per_second(battle.framesPerSecond);
    message.set_win_team_flag(battle.winTeamFlag);
    message.set_report_svr_frame(battle.reportSvrFrame);
    message.set_total_time(battle.totalTime);
    message.set_status_hash(battle.statusHash);
    message.set_end_flag(battle.endFlag);
    message.set_wonderful_score(battle.wonderfulScore);
    // Each add call appends an empty message for the writer to fill, so the three lists keep the
    // order of their vectors.
    for (const StageStatistics& stage : battle.stageStatistics)
        WriteElimination(stage, *message.add_stage_statistics());
    for (const TeamStatistics& team : battle.teamStatistics)
        WriteTeam(team, *message.add_team_statistics());
    for (const FighterStatistics& fighter : battle.fighterStatistics)
        WriteFighter(fighter, *message.add_fighter_statistics());
}

// Both types are deduced from the writer's signature, so another part needs only its writer and an
// Encode overload. The message lives just for this call, and the result is its bytes alone,
// without the head that an envelope adds.
template <class Statistics, class Message>
std::string EncodeBy(void (*write)(const Statistics&, Message&), const Statistics& statistics)
{
    Message message;
    write(statistics, message);
    return message.SerializeAsString();
}

} // namespace

std::unique_ptr<Envelope> BattleReport::ReportBattleReq(const BattleStatistics& statistics)
{
    auto envelope = std::make_unique<Envelope>(ProtoPkg::CSBody::kReportBattleReq);
    // The id given to the envelope and the body field filled here must belong to the same command:
    // the head carries the id, while Envelope::BodyOf goes by the field that is set.
    WriteBattle(statistics, *envelope->Body().mutable_report_battle_req()->mutable_battle_statistics());
    return envelope;
}

std::unique_ptr<Envelope> BattleReport::PveStageEndReq(const BattleStatistics& statistics)
{
    auto envelope = std::make_unique<Envelope>(ProtoPkg::CSBody::kPveStageEndReq);
    // The report is the same as for the battle server, only in another body field. The body holds
    // one message at a time, so touching a different field afterwards would discard this one and
    // leave the head with the old command.
    WriteBattle(statistics, *envelope->Body().mutable_pve_stage_end_req()->mutable_battle_statistics());
    return envelope;
}

std::string BattleReport::Encode(const BattleStatistics& statistics)
{
    return EncodeBy(&WriteBattle, statistics);
}

std::string BattleReport::Encode(const StageStatistics& statistics)
{
    return EncodeBy(&WriteElimination, statistics);
}

std::string BattleReport::Encode(const TeamStatistics& statistics)
{
    return EncodeBy(&WriteTeam, statistics);
}

std::string BattleReport::Encode(const FighterStatistics& statistics)
{
    // The nested task comes along, since WriteFighter writes it too.
    return EncodeBy(&WriteFighter, statistics);
}

} // namespace brigade

/*
 * Checks what the recorder gathers during a battle and how it turns that into reports, ratings and
 * analytics. Tests feed it through play in the kitchen, through logic events or by calling its
 * Record methods directly, and then read a report from GetSendMsg or a score. Recording calls name
 * a player by an id that starts at 1, while reports list the fighters by seat from 0. Times are
 * kept in milliseconds and mostly reported in whole seconds, cut and not rounded.
 */
#include "battle/engine/room/GameRoom.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/LocalPlayer.h"
#include "battle/stages/modes/LiveRaceMode.h"
#include "events/EventToLogic.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

constexpr std::string_view ReportedKitchen = R"(T t G X T
                                                T A . B T
                                                T T T T T)";

using IdCounts = std::vector<IdAndCount>;

// Builds a new report on each call and returns a copy of one fighter's part, so a result read
// earlier does not follow later recordings. A seat beyond the list makes at() throw.
FighterTask TaskOf(size_t seat)
{
    return TheRecorder().GetSendMsg(false).fighterStatistics.at(seat).fighterTask;
}

TEST(BattleStatistics, DescribesTheBattleAndItsMembers)
{
    Kitchen kitchen(ReportedKitchen, {.beforeInit = [] { GameRoom::Instance()->CurMatchType = 3; }});
    kitchen.Run(Seconds(3));
    const std::array<uint64_t, 1> cutter{2};
    // The same chef stands here twice, yet a chopped food must count once for him.
    const std::array<Player*, 2> atBoard{&kitchen.Chef(1), &kitchen.Chef(1)};
    // Tomato comes first and again last: counts are added up per element and stay in the order in
    // which the elements first came.
    for (const auto& [element, foodType] : {std::pair{Tomato, 1}, {Fish, 3}, {Potato, 1}, {Tomato, 1}})
        TheRecorder().FinishChopFood(element, foodType, cutter, atBoard);
    // The longest absence is in the middle, so neither the first nor the last value can pass for
    // the maximum.
    for (const int seconds : {30, 50, 40})
        TheRecorder().RecorderOffline(2, seconds);
    TheTeams().AddScore(Team::TeamB, 7, 2);

    const BattleStatistics report = TheRecorder().GetSendMsg(true);
    EXPECT_EQ(std::tuple(report.fightMode, report.matchType, report.battleId, report.framesPerSecond),
              std::tuple(1, 3, 1001, 30));
    // Three seconds take 91 steps of 33 ms, and with the one before them the frame is 92. That is
    // 3036 ms, reported as 3 seconds.
    EXPECT_EQ(std::tuple(report.reportSvrFrame, report.totalTime, report.statusHash),
              std::tuple(92, 3, kitchen.Hash()));
    ASSERT_EQ(report.teamStatistics.size(), 2U);
    EXPECT_EQ(report.teamStatistics[1].score, 7);

    const FighterStatistics& fighter = report.fighterStatistics.at(1);
    EXPECT_EQ(std::tuple(fighter.uid, fighter.teamFlag), std::tuple(2U, 2));
    EXPECT_NE(fighter.heroId, 0);
    EXPECT_EQ(std::tuple(fighter.offline.longest, fighter.offline.total, fighter.offline.count),
              std::tuple(50, 120, 3));
    EXPECT_EQ(fighter.fighterTask.cutFood, (IdCounts{{Tomato, 2}, {Fish, 1}, {Potato, 1}}));
    EXPECT_EQ(fighter.fighterTask.cutFoodTypeCount, (IdCounts{{1, 3}, {3, 1}}));
    EXPECT_EQ(fighter.fighterTask.cutIn10SecondCount, 4);
    EXPECT_TRUE(fighter.fighterTask.useSkill.empty());
    // Seen from the other side the difference is negative: 0 - 7.
    EXPECT_EQ(report.fighterStatistics[0].fighterTask.scoreOverOpponent, -7);
}

TEST(BattleStatistics, NotesALateComebackExceptAgainstFixedRobots)
{
    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::License})
    {
        Kitchen kitchen(ReportedKitchen, {.mode = mode}, {{"order", "id_key: 1001 battle_time: 11"}});
        TheTeams().AddScore(Team::TeamB, 5, 0);
        // Leaves about 9 of the 11 seconds, so the lead changes within the last ten.
        kitchen.Run(Seconds(2));
        TheTeams().AddScore(Team::TeamA, 6, 0);
        // The same comeback counts in Local mode but not in License mode.
        EXPECT_EQ(TaskOf(0).comeFromBehindAndWinInLast10Second, mode == LockStepMode::Local);
        EXPECT_FALSE(TaskOf(1).comeFromBehindAndWinInLast10Second);
    }
}

TEST(BattleStatistics, RatesHowWorthWatchingABattleOfTwoTeamsWas)
{
    // The weights are 1 for the score, 100 for the gap, 5 for a hit and 20 for a change of the lead.
    Kitchen kitchen(ReportedKitchen, {},
                    {{"battle_info", "id: 1001 average_score: 10"}, {"order", "id_key: 1001 battle_time: 61"}});
    for (const auto& member : GameRoom::Instance()->GetPlayer())
        member->rankGradeId = 3;
    // At 0 to 0 the gap gives its full 100 instead of a division by zero, and a score below the
    // average of 10 takes nothing away.
    EXPECT_EQ(TheRecorder().GetWonderfulPoints(), 100 + 6);

    TheTeams().AddScore(Team::TeamB, 12, 0);
    TheTeams().AddScore(Team::TeamA, 13, 0);
    // Leaves less than a minute of the 61 seconds before the lead changes for the last time.
    kitchen.Run(Seconds(2));
    TheTeams().AddScore(Team::TeamB, 9, 0);
    TheRecorder().RecordUseSkillHitTarget(1, 1);
    // The scores are 21 and 13: their mean of 17 is 7 above the average of 10, and the gap is 8.
    // The lead was swapped twice, 13 over 12 and 21 over 13, yet three changes are due, the second
    // swap falling in the last minute.
    EXPECT_EQ(TheRecorder().GetWonderfulPoints(), 7 + FP::Ratio(100, 8) + 5 + 3 * 20 + 6);
}

TEST(BattleStatistics, OnlyASwapOfTheLeadIsALeadChange)
{
    Kitchen kitchen(ReportedKitchen);
    const FP before = TheRecorder().GetWonderfulPoints();
    // The arguments are both scores before and both after. Breaking a tie, drawing level and
    // staying ahead are no swaps.
    TheRecorder().RecordComeFromBehindTime(10, 10, 11, 10, false);
    TheRecorder().RecordComeFromBehindTime(9, 10, 10, 10, false);
    // Large scores check the arithmetic: 50000 * 50010 is more than a signed 32-bit number holds
    // and would turn negative there, like a swap.
    TheRecorder().RecordComeFromBehindTime(50000, 0, 50010, 0, false);
    EXPECT_EQ(TheRecorder().GetWonderfulPoints(), before);
    // A real swap. The differences are -65536 and 65536, whose product would be 0 in 32 bits and
    // hide it.
    TheRecorder().RecordComeFromBehindTime(0, 65536, 131072, 65536, false);
    EXPECT_EQ(TheRecorder().GetWonderfulPoints(), before + 20);
}

TEST(BattleStatistics, TellsWhoWonWhichCustomer)
{
    Kitchen kitchen(ReportedKitchen, {.stage = Stages::CustomerRace});
    kitchen.Run(Seconds(2.5));
    OrderManager::Instance()->FinishSpeOrder(Team::TeamA);
    // The time taken and the time left are both cut to whole seconds, so 2 and 117 need not add up
    // to the customer's full time.
    EXPECT_EQ(TaskOf(0).timeToRobCustomer, (IdCounts{{1, 2}}));
    EXPECT_EQ(TaskOf(0).restTimeToRobCustomer, (IdCounts{{1, 117}}));
    EXPECT_EQ(TaskOf(0).unknownFoodToRobCustomer, 1);
    EXPECT_TRUE(TaskOf(0).winCustomerIn2Round);
    EXPECT_FALSE(TaskOf(1).winCustomerIn2Round);

    // The second round goes straight to the recorder. With TeamB as its winner, TeamA's flag for
    // two rounds has to be withdrawn.
    TheRecorder().RecordWinCustomer(2, Team::TeamB, 9000, 1000, WinCustomer::AllElements, 2);
    EXPECT_FALSE(TaskOf(0).winCustomerIn2Round);
    EXPECT_EQ(TaskOf(1).knownFoodToRobCustomer, 1);
}

TEST(BattleStatistics, TellsHowAnEndlessChallengeWent)
{
    Kitchen kitchen(ReportedKitchen, {.stage = Stages::Endless}, {{"bm_endless", "id_key: 1004 init_start_count: 1"}});
    kitchen.Run(Seconds(3.5));
    TheTeams().AddScore(Team::TeamA, 20, 1);
    TheRecorder().RecordWinScoreTime(1, 3, 20);
    const FighterTask task = TaskOf(0);
    // The count of 2 includes the star that bm_endless gives at the start.
    EXPECT_EQ(std::tuple(task.endlessTime, task.endlessStarCount, task.score), std::tuple(3, 2, 20));
    // A condition without progress is listed too, with 0.
    EXPECT_EQ(task.endlessCondition, (IdCounts{{1, 20}, {2, 0}}));
}

TEST(BattleStatistics, TellsWhatASlotMachineBroughtIn)
{
    Kitchen kitchen(ReportedKitchen, {.stage = Stages::SlotMachine});
    OrderManager& orders = *OrderManager::Instance();
    std::array<int, 4> foods{};
    for (const OrderQuality quality : {OrderQuality::Gold, OrderQuality::Silver, OrderQuality::Silver})
    {
        constexpr int Shake = 3;
        // Each order is made with its quality and handed to the machine at once. Gold comes first,
        // so the first plate served finishes it and the second finishes one silver order.
        Order& order = *orders.RandomOrderHandle(Team::TeamA, foods, static_cast<int>(quality) + 1, Shake);
        orders.OnSlotMachineUpdateOrder(Team::TeamA, &order);
    }
    for (int serve = 0; serve < 2; ++serve)
    {
        Kitchen::PutUtensil(kitchen.Chef(), ContainerType::Plate, {BlendedBerries, BlendedMilk});
        kitchen.Use("G");
        // Gives the serve time to be settled before the next plate is put into the chef's hands.
        kitchen.Run(Seconds(3));
    }

    const FighterTask task = TaskOf(0);
    EXPECT_EQ(std::tuple(task.goldenOrderCount, task.finishGoldenOrderCount), std::tuple(1, 1));
    EXPECT_EQ(std::tuple(task.silverOrderCount, task.finishSilverOrderCount), std::tuple(2, 1));
    EXPECT_GT(task.score, 0);
    EXPECT_GT(task.goldenOrderGetScore, 0);
}

TEST(BattleStatistics, GivesAStoryStagesConditionsInSecondsHoweverOftenItIsBuilt)
{
    Kitchen kitchen(ReportedKitchen, {.stage = Stages::Pve},
                    {{"bm_overcondition", "id_key: 5 condition_type: OVER_CONDITION_TYPE_WARNING_SECOND outcome_type: "
                                          "OVER_CONDITION_WIN_TYPE_DEDUCTION_CONTINUE"},
                     {"bm_overcondition", "id_key: 6 condition_type: OVER_CONDITION_TYPE_NEXT_ORDER"},
                     {"order", "id_key: 1006 battle_time: 10"},
                     {"bm_pve", R"(id_key: 1006
                        over_condition_param_array { condition_id: 1 condition_param: 20 star_param: 20 }
                        over_condition_param_array { condition_id: 5 condition_param: 3 star_param: 3000 }
                        over_condition_param_array { condition_id: 4 condition_param: 1 star_param: 1 }
                        over_condition_param_array { condition_id: 6 condition_param: 30 star_param: 1 }
                        over_condition_param_array { condition_id: 3 condition_param: 1 })"}});
    TheTeams().AddScore(Team::TeamA, 20, 0);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_FOOD_COOK_OVER, Team::TeamA);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER_LOGIC, Team::TeamA, true, 2500, 1);
    // The warning has to be repeated in each step to add up: 70 * 33 = 2310 ms, reported as 2
    // seconds. The event carries no food, just a null pointer of the right type.
    for (int step = 0; step < 70; ++step)
    {
        LogicEventManager.DispatchEvent(EventToLogic::EVT_FOOD_WARNING, Team::TeamA, static_cast<Food*>(nullptr));
        kitchen.Run();
    }

    // The second report must equal the first. If building one converted the recorder's own values
    // to seconds, the next would convert them again.
    for (int report = 0; report < 2; ++report)
    {
        const FighterTask task = TaskOf(0);
        // The conditions keep the order of their row. The last one has no star_param and is left
        // out.
        EXPECT_EQ(task.endlessCondition, (IdCounts{{1, 20}, {5, 2}, {4, 1}, {6, 23}}));
        EXPECT_EQ(task.pveStarIndex, (std::vector{1, 2}));
    }
}

TEST(BehaviorScore, WeighsEachActionPerSecond)
{
    // Offsets count for skills once one was cast, for plates and bins always, and otherwise with the first action.
    Kitchen kitchen(ReportedKitchen, {},
                    {{"settlement_behavior_coefficient",
                      "key_key: 1001 S1: 1 C1: 1000 S3: 2 C3: 100 S12: 1 C12: 10 S14: 9 C14: 9 S17: 1 C17: 1"},
                     {"skill", "skill_id_key: 1 behavior_score: 60"}});
    // The score is a rate per second, so it is multiplied by the elapsed time to get back the
    // plain sum, whatever the number of steps that cooking took.
    const auto work = []
    { return FP::Round(TheRecorder().GetBattleBehaviorScorePA(1) * TheMode().ElapsedTime() / 1000); };
    // Before anything is done just the offsets C12 and C17 count: 10 + 1.
    EXPECT_EQ(work(), 11);
    kitchen.Use("t");
    EXPECT_EQ(work(), 311);
    kitchen.Use("X");
    EXPECT_EQ(work(), 312);
    TheRecorder().RecordUseSkill(1, 1);
    EXPECT_EQ(work(), 1812);

    // An id that belongs to no player gives 0 instead of an error.
    EXPECT_EQ(TheRecorder().GetBattleBehaviorScorePA(9), 0);
    EXPECT_EQ(GameInfoRecorder::GetBattleBehaviorScorePAC(1, 5), 5);
}

TEST(BehaviorScore, CountsOnlyTheTimeThatATeamWasInALiveRace)
{
    Kitchen kitchen(ReportedKitchen, {.stage = Stages::LiveRace},
                    {{"settlement_behavior_coefficient", "key_key: 1003 S12: 1 C12: 331"}});
    // Makes 100 steps, or 3.3 seconds, until TeamA is out; the battle then goes on to 6.6 seconds.
    kitchen.Run(99);
    TheMode<LiveRaceMode>().TeamFailed(Team::TeamA, 2);
    kitchen.Run(100);

    const BattleStatistics report = TheRecorder().GetSendMsg(false);
    // The offset of 331 is divided by the team's own time: 331 / 3.3 gives 100 for TeamA, and 331
    // / 6.6 gives 50 for the team that stayed.
    EXPECT_EQ(report.fighterStatistics[0].rankPa, 100);
    EXPECT_EQ(report.fighterStatistics[1].rankPa, 50);
    EXPECT_EQ(report.fighterStatistics[1].rankPac, 2 * (50 + 10));
}

TEST(SettleEvent, CarriesTheLocalPlayersCountsOnBothChannels)
{
    struct Account : LocalPlayer
    {
        LocalPlayerInfo SelfPlayerInfo() override
        {
            LocalPlayerInfo info;
            // The id has to match ownSeat 1, as seats start at 0 and ids at 1.
            info.id = 2;
            return info;
        }
    } account;
    const ScopedPlug<LocalPlayer> plug(account);
    SentAnalytics sent;
    Kitchen kitchen(ReportedKitchen, {.ownSeat = 1, .mode = LockStepMode::Server});
    // A death of the other player, which must not be counted in death_n.
    TheRecorder().RecorderPlayerDeath(1, DeathTriggerType::None);
    TheRecorder().RecorderPlayerDeath(2, DeathTriggerType::None);
    TheRecorder().RecorderPlayerDeath(2, DeathTriggerType::Water);
    // The charge of 3.5 is sent as the text 3, cut to a whole number.
    TheRecorder().RecordPlayerSkillChopChargeValue(kitchen.Chef(1).GetGuid(), FP::Ratio(7, 2));
    TheMode().SetDone();
    kitchen.Run();

    auto& monitoring = sent.values["BATTLE_SETTLE_EVENT"];
    auto& analytics = sent.values["battle_settle"];
    // The sizes are checked before a key is looked up, because [] on a standard map adds a key
    // that is missing.
    EXPECT_EQ(monitoring.size(), 43U);
    EXPECT_EQ(analytics.size(), 43U);
    EXPECT_EQ(monitoring["battle_uid"], "uid");
    EXPECT_EQ(monitoring["death_n"], "2");
    EXPECT_EQ(analytics["killed_by_pumpkin"], "1");
    EXPECT_EQ(analytics["chop_charge_value"], "3");
}

} // namespace

} // namespace brigade

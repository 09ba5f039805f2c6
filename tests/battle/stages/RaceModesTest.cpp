/*
 * Plays whole races between two or four chefs and checks how each mode ends them, ranks the teams
 * and reports the result. The modes are decided by score, by customer rounds, by team clocks that
 * run down, or by gold. A test changes scores, orders or clocks directly, steps the Kitchen, and
 * reads the shared mode, team and recorder objects or the reports that were caught. Loops build a
 * new Kitchen for each case, so that every case starts from a fresh battle.
 */
#include "battle/ai/navigation/NavigateComponent.h"
#include "battle/engine/EngineBattle.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/TeamExtension.h"
#include "battle/stages/modes/CustomerRaceMode.h"
#include "battle/stages/modes/LiveRaceMode.h"
#include "events/EventToView.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"

#include <gmock/gmock.h>

namespace brigade
{

namespace
{

constexpr std::string_view TwoRacers = R"(T T G T T
                                          T A . B T
                                          T T T T T)";

constexpr std::string_view FourRacers = R"(T T T T G T T T T
                                           T A . B . C . D T
                                           T T T T T T T T T)";

std::vector<int> Ranks()
{
    std::vector<int> ranks;
    // Teams without a controller are skipped, so a race of two gives two ranks, in the order of
    // PlayingTeams.
    for (const Team team : PlayingTeams)
    {
        if (const TeamController* record = TheTeams().GetTeamController(team))
            ranks.push_back(record->Rank());
    }
    return ranks;
}

TEST(ScoreRace, IsWonByTheHigherScoreWhenTheClockRunsOut)
{
    for (const auto& [scoreB, winner] : {std::pair{11, Team::TeamA}, {12, Team::NoTeam}, {13, Team::TeamB}})
    {
        const SentReports sent;
        Kitchen kitchen(TwoRacers, {}, {{"order", "id_key: 1001 battle_time: 2"}});
        TheTeams().AddScore(Team::TeamA, 12, 0);
        TheTeams().AddScore(Team::TeamB, scoreB, 0);
        ASSERT_TRUE(kitchen.RunToEnd());

        // Sixty steps are 1980 ms, short of the 2000 ms battle time, so the race ends on step 61
        // at 2013 ms.
        EXPECT_EQ(TheMode().ElapsedTime(), 61 * 33);
        ASSERT_EQ(sent.toBattleServer.size(), 1U);
        EXPECT_EQ(sent.toBattleServer[0].winTeamFlag, static_cast<int>(winner));
        EXPECT_TRUE(sent.missionsWon.empty());
    }
}

TEST(ScoreRace, TellsAnalyticsOfBattlesOnAServerOnly)
{
    using Names = std::vector<std::string>;
    const auto eventsOf = [](LockStepMode mode, int ownSeat)
    {
        // Created before the kitchen, so that the Enter event is caught even if it is sent while
        // the battle starts.
        const SentAnalytics sent;
        Kitchen kitchen(TwoRacers, {.ownSeat = ownSeat, .mode = mode});
        TheTeams().AddScore(Team::TeamB, 1, 0);
        TheMode().SetDone();
        kitchen.Run();
        return sent.names;
    };
    // Seat 1 plays for the leading team B, so a win is there to report, yet a local battle sends
    // nothing. On a server, seat 0 loses and gets no Win event.
    EXPECT_EQ(eventsOf(LockStepMode::Local, 1), Names{});
    EXPECT_EQ(eventsOf(LockStepMode::Server, 0), (Names{"Rank_Mode1_Enter", "Rank_Mode1_Finish"}));
    EXPECT_EQ(eventsOf(LockStepMode::Server, 1), (Names{"Rank_Mode1_Enter", "Rank_Mode1_Finish", "Rank_Mode1_Win"}));
}

/// A team serves the round's final order, and the next round begins unless the race is over.
void WinRound(Kitchen& kitchen, Team team)
{
    OrderManager::Instance()->FinishSpeOrder(team);
    // Long enough to pass the pause of about 3.5 seconds before the reset, and short enough that a
    // next round of 3 seconds is still running afterwards.
    kitchen.Run(Seconds(5));
}

TEST(CustomerRace, EndsWhenATeamHasWonMoreThanHalfOfTheRounds)
{
    // Two wins of three rounds are more than half, but two of four are not, so four rounds need a
    // third win.
    for (const auto& [rounds, winsNeeded] : {std::pair{3, 2}, {4, 3}})
    {
        Kitchen kitchen(TwoRacers, {.stage = Stages::CustomerRace},
                        {{"bm_customer", "id: 1002 round_count: " + std::to_string(rounds)}});
        for (int round = 1; round <= winsNeeded; ++round)
        {
            ASSERT_FALSE(kitchen.IsOver());
            EXPECT_EQ(TheMode<CustomerRaceMode>().CurrentRound(), round);
            WinRound(kitchen, Team::TeamB);
        }
        EXPECT_TRUE(kitchen.IsOver());
        EXPECT_EQ(TheTeams().GetWinnerTeam(), Team::TeamB);
    }
}

TEST(CustomerRace, IsADrawWhenTheDecidingRoundRunsOut)
{
    Kitchen kitchen(TwoRacers, {.stage = Stages::CustomerRace}, {{"order", "id_key: 1002 battle_time: 3"}});
    WinRound(kitchen, Team::TeamA);
    WinRound(kitchen, Team::TeamB);
    EXPECT_EQ(TheMode<CustomerRaceMode>().CurrentRound(), 3);
    // The rounds stand at one each, and the third began during the last WinRound. Its clock runs
    // out with no dish served, so neither team gets the deciding win.
    ASSERT_TRUE(kitchen.RunToEnd(Seconds(4)));
    EXPECT_EQ(TheTeams().GetWinnerTeam(), Team::NoTeam);
}

TEST(CustomerRace, EndsARoundOnceWhetherTheDishOrTheClockComesFirst)
{
    // With a round of 3 seconds, the first case serves before the clock ends it, and the second
    // serves during the pause that follows. Both must give one point, one time-up event and one
    // move to round 2. The 5 seconds below outlast the pause but not the second round, so a second
    // time-up would mean that the same round ended twice.
    for (const int servedAfter : {Seconds(1), Seconds(4)})
    {
        Kitchen kitchen(TwoRacers, {.stage = Stages::CustomerRace, .viewEvents = true},
                        {{"order", "id_key: 1002 battle_time: 3"}});
        const HeardNumbers timeUp(EventToView::EVT_TIME_UP);
        kitchen.Run(servedAfter);
        OrderManager::Instance()->FinishSpeOrder(Team::TeamA);
        EXPECT_TRUE(kitchen.Chef().StopPlayerUpdate());
        kitchen.Run(Seconds(5));

        EXPECT_EQ(TheTeams().GetScore(Team::TeamA), 1);
        EXPECT_EQ(TheMode<CustomerRaceMode>().CurrentRound(), 2);
        EXPECT_EQ(timeUp.Count(), 1U);
        EXPECT_FALSE(kitchen.Chef().StopPlayerUpdate());
    }
}

TEST(CustomerRace, StillEndsWhenItIsDecidedInTheStepThatAsksForTheReset)
{
    Kitchen kitchen(TwoRacers, {.stage = Stages::CustomerRace});
    // The timer is set for the moment at which the finished round asks for its reset. SetDone must
    // still end the race then, and not be lost to the start of a new round.
    EngineBattle::Instance()->AddTimer(3500, [] { TheMode().SetDone(); });
    TheMode<CustomerRaceMode>().SetRoundDone();
    EXPECT_TRUE(kitchen.RunToEnd(Seconds(5)));
}

class LiveRace : public testing::Test
{
protected:
    /// Each call takes five of a team's nine seconds.
    static void MissOrder(Team team, int times = 1)
    {
        // The front order is fetched anew for each miss instead of being kept across calls. The
        // team must still have orders, as front() on an empty list is undefined.
        for (int i = 0; i < times; ++i)
            TheMode<LiveRaceMode>().OnOrderTimeOut(OrderManager::Instance()->GetOrders(team).front());
    }

    // Declared before the kitchen, so that it is listening when the battle starts and outlives it.
    SentReports sent;
    Kitchen kitchen{FourRacers,
                    {.stage = Stages::LiveRace},
                    {{"order", "id_key: 1003 battle_time: 9"},
                     {"credit_option", "key_key: CREDIT_OPTION_TYPE_HANG_UP_EFFECT_MIN_TIME value: 1"},
                     {"credit_option", "key_key: CREDIT_OPTION_TYPE_ESCAPE_EFFECT_MIN_TIME value: 1"}}};
};

TEST_F(LiveRace, RanksTeamsByWhenTheyDropOutAndReportsEachTime)
{
    kitchen.Run(Seconds(1));
    MissOrder(Team::TeamD, 2);
    MissOrder(Team::TeamB, 2);
    MissOrder(Team::TeamA);
    // The misses above have used up the clocks of B and D, but the teams drop out in the next
    // step. The number is read first because the report carries this step.
    const int step = kitchen.Step();
    kitchen.Run();
    EXPECT_TRUE(kitchen.Chef(1).Failed());
    EXPECT_FALSE(kitchen.Chef(0).Failed());
    EXPECT_TRUE(OrderManager::Instance()->GetOrders(Team::TeamB).empty());
    ASSERT_TRUE(kitchen.RunToEnd());

    // A team that drops out takes the number of teams still in the race as its rank, and teams
    // that go together share it. B and D leave four and get 4, A leaves two and gets 2, and C
    // remains with 1.
    EXPECT_EQ(Ranks(), (std::vector{2, 4, 1, 4}));
    EXPECT_EQ(TheTeams().GetWinnerTeam(), Team::TeamC);
    ASSERT_EQ(sent.toBattleServer.size(), 2U);

    const BattleStatistics& first = sent.toBattleServer[0];
    EXPECT_FALSE(first.endFlag);
    ASSERT_EQ(first.stageStatistics.size(), 1U);
    EXPECT_EQ(first.stageStatistics[0].reportSvrFrame, step);
    EXPECT_EQ(first.stageStatistics[0].loseTeamFlag, (std::vector{2, 4})); // both had a fraction of a millisecond left
    EXPECT_EQ(first.fighterStatistics[1].fighterTask.liveRaceTime, step * 33);
    EXPECT_EQ(first.fighterStatistics[2].fighterTask.liveRaceTime, 0);

    const BattleStatistics& last = sent.toBattleServer[1];
    EXPECT_TRUE(last.endFlag);
    EXPECT_EQ(last.stageStatistics.size(), 2U);
    EXPECT_EQ(last.fighterStatistics[2].fighterTask.liveRaceTime, TheMode().ElapsedTime());
}

TEST_F(LiveRace, ReportsOnceWhoLeftOrIdledUntilHeWasOutOrTheRaceWasOver)
{
    kitchen.Send(0, {.type = OperateCommandType::Status, .subType = static_cast<int>(StatusCommandType::Offline)});
    kitchen.Run(Seconds(3.5));
    MissOrder(Team::TeamD, 2);
    kitchen.Run(Seconds(2));
    MissOrder(Team::TeamB, 2);
    MissOrder(Team::TeamC, 2);
    ASSERT_TRUE(kitchen.RunToEnd());

    const std::vector<FighterStatistics>& chefs = sent.toBattleServer.back().fighterStatistics;
    EXPECT_EQ(chefs[0].offline.total, 5);
    for (int seat = 0; seat < 4; ++seat)
    {
        // Seat 3 is out after 3.5 seconds and the race ends after about 5.5. Whole seconds are
        // counted, which gives 3 for that seat and 5 for the others, including the winner.
        const int idle = seat == 3 ? 3 : 5;
        EXPECT_EQ(chefs[seat].hangUp.total, idle) << seat;
        EXPECT_EQ(TheRecorder().GetNoOperationTime(kitchen.Chef(seat).PlayerId()), idle) << seat;
    }
}

TEST_F(LiveRace, HasNoWinnerWhenTheLastTeamsDropOutTogether)
{
    MissOrder(Team::TeamA);
    MissOrder(Team::TeamB);
    ASSERT_TRUE(kitchen.RunToEnd());
    // A and B have lost the same time and go first, sharing 4. C and D run out together later and
    // share 2, so nobody holds rank 1.
    EXPECT_EQ(Ranks(), (std::vector{4, 4, 2, 2}));
    EXPECT_EQ(TheTeams().GetWinnerTeam(), Team::NoTeam);
}

TEST_F(LiveRace, AServeFillsTheOwnClockNoFurtherThanTheBattleTimeAndDrainsTheOthers)
{
    const auto serve = [&](int seat)
    {
        // The plate gets exactly the elements of the team's front order, so that the serve is
        // accepted as that dish.
        const Order& order = *OrderManager::Instance()->GetOrders(kitchen.Chef(seat).GetTeam()).front();
        Kitchen::PutUtensil(kitchen.Chef(seat), ContainerType::Plate,
                            {order.ElementIds().begin(), order.ElementIds().end()});
        kitchen.Use("G", seat);
    };
    const auto ownTime = [] { return TheMode<LiveRaceMode>().GetSelfTeamLefTime().AsInt(); };

    serve(1);
    // The own team is that of seat 0. The dish of seat 1 takes 3000 ms from it, and the remaining
    // 67 ms are about two steps of normal running.
    EXPECT_NEAR(ownTime(), 9000 - 3000 - 67, 1);
    kitchen.Chef(1).SetPosition({3, 0, 1});
    kitchen.Run(Seconds(2.5));
    serve(0);
    // Some 3.4 seconds were left before this serve. The clock is filled to the 9 seconds of the
    // battle time and no higher, less one step that has run since.
    EXPECT_NEAR(ownTime(), 9000 - 33, 1);
}

TEST(LiveRaceRow, IsReportedWhenNoDishWouldChangeAClock)
{
    const auto errorsWith = [](const std::string& times) {
        return Kitchen(FourRacers, {.stage = Stages::LiveRace}, {{"order", "id_key: 1003 " + times}}).Errors();
    };
    // One effect may be zero as long as the other still changes a clock. The error needs both to
    // be zero.
    EXPECT_EQ(errorsWith("serve_increase_time: 0"), "");
    EXPECT_EQ(errorsWith("serve_reduce_time: 0"), "");
    EXPECT_THAT(errorsWith("serve_increase_time: 0 serve_reduce_time: 0"),
                testing::HasSubstr("No dish changes a clock"));
}

TEST(EliminatedChefs, StopWhateverTheyWereDoing)
{
    Kitchen kitchen(R"(K T . T T T T T
                       A . . B u . . .
                       . . . . . . . .
                       C . . . . D . T
                       u: Table { playerHandle: 1 })",
                    {.stage = Stages::LiveRace});
    Kitchen::PutFood(kitchen.At("K"), {Tomato});
    kitchen.Use("K", 0);
    kitchen.Use("u", 1);
    kitchen.Stick(2, FPVector::Right);
    kitchen.Chef(3).GetNavigateComponent()->MoveTo({7, 0, 1});
    // Three steps get all four chefs going. The asserts below make sure that there is something to
    // interrupt, or the rest would pass without proving anything.
    kitchen.Run(3);
    ASSERT_TRUE(kitchen.Chef(0).CheckInState(PlayerStateType::Cut));
    ASSERT_EQ(kitchen.Chef(1).PushStation(), &kitchen.At("u"));
    ASSERT_TRUE(kitchen.Chef(2).CheckInState(PlayerStateType::Run));
    ASSERT_TRUE(kitchen.Chef(3).CheckInState(PlayerStateType::Run));

    std::vector<FPVector> places;
    for (int seat = 0; seat < 4; ++seat)
        TheMode<LiveRaceMode>().PlayerFailed(&kitchen.Chef(seat));
    kitchen.Run();
    for (int seat = 0; seat < 4; ++seat)
        places.push_back(kitchen.Chef(seat).Position());
    // The stick of seat 2 is still held and the walk of seat 3 is unfinished, so anything left
    // active would move a chef within this second. The places must match exactly.
    kitchen.Run(Seconds(1));
    for (int seat = 0; seat < 4; ++seat)
    {
        EXPECT_EQ(kitchen.Chef(seat).Position(), places[seat]) << seat;
        EXPECT_TRUE(kitchen.Chef(seat).CheckInState(PlayerStateType::Idle)) << seat;
    }
    EXPECT_TRUE(kitchen.At("K").WorkingPlayers().empty());
    EXPECT_EQ(kitchen.Chef(1).PushStation(), nullptr);
}

TEST(EliminatedChefs, LeaveTheStoolThatTheyCarryToTheOthers)
{
    Kitchen kitchen(R"(s . . . . .
                       A . . . . B
                       s: Table { playerHandle: 2 })",
                    {.stage = Stages::LiveRace});
    const Station& stool = kitchen.At("s");
    kitchen.Use("s", 0);
    ASSERT_TRUE(kitchen.WalkTo({3, 0, 0}));
    ASSERT_EQ(stool.Parent(), &kitchen.Chef(0));

    TheMode<LiveRaceMode>().PlayerFailed(&kitchen.Chef(0));
    kitchen.Run(3);
    // The stool returns to the cell where the map put it, not to the place at x 3 where its
    // carrier was eliminated.
    EXPECT_EQ(stool.Position(), FPVector(0, 0, 1));
    EXPECT_TRUE(kitchen.Chef(0).CheckInState(PlayerStateType::Idle));
    kitchen.WalkAndUse("s", 1);
    EXPECT_EQ(stool.Parent(), &kitchen.Chef(1));
}

TEST_F(LiveRace, LetsAnEliminatedPlayerLeave)
{
    TheMode<LiveRaceMode>().FailedExit();
    kitchen.Run();
    EXPECT_TRUE(kitchen.IsOver());
    EXPECT_TRUE(sent.closed);
    EXPECT_TRUE(sent.toBattleServer.empty());
}

TEST(SlotMachineRace, TeamsWithEqualGoldShareARank)
{
    struct Case
    {
        // Rank is one more than the number of teams with more gold: for 7, 10, 10, 0 the ranks are
        // 3, 1, 1, 4. A shared first place still names B as winner, but with no gold at all there
        // is none.
        std::array<int, 4> gold;
        std::vector<int> ranks;
        Team winner;
    };
    for (const auto& [gold, ranks, winner] :
         {Case{{7, 10, 10, 0}, {3, 1, 1, 4}, Team::TeamB}, Case{{0, 0, 0, 1}, {2, 2, 2, 1}, Team::TeamD},
          Case{{0, 0, 0, 0}, {1, 1, 1, 1}, Team::NoTeam}})
    {
        Kitchen kitchen(FourRacers, {.stage = Stages::SlotMachine});
        // Adds the difference to the present score, so the total comes out right whatever gold a
        // team starts with.
        for (size_t i = 0; i < gold.size(); ++i)
            TheTeams().AddScore(PlayingTeams[i], gold[i] - TheTeams().GetScore(PlayingTeams[i]), 0);
        TheMode().SetDone();
        EXPECT_EQ(Ranks(), ranks);
        EXPECT_EQ(TheTeams().GetWinnerTeam(), winner);
    }
}

TEST(SlotMachineRace, GrantsGoldAtIntervalsAndDropsTheOvershoot)
{
    for (const int grant : {3, -3})
    {
        Kitchen kitchen(
            TwoRacers, {.stage = Stages::SlotMachine},
            {{"battle_option_client", "id_key: SLOT_MACHINE_AUTO_INCREMENT_INTERVAL arg1: 110"},
             {"battle_option_client", "id_key: SLOT_MACHINE_AUTO_INCREMENT_GOLD arg1: " + std::to_string(grant)}});
        const int before = TheTeams().GetScore(Team::TeamB);
        // Three steps are 99 ms and four are 132, so a grant comes on the fourth and the 22 ms
        // beyond the interval are dropped. Were they carried over, the 1287 ms of these 39 steps
        // would give at least 11 grants, not 10.
        kitchen.Run(39);
        EXPECT_EQ(TheTeams().GetScore(Team::TeamB), before + 10 * grant); // every fourth step
    }
}

} // namespace

} // namespace brigade

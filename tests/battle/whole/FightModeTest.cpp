/*
 * Plays whole battles on small maps and checks who wins, with what score and without logged
 * errors. SimpleOrders narrows the tables to one known dish and a short battle, and Serve then
 * walks a single chef through making that dish. Winner and Score ask the TeamManager of the battle
 * in progress, so call them only while its Kitchen exists.
 */
#include "battle/stages/TeamManager.h"
#include "support/battle/Cook.h"
#include "support/battle/Kitchen.h"
#include "support/battle/ServeLog.h"

#include <gtest/gtest.h>
#include <map>

namespace brigade
{

namespace
{

/// Team B plays in the east; team A, the local one, stands by.
constexpr const char* TwoTeams = R"(
    T T T T t f K P T
    T . A G . . . B z
    T T T T T T T T T
    z: SlotMachine south)";

constexpr const char* OneTeam = R"(
    T t f K P T
    G . . . A T
    T T T T T T)";

/// Every order is for tomato slices; the customer race's final one is for sashimi.
TableRowTexts SimpleOrders(int stage)
{
    // The order row ties both menus to the stage: 90 for ordinary orders and 91 for the special
    // group. One order is open at a time, so the dish that Serve brings is the one asked for.
    return {MenuRow(90, {14}),
            MenuRow(91, {4}),
            {"order", "id_key: " + std::to_string(stage) +
                          " order_group_id: 90 spec_order_group_id: 91 max_order_count: 1 battle_time: 40"},
            {"bm_slotmachine", "id: 1005 rate_of_silver_formula: 0 rate_of_gold_formula: 0"},
            {"endless_option", "id_key: ENDLESS_OPTION_TYPE_MAX_SETTLEMENT_TIME value: 40"}};
}

/// Takes, chops, plates and serves an ingredient, by commands alone.
void Serve(Kitchen& kitchen, const char* box, int seat)
{
    kitchen.WalkAndUse(box, seat);
    kitchen.WalkAndUse("K", seat);
    // The chop has to finish before "K" is used again to lift the slices.
    kitchen.Run(Seconds(3));
    // After "K" the chef holds the slices: the first "P" puts them on the plate, the second takes
    // the plate up, and "G" serves it.
    for (const char* key : {"K", "P", "P", "G"})
        kitchen.WalkAndUse(key, seat);
}

Team Winner()
{
    return TeamManager::Instance()->GetWinnerTeam();
}

int Score(Team team)
{
    return TeamManager::Instance()->GetScore(team);
}

TEST(FightMode, RacesAreWonByTheTeamThatServes)
{
    for (const int stage : {Stages::ScoreRace, Stages::LiveRace, Stages::SlotMachine})
    {
        SCOPED_TRACE(stage);
        Kitchen kitchen(TwoTeams, {.stage = stage}, SimpleOrders(stage));
        if (stage == Stages::SlotMachine)
            kitchen.WalkAndUse("z", 1);
        Serve(kitchen, "t", 1);
        if (stage != Stages::LiveRace) // where dishes earn time
        {
            EXPECT_GT(Score(Team::TeamB), Score(Team::TeamA));
        }
        ASSERT_TRUE(kitchen.RunToEnd());
        EXPECT_EQ(Winner(), Team::TeamB);
        EXPECT_EQ(kitchen.Errors(), "");
    }
}

TEST(FightMode, CustomerRaceIsWonByTwoFinalDishes)
{
    Kitchen kitchen(TwoTeams, {.stage = Stages::CustomerRace}, SimpleOrders(Stages::CustomerRace));
    for (const int round : {1, 2})
    {
        ASSERT_FALSE(kitchen.IsOver());
        Serve(kitchen, "t", 1);
        Serve(kitchen, "f", 1);
        // A round is an ordinary dish followed by the final one, and the score equals the rounds
        // won: 1, then 2.
        EXPECT_EQ(Score(Team::TeamB), round);
        // Twelve seconds let the next round open, or, after the second, let the battle come to its
        // end.
        kitchen.Run(Seconds(12));
    }
    EXPECT_TRUE(kitchen.IsOver());
    EXPECT_EQ(Winner(), Team::TeamB);
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(FightMode, StarStagesAreWonByServingAndLostByStandingBy)
{
    for (const int stage : {Stages::Endless, Stages::Pve, Stages::School})
        for (const bool serves : {true, false})
        {
            SCOPED_TRACE(stage);
            auto rows = SimpleOrders(stage);
            rows.push_back({"battle_info", "id: 1007 battle_element_init_id: 0"});
            rows.push_back({"bm_school", "id_key: 1007 over_condition_param_array { condition_id: 3 condition_param: 2 "
                                         "star_param: [1, 2] }"});
            Kitchen kitchen(OneTeam, {.stage = stage}, rows);
            // When `serves` is false the loop ends at once, and the chef stands by until the
            // battle is over.
            for (int dish = 0; serves && dish < 2; ++dish)
                Serve(kitchen, "t", 0);
            ASSERT_TRUE(kitchen.RunToEnd());
            EXPECT_EQ(Score(Team::TeamA) > 0, serves);
            // No chef of TeamB is on this map; its win is how a lost stage shows.
            EXPECT_EQ(Winner(), serves ? Team::TeamA : Team::TeamB);
            EXPECT_EQ(kitchen.Errors(), "");
        }
}

TEST(FightMode, FourCooksKeepTheFirstKitchenBusy)
{
    // Two of them may block each other's way for good, but hardly in every battle.
    constexpr int Battles = 3;
    std::map<Team, int> dishes;
    for (int seed = 1; seed <= Battles; ++seed)
    {
        ServeLog serves;
        Kitchen kitchen(RoomSetup{.seed = seed}, {MenuRow(1, {1, 2})});
        auto cooks = Cook::OfFirstKitchen(kitchen);
        Cook::Play(kitchen, cooks);
        EXPECT_TRUE(kitchen.IsOver());
        EXPECT_EQ(kitchen.Errors(), "");
        for (const auto& [team, record] : serves.teams)
            dishes[team] += record.dishes;
    }
    // Dishes are summed over all battles, so a blocked one can be made up for by the others: each
    // team needs 3 × 5 = 15 in total.
    EXPECT_GE(dishes[Team::TeamA], Battles * 5);
    EXPECT_GE(dishes[Team::TeamB], Battles * 5);
}

} // namespace

} // namespace brigade

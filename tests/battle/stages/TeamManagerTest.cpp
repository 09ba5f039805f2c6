/*
 * Checks how the teams of a room keep their scores, what they note near the end of a battle, and
 * how teams are named. Scores go in through TheTeams and are read back from a team's controller or
 * from the score event. The timed tests shorten battle_time, so that the moment in question comes
 * after few steps.
 */
#include "battle/stages/TeamExtension.h"
#include "events/EventToLogic.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

constexpr std::string_view TeamsAAndC = R"(T T T T T
                                           T A . C T
                                           T T T T T)";

TEST(TeamManager, KeepsScoresForTheRoomsTeamsOnlyAndNeverBelowZero)
{
    Kitchen kitchen(TeamsAAndC);
    const HeardNumbers changes(EventToLogic::EVT_CHANGED_SCORE);
    TheTeams().AddScore(Team::TeamB, 7, 0);
    // TeamB is not in this room, so its 7 points raise no event. For 3.9 the event carries 3, cut
    // and not rounded, and both ways of taking points stop at 0.
    TheTeams().AddScore(Team::TeamA, FP::Ratio(39, 10), 0);
    TheTeams().AddScore(Team::TeamA, -5, 0);
    TheTeams().AddScore(Team::TeamC, 4, 0);
    TheTeams().ReduceScore(Team::TeamC, 10);

    EXPECT_EQ(TheTeams().GetTeamController(Team::TeamB), nullptr);
    EXPECT_EQ(TheTeams().GetScore(Team::TeamB), 0);
    EXPECT_EQ(changes.All(), (HeardNumbers::Calls{{3, 1}, {0, 1}, {4, 3}, {0, 3}}));
}

TEST(TeamManager, CountsTheLastMinuteInScoreRacesAndStoryStagesOnly)
{
    for (const auto& [stage, counted] : {std::pair{Stages::ScoreRace, 2}, {Stages::Pve, 2}, {Stages::Endless, 0}})
    {
        // After 1000 steps exactly a minute is left.
        Kitchen kitchen(TeamsAAndC, {.stage = stage},
                        {{"order", "id_key: " + std::to_string(stage) + " battle_time: 93"}});
        // With the step before it this makes 1000 steps: 93000 - 33000 = 60000 ms left. The point
        // given now does not count yet; the 2 given one step later do.
        kitchen.Run(999);
        TheTeams().AddScore(Team::TeamA, 1, 1);
        kitchen.Run();
        TheTeams().AddScore(Team::TeamA, 2, 1);
        EXPECT_EQ(TheTeams().GetTeamController(Team::TeamA)->ScoreInLast60s(), counted) << stage;
    }
}

TEST(TeamManager, NotesTheScoreTenSecondsBeforeTheEndOnce)
{
    Kitchen kitchen(TeamsAAndC, {}, {{"order", "id_key: 1001 battle_time: 11"}});
    TheTeams().AddScore(Team::TeamA, 5, 0);
    // Passes the mark at 10 seconds left, so the next 5 points come too late for the note although
    // the battle goes on.
    kitchen.Run(Seconds(2));
    TheTeams().AddScore(Team::TeamA, 5, 0);
    ASSERT_TRUE(kitchen.RunToEnd());
    EXPECT_EQ(TheTeams().GetTeamController(Team::TeamA)->ScoreLeft10s(), 5);
}

TEST(TeamManager, NamesTheTeams)
{
    EXPECT_EQ(TeamExtension::GetString(Team::TeamD), "TeamD");
    // Five is the last value with a name. Beyond it, and below zero, the lookup has to throw.
    EXPECT_EQ(TeamExtension::GetString(Team{5}), "Max");
    EXPECT_THROW(TeamExtension::GetString(Team{6}), std::out_of_range);
    EXPECT_THROW(TeamExtension::GetString(Team{-1}), std::out_of_range);
}

} // namespace

} // namespace brigade

/*
 * Checks the seeded random streams: how a draw becomes a number in a range, which calls draw
 * nothing, and what seed zero or a missing stream does. The fixture seeds both teams alike before
 * each test, so one team's draws can serve as the expectation for the other's. Draws also enter
 * the current trace frame, so a trace has to be read before further draws are made.
 */
#include "battle/engine/RandomManager.h"

#include "EngineSupport.h"

namespace brigade
{
namespace
{

/// Streams for TeamA and TeamB, and a running trace.
class RandomStreams : public testing::Test
{
protected:
    void SetUp() override
    {
        Room().ClearRoom();
        Room().GetNewRoomPlayer(0, 0, 1);
        Room().GetNewRoomPlayer(1, 0, 2);
        EvolutionManager::Init();
        random.Initialize(1);
    }

    void TearDown() override
    {
        random.Clear();
        EvolutionManager::Clear();
        Room().ClearRoom();
    }

    static std::vector<TraceId> Traced() { return TracesOf(*EvolutionManager::CurrLogTrackFrame()); }
    int Draw(Team team) { return random.Range(0, 65535, team); }

    RandomManager& random = *RandomManager::Instance();
    CapturedLog log;
};

TEST_F(RandomStreams, EachTeamHasTheSameSequenceAndOthersShareTeamAs)
{
    // Seed 1 moves on to 1 * 237917 + 256841 = 494758, and 494758 % 65535 = 36013. The second draw
    // repeats the step in 32-bit unsigned arithmetic.
    EXPECT_EQ(Draw(Team::TeamB), 36013);
    const int second = Draw(Team::TeamB);
    EXPECT_EQ(second, (494758u * 237917u + 256841u) % 65535);

    // 36013 % 10 = 3 gives 103: NoTeam uses up the first draw of TeamA's stream, so TeamA goes on
    // with the second.
    EXPECT_EQ(random.Range(100, 110, Team::NoTeam), 103);
    EXPECT_EQ(Draw(Team::TeamA), second);
    EXPECT_THAT(EvolutionManager::CurrLogTrackFrame()->args, ElementsAre(36013, second, 103, second));
}

TEST_F(RandomStreams, WhatHasOnlyOneAnswerDrawsNothing)
{
    std::vector<int> values{1};
    EXPECT_EQ(random.Range(5, 5, Team::TeamA), 5);
    EXPECT_EQ(random.Range(5, 3, Team::TeamA), 5);
    EXPECT_FALSE(random.RandomProbability(0, Team::TeamA));
    EXPECT_TRUE(random.RandomProbability(1, Team::TeamA));
    random.RangeDistinct(4, 0, 3, Team::TeamA, values);
    EXPECT_THAT(values, IsEmpty());
    // Draws stay below 65535, so 70000 distinct values could never be collected. The request is
    // refused before the first draw.
    random.RangeDistinct(70000, 0, 100000, Team::TeamA, values);
    EXPECT_THAT(values, IsEmpty());

    EXPECT_THAT(Traced(), IsEmpty());
    EXPECT_EQ(Draw(Team::TeamA), 36013);
}

TEST_F(RandomStreams, AProbabilityMustExceedTheDrawnPerCent)
{
    // The first draw is 13.
    EXPECT_FALSE(random.RandomProbability(FP::Ratio(13, 100), Team::TeamA));
    // 36013 % 100 = 13, and TeamB has the same first draw, so 14 per cent passes where 13 does
    // not.
    EXPECT_TRUE(random.RandomProbability(FP::Ratio(14, 100), Team::TeamB));
}

TEST_F(RandomStreams, DistinctValuesComeInDrawingOrderAndEveryAttemptIsTraced)
{
    using enum TraceId;
    std::vector<int> values;
    random.RangeDistinct(6, 0, 6, Team::TeamA, values);
    // Copied before TeamB draws below, which adds to the same frame.
    const std::vector<TraceId> traced = Traced();

    std::vector<int> expected;
    std::vector<TraceId> attempts;
    while (expected.size() < 6)
    {
        attempts.insert(attempts.end(), {RandomDistinctAttempt, RandomRange});
        if (const int value = random.Range(0, 6, Team::TeamB); std::ranges::count(expected, value) == 0)
            expected.push_back(value);
    }
    EXPECT_EQ(values, expected);
    EXPECT_EQ(traced, attempts);
    // Six attempts without a repeat would leave 12 entries, so more than that prove that a
    // repeated value was drawn again.
    EXPECT_GT(attempts.size(), 12u);
}

TEST_F(RandomStreams, SeedZeroTakesTheClockOnlyWhereNoOtherClientComputes)
{
    for (const LockStepMode mode : {LockStepMode::Server, LockStepMode::Observer, LockStepMode::Replay})
    {
        Engine().SetLockStepMode(mode);
        random.Initialize(0);
        // State 0 moves on to 256841, so these modes use seed 0 as it stands.
        EXPECT_EQ(Draw(Team::TeamA), 256841 % 65535);
    }
    EXPECT_THAT(log.lines, IsEmpty());

    Engine().SetLockStepMode(LockStepMode::Local);
    random.Initialize(0);
    const std::vector<int> drawn{Draw(Team::TeamA), Draw(Team::TeamA)};
    ASSERT_EQ(log.lines.size(), 1u);
    // The log line ends with the seed that was taken from the clock, and seeding with it has to
    // give the same draws again.
    random.Initialize(std::stoi(log.lines[0].text.substr(log.lines[0].text.rfind(' '))));
    EXPECT_EQ(drawn, (std::vector{Draw(Team::TeamB), Draw(Team::TeamB)}));
}

TEST_F(RandomStreams, ADrawWithoutABattleIsLoggedAndEnds)
{
    random.Clear();
    std::vector<int> values;
    // This has to return: without a stream no new value would ever come to fill the list.
    random.RangeDistinct(2, 0, 5, Team::TeamA, values);
    EXPECT_THAT(values, IsEmpty());
    EXPECT_EQ(random.Range(3, 9, Team::TeamA), 3);
    EXPECT_TRUE(log.Has(LogLevel::Error, "No random stream"));
}

} // namespace
} // namespace brigade

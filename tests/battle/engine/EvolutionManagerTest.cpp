/*
 * Pins down the running sum that serves as status hash, and the log of frame records kept beside
 * it. Most tests drive the static EvolutionManager directly: LogTrack adds to the sum and to the
 * open record, and NextFrame closes that record and opens another. The last test runs a real
 * battle and watches which hashes reach the server.
 */
#include "EngineSupport.h"

#include <limits>

namespace brigade
{
namespace
{

class Trace : public testing::Test
{
protected:
    void SetUp() override { EvolutionManager::Init(); }

    void TearDown() override
    {
        EvolutionManager::Clear();
        // The switches are static and outlast Clear, so a full trace left on would change how
        // later tests record.
        EvolutionManager::SetAllEvolution(false, true);
    }

    static uint64_t Hash() { return EvolutionManager::GetCurrentFrameHash(); }
    static const LogTrackFrame& Open() { return *EvolutionManager::CurrLogTrackFrame(); }

    static void NextFrames(int count)
    {
        for (int i = 0; i < count; ++i)
            EvolutionManager::NextFrame();
    }
};

TEST_F(Trace, SumsIdsAndRawArguments)
{
    using enum TraceId;
    constexpr int64_t One = FP::ONE;
    EXPECT_EQ(Hash(), 1u);

    EvolutionManager::LogTrack(EventIntVectorFixInt, -7, true, FPVector(1, -2, 3), FP::Half, Team::TeamC);
    EXPECT_THAT(TracesOf(Open()), ElementsAre(EventIntVectorFixInt));
    EXPECT_THAT(Open().args, ElementsAre(-7, 1, One, -2 * One, 3 * One, One / 2, 3));
    // The sum starts at 1 and adds the id, 147, and the raw arguments: -7, 1 for true, (1 - 2 + 3)
    // * One, half of One and 3 for TeamC.
    EXPECT_EQ(Hash(), uint64_t{1 + 147 - 7 + 1 + 3 + One / 2 + 2 * One});
}

TEST_F(Trace, TheHashIsTheAbsoluteValueOfAWrappingSum)
{
    using enum TraceId;
    EvolutionManager::LogTrack(RandomRange, -148);
    // RandomRange counts 142, so the sum is 1 + 142 - 148 = -5.
    EXPECT_EQ(Hash(), 5u);
    EvolutionManager::LogTrack(RandomRange, std::numeric_limits<int64_t>::max() - 136);
    // -5 + 142 + max - 136 is max + 1, which wraps to the smallest int64. Its absolute value,
    // 2^63, fits only the unsigned type.
    EXPECT_EQ(Hash(), uint64_t{1} << 63);
}

TEST_F(Trace, AScriptTextCountsInUtf16UnitsAndAResultNotAtAll)
{
    EvolutionManager::LogLuaTrack("aé汤🍅");
    EvolutionManager::LogResult("report");
    // The letters count 1 + 1 + 1 and the tomato 2, as a surrogate pair; with the initial 1 that
    // makes 6. The recorded id 9999 is not added.
    EXPECT_EQ(Hash(), 6u);
    EXPECT_THAT(Open().ids, ElementsAre(9999));
    EXPECT_EQ(Open().result, "report");
}

TEST_F(Trace, SuspensionsNestAndEndWithTheBattle)
{
    using enum TraceId;
    EvolutionManager::SetLogEnable(false);
    {
        // The end of the inner scope must not lift the outer suspension, or the next call would be
        // summed.
        const UntracedScope inner;
    }
    EvolutionManager::LogTrack(EventableClear);
    NextFrames(1);
    EXPECT_EQ(Hash(), 1u);
    EXPECT_EQ(EvolutionManager::FrameCount(), 0);

    EvolutionManager::Clear();
    EvolutionManager::Init();
    EvolutionManager::LogTrack(EventableClear);
    EvolutionManager::Clear();
    EvolutionManager::LogTrack(EventableClear);
    // EventableClear counts 35, so 1 + 35 is the one call between Init and Clear. Clear keeps the
    // sum readable but takes no more calls.
    EXPECT_EQ(Hash(), 36u);
}

TEST_F(Trace, KeepsTheLatestThreeHundredRecords)
{
    using enum TraceId;
    for (int frame = 0; frame < 350; ++frame)
    {
        EvolutionManager::LogTrack(RandomRange, frame);
        NextFrames(1);
    }

    const auto log = EvolutionManager::AllFrameLog();
    ASSERT_EQ(log.size(), 300u);
    // The open record 350 is one of the 300, so the oldest kept is 350 - 299 = 51.
    EXPECT_EQ(log.front()->frameIndex, 51);
    EXPECT_THAT(log[298]->args, ElementsAre(349));
    EXPECT_EQ(log[298]->hash, Hash());
    EXPECT_EQ(log.back()->frameIndex, 350);
    EXPECT_THAT(log.back()->args, IsEmpty());
}

TEST_F(Trace, AFullTraceThatIsFullStopsRecordingButNotSumming)
{
    using enum TraceId;
    EvolutionManager::SetAllEvolution(true, false);
    // False with a second false does not switch the full trace off, as the 18000 records below
    // show; the teardown passes true for that.
    EvolutionManager::SetAllEvolution(false, false);
    EvolutionManager::Init();

    NextFrames(18000);
    EvolutionManager::LogTrack(EventableClear);
    EXPECT_THAT(TracesOf(Open()), ElementsAre(EventableClear));
    NextFrames(5);
    EvolutionManager::LogTrack(EventableClear);
    EXPECT_THAT(Open().ids, IsEmpty());
    // Once full, the open record stays empty and its index stands still, but the sum goes on: 1 +
    // 35 + 35 = 71.
    EXPECT_EQ(Open().frameIndex, 18001);
    EXPECT_EQ(Hash(), 71u);
    EXPECT_EQ(EvolutionManager::AllFrameLog().size(), 18000u);
}

TEST_F(Trace, TheServerGetsTheHashEveryThirtyStepsAndLessOftenDuringHistory)
{
    NotingServer server;
    FreshBattle battle({.mode = LockStepMode::Server});
    battle.Run(30);
    EXPECT_THAT(server.hashes, ElementsAre(Pair(30, battle.Hash())));
    EXPECT_EQ(EvolutionManager::LastFrameStatus().frame, 30);
    EXPECT_EQ(EvolutionManager::LastFrameStatus().status_hash, battle.Hash());

    // Step 200 lies far ahead, which makes the steps up to it history. Reports then come 90 steps
    // apart, at 120 and 210.
    Receive(200, 200);
    battle.Run(180);
    EXPECT_THAT(server.hashes, ElementsAre(testing::Key(30), testing::Key(120), testing::Key(210)));

    EvolutionManager::SetAllEvolution(true, true);
    battle.Run(30);
    EvolutionManager::SetAllEvolution(false, true);
    Engine().SetLockStepMode(LockStepMode::LocalServer);
    battle.Run(30);
    // Steps 240 and 270 pass without a report, the first under full trace, the second in
    // LocalServer mode.
    EXPECT_EQ(server.hashes.size(), 3u);
}

} // namespace
} // namespace brigade

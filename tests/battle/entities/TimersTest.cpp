/*
 * Checks the two kinds of timers with hand-fed time. FixTimer runs one action, once or in a loop,
 * and can be paused, cancelled and reset. FixPromiseTimer keeps a list of promises, which Step
 * moves on by 50 before it hands over and empties the journal, so each expectation shows just what
 * that step settled.
 */
#include "EntityTesting.h"
#include "battle/entities/FixPromiseTimer.h"

#include <stdexcept>

namespace brigade
{
namespace
{

TEST(FixTimer, ALoopDropsItsOvershoot)
{
    std::vector<int> firings;
    int time = 0;
    const FixTimer::Action note = [&] { firings.push_back(time); };
    FixTimer timer(100, note, true);
    // The firing at 120 drops the 20 beyond 100. If they were carried over, the third firing would
    // come at 300, not 360.
    for (time = 60; time <= 360; time += 60)
        timer.Update(60);
    EXPECT_THAT(firings, ElementsAre(120, 240, 360));
}

TEST(FixTimer, APauseOutlastsAResetAndACancellationDoesNot)
{
    int firings = 0;
    FixTimer timer(100, FixTimer::Action([&] { ++firings; }));
    timer.Pause();
    timer.Cancel();
    timer.Resume();
    // Resume had no effect on the cancelled timer, so the pause is still there after Reset has
    // lifted the cancellation.
    timer.Reset();
    timer.Update(100);
    EXPECT_FALSE(timer.IsDone());

    timer.Resume();
    timer.Update(100);
    timer.Update(100);
    EXPECT_TRUE(timer.IsDone());
    EXPECT_EQ(firings, 1);
}

class Promises : public testing::Test
{
protected:
    FixPromise Noting(const std::string& name)
    {
        return {[=, this] { journal += name; }, [=, this](std::string_view reason) { (journal += name) += reason; }};
    }

    std::string Step()
    {
        timer.Update(50);
        return std::exchange(journal, {});
    }

    FixPromiseTimer timer;
    std::string journal;
};

TEST_F(Promises, ResolveInTheirOrderAndOneAddedMeanwhileHasTheSameStep)
{
    timer.WaitFor(100, Noting("a"));
    timer.WaitWhile([](const FixTimeData& time) { return time.elapsedUpdates < 2; }, Noting("b"));
    // At 50 and 100 the condition fails and a dot is written. At 150 it holds, and c comes without
    // another dot.
    timer.UpdateCallUntil([](const FixTimeData& time) { return time.elapsedTime > 100; }, [&] { journal += "."; },
                          Noting("c"));
    // The promise d is added during the first step and is still credited with its 50, so it
    // resolves at once.
    timer.WaitFor(0, {[&] { timer.WaitFor(50, Noting("d")); }});
    EXPECT_EQ(Step(), ".d");
    EXPECT_EQ(Step(), "ab.");
    EXPECT_EQ(Step(), "c");
    EXPECT_EQ(Step(), "");
}

TEST_F(Promises, AFailureOrACancellationRejectsOnlyItsOwn)
{
    int doomed = 0;
    timer.WaitUntil([](const FixTimeData&) -> bool { throw std::runtime_error(" failed. "); }, Noting("a"));
    // Takes doomed by reference, because its number is only assigned after this action has been
    // added.
    timer.WaitFor(0, {[&] { EXPECT_TRUE(timer.Cancel(doomed)); }});
    doomed = timer.WaitFor(0, Noting("b"));
    timer.WaitFor(0, Noting(" c"));
    EXPECT_EQ(Step(), "a failed. bPromise was cancelled by user. c");
    EXPECT_FALSE(timer.Cancel(doomed));
}

TEST_F(Promises, AClearFromInsideLeavesTheRestUnsettled)
{
    // Clear neither resolves nor rejects what it drops, so nothing is noted, and the timer can
    // take new promises afterwards.
    timer.WaitFor(0, {[&] { timer.Clear(); }});
    timer.WaitFor(0, Noting("dropped"));
    EXPECT_EQ(Step(), "");

    timer.WaitFor(100, Noting("a"));
    EXPECT_EQ(Step(), "");
    EXPECT_EQ(Step(), "a");
}

} // namespace
} // namespace brigade

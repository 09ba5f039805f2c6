/*
 * Checks that scaled time follows the time scale while real time ignores it, and that jobs posted
 * from another thread wait until RunPosted() is called, here by the test itself.
 */
#include "core/Clock.h"
#include "platform/scene/MainThread.h"
#include "support/CapturedLog.h"

#include <gmock/gmock.h>
#include <stdexcept>
#include <thread>

namespace brigade
{

TEST(Clock, ScaledTimeFollowsTheScaleAndRealTimeDoesNot)
{
    Clock::DriveByHand();
    Clock::NextFrame(0.5);
    Clock::SetTimeScale(2);
    Clock::NextFrame(0.25);
    Clock::SetTimeScale(0);
    Clock::NextFrame(1);

    // Each step counts at the scale set before it: 0.5 × 1 + 0.25 × 2 + 1 × 0 = 1.0, against 1.75
    // unscaled.
    EXPECT_EQ(Clock::FrameCount(), 3);
    EXPECT_DOUBLE_EQ(Clock::Time(), 1.0);
    EXPECT_FLOAT_EQ(Clock::DeltaTime(), 0);
    EXPECT_DOUBLE_EQ(Clock::UnscaledTime(), 1.75);
    EXPECT_DOUBLE_EQ(Clock::RealTime(), 1.75);
    EXPECT_FLOAT_EQ(Clock::UnscaledDeltaTime(), 1);
}

TEST(MainThread, RunsWhatOtherThreadsPostInOrderAndLaterPostsInTheNextFrame)
{
    CapturedLog log;
    std::vector<int> ran;
    std::thread(
        [&]
        {
            MainThread::Post(
                [&]
                {
                    ran.push_back(1);
                    MainThread::Post([&] { ran.push_back(3); });
                });
            MainThread::Post([] { throw std::runtime_error("broken"); });
            MainThread::Post([&] { ran.push_back(2); });
        })
        .join();
    EXPECT_THAT(ran, testing::IsEmpty());

    MainThread::RunPosted();
    // The job that throws is logged and does not stop the one after it. The 3 was posted during
    // this run, so it waits for the next.
    EXPECT_THAT(ran, testing::ElementsAre(1, 2));
    EXPECT_TRUE(log.Has(LogLevel::Error, "broken"));

    MainThread::RunPosted();
    EXPECT_THAT(ran, testing::ElementsAre(1, 2, 3));
}

} // namespace brigade

/*
 * Checks the time helpers: server clock, age of dates, stopwatches, clock texts, shared waits,
 * action queue and routine timer. Where frames matter, Run(n) makes n frames of 0.125 seconds,
 * while FrameLoop::Run(s) makes a single frame of s seconds. Callbacks write the frame number into
 * ran, so the expected lists say exactly in which frame something happened. The count goes on
 * through a test, so later numbers build on the runs before them.
 */
#include "framework/scene/FrameActionRunner.h"
#include "framework/scene/RoutineTimer.h"
#include "framework/scene/TimeTools.h"
#include "framework/scene/UtilsTime.h"
#include "framework/scene/Yielders.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"

#include <chrono>
#include <gmock/gmock.h>
#include <stdexcept>
#include <vector>

namespace brigade
{
namespace
{

using testing::ElementsAre;

class TimeTest : public SceneTest
{
protected:
    // Holds frame numbers in the order of the calls. The timer test negates the number of a
    // completion to tell it from an update.
    std::vector<int> ran;
};

TEST_F(TimeTest, GameServerClockRunsOnInRealTime)
{
    UtilsTime::SetGameServerTime(1000);
    EXPECT_TRUE(UtilsTime::HaveGameServerTime());
    // Scaled time stands still from here, yet the server clock must move on: 1000 plus 2.9 seconds
    // reads as 1002, with the fraction cut off.
    Clock::SetTimeScale(0);
    FrameLoop::Run(2.9);
    EXPECT_EQ(UtilsTime::GetGameServerTime(), 1002);

    // After Init the local date agrees with the system clock, not with the 1000 set above. Two
    // seconds of tolerance cover the gap between the two readings.
    UtilsTime::Init();
    std::tm local = UtilsTime::ToLocalDateTime();
    EXPECT_NEAR(std::difftime(std::mktime(&local), std::time(nullptr)), 0, 2);
}

TEST_F(TimeTest, SecondsSinceADate)
{
    const auto now = []
    { return std::chrono::duration<double>(std::chrono::system_clock::now().time_since_epoch()).count(); };
    for (const char* const format : {"%Y-%m-%d %H:%M:%S", "%Y/%m/%d %H:%M:%S", "%m/%d/%Y %H:%M:%S"})
    {
        // 100 seconds before what the wall clock shows, also when clocks have changed since.
        const std::time_t start = std::time(nullptr);
        std::tm date{};
        const std::time_t then = timegm(localtime_r(&start, &date)) - 100;
        char text[40];
        std::strftime(text, sizeof text, format, gmtime_r(&then, &date));
        const double earliest = now();
        // GetTime returns the seconds passed since the written moment, so adding them to that
        // moment must give the present. If 100.4 seconds have passed, start - 100 + 100.4 is start
        // + 0.4, which has to lie between the clock readings before and after the call.
        const double moment = static_cast<double>(start) - 100 + UtilsTime::GetTime(text);
        EXPECT_GE(moment, earliest - 0.001) << text;
        EXPECT_LE(moment, now() + 0.001) << text;
    }
    EXPECT_GT(UtilsTime::GetTime("2020-02-03"), 0);
    // Slashed dates have the month first, and 12 AM is hour 0 while 12 PM is hour 12. Both ages
    // are taken one after the other, so they may differ slightly.
    for (const auto& [text, same] : {std::pair{"05/01/2023", "2023-05-01 00:00:00"},
                                     {"5/1/2023 12:30", "2023-05-01 12:30:00"},
                                     {"1/2/2026 3:04:05 PM", "2026-01-02 15:04:05"},
                                     {"1/2/2026 3:04:05 AM", "2026-01-02 03:04:05"},
                                     {"12/31/2026 12:00:01 AM", "2026-12-31 00:00:01"},
                                     {"12/31/2026 12:00:01 PM", "2026-12-31 12:00:01"}})
        EXPECT_NEAR(UtilsTime::GetTime(text), UtilsTime::GetTime(same), 1) << text;
    // A date must fill the whole text: a valid start with words after it throws too, as does hour
    // 13 beside PM.
    for (const char* const text : {"", "tomorrow", "2020-02-03 and more", "2020-13-45", "1/2/2026 3:04:05 XM",
                                   "1/2/2026 13:04:05 PM", "1/2/2026 3:04:05 PM or so"})
        EXPECT_THROW(UtilsTime::GetTime(text), std::invalid_argument) << text;
}

TEST_F(TimeTest, StopwatchesRunOnAfterTheyAreRead)
{
    CapturedLog log;
    UtilsTime::Start("GetPSS");
    Run(4);
    EXPECT_EQ(UtilsTime::Stop("GetPSS"), 0.5f);
    EXPECT_TRUE(log.Has(LogLevel::Info, "DT GetPSS time 0.5"));
    // Stop only reads the watch. Four more frames therefore give 1 second since Start, not another
    // 0.5.
    Run(4);
    EXPECT_EQ(UtilsTime::Stop("GetPSS"), 1);
    EXPECT_THROW(UtilsTime::Stop("never"), std::out_of_range);
}

TEST(TimeTools, WritesClockTexts)
{
    struct Case
    {
        int seconds, type;
        std::optional<std::string> text;
    };
    // Type 1 omits the hours below one hour and drops whole days, so 90000 seconds, which are 25
    // hours, show as 01:00:00. Type 3 shows hours even for 300 seconds, but just the day count for
    // 90000. Type 2 drops the seconds: 93784 is 86400 + 7200 + 180 + 4. Type 0 gives no text.
    for (const auto& [seconds, type, text] :
         {Case{59, 1, "00:59"}, Case{3600, 1, "01:00:00"}, Case{90000, 1, "01:00:00"}, Case{300, 3, "00:05:00"},
          Case{90000, 3, "1d"}, Case{93784, 2, "1d 2h 3m"}, Case{3784, 2, "1h 3m"}, Case{5, 0, std::nullopt}})
        EXPECT_EQ(TimeTools::Time2TimeStr(seconds, type), text) << seconds << " as " << type;
}

TEST_F(TimeTest, YieldersShareTheirWaits)
{
    const auto half = Yielders::GetWaitForSeconds(0.5f);
    EXPECT_EQ(Yielders::GetWaitForSeconds(0.5f), half);
    EXPECT_EQ(Yielders::EndOfFrame(), Yielders::EndOfFrame());
    Yielders::ClearWaitForSeconds();
    EXPECT_NE(Yielders::GetWaitForSeconds(0.5f), half);
    Yielders::Enabled = false;
    EXPECT_NE(Yielders::GetWaitForSeconds(0.5f), Yielders::GetWaitForSeconds(0.5f));
    EXPECT_NE(Yielders::FixedStep(), Yielders::FixedStep());
    // The switch is static and would otherwise stay off for the tests that follow.
    Yielders::Enabled = true;

    // The list is passed as a parameter because a coroutine does not keep its lambda's captures
    // alive, and this lambda is a temporary. The wait of 0.5 seconds ends in frame 4.
    FrameActionRunner::Instance()->StartRoutine(
        [](std::vector<int>& out) -> Routine<>
        {
            co_await *Yielders::GetWaitForSeconds(0.5f);
            out.push_back(Clock::FrameCount());
        }(ran));
    Run(5);
    EXPECT_THAT(ran, ElementsAre(4));
}

TEST_F(TimeTest, QueuedActionsRunOneAFrame)
{
    CapturedLog log;
    FrameActionRunner& runner = *FrameActionRunner::Instance();
    runner.StartAction();
    const auto note = [&] { ran.push_back(Clock::FrameCount()); };
    runner.ActionQueue = {note, [] { throw std::runtime_error("dropped"); }, note};
    runner.StartAction();
    // A second start must not make the queue run two actions a frame.
    runner.StartAction();
    EXPECT_THAT(ran, ElementsAre());
    Run(2);
    // One action is still waiting here, so the new one needs no start of its own. Frame 1 notes,
    // frame 2 throws, and frames 3 and 4 note: a failure uses up its frame but does not stop the
    // queue.
    runner.ActionQueue.push_back(note);
    Run(5);
    EXPECT_THAT(ran, ElementsAre(1, 3, 4));
    EXPECT_TRUE(log.Has(LogLevel::Error, "-: runtime_error: A queued action failed: dropped"));

    // The queue ran empty in frame 4 and the frames went on to 7, so this action runs in frame 8.
    runner.ActionQueue.push_back(note);
    runner.StartAction();
    Run();
    EXPECT_EQ(ran.back(), 8);
}

TEST_F(TimeTest, RoutineTimerCompletesInTheFrameAfterItsLength)
{
    FrameActionRunner& owner = *FrameActionRunner::Instance();
    float total = 0;
    const auto update = [&](float deltaTime)
    {
        total += deltaTime;
        ran.push_back(Clock::FrameCount());
    };
    const auto complete = [&] { ran.push_back(-Clock::FrameCount()); };

    RoutineTimer::StartTimer(owner, 0.25f, update, complete);
    Run(5);
    EXPECT_THAT(std::exchange(ran, {}), ElementsAre(1, 2, -3));
    EXPECT_EQ(total, 0.25f);
    // A length of 0 still gets one update, in frame 6, before it completes in frame 7.
    RoutineTimer::StartTimer(owner, 0, update, complete);
    Run(5);
    EXPECT_THAT(std::exchange(ran, {}), ElementsAre(6, -7));

    const auto stopped = RoutineTimer::StartTimer(owner, 0.25f, update, complete);
    total = 0;
    // This one frame lasts a second, but the timer is told of less than 0.2, so a hitch cannot use
    // up its whole length.
    FrameLoop::Run(1);
    EXPECT_LT(total, 0.2f) << "a loading's long frame";
    stopped->StopTimer();
    // The 100 frames below are 12.5 seconds, longer than this timer, so the missing completion
    // shows that it ended with its owner.
    RoutineTimer::StartTimer(owner, 10, {}, complete);
    owner.Object().Destroy();
    Run(100);
    EXPECT_THAT(ran, ElementsAre(11));
}

} // namespace
} // namespace brigade

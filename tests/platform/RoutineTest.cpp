/*
 * Checks when coroutines started on a component go on, how they pass on results and errors, and
 * when their locals are destroyed. Routines write numbers into a shared list, whose order is then
 * compared. StartRoutine runs a routine at once up to its first real wait; the frames that Run
 * plays resume it later.
 */
#include "platform/scene/Routine.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"

#include <gmock/gmock.h>
#include <memory>
#include <stdexcept>
#include <vector>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::IsEmpty;

class Cook : public Component
{
};

class RoutineTest : public SceneTest
{
protected:
    Cook& cook = SceneObject::Create("cook").AddComponent<Cook>();
    std::vector<int> steps;
};

/// Tells when a routine's locals are gone.
struct Marker
{
    // A reference, so the list has to outlive the routine that holds the marker.
    std::vector<int>& steps;
    int step;
    ~Marker() { steps.push_back(step); }
};

TEST_F(RoutineTest, WaitsForFramesAndSeconds)
{
    // The list is a parameter and not a capture: a coroutine keeps its parameters in its frame,
    // while captures stay in the lambda object.
    const auto flow = [](std::vector<int>& out) -> Routine<>
    {
        out.push_back(Clock::FrameCount());
        co_await NextFrame();
        out.push_back(Clock::FrameCount());
        co_await WaitSeconds(0.3);
        out.push_back(Clock::FrameCount());
        co_await EndOfFrame();
        out.push_back(Clock::FrameCount());
        Clock::SetTimeScale(0);
        co_await WaitRealSeconds(0.25);
        out.push_back(Clock::FrameCount());
        co_await WaitSeconds(0.1);
        out.push_back(-1);
    };
    EXPECT_NE(cook.StartRoutine(flow(steps)), 0);
    EXPECT_THAT(steps, ElementsAre(0));
    Run(20);
    // With frames of 0.125 seconds, 0.3 seconds end in the third frame after frame 1, and 0.25
    // real seconds take two more after frame 4. The last wait counts game time, which is stopped,
    // so -1 is missing.
    EXPECT_THAT(steps, ElementsAre(0, 1, 4, 4, 6)) << "game time stands still at the end";
}

TEST_F(RoutineTest, HandsResultsAndErrorsToTheOneThatAwaits)
{
    const auto inner = [](int result) -> Routine<std::unique_ptr<int>>
    {
        // A result of 1 returns without waiting, so the outer routine has it before any frame
        // runs. 2 arrives in the first frame, and 3 throws in the second.
        if (result > 1)
            co_await NextFrame();
        if (result > 2)
            throw std::runtime_error("too many");
        co_return std::make_unique<int>(result);
    };
    const auto outer = [](auto& get, std::vector<int>& out) -> Routine<>
    {
        out.push_back(*co_await get(1));
        out.push_back(*co_await get(2));
        try
        {
            co_await get(3);
        }
        catch (const std::runtime_error&)
        {
            out.push_back(-3);
        }
        co_await get(4);
    };
    CapturedLog log;
    cook.StartRoutine(outer(inner, steps));
    EXPECT_THAT(steps, ElementsAre(1));
    Run(3);
    EXPECT_THAT(steps, ElementsAre(1, 2, -3));
    EXPECT_TRUE(log.Has(LogLevel::Error, "runtime_error: A routine failed: too many"))
        << "an error that nobody awaits is logged";
}

TEST_F(RoutineTest, EndsWithItsOwnerOrWhenStopped)
{
    const auto flow = [](std::vector<int>& out, int number) -> Routine<>
    {
        Marker marker{out, -number};
        const auto inner = [](std::vector<int>& innerOut, int step) -> Routine<>
        {
            Marker innerMarker{innerOut, -step};
            co_await NextFrame();
            innerOut.push_back(step);
        };
        co_await inner(out, number * 10);
        co_await WaitSeconds(100);
    };
    const int stopped = cook.StartRoutine(flow(steps, 1));
    cook.StopRoutine(stopped);
    // The inner routine's locals go before those of the routine that awaits it.
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre(-10, -1));

    cook.StartRoutine(flow(steps, 2));
    Run();
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre(20, -20));
    cook.Object().Destroy();
    EXPECT_THAT(std::exchange(steps, {}), ElementsAre(-2));
    // The owner is destroyed, so no number is given out. The routine still ran up to its first
    // wait, as both markers were made, and was then dropped.
    EXPECT_EQ(cook.StartRoutine(flow(steps, 3)), 0);
    EXPECT_THAT(steps, ElementsAre(-30, -3));
}

TEST_F(RoutineTest, MayEndItselfAndOthersWhileItRuns)
{
    const auto victim = [](std::vector<int>& out) -> Routine<>
    {
        Marker marker{out, 9};
        co_await NextFrame();
        out.push_back(99);
    };
    const auto flow = [](Cook& owner, std::vector<int>& out) -> Routine<>
    {
        Marker marker{out, 3};
        const auto inner = [](Cook& innerOwner, std::vector<int>& innerOut) -> Routine<>
        {
            co_await NextFrame();
            innerOwner.Object().Destroy();
            innerOut.push_back(1);
        };
        co_await inner(owner, out);
        out.push_back(2);
        co_await NextFrame();
        out.push_back(99);
    };
    cook.StartRoutine(flow(cook, steps));
    cook.StartRoutine(victim(steps));
    Run(2);
    EXPECT_THAT(steps, testing::UnorderedElementsAre(1, 2, 3, 9));
    // Destroying the owner does not cut off the running routine: inner and outer go on to the next
    // wait before any marker is written. The order of the two markers is left open.
    EXPECT_THAT(std::vector(steps.begin(), steps.begin() + 2), ElementsAre(1, 2));
}

} // namespace
} // namespace brigade

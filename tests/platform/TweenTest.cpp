/*
 * Steps a simulated clock frame by frame and checks which value a tween has and in which frame its
 * calls happen. A frame lasts an eighth of a second, so the one-second tween of the fixture moves
 * by 1 per frame. Callbacks write a label with the frame number into a shared list, which checks
 * order and time together. Further tests cover loops, early ends, failures in callbacks, easing
 * curves and extreme intervals or time scales.
 */
#include "platform/animation/Tweens.h"
#include "platform/scene/Transform.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"

#include <cmath>
#include <gmock/gmock.h>
#include <limits>
#include <stdexcept>
#include <string>
#include <vector>

namespace brigade
{
namespace
{

using testing::ElementsAre;

class TweenTest : public SceneTest
{
protected:
    /// A tween of `value` from 0 to 8 in a second, so that each frame adds 1.
    std::shared_ptr<Tween> Eight()
    {
        // The outer function returns the one that applies the progress. Linear ease is set
        // explicitly because the unset ease is curved: it gives 0.75 at half time.
        auto tween = Tween::Value(1, [this] { return [this](float progress) { value = 8 * progress; }; });
        tween->SetEase(Ease::Linear);
        return tween;
    }

    Tween::Call Note(const char* what)
    {
        // A call labelled "done" in frame 8 is noted as "done8".
        return [this, what] { notes.push_back(what + std::to_string(Clock::FrameCount())); };
    }

    // Lies outside the tween's range of 0 to 8, so it shows that nothing has been applied yet.
    float value = -1;
    std::vector<std::string> notes;
};

TEST_F(TweenTest, RunsFromTheNextFrameToItsEnd)
{
    const auto tween = Eight();
    tween->OnComplete(Note("done"));
    EXPECT_EQ(value, -1);
    Run(3);
    EXPECT_FLOAT_EQ(value, 3);
    // Three frames gave 3, and two paused ones add nothing. Two at double speed add 4, which makes
    // 7. The next frame reaches the end, and it is number 3 + 2 + 2 + 1 = 8.
    tween->SetPaused(true);
    Run(2);
    tween->SetPaused(false);
    Clock::SetTimeScale(2);
    Run(2);
    EXPECT_FLOAT_EQ(value, 7);
    EXPECT_TRUE(tween->IsActive());
    Run(5);
    EXPECT_FLOAT_EQ(value, 8);
    EXPECT_FALSE(tween->IsActive());
    EXPECT_THAT(notes, ElementsAre("done8"));
}

TEST_F(TweenTest, SequencesRunTheirPartsInTurn)
{
    const auto sequence = Tween::Sequence();
    // The interval takes two frames, so the value runs from frame 2 to 10 and is 4 in frame 6. The
    // inserted call counts its 0.5 s from the start of the sequence, which is frame 4, wherever it
    // stands in this chain.
    sequence->AppendCallback(Note("first"))
        .AppendInterval(0.25)
        .AppendCallback(Note("pause"))
        .Append(Eight())
        .AppendCallback(Note("value"))
        .InsertCallback(0.5, Note("inserted"))
        .OnComplete(Note("done"));
    Run(6);
    EXPECT_FLOAT_EQ(value, 4);
    Run(10);
    EXPECT_THAT(notes, ElementsAre("first1", "pause2", "inserted4", "value10", "done10"));

    // A long frame leaves nothing out.
    notes.clear();
    const auto late = Tween::Sequence();
    late->AppendInterval(0.25).AppendCallback(Note("a")).Append(Eight()).AppendCallback(Note("b"));
    FrameLoop::Run(100);
    // Sixteen frames have passed before, so this is the 17th. Both calls fall into it, still in
    // order.
    EXPECT_THAT(notes, ElementsAre("a17", "b17"));
    EXPECT_FLOAT_EQ(value, 8);
}

TEST_F(TweenTest, LoopsInItsOwnWay)
{
    struct Case
    {
        LoopType type;
        std::vector<float> values; ///< every two frames
    };
    // At the end of a loop the value is 8, not yet the start of the next. Restart then begins at 0
    // again, Yoyo runs back, and Incremental adds 8 for each finished loop, so two frames into the
    // third it is at 18.
    for (const auto& [type, values] :
         {Case{LoopType::Restart, {2, 4, 6, 8, 2, 4, 6, 8, 2}}, Case{LoopType::Yoyo, {2, 4, 6, 8, 6, 4, 2, 0, 2}},
          Case{LoopType::Incremental, {2, 4, 6, 8, 10, 12, 14, 16, 18}}})
    {
        // Alone, and as a part of a sequence that loops.
        for (const bool isNested : {false, true})
        {
            auto tween = Eight();
            if (isNested)
            {
                const auto sequence = Tween::Sequence();
                sequence->Append(tween);
                tween = sequence;
            }
            // The tests for all types share one fixture, so notes of the previous round have to
            // go.
            notes.clear();
            tween->SetLoops(3, type).OnStepComplete(Note("")).OnComplete(Note("done"));
            std::vector<float> seen;
            for (std::size_t i = 0; i < values.size(); ++i)
            {
                Run(2);
                seen.push_back(value);
            }
            EXPECT_THAT(seen, testing::Pointwise(testing::FloatNear(1e-4f), values)) << int(type) << isNested;
            // Nine steps of two frames make 18, past the ends of two loops at 8 and 16. The third
            // ends at 24, which adds its step and the final completion to make 4.
            EXPECT_EQ(notes.size(), 2u);
            Run(8);
            EXPECT_EQ(notes.size(), 4u);
            EXPECT_FALSE(tween->IsActive());
        }
    }
}

TEST_F(TweenTest, CallsOfAYoyoComeBackInReverse)
{
    const auto sequence = Tween::Sequence();
    sequence->AppendCallback(Note("a")).AppendInterval(0.25).AppendCallback(Note("b")).AppendInterval(0.25);
    sequence->SetLoops(-1, LoopType::Yoyo);
    Run(12);
    // One pass takes four frames. The way back starts after frame 4, meets b in frame 6 and a in
    // frame 8. The turn at the start calls a once, not again for the new pass.
    EXPECT_THAT(notes, ElementsAre("a1", "b2", "b6", "a8", "b10"));
}

TEST_F(TweenTest, AnEndlessSequenceWithoutTimeRunsOnceAFrame)
{
    const auto sequence = Tween::Sequence();
    // Without any length, endless loops would never use up a frame's time, so one pass per frame
    // is the limit.
    sequence->AppendCallback(Note("")).SetLoops(-1);
    Run(3);
    EXPECT_THAT(notes, ElementsAre("1", "2", "3"));
    sequence->Complete(true);
    EXPECT_TRUE(sequence->IsActive()) << "there is no end to go to";
}

TEST_F(TweenTest, EndsEarlyAsAskedFor)
{
    const auto make = [&](const char* id)
    {
        auto sequence = Tween::Sequence();
        sequence->AppendCallback(Note("call")).Append(Eight()).OnComplete(Note(id)).SetId(id);
        return sequence;
    };
    const auto completed = make("completed");
    // Moves the value to its end and reports completion but skips the callback inside the
    // sequence. Passing true, as below, makes that callback run as well.
    completed->Complete();
    EXPECT_FLOAT_EQ(value, 8);
    make("withCalls")->Complete(true);
    // Frame 0 means that these calls came directly from Complete. The exchange also empties the
    // list for the next part.
    EXPECT_THAT(std::exchange(notes, {}), ElementsAre("completed0", "call0", "withCalls0"));

    const auto killed = make("killed");
    const auto spared = make("spared");
    killed->Kill();
    // The filter picks the tweens to be left alone. The one killed before leaves no note, not even
    // of completion.
    Tweens::KillAll(true, [](const Tween& tween) { return tween.Id() == "spared"; });
    EXPECT_TRUE(spared->IsActive());
    Run(8);
    EXPECT_THAT(notes, ElementsAre("call1", "spared8"));
}

TEST_F(TweenTest, SurvivesWhatHappensAroundIt)
{
    CapturedLog log;
    SceneObject& object = SceneObject::Create("pot");
    Transform& transform = object.GetTransform();
    const auto move = [&] {
        return Tween::To(transform, 1, Vector3{8, 0, 0}, &Transform::Position, &Transform::SetPosition);
    };
    const auto alone = move();
    alone->OnComplete(Note("never"));
    const auto sequence = Tween::Sequence();
    // The first callback throws. That is logged, and the sequence still goes on to its move within
    // the same frame.
    sequence->AppendCallback([] { throw std::runtime_error("spilt"); }).Append(move()).AppendCallback(Note("after"));
    const auto own = Tween::Sequence();
    own->AppendCallback(Note("own"))
        .AppendCallback([own] { own->Kill(); }) // leads back to itself: the sanitizer tells if it is not let go
        .AppendCallback(Note("never"));

    Run();
    EXPECT_TRUE(log.Has(LogLevel::Error, "runtime_error: A call of a tween failed: spilt"));
    EXPECT_GT(transform.Position().x, 0);
    // The target vanishes in the middle of the moves. The single tween ends without completing,
    // while the sequence keeps its timing and makes its last call in frame 8.
    object.Destroy();
    Run(9);
    EXPECT_FALSE(alone->IsActive());
    EXPECT_THAT(notes, ElementsAre("own1", "after8"));
}

TEST(Ease, RunsFromStartToEnd)
{
    // Relies on the enumerators being contiguous from 0 up to InOutBounce.
    for (int i = 0; i <= static_cast<int>(Ease::InOutBounce); ++i)
    {
        const Ease ease = static_cast<Ease>(i);
        EXPECT_NEAR(Eased(ease, 0), 0, 2e-3f) << i;
        EXPECT_NEAR(Eased(ease, 1), 1, 2e-3f) << i;
        // No jumps on the way.
        for (float time = 0; time < 1; time += 0.001f)
            EXPECT_NEAR(Eased(ease, time), Eased(ease, time + 0.001f), 0.05f) << i << " at " << time;
    }
    // By hand: 0.5 squared is 0.25, one minus that is 0.75, and 4 times 0.25 cubed is 0.0625.
    EXPECT_FLOAT_EQ(Eased(Ease::InQuad, 0.5f), 0.25f);
    EXPECT_FLOAT_EQ(Eased(Ease::OutQuad, 0.5f), 0.75f);
    EXPECT_FLOAT_EQ(Eased(Ease::InOutCubic, 0.25f), 0.0625f);
    EXPECT_FLOAT_EQ(Eased(Ease::Unset, 0.5f), 0.75f);
}

TEST_F(TweenTest, AFrameRunsABoundedNumberOfLoops)
{
    constexpr double Infinite = std::numeric_limits<double>::infinity();
    const struct
    {
        double interval, timeScale;
        int loops;
    } cases[] = {{1e-12, 1, -1},    {1e-300, 1, -1},           {1, Infinite, -1},
                 {0, Infinite, -1}, {1e-12, 1, 2'000'000'000}, {0, 1, 2'000'000'000}};
    for (const auto& [interval, timeScale, loops] : cases)
    {
        SCOPED_TRACE(testing::Message() << interval << " s, scale " << timeScale << ", loops " << loops);
        int calls = 0;
        const auto tween = Tween::Sequence();
        tween->AppendInterval(interval).AppendCallback([&] { ++calls; }).SetLoops(loops).SetTimeScale(timeScale);
        Run(2);
        EXPECT_GT(calls, 0);
        EXPECT_LT(calls, 3000);
        EXPECT_EQ(tween->IsActive(), loops < 0);
        // The callback refers to a local counter, so an endless tween must not outlive this round.
        tween->Kill();
    }
}

TEST_F(TweenTest, TimeStaysFiniteAtAnInfiniteTimeScale)
{
    Clock::SetTimeScale(std::numeric_limits<float>::infinity());
    Run();
    // Once the time were infinite, the difference between two times would no longer be a number.
    EXPECT_TRUE(std::isfinite(Clock::Time()));
}

TEST_F(TweenTest, ASequenceIsNotAppendedToOneThatItContains)
{
    const auto outer = Tween::Sequence();
    const auto middle = Tween::Sequence();
    const auto inner = Tween::Sequence();
    inner->AppendInterval(0.125).AppendCallback(Note("inner"));
    middle->Append(inner);
    outer->Append(middle);
    // This would close a ring in which each sequence contains itself. It is turned down, and the
    // original chain still runs its call in the first frame.
    inner->Append(outer);
    Run(2);
    outer->Kill();
    EXPECT_THAT(notes, ElementsAre("inner1"));
}

} // namespace
} // namespace brigade

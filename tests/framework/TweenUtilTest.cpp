/*
 * Checks the tween helpers: delayed and looping callbacks, named sequences, movement of objects,
 * paths, and changes to interface parts and numbers. Each test starts tweens, runs frames of 0.125
 * seconds and compares the end state, along with the frames in which act was called. TweenUtil is
 * static, so the fixture clears it after each test. Several helpers share one rule that the tests
 * pin down: when there is nothing to animate, they call act at once and return null.
 */
#include "framework/ui/TweenUtil.h"
#include "platform/animation/Animation.h"
#include "platform/animation/AnimationClip.h"
#include "platform/scene/RectTransform.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"

#include <functional>
#include <gmock/gmock.h>
#include <stdexcept>

namespace brigade
{
namespace
{

using testing::ElementsAre;

class TweenUtilTest : public SceneTest
{
protected:
    // The tweens hold act, which points to this fixture. Clearing them in the destructor's body,
    // while the members still exist, keeps a leftover tween from calling into a destroyed test.
    ~TweenUtilTest() override { TweenUtil::Clear(); }

    // Compares by distance, with one thousandth of leeway. It also serves for Euler angles, which
    // are compared as plain numbers: 360 would not match 0, so expected angles have to be written
    // in the range that the transform reports.
    void ExpectAt(Vector3 actual, Vector3 expected, const std::string& what = "")
    {
        EXPECT_LT(Length(actual - expected), 1e-3f) << what << ": " << actual.x << ", " << actual.y << ", " << actual.z;
    }

    // Captures the fixture rather than the list, so it may be declared before calls; the list is
    // first touched when a tween runs it.
    TweenUtil::Act act = [this] { calls.push_back(Clock::FrameCount()); };
    std::vector<int> calls;
    CapturedLog log;
};

TEST_F(TweenUtilTest, CallsAfterAWhile)
{
    // No delay means that act runs inside this call, in frame 0, and that there is no tween to
    // return.
    EXPECT_EQ(TweenUtil::DelayCallBack("a", 0, act, false), nullptr);
    TweenUtil::DelayCallBack("a", 0.5f, act, false);
    // The last argument makes the delay ignore the time scale. With the scale at 0, this one fires
    // in frame 4, while its twin above waits until the scale is 1 again and fires four frames
    // after frame 10, in 14.
    TweenUtil::DelayCallBack("a", 0.5f, act, true);
    Clock::SetTimeScale(0);
    Run(10);
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre(0, 4));
    Clock::SetTimeScale(1);
    Run(4);
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre(14));

    const auto loop = TweenUtil::LoopCallBack("b", 0.25f, act, false);
    Run(5);
    // The loop takes two frames a round and has fired in 16 and 18. The pause comes after frame
    // 19, one frame into the third round, and that progress is kept: the first frame after
    // resuming, 25, completes it.
    TweenUtil::TweenPause(loop, true);
    Run(5);
    TweenUtil::TweenPause(loop, false);
    Run();
    TweenUtil::ClearCallBack(loop);
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre(16, 18, 25));

    EXPECT_TRUE(log.lines.empty());
    // A length of 0 is reported as an error, but the loop still runs, once a frame.
    TweenUtil::LoopCallBack("c", 0, act, false);
    EXPECT_TRUE(log.Has(LogLevel::Error, "LoopCallBackc"));
    Run(2);
    EXPECT_THAT(calls, ElementsAre(26, 27));
}

TEST_F(TweenUtilTest, WorksOnWhatIsNoSequence)
{
    // Yields null, as a caller gets for a delay of 0. Such a result may be handed to each of the
    // functions below without a check, and none of them logs.
    const auto none = TweenUtil::DelayCallBack("a", 0, act, false);
    TweenUtil::AddForeverCache(none);
    TweenUtil::RemoveForeverCache(none);
    TweenUtil::ClearCallBack(none);
    TweenUtil::CompleteCallBack(none, true);
    TweenUtil::TweenPause(none, true);
    // Null is accepted on either side, as the sequence and as the tween to append.
    TweenUtil::AppendTweener(none, TweenUtil::GetSequence());
    TweenUtil::AppendTweener(TweenUtil::GetSequence(), none);
    TweenUtil::SetDelay(none, 1);
    TweenUtil::SetLoop(none, -1, LoopType::Restart);
    TweenUtil::SetStepCompleteCallBack(none, act);
    TweenUtil::InsertCallBack(none, act);
    TweenUtil::SetTimeScale(none, 2);
    EXPECT_TRUE(log.lines.empty());
}

TEST_F(TweenUtilTest, KeepsNamedSequencesWhenAllAreKilled)
{
    const auto kept = TweenUtil::LoopCallBack("x", 0.125f, act, false);
    TweenUtil::AddForeverCache(kept);
    // The second entry under the same id is refused with an error, and a sequence without an id
    // cannot be kept either.
    TweenUtil::AddForeverCache(kept);
    EXPECT_TRUE(log.Has(LogLevel::Error, "id 重名:x"));
    TweenUtil::AddForeverCache(TweenUtil::GetSequence());
    EXPECT_TRUE(log.Has(LogLevel::Error, "需要设置id"));

    int completed = 0;
    TweenUtil::DoFloat(0, 1, 5, {})->OnComplete([&] { ++completed; });
    // With true, killed tweens complete first, so the number's OnComplete runs although its 5
    // seconds have not passed. The kept loop survives and fires in the next two frames.
    TweenUtil::KillAll(true);
    EXPECT_EQ(completed, 1);
    Run(2);
    EXPECT_THAT(calls, ElementsAre(1, 2));

    // Taking the loop out of the cache also ends it: two more frames add no call.
    TweenUtil::RemoveForeverCache(kept);
    Run(2);
    EXPECT_EQ(calls.size(), 2u);
}

TEST_F(TweenUtilTest, MovesObjects)
{
    struct Case
    {
        const char* name;
        std::function<std::shared_ptr<Tween>(Transform&, TweenUtil::Act)> start;
        Vector3 position, angles, scale;
    };
    const Vector3 from{1, 1, 1}, to{5, 1, 1}, still{0, 0, 0}, one{1, 1, 1};
    // Each case takes one second in total. Where two times are given, as in ObjMoveToTarget and
    // DoScale, they are 0.5 each and add up, so one expected frame fits the whole table.
    const Case cases[] = {
        {"ObjMoveToTarget",
         [&](auto& o, auto a) {
             return TweenUtil::ObjMoveToTarget(o, 0.5f, 0.5f, to, {0, 90, 0}, a, false);
         },
         to,
         {0, 90, 0},
         one},
        {"PosMoveToTarget", [&](auto& o, auto a) { return TweenUtil::PosMoveToTarget(o, 1, to, a, true); }, to, still,
         one},
        {"PosMoveToTarget linear", [&](auto& o, auto a) { return TweenUtil::PosMoveToTarget(o, 1, 5, 1, 1, a); }, to,
         still, one},
        {"RotMoveToTarget",
         [&](auto& o, auto a) {
             // A turn of 450 degrees ends at 450 - 360 = 90.
             return TweenUtil::RotMoveToTarget(o, 1, {0, 450, 0}, a, false);
         },
         from,
         {0, 90, 0},
         one},
        {"rotateY",
         [&](auto& o, auto a) {
             return TweenUtil::rotateY(o, {10, 20, 30}, 1, a, false);
         },
         from,
         {10, 20, 30},
         one},
        {"LocalPosToTarget",
         [&](auto& o, auto a) {
             // The target is local: 2 under a parent at 10 gives 12 in the world.
             return TweenUtil::LocalPosToTarget(o, 1, {2, 0, 0}, a, false);
         },
         {12, 0, 0},
         still,
         one},
        {"ScaleToTarget",
         [&](auto& o, auto a) {
             return TweenUtil::ScaleToTarget(o, 1, {2, 2, 2}, a, false);
         },
         from,
         still,
         {2, 2, 2}},
        {"DoScale",
         [&](auto& o, auto a) { return TweenUtil::DoScale(o, 2, 2, 2, 0.5f, a, 0.5f, Ease::Linear); },
         from,
         still,
         {2, 2, 2}},
        {"DoMove", [&](auto& o, auto a) { return TweenUtil::DoMove(o, 5, 1, 1, 1, a, 0, Ease::OutBack); }, to, still,
         one},
        {"DOLocalRotate",
         [&](auto& o, auto a) { return TweenUtil::DOLocalRotate(o, 1, 0, 270, 0, a); },
         from,
         {0, 270, 0},
         one},
        {"DOLookAt", [&](auto& o, auto a) { return TweenUtil::DOLookAt(o, 1, 5, 1, 1, a); }, from, {0, 90, 0}, one},
    };
    Transform& parent = SceneObject::Create("parent").GetTransform();
    // The offset makes local and world positions differ, so a helper that mixes them up misses its
    // target.
    parent.SetPosition({10, 0, 0});
    for (const Case& test : cases)
    {
        Transform& object = SceneObject::Create("pot", &parent).GetTransform();
        object.SetPosition(from);
        const int start = Clock::FrameCount();
        test.start(object, act);
        // One frame more than the eight needed, to show that the end state holds and that act is
        // not called again.
        Run(9);
        ExpectAt(object.Position(), test.position, test.name);
        ExpectAt(object.EulerAngles(), test.angles, test.name);
        ExpectAt(object.LocalScale(), test.scale, test.name);
        EXPECT_THAT(std::exchange(calls, {}), ElementsAre(start + 8)) << test.name;
    }

    Transform& object = SceneObject::Create("pot").GetTransform();
    // The object stands on the point it should look at, so there is no direction to turn to. It
    // returns null and calls act at once.
    EXPECT_EQ(TweenUtil::DOLookAt(object, 1, {0, 0, 0}, act), nullptr);
    EXPECT_EQ(calls.size(), 1u);
}

TEST_F(TweenUtilTest, FollowsAPathAndLooksAhead)
{
    Transform& object = SceneObject::Create("rat").GetTransform();
    // The path has three stretches of two units, each taking two seconds or 16 frames. Frame 8 is
    // halfway along the first, frame 24 halfway along the second, facing along X, and frame 48 is
    // the end.
    TweenUtil::DoMovePath(object, 2, 0.125f, {{0, 0, 2}, {2, 0, 2}, {2, 0, 0}}, act);
    Run(8);
    ExpectAt(object.Position(), {0, 0, 1});
    Run(16);
    ExpectAt(object.Position(), {1, 0, 2});
    ExpectAt(object.EulerAngles(), {0, 90, 0});
    Run(24);
    ExpectAt(object.Position(), {2, 0, 0});
    ExpectAt(object.EulerAngles(), {0, 180, 0});
    EXPECT_THAT(std::exchange(calls, {}), ElementsAre(48));

    // An empty path is logged as an error, yet act still runs, so callers waiting for it go on.
    EXPECT_EQ(TweenUtil::DoMovePath(object, 2, 0, {}, act), nullptr);
    EXPECT_EQ(calls.size(), 1u);
    EXPECT_TRUE(log.Has(LogLevel::Error, "DoMovePath Error,  e = "));
}

TEST_F(TweenUtilTest, ChangesTheUserInterfaceAndNumbers)
{
    SceneObject& object = SceneObject::Create("button");
    // Has to come before the RectTransform is added: a plain transform has no anchored position,
    // which is an error rather than something to skip.
    EXPECT_THROW(TweenUtil::DoAnchorPosY(object.GetTransform(), 1, 1, {}), std::invalid_argument);
    auto& rect = object.AddComponent<RectTransform>();
    auto& image = object.AddComponent<Image>();
    auto& group = object.AddComponent<CanvasGroup>();
    auto& animation = object.AddComponent<Animation>();
    // The clip's length of 0.5 seconds sets when AnimationCallBack calls act: in frame 4, like the
    // tweens beside it.
    animation.SetClip(AnimationClip::Read(*Json::Parse(R"({"length": 0.5})")));

    TweenUtil::DoAnchorPos(rect, 10, 20, 0.5f, act);
    TweenUtil::DoFade(image, 0.25f, 0.5f);
    TweenUtil::DoCanvasAlpha(group, 0.5f, 0.5f, act);
    TweenUtil::AnimationCallBack(animation, act, false);
    std::vector<int> numbers;
    // Linear easing over four frames gives one whole step a frame. The start value 10 is not
    // reported.
    TweenUtil::DoInt(
        10, 14, 0.5f, [&](int number) { numbers.push_back(number); }, act)
        ->SetEase(Ease::Linear);
    float number = 0;
    TweenUtil::DoFloat(1, 2, 0.5f, [&](float value) { number = value; });
    Run(4);
    EXPECT_EQ(rect.anchoredPosition, (Vector2{10, 20}));
    EXPECT_EQ(image.color, (Color{1, 1, 1, 0.25f}));
    EXPECT_EQ(group.alpha, 0.5f);
    EXPECT_THAT(numbers, ElementsAre(11, 12, 13, 14));
    EXPECT_EQ(number, 2);
    // Four of the tweens above were given act; the fade and the float were not.
    EXPECT_THAT(calls, ElementsAre(4, 4, 4, 4));

    TweenUtil::DoAnchorPosY(rect, 5, 0.5f, act);
    Run(4);
    // Only Y moves; X keeps the 10 of the earlier tween.
    EXPECT_EQ(rect.anchoredPosition, (Vector2{10, 5}));
}

} // namespace
} // namespace brigade

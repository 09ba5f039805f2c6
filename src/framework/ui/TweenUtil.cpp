/*
 * Builds the tweens of the user interface and the scene, along with delayed and repeated
 * callbacks. Small helpers make single tweens; InSequence strings them together under one
 * completion action, while Finish sets action, delay and easing on a tween itself. What is
 * returned lets the caller pause, complete or kill it later through the functions here, which
 * accept null. The ids in sForeverIds mark the tweens that KillAll treats apart, until Clear
 * forgets them.
 */
#include "framework/ui/TweenUtil.h"

#include "core/Console.h"
#include "platform/animation/Animation.h"
#include "platform/animation/Tweens.h"
#include "platform/scene/RectTransform.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"

#include <algorithm>
#include <cmath>
#include <fmt/format.h>
#include <stdexcept>
#include <utility>

namespace brigade
{
namespace
{

using TweenPointer = TweenUtil::TweenPointer;
using Act = TweenUtil::Act;

TweenPointer Move(Transform& object, Vector3 position, float time)
{
    return Tween::To(object, time, position, &Transform::Position, &Transform::SetPosition);
}

TweenPointer Turn(Transform& object, Vector3 degrees, float time)
{
    // A quaternion holds an orientation and no count of turns, so 360 degrees means the same
    // target as 0.
    return Tween::To(object, time, FromEuler(degrees), &Transform::Rotation, &Transform::SetRotation);
}

TweenPointer Resize(Transform& object, Vector3 scale, float time)
{
    return Tween::To(object, time, scale, &Transform::LocalScale, &Transform::SetLocalScale);
}

/// A tween of a public field.
template <class Owner, class T>
TweenPointer Change(Owner& owner, T Owner::*field, T to, float time)
{
    // The member pointer is enough for reading the value; writing it takes the lambda.
    return Tween::To(owner, time, to, field, [field](Owner& target, T value) { target.*field = value; });
}

// The action belongs to the whole sequence and runs after its last tween.
TweenPointer InSequence(std::initializer_list<TweenPointer> tweens, Act act = {}, bool realTime = false)
{
    auto sequence = Tween::Sequence();
    for (const auto& tween : tweens)
        sequence->Append(tween);
    sequence->OnComplete(std::move(act)).SetRealTime(realTime);
    return sequence;
}

// Changes the tween it is given and returns that same tween, with no sequence around it.
TweenPointer Finish(TweenPointer tween, Act act, float delay = 0, Ease ease = Ease::Unset)
{
    tween->OnComplete(std::move(act)).SetDelay(delay).SetEase(ease);
    return tween;
}

RectTransform& RectangleOf(Transform& transform)
{
    // Callers pass a plain Transform, so the kind is checked here, and a wrong object throws
    // before a tween is made for it.
    if (auto* const rect = dynamic_cast<RectTransform*>(&transform))
        return *rect;
    throw std::invalid_argument(transform.Object().Name() + " is no UI rectangle");
}

/// The way from where an object is through a list of places.
class Path
{
public:
    // Both lists begin with the starting point, so they are never empty and always equally long.
    // From x = 0 by way of 3 to 5, the lengths are 0, 3 and 5.
    Path(Vector3 from, const std::vector<Vector3>& places) : mPoints{from}, mLengths{0}
    {
        for (const Vector3& place : places)
        {
            mLengths.push_back(mLengths.back() + Length(place - mPoints.back()));
            mPoints.push_back(place);
        }
    }

    /// The point at that part of the whole way.
    Vector3 At(float part) const
    {
        const std::size_t reached = Reached(part);
        // Behind the last point there is none to move towards. A path without any length ends up
        // here too, whatever the part.
        if (reached + 1 == mPoints.size())
            return mPoints.back();
        // With lengths 0, 3 and 5, a part of 0.8 is 4 along the way: one place is reached, and (4
        // - 3) / (5 - 3) puts the point halfway to the next. The divisor is above zero, because
        // Reached passes over points of equal length.
        const float within = (part * mLengths.back() - mLengths[reached]) / (mLengths[reached + 1] - mLengths[reached]);
        return Lerp(mPoints[reached], mPoints[reached + 1], within);
    }

    /// How many of the places have been reached by then.
    std::size_t Reached(float part) const
    {
        // Finds the first point beyond the way covered; the one before it is the last reached, and
        // the starting point counts as 0. The part must not be negative, or the subtraction would
        // wrap around.
        const auto next = std::upper_bound(mLengths.begin(), mLengths.end(), part * mLengths.back());
        return next - mLengths.begin() - 1;
    }

private:
    std::vector<Vector3> mPoints;
    std::vector<float> mLengths; ///< of the way to each point
};

} // namespace

void TweenUtil::InitTween()
{
    Tweens::Reserve(200 + 125);
}

void TweenUtil::AddForeverCache(const TweenPointer& sequence)
{
    if (!sequence)
        return;
    const std::string& id = sequence->Id();
    // An empty id would make KillAll match tweens that have no id, and a repeated one could not be
    // told from the first. Both are logged and not added.
    if (id.empty())
        Console::Write(LogLevel::Error, "需要设置id");
    else if (std::find(sForeverIds.begin(), sForeverIds.end(), id) != sForeverIds.end())
        Console::Write(LogLevel::Error, "id 重名:" + id);
    else
        sForeverIds.push_back(id);
}

void TweenUtil::RemoveForeverCache(const TweenPointer& sequence)
{
    if (!sequence)
        return;
    // Does more than unlist the id: the tween itself is killed as well.
    std::erase(sForeverIds, sequence->Id());
    ClearCallBack(sequence);
}

void TweenUtil::KillAll(bool complete)
{
    // Goes by the id alone, so each tween that bears a listed id matches, not just the one that
    // was registered.
    Tweens::KillAll(complete, [](const Tween& tween)
                    { return std::find(sForeverIds.begin(), sForeverIds.end(), tween.Id()) != sForeverIds.end(); });
}

void TweenUtil::Clear()
{
    // The list is emptied too, so a later tween with the same id can be registered without an
    // error.
    sForeverIds.clear();
    Tweens::KillAll(false);
}

void TweenUtil::ClearCallBack(const TweenPointer& tween)
{
    // Null is expected here: DelayCallBack and DOLookAt return it when they have run their action
    // already.
    if (tween)
        tween->Kill();
}

void TweenUtil::CompleteCallBack(const TweenPointer& tween, bool withCallbacks)
{
    if (tween)
        tween->Complete(withCallbacks);
}

void TweenUtil::TweenPause(const TweenPointer& tween, bool isPause)
{
    if (tween)
        tween->SetPaused(isPause);
}

void TweenUtil::AppendTweener(const TweenPointer& sequence, const TweenPointer& second)
{
    if (sequence && second)
        sequence->Append(second);
}

void TweenUtil::SetDelay(const TweenPointer& sequence, float delayTime)
{
    if (sequence)
        sequence->SetDelay(delayTime);
}

void TweenUtil::SetLoop(const TweenPointer& sequence, int count, LoopType loopType)
{
    if (sequence)
        sequence->SetLoops(count, loopType);
}

void TweenUtil::SetStepCompleteCallBack(const TweenPointer& sequence, Act stepCallBack)
{
    if (sequence)
        sequence->OnStepComplete(std::move(stepCallBack));
}

void TweenUtil::InsertCallBack(const TweenPointer& sequence, Act callBack)
{
    // The place of the callback is fixed at 0.5; callers cannot choose it.
    if (sequence)
        sequence->InsertCallback(0.5, std::move(callBack));
}

void TweenUtil::SetTimeScale(const TweenPointer& sequence, float timeScale)
{
    if (sequence)
        sequence->SetTimeScale(timeScale);
}

TweenPointer TweenUtil::DelayCallBack(const std::string& name, float time, Act act, bool realTime)
{
    // Without a time to wait, the action runs before this returns and there is no tween to keep.
    // The action must not be empty, as it is called unchecked.
    if (time <= 0)
    {
        act();
        return nullptr;
    }
    auto sequence = Tween::Sequence();
    sequence->SetId(name).AppendInterval(time).AppendCallback(std::move(act)).SetRealTime(realTime);
    return sequence;
}

TweenPointer TweenUtil::LoopCallBack(const std::string& name, float time, Act act, bool realTime)
{
    if (time <= 0)
        Console::Write(LogLevel::Error, "LoopCallBack" + name);
    auto sequence = Tween::Sequence();
    // With -1 loops the sequence has no end of its own, so whoever starts it has to kill it.
    sequence->SetId(name).AppendInterval(time).AppendCallback(std::move(act)).SetLoops(-1).SetRealTime(realTime);
    return sequence;
}

TweenPointer TweenUtil::AnimationCallBack(const Animation& animation, Act act, bool realTime)
{
    if (animation.Length() <= 0)
        Console::Write(LogLevel::Error, fmt::format("AnimationCallBack{}", animation.Length()));
    auto sequence = Tween::Sequence();
    // Waits for the length the animation has now and does not watch it play, so stopping the
    // animation early does not bring the callback forward.
    sequence->AppendInterval(animation.Length()).AppendCallback(std::move(act)).SetRealTime(realTime);
    return sequence;
}

TweenPointer TweenUtil::ObjMoveToTarget(Transform& object, float posTime, float rotTime, Vector3 targetPos,
                                        Vector3 targetRot, Act act, bool realTime)
{
    // The turn begins only after the move: with 2 seconds for the one and 1 for the other, the
    // action runs after 3.
    return InSequence({Move(object, targetPos, posTime), Turn(object, targetRot, rotTime)}, std::move(act), realTime);
}

TweenPointer TweenUtil::PosMoveToTarget(Transform& object, float posTime, Vector3 targetPos, Act act, bool realTime)
{
    return InSequence({Move(object, targetPos, posTime)}, std::move(act), realTime);
}

TweenPointer TweenUtil::RotMoveToTarget(Transform& object, float rotTime, Vector3 targetRot, Act act, bool realTime)
{
    // Tweens the three angles as numbers, where Turn goes through a quaternion.
    const auto turn = Tween::To(object, rotTime, targetRot, &Transform::EulerAngles, &Transform::SetEulerAngles);
    return InSequence({turn}, std::move(act), realTime);
}

TweenPointer TweenUtil::rotateY(Transform& object, Vector3 targetPos, float posTime, Act act, bool realTime)
{
    // Turns to an orientation about all three axes, not only y; targetPos holds its angles in
    // degrees and posTime the duration.
    return InSequence({Turn(object, targetPos, posTime)}, std::move(act), realTime);
}

TweenPointer TweenUtil::LocalPosToTarget(Transform& object, float time, Vector3 targetPos, Act act, bool realTime)
{
    // Uses the position relative to the parent, unlike Move.
    const auto move = Tween::To(object, time, targetPos, &Transform::LocalPosition, &Transform::SetLocalPosition);
    return InSequence({move}, std::move(act), realTime);
}

TweenPointer TweenUtil::ScaleToTarget(Transform& object, float time, Vector3 targetScale, Act act, bool realTime)
{
    return InSequence({Resize(object, targetScale, time)}, std::move(act), realTime);
}

TweenPointer TweenUtil::PosMoveToTarget(Transform& object, float posTime, float x, float y, float z, Act act)
{
    // Differs from the overload with a vector in its linear easing, and in returning the tween
    // itself instead of a sequence.
    return Finish(Move(object, {x, y, z}, posTime), std::move(act), 0, Ease::Linear);
}

TweenPointer TweenUtil::DoMove(Transform& object, float x, float y, float z, float duration, Act act, float delay,
                               Ease ease)
{
    return Finish(Move(object, {x, y, z}, duration), std::move(act), delay, ease);
}

TweenPointer TweenUtil::DoScale(Transform& object, Vector3 scale, float duration, Act act, float delay, Ease ease)
{
    return Finish(Resize(object, scale, duration), std::move(act), delay, ease);
}

TweenPointer TweenUtil::DOLocalRotate(Transform& object, float duration, float x, float y, float z, Act finishCall)
{
    return Finish(
        Tween::To(object, duration, FromEuler({x, y, z}), &Transform::LocalRotation, &Transform::SetLocalRotation),
        std::move(finishCall));
}

TweenPointer TweenUtil::DOLookAt(Transform& object, float duration, Vector3 position, Act finishCall)
{
    // From a point to itself there is no direction to look in, so the turn counts as finished at
    // once.
    if (object.Position() == position)
    {
        if (finishCall)
            finishCall();
        return nullptr;
    }
    // Worked out once, at the call; the turn does not follow if the object moves in the meantime.
    const Quaternion turn = LookRotation(position - object.Position());
    return Finish(Tween::To(object, duration, turn, &Transform::Rotation, &Transform::SetRotation),
                  std::move(finishCall));
}

TweenPointer TweenUtil::DoMovePath(Transform& object, float stepTime, float lookTime, std::vector<Vector3> pathList,
                                   Act act)
{
    // The action runs even without a path, so a caller that goes on from there is not left
    // waiting.
    if (pathList.empty())
    {
        if (act)
            act();
        Console::Write(LogLevel::Error, "DoMovePath Error,  e = the path is empty");
        return nullptr;
    }

    // Has to come before pathList is moved away below. The time is counted per place but spread
    // over the whole length: three places at 2 seconds take 6, at the same speed on short legs and
    // long ones.
    const float duration = stepTime * static_cast<float>(pathList.size());
    auto tween = Tween::Value(duration,
                              [&object, lookTime, pathList = std::move(pathList)]() -> Tween::Setter
                              {
                                  // The path starts where the object is when the tween asks for
                                  // its setter, which need not be where it was at the call. The
                                  // setter is mutable because it keeps count of the places
                                  // reached.
                                  return [&object, lookTime, pathList, path = Path(object.Position(), pathList),
                                          lastReached = std::size_t(0)](float progress) mutable
                                  {
                                      object.SetPosition(path.At(progress));
                                      const std::size_t reached = path.Reached(progress);
                                      // True once for each change in the count. Since the start
                                      // counts as 0, pathList[reached] is the next place: after
                                      // the first, the object turns to the second, and at the last
                                      // there is nothing left to turn to. If one step passes two
                                      // places, only the later turn is made.
                                      if (std::exchange(lastReached, reached) != reached && lookTime > 0 &&
                                          reached < pathList.size())
                                          DOLookAt(object, lookTime, pathList[reached], {});
                                  };
                              });
    // A value tween is not given an object as Tween::To is, so the one its setter refers to is
    // named here.
    tween->SetOwner(object);
    // Linear easing keeps the speed even, and does not swing below 0, which Path could not take.
    return Finish(tween, std::move(act), 0, Ease::Linear);
}

TweenPointer TweenUtil::DoAnchorPos(Transform& target, Vector2 to, float duration, Act finishCallBack)
{
    // Writes both coordinates at every step, so it would overrule a DoAnchorPosY on the same
    // rectangle.
    return Finish(Change(RectangleOf(target), &RectTransform::anchoredPosition, to, duration),
                  std::move(finishCallBack));
}

TweenPointer TweenUtil::DoAnchorPosY(Transform& target, float endValue, float duration, Act finishCallBack)
{
    // Reads and writes y alone, which leaves x free to change meanwhile.
    const auto move = Tween::To(
        RectangleOf(target), duration, endValue, [](RectTransform& rect) { return rect.anchoredPosition.y; },
        [](RectTransform& rect, float y) { rect.anchoredPosition.y = y; });
    return InSequence({Finish(move, std::move(finishCallBack))});
}

TweenPointer TweenUtil::DoFade(Image& image, float targetValue, float time)
{
    // Touches only the alpha, so a new colour set during the fade is kept.
    return InSequence({Tween::To(
        image, time, targetValue, [](Image& faded) { return faded.color.a; },
        [](Image& faded, float alpha) { faded.color.a = alpha; })});
}

TweenPointer TweenUtil::DoCanvasAlpha(CanvasGroup& group, float endValue, float duration, Act finishCall)
{
    return Finish(Change(group, &CanvasGroup::alpha, endValue, duration), std::move(finishCall));
}

TweenPointer TweenUtil::DoFloat(float startValue, float endValue, float duration, std::function<void(float)> callback)
{
    // The lambdas copy what they use, because they run after this function has returned. An empty
    // callback is allowed, and the sequence then merely takes its time.
    return InSequence({Tween::Value(duration,
                                    [=]() -> Tween::Setter
                                    {
                                        return [=](float progress)
                                        {
                                            if (callback)
                                                callback(Lerp(startValue, endValue, progress));
                                        };
                                    })});
}

TweenPointer TweenUtil::DoInt(int curValue, int endValue, float duration, std::function<void(int)> updateCallback,
                              Act finishCallback)
{
    const auto tween =
        Tween::Value(duration,
                     [=]() -> Tween::Setter
                     {
                         // Rounds to the nearest whole number instead of cutting off: from 0 to
                         // 10, a progress of 0.26 is 2.6 and reports 3. The same number can be
                         // reported many times in a row. Unlike in DoFloat, the callback must not
                         // be empty.
                         return [=](float progress)
                         { updateCallback(static_cast<int>(std::lround(std::lerp(curValue, endValue, progress)))); };
                     });
    return Finish(tween, std::move(finishCallback));
}

} // namespace brigade

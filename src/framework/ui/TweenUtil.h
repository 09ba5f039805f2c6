#pragma once

#include "platform/animation/Tween.h"

#include <functional>
#include <memory>
#include <string>
#include <utility>
#include <vector>

namespace brigade
{

class Animation;
class CanvasGroup;
class Image;
class Transform;

/// Timed calls and movements. Unless told otherwise, they run on game time and ease out. A completion call may be
/// empty. Angles are in degrees.
class TweenUtil
{
public:
    using TweenPointer = std::shared_ptr<Tween>;
    using Act = std::function<void()>;

    /// Makes room for the tweens of a usual game. Once, at start-up.
    static void InitTween();

    /// Kills all tweens but those of AddForeverCache; with `complete`, as if their time had gone by.
    static void KillAll(bool complete);

    /// Kills all tweens and forgets those of AddForeverCache.
    static void Clear();

    static TweenPointer GetSequence() { return Tween::Sequence(); }

    // For a tween or sequence that may be null, since not every call below makes one; then nothing happens.

    /// Lets a sequence, which must have an id, survive KillAll until it is removed.
    static void AddForeverCache(const TweenPointer& sequence);

    /// Takes that back and kills the sequence.
    static void RemoveForeverCache(const TweenPointer& sequence);

    /// Kills it without completing it.
    static void ClearCallBack(const TweenPointer& tween);

    /// Completes it; the calls inside of a sequence run only with `withCallbacks`.
    static void CompleteCallBack(const TweenPointer& tween, bool withCallbacks);
    static void TweenPause(const TweenPointer& tween, bool isPause);

    // Likewise, but before the sequence has begun.

    static void AppendTweener(const TweenPointer& sequence, const TweenPointer& second);
    static void SetDelay(const TweenPointer& sequence, float delayTime);
    static void SetLoop(const TweenPointer& sequence, int count, LoopType loopType);
    static void SetStepCompleteCallBack(const TweenPointer& sequence, Act stepCallBack);

    /// Adds a call half a second after the beginning.
    static void InsertCallBack(const TweenPointer& sequence, Act callBack);
    static void SetTimeScale(const TweenPointer& sequence, float timeScale);

    /// Calls after so many seconds. Without a time it calls at once and returns null.
    static TweenPointer DelayCallBack(const std::string& name, float time, Act act, bool realTime);

    /// Calls every so many seconds; without a time, which is logged as an error, every frame.
    static TweenPointer LoopCallBack(const std::string& name, float time, Act act, bool realTime);

    /// Calls when an animation's clip would be over.
    static TweenPointer AnimationCallBack(const Animation& animation, Act act, bool realTime);

    // Sequences that move an object, and then call.

    /// To a place in the world, and then to a rotation by the shortest way.
    static TweenPointer ObjMoveToTarget(Transform& object, float posTime, float rotTime, Vector3 targetPos,
                                        Vector3 targetRot, Act act, bool realTime);
    static TweenPointer PosMoveToTarget(Transform& object, float posTime, Vector3 targetPos, Act act, bool realTime);

    /// To angles that may be more than a full turn away.
    static TweenPointer RotMoveToTarget(Transform& object, float rotTime, Vector3 targetRot, Act act, bool realTime);

    /// To angles about all three axes, by the shortest way.
    static TweenPointer rotateY(Transform& object, Vector3 targetPos, float posTime, Act act, bool realTime);
    static TweenPointer LocalPosToTarget(Transform& object, float time, Vector3 targetPos, Act act, bool realTime);
    static TweenPointer ScaleToTarget(Transform& object, float time, Vector3 targetScale, Act act, bool realTime);

    // Single tweens that move an object, and then call.

    /// At an even speed.
    static TweenPointer PosMoveToTarget(Transform& object, float posTime, float x, float y, float z, Act act);
    static TweenPointer DoMove(Transform& object, float x, float y, float z, float duration, Act act, float delay,
                               Ease ease);
    static TweenPointer DoScale(Transform& object, Vector3 scale, float duration, Act act, float delay, Ease ease);
    static TweenPointer DoScale(Transform& object, float x, float y, float z, float duration, Act act, float delay,
                                Ease ease)
    {
        return DoScale(object, {x, y, z}, duration, std::move(act), delay, ease);
    }
    static TweenPointer DOLocalRotate(Transform& object, float duration, float x, float y, float z, Act finishCall);

    /// Turns the object towards a place. From that very place there is no direction: then it calls at once and returns
    /// null.
    static TweenPointer DOLookAt(Transform& object, float duration, Vector3 position, Act finishCall);

    static TweenPointer DOLookAt(Transform& object, float duration, float x, float y, float z, Act finishCall)
    {
        return DOLookAt(object, duration, {x, y, z}, std::move(finishCall));
    }

    /// Moves through the places at an even speed, in `stepTime` seconds for each. With a `lookTime`, the object turns
    /// to the next place in that time whenever it has reached one. Without any place it calls at once and returns null.
    static TweenPointer DoMovePath(Transform& object, float stepTime, float lookTime, std::vector<Vector3> pathList,
                                   Act act);

    // The user interface. A transform that is no UI rectangle is thrown.

    static TweenPointer DoAnchorPos(Transform& target, Vector2 to, float duration, Act finishCallBack);
    static TweenPointer DoAnchorPos(Transform& target, float x, float y, float duration, Act finishCallBack)
    {
        return DoAnchorPos(target, {x, y}, duration, std::move(finishCallBack));
    }
    static TweenPointer AnchorPosToTarget(Transform& target, Vector2 endPos, float duration, Act act)
    {
        return DoAnchorPos(target, endPos, duration, std::move(act));
    }
    static TweenPointer DoAnchorPosY(Transform& target, float endValue, float duration, Act finishCallBack);
    static TweenPointer DoFade(Image& image, float targetValue, float time);
    static TweenPointer DoCanvasAlpha(CanvasGroup& group, float endValue, float duration, Act finishCall);

    // Numbers.

    static TweenPointer DoFloat(float startValue, float endValue, float duration, std::function<void(float)> callback);
    static TweenPointer DoInt(int curValue, int endValue, float duration, std::function<void(int)> updateCallback,
                              Act finishCallback);

private:
    /// The ids of the sequences that survive KillAll.
    static inline std::vector<std::string> sForeverIds;
};

} // namespace brigade

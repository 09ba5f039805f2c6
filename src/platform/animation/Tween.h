#pragma once

#include "platform/animation/Ease.h"
#include "platform/scene/Handle.h"
#include "platform/scene/VectorMath.h"

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

namespace brigade
{

/// What a tween does when it has run once and is to run again. Scripts pass these numbers.
enum class LoopType
{
    Restart,
    Yoyo,       ///< every second time backwards
    Incremental ///< goes on from where it ended
};

/// A value that changes over time, or a sequence of such tweens, pauses and calls. It runs by itself from the next
/// frame on, until it is complete or killed.
class Tween
{
public:
    using Call = std::function<void()>;

    /// Sets a value for a progress that runs from 0 to 1.
    using Setter = std::function<void(float progress)>;

    /// An empty sequence.
    static std::shared_ptr<Tween> Sequence();

    /// A value. `begin` runs when the tween begins, looks at where things are, and answers what sets them from then on.
    static std::shared_ptr<Tween> Value(double duration, std::function<Setter()> begin);

    /// A value of the owner, from what `get` finds at the beginning to `to`. It ends, without completing, with its
    /// owner.
    template <class Owner, class T, class Get, class Set>
    static std::shared_ptr<Tween> To(Owner& owner, double duration, T to, Get get, Set set)
    {
        auto tween = Value(duration,
                           [&owner, to, get, set]
                           {
                               return [&owner, from = T(std::invoke(get, owner)), to, set](float progress)
                               { std::invoke(set, owner, Lerp(from, to, progress)); };
                           });
        tween->SetOwner(owner);
        return tween;
    }

    /// Adds a tween to the end of this sequence; from then on it runs only as a part of it. One that is nested already,
    /// or that contains this sequence, is ignored.
    Tween& Append(const std::shared_ptr<Tween>& tween);
    Tween& AppendInterval(double seconds);
    Tween& AppendCallback(Call call);

    /// Adds a call at that time of this sequence.
    Tween& InsertCallback(double seconds, Call call);

    Tween& SetId(std::string id);

    /// Kills the tween when the owner is destroyed.
    Tween& SetOwner(EngineObject& owner);
    Tween& SetEase(Ease ease);
    Tween& SetDelay(double seconds);

    /// Whether it ignores the time scale of the game.
    Tween& SetRealTime(bool realTime);
    Tween& SetTimeScale(double scale);

    /// How often it runs; -1 for without end.
    Tween& SetLoops(int count, LoopType type = LoopType::Restart);
    Tween& OnComplete(Call call);

    /// Runs at the end of every loop.
    Tween& OnStepComplete(Call call);

    const std::string& Id() const { return mId; }

    /// False once it is complete or killed.
    bool IsActive() const { return mIsActive; }
    void SetPaused(bool paused) { mIsPaused = paused; }

    /// Ends it where it is.
    void Kill();

    /// Ends it as if its whole time had gone by. The calls inside of a sequence run only when asked for; its OnComplete
    /// always does. A tween without end stays as it is.
    void Complete(bool withCallbacks = false);

private:
    friend class Tweens;

    /// One part of a sequence.
    struct Item
    {
        double start;
        std::shared_ptr<Tween> tween; ///< null for a call
        Call call;
    };

    // A position is the time since the beginning. A move between two covers the later one but not the earlier, so that
    // what belongs to one moment happens once. Before is where the first move starts, since that covers the moment 0
    // too.
    static constexpr double Before = -1;

    Tween() = default;
    static std::shared_ptr<Tween> Add();

    /// Whether the other tween is this one or is nested in it.
    bool Contains(const Tween& other) const;

    /// The time of all loops.
    double Length() const;
    int64_t LoopAt(double position) const;

    void Advance(double seconds);
    void Move(double from, double to, bool withCallbacks);
    void MoveForwards(double from, double to, bool withCallbacks);
    void MoveBackwards(double from, double to, bool withCallbacks);
    void MoveInLoop(int64_t loop, double from, double to, bool withCallbacks);
    void MoveItems(int64_t loopsBefore, double from, double to, bool withCallbacks);

    bool HasLostItsOwner() const { return mHasOwner && !mOwner; }
    void Release();

    std::string mId;
    Handle<EngineObject> mOwner;
    bool mHasOwner = false;
    bool mIsActive = true;
    bool mIsPaused = false;
    bool mIsNested = false;
    bool mIsRealTime = false;

    double mDuration = 0; ///< of one loop
    int mLoops = 1;
    LoopType mLoopType = LoopType::Restart;
    int64_t mLoopsBefore = 0; ///< of the incremental sequence around it
    Ease mEase = Ease::Unset;
    double mDelay = 0;
    double mTimeScale = 1;

    int mFirstFrame = 0;
    double mPosition = Before;

    std::vector<std::shared_ptr<Item>> mItems; ///< of a sequence, in the order of their starts
    std::function<Setter()> mBegin;            ///< of a value
    Setter mSet;
    Call mOnComplete;
    Call mOnStepComplete;
};

} // namespace brigade

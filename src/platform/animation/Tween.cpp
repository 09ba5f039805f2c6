/*
 * Moves values and nested sequences along a position in seconds. Advance turns frame time into a
 * new position, and Move hands the stretch between old and new to MoveForwards or MoveBackwards,
 * which cut it at the loop borders. MoveInLoop then sets a value, or has MoveItems pass the
 * stretch on to nested tweens, whose Move does the same again. Calls may kill a tween on the way,
 * so the loops keep looking at mIsActive.
 */
#include "platform/animation/Tween.h"

#include "core/ClassName.h"
#include "core/Clock.h"
#include "core/Console.h"
#include "platform/animation/Tweens.h"

#include <algorithm>
#include <cmath>
#include <exception>
#include <limits>
#include <utility>

namespace brigade
{
namespace
{

/// Bounds the work of one move, however short a loop or long a frame is; further loops are skipped.
constexpr int MaxLoopsPerMove = 1000;

/// A failing call must not end the others.
void Run(const Tween::Call& call)
{
    if (!call)
        return;
    try
    {
        call();
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, FailureLine("A call of a tween", error));
    }
}

} // namespace

std::shared_ptr<Tween> Tween::Add()
{
    std::shared_ptr<Tween> tween(new Tween);
    tween->mFirstFrame = Clock::FrameCount() + 1;
    Tweens::All().push_back(tween);
    return tween;
}

std::shared_ptr<Tween> Tween::Sequence()
{
    return Add();
}

std::shared_ptr<Tween> Tween::Value(double duration, std::function<Setter()> begin)
{
    auto tween = Add();
    tween->mDuration = std::max(duration, 0.0);
    tween->mBegin = std::move(begin);
    return tween;
}

Tween& Tween::Append(const std::shared_ptr<Tween>& tween)
{
    if (tween->mIsNested || tween->Contains(*this))
        return *this;
    tween->mIsNested = true;
    tween->mLoops = std::max(tween->mLoops, 1); // one without end would never let the rest begin
    // Move never looks at a delay, so a nested one becomes part of the start: after 2 seconds, a
    // tween of 1 second with 2 loops and a delay of 0.5 starts at 2.5, and the sequence then lasts
    // 4.5.
    const double start = mDuration + tween->mDelay;
    mItems.push_back(std::make_shared<Item>(Item{start, tween, {}}));
    mDuration = start + tween->Length();
    return *this;
}

bool Tween::Contains(const Tween& other) const
{
    return this == &other || std::any_of(mItems.begin(), mItems.end(),
                                         [&](const auto& item) { return item->tween && item->tween->Contains(other); });
}

Tween& Tween::AppendInterval(double seconds)
{
    mDuration += std::max(seconds, 0.0);
    return *this;
}

Tween& Tween::AppendCallback(Call call)
{
    return InsertCallback(mDuration, std::move(call));
}

Tween& Tween::InsertCallback(double seconds, Call call)
{
    // Goes behind items of the same time, so the list stays sorted and calls of one moment run in
    // the order they were added.
    const auto later =
        std::find_if(mItems.begin(), mItems.end(), [&](const auto& item) { return item->start > seconds; });
    mItems.insert(later, std::make_shared<Item>(Item{seconds, nullptr, std::move(call)}));
    mDuration = std::max(mDuration, seconds);
    return *this;
}

Tween& Tween::SetId(std::string id)
{
    mId = std::move(id);
    return *this;
}

Tween& Tween::SetOwner(EngineObject& owner)
{
    mOwner = owner;
    mHasOwner = true;
    return *this;
}

Tween& Tween::SetEase(Ease ease)
{
    mEase = ease;
    return *this;
}

Tween& Tween::SetDelay(double seconds)
{
    mDelay = seconds;
    return *this;
}

Tween& Tween::SetRealTime(bool realTime)
{
    mIsRealTime = realTime;
    return *this;
}

Tween& Tween::SetTimeScale(double scale)
{
    mTimeScale = std::max(scale, 0.0);
    return *this;
}

Tween& Tween::SetLoops(int count, LoopType type)
{
    mLoops = count == 0 ? 1 : count;
    mLoopType = type;
    return *this;
}

Tween& Tween::OnComplete(Call call)
{
    mOnComplete = std::move(call);
    return *this;
}

Tween& Tween::OnStepComplete(Call call)
{
    mOnStepComplete = std::move(call);
    return *this;
}

void Tween::Kill()
{
    mIsActive = false;
    for (const auto& item : mItems)
        if (item->tween)
            item->tween->Kill();
}

void Tween::Complete(bool withCallbacks)
{
    if (!mIsActive || mLoops < 0)
        return;
    // The position is at the end before the move, so a call that completes the tween again moves
    // nothing.
    Move(std::exchange(mPosition, Length()), Length(), withCallbacks);
    Kill();
}

void Tween::Release()
{
    const auto items = std::exchange(mItems, {});
    for (const auto& item : items)
        if (item->tween)
            item->tween->Release();
    mBegin = nullptr;
    mSet = nullptr;
    mOnComplete = nullptr;
    mOnStepComplete = nullptr;
}

double Tween::Length() const
{
    return mLoops < 0 ? std::numeric_limits<double>::infinity() : mDuration * mLoops;
}

void Tween::Advance(double seconds)
{
    if (mIsPaused)
        return;
    seconds = seconds > 0 && mTimeScale > 0 ? seconds * mTimeScale : 0;
    if (mDelay > 0)
    {
        // A delay of 0.5 in a frame of 0.6 leaves -0.1, and that 0.1 is spent on the move.
        mDelay -= seconds;
        if (mDelay > 0)
            return;
        seconds = -mDelay;
    }

    // An endless tween drops the surplus time, which also keeps its position finite.
    if (mLoops < 0)
        seconds = std::min(seconds, mDuration > 0 ? MaxLoopsPerMove * mDuration : 1);
    const double from = mPosition;
    // Before counts as 0 here but stays the start of the move, so a first frame of 0.02 goes from
    // -1 to 0.02 and covers the moment 0.
    mPosition = std::min(std::max(from, 0.0) + seconds, Length());
    Move(from, mPosition, true);
    if (mPosition >= Length())
        Kill();
}

void Tween::Move(double from, double to, bool withCallbacks)
{
    if (from == to || HasLostItsOwner())
        return;
    if (from > to)
    {
        MoveBackwards(from, to, withCallbacks);
        return;
    }
    MoveForwards(from, to, withCallbacks);
    if (to >= Length() && mIsActive && (withCallbacks || !mIsNested))
        Run(mOnComplete);
}

int64_t Tween::LoopAt(double position) const
{
    position = std::max(position, 0.0);
    // Callers make sure that the duration is above zero. A border belongs to the later loop: with
    // loops of 2 seconds, position 4 is in loop 2.
    auto loop = static_cast<int64_t>(position / mDuration);
    // The division may round across the border that the moves compare with.
    while ((loop + 1) * mDuration <= position)
        ++loop;
    while (loop * mDuration > position)
        --loop;
    return loop;
}

void Tween::MoveForwards(double from, double to, bool withCallbacks)
{
    // Without a duration there is no time to tell the loops by: one that never ends runs once for each move.
    const bool hasDuration = mDuration > 0;
    // Completing 5000 loops of 1 second from the beginning thus starts at 4000.
    if (hasDuration && mLoops > MaxLoopsPerMove)
        from = std::max(from, to - MaxLoopsPerMove * mDuration);
    int64_t loop = hasDuration ? LoopAt(from) : std::max(mLoops, MaxLoopsPerMove) - MaxLoopsPerMove;
    double begin = from - loop * mDuration;
    while (mIsActive)
    {
        const double end = (loop + 1) * mDuration;
        // A loop entered afresh covers its moment 0 again, except in a yoyo, where the loop before
        // has just covered the turning point.
        if (!hasDuration || (begin <= 0 && loop > 0))
            begin = hasDuration && mLoopType == LoopType::Yoyo ? 0 : Before;
        MoveInLoop(loop, begin, to < end ? to - loop * mDuration : mDuration, withCallbacks);
        if (to < end || !mIsActive)
            return;

        if (withCallbacks)
            Run(mOnStepComplete);
        ++loop;
        // A move that ends exactly on a border leaves the next loop to the next move.
        if (loop == mLoops || (hasDuration ? to <= end : mLoops < 0))
            return;
        begin = 0;
    }
}

void Tween::MoveBackwards(double from, double to, bool withCallbacks)
{
    if (mDuration <= 0)
        return;
    int64_t loop = LoopAt(std::min(from, to + MaxLoopsPerMove * mDuration));
    // Going back from a border belongs to the loop that ends there: from 4, with loops of 2
    // seconds, loop 1 runs down from 2.
    if (loop > 0 && loop * mDuration == from)
        --loop;
    for (; loop >= 0 && mIsActive; --loop)
    {
        const double start = loop * mDuration;
        MoveInLoop(loop, std::min(from - start, mDuration), std::max(to - start, 0.0), withCallbacks);
        if (to >= start)
            return;
        from = start;
    }
}

void Tween::MoveInLoop(int64_t loop, double from, double to, bool withCallbacks)
{
    if (mLoopType == LoopType::Yoyo && loop % 2 == 1)
    {
        // An odd loop is mirrored: 0.2 to 0.5 of 2 seconds becomes 1.8 to 1.5, which MoveItems
        // sees as going backwards.
        from = mDuration - std::max(from, 0.0);
        to = mDuration - to;
    }
    const int64_t loopsBefore = mLoopsBefore + (mLoopType == LoopType::Incremental ? loop : 0);
    if (!mBegin)
    {
        // A restart first puts the items back without calls; otherwise what a later item moved
        // would keep its end value until its turn came.
        if (from < 0 && loop > 0 && mLoopType == LoopType::Restart)
            MoveItems(0, mDuration, 0, false);
        MoveItems(loopsBefore, from, to, withCallbacks);
        return;
    }

    try
    {
        // The start is looked up at the first move, when earlier items of a sequence have done
        // theirs, and kept for further loops.
        if (!mSet)
            mSet = mBegin();
        // No duration means the end at once. In the third loop of an incremental tween, 2 is added
        // to the eased progress.
        mSet(Eased(mEase, mDuration > 0 ? static_cast<float>(to / mDuration) : 1) + static_cast<float>(loopsBefore));
    }
    catch (const std::exception& error)
    {
        Console::Write(LogLevel::Error, FailureLine("A tween", error));
        Kill();
    }
}

void Tween::MoveItems(int64_t loopsBefore, double from, double to, bool withCallbacks)
{
    // An item is held while it moves, since its calls may add to this sequence.
    const std::size_t count = mItems.size();
    const bool isForwards = from <= to;
    for (std::size_t i = 0; i < count && mIsActive; ++i)
    {
        const auto item = mItems[isForwards ? i : count - 1 - i];
        const double start = item->start;
        if (!item->tween)
        {
            // The end of the stretch counts and its start does not: forwards, a call at 1 runs in
            // 0.5 to 1 but not in 1 to 1.5.
            if (withCallbacks && (isForwards ? from < start && start <= to : to <= start && start < from))
                Run(item->call);
            continue;
        }

        Tween& tween = *item->tween;
        const double length = tween.Length();
        tween.mLoopsBefore = loopsBefore;
        // Cut to the item's own span: for an item from 2 to 3, a move from 1.9 to 3.5 becomes
        // Before to 1, so it lands exactly on its end.
        if (isForwards && to >= start && (from < start || from < start + length))
            tween.Move(from < start ? Before : from - start, std::min(to - start, length), withCallbacks);
        else if (!isForwards && from > start && to < start + length)
            tween.Move(std::min(from - start, length), std::max(to - start, 0.0), withCallbacks);
    }
}

} // namespace brigade

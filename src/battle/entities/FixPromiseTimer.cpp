/*
 * Holds the waits of battle code in a list and settles them as battle time passes. The Wait
 * functions all register through UpdateCallUntil, and Update then advances each open wait.
 * Settling only marks a wait as closed; RetireSettled moves it to the spare list once no callback
 * is running, so a callback may register or cancel waits while the list is being walked.
 */
#include "battle/entities/FixPromiseTimer.h"

#include "battle/entities/ScopedFlag.h"
#include "core/Debugger.h"

namespace brigade
{

int FixPromiseTimer::WaitFor(FP duration, FixPromise promise)
{
    // With a duration of 500 and updates of 200, the elapsed time goes 200, 400, 600, and the wait
    // resolves in the third update.
    return WaitUntil([duration](const FixTimeData& time) { return time.elapsedTime >= duration; }, std::move(promise));
}

int FixPromiseTimer::WaitUntil(Predicate predicate, FixPromise promise)
{
    return UpdateCallUntil(std::move(predicate), {}, std::move(promise));
}

int FixPromiseTimer::WaitWhile(Predicate predicate, FixPromise promise)
{
    return WaitUntil([holds = std::move(predicate)](const FixTimeData& time) { return !holds(time); },
                     std::move(promise));
}

int FixPromiseTimer::UpdateCallUntil(Predicate predicate, std::function<void()> action, FixPromise promise)
{
    if (mSpare.empty())
        mSpare.emplace_back();
    // Splicing moves the node itself, so references to other waits stay valid and a used node
    // needs no new allocation.
    mWaiting.splice(mWaiting.end(), mSpare, mSpare.begin());
    mWaiting.back() = {++mLastId, true, {}, std::move(predicate), std::move(action), std::move(promise)};
    return mLastId;
}

bool FixPromiseTimer::Cancel(int promiseId)
{
    const auto found = std::ranges::find(mWaiting, promiseId, &Wait::id);
    if (found == mWaiting.end() || !found->open)
        return false;
    {
        const ScopedFlag calling(mCalling);
        Reject(*found, "Promise was cancelled by user.");
    }
    RetireSettled();
    return true;
}

void FixPromiseTimer::Update(FP deltaTime)
{
    {
        const ScopedFlag calling(mCalling);
        for (Wait& wait : mWaiting)
        {
            if (wait.open)
                Advance(wait, deltaTime);
        }
    }
    RetireSettled();
}

void FixPromiseTimer::Clear()
{
    for (Wait& wait : mWaiting)
        wait.open = false;
    RetireSettled();
}

void FixPromiseTimer::Advance(Wait& wait, FP deltaTime)
{
    wait.timeData.deltaTime = deltaTime;
    wait.timeData.elapsedTime += deltaTime;
    ++wait.timeData.elapsedUpdates;
    try
    {
        const bool resolved = wait.predicate(wait.timeData);
        // The predicate may have cancelled this very wait or cleared the timer; then neither
        // continuation may run.
        if (!wait.open)
            return;
        // Closed before onResolved runs, so a Cancel of the same id from inside it finds nothing
        // open.
        wait.open = !resolved;
        if (const auto& next = resolved ? wait.promise.onResolved : wait.action)
            next();
    }
    catch (const std::exception& failure)
    {
        // An exception from the action ends the wait here as well.
        Reject(wait, failure.what());
    }
}

void FixPromiseTimer::Reject(Wait& wait, std::string_view reason)
{
    wait.open = false;
    if (wait.promise.onRejected)
        wait.promise.onRejected(reason);
    else
        Debugger::LogError(reason);
}

void FixPromiseTimer::RetireSettled()
{
    if (mCalling)
        return;
    for (auto next = mWaiting.begin(); next != mWaiting.end();)
    {
        // The step to the next node comes first, because after the splice this node's successor
        // belongs to the spare list.
        const auto wait = next++;
        if (wait->open)
            continue;
        *wait = {};
        // The node was emptied above, so a spare one keeps no callback or captured data alive.
        mSpare.splice(mSpare.end(), mWaiting, wait);
    }
}

} // namespace brigade

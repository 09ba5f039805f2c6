#pragma once

#include "fixedpoint/FP.h"

#include <functional>
#include <list>
#include <string_view>

namespace brigade
{

/// How long a wait has lasted.
struct FixTimeData
{
    FP elapsedTime;
    FP deltaTime; ///< of the last update
    int elapsedUpdates = 0;
};

/// The continuations of a wait; they run inside the call that settles it.
struct FixPromise
{
    std::function<void()> onResolved = {};
    /// Hears of a cancellation, and of an exception in the predicate or in onResolved. Without it, that is logged.
    std::function<void(std::string_view reason)> onRejected = {};
};

/// Lets battle code wait for a duration or a condition in battle time. Each wait returns the id of its promise.
class FixPromiseTimer
{
public:
    using Predicate = std::function<bool(const FixTimeData&)>;

    /// Resolves in the first update in which the duration has passed: `WaitFor(500, {callback})`.
    int WaitFor(FP duration, FixPromise promise);
    /// Resolves in the first update in which the predicate is true.
    int WaitUntil(Predicate predicate, FixPromise promise);
    /// Resolves in the first update in which the predicate is false.
    int WaitWhile(Predicate predicate, FixPromise promise);
    /// As WaitUntil; the action runs in every update before that one.
    int UpdateCallUntil(Predicate predicate, std::function<void()> action, FixPromise promise);

    /// Rejects an open wait; false when there is none of that id.
    bool Cancel(int promiseId);

    /// Visits the waits in the order of registration, including those that are added meanwhile.
    void Update(FP deltaTime);

    /// Drops the open waits unsettled, and keeps their memory for the next battle.
    void Clear();

private:
    struct Wait
    {
        int id = 0;
        bool open = false;
        FixTimeData timeData;
        Predicate predicate;
        std::function<void()> action;
        FixPromise promise;
    };

    static void Advance(Wait& wait, FP deltaTime);
    static void Reject(Wait& wait, std::string_view reason);
    void RetireSettled();

    std::list<Wait> mWaiting;
    std::list<Wait> mSpare; ///< nodes for later waits
    int mLastId = 0;
    bool mCalling = false; ///< a callback is running: settled waits stay in the list until it returns
};

} // namespace brigade

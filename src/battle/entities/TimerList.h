#pragma once

#include "battle/entities/FixTimer.h"
#include "core/ClassPoolManager.h"

#include <vector>

namespace brigade
{

/// The one-shot timers of a battle object. An action may add, remove or clear timers while the list is updated.
class TimerList
{
public:
    /// Keeps the timer until it is done; its address is stable for that long.
    FixTimer* Add(FixTimer timer);
    /// The timer of an id, or null.
    FixTimer* Find(int id) const;
    /// Its action does not run.
    void Remove(int id);
    void Clear();

    /// Advances the timers, the youngest first. One that an action adds waits for the next update.
    void Update(FP deltaTime);
    bool IsEmpty() const { return mEntries.empty(); }

private:
    struct Entry
    {
        Pooled<FixTimer> timer;
        bool listed = true; ///< false once it has left, until the update is over and it can be erased
    };

    void EraseUnlisted();

    std::vector<Entry> mEntries;
    bool mUpdating = false;
};

} // namespace brigade

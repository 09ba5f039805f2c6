/*
 * Runs an object's timers down and drops those that are done. An entry leaves in two stages: it is
 * first marked unlisted, which hides it from Find and Update, and is erased once no update is
 * running. So an action may change the list without shifting the indices that Update walks.
 */
#include "battle/entities/TimerList.h"

#include "battle/entities/ScopedFlag.h"

namespace brigade
{

FixTimer* TimerList::Add(FixTimer timer)
{
    FixTimer* const kept = mEntries.emplace_back(Entry{ClassPoolManager::Take<FixTimer>()}).timer.get();
    *kept = std::move(timer);
    return kept;
}

FixTimer* TimerList::Find(int id) const
{
    if (id == FixTimer::NoId)
        return nullptr;
    for (const Entry& entry : mEntries)
    {
        if (entry.listed && entry.timer->ID() == id)
            return entry.timer.get();
    }
    return nullptr;
}

void TimerList::Remove(int id)
{
    const FixTimer* const timer = Find(id);
    for (Entry& entry : mEntries)
        entry.listed &= entry.timer.get() != timer;
    EraseUnlisted();
}

void TimerList::Clear()
{
    for (Entry& entry : mEntries)
        entry.listed = false;
    EraseUnlisted();
}

void TimerList::Update(FP deltaTime)
{
    {
        const ScopedFlag updating(mUpdating);
        // The walk starts from the old size, so timers appended by an action are not reached.
        for (size_t i = mEntries.size(); i-- > 0;)
        {
            if (!mEntries[i].listed)
                continue;
            FixTimer& timer = *mEntries[i].timer;
            timer.Update(deltaTime);
            // The &= keeps a timer out when its own action has removed it, even if it is not done.
            mEntries[i].listed &= !timer.IsDone();
        }
    }
    EraseUnlisted();
}

void TimerList::EraseUnlisted()
{
    if (mUpdating)
        return;

    // What an action has captured ends here, not when the pool next hands the timer out.
    for (const Entry& entry : mEntries)
    {
        if (!entry.listed)
            *entry.timer = FixTimer();
    }
    std::erase_if(mEntries, [](const Entry& entry) { return !entry.listed; });
}

} // namespace brigade

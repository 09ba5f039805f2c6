#pragma once

#include "fixedpoint/FP.h"

#include <algorithm>
#include <vector>

namespace brigade
{

class AbstractMoveable;

/// The milliseconds that each of a station's contents still has to wait, in the order of their arrival.
class Countdowns
{
public:
    void Start(AbstractMoveable* content, FP time) { mEntries.push_back({content, time}); }
    void Stop(const AbstractMoveable* content)
    {
        std::erase_if(mEntries, [&](const Entry& entry) { return entry.content == content; });
    }
    bool IsRunning(const AbstractMoveable* content) const
    {
        return std::ranges::find(mEntries, content, &Entry::content) != mEntries.end();
    }
    void Clear() { mEntries.clear(); }

    /// Counts down, newest first, and calls the function with each content whose time is up, in every step until its
    /// countdown is stopped.
    template <class Function>
    void Update(FP deltaTime, const Function& onDue)
    {
        for (size_t i = mEntries.size(); i-- > 0;)
        {
            // The function may have stopped several.
            if (i >= mEntries.size())
                continue;
            mEntries[i].time -= deltaTime;
            if (mEntries[i].time <= 0)
                onDue(mEntries[i].content);
        }
    }

private:
    struct Entry
    {
        AbstractMoveable* content;
        FP time;
    };

    std::vector<Entry> mEntries;
};

} // namespace brigade

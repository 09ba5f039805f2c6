/*
 * Keeps a unit's position, passability and pass cost, and tells listeners when one of them
 * changes. The setters share one path that compares old and new, so a listener can read the new
 * value back through the getters.
 */
#pragma once

#include "platform/scene/Signal.h"

#include <utility>

namespace brigade
{

/// Something that stands on a cell of a SimpleAStarManager. Each signal tells of a real change.
class SimpleAStarUint
{
public:
    Signal<> OnWorldPosChangedEvent, OnIsPassableChangedEvent, OnPassCostChangedEvent;

    int GetWorldPosX() const { return mWorldPos.first; }
    int GetWorldPosY() const { return mWorldPos.second; }
    bool GetIsPassable() const { return mIsPassable; }
    int GetPassCost() const { return mPassCost; }

    void SetWorldPos(int x, int y) { Change(mWorldPos, {x, y}, OnWorldPosChangedEvent); }
    void SetIsPassable(bool isPassable) { Change(mIsPassable, isPassable, OnIsPassableChangedEvent); }
    void SetPassCost(int cost) { Change(mPassCost, cost, OnPassCostChangedEvent); }

private:
    template <class T>
    static void Change(T& field, T value, const Signal<>& changed)
    {
        // The field holds the new value before the signal goes out. Setting a cost of 5 twice
        // signals once.
        if (std::exchange(field, value) != value)
            changed.Invoke();
    }

    std::pair<int, int> mWorldPos{-1, -1};
    bool mIsPassable = true;
    int mPassCost = 0;
};

} // namespace brigade

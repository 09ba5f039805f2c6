#pragma once

#include "platform/scene/Signal.h"

#include <utility>

namespace brigade
{

/// Something that stands on a cell of the restaurant's floor.
class AStarUnit
{
public:
    Signal<> OnIsPassableChange;

    bool IsPassable() const { return mIsPassable; }

    void SetIsPassable(bool isPassable)
    {
        if (std::exchange(mIsPassable, isPassable) != isPassable)
            OnIsPassableChange.Invoke();
    }

private:
    bool mIsPassable = false;
};

} // namespace brigade

#pragma once

#include "core/OrderedMap.h"
#include "tutorial/hints/GuideTarget.h"

#include <algorithm>
#include <utility>
#include <vector>

namespace brigade
{

/// The candidates of a hint: objects to take, and places to bring them. It holds pointers, so Reset it before the
/// next step.
class GuideShow
{
public:
    using Objects = std::vector<AbstractMoveable*>;

    GuideActionType TargetType() const { return mTargetType; }
    const Objects& Targets() const { return mTargets; }
    const OrderedMap<GuideActionType, Objects>& Destination() const { return mDestination; }

    /// Replaces the targets. The caller's list loses its repeats too.
    void SetTarget(GuideActionType type, Objects& targets)
    {
        RemoveRepeats(targets);
        mTargetType = type;
        mTargets = targets;
    }

    /// Adds to the destinations of an action, likewise.
    void SetDestination(GuideActionType type, Objects& destinations)
    {
        RemoveRepeats(destinations);
        Objects& known = mDestination[type];
        known.insert(known.end(), destinations.begin(), destinations.end());
    }

    void Reset() { *this = {}; }

private:
    static void RemoveRepeats(Objects& objects)
    {
        for (AbstractMoveable* const object : std::exchange(objects, {}))
            if (std::ranges::find(objects, object) == objects.end())
                objects.push_back(object);
    }

    GuideActionType mTargetType = GuideActionType::None;
    Objects mTargets;
    OrderedMap<GuideActionType, Objects> mDestination;
};

} // namespace brigade

#pragma once

#include "battle/types/PropGroup.h"
#include "battle/types/Team.h"

namespace brigade
{

class AbstractGuidObject;
class PropertyData;

/// Hands out pooled property sets and takes them back.
class PropertyDataFactory
{
public:
    /// A set of the group's kind, set up for an owner of that kind, whose team it takes; only NoGroup takes
    /// `team`. Throws std::out_of_range for an unknown group.
    static PropertyData* Get(PropGroup propGroup, Team team, AbstractGuidObject* owner);

    /// Releases a set and pools it; null is ignored.
    static void Put(PropertyData* data);
};

} // namespace brigade

#pragma once

#include "fixedpoint/FPVector2.h"

namespace brigade
{

/// One point of a path on the floor. The first node of a path is the next to walk to.
struct PathNode
{
    FPVector2 node;
    int nodeLinkId = 0;    ///< the path id of the moving link that the point belongs to, 0 for none
    bool isOnLink = false; ///< the point moves with a platform
    bool isTarget = false; ///< the end of the plan

    bool operator==(const PathNode&) const = default;
};

} // namespace brigade

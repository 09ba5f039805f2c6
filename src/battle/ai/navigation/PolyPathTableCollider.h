#pragma once

#include "battle/map/MapRecords.h"

#include <array>

namespace brigade
{

/// A rectangle on the floor, parallel to the axes.
struct PathRectangle
{
    FPVector2 center;
    FPVector2 size;

    /// Counter-clockwise, from the corner with the lowest coordinates.
    std::array<FPVector2, 4> Corners() const;
    /// Whether the point lies inside or on the boundary.
    bool Contains(FPVector2 point) const;

    bool operator==(const PathRectangle&) const = default;
};

/// The rectangle that follows a station or a platform.
class PolyPathTableCollider
{
public:
    PolyPathTableCollider(const PB_MapPathDataList& record, int guid);

    /// The guid of the object that it follows, which is also its path id.
    int PathId() const { return mGuid; }
    /// Where it is now: as large as the object's box, in whole units, or else as the record says.
    PathRectangle Rectangle() const;

private:
    int mGuid;
    FPVector2 mOffset;
    PathRectangle mAtStart; ///< stands in for what the object no longer has
};

} // namespace brigade

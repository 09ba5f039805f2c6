#pragma once

#include "fixedpoint/FPVector2.h"

#include <array>

namespace PB_MapStationData
{
class PB_MapPathDataList;
}

namespace brigade
{

/// A length of a path record, which is in tenths.
constexpr FP PathLength(int tenths)
{
    return FP::Mix(tenths / 10, tenths % 10, 10);
}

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
    PolyPathTableCollider(const PB_MapStationData::PB_MapPathDataList& record, int guid);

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

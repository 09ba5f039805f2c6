#pragma once

#include "fixedpoint/FPVector2.h"

#include <span>
#include <vector>

namespace brigade
{

/// A polygon of the kitchen's floor: a walkable region, a station's rectangle, a table area or an exchange table.
class PathPolygon
{
public:
    /// A polygon whose bounding circle is that of its bounding box.
    PathPolygon(int owner, std::span<const FPVector2> vertices);

    /// Gives it other vertices and another bounding circle, in place.
    void Reshape(std::span<const FPVector2> vertices, FPVector2 center, FP radius);

    /// Its path id; for a station's rectangle the station's guid.
    int Owner() const { return mOwner; }
    /// The vertices; the last joins the first.
    std::span<const FPVector2> GetPolyList() const { return mVertices; }
    /// The unit bisector of a corner, pointing away from the smaller angle.
    FPVector2 CornerDirection(size_t index) const { return mCornerDirections[index]; }
    /// The bounding circle.
    FPVector2 Center() const { return mCenter; }
    FP Radius() const { return mRadius; }

    /// Whether the point lies inside or on the boundary.
    bool Contains(FPVector2 point) const;
    /// Whether the segment crosses or touches an edge.
    bool Blocks(FPVector2 start, FPVector2 end) const;

private:
    int mOwner;
    std::vector<FPVector2> mVertices;
    std::vector<FPVector2> mCornerDirections;
    FPVector2 mCenter;
    FP mRadius;
};

} // namespace brigade

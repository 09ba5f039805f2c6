#pragma once

#include "fixedpoint/FPTrans3.h"

#include <span>
#include <vector>

namespace brigade
{

/// The rule by which an area gets its candidate event points, in a battle and in the map editor alike.
class EventPoints
{
public:
    using Polygon = std::vector<FPVector2>;

    /// Fills the polygon with where local vertices lie on the floor.
    static void Place(std::span<const FPVector> vertices, const FPTrans3& localToWorld, Polygon& outPolygon);

    /// How many unit squares Append looks at: those of the polygon's bounding box.
    static int CountSquares(const Polygon& polygon);

    /// Appends, by X and then by Z, the centres of the unit squares that lie inside the polygon and outside all blocks.
    static void Append(const Polygon& polygon, std::span<const Polygon> blocks, std::vector<FPVector>& outPoints);
};

} // namespace brigade

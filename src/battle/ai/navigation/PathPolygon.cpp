/*
 * Holds a floor polygon with its bounding circle and corner directions, and tests points and
 * segments against it. Reshape replaces all of these together, so they fit each other.
 */
#include "battle/ai/navigation/PathPolygon.h"

#include "battle/ai/navigation/PolyPathMath.h"

namespace brigade
{

PathPolygon::PathPolygon(int owner, std::span<const FPVector2> vertices) : mOwner(owner)
{
    // Without vertices there are no edges, and Blocks answers false until Reshape supplies some.
    if (vertices.empty())
        return;

    FPVector2 min = vertices.front();
    FPVector2 max = vertices.front();
    for (const FPVector2 vertex : vertices)
    {
        min = FPVector2::Min(min, vertex);
        max = FPVector2::Max(max, vertex);
    }
    // A box of 3 by 4 has the diagonal 5 and so the radius 2.5.
    Reshape(vertices, (min + max) / FP::Two, FPVector2::Distance(min, max) / 2);
}

void PathPolygon::Reshape(std::span<const FPVector2> vertices, FPVector2 center, FP radius)
{
    mCenter = center;
    mRadius = radius;
    mVertices.assign(vertices.begin(), vertices.end());
    mCornerDirections.clear();
    const size_t count = vertices.size();
    for (size_t i = 0; i < count; ++i)
    {
        // The distance of 1 serves only to find the direction; Normalized removes the length.
        const FPVector2 pushed =
            PolyPathMath::adjust(vertices[(i + count - 1) % count], vertices[i], vertices[(i + 1) % count], 1);
        mCornerDirections.push_back((pushed - vertices[i]).Normalized());
    }
}

bool PathPolygon::Contains(FPVector2 point) const
{
    return PolyPathMath::CheckInsidePolygon(mVertices, point);
}

bool PathPolygon::Blocks(FPVector2 start, FPVector2 end) const
{
    const auto meets = [&](FPVector2 a, FPVector2 b) { return PolyPathMath::inter_SS(start, end, a, b); };
    bool meetsEdge = false;
    for (size_t i = 0; !meetsEdge && i + 1 < mVertices.size(); ++i)
        meetsEdge = meets(mVertices[i], mVertices[i + 1]);
    // Two vertices make a single edge, which the loop has tested already. A segment wholly inside
    // meets no edge and does not count as blocked.
    meetsEdge = meetsEdge || (mVertices.size() >= 3 && meets(mVertices.front(), mVertices.back()));

    // The circle comes last, since its square roots cost more than the edges of a rectangle.
    return meetsEdge && PolyPathMath::inter_SR(start, end, mCenter, mRadius);
}

} // namespace brigade

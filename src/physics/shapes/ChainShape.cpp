/*
 * Builds an open or closed row of vertices and answers queries on it child by child. CreateLoop
 * runs CreateChain and then adds what closes the ring. GetChildEdge cuts out one edge with its
 * neighbours as ghost vertices, and RayCast and ComputeAABB hand their work to that temporary
 * edge.
 */
#include "physics/shapes/ChainShape.h"

#include <stdexcept>

namespace brigade::physics
{

void ChainShape::CreateLoop(std::span<const FPVector2> vertices)
{
    if (vertices.size() < 3)
        throw std::invalid_argument("a loop needs three corners");
    CreateChain(vertices);
    Vertices.push_back(vertices.front());
    // CreateChain clears both ghosts, so they must be set after it. Corners A, B, C are stored as
    // A, B, C, A, with C as the ghost before and B as the ghost after.
    PrevVertex = vertices.back();
    NextVertex = vertices[1];
}

void ChainShape::CreateChain(std::span<const FPVector2> vertices)
{
    if (vertices.size() < 2)
        throw std::invalid_argument("a chain needs two corners");
    Vertices.assign(vertices.begin(), vertices.end());
    PrevVertex = NextVertex = std::nullopt;
}

EdgeShape ChainShape::GetChildEdge(int index) const
{
    // The index must lie between 0 and GetChildCount() - 1; it is not checked here.
    EdgeShape edge(Vertices[index], Vertices[index + 1]);
    edge.Radius = Radius;
    edge.Vertex0 = index > 0 ? Vertices[index - 1] : PrevVertex;
    // For the last child index + 2 would lie past the end, so the chain's own ghost is used, which
    // is empty after CreateChain.
    edge.Vertex3 = index + 1 < GetChildCount() ? Vertices[index + 2] : NextVertex;
    return edge;
}

std::optional<RayCastOutput> ChainShape::RayCast(const RayCastInput& ray, const Transform& transform,
                                                 int childIndex) const
{
    return GetChildEdge(childIndex).RayCast(ray, transform, 0);
}

AABB ChainShape::ComputeAABB(const Transform& transform, int childIndex) const
{
    return GetChildEdge(childIndex).ComputeAABB(transform, 0);
}

} // namespace brigade::physics

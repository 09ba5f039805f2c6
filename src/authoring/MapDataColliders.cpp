/*
 * Sizes the colliders and draws their outlines for the selected object. The box passes its
 * transform on to the drawing call, whereas the plane and the sphere work out scene values first.
 */
#include "authoring/MapDataColliders.h"

#include "authoring/MapDataStations.h"
#include "platform/scene/VectorMath.h"

#include <algorithm>

namespace brigade
{

void MapDataDtmBoxCollider::OnValidate()
{
    // Only a box beside a station is held to the minimum: {0.2, 1, 3} becomes {0.6, 1, 3}.
    if (GetComponent<MapDataStation>())
        size = {std::max(size.x, MinValue), std::max(size.y, MinValue), std::max(size.z, MinValue)};
}

void MapDataDtmBoxCollider::OnDrawGizmosSelected(Gizmos& gizmos)
{
    gizmos.DrawWireCube(GetTransform(), center, size);
}

void MapDataDtmPlaneCollider::GenerateMesh()
{
    const auto fromCenter = [&](Vector3 offset) { return GetTransform().TransformPoint(center + offset); };
    // The size holds half extents and its y runs along Z, so the default {5, 5} spans 10 by 10
    // units before scaling.
    leftUp = fromCenter({-size.x, 0, size.y});
    leftDown = fromCenter({-size.x, 0, -size.y});
    rightUp = fromCenter({size.x, 0, size.y});
    rightDown = fromCenter({size.x, 0, -size.y});
    normalPoint = fromCenter({0, 2, 0});

    mesh.vertices = {leftUp, leftDown, rightUp, rightDown, fromCenter({})};
    // Each triple ends in vertex 4, the centre. The indices depend on the order of the vertices
    // above, so change both together.
    mesh.triangles = {0, 1, 4, 1, 3, 4, 3, 2, 4, 2, 0, 4};
    mesh.normals.assign(mesh.vertices.size(), GetTransform().Rotation() * Vector3{0, -1, 0});
}

void MapDataDtmPlaneCollider::OnDrawGizmosSelected(Gizmos& gizmos)
{
    // Rebuilt on each draw, so the outline follows the object and vertices.back() below is certain
    // to exist.
    GenerateMesh();
    gizmos.DrawWireMesh(mesh.vertices, mesh.triangles);
    gizmos.DrawLine(mesh.vertices.back(), normalPoint);
}

FP MapDataDtmSphereCollider::GetWorldRadius() const
{
    // Scale {1, -3, 2} with radius 2 gives 6, as signs are dropped.
    return FP::FromFloat(GetMaxElement(GetTransform().LossyScale()) * radius);
}

float MapDataDtmSphereCollider::GetMaxElement(Vector3 vector)
{
    return std::max({std::abs(vector.x), std::abs(vector.y), std::abs(vector.z)});
}

void MapDataDtmSphereCollider::OnDrawGizmosSelected(Gizmos& gizmos)
{
    gizmos.DrawWireSphere(GetTransform().Position(), GetWorldRadius().AsFloat());
}

} // namespace brigade

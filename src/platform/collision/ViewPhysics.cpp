/*
 * Tests a ray against each present collider on the wanted layers and keeps the closest hit.
 */
#include "platform/collision/ViewPhysics.h"

namespace brigade
{

std::optional<ColliderHit> ViewPhysics::Raycast(const Ray& ray, float maxDistance, LayerMask layers)
{
    std::optional<ColliderHit> nearest;
    for (Collider* const collider : Collider::All())
    {
        if (!collider->IsPresent() || !(layers & Layers::MaskOf(collider->Object().Layer())))
            continue;
        if (const auto distance = collider->WorldShape().Intersect(ray); distance && *distance <= maxDistance)
        {
            // The limit shrinks to each hit, so a later collider replaces it only when it is as
            // near or nearer.
            maxDistance = *distance;
            nearest = {collider, ray.GetPoint(*distance), *distance};
        }
    }
    return nearest;
}

} // namespace brigade

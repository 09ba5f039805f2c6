#pragma once

#include "platform/collision/Collider.h"
#include "platform/scene/Layers.h"
#include "platform/scene/Ray.h"

#include <limits>
#include <optional>

namespace brigade
{

/// Where a ray meets a collider.
struct ColliderHit
{
    Handle<Collider> collider;
    Vector3 point;
    float distance = 0;
};

/// Questions to the colliders of the scene.
class ViewPhysics
{
public:
    /// Every layer but "Untouchable".
    static constexpr LayerMask DefaultRaycastLayers = ~Layers::MaskOf(Layers::Untouchable);

    /// The first collider on those layers that the ray enters, triggers included.
    static std::optional<ColliderHit> Raycast(const Ray& ray,
                                              float maxDistance = std::numeric_limits<float>::infinity(),
                                              LayerMask layers = DefaultRaycastLayers);
};

} // namespace brigade

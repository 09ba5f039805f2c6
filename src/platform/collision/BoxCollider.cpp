/*
 * Gives the box as a shape in the world, with its centre, its rotation and half its scaled size.
 */
#include "platform/collision/BoxCollider.h"

#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

#include <cmath>

namespace brigade
{

ColliderShape BoxCollider::WorldShape() const
{
    const Transform& transform = GetTransform();
    const Vector3 half = Scale(size, transform.LossyScale()) * 0.5f;
    // A negative scale would make the half extents negative: size 2 at scale -3 gives -3, which
    // becomes 3.
    return {
        transform.TransformPoint(center), transform.Rotation(), {std::abs(half.x), std::abs(half.y), std::abs(half.z)}};
}

void BoxCollider::Describe(Fields& fields)
{
    Collider::Describe(fields);
    fields("size", size);
}

} // namespace brigade

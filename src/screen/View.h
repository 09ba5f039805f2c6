#pragma once

#include "platform/scene/Affine.h"

namespace brigade
{

class Camera;
class Light;
class Mesh;

/// The volume that a pass sees: a camera's frustum, or a box.
struct View
{
    Affine placement; ///< without scale; it looks along its +Z
    bool isOrthographic = true;
    Vector2 halfSize; ///< at a distance of 1, unless it is orthographic
    float nearest = 0;
    float farthest = 1;
    int cullingMask = -1;

    static View Of(const Camera& camera);

    /// The box in which a light casts shadows.
    static View Of(const Light& light);

    /// A box that looks down on a mesh by so many degrees, and which the mesh fills.
    static View Around(const Mesh& mesh, float pitch);

    /// A point of the world as it is seen from here.
    Vector3 Seen(Vector3 point) const;

    bool SeesLayer(int layer) const { return (static_cast<unsigned>(cullingMask) >> (layer & 31) & 1) != 0; }

    /// False only when the sphere is certainly outside.
    bool Touches(Vector3 centre, float radius) const;

    /// Whether a unit of length is small there: no more than a ninth of the picture's height.
    bool IsFar(Vector3 point) const;

    /// From the world to clip space.
    Matrix4x4 ViewProjection() const;

    bool operator==(const View&) const = default;
};

} // namespace brigade

/*
 * Builds the volume that a pass sees from a camera, a light or a mesh, then culls against it and
 * projects through it. Seen gives a world point along the view's own axes, and the culling and
 * distance tests rest on it. ViewProjection folds the same change of axes into its matrix.
 */
#include "screen/View.h"

#include "platform/render/Camera.h"
#include "platform/render/Light.h"
#include "platform/render/Mesh.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace brigade
{

View View::Of(const Camera& camera)
{
    const Transform& transform = camera.GetTransform();
    return {Affine::Of(transform.Position(), transform.Rotation()),
            camera.isOrthographic,
            camera.HalfSize(1),
            camera.nearClipPlane,
            camera.farClipPlane,
            camera.cullingMask};
}

View View::Of(const Light& light)
{
    const Transform& transform = light.GetTransform();
    const Vector3 half = light.shadowSize * 0.5f;
    // The light sits in the middle of its box, so the near plane is at a negative distance, behind
    // it.
    return {Affine::Of(transform.Position(), transform.Rotation()), true, {half.x, half.y}, -half.z, half.z};
}

View View::Around(const Mesh& mesh, float pitch)
{
    View view;
    view.placement = Affine::Of({}, FromEuler({pitch, 0, 0}));
    constexpr float Far = std::numeric_limits<float>::max();
    Vector3 low{Far, Far, Far};
    Vector3 high = low * -1;
    for (const Vertex& vertex : mesh.Vertices())
    {
        // The origin is still zero here, so this only rotates; Point below turns the middle back
        // into world space.
        const Vector3 at = view.Seen(vertex.position);
        low = {std::min(low.x, at.x), std::min(low.y, at.y), std::min(low.z, at.z)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y), std::max(high.z, at.z)};
    }

    constexpr float Margin = 1.06f;
    const float half = std::max(high.x - low.x, high.y - low.y) / 2 * Margin;
    view.placement.origin = view.placement.Point({(low.x + high.x) / 2, (low.y + high.y) / 2, low.z - 1});
    view.halfSize = {half, half};
    // Leaves one unit of room behind the mesh, as low.z - 1 does in front.
    view.farthest = high.z - low.z + 2;
    return view;
}

Vector3 View::Seen(Vector3 point) const
{
    const Vector3 way = point - placement.origin;
    return {Dot(way, placement.x), Dot(way, placement.y), Dot(way, placement.z)};
}

bool View::Touches(Vector3 centre, float radius) const
{
    const Vector3 seen = Seen(centre);
    // A frustum is measured at the sphere's farthest depth, where it is widest, so some spheres
    // just outside a slanted side still pass.
    const Vector2 half = isOrthographic ? halfSize : halfSize * (seen.z + radius);
    return seen.z + radius >= nearest && seen.z - radius <= farthest && std::abs(seen.x) - radius <= half.x &&
           std::abs(seen.y) - radius <= half.y;
}

bool View::IsFar(Vector3 point) const
{
    constexpr float Small = 4.5f;
    // At the limit the picture is 2 * 4.5 = 9 units high.
    return halfSize.y * (isOrthographic ? 1 : Seen(point).z) >= Small;
}

Matrix4x4 View::ViewProjection() const
{
    const auto row = [this](Vector3 axis, float factor, float offset)
    {
        const Vector3 scaled = axis * factor;
        return std::array{scaled.x, scaled.y, scaled.z, offset - Dot(scaled, placement.origin)};
    };
    const float range = farthest - nearest;

    Matrix4x4 matrix;
    matrix.m[0] = row(placement.x, 1 / halfSize.x, 0);
    matrix.m[1] = row(placement.y, 1 / halfSize.y, 0);
    // Depth runs from -1 at the near plane to 1 at the far one, in perspective after division by
    // w: planes at 1 and 3 give 2z - 3, hence -1 / 1 and 3 / 3.
    matrix.m[2] = isOrthographic ? row(placement.z, 2 / range, -(farthest + nearest) / range)
                                 : row(placement.z, (farthest + nearest) / range, -2 * farthest * nearest / range);
    matrix.m[3] = isOrthographic ? row({}, 0, 1) : row(placement.z, 1, 0);
    return matrix;
}

} // namespace brigade

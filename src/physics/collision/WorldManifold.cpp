/*
 * Turns a contact kept in the shapes' local frames into a world normal, points and separations.
 * Circles take the normal from the line between their centres; the face cases take it from the
 * reference shape and measure the other shape's points against that face. The radii enter only
 * after the distance without them is known.
 */
#include "physics/collision/WorldManifold.h"

#include "physics/common/MathExtensions.h"

namespace brigade::physics
{

void WorldManifold::Initialize(const Manifold& manifold, const Transform& transformA, FP radiusA,
                               const Transform& transformB, FP radiusB)
{
    *this = {};
    if (manifold.PointCount == 0)
        return;

    if (manifold.Type == ManifoldType::Circles)
    {
        const FPVector2 centerA = transformA.ToWorld(manifold.LocalPoint);
        const FPVector2 centerB = transformB.ToWorld(manifold.Points[0].LocalPoint);
        FPVector2 normal = centerB - centerA;
        const FP distance = NormalizeEx(normal);
        // Coinciding centres give no direction, so the X axis stands in and the separation becomes
        // minus both radii.
        Normal = distance == 0 ? FPVector2::UnitX : normal;
        Points[0] = FP::Half * (centerA + radiusA * Normal + centerB - radiusB * Normal);
        Separations[0] = distance - radiusA - radiusB;
        return;
    }

    // Each point lies on one shape; the other surface is right below it, across the reference face.
    const bool isFaceA = manifold.Type == ManifoldType::FaceA;
    const Transform& reference = isFaceA ? transformA : transformB;
    const Transform& incident = isFaceA ? transformB : transformA;
    const FP referenceRadius = isFaceA ? radiusA : radiusB;
    const FP incidentRadius = isFaceA ? radiusB : radiusA;
    const FPVector2 normal = reference.Rotation.Rotate(manifold.LocalNormal);
    const FPVector2 face = reference.ToWorld(manifold.LocalPoint);
    for (int i = 0; i < manifold.PointCount; ++i)
    {
        const FPVector2 point = incident.ToWorld(manifold.Points[i].LocalPoint);
        const FP distance = (point - face) * normal;
        Separations[i] = distance - referenceRadius - incidentRadius;
        // With distance 3 and both radii 1, the surfaces lie at heights 1 and 2 above the face, so
        // the point moves by -1.5 to 1.5.
        Points[i] = point + FP::Half * (referenceRadius - distance - incidentRadius) * normal;
    }
    // The loop needs the normal that points away from the reference face, so only the result is
    // turned to run from A to B.
    Normal = isFaceA ? normal : -normal;
}

} // namespace brigade::physics

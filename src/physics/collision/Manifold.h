#pragma once

#include "fixedpoint/FPVector2.h"
#include "physics/common/FixedArray.h"
#include "physics/common/PhysicsSettings.h"

#include <cstdint>

namespace brigade::physics
{

enum class FeatureType : uint8_t
{
    Vertex,
    Face
};

/// The features of both shapes that make a contact point. Equal ids match points across steps for warm starting.
struct ContactId
{
    uint8_t IndexA = 0, IndexB = 0;
    FeatureType TypeA = FeatureType::Vertex, TypeB = FeatureType::Vertex;

    constexpr bool operator==(const ContactId&) const = default;
    /// The same point seen from the other shape.
    constexpr ContactId Flipped() const { return {IndexB, IndexA, TypeB, TypeA}; }
};

struct ManifoldPoint
{
    FPVector2 LocalPoint; ///< in the frame of the incident shape
    FP NormalImpulse, TangentImpulse;
    ContactId Id;
};

/// What gives the reference of a manifold: two centres, a face of shape A or a face of shape B.
enum class ManifoldType : uint8_t
{
    Circles,
    FaceA,
    FaceB
};

/// The contact points of two shapes, in local frames, so that they stay valid during position correction.
struct Manifold
{
    FixedArray<ManifoldPoint, PhysicsSettings::MaxManifoldPoints> Points;
    FPVector2 LocalNormal; ///< of the reference face
    FPVector2 LocalPoint;  ///< the middle of the reference face, or the centre of circle A
    ManifoldType Type = ManifoldType::Circles;
    int PointCount = 0;
};

/// A vertex of the incident face while it is clipped.
struct ClipVertex
{
    FPVector2 Vector;
    ContactId Id;
};

/// What became of a contact point from one manifold to the next.
enum class PointState : uint8_t
{
    NullState,
    AddState,
    PersistState,
    RemoveState
};

} // namespace brigade::physics

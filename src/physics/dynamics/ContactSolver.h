#pragma once

#include "physics/common/Matrix2x2.h"
#include "physics/common/Transform.h"
#include "physics/common/WorkList.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/SolverData.h"

#include <span>

namespace brigade::physics
{

class Body;
class Contact;

/// The sequential-impulse solver of an island's contacts: first the velocity constraints, then the remaining
/// penetration.
class ContactSolver
{
public:
    /// Builds the constraints, with the accumulated impulses of the previous step.
    void Initialize(const SolverData& data, std::span<Contact* const> contacts, std::span<Body* const> bodies);
    /// Warm start: applies those impulses again, since most contacts persist.
    void WarmStart();
    /// One velocity iteration.
    void SolveVelocityConstraints();
    /// Stores the accumulated impulses in the manifolds, for the next warm start.
    void StoreImpulses() const;
    ContactImpulse GetContactImpulse(size_t contact) const;

    /// One position iteration; returns whether the penetration is within tolerance.
    bool SolvePositionConstraints();
    /// The same for a time-of-impact sub-step, which moves only the two colliding bodies.
    bool SolveTOIPositionConstraints(int toiIndexA, int toiIndexB);

private:
    /// A body as the solver sees it.
    struct SolverBody
    {
        int index = 0;
        FP invMass, invInertia;
    };

    /// One constraint row: the normal or the tangent of a contact point.
    struct Row
    {
        FP angularA, angularB; ///< the Jacobian's angular terms: arm x direction
        FP effectiveMass;
        FP impulse; ///< accumulated
    };

    struct Point
    {
        Row normal, tangent;
        FP velocityBias; ///< the separating speed that restitution asks for
    };

    struct Constraint
    {
        Contact* contact = nullptr;
        SolverBody bodyA, bodyB;
        FPVector2 normal;       ///< from A to B
        FP radius;              ///< the sum of both skin radii
        Matrix2x2 k, blockMass; ///< the block solver's matrix, and its inverse
        int pointCount = 0;
        bool hasRotation = false; ///< false for most pairs of a kitchen, which skips the angular terms
        FixedArray<Point, PhysicsSettings::MaxManifoldPoints> points;
    };

    void AddPoints(Constraint& constraint) const;
    Row MakeRow(const Constraint& constraint, FPVector2 direction, FPVector2 armA, FPVector2 armB, FP impulse) const;
    FP RelativeVelocity(const Constraint& constraint, const Row& row, FPVector2 direction) const;
    void ApplyImpulse(const Constraint& constraint, const Row& row, FPVector2 direction, FP impulse) const;
    /// Applies the difference to a new accumulated impulse.
    void SetAccumulatedImpulse(const Constraint& constraint, Row& row, FPVector2 direction, FP impulse) const;
    void SolveFriction(Constraint& constraint) const;
    void SolveBlock(Constraint& constraint) const;

    /// Corrects the penetration of one contact; returns the smallest separation found.
    FP SolvePosition(const Constraint& constraint, const SolverBody& a, const SolverBody& b, FP correction);
    Transform& BodyTransform(int index);

    SolverData mData;
    WorkList<Constraint> mConstraints;
    WorkList<Transform> mTransforms; ///< of the bodies, during the position iterations
    WorkList<FPVector2> mLocalCenters;
};

} // namespace brigade::physics

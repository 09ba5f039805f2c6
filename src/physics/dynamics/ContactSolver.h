#pragma once

#include "physics/common/Matrix2x2.h"
#include "physics/common/Transform.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/SolverData.h"

#include <span>
#include <vector>

namespace brigade::physics
{

class Body;
class Contact;

/// Pushes the touching bodies of an island apart: first their velocities, then what is left of their overlap.
class ContactSolver
{
public:
    /// Takes over the contacts, with the impulses of the step before.
    void Initialize(const SolverData& data, std::span<Contact* const> contacts, std::span<Body* const> bodies);
    /// Applies these impulses again: most contacts last, and push as they did.
    void WarmStart();
    /// One round over all contacts.
    void SolveVelocityConstraints();
    /// Hands the impulses to the contacts, for the next step.
    void StoreImpulses() const;
    ContactImpulse GetImpulse(size_t contact) const;

    /// One round over all contacts; returns whether the bodies overlap hardly more than they may.
    bool SolvePositionConstraints();
    /// The same for a sub-step, which moves nothing but the two bodies that came into touch.
    bool SolveTOIPositionConstraints(int toiIndexA, int toiIndexB);

private:
    /// A body as the solver sees it.
    struct Side
    {
        int Index = 0;
        FP InvMass, InvInertia;
    };

    /// One direction in which a point pushes.
    struct Row
    {
        FP TurnA, TurnB; ///< how far a push turns each body: arm x direction
        FP Mass;         ///< what a push has to move
        FP Impulse;
    };

    struct Point
    {
        Row Normal, Tangent;
        FP Bounce; ///< the speed at which the bodies are to part
    };

    struct Constraint
    {
        physics::Contact* Contact = nullptr;
        Side A, B;
        FPVector2 Normal;       ///< from A to B
        FP Radius;              ///< of both skins
        Matrix2x2 K, BlockMass; ///< of two points together, and its inverse
        int PointCount = 0;
        bool Turns = false; ///< whether any of this turns: most bodies of a kitchen cannot
        FixedArray<Point, PhysicsSettings::MaxManifoldPoints> Points;
    };

    void AddPoints(Constraint& constraint) const;
    Row MakeRow(const Constraint& constraint, FPVector2 direction, FPVector2 armA, FPVector2 armB, FP impulse) const;
    FP Speed(const Constraint& constraint, const Row& row, FPVector2 direction) const;
    void Push(const Constraint& constraint, const Row& row, FPVector2 direction, FP impulse) const;
    /// Brings the total impulse of a row to a new value.
    void PushTo(const Constraint& constraint, Row& row, FPVector2 direction, FP impulse) const;
    void SolveFriction(Constraint& constraint) const;
    void SolveBlock(Constraint& constraint) const;

    /// Moves the bodies of one contact apart; returns the smallest separation met.
    FP SolvePosition(const Constraint& constraint, const Side& a, const Side& b, FP correction);
    Transform& Frame(int index);

    SolverData mData;
    std::vector<Constraint> mConstraints;
    std::vector<Transform> mFrames; ///< where the bodies are while their positions are solved
    std::vector<FPVector2> mLocalCenters;
};

} // namespace brigade::physics

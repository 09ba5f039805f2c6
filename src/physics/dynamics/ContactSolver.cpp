/*
 * Solves an island's contacts in two phases that share the constraints built by Initialize. The
 * velocity phase runs WarmStart once and then repeated SolveVelocityConstraints passes, in which
 * each contact changes the velocities that the next one reads. StoreImpulses then hands the
 * accumulated impulses to the manifolds, where a later Initialize reads them. The position phase
 * rebuilds normals and overlaps from the current positions, as each correction moves them. Bodies
 * are known by island index throughout, so the body list must have the same order as the positions
 * and velocities.
 */
#include "physics/dynamics/ContactSolver.h"

#include "physics/common/MathExtensions.h"
#include "physics/dynamics/Body.h"
#include "physics/dynamics/Contact.h"

namespace brigade::physics
{

namespace
{

/// Above this the block matrix is ill-conditioned, and only one of the two points is solved.
constexpr int maxConditionNumber = 1000;

/// The normal and the separation at one contact point.
struct PositionSolverManifold
{
    FPVector2 normal; ///< from A to B
    FPVector2 point;
    FP separation;

    // Separation is measured between the skins: cores 0.01 apart with a radius sum of 0.02 give
    // -0.01, an overlap.
    PositionSolverManifold(const Manifold& manifold, int index, const Transform& a, const Transform& b, FP radius)
    {
        const FPVector2 localPoint = manifold.Points[index].LocalPoint;
        switch (manifold.Type)
        {
        case ManifoldType::Circles:
        {
            const FPVector2 centerA = a.ToWorld(manifold.LocalPoint);
            const FPVector2 centerB = b.ToWorld(localPoint);
            normal = centerB - centerA;
            point = FP::Half * (centerA + centerB);
            // Nothing has to be done for circles that hardly overlap, so their exact distance is not needed.
            const FP near = radius - PhysicsSettings::LinearSlop;
            if (normal.LengthSquared() >= near * near)
                break;
            const FP distance = NormalizeEx(normal);
            // Coinciding centres give no direction to push in, so an arbitrary unit vector has to
            // serve.
            if (distance == 0)
                normal = FPVector2::UnitX;
            separation = distance - radius;
            break;
        }
        case ManifoldType::FaceA:
            normal = a.Rotation.Rotate(manifold.LocalNormal);
            point = b.ToWorld(localPoint);
            separation = (point - a.ToWorld(manifold.LocalPoint)) * normal - radius;
            break;
        case ManifoldType::FaceB:
            // B owns the reference face, so the separation is taken along B's outward normal. The
            // flip must come last: done earlier, it would reverse the sign of the distance.
            normal = b.Rotation.Rotate(manifold.LocalNormal);
            point = a.ToWorld(localPoint);
            separation = (point - b.ToWorld(manifold.LocalPoint)) * normal - radius;
            normal = -normal;
            break;
        }
    }
};

} // namespace

void ContactSolver::Initialize(const SolverData& data, std::span<Contact* const> contacts,
                               std::span<Body* const> bodies)
{
    mConstraints.clear();
    // The constraint list is already empty here, so the later passes do nothing, and the remaining
    // state may stay stale.
    if (contacts.empty())
        return;

    mData = data;
    mTransforms.clear();
    mLocalCenters.clear();
    for (const Body* body : bodies)
    {
        mTransforms.push_back(body->GetTransform());
        mLocalCenters.push_back(body->GetLocalCenter());
    }

    for (Contact* contact : contacts)
    {
        const auto solverBody = [](const Fixture& fixture)
        {
            const Body& body = fixture.GetBody();
            return SolverBody{body.mIslandIndex, body.mInvMass, body.mInvInertia};
        };
        Constraint& constraint = mConstraints.emplace_back();
        constraint.contact = contact;
        constraint.bodyA = solverBody(contact->FixtureA());
        constraint.bodyB = solverBody(contact->FixtureB());
        constraint.radius = contact->FixtureA().GetShape().Radius + contact->FixtureB().GetShape().Radius;
        // Spin counts even with zero inverse inertia, because a body that impulses cannot turn
        // still moves its contact points.
        constraint.hasRotation = constraint.bodyA.invInertia != 0 || constraint.bodyB.invInertia != 0 ||
                                 mData.Velocities[constraint.bodyA.index].W != 0 ||
                                 mData.Velocities[constraint.bodyB.index].W != 0;
        AddPoints(constraint);
    }
}

void ContactSolver::AddPoints(Constraint& constraint) const
{
    const Contact& contact = *constraint.contact;
    const Manifold& manifold = contact.GetManifold();
    const WorldManifold world = contact.GetWorldManifold();
    constraint.normal = world.Normal;
    constraint.pointCount = manifold.PointCount;
    const FPVector2 tangent = ClockwiseNormal(world.Normal);
    for (int i = 0; i < manifold.PointCount; ++i)
    {
        const ManifoldPoint& old = manifold.Points[i];
        const FPVector2 armA = world.Points[i] - mData.Positions[constraint.bodyA.index].Center;
        const FPVector2 armB = world.Points[i] - mData.Positions[constraint.bodyB.index].Center;
        Point& point = constraint.points[i];
        point.normal = MakeRow(constraint, world.Normal, armA, armB, old.NormalImpulse);
        if (contact.Friction != 0)
            point.tangent = MakeRow(constraint, tangent, armA, armB, old.TangentImpulse);

        // Measured before WarmStart changes the velocities, so that the bounce follows the real
        // approach speed. If -4 is beyond the threshold, a restitution of 0.5 gives a bias of 2;
        // slower approaches get no bounce and can come to rest.
        const FP speed = RelativeVelocity(constraint, point.normal, world.Normal);
        if (speed < -PhysicsSettings::VelocityThreshold)
            point.velocityBias = -(contact.Restitution * speed);
    }

    if (constraint.pointCount < 2)
        return;
    const Row& row1 = constraint.points[0].normal;
    const Row& row2 = constraint.points[1].normal;
    // The change in normal speed at one point for a unit impulse at the other. It is symmetric, so
    // one k12 serves both off-diagonal entries.
    const auto inverseMass = [&](const Row& to, const Row& from)
    {
        return constraint.bodyA.invMass + constraint.bodyB.invMass +
               constraint.bodyA.invInertia * to.angularA * from.angularA +
               constraint.bodyB.invInertia * to.angularB * from.angularB;
    };
    const FP k11 = inverseMass(row1, row1);
    const FP k22 = inverseMass(row2, row2);
    const FP k12 = inverseMass(row1, row2);
    // The bracket is the determinant, which nears zero when both points resist alike. With k11 =
    // k22 = 2, a k12 of 1 passes as 4 < 3000, while a k12 of 2 gives 4 < 0 and drops the second
    // point. If both inverse inertias are zero, all three entries are equal, so such pairs use one
    // point.
    if (k11 * k11 < maxConditionNumber * (k11 * k22 - k12 * k12))
    {
        constraint.k = {{k11, k12}, {k12, k22}};
        constraint.blockMass = constraint.k.Inverse();
    }
    else
        constraint.pointCount = 1;
}

ContactSolver::Row ContactSolver::MakeRow(const Constraint& constraint, FPVector2 direction, FPVector2 armA,
                                          FPVector2 armB, FP impulse) const
{
    Row row;
    FP inverseMass = constraint.bodyA.invMass + constraint.bodyB.invMass;
    if (constraint.hasRotation)
    {
        row.angularA = armA.Cross(direction);
        row.angularB = armB.Cross(direction);
        inverseMass += constraint.bodyA.invInertia * row.angularA * row.angularA +
                       constraint.bodyB.invInertia * row.angularB * row.angularB;
    }
    // Two immovable bodies have an inverse mass of zero; a zero effective mass then yields no
    // impulse instead of a division by zero.
    row.effectiveMass = inverseMass > 0 ? 1 / inverseMass : FP::Zero;
    row.impulse = mData.Step.WarmStarting ? mData.Step.DtRatio * impulse : FP::Zero;
    return row;
}

// Positive means that B moves away from A along the direction. The speed that a spin gives a
// contact point along it equals W times arm x direction, so the arms need not be kept.
FP ContactSolver::RelativeVelocity(const Constraint& constraint, const Row& row, FPVector2 direction) const
{
    const Velocity& a = mData.Velocities[constraint.bodyA.index];
    const Velocity& b = mData.Velocities[constraint.bodyB.index];
    const FP speed = (b.V - a.V) * direction;
    return constraint.hasRotation ? speed + b.W * row.angularB - a.W * row.angularA : speed;
}

// Opposite pushes keep the total momentum. The direction must be the one the row was built with,
// or its angular terms do not fit. Though const, the method changes the velocities that mData
// refers to.
void ContactSolver::ApplyImpulse(const Constraint& constraint, const Row& row, FPVector2 direction, FP impulse) const
{
    Velocity& a = mData.Velocities[constraint.bodyA.index];
    Velocity& b = mData.Velocities[constraint.bodyB.index];
    const FPVector2 push = impulse * direction;
    a.V -= constraint.bodyA.invMass * push;
    b.V += constraint.bodyB.invMass * push;
    if (constraint.hasRotation)
    {
        a.W -= constraint.bodyA.invInertia * (row.angularA * impulse);
        b.W += constraint.bodyB.invInertia * (row.angularB * impulse);
    }
}

// Callers clamp the total, not the change, so a later iteration can take back what an earlier one
// gave too much: going from 5 to 3 applies -2.
void ContactSolver::SetAccumulatedImpulse(const Constraint& constraint, Row& row, FPVector2 direction, FP impulse) const
{
    const FP change = impulse - row.impulse;
    if (change == 0)
        return;
    row.impulse = impulse;
    ApplyImpulse(constraint, row, direction, change);
}

// Must run once, after Initialize and before the velocity iterations: the rows already count these
// impulses as applied, and the iterations only apply differences to them.
void ContactSolver::WarmStart()
{
    for (const Constraint& constraint : mConstraints)
    {
        const FPVector2 tangent = ClockwiseNormal(constraint.normal);
        for (int i = 0; i < constraint.pointCount; ++i)
        {
            const Point& point = constraint.points[i];
            ApplyImpulse(constraint, point.normal, constraint.normal, point.normal.impulse);
            if (point.tangent.impulse != 0)
                ApplyImpulse(constraint, point.tangent, tangent, point.tangent.impulse);
        }
    }
}

void ContactSolver::SolveVelocityConstraints()
{
    for (Constraint& constraint : mConstraints)
    {
        // Friction first: non-penetration matters more, so it gets the last word.
        if (constraint.contact->Friction != 0)
            SolveFriction(constraint);
        if (constraint.pointCount == 2)
        {
            SolveBlock(constraint);
            continue;
        }
        Point& point = constraint.points[0];
        const FP speed = RelativeVelocity(constraint, point.normal, constraint.normal);
        // Aims at the bias speed without letting the contact pull. With a total of 2, an effective
        // mass of 1, no bias and a separating speed of 3, the result is -1, which becomes 0, so
        // the whole push of 2 is taken back.
        const FP impulse = point.normal.impulse - point.normal.effectiveMass * (speed - point.velocityBias);
        SetAccumulatedImpulse(constraint, point.normal, constraint.normal, FPMath::Max(impulse, 0));
    }
}

void ContactSolver::SolveFriction(Constraint& constraint) const
{
    const FPVector2 tangent = ClockwiseNormal(constraint.normal);
    for (int i = 0; i < constraint.pointCount; ++i)
    {
        Point& point = constraint.points[i];
        const FP speed = RelativeVelocity(constraint, point.tangent, tangent) - constraint.contact->TangentSpeed;
        // Friction is limited by the normal impulse found so far: with a friction of 0.5 and a
        // normal impulse of 4, the total stays within -2 and 2.
        const FP maxFriction = constraint.contact->Friction * point.normal.impulse;
        const FP impulse = point.tangent.impulse - point.tangent.effectiveMass * speed;
        SetAccumulatedImpulse(constraint, point.tangent, tangent, FPMath::Clamp(impulse, -maxFriction, maxFriction));
    }
}

void ContactSolver::SolveBlock(Constraint& constraint) const
{
    // The block solver: a two-point linear complementarity problem, solved by trying its four cases. Each point either
    // has an impulse and no relative velocity, or no impulse and does not approach.
    Row& row1 = constraint.points[0].normal;
    Row& row2 = constraint.points[1].normal;
    const Matrix2x2& k = constraint.k;

    // The relative velocities without the accumulated impulses.
    const FPVector2 speeds(RelativeVelocity(constraint, row1, constraint.normal) - constraint.points[0].velocityBias,
                           RelativeVelocity(constraint, row2, constraint.normal) - constraint.points[1].velocityBias);
    const FPVector2 free = speeds - k * FPVector2(row1.impulse, row2.impulse);

    // First case: both points push. With k = {{2, 1}, {1, 2}}, a free of (-3, -3) gives (1, 1). A
    // free of (-4, 1) gives (3, -2), but a contact cannot pull, so point 1 is tried alone: 4 / 2 =
    // 2 leaves point 2 separating at 1 * 2 + 1 = 3, and (2, 0) is taken. If no case holds, the old
    // impulses stay.
    FPVector2 impulses = -(constraint.blockMass * free);
    if (impulses.X < 0 || impulses.Y < 0)
    {
        const FP alone1 = -(row1.effectiveMass * free.X);
        const FP alone2 = -(row2.effectiveMass * free.Y);
        if (alone1 >= 0 && k.Ex.Y * alone1 + free.Y >= 0)
            impulses = {alone1, 0};
        else if (alone2 >= 0 && k.Ey.X * alone2 + free.X >= 0)
            impulses = {0, alone2};
        else if (free.X >= 0 && free.Y >= 0)
            impulses = {};
        else
            return;
    }
    SetAccumulatedImpulse(constraint, row1, constraint.normal, impulses.X);
    SetAccumulatedImpulse(constraint, row2, constraint.normal, impulses.Y);
}

void ContactSolver::StoreImpulses() const
{
    for (const Constraint& constraint : mConstraints)
        for (int i = 0; i < constraint.pointCount; ++i)
        {
            ManifoldPoint& point = constraint.contact->mManifold.Points[i];
            point.NormalImpulse = constraint.points[i].normal.impulse;
            point.TangentImpulse = constraint.points[i].tangent.impulse;
        }
}

// The index is the contact's place in the span given to Initialize. Count is 1 for a two-point
// manifold whose second point was dropped.
ContactImpulse ContactSolver::GetContactImpulse(size_t contact) const
{
    const Constraint& constraint = mConstraints[contact];
    ContactImpulse impulse;
    impulse.Count = constraint.pointCount;
    for (int i = 0; i < constraint.pointCount; ++i)
    {
        impulse.NormalImpulses[i] = constraint.points[i].normal.impulse;
        impulse.TangentImpulses[i] = constraint.points[i].tangent.impulse;
    }
    return impulse;
}

bool ContactSolver::SolvePositionConstraints()
{
    FP smallest = 0;
    for (const Constraint& constraint : mConstraints)
        smallest = FPMath::Min(
            smallest, SolvePosition(constraint, constraint.bodyA, constraint.bodyB, PhysicsSettings::Baumgarte));
    // The correction leaves one slop of overlap, so a tolerance of zero could not be relied on.
    // Each separation was measured before its own correction, so the result can lag behind the
    // positions.
    return smallest >= -3 * PhysicsSettings::LinearSlop;
}

bool ContactSolver::SolveTOIPositionConstraints(int toiIndexA, int toiIndexB)
{
    // Other bodies get zero inverse masses and act as fixed obstacles, though their overlaps still
    // count in the result.
    const auto held = [=](const SolverBody& solverBody)
    {
        return solverBody.index == toiIndexA || solverBody.index == toiIndexB ? solverBody
                                                                              : SolverBody{solverBody.index, 0, 0};
    };
    FP smallest = 0;
    for (const Constraint& constraint : mConstraints)
        smallest = FPMath::Min(smallest, SolvePosition(constraint, held(constraint.bodyA), held(constraint.bodyB),
                                                       PhysicsSettings::ToiBaugarte));
    // The same as a limit of -1.5 slops, half the tolerance of the regular pass.
    return 2 * smallest >= -3 * PhysicsSettings::LinearSlop;
}

FP ContactSolver::SolvePosition(const Constraint& constraint, const SolverBody& a, const SolverBody& b, FP correction)
{
    Position& positionA = mData.Positions[a.index];
    Position& positionB = mData.Positions[b.index];
    const Manifold& manifold = constraint.contact->GetManifold();
    FP smallest = 0;
    // The manifold's count is used, not the constraint's, so a point that the velocity solver
    // dropped is still corrected. The transforms are rebuilt for each point, because the previous
    // correction may have moved the bodies.
    for (int i = 0; i < manifold.PointCount; ++i)
    {
        const PositionSolverManifold overlap(manifold, i, BodyTransform(a.index), BodyTransform(b.index),
                                             constraint.radius);
        smallest = FPMath::Min(smallest, overlap.separation);
        // The slop stays, or resting contacts would jitter.
        const FP excess = correction * (overlap.separation + PhysicsSettings::LinearSlop);
        if (excess >= 0)
            continue;

        const FP angularA = (overlap.point - positionA.Center).Cross(overlap.normal);
        const FP angularB = (overlap.point - positionB.Center).Cross(overlap.normal);
        const FP inverseMass =
            a.invMass + b.invMass + a.invInertia * angularA * angularA + b.invInertia * angularB * angularB;
        if (inverseMass <= 0)
            continue;
        // With a correction factor of 0.2, a separation of -6 slops gives an excess of -1 slop,
        // and the bodies part by that much. The cap spreads a deep overlap over several passes.
        const FP impulse = -FPMath::Max(excess, -PhysicsSettings::MaxLinearCorrection) / inverseMass;
        const FPVector2 push = impulse * overlap.normal;
        positionA.Center -= a.invMass * push;
        positionA.Angle -= a.invInertia * (angularA * impulse);
        positionB.Center += b.invMass * push;
        positionB.Angle += b.invInertia * (angularB * impulse);
    }
    return smallest;
}

// Positions hold the centre of mass, while shapes are placed relative to the body's origin. At
// angle 0, a centre of (3, 2) and a local centre of (1, 0) put the origin at (2, 2). The rotation
// must be set first, since the offset turns with the body.
Transform& ContactSolver::BodyTransform(int index)
{
    Transform& transform = mTransforms[index];
    const Position& position = mData.Positions[index];
    transform.Rotation.Set(position.Angle);
    transform.Position = position.Center - transform.Rotation.Rotate(mLocalCenters[index]);
    return transform;
}

} // namespace brigade::physics

#include "physics/dynamics/ContactSolver.h"

#include "physics/common/MathExtensions.h"
#include "physics/dynamics/Body.h"
#include "physics/dynamics/Contact.h"

namespace brigade::physics
{

namespace
{

/// Two points that answer to each other's push more alike than this are solved as one.
constexpr int maxConditionNumber = 1000;

/// How deep two shapes overlap at one point.
struct PositionSolverManifold
{
    FPVector2 Normal; ///< from A to B
    FPVector2 Point;
    FP Separation;

    PositionSolverManifold(const Manifold& manifold, int index, const Transform& a, const Transform& b, FP radius)
    {
        const FPVector2 localPoint = manifold.Points[index].LocalPoint;
        switch (manifold.Type)
        {
        case ManifoldType::Circles:
        {
            const FPVector2 centerA = a.ToWorld(manifold.LocalPoint);
            const FPVector2 centerB = b.ToWorld(localPoint);
            Normal = centerB - centerA;
            Point = FP::Half * (centerA + centerB);
            // Nothing has to be done for circles that hardly overlap, so their exact distance is not needed.
            const FP near = radius - PhysicsSettings::LinearSlop;
            if (Normal.LengthSquared() >= near * near)
                break;
            const FP distance = NormalizeEx(Normal);
            if (distance == 0)
                Normal = FPVector2::UnitX;
            Separation = distance - radius;
            break;
        }
        case ManifoldType::FaceA:
            Normal = a.Rotation.Turn(manifold.LocalNormal);
            Point = b.ToWorld(localPoint);
            Separation = (Point - a.ToWorld(manifold.LocalPoint)) * Normal - radius;
            break;
        case ManifoldType::FaceB:
            Normal = b.Rotation.Turn(manifold.LocalNormal);
            Point = a.ToWorld(localPoint);
            Separation = (Point - b.ToWorld(manifold.LocalPoint)) * Normal - radius;
            Normal = -Normal;
            break;
        }
    }
};

} // namespace

void ContactSolver::Initialize(const SolverData& data, std::span<Contact* const> contacts,
                               std::span<Body* const> bodies)
{
    mConstraints.clear();
    if (contacts.empty())
        return;

    mData = data;
    mFrames.clear();
    mLocalCenters.clear();
    for (const Body* body : bodies)
    {
        mFrames.push_back(body->GetTransform());
        mLocalCenters.push_back(body->GetLocalCenter());
    }

    for (Contact* contact : contacts)
    {
        const auto side = [](const Fixture& fixture)
        {
            const Body& body = fixture.GetBody();
            return Side{body.mIslandIndex, body.mInvMass, body.mInvInertia};
        };
        Constraint& constraint = mConstraints.emplace_back();
        constraint.Contact = contact;
        constraint.A = side(contact->GetFixtureA());
        constraint.B = side(contact->GetFixtureB());
        constraint.Radius = contact->GetFixtureA().GetShape().Radius + contact->GetFixtureB().GetShape().Radius;
        constraint.Turns = constraint.A.InvInertia != 0 || constraint.B.InvInertia != 0 ||
                           mData.Velocities[constraint.A.Index].W != 0 || mData.Velocities[constraint.B.Index].W != 0;
        AddPoints(constraint);
    }
}

void ContactSolver::AddPoints(Constraint& constraint) const
{
    const Contact& contact = *constraint.Contact;
    const Manifold& manifold = contact.GetManifold();
    const WorldManifold world = contact.GetWorldManifold();
    constraint.Normal = world.Normal;
    constraint.PointCount = manifold.PointCount;
    const FPVector2 tangent = ClockwiseNormal(world.Normal);
    for (int i = 0; i < manifold.PointCount; ++i)
    {
        const ManifoldPoint& old = manifold.Points[i];
        const FPVector2 armA = world.Points[i] - mData.Positions[constraint.A.Index].Center;
        const FPVector2 armB = world.Points[i] - mData.Positions[constraint.B.Index].Center;
        Point& point = constraint.Points[i];
        point.Normal = MakeRow(constraint, world.Normal, armA, armB, old.NormalImpulse);
        if (contact.Friction != 0)
            point.Tangent = MakeRow(constraint, tangent, armA, armB, old.TangentImpulse);

        const FP speed = Speed(constraint, point.Normal, world.Normal);
        if (speed < -PhysicsSettings::VelocityThreshold)
            point.Bounce = -(contact.Restitution * speed);
    }

    if (constraint.PointCount < 2)
        return;
    const Row& row1 = constraint.Points[0].Normal;
    const Row& row2 = constraint.Points[1].Normal;
    const auto answer = [&](const Row& to, const Row& from)
    {
        return constraint.A.InvMass + constraint.B.InvMass + constraint.A.InvInertia * to.TurnA * from.TurnA +
               constraint.B.InvInertia * to.TurnB * from.TurnB;
    };
    const FP k11 = answer(row1, row1);
    const FP k22 = answer(row2, row2);
    const FP k12 = answer(row1, row2);
    if (k11 * k11 < maxConditionNumber * (k11 * k22 - k12 * k12))
    {
        constraint.K = {{k11, k12}, {k12, k22}};
        constraint.BlockMass = constraint.K.GetInverse();
    }
    else
        constraint.PointCount = 1;
}

ContactSolver::Row ContactSolver::MakeRow(const Constraint& constraint, FPVector2 direction, FPVector2 armA,
                                          FPVector2 armB, FP impulse) const
{
    Row row;
    FP answer = constraint.A.InvMass + constraint.B.InvMass;
    if (constraint.Turns)
    {
        row.TurnA = armA.Cross(direction);
        row.TurnB = armB.Cross(direction);
        answer += constraint.A.InvInertia * row.TurnA * row.TurnA + constraint.B.InvInertia * row.TurnB * row.TurnB;
    }
    row.Mass = answer > 0 ? 1 / answer : FP::Zero;
    row.Impulse = mData.Step.WarmStarting ? mData.Step.DtRatio * impulse : FP::Zero;
    return row;
}

FP ContactSolver::Speed(const Constraint& constraint, const Row& row, FPVector2 direction) const
{
    const Velocity& a = mData.Velocities[constraint.A.Index];
    const Velocity& b = mData.Velocities[constraint.B.Index];
    const FP speed = (b.V - a.V) * direction;
    return constraint.Turns ? speed + b.W * row.TurnB - a.W * row.TurnA : speed;
}

void ContactSolver::Push(const Constraint& constraint, const Row& row, FPVector2 direction, FP impulse) const
{
    Velocity& a = mData.Velocities[constraint.A.Index];
    Velocity& b = mData.Velocities[constraint.B.Index];
    const FPVector2 push = impulse * direction;
    a.V -= constraint.A.InvMass * push;
    b.V += constraint.B.InvMass * push;
    if (constraint.Turns)
    {
        a.W -= constraint.A.InvInertia * (row.TurnA * impulse);
        b.W += constraint.B.InvInertia * (row.TurnB * impulse);
    }
}

void ContactSolver::PushTo(const Constraint& constraint, Row& row, FPVector2 direction, FP impulse) const
{
    const FP change = impulse - row.Impulse;
    if (change == 0)
        return;
    row.Impulse = impulse;
    Push(constraint, row, direction, change);
}

void ContactSolver::WarmStart()
{
    for (const Constraint& constraint : mConstraints)
    {
        const FPVector2 tangent = ClockwiseNormal(constraint.Normal);
        for (int i = 0; i < constraint.PointCount; ++i)
        {
            const Point& point = constraint.Points[i];
            Push(constraint, point.Normal, constraint.Normal, point.Normal.Impulse);
            if (point.Tangent.Impulse != 0)
                Push(constraint, point.Tangent, tangent, point.Tangent.Impulse);
        }
    }
}

void ContactSolver::SolveVelocityConstraints()
{
    for (Constraint& constraint : mConstraints)
    {
        // Friction first: that bodies stay out of each other matters more.
        if (constraint.Contact->Friction != 0)
            SolveFriction(constraint);
        if (constraint.PointCount == 2)
        {
            SolveBlock(constraint);
            continue;
        }
        Point& point = constraint.Points[0];
        const FP speed = Speed(constraint, point.Normal, constraint.Normal);
        const FP impulse = point.Normal.Impulse - point.Normal.Mass * (speed - point.Bounce);
        PushTo(constraint, point.Normal, constraint.Normal, FPMath::Max(impulse, 0));
    }
}

void ContactSolver::SolveFriction(Constraint& constraint) const
{
    const FPVector2 tangent = ClockwiseNormal(constraint.Normal);
    for (int i = 0; i < constraint.PointCount; ++i)
    {
        Point& point = constraint.Points[i];
        const FP speed = Speed(constraint, point.Tangent, tangent) - constraint.Contact->TangentSpeed;
        const FP most = constraint.Contact->Friction * point.Normal.Impulse;
        const FP impulse = point.Tangent.Impulse - point.Tangent.Mass * speed;
        PushTo(constraint, point.Tangent, tangent, FPMath::Clamp(impulse, -most, most));
    }
}

void ContactSolver::SolveBlock(Constraint& constraint) const
{
    // Two points share one push. Each either pushes and keeps its distance, or lets go and does not approach; the right
    // one of the four cases is the one in which no point pulls.
    Row& row1 = constraint.Points[0].Normal;
    Row& row2 = constraint.Points[1].Normal;
    const Matrix2x2& k = constraint.K;

    // The speeds as they would be if neither point pushed.
    const FPVector2 speeds(Speed(constraint, row1, constraint.Normal) - constraint.Points[0].Bounce,
                           Speed(constraint, row2, constraint.Normal) - constraint.Points[1].Bounce);
    const FPVector2 free = speeds - k * FPVector2(row1.Impulse, row2.Impulse);

    FPVector2 impulses = -(constraint.BlockMass * free);
    if (impulses.X < 0 || impulses.Y < 0)
    {
        const FP alone1 = -(row1.Mass * free.X);
        const FP alone2 = -(row2.Mass * free.Y);
        if (alone1 >= 0 && k.Ex.Y * alone1 + free.Y >= 0)
            impulses = {alone1, 0};
        else if (alone2 >= 0 && k.Ey.X * alone2 + free.X >= 0)
            impulses = {0, alone2};
        else if (free.X >= 0 && free.Y >= 0)
            impulses = {};
        else
            return;
    }
    PushTo(constraint, row1, constraint.Normal, impulses.X);
    PushTo(constraint, row2, constraint.Normal, impulses.Y);
}

void ContactSolver::StoreImpulses() const
{
    for (const Constraint& constraint : mConstraints)
        for (int i = 0; i < constraint.PointCount; ++i)
        {
            ManifoldPoint& point = constraint.Contact->mManifold.Points[i];
            point.NormalImpulse = constraint.Points[i].Normal.Impulse;
            point.TangentImpulse = constraint.Points[i].Tangent.Impulse;
        }
}

ContactImpulse ContactSolver::GetImpulse(size_t contact) const
{
    const Constraint& constraint = mConstraints[contact];
    ContactImpulse impulse;
    impulse.Count = constraint.PointCount;
    for (int i = 0; i < constraint.PointCount; ++i)
    {
        impulse.NormalImpulses[i] = constraint.Points[i].Normal.Impulse;
        impulse.TangentImpulses[i] = constraint.Points[i].Tangent.Impulse;
    }
    return impulse;
}

bool ContactSolver::SolvePositionConstraints()
{
    FP smallest = 0;
    for (const Constraint& constraint : mConstraints)
        smallest =
            FPMath::Min(smallest, SolvePosition(constraint, constraint.A, constraint.B, PhysicsSettings::Baumgarte));
    return smallest >= -3 * PhysicsSettings::LinearSlop;
}

bool ContactSolver::SolveTOIPositionConstraints(int toiIndexA, int toiIndexB)
{
    const auto held = [=](const Side& side) {
        return side.Index == toiIndexA || side.Index == toiIndexB ? side : Side{side.Index, 0, 0};
    };
    FP smallest = 0;
    for (const Constraint& constraint : mConstraints)
        smallest = FPMath::Min(
            smallest, SolvePosition(constraint, held(constraint.A), held(constraint.B), PhysicsSettings::ToiBaugarte));
    return 2 * smallest >= -3 * PhysicsSettings::LinearSlop;
}

FP ContactSolver::SolvePosition(const Constraint& constraint, const Side& a, const Side& b, FP correction)
{
    Position& positionA = mData.Positions[a.Index];
    Position& positionB = mData.Positions[b.Index];
    const Manifold& manifold = constraint.Contact->GetManifold();
    FP smallest = 0;
    for (int i = 0; i < manifold.PointCount; ++i)
    {
        const PositionSolverManifold overlap(manifold, i, Frame(a.Index), Frame(b.Index), constraint.Radius);
        smallest = FPMath::Min(smallest, overlap.Separation);
        // A little overlap stays, or resting bodies would lose touch in every other step.
        const FP excess = correction * (overlap.Separation + PhysicsSettings::LinearSlop);
        if (excess >= 0)
            continue;

        const FP turnA = (overlap.Point - positionA.Center).Cross(overlap.Normal);
        const FP turnB = (overlap.Point - positionB.Center).Cross(overlap.Normal);
        const FP answer = a.InvMass + b.InvMass + a.InvInertia * turnA * turnA + b.InvInertia * turnB * turnB;
        if (answer <= 0)
            continue;
        const FP impulse = -FPMath::Max(excess, -PhysicsSettings::MaxLinearCorrection) / answer;
        const FPVector2 push = impulse * overlap.Normal;
        positionA.Center -= a.InvMass * push;
        positionA.Angle -= a.InvInertia * (turnA * impulse);
        positionB.Center += b.InvMass * push;
        positionB.Angle += b.InvInertia * (turnB * impulse);
    }
    return smallest;
}

Transform& ContactSolver::Frame(int index)
{
    Transform& frame = mFrames[index];
    const Position& position = mData.Positions[index];
    frame.Rotation.Set(position.Angle);
    frame.Position = position.Center - frame.Rotation.Turn(mLocalCenters[index]);
    return frame;
}

} // namespace brigade::physics

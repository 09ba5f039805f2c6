/*
 * Keeps a rigid body's pose, mass and broad-phase proxies in agreement. The pose exists twice:
 * SetTransform writes the transform and derives the sweep from it, while SynchronizeTransform and
 * Advance go the other way, from the sweep's centre of mass back to the body's origin. Changes to
 * the fixtures' mass, the type or the fixed rotation lead to ResetMassData, which ends in
 * SetInertia and MoveCenter for a dynamic body. Methods that ask RefusesChange do nothing while
 * the world is locked.
 */
#include "physics/dynamics/Body.h"

#include "core/Debugger.h"
#include "physics/common/MathExtensions.h"
#include "physics/dynamics/World.h"

namespace brigade::physics
{

Body::Body(World& world, const BodyDef& def)
    : GravityScale(def.GravityScale), LinearDamping(def.LinearDamping), AngularDamping(def.AngularDamping),
      UserData(def.UserData), mWorld(&world), mTransform{def.Position, Rotation(def.Angle)},
      mLinearVelocity(def.LinearVelocity), mAngularVelocity(def.AngularVelocity),
      mMass(def.BodyType == BodyType::DynamicBody ? 1 : 0), mInvMass(mMass), mType(def.BodyType), mIsAwake(def.Awake),
      mAutoSleep(def.AllowSleep), mIsBullet(def.Bullet), mFixedRotation(def.FixedRotation), mIsActive(def.Active)
{
    mSweep.C0 = mSweep.C = def.Position;
    mSweep.A0 = mSweep.A = def.Angle;
}

bool Body::RefusesChange(std::string_view operation) const
{
    if (!mWorld->IsLocked())
        return false;
    Debugger::LogError("[{0}] Error IsLocked {1}", operation, GUID);
    return true;
}

Fixture* Body::CreateFixture(const FixtureDef& def)
{
    if (RefusesChange("CreateFixture"))
        return nullptr;

    Fixture* const fixture = mWorld->mFixtureSlab.Create(*this, def);
    // An inactive body has no proxies; SetActive creates them later.
    if (mIsActive)
        fixture->CreateProxies(mWorld->mContactManager.broadPhase, mTransform);
    mFixtures.PushBack(*fixture);
    // A fixture without density leaves the mass alone, so values from SetMassData survive it.
    if (fixture->Density() > 0)
        ResetMassData();
    mWorld->NotifyNewFixture();
    return fixture;
}

Fixture* Body::CreateFixture(const Shape& shape, FP density)
{
    FixtureDef def;
    def.Shape = &shape;
    def.Density = density;
    return CreateFixture(def);
}

void Body::DestroyFixture(Fixture& fixture)
{
    if (fixture.mIsDying || RefusesChange("DestroyFixture"))
        return;
    // Set before the contacts go, so that an EndContact callback that destroys the same fixture
    // again returns at once.
    fixture.mIsDying = true;

    // From the start each time: an EndContact callback may destroy other contacts.
    const auto findContact = [&]() -> Contact*
    {
        for (const ContactEdge& edge : mContactEdges)
            if (&edge.Contact->FixtureA() == &fixture || &edge.Contact->FixtureB() == &fixture)
                return edge.Contact;
        return nullptr;
    };
    // Each Destroy unlinks its contact from this body's list, which ends the search.
    while (Contact* contact = findContact())
        mWorld->mContactManager.Destroy(*contact);
    if (mIsDying)
        return; // the fixture goes with the body

    fixture.DestroyProxies(mWorld->mContactManager.broadPhase);
    mFixtures.Remove(fixture);
    mWorld->mFixtureSlab.Retire(fixture);
    ResetMassData();
}

void Body::SetTransform(FPVector2 position, FP angle)
{
    if (RefusesChange("SetTransform"))
        return;

    mTransform.Position = position;
    mTransform.Rotation.Set(angle);
    // The position is that of the origin, so the centre is derived: with a local centre of (1, 0),
    // a position of (5, 0) and a quarter turn, it is (5, 1). Start and end coincide, so the jump
    // does not count as motion.
    mSweep.C0 = mSweep.C = mTransform.ToWorld(mSweep.LocalCenter);
    mSweep.A0 = mSweep.A = angle;
    if (mIsActive)
        for (Fixture& fixture : mFixtures)
            fixture.Synchronize(mWorld->mContactManager.broadPhase, mTransform, mTransform);
    mWorld->mDeferredEvents.OnPositionUpdated(*this);
}

void Body::SetLinearVelocity(FPVector2 velocity)
{
    if (mType == BodyType::StaticBody)
        return;
    // A zero velocity does not wake a sleeping body.
    if (velocity != FPVector2::Zero)
        SetAwake(true);
    mLinearVelocity = velocity;
}

void Body::SetAngularVelocity(FP velocity)
{
    if (mType == BodyType::StaticBody)
        return;
    if (velocity != 0)
        SetAwake(true);
    mAngularVelocity = velocity;
}

bool Body::CanBePushed(bool wake)
{
    if (mType != BodyType::DynamicBody)
        return false;
    // A body that is awake skips SetAwake, which would restart its sleep time: steady pushes alone
    // do not keep it from falling asleep.
    if (wake && !mIsAwake)
        SetAwake(true);
    return mIsAwake;
}

void Body::ApplyForce(FPVector2 force, FPVector2 point, bool wake)
{
    if (!CanBePushed(wake))
        return;
    mForce += force;
    // The lever arm starts at the centre of mass, not at the origin: a force of (0, 2) applied 3
    // to the right of the centre adds a torque of 6.
    mTorque += (point - mSweep.C).Cross(force);
}

void Body::ApplyForceToCenter(FPVector2 force, bool wake)
{
    if (CanBePushed(wake))
        mForce += force;
}

void Body::ApplyTorque(FP torque, bool wake)
{
    if (CanBePushed(wake))
        mTorque += torque;
}

void Body::ApplyLinearImpulse(FPVector2 impulse, FPVector2 point, bool wake)
{
    if (!CanBePushed(wake))
        return;
    // An impulse changes the velocity at once, while a force is only summed up. With a fixed
    // rotation the inverse inertia is 0, so the spin stays as it is.
    mLinearVelocity += mInvMass * impulse;
    mAngularVelocity += mInvInertia * (point - mSweep.C).Cross(impulse);
}

void Body::ApplyLinearImpulseToCenter(FPVector2 impulse, bool wake)
{
    if (CanBePushed(wake))
        mLinearVelocity += mInvMass * impulse;
}

void Body::ApplyAngularImpulse(FP impulse, bool wake)
{
    if (CanBePushed(wake))
        mAngularVelocity += mInvInertia * impulse;
}

FP Body::Inertia() const
{
    // The parallel axis theorem moves the inertia from the centre to the origin: mass 2, a centre
    // 3 away and 4 about the centre give 4 + 2 * 9 = 22. SetMassData and ResetMassData subtract
    // the same term.
    return mInertia + mMass * mSweep.LocalCenter.LengthSquared();
}

// The values hold until the next ResetMassData, which looks at the fixtures alone.
void Body::SetMassData(const MassData& data)
{
    if (mType != BodyType::DynamicBody || RefusesChange("SetMassData"))
        return;

    mMass = data.Mass > 0 ? data.Mass : FP::One;
    mInvMass = 1 / mMass;
    SetInertia(data.RotationInertia - mMass * data.Center.LengthSquared());
    MoveCenter(data.Center);
}

void Body::ResetMassData()
{
    mMass = mInvMass = mInertia = mInvInertia = 0;
    if (mType != BodyType::DynamicBody)
    {
        // Static and kinematic bodies keep zero mass and inverse mass, so impulses cannot change
        // their velocity, and their centre is the origin.
        mSweep.LocalCenter = {};
        mSweep.C0 = mSweep.C = mTransform.Position;
        mSweep.A0 = mSweep.A;
        return;
    }

    FP inertia = 0;
    FPVector2 center;
    for (const Fixture& fixture : mFixtures)
    {
        if (fixture.Density() == 0)
            continue;
        const MassData data = fixture.GetMassData();
        mMass += data.Mass;
        // Weighted by mass: 1 at x = 0 and 3 at x = 4 sum to 12, and the division by 4 below puts
        // the centre at x = 3.
        center += data.Mass * data.Center;
        inertia += data.RotationInertia;
    }
    if (mMass > 0)
        center /= mMass;
    else
        mMass = 1;
    mInvMass = 1 / mMass;
    SetInertia(inertia - mMass * center.LengthSquared());
    MoveCenter(center);
}

void Body::SetInertia(FP aboutCenter)
{
    // Moving the inertia to the centre can give a value below zero, by rounding or from mass data
    // that do not fit together; it becomes 0. A zero inverse then means that nothing can turn the
    // body.
    mInertia = mFixedRotation ? FP::Zero : FPMath::Max(aboutCenter, 0);
    mInvInertia = mInertia > 0 ? 1 / mInertia : FP::Zero;
}

void Body::MoveCenter(FPVector2 localCenter)
{
    const FPVector2 old = mSweep.C;
    mSweep.LocalCenter = localCenter;
    mSweep.C0 = mSweep.C = mTransform.ToWorld(localCenter);
    // Another point of a spinning body has another velocity. With a spin of 2 and a centre that
    // moves by (1, 0), this adds (0, 2), so the body's motion as a whole stays the same.
    mLinearVelocity += Cross(mAngularVelocity, mSweep.C - old);
}

FPVector2 Body::GetLinearVelocityFromWorldPoint(FPVector2 worldPoint) const
{
    return mLinearVelocity + Cross(mAngularVelocity, worldPoint - mSweep.C);
}

FPVector2 Body::GetLinearVelocityFromLocalPoint(FPVector2 localPoint) const
{
    return GetLinearVelocityFromWorldPoint(GetWorldPoint(localPoint));
}

void Body::SetBodyType(BodyType type)
{
    if (mType == type || RefusesChange("SetBodyType"))
        return;

    mType = type;
    mWorld->mIsNonStaticCacheValid = false;
    // Needs the new type, which decides whether the body has mass.
    ResetMassData();
    if (type == BodyType::StaticBody)
    {
        // A step resets only non-static bodies, so no stale solver state may stay here.
        mIsInIsland = false;
        mSweep.Alpha0 = 0;
        mLinearVelocity = {};
        mAngularVelocity = 0;
        mSweep.C0 = mSweep.C;
        mSweep.A0 = mSweep.A;
        SynchronizeFixtures();
    }
    SetAwake(true);
    mForce = {};
    mTorque = 0;

    // What the body may touch has changed: the next search looks at it anew.
    DestroyContacts();
    TouchProxies();
}

void Body::TouchProxies()
{
    for (const Fixture& fixture : mFixtures)
        for (const FixtureProxy& proxy : fixture.Proxies())
            if (proxy.ProxyId != BroadPhase::NullProxy)
                mWorld->mContactManager.broadPhase.TouchProxy(proxy.ProxyId);
}

void Body::SetSleepingAllowed(bool isAllowed)
{
    mAutoSleep = isAllowed;
    if (!isAllowed)
        SetAwake(true);
}

void Body::SetAwake(bool isAwake)
{
    if (!isAwake && IsAlwaysAwake)
        return;
    mIsAwake = isAwake;
    // Restarts on every accepted call, so waking a body that is awake also postpones its sleep.
    mSleepTime = 0;
    if (isAwake)
        return;
    // A sleeping body holds no motion or force, so it does not resume old movement when it wakes.
    mLinearVelocity = {};
    mAngularVelocity = 0;
    mForce = {};
    mTorque = 0;
}

void Body::SetActive(bool isActive)
{
    if (mIsActive == isActive || RefusesChange("SetActive"))
        return;

    mIsActive = isActive;
    BroadPhase& boxes = mWorld->mContactManager.broadPhase;
    for (Fixture& fixture : mFixtures)
        if (isActive)
            fixture.CreateProxies(boxes, mTransform);
        else
            fixture.DestroyProxies(boxes);
    // Contacts cannot outlive the proxies, whose ids the collision pass uses to test for overlap.
    if (!isActive)
        DestroyContacts();
}

void Body::DestroyContacts()
{
    // Takes the first edge anew each time, since a callback may have destroyed others meanwhile.
    while (const ContactEdge* edge = mContactEdges.First())
        mWorld->mContactManager.Destroy(*edge->Contact);
}

void Body::SetFixedRotation(bool isFixed)
{
    if (mFixedRotation == isFixed)
        return;
    // Must come before ResetMassData, because SetInertia reads it.
    mFixedRotation = isFixed;
    mAngularVelocity = 0;
    ResetMassData();
}

bool Body::ShouldCollide(const Body& other) const
{
    if (mType != BodyType::DynamicBody && other.mType != BodyType::DynamicBody)
        return false;
    for (const JointEdge& edge : mJointEdges)
        if (edge.Other == &other && !edge.Joint->CollideConnected())
            return false;
    return true;
}

AABB Body::GetAABB(FP scale) const
{
    if (!mIsActive || !mFixtures.First())
        return AABB::Zero;
    // Starts from a real box: one that started at zero would also take in the world's origin.
    AABB box = mFixtures.First()->GetAABB(0);
    for (const Fixture& fixture : mFixtures)
        for (const FixtureProxy& proxy : fixture.Proxies())
            box.Combine(proxy.AABB);
    if (scale != 1)
        box.Scale(scale);
    return box;
}

void Body::SynchronizeTransform()
{
    // The rotation comes first, since the position depends on it. This reverses SetTransform: a
    // centre of (5, 1), a quarter turn and a local centre of (1, 0) give back the origin (5, 0).
    mTransform.Rotation.Set(mSweep.A);
    mTransform.Position = mSweep.C - mTransform.Rotation.Rotate(mSweep.LocalCenter);
    mWorld->mDeferredEvents.OnPositionUpdated(*this);
}

void Body::SynchronizeFixtures()
{
    if (!mIsActive)
        return;
    // Rebuilds the pose at the start of the sweep, so that the proxies cover the way from there to
    // the current transform.
    Transform start = mTransform;
    start.Rotation.Set(mSweep.A0);
    start.Position = mSweep.C0 - start.Rotation.Rotate(mSweep.LocalCenter);
    for (Fixture& fixture : mFixtures)
        fixture.Synchronize(mWorld->mContactManager.broadPhase, start, mTransform);
}

void Body::Advance(FP alpha)
{
    if (mType == BodyType::StaticBody)
        return;
    mSweep.Advance(alpha);
    // Drops the rest of the motion: for a centre going from 0 to 10, an advance from 0 to 0.3
    // leaves both ends at 3. Proxies are not updated here, nor is the position reported.
    mSweep.C = mSweep.C0;
    mSweep.A = mSweep.A0;
    mTransform.Rotation.Set(mSweep.A);
    mTransform.Position = mSweep.C - mTransform.Rotation.Rotate(mSweep.LocalCenter);
}

} // namespace brigade::physics

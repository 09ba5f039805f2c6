#pragma once

#include "physics/common/IntrusiveList.h"
#include "physics/common/Sweep.h"
#include "physics/dynamics/Contact.h"
#include "physics/dynamics/Fixture.h"
#include "physics/dynamics/Joint.h"

#include <string_view>

namespace brigade::physics
{

class World;

enum class BodyType : uint8_t
{
    StaticBody,    ///< never moves by itself
    KinematicBody, ///< moves with its velocity; nothing pushes it
    DynamicBody
};

struct BodyDef
{
    physics::BodyType BodyType = physics::BodyType::StaticBody;
    FPVector2 Position;
    FP Angle; ///< in radians
    FPVector2 LinearVelocity;
    FP AngularVelocity;
    FP LinearDamping;
    FP AngularDamping;
    FP GravityScale = 1;
    bool Active = true;
    bool AllowSleep = true;
    bool Awake = true;
    bool Bullet = false;
    bool FixedRotation = false;
    void* UserData = nullptr;
};

/// Notified of a body's position after each step that solved it, moved or not, and after each SetTransform.
class IPositionListener
{
public:
    virtual ~IPositionListener() = default;

    /// May destroy the body.
    virtual void OnPositionUpdated(Body& body) = 0;
};

/// A rigid body. Created and destroyed through the world.
class Body
{
public:
    /// The battle object that the body belongs to, 0 for none.
    int GUID = 0;
    /// Refuses every request to sleep while set.
    bool IsAlwaysAwake = false;
    IPositionListener* PositionUpdated = nullptr;
    FP GravityScale;
    FP LinearDamping;
    FP AngularDamping;
    void* UserData;

    World& GetWorld() const { return *mWorld; }

    /// Null while the world is locked.
    Fixture* CreateFixture(const FixtureDef& def);
    Fixture* CreateFixture(const Shape& shape, FP density);
    /// Ignored while the world is locked.
    void DestroyFixture(Fixture& fixture);
    /// In the order in which they were created.
    const IntrusiveList<Fixture>& Fixtures() const { return mFixtures; }

    /// Puts the body's origin somewhere, with an angle in radians. Ignored while the world is locked.
    void SetTransform(FPVector2 position, FP angle);
    const Transform& GetTransform() const { return mTransform; }
    FPVector2 GetPosition() const { return mTransform.Position; }
    /// In radians.
    FP GetAngle() const { return mSweep.A; }
    FPVector2 GetWorldCenter() const { return mSweep.C; }
    FPVector2 GetLocalCenter() const { return mSweep.LocalCenter; }

    FPVector2 LinearVelocity() const { return mLinearVelocity; }
    void SetLinearVelocity(FPVector2 velocity);
    FP AngularVelocity() const { return mAngularVelocity; }
    void SetAngularVelocity(FP velocity);

    // These act on dynamic bodies only. A sleeping body ignores them unless it is to wake.
    void ApplyForce(FPVector2 force, FPVector2 point, bool wake);
    void ApplyForceToCenter(FPVector2 force, bool wake);
    void ApplyTorque(FP torque, bool wake);
    void ApplyLinearImpulse(FPVector2 impulse, FPVector2 point, bool wake);
    void ApplyLinearImpulseToCenter(FPVector2 impulse, bool wake);
    void ApplyAngularImpulse(FP impulse, bool wake);

    FP Mass() const { return mMass; }
    /// About the body's origin.
    FP Inertia() const;
    MassData GetMassData() const { return {mMass, mSweep.LocalCenter, Inertia()}; }
    /// Dynamic bodies only, and not while the world is locked. A mass that is not positive becomes 1.
    void SetMassData(const MassData& data);
    /// Computes the mass from the fixtures.
    void ResetMassData();

    FPVector2 GetWorldPoint(FPVector2 localPoint) const { return mTransform.ToWorld(localPoint); }
    FPVector2 GetWorldVector(FPVector2 localVector) const { return mTransform.Rotation.Rotate(localVector); }
    FPVector2 GetLocalPoint(FPVector2 worldPoint) const { return mTransform.ToLocal(worldPoint); }
    FPVector2 GetLocalVector(FPVector2 worldVector) const { return mTransform.Rotation.InverseRotate(worldVector); }
    FPVector2 GetLinearVelocityFromWorldPoint(FPVector2 worldPoint) const;
    FPVector2 GetLinearVelocityFromLocalPoint(FPVector2 localPoint) const;

    BodyType GetBodyType() const { return mType; }
    /// Ignored while the world is locked.
    void SetBodyType(BodyType type);
    /// A bullet gets continuous collision detection against dynamic bodies too.
    bool IsBullet() const { return mIsBullet; }
    void SetBullet(bool isBullet) { mIsBullet = isBullet; }
    bool IsSleepingAllowed() const { return mAutoSleep; }
    void SetSleepingAllowed(bool isAllowed);
    bool IsAwake() const { return mIsAwake; }
    void SetAwake(bool isAwake);
    /// Whether a step may move the body: it is awake and not static.
    bool CanMove() const { return mIsAwake && mType != BodyType::StaticBody; }
    /// An inactive body neither collides nor moves. Not to be set while the world is locked.
    bool IsActive() const { return mIsActive; }
    void SetActive(bool isActive);
    bool IsFixedRotation() const { return mFixedRotation; }
    void SetFixedRotation(bool isFixed);

    /// Whether the two may collide at all: one must be dynamic, and no joint may forbid it.
    bool ShouldCollide(const Body& other) const;
    /// The box around all fixtures, scaled about its centre; zero while inactive.
    AABB GetAABB(FP scale = 1) const;

    const IntrusiveList<ContactEdge>& ContactEdges() const { return mContactEdges; }
    const IntrusiveList<JointEdge>& JointEdges() const { return mJointEdges; }

    Body* Previous = nullptr; ///< in the world's list
    Body* Next = nullptr;

private:
    friend class ContactManager;
    friend class ContactSolver;
    friend class Island;
    friend class Joint;
    friend class Slab<Body>;
    friend class World;

    Body(World& world, const BodyDef& def);

    /// Whether the world is locked, so that nothing may change; this is logged.
    bool RefusesChange(std::string_view operation) const;
    /// Wakes the body if asked; returns whether a force or an impulse has an effect then.
    bool CanBePushed(bool wake);
    void SetInertia(FP aboutCenter);
    void MoveCenter(FPVector2 localCenter);
    void DestroyContacts();
    /// Has the broad phase look for new pairs of this body, though it has not moved.
    void TouchProxies();
    /// Updates the transform from the sweep and reports the position.
    void SynchronizeTransform();
    /// Updates the fixtures' proxies to the swept AABBs of this step.
    void SynchronizeFixtures();
    /// Advances the sweep's start to a fraction of the step, and moves the body there.
    void Advance(FP alpha);

    World* mWorld;
    Sweep mSweep;
    Transform mTransform;
    FPVector2 mLinearVelocity;
    FP mAngularVelocity;
    FPVector2 mForce;
    FP mTorque;
    FP mMass;
    FP mInvMass;
    FP mInertia; ///< about the centre of mass
    FP mInvInertia;
    FP mSleepTime;
    int mIslandIndex = 0;
    BodyType mType;
    bool mIsInIsland = false;
    bool mIsDying = false;
    bool mIsAwake;
    bool mAutoSleep;
    bool mIsBullet;
    bool mFixedRotation;
    bool mIsActive;
    IntrusiveList<Fixture> mFixtures;
    IntrusiveList<ContactEdge> mContactEdges; ///< newest first
    IntrusiveList<JointEdge> mJointEdges;     ///< newest first
};

} // namespace brigade::physics

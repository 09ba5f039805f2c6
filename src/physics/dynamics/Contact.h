#pragma once

#include "physics/collision/ContactRegister.h"
#include "physics/collision/WorldManifold.h"
#include "physics/dynamics/Fixture.h"

#include <cstdint>

namespace brigade::physics
{

class Body;
class Contact;
class DeferredEventManager;
class IContactListener;

/// An edge of the contact graph, in one body's list.
struct ContactEdge
{
    Body* Other = nullptr;
    physics::Contact* Contact = nullptr;
    ContactEdge* Previous = nullptr;
    ContactEdge* Next = nullptr;
};

/// A pair of fixtures whose fat AABBs overlap; the shapes may or may not touch.
class Contact
{
public:
    Fixture& FixtureA() const { return *mProxyA->Fixture; }
    Fixture& FixtureB() const { return *mProxyB->Fixture; }
    int ChildIndexA() const { return mProxyA->ChildIndex; }
    int ChildIndexB() const { return mProxyB->ChildIndex; }
    const Manifold& GetManifold() const { return mManifold; }
    /// All zero for a contact without points, as those of sensors are.
    WorldManifold GetWorldManifold() const;

    /// Off until the next collision pass when continuous collision found the two apart, or when PreSolve said so. Off
    /// for good when the contact was destroyed; it can still be read until the next step.
    bool IsEnabled() const { return mIsEnabled; }
    void SetEnabled(bool isEnabled) { mIsEnabled = isEnabled; }
    /// Whether either fixture is a sensor for the other's battle object.
    bool IsSensor() const;

    FP Friction;
    FP Restitution;
    FP TangentSpeed; ///< of a surface that moves under what touches it, as a conveyor does

    Contact* Previous = nullptr; ///< in the world's list
    Contact* Next = nullptr;

private:
    friend class ContactManager;
    friend class ContactSolver;
    friend class Fixture;
    friend class Island;
    friend class Slab<Contact>;
    friend class World;

    Contact(FixtureProxy& a, FixtureProxy& b, ContactRegister::Builder evaluate);

    /// Updates the manifold and queues the listener's events.
    void Update(IContactListener* listener);

    FixtureProxy* mProxyA;
    FixtureProxy* mProxyB;
    ContactRegister::Builder mEvaluate;
    ContactEdge mEdgeA, mEdgeB;
    Manifold mManifold;
    FP mToi;           ///< time of impact in this step, valid while mHasToi
    int mToiCount = 0; ///< sub-steps of this contact in this step
    bool mHasToi = false;
    bool mIsInIsland = false;
    bool mIsTouching = false;
    bool mIsEnabled = true;
    bool mIsToBeFiltered = false;
};

} // namespace brigade::physics

#pragma once

#include "physics/common/Profile.h"
#include "physics/common/WorkList.h"
#include "physics/dynamics/Body.h"
#include "physics/dynamics/ContactManager.h"
#include "physics/dynamics/DeferredEventManager.h"
#include "physics/dynamics/Island.h"

#include <functional>

namespace brigade::physics
{

class IDestructionListener;
class IDrawer;

/// A deterministic 2D rigid-body world. It is locked while a step collides and solves; the step's events are dispatched
/// afterwards, when listeners may change the world again.
class World
{
public:
    explicit World(FPVector2 gravity);
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    FPVector2 Gravity;
    bool ContinuousPhysics = true; ///< continuous collision detection, against tunnelling
    bool SubStepping = false;      ///< ends a step at its first time of impact; the next step goes on from there
    bool WarmStarting = true;
    bool IsAutoClearForces = true;
    IDestructionListener* DestructionListener = nullptr;
    IDrawer* Drawer = nullptr;
    physics::Profile* Profile = nullptr; ///< filled by each step when set

    void SetContactListener(IContactListener* listener) { mContactManager.listener = listener; }
    void SetContactFilter(IContactFilter* filter) { mContactManager.filter = filter; }
    bool AllowSleep() const { return mAllowSleep; }
    /// Turning it off wakes every body.
    void SetAllowSleep(bool isAllowed);

    // All of these are refused with a log line while the world is locked.

    Body* CreateBody(const BodyDef& def);
    /// Takes the body's joints and contacts with it. Returns whether the body is gone.
    bool DestroyBody(Body& body);
    Joint* CreateJoint(const JointDef& def);
    void DestroyJoint(Joint& joint);
    void ShiftOrigin(FPVector2 newOrigin);

    void Step(FP dt, int velocityIterations, int positionIterations);
    bool IsLocked() const { return mIsLocked; }
    void ClearForces();
    /// Makes the next step look for new contacts before anything else.
    void NotifyNewFixture() { mHasNewFixture = true; }
    void ResetNewFixture() { mHasNewFixture = false; }

    // The world is locked while a query reports what it finds.

    /// Reports the fixtures whose boxes overlap a box, until the callback returns false.
    void QueryAABB(const std::function<bool(Fixture&)>& callback, const AABB& box) const;
    /// Reports the fixtures that the ray from p1 to p2 hits, in no order, with point, normal and fraction. The callback
    /// returns the new maximum fraction: 0 ends the query, the hit's own clips the ray, 1 goes on, -1 ignores the
    /// fixture.
    void RayCast(const std::function<FP(Fixture&, FPVector2, FPVector2, FP)>& callback, FPVector2 p1,
                 FPVector2 p2) const;

    /// Draws what the drawer's flags ask for.
    void DrawDebugData() const;

    /// Newest first, as all lists of the world.
    const IntrusiveList<Body>& Bodies() const { return mBodies; }
    const IntrusiveList<Joint>& Joints() const { return mJoints; }
    const IntrusiveList<Contact>& Contacts() const { return mContactManager.Contacts(); }
    const BroadPhase& GetBroadPhase() const { return mContactManager.broadPhase; }
    physics::DeferredEventManager& GetDeferredEventManager() { return mDeferredEvents; }
    int ProxyCount() const { return GetBroadPhase().GetProxyCount(); }
    int BodyCount() const { return mBodies.Count(); }
    int JointCount() const { return mJoints.Count(); }
    int ContactCount() const { return Contacts().Count(); }
    int TreeHeight() const { return GetBroadPhase().Tree().GetHeight(); }
    int TreeBalance() const { return GetBroadPhase().Tree().GetMaxBalance(); }
    FP TreeQuality() const { return GetBroadPhase().Tree().GetAreaRatio(); }

private:
    friend class Body;
    friend class Fixture;

    void DestroyFixtures(Body& body);
    /// Flags the contacts between the joint's bodies for filtering.
    static void RefilterBetween(const Joint& joint);

    /// The locked part of a step.
    void CollideAndSolve(const TimeStep& step);
    /// A cache of the non-static bodies, newest first: a step visits no others.
    const std::vector<Body*>& NonStaticBodies();
    void Solve(const TimeStep& step);
    /// Builds the island of a body by a depth-first search.
    void CollectIsland(Body& seed);

    /// Continuous collision: resolves the times of impact in order.
    void SolveTOI(const TimeStep& step);
    /// The contact's time of impact in this step; 1 for none.
    static FP GetTimeOfImpact(Contact& contact);
    /// Solves the sub-step from that time on; false when the two do not touch after all.
    bool SolveImpact(Contact& first, FP time, const TimeStep& step);

    ContactManager mContactManager;
    physics::DeferredEventManager mDeferredEvents;
    Slab<Body> mBodySlab;
    Slab<Fixture> mFixtureSlab;
    IntrusiveList<Body> mBodies;
    IntrusiveList<Joint> mJoints;
    Island mIsland;
    WorkList<Body*> mSolveStack;
    FP mInvDt0; ///< inverse length of the step before
    WorkList<Body*> mNonStaticBodies;
    bool mIsNonStaticCacheValid = false;
    bool mStepComplete = true;
    bool mHasNewFixture = false;
    mutable bool mIsLocked = false;
    bool mAllowSleep = true;
};

} // namespace brigade::physics

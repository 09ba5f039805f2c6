#pragma once

#include "physics/common/Profile.h"
#include "physics/dynamics/Body.h"
#include "physics/dynamics/ContactManager.h"
#include "physics/dynamics/DeferredEventManager.h"
#include "physics/dynamics/Island.h"

#include <functional>

namespace brigade::physics
{

class IDestructionListener;
class IDrawer;

/// Rigid bodies in the plane. A step is locked while it collides and solves; what it found out is told afterwards, when
/// listeners may change the world again.
class World
{
public:
    explicit World(FPVector2 gravity);
    ~World();
    World(const World&) = delete;
    World& operator=(const World&) = delete;

    FPVector2 Gravity;
    bool ContinuousPhysics = true; ///< fast bodies stop at what they would pass through
    bool SubStepping = false;      ///< ends a step at its first time of impact; the next step goes on from there
    bool WarmStarting = true;
    bool IsAutoClearForces = true;
    IDestructionListener* DestructionListener = nullptr;
    IDrawer* Drawer = nullptr;
    physics::Profile* Profile = nullptr; ///< filled by each step when set

    void SetContactListener(IContactListener* listener) { mContactManager.Listener = listener; }
    void SetContactFilter(IContactFilter* filter) { mContactManager.Filter = filter; }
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
    /// Reports the fixtures on the way from p1 to p2, in no order, with point, normal and fraction. The callback says
    /// how much of the way is left to look at: 0 ends the search, its fraction shortens it, 1 goes on, -1 ignores the
    /// fixture.
    void RayCast(const std::function<FP(Fixture&, FPVector2, FPVector2, FP)>& callback, FPVector2 p1,
                 FPVector2 p2) const;

    /// Draws what the drawer's flags ask for.
    void DrawDebugData() const;

    /// Newest first, as all lists of the world.
    const IntrusiveList<Body>& Bodies() const { return mBodies; }
    const IntrusiveList<Joint>& Joints() const { return mJoints; }
    const IntrusiveList<Contact>& Contacts() const { return mContactManager.Contacts(); }
    const BroadPhase& GetBroadPhase() const { return mContactManager.Boxes; }
    physics::DeferredEventManager& GetDeferredEventManager() { return mDeferredEvents; }
    int ProxyCount() const { return GetBroadPhase().GetProxyCount(); }
    int BodyCount() const { return mBodies.Count(); }
    int JointCount() const { return mJoints.Count(); }
    int ContactCount() const { return Contacts().Count(); }
    int TreeHeight() const { return GetBroadPhase().GetTree().GetHeight(); }
    int TreeBalance() const { return GetBroadPhase().GetTree().GetMaxBalance(); }
    FP TreeQuality() const { return GetBroadPhase().GetTree().GetAreaRatio(); }

private:
    friend class Body;
    friend class Fixture;

    void DestroyFixtures(Body& body);
    /// Has the contacts between the two bodies looked at again.
    static void RefilterBetween(const Joint& joint);

    /// The locked part of a step.
    void CollideAndSolve(const TimeStep& step);
    /// The bodies that are not static, newest first: nothing else has to be looked at in each step.
    const std::vector<Body*>& Movers();
    void Solve(const TimeStep& step);
    /// Gathers all that touches or is tied to a body, and what touches that.
    void CollectIsland(Body& seed);

    /// Stops fast bodies at what they came into touch with on their way.
    void SolveTOI(const TimeStep& step);
    /// When the two come into touch in this step; 1 when they do not.
    static FP GetTimeOfImpact(Contact& contact);
    /// Takes the two bodies through the rest of the step from there; returns false when they do not touch after all.
    bool SolveImpact(Contact& first, FP time, const TimeStep& step);

    ContactManager mContactManager;
    physics::DeferredEventManager mDeferredEvents;
    Slab<Body> mBodySlab;
    Slab<Fixture> mFixtureSlab;
    IntrusiveList<Body> mBodies;
    IntrusiveList<Joint> mJoints;
    Island mIsland;
    std::vector<Body*> mSolveStack;
    FP mInvDt0; ///< inverse length of the step before
    std::vector<Body*> mMovers;
    bool mAreMoversKnown = false;
    bool mStepComplete = true;
    bool mHasNewFixture = false;
    mutable bool mIsLocked = false;
    bool mAllowSleep = true;
};

} // namespace brigade::physics

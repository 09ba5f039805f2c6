/*
 * Keeps the lists of bodies and joints and steps them through time. Step first disposes of what
 * was retired, then, with the world locked, updates the contacts, solves one island after another
 * and, if ContinuousPhysics is set, handles impacts in order of time. Queued events are dispatched
 * once the lock is gone. The phases share the mIsInIsland flags of bodies, contacts and joints,
 * and each resets what it relies on. Creating and destroying is refused under the lock, because
 * the phases walk the very lists that would change.
 */
#include "physics/dynamics/World.h"

#include "core/Debugger.h"
#include "physics/collision/CollisionUtils.h"
#include "physics/collision/TimeOfImpact.h"
#include "physics/common/FlagGuard.h"
#include "physics/dynamics/IContactListener.h"
#include "physics/dynamics/IDestructionListener.h"

namespace brigade::physics
{

World::World(FPVector2 gravity) : Gravity(gravity)
{
}

World::~World()
{
    while (Joint* joint = mJoints.First())
    {
        // Unlinked before mSelf is reset, since that may release the last reference and free the
        // joint.
        mJoints.Remove(*joint);
        joint->mSelf = nullptr;
    }
    while (Body* body = mBodies.First())
    {
        mBodies.Remove(*body);
        DestroyFixtures(*body);
        mBodySlab.Retire(*body);
    }
}

void World::SetAllowSleep(bool isAllowed)
{
    mAllowSleep = isAllowed;
    if (!isAllowed)
        for (Body& body : mBodies)
            body.SetAwake(true);
}

Body* World::CreateBody(const BodyDef& def)
{
    if (mIsLocked)
    {
        Debugger::LogError("[CreateBody] Error IsLocked {0}", def.Position.ToString());
        return nullptr;
    }
    Body* const body = mBodySlab.Create(*this, def);
    mBodies.PushFront(*body);
    // The cache is only marked stale here; NonStaticBodies rebuilds it when it is next asked.
    mIsNonStaticCacheValid = false;
    return body;
}

bool World::DestroyBody(Body& body)
{
    if (mIsLocked)
    {
        Debugger::LogError("[DestroyBody] Error IsLocked {0}", body.GUID);
        return false;
    }
    // An EndContact callback may destroy the same body again.
    if (std::exchange(body.mIsDying, true))
        return false;

    const auto destroyJoints = [&]
    {
        // Takes the first edge anew each time, because a callback may change the list. The shared
        // pointer keeps the joint alive if the callback destroys it itself; DestroyJoint then
        // finds mSelf empty and returns.
        while (const JointEdge* edge = body.mJointEdges.First())
        {
            const auto joint = edge->Joint->shared_from_this();
            if (DestructionListener)
                DestructionListener->SayGoodbye(*joint);
            DestroyJoint(*joint);
        }
    };
    destroyJoints();
    body.DestroyContacts();
    for (Fixture& fixture : body.mFixtures)
        if (DestructionListener)
            DestructionListener->SayGoodbye(fixture);
    // A callback may have added a joint or a contact meanwhile.
    destroyJoints();
    mDeferredEvents.RemoveBody(body);

    DestroyFixtures(body);
    mBodies.Remove(body);
    mIsNonStaticCacheValid = false;
    mBodySlab.Retire(body);
    return true;
}

void World::DestroyFixtures(Body& body)
{
    while (Fixture* fixture = body.mFixtures.First())
    {
        // The proxies leave the broad phase before the fixture is retired, so that no new pair can
        // name it.
        fixture->DestroyProxies(mContactManager.broadPhase);
        body.mFixtures.Remove(*fixture);
        mFixtureSlab.Retire(*fixture);
    }
}

Joint* World::CreateJoint(const JointDef& def)
{
    if (mIsLocked)
    {
        Debugger::LogError("[CreateJoint] Error IsLocked {0}", static_cast<int>(def.GetJointType()));
        return nullptr;
    }

    const auto joint = Joint::Create(def);
    // The joint holds a reference to itself, which keeps it alive after the local pointer goes.
    // DestroyJoint or the world's destructor breaks the cycle.
    joint->mSelf = joint;
    mJoints.PushFront(*joint);
    joint->mBodyA->mJointEdges.PushFront(joint->mEdgeA);
    joint->mBodyB->mJointEdges.PushFront(joint->mEdgeB);
    // A contact that already exists between the two bodies must be filtered again, as the joint
    // may now forbid it.
    RefilterBetween(*joint);
    return joint.get();
}

void World::DestroyJoint(Joint& joint)
{
    if (mIsLocked)
    {
        Debugger::LogError("[DestroyJoint] Error IsLocked {0}", static_cast<int>(joint.GetJointType()));
        return;
    }
    // It may have gone with one of its bodies.
    const auto held = std::exchange(joint.mSelf, nullptr);
    if (!held)
        return;

    mJoints.Remove(joint);
    joint.mBodyA->SetAwake(true);
    joint.mBodyB->SetAwake(true);
    joint.mBodyA->mJointEdges.Remove(joint.mEdgeA);
    joint.mBodyB->mJointEdges.Remove(joint.mEdgeB);
    RefilterBetween(joint);

    // The joint suppressed the contact of its bodies, and the broad phase reports only proxies that have moved.
    if (joint.CollideConnected())
        return;
    // Touching one body's proxies is enough to have the pair reported again, and the flag makes
    // the next step look for pairs before it collides.
    joint.mBodyB->TouchProxies();
    NotifyNewFixture();
}

void World::RefilterBetween(const Joint& joint)
{
    if (joint.CollideConnected())
        return;
    // A contact is listed with both of its bodies, so walking B's list finds every one shared with
    // A.
    for (const ContactEdge& edge : joint.mBodyB->ContactEdges())
        if (edge.Other == joint.mBodyA)
            edge.Contact->mIsToBeFiltered = true;
}

// Everything kept in world coordinates must shift together: with a new origin of (100, 0), a body
// at (105, 0) ends at (5, 0). Both ends of the sweep move alike, so the motion between them is
// unchanged.
void World::ShiftOrigin(FPVector2 newOrigin)
{
    if (mIsLocked)
    {
        Debugger::LogError("【ShiftOrigin】 Error IsLocked {0}", newOrigin.ToString());
        return;
    }
    for (Body& body : mBodies)
    {
        body.mTransform.Position -= newOrigin;
        body.mSweep.C0 -= newOrigin;
        body.mSweep.C -= newOrigin;
        for (Fixture& fixture : body.mFixtures)
            for (FixtureProxy& proxy : fixture.mProxies)
                proxy.AABB.Shift(-newOrigin);
    }
    for (Joint& joint : mJoints)
        joint.ShiftOrigin(newOrigin);
    mContactManager.broadPhase.ShiftOrigin(newOrigin);
}

void World::ClearForces()
{
    for (Body* body : NonStaticBodies())
    {
        body->mForce = {};
        body->mTorque = 0;
    }
}

void World::Step(FP dt, int velocityIterations, int positionIterations)
{
    if (Profile)
        *Profile = {};
    const ProfileTimer timer(Profile, &Profile::Step);
    // Contacts go first, then fixtures, then bodies, as each refers to the next.
    mContactManager.DestroyRetired();
    mFixtureSlab.DestroyRetired();
    mBodySlab.DestroyRetired();

    // Stays on beyond the locked block, until the events have been dispatched; the guard also
    // clears it when a listener throws.
    const FlagGuard queueing(mDeferredEvents.IsEnable, true, false);
    {
        const FlagGuard locked(mIsLocked, true, false);
        // A step of zero length gets an inverse of zero; CollideAndSolve then updates contacts but
        // moves nothing.
        const FP inverse = dt > 0 ? 1 / dt : FP::Zero;
        try
        {
            // The third value is this step's length over that of the last one: after 0.02 (inverse
            // 50), a step of 0.01 gives 0.5.
            CollideAndSolve({dt, inverse, mInvDt0 * dt, velocityIterations, positionIterations, WarmStarting});
        }
        catch (...)
        {
            // A listener threw. The next step must not find stale island flags.
            for (Body& body : mBodies)
                body.mIsInIsland = false;
            throw;
        }
    }

    mDeferredEvents.DispatchEvents();
    mDeferredEvents.IsEnable = false;
    if (mContactManager.listener)
        mContactManager.listener->LateUpdate();
}

void World::CollideAndSolve(const TimeStep& step)
{
    {
        const ProfileTimer timer(Profile, &Profile::Collide);
        // Pairs of new fixtures are found before Collide, so that they take part in this very
        // step.
        if (std::exchange(mHasNewFixture, false))
            mContactManager.FindNewContacts();
        mContactManager.Collide();
    }
    if (step.Dt > 0)
    {
        // False when sub-stepping ended the previous step at an impact. The bodies were already
        // integrated then, so this step only carries on with the remaining impacts.
        if (mStepComplete)
        {
            const ProfileTimer timer(Profile, &Profile::Solve);
            Solve(step);
        }
        if (ContinuousPhysics)
        {
            const ProfileTimer timer(Profile, &Profile::SolveTOI);
            SolveTOI(step);
        }
        // Set only for steps of positive length, so a zero step in between does not spoil the next
        // ratio.
        mInvDt0 = step.InvDt;
    }
    if (IsAutoClearForces)
        ClearForces();
}

// Returns the cache itself, not a copy. The loops of a step can rely on it because bodies are
// neither created nor destroyed under the lock.
const std::vector<Body*>& World::NonStaticBodies()
{
    if (!std::exchange(mIsNonStaticCacheValid, true))
    {
        mNonStaticBodies.clear();
        for (Body& body : mBodies)
            if (body.mType != BodyType::StaticBody)
                mNonStaticBodies.push_back(&body);
    }
    return mNonStaticBodies;
}

void World::Solve(const TimeStep& step)
{
    for (Body* body : NonStaticBodies())
        body->mIsInIsland = false;
    for (Contact& contact : mContactManager.Contacts())
        contact.mIsInIsland = false;
    for (Joint& joint : mJoints)
        joint.mIsInIsland = false;

    for (Body* seed : NonStaticBodies())
    {
        // A sleeping body starts no island, but an awake neighbour can still draw it into one.
        if (seed->mIsInIsland || !seed->mIsActive || !seed->mIsAwake)
            continue;
        CollectIsland(*seed);
        mIsland.Solve(step, Gravity, mAllowSleep, mContactManager.listener, Profile);
        // A static body may belong to several islands.
        for (Body* body : mIsland.Bodies())
            if (body->mType == BodyType::StaticBody)
                body->mIsInIsland = false;
    }

    const ProfileTimer timer(Profile, &Profile::Broadphase);
    // The flag is still set on each non-static body that was solved, and so picks out those whose
    // proxies must follow. The search for pairs comes after all of them have moved.
    for (Body* body : NonStaticBodies())
        if (body->mIsInIsland)
            body->SynchronizeFixtures();
    mContactManager.FindNewContacts();
}

// A body is flagged when it is pushed, not when it is popped, so it enters the island once even if
// several neighbours reach it.
void World::CollectIsland(Body& seed)
{
    mIsland.Clear();
    mSolveStack.clear();
    const auto visit = [this](Body& body)
    {
        if (body.mIsInIsland)
            return;
        body.mIsInIsland = true;
        mSolveStack.push_back(&body);
    };

    visit(seed);
    while (!mSolveStack.empty())
    {
        Body& body = *mSolveStack.back();
        mSolveStack.pop_back();
        mIsland.Add(body);
        if (!body.mIsAwake)
            body.SetAwake(true);
        // The search stops at static bodies. Otherwise two crates that merely stand on the same
        // floor would become one island and could only sleep together.
        if (body.mType == BodyType::StaticBody)
            continue;

        for (const ContactEdge& edge : body.mContactEdges)
        {
            Contact& contact = *edge.Contact;
            // Each contact is reachable from both of its bodies, hence the flag. Contacts that are
            // disabled, not touching or sensors transmit no force and so connect nothing.
            if (contact.mIsInIsland || !contact.mIsEnabled || !contact.mIsTouching || contact.IsSensor())
                continue;
            contact.mIsInIsland = true;
            mIsland.Add(contact);
            visit(*edge.Other);
        }
        for (const JointEdge& edge : body.mJointEdges)
        {
            if (edge.Joint->mIsInIsland || !edge.Other->IsActive())
                continue;
            edge.Joint->mIsInIsland = true;
            mIsland.Add(*edge.Joint);
            visit(*edge.Other);
        }
    }
}

void World::SolveTOI(const TimeStep& step)
{
    // Skipped when a sub-stepped step is resumed: the sweeps' start times, cached impact times and
    // counts must then carry over.
    if (mStepComplete)
    {
        for (Body* body : NonStaticBodies())
        {
            body->mIsInIsland = false;
            body->mSweep.Alpha0 = 0;
        }
        for (Contact& contact : mContactManager.Contacts())
        {
            contact.mIsInIsland = contact.mHasToi = false;
            contact.mToiCount = 0;
        }
    }

    mStepComplete = true;
    while (true)
    {
        Contact* first = nullptr;
        // Slightly below 1, so that the 1 returned for no impact is not chosen, nor is an impact
        // at the very end of the step. With the strict comparison below, the contact nearer the
        // front of the list wins a tie, which keeps the order deterministic.
        FP earliest = 1 - 10 * PhysicsSettings::Epsilon;
        for (Contact& contact : mContactManager.Contacts())
        {
            const FP time = GetTimeOfImpact(contact);
            if (time < earliest)
            {
                earliest = time;
                first = &contact;
            }
        }
        if (!first)
            return;
        // One impact can change the times of others, so the search starts over after each. It ends
        // when no contact is early enough, or after the first solved impact when sub-stepping.
        if (!SolveImpact(*first, earliest, step) || !SubStepping)
            continue;
        mStepComplete = false;
        return;
    }
}

FP World::GetTimeOfImpact(Contact& contact)
{
    // Bounds the work on a pair that keeps colliding: with a limit of 8, counts 0 to 8 pass and 9
    // is turned away.
    if (!contact.mIsEnabled || contact.mToiCount > PhysicsSettings::MaxSubSteps)
        return 1;
    if (contact.mHasToi)
        return contact.mToi;

    // Between two dynamic bodies, only a bullet gets continuous collision.
    const Fixture& a = contact.FixtureA();
    const Fixture& b = contact.FixtureB();
    Body& bodyA = a.GetBody();
    Body& bodyB = b.GetBody();
    const auto needsCare = [](const Body& body) { return body.mIsBullet || body.mType != BodyType::DynamicBody; };
    if ((!bodyA.CanMove() && !bodyB.CanMove()) || (!needsCare(bodyA) && !needsCare(bodyB)) || contact.IsSensor())
        return 1;
    // The AABBs are swept over the whole step.
    if (!CollisionUtils::TestOverlap(contact.mProxyA->AABB, contact.mProxyB->AABB))
        return 1;

    // Both sweeps must begin at the same time.
    const FP start = FPMath::Max(bodyA.mSweep.Alpha0, bodyB.mSweep.Alpha0);
    for (Body* body : {&bodyA, &bodyB})
        if (body->mSweep.Alpha0 < start && body->mType != BodyType::StaticBody)
            body->mSweep.Advance(start);

    const ToiInput input{a.GetShape().GetDistanceProxy(contact.ChildIndexA()),
                         b.GetShape().GetDistanceProxy(contact.ChildIndexB()), bodyA.mSweep, bodyB.mSweep, 1};
    const ToiOutput output = TimeOfImpact::ComputeTimeOfImpact(input);
    // The result is a fraction of what was left after start, so it is mapped back to the whole
    // step: start 0.5 and time 0.5 give 0.75. A result other than touching counts as no impact.
    contact.mToi =
        output.State == ToiOutput::ToiState::Touching ? FPMath::Min(start + (1 - start) * output.Time, 1) : FP::One;
    contact.mHasToi = true;
    return contact.mToi;
}

bool World::SolveImpact(Contact& first, FP time, const TimeStep& step)
{
    // Advances a body to the time of impact and updates the contact; rolls back if it does not touch.
    const auto comeIntoTouch = [&](Contact& contact, std::initializer_list<Body*> bodies)
    {
        // Room for two bodies, the most that a call below passes.
        Sweep backups[2];
        size_t count = 0;
        for (Body* body : bodies)
        {
            backups[count++] = body->mSweep;
            body->Advance(time);
        }
        // The update may call the listener, which can disable the contact; that counts as not
        // touching and is rolled back too.
        contact.Update(mContactManager.listener);
        if (contact.mIsEnabled && contact.mIsTouching)
            return true;
        count = 0;
        for (Body* body : bodies)
        {
            body->mSweep = backups[count++];
            body->SynchronizeTransform();
        }
        return false;
    };

    Body& bodyA = first.FixtureA().GetBody();
    Body& bodyB = first.FixtureB().GetBody();
    first.mHasToi = false;
    ++first.mToiCount;
    if (!comeIntoTouch(first, {&bodyA, &bodyB}))
    {
        // Disabled, the contact yields 1 in GetTimeOfImpact, so SolveTOI does not pick it again
        // straight away.
        first.mIsEnabled = false;
        return false;
    }
    bodyA.SetAwake(true);
    bodyB.SetAwake(true);

    mIsland.Clear();
    const auto join = [this](Body& body)
    {
        body.mIsInIsland = true;
        mIsland.Add(body);
    };
    // The pair must come first: Island::SolveTOI takes bodies 0 and 1 for the ones that collided.
    join(bodyA);
    join(bodyB);
    mIsland.Add(first);
    first.mIsInIsland = true;

    // What else the two touch stops them too. Other bodies that move freely are left for the next step.
    for (Body* body : {&bodyA, &bodyB})
    {
        if (body->mType != BodyType::DynamicBody)
            continue;
        for (const ContactEdge& edge : body->mContactEdges)
        {
            if (mIsland.Contacts().size() == PhysicsSettings::MaxToiContacts)
                break;
            Contact& contact = *edge.Contact;
            Body& other = *edge.Other;
            if (contact.mIsInIsland || contact.IsSensor() ||
                (other.mType == BodyType::DynamicBody && !body->mIsBullet && !other.mIsBullet))
                continue;
            // A body in the island already stands at the time of impact, so only the contact is
            // updated. Another one is advanced first, and put back if the two do not touch.
            const bool touches = other.mIsInIsland ? comeIntoTouch(contact, {}) : comeIntoTouch(contact, {&other});
            if (!touches)
                continue;
            contact.mIsInIsland = true;
            mIsland.Add(contact);
            // The contact is new but the body is not: joining it twice would give it two places in
            // the solver's arrays.
            if (other.mIsInIsland)
                continue;
            if (other.mType != BodyType::StaticBody)
                other.SetAwake(true);
            join(other);
        }
    }

    TimeStep rest = step;
    // Only the time after the impact is left: at 0.75 of a step of 0.02, that is 0.005.
    rest.Dt = (1 - time) * step.Dt;
    rest.InvDt = 1 / rest.Dt;
    rest.DtRatio = 1;
    rest.PositionIterations = 20;
    rest.WarmStarting = false;
    mIsland.SolveTOI(rest, mContactManager.listener);

    // The bodies have moved: their cached times of impact are invalid.
    for (Body* body : mIsland.Bodies())
    {
        body->mIsInIsland = false;
        if (body->mType != BodyType::DynamicBody)
            continue;
        // The proxies must cover the new motion before new pairs are sought. All contacts of a
        // moved body lose their cached time, including those outside the island, since its path
        // has changed.
        body->SynchronizeFixtures();
        for (const ContactEdge& edge : body->mContactEdges)
            edge.Contact->mHasToi = edge.Contact->mIsInIsland = false;
    }
    // Pairs found here join the contact list at once, so SolveTOI can still handle their impacts
    // within this step.
    mContactManager.FindNewContacts();
    return true;
}

} // namespace brigade::physics

/*
 * Moves one group of connected bodies through a step as a unit. The caller empties the island,
 * adds bodies, contacts and joints, then calls Solve for a whole step or SolveTOI for what remains
 * after an impact. Both copy the bodies' state into position and velocity arrays, let the solvers
 * work on those through mData, and write the result back in CopyBack; until then the bodies keep
 * their old pose. A body's place in mBodies is its index in both arrays.
 */
#include "physics/dynamics/Island.h"

#include "physics/common/MathExtensions.h"
#include "physics/dynamics/Body.h"
#include "physics/dynamics/Contact.h"

namespace brigade::physics
{

namespace
{

constexpr FP linTolSqr = PhysicsSettings::LinearSleepTolerance * PhysicsSettings::LinearSleepTolerance;
constexpr FP angTolSqr = PhysicsSettings::AngularSleepTolerance * PhysicsSettings::AngularSleepTolerance;

// Dividing by 1 + dt * damping instead of subtracting keeps the factor between 0 and 1 however
// strong a positive damping is: dt 0.5 and damping 2 give 1 / 2.
FP DampingFactor(FP damping, FP dt)
{
    return damping == 0 ? FP::One : 1 / (1 + dt * damping);
}

} // namespace

void Island::Clear()
{
    mBodies.clear();
    mContacts.clear();
    mJoints.clear();
}

void Island::Add(Body& body)
{
    // Valid for this island only: a static body shared by several islands gets a new index in
    // each.
    body.mIslandIndex = static_cast<int>(mBodies.size());
    mBodies.push_back(&body);
}

void Island::Solve(const TimeStep& step, FPVector2 gravity, bool allowSleep, IContactListener* listener,
                   Profile* profile)
{
    {
        const ProfileTimer timer(profile, &Profile::SolveInit);
        IntegrateVelocities(step, gravity);
        // The raw pointers are taken only after IntegrateVelocities has filled both arrays, since
        // growing them could move their storage.
        mData = {step, mPositions.data(), mVelocities.data()};
        mContactSolver.Initialize(mData, mContacts, mBodies);
        if (step.WarmStarting)
            mContactSolver.WarmStart();
        for (Joint* joint : mJoints)
            joint->InitVelocityConstraints(mData);
    }
    {
        const ProfileTimer timer(profile, &Profile::SolveVelocity);
        for (int i = 0; i < step.VelocityIterations; ++i)
        {
            // Joints go first, so that contacts have the last word in each iteration and a joint
            // is less able to push bodies into each other.
            for (Joint* joint : mJoints)
                joint->SolveVelocityConstraints(mData);
            mContactSolver.SolveVelocityConstraints();
        }
        mContactSolver.StoreImpulses();
    }

    const ProfileTimer timer(profile, &Profile::SolvePosition);
    // Positions advance with the solved velocities, not with those from the start of the step.
    IntegratePositions(step.Dt);
    const bool isSettled = SolvePositions(step.PositionIterations);
    CopyBack();
    Report(listener);
    if (allowSleep)
        PutToSleep(step.Dt, isSettled);
}

void Island::SolveTOI(const TimeStep& subStep, IContactListener* listener)
{
    mPositions.clear();
    mVelocities.clear();
    for (const Body* body : mBodies)
    {
        mPositions.push_back({body->mSweep.C, body->mSweep.A});
        mVelocities.push_back({body->mLinearVelocity, body->mAngularVelocity});
    }
    mData = {subStep, mPositions.data(), mVelocities.data()};

    // Resolves the penetration at the time of impact before the rest of the step.
    mContactSolver.Initialize(mData, mContacts, mBodies);
    for (int i = 0; i < subStep.PositionIterations && !mContactSolver.SolveTOIPositionConstraints(0, 1); ++i)
        ;
    // Bodies 0 and 1 are the impact pair, which the caller must add first. Their sweeps now start
    // from the corrected pose.
    for (int i = 0; i < 2; ++i)
    {
        mBodies[i]->mSweep.C0 = mPositions[i].Center;
        mBodies[i]->mSweep.A0 = mPositions[i].Angle;
    }

    // The impulses of a sub-step would be a bad warm start: they are not stored.
    mContactSolver.Initialize(mData, mContacts, mBodies);
    for (int i = 0; i < subStep.VelocityIterations; ++i)
        mContactSolver.SolveVelocityConstraints();
    IntegratePositions(subStep.Dt);
    CopyBack();
    Report(listener);
}

void Island::IntegrateVelocities(const TimeStep& step, FPVector2 gravity)
{
    mPositions.clear();
    mVelocities.clear();
    for (Body* body : mBodies)
    {
        FPVector2 v = body->mLinearVelocity;
        FP w = body->mAngularVelocity;
        if (body->mType == BodyType::DynamicBody)
        {
            v += step.Dt * (body->GravityScale * gravity + body->mInvMass * body->mForce);
            w += step.Dt * body->mInvInertia * body->mTorque;
            v *= DampingFactor(body->LinearDamping, step.Dt);
            w *= DampingFactor(body->AngularDamping, step.Dt);
        }
        // The old pose becomes the start of the sweep, CopyBack sets its end, and continuous
        // collision later searches between the two.
        body->mSweep.C0 = body->mSweep.C;
        body->mSweep.A0 = body->mSweep.A;
        mPositions.push_back({body->mSweep.C, body->mSweep.A});
        mVelocities.push_back({v, w});
    }
}

void Island::IntegratePositions(FP dt)
{
    for (size_t i = 0; i < mBodies.size(); ++i)
    {
        Velocity& velocity = mVelocities[i];
        const FPVector2 translation = dt * velocity.V;
        // The components are tested first, so that a huge translation is never squared beyond the
        // fixed-point range. The velocity itself is cut, so the body also leaves the step slower:
        // with a limit of 2, a translation of 8 leaves a quarter.
        if (FPMath::Max(FP::Abs(translation.X), FP::Abs(translation.Y)) > PhysicsSettings::MaxTranslation ||
            translation.LengthSquared() > PhysicsSettings::MaxTranslationSquared)
            velocity.V *= PhysicsSettings::MaxTranslation / Length(translation);
        const FP turn = FP::Abs(dt * velocity.W);
        if (turn > PhysicsSettings::MaxRotation)
            velocity.W *= PhysicsSettings::MaxRotation / turn;

        mPositions[i].Center += dt * velocity.V;
        mPositions[i].Angle += dt * velocity.W;
    }
}

bool Island::SolvePositions(int iterations)
{
    for (int i = 0; i < iterations; ++i)
    {
        // The &= below does not short-circuit: each joint is corrected even when a contact is
        // still off.
        bool isSettled = mContactSolver.SolvePositionConstraints();
        for (Joint* joint : mJoints)
            isSettled &= joint->SolvePositionConstraints(mData);
        if (isSettled)
            return true;
    }
    return false;
}

void Island::CopyBack()
{
    for (size_t i = 0; i < mBodies.size(); ++i)
    {
        Body& body = *mBodies[i];
        body.mSweep.C = mPositions[i].Center;
        body.mSweep.A = mPositions[i].Angle;
        body.mLinearVelocity = mVelocities[i].V;
        body.mAngularVelocity = mVelocities[i].W;
        body.SynchronizeTransform();
    }
}

void Island::Report(IContactListener* listener) const
{
    if (!listener)
        return;
    for (size_t i = 0; i < mContacts.size(); ++i)
        listener->PostSolve(*mContacts[i], mContactSolver.GetContactImpulse(i));
}

void Island::PutToSleep(FP dt, bool isSettled)
{
    // The island sleeps as a whole, so its least rested body decides: times of 0.9 and 0.2 count
    // as 0.2. A body that moves or may not sleep resets its time to zero and keeps the others
    // awake.
    FP shortest = FP::MaxValue;
    for (Body* body : mBodies)
    {
        if (body->mType == BodyType::StaticBody)
            continue;
        const bool isMoving = body->mAngularVelocity * body->mAngularVelocity > angTolSqr ||
                              body->mLinearVelocity.LengthSquared() > linTolSqr;
        body->mSleepTime = !body->mAutoSleep || isMoving ? FP::Zero : body->mSleepTime + dt;
        shortest = FPMath::Min(shortest, body->mSleepTime);
    }
    if (shortest >= PhysicsSettings::TimeToSleep && isSettled)
        for (Body* body : mBodies)
            body->SetAwake(false);
}

} // namespace brigade::physics

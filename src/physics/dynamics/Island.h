#pragma once

#include "physics/common/Profile.h"
#include "physics/common/WorkList.h"
#include "physics/dynamics/ContactSolver.h"

#include <vector>

namespace brigade::physics
{

class Joint;

/// A connected component of the graph of bodies, contacts and joints, which is solved as a unit.
class Island
{
public:
    void Clear();
    void Add(Body& body);
    void Add(Contact& contact) { mContacts.push_back(&contact); }
    void Add(Joint& joint) { mJoints.push_back(&joint); }
    const std::vector<Body*>& Bodies() const { return mBodies; }
    const std::vector<Contact*>& Contacts() const { return mContacts; }

    /// Integrates and solves one step.
    void Solve(const TimeStep& step, FPVector2 gravity, bool allowSleep, IContactListener* listener, Profile* profile);
    /// Solves the rest of a step after the time of impact of the first two bodies.
    void SolveTOI(const TimeStep& subStep, IContactListener* listener);

private:
    void IntegrateVelocities(const TimeStep& step, FPVector2 gravity);
    void IntegratePositions(FP dt);
    bool SolvePositions(int iterations);
    void CopyBack();
    void Report(IContactListener* listener) const;
    void PutToSleep(FP dt, bool isSettled);

    WorkList<Body*> mBodies;
    WorkList<Contact*> mContacts;
    WorkList<Joint*> mJoints;
    WorkList<Position> mPositions;
    WorkList<Velocity> mVelocities;
    ContactSolver mContactSolver;
    SolverData mData;
};

} // namespace brigade::physics

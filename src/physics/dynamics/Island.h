#pragma once

#include "physics/common/Profile.h"
#include "physics/dynamics/ContactSolver.h"

#include <vector>

namespace brigade::physics
{

class Joint;

/// Bodies that touch or are tied together, and are solved together.
class Island
{
public:
    void Clear();
    void Add(Body& body);
    void Add(Contact& contact) { mContacts.push_back(&contact); }
    void Add(Joint& joint) { mJoints.push_back(&joint); }
    const std::vector<Body*>& Bodies() const { return mBodies; }
    const std::vector<Contact*>& Contacts() const { return mContacts; }

    /// Takes the bodies through one step.
    void Solve(const TimeStep& step, FPVector2 gravity, bool allowSleep, IContactListener* listener, Profile* profile);
    /// Takes them through what is left of a step after the first two bodies came into touch.
    void SolveTOI(const TimeStep& subStep, IContactListener* listener);

private:
    void IntegrateVelocities(const TimeStep& step, FPVector2 gravity);
    void IntegratePositions(FP dt);
    bool SolvePositions(int iterations);
    void CopyBack();
    void Report(IContactListener* listener) const;
    void PutToSleep(FP dt, bool isSettled);

    std::vector<Body*> mBodies;
    std::vector<Contact*> mContacts;
    std::vector<Joint*> mJoints;
    std::vector<Position> mPositions;
    std::vector<Velocity> mVelocities;
    ContactSolver mContactSolver;
    SolverData mData;
};

} // namespace brigade::physics

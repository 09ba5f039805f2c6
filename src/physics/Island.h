/*
 * Gathers a group of bodies, contacts and joints through Add and hands them to Solve as one. The
 * island holds plain pointers and owns none of the three kinds. They must therefore stay alive
 * from Add until the island is cleared or no longer used.
 */
#pragma once

#include "physics/ContactSolver.h"
#include "physics/Profile.h"
#include "physics/SolverData.h"

#include <vector>

namespace brigade::physics
{

class Body;
class Contact;
class IContactListener;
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

    /// One whole step.
    void Solve(const TimeStep& step, FPVector2 gravity, bool allowSleep, IContactListener* listener, Profile* profile);

private:
    std::vector<Body*> mBodies;
    std::vector<Contact*> mContacts;
    std::vector<Joint*> mJoints;
    std::vector<Position> mPositions;
    std::vector<Velocity> mVelocities;
    ContactSolver mContactSolver;
};

} // namespace brigade::physics

#pragma once

#include <chrono>

namespace brigade::physics
{

/// Timings of the last step, in milliseconds. Not deterministic: nothing in a battle may read it.
struct Profile
{
    double Step = 0, Collide = 0, Solve = 0, SolveInit = 0, SolveVelocity = 0, SolvePosition = 0, Broadphase = 0,
           SolveTOI = 0;
};

/// A scoped timer that adds to one field of a profile, if there is one.
class ProfileTimer
{
public:
    ProfileTimer(Profile* profile, double Profile::*field) : mField(profile ? &(profile->*field) : nullptr)
    {
        if (mField)
            mStart = std::chrono::steady_clock::now();
    }
    ~ProfileTimer()
    {
        if (mField)
            *mField += std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - mStart).count();
    }
    ProfileTimer(const ProfileTimer&) = delete;
    ProfileTimer& operator=(const ProfileTimer&) = delete;

private:
    double* mField;
    std::chrono::steady_clock::time_point mStart;
};

} // namespace brigade::physics

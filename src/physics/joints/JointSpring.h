#pragma once

#include "physics/common/PhysicsSettings.h"

namespace brigade::physics
{

/// Lets a joint give way like a damped spring that is stable at any stiffness. By default it does not give way.
struct JointSpring
{
    JointSpring() = default;
    /// A frequency of 0 makes a spring without any force.
    JointSpring(FP frequencyHz, FP dampingRatio, FP dt)
    {
        const FP omega = 2 * PhysicsSettings::Pi * frequencyHz;
        const FP slowness = 2 * dampingRatio + dt * omega;
        const FP stiffness = dt * omega * slowness;
        Firmness = stiffness / (1 + stiffness);
        Pull = omega / slowness;
    }

    FP Firmness = 1; ///< from 0 to 1, how much of a rigid joint's impulse it takes over
    FP Pull;         ///< the speed towards rest that it asks for, for each unit that it is stretched

    /// What to add to the impulse given so far, when a rigid joint would add the given one.
    template <typename Impulse>
    Impulse Soften(Impulse rigid, Impulse soFar) const
    {
        return Firmness * rigid - (1 - Firmness) * soFar;
    }
};

} // namespace brigade::physics

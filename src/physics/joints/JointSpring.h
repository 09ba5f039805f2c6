#pragma once

#include "physics/common/PhysicsSettings.h"

namespace brigade::physics
{

/// A soft constraint: an implicit damped spring, stable at any stiffness. Rigid by default.
struct JointSpring
{
    JointSpring() = default;
    /// A frequency of 0 makes a spring without any force.
    JointSpring(FP frequencyHz, FP dampingRatio, FP dt)
    {
        const FP omega = 2 * PhysicsSettings::Pi * frequencyHz;
        const FP slowness = 2 * dampingRatio + dt * omega;
        const FP stiffness = dt * omega * slowness;
        massScale = stiffness / (1 + stiffness);
        biasRate = omega / slowness;
    }

    FP massScale = 1; ///< from 0 to 1, the fraction of the rigid impulse that is applied
    FP biasRate;      ///< the bias velocity for each unit of position error

    /// The soft impulse for a rigid one, given the accumulated impulse.
    template <typename Impulse>
    Impulse Soften(Impulse rigid, Impulse accumulated) const
    {
        return massScale * rigid - (1 - massScale) * accumulated;
    }
};

} // namespace brigade::physics

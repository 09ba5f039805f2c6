#pragma once

#include "battle/map/bodies/PhysicsComponent.h"

namespace brigade
{

/// A dynamic circle that never sleeps, for scripts.
class PhysicsSphereComponent final : public PhysicsComponent
{
public:
    using PhysicsComponent::PhysicsComponent;

    /// Builds the body: a sensor as a missile or trap, damped in the layer Dynamic. A missile flies in a vertical plane
    /// of its own, 20 units aside.
    void Initialize(FPVector pos, FPVector rot, FP radius, EnumGroup group);

    FP Radius() const { return mRadius; }
    /// Does not resize the body.
    void SetRadius(FP radius) { mRadius = radius; }

private:
    FP mRadius;
};

} // namespace brigade

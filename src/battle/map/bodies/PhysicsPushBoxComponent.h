#pragma once

#include "battle/map/bodies/PhysicsBoxComponent.h"

namespace brigade
{

/// The body of a station that chefs push: dynamic, and slowed by damping.
class PhysicsPushBoxComponent final : public PhysicsBoxComponent
{
public:
    using PhysicsBoxComponent::Initialize;
    using PhysicsBoxComponent::PhysicsBoxComponent;

    void Initialize(FPVector pos, FP angle, FPVector size, EnumGroup group, bool isCalLattice, bool isWalkAble,
                    EDecimalToInt decimalEnum = EDecimalToInt::Round) override;

    /// The linear damping of pushed stations, a battle option.
    static FP GetLineDamping();
};

} // namespace brigade

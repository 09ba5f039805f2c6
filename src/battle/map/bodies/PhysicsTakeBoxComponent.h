#pragma once

#include "battle/map/bodies/PhysicsBoxComponent.h"

namespace brigade
{

/// The body of a station that chefs carry: dynamic, but too heavy to be pushed.
class PhysicsTakeBoxComponent final : public PhysicsBoxComponent
{
public:
    using PhysicsBoxComponent::Initialize;
    using PhysicsBoxComponent::PhysicsBoxComponent;

    void Initialize(FPVector pos, FP angle, FPVector size, EnumGroup group, bool isCalLattice, bool isWalkAble,
                    EDecimalToInt decimalEnum = EDecimalToInt::Round) override;
};

} // namespace brigade

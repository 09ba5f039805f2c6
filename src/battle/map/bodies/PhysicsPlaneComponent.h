#pragma once

#include "battle/map/bodies/PhysicsBoxComponent.h"

namespace brigade
{

/// A floor, a platform or a death zone. In the layer Ground it is a sensor, so that chefs pass over it.
class PhysicsPlaneComponent final : public PhysicsBoxComponent
{
public:
    using PhysicsBoxComponent::Initialize;
    using PhysicsBoxComponent::PhysicsBoxComponent;

    void Initialize(const PB_MapPositionInfo& pos, const PB_MapDTMInfo& dtm, EnumGroup group, bool isCalLattice,
                    bool isWalkAble, EDecimalToInt decimalEnum = EDecimalToInt::Round) override;
};

} // namespace brigade

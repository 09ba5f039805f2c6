#include "battle/map/bodies/PhysicsTakeBoxComponent.h"

namespace brigade
{

void PhysicsTakeBoxComponent::Initialize(FPVector pos, FP angle, FPVector size, EnumGroup group, bool isCalLattice,
                                         bool isWalkAble, EDecimalToInt decimalEnum)
{
    // Unlike the others, this box knows its size outside the lattice too.
    SetSize(size);
    SetWalkPriority(pos, size);
    if (!InitializeLooseBox(pos, angle, size, group))
        return;

    physics::Body& body = *Body();
    body.LinearDamping = body.AngularDamping = FP::MaxValue;
    body.SetMassData({FP::MaxValue, {}, 0});
    body.IsAlwaysAwake = true;
    InitLattice(isCalLattice, pos, size, isWalkAble, decimalEnum);
}

} // namespace brigade

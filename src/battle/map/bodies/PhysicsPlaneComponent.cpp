/*
 * Turns the position, angle and size of a map record into a box body with friction 0.8, then
 * passes the same position and size to the lattice. If InitializeBox returns false, the sensor and
 * lattice steps are skipped.
 */
#include "battle/map/bodies/PhysicsPlaneComponent.h"

namespace brigade
{

void PhysicsPlaneComponent::Initialize(const PB_MapPositionInfo& pos, const PB_MapDTMInfo& dtm, EnumGroup group,
                                       bool isCalLattice, bool isWalkAble, EDecimalToInt decimalEnum)
{
    const FPVector position = MapRecords::Position(pos);
    const FPVector size = MapRecords::Size(dtm);
    physics::FixtureDef fixtureDef;
    fixtureDef.Friction = FP::Ratio(8, 10);
    if (!InitializeBox(position, MapRecords::Angle(pos), size, {}, fixtureDef, group))
        return;

    if (group == EnumGroup::Ground)
        SetIsSensor(true);
    InitLattice(isCalLattice, position, size, isWalkAble, decimalEnum);
}

} // namespace brigade

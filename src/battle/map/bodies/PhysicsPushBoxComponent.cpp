/*
 * Builds a loose box body, slows it with the damping from the battle options and then sets up its
 * lattice part. If InitializeLooseBox returns false, both later steps are skipped.
 */
#include "battle/map/bodies/PhysicsPushBoxComponent.h"

#include "config/DataManager.h"

#include "keywords_client.pb.h"

namespace brigade
{

void PhysicsPushBoxComponent::Initialize(FPVector pos, FP angle, FPVector size, EnumGroup group, bool isCalLattice,
                                         bool isWalkAble, EDecimalToInt decimalEnum)
{
    if (!InitializeLooseBox(pos, angle, size, group))
        return;
    SetLinearDamping(GetLineDamping());
    InitLattice(isCalLattice, pos, size, isWalkAble, decimalEnum);
}

FP PhysicsPushBoxComponent::GetLineDamping()
{
    return DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_STATION_LINE_DAMPING);
}

} // namespace brigade

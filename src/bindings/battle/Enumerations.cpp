#include "battle/engine/EnginePeriod.h"
#include "battle/engine/LockStepMode.h"
#include "battle/entities/AbstractMoveable.h"
#include "battle/kitchen/StationType.h"
#include "battle/kitchen/utensils/PlateState.h"
#include "battle/map/AreaData.h"
#include "battle/map/DiagonalMovement.h"
#include "battle/map/Direction.h"
#include "battle/map/bodies/EnumGroup.h"
#include "battle/orders/OrderQuality.h"
#include "battle/properties/PlayerData.h"
#include "battle/stages/npcs/Npc.h"
#include "battle/statistics/BattleRecords.h"
#include "battle/types/AIContainerType.h"
#include "battle/types/CookingFoodAction.h"
#include "battle/types/FightMode.h"
#include "battle/types/FireType.h"
#include "battle/types/KindTraits.h"
#include "battle/types/NPCType.h"
#include "battle/types/OverConditionType.h"
#include "battle/types/OverConditionWinType.h"
#include "battle/types/TalentSkillType.h"
#include "bindings/battle/BattleType.h"
#include "core/Enumerators.h"
#include "data/SingleCommand.h"
#include "physics/dynamics/Body.h"

namespace brigade
{
namespace
{

/// Makes the enumerations a global table each; they are given by their highest enumerators. Those that are added above
/// them later are found too.
template <auto... Highest>
void BindUpTo(ScriptMachine& scripts)
{
    constexpr int room = 32;
    (scripts.SetConstants(std::string(TypeName<decltype(Highest)>()).c_str(),
                          EnumeratorsUpTo<static_cast<decltype(Highest)>(static_cast<int>(Highest) + room)>()),
     ...);
}

} // namespace

void BindBattleEnumerations(ScriptMachine& scripts)
{
    BindUpTo<LockStepMode::Server, EnginePeriod::Settle, FightMode::Pve, Team::TeamD, OverConditionWinType::Continue,
             OverConditionType::FinishSpecificOrder, FireType::Spread, OrderQuality::Gold, OBRecordType::ORDER>(
        scripts);
    // These four number the kinds of container.
    constexpr int lastKind = KindTraits::LastType;
    BindUpTo<ContainerType{lastKind}, StationType{lastKind}, AIContainerType{lastKind}, CookingFoodAction{lastKind}>(
        scripts);
    BindUpTo<KitchenUtensilState::OverCooked, PlateState::Dirty, PlayerHandle::Take, InteractiveAuthority::All,
             AppendAttributeType::ExtraWarningValue>(scripts);
    BindUpTo<PlayerStateType::Fishing, DeathTriggerType::Max, NPCType::Cat, NpcState::Stop,
             TalentSkillType::GenerateFood>(scripts);
    BindUpTo<CPropType::End, PropGroup::FoodProp, PropOPType::D, EffectType::Max, Superposition::LevelUp,
             PlayerDataState::Magnet, PlayerImmunityLabel::ImmunityRestrictMove>(scripts);
    BindUpTo<Direction::Max, DiagonalMovement::OnlyWhenNoObstacles, AreaType::Block, EnumGroup::Max,
             physics::BodyType::DynamicBody, GMCommandType::Failure>(scripts);
}

} // namespace brigade

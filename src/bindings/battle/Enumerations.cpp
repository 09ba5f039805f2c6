#include "battle/engine/EnginePeriod.h"
#include "battle/engine/LockStepMode.h"
#include "battle/entities/AbstractMoveable.h"
#include "battle/kitchen/StationType.h"
#include "battle/kitchen/utensils/PlateState.h"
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
#include "battle/types/NPCType.h"
#include "battle/types/OverConditionType.h"
#include "battle/types/OverConditionWinType.h"
#include "battle/types/TalentSkillType.h"
#include "bindings/battle/BattleType.h"
#include "data/SingleCommand.h"
#include "physics/dynamics/Body.h"

#include <algorithm>

namespace brigade
{
namespace
{

/// Holds "Values = {brigade::Team::NoTeam, (brigade::Team)7}", with brackets that depend on the compiler.
template <auto... Values>
const char* Spelling()
{
    return __PRETTY_FUNCTION__;
}

/// The enumerators in the spelling of the values 0, 1, 2 ...; a number that has none is spelled as a cast.
std::map<std::string, int> EnumeratorsIn(std::string_view spelling)
{
    std::map<std::string, int> enumerators;
    spelling.remove_prefix(spelling.find("Values = ") + 10);
    spelling = spelling.substr(0, spelling.find_first_of("}>"));
    for (int number = 0; !spelling.empty(); ++number)
    {
        const std::string_view value = spelling.substr(0, spelling.find(','));
        if (value.find('(') == value.npos && value.find(':') != value.npos)
            enumerators.emplace(value.substr(value.rfind(':') + 1), number);
        spelling.remove_prefix(std::min(value.size() + 1, spelling.size()));
    }
    return enumerators;
}

/// Makes the enumerations a global table each; they are given by their highest enumerators.
template <auto... Highest>
void BindUpTo(ScriptMachine& scripts)
{
    const auto bind = [&]<class Enum, int... Numbers>(Enum, std::integer_sequence<int, Numbers...>)
    {
        scripts.SetConstants(std::string(TypeName<Enum>()).c_str(),
                             EnumeratorsIn(Spelling<static_cast<Enum>(Numbers)...>()));
    };
    (bind(Highest, std::make_integer_sequence<int, static_cast<int>(Highest) + 1>()), ...);
}

} // namespace

void BindBattleEnumerations(ScriptMachine& scripts)
{
    BindUpTo<LockStepMode::Server, EnginePeriod::Settle, FightMode::Pve, Team::TeamD, OverConditionWinType::Continue,
             OverConditionType::FinishSpecificOrder, FireType::Spread, OrderQuality::Gold, OBRecordType::ORDER>(
        scripts);
    BindUpTo<ContainerType::Spray, StationType::Spray, AIContainerType::Oven, CookingFoodAction::Roast,
             KitchenUtensilState::OverCooked, PlateState::Dirty, PlayerHandle::Take, InteractiveAuthority::All,
             AppendAttributeType::ExtraWarningValue>(scripts);
    BindUpTo<PlayerStateType::Fishing, DeathTriggerType::Max, NPCType::Cat, NpcState::Stop,
             TalentSkillType::GenerateFood>(scripts);
    BindUpTo<CPropType::End, PropGroup::FoodProp, PropOPType::D, EffectType::CutFaster, Superposition::LevelUp,
             PlayerDataState::Magnet, PlayerImmunityLabel::ImmunityRestrictMove>(scripts);
    BindUpTo<Direction::Max, EnumGroup::Max, physics::BodyType::DynamicBody, GMCommandType::Failure>(scripts);
}

} // namespace brigade

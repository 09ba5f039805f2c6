/*
 * Lets scripts read and change the properties and buffs of players, teams, tables, orders,
 * utensils and food. The shared operations are bound on PropertyData, which the specific types
 * name as their base. A buff written as a script's table enters through AddScriptedState, which
 * wraps it as a ScriptedState so that the battle can treat it like any other state.
 */
#include "battle/properties/KitchenData.h"
#include "battle/properties/PlayerData.h"
#include "battle/properties/PropUtils.h"
#include "battle/properties/TeamData.h"
#include "bindings/battle/BattleType.h"
#include "bindings/battle/ScriptedState.h"

namespace brigade
{
namespace
{

// The wrapper copies _state_id when it is built, so the script must set that field before it adds
// the table.
void AddScriptedState(PropertyData& data, const ScriptTable& state)
{
    // A ScriptedState around nil would answer default values for everything, with no error logged,
    // so nil is refused here where the script can still see the mistake.
    if (!state)
        throw std::invalid_argument("there is no state to add");
    // The state is held by a shared pointer, and the wrapper keeps its own handle to the table.
    data.AddState(std::make_shared<ScriptedState>(state));
}

/// A stored accumulator; zero for a property that the set lacks.
FP GetOPValue(PropertyData& data, CPropType id, PropOPType accumulator)
{
    // The property may be missing, so it has to be tested before it is read. A script cannot tell
    // a missing property from one whose accumulator is zero.
    const Property* const property = data.GetPropertyGroup().GetProperty(id);
    return property ? property->GetOPValue(accumulator) : FP();
}

// Change and Operation name the two overloads of AddPropOpValue and SubPropOpValue: three separate
// arguments, or one COMPropOpValue that bundles them. States can be found and deleted by number or
// by string in the same way.
void BindPropertyData(ScriptMachine& scripts)
{
    using G = PropertyGroup;
    BattleType<G>(scripts, "PropertyGroup").Queries<&G::GetPropertyValue, &G::GetPropertyDefaultValue>();

    using D = PropertyData;
    using Change = void(CPropType, PropOPType, FP);
    using Operation = void(const COMPropOpValue&);
    BattleType<D>(scripts, "PropertyData")
        .Values<&D::GetTeam, &D::GetPropGroup, &D::BindController, &D::DefaultPropertyGroup, &D::States,
                &D::PlayerStateLables>()
        .Queries<&D::GetPropertyValue, &D::GetDefaultPropertyValue, &D::ToString, &D::HasStateType, &D::HasStateInst,
                 &D::FindAllStateInst, &D::CheckRestrictState, &D::ContainerRestrictLabel, &D::ContainImmunityLabel,
                 &GetOPValue>()
        .Query<Pick<IState*(int) const>(&D::FindStateInst), Pick<IState*(std::string_view) const>(&D::FindStateInst)>(
            "FindStateInst")
        // A script's effect type is a number like a buff's id, so that form has a name of its own.
        .Query<Pick<bool(int) const>(&D::ExistState)>("ExistState")
        .Query<Pick<bool(EffectType) const>(&D::ExistState)>("ExistEffect")
        .Commands<&D::SetPropOpValue, &D::DeleteAllState, &D::RemoveAllState, &D::AddRestrictType,
                  &D::RemoveRestrictType, &D::RemoveAllRestrictType, &D::AddImmunityLabel, &D::RemoveImmunityLabel>()
        .Command<Pick<Change>(&D::AddPropOpValue), Pick<Operation>(&D::AddPropOpValue)>("AddPropOpValue")
        .Command<Pick<Change>(&D::SubPropOpValue), Pick<Operation>(&D::SubPropOpValue)>("SubPropOpValue")
        .Command<Pick<void(int)>(&D::DeleteState), Pick<void(std::string_view)>(&D::DeleteState)>("DeleteState")
        .Command<&AddScriptedState>("AddState");

    using P = PlayerData;
    BattleType<P, D>(scripts, "PlayerData")
        .Queries<&P::CheckPlayerBuffState, &P::CheckPlayerDataStates, &P::GetPlayerDataStates>()
        .Commands<&P::AddPlayerDataState, &P::RemovePlayerDataState>();
    // TeamData, like the three types after it, adds no members. It is registered so that its
    // objects have a script type with the members of PropertyData.
    BattleType<TeamData, D>(scripts, "TeamData");
    BattleType<TableData, D>(scripts, "TableData");
    BattleType<OrderData, D>(scripts, "OrderData");
    BattleType<UtensilData, D>(scripts, "UtensilData");
    BattleType<FoodData, D>(scripts, "FoodData").Commands<&FoodData::CombineFoodData>();
}

} // namespace

void BindProperties(ScriptMachine& scripts)
{
    using V = COMPropOpValue;
    // Built either empty, to be filled through the fields, or from all three parts at once.
    ScriptType<V>(scripts, "COMPropOpValue")
        .Constructor<V(), V(CPropType, PropOPType, FP)>()
        .Fields<&V::PropType, &V::PropOpType, &V::Value>();
    ScriptType<PropUtils>(scripts, "PropUtils")
        .Functions<&PropUtils::StringToPropOpValue, &PropUtils::GenerateComPropOpValue, &PropUtils::FloatStrToFixStr>();

    BindPropertyData(scripts);

    using M = PropertyManager;
    BattleType<M>(scripts, "PropertyManager")
        .Lists<&M::GetAllPropertyDataByType, &M::GetTeamAllPropertyDataByType, &M::GetAllPropertyContainerStateId>()
        .Commands<&M::AddProperty, &M::SubProperty>();
}

} // namespace brigade

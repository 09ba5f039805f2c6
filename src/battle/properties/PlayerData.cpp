/*
 * Sets up a chef's properties and picks the buff that animates. Init loads the parts that the room
 * member brings, attaches the formulas that derive values from abilities, then takes some start
 * values from the property definitions. StepStates runs the buffs, sorts them and starts the
 * animation of a new foremost one.
 */
#include "battle/properties/PlayerData.h"

#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/player/Player.h"
#include "battle/properties/PropertyCatalogue.h"
#include "battle/tables/DataProp.h"
#include "core/Debugger.h"
#include "core/InsertionSort.h"

#include <algorithm>

namespace brigade
{

namespace
{

// The formulas of a chef. x is the ability that a property derives from; A to D are its definition's parameters.

FP CookAbilityTerm(const Property& p)
{
    // The stored base is added once more at every read, so it counts twice: all clients agree on that.
    return p.Stored().Base + p.Sibling(CPropType::PlayerCookAbility);
}

// A higher ability shortens the period: with A = 1000, B = 1 and C = 100, an ability of 100 gives
// 1000 / 200 = 5.
FP ChopPeriodTerm(const Property& p)
{
    return p.A() / (p.B() * p.Sibling(CPropType::ChopAbility) + p.C());
}

FP ChopCritTerm(const Property& p)
{
    return p.A() * p.Sibling(CPropType::ChopCritAbility) / p.B() - p.C();
}

FP MasteryCritTerm(const Property& p)
{
    // PlayerChopVegCrit + 1 reads ChopVegMaster + 1, so the crit and mastery runs must stay in the
    // same order.
    const FP x = p.Sibling(CPropType::ChopVegMaster + (p.PropType() - CPropType::PlayerChopVegCrit));
    return p.Sibling(CPropType::PlayerChopCrit) + p.A() * x / p.B() - p.C();
}

FP MoveSpeedTerm(const Property& p)
{
    return (p.A() * p.Sibling(CPropType::MoveAbility) + p.B()) / p.C();
}

FP BuffEffectTerm(const Property& p)
{
    const FP x = p.Sibling(CPropType::ResistancePropAbility + (p.PropType() - CPropType::PlayerResistancePropEffect));
    return p.A() * x / (p.B() * x + p.C()) - p.D();
}

} // namespace

void PlayerData::Init(Player& chef)
{
    PropertyData::Init(chef.GetTeam(), PropGroup::PlayerProp, &chef);
    if (const RoomPlayer* member = chef.GetRoomPlayer())
    {
        // An id that the chef's group does not hold is logged and skipped, and the rest still
        // load.
        for (const auto& [number, parts] : member->props)
        {
            const auto id = static_cast<CPropType>(number);
            if (GetPropertyGroup().GetProperty(id))
                SetParts(id, parts);
            else
                Debugger::LogError("Player {0}: a chef has no property {1}", member->playerId, number);
        }
    }

    AttachFormulas();
    TakeInitValues(CPropType::PlayerChopCritPower);
    TakeInitValues(CPropType::PlayerMinRotateDegree);
    TakeInitValues(CPropType::PlayerRotateSpeed);
    TakeInitValues(CPropType::PlayerBattleModelScale);
    // Only part B is taken from the definition here.
    Property& resurrection = At(CPropType::PlayerResurrectionTime);
    resurrection.SetOpValue(PropOPType::B, resurrection.GetDataProp().initB);
    InitDefaultValues();
}

void PlayerData::AttachFormulas()
{
    SetBaseFormula(CPropType::PlayerBoilAbility, CPropType::PlayerOtherAbility, CookAbilityTerm);
    SetBaseFormula(CPropType::PlayerChopTimePeriod, ChopPeriodTerm);
    SetBaseFormula(CPropType::PlayerChopCrit, ChopCritTerm);
    SetBaseFormula(CPropType::PlayerChopVegCrit, CPropType::PlayerChopOtherCrit, MasteryCritTerm);
    SetBaseFormula(CPropType::PlayerMoveSpeed, MoveSpeedTerm);
    SetBaseFormula(CPropType::PlayerResistancePropEffect, CPropType::PlayerGainTimeEffect, BuffEffectTerm);
}

void PlayerData::Release()
{
    PropertyData::Release();
    mMarkers.clear();
    mCurrAnimationState.reset();
}

// Removes one occurrence only, so a marker held twice still passes CheckPlayerDataStates; an
// absent one changes nothing.
void PlayerData::RemovePlayerDataState(PlayerDataState marker)
{
    if (const auto found = std::ranges::find(mMarkers, marker); found != mMarkers.end())
        mMarkers.erase(found);
}

bool PlayerData::CheckPlayerDataStates(PlayerDataState marker) const
{
    return std::ranges::find(mMarkers, marker) != mMarkers.end();
}

void PlayerData::StepStates(FP deltaTime)
{
    PropertyData::StepStates(deltaTime);
    if (mStates.empty())
        return;

    SortAnimationPriority();
    const std::shared_ptr<IState> foremost = mStates.front().state;
    // The exchange stores the new foremost buff and yields the previous one, so anim_action runs
    // on a change and not in every step.
    if (std::exchange(mCurrAnimationState, foremost) != foremost)
        foremost->anim_action();
}

void PlayerData::SortAnimationPriority()
{
    // The lowest number goes first: priorities 3, 1, 2 become 1, 2, 3, and front() is the buff
    // with 1.
    InsertionSort(mStates, [](const Buff& a, const Buff& b) { return a.state->_priority() < b.state->_priority(); });
}

} // namespace brigade

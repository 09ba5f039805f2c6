/*
 * Creates utensils from one pool per kind and registers them with MoveableManager.
 */
#include "battle/kitchen/utensils/UtensilFactory.h"

#include "battle/entities/BattlePool.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "core/Debugger.h"

namespace brigade
{

namespace
{

// Null for a type without a pool; Get turns that into a log line.
Utensil* TakeUtensil(ContainerType type)
{
    switch (type)
    {
    case ContainerType::Plate:
        return BattlePool::Get<UtensilPlate>();
    case ContainerType::Pot:
        return BattlePool::Get<UtensilPot>();
    case ContainerType::MixingBowl:
        return BattlePool::Get<UtensilMixingBowl>();
    case ContainerType::RiceCookerInner:
        return BattlePool::Get<UtensilRiceCookerInner>();
    case ContainerType::Pan:
        return BattlePool::Get<UtensilPan>();
    case ContainerType::FryingBasket:
        return BattlePool::Get<UtensilFryingBasket>();
    default:
        return nullptr;
    }
}

} // namespace

Utensil* UtensilFactory::Get(ContainerType type, Team team)
{
    Utensil* const utensil = TakeUtensil(type);
    if (!utensil)
    {
        Debugger::LogError("Utensil[type] is not support.");
        return nullptr;
    }

    // Reset comes first to set the team, which Rebuild sends to the view. Registration comes
    // before Rebuild, so the utensil can already be found when it is announced.
    utensil->Reset(type == ContainerType::Plate ? Team::NoTeam : team);
    MoveableManager::Instance()->AddContainer(utensil);
    utensil->Rebuild();
    return utensil;
}

void UtensilFactory::Put(Utensil* utensil)
{
    // Runs as the last step of Utensil::Release, after the base class has released its part.
    MoveableManager::Instance()->RemoveContainer(utensil);
}

} // namespace brigade

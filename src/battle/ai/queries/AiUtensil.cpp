/*
 * Finds the cooking utensils a chef can use or dish up, and tells whether plates are wanted for
 * them. The questions about dishing up start from one shared list of finished cookers and narrow
 * it by where the cooker stands or by whether its food fits an order. The table from utensil types
 * to station types serves two purposes: finding a free station for a cooker and telling whether a
 * cooker already stands on a fitting one. Picks end in AiTool::FilterTarget, so they are guids,
 * with 0 when the list is empty.
 */
#include "battle/ai/queries/AiUtensil.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/queries/AiOrder.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/utensils/UtensilPlate.h"

#include <algorithm>
#include <functional>

namespace brigade
{
namespace
{

/// The own and neutral cookers whose food is done, or about to burn.
PooledList<AbstractContainer*> FinishedCookers(AbstractMoveable* player)
{
    constexpr std::array StateCompleteAndWarming{KitchenUtensilState::Complete, KitchenUtensilState::Warning};
    return AiStation::GetCookingStationList(player, AI_EmptyType::Full, StateCompleteAndWarming, {});
}

bool StandsOnItsStation(AbstractContainer* utensil)
{
    const auto* const root = As<AbstractContainer>(utensil->GetRoot());
    // A pan on a stove passes, while a pan on any other kind of station fails. A type without
    // stations in the table gives an empty list and always fails.
    return std::ranges::count(AiUtensil::GetUtensilStationTypeList(utensil->GetContainerType()),
                              root->GetContainerType()) > 0;
}

} // namespace

PooledList<AbstractContainer*> AiUtensil::GetUtensilList(AbstractMoveable* player,
                                                         std::span<const KitchenUtensilState> stateList,
                                                         std::span<const ContainerType> typeList,
                                                         const ContainerFilter& filter)
{
    auto utensils = AiTool::GetContainerList(player, typeList, filter);
    const auto fails = [&](const AbstractContainer* utensil)
    {
        // An empty state list sets no condition on the state but drops plates. With states given,
        // a plate is judged by its state like any other utensil.
        return stateList.empty() ? utensil->Is<UtensilPlate>()
                                 : std::ranges::count(stateList, utensil->WorkingState()) == 0;
    };
    std::erase_if(utensils, fails);
    return utensils;
}

PooledList<AbstractContainer*> AiUtensil::GetAllUtensilList(AbstractMoveable* player,
                                                            std::span<const KitchenUtensilState> stateList,
                                                            const ContainerFilter& filter)
{
    using enum ContainerType;
    // The order of the types is also the order of the result, as containers are gathered type
    // after type.
    constexpr auto UtensilTypeList =
        KindTraits::With<KindTraits::CooksInside>({RiceCookerInner, MixingBowl, Pan, Pot, FryingBasket});
    return GetUtensilList(player, stateList, UtensilTypeList, filter);
}

std::span<const ContainerType> AiUtensil::GetUtensilStationTypeList(ContainerType utensilType)
{
    using enum ContainerType;
    // These arrays are static because the function returns spans that point into them; local
    // arrays would be gone by the time the caller reads them.
    static constexpr std::array ForPot{Stove, Bonfire};
    static constexpr std::array ForMixingBowl{Blender};
    static constexpr std::array ForRiceCookerInner{RiceCooker};
    static constexpr std::array ForPan{Stove};
    static constexpr std::array ForFryingBasket{Oil};
    switch (utensilType)
    {
    case Pot:
        return ForPot;
    case MixingBowl:
        return ForMixingBowl;
    case RiceCookerInner:
        return ForRiceCookerInner;
    case Pan:
        return ForPan;
    case FryingBasket:
        return ForFryingBasket;
    default:
        // Plates and other types get no stations. Callers then search an empty list and find
        // nothing, so they need no special case.
        return {};
    }
}

int AiUtensil::GetCookerEmptyCookStation(AbstractMoveable* player, int cookerGuid)
{
    const AbstractContainer* const cooker = MoveableManager::Instance()->GetContainer(cookerGuid);
    if (!cooker)
        return 0;
    // The stations must be empty, because the cooker is to be set down there. For a type without
    // stations the answer is 0.
    return AiTool::GetContainer(player, GetUtensilStationTypeList(cooker->GetContainerType()),
                                {.fill = AI_EmptyType::Empty, .camp = AI_CampType::Ally_Neutral, .carried = false});
}

int AiUtensil::GetAUtensilNeedDishUp(AbstractMoveable* player)
{
    auto utensils = FinishedCookers(player);
    // A finished cooker that was moved off its station, for instance onto a table, is not offered
    // for dishing up.
    std::erase_if(utensils, std::not_fn(StandsOnItsStation));
    return AiTool::FilterTarget(player, utensils);
}

int AiUtensil::GetCookerCanDishUpToServe(AbstractMoveable* player)
{
    PooledList<AbstractMoveable*> stations;
    for (AbstractContainer* const cooker : FinishedCookers(player))
    {
        Food* const food = AiTool::GetFoodInContainer(cooker);
        // A finished dish is not enough: the food must also count as order food for the order that
        // it is matched to.
        if (AiOrder::IsOrderFood(player, AiOrder::GetTargetOrder(player, food), food))
            stations.push_back(cooker->GetRoot());
    }
    return AiTool::FilterTarget(player, stations);
}

bool AiUtensil::CheckCookerCanDishUpByPlate(AbstractMoveable* player, int cookerGuid)
{
    AbstractContainer* const cooker = MoveableManager::Instance()->GetContainer(cookerGuid);
    if (!cooker)
        return false;
    auto plates =
        AiPlate::GetPlateList(player, AI_PlateType::Clean,
                              {.fill = AI_EmptyType::Empty, .camp = AI_CampType::Ally_Neutral, .carried = false});
    // What lies on a stack can answer for the plates below, so a robot that waits in vain asks one that it can take.
    if (AiManager::Instance()->HasLongRested(player))
        AiPlate::FilterNotTopPlate(plates);
    // The cooker's parent is tested in its place when there is one. Only the first plate is tried,
    // so the filtering above can change the answer, and the empty test must come before front().
    return !plates.empty() && AiTool::CanMix(cooker->Parent() ? cooker->Parent() : cooker, plates.front());
}

bool AiUtensil::HasNeedPlateCooker(AbstractMoveable* player)
{
    using enum ContainerType;
    using enum KitchenUtensilState;
    // The mixing bowl is left out here, although GetAllUtensilList includes it.
    constexpr std::array NeedPlateUtensil{RiceCookerInner, Pan, Pot, FryingBasket};
    constexpr std::array NeedPlateUtensilState{Idle, Working, Complete, Warning};
    if (!AiStation::GetCookingStationList(player, AI_EmptyType::Full, NeedPlateUtensilState, NeedPlateUtensil).empty())
        return true;

    // Reached only when no full utensil was found above. This second look asks for full cooker
    // stations within reach and sets no condition on their working state.
    const auto cookers = AiStation::GetStationList(
        player, AiStation::CookerStationTypes,
        {.fill = AI_EmptyType::Full, .reach = AI_ReachableType::Can, .camp = AI_CampType::Ally_Neutral});
    return !cookers.empty();
}

} // namespace brigade

#include "battle/kitchen/stations/StationCooker.h"

#include "battle/entities/food/Food.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/properties/PropertyData.h"

#include <optional>

namespace brigade
{

namespace
{

/// The property that gives a station's rate for a kind of utensil; none when it does not cook there.
std::optional<CPropType> RateOf(ContainerType station, ContainerType utensil)
{
    switch (station)
    {
    case ContainerType::Oil:
        return CPropType::StationFriedValue;
    case ContainerType::Oven:
        return CPropType::StationRoastValue;
    case ContainerType::RiceCooker:
        return CPropType::StationBoilValue;
    case ContainerType::Blender:
        return CPropType::StationOtherValue;
    case ContainerType::FoodSteamer:
        return CPropType::StationSteamValue;
    case ContainerType::Fridge:
        return CPropType::StationFreezingValue;
    default:
        break;
    }

    // A stove or a bonfire.
    if (utensil == ContainerType::Pan)
        return CPropType::StationFryValue;
    if (utensil == ContainerType::Pot)
        return CPropType::StationBoilValue;
    return std::nullopt;
}

ContainerType KindOf(const AbstractMoveable* content)
{
    const auto* const utensil = As<Utensil>(content);
    return utensil ? utensil->GetContainerType() : ContainerType::NoType;
}

bool IsBusy(const Station& station)
{
    return station.WorkingState() > KitchenUtensilState::Idle && station.WorkingState() <= KitchenUtensilState::Warning;
}

bool LacksUtensilFor(const Station& station, const Food& food, ContainerType utensil)
{
    return food.CanAction(utensil) && !station.HasInsideContent(utensil);
}

bool IsWrongPlaceFor(const Station& station, const Food& food)
{
    return station.WorkingState() == KitchenUtensilState::Idle && !food.CanAction(station.GetContainerType());
}

bool IsFinishedMix(const Food& food)
{
    const KitchenUtensilState state = food.WorkingState();
    return (state == KitchenUtensilState::Complete || state == KitchenUtensilState::Warning) &&
           KindOf(food.Parent()) == ContainerType::MixingBowl;
}

} // namespace

FP StationCooker::GetCookingSpeed(const AbstractMoveable* content) const
{
    return GetCookingSpeed(KindOf(content));
}

FP StationCooker::GetCookingSpeed(ContainerType utensil) const
{
    const auto rate = RateOf(GetContainerType(), utensil);
    return rate ? Data()->GetPropertyValue(*rate) : 0;
}

FP StationCooker::GetDefaultCookingSpeed(const AbstractMoveable* content) const
{
    const auto rate = RateOf(GetContainerType(), KindOf(content));
    return rate ? Data()->GetDefaultPropertyValue(*rate) : 0;
}

bool StationCooker::ShowSpecialTips(AbstractContainer* other)
{
    const auto* const food = As<Food>(other->GetInsideContent());
    if (!food)
        return false;

    switch (GetContainerType())
    {
    case ContainerType::Oil:
        return LacksUtensilFor(*this, *food, ContainerType::FryingBasket) && ShowTip(other, "Interactive_Prompts_11");
    case ContainerType::RiceCooker:
        return LacksUtensilFor(*this, *food, ContainerType::RiceCookerInner) && ShowTip(other, "Interactive_Prompts_10");
    case ContainerType::Oven:
        return IsWrongPlaceFor(*this, *food) && ShowTip(other, "Interactive_Prompts_8");
    case ContainerType::FoodSteamer:
    case ContainerType::Fridge:
        return IsFinishedMix(*food) && IsWrongPlaceFor(*this, *food) && ShowTip(other, "Interactive_Prompts_8");
    case ContainerType::Blender:
        return ShowBlenderTips(other, *food);
    default:
        return ShowFireTips(other, *food);
    }
}

bool StationCooker::ShowBlenderTips(const AbstractContainer* other, const Food& food)
{
    if (!food.CanAction(ContainerType::MixingBowl))
        return false;

    if (!HasInsideContent(ContainerType::MixingBowl))
        ShowTip(other, "Interactive_Prompts_9");
    else if (IsBusy(*this))
        ShowTip(other, "Interactive_Prompts_12");
    return true;
}

bool StationCooker::ShowFireTips(const AbstractContainer* other, const Food& food)
{
    if (HasInsideContent(ContainerType::Pot))
        return food.CanAction(ContainerType::Pot) && IsBusy(*this) && ShowTip(other, "Interactive_Prompts_12");
    if (HasInsideContent(ContainerType::Pan))
        return false;
    return (food.CanAction(ContainerType::Pot) || food.CanAction(ContainerType::Pan)) &&
           ShowTip(other, "Interactive_Prompts_13");
}

} // namespace brigade

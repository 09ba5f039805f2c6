/*
 * Looks up how fast a station cooks, and which tip a chef gets when his food cannot be used there.
 * Both come from the Cookers table: RateOf picks a row by station and utensil and returns the
 * property to read, and ShowSpecialTips runs the check of the station's row. The rate for a
 * content goes through the virtual GetCookingSpeed for its kind of utensil, so a derived station
 * can scale it. Without a matching row the rate is 0 and there is no tip.
 */
#include "battle/kitchen/stations/StationCooker.h"

#include "battle/entities/food/Food.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/properties/PropertyData.h"

#include <algorithm>
#include <optional>
#include <string_view>

namespace brigade
{

namespace
{

ContainerType KindOf(const AbstractMoveable* content)
{
    const auto* const utensil = As<Utensil>(content);
    return utensil ? utensil->GetContainerType() : ContainerType::NoType;
}

bool IsBusy(const Station& station)
{
    // Relies on the order of the enum: above Idle, up to and including Warning.
    return station.WorkingState() > KitchenUtensilState::Idle && station.WorkingState() <= KitchenUtensilState::Warning;
}

/// What is wrong when a chef comes with a food, if anything; an empty text when it needs no word.
using Tip = std::optional<std::string_view>;

Tip When(bool isWrong, std::string_view text)
{
    return isWrong ? Tip(text) : std::nullopt;
}

Tip LacksFryingBasket(const Station& station, const Food& food)
{
    return When(food.CanAction(ContainerType::FryingBasket) && !station.HasInsideContent(ContainerType::FryingBasket),
                "Interactive_Prompts_11");
}

Tip LacksRicePot(const Station& station, const Food& food)
{
    return When(food.CanAction(ContainerType::RiceCookerInner) &&
                    !station.HasInsideContent(ContainerType::RiceCookerInner),
                "Interactive_Prompts_10");
}

Tip IsWrongPlace(const Station& station, const Food& food)
{
    // Judges the food only while the station is idle; in other states there is no tip.
    return When(station.WorkingState() == KitchenUtensilState::Idle && !food.CanAction(station.GetContainerType()),
                "Interactive_Prompts_8");
}

Tip IsWrongPlaceForMix(const Station& station, const Food& food)
{
    const KitchenUtensilState state = food.WorkingState();
    // Only a finished mix that is still in its bowl is judged; other food gets no tip from here.
    const bool isFinishedMix = (state == KitchenUtensilState::Complete || state == KitchenUtensilState::Warning) &&
                               KindOf(food.Parent()) == ContainerType::MixingBowl;
    return isFinishedMix ? IsWrongPlace(station, food) : std::nullopt;
}

Tip CannotMix(const Station& station, const Food& food)
{
    if (!food.CanAction(ContainerType::MixingBowl))
        return std::nullopt;
    if (!station.HasInsideContent(ContainerType::MixingBowl))
        return "Interactive_Prompts_9";
    // With a bowl that is not busy, the empty text still counts as a tip: ShowSpecialTips answers
    // true but shows nothing.
    return IsBusy(station) ? "Interactive_Prompts_12" : "";
}

Tip CannotHeat(const Station& station, const Food& food)
{
    // The pot is checked first, and a pan rules out a tip; only a fire with neither asks for a
    // utensil.
    if (station.HasInsideContent(ContainerType::Pot))
        return When(food.CanAction(ContainerType::Pot) && IsBusy(station), "Interactive_Prompts_12");
    if (station.HasInsideContent(ContainerType::Pan))
        return std::nullopt;
    return When(food.CanAction(ContainerType::Pot) || food.CanAction(ContainerType::Pan), "Interactive_Prompts_13");
}

struct Cooker
{
    ContainerType station;
    CPropType rate; ///< the property that says how fast it cooks
    Tip (*tip)(const Station&, const Food&);
    ContainerType utensil = ContainerType::NoType; ///< the only one that it heats; NoType for whatever is on it
};

// A station may have several rows, one for each utensil. ShowSpecialTips uses just the first, so
// rows of the same station must name the same tip function.
constexpr Cooker Cookers[] = {
    {ContainerType::Oil, CPropType::StationFriedValue, LacksFryingBasket},
    {ContainerType::Oven, CPropType::StationRoastValue, IsWrongPlace},
    {ContainerType::RiceCooker, CPropType::StationBoilValue, LacksRicePot},
    {ContainerType::Blender, CPropType::StationOtherValue, CannotMix},
    {ContainerType::FoodSteamer, CPropType::StationSteamValue, IsWrongPlaceForMix},
    {ContainerType::Fridge, CPropType::StationFreezingValue, IsWrongPlaceForMix},
    {ContainerType::Stove, CPropType::StationFryValue, CannotHeat, ContainerType::Pan},
    {ContainerType::Stove, CPropType::StationBoilValue, CannotHeat, ContainerType::Pot},
    {ContainerType::Bonfire, CPropType::StationFryValue, CannotHeat, ContainerType::Pan},
    {ContainerType::Bonfire, CPropType::StationBoilValue, CannotHeat, ContainerType::Pot},
};

/// The property that gives a station's rate for a kind of utensil; none when it does not cook there.
std::optional<CPropType> RateOf(ContainerType station, ContainerType utensil)
{
    for (const Cooker& cooker : Cookers)
    {
        // For a Stove with a Pot, the Pan row is passed over and the next one gives
        // StationBoilValue; an Oven matches whatever the utensil, even NoType.
        if (cooker.station == station && (cooker.utensil == ContainerType::NoType || cooker.utensil == utensil))
            return cooker.rate;
    }
    return std::nullopt;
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
    // Goes to the table directly, so the fire level that StationBonfire multiplies in has no part
    // in the default rate.
    const auto rate = RateOf(GetContainerType(), KindOf(content));
    return rate ? Data()->GetDefaultPropertyValue(*rate) : 0;
}

bool StationCooker::ShowSpecialTips(AbstractContainer* other)
{
    const auto* const food = As<Food>(other->GetInsideContent());
    const auto* const cooker = std::ranges::find(Cookers, GetContainerType(), &Cooker::station);
    if (!food || cooker == std::end(Cookers))
        return false;

    const Tip tip = cooker->tip(*this, *food);
    if (tip && !tip->empty())
        ShowTip(other, *tip);
    return tip.has_value();
}

} // namespace brigade

/*
 * Derives a team's property set from its chefs. For each ability and mastery the highest value
 * among the chefs becomes the team's base value, while the tips ratio and the price ratios get
 * formulas over other properties of the same set. The chefs' values are read once, in
 * InitProperty, so the chefs must have theirs by then.
 */
#include "battle/properties/TeamData.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/properties/PropertyCatalogue.h"
#include "battle/tables/DataProp.h"

#include <algorithm>
#include <optional>

namespace brigade
{

namespace
{

/// The best that any chef of the team, or of no team, is rated; without chefs, the base value of a chef's property.
template <class Rating>
FP BestOfTeam(Team team, CPropType fallback, const Rating& rate)
{
    std::optional<FP> best;
    for (const Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        // A chef without a team counts for whichever team is asked about. Starting from the lowest
        // value lets a negative rating win when there is no better one.
        if (chef->GetTeam() == team || chef->GetTeam() == Team::NoTeam)
            best = std::max(best.value_or(FP::MinValue), rate(*chef->Data()));
    }
    if (best)
        return *best;
    // The definitions hold base values in hundredths, so 200 becomes 2. This applies only when no
    // chef qualifies; a chef rated 0 still gives 0.
    return PropertyCatalogue::EntriesOf(PropGroup::PlayerProp)[PropertyCatalogue::IndexOf(fallback)]
               .definition->baseValue /
           100;
}

FP ExtraTipsTerm(const Property& p)
{
    // With A = 2, an ability of 5, B = 4 and C = 3 this gives (10 - 4) / 3 = 2.
    return (p.A() * p.Sibling(CPropType::TeamExtraTipsAbility) - p.B()) / p.C();
}

FP MasteryPriceTerm(const Property& p)
{
    // Pairs a price ratio with its mastery by their distance from the first id of each run: the
    // ratio two ids after TeamBoilBasePriceRatio reads the mastery two ids after TeamBoilMaster.
    // Both runs must keep the same order.
    return p.Sibling(CPropType::TeamBoilMaster + (p.PropType() - CPropType::TeamBoilBasePriceRatio)) / p.A() - p.B();
}

} // namespace

void TeamData::InitProperty()
{
    TakeBest(CPropType::TeamWashAbility, CPropType::PlayerWashAbility);
    TakeBest(CPropType::TeamBoilAbility, CPropType::PlayerBoilAbility);
    TakeBest(CPropType::TeamFriedAbility, CPropType::PlayerFriedAbility);
    TakeBest(CPropType::TeamRoastAbility, CPropType::PlayerRoastAbility);
    TakeBest(CPropType::TeamFreezingAbility, CPropType::PlayerFreezingAbility);
    TakeBest(CPropType::TeamFryAbility, CPropType::PlayerFryAbility);
    TakeBest(CPropType::TeamSteamAbility, CPropType::PlayerSteamAbility);
    TakeBest(CPropType::TeamOtherAbility, CPropType::PlayerOtherAbility);
    TakeBest(CPropType::TeamExtraTipsAbility, CPropType::PlayerExtraTipsAbility);
    SetBaseFormula(CPropType::TeamExtraTipsRatio, ExtraTipsTerm);
    TakeBest(CPropType::TeamCharmValue, CPropType::PlayerCharmValue);
    TakeBestIncome();

    TakeInitValues(CPropType::TeamBasePriceRatio);
    TakeInitValues(CPropType::TeamFormulaRefreshTime);
    TakeInitValues(CPropType::TeamFormulaTimeOutSpeedRatio);

    // Walks the team's and the chefs' mastery ids in step, last one included, so those two runs
    // must match in order as well.
    for (int i = 0; i <= CPropType::TeamOtherMaster - CPropType::TeamBoilMaster; ++i)
        TakeBest(CPropType::TeamBoilMaster + i, CPropType::PlayerBoilMaster + i);
    SetBaseFormula(CPropType::TeamBoilBasePriceRatio, CPropType::TeamOtherBasePriceRatio, MasteryPriceTerm);
    InitDefaultValues();
}

void TeamData::TakeBest(CPropType id, CPropType ability)
{
    const auto rate = [&](const PropertyData& chef) { return chef.GetPropertyValue(ability); };
    SetPropOpValue(id, PropOPType::B, BestOfTeam(GetTeam(), ability, rate));
}

void TeamData::TakeBestIncome()
{
    Property& income = At(CPropType::TeamIncomeRatio);
    const auto rate = [&](const PropertyData& chef)
    {
        const FP charm = chef.GetPropertyValue(CPropType::PlayerCharmValue);
        // The sum is rated per chef, so the best ratio and the best charm are not mixed. If one
        // chef has 1.0 + 0.5 and another 1.2 + 0.1, the team gets 1.5, not 1.7. A and B come from
        // the team's own income property.
        return chef.GetPropertyValue(CPropType::PlayerBasePriceRatio) + (charm / income.A() - income.B());
    };
    income.SetOpValue(PropOPType::B, BestOfTeam(GetTeam(), CPropType::PlayerBasePriceRatio, rate));
}

} // namespace brigade

/*
 * Answers plate questions for a computer chef by narrowing one list. GetPlateList gathers the
 * containers of type Plate and drops those whose state, camp or reach does not fit; the listing,
 * counting and picking methods and the check for buried plates all start from it. Nothing is kept
 * between calls.
 */
#include "battle/ai/queries/AiPlate.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilPlate.h"

#include <algorithm>
#include <functional>

namespace brigade
{

bool AiPlate::CheckPlateState(AbstractContainer* container, AI_PlateType plateType)
{
    const auto* const plate = As<UtensilPlate>(container);
    switch (plateType)
    {
    case AI_PlateType::None:
        return true;
    case AI_PlateType::Clean:
        return plate && plate->GetPlateState() == PlateState::Clean;
    case AI_PlateType::Dirty:
        return plate && plate->GetPlateState() == PlateState::Dirty;
    }
    return false;
}

PooledList<AbstractContainer*> AiPlate::GetPlateList(AbstractMoveable* player, AI_PlateType plateType,
                                                     const ContainerFilter& filter)
{
    // Camp and reach stay out of this first filter: the camp is read from the plate's root below,
    // and reach is tested last, so only for plates that passed the rest.
    auto plates = AiTool::GetContainerList(player, ContainerType::Plate,
                                           {.fill = filter.fill, .area = filter.area, .carried = filter.carried});
    const auto passes = [&](AbstractContainer* plate)
    {
        return CheckPlateState(plate, plateType) &&
               AiTool::CheckCampState(player->GetTeam(), plate->GetRoot()->GetTeam(), filter.camp) &&
               AiTool::CheckReachable(player, plate, filter.reach);
    };
    std::erase_if(plates, std::not_fn(passes));
    return plates;
}

void AiPlate::GetPlates(AbstractMoveable* player, AI_PlateType plateType, const ContainerFilter& filter,
                        std::vector<int>& retArray)
{
    AiTool::CopyTo(GetPlateList(player, plateType, filter), retArray);
}

int AiPlate::GetPlateCount(AbstractMoveable* player, AI_PlateType plateType, const ContainerFilter& filter)
{
    const auto plates = GetPlateList(player, plateType, filter);
    return static_cast<int>(plates.size());
}

int AiPlate::GetPlate(AbstractMoveable* player, AI_PlateType plateType, const ContainerFilter& filter)
{
    auto plates = GetPlateList(player, plateType, filter);
    // With Canot covered plates stay in, so the answer may lie under another plate.
    if (filter.reach != AI_ReachableType::Canot)
        FilterNotTopPlate(plates);
    return AiTool::FilterTarget(player, plates, filter.reach);
}

bool AiPlate::CheckCleanPlatesAreBuried(AbstractMoveable* player)
{
    const auto isInUse = [](AbstractContainer* plate)
    {
        // A plate whose root is no station still counts as free if that root has long rested.
        const AbstractMoveable* const root = plate->GetRoot();
        return !root->Is<Station>() && !AiManager::Instance()->HasLongRested(root);
    };
    ContainerFilter filter{.fill = AI_EmptyType::Empty, .camp = AI_CampType::Ally_Neutral};
    if (std::ranges::any_of(GetPlateList(player, AI_PlateType::None, filter), isInUse))
        return false;

    const auto isBuried = [](const AbstractContainer* plate)
    { return CheckPlateState(As<AbstractContainer>(plate->Parent()->GetTopContent()), AI_PlateType::Dirty); };
    filter.reach = AI_ReachableType::Can;
    const auto plates = GetPlateList(player, AI_PlateType::Clean, filter);
    // all_of is true for an empty list, so the first test keeps "no clean plate within reach" from
    // counting as buried.
    return !plates.empty() && std::ranges::all_of(plates, isBuried);
}

void AiPlate::FilterNotTopPlate(std::vector<AbstractContainer*>& plateList)
{
    // A plate without a parent lies in no stack and stays.
    std::erase_if(plateList, [](AbstractContainer* plate)
                  { return plate->Parent() && plate->Parent()->GetTopContent() != plate; });
}

} // namespace brigade

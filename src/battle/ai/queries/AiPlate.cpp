#include "battle/ai/queries/AiPlate.h"

#include "battle/kitchen/utensils/UtensilPlate.h"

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

PooledList<AbstractContainer*> AiPlate::GetPlateList(AbstractMoveable* player, AI_PlateType plateType, AI_EmptyType bcEmptyType, AI_AreaType bcAreaType, AI_ReachableType reachable, AI_CampType campType, bool containPlayer)
{
    auto plates = AiTool::GetContainerList(player, ContainerType::Plate, bcEmptyType, bcAreaType, AI_ReachableType::None, AI_CampType::None, containPlayer);
    const auto passes = [&](AbstractContainer* plate)
    {
        return CheckPlateState(plate, plateType) && AiTool::CheckCampState(player->GetTeam(), plate->GetRoot()->GetTeam(), campType) && AiTool::CheckReachable(player, plate, reachable);
    };
    std::erase_if(plates, std::not_fn(passes));
    return plates;
}

void AiPlate::GetPlates(AbstractMoveable* player, AI_PlateType plateType, AI_EmptyType bcEmptyType, AI_AreaType bcAreaType, AI_ReachableType reachable, AI_CampType campType, bool containPlayer, std::vector<int>& retArray)
{
    AiTool::CopyTo(GetPlateList(player, plateType, bcEmptyType, bcAreaType, reachable, campType, containPlayer), retArray);
}

int AiPlate::GetPlateCount(AbstractMoveable* player, AI_PlateType plateType, AI_EmptyType bcEmptyType, AI_AreaType bcAreaType, AI_ReachableType reachable, AI_CampType campType, bool containPlayer)
{
    const auto plates = GetPlateList(player, plateType, bcEmptyType, bcAreaType, reachable, campType, containPlayer);
    return static_cast<int>(plates.size());
}

int AiPlate::GetPlate(AbstractMoveable* player, AI_PlateType plateType, AI_EmptyType bcEmptyType, AI_AreaType bcAreaType, AI_ReachableType reachable, AI_CampType campType, bool containPlayer)
{
    auto plates = GetPlateList(player, plateType, bcEmptyType, bcAreaType, reachable, campType, containPlayer);
    if (reachable != AI_ReachableType::Canot)
        FilterNotTopPlate(plates);
    return AiTool::FilterTarget(player, plates, reachable);
}

void AiPlate::FilterNotTopPlate(std::vector<AbstractContainer*>& plateList)
{
    std::erase_if(plateList, [](AbstractContainer* plate) { return plate->Parent() && plate->Parent()->GetTopContent() != plate; });
}

} // namespace brigade

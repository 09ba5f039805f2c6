#include "tutorial/hints/SpecialGuide1_2.h"

#include "battle/ai/decisions/Condition.h"
#include "battle/ai/queries/AiPlate.h"
#include "battle/ai/queries/AiStation.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "platform/scene/EngineRandom.h"
#include "tutorial/hints/Brain.h"

#include <functional>

namespace brigade
{

namespace
{

GuideTarget HintAt(GuideActionType type, const AbstractMoveable* object)
{
    return {type, object, false};
}

std::optional<GuideTarget> HintIfAny(GuideActionType type, const AbstractMoveable* object)
{
    return object ? std::optional(HintAt(type, object)) : std::nullopt;
}

/// The clean plates of the chef's side that wait in the kitchen, with or without food.
PooledList<AbstractContainer*> CleanPlates(Player& chef, AI_EmptyType fill)
{
    auto plates =
        AiPlate::GetPlateList(&chef, AI_PlateType::Clean, {.fill = fill, .camp = AI_CampType::Ally, .carried = false});
    std::erase_if(plates, [](AbstractContainer* plate) { return Brain::IsServed(*plate); });
    return plates;
}

bool HoldsWantedDish(Player& chef, AbstractContainer* plate)
{
    return Condition::CheckFoodCanServe(&chef, AiTool::GetFoodIdInContainer(plate));
}

} // namespace

std::optional<GuideTarget> SpecialGuide1_2::GetTarget()
{
    Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    if (!chef)
        return std::nullopt;
    const Brain brain(*chef);
    return chef->HasContent() ? ForFullHands(*chef, brain) : ForEmptyHands(*chef, brain);
}

std::optional<GuideTarget> SpecialGuide1_2::ForFullHands(Player& chef, const Brain& brain)
{
    auto* const plate = As<UtensilPlate>(chef.GetTopContent());
    if (plate && plate->GetPlateState() == PlateState::Dirty)
        return HintIfAny(GuideActionType::Wash, brain.GetAStation(ContainerType::Sink));
    if (plate && HoldsWantedDish(chef, plate))
        return HintAt(GuideActionType::Serve, brain.GetAStation(ContainerType::CustomerTable));
    if (!brain.HasOrder())
        return std::nullopt;

    if (plate)
    {
        if (brain.CanComposeOrder())
        {
            const int missing = brain.GetFoodNeedPlate();
            if (missing < 1)
                return std::nullopt;
            return HintAt(GuideActionType::Cook, brain.GetFoodEntity(missing));
        }
    }
    else if (const Food* const food = As<Food>(chef.GetTopContent()))
    {
        const AbstractMoveable* const board = brain.GetAStationEmpty(ContainerType::ChoppingBoard);
        if (board && food->CanAction(ContainerType::ChoppingBoard))
            return HintAt(GuideActionType::Cut, board);
    }
    else
        return std::nullopt;
    return HintIfAny(GuideActionType::Put, GetPutDownTarget(chef, brain));
}

std::optional<GuideTarget> SpecialGuide1_2::ForEmptyHands(Player& chef, const Brain& brain)
{
    for (AbstractContainer* const plate : CleanPlates(chef, AI_EmptyType::Full))
        if (HoldsWantedDish(chef, plate))
            return HintAt(GuideActionType::Serve, plate);
    if (!brain.HasOrder())
        return std::nullopt;
    if (const int board = AiStation::GetAChoppingBoardNeedCut(&chef); board > 0)
        return HintAt(GuideActionType::Cut, MoveableManager::Instance()->GetMoveable(board));
    if (const auto hint = CheckMakeOrder(chef, brain))
        return hint;
    const int source = brain.GetFoodNeedTake();
    return brain.CanUseSource(source) ? HintIfAny(GuideActionType::Get, brain.GetFoodBox(source)) : std::nullopt;
}

std::optional<GuideTarget> SpecialGuide1_2::CheckMakeOrder(Player& chef, const Brain& brain)
{
    if (!brain.CanFinishOrder())
        return std::nullopt;
    if (brain.CanComposeOrder())
    {
        auto plates = CleanPlates(chef, AI_EmptyType::None);
        AiPlate::FilterNotTopPlate(plates);
        const int plate = AiTool::FilterTarget(&chef, plates);
        return HintIfAny(GuideActionType::Cook, MoveableManager::Instance()->GetMoveable(plate));
    }
    const int source = brain.GetFoodNeedCut();
    if (source < 1 || !brain.CanUseSource(source))
        return std::nullopt;
    return HintAt(GuideActionType::Cook, brain.GetFoodEntity(source));
}

AbstractMoveable* SpecialGuide1_2::GetPutDownTarget(Player& chef, const Brain& brain)
{
    if (As<UtensilPlate>(chef.GetTopContent()))
        return brain.GetAStation(ContainerType::PlateTable);

    std::vector<AbstractContainer*> free;
    for (const ContainerType type : {ContainerType::Table, ContainerType::FoodBox})
        MoveableManager::Instance()->GetContentContainers(type, chef.GetTeam(), false, free);
    // Not every kitchen lets food be laid on its boxes, and no chef reaches into its corners.
    const auto takesIt = [&](AbstractContainer* place)
    {
        return chef.HasContent() && chef.GetTopContent()->CanPutTo(place) &&
               AiTool::CheckReachable(&chef, place, AI_ReachableType::Can);
    };
    std::erase_if(free, std::not_fn(takesIt));
    if (free.empty())
        return MoveableManager::Instance()->GetFirstContainer(ContainerType::Bin, chef.GetTeam());
    return free[EngineRandom::Range(0, static_cast<int>(free.size()))];
}

} // namespace brigade

/*
 * Works out a single hint from what the local chef holds and what the orders still need. GetTarget
 * builds a fresh Brain for each call and branches on full or empty hands. Each branch is a list of
 * rules in order of urgency where the first match wins, so moving a rule changes the hint. Serving
 * comes before the check for an open order, and putting something down is the last resort of full
 * hands.
 */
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

#include <algorithm>
#include <functional>

namespace brigade
{

namespace
{

// With a null object this still yields a hint, whose guid is 0; HintIfAny yields no hint at all
// instead.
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

std::optional<GuideTarget> SpecialGuide1_2::GetTarget(const std::optional<GuideTarget>& last)
{
    Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    if (!chef)
        return std::nullopt;
    const Brain brain(*chef);
    return chef->HasContent() ? ForFullHands(*chef, brain, last) : ForEmptyHands(*chef, brain);
}

std::optional<GuideTarget> SpecialGuide1_2::ForFullHands(Player& chef, const Brain& brain,
                                                         const std::optional<GuideTarget>& last)
{
    auto* const plate = As<UtensilPlate>(chef.GetTopContent());
    // Dirt is checked first, so a dirty plate leads to the sink or to no hint, never to the
    // serving or composing rules below.
    if (plate && plate->GetPlateState() == PlateState::Dirty)
        return HintIfAny(GuideActionType::Wash, brain.GetAStation(ContainerType::Sink));
    if (plate && HoldsWantedDish(chef, plate))
        return HintAt(GuideActionType::Serve, brain.GetAStation(ContainerType::CustomerTable));
    if (!brain.HasOrder())
        return std::nullopt;

    if (plate)
    {
        // The held plate can become an order, so the hint is the next food for it. When no food is
        // missing there is no hint, rather than advice to put the plate down. If no order can be
        // composed, the plate falls through to the put-down rule.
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
        // Food that cannot be cut, or finds no empty board, is to be put down.
        const AbstractMoveable* const board = brain.GetAStationEmpty(ContainerType::ChoppingBoard);
        if (board && food->CanAction(ContainerType::ChoppingBoard))
            return HintAt(GuideActionType::Cut, board);
    }
    else
        return std::nullopt;
    return HintIfAny(GuideActionType::Put, GetPutDownTarget(chef, brain, last));
}

std::optional<GuideTarget> SpecialGuide1_2::ForEmptyHands(Player& chef, const Brain& brain)
{
    // The first matching plate is taken, without comparing distances.
    for (AbstractContainer* const plate : CleanPlates(chef, AI_EmptyType::Full))
        if (HoldsWantedDish(chef, plate))
            return HintAt(GuideActionType::Serve, plate);
    if (!brain.HasOrder())
        return std::nullopt;
    // The query answers with a guid, and 0 or less means that no board waits for cutting.
    if (const int board = AiStation::GetAChoppingBoardNeedCut(&chef); board > 0)
        return HintAt(GuideActionType::Cut, MoveableManager::Instance()->GetMoveable(board));
    if (const auto hint = CheckMakeOrder(chef, brain))
        return hint;
    const int source = brain.GetFoodNeedTake();
    if (source < 1)
        return std::nullopt;
    // When the source cannot be used now, the hint turns to a food that should be cleared away
    // first.
    return HintIfAny(GuideActionType::Get,
                     brain.CanUseSource(source) ? brain.GetFoodBox(source) : brain.GetFoodToClear());
}

std::optional<GuideTarget> SpecialGuide1_2::CheckMakeOrder(Player& chef, const Brain& brain)
{
    if (!brain.CanFinishOrder())
        return std::nullopt;
    // Everything needed is ready, so only a plate is left to choose. Full and empty ones both
    // qualify, but plates below the top of a stack are dropped before one is picked.
    if (brain.CanComposeOrder())
    {
        auto plates = CleanPlates(chef, AI_EmptyType::None);
        AiPlate::FilterNotTopPlate(plates);
        const int plate = AiTool::FilterTarget(&chef, plates);
        return HintIfAny(GuideActionType::Cook, MoveableManager::Instance()->GetMoveable(plate));
    }
    const int source = brain.GetFoodNeedCut();
    if (source < 1)
        return std::nullopt;
    // Several chefs may cut on one board.
    AbstractMoveable* const food = brain.GetFoodEntity(source);
    // Food already on a board needs no further check; other food counts only while its source can
    // be used. Otherwise something has to be cleared first.
    if (food && (Brain::IsOnBoard(*food) || brain.CanUseSource(source)))
        return HintAt(GuideActionType::Cook, food);
    return HintIfAny(GuideActionType::Get, brain.GetFoodToClear());
}

AbstractMoveable* SpecialGuide1_2::GetPutDownTarget(Player& chef, const Brain& brain,
                                                    const std::optional<GuideTarget>& last)
{
    // On the plate stack, food would only move to another plate.
    const auto* const plate = As<UtensilPlate>(chef.GetTopContent());
    // An empty plate goes back to the plate table. A plate with food on it is placed like loose
    // food below.
    if (plate && !plate->HasContent())
        return brain.GetAStation(ContainerType::PlateTable);

    std::vector<AbstractContainer*> free;
    // Tables and food boxes are gathered into the same list and then judged by the same tests.
    for (const ContainerType type : {ContainerType::Table, ContainerType::FoodBox})
        MoveableManager::Instance()->GetContentContainers(type, chef.GetTeam(), false, free);
    // Not every kitchen lets things be laid on its boxes, and no chef reaches into its corners.
    const auto takesIt = [&](AbstractContainer* place)
    {
        AbstractMoveable* const content = chef.GetTopContent();
        return content && content->CanPutTo(place) && place->CanPut(content, chef.GetGuid()) &&
               AiTool::CheckReachable(&chef, place, AI_ReachableType::Can);
    };
    std::erase_if(free, std::not_fn(takesIt));
    // From a table between two kitchens, the rivals would take it.
    const auto isShared = [](AbstractContainer* place) { return place->GetTeam() == Team::NoTeam; };
    // Shared places go only if one of another kind remains: two own tables and one shared leave
    // two, but three shared ones all stay.
    if (!std::ranges::all_of(free, isShared))
        std::erase_if(free, isShared);
    // The bin is the fallback, and returning here also keeps the random pick below from indexing
    // an empty list.
    if (free.empty())
        return MoveableManager::Instance()->GetFirstContainer(ContainerType::Bin, chef.GetTeam());
    // Keeping the previous place stops the arrow from jumping to another random one each time the
    // hint is worked out again. It must still have passed all the filters above.
    if (last && last->GuideType() == GuideActionType::Put)
        if (const auto same = std::ranges::find(free, last->GetTargetGuid(), &AbstractContainer::GetGuid);
            same != free.end())
            return *same;
    return free[EngineRandom::Range(0, static_cast<int>(free.size()))];
}

} // namespace brigade

/*
 * Narrows lists of kitchen containers and other objects for the computer chefs, and counts and
 * subtracts lists of element ids. A container query gathers the registry's containers type by
 * type, drops those that fail the filter, and then either copies the guids out or lets AiManager
 * pick one of them. The single checks of camp, fill, area and reach can be called alone, and
 * FilterContainers joins them into one test. Nothing is stored between calls, so an answer holds
 * for the moment it was asked. Absence is passed along as null or 0, which lets the small lookups
 * at the end be chained without tests in between.
 */
#include "battle/ai/queries/AiTool.h"

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/properties/PropertyData.h"

#include <algorithm>
#include <functional>

#include "element.pb.h"

namespace brigade
{

// The camps overlap: Enemy only asks for a different team, so for a chef who has a team, an object
// of NoTeam passes as Enemy and as Neutral, but not as Ally.
bool AiTool::CheckCampState(Team playerTeam, Team team, AI_CampType campType)
{
    switch (campType)
    {
    case AI_CampType::None:
        return true;
    case AI_CampType::Ally:
        return team == playerTeam;
    case AI_CampType::Enemy:
        return team != playerTeam;
    case AI_CampType::Neutral:
        return team == Team::NoTeam;
    case AI_CampType::Ally_Neutral:
        return team == Team::NoTeam || team == playerTeam;
    }
    // A value without a case above matches nothing, where None matches everything.
    return false;
}

void AiTool::FilterCampState(Team playerTeam, std::vector<AbstractContainer*>& containerList, AI_CampType campType)
{
    // Entries must not be null, since their team is asked without a test. The order of those that
    // stay is kept.
    std::erase_if(containerList, [&](AbstractContainer* container)
                  { return !CheckCampState(playerTeam, container->GetTeam(), campType); });
}

// A null container passes None but fails both Empty and Full, so a caller that asks for either
// needs no null test of its own.
bool AiTool::CheckEmptyState(AbstractContainer* container, AI_EmptyType bcEmptyType)
{
    switch (bcEmptyType)
    {
    case AI_EmptyType::None:
        return true;
    case AI_EmptyType::Empty:
        return container && !container->HasContent();
    case AI_EmptyType::Full:
        return container && container->HasContent();
    }
    return false;
}

bool AiTool::CheckAreaType(AbstractContainer* container, std::span<AbstractContainer* const> exchangeTableList,
                           AI_AreaType bcAreaType)
{
    // This comes before the switch because two of the areas use the root. It makes a null
    // container fail even None, unlike in CheckEmptyState.
    if (!container)
        return false;

    // The root is compared, not the container, so a plate lying on an exchange table counts as
    // being there. As a lambda, the search runs just for the two areas that need it.
    const auto isOnExchangeTable = [&] { return std::ranges::count(exchangeTableList, container->GetRoot()) > 0; };
    switch (bcAreaType)
    {
    case AI_AreaType::None:
        return true;
    case AI_AreaType::Exchange:
        return isOnExchangeTable();
    case AI_AreaType::Normal:
        return !isOnExchangeTable();
    case AI_AreaType::Customer:
        return container->GetRoot()->Is<StationCustomer>();
    }
    return false;
}

bool AiTool::CheckAreaType(AbstractMoveable* player, AbstractContainer* container, AI_AreaType bcAreaType)
{
    return CheckAreaType(container, AiManager::Instance()->GetTeamExchangeTables(player->GetTeam()), bcAreaType);
}

bool AiTool::CheckReachable(AbstractMoveable* player, AbstractMoveable* object, AI_ReachableType reachable)
{
    // Values other than Can and Canot set no condition, and they return before AiManager is asked.
    if (reachable != AI_ReachableType::Can && reachable != AI_ReachableType::Canot)
        return true;
    const bool canReach = AiManager::Instance()->CheckCanReach(player, As<Station>(object->GetRoot()));
    // For Canot the right side is false, so the result is true exactly when the object can't be
    // reached.
    return canReach == (reachable == AI_ReachableType::Can);
}

void AiTool::FilterContainers(AbstractMoveable* player, std::vector<AbstractContainer*>& containerList,
                              const ContainerFilter& filter)
{
    const Team team = player->GetTeam();
    // Fetched once for the whole list; the CheckAreaType that takes a chef would fetch the tables
    // again for each container.
    const auto exchangeTables = AiManager::Instance()->GetTeamExchangeTables(team);
    const auto passes = [&](AbstractContainer* container)
    {
        // Without `carried`, a container whose root is any player is dropped, not just one held by
        // the asking chef.
        return (filter.carried || !container->GetRoot()->Is<Player>()) &&
               CheckCampState(team, container->GetTeam(), filter.camp) && CheckEmptyState(container, filter.fill) &&
               CheckAreaType(container, exchangeTables, filter.area) && CheckReachable(player, container, filter.reach);
    };
    std::erase_if(containerList, std::not_fn(passes));
}

PooledList<AbstractContainer*> AiTool::GetContainerList(std::span<const ContainerType> typeList)
{
    PooledList<AbstractContainer*> containers;
    for (const ContainerType type : typeList)
    {
        // A type that stands twice in the list brings its containers in twice, as nothing here
        // removes duplicates.
        const auto all = MoveableManager::Instance()->GetAllContainers(type);
        containers.insert(containers.end(), all.begin(), all.end());
    }
    return containers;
}

PooledList<AbstractContainer*> AiTool::GetContainerList(AbstractMoveable* player,
                                                        std::span<const ContainerType> typeList,
                                                        const ContainerFilter& filter)
{
    auto containers = GetContainerList(typeList);
    FilterContainers(player, containers, filter);
    return containers;
}

PooledList<AbstractContainer*> AiTool::GetContainerList(AbstractMoveable* player, ContainerType containerType,
                                                        const ContainerFilter& filter)
{
    // The span views the by-value parameter. That holds because the list is finished before this
    // call returns and keeps no reference to the type.
    return GetContainerList(player, std::span(&containerType, 1), filter);
}

void AiTool::GetContainers(AbstractMoveable* player, std::span<const ContainerType> typeList,
                           const ContainerFilter& filter, std::vector<int>& retArray)
{
    CopyTo(GetContainerList(player, typeList, filter), retArray);
}

void AiTool::GetContainers(AbstractMoveable* player, ContainerType containerType, const ContainerFilter& filter,
                           std::vector<int>& retArray)
{
    CopyTo(GetContainerList(player, containerType, filter), retArray);
}

int AiTool::GetContainer(AbstractMoveable* player, std::span<const ContainerType> typeList,
                         const ContainerFilter& filter)
{
    // The reach is handed on because the pick depends on it: a list filtered for Canot has nothing
    // reachable to choose from.
    return FilterTarget(player, GetContainerList(player, typeList, filter), filter.reach);
}

int AiTool::GetContainer(AbstractMoveable* player, ContainerType containerType, const ContainerFilter& filter)
{
    return GetContainer(player, std::span(&containerType, 1), filter);
}

template <class T>
int AiTool::FilterTarget(AbstractMoveable* player, const std::vector<T*>& targetList, AI_ReachableType reachable)
{
    if (targetList.empty())
        return 0;
    // None of these entries is expected to be reachable, so a search for the nearest reachable one
    // would come back without a result.
    if (reachable == AI_ReachableType::Canot)
        return targetList.front()->GetGuid();
    return AiManager::Instance()->FilterTarget(targetList, player);
}

template <class T>
int AiTool::FilterOne(AbstractMoveable* player, const std::vector<T*>& containerList)
{
    if (containerList.empty())
        return 0;
    // The default reach sends this to AiManager, where 0 stands for nothing reachable. The first
    // entry then answers, so a filled list still gives a target.
    const int nearest = FilterTarget(player, containerList);
    return nearest != 0 ? nearest : containerList.front()->GetGuid();
}

// The squared distances are measured once and kept in step with the list, so both must be swapped
// together. Equal distances can change places: A, B, C at 4, 4, 1 first swaps A with C and ends as
// C, B, A. A stable sort would give C, A, B and so change what the chefs choose.
template <class T>
void AiTool::SortByDistance(AbstractMoveable* player, std::vector<T*>& list)
{
    const FPVector origin = player->Position();
    PooledList<FP> distances;
    for (const T* const entry : list)
        distances.push_back(FPVector::DistanceSq(origin, entry->Position()));

    // Written as i + 1 because size() - 1 would wrap around to a huge number for an empty list.
    for (size_t i = 0; i + 1 < list.size(); ++i)
    {
        const auto nearest = std::min_element(distances.begin() + i, distances.end()) - distances.begin();
        std::swap(list[i], list[nearest]);
        std::swap(distances[i], distances[nearest]);
    }
}

int AiTool::SortByListCount(std::span<const int> left, std::span<const int> right)
{
    // The sizes are cast before subtracting, since the unsigned difference could not be negative.
    // Lengths 3 and 5 give 2, so the left list goes after the right one.
    return static_cast<int>(right.size()) - static_cast<int>(left.size());
}

template <class T>
void AiTool::CopyTo(const std::vector<T*>& source, std::vector<int>& dest)
{
    dest.clear();
    for (const T* const object : source)
        dest.push_back(object->GetGuid());
}

template <class T>
void AiTool::CopyTo(const std::vector<T*>& source1, const std::vector<T*>& source2, std::vector<int>& dest)
{
    // This call clears dest, so it has to come before the second list is appended. An object in
    // both lists is written twice.
    CopyTo(source1, dest);
    for (const T* const object : source2)
        dest.push_back(object->GetGuid());
}

// The template bodies are in this source file, so other sources can link only to the
// instantiations made here. A list of a further type needs its own line below.
#define BRIGADE_AI_TOOL_LISTS_OF(T)                                                                                    \
    template int AiTool::FilterTarget(AbstractMoveable*, const std::vector<T*>&, AI_ReachableType);                    \
    template int AiTool::FilterOne(AbstractMoveable*, const std::vector<T*>&);                                         \
    template void AiTool::SortByDistance(AbstractMoveable*, std::vector<T*>&);                                         \
    template void AiTool::CopyTo(const std::vector<T*>&, std::vector<int>&);                                           \
    template void AiTool::CopyTo(const std::vector<T*>&, const std::vector<T*>&, std::vector<int>&);

BRIGADE_AI_TOOL_LISTS_OF(AbstractMoveable)
BRIGADE_AI_TOOL_LISTS_OF(AbstractContainer)
BRIGADE_AI_TOOL_LISTS_OF(Station)
BRIGADE_AI_TOOL_LISTS_OF(Food)
#undef BRIGADE_AI_TOOL_LISTS_OF

AbstractMoveable* AiTool::GetTopContent(AbstractContainer* container)
{
    // Null comes back as null, so the food lookups below can pass their argument on untested.
    return container && container->HasContent() ? container->GetInsideContent() : container;
}

Food* AiTool::GetFoodInContainer(AbstractContainer* container)
{
    return As<Food>(GetTopContent(container));
}

int AiTool::GetFoodIdInContainer(AbstractContainer* container)
{
    const Food* const food = GetFoodInContainer(container);
    return food ? food->GetGuid() : 0;
}

int AiTool::GetFoodIdInContainer(int guid)
{
    // A guid that yields no container is covered by the null test in GetTopContent and ends as 0.
    return GetFoodIdInContainer(MoveableManager::Instance()->GetContainer(guid));
}

int AiTool::GetTeamMate(int playerGuid)
{
    const Player* const mate = AiManager::Instance()->GetTeamMate(playerGuid);
    return mate ? mate->GetGuid() : 0;
}

void AiTool::GetEnemy(AbstractMoveable* player, std::vector<int>& retArray)
{
    retArray.clear();
    for (const Player* const enemy : AiManager::Instance()->GetEnemy(player->GetGuid()))
        retArray.push_back(enemy->GetGuid());
}

int AiTool::GetPlayerMaxProcessOrderCount(AbstractMoveable* player, std::span<Order* const> orders)
{
    constexpr int Limit = 2;
    const int count = static_cast<int>(orders.size());
    // With the restrictions in force, five orders give 2 and one order gives 1; with them lifted,
    // five give 5.
    return AiManager::Instance()->IsmRemovePlayerRestrictions(player) ? count : std::min(count, Limit);
}

bool AiTool::IsInfluenceByThorSkill(AbstractMoveable* player, AbstractMoveable* target)
{
    // A player without an AI component skips this test and is judged by the station alone. One
    // with a component must be a chef that avoids such stations, or the answer is false.
    if (AiComponent* const component = player->AIComponent())
    {
        const PlayerAiComponent* const chef = component->AsPlayerAi();
        if (!chef || !chef->AvoidThorStation())
            return false;
    }
    // The root decides, so a pan is affected through the stove it stands on. A target whose root
    // is no station is never affected.
    const Station* const station = target ? As<Station>(target->GetRoot()) : nullptr;
    return station && station->Data() && station->Data()->FindStateInst("ElectricCharge");
}

void AiTool::AddIds(std::span<const RES::PB_Element* const> elementList, std::vector<int>& idList)
{
    // Appends without clearing, so the ids of several foods can be gathered in one list.
    for (const RES::PB_Element* const element : elementList)
        idList.push_back(element->id());
}

void AiTool::AddSourceIds(std::span<const RES::PB_Element* const> elementList, std::vector<int>& idList)
{
    for (const RES::PB_Element* const element : elementList)
        idList.push_back(element->food_source());
}

// Counts are compared per id: 1, 1, 2 contains 1, 1, but 1, 2 does not. An empty right side is
// always contained.
bool AiTool::ContainAll(std::span<const int> left, std::span<const int> right)
{
    return std::ranges::all_of(right,
                               [&](int id) { return std::ranges::count(left, id) >= std::ranges::count(right, id); });
}

bool AiTool::SubAll(std::vector<int>& left, std::span<const int> right)
{
    // One occurrence goes per id, and what was removed before a miss stays removed: 1, 2, 3 minus
    // 1, 4 returns false and leaves 2, 3. `right` must not view the storage of `left`, which
    // shifts with each erase.
    for (const int id : right)
    {
        const auto found = std::ranges::find(left, id);
        if (found == left.end())
            return false;
        left.erase(found);
    }
    return true;
}

bool AiTool::TrySubAll(std::vector<int>& left, std::span<const int> right)
{
    // The counting test comes first so that SubAll can't stop halfway, which leaves `left`
    // untouched when the answer is false.
    return ContainAll(left, right) && SubAll(left, right);
}

} // namespace brigade

#pragma once

#include "battle/ai/queries/AiTool.h"
#include "battle/types/KindTraits.h"
#include "battle/types/KitchenUtensilState.h"

namespace brigade
{

/// What the computer chefs ask about stations, cooking tools and the sources of ingredients; see AiTool for the rules.
class AiStation
{
public:
    /// The stations that cook without a utensil.
    static constexpr auto CookerStationTypes = KindTraits::With<KindTraits::CooksItself>(
        {ContainerType::Fridge, ContainerType::Oven, ContainerType::FoodSteamer});
    /// Everything that cooks.
    static constexpr auto CookerAndUtensilTypes = KindTraits::With<KindTraits::CooksInside | KindTraits::CooksItself>(
        {ContainerType::RiceCookerInner, ContainerType::MixingBowl, ContainerType::Pan, ContainerType::Pot,
         ContainerType::FryingBasket, ContainerType::Fridge, ContainerType::Oven, ContainerType::FoodSteamer});

    // Stations by filter; a utensil's type yields utensils, carried ones too

    /// The containers of one type that pass the filter.
    static PooledList<AbstractContainer*> GetStationList(AbstractMoveable* player, ContainerType stationType,
                                                         const ContainerFilter& filter);
    /// The same of several types, type after type.
    static PooledList<AbstractContainer*> GetStationList(AbstractMoveable* player,
                                                         std::span<const ContainerType> stationTypes,
                                                         const ContainerFilter& filter);
    /// The same of all stations; the camps Ally and Neutral leave station groups out.
    static PooledList<AbstractContainer*> GetStationList(AbstractMoveable* player, const ContainerFilter& filter);
    /// The own and neutral stations of a type, wherever they stand.
    static PooledList<AbstractContainer*> UsableStations(AbstractMoveable* player, ContainerType type,
                                                         AI_EmptyType emptiness = AI_EmptyType::None);
    /// What AiTool::FilterTarget picks among the stations of a type; NoType means any.
    static int GetStation(AbstractMoveable* player, ContainerType stationType, const ContainerFilter& filter);
    /// The stations of a type, nearest first; NoType means any.
    static void GetStations(AbstractMoveable* player, ContainerType stationType, const ContainerFilter& filter,
                            std::vector<int>& retArray);
    static void GetStations(AbstractMoveable* player, const ContainerFilter& filter, std::vector<int>& retArray);
    /// GetStation and GetStations for tables.
    static int GetTable(AbstractMoveable* player, const ContainerFilter& filter);
    static void GetTables(AbstractMoveable* player, const ContainerFilter& filter, std::vector<int>& retArray);
    /// A chopping board at which somebody works, or nobody does.
    static int GetChoppingBoard(AbstractMoveable* player, const ContainerFilter& filter, bool workingState);
    /// GetStations for chopping boards.
    static void GetChoppingBoards(AbstractMoveable* player, const ContainerFilter& filter, std::vector<int>& retArray);
    /// Whether the container is a chopping board at which a chef works.
    static bool ChoppingBoardIsWorking(AbstractContainer* container);
    /// The own and neutral cookers that nobody carries; no states means any, no types all that cook.
    static PooledList<AbstractContainer*> GetCookingStationList(AbstractMoveable* player, AI_EmptyType bcEmpty,
                                                                std::span<const KitchenUtensilState> states,
                                                                std::span<const ContainerType> types);
    /// That list, nearest first.
    static std::vector<int>& GetCookingStations(AbstractMoveable* player, AI_EmptyType bcEmpty,
                                                std::span<const KitchenUtensilState> states,
                                                std::span<const ContainerType> types, std::vector<int>& retArray);

    // Cooking actions and their tools

    /// The kind of container that performs an action; NoType for none.
    static ContainerType GetFoodActionContainerType(CookingFoodAction foodAction);
    /// The action that the order needs next on the food.
    static CookingFoodAction GetFoodAction(Order* order, Food* food);
    /// The same for the food's target order.
    static CookingFoodAction GetFoodAction(AbstractMoveable* player, Food* food);
    /// The tool in which an element gets its next action for an order: an empty one, else one that it can join.
    static int GetElementActionTool(AbstractMoveable* player, int elementId, int orderId);
    /// The tool that a food should go to next: one whose food it can join, else an empty one.
    static int GetFoodActionTool(AbstractMoveable* player, int foodGuid, int orderId);
    /// Whether the station is an own or neutral tool for the order's next action on the food.
    static bool CheckIsFoodActionStation(AbstractMoveable* player, int foodGuid, int stationGuid, int orderId);
    /// Whether the station is a chopping board at which nobody works and whose food an order needs cut.
    static bool WaitsForKnife(AbstractMoveable* player, const AbstractContainer* station);
    /// Whether work at the station yields the element now: a fishing rod with a bite, or a giant food not used up.
    static bool WorkYields(const AbstractContainer* station, int elementId);
    /// A comparison that puts containers whose food has more elements first.
    static int SortContainerByFoodElementCount(AbstractContainer* left, AbstractContainer* right);

    // Where to fetch and where to put down; each answers the nearest that is reachable

    /// An uncovered food box or basket of the element, else a fishing rod, else a giant food.
    static int GetAFoodBoxWhichCanGetElement(AbstractMoveable* player, int elementId);
    /// A fishing rod that is ready to yield the element.
    static int GetAStationFishingRogCanGetElement(AbstractMoveable* player, int elementId);
    /// A giant food, not used up, whose cutting yields the element.
    static int GetAStationHugeFoodCanGetElement(AbstractMoveable* player, int elementId);
    /// A food of that one source that lies on a conveyor.
    static int GetAFoodOnConvey(AbstractMoveable* player, int elementId);
    /// A conveyor with a food of that one source, exchange conveyors aside, else a station that hands it out.
    static int GetATableWhichContainsSourceFood(AbstractMoveable* player, int elementId);
    /// Appends the stations that hold a raw, or a processed, food of that one source.
    static void AddStationFood(std::vector<AbstractContainer*>& targetList,
                               std::span<AbstractContainer* const> stationList, int elementId, bool isSourceFood);
    /// Whether the conveyor is among the exchange tables.
    static bool IsExchangeConvey(std::span<AbstractContainer* const> teamExchangeTables,
                                 const AbstractContainer* convey);
    /// An empty table, else an empty chopping board, whatever the element.
    static int GetATableCanPutTargetFood(AbstractMoveable* player, int element);
    /// A chopping board that waits for the knife.
    static int GetAChoppingBoardNeedCut(AbstractMoveable* player);
};

} // namespace brigade

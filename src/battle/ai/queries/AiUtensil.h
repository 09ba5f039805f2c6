#pragma once

#include "battle/ai/queries/AiTool.h"
#include "battle/types/KitchenUtensilState.h"

namespace brigade
{

/// What the computer chefs ask about utensils and cookers; see AiTool for the rules.
class AiUtensil
{
public:
    /// The containers of the types that pass the filter and are in one of the states; no states: all but plates.
    static PooledList<AbstractContainer*> GetUtensilList(AbstractMoveable* player,
                                                         std::span<const KitchenUtensilState> stateList,
                                                         std::span<const ContainerType> typeList,
                                                         const ContainerFilter& filter);
    /// The same of all cooking utensils.
    static PooledList<AbstractContainer*> GetAllUtensilList(AbstractMoveable* player,
                                                            std::span<const KitchenUtensilState> stateList,
                                                            const ContainerFilter& filter);
    /// The kinds of station that a utensil cooks on.
    static std::span<const ContainerType> GetUtensilStationTypeList(ContainerType utensilType);
    /// The nearest reachable empty station that the utensil can cook on.
    static int GetCookerEmptyCookStation(AbstractMoveable* player, int cookerGuid);
    /// The nearest reachable utensil that still stands on its station with its food done.
    static int GetAUtensilNeedDishUp(AbstractMoveable* player);
    /// The nearest reachable station whose cooker holds exactly the dish of an order.
    static int GetCookerCanDishUpToServe(AbstractMoveable* player);
    /// Whether a clean, empty plate could take the cooker's food.
    static bool CheckCookerCanDishUpByPlate(AbstractMoveable* player, int cookerGuid);
    /// Whether some cooker holds food that will need a plate.
    static bool HasNeedPlateCooker(AbstractMoveable* player);
};

} // namespace brigade

#pragma once

#include "battle/ai/decisions/IdleType.h"
#include "battle/ai/queries/AiFilters.h"
#include "core/PooledList.h"

namespace brigade
{

class AbstractMoveable;

/// The values that behaviour trees put into their variables. Objects come and go as guids; 0 is the answer for nothing,
/// and for a missing chef.
class Function
{
public:
    /// The nearest empty table or conveyor of the chef's team that takes the item.
    static int GetAEmptyStationCanPutTo(int player, AI_AreaType areaType, int itemGuid);

    /// The distance of the objects' roots on the floor, rounded down.
    static int GetDistanceXz(int entityA, int entityB);

    /// The first food that lies directly on the table and is made of that one raw element.
    static int GetFoodFromTargetTableBySourceFoodId(int table, int element);

    /// How many milliseconds the chef wanders at such a moment.
    static int GetIdleTime(AbstractMoveable* player, IdleType idleType);

    /// What holds an object, what holds it outermost, and what lies on top of it.
    static int GetParent(int guid);
    static int GetRoot(int guid);
    static int GetTopContent(int guid);

    /// The stage time in milliseconds.
    static int GetStageElapsedTime();

    /// Draws an empty table or board, if possible one of the chef's table areas that is not too near. Traced.
    static int GetRandomEmptyTable(AbstractMoveable* player);

    /// The foods of the chef's side that are left when each order has claimed one; the smallest first.
    static void GetUselessFood(AbstractMoveable* player, std::vector<int>& retArray);

    /// The first reachable plate whose food no order needs.
    static int GetUselessPlate(AbstractMoveable* player);

    /// That, or else a plate with more than the orders can use.
    static int GetUselessFoodInPlate(AbstractMoveable* player);

    /// A station of the team on which a food lies that the orders cannot use.
    static int GetUselessFoodOnStation(AbstractMoveable* player);

    /// The raw elements of all the chef's orders together.
    static PooledList<int> GetAllOrderSources(AbstractMoveable* player);
};

} // namespace brigade

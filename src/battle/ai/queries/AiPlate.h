#pragma once

#include "battle/ai/queries/AiTool.h"

namespace brigade
{

/// What the computer chefs ask about plates; see AiTool for the rules. A plate's camp is that of its root.
class AiPlate
{
public:
    /// Whether the container is a plate in that state; None lets anything pass.
    static bool CheckPlateState(AbstractContainer* container, AI_PlateType plateType);
    /// The plates that pass the filter.
    static PooledList<AbstractContainer*> GetPlateList(AbstractMoveable* player, AI_PlateType plateType,
                                                       const ContainerFilter& filter);
    /// Their guids.
    static void GetPlates(AbstractMoveable* player, AI_PlateType plateType, const ContainerFilter& filter,
                          std::vector<int>& retArray);
    /// Their number.
    static int GetPlateCount(AbstractMoveable* player, AI_PlateType plateType, const ContainerFilter& filter);
    /// The nearest reachable one that is the top of its stack; with Canot simply the first.
    static int GetPlate(AbstractMoveable* player, AI_PlateType plateType, const ContainerFilter& filter);
    /// Whether all clean plates within reach lie under dirty ones. Not while one is in the wash or in busy hands, since
    /// it will soon be free.
    static bool CheckCleanPlatesAreBuried(AbstractMoveable* player);
    /// Removes the plates that lie under others.
    static void FilterNotTopPlate(std::vector<AbstractContainer*>& plateList);
};

} // namespace brigade

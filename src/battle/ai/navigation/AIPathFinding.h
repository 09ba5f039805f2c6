#pragma once

#include "fixedpoint/FPVector.h"

namespace brigade
{

class Player;
class Station;

/// Where a chef can go, and where it stands to use a station.
class AIPathFinding
{
public:
    /// Whether the chef can walk or ride to a point.
    static bool CheckCanReach(FPVector pos, Player* player);
    /// The point from which the chef would use the station; zero for no station.
    static FPVector2 GetTableAttainablePoint(Station* table, Player* player);
    /// The same for a walker at start whose radius is a tenth.
    static FPVector2 GetTableAttainablePoint(Station* table, FPVector2 start);

private:
    static FPVector2 GetTableAttainablePointHelper(Station* table, FPVector pos, FP radius);
};

} // namespace brigade

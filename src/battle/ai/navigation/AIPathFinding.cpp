/*
 * Works out where a chef stands to use a station: the point the station's bounds give for his
 * position, moved outwards by his radius. Reach tests go to the path manager.
 */
#include "battle/ai/navigation/AIPathFinding.h"

#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"

namespace brigade
{

bool AIPathFinding::CheckCanReach(FPVector pos, Player* player)
{
    return PolyPathFindingManager::Instance()->CheckCanReachTarget(pos.ToXZ(), player);
}

FPVector2 AIPathFinding::GetTableAttainablePoint(Station* table, Player* player)
{
    return GetTableAttainablePointHelper(table, player->Position(), player->Radius());
}

FPVector2 AIPathFinding::GetTableAttainablePoint(Station* table, FPVector2 start)
{
    return GetTableAttainablePointHelper(table, {start.X, 0, start.Y}, FP::EN1);
}

FPVector2 AIPathFinding::GetTableAttainablePointHelper(Station* table, FPVector pos, FP radius)
{
    if (!table)
        return {};
    const FPVector2 side = table->ClosestPointOnBoundsMiddle(pos).ToXZ();
    // Outwards means away from the station's centre: centre (4, 4), side (4, 3.5) and radius 0.3
    // give (4, 3.2).
    return side + (side - table->Position().ToXZ()).Normalized() * radius;
}

} // namespace brigade

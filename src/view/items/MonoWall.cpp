/*
 * Fits a map collider to a wall or barrier when prediction resets, with the size taken from the
 * item's map record.
 */
#include "view/items/MonoWall.h"

#include "PB_MapStationData.pb.h"
#include "battle/engine/EngineBattle.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/items/FixedItems.h"
#include "view/stations/MapCollider.h"

namespace brigade
{

void MonoWall::PredictionReset()
{
    if (!EngineBattle::Instance()->CheckPredictionEnable())
        return;

    MonoItem::PredictionReset();
    const auto* const item = dynamic_cast<const Item*>(LogicSelf());
    const auto* const barrier = dynamic_cast<const ItemEnergy*>(item);
    // For an item that is no barrier the cast gives null, so it never counts as open and gets its
    // collider.
    const bool isOpen = barrier && barrier->LetsPass(TeamManager::Instance()->SelfTeam());
    if (!item || !item->PbMapItem() || isOpen)
        return;

    const auto& size = item->PbMapItem()->dtm().dtmsize();
    FitMapCollider(*sceneObject, size.x(), size.y(), size.z());
}

} // namespace brigade

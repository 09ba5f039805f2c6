#include "view/items/MonoWall.h"

#include "PB_MapStationData.pb.h"
#include "battle/engine/EngineBattle.h"
#include "battle/stages/items/Item.h"
#include "view/stations/MapCollider.h"

namespace brigade
{

void MonoWall::PredictionReset()
{
    if (!EngineBattle::Instance()->CheckPredictionEnable())
        return;

    MonoItem::PredictionReset();
    const auto* const item = dynamic_cast<const Item*>(LogicSelf());
    if (!item || !item->PbMapItem())
        return;

    const auto& size = item->PbMapItem()->dtm().dtmsize();
    FitMapCollider(*sceneObject, size.x(), size.y(), size.z());
}

} // namespace brigade

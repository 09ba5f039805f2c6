/*
 * Turns the mover's start and stop callbacks into view events and counts the stops to decide when
 * the huge foods are reset. AfterInit must follow Reset: it picks the stations from the record,
 * and without a record or a mover it returns before hooking the callbacks. hasStopped pairs the
 * two callbacks, so a repeated one has no effect.
 */
#include "battle/stages/items/ItemTrain.h"

#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationHugeFood.h"
#include "battle/map/movers/MoveComponent.h"
#include "events/EventToView.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void ItemTrain::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemTrainReset);
    ItemMove::Reset(record, train);
    mTrain.record = train;
}

void ItemTrain::AfterInit()
{
    MoveComponent* const mover = GetMoveComponent();
    if (!mTrain.record || !mover)
        return;

    const auto& keys = mTrain.record->huge_foods();
    for (AbstractContainer* container : MoveableManager::Instance()->GetAllContainers(ContainerType::HugeFood))
    {
        auto* const hugeFood = As<StationHugeFood>(container);
        if (hugeFood && std::find(keys.begin(), keys.end(), hugeFood->Key()) != keys.end())
            mHugeFoods.push_back(hugeFood);
    }
    mover->SetMovingAction([this] { MovingAction(); });
    mover->SetStopAction([this] { StopAction(); });
}

void ItemTrain::Rebuild2()
{
    ItemMove::Rebuild2();
    // Nothing is told before its first stop.
    if (mTrain.stopTimes > 0)
        DispatchEvent(EventToView::EVT_ITEM_MOVING, GetGuid(), !mTrain.hasStopped);
}

void ItemTrain::Clear()
{
    EvolutionManager::LogTrack(TraceId::ItemTrainClear);
    mTrain = {};
    mHugeFoods.clear();
    ItemMove::Clear();
}

void ItemTrain::MovingAction()
{
    if (!mTrain.hasStopped)
        return;
    DispatchEvent(EventToView::EVT_ITEM_MOVING, GetGuid(), true);
    mTrain.hasStopped = false;
}

void ItemTrain::StopAction()
{
    if (mTrain.hasStopped || !mTrain.record)
        return;
    DispatchEvent(EventToView::EVT_ITEM_MOVING, GetGuid(), false);

    const int refresh = mTrain.record->refresh();
    // With refresh 3 the fourth stop makes the count 4, which resets the foods and puts it back to
    // 1, so the next resets come at stops 7 and 10. The count stays above 0, which Rebuild2 would
    // take for no stop yet.
    if (++mTrain.stopTimes > refresh)
    {
        for (StationHugeFood* hugeFood : mHugeFoods)
            hugeFood->ResetHugeFood();
        mTrain.stopTimes -= refresh;
    }
    mTrain.hasStopped = true;
}

} // namespace brigade

/*
 * Moves its content in the way that the action type of the map record sets. Station holds the
 * content and mConveyAction moves it, so the two must be kept in step: a put adds to Station
 * before the movement starts, and TakeContent removes from both.
 */
#include "battle/kitchen/stations/StationConvey.h"

#include "battle/engine/EvolutionManager.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void StationConvey::Reset(const MapRecord& record, int resId)
{
    EvolutionManager::LogTrack(TraceId::ConveyReset, resId);
    Station::Reset(record, resId);
    // Nothing has to be done here when a movement finishes, hence the null callback.
    mConveyAction.Reset(this, static_cast<ConveyActionType>(record.actiontype()), nullptr);
}

void StationConvey::Clear()
{
    EvolutionManager::LogTrack(TraceId::ConveyClear);
    mConveyAction.Clear();
    Station::Clear();
}

void StationConvey::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    mConveyAction.Update(deltaTime);
}

void StationConvey::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::ConveyPutContent, handler, top);
    Station::PutContent(content, handler, top);
    mConveyAction.StartMoveToEnd(content);
}

void StationConvey::PutMoveContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::ConveyPutMoveContent, handler);
    Station::PutContent(content, handler, true);
    // Asks only for the way to the centre, where PutContent asks for the end.
    mConveyAction.StartMoveToCenter(content);
}

void StationConvey::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::ConveyTakeContent, handler);
    Station::TakeContent(content, handler);
    mConveyAction.TakeContent(content);
}

} // namespace brigade

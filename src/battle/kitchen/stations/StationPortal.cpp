/*
 * Moves items through a pair of portals without a chef. PutContent starts a countdown for the
 * item, and once Update finds it over, the item goes by TakeContent and PutContent to the station
 * that Destination names: from the entrance to the exit, and from there to a free belt. Both
 * halves share this path and differ in Destination and in the extra event that the entrance sends
 * to the view.
 */
#include "battle/kitchen/stations/StationPortal.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void StationPortal::Clear()
{
    // Countdowns belong to single items, so they go before the base class drops the items.
    mContentCountDown.Clear();
    Station::Clear();
}

void StationPortal::Update(FP deltaTime)
{
    Station::Update(deltaTime);
    mContentCountDown.Update(deltaTime,
                             [this](AbstractMoveable* content)
                             {
                                 // Asked when the time is up, not on arrival, as the belt may have
                                 // filled or emptied in between.
                                 if (Station* const destination = Destination())
                                 {
                                     // Taken before it is put, so that the item is never in two
                                     // stations.
                                     TakeContent(content, 0);
                                     destination->PutContent(content, 0, true);
                                 }
                             });
}

void StationPortal::PutContent(AbstractMoveable* content, int handler, bool top)
{
    Station::PutContent(content, handler, top);
    // Entrance and exit each read their own record, so times of 500 and 300 hold an item for at
    // least 800 in all.
    mContentCountDown.Start(content, PbMapStation()->immediately());
}

void StationPortal::TakeContent(AbstractMoveable* content, int handler)
{
    Station::TakeContent(content, handler);
    // Also reached from inside mContentCountDown.Update, so Stop has to work during that callback.
    mContentCountDown.Stop(content);
    // Takes back the false that StationPortalEnter sends on arrival.
    DispatchEvent(EventToView::EVT_CONTROL_HIDDEN_UNIT, content->GetGuid(), true);
}

void StationPortalEnter::AfterInit()
{
    if (!Destination())
        Debugger::LogError("Portal {0} keeps all that enters it: no exit has its id '{1}'", PbMapStation()->key(),
                           GetStationId());
}

void StationPortalEnter::Rebuild2()
{
    StationPortal::Rebuild2();
    for (const AbstractMoveable* const content : GetContents())
        DispatchEvent(EventToView::EVT_CONTROL_HIDDEN_UNIT, content->GetGuid(), false);
}

void StationPortalEnter::Clear()
{
    EvolutionManager::LogTrack(TraceId::PortalEnterClear);
    StationPortal::Clear();
}

void StationPortalEnter::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::PortalEnterPutContent, handler, top);
    StationPortal::PutContent(content, handler, top);
    DispatchEvent(EventToView::EVT_CONTROL_HIDDEN_UNIT, content->GetGuid(), false);
}

void StationPortalEnter::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::PortalEnterTakeContent, handler);
    StationPortal::TakeContent(content, handler);
}

Station* StationPortalEnter::Destination() const
{
    // Unlike the exit's Destination, this does not ask whether the target is occupied.
    return MoveableManager::Instance()->GetStationByID(ContainerType::PortalExit, GetStationId());
}

void StationPortalExit::Clear()
{
    EvolutionManager::LogTrack(TraceId::PortalExitClear);
    StationPortal::Clear();
}

void StationPortalExit::PutContent(AbstractMoveable* content, int handler, bool top)
{
    EvolutionManager::LogTrack(TraceId::PortalExitPutContent, handler, top);
    StationPortal::PutContent(content, handler, top);
}

void StationPortalExit::TakeContent(AbstractMoveable* content, int handler)
{
    EvolutionManager::LogTrack(TraceId::PortalExitTakeContent, handler);
    StationPortal::TakeContent(content, handler);
}

Station* StationPortalExit::Destination() const
{
    Station* const next = StationInFront();
    return next && next->GetContainerType() == ContainerType::Convey && !next->HasContent() ? next : nullptr;
}

} // namespace brigade

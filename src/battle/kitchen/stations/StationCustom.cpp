/*
 * Releases the station first and then announces it; a call on one no longer alive does neither.
 */
#include "battle/kitchen/stations/StationCustom.h"

#include "battle/engine/EvolutionManager.h"
#include "events/EventToLogic.h"

namespace brigade
{

void StationCustom::Release()
{
    if (!IsAlive())
        return;

    EvolutionManager::LogTrack(TraceId::CustomStationRelease);
    Station::Release();
    EventManager.DispatchEvent(EventToLogic::EVT_STATION_RELEASE, this);
}

} // namespace brigade

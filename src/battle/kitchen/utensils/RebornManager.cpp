/*
 * Keeps a list of lost utensils and puts a new one of the same type into the kitchen when the wait
 * is over. Update drives it: each due entry goes through Reborn, which looks up the allowed
 * places, chooses a station and creates the utensil there. Entries hold the station's guid rather
 * than a pointer, because the station may vanish during the wait.
 */
#include "battle/kitchen/utensils/RebornManager.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/map/LatticeManager.h"
#include "core/Debugger.h"

#include <algorithm>
#include <array>

namespace brigade
{

namespace
{

/// Where a utensil may return when its own station is taken, from the last resort to the best choice.
struct RespawnPlaces
{
    ContainerType utensil;
    std::array<ContainerType, 3> stations;
};

// Null for a type that is not in the table. The types listed are those that UtensilFactory can
// make, so RespawnOn gets a utensil for each.
const RespawnPlaces* FindRespawnPlaces(ContainerType utensil)
{
    using enum ContainerType;
    static constexpr RespawnPlaces table[] = {
        {Plate, {Table, PlateTable, Sink}},
        {Pot, {Table, ChoppingBoard, Stove}},
        {MixingBowl, {Table, ChoppingBoard, Blender}},
        {RiceCookerInner, {Table, ChoppingBoard, RiceCooker}},
        {Pan, {Table, ChoppingBoard, Stove}},
        {FryingBasket, {Table, ChoppingBoard, Oil}},
    };
    const auto found = std::ranges::find(table, utensil, &RespawnPlaces::utensil);
    return found == std::end(table) ? nullptr : found;
}

Station* ChooseRespawnStation(const RespawnPlaces& places, Station& home, Team team)
{
    if (places.utensil == ContainerType::Plate)
    {
        if (Station* const station = RebornManager::CheckPlateBornStation(home, team))
            return station;
    }
    else if (!home.HasContent())
        return &home;
    // Reached when a plate has neither a sink nor room at home, or when another utensil finds its
    // home taken.
    return LatticeManager::Instance()->GetNearestEmptyStation(home, places.stations);
}

void RespawnOn(Station& station, ContainerType type, Team team)
{
    Utensil* const utensil = UtensilFactory::Get(type, team);
    // Must precede the plate state, since a plate works out NeedWash from its born station. The
    // new place also becomes the home for the next loss.
    utensil->SetBornStation(&station);
    if (auto* const plate = As<UtensilPlate>(utensil))
        plate->ChangePlateState(plate->NeedWash() ? PlateState::Dirty : PlateState::Clean);
    station.PutContent(utensil, 0, true);
}

} // namespace

void RebornManager::AddReleaseUtensil(ContainerType type, Team team, Station* station)
{
    if (station)
        mPending.push_back({type, team, station->GetGuid(), RebornInterval});
}

void RebornManager::Update(FP deltaTime)
{
    // By index: a station may release what it is given, which adds an entry.
    for (size_t i = 0; i < mPending.size();)
    {
        // Steps are in milliseconds, waits in seconds. With steps of 1000, a wait of 10 reaches 0
        // after ten updates and -1 after the eleventh; the twelfth makes the attempt.
        if (mPending[i].wait >= 0)
            mPending[i++].wait -= deltaTime / 1000;
        else if (Reborn(mPending[i]))
            mPending.erase(mPending.begin() + static_cast<std::ptrdiff_t>(i));
        else
            mPending[i++].wait = RebornInterval;
    }
}

// Takes a copy, because an entry added during the respawn may move the vector's storage.
bool RebornManager::Reborn(RebornUtensil lost)
{
    const RespawnPlaces* const places = FindRespawnPlaces(lost.type);
    if (!places)
    {
        Debugger::LogError("RebornUtensil[_type] is not support.");
        return false;
    }

    // A utensil goes for good with the station it was born on.
    Station* const home = MoveableManager::Instance()->Get<Station>(lost.station);
    if (!home)
        return true;

    Station* const station = ChooseRespawnStation(*places, *home, lost.team);
    if (station)
        RespawnOn(*station, lost.type, lost.team);
    return station != nullptr;
}

Station* RebornManager::CheckPlateBornStation(Station& home, Team team)
{
    if (home.GetContainerType() == ContainerType::Sink)
        return &home;
    if (AbstractContainer* const sink = MoveableManager::Instance()->GetFirstContainer(ContainerType::Sink, team))
        return As<Station>(sink);
    // A plate table takes the plate even when it has content; any other home must be empty.
    return home.GetContainerType() == ContainerType::PlateTable || !home.HasContent() ? &home : nullptr;
}

void RebornManager::Clear()
{
    EvolutionManager::LogTrack(TraceId::RebornClear);
    mPending.clear();
}

} // namespace brigade

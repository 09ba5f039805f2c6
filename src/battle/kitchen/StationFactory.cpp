/*
 * Turns a station type and a map record into a live station. A table maps each supported type to a
 * function that takes an object of the right class from BattlePool; Get then resets it, registers
 * it with MoveableManager and announces it to the view. Once a battle period is running, the
 * station also enters the lattice on its own. Station::Release leads back here through Put, which
 * takes the station off the manager's list.
 */
#include "battle/kitchen/StationFactory.h"

#include "battle/engine/EngineBattle.h"
#include "battle/entities/BattlePool.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationAutoSink.h"
#include "battle/kitchen/stations/StationBin.h"
#include "battle/kitchen/stations/StationBonfire.h"
#include "battle/kitchen/stations/StationChoppingBoard.h"
#include "battle/kitchen/stations/StationConvey.h"
#include "battle/kitchen/stations/StationCooker.h"
#include "battle/kitchen/stations/StationCustom.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/stations/StationDeciduousFlowerpot.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationFlowerpot.h"
#include "battle/kitchen/stations/StationFoodBox.h"
#include "battle/kitchen/stations/StationFoodCreator.h"
#include "battle/kitchen/stations/StationGroup.h"
#include "battle/kitchen/stations/StationHugeFood.h"
#include "battle/kitchen/stations/StationLuckyCat.h"
#include "battle/kitchen/stations/StationPlateTable.h"
#include "battle/kitchen/stations/StationPortal.h"
#include "battle/kitchen/stations/StationSakura.h"
#include "battle/kitchen/stations/StationSlime.h"
#include "battle/kitchen/stations/StationSlotMachine.h"
#include "battle/kitchen/stations/StationSpray.h"
#include "battle/kitchen/stations/StationTable.h"
#include "core/Debugger.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{

namespace
{

// One row of the table: a type and the function that fetches an object for it.
struct StationClass
{
    StationType type;
    Station* (*take)();
};

// Gives the pools of different classes one common signature, so that their functions fit into a
// single table.
template <class T>
Station* TakeFromPool()
{
    return BattlePool::Get<T>();
}

// A new kind of station needs a row here, or Get refuses it. The search stops at the first match,
// so a type should appear once. Several cookers share one class template and differ just in the
// container type they are made with.
constexpr StationClass StationClasses[] = {
    {StationType::FoodBasket, TakeFromPool<StationFoodBasket>},
    {StationType::FoodCreator, TakeFromPool<StationFoodCreator>},
    {StationType::SlotMachine, TakeFromPool<StationSlotMachine>},
    {StationType::Table, TakeFromPool<StationTable>},
    {StationType::FoodBox, TakeFromPool<StationFoodBox>},
    {StationType::Convey, TakeFromPool<StationConvey>},
    {StationType::ChoppingBoard, TakeFromPool<StationChoppingBoard>},
    {StationType::PlateTable, TakeFromPool<StationPlateTable>},
    {StationType::Bin, TakeFromPool<StationBin>},
    {StationType::Blender, TakeFromPool<StationCookerOf<ContainerType::Blender>>},
    {StationType::Fridge, TakeFromPool<StationCookerOf<ContainerType::Fridge>>},
    {StationType::Stove, TakeFromPool<StationStove>},
    {StationType::Sink, TakeFromPool<StationAutoSink>},
    {StationType::CustomerTable, TakeFromPool<StationCustomer>},
    {StationType::FoodSteamer, TakeFromPool<StationCookerOf<ContainerType::FoodSteamer>>},
    {StationType::RiceCooker, TakeFromPool<StationCookerOf<ContainerType::RiceCooker>>},
    {StationType::Oil, TakeFromPool<StationCookerOf<ContainerType::Oil>>},
    {StationType::Oven, TakeFromPool<StationCookerOf<ContainerType::Oven>>},
    {StationType::PortalEnter, TakeFromPool<StationPortalEnter>},
    {StationType::PortalExit, TakeFromPool<StationPortalExit>},
    {StationType::StationGroup, TakeFromPool<StationGroup>},
    {StationType::StationCustom, TakeFromPool<StationCustom>},
    {StationType::FishingRod, TakeFromPool<StationFishingRod>},
    {StationType::Bonfire, TakeFromPool<StationBonfire>},
    {StationType::Sakura, TakeFromPool<StationSakura>},
    {StationType::HugeFood, TakeFromPool<StationHugeFood>},
    {StationType::Flowerpot, TakeFromPool<StationFlowerpot>},
    {StationType::DeciduousFlowerpot, TakeFromPool<StationDeciduousFlowerpot>},
    {StationType::LuckyCat, TakeFromPool<StationLuckyCat>},
    {StationType::Slime, TakeFromPool<StationSlime>},
    {StationType::Spray, TakeFromPool<StationSpray>},
};

const StationClass* FindClass(StationType type)
{
    const auto* const found = std::ranges::find(StationClasses, type, &StationClass::type);
    // The search returns the end of the array when nothing matches; that becomes null, so callers
    // need a single test.
    return found == std::end(StationClasses) ? nullptr : found;
}

} // namespace

// Also false for NoType and Wall, which have no row.
bool StationFactory::Makes(StationType type)
{
    return FindClass(type) != nullptr;
}

Station* StationFactory::Get(StationType type, const PB_MapStationData::PB_MapStation& record, bool isMoveStation,
                             int resId)
{
    // These two legitimately have no station, so they return null without the error that an
    // unknown type logs.
    if (type == StationType::NoType || type == StationType::Wall)
        return nullptr;

    const StationClass* const found = FindClass(type);
    if (!found)
    {
        Debugger::LogError("Station[{0}] is not support.", static_cast<int>(type));
        return nullptr;
    }

    Station* const station = found->take();
    // Pooled objects are reused, so the record and all that follows from it must be set before the
    // manager or the view gets to know the station.
    station->Reset(record, resId);
    MoveableManager::Instance()->AddStation(station);
    // Comes after Reset, which copies the whole record and would overwrite the flag. The argument
    // therefore wins over what the record says.
    station->SetIsMoveStation(isMoveStation);
    station->Rebuild();
    // Before the battle has a period, the map's stations enter the lattice together, so joining
    // one by one is left to those made later.
    if (EngineBattle::Instance()->GetEnginePeriod() != EnginePeriod::None)
        station->JoinRunningBattle();
    return station;
}

// The type comes from the record itself. As the station keeps a copy, the builder may be changed
// or destroyed afterwards.
Station* StationFactory::Get(const StationBuilder& builder, int resId)
{
    return Get(static_cast<StationType>(builder.Build().stationtype()), builder.Build(), false, resId);
}

// The last step of Station::Release. Called by itself, it would skip ending the work and the push
// and leaving the lattice.
void StationFactory::Put(Station* station)
{
    MoveableManager::Instance()->RemoveStation(station);
}

} // namespace brigade

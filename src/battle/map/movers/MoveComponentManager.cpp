/*
 * Builds the movers from the map's records, steps them, and sums up their motion in one shared
 * flag. Init hands each record to AddMover, which first creates the object to be driven, then
 * binds a new mover to it and puts the passengers aboard. Update turns the separate states of the
 * movers into one start and one end of motion for the path finder. Clear has to come before
 * another Init, since Init adds to the lists without emptying them.
 */
#include "battle/map/movers/MoveComponentManager.h"

#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/kitchen/StationFactory.h"
#include "battle/map/movers/MoveSplineComponent.h"
#include "battle/map/movers/MoveTriggerComponent.h"
#include "battle/stages/items/ItemFactory.h"
#include "battle/tables/BattleTables.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

Station* CreateMoveStation(const PB_MapStation& record)
{
    return StationFactory::Get(static_cast<StationType>(record.stationtype()), record, true, 0);
}

// The table rows are found by stage and record name, so the room's stage id must be set by now.
// Whatever is not a Trigger becomes a spline mover here; AddMover has already turned unknown kinds
// away.
std::unique_ptr<MoveComponent> CreateMover(AbstractMoveable& driven, const PB_MapMoveDataList& record)
{
    const int stageId = GameRoom::Instance()->StageId;
    if (static_cast<MoveConfigType>(record.configtype()) == MoveConfigType::Trigger)
        return std::make_unique<MoveTriggerComponent>(driven, record,
                                                      BattleTables::GetMoveObjectTriggers(stageId, record.name()));
    return std::make_unique<MoveSplineComponent>(driven, record,
                                                 BattleTables::GetMoveObjectConfigByIdAndName(stageId, record.name()));
}

// A mover that waits gives false even if it has stations. The driven object is tested by its type,
// but passengers are bound as bodies, so they are looked up among the stations by guid.
bool MovesAStation(const MoveComponent& mover)
{
    const auto isStation = [](const PhysicsComponent* body)
    { return MoveableManager::Instance()->Get<Station>(body->GUID()) != nullptr; };
    return mover.CurrMoveState() == MoveState::Moving &&
           (As<Station>(mover.BindMoveable()) || std::ranges::any_of(mover.BindPhysicsComponents(), isStation));
}

} // namespace

void MoveComponentManager::Init(const PB_MapStations& map)
{
    mIsInMotion = false;
    for (const PB_MapMoveDataList& record : map.movedatalist())
        AddMover(record, map);
}

void MoveComponentManager::AddMover(const PB_MapMoveDataList& record, const PB_MapStations& map)
{
    const auto type = static_cast<MoveConfigType>(record.configtype());
    // Checked before anything is created, so that a refused record leaves no stray object. Of two
    // records with the same key, the first gets the mover.
    const bool isSound =
        (type == MoveConfigType::Spline || type == MoveConfigType::Trigger) && !mByKey.Contains(record.key());
    AbstractMoveable* const driven = isSound ? CreateDrivenObject(record, map) : nullptr;
    if (!driven)
    {
        Debugger::LogError("A mover with a doubled key, an unknown kind or no object is left out, key = {0}",
                           record.key());
        return;
    }

    // The list owns the movers through pointers, so the addresses kept in mByKey and in the driven
    // object stay good when the list grows.
    MoveComponent& mover = *mMovers.emplace_back(CreateMover(*driven, record));
    mByKey.Add(record.key(), &mover);
    driven->SetMoveComponent(&mover);
    driven->SetEnableMoved(true);
    driven->SetMoveEvent();
    CreatePassengers(mover, *driven);
}

AbstractMoveable* MoveComponentManager::CreateDrivenObject(const PB_MapMoveDataList& record, const PB_MapStations& map)
{
    if (record.has_selfstation())
    {
        Station* const station = CreateMoveStation(record.selfstation());
        // A station group is still returned and driven, but it does not count as a moving station
        // for the path finder.
        if (station && station->GetStationType() != StationType::StationGroup)
            mStations.push_back(station);
        return station;
    }

    // Every matching record makes a train, but only the last one moves.
    Item* train = nullptr;
    for (const PB_MapTrain& trainRecord : map.train())
        if (trainRecord.key() == record.key())
            train = ItemFactory::Get(record, &trainRecord, MapItemType::Train);
    return train ? train : ItemFactory::Get(record, nullptr, MapItemType::Move);
}

void MoveComponentManager::CreatePassengers(MoveComponent& mover, AbstractMoveable& driven)
{
    // A passenger is entered twice: as a child of the driven object, and by its body with the
    // mover.
    const auto board = [&](AbstractMoveable& passenger)
    {
        passenger.SetEnableMoved(true);
        driven.AddMoveChild(&passenger);
        mover.AddChild(passenger.GetPhysicsComponent());
    };

    for (const PB_MapStation& record : mover.MoveDataList().children())
    {
        if (Station* const station = CreateMoveStation(record))
        {
            mStations.push_back(station);
            station->SetCarrier(mover);
            board(*station);
        }
    }
    for (const PB_MapItem& record : mover.MoveDataList().childitems())
        if (Item* const item = ItemFactory::Get(record, nullptr, static_cast<MapItemType>(record.itemtype())))
            board(*item);
}

void MoveComponentManager::Update(FP deltaTime)
{
    bool isAnyMoving = false;
    for (const auto& mover : mMovers)
    {
        mover->Update(deltaTime);
        if (mover->CurrMoveState() != MoveState::Moving)
            continue;
        isAnyMoving = true;
        // The exchange stands first so that the flag is set even without stations; otherwise the
        // end of such a motion would go unnoticed below. If two movers start in one step, the
        // second finds the flag set and sends no second start.
        if (!std::exchange(mIsInMotion, true) && !mStations.empty())
            PolyPathFindingManager::Instance()->StartStationMove();
    }
    // Passed in the first step in which all movers rest after a motion. One that stops while
    // another still moves ends nothing.
    if (isAnyMoving || !mIsInMotion)
        return;

    if (!mStations.empty())
        PolyPathFindingManager::Instance()->EndStationMove();
    // Sent after the motion of mere items too, as it does not depend on stations.
    EventManager.DispatchEvent(EventToLogic::EVT_REGENERATE_EVENT_POINT);
    mIsInMotion = false;
}

bool MoveComponentManager::CheckFixBezierMove() const
{
    return std::ranges::any_of(mMovers, [](const auto& mover) { return MovesAStation(*mover); });
}

void MoveComponentManager::ForgetBody(const PhysicsComponent& body)
{
    for (const auto& mover : mMovers)
        mover->ForgetPassenger(body);
    std::erase_if(mStations, [&](const Station* station) { return station->GetGuid() == body.GUID(); });
}

void MoveComponentManager::Clear()
{
    // Movers are reset and unbound while they still exist. The pointers in mByKey own nothing, so
    // they are dropped before the movers.
    for (const auto& mover : mMovers)
    {
        mover->Reset();
        mover->Unbind();
    }
    mByKey.clear();
    mStations.clear();
    mMovers.clear();
    mIsInMotion = false;
}

} // namespace brigade

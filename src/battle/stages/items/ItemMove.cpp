/*
 * Builds the object that a mover drives and passes its contacts on to that mover. Reset chooses
 * the body by move type, and the callbacks set there lead to OnContactBegin and OnContactEnd.
 * Those first serve a mover that chefs trigger, then, for platforms only, add or remove the
 * touching body as a child to be carried. Both do nothing while the item has no move component.
 */
#include "battle/stages/items/ItemMove.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/map/movers/MoveTriggerComponent.h"
#include "core/Debugger.h"
#include "physics/PhysicsManager.h"

#include <algorithm>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

PhysicsComponent* BodyOfGuid(int guid)
{
    // The cast is unchecked, so the manager must hold a PhysicsComponent under the guid; null
    // stays null.
    return static_cast<PhysicsComponent*>(PhysicsManager::Instance()->GetPhysicsComponent(guid));
}

} // namespace

void ItemMove::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemMoveReset);
    Item::Reset(record, train);
    // The steps below read the mover's record, so an item without one stops here and gets no body.
    if (!record.mover)
        return;

    const auto type = static_cast<MoveType>(record.mover->movetype());
    if (type == MoveType::Plane || type == MoveType::Station)
        CreateMovingBody(type);
    else
    {
        // With no body to take the place from the record, it is set directly.
        SetPosition(MapRecords::Position(record.mover->pos()));
        SetAngle(MapRecords::Angle(record.mover->pos()));
    }
    CollectAroundIds();
}

void ItemMove::Clear()
{
    EvolutionManager::LogTrack(TraceId::ItemMoveClear);
    mAroundIds.clear();
    Item::Clear();
}

void ItemMove::CreateMovingBody(MoveType type)
{
    constexpr BodyRecipe platform{.isPlane = true, .walkable = true, .group = EnumGroup::Ground};
    PhysicsComponent& body = CreateBody(type == MoveType::Plane ? platform : BodyRecipe{});
    SetBodyType(physics::BodyType::DynamicBody);
    if (type == MoveType::Station)
        body.SetIsSensor(true);

    body.SetPositionUpdatedCallback([this](FPVector position, FP angle) { OnPositionUpdateCallBack(position, angle); });
    body.SetCollisionEnter([this](int guid) { OnContactBegin(guid); });
    body.SetCollisionExit([this](int guid) { OnContactEnd(guid); });
}

void ItemMove::CollectAroundIds()
{
    for (const std::string& key : PbMapMoveDataList()->aroundkeys())
    {
        // Finds only what is registered already, so the surroundings must be made before this
        // item. A missing key is logged and skipped.
        if (const AbstractMoveable* const found = MoveableManager::Instance()->GetMoveableByKey(key))
            mAroundIds.push_back(found->GetGuid());
        else
            Debugger::LogError("Key {0} cannt find!!!!", key);
    }
}

void ItemMove::OnContactBegin(int guid)
{
    MoveComponent* const mover = GetMoveComponent();
    if (!mover)
        return;

    MoveTriggerComponent* const triggered = mover->AsTrigger();
    Player* const chef = MoveableManager::Instance()->Get<Player>(guid);
    if (triggered && chef)
        triggered->OnFootboardContactCreated(chef);

    // A station's box carries nothing through contacts, so it gets null here and stops after the
    // trigger.
    PhysicsComponent* const passenger = mover->GetMoveType() == MoveType::Plane ? BodyOfGuid(guid) : nullptr;
    if (!passenger)
        return;
    // For a platform at height 2, a body at 2 is carried at once, one at 3 first starts to fall
    // and is carried too, and one at 1 is not carried; if that is a chef, the mover blocks it.
    const FP heightAbove = passenger->Position().Y - Position().Y;
    // Whoever got off it at the floor's height may stand lower by a rounding error.
    if (heightAbove < -FP::EN4)
    {
        if (chef && heightAbove < -LandingHeight)
            mover->BlockFromBelow(*chef);
        return;
    }
    PhysicsManager& physics = *PhysicsManager::Instance();
    // No fall is started for a body that stands beside the platform or is falling already, but it
    // still becomes a child.
    if (heightAbove > LandingHeight && !mover->StandsBeside(*passenger) && !physics.IsDroping(*passenger))
        physics.RunDropImitate(*passenger, /*canStop=*/true);
    mover->AddChild(passenger);
}

void ItemMove::OnContactEnd(int guid)
{
    MoveComponent* const mover = GetMoveComponent();
    if (!mover)
        return;

    MoveTriggerComponent* const triggered = mover->AsTrigger();
    Player* const chef = MoveableManager::Instance()->Get<Player>(guid);
    // Comes before the checks for platform and hiding, so a trigger also learns that the chef left
    // when those return early.
    if (triggered && chef)
        triggered->OnFootboardCollisionEnded(chef);

    // A platform that hides touches nothing, but takes along what the map put on it.
    const auto carried = MoveChildList();
    // Without this, hiding would end the contacts and drop the map's own objects from the
    // platform. A chef who is not in that list is still let go.
    const bool isHidingWithIt =
        !ActiveSelf() && std::ranges::find(carried, guid, &AbstractMoveable::GetGuid) != carried.end();
    if (mover->GetMoveType() != MoveType::Plane || isHidingWithIt)
        return;
    if (PhysicsComponent* const passenger = BodyOfGuid(guid))
        mover->RemoveChild(passenger);
}

} // namespace brigade

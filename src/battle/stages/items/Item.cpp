/*
 * Carries what all map items share through a pooled life. Reset starts it and stores the record,
 * the derived kinds then build their body with CreateBody and tell the view with Announce, and
 * Release and Clear end it. Both helpers read the item's record if there is one and otherwise the
 * mover's without a check, so one of the two must be set before they run.
 */
#include "battle/stages/items/Item.h"

#include "battle/map/bodies/PhysicsPlaneComponent.h"
#include "battle/stages/items/ItemFactory.h"
#include "events/EventToView.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void Item::Reset(ItemRecord record, const PB_MapTrain* /*train*/)
{
    EvolutionManager::LogTrack(TraceId::ItemReset);
    // This is the inherited overload that takes a team, not a recursion.
    Reset(Team::NoTeam);
    mRecord = record;
}

void Item::Rebuild2()
{
    ForcePlace();
    AbstractMoveable::Rebuild2();
}

void Item::Release()
{
    EvolutionManager::LogTrack(TraceId::ItemRelease);
    AbstractMoveable::Release();
    ItemFactory::Put(this);
}

void Item::Clear()
{
    EvolutionManager::LogTrack(TraceId::ItemClear);
    // Drops the pointers into the map data, so that a pooled item does not keep a record of its
    // last life.
    mRecord = {};
    AbstractMoveable::Clear();
}

void Item::SetBodyType(physics::BodyType type)
{
    const PhysicsComponent* const component = GetPhysicsComponent();
    // A component may exist without a body inside it, so both are checked.
    if (component && component->Body())
        component->Body()->SetBodyType(type);
}

PhysicsComponent& Item::CreateBody(const BodyRecipe& recipe)
{
    const std::shared_ptr<PhysicsBoxComponent> body = recipe.isPlane
                                                          ? std::make_shared<PhysicsPlaneComponent>(GetGuid())
                                                          : std::make_shared<PhysicsBoxComponent>(GetGuid());
    const PB_MapPositionInfo& place = mRecord.item ? mRecord.item->pos() : mRecord.mover->pos();
    const PB_MapDTMInfo& box = mRecord.item ? mRecord.item->dtm() : mRecord.mover->dtm();

    SetIsWalkAble(recipe.walkable);
    body->Initialize(place, box, recipe.group, /*isCalLattice=*/true, recipe.walkable, recipe.rounding);
    SetPhysicsComponent(body);
    // The local pointer ends here, so the reference is good only while the item keeps this
    // component.
    return *body;
}

void Item::Announce(ItemType type, Team team)
{
    const auto& path = mRecord.item ? mRecord.item->pathindex() : mRecord.mover->pathindex();
    // The span points into the map record and copies nothing, so it is valid only as long as the
    // record is.
    DispatchEvent(EventToView::EVT_ITEM_NEW, GetGuid(), type, std::span<const int>(path.data(), path.size()),
                  static_cast<int>(team));
}

} // namespace brigade

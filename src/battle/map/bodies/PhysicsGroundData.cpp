/*
 * Keeps the list of grounds under a body current and turns the loss of the last one into a fall.
 * Contacts add or remove entries through CheckContact and OnCollisionExit, and UpdateData acts on
 * what is left. The flag mIsOnGround arms the fall: CheckContact and Clear set it, while a started
 * drop, a death or AwaitGround resets it.
 */
#include "battle/map/bodies/PhysicsGroundData.h"

#include "battle/entities/MoveableManager.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/stages/items/Item.h"
#include "physics/PhysicsManager.h"

#include <algorithm>

namespace brigade
{
namespace
{

/// The body of a map item in the layer Ground, or null.
const PhysicsComponent* FindGround(int guid)
{
    const Item* const item = MoveableManager::Instance()->Get<Item>(guid);
    const PhysicsComponent* const body = item ? item->GetPhysicsComponent() : nullptr;
    return body && body->LayerGroup() == EnumGroup::Ground ? body : nullptr;
}

} // namespace

void PhysicsGroundData::SetPhysicsComp(PhysicsComponent& component)
{
    PhysicsData::SetPhysicsComp(component);
    component.IsNeedLateUpdate = true;
}

void PhysicsGroundData::CheckContact(int guid)
{
    PhysicsComponent& self = *PhysicsComp();
    const PhysicsComponent* const ground = FindGround(guid);
    if (!ground || PhysicsManager::Instance()->IsDroping(self))
        return;

    // A body stands on what the middle half of its box reaches.
    if (!ground->BoundingBox().Overlaps(self.Body()->GetAABB(5 * FP::EN1)))
    {
        // The contact can last after the middle of the body has left the ground, so the entry goes
        // without waiting for the exit.
        std::erase(mContactGroundIds, guid);
        return;
    }
    if (std::ranges::find(mContactGroundIds, guid) != mContactGroundIds.end())
        return;

    if (self.Position().Y < ground->Position().Y)
        self.SetSpecialSensor(guid, false);
    mIsOnGround = true;
    mContactGroundIds.push_back(guid);
}

void PhysicsGroundData::OnCollisionExit(int guid)
{
    if (FindGround(guid))
        std::erase(mContactGroundIds, guid);
}

void PhysicsGroundData::OnPositionUpdate()
{
    const MoveableManager& registry = *MoveableManager::Instance();
    if (PhysicsComp()->Position().Y >= registry.DeathHeight() - PlayerHeight)
        return;
    // Reset before the report, since OnDeath may destroy this object. With a death height of 0, a
    // body at -0.75 stays and one at -0.76 dies.
    mIsOnGround = false;
    PhysicsComp()->OnDeath(registry.DeathTrigger());
}

void PhysicsGroundData::UpdateData()
{
    if (!mContactGroundIds.empty() || !mIsOnGround || PhysicsManager::Instance()->IsDroping(*PhysicsComp()))
        return;
    // Disarms the fall, so that later updates do not start it again before a ground is found.
    mIsOnGround = false;
    PhysicsManager::Instance()->RunDropImitate(*PhysicsComp(), false);
}

void PhysicsGroundData::Clear()
{
    mContactGroundIds.clear();
    mIsOnGround = true;
}

void PhysicsGroundData::AwaitGround()
{
    mContactGroundIds.clear();
    mIsOnGround = false;
}

} // namespace brigade

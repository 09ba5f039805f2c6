/*
 * Gives the immovable objects of the map their bodies and their effects on what touches them. Each
 * Reset runs Item::Reset first, because that stores the record from which CreateBody then reads
 * place and size. Effects come through callbacks set on the new body, which hold a pointer to the
 * item and so must not run after its life. The trap alone carries state from contact to step: its
 * callbacks keep a list of guids, and Update drags each of them.
 */
#include "battle/stages/items/FixedItems.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "physics/PhysicsManager.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

void ItemWall::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemWallReset);
    Item::Reset(record, train);
    CreateBody({.rounding = EDecimalToInt::Ceil});
}

void ItemPlane::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemPlaneReset);
    Item::Reset(record, train);
    // A floor made from a mover's record gets no body here.
    if (record.item)
        CreateBody({.isPlane = true, .walkable = true, .group = EnumGroup::Ground});
}

void ItemPlane::Clear()
{
    EvolutionManager::LogTrack(TraceId::ItemPlaneClear);
    Item::Clear();
}

void ItemDeath::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemDeathReset);
    Item::Reset(record, train);
    if (!record.item)
        return;

    const int height = record.item->pos().position().y();
    // The height is in tenths: -50 becomes -5, raised by EN1. Trigger and height go to the shared
    // registry, and without a body OnContact is never set up for this item.
    if (height < 0)
    {
        MoveableManager& registry = *MoveableManager::Instance();
        registry.SetDeathTrigger(static_cast<DeathTriggerType>(record.item->deathtriggertype()));
        registry.SetDeathHeight(MapRecords::FromTenths(height) + FP::EN1);
        return;
    }

    PhysicsComponent& body = CreateBody({.isPlane = true, .group = EnumGroup::DeathLayer});
    SetBodyType(physics::BodyType::KinematicBody);
    // As a sensor it reports contacts without holding the chef back. The callback is the one for
    // lasting contact, so OnContact can run again while the chef stays inside.
    body.SetIsSensor(true);
    body.SetCollisionStay([this](int guid, FPVector, FPVector) { OnContact(guid); });
}

void ItemDeath::OnContact(int guid)
{
    // A guid that is no chef's yields null and is ignored.
    if (Player* const chef = MoveableManager::Instance()->Get<Player>(guid))
        chef->OnDeath(static_cast<DeathTriggerType>(PbMapItem()->deathtriggertype()));
}

void ItemTrap::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemTrapReset);
    Item::Reset(record, train);

    PhysicsComponent& body = CreateBody({.group = EnumGroup::Trap});
    body.SetCollisionEnter([this](int guid) { OnContactBegin(guid); });
    body.SetCollisionExit([this](int guid) { OnContactEnd(guid); });
}

void ItemTrap::Update(FP deltaTime)
{
    Item::Update(deltaTime);
    // The facing is read in each step, so a trap that turns drags the new way. A guid listed twice
    // is appended twice.
    for (const int guid : mTargetGuids)
        PhysicsManager::Instance()->AppendDragDirection(guid, Direction());
}

void ItemTrap::Clear()
{
    EvolutionManager::LogTrack(TraceId::ItemTrapClear);
    // Items come from a pool, so a guid left here would still be dragged in the trap's next life.
    mTargetGuids.clear();
    Item::Clear();
}

void ItemTrap::OnContactBegin(int guid)
{
    // Floor pieces touch the trap too, but must not be dragged.
    if (!MoveableManager::Instance()->Get<ItemPlane>(guid))
        mTargetGuids.push_back(guid);
}

void ItemTrap::OnContactEnd(int guid)
{
    // Removes one entry only. A body with two contacts is listed twice and stays a target until
    // both have ended.
    if (const auto found = std::ranges::find(mTargetGuids, guid); found != mTargetGuids.end())
        mTargetGuids.erase(found);
}

void ItemEnergy::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemEnergyReset);
    Item::Reset(record, train);

    PhysicsComponent& body = CreateBody({.walkable = true, .rounding = EDecimalToInt::Ceil});
    // True lets the other body through. A guid that is not registered gets false, like a team that
    // is not on the list.
    body.SetContactFilter(
        [this](int guid)
        {
            const AbstractMoveable* const other = MoveableManager::Instance()->GetMoveable(guid);
            return other && LetsPass(other->GetTeam());
        });
}

void ItemEnergy::Rebuild()
{
    Announce(ItemType::Energy, PbMapItem() ? static_cast<Team>(PbMapItem()->team()) : Team::NoTeam);
}

bool ItemEnergy::LetsPass(Team team) const
{
    // Without an item record nobody passes, and the same goes for an empty list.
    if (!PbMapItem())
        return false;
    const auto& teams = PbMapItem()->passable_teams();
    return std::find(teams.begin(), teams.end(), static_cast<int>(team)) != teams.end();
}

void ItemFishpond::Reset(ItemRecord record, const PB_MapTrain* train)
{
    EvolutionManager::LogTrack(TraceId::ItemFishpondReset);
    Item::Reset(record, train);
    CreateBody({.walkable = true}).SetIsSensor(true);
}

int ItemFishpond::GetElementId() const
{
    return PbMapItem() ? PbMapItem()->elementid() : 0;
}

} // namespace brigade

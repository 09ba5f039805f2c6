/*
 * Turns a map record and a type into a live item. Get takes an object from the pool, resets it,
 * registers it and only then calls Rebuild, so that a listener who hears of the new guid can
 * already look it up.
 */
#include "battle/stages/items/ItemFactory.h"

#include "battle/entities/BattlePool.h"
#include "battle/entities/MoveableManager.h"
#include "battle/stages/items/FixedItems.h"
#include "battle/stages/items/ItemTrain.h"
#include "core/Debugger.h"

namespace brigade
{
namespace
{

Item* TakeItem(MapItemType type)
{
    switch (type)
    {
    case MapItemType::Wall:
        return BattlePool::Get<ItemWall>();
    case MapItemType::Plane:
        return BattlePool::Get<ItemPlane>();
    case MapItemType::Death:
        return BattlePool::Get<ItemDeath>();
    case MapItemType::Trap:
        return BattlePool::Get<ItemTrap>();
    case MapItemType::Move:
        return BattlePool::Get<ItemMove>();
    case MapItemType::Train:
        return BattlePool::Get<ItemTrain>();
    case MapItemType::Energy:
        return BattlePool::Get<ItemEnergy>();
    case MapItemType::Fishpond:
        return BattlePool::Get<ItemFishpond>();
    // A known type without an item: it ends in the null below, as does a value outside the
    // enumeration.
    case MapItemType::CherryBlossoms:
        break;
    }
    return nullptr;
}

} // namespace

Item* ItemFactory::Get(ItemRecord record, const PB_MapTrain* train, MapItemType type)
{
    Item* const item = TakeItem(type);
    // Nothing has been registered yet at this point, so there is nothing to undo, but the caller
    // must expect null.
    if (!item)
    {
        Debugger::LogError("Item[type] is not support.");
        return nullptr;
    }
    item->Reset(record, train);
    MoveableManager::Instance()->AddMoveable(item);
    item->Rebuild();
    return item;
}

void ItemFactory::Put(Item* item)
{
    // The counterpart of AddMoveable in Get; Item::Release calls it after the base class has
    // released the item.
    MoveableManager::Instance()->RemoveMoveable(item);
}

} // namespace brigade

#pragma once

#include "battle/stages/items/Item.h"

namespace brigade
{

/// Makes the map's items, registers and announces them.
class ItemFactory
{
public:
    /// Null, with an error line, for a type that has no item. Only trains take a train record.
    static Item* Get(ItemRecord record, const PB_MapTrain* train, MapItemType type);
    /// Unregisters a released item.
    static void Put(Item* item);
};

} // namespace brigade

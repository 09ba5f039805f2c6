#pragma once

#include "battle/stages/items/ItemType.h"
#include <memory>
#include <span>

namespace brigade
{

class MonoItem;
class Transform;

/// Makes the views of map items.
struct MonoItemFactory
{
    /// On the scene node at a path of child indexes; null when it is missing.
    static std::unique_ptr<MonoItem> Get(int guid, int team, Transform& root, ItemType type, std::span<const int> path);
};

} // namespace brigade

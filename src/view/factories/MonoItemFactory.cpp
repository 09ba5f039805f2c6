/*
 * Finds an item's node in the map by child indexes and binds a view of the fitting class to it.
 * The node belongs to the scene, so nothing here is pooled. A path of 2, 0 means child 2 of the
 * root, then child 0 of that; an empty path means the root itself.
 */
#include "view/factories/MonoItemFactory.h"

#include "core/Debugger.h"
#include "view/factories/ViewBinding.h"
#include "view/items/MonoTrain.h"
#include "view/items/MonoWall.h"

namespace brigade
{

namespace
{

std::unique_ptr<MonoItem> NewItemView(ItemType type)
{
    switch (type)
    {
    case ItemType::Move:
        return std::make_unique<MonoMove>();
    case ItemType::Wall:
    case ItemType::Energy:
        return std::make_unique<MonoWall>();
    case ItemType::Train:
        return std::make_unique<MonoTrain>();
    case ItemType::Fishpond:
        return std::make_unique<MonoItem>();
    }
    // A value outside the cases ends here, and Bind passes the null on to the caller.
    Debugger::LogError("MonoItem[type] is not support.");
    return nullptr;
}

} // namespace

std::unique_ptr<MonoItem> MonoItemFactory::Get(int guid, int team, Transform& root, ItemType type,
                                               std::span<const int> path)
{
    SceneObject* const node = ViewBinding::NodeAt(root, path);
    return node ? ViewBinding::Bind(NewItemView(type), guid, static_cast<Team>(team), *node) : nullptr;
}

} // namespace brigade

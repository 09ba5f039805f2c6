/*
 * Moves a view onto a new scene node, which takes over the placement of the old one, and resets
 * the working state.
 */
#include "view/items/MonoItem.h"

#include "platform/scene/Transform.h"

namespace brigade
{

void MonoItem::MonoRebind(SceneObject& object)
{
    Transform& next = object.GetTransform();
    if (transform)
    {
        Rebinded = true;
        // The parent comes first, because the local scale is relative to it.
        next.SetParent(transform->Parent());
        next.SetPosition(transform->Position());
        next.SetRotation(transform->Rotation());
        next.SetLocalScale(transform->LocalScale());
    }
    transform = next;
    sceneObject = object;
    WorkingState = KitchenUtensilState::Idle;
    Working = Lighting = false;
}

} // namespace brigade

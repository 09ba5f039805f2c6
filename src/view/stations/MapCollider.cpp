#include "view/stations/MapCollider.h"

#include "platform/collision/BoxCollider.h"
#include "platform/scene/SceneObject.h"

namespace brigade
{

BoxCollider& FitMapCollider(SceneObject& node, int x, int y, int z)
{
    BoxCollider* box = node.GetComponent<BoxCollider>();
    if (!box)
        box = &node.AddComponent<BoxCollider>();

    // The box is centred on the floor, so only half of its height counts.
    box->size = {x / 10.0F, 2 * (y / 10.0F), z / 10.0F};
    box->SetEnabled(true);
    return *box;
}

} // namespace brigade

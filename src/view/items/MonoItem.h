#pragma once

#include "view/base/MonoMoveable.h"

namespace brigade
{

/// The view of a map item. Its model is a node of the scene, without bind points or themed materials.
class MonoItem : public MonoMoveable
{
public:
    /// A model that it had before stays where it is.
    void MonoRebind(SceneObject& object) override;
};

} // namespace brigade

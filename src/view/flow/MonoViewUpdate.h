#pragma once

#include "platform/scene/Component.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

/// Updates every view once a frame; it sits on the scene root.
class MonoViewUpdate : public Component
{
protected:
    void Update() override { MonoMoveableManager::Instance()->Update(); }
};

} // namespace brigade

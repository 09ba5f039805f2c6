#pragma once

#include "platform/scene/SceneObject.h"

namespace brigade
{

/// Hears of the animation state that it is attached to.
class StateMachineBehaviour
{
public:
    virtual ~StateMachineBehaviour() = default;

    virtual void OnStateEnter(SceneObject& /*animated*/) {}
    virtual void OnStateExit(SceneObject& /*animated*/) {}
};

} // namespace brigade

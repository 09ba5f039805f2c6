/*
 * Picks a random number on entering an animation state, appends it to a name and sets that
 * trigger. On leaving the state it sets the same name to false.
 */
#pragma once

#include "platform/animation/Animator.h"
#include "platform/animation/StateMachineBehaviour.h"
#include "platform/scene/EngineRandom.h"
#include "platform/scene/Fields.h"

#include <string>

namespace brigade
{

/// On entering its state, sets one of the triggers "Name0", "Name1" ... at random.
class AnimatiorRandomControl final : public StateMachineBehaviour
{
public:
    std::string parameterName;
    int minValue = 0, maxValue = 1; ///< both included

    void Describe(Fields& fields) override
    {
        fields("parameterName", parameterName);
        fields("minValue", minValue);
        fields("maxValue", maxValue);
    }

    void OnStateEnter(SceneObject& animated) override
    {
        // The upper bound is excluded, hence the + 1: the defaults draw from 0 and 1. The name is
        // stored because OnStateExit must clear the one drawn here.
        animatorName = parameterName + std::to_string(EngineRandom::Range(minValue, maxValue + 1));
        if (auto* const animator = animated.GetComponent<Animator>())
            animator->SetTrigger(animatorName);
    }

    void OnStateExit(SceneObject& animated) override
    {
        if (auto* const animator = animated.GetComponent<Animator>())
            animator->SetBool(animatorName, false);
    }

private:
    std::string animatorName;
};

} // namespace brigade

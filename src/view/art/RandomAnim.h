#pragma once

#include "core/Debugger.h"
#include "platform/animation/Animator.h"
#include "platform/scene/EngineRandom.h"
#include "platform/scene/Fields.h"

#include <string>

namespace brigade
{

/// Starts a state of the object's animator at a random moment, so that copies do not move in step.
class RandomAnim final : public Component
{
public:
    std::string rAnimStr; ///< the state
    float rMax = 0;       ///< the latest start, in normalised time

protected:
    void Describe(Fields& fields) override
    {
        fields("rAnimStr", rAnimStr);
        fields("rMax", rMax);
    }

    void OnEnable() override
    {
        auto* const animator = GetComponent<Animator>();
        const AnimatorController* const controller = animator ? animator->Controller().get() : nullptr;
        if (controller && !rAnimStr.empty() && rMax > 0)
            animator->Play(rAnimStr, 0, EngineRandom::Range(0.0F, rMax));
        else
            Debugger::LogError("RandomAnim {0}, {1}, {2}", controller ? controller->Name() : "null", rAnimStr, rMax);
    }
};

} // namespace brigade

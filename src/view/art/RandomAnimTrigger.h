#pragma once

#include "platform/animation/AnimationEventHandler.h"
#include "platform/animation/Animator.h"
#include "platform/scene/EngineRandom.h"
#include "platform/scene/Fields.h"

#include <string>

namespace brigade
{

/// Plays "ShowIdle", and sets a trigger whenever that has looped a random number of times.
class RandomAnimTrigger final : public Component, public AnimationEventHandler
{
public:
    std::string triggerName;
    int rMin = 0, rMax = 0; ///< both included

    /// Counts one loop; the animation event "AddCount" calls this.
    void AddCount()
    {
        if (--_loopCount > 0)
            return;
        _loopCount = EngineRandom::Range(rMin, rMax + 1);
        if (auto* const animator = GetComponent<Animator>())
            animator->SetTrigger(triggerName);
    }

    void OnAnimationEvent(const AnimationEvent& event) override
    {
        if (event.name == "AddCount")
            AddCount();
    }

protected:
    void Describe(Fields& fields) override
    {
        fields("triggerName", triggerName);
        fields("rMin", rMin);
        fields("rMax", rMax);
    }

    void OnEnable() override
    {
        _loopCount = EngineRandom::Range(rMin, rMax + 1);
        if (auto* const animator = GetComponent<Animator>())
            animator->Play("ShowIdle");
    }

private:
    int _loopCount = 0;
};

} // namespace brigade

/*
 * Plays a shake on an animator found once in Start, under the parent of this object. The event
 * handler and direct callers share TableShake.
 */
#pragma once

#include "platform/animation/AnimationEventHandler.h"
#include "platform/animation/Animator.h"
#include "platform/scene/Transform.h"

namespace brigade
{

/// Lets a guest's animation event "TableShake" shake the table beside it.
class PlateStationShake final : public Component, public AnimationEventHandler
{
public:
    void TableShake()
    {
        if (_animator)
            _animator->Play("Shake");
    }

    void OnAnimationEvent(const AnimationEvent& event) override
    {
        if (event.name == "TableShake")
            TableShake();
    }

protected:
    void Start() override
    {
        const Transform* const parent = GetTransform().Parent();
        // Without a parent, a node of that name or an animator on it, the handle stays null and
        // TableShake does nothing.
        if (const Transform* const table = parent ? parent->Find("NPCdeskFINAL") : nullptr)
            _animator = table->GetComponent<Animator>();
    }

private:
    Handle<Animator> _animator;
};

} // namespace brigade

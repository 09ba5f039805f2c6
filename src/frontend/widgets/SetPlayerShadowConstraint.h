#pragma once

#include "platform/animation/RotationConstraint.h"

namespace brigade
{

/// Has a shadow turn with its chef.
class SetPlayerShadowConstraint : public Component
{
public:
    void SetConstraint(Transform* parent)
    {
        if (RotationConstraint* const constraint = GetComponent<RotationConstraint>())
        {
            constraint->source = parent;
            constraint->weight = 1;
        }
    }
};

} // namespace brigade

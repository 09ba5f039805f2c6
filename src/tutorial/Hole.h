#pragma once

#include "platform/ui/Mask.h"
#include "platform/ui/PressFilter.h"

namespace brigade
{

/// A mask through whose own rectangle presses pass to whatever lies beneath.
class Hole : public Mask, public PressFilter
{
public:
    bool CatchesPress(Vector2 screenPoint) const override
    {
        return !IsActiveAndEnabled() || !ContainsScreenPoint(screenPoint);
    }
};

} // namespace brigade

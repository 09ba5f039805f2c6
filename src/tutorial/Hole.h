#pragma once

#include "platform/ui/PressFilter.h"
#include "platform/ui/UiComponent.h"

namespace brigade
{

/// Lets presses within its element's rectangle pass through a larger shade below it, to whatever lies behind.
class Hole : public UiComponent, public PressFilter
{
public:
    bool CatchesPress(Vector2 screenPoint) const override
    {
        return !IsActiveAndEnabled() || !ContainsScreenPoint(screenPoint);
    }
};

} // namespace brigade

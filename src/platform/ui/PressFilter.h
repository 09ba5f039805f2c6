#pragma once

#include "fixedpoint/EngineVectors.h"

namespace brigade
{

/// What a component derives from to let presses through its element and through all that is below it.
class PressFilter
{
public:
    virtual ~PressFilter() = default;

    /// False when a press there goes on to whatever lies behind. Asked only while the component is active.
    virtual bool CatchesPress(Vector2 screenPoint) const = 0;
};

} // namespace brigade

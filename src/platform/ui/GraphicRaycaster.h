#pragma once

#include "platform/scene/Component.h"

namespace brigade
{

/// The switch for the hit testing of a canvas: while it is disabled, presses go through. A canvas without one is hit.
class GraphicRaycaster : public Component
{
};

} // namespace brigade

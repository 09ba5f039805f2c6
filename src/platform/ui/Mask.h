#pragma once

#include "platform/ui/UiComponent.h"

namespace brigade
{

/// Clips what is below its element to the element's upright rectangle, for the eye and for presses.
class Mask : public UiComponent
{
};

} // namespace brigade

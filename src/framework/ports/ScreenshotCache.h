#pragma once

#include "core/Port.h"

namespace brigade
{

/// Holds the last screenshot.
class ScreenshotCache : public Port<ScreenshotCache>
{
public:
    /// Frees it.
    virtual void ClearScreenshot() {}
};

} // namespace brigade

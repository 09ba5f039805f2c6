#pragma once

#include "core/Port.h"

#include <string>

namespace brigade
{

/// The names of the quality level that the device was rated at, and of the one that the player chose.
class QualitySettings : public Port<QualitySettings>
{
public:
    virtual std::string GetDeviceQualityString() { return {}; }
    virtual std::string GetGraphicsQualityString() { return {}; }
};

} // namespace brigade

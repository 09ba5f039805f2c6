#pragma once

#include "core/Port.h"

#include <map>
#include <string>

namespace brigade
{

/// What the native SDK knows about the installation.
class SdkProperties : public Port<SdkProperties>
{
public:
    /// The properties that it adds to a description of the device; empty without an SDK.
    virtual std::map<std::string, std::string> AnalyticsProperties() { return {}; }
};

} // namespace brigade

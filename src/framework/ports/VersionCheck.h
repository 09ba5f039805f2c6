#pragma once

#include "core/Port.h"

namespace brigade
{

/// Notices at start-up that another package was installed.
class VersionCheck : public Port<VersionCheck>
{
public:
    /// Compares the stored build version with the installed package's.
    virtual void CheckVersion() {}
};

} // namespace brigade

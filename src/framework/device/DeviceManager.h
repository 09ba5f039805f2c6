#pragma once

#include "core/Singleton.h"

namespace brigade
{

/// Tells whether the device is good enough.
class DeviceManager : public Singleton<DeviceManager>
{
public:
    bool Check() const;

    /// There is nothing to reset.
    void Clear() override {}
};

} // namespace brigade

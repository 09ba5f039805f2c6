#pragma once

#include "core/Singleton.h"
#include "platform/device/Device.h"

namespace brigade
{

/// Tells whether the device is good enough.
class DeviceManager : public Singleton<DeviceManager>
{
public:
    bool Check() const { return Device::Current().graphicsShaderLevel > 34; }

    /// There is nothing to reset.
    void Clear() override {}
};

} // namespace brigade

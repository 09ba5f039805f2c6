/*
 * Accepts a device only when its graphics shader level exceeds 34.
 */
#include "framework/device/DeviceManager.h"

#include "platform/device/Device.h"

namespace brigade
{

bool DeviceManager::Check() const
{
    return Device::Current().graphicsShaderLevel > 34;
}

} // namespace brigade

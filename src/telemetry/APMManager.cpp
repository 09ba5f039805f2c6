/*
 * Collects parameters in one map and sends them with monitoring events through XQManager. The map
 * is not emptied by sending, so events share it until RUMStartParam or LogAppDeviceInfo replaces
 * its content.
 */
#include "telemetry/APMManager.h"

#include "core/Debugger.h"
#include "framework/io/PlayerprefsManager.h"
#include "platform/device/Device.h"
#include "sdk/XQManager.h"
#include "telemetry/DataStatManager.h"

namespace brigade
{

void APMManager::Clear()
{
    throw std::logic_error("APMManager::Clear is not implemented");
}

void APMManager::RUM(const std::string& key)
{
    // A standard exception ends here, so a failed event does not break off the caller's work.
    try
    {
        XQManager::BattleTraceEvent(key, mParaDic);
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("RUM {0}", error.what());
    }
}

void APMManager::RUMWithStart(const std::string& key)
{
    RUMStartParam();
    RUM(key);
}

bool APMManager::IsFirstAndSet(const std::string& key)
{
    // The key must be looked up before it is set. Its presence is what counts, not the stored
    // value.
    const bool isFirst = !PlayerprefsManager::HasKey(key);
    PlayerprefsManager::SetBool(key, true);
    return isFirst;
}

void APMManager::LogAppDeviceInfo()
{
    const std::string event = "DEVICE_INFO_EVENT";
    // The mark is set before anything is sent, so a failed send is not repeated at the next start.
    if (!IsFirstAndSet(event))
        return;

    const Device& device = Device::Current();
    const SdkMap facts = MakeSdkMap({{"operating_system", device.operatingSystem},
                                     {"screen_height", device.screenHeight},
                                     {"screen_width", device.screenWidth},
                                     {"system_memory_size", device.systemMemory},
                                     {"graphics_device_name", device.graphicsName},
                                     {"graphics_memory_size", device.graphicsMemory},
                                     {"processor_type", device.processorType},
                                     {"processor_count", device.processorCount},
                                     {"graphics_shader_level", device.graphicsShaderLevel}});
    // Overwrites parameters that were added before. The loop below reads the separate copy,
    // whatever sending does to this map.
    mParaDic = facts;
    RUM(event);

    DataStatManager& analytics = *DataStatManager::Instance();
    analytics.StartQdaParam();
    for (const auto& [key, value] : facts)
        analytics.AddQdaParam(key, value);
    analytics.LogAppQdaEvent("device_info", false);
}

} // namespace brigade

/*
 * Gathers facts about a Linux-like machine from system files, SDL and uname. LookUp runs once, on
 * the first call of Current, and the result is then shared and can be changed through the returned
 * reference. Battery and Reachability ask the system anew on each call, though Reachability first
 * honours an assumption stored in the shared Device.
 */
#include "platform/device/Device.h"

#include "platform/io/Digest.h"

#include <SDL_cpuinfo.h>
#include <SDL_power.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

#include <cstdlib>
#include <fstream>
#include <string_view>

namespace brigade
{

namespace
{

// A file that cannot be opened gives an empty string, which the callers have to expect.
std::string FirstLine(const char* path)
{
    std::string line;
    std::getline(std::ifstream(path), line);
    return line;
}

/// The value of the first line "key : value" that describes a processor.
std::string ProcessorFact(std::string_view key)
{
    std::ifstream facts("/proc/cpuinfo");
    for (std::string line; std::getline(facts, line);)
        if (const size_t colon = line.find(": "); line.starts_with(key) && colon != std::string::npos)
            return line.substr(colon + 2);
    return {};
}

Device LookUp()
{
    Device device;
    device.applicationId = "brigade";
    device.applicationVersion = BRIGADE_VERSION;
    device.model = FirstLine("/sys/devices/virtual/dmi/id/product_name");
    if (device.model.empty())
        device.model = "unknown";
    if (utsname system; uname(&system) == 0)
        device.operatingSystem = std::string(system.sysname) + " " + system.release;
    // The machine's own id is a secret between it and its programs: only a digest of it leaves the device.
    device.uniqueId = Digest::ShortText(Digest::Of("brigade" + FirstLine("/etc/machine-id")));
    device.processorType = ProcessorFact("model name");
    device.processorCount = SDL_GetCPUCount();
    // Text such as "2400.000" becomes 2400, as atoi stops at the point; a missing fact is an empty
    // string and becomes 0.
    device.processorFrequency = std::atoi(ProcessorFact("cpu MHz").c_str());
    device.systemMemory = SDL_GetSystemRAM();
    return device;
}

bool IsCarrier(std::string_view interface)
{
    // Names are told apart by prefix alone: "wwan0" is a carrier, and whatever is not listed, such
    // as "wlan0", counts as the local area.
    return interface.starts_with("wwan") || interface.starts_with("rmnet") || interface.starts_with("ppp");
}

} // namespace

Device& Device::Current()
{
    static Device device = LookUp();
    return device;
}

BatteryState Device::Battery()
{
    int percent = -1;
    const SDL_PowerState state = SDL_GetPowerInfo(nullptr, &percent);
    // SDL leaves percent negative when it cannot tell, and that becomes -1 rather than -0.01; 75
    // becomes 0.75.
    return {.level = percent < 0 ? -1 : static_cast<float>(percent) / 100,
            .status = state == SDL_POWERSTATE_ON_BATTERY ? "Discharging"
                      : state == SDL_POWERSTATE_CHARGING ? "Charging"
                      : state == SDL_POWERSTATE_CHARGED  ? "Full"
                                                         : "Unknown"};
}

NetworkReachability Device::Reachability()
{
    if (const auto assumed = Current().assumedReachability)
        return *assumed;

    ifaddrs* interfaces = nullptr;
    if (getifaddrs(&interfaces) != 0)
        return NetworkReachability::None;

    auto best = NetworkReachability::None;
    for (const ifaddrs* each = interfaces; each; each = each->ifa_next)
    {
        const bool hasAddress =
            each->ifa_addr && (each->ifa_addr->sa_family == AF_INET || each->ifa_addr->sa_family == AF_INET6);
        // The loopback interface is up even without a network, so it must not count. An interface
        // may also come without an address, hence the null test above.
        if (!hasAddress || !(each->ifa_flags & IFF_RUNNING) || (each->ifa_flags & IFF_LOOPBACK))
            continue;
        // Taking the maximum relies on the order of the enumerators: LocalArea beats Carrier, and
        // Carrier beats None.
        best =
            std::max(best, IsCarrier(each->ifa_name) ? NetworkReachability::Carrier : NetworkReachability::LocalArea);
    }
    freeifaddrs(interfaces);
    return best;
}

} // namespace brigade

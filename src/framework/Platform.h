#pragma once

#include <string>

namespace brigade
{

/// What the client and its scripts ask about the device.
class Platform
{
public:
    /// The device as a JSON text, for support and monitoring.
    static std::string GetDeviceSystemInfo();

    /// "WIFI" behind a Wi-Fi or a cable, else "4G", also without any network.
    static std::string GetNetwokType();

    /// The process's proportional share of the memory, in megabytes.
    static int GetPSS();
};

} // namespace brigade

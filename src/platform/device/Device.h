#pragma once

#include <optional>
#include <string>

namespace brigade
{

/// How the device reaches the network.
enum class NetworkReachability
{
    None,
    Carrier,  ///< through the phone network
    LocalArea ///< through Wi-Fi or a cable
};

struct BatteryState
{
    float level = -1;               ///< from 0 to 1; negative when it cannot be read
    std::string status = "Unknown"; ///< or "Charging", "Discharging", "Full"
};

/// What device this is, and what runs on it.
struct Device
{
    std::string applicationId;
    std::string applicationVersion;

    std::string model;
    std::string operatingSystem;
    std::string uniqueId; ///< stays the same from run to run
    std::string processorType;
    int processorCount = 0;
    int processorFrequency = 0; ///< in MHz
    int systemMemory = 0;       ///< in megabytes

    // The screen fills these in when it opens; without one they stay as they are.
    std::string graphicsName;
    std::string graphicsVendor;
    std::string graphicsVersion;
    int graphicsMemory = 0; ///< in megabytes; 0 when the driver does not tell, as OpenGL ES never does
    int maxTextureSize = 0;
    int graphicsShaderLevel = 0;      ///< 35 for shader model 3.5
    bool hasSoftwareGraphics = false; ///< the processor does the work of a graphics card
    int screenWidth = 0;              ///< in pixels
    int screenHeight = 0;             ///< in pixels
    float screenDpi = 0;

    /// Takes the place of what the network interfaces say.
    std::optional<NetworkReachability> assumedReachability;

    /// The device that the client runs on, looked up on first use.
    static Device& Current();

    /// How the network can be reached at this moment.
    static NetworkReachability Reachability();

    /// The battery at this moment.
    static BatteryState Battery();
};

} // namespace brigade

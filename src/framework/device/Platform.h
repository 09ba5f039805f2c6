#pragma once

#include <string>

namespace brigade
{

class RectTransform;
class SceneObject;
struct Device;

/// What the client and its scripts ask about the device.
class Platform
{
public:
    /// The safe area's inset on each side, in UI units. Cached.
    static float SaftArea();

    /// The same for any device.
    static float SaftAreaOf(const Device& device);

    /// Insets a full-width UI element to the safe area, on both sides.
    static void CheckNotch(const SceneObject& object);

    /// Widens a background that reaches the right edge, so that it also fills what CheckNotch has left free.
    static void CheckNotchBG(RectTransform& background);

    /// The device as a JSON text, for support and monitoring.
    static std::string GetDeviceSystemInfo();

    /// "WIFI" behind a Wi-Fi or a cable, else "4G", also without any network.
    static std::string GetNetwokType();

    /// The process's proportional share of the memory, in megabytes.
    static int GetPSS();
};

} // namespace brigade

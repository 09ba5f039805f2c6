#pragma once

#include "fixedpoint/EngineVectors.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class AndroidObject;
class SceneObject;

/// The player's settings that the framework reads.
enum class SettingItem
{
    VolumeMusic = 12,
    VolumeSound = 13,
    VolumeVoice = 14
};

/// What the framework asks of the client above it. Every question has a harmless answer, so that the framework, a
/// battle and a test run without a client; the application plugs the real one in.
class ClientServices
{
public:
    virtual ~ClientServices() = default;

    /// Reports one numbered start-up log point.
    virtual void LogPoint(int /*point*/, const std::map<std::string, std::string>& /*parameters*/ = {}) {}

    /// Sends the event that tells what device this is.
    virtual void LogAppDeviceInfo() {}

    /// Compares the stored build version with the installed package's.
    virtual void CheckVersion() {}

    /// A value of the server configuration; empty when the key is missing.
    virtual std::string ServerConfig(std::string_view /*key*/) { return {}; }

    /// A whole number of the server configuration; -1 when the key is missing.
    virtual int ServerConfigInt(std::string_view /*key*/) { return -1; }

    /// Where a content server keeps the configuration of this build.
    virtual std::string ConfigUrl(std::string_view server) { return std::string(server); }

    /// A value of the local configuration; empty when the key is missing.
    virtual std::string LocalConfig(std::string_view /*key*/) { return {}; }

    /// A stored setting; volumes are in thousandths.
    virtual int Setting(SettingItem /*item*/) { return 0; }

    /// A setting that is stored in thousandths.
    float SettingFloat(SettingItem item) { return static_cast<float>(Setting(item)) / 1000.0f; }

    /// The id of the player who is logged in; 0 for none.
    virtual uint64_t PlayerId() { return 0; }

    /// Shows, after a delay in seconds, that the player has to wait, and stops input until CloseCmdLoading.
    virtual void OpenCmdLoading(float /*delay*/) {}

    /// Ends what OpenCmdLoading began.
    virtual void CloseCmdLoading() {}

    /// Whether the pointer, or the first finger, is on an element of the user interface.
    virtual bool IsPointerOverUI() { return false; }

    /// Opens a panel of the script layer.
    virtual void ShowPanel(int /*panelType*/) {}

    /// The scene object that lies, at most so far away, behind a point of the UI camera's screen; null when there is
    /// none.
    virtual SceneObject* HitFromUiCamera(Vector3 /*screenPosition*/, float /*distance*/) { return nullptr; }

    /// Forgets the picture of the screen that was taken last.
    virtual void ClearScreenshot() {}

    /// Closes the splash screen.
    virtual void CloseSplash() {}

    /// What the platform SDK adds to a description of the device; empty without one.
    virtual std::map<std::string, std::string> AnalyticsProperties() { return {}; }

    /// Has a listener told, on whatever thread, of each Android broadcast of these actions.
    virtual void ListenToBroadcasts(const std::vector<std::string>& /*actions*/,
                                    std::function<void(const std::shared_ptr<AndroidObject>& intent)> /*listener*/)
    {
    }

    /// Ends that; no listener runs any more once it returns.
    virtual void ClearBroadcastReceivers() {}

    /// The services plugged in, or the harmless ones.
    static ClientServices& Instance() { return sPlugged ? *sPlugged : Nothing(); }

    /// Plugs services in; null takes them out again. The caller keeps them alive.
    static void Plug(ClientServices* services) { sPlugged = services; }

private:
    static ClientServices& Nothing()
    {
        static ClientServices nothing;
        return nothing;
    }

    static inline ClientServices* sPlugged = nullptr;
};

} // namespace brigade

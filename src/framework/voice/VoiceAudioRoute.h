#pragma once

#include "core/DebugModel.h"
#include "framework/voice/VoiceClient.h"
#include "platform/device/AndroidObject.h"

#include <memory>
#include <string>
#include <string_view>

namespace brigade
{

/// For as long as it lives, an Android phone's sound runs in communication mode and follows the headsets that come and
/// go: a Bluetooth or a wired headset takes the voice, and only without either does the loudspeaker.
class VoiceAudioRoute
{
public:
    VoiceAudioRoute(VoiceClient& client, const DebugModel& debug);
    ~VoiceAudioRoute();
    VoiceAudioRoute(const VoiceAudioRoute&) = delete;
    VoiceAudioRoute& operator=(const VoiceAudioRoute&) = delete;

private:
    /// Runs a step; what goes wrong on the phone is logged.
    void Try(void (VoiceAudioRoute::*step)());
    void Enable();
    void Disable();

    /// Changes the devices that the service uses to those of that name, where it has them.
    void SetActiveDevice(const std::string& input, const std::string& output);

    /// Switches to the mode whose constant Android calls so.
    void SetAudioMode(std::string_view mode);

    /// Takes the voice off a Bluetooth headset.
    void ClearAudioSetting();
    bool isWiredHeadsetOn() const { return mAudioManager->Call<bool>("isWiredHeadsetOn"); }
    static bool isBluetoothConnect();

    /// Called on the thread that delivers Android's broadcasts.
    void OnAudioDeviceChange(const AndroidObject::Pointer& intent);
    void OnHeadsetPlug(int state);
    void OnBluetoothStateChanged(int state);
    void OnBluetoothConnectionStateChanged(int state);

    void SetBluetooth(bool connected);
    void UpdateLoudspeaker();

    VoiceClient& mClient;
    const DebugModel& mDebug;
    AndroidObject::Pointer mAudioManager; ///< null on a device without Android
    bool mIsWiredHeadsetOn = false;
    bool mIsBluetoothOn = false;
    const std::shared_ptr<const bool> mLife =
        std::make_shared<const bool>(true); ///< lets posted actions see that the route is gone
};

} // namespace brigade

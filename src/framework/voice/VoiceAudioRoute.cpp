/*
 * Puts an Android phone's sound into communication mode and moves the voice between loudspeaker,
 * wired headset and Bluetooth. The constructor sets this up and the destructor undoes it, both
 * through Try, so that a standard exception is logged and goes no further. OnAudioDeviceChange
 * reads a broadcast on the thread that delivers it and posts a handler to the main thread. The
 * handlers keep two flags, one for each kind of headset, from which UpdateLoudspeaker derives the
 * loudspeaker's state.
 */
#include "framework/voice/VoiceAudioRoute.h"

#include "framework/ports/AndroidBroadcasts.h"
#include "platform/device/AndroidHost.h"
#include "platform/scene/MainThread.h"

#include <algorithm>

namespace brigade
{

namespace
{

constexpr char HeadsetPlug[] = "android.intent.action.HEADSET_PLUG";
constexpr char BluetoothState[] = "android.bluetooth.adapter.action.STATE_CHANGED";
constexpr char BluetoothConnection[] = "android.bluetooth.adapter.action.CONNECTION_STATE_CHANGED";

// States that Android reports, and its number for the Bluetooth profile of headsets.
constexpr int BluetoothOff = 10;
constexpr int Disconnected = 0;
constexpr int Connected = 2;
constexpr int HeadsetProfile = 1;

// Leaves the devices as they are when the named one is already active or the service does not list
// it.
void Activate(VoiceDevices& devices, const std::string& name)
{
    const auto available = devices.Available();
    if (devices.Active() != name && std::find(available.begin(), available.end(), name) != available.end())
        devices.BeginSetActive(name);
}

} // namespace

VoiceAudioRoute::VoiceAudioRoute(VoiceClient& client, const DebugModel& debug) : mClient(client), mDebug(debug)
{
    // Half a route is a route too: it still hears of headsets, and its end undoes what was done.
    Try(&VoiceAudioRoute::Enable);
}

VoiceAudioRoute::~VoiceAudioRoute()
{
    if (mAudioManager)
        Try(&VoiceAudioRoute::Disable);
}

// A failure skips the rest of the step. The destructor relies on the catch too, since an exception
// leaving it would end the program.
void VoiceAudioRoute::Try(void (VoiceAudioRoute::*step)())
{
    try
    {
        (this->*step)();
    }
    catch (const std::exception& error)
    {
        Debugger::LogError(error.what());
    }
}

void VoiceAudioRoute::Enable()
{
    mAudioManager = AndroidHost::Instance().Activity()->Call<AndroidObject::Pointer>("getSystemService", "audio");
    if (!mAudioManager)
        return;
    SetActiveDevice("Voice Communication", "Voice Communication");
    SetAudioMode("MODE_IN_COMMUNICATION");
    // Listening starts before the present state is read, so if a call below throws, later changes
    // are still heard.
    AndroidBroadcasts::Instance().ListenToBroadcasts({HeadsetPlug, BluetoothState, BluetoothConnection},
                                                     [this](const auto& intent) { OnAudioDeviceChange(intent); });

    // The state at the start goes through the same handlers as later changes. With only a
    // Bluetooth headset, the first call turns the loudspeaker off and the second keeps it off, as
    // mIsBluetoothOn is already true.
    OnBluetoothConnectionStateChanged(isBluetoothConnect() ? Connected : Disconnected);
    OnHeadsetPlug(isWiredHeadsetOn() ? 1 : 0);
}

void VoiceAudioRoute::Disable()
{
    // Listening ends first, so that no new broadcast changes the route while it is being undone.
    AndroidBroadcasts::Instance().ClearBroadcastReceivers();
    SetActiveDevice("Default System Device", "Default System Device");
    SetAudioMode("MODE_NORMAL");
    ClearAudioSetting();
}

void VoiceAudioRoute::SetActiveDevice(const std::string& input, const std::string& output)
{
    Activate(mClient.InputDevices(), input);
    Activate(mClient.OutputDevices(), output);
}

void VoiceAudioRoute::SetAudioMode(std::string_view mode)
{
    const AndroidObject::Value value = mAudioManager->Field(mode);
    mDebug.Log("{0}", std::get<int>(value));
    mAudioManager->Call("setMode", value);
    mDebug.Log("SetAudioMode: {0}", mode);
}

void VoiceAudioRoute::OnAudioDeviceChange(const AndroidObject::Pointer& intent)
{
    if (!intent)
        return;
    const auto action = intent->Call<std::string>("getAction");
    mDebug.Log("Event: {0}", action);

    const auto handOver = [&](const char* extra, void (VoiceAudioRoute::*handler)(int))
    {
        // A missing extra reads as 0, which means unplugged or disconnected for a headset and
        // changes nothing for the adapter's state.
        const int state = intent->Call<int>("getIntExtra", extra, 0);
        // mLife is held weakly: a strong copy would keep it from expiring with the route, and the
        // handler would then run on a destroyed object.
        MainThread::Post(
            [this, handler, state, life = std::weak_ptr(mLife)]
            {
                if (!life.expired())
                    (this->*handler)(state);
            });
    };
    if (action == HeadsetPlug)
        handOver("state", &VoiceAudioRoute::OnHeadsetPlug);
    else if (action == BluetoothState)
        handOver("android.bluetooth.adapter.extra.STATE", &VoiceAudioRoute::OnBluetoothStateChanged);
    else if (action == BluetoothConnection)
        handOver("android.bluetooth.adapter.extra.CONNECTION_STATE",
                 &VoiceAudioRoute::OnBluetoothConnectionStateChanged);
}

// The handlers use mAudioManager unchecked, because Enable returns before it listens or calls them
// when there is none.
void VoiceAudioRoute::OnHeadsetPlug(int state)
{
    mDebug.Log("OnHeadsetPlug: {0}", state);
    mIsWiredHeadsetOn = state != 0;
    UpdateLoudspeaker();
}

void VoiceAudioRoute::OnBluetoothStateChanged(int state)
{
    mDebug.Log("OnBluetoothStateChanged: {0}", state);
    // Switching the adapter on brings no headset yet; the connection broadcast tells of that.
    if (state == BluetoothOff)
        SetBluetooth(false);
}

void VoiceAudioRoute::OnBluetoothConnectionStateChanged(int state)
{
    mDebug.Log("OnBluetoothConnectionStateChanged: {0}", state);
    // The states in between, connecting and disconnecting, leave the route alone until they
    // settle.
    if (state == Disconnected || state == Connected)
        SetBluetooth(state == Connected);
}

void VoiceAudioRoute::SetBluetooth(bool connected)
{
    mIsBluetoothOn = connected;
    if (connected)
    {
        // The loudspeaker goes off before the Bluetooth link starts; in the other branch the link
        // stops before the loudspeaker may come back.
        UpdateLoudspeaker();
        mAudioManager->Call("setBluetoothScoOn", true);
        mAudioManager->Call("startBluetoothSco");
    }
    else
    {
        ClearAudioSetting();
        UpdateLoudspeaker();
    }
}

void VoiceAudioRoute::ClearAudioSetting()
{
    mAudioManager->Call("stopBluetoothSco");
    mAudioManager->Call("setBluetoothScoOn", false);
}

bool VoiceAudioRoute::isBluetoothConnect()
{
    const auto bluetooth =
        AndroidHost::Instance().Activity()->Call<AndroidObject::Pointer>("getSystemService", "bluetooth");
    // No Bluetooth service or no adapter counts as no headset.
    const auto adapter = bluetooth ? bluetooth->Call<AndroidObject::Pointer>("getAdapter") : nullptr;
    return adapter && adapter->Call<int>("getProfileConnectionState", HeadsetProfile) == Connected;
}

void VoiceAudioRoute::UpdateLoudspeaker()
{
    // One headset is enough to keep the loudspeaker off: unplugging the wired one while Bluetooth
    // is connected gives true && false, so it stays off.
    mAudioManager->Call("setSpeakerphoneOn", !mIsWiredHeadsetOn && !mIsBluetoothOn);
}

} // namespace brigade

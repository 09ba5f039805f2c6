#pragma once

#include "platform/device/AndroidObject.h"
#include "platform/scene/Signal.h"

#include <string>
#include <string_view>

namespace brigade
{

/// Android's names of the broadcasts about headsets.
struct IntentActionName
{
    static constexpr std::string_view ACTION_HEADSET_PLUG = "android.intent.action.HEADSET_PLUG";
    static constexpr std::string_view BLUETOOTH_ADAPTER_ACTION_CONNECTION_STATE_CHANGED =
        "android.bluetooth.adapter.action.CONNECTION_STATE_CHANGED";
    static constexpr std::string_view BLUETOOTH_ADAPTER_ACTION_STATE_CHANGED =
        "android.bluetooth.adapter.action.STATE_CHANGED";
};

/// The bridge to the broadcast receiver of the Android half. Broadcasts arrive on the main thread; without Android
/// there are none.
class BroadcastReceiverManager
{
public:
    using Object = AndroidObject::Pointer;

    static inline Signal<const std::string&> OnEventReceived;                  ///< the action
    static inline Signal<const Object&, const Object&> OnAndroidEventReceived; ///< the context and the intent

    /// Creates the receiver.
    static void Init();

    static void AddIntentReceiver(const std::string& intentName);
    static void RemoveIntentReceiver(const std::string& intentName);
    static void ClearReceivers();

    static void onBroadcastReceive(const Object& context, const Object& intent);

private:
    static inline Object sReceiver;
};

} // namespace brigade

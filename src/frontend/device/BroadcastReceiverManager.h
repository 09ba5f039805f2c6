#pragma once

#include "platform/device/AndroidObject.h"
#include "platform/scene/Signal.h"

#include <string>

namespace brigade
{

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

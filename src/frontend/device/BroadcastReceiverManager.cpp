/*
 * Carries Android broadcasts to listeners on the main thread. Init constructs a Java receiver and
 * hands it a proxy, the receiver calls the proxy's onReceive, and the proxy posts to
 * onBroadcastReceive, which raises the two signals. Init has to come before actions are added:
 * without a receiver the other calls only write their log line.
 */
#include "frontend/device/BroadcastReceiverManager.h"

#include "core/Debugger.h"
#include "platform/device/AndroidHost.h"
#include "platform/scene/MainThread.h"

namespace brigade
{

namespace
{

void LogInRed(std::string_view text)
{
    Debugger::Log("<color=red>{0}</color>", text);
}

/// Our side of "com.android.broadcast.BroadcastEventInterface", which Android calls on a thread of its own.
class BroadcastEventProxy : public AndroidObject
{
public:
    // Runs on Android's thread, so it touches no listeners itself. The lambda holds the two
    // objects by value, because the arguments are only a reference to the caller's vector. Other
    // methods, or another number of arguments, are ignored, and the answer is an empty value.
    Value Invoke(std::string_view method, const std::vector<Value>& arguments) override
    {
        if (method == "onReceive" && arguments.size() == 2)
            MainThread::Post([context = ObjectOf(arguments[0]), intent = ObjectOf(arguments[1])]
                             { BroadcastReceiverManager::onBroadcastReceive(context, intent); });
        return {};
    }

private:
    // Gives null when the value holds something other than an object.
    static Pointer ObjectOf(const Value& value)
    {
        const Pointer* const object = std::get_if<Pointer>(&value);
        return object ? *object : nullptr;
    }
};

} // namespace

// Each call constructs a new receiver and replaces the one held before.
void BroadcastReceiverManager::Init()
{
    AndroidHost& host = AndroidHost::Instance();
    sReceiver = host.Construct("com.android.broadcast.BroadcastReceiver",
                               {host.Activity(), Object(std::make_shared<BroadcastEventProxy>())});
    LogInRed("BroadcastReceiverManager.Init Over.");
}

void BroadcastReceiverManager::AddIntentReceiver(const std::string& intentName)
{
    if (sReceiver)
        sReceiver->Call("AddReceiver", intentName);
    LogInRed("BroadcastReceiverManager.AddIntentReceiver Over");
}

void BroadcastReceiverManager::RemoveIntentReceiver(const std::string& intentName)
{
    if (sReceiver)
        sReceiver->Call("RemoveReceiver", intentName);
    LogInRed("BroadcastReceiverManager.RemoveIntentReceiver Over");
}

void BroadcastReceiverManager::ClearReceivers()
{
    if (sReceiver)
        sReceiver->Call("Clear");
    LogInRed("BroadcastReceiverManager.ClearReceivers Over");
}

void BroadcastReceiverManager::onBroadcastReceive(const Object& context, const Object& intent)
{
    LogInRed("BroadcastReceiverManager.onBroadcastReceive");
    // Raised before the null check, so its listeners must expect a null intent. OnEventReceived is
    // raised only when the intent names an action.
    OnAndroidEventReceived.Invoke(context, intent);
    if (!intent)
        return Debugger::LogWarning("<color=red>{0}</color>", "Intent is null!!");
    // A Java string arrives as a text.
    if (const auto action = intent->Call<std::string>("getAction"); !action.empty())
        OnEventReceived.Invoke(action);
}

} // namespace brigade

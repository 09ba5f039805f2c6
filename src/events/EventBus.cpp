#include "events/EventBus.h"

#include "core/Console.h"
#include "core/Debugger.h"

#include <fmt/format.h>

namespace brigade
{

namespace
{

/// A failing listener must not skip the later ones: on one client only, that would be a desync.
void Call(const EventListener& listener, int key, EventArguments arguments)
{
    try
    {
        listener.Call(arguments);
    }
    catch (const std::exception& error)
    {
        Debugger::LogError("Listener {0} of event {1} failed: {2}", listener.Name(), key, error.what());
    }
}

} // namespace

void EventBus::Tell(ListenerTable<EventListener>& table, int key, const EventSignature& signature,
                    EventArguments arguments, std::string_view complaint)
{
    table.Walk(key,
               [&](const EventListener& listener)
               {
                   if (listener.Accepts(signature, arguments)) [[likely]]
                       Call(listener, key, arguments);
                   else
                       Console::Write(LogLevel::Error,
                                      fmt::format("{}{} Not Match Event:{} ", complaint, listener.Name(), key));
               });
}

void EventBus::Dispatch(int key, const EventSignature& signature, EventArguments arguments)
{
    Tell(mListeners, key, signature, arguments, "Listener Method");
    TellScripts(mScriptListeners, key, signature, arguments);
}

void EventBus::TellScripts(ListenerTable<std::shared_ptr<ScriptListener>>& table, int key,
                           const EventSignature& signature, EventArguments arguments)
{
    table.Walk(key,
               [&](const std::shared_ptr<ScriptListener>& listener)
               {
                   std::array<EventValue, EventSignature::MaxArguments> values;
                   for (size_t i = 0; i < signature.count; ++i)
                       values[i] = signature.types[i]->toScripts(arguments[i]);
                   listener->Call({values.data(), signature.count});
               });
}

void EventBus::DispatchPropEvent(int guid, int cPropType)
{
    const std::array<const void*, 2> arguments{&guid, &cPropType};
    Tell(mPropertyListeners, guid, EventSignatureOf<int, int>, arguments.data(), "Prop Listener Method");
    TellScripts(mScriptPropertyListeners, guid, EventSignatureOf<int, int>, arguments.data());
}

void EventBus::RemoveListenerOnFrameEnd()
{
    mListeners.Purge();
    mScriptListeners.Purge();
    mPropertyListeners.Purge();
    mScriptPropertyListeners.Purge();
}

void EventBus::DumpAllListener() const
{
    mListeners.ForEach([](int key, const EventListener& listener, bool)
                       { Debugger::LogError("局内事件未清除：{0}:{1}", key, listener.Name()); });
    mScriptListeners.ForEach([](int key, const auto&, bool) { Debugger::LogError("LUA局内事件未清除：{0}", key); });
    mPropertyListeners.ForEach([](int, const EventListener& listener, bool)
                               { Debugger::LogError("属性监听事件未清除：{0}", listener.Name()); });
    mScriptPropertyListeners.ForEach([](int, const auto&, bool) { Debugger::LogError("属性监听事件未清除：LUA"); });
}

} // namespace brigade

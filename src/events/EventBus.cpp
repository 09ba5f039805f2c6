/*
 * Delivers an event synchronously to the listeners of a key. Dispatch walks the ordinary table
 * first, where methods and script functions share one order, and then the script channel; property
 * changes have a table of their own, keyed by guid. Arguments travel as untyped addresses beside a
 * signature, which decides whether a method may be called and how values are converted for
 * scripts.
 */
#include "events/EventBus.h"

#include "core/ClassName.h"
#include "core/Console.h"
#include "core/Debugger.h"

#include <fmt/format.h>

namespace brigade
{

namespace
{

/// A failing listener must not skip the later ones: on one client only, that would be a desync.
void Call(EventListener listener, int key, EventArguments arguments)
{
    try
    {
        listener.Call(arguments);
    }
    catch (const std::exception& error)
    {
        Debugger::LogError(FailureLine(fmt::format("Listener {} of event {}", listener.Name(), key), error));
    }
}

void Call(ScriptListener& listener, const EventSignature& signature, EventArguments arguments)
{
    // Sized for the largest signature; only the first count slots are filled, and the listener is
    // handed just those.
    std::array<EventValue, EventSignature::MaxArguments> values;
    for (size_t i = 0; i < signature.count; ++i)
        values[i] = signature.types[i]->toScripts(arguments[i]);
    listener.Call({values.data(), signature.count});
}

} // namespace

void EventBus::Remove(ListenerTable<Listener>& table, int key, const EventListener& listener)
{
    // Wrapping the listener in the variant makes == compare the kind first, so a script entry
    // never equals a method.
    table.Remove(key, [&](const Listener& one) { return one == Listener(listener); });
}

void EventBus::Remove(ListenerTable<Listener>& table, int key, const ScriptListener& listener)
{
    table.Remove(key,
                 [&](const Listener& one)
                 {
                     // Null for a method listener, which is then passed over.
                     const Script* const script = std::get_if<Script>(&one);
                     return script && (*script)->Equals(listener);
                 });
}

void EventBus::Remove(ListenerTable<Script>& table, int key, const ScriptListener& listener)
{
    table.Remove(key, [&](const Script& one) { return one->Equals(listener); });
}

void EventBus::CallListeners(ListenerTable<Listener>& table, int key, const EventSignature& signature,
                             EventArguments arguments, std::string_view errorPrefix)
{
    table.Walk(key,
               [&](const Listener& listener)
               {
                   const auto* const method = std::get_if<EventListener>(&listener);
                   // A script function has no signature to match, so it takes whatever came. The
                   // temporary Script shares ownership until the call returns, even if the
                   // function unregisters itself meanwhile.
                   if (!method) [[unlikely]]
                       Call(*Script(std::get<Script>(listener)), signature, arguments);
                   else if (method->Accepts(signature, arguments)) [[likely]]
                       Call(*method, key, arguments);
                   else
                       Console::Write(LogLevel::Error,
                                      fmt::format("{}{} Not Match Event:{} ", errorPrefix, method->Name(), key));
               });
}

void EventBus::Dispatch(int key, const EventSignature& signature, EventArguments arguments)
{
    CallListeners(mListeners, key, signature, arguments, "Listener Method");
    DispatchToScripts(key, signature, arguments);
}

void EventBus::DispatchToScripts(int key, const EventSignature& signature, EventArguments arguments)
{
    // Taken by value: the copied shared pointer keeps the listener alive if it is removed during
    // its own call.
    mScriptListeners.Walk(key, [&](Script listener) { Call(*listener, signature, arguments); });
}

void EventBus::DispatchPropEvent(int guid, int cPropType)
{
    // The addresses point at this call's own parameters, which outlive the walk because the
    // listeners run before it returns.
    const std::array<const void*, 2> arguments{&guid, &cPropType};
    CallListeners(mPropertyListeners, guid, EventSignatureOf<int, int>, arguments.data(), "Prop Listener Method");
}

void EventBus::RemoveListenerOnFrameEnd()
{
    mListeners.Purge();
    mScriptListeners.Purge();
    mPropertyListeners.Purge();
}

void EventBus::DumpAllListener() const
{
    const auto nameOf = [](const Listener& listener)
    {
        const auto* const method = std::get_if<EventListener>(&listener);
        return method ? method->Name() : "LUA";
    };
    mListeners.ForEach([&](int key, const Listener& listener, bool)
                       { Debugger::LogError("局内事件未清除：{0}:{1}", key, nameOf(listener)); });
    mScriptListeners.ForEach([](int key, const auto&, bool) { Debugger::LogError("LUA局内事件未清除：{0}", key); });
    // The key here is a guid, not an event number, and is left out of the line.
    mPropertyListeners.ForEach([&](int, const Listener& listener, bool)
                               { Debugger::LogError("属性监听事件未清除：{0}", nameOf(listener)); });
}

} // namespace brigade

#pragma once

#include "events/EventKey.h"
#include "events/EventListener.h"
#include "events/ListenerTable.h"
#include "events/ScriptListener.h"
#include "events/Subscription.h"

#include <memory>
#include <variant>

namespace brigade
{

/// A synchronous event bus: calls the listeners of a key in registration order, then those of the script channel. Any
/// number is a key. Listeners may dispatch, register and unregister during a dispatch. Main thread only.
class EventBus
{
public:
    /// Registers a listener; one that is registered twice is called twice.
    template <class... Parameters>
    void AddEventListener(ListenerKey<std::type_identity_t<Parameters>...> event,
                          const ListenerOf<Parameters...>& listener)
    {
        mListeners.Add(event.number, listener);
    }

    /// Removes one registration of a listener, the earliest.
    void RemoveListener(int key, const EventListener& listener) { Remove(mListeners, key, listener); }

    /// Registers a listener for as long as the result lives.
    template <class... Parameters>
    Subscription Subscribe(ListenerKey<std::type_identity_t<Parameters>...> event,
                           const ListenerOf<Parameters...>& listener)
    {
        AddEventListener(event, listener);
        return Subscription({this, &EventBus::RemoveListener, event.number, listener});
    }

    /// Calls the listeners of a key, then its script channel. A listener that has another signature, or throws, is
    /// logged and the others are still called.
    template <class... Arguments>
    void DispatchEvent(DispatchKey<std::type_identity_t<Arguments>...> event, const Arguments&... arguments)
    {
        Dispatch(event.number, EventSignatureOf<Arguments...>,
                 EventAddresses<Arguments...>{EventAddress<Arguments>(arguments)...}.data());
    }

    /// Calls only the script channel of a key.
    template <class... Arguments>
    void DispatchLuaEvent(DispatchKey<std::type_identity_t<Arguments>...> event, const Arguments&... arguments)
    {
        DispatchToScripts(event.number, EventSignatureOf<Arguments...>,
                          EventAddresses<Arguments...>{EventAddress<Arguments>(arguments)...}.data());
    }

    /// Registers a script's plain function as an ordinary listener, which takes any arguments.
    void AddScriptFunction(int key, std::shared_ptr<ScriptListener> function)
    {
        mListeners.Add(key, std::move(function));
    }

    /// Removes one registration of such a function, the earliest.
    void RemoveScriptFunction(int key, const ScriptListener& function) { Remove(mListeners, key, function); }

    /// Registers a listener on the script channel.
    void AddEventListener(int key, std::shared_ptr<ScriptListener> listener)
    {
        mScriptListeners.Add(key, std::move(listener));
    }

    /// Removes one registration of a script's listener, the earliest.
    void RemoveListener(int key, const ScriptListener& listener) { Remove(mScriptListeners, key, listener); }

    /// Calls a function with the key, the listener and the removed mark of every script's listener.
    template <class Function>
    void ForEachScript(const Function& function) const
    {
        mScriptListeners.ForEach(function);
    }

    /// Registers a listener (int guid, int propertyType) for the property changes of one battle object.
    void AddPropListener(int guid, const EventListener& listener) { mPropertyListeners.Add(guid, listener); }

    /// Removes one registration of a property listener, the earliest.
    void RemovePropListener(int guid, const EventListener& listener) { Remove(mPropertyListeners, guid, listener); }

    /// Registers a property listener for as long as the result lives.
    Subscription SubscribeProp(int guid, const EventListener& listener)
    {
        AddPropListener(guid, listener);
        return Subscription({this, &EventBus::RemovePropListener, guid, listener});
    }

    /// The same for a script's listener.
    void AddPropListener(int guid, std::shared_ptr<ScriptListener> listener)
    {
        mPropertyListeners.Add(guid, std::move(listener));
    }
    void RemovePropListener(int guid, const ScriptListener& listener) { Remove(mPropertyListeners, guid, listener); }

    /// Tells the property listeners of a battle object that one of its properties changed.
    void DispatchPropEvent(int guid, int cPropType);

    /// The nesting depth of the running dispatches.
    int DispatchDepth() const
    {
        return mListeners.WalkDepth() + mScriptListeners.WalkDepth() + mPropertyListeners.WalkDepth();
    }

    /// Purges the listeners that were removed during a dispatch.
    void RemoveListenerOnFrameEnd();

    /// Logs every listener that is still registered, to find leaks.
    void DumpAllListener() const;

private:
    using Script = std::shared_ptr<ScriptListener>;
    using Listener = std::variant<EventListener, Script>;

    static void Remove(ListenerTable<Listener>& table, int key, const EventListener& listener);
    static void Remove(ListenerTable<Listener>& table, int key, const ScriptListener& listener);
    static void Remove(ListenerTable<Script>& table, int key, const ScriptListener& listener);

    static void CallListeners(ListenerTable<Listener>& table, int key, const EventSignature& signature,
                              EventArguments arguments, std::string_view errorPrefix);
    void Dispatch(int key, const EventSignature& signature, EventArguments arguments);
    void DispatchToScripts(int key, const EventSignature& signature, EventArguments arguments);

    ListenerTable<Listener> mListeners;
    ListenerTable<Script> mScriptListeners;
    ListenerTable<Listener> mPropertyListeners;
};

/// A bus for the events that are declared with LOGIC_EVENT, and for no others.
class LogicEventBus : private EventBus
{
public:
    /// Registers a listener for as long as the result lives.
    template <class Signature, class... Parameters>
    Subscription Subscribe(LogicEvent<Signature> event, const ListenerOf<Parameters...>& listener)
    {
        return EventBus::Subscribe(event.event, listener);
    }

    /// Calls the listeners of an event.
    template <class Signature, class... Arguments>
    void DispatchEvent(LogicEvent<Signature> event, const Arguments&... arguments)
    {
        EventBus::DispatchEvent(event.event, arguments...);
    }

    using EventBus::RemoveListenerOnFrameEnd;
};

/// The view bus: what the simulation tells the views, and what the views tell each other. Scripts reach only this.
inline EventBus EventManager;

/// The logic bus: facts of the simulation for its own observers.
inline LogicEventBus LogicEventManager;

} // namespace brigade

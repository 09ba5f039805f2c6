#pragma once

#include "battle/engine/BattleDef.h"
#include "battle/entities/EventTrace.h"
#include "core/OrderedMap.h"
#include "events/EventBus.h"

namespace brigade
{

/// Base of everything in a battle that reports its changes as traced events, or listens on the view bus.
class AbstractEventable : public EventObject
{
public:
    AbstractEventable() = default;
    AbstractEventable(const AbstractEventable&) = delete;
    AbstractEventable& operator=(const AbstractEventable&) = delete;
    ~AbstractEventable() override;

    /// Removes the object's listeners from the bus. Traced.
    virtual void Clear();

    /// Traces an event, then raises it on the view bus while battle events are enabled. The exact argument types
    /// select the trace id: see EventTrace.h.
    template <class... Arguments>
    static void DispatchEvent(DispatchKey<std::type_identity_t<Arguments>...> event, const Arguments&... arguments)
    {
        event_trace::Log(event.number, arguments...);
        if (BattleDef::EventEnable)
            EventManager.DispatchEvent(event, arguments...);
    }

    /// Listens on the view bus until Clear. A second listener for a key is refused.
    template <class... Parameters>
    void AddEventListener(ListenerKey<std::type_identity_t<Parameters>...> event,
                          const ListenerOf<Parameters...>& listener)
    {
        if (mListeners.Add(event.number, listener))
            EventManager.AddEventListener(event, listener);
    }
    void RemoveEventListener(int key, const EventListener& listener);

    /// A switch that scripts may set; dispatches do not consult it.
    void SetEventEnable(bool enable) { mEventEnable = enable; }
    bool EventEnable() const { return mEventEnable; }

private:
    void RemoveListeners();

    OrderedMap<int, EventListener> mListeners;
    bool mEventEnable = true;
};

} // namespace brigade

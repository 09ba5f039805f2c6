#pragma once

#include "core/Singleton.h"
#include "events/EventListener.h"

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

/// The bus of application-wide events, keyed by name (see BaseEventType). All listeners of a name have the same
/// signature. Main thread only.
class EventManager1 : public Singleton<EventManager1>
{
public:
    /// Adds a listener; one that is added twice is called twice. Throws when it takes other arguments than those before
    /// it.
    void AddEvent(std::string_view name, const EventListener& listener);

    /// Takes out the last registration of a listener. Throws as AddEvent does.
    void RemoveEvent(std::string_view name, const EventListener& listener);

    /// Calls the listeners that a name has at this moment, if they take these arguments.
    template <class... Arguments>
    void TriggerEvent(std::string_view name, const Arguments&... arguments)
    {
        Trigger(name, EventSignatureOf<Arguments...>,
                EventAddresses<Arguments...>{EventAddress<Arguments>(arguments)...}.data());
    }

    /// Listeners unregister themselves.
    void Clear() override {}

private:
    using Listeners = std::vector<EventListener>;

    void Trigger(std::string_view name, const EventSignature& signature, EventArguments arguments) const;
    static void CheckSame(const Listeners& listeners, const EventListener& listener);

    std::map<std::string, Listeners, std::less<>> mListeners;
};

} // namespace brigade

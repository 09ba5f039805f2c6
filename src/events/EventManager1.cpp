/*
 * Keeps a list of listeners per name and calls them in the order they were added, passing over
 * those that do not accept the arguments. The first entry fixes the signature for the rest; a list
 * is dropped once empty, so the name can then start with another signature.
 */
#include "events/EventManager1.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

void EventManager1::AddEvent(std::string_view name, const EventListener& listener)
{
    if (name.empty())
        return;
    Listeners& listeners = mListeners[std::string(name)];
    CheckSame(listeners, listener);
    listeners.push_back(listener);
}

void EventManager1::RemoveEvent(std::string_view name, const EventListener& listener)
{
    const auto found = mListeners.find(name);
    if (found == mListeners.end())
        return;

    Listeners& listeners = found->second;
    CheckSame(listeners, listener);
    const auto last = std::find(listeners.rbegin(), listeners.rend(), listener);
    // Stepping once past the match makes base() point at the match itself: in A, B, A, removing A
    // erases index 2.
    if (last != listeners.rend())
        listeners.erase(std::next(last).base());
    if (listeners.empty())
        mListeners.erase(found);
}

void EventManager1::Trigger(std::string_view name, const EventSignature& signature, EventArguments arguments) const
{
    const auto found = mListeners.find(name);
    if (found == mListeners.end())
        return;

    // A copy, since listeners may come and go meanwhile.
    const Listeners listeners = found->second;
    // A listener removed by an earlier one is still called in this round, so its object must still
    // exist.
    for (const EventListener& listener : listeners)
        if (listener.Accepts(signature, arguments))
            listener.Call(arguments);
}

void EventManager1::CheckSame(const Listeners& listeners, const EventListener& listener)
{
    if (!listeners.empty() && !listeners.front().TakesSameAs(listener))
        throw std::invalid_argument("EventDispatch evt type is null");
}

} // namespace brigade

#pragma once

#include "events/EventBus.h"

namespace brigade
{

/// An event's arguments when only the run time knows their number and types: `bus.DispatchEvent(key, arguments)`.
struct DynamicArguments
{
    EventSignature signature{};
    std::array<const void*, EventSignature::MaxArguments> addresses{};

    /// Appends an argument, which must outlive the dispatch. A text travels as a std::string_view.
    template <class T>
    requires std::same_as<T, EventStored<EventCarried<T>>>
    void Add(const T& value)
    {
        signature.types.at(signature.count) = &EventTypeOf<T>;
        addresses[signature.count++] = &value;
    }
};

template <>
inline void EventBus::DispatchEvent(DispatchKey<DynamicArguments> event, const DynamicArguments& arguments)
{
    Dispatch(event.number, arguments.signature, arguments.addresses.data());
}

} // namespace brigade

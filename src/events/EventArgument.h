#pragma once

#include "events/EventObject.h"

#include <array>
#include <concepts>
#include <cstdint>
#include <span>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <variant>

namespace brigade
{

/// A type-erased reference to any other argument: a fixed-point number, a pointer to a battle or scene object.
struct EventReference
{
    const std::type_info* type;
    const void* value;
};

/// An argument as scripts see it. Enumerations are whole numbers; unsigned 64-bit ids keep their bits.
using EventValue = std::variant<bool, int64_t, double, std::string_view, std::span<const int>, std::span<const uint8_t>,
                                EventReference>;

/// The type as which an argument is passed: strings and lists as views, everything else as it is.
template <class T>
struct EventCarrier
{
    using Type = T;
};
template <std::convertible_to<std::string_view> T>
struct EventCarrier<T>
{
    using Type = std::string_view;
};
template <std::convertible_to<std::span<const int>> T>
struct EventCarrier<T>
{
    using Type = std::span<const int>;
};
template <std::convertible_to<std::span<const uint8_t>> T>
struct EventCarrier<T>
{
    using Type = std::span<const uint8_t>;
};
template <std::derived_from<EventObject> T>
struct EventCarrier<const T*>
{
    using Type = T*;
};
template <class T>
using EventCarried = typename EventCarrier<std::remove_cvref_t<T>>::Type;

template <class T>
concept EventObjectPointer = std::is_pointer_v<T> && std::derived_from<std::remove_pointer_t<T>, EventObject>;

/// How an argument is stored during a dispatch: objects of any class as pointers to their common base.
template <class T>
using EventStored = std::conditional_t<EventObjectPointer<T>, EventObject*, T>;

/// The run-time descriptor of an argument type. There is one for each type, compared by address.
struct EventType
{
    /// For object types: whether an object is of this class or derives from it.
    bool (*accepts)(EventObject* object);

    /// The argument as scripts see it.
    EventValue (*toScripts)(const void* stored);
};

template <class T>
EventValue EventValueOf(const void* stored)
{
    const auto& value = *static_cast<const EventStored<T>*>(stored);
    if constexpr (std::same_as<T, bool>)
        return value;
    else if constexpr (std::is_enum_v<T> || std::integral<T>)
        return static_cast<int64_t>(value);
    else if constexpr (std::floating_point<T>)
        return static_cast<double>(value);
    else if constexpr (requires { EventValue(std::in_place_type<T>, value); })
        return value;
    else
        return EventReference{&typeid(EventStored<T>), stored};
}

template <class T>
inline constexpr EventType EventTypeOf{nullptr, &EventValueOf<T>};
template <EventObjectPointer T>
inline constexpr EventType EventTypeOf<T>{[](EventObject* object) { return !object || dynamic_cast<T>(object); },
                                          &EventValueOf<T>};

/// The argument list of a dispatch or a listener; equal lists have the same address.
struct EventSignature
{
    static constexpr size_t MaxArguments = 6;

    size_t count;
    std::array<const EventType*, MaxArguments> types;
};

template <class... Arguments>
requires(sizeof...(Arguments) <= EventSignature::MaxArguments) inline constexpr EventSignature EventSignatureOf{
    sizeof...(Arguments), {&EventTypeOf<EventCarried<Arguments>>...}};

/// The addresses of a dispatch's arguments, in order; each is an EventStored.
using EventArguments = const void* const*;

/// The address of an argument as it is stored: itself, or a temporary that lives as long as the dispatch.
template <class T>
const void* EventAddress(const EventStored<EventCarried<T>>& value)
{
    return &value;
}

/// The arguments of a dispatch: `EventAddresses<Arguments...>{EventAddress<Arguments>(arguments)...}.data()`.
template <class... Arguments>
using EventAddresses = std::array<const void*, sizeof...(Arguments)>;

} // namespace brigade

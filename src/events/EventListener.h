#pragma once

#include "core/TypeName.h"
#include "events/EventArgument.h"

#include <string_view>
#include <utility>

namespace brigade
{

/// A delegate: an (object, method) pair, made by Listen, that can be compared.
class EventListener
{
public:
    /// The compile-time descriptor of a method; there is one for each method.
    struct Method
    {
        void (*call)(void* object, EventArguments arguments);
        const EventSignature* signature;
        std::string_view name;
    };

    EventListener(void* object, const Method& method) : mObject(object), mMethod(&method) {}

    /// Whether the method takes exactly these arguments, or base classes of the objects among them.
    bool Accepts(const EventSignature& signature, EventArguments arguments) const
    {
        return mMethod->signature == &signature || AcceptsObjects(*mMethod->signature, signature, arguments);
    }

    /// Whether both methods take the same arguments.
    bool TakesSameAs(const EventListener& other) const { return mMethod->signature == other.mMethod->signature; }

    /// Calls the method with arguments that it accepts.
    void Call(EventArguments arguments) const { mMethod->call(mObject, arguments); }

    /// The name of the method, for the log.
    std::string_view Name() const { return mMethod->name; }

    bool operator==(const EventListener&) const = default;

private:
    static bool AcceptsObjects(const EventSignature& own, const EventSignature& signature, EventArguments arguments);

    void* mObject;
    const Method* mMethod;
};

template <class Parameter>
decltype(auto) EventArgumentAs(const void* stored)
{
    using Carried = EventCarried<Parameter>;
    const auto& value = *static_cast<const EventStored<Carried>*>(stored);
    if constexpr (EventObjectPointer<Carried>)
        return static_cast<Carried>(value);
    else if constexpr (std::same_as<std::remove_cvref_t<Parameter>, Carried>)
        return (value);
    else
        return std::remove_cvref_t<Parameter>(value);
}

struct NoScope
{
};

template <auto Function, class Scope, class Object, class... Parameters>
void CallEventMethod(void* object, [[maybe_unused]] EventArguments arguments)
{
    [[maybe_unused]] Scope scope{};
    [&]<size_t... I>(std::index_sequence<I...>)
    {
        (static_cast<Object*>(object)->*Function)(EventArgumentAs<Parameters>(arguments[I])...);
    }
    (std::index_sequence_for<Parameters...>());
}

template <auto Function, class Scope, class Object, class... Parameters>
inline constexpr EventListener::Method EventMethodOf{&CallEventMethod<Function, Scope, Object, Parameters...>,
                                                     &EventSignatureOf<Parameters...>, MemberName<Function>()};

/// A listener whose parameters the compiler knows.
template <class... Parameters>
class ListenerOf : public EventListener
{
public:
    using EventListener::EventListener;
};

template <auto Function, class Scope, class Object, class Result, class... Parameters>
ListenerOf<Parameters...> MakeListener(std::type_identity_t<Object>* object, Result (Object::*)(Parameters...))
{
    return {object, EventMethodOf<Function, Scope, Object, Parameters...>};
}

/// The listener that calls a method of an object: `Listen<&PotView::OnState>(this)`. A Scope lives as long as each
/// call.
template <auto Function, class Scope = NoScope, class Object>
auto Listen(Object* object)
{
    return MakeListener<Function, Scope>(object, Function);
}

} // namespace brigade

#pragma once

#include "events/DeclaredEvent.h"
#include "events/EventArgument.h"

namespace brigade
{

template <class Argument, class Parameter>
concept EventObjectFits =
    std::is_pointer_v<Argument> && std::convertible_to<Argument, Parameter> && EventObjectPointer<Parameter>;

/// Whether an argument arrives as that parameter: it has the same type, or is an object of a derived class.
template <class Argument, class Parameter>
concept EventArgumentFits = std::same_as<Argument, Parameter> || EventObjectFits<Argument, Parameter>;

/// The same for whole lists, each written as a function type.
template <class Arguments, class Parameters>
inline constexpr bool EventListFits = false;
template <class... Arguments, class... Parameters>
inline constexpr bool EventListFits<void(Arguments...), void(Parameters...)> = requires
{
    requires(EventArgumentFits<Arguments, Parameters> && ...);
};

/// The event of a dispatch with these arguments. A plain number, which only the run time knows, takes any.
template <class... Arguments>
struct DispatchKey
{
    DispatchKey(int key) : number(key) {}

    template <class Declared>
    DispatchKey(DeclaredEvent<Declared> event) : number(event)
    {
        static_assert(EventListFits<void(EventCarried<Arguments>...), Declared>,
                      "this event is declared with other arguments than the dispatch passes");
    }

    int number;
};

/// The event of a listener with these parameters, in the same way.
template <class... Parameters>
struct ListenerKey
{
    ListenerKey(int key) : number(key) {}

    template <class Declared>
    ListenerKey(DeclaredEvent<Declared> event) : number(event)
    {
        static_assert(EventListFits<Declared, void(EventCarried<Parameters>...)>,
                      "this event is declared with other arguments than the listener takes; "
                      "a base class fits where the declared class is included");
    }

    int number;
};

} // namespace brigade

#pragma once

namespace brigade
{

/// An event's number with what it carries, as `DeclaredEvent<void(int guid, Team team)>`. A dispatch or a listener that
/// does not fit does not compile.
template <class Signature>
struct DeclaredEvent
{
    int number;

    constexpr operator int() const { return number; }
};

/// The same for an event of the logic bus: LogicEventManager takes no other, and EventManager takes none of them.
template <class Signature>
struct LogicEvent
{
    DeclaredEvent<Signature> event;
};

} // namespace brigade

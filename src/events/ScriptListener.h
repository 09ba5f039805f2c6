#pragma once

#include "events/EventArgument.h"

#include <span>

namespace brigade
{

/// A script's function that listens to an event; the script layer implements it.
class ScriptListener
{
public:
    virtual ~ScriptListener() = default;

    /// Calls the function with the event's arguments. An error of the script ends here: it must not reach whoever
    /// raised the event, which may be the simulation.
    virtual void Call(std::span<const EventValue> arguments) = 0;

    /// Whether both stand for the same function and the same table.
    virtual bool Equals(const ScriptListener& other) const = 0;
};

} // namespace brigade

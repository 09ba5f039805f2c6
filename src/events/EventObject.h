#pragma once

namespace brigade
{

/// What an event can carry as an object: a listener for a Station hears an event that brings a StationCustomer.
class EventObject
{
public:
    virtual ~EventObject() = default;
};

} // namespace brigade

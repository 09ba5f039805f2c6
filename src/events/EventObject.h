#pragma once

namespace brigade
{

/// The polymorphic base of objects that events carry: a listener for a Station accepts a StationCustomer.
class EventObject
{
public:
    virtual ~EventObject() = default;
};

} // namespace brigade

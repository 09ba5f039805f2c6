#pragma once

namespace brigade::physics
{

class Fixture;

/// Decides which fixtures may touch.
class IContactFilter
{
public:
    virtual ~IContactFilter() = default;

    virtual bool ShouldCollide(Fixture& a, Fixture& b) = 0;
};

} // namespace brigade::physics

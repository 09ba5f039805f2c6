#pragma once

#include "physics/dynamics/IContactFilter.h"

#include <functional>

namespace brigade::physics
{

/// Lets the groups decide, then the game, then the layers.
class DefaultContactFilter final : public IContactFilter
{
public:
    /// Returns true for two fixtures that must not touch.
    using FilterCallback = std::function<bool(Fixture&, Fixture&)>;

    /// The filter of every new world.
    static DefaultContactFilter& Shared();

    void SetFilterCallback(FilterCallback callback) { mFilterCallback = std::move(callback); }
    bool ShouldCollide(Fixture& a, Fixture& b) override;

private:
    FilterCallback mFilterCallback;
};

} // namespace brigade::physics

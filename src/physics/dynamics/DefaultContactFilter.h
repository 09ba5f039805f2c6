#pragma once

#include "physics/dynamics/IContactFilter.h"

#include <functional>

namespace brigade::physics
{

/// Filters by group index, then by the game's callback, then by the layer matrix.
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

#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// Heats, cools or mixes what is on it. The food does the cooking; a kind only chooses the rate and a tip.
class StationCooker : public Station
{
public:
    using Station::Station;

    FP GetCookingSpeed(const AbstractMoveable* content) const override;
    /// The rate for a kind of utensil. Only fires tell utensils apart: they heat pots and pans, and nothing else.
    virtual FP GetCookingSpeed(ContainerType utensil) const;
    FP GetDefaultCookingSpeed(const AbstractMoveable* content) const override;

protected:
    bool ShowSpecialTips(AbstractContainer* other) override;
};

template <ContainerType Kind>
class StationCookerOf final : public StationCooker
{
public:
    StationCookerOf() : StationCooker(Kind) {}
};

using StationStove = StationCookerOf<ContainerType::Stove>;

} // namespace brigade

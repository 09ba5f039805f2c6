#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

/// Hands out new foods of the map record's element, and never runs out.
class FoodSupply : public Station
{
public:
    using Station::Station;

    bool TryGenContentTo(AbstractMoveable* content, int handler, bool valid) override;
};

class StationFoodBox final : public FoodSupply
{
public:
    StationFoodBox() : FoodSupply(ContainerType::FoodBox) {}
};

class StationFoodBasket final : public FoodSupply
{
public:
    StationFoodBasket() : FoodSupply(ContainerType::FoodBasket) {}
};

} // namespace brigade

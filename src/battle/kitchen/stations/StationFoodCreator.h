#pragma once

#include "battle/entities/food/FoodCreatorConfig.h"
#include "battle/kitchen/Station.h"

#include <optional>

namespace brigade
{

/// A serving window: puts drawn foods on the station in front, all battle long or for a while after each order.
class StationFoodCreator final : public Station
{
public:
    StationFoodCreator() : Station(ContainerType::FoodCreator) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Update(FP deltaTime) override;

    /// Tells the window that a team has finished an order.
    void SetCreateFood(Team team);

private:
    void CreateFood();

    struct Life
    {
        std::optional<FoodCreatorConfig> config; ///< without one the window is inert
        FP waitTime;
        bool producing = false;
        int foodsPerOrder = 0;
        int foodsGranted = 0;
    };

    Life mLife;
};

} // namespace brigade

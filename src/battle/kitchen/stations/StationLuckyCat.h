#pragma once

#include "battle/entities/food/FoodCreatorConfig.h"
#include "battle/kitchen/Station.h"

#include <array>
#include <optional>

namespace brigade
{

class Food;
class Order;

/// Asks for a dish of its own now and then, and pays the side that brings it with free foods on that side's belts.
class StationLuckyCat final : public Station
{
public:
    StationLuckyCat() : Station(ContainerType::LuckyCat) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void AfterInit() override;
    void Rebuild2() override;
    void Update(FP deltaTime) override;
    bool CanTakeOut(AbstractMoveable*, bool) override { return false; }
    bool CanExchange(AbstractMoveable*, int) override { return false; }
    bool CanPut(AbstractMoveable* content, int handler) override;
    void PutContent(AbstractMoveable* content, int handler, bool top) override;
    void ShowTips(AbstractContainer* other) override;

    /// The cat's order, if the food fulfils it.
    Order* CheckFood(const Food* food) const;
    /// The order book tells the cat that nobody came.
    void OrderTimeOut() { mLife.hasOrder = false; }

private:
    /// TeamA's, and everybody else's.
    static constexpr size_t Sides = 2;

    void AskForDish();
    bool UpdateReward(size_t side, FP deltaTime);
    bool CreateFood(std::span<const int> outputs);
    void FinishOrder(const Player& player);
    void SendPlateHome();

    struct Reward
    {
        int batches = 0;
        FP waitTime; ///< since the last batch
    };

    struct Life
    {
        std::optional<FoodCreatorConfig> config;
        std::array<Reward, Sides> rewards;
        int batchesPerReward = 0;
        FP orderInterval;
        FP waitOrderTime;
        bool hasOrder = false;
        bool canAsk = false; ///< until the stage turns out to have no dish for the cat
    };

    Life mLife;
    std::array<std::vector<int>, Sides> mOutputs; ///< guids of stations
};

} // namespace brigade

#pragma once

#include "battle/kitchen/Station.h"

namespace brigade
{

class Order;

/// A paid spin draws an order for the team, and puts a row of ingredients on the station in front.
class StationSlotMachine final : public Station
{
public:
    StationSlotMachine() : Station(ContainerType::FoodSlotMachine) {}

    using Station::Reset;
    void Reset(const MapRecord& record, int resId) override;
    void Clear() override;
    void Update(FP deltaTime) override;
    /// A spin is one click: the chef enters no work state.
    bool TryBeginWork(Player* player, bool valid) override;

    /// Whether the machine is rolling.
    bool IsOccupied() const { return mLife.playing; }
    /// The icons of what the last spin has drawn, -1 for a food without one; none before the first.
    std::span<const int> LastDraw() const;
    /// For the tutorial: whether the next spin's order is handed to the team.
    void SetEnableGenerateOrder(bool enable) { mLife.next.generateOrder = enable; }
    /// For the tutorial: fixes the next spin's quality (OrderQuality + 1; 0 draws it) and dish (-1 draws it).
    void SetNextOrderQuality(int orderQuality, int orderId);

protected:
    bool ShowEmptyHandTips(AbstractContainer* other) override;

private:
    void FinishRoll();
    void PutFood();

    struct Spin
    {
        bool generateOrder = true;
        int quality = 0;
        int orderId = -1;
    };

    struct Life
    {
        Spin next;
        Order* order = nullptr; ///< drawn by the last spin
        bool playing = false;
        bool putting = false;
        FP rollTime;
    };

    Life mLife;
    std::vector<int> mFoods; ///< one for each slot
    std::vector<int> mFoodIcons;
    std::vector<int> mElementQueue; ///< still to be put out, oldest first
};

} // namespace brigade

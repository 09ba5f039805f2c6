#pragma once

#include "battle/orders/OrderBaseMode.h"

namespace brigade
{

/// The book of the endless challenge: any chef may serve any order, and every serve scores for team A.
class OrderEndlessMode final : public OrderBaseMode
{
public:
    OrderEndlessMode() : OrderBaseMode(FightMode::Endless) {}

    void Init(int battleId) override;
    void Clear() override;

    /// These three look at the orders of all teams.
    Order* GetOrder(int orderId, Team team) const override;
    Order* GetFirstOrder(const StationCustomer* station) const override;
    Order* CheckFood(const Food* food, Team team) const override;

    void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate) override;
    void OnOrderTimeOut(Order* order) override;
};

} // namespace brigade

#pragma once

#include "battle/orders/OrderBaseMode.h"

namespace brigade
{

/// The book of the score race: a serve scores for the chef's team, a time-out costs points.
class OrderScoreRaceMode final : public OrderBaseMode
{
public:
    OrderScoreRaceMode() : OrderBaseMode(FightMode::ScoreRace) {}

    void Init(int battleId) override;
    void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate) override;

    /// Also moves the order to the back, so that a fresher one for the same dish is served first.
    void OnOrderTimeOut(Order* order) override;
};

} // namespace brigade

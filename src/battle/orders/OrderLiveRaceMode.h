#pragma once

#include "battle/orders/OrderBaseMode.h"

namespace brigade
{

/// The book of the live race: all teams get the same sequence of dishes. Nothing scores here; the stage mode turns
/// serves and time-outs into time.
class OrderLiveRaceMode final : public OrderBaseMode
{
public:
    OrderLiveRaceMode() : OrderBaseMode(FightMode::LiveRace) {}

    void Init(int battleId) override;
    void Clear() override;
    void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate) override;

    /// The dish at a position of the sequence, from 1; drawn when the first team needs it. Null when that fails.
    const RES::SingleOrderConfig* GetFormula(int nextIdx);

private:
    const RES::SingleOrderConfig* NextTeamFormula(int nextIdx, Team) override { return GetFormula(nextIdx); }

    std::vector<const RES::SingleOrderConfig*> mSequence;
};

} // namespace brigade

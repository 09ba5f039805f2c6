#pragma once

#include "battle/orders/OrderBaseMode.h"
#include "core/OrderedMap.h"
#include "events/Subscription.h"

namespace brigade
{

class Station;

/// The book of the player-versus-environment stages. Besides the teams' orders it keeps one for each lucky cat, which
/// belongs to no team and pays no score.
class OrderPVEMode final : public OrderBaseMode
{
public:
    OrderPVEMode() : OrderBaseMode(FightMode::Pve) {}

    /// Generation starts paused when the stage opens with a story.
    void Init(int battleId) override;
    void Clear() override;
    void Update(FP deltaTime) override;

    /// Finds the orders of any team and of the cats.
    Order* GetOrder(int orderId, Team team) const override;
    Order* GetFirstOrder(const StationCustomer* station) const override;

    void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate) override;
    void OnOrderTimeOut(Order* order) override;

    // Lucky cats

    /// Makes a cat's next order, in place of the one it has; null without a formula.
    Order* GenerateLuckyCatOrder(const RES::PB_Formula* formula, const Station* station);

    /// A cat's order, or null.
    Order* GetLuckCatOrder(int stationGuid) const;

    /// Fills the list with the orders of all cats.
    void GetLuckCatOrders(std::vector<Order*>& orders) const;

    using OrderBaseMode::HasOrder;
    bool HasOrder(int guid, std::span<const int> elementIds) const override;
    Order* CheckLuckCatFood(int cat, const Food* food) const override;
    void FinishLuckyCatOrder(int guid) override;

    /// Takes a cat's order out that has timed out, and tells the cat.
    void LuckyCatOrderTimeOut(Order* order);

private:
    OrderedMap<int, Order*> mCatOrders; ///< by the cat's guid; null between two orders
    Subscription mTimeOuts;
};

} // namespace brigade

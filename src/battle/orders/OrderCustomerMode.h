#pragma once

#include "battle/orders/OrderBaseMode.h"
#include "core/OrderedMap.h"

#include <utility>

namespace brigade
{

class DataCustomerRace;

/// The book of the customer race. Orders belong to the neutral customer tables, and any team may serve them. Each round
/// a table has some normal orders and a hidden final one; each normal order reveals one of its elements to the team
/// that serves it, and the final order wins the point.
class OrderCustomerMode final : public OrderBaseMode
{
public:
    OrderCustomerMode() : OrderBaseMode(FightMode::CustomerRace) {}

    void Init(int battleId) override;
    void Clear() override;
    void Update(FP deltaTime) override;

    /// Destroys all orders and switches generation off until the next round begins.
    void PrepareNextRound();

    // Generation

    /// Gives every table its opening orders; false while generation is paused.
    bool PrepareFirstOrder();

    /// The normal orders that a table opens with.
    int GetGenOrderNum() override;

    /// Gives a table its next order.
    void RefreshOrder(int stationGuid, bool isFinal);

    /// Draws a dish that the table has not shown this round; null when none is left.
    const RES::SingleOrderConfig* GenNextFormula(int stationGuid, int nextIdx, bool isFinal);
    Order* GenerateOrder(const RES::PB_Formula* formula, Team team, StationCustomer* station, bool isFinal) override;

    // Queries

    /// All final orders, then all normal ones table by table, whatever the team.
    std::span<Order* const> GetOrders(Team) const override { return mListed; }

    /// The orders on display: the same without the final orders of tables that still have a normal one.
    std::span<Order* const> GetOrder() const { return mDisplayed; }

    /// The order on display with that id, or null.
    Order* GetOrder(int index) const { return FindById(mDisplayed, index); }
    using OrderBaseMode::GetOrder;

    std::span<Order* const> GetFinalOrders() const { return std::span(mListed).first(mFinalOrders.size()); }
    Order* GetFinalOrder(int guid) const;

    /// A table's normal orders on display, oldest first.
    std::span<Order* const> GetNormalOrders(int guid) const;

    /// The guids of the tables that have been given orders this round.
    std::span<const int> Tables() const { return mTables; }

    /// Whether a table has served all its normal orders.
    bool isNormalOrderinished(int guid) const;

    /// The order that a dish fulfils at any table, or at the given one; a final order only once it is on display.
    Order* CheckFood(const Food* food, Team team) const override;
    Order* CheckFoodByStation(const StationCustomer* station, const Food* food) const;

    /// The first of a table's normal orders that asks for the elements; without any normal order, its final one if it
    /// does. Null when none does.
    Order* CheckOrders(int guid, std::span<Order* const> normalOrders, std::span<const int> foodMaterialIds) const;

    // Serving

    void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate) override;

    /// Reveals to a chef's team the element of the table's final order that a normal order stands for.
    void CheckFinalOrderRefresh(const Order* order, Player* player, const StationCustomer* station);

    /// A debug command: a team's first chef serves the first final order.
    void FinishSpeOrder(Team team);

    /// Takes an order of that table out; false when the table does not have it.
    bool RemoveOrder(const StationCustomer* station, Order* order, bool isFinish);
    using OrderBaseMode::RemoveOrder;

private:
    const DataCustomerRace& Rules() const;
    void ResetData();
    void OpenTable(int guid);
    void RebuildLists();
    int ServedCount(int guid) const;

    std::vector<int> mTables;
    OrderedMap<int, Order*> mFinalOrders;                   ///< by table
    OrderedMap<int, int> mServedCounts;                     ///< normal orders, by table
    std::vector<std::pair<int, int>> mShown;                ///< table and formula
    std::vector<Order*> mListed;                            ///< derived: what GetOrders gives
    std::vector<Order*> mDisplayed;                         ///< derived: what GetOrder gives
    std::vector<const RES::SingleOrderConfig*> mCandidates; ///< reused by every draw
};

} // namespace brigade

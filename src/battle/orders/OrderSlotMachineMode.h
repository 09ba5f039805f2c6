#pragma once

#include "battle/orders/OrderBaseMode.h"
#include "battle/orders/OrderQuality.h"

namespace RES
{
class PB_BMSlotMachine;
class PB_BMSlotMachineWeight;
} // namespace RES

namespace brigade
{

/// The book of the slot-machine mode. A team's score is its purse, and orders come only from the spins that it pays
/// for. What is paid goes into a common pool, of which silver and gold orders win a share. A team's list holds its
/// normal orders, then the silver ones, newest first, then the gold ones.
class OrderSlotMachineMode final : public OrderBaseMode
{
public:
    OrderSlotMachineMode() : OrderBaseMode(FightMode::SlotMachine) {}

    void Init(int battleId) override;
    void Clear() override;

    /// Only steps the orders.
    void Update(FP deltaTime) override { UpdateOrders(deltaTime); }

    /// Of several matching orders, the first of the best quality.
    Order* CheckFood(const Food* food, Team team) const override;
    void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate) override;
    bool RemoveOrder(Order* order, bool finish) override;

    /// The order is gone, and costs nothing else.
    void OnOrderTimeOut(Order* order) override;

    // A spin, in the order of the calls

    /// Whether a team can pay for it.
    bool EnableUseSlotMachine(Team team) const;

    /// Draws its order, which is in no list yet, and its raw foods. `qualityNum` is 0, or a forced quality plus 1;
    /// `nextOrderId` is -1, or a forced formula. Null when there is no dish to draw.
    Order* RandomOrderHandle(Team team, std::span<int> foods, int qualityNum, int nextOrderId);

    /// Pays for it.
    void UseSlotMachine(Team team);

    /// How long it runs, in milliseconds.
    int SlotRefreshTime() const;

    /// Lists its order. One normal order too many pushes the oldest out.
    void OnSlotMachineUpdateOrder(Team team, Order* order);

    // Draws

    /// Draws a quality; gold grows likelier with every order since the last gold or plain normal draw.
    OrderQuality GetOrderQuality(Team team);

    /// Draws a dish of that quality, from team A's stream; null when there is none.
    const RES::SingleOrderConfig* GenerateNextFormula(int nextIdx, OrderQuality orderQuality);
    using OrderBaseMode::GenerateNextFormula;

    // Gold

    FP GoldPoolNumber() const { return mGoldPool; }

    /// Sets the pool and tells the view which team changed it.
    void SetGoldPoolNumber(FP value, Team team);

    /// A team's coins.
    int TeamGoldNumber(Team team) const;

    /// The orders of a quality that a team has received, and has served.
    int GetGoldOrderAmount(Team team) const { return TallyOf(team).goldReceived; }
    int GetSilverOrderAmount(Team team) const { return TallyOf(team).silverReceived; }
    int GetGoldFinishedOrderNumber(Team team) const { return TallyOf(team).goldFinished; }
    int GetSilverFinishedOrderNumber(Team team) const { return TallyOf(team).silverFinished; }

    /// What a team has won from the pool.
    FP GetGoldPoolAmount(Team team) const { return TallyOf(team).poolWon; }

private:
    struct Tally
    {
        int goldReceived = 0;
        int silverReceived = 0;
        int goldFinished = 0;
        int silverFinished = 0;
        FP poolWon;
        FP randomOrderTimes; ///< raises the weight of gold
    };

    const RES::PB_BMSlotMachine& Rules() const;
    const Tally& TallyOf(Team team) const;
    Tally& TallyOf(Team team);
    int CountOrders(Team team, OrderQuality quality) const;
    void Discard(Order* order, Team listedFor);
    FP PayPoolShare(Player* player, const Order& order);

    void CollectStageSources();
    /// Fill mUsefulFoods and mUselessFoods.
    void GetAllCurrFoods(const Order& drawn);
    void GetUselessFoods();
    bool TryRandomFoodArray(std::span<int> foods, Team team);
    const RES::PB_BMSlotMachineWeight* DrawWeightRow(Team team) const;

    FP mGoldPool;
    std::array<Tally, TeamSlots> mTallies;
    std::vector<int> mStageSources; ///< the raw food of each element of the normal dishes; a food can repeat
    std::vector<int> mUsefulFoods;  ///< during a spin: the raw foods that the orders need
    std::vector<int> mUselessFoods; ///< during a spin: the other stage sources
    std::vector<const RES::PB_BMSlotMachineWeight*> mWeightRows;
};

} // namespace brigade

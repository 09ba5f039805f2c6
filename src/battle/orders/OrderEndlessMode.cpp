/*
 * Treats the book as one shared pool: lookups and dish matching ignore the team and table and take
 * the first hit among all orders. A serve computes its gain once, shows and records it, then
 * refills for team A and removes the order last. A time-out goes through the base handling and is
 * then charged.
 */
#include "battle/orders/OrderEndlessMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/Food.h"
#include "battle/orders/Order.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/DataFormula.h"

namespace brigade
{

void OrderEndlessMode::Init(int battleId)
{
    OrderBaseMode::Init(battleId);
    EvolutionManager::LogTrack(TraceId::EndlessBookInit, battleId);
}

void OrderEndlessMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::EndlessBookClear);
    OrderBaseMode::Clear();
    EvolutionManager::LogTrack(TraceId::EndlessBookCleared, BattleId());
}

Order* OrderEndlessMode::GetOrder(int orderId, Team /*team*/) const
{
    return FindById(mAllOrders, orderId);
}

Order* OrderEndlessMode::GetFirstOrder(const StationCustomer* /*station*/) const
{
    return mAllOrders.empty() ? nullptr : mAllOrders.front();
}

Order* OrderEndlessMode::CheckFood(const Food* food, Team /*team*/) const
{
    return food ? FirstMatch(mAllOrders, food->ElementIds()) : nullptr;
}

void OrderEndlessMode::FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate)
{
    const OrderGain gain = order->GetGain(player, hasPlate);
    ShowPoints(player, table, gain.value, gain.tips);
    AddScore(Team::TeamA, player, gain.Total());
    AnnounceTips(player, gain.tips);
    RecordScoreTime(player, gain.Total());
    GameInfoRecorder::Instance()->RecordPlayerFinishOrder(player, order, gain.tips, gain.Total(), food);
    AnnounceServe(player, table, order, gain.Total());
    AnnounceServeToConditions(player, order);

    // A book that is nearly empty gets two orders: this one and that of the common refill.
    if (std::ssize(mAllOrders) < Data()->FormulaMinNum() && !IsStopOrder())
        RefreshTeamOrder(Team::TeamA);
    RefillAndRemove(Team::TeamA, player, order);
}

void OrderEndlessMode::OnOrderTimeOut(Order* order)
{
    OrderBaseMode::OnOrderTimeOut(order);
    EvolutionManager::LogTrack(TraceId::EndlessBookTimeOut, BattleId(), order->OrderId(), order->GetTeam());
    ChargeTimeOut(order);
}

} // namespace brigade

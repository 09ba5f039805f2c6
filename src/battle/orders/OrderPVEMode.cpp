/*
 * Keeps two sets of orders side by side: those of the teams, held by the base book, and one for
 * each lucky cat in mCatOrders. A team's serve scores and refills the list, and its time-out is
 * charged. A cat's order is only taken out, by a serve or by the time-out event, and its map entry
 * stays behind as null until the next order. Both kinds run on the same Update and stand still
 * together while generation is paused.
 */
#include "battle/orders/OrderPVEMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationLuckyCat.h"
#include "battle/orders/Order.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>
#include <utility>

namespace brigade
{

void OrderPVEMode::Init(int battleId)
{
    OrderBaseMode::Init(battleId);
    if (GameRoom::Instance()->HasPVEStory)
        StopPrepareOrder();
    // The event may carry any order, so the handler sorts out those that belong to no cat. The
    // subscription is kept so that Clear can cancel it.
    mTimeOuts = LogicEventManager.Subscribe(EventToLogic::EVT_ORDER_TIME_OUT_LOGIC,
                                            Listen<&OrderPVEMode::LuckyCatOrderTimeOut>(this));
}

void OrderPVEMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::PveBookClear);
    mCatOrders.clear();
    mTimeOuts.Cancel();
    OrderBaseMode::Clear();
}

void OrderPVEMode::Update(FP deltaTime)
{
    // A pause stops the clocks too, not just the making of new orders.
    if (!IsPrepareOrder())
        return;
    OrderBaseMode::Update(deltaTime);
    // The index and the freshly read size hold up even if an order's update adds to the map.
    for (size_t i = 0; i < mCatOrders.size(); ++i)
        if (Order* const order = mCatOrders.At(i).second)
            order->Update(deltaTime);
}

Order* OrderPVEMode::GetOrder(int orderId, Team /*team*/) const
{
    if (Order* const order = FindById(mAllOrders, orderId))
        return order;
    // The team is ignored, so an id missing among the teams' orders is then looked for among the
    // cats.
    for (const auto& [cat, order] : mCatOrders)
        if (order && order->OrderId() == orderId)
            return order;
    return nullptr;
}

Order* OrderPVEMode::GetFirstOrder(const StationCustomer* /*station*/) const
{
    return mAllOrders.empty() ? nullptr : mAllOrders.front();
}

void OrderPVEMode::FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate)
{
    // The gain is worked out once and used throughout. The score goes to the chef's team, the
    // refill to the order's team. RefillAndRemove comes last because the steps before it still
    // read the order.
    const OrderGain gain = order->GetGain(player, hasPlate);
    ShowPoints(player, table, gain.value, gain.tips);
    AddScore(player->GetTeam(), player, gain.Total());
    AnnounceServe(player, table, order, gain.Total());
    AnnounceTips(player, gain.tips);
    RecordScoreTime(player, gain.Total());
    GameInfoRecorder::Instance()->RecordPlayerFinishOrder(player, order, gain.tips, gain.Total(), food);
    AnnounceServeToConditions(player, order);
    RefillAndRemove(order->GetTeam(), player, order);
}

void OrderPVEMode::OnOrderTimeOut(Order* order)
{
    OrderBaseMode::OnOrderTimeOut(order);
    EvolutionManager::LogTrack(TraceId::PveBookTimeOut, BattleId(), order->OrderId(), order->GetTeam());
    ChargeTimeOut(order);
}

// Lucky cats

Order* OrderPVEMode::GenerateLuckyCatOrder(const RES::PB_Formula* formula, const Station* station)
{
    if (!formula)
        return nullptr;

    Order* const order = AllocateOrder();
    order->ResetLuckyCat(*formula, Team::NoTeam, NextOrderId());
    mCatOrders[station->GetGuid()] = order;
    return order;
}

Order* OrderPVEMode::GetLuckCatOrder(int stationGuid) const
{
    Order* const* const order = mCatOrders.Find(stationGuid);
    // An unknown cat and a cat between two orders both give null.
    return order ? *order : nullptr;
}

void OrderPVEMode::GetLuckCatOrders(std::vector<Order*>& orders) const
{
    orders.clear();
    for (const auto& [cat, order] : mCatOrders)
        if (order)
            orders.push_back(order);
}

bool OrderPVEMode::HasOrder(int guid, std::span<const int> elementIds) const
{
    const Order* const order = GetLuckCatOrder(guid);
    return order && order->Matches(elementIds);
}

Order* OrderPVEMode::CheckLuckCatFood(int cat, const Food* food) const
{
    return food && HasOrder(cat, food->ElementIds()) ? GetLuckCatOrder(cat) : nullptr;
}

void OrderPVEMode::FinishLuckyCatOrder(int guid)
{
    // The entry is emptied before the order goes back to the pool, so a second call for the same
    // cat does nothing.
    if (Order** const order = mCatOrders.Find(guid); order && *order)
        PoolOrder(std::exchange(*order, nullptr));
}

void OrderPVEMode::LuckyCatOrderTimeOut(Order* order)
{
    const auto entry = std::ranges::find(mCatOrders, order, &std::pair<int, Order*>::second);
    if (entry == mCatOrders.end())
        return;

    // The guid is copied and the entry emptied before anyone is told. A new order that the cat
    // gets during the calls below is therefore not overwritten.
    const int guid = entry->first;
    entry->second = nullptr;
    DispatchEvent(EventToView::EVT_LUCKY_CAT_ORDER_TIMEOUT);
    if (auto* const cat = MoveableManager::Instance()->Get<StationLuckyCat>(guid))
        cat->OrderTimeOut();
}

} // namespace brigade

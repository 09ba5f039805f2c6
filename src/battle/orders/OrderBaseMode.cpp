/*
 * Keeps a book of open orders for each team: timers bring in new orders, food is matched against
 * them, and serves or deletions take them out. An open order sits both in its team's list and in
 * the list of all orders, while a separate list owns it from allocation until it is pooled, so a
 * removed one can still be read. Init opens the teams of the chefs present, but Update does
 * nothing until order preparation is switched on. RefillAndRemove closes a serve, after the
 * announcements that need the order in its list.
 */
#include "battle/orders/OrderBaseMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/StepListener.h"
#include "battle/entities/BattlePool.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderUtil.h"
#include "battle/properties/PropertyDataFactory.h"
#include "battle/stages/AbstractStageMode.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/BattleTables.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "fixedpoint/FPMath.h"

#include <algorithm>
#include <utility>

#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

/// No timed order follows a serve sooner than this, in milliseconds.
constexpr FP PauseAfterServe = 1000;

int StageTime()
{
    return LogicStageManager::Instance()->RaceMode()->ElapsedTime();
}

} // namespace

// The chefs have to be registered beforehand, since their teams, each taken once, are the ones
// that get timed orders. A team without a slot is left out.
void OrderBaseMode::Init(int battleId)
{
    mLife = {};
    mLife.battleId = battleId;
    mLife.data = BattleTables::GetDataFormula(battleId, mFightMode);
    ResetInfo();

    mTeams.clear();
    for (const Player* chef : MoveableManager::Instance()->GetAllPlayers())
        if (std::ranges::find(mTeams, chef->GetTeam()) == mTeams.end() && OpenTeam(chef->GetTeam()))
            mTeams.push_back(chef->GetTeam());

    EvolutionManager::LogTrack(TraceId::OrderBookInit, battleId);
    EventManager.AddEventListener(EventToLogic::EVT_ORDER_TIME_OUT, ListenInStep<&OrderBaseMode::OnOrderTimeOut>(this));
}

// Orders still listed go first, then those already removed, which only the owning list still
// knows. PoolOrder takes each out of that list, which ends the loop. The detached property data
// goes back last, since both steps may add to it.
void OrderBaseMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::OrderBookClear);
    ResetInfo();
    while (!mOwned.empty())
        PoolOrder(mOwned.back());
    for (PropertyData* data : mOrphanedData)
        PropertyDataFactory::Put(data);
    mOrphanedData.clear();
    mTeams.clear();

    EvolutionManager::LogTrack(TraceId::OrderBookCleared, mLife.battleId);
    EventManager.RemoveListener(EventToLogic::EVT_ORDER_TIME_OUT, ListenInStep<&OrderBaseMode::OnOrderTimeOut>(this));
    mLife.data = nullptr;
}

void OrderBaseMode::ResetInfo()
{
    mLife.nextOrderId = 1;
    mLife.isPrepareOrder = false;
    mLife.isFirstOrder = true;
    for (Order* order : mAllOrders)
        PoolOrder(order);
    mAllOrders.clear();

    for (TeamOrders& team : mTeamOrders)
    {
        team.orders.clear();
        team = {.orders = std::move(team.orders)};
    }
}

void OrderBaseMode::Update(FP deltaTime)
{
    if (!mLife.isPrepareOrder)
        return;
    // New orders come first, so one generated in this step also gets its first update in it.
    PrepareOrder(deltaTime);
    UpdateOrders(deltaTime);
}

// Walking from the back means that removing the current order shifts only those already updated.
// Take five orders and i at 4: if that update leaves two in the list, 3 and 2 are skipped, and 1
// and 0 still run.
void OrderBaseMode::UpdateOrders(FP deltaTime)
{
    // A time-out may take its own order out of the list, and its listeners others.
    for (size_t i = mAllOrders.size(); i-- > 0;)
        if (i < mAllOrders.size())
            mAllOrders[i]->Update(deltaTime);
}

// Storage

const OrderBaseMode::TeamOrders* OrderBaseMode::FindTeam(Team team) const
{
    const auto slot = static_cast<size_t>(team);
    return slot < TeamSlots && mTeamOrders[slot].isOpen ? &mTeamOrders[slot] : nullptr;
}

OrderBaseMode::TeamOrders* OrderBaseMode::FindTeam(Team team)
{
    return const_cast<TeamOrders*>(std::as_const(*this).FindTeam(team));
}

// Opening twice changes nothing, and a value outside the slots gives null. A team opened later
// than Init can hold orders but gets no timed ones, as PrepareOrder walks only mTeams.
OrderBaseMode::TeamOrders* OrderBaseMode::OpenTeam(Team team)
{
    if (const auto slot = static_cast<size_t>(team); slot < TeamSlots)
        mTeamOrders[slot].isOpen = true;
    return FindTeam(team);
}

Order* OrderBaseMode::AllocateOrder()
{
    return mOwned.emplace_back(BattlePool::Get<Order>());
}

// The caller has to clear the order out of the open lists, which are not touched here.
void OrderBaseMode::PoolOrder(Order* order)
{
    std::erase(mOwned, order);

    // The properties of an order that was never destroyed stay registered, so buffs on all orders still reach them.
    if (PropertyData* const data = order->DetachData())
        mOrphanedData.push_back(data);
    BattlePool::Put(order);
}

// Generation

void OrderBaseMode::PrepareOrder(FP deltaTime)
{
    if (mLife.isStopOrder)
        return;

    // Asked once for all teams, so that each due team gets the whole opening number. The first
    // step that gets here uses it up, and later steps ask for one.
    const int wanted = GetGenOrderNum();
    for (const Team team : mTeams)
    {
        TeamOrders* const book = FindTeam(team);
        if (!book)
            continue;

        // The timer of a full list runs on below zero, so that a free place is filled at once.
        book->timer -= deltaTime;
        if (book->timer > 0)
            continue;
        // With a maximum of 5, three open orders and 4 wanted, at most 2 are generated. A full
        // list gives 0 or less and the loop does not run.
        const int room = Data()->FormulaMaxNum() - static_cast<int>(book->orders.size());
        for (int count = std::min({wanted, room, MaxOrdersAtOnce}); count > 0; --count)
            RefreshTeamOrder(team);
    }
}

int OrderBaseMode::GetGenOrderNum()
{
    return std::exchange(mLife.isFirstOrder, false) ? Data()->FormulaFirstNum() : 1;
}

void OrderBaseMode::RefreshTeamOrder(Team team)
{
    TeamOrders* const book = FindTeam(team);
    if (!book)
        return;

    // The index starts at 1 and counts only orders that were really made, so a failed one is tried
    // again instead of skipped.
    const int next = book->generated + 1;
    const RES::SingleOrderConfig* const entry = NextTeamFormula(next, team);
    if (!entry || !DataManager::Instance()->Has<RES::PB_Formula>(entry->order_id()))
    {
        // The team stays due, and comes here again in the next step.
        if (std::exchange(book->faulty, next) != next)
            Debugger::LogError("[RefreshTeamOrder] nextIndex = {0}  team= {1} GenerateNextFormula Error!!!!", next,
                               static_cast<int>(team));
        return;
    }

    Order* const order = GenerateOrder(FormulaOf(entry), team, nullptr, false);
    if (!order)
        return;
    order->NotifyUiOrder();
    ++book->generated;
    // The count has already gone up, so the wait after the first order is worked out with 1. The
    // old timer is replaced, including what it ran below zero.
    book->timer = CalcuNextOrderTime(team);
}

void OrderBaseMode::TeamGenMinOrder(Team team)
{
    const TeamOrders* const book = FindTeam(team);
    if (!mLife.isStopOrder && book && std::ssize(book->orders) < Data()->FormulaMinNum())
        RefreshTeamOrder(team);
}

const RES::SingleOrderConfig* OrderBaseMode::NextTeamFormula(int nextIdx, Team team)
{
    return GenerateNextFormula(nextIdx, team);
}

const RES::SingleOrderConfig* OrderBaseMode::GenerateNextFormula(int nextIdx, Team team)
{
    return OrderUtil::RanFormula(ElementData::GetOrders(Data()->PBOrder().order_group(), nextIdx), team);
}

const RES::PB_Formula* OrderBaseMode::FormulaOf(const RES::SingleOrderConfig* entry)
{
    return entry ? DataManager::Instance()->Get<RES::PB_Formula>(entry->order_id()) : nullptr;
}

Order* OrderBaseMode::GenerateOrder(const RES::PB_Formula* formula, Team team, StationCustomer* /*station*/,
                                    bool /*isFinal*/)
{
    TeamOrders* const book = formula ? OpenTeam(team) : nullptr;
    if (!book)
        return nullptr;

    Order* const order = AllocateOrder();
    order->Reset(*formula, team, NextOrderId(), false);
    book->orders.push_back(order);
    mAllOrders.push_back(order);
    return order;
}

FP OrderBaseMode::CalcuNextOrderTime(Team team) const
{
    const TeamOrders* const book = FindTeam(team);
    const int count = book ? book->generated : static_cast<int>(mAllOrders.size());
    const FP decay = FPMath::Exp(-(count * Data()->RefParam2()));
    return (Data()->RefParam1() * decay + Data()->RefParam3()) * 1000;
}

// Queries

std::span<Order* const> OrderBaseMode::GetOrders(Team team) const
{
    const TeamOrders* const book = FindTeam(team);
    return book ? std::span<Order* const>(book->orders) : std::span<Order* const>();
}

Order* OrderBaseMode::GetOrder(int orderId, Team team) const
{
    return FindById(OrderBaseMode::GetOrders(team), orderId);
}

Order* OrderBaseMode::GetFirstOrder(const StationCustomer* station) const
{
    const auto orders = OrderBaseMode::GetOrders(station->GetTeam());
    return orders.empty() ? nullptr : orders.front();
}

bool OrderBaseMode::HasOrder(Team team, std::span<int> elementIds) const
{
    return std::ranges::any_of(OrderBaseMode::GetOrders(team),
                               [&](const Order* order) { return order->IsElementsEqual(elementIds); });
}

bool OrderBaseMode::HasOrder(int /*guid*/, std::span<const int> /*elementIds*/) const
{
    return false;
}

Order* OrderBaseMode::CheckFood(const Food* food, Team team) const
{
    return food ? CheckFoodIds(food->ElementIds(), team) : nullptr;
}

Order* OrderBaseMode::CheckFoodIds(std::span<const int> foodMaterialIds, Team team) const
{
    // Of two orders for the same dish, the one added earlier is found, as new ones go to the back.
    return FirstMatch(OrderBaseMode::GetOrders(team), foodMaterialIds);
}

Order* OrderBaseMode::CheckLuckCatFood(int /*cat*/, const Food* /*food*/) const
{
    return nullptr;
}

Order* OrderBaseMode::FirstMatch(std::span<Order* const> orders, std::span<const int> elementIds)
{
    const auto found = std::ranges::find_if(orders, [&](const Order* order) { return order->Matches(elementIds); });
    return found == orders.end() ? nullptr : *found;
}

Order* OrderBaseMode::FindById(std::span<Order* const> orders, int orderId)
{
    const auto found = std::ranges::find(orders, orderId, &Order::OrderId);
    return found == orders.end() ? nullptr : *found;
}

// Removal

bool OrderBaseMode::Unlist(Order* order)
{
    // Being in the team's list decides: a second removal of the same order returns false, so
    // RemoveOrder does not destroy it twice. The owning list keeps it for readers.
    TeamOrders* const book = FindTeam(order->GetTeam());
    if (!book || std::erase(book->orders, order) == 0)
        return false;
    std::erase(mAllOrders, order);
    return true;
}

bool OrderBaseMode::RemoveOrder(Order* order, bool finish)
{
    if (!Unlist(order))
        return false;
    order->Remove(finish);
    return true;
}

void OrderBaseMode::DeleteOrder(Order* order)
{
    // The view gets an order that is already destroyed: its formula and id can be read, its
    // property data is null.
    if (RemoveOrder(order, false))
        DispatchEvent(EventToView::EVT_REMOVE_UI_ORDER, order);
}

void OrderBaseMode::DeleteTeamOrder(Team team)
{
    const TeamOrders* const book = FindTeam(team);
    for (size_t i = book ? book->orders.size() : 0; i-- > 0;)
        if (i < book->orders.size())
            DeleteOrder(book->orders[i]);
}

void OrderBaseMode::OnOrderTimeOut(Order* order)
{
    // This version only logs: the order stays listed with its clock restarted, and no score is
    // taken here.
    EvolutionManager::LogTrack(TraceId::OrderBookTimeOut, mLife.battleId, order->OrderId(), order->GetTeam());
}

// Steps of a serve and a time-out

void OrderBaseMode::ShowPoints(Player* player, StationCustomer* table, FP value, FP tips)
{
    DispatchEvent(EventToView::EVT_ADD_POINT, table->GetGuid(), value.AsInt(), tips.AsInt(), player->GetTeam(),
                  table->GetTeam());
}

void OrderBaseMode::AddScore(Team team, Player* player, FP score)
{
    TeamManager::Instance()->AddScore(team, score.AsInt(), player->PlayerId());
}

void OrderBaseMode::AnnounceServe(Player* player, StationCustomer* table, Order* order, FP score)
{
    EventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER, order, table, score.AsInt(), player);
}

void OrderBaseMode::AnnounceTips(Player* player, FP tips)
{
    LogicEventManager.DispatchEvent(EventToLogic::EVT_CHANGE_SCORE_TIP, tips.AsInt(), player->GetTeam());
}

void OrderBaseMode::AnnounceServeToConditions(Player* player, const Order* order) const
{
    AnnounceServeToConditions(player, order, OrderBaseMode::GetOrders(player->GetTeam()));
}

void OrderBaseMode::AnnounceServeToConditions(Player* player, const Order* order, std::span<Order* const> openOrders)
{
    // Has to run before the order leaves the list: the second value tells whether the front order
    // was the one served, and if it was the only one and already gone, nothing would be sent.
    if (!openOrders.empty())
        LogicEventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER_LOGIC, player->GetTeam(),
                                        openOrders.front() == order, StageTime(), order->Formula()->id_key());
}

void OrderBaseMode::RecordScoreTime(Player* player, FP score)
{
    GameInfoRecorder::Instance()->RecordWinScoreTime(player->PlayerId(), StageTime() / 1000, score.AsInt());
}

void OrderBaseMode::RefillAndRemove(Team refilled, Player* player, Order* order)
{
    // The served order still counts towards the minimum.
    TeamGenMinOrder(refilled);
    // A timer of 300 is raised to 1000, one of 4000 stays. This follows the refill, which may have
    // set the timer itself.
    if (TeamOrders* const book = FindTeam(player->GetTeam()))
        book->timer = std::max(book->timer, PauseAfterServe);
    RemoveOrder(order, true);
}

void OrderBaseMode::ChargeTimeOut(Order* order)
{
    // The amount comes from the formula and not from the property data, so it can still be charged
    // when the order is already destroyed.
    const int penalty = order->Formula()->order_time_out_sub_score();
    TeamManager::Instance()->ReduceScore(order->GetTeam(), penalty);
    DispatchEvent(EventToView::EVT_RESORT_ORDER);
    DispatchEvent(EventToView::EVT_SHOW_ORDER_TIME_OUT_REDUCE_SCORE, order, penalty);
}

} // namespace brigade

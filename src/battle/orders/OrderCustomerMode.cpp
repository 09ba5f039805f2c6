/*
 * Draws, matches and retires orders per customer table, where the base book works per team.
 * RefreshOrder picks a dish the table has not yet shown and GenerateOrder files it; a serve goes
 * through FinishOrder, which may draw a replacement and then calls RemoveOrder. The final orders
 * by table, the table list and the base's list of all orders are the source data, and RebuildLists
 * derives from them the two lists that queries read. Code that changes the source orders must
 * rebuild before it queries or notifies, and spans handed out earlier end with that rebuild.
 */
#include "battle/orders/OrderCustomerMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderUtil.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/DataFormula.h"
#include "core/Debugger.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>

#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{

void OrderCustomerMode::Init(int battleId)
{
    OrderBaseMode::Init(battleId);
    EvolutionManager::LogTrack(TraceId::CustomerBookInit, battleId);
    const auto tables = MoveableManager::Instance()->GetAllContainers(ContainerType::CustomerTable);
    // PrepareFirstOrder skips tables that have a team, so without a neutral one the opening yields
    // no orders at all.
    if (std::ranges::find(tables, Team::NoTeam, [](const auto* table) { return table->GetTeam(); }) == tables.end())
        Debugger::LogError("Nobody orders in the customer race {0}: no customer table is of no team", battleId);
}

void OrderCustomerMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::CustomerBookClear);
    OrderBaseMode::Clear();
    EvolutionManager::LogTrack(TraceId::CustomerBookCleared, BattleId());
    ResetData();
}

void OrderCustomerMode::PrepareNextRound()
{
    // The orders are destroyed while the book still lists them, because ResetInfo empties that
    // list.
    for (Order* order : mAllOrders)
        order->OnDestroy();
    ResetInfo();
    ResetData();
    DispatchEvent(EventToView::EVT_REMOVE_ALL_UI_ORDER);
}

void OrderCustomerMode::ResetData()
{
    mTables.clear();
    mFinalOrders.clear();
    mServedCounts.clear();
    mShown.clear();
    // With no tables and no final orders left, both derived lists come out empty, so queries
    // between rounds find nothing.
    RebuildLists();
}

void OrderCustomerMode::Update(FP deltaTime)
{
    if (!IsPrepareOrder())
        return;
    // While generation is paused the opening reports false and is tried again on the next step.
    // After it there is no countdown here: further orders come from FinishOrder.
    if (IsFirstOrder() && PrepareFirstOrder())
        EndFirstOrder();
    UpdateOrders(deltaTime);
}

const DataCustomerRace& OrderCustomerMode::Rules() const
{
    // The cast is unchecked and the pointer is dereferenced, so this needs a book whose data is
    // already set and is the customer race's row.
    return static_cast<const DataCustomerRace&>(*Data());
}

// Generation

bool OrderCustomerMode::PrepareFirstOrder()
{
    if (IsStopOrder())
        return false;

    // By index: listeners of the new orders may register objects.
    const auto tables = [] { return MoveableManager::Instance()->GetAllContainers(ContainerType::CustomerTable); };
    for (size_t i = 0; i < tables().size(); ++i)
    {
        if (tables()[i]->GetTeam() != Team::NoTeam)
            continue;
        const int guid = tables()[i]->GetGuid();
        RefreshOrder(guid, true);
        // If all dishes appear at once and the maximum is 3, a table opens with its final order
        // and three normal ones; otherwise with the final and one normal. A count of zero or less
        // adds no normal order.
        for (int count = std::min(GetGenOrderNum(), MaxOrdersAtOnce); count > 0; --count)
            RefreshOrder(guid, false);
    }
    return true;
}

int OrderCustomerMode::GetGenOrderNum()
{
    return Rules().AllAppear() ? Rules().FormulaMaxNum() : 1;
}

void OrderCustomerMode::RefreshOrder(int stationGuid, bool isFinal)
{
    auto* const table = MoveableManager::Instance()->Get<StationCustomer>(stationGuid);
    if (!table)
    {
        Debugger::LogError("Generate Order Error: plateStationController NULL");
        return;
    }

    OpenTable(stationGuid);
    // The position is the number of normal orders now held, so 0 for a fresh table. During a serve
    // the outgoing order is still counted, as it is removed afterwards.
    const int position = static_cast<int>(GetNormalOrders(stationGuid).size());
    GenerateOrder(FormulaOf(GenNextFormula(stationGuid, position, isFinal)), Team::NoTeam, table, isFinal);
}

const RES::SingleOrderConfig* OrderCustomerMode::GenNextFormula(int stationGuid, int nextIdx, bool isFinal)
{
    const RES::PB_Order& rules = Rules().PBOrder();
    mCandidates.clear();
    if (isFinal)
    {
        // Final dishes come from a group of their own, and the position plays no part in the draw.
        for (const RES::SingleOrderConfig& entry : rules.spec_order_group().single_order_config_array())
            mCandidates.push_back(&entry);
    }
    else
    {
        const auto entries = ElementData::GetOrders(rules.order_group(), nextIdx);
        mCandidates.assign(entries.begin(), entries.end());
    }

    // Repeats are barred per table, so two tables may show the same dish. If table 7 has shown 101
    // and 102, a group of 101, 102 and 103 leaves just 103 for it, while table 9 may still draw
    // all three.
    std::erase_if(mCandidates, [&](const RES::SingleOrderConfig* entry)
                  { return std::ranges::find(mShown, std::pair(stationGuid, entry->order_id())) != mShown.end(); });
    if (mCandidates.empty())
    {
        Debugger::LogError("Table:CustomerRace Config Error; Not Found Different Formula");
        Debugger::LogError("The stage's row of `order` needs {0}",
                           isFinal ? "a spec_order_group_id"
                                   : "more other dishes in its order_group_id, or a lower max_order_count");
        return nullptr;
    }
    return OrderUtil::RanFormula(mCandidates, Team::NoTeam);
}

Order* OrderCustomerMode::GenerateOrder(const RES::PB_Formula* formula, Team /*team*/, StationCustomer* station,
                                        bool isFinal)
{
    if (!formula || !station)
        return nullptr;

    // Any order that gets this far ends the opening phase, so one generated ahead of the first
    // Update keeps the opening batch from being dealt.
    EndFirstOrder();
    const int guid = station->GetGuid();
    Order* const order = AllocateOrder();
    order->Reset(*formula, Team::NoTeam, NextOrderId(), station, isFinal);
    if (isFinal)
    {
        mFinalOrders[guid] = order;
        Debugger::Log(formula->element_ids_string());
    }
    else
        OpenTable(guid);

    // The entry outlives the order: serving does not erase it, and a dish becomes available to the
    // table again when ResetData clears the list.
    mShown.emplace_back(guid, formula->id_key());
    mAllOrders.push_back(order);
    // The lists must hold the new order before the notification, so that a listener that queries
    // the book finds it.
    RebuildLists();
    order->NotifyUiOrder();
    return order;
}

void OrderCustomerMode::OpenTable(int guid)
{
    if (std::ranges::find(mTables, guid) == mTables.end())
        mTables.push_back(guid);
}

void OrderCustomerMode::RebuildLists()
{
    // Final orders come first and each table's normal ones stand together, which GetNormalOrders
    // relies on. Orders made as F7, A7, F9, B9, C7 (the digit being the table) are listed as F7,
    // F9, A7, C7, B9.
    mListed.clear();
    for (const auto& [guid, order] : mFinalOrders)
        mListed.push_back(order);
    for (const int guid : mTables)
        for (Order* order : mAllOrders)
            if (!order->Special() && order->TableGuid() == guid)
                mListed.push_back(order);

    // This pass reads the finished list through GetNormalOrders, so it must come second. In the
    // example A7, C7 and B9 are displayed; once B9 is served, F9 appears too.
    mDisplayed.clear();
    for (Order* order : mListed)
        if (!order->Special() || GetNormalOrders(order->TableGuid()).empty())
            mDisplayed.push_back(order);
}

// Queries

Order* OrderCustomerMode::GetFinalOrder(int guid) const
{
    Order* const* const order = mFinalOrders.Find(guid);
    return order ? *order : nullptr;
}

// The offset is right only while the list agrees with the map of final orders. A table without
// normal orders gives an empty span.
std::span<Order* const> OrderCustomerMode::GetNormalOrders(int guid) const
{
    // They stand together in the list.
    const auto normals = std::span(mListed).subspan(mFinalOrders.size());
    const auto isOfTable = [guid](const Order* order) { return order->TableGuid() == guid; };
    const auto first = std::ranges::find_if(normals, isOfTable);
    return {first, std::find_if_not(first, normals.end(), isOfTable)};
}

int OrderCustomerMode::ServedCount(int guid) const
{
    const int* const count = mServedCounts.Find(guid);
    return count ? *count : 0;
}

bool OrderCustomerMode::isNormalOrderinished(int guid) const
{
    return ServedCount(guid) == Rules().FormulaMaxNum();
}

Order* OrderCustomerMode::CheckOrders(int guid, std::span<Order* const> normalOrders,
                                      std::span<const int> foodMaterialIds) const
{
    // A failed match ends here as null, so a dish that fits the final order is refused while a
    // normal one remains.
    if (!normalOrders.empty())
        return FirstMatch(normalOrders, foodMaterialIds);
    Order* const order = GetFinalOrder(guid);
    return order && order->Matches(foodMaterialIds) ? order : nullptr;
}

Order* OrderCustomerMode::CheckFood(const Food* food, Team /*team*/) const
{
    if (!food)
        return nullptr;
    // Tables are tried in the order they were opened, so when two of them want the dish, the
    // earlier one gets it.
    for (const int guid : mTables)
        if (Order* const order = CheckOrders(guid, GetNormalOrders(guid), food->ElementIds()))
            return order;
    return nullptr;
}

Order* OrderCustomerMode::CheckFoodByStation(const StationCustomer* station, const Food* food) const
{
    if (!food || std::ranges::find(mTables, station->GetGuid()) == mTables.end())
        return nullptr;
    return CheckOrders(station->GetGuid(), GetNormalOrders(station->GetGuid()), food->ElementIds());
}

// Serving

void OrderCustomerMode::FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool /*hasPlate*/)
{
    const int guid = table->GetGuid();
    GameInfoRecorder::Instance()->RecordPlayerFinishOrder(player, order, 0, 0, food);
    AnnounceServe(player, table, order, 0);
    AnnounceServeToConditions(player, order, mDisplayed);

    if (order->Special())
    {
        AddScore(player->GetTeam(), player, 1);
        EventManager.DispatchEvent(EventToLogic::EVT_FINISH_SPECIAL_ORDER, player->GetTeam(), order,
                                   player->PlayerId());
    }
    else
    {
        CheckFinalOrderRefresh(order, player, table);
        // The order being served still counts as held. With a maximum of 3 and one order at a
        // time, the sums at successive serves are 0+1, 1+1 and 2+1, so the first two serves draw a
        // replacement and the third does not.
        if (ServedCount(guid) + std::ssize(GetNormalOrders(guid)) < Rules().FormulaMaxNum())
            RefreshOrder(guid, false);
    }
    // Removal comes after the refill, so the final order does not go on display in between while a
    // replacement is there.
    RemoveOrder(table, order, true);
}

void OrderCustomerMode::CheckFinalOrderRefresh(const Order* order, Player* player, const StationCustomer* station)
{
    if (Order* const finalOrder = GetFinalOrder(station->GetGuid()))
        finalOrder->FinalOrderRefresh(order, player);
}

void OrderCustomerMode::FinishSpeOrder(Team team)
{
    auto* const chef = As<Player>(MoveableManager::Instance()->GetFirstContainer(ContainerType::Player, team));
    Order* const order = mFinalOrders.empty() ? nullptr : mFinalOrders.At(0).second;
    // No dish is matched and the display is not consulted, so this can serve a final order whose
    // table still has normal ones.
    if (chef && order && order->PlateStationController())
        FinishOrder(chef, order->PlateStationController(), order, nullptr, true);
}

bool OrderCustomerMode::RemoveOrder(const StationCustomer* station, Order* order, bool isFinish)
{
    const int guid = station->GetGuid();
    // Both lookups depend on the current list, so they are made before the map or the book
    // changes.
    const auto normals = GetNormalOrders(guid);
    if (order == GetFinalOrder(guid))
        mFinalOrders.Remove(guid);
    else if (std::ranges::find(normals, order) != normals.end())
        ++mServedCounts[guid];
    else
        return false;

    std::erase(mAllOrders, order);
    RebuildLists();
    // By now no list of the book holds the order, so whatever reacts to its removal sees the book
    // without it.
    order->Remove(isFinish);
    return true;
}

} // namespace brigade

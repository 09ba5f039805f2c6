/*
 * Routes the battle's order calls to the one book that Init opened for the stage's fight mode.
 * General calls go to mMode when there is a book and otherwise answer with null, false or an empty
 * span. Calls that belong to one mode go through CustomerMode, SlotMachineMode or PveMode, which
 * hand out the book under its own type only when the fight mode fits. The computer chefs'
 * questions go to mHelper, which is bound to the same book, so Init and Clear have to change mMode
 * and mHelper together.
 */
#include "battle/orders/OrderManager.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/OrderCustomerMode.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/orders/OrderSlotMachineMode.h"
#include "battle/stages/FightModeParts.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include <set>
#include <stdexcept>

#include "battleinfo.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

/// The key of a stage's order rules.
int OrderRulesKey(int stageId, const FightModeParts& parts)
{
    // Only a mode with difficulties looks its stage up, and RulesKey then picks the key by the
    // room's hard setting. In the other modes, or when the stage has no row, the stage id itself
    // is the key.
    const auto* stage = parts.hasDifficulties ? DataManager::Instance()->Get<RES::PB_BattleInfo>(stageId) : nullptr;
    return stage ? parts.RulesKey(*stage, GameRoom::Instance()->IsHard()) : stageId;
}

/// Names the dishes that would run out in every step.
void CheckDeadlines(const DataFormula& rules)
{
    // A set, so that a dish visited more than once is logged once.
    std::set<int> dishes;
    rules.VisitAllOrderIds(
        [&](int dish)
        {
            dishes.insert(dish);
            return false;
        });
    DataManager& tables = *DataManager::Instance();
    // Ids without a formula row are passed over. The check only warns: Init goes on and opens the
    // book.
    for (const int dish : dishes)
        if (tables.Has<RES::PB_Formula>(dish) && tables.Get<RES::PB_Formula>(dish)->order_count_down_time() <= 0)
            Debugger::LogError("Dish {0} runs out in every step: its formula has no order_count_down_time", dish);
}

} // namespace

// The mode is looked up before the old book is touched, so an unknown one throws and leaves the
// current book as it was. Missing rules are noticed only after Clear, so that failure leaves the
// manager without a book.
bool OrderManager::Init(int id, FightMode fightMode)
{
    const FightModeParts* const parts = FightModeParts::Find(fightMode);
    if (!parts)
        throw std::out_of_range("fightMode");
    // Closes a book that is still open, so that the helper lets go of it before another one takes
    // its place.
    if (mMode)
        Clear();

    // The key may differ from id in a mode with difficulties. The rules are looked up and the book
    // is opened with the same key, so the two can't drift apart.
    const int key = OrderRulesKey(id, *parts);
    const DataFormula* const rules = parts->rules(key);
    if (!rules)
    {
        Debugger::LogError("Stage {0} has no order rules for fight mode {1}", key, static_cast<int>(fightMode));
        return false;
    }
    // In the customer race, the orders' clocks stand still.
    if (fightMode != FightMode::CustomerRace)
        CheckDeadlines(*rules);

    // The order matters: the helper is bound to the book by reference and gets it only once the
    // book is set up for this stage.
    mMode = parts->orderBook();
    EvolutionManager::LogTrack(TraceId::OrderManagerInit, key, fightMode);
    mMode->Init(key);
    mHelper.Init(*mMode);
    return true;
}

// May be called twice in a row: without a book only the trace line is written.
void OrderManager::Clear()
{
    EvolutionManager::LogTrack(TraceId::OrderManagerClear);
    if (!mMode)
        return;

    EvolutionManager::LogTrack(TraceId::OrderManagerClearBook);
    // The book is emptied first, then the helper lets go of it, and the pointer falls last. From
    // then on GetFightMode gives Invalid and the calls below return their empty answers.
    mMode->Clear();
    mHelper.Reset();
    mMode = nullptr;
}

void OrderManager::Update(FP deltaTime)
{
    if (mMode)
        mMode->Update(deltaTime);
}

FightMode OrderManager::GetFightMode() const
{
    // Invalid stands for "no book", so the accessors below need no null check of their own.
    return mMode ? mMode->GetFightMode() : FightMode::Invalid;
}

OrderCustomerMode* OrderManager::CustomerMode() const
{
    // The cast rests on the fight mode alone: a book may report CustomerRace only if it really is
    // an OrderCustomerMode. The next two accessors follow the same rule for their types.
    return GetFightMode() == FightMode::CustomerRace ? static_cast<OrderCustomerMode*>(mMode) : nullptr;
}

OrderSlotMachineMode* OrderManager::SlotMachineMode() const
{
    return GetFightMode() == FightMode::SlotMachine ? static_cast<OrderSlotMachineMode*>(mMode) : nullptr;
}

OrderPVEMode* OrderManager::PveMode() const
{
    return GetFightMode() == FightMode::Pve ? static_cast<OrderPVEMode*>(mMode) : nullptr;
}

// Generation

void OrderManager::PrepareOrder()
{
    if (mMode)
        mMode->PrepareOrder();
}

void OrderManager::StopPrepareOrder()
{
    if (mMode)
        mMode->StopPrepareOrder();
}

void OrderManager::ContinuePrepareOrder()
{
    if (mMode)
        mMode->ContinuePrepareOrder();
}

void OrderManager::RefreshTeamOrder(Team team)
{
    // mMode can't be null inside the branch, because without a book the fight mode is Invalid and
    // matches neither.
    if (GetFightMode() == FightMode::ScoreRace || GetFightMode() == FightMode::LiveRace)
        mMode->RefreshTeamOrder(team);
}

Order* OrderManager::GenerateOrder(const RES::PB_Formula* formula, Team team, StationCustomer* station, bool isFinal)
{
    // In other modes a null station is passed on as it is.
    if (CustomerMode() && !station)
        station =
            As<StationCustomer>(MoveableManager::Instance()->GetFirstContainer(ContainerType::CustomerTable, team));
    return mMode ? mMode->GenerateOrder(formula, team, station, isFinal) : nullptr;
}

// Queries

std::span<Order* const> OrderManager::GetOrders(Team team) const
{
    return mMode ? mMode->GetOrders(team) : std::span<Order* const>();
}

std::span<Order* const> OrderManager::DisplayedOrders(Team team) const
{
    // The list and the count both come from here, so they agree with each other. The span overload
    // of GetOrders goes past it and can therefore hold more orders in the customer race.
    return CustomerMode() ? GetOrderCustomer() : GetOrders(team);
}

void OrderManager::GetOrders(Team team, std::vector<Order*>& retBuffer) const
{
    const auto orders = DisplayedOrders(team);
    // Copies the pointers and drops what the list held before. A caller can walk this copy while
    // the book changes, which a span doesn't allow.
    retBuffer.assign(orders.begin(), orders.end());
}

int OrderManager::GetOrdersCount(Team team) const
{
    return static_cast<int>(DisplayedOrders(team).size());
}

Order* OrderManager::GetOrder(int orderId, Team team) const
{
    // In the customer race the team plays no part: the search runs over the orders on display.
    if (CustomerMode())
        return GetOrder(orderId);
    return mMode ? mMode->GetOrder(orderId, team) : nullptr;
}

Order* OrderManager::GetFirstOrder(const StationCustomer* station) const
{
    return mMode ? mMode->GetFirstOrder(station) : nullptr;
}

bool OrderManager::HasOrder(Team team, std::span<int> elementIds) const
{
    return mMode && mMode->HasOrder(team, elementIds);
}

// Serving

Order* OrderManager::CheckFood(const Food* food, Team team) const
{
    return mMode ? mMode->CheckFood(food, team) : nullptr;
}

void OrderManager::FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate)
{
    if (mMode)
        mMode->FinishOrder(player, table, order, food, hasPlate);
}

// Lucky cats

bool OrderManager::HasOrder(int guid, std::span<const int> elementIds) const
{
    // The first argument is a cat's guid, not a team. The ids are const here, so this overload
    // can't sort them as the team's overload does.
    return mMode && mMode->HasOrder(guid, elementIds);
}

Order* OrderManager::CheckLuckCatFood(int cat, const Food* food) const
{
    return mMode ? mMode->CheckLuckCatFood(cat, food) : nullptr;
}

void OrderManager::FinishLuckyCatOrder(int guid)
{
    if (mMode)
        mMode->FinishLuckyCatOrder(guid);
}

void OrderManager::GetLuckyCatOrders(std::vector<Order*>& retBuffer) const
{
    // In the player-versus-environment mode the book clears the list before filling it, so earlier
    // entries are lost there and kept elsewhere.
    if (PveMode())
        PveMode()->GetLuckCatOrders(retBuffer);
}

// Customer race

std::span<Order* const> OrderManager::GetOrderCustomer() const
{
    // Empty outside the customer race, which is why DisplayedOrders has to turn to GetOrders
    // there.
    return CustomerMode() ? CustomerMode()->GetOrder() : std::span<Order* const>();
}

Order* OrderManager::GetOrder(int index) const
{
    return CustomerMode() ? CustomerMode()->GetOrder(index) : nullptr;
}

Order* OrderManager::CheckFoodByStation(const StationCustomer* station, const Food* food) const
{
    return CustomerMode() ? CustomerMode()->CheckFoodByStation(station, food) : nullptr;
}

std::span<Order* const> OrderManager::GetFinalOrders() const
{
    return CustomerMode() ? CustomerMode()->GetFinalOrders() : std::span<Order* const>();
}

Order* OrderManager::GetFinalOrder(int guid) const
{
    // The test covers the mode as well: it is false outside the customer race, so CustomerMode()
    // is not null when it is used here.
    return isNormalOrderinished(guid) ? CustomerMode()->GetFinalOrder(guid) : nullptr;
}

bool OrderManager::isNormalOrderinished(int guid) const
{
    return CustomerMode() && CustomerMode()->isNormalOrderinished(guid);
}

void OrderManager::PrepareNextRound()
{
    if (CustomerMode())
        CustomerMode()->PrepareNextRound();
}

void OrderManager::FinishSpeOrder(Team team)
{
    if (CustomerMode())
        CustomerMode()->FinishSpeOrder(team);
}

// Slot machine

bool OrderManager::EnableUseSlotMachine(Team team) const
{
    return SlotMachineMode() && SlotMachineMode()->EnableUseSlotMachine(team);
}

Order* OrderManager::RandomOrderHandle(Team team, std::span<int> foods, int qualityNum, int nextOrderId)
{
    // Null has two sources: another fight mode, or a draw that found no dish.
    return SlotMachineMode() ? SlotMachineMode()->RandomOrderHandle(team, foods, qualityNum, nextOrderId) : nullptr;
}

void OrderManager::UseSlotMachine(Team team)
{
    if (SlotMachineMode())
        SlotMachineMode()->UseSlotMachine(team);
}

int OrderManager::SlotRefreshTime() const
{
    return SlotMachineMode() ? SlotMachineMode()->SlotRefreshTime() : 0;
}

void OrderManager::OnSlotMachineUpdateOrder(Team team, Order* order)
{
    if (SlotMachineMode())
        SlotMachineMode()->OnSlotMachineUpdateOrder(team, order);
}

FP OrderManager::GetGoldPoolNumber() const
{
    return SlotMachineMode() ? SlotMachineMode()->GoldPoolNumber() : FP();
}

int OrderManager::TeamGoldNumber(Team team) const
{
    return SlotMachineMode() ? SlotMachineMode()->TeamGoldNumber(team) : 0;
}

int OrderManager::GetGoldOrderAmount(Team team) const
{
    return SlotMachineMode() ? SlotMachineMode()->GetGoldOrderAmount(team) : 0;
}

int OrderManager::GetSilverOrderAmount(Team team) const
{
    return SlotMachineMode() ? SlotMachineMode()->GetSilverOrderAmount(team) : 0;
}

int OrderManager::GetGoldFinishedOrderNumber(Team team) const
{
    return SlotMachineMode() ? SlotMachineMode()->GetGoldFinishedOrderNumber(team) : 0;
}

int OrderManager::GetSilverFinishedOrderNumber(Team team) const
{
    return SlotMachineMode() ? SlotMachineMode()->GetSilverFinishedOrderNumber(team) : 0;
}

// Computer chefs

CookingFoodAction OrderManager::GetFoodAction(int elementId, const Order* order) const
{
    // The calls from here on go to the helper without a look at mMode. They depend on the binding
    // made in Init and undone in Clear.
    return mHelper.GetFoodAction(elementId, order);
}

std::span<const CookingFoodAction> OrderManager::GetFoodAction(int elementId) const
{
    return mHelper.GetFoodAction(elementId);
}

int OrderManager::GetNextFoodId(int foodId, CookingFoodAction action) const
{
    return mHelper.GetNextFoodId(foodId, action);
}

Order* OrderManager::CheckFood(std::span<Order* const> orders, const Food* food) const
{
    return mHelper.CheckFood(orders, food);
}

Order* OrderManager::CheckFood(std::span<Order* const> orders, const Food* food, Team team,
                               std::span<const int> trialIds) const
{
    // The team and the trial ids lead to the helper's customer search, while the shorter overload
    // above takes the plain one.
    return mHelper.CheckFoodCustomer(orders, food, team, trialIds);
}

Order* OrderManager::CheckSurfaceFood(const Food* food, Team team, std::span<const int> trialIds) const
{
    return mHelper.CheckSurfaceFoodCustomer(food, team, trialIds);
}

void OrderManager::GetOrderInContainerIds(const Order* order, AIContainerType type, std::vector<int>& list) const
{
    mHelper.GetOrderInContainerIds(order, type, list);
}

void OrderManager::GetOrderInContainerIdsCustomer(const Order* order, AIContainerType type,
                                                  const std::vector<int>* guessOrder, std::vector<int>& list) const
{
    mHelper.GetOrderInContainerIdsCustomer(order, type, guessOrder, list);
}

} // namespace brigade

/*
 * Makes orders, the rules of a battle, the order books of the modes and the order manager known to
 * the script machine. BindOrders is the way in, and the rest is local to this file. Members whose
 * signature suits a script are registered directly, while the others go through small adapters
 * that swap a formula for the table's row, drop unused arguments or return what C++ hands back
 * through an output argument. The adapters templated on Book serve both a mode's book and the
 * manager, so a change to one of them reaches scripts on both paths.
 */
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderCustomerMode.h"
#include "battle/orders/OrderLiveRaceMode.h"
#include "battle/orders/OrderManager.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/orders/OrderSlotMachineMode.h"
#include "battle/tables/DataFormula.h"
#include "bindings/Records.h"
#include "bindings/battle/BattleType.h"
#include "config/DataManager.h"
#include "events/EventToView.h"

#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{
namespace
{

/// An order keeps its formula, so it gets the table's row, never a record that the script may drop.
const RES::PB_Formula* RowOfFormula(const RES::PB_Formula* formula)
{
    // Only id_key of the passed record counts. Whatever its other fields hold, the battle works
    // with the table's values for that id.
    return formula ? DataManager::Instance()->Get<RES::PB_Formula>(formula->id_key()) : nullptr;
}

// The setter half of an order's Formula property. A property has no result through which to report
// failure, so an unknown formula is an exception here, where GenerateForScript answers null.
void SetFormulaOf(Order& order, const RES::PB_Formula& formula)
{
    // The argument is a reference, so the null branch of RowOfFormula cannot apply. A null row
    // therefore means that the id is not in the table.
    const RES::PB_Formula* const row = RowOfFormula(&formula);
    // This check must come before the dereference below, and it leaves the order with its former
    // formula when it throws.
    if (!row)
        throw std::invalid_argument("the table has no such formula");
    // SetFormula gets the row itself and not the argument, because the order goes on using it
    // after the script's record may be gone.
    order.SetFormula(*row);
}

// Serves GenerateOrder of both OrderBaseMode and OrderManager. The table is optional because not
// every order belongs to a customer's table; when it is left out the book receives a null pointer.
template <class Book>
Order* GenerateForScript(Book& book, const RES::PB_Formula* formula, Team team, std::optional<StationCustomer*> table,
                         bool isFinal)
{
    // The row is looked up before the book is asked, so a formula that is null or not in the table
    // yields a null order and leaves the book untouched.
    const auto* const row = RowOfFormula(formula);
    return row ? book.GenerateOrder(row, team, table.value_or(nullptr), isFinal) : nullptr;
}

/// Of the arguments of a lucky cat's serve, the book needs only the cat's guid.
template <class Book>
void FinishCatOrder(Book& book, std::optional<Player*> /*chef*/, int guid)
{
    // The unnamed chef stays in the signature so that scripts can go on passing both arguments.
    // Without it the guid would be taken from the wrong position.
    book.FinishLuckyCatOrder(guid);
}

/// The order of a spin, and the list of its foods filled in.
template <class Book>
auto DrawSlotOrder(Book& book, Team team, std::vector<int> foods, int qualityNum, int nextOrderId)
{
    // The call has to be a statement of its own. Inside the tuple's argument list the order of
    // evaluation would be open, and the foods might be copied before the book has filled them in.
    // The list is taken by value, so the script sees the result only through the returned tuple.
    Order* const order = book.RandomOrderHandle(team, foods, qualityNum, nextOrderId);
    return std::tuple(order, foods);
}

/// Takes an order out of its book: one that only ended would stay there without its data.
bool RemoveFromBook(Order& order, bool isFinish)
{
    // Works on the manager's current mode and not on a book given by the caller. Returns whether
    // an order was removed; with no mode running it is false.
    OrderBaseMode* const book = OrderManager::Instance()->Mode();
    // A customer book removes an order by its table as well, so the table is taken from the order
    // itself and the caller need not know it.
    const StationCustomer* const table = order.PlateStationController();
    // The customer book has to be tried first, since the general RemoveOrder below does not take a
    // table. An order without a table ends here with false. A null book fails the cast and falls
    // through to the check below.
    if (auto* const tables = dynamic_cast<OrderCustomerMode*>(book))
        return table && tables->RemoveOrder(table, &order, isFinish);
    // Reached by the other kinds of book, and also when there is no mode, in which case the left
    // operand stops the call.
    return book && book->RemoveOrder(&order, isFinish);
}

/// Like OrderBaseMode::DeleteOrder, which finds no order of a table.
void DeleteTableOrder(OrderCustomerMode& /*book*/, Order* order)
{
    // The event goes out only after a successful removal, so the view is not told to drop an order
    // that the book still holds. The false marks the order as not finished. The order must not be
    // null, as it is dereferenced here.
    if (RemoveFromBook(*order, false))
        OrderCustomerMode::DispatchEvent(EventToView::EVT_REMOVE_UI_ORDER, order);
}

/// The orders by the guid of their table.
std::map<int, std::span<Order* const>> NormalOrderDict(const OrderCustomerMode& book)
{
    // The values are spans, which own nothing: they look into the book's own lists and hold only
    // until those lists change. Use the map at once and do not keep it.
    std::map<int, std::span<Order* const>> orders;
    // A table without orders still gets its key, with an empty span, so a script can tell it from
    // a guid that is no table.
    for (const int guid : book.Tables())
        orders[guid] = book.GetNormalOrders(guid);
    return orders;
}

// Keyed by the guid of the table, like NormalOrderDict, but with a single order for each key
// instead of a list.
std::map<int, Order*> FinalOrderDict(const OrderCustomerMode& book)
{
    std::map<int, Order*> orders;
    // If two final orders named the same table, the later one in the list would replace the
    // earlier. The orders are dereferenced for their guid, so the list must hold no null.
    for (Order* const order : book.GetFinalOrders())
        orders[order->TableGuid()] = order;
    return orders;
}

/// Scripts pass a team, or the guid of a lucky cat.
template <class Book>
bool HasOrderFor(const Book& book, int teamOrGuid, std::vector<int> elementIds)
{
    // Guids start at FirstGuid, so the two meanings share one number without overlap: FirstGuid -
    // 1 is still taken as a team, FirstGuid itself as a guid. Team values must stay below that
    // bound for this to work.
    if (teamOrGuid < AbstractGuidObject::FirstGuid)
        return book.HasOrder(static_cast<Team>(teamOrGuid), std::span(elementIds));
    // The guid form takes a read-only span, the team form above a writable one. Both look at this
    // function's own copy of the ids, so nothing done to them reaches the caller's list.
    return book.HasOrder(teamOrGuid, std::span<const int>(elementIds));
}

/// The team's orders. A list that the script passes is filled as well, then with those that are on display.
std::vector<Order*> OrdersOfTeam(const OrderManager& orders, Team team, const ScriptTable& list)
{
    // The result is a vector of its own in both branches, so it does not depend on the manager's
    // list once this returns.
    std::vector<Order*> found;
    // The presence of the list picks the overload, and with it which orders are found; it is more
    // than a second place to put them.
    if (list)
    {
        orders.GetOrders(team, found);
        // The script gets the same orders twice, in its own table and as the return value, so
        // either style of calling works.
        list.Fill(found);
    }
    else
    {
        const auto all = orders.GetOrders(team);
        found.assign(all.begin(), all.end());
    }
    return found;
}

/// The book draws every dish up to that position, so a careless one would never end.
const RES::SingleOrderConfig* DrawnFormula(OrderLiveRaceMode& book, int position)
{
    // The bound is inclusive: position 10000 is still drawn, 10001 is refused.
    constexpr int LastPosition = 10000;
    // The check has to precede GetFormula, because the drawing happens inside that call and cannot
    // be stopped from here.
    if (position > LastPosition)
        throw std::invalid_argument("no battle has so many orders");
    return book.GetFormula(position);
}

// Members in Values have a getter alone, while each Value with two arguments pairs a getter with
// its setter. Remove, Finish and OnDestroy all end in RemoveFromBook: Remove lets the script
// choose isFinish, Finish passes true and OnDestroy passes false. None of them calls a removal on
// the order itself, which would leave it in its book.
void BindOrder(ScriptMachine& scripts)
{
    using O = Order;
    BattleType<O, AbstractGuidObject>(scripts, "Order")
        .Values<&O::OrderId, &O::GetTeam, &O::Data, &O::Special, &O::PlateStationController, &O::GenerateSkill,
                &O::TimeOutTimes, &O::TimePercent, &O::TipsDegree, &O::ElementIds>()
        .Value<&O::Formula, &SetFormulaOf>()
        .Value<&O::TeamArray, &O::SetTeamArray>()
        .Value<&O::ElementSourceIds, &O::SetElementSourceIds>()
        .Value<&O::Quality, &O::SetQuality>()
        .Value<&O::AssContainer, &O::SetAssContainer>()
        .Value<&O::PrimitiveSum, &O::SetPrimitiveSum>()
        .Value<&O::Time, &O::SetTime>()
        .Value<&O::OrderWaitTime, &O::SetOrderWaitTime>()
        .Value<&O::Reminded, &O::SetReminded>()
        .Value<&O::IsDestroyed, &O::SetIsDestroyed>()
        .Queries<&O::GetDataElements, &O::GetElementsCount, &O::GetElementIntermediatedId,
                 &O::GetSourceIdByIntermediateId, &O::GetElementsAction, &O::GetElementsIconPath,
                 &O::UnKnowElementsCount, &O::HasFinish>()
        .Lists<&O::GetDataElementIds, &O::GetElementIntermediatedIds, &O::GetFinalElements, &O::GetFinalElementIds>()
        .Query<&O::Matches>("IsElementsEqual")
        .Query<[](const O& order, Player* chef, bool hasPlate)
               {
                   // The gain is split into a tuple, value first and tips second, so OrderGain
                   // needs no binding of its own. Scripts depend on that order.
                   const OrderGain gain = order.GetGain(chef, hasPlate);
                   return std::tuple(gain.value, gain.tips);
               }>("GetGain")
        .Commands<&O::AddTime, &O::ChangeStopTimeCount, &O::TimeOut, &O::OrderStartWarning, &O::OrderStopWarning,
                  &O::NotifyUiOrder, &O::HasNotifyUIOrder, &O::FinalOrderRefresh>()
        .Command<&RemoveFromBook>("Remove")
        .Command<[](O& order) { RemoveFromBook(order, true); }>("Finish")
        .Command<[](O& order) { RemoveFromBook(order, false); }>("OnDestroy");
}

// The rules common to the modes are bound once on DataFormula. Each other type names it as its
// base and adds just its own members. VisitAllOrderIds goes through a lambda so that its visitor
// can be a script's function, which takes an id and answers a bool.
void BindRules(ScriptMachine& scripts)
{
    using D = DataFormula;
    BattleType<D>(scripts, "DataFormula")
        .Values<&D::PBOrder, &D::Id, &D::FormulaFirstNum, &D::FormulaMinNum, &D::FormulaMaxNum, &D::RefParam1,
                &D::RefParam2, &D::RefParam3, &D::BattleTime, &D::ShowSecondTime, &D::CountDownTime, &D::FinalTime,
                &D::FinalTimeBuffKey, &D::FinishIncreaseTime, &D::FinishReduceTime, &D::OutReduceTime>()
        .Queries<&D::IsContainGroupId>()
        .Query<[](const D& rules, ScriptSlot<bool(int)> visitor) { rules.VisitAllOrderIds(visitor); }>(
            "VisitAllOrderIds");
    using C = DataCustomerRace;
    BattleType<C, D>(scripts, "DataCustomerRace").Values<&C::PBCustomer, &C::WinCondition, &C::Round, &C::AllAppear>();
    BattleType<DataSlotMachine, D>(scripts, "DataSlotMachine")
        .Values<&DataSlotMachine::PBSlotMachine, &DataSlotMachine::SlotRefreshFood>();
    BattleType<DataEndless, D>(scripts, "DataEndless").Values<&DataEndless::PBEndless>();
    BattleType<DataPVE, D>(scripts, "DataPVE").Values<&DataPVE::PBPVE>();
    BattleType<DataSchool, D>(scripts, "DataSchool").Values<&DataSchool::PBSchool>();
}

// What the books share is bound on OrderBaseMode, and the types after it name that as their base.
// The first word of a name does not decide its group: GetGenOrderNum, for instance, is a command.
// PrepareOrder is overloaded, and Pick selects the form without arguments.
void BindBooks(ScriptMachine& scripts)
{
    using B = OrderBaseMode;
    BattleType<B>(scripts, "OrderBaseMode")
        .Values<&B::Data, &B::GetFightMode>()
        .Queries<&B::CalcuNextOrderTime, &B::GetOrders, &B::GetOrder, &B::GetFirstOrder>()
        .Checks<&B::CheckFood, &B::CheckFoodIds, &B::CheckLuckCatFood>()
        .Query<&HasOrderFor<B>>("HasOrder")
        .Commands<&B::StopPrepareOrder, &B::ContinuePrepareOrder, &B::RefreshTeamOrder, &B::TeamGenMinOrder,
                  &B::FinishOrder, &B::RemoveOrder, &B::DeleteOrder, &B::DeleteTeamOrder, &B::OnOrderTimeOut,
                  &B::GetGenOrderNum, &B::GenerateNextFormula>()
        .Command<&FinishCatOrder<B>>("FinishLuckyCatOrder")
        .Command<Pick<void()>(&B::PrepareOrder)>("PrepareOrder")
        .Command<&GenerateForScript<B>>("GenerateOrder");

    using C = OrderCustomerMode;
    // GetOrder, RemoveOrder and DeleteOrder are registered again here, because orders of this mode
    // hang on tables. GetOrder without arguments answers a list; with an id it answers one order
    // and ignores the team. RemoveOrder may be called with or without the table. DeleteOrder goes
    // through DeleteTableOrder, since the base form would not find the order.
    BattleType<C, B>(scripts, "OrderCustomerMode")
        .Values<&C::Tables>()
        .Value<&NormalOrderDict>()
        .Value<&FinalOrderDict>()
        .Queries<&C::GetFinalOrders, &C::GetFinalOrder, &C::GetNormalOrders, &C::isNormalOrderinished>()
        .Query<Pick<std::span<Order* const>() const>(&C::GetOrder),
               [](const C& book, int id, std::optional<Team> /*team*/) { return book.GetOrder(id); }>("GetOrder")
        .Checks<&C::CheckFoodByStation, &C::CheckOrders>()
        .Commands<&C::PrepareFirstOrder, &C::RefreshOrder, &C::GenNextFormula, &C::CheckFinalOrderRefresh,
                  &C::FinishSpeOrder, &C::PrepareNextRound>()
        .Command<Pick<bool(const StationCustomer*, Order*, bool)>(&C::RemoveOrder),
                 Pick<bool(Order*, bool)>(&C::RemoveOrder)>("RemoveOrder")
        .Command<&DeleteTableOrder>("DeleteOrder");
    // Scripts reach GetFormula only through the adapter, so that its upper bound applies to them.
    BattleType<OrderLiveRaceMode, B>(scripts, "OrderLiveRaceMode").Command<&DrawnFormula>("GetFormula");
    // The lucky cat's formula is exchanged for the table's row as well, since the new order
    // outlives the script's record.
    BattleType<OrderPVEMode, B>(scripts, "OrderPVEMode")
        .Queries<&OrderPVEMode::GetLuckCatOrder>()
        .Lists<&OrderPVEMode::GetLuckCatOrders>()
        .Commands<&OrderPVEMode::LuckyCatOrderTimeOut>()
        .Command<[](OrderPVEMode& book, const RES::PB_Formula* formula, const Station* cat)
                 { return book.GenerateLuckyCatOrder(RowOfFormula(formula), cat); }>("GenerateLuckyCatOrder");
    using S = OrderSlotMachineMode;
    // The foods of a spin come back beside the order through DrawSlotOrder, the same adapter that
    // the manager uses.
    BattleType<S, B>(scripts, "OrderSlotMachineMode")
        .Values<&S::GoldPoolNumber, &S::SlotRefreshTime>()
        .Queries<&S::EnableUseSlotMachine, &S::TeamGoldNumber, &S::GetGoldPoolAmount, &S::GetGoldOrderAmount,
                 &S::GetSilverOrderAmount, &S::GetGoldFinishedOrderNumber, &S::GetSilverFinishedOrderNumber>()
        .Commands<&S::UseSlotMachine, &S::OnSlotMachineUpdateOrder, &S::GetOrderQuality, &S::SetGoldPoolNumber>()
        .Command<&DrawSlotOrder<S>>("RandomOrderHandle");
}

// Offers much of what the books offer without a script having to know the mode. The three forms of
// CheckFood are wrapped in TellingWhether; the one that takes a list, a food and a team ignores
// the team, since the list already settles which orders count.
void BindOrderManager(ScriptMachine& scripts)
{
    using M = OrderManager;
    using Orders = std::span<Order* const>;
    BattleType<M>(scripts, "OrderManager")
        .Values<&M::Mode, &M::GetFightMode>()
        .Queries<&M::GetOrdersCount, &M::GetFirstOrder, &M::GetOrderCustomer, &M::GetFinalOrders, &M::GetFinalOrder,
                 &M::isNormalOrderinished, &M::EnableUseSlotMachine, &M::SlotRefreshTime, &M::GetGoldPoolNumber,
                 &M::TeamGoldNumber, &M::GetGoldOrderAmount, &M::GetSilverOrderAmount, &M::GetGoldFinishedOrderNumber,
                 &M::GetSilverFinishedOrderNumber, &M::GetNextFoodId>()
        .Checks<&M::CheckLuckCatFood, &M::CheckFoodByStation, &M::CheckSurfaceFood>()
        .Lists<&M::GetLuckyCatOrders, &M::GetOrderInContainerIds>()
        .Query<[](const M& orders, const Order* order, AIContainerType type, std::optional<std::vector<int>> guess)
               {
                   // The native call fills an output vector, which becomes the return value here.
                   // The guess is passed as a pointer so that a list left out, which is null,
                   // stays distinct from an empty one. That pointer leads to this call's own copy.
                   std::vector<int> ids;
                   orders.GetOrderInContainerIdsCustomer(order, type, guess ? &*guess : nullptr, ids);
                   return ids;
               }>("GetOrderInContainerIdsCustomer")
        .Query<&OrdersOfTeam>("GetOrders")
        .Query<Pick<Order*(int) const>(&M::GetOrder), Pick<Order*(int, Team) const>(&M::GetOrder)>("GetOrder")
        .Query<TellingWhether<Pick<Order*(const Food*, Team) const>(&M::CheckFood)>(),
               TellingWhether<[](const M& orders, Orders list, const Food* food, Team /*team*/)
                              { return orders.CheckFood(list, food); }>(),
               TellingWhether<Pick<Order*(Orders, const Food*, Team, std::span<const int>) const>(&M::CheckFood)>()>(
            "CheckFood")
        .Query<Pick<std::span<const CookingFoodAction>(int) const>(&M::GetFoodAction),
               AllowingNil<Pick<CookingFoodAction(int, const Order*) const>(&M::GetFoodAction), const Order*>()>(
            "GetFoodAction")
        .Query<&HasOrderFor<M>>("HasOrder")
        .Commands<&M::PrepareOrder, &M::StopPrepareOrder, &M::ContinuePrepareOrder, &M::RefreshTeamOrder,
                  &M::FinishOrder, &M::PrepareNextRound, &M::FinishSpeOrder, &M::UseSlotMachine,
                  &M::OnSlotMachineUpdateOrder>()
        .Command<&FinishCatOrder<M>>("FinishLuckyCatOrder")
        .Command<&DrawSlotOrder<M>>("RandomOrderHandle")
        .Command<&GenerateForScript<M>>("GenerateOrder");
}

} // namespace

void BindOrders(ScriptMachine& scripts)
{
    BindOrder(scripts);
    BindRules(scripts);
    BindBooks(scripts);
    BindOrderManager(scripts);
}

} // namespace brigade

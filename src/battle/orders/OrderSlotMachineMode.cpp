/*
 * Runs the slot machine's economy and its draws. Gold is the team's score: a spin moves the cost
 * into one pool shared by the teams, and serving a silver or gold order pays a percentage of it
 * back. A spin has two steps: RandomOrderHandle draws an order and the foods to show, and
 * OnSlotMachineUpdateOrder later puts that order on the lists. UseSlotMachine takes the cost
 * without a check, so EnableUseSlotMachine has to be asked first. The tallies carry each team's
 * counters between spins, among them the one that raises the chance of gold.
 */
#include "battle/orders/OrderSlotMachineMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/engine/RandomManager.h"
#include "battle/entities/food/ElementData.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderUtil.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "events/EventToView.h"

#include <algorithm>
#include <utility>

#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

bool IsListed(std::span<const int> ids, int id)
{
    return std::ranges::find(ids, id) != ids.end();
}

/// 0, which is no food, from an empty list.
int DrawFood(std::span<const int> foods, Team team)
{
    // The size is passed as the upper bound, so this relies on Range leaving that bound out.
    return foods.empty() ? 0 : foods[RandomManager::Instance()->Range(0, static_cast<int>(foods.size()), team)];
}

} // namespace

void OrderSlotMachineMode::Init(int battleId)
{
    // The base comes first, because Rules(), Teams() and the collecting below all read what
    // belongs to it.
    OrderBaseMode::Init(battleId);
    EvolutionManager::LogTrack(TraceId::SlotMachineBookInit, battleId);

    SetGoldPoolNumber(Rules().openning_pot(), Team::NoTeam);
    for (const Team team : Teams())
    {
        // GetOrderQuality uses this number minus one, so a team's first spin has the plain gold
        // rate without any increment.
        TallyOf(team).randomOrderTimes = 1;
        TeamManager::Instance()->AddScore(team, Rules().player_golds(), 0);
    }

    CollectStageSources();
    // Keeps pointers into the config table, not copies of its rows.
    for (const auto& row : DataManager::Instance()->GetIntALL<RES::PB_BMSlotMachineWeight>())
        mWeightRows.push_back(&row);
}

void OrderSlotMachineMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::SlotMachineBookClear);
    OrderBaseMode::Clear();
    EvolutionManager::LogTrack(TraceId::SlotMachineBookCleared, BattleId());
    mGoldPool = 0;
    mTallies = {};
    // Init only appends to these two lists. Left filled, they would mix this stage's foods into
    // the next one's draws.
    mStageSources.clear();
    mWeightRows.clear();
}

// Gathers the food sources behind the dishes of the normal order group. Repeats are filtered by
// element id, not by source, so two elements with the same source list it twice and double its
// chance in a draw.
void OrderSlotMachineMode::CollectStageSources()
{
    const auto* positions = ElementData::GetAllOrders(Data()->PBOrder().order_group());
    if (!positions)
        return;

    std::vector<int> elementIds;
    for (const auto& [position, entries] : *positions)
        for (const RES::SingleOrderConfig* entry : entries)
            if (const RES::PB_Formula* formula = FormulaOf(entry))
                for (const int id : formula->element_ids())
                    if (!IsListed(elementIds, id))
                        elementIds.push_back(id);

    for (const int id : elementIds)
        if (const auto* element = DataManager::Instance()->Get<RES::PB_Element>(id))
            mStageSources.push_back(element->food_source());
}

const RES::PB_BMSlotMachine& OrderSlotMachineMode::Rules() const
{
    // The cast relies on this mode's stages being opened with a DataSlotMachine.
    return static_cast<const DataSlotMachine*>(Data())->PBSlotMachine();
}

const OrderSlotMachineMode::Tally& OrderSlotMachineMode::TallyOf(Team team) const
{
    // A number that is no team shares the entry of NoTeam, which never spins.
    const auto slot = static_cast<size_t>(team);
    // The cast to size_t turns a negative number into a huge one, so a single comparison covers
    // both ends.
    return mTallies[slot < TeamSlots ? slot : 0];
}

OrderSlotMachineMode::Tally& OrderSlotMachineMode::TallyOf(Team team)
{
    // as_const picks the const overload; without it this method would call itself forever.
    return const_cast<Tally&>(std::as_const(*this).TallyOf(team));
}

int OrderSlotMachineMode::CountOrders(Team team, OrderQuality quality) const
{
    return static_cast<int>(std::ranges::count(GetOrders(team), quality, &Order::Quality));
}

// Gold

void OrderSlotMachineMode::SetGoldPoolNumber(FP value, Team team)
{
    // Changes to the pool go through here so that the view hears of them; Clear alone resets it
    // silently.
    mGoldPool = value;
    DispatchEvent(EventToView::EVT_SLOT_MACHINE_GOLD_POOL_CHANGE, value.AsInt(), team);
}

int OrderSlotMachineMode::TeamGoldNumber(Team team) const
{
    return TeamManager::Instance()->GetScore(team);
}

bool OrderSlotMachineMode::EnableUseSlotMachine(Team team) const
{
    return TeamGoldNumber(team) >= Rules().slot_cost();
}

void OrderSlotMachineMode::UseSlotMachine(Team team)
{
    // The cost leaves the team's score and enters the pool in full, so a spin moves gold and
    // creates none.
    TeamManager::Instance()->ReduceScore(team, Rules().slot_cost());
    SetGoldPoolNumber(mGoldPool + Rules().slot_cost(), team);
}

int OrderSlotMachineMode::SlotRefreshTime() const
{
    return Rules().slot_refresh_food_time();
}

// The draws of a spin

Order* OrderSlotMachineMode::RandomOrderHandle(Team team, std::span<int> foods, int qualityNum, int nextOrderId)
{
    // 0 asks for a draw; other numbers are the quality plus one. So 1 forces Normal, 2 Silver and
    // 3 Gold.
    const OrderQuality quality = qualityNum != 0 ? static_cast<OrderQuality>(qualityNum - 1) : GetOrderQuality(team);
    const TeamOrders* const book = FindTeam(team);
    // The position only moves on when an order is listed, so a second draw before that looks at
    // the same position. A team without a book starts at 1.
    const int position = book ? book->generated + 1 : 1;
    // An id of -1 means that the dish is drawn; any other id names the formula directly.
    const RES::PB_Formula* const formula = nextOrderId == -1
                                               ? FormulaOf(GenerateNextFormula(position, quality))
                                               : DataManager::Instance()->Get<RES::PB_Formula>(nextOrderId);
    // Leaves before an order is allocated, and foods keeps what the caller put in.
    if (!formula)
    {
        Debugger::LogError("Slot machine of stage {0}: no dish of quality {1} for order {2}", BattleId(),
                           static_cast<int>(quality), position);
        return nullptr;
    }

    Order* const order = AllocateOrder();
    order->Reset(*formula, team, NextOrderId(), false);
    order->SetQuality(quality);

    // The drawn order is passed separately because it is on no list yet. The useful foods must be
    // known before the useless ones, which are the rest of the stage's sources.
    GetAllCurrFoods(*order);
    GetUselessFoods();
    if (!TryRandomFoodArray(foods, team))
        for (int& food : foods)
            food = DrawFood(mStageSources, team);
    return order;
}

// Draws a grade by weight, where gold's weight grows with the spins since the counter was last
// reset. A normal draw or a gold one resets it to 0, and listing the order brings it back to 1.
// Silver leaves it running, and so does the fallback to Normal for a team that already holds gold.
OrderQuality OrderSlotMachineMode::GetOrderQuality(Team team)
{
    const RES::PB_BMSlotMachine& rules = Rules();
    FP& times = TallyOf(team).randomOrderTimes;
    // With rates of 10 for gold, 30 for silver, 50 for common, an increment of 5 and a counter of
    // 3, gold weighs 10 + 2 * 5 = 20 of 100. Rounding aside, steps 0 to 4 give Normal, 5 to 7
    // Silver, and 8 and 9 Gold.
    const FP goldWeight = rules.rate_of_gold_formula() + (times - 1) * rules.rate_of_gold_formula_increment();
    const FP total = goldWeight + rules.rate_of_silver_formula() + rules.rate_of_common_formula();
    const FP gold = goldWeight / total;
    const FP silver = rules.rate_of_silver_formula() / total;
    const FP normal = rules.rate_of_common_formula() / total;

    // The draw has ten steps. When the rounded shares add up to just under 1, nothing is drawn at all.
    EvolutionManager::LogTrack(TraceId::SlotMachineQualityDraw, 0);
    const int tenths = RandomManager::Instance()->Range(0, (gold + silver + normal).AsInt() * 10, team);

    FP rest = FP(tenths) / 10 - normal;
    if (rest < 0)
    {
        times = 0;
        return OrderQuality::Normal;
    }

    // A team that holds a silver order already moves on to gold.
    rest -= silver;
    if (rest < 0 && CountOrders(team, OrderQuality::Silver) == 0)
        return OrderQuality::Silver;

    // rest is still negative when silver was passed over, so that draw ends in gold unless the
    // team holds gold as well.
    rest -= gold;
    if (rest >= 0 || CountOrders(team, OrderQuality::Gold) > 0)
        return OrderQuality::Normal;
    times = 0;
    return OrderQuality::Gold;
}

const RES::SingleOrderConfig* OrderSlotMachineMode::GenerateNextFormula(int nextIdx, OrderQuality orderQuality)
{
    const RES::PB_Order& rules = Data()->PBOrder();
    // Silver and gold share one group of dishes; only the pay-out tells them apart.
    const auto& group = orderQuality == OrderQuality::Normal ? rules.order_group() : rules.spec_order_group();
    return OrderUtil::RanFormula(ElementData::GetOrders(group, nextIdx), Team::TeamA);
}

void OrderSlotMachineMode::GetAllCurrFoods(const Order& drawn)
{
    const auto addUseful = [this](const Order& order)
    {
        for (const int source : order.ElementSourceIds())
            if (!IsListed(mUsefulFoods, source))
                mUsefulFoods.push_back(source);
    };
    mUsefulFoods.clear();
    // Covers the orders of all teams, so a food that only a rival needs counts as useful too.
    for (const Order* order : mAllOrders)
        addUseful(*order);
    addUseful(drawn);
}

void OrderSlotMachineMode::GetUselessFoods()
{
    mUselessFoods.clear();
    for (const int source : mStageSources)
        if (!IsListed(mUsefulFoods, source))
            mUselessFoods.push_back(source);
}

// Returns false before it writes to foods, and the caller then fills them from the whole stage.
bool OrderSlotMachineMode::TryRandomFoodArray(std::span<int> foods, Team team)
{
    if (mUsefulFoods.size() == mStageSources.size())
        return false;
    const RES::PB_BMSlotMachineWeight* const row = DrawWeightRow(team);
    if (!row)
        return false;

    // When the orders need every food of the stage, there is nothing useless to fill up with.
    const int count = static_cast<int>(foods.size());
    // With five places and a useful_num of 3, places 0 to 2 get useful foods and 3 and 4 useless
    // ones.
    for (int i = 0; i < count; ++i)
        foods[i] = DrawFood(i < row->useful_num() || mUselessFoods.empty() ? mUsefulFoods : mUselessFoods, team);
    // Mixes the places, which until here have the useful foods in front.
    for (int& food : foods)
        std::swap(food, foods[RandomManager::Instance()->Range(0, count, team)]);
    return true;
}

const RES::PB_BMSlotMachineWeight* OrderSlotMachineMode::DrawWeightRow(Team team) const
{
    int total = 0;
    for (const RES::PB_BMSlotMachineWeight* row : mWeightRows)
        total += row->weight();

    // Weights of 10, 30 and 60 make a total of 100. A draw of 25 passes the first row, leaves 15,
    // and 15 is below 30, so the second row wins. Without rows the result is null.
    int rest = RandomManager::Instance()->Range(0, total, team);
    for (const RES::PB_BMSlotMachineWeight* row : mWeightRows)
    {
        if (rest < row->weight())
            return row;
        rest -= row->weight();
    }
    return nullptr;
}

// The list

void OrderSlotMachineMode::OnSlotMachineUpdateOrder(Team team, Order* order)
{
    // Only here does a drawn order become part of the book: it is counted, listed and shown.
    TeamOrders* const book = order ? OpenTeam(team) : nullptr;
    if (!book)
        return;

    std::vector<Order*>& orders = book->orders;
    Tally& tally = TallyOf(team);
    ++book->generated;
    mAllOrders.push_back(order);
    tally.randomOrderTimes += 1;

    // The list runs normal, silver, gold. With two normal orders in front, a new normal or silver
    // one goes in at index 2, behind the normals and ahead of older silvers. The count is taken at
    // the call, so it is right after a discard too.
    const auto insertAfterNormals = [&]
    { orders.insert(orders.begin() + CountOrders(team, OrderQuality::Normal), order); };
    switch (order->Quality())
    {
    case OrderQuality::Gold:
        ++tally.goldReceived;
        orders.push_back(order);
        break;
    case OrderQuality::Silver:
        ++tally.silverReceived;
        insertAfterNormals();
        break;
    case OrderQuality::Normal:
        // Only normal orders count towards the limit. With a limit of 3 and N1, N2, N3, S1 listed,
        // N1 at the front is the oldest; it goes, and the new one lands between N3 and S1.
        if (CountOrders(team, OrderQuality::Normal) >= Data()->FormulaMaxNum() && !orders.empty())
            Discard(orders.front(), team);
        insertAfterNormals();
        break;
    default:
        Debugger::LogError("需要处理新的订单品质 order.Quality = {0}", static_cast<int>(order->Quality()));
    }

    order->NotifyUiOrder();
    Debugger::Log("The {0} add order, orderId = {1}, quality = {2}", static_cast<int>(team), order->OrderId(),
                  static_cast<int>(order->Quality()));
}

// Takes an order out without a serve. It leaves both lists before the view is told, so a listener
// that asks the book no longer finds it, and OnDestroy comes last because the event still carries
// the order.
void OrderSlotMachineMode::Discard(Order* order, Team listedFor)
{
    order->SetIsDestroyed(true);
    if (TeamOrders* const book = FindTeam(listedFor))
        std::erase(book->orders, order);
    std::erase(mAllOrders, order);
    DispatchEvent(EventToView::EVT_REMOVE_UI_ORDER, order);
    order->OnDestroy();
}

void OrderSlotMachineMode::OnOrderTimeOut(Order* order)
{
    OrderBaseMode::OnOrderTimeOut(order);
    // A timed-out order leaves the list for good here, and this mode calls no ChargeTimeOut.
    Discard(order, order->GetTeam());
}

bool OrderSlotMachineMode::RemoveOrder(Order* order, bool finish)
{
    Debugger::Log("The {0} remove order, order = {1}", static_cast<int>(order->GetTeam()), order->OrderId());
    // An order that could not be unlisted is left alone, so the view gets no removal event for it.
    if (!Unlist(order))
        return false;
    DispatchEvent(EventToView::EVT_REMOVE_UI_ORDER, order);
    order->Remove(finish);
    return true;
}

// Serving

Order* OrderSlotMachineMode::CheckFood(const Food* food, Team team) const
{
    if (!food)
        return nullptr;

    Order* best = nullptr;
    // Picks the best grade among the matching orders, by the numeric order of OrderQuality. The
    // strict comparison keeps the earliest one when grades are equal.
    for (Order* order : GetOrders(team))
        if (order->Matches(food->ElementIds()) && (!best || order->Quality() > best->Quality()))
            best = order;
    return best;
}

void OrderSlotMachineMode::FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate)
{
    const OrderGain gain = order->GetGain(player, hasPlate);
    // The pool share is paid exactly once, here, and counts as part of the score from then on. The
    // points are shown as one sum, so the tips are passed as 0.
    const FP score = gain.Total() + PayPoolShare(player, *order);
    ShowPoints(player, table, score, 0);
    AddScore(player->GetTeam(), player, score);
    AnnounceTips(player, gain.tips);
    GameInfoRecorder::Instance()->RecordPlayerFinishOrder(player, order, gain.tips, score, food);
    AnnounceServe(player, table, order, score);
    AnnounceServeToConditions(player, order);
    RecordScoreTime(player, score);
    // Comes last, since the steps above still read the order.
    RemoveOrder(order, true);
}

FP OrderSlotMachineMode::PayPoolShare(Player* player, const Order& order)
{
    const bool isGold = order.Quality() == OrderQuality::Gold;
    if (!isGold && order.Quality() != OrderQuality::Silver)
        return 0;

    Tally& tally = TallyOf(order.GetTeam());
    // The serve is counted for the order's team even if the percentage is 0 and nothing is paid.
    // The bonus itself is booked for the chef's team.
    ++(isGold ? tally.goldFinished : tally.silverFinished);
    const int percent = isGold ? Rules().gold_menu_percentage() : Rules().sliver_menu_percentage();
    if (percent == 0)
        return 0;

    // A pool of 1000 at 30 percent pays 300. With a pool_add_number of 50, the pool then stands at
    // 700 + 50 = 750. The max keeps it from going below zero before the addition.
    const FP bonus = mGoldPool * percent / 100;
    TallyOf(player->GetTeam()).poolWon += bonus;
    SetGoldPoolNumber(std::max(mGoldPool - bonus, FP()) + Rules().pool_add_number(), order.GetTeam());
    if (isGold)
        GameInfoRecorder::Instance()->RecordPlayerGetGoldenCoin(player->PlayerId(), bonus.AsInt());
    return bonus;
}

} // namespace brigade

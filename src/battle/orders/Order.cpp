/*
 * Runs the life of one dish order: a reset wipes its state, reads the formula's elements and
 * fetches property data, then updates move its clock towards a time-out until it is finished or
 * destroyed. Warnings, time-outs, the announcement and the finish go out as events. Prices and
 * speeds come from the property data, which is given back on destruction, so a gain has to be
 * worked out before the order is removed. A customer table's final order also keeps which team
 * each element was revealed to.
 */
#include "battle/orders/Order.h"

#include "battle/ai/queries/AICookStepManager.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/properties/PropertyDataFactory.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "config/DataManager.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"

#include <algorithm>
#include <utility>

#include "element.pb.h"
#include "keywords_client.pb.h"

namespace brigade
{

namespace
{

/// With one table, the final order has the id 1 and the normal orders follow.
constexpr int FirstNormalOrderId = 2;

FP ValueOrZero(const PropertyData* data, CPropType type)
{
    return data ? data->GetPropertyValue(type) : FP();
}

} // namespace

void Order::Reset(const RES::PB_Formula& formula, Team team, int orderId, bool special)
{
    EvolutionManager::LogTrack(TraceId::OrderReset, team, orderId, special);
    ResetGuid();

    // This drops the old data pointer without giving it back, so the previous life must have ended
    // in OnDestroy or DetachData.
    mLife = {};
    mLife.formula = &formula;
    mLife.orderId = orderId;
    mLife.team = team;
    mLife.special = special;
    mLife.waitTime = formula.order_count_down_time();
    // Not scaled to milliseconds, since the scores must be those of all other clients: tips fall almost from the start.
    mLife.tipsStartReduceTime = 10 * formula.element_ids_size() + 15;
    mLife.assContainer = static_cast<AIContainerType>(formula.mix_container_type());
    mRevealedTo.clear();
    ReadElements(formula);

    AICookStepManager::Instance()->AddAssemblyContainer(mLife.assContainer);
    mLife.data = PropertyDataFactory::Get(PropGroup::OrderProp, team, this);
}

void Order::Reset(const RES::PB_Formula& formula, Team team, int orderId, StationCustomer* table, bool special)
{
    EvolutionManager::LogTrack(TraceId::OrderResetAtTable, team, orderId, special);
    Reset(formula, team, orderId, special);
    // The shared reset wipes the table and empties the reveal list, so both are set after it. Each
    // element starts out revealed to no team.
    mLife.tableGuid = table ? table->GetGuid() : 0;
    mRevealedTo.assign(mElements.size(), Team::NoTeam);
}

void Order::ResetLuckyCat(const RES::PB_Formula& formula, Team team, int orderId)
{
    Reset(formula, team, orderId, false);
    HasNotifyUIOrder();
}

// The rows, ids and source ids share one index. The intermediate ids may be fewer: with three
// elements and two of them, the third gets no entry.
void Order::ReadElements(const RES::PB_Formula& formula)
{
    mElements.clear();
    mElementIds.clear();
    mSourceIds.clear();
    mIntermediateIds.clear();
    for (int i = 0; i < formula.element_ids_size(); ++i)
    {
        // A missing row is logged by the look-up and reads as an empty one.
        const int id = formula.element_ids(i);
        const auto* row = DataManager::Instance()->Get<RES::PB_Element>(id);
        mElements.push_back(row ? row : &RES::PB_Element::default_instance());
        mElementIds.push_back(id);
        mSourceIds.push_back(mElements.back()->food_source());
        if (i < formula.mix_element_ids_size())
            mIntermediateIds.Add(id, formula.mix_element_ids(i));
    }
}

StationCustomer* Order::PlateStationController() const
{
    return MoveableManager::Instance()->Get<StationCustomer>(mLife.tableGuid);
}

// The clock

void Order::Update(FP deltaTime)
{
    if (mLife.data)
        mLife.data->UpdateState(deltaTime);
    NotifyUiOrder();
    if (!mLife.finished && EngineBattle::Instance()->GetFightMode() != FightMode::CustomerRace)
        AddTime(deltaTime);
}

void Order::AddTime(FP deltaTime)
{
    if (mLife.stopped || !mLife.data)
        return;

    const FP speed = mLife.data->GetPropertyValue(CPropType::FormulaTimeOutSpeed);
    const FP speedRatio = mLife.data->GetPropertyValue(CPropType::FormulaTimeOutSpeedRatio);
    const FP recovery = mLife.data->GetPropertyValue(CPropType::FormulaTimeRecoverySpeed);
    // Recovery works against the run: 100 units at speed 1, speed ratio 0.5 and recovery 0.2 add
    // 150 and take off 20, so the clock gains 130. It never drops below zero here.
    mLife.time = std::max(mLife.time + deltaTime * speed * (1 + speedRatio) - recovery * deltaTime, FP());

    if (mLife.time >= mLife.waitTime)
    {
        // Listeners may remove the order and so null its data; the lines below must get by with
        // the clock and the formula.
        TimeOut();
        OrderStopWarning();
    }

    // With a wait of 60000 and a warn time of 10000 the warning starts once the clock reaches
    // 50000. After a time-out the test sees the clock set back to zero.
    if (mLife.waitTime - mLife.time <= mLife.formula->order_warn_time())
        OrderStartWarning();
    else
        OrderStopWarning();
}

void Order::TimeOut()
{
    mLife.timeOuts += 1;
    mLife.time = 0;
    EvolutionManager::LogTrack(TraceId::OrderTimeOut, mLife.orderId, mLife.team);
    GameInfoRecorder::Instance()->RecordOrderOverTime(this);
    EventManager.DispatchEvent(EventToLogic::EVT_ORDER_TIME_OUT, this);
    LogicEventManager.DispatchEvent(EventToLogic::EVT_ORDER_TIME_OUT_LOGIC, this);
    DispatchEvent(EventToView::EVT_ORDER_TIMEOUT, this);
}

void Order::OrderStartWarning()
{
    if (!std::exchange(mLife.reminded, true))
        DispatchEvent(EventToView::EVT_ORDER_START_WARNING, this);
}

void Order::OrderStopWarning()
{
    if (std::exchange(mLife.reminded, false))
        DispatchEvent(EventToView::EVT_ORDER_STOP_WARNING, this);
}

FP Order::TimePercent() const
{
    return mLife.timeOuts > 0 ? FP() : mLife.time / mLife.waitTime;
}

FP Order::TipsDegree() const
{
    const FP start = mLife.tipsStartReduceTime;
    if (mLife.timeOuts > 0 || mLife.time < start)
        return 0;
    // The divisor is negative while the wait is longer than the start, which makes the result a
    // loss. Three elements give a start of 45; with a wait of 1045 and a clock of 545 this is 500
    // / -1000 = -0.5.
    return (mLife.time - start) / (start - mLife.waitTime);
}

// Announcement and end

void Order::NotifyUiOrder()
{
    if (mLife.announced)
        return;
    DispatchEvent(EventToView::EVT_NEW_ORDER, this);
    EventManager.DispatchEvent(EventToLogic::EVT_NEW_ORDER, this);
    mLife.announced = true;
}

void Order::Remove(bool isFinish)
{
    if (isFinish)
        Finish();
    else
        OnDestroy();
}

void Order::Finish()
{
    mLife.finished = true;
    // The view is told while the property data still exists; OnDestroy then gives it back.
    DispatchEvent(EventToView::EVT_ORDER_FINISH, this);
    OnDestroy();
}

void Order::OnDestroy()
{
    mLife.destroyed = true;
    PropertyDataFactory::Put(mLife.data);
    // With the pointer cleared, AddTime returns at once and GetGain yields zero.
    mLife.data = nullptr;
}

// The order's own ratio and the cuisine bonus add up, while income and the no-plate cut multiply.
// Base price 100, own ratio 0.2, cuisine bonus 0.1, income ratio 0.5 and cut 0.25 give 100 * 1.3 *
// 1.5 * 0.75 = 146.25. The player must not be null.
OrderGain Order::GetGain(Player* player, bool hasPlate) const
{
    const TeamController* const team = TeamManager::Instance()->GetTeamController(mLife.team);
    const PropertyData* const teamData = team ? team->Data() : nullptr;
    const FP cuisineBonus = ValueOrZero(teamData, static_cast<CPropType>(mLife.formula->team_prop_type()));
    const FP income = 1 + ValueOrZero(teamData, CPropType::TeamIncomeRatio);
    const FP chefTips = 1 + ValueOrZero(player->Data(), CPropType::PlayerTipsRatio);
    const FP noPlate =
        hasPlate ? FP() : DataManager::Instance()->GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_NOPLATE_PROFIT);

    const auto own = [this](CPropType type) { return ValueOrZero(mLife.data, type); };
    const FP priceRatio = 1 + own(CPropType::FormulaBasePriceRatio) + cuisineBonus;
    const FP tipsRatio = 1 + own(CPropType::FormulaExtraTipsRatio) + TipsDegree();
    return {.value = own(CPropType::FormulaBasePrice) * priceRatio * income * (1 - noPlate),
            .tips = own(CPropType::FormulaBaseTipsValue) * tipsRatio * income * chefTips * (1 - noPlate)};
}

// The dish

void Order::GetDataElementIds(std::vector<int>& ids) const
{
    ids.insert(ids.end(), mElementIds.begin(), mElementIds.end());
}

bool Order::Matches(std::span<const int> elementIds) const
{
    // Lists of different length fail, and duplicates count: 5, 5, 7 matches 7, 5, 5 but not 5, 7,
    // 7.
    return std::ranges::is_permutation(mElementIds, elementIds);
}

bool Order::IsElementsEqual(std::span<int> elementIds) const
{
    std::ranges::sort(elementIds);
    return Matches(elementIds);
}

int Order::GetElementIntermediatedId(int elementId) const
{
    const int* const intermediate = mIntermediateIds.Find(elementId);
    return intermediate ? *intermediate : 0;
}

void Order::GetElementIntermediatedIds(std::vector<int>& result) const
{
    for (const int id : mElementIds)
        if (const int* const intermediate = mIntermediateIds.Find(id))
            result.push_back(*intermediate);
}

int Order::GetSourceIdByIntermediateId(int interId) const
{
    // The first element in formula order wins when two share an intermediate. The source comes
    // from the element's row, so a list set by scripts has no effect here.
    for (size_t i = 0; i < mElementIds.size(); ++i)
        if (const int* const intermediate = mIntermediateIds.Find(mElementIds[i]);
            intermediate && *intermediate == interId)
            return mElements[i]->food_source();
    return 0;
}

std::vector<int> Order::GetElementsAction() const
{
    const auto& icons = mLife.formula->element_operation_icon();
    std::vector<int> actions(icons.begin(), icons.end());
    // Pads with 0 or cuts off, so that there is one entry for each element: icons 7, 8 for three
    // elements become 7, 8, 0.
    actions.resize(mElements.size());
    return actions;
}

std::vector<int> Order::GetElementsIconPath() const
{
    std::vector<int> icons;
    for (const RES::PB_Element* element : mElements)
        icons.push_back(element->icon());
    return icons;
}

// The final order of a customer table

bool Order::IsRevealed(size_t element, Team team) const
{
    return mLife.special && element < mRevealedTo.size() && mRevealedTo[element] == team;
}

void Order::GetFinalElements(Team team, std::vector<const RES::PB_Element*>& elements) const
{
    elements.clear();
    for (size_t i = 0; i < mElements.size(); ++i)
        if (IsRevealed(i, team))
            elements.push_back(mElements[i]);
}

void Order::GetFinalElementIds(Team team, std::vector<int>& ids) const
{
    for (size_t i = 0; i < mElementIds.size(); ++i)
        if (IsRevealed(i, team))
            ids.push_back(mElementIds[i]);
}

int Order::UnKnowElementsCount(Team team) const
{
    // An entry holds a single team, so an element revealed to another team counts as unknown too:
    // three entries of which one names this team give 2.
    return mLife.special ? static_cast<int>(std::ssize(mRevealedTo) - std::ranges::count(mRevealedTo, team)) : 0;
}

void Order::FinalOrderRefresh(const Order* normalOrder, Player* player)
{
    if (normalOrder->Special())
        return;

    // Order 2 uncovers element 0, order 3 element 1. A later reveal replaces the earlier team. An
    // id outside the list reveals nothing, though the event still goes out.
    const int slot = normalOrder->OrderId() - FirstNormalOrderId;
    if (slot >= 0 && slot < std::ssize(mRevealedTo))
        mRevealedTo[slot] = player->GetTeam();
    DispatchEvent(EventToView::EVT_REFRESH_FINAL_ORDER, this);
}

} // namespace brigade

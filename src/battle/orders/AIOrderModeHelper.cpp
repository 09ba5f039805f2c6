/*
 * Answers which cooking steps lead to the ordered dishes, what an order needs from each kind of
 * container, and which order a finished dish fits. Init walks the recipes of the mode's order
 * group once and files each step in mCookActions under the food it starts from; the lookups by
 * food read from there. The container queries walk the element tables backwards instead. The
 * customer checks also need the mode given to Init, and they work in the customer race alone.
 */
#include "battle/orders/AIOrderModeHelper.h"

#include "battle/engine/DbStageManager.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/entities/food/Food.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderCustomerMode.h"
#include "battle/tables/DataFormula.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include <algorithm>

#include "battle_mode_info.pb.h"
#include "element.pb.h"

namespace brigade
{

namespace
{

/// No recipe has as many steps; a walk that gets this far is going round a cycle in the tables.
constexpr int MaxChainLength = 64;

/// Walks back from an element to the one that a kind of container produced; 0 when it never was in one.
int ElementMadeIn(int elementId, AIContainerType type)
{
    // Gives the product of the container, not what went in. If 10 becomes 20 in a pot and 20
    // becomes 30 on a board, asking for the pot with 30 steps back once and returns 20.
    const DbStageManager* const stage = DbStageManager::Instance();
    for (int step = 0; step < MaxChainLength; ++step)
    {
        const RES::PB_Element* const element = stage->GetElement(elementId);
        const RES::PB_ElementsTransform* const transform = element ? stage->GetElementPreTransform(element) : nullptr;
        if (!transform)
            break;
        if (transform->transform_type() == static_cast<int>(type))
            return elementId;
        elementId = transform->element_id();
    }
    return 0;
}

void AppendElementsMadeIn(std::span<const int> elementIds, AIContainerType type, std::vector<int>& outList)
{
    for (const int id : elementIds)
    {
        // A plate takes the finished elements as they are. For other containers, elements that
        // were not made in one are left out, and equal elements stay in the list as often as they
        // occur.
        if (type == AIContainerType::Plate)
            outList.push_back(id);
        else if (const int made = ElementMadeIn(id, type))
            outList.push_back(made);
    }
}

/// Whether a dish has the size of a final order and every element that the team knows of it, while some are unknown.
bool FitsWhatIsKnown(const Order& order, std::span<const int> dish, Team team)
{
    // An order of which everything is known is refused here; it has to be matched in full
    // elsewhere.
    if (std::ssize(dish) != order.GetElementsCount() || order.UnKnowElementsCount(team) == 0)
        return false;

    // Kept only for its capacity.
    static std::vector<int> known;
    // The list is shared by all calls, so it is emptied first, and two threads must not be in here
    // at once.
    known.clear();
    order.GetFinalElementIds(team, known);
    // Compares how often each element occurs, not just whether it does: known 5 and 5 does not fit
    // a dish of 5 and 7, but known 5 does.
    return std::ranges::all_of(known,
                               [&](int id) { return std::ranges::count(known, id) <= std::ranges::count(dish, id); });
}

} // namespace

// The mode is stored first because SetCookActions reads its orders. Only the pointer is kept, so
// the mode must live until Reset or the next Init.
void AIOrderModeHelper::Init(const OrderBaseMode& orderMode)
{
    mOrderMode = &orderMode;
    mCookActions.clear();
    SetCookActions();
}

void AIOrderModeHelper::Reset()
{
    EvolutionManager::LogTrack(TraceId::OrderHelperReset);
    mOrderMode = nullptr;
    mCookActions.clear();
}

void AIOrderModeHelper::SetCookActions()
{
    DataManager* const tables = DataManager::Instance();
    std::vector<int> handled;
    for (const auto& entry : mOrderMode->Data()->PBOrder().order_group().single_order_config_array())
    {
        const auto* formula = tables->Get<RES::PB_Formula>(entry.order_id());
        if (!formula)
            continue;
        for (const int id : formula->element_ids())
        {
            // Dishes share elements, and recording one again would file its whole chain a second
            // time.
            if (std::ranges::find(handled, id) != handled.end())
                continue;
            handled.push_back(id);
            // An element that is its own source is used raw and has no steps.
            if (const auto* element = tables->Get<RES::PB_Element>(id); element && element->food_source() != id)
                RecordChain(element->food_source(), id);
        }
    }
}

// Follows the actions from the raw food towards the element until none is left. For 10 to 20 to
// 30, the first action is filed under 10 with result 20, the second under 20 with result 30.
// Elements that share their first steps file these more than once.
void AIOrderModeHelper::RecordChain(int sourceId, int elementId)
{
    const DbStageManager* const stage = DbStageManager::Instance();
    int current = sourceId;
    for (int step = 0; step < MaxChainLength; ++step)
    {
        const CookingFoodAction action = stage->GetElementAction(current, elementId);
        if (action == CookingFoodAction::NoAction)
            return;

        // Taken before current moves on, as a step belongs to the food it is applied to. Both
        // lists grow together, so that one index fits both.
        CookSteps& steps = mCookActions[current];
        current = stage->GetNextElementId(current, action);
        steps.actions.push_back(action);
        steps.results.push_back(current);
    }
}

// The span points into mCookActions and must not be kept past Reset or the next Init. It is empty
// for a food without recorded steps.
std::span<const CookingFoodAction> AIOrderModeHelper::GetFoodAction(int foodId) const
{
    if (const CookSteps* const steps = mCookActions.Find(foodId))
        return steps->actions;
    return {};
}

CookingFoodAction AIOrderModeHelper::GetFoodAction(int elementId, const Order* order)
{
    if (!order)
        return CookingFoodAction::NoAction;
    // The order's elements are tried in their sequence, and the first that yields an action
    // decides, even if others would yield one too.
    for (const int id : order->ElementIds())
    {
        const CookingFoodAction action = DbStageManager::Instance()->GetInvertElementTransformAction(id, elementId);
        if (action != CookingFoodAction::NoAction)
            return action;
    }
    return CookingFoodAction::NoAction;
}

int AIOrderModeHelper::GetNextFoodId(int foodId, CookingFoodAction action) const
{
    const CookSteps* const steps = mCookActions.Find(foodId);
    // Repeated entries do no harm to the search, because the result was looked up from the same
    // food and action. An unknown food or action gives 0.
    for (size_t i = 0; steps && i < steps->actions.size(); ++i)
        if (steps->actions[i] == action)
            return steps->results[i];
    return 0;
}

// Results are added to outList, which the caller has to empty if needed. A special order adds
// nothing.
void AIOrderModeHelper::GetOrderInContainerIds(const Order* order, AIContainerType type, std::vector<int>& outList)
{
    if (!order || order->Special())
        return;
    // For the order's own container the order itself supplies the intermediate elements; for
    // others they are found by walking back.
    if (type == order->AssContainer())
        order->GetElementIntermediatedIds(outList);
    else
        AppendElementsMadeIn(order->ElementIds(), type, outList);
}

void AIOrderModeHelper::GetOrderInContainerIdsCustomer(const Order* order, AIContainerType type,
                                                       const std::vector<int>* guessOrder, std::vector<int>& outList)
{
    if (!order)
        return;
    // Without a guess, even a special order is read by its own elements. With one, the guess
    // replaces the elements of a special order, and a normal order ignores it.
    if (!guessOrder)
        AppendElementsMadeIn(order->ElementIds(), type, outList);
    else if (order->Special())
        AppendElementsMadeIn(*guessOrder, type, outList);
    else
        GetOrderInContainerIds(order, type, outList);
}

Order* AIOrderModeHelper::CheckFood(std::span<Order* const> orders, const Food* food)
{
    return food ? OrderBaseMode::FirstMatch(orders, food->ElementIds()) : nullptr;
}

// Without a mode the check fails as Invalid, so callers may use mOrderMode once it has passed.
bool AIOrderModeHelper::CheckCustomerRace() const
{
    const FightMode mode = mOrderMode ? mOrderMode->GetFightMode() : FightMode::Invalid;
    if (mode != FightMode::CustomerRace)
        Debugger::LogError("[CheckFoodCustomer] error FightMode = {0} !!!!", static_cast<int>(mode));
    return mode == FightMode::CustomerRace;
}

Order* AIOrderModeHelper::CheckFoodCustomer(std::span<Order* const> orders, const Food* food, Team team,
                                            std::span<const int> trialIds) const
{
    if (!CheckCustomerRace())
        return nullptr;
    // An exact match among the given orders goes first; a partly known final order is the
    // fallback.
    Order* const order = CheckFood(orders, food);
    return order ? order : CheckSurfaceFoodCustomer(food, team, trialIds);
}

Order* AIOrderModeHelper::CheckSurfaceFoodCustomer(const Food* food, Team team, std::span<const int> trialIds) const
{
    if (!CheckCustomerRace() || !food)
        return nullptr;

    // The cast relies on the mode check above, which has to stay in front of it.
    const auto& book = static_cast<const OrderCustomerMode&>(*mOrderMode);
    for (const int table : book.Tables())
    {
        // A table's final order is considered only when its normal orders are done. Orders listed
        // in trialIds are passed over, so another table can be found.
        Order* const order = book.GetNormalOrders(table).empty() ? book.GetFinalOrder(table) : nullptr;
        if (order && std::ranges::find(trialIds, order->OrderId()) == trialIds.end() &&
            FitsWhatIsKnown(*order, food->ElementIds(), team))
            return order;
    }
    return nullptr;
}

} // namespace brigade

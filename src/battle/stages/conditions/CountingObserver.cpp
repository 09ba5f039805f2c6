/*
 * Turns game events into one number for the condition's team. Start subscribes to the single event
 * that fits the condition's type; its handler filters by team, and for some kinds by food or
 * container, then calls ChangeValue or CountAt. Kinds with a time window remember recent event
 * times and report the best window so far, while the others keep a running total. The base class's
 * ChangeValue then shows the number, judges the stars and finishes the condition at its limit.
 */
#include "battle/stages/conditions/CountingObserver.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/orders/Order.h"
#include "events/EventToLogic.h"

#include <algorithm>

#include <element.pb.h>

namespace brigade
{

namespace
{

/// More events than a window holds in play, so that a step allocates nothing.
constexpr size_t WindowCapacity = 64;

// No value means that the kind counts without a window. That differs from a window of 0, which is
// what missing parameters give a timed kind: there, only events with the same time count together.
std::optional<int> WindowOf(const OverCondition& condition)
{
    const int length = condition.specialParams.empty() ? 0 : condition.specialParams.front();
    switch (condition.type)
    {
    case OverConditionType::GetFoodSecond:
    case OverConditionType::CutFoodSecond:
    case OverConditionType::CookSecond:
        return length * 1000;
    case OverConditionType::WashSecond:
        return length; // the only one that the tables give in milliseconds
    default:
        return std::nullopt;
    }
}

} // namespace

// With special parameters {5, 101, 102}, GetFoodSecond gets a window of 5000 and the target foods
// 101 and 102. Plain GetFood gets the same targets and ignores the 5.
CountingObserver::CountingObserver(const OverCondition& condition)
    : OverObserver(condition), mWindow(WindowOf(condition))
{
    if (mWindow)
        mTimes.reserve(WindowCapacity);

    // The first number is the window's, also for the kind that has none.
    if (!condition.specialParams.empty())
        mTargetFoodIds.assign(condition.specialParams.begin() + 1, condition.specialParams.end());
}

void CountingObserver::Start()
{
    using Self = CountingObserver;
    // The timed and untimed forms of a kind share a handler, since CountAt tells them apart by
    // mWindow. A new kind needs a case here as well as its row in KindOf; without the case it is
    // created but hears nothing.
    switch (ObserverType())
    {
    case OverConditionType::Expire:
        return ListenTo(EventToLogic::EVT_ORDER_TIME_OUT_LOGIC, Listen<&Self::RecipeExpire>(this));
    case OverConditionType::Dead:
        return ListenTo(EventToLogic::EVT_PLAYER_DEATH_TO_LOGIC, Listen<&Self::OnPlayerDeathHandle>(this));
    case OverConditionType::Burn:
        return ListenTo(EventToLogic::EVT_FOOD_COOK_OVER, Listen<&Self::OnTeamEvent>(this));
    case OverConditionType::Bin:
        return ListenTo(EventToLogic::EVT_ENTITY_TO_BIN, Listen<&Self::OnToBin>(this));
    case OverConditionType::TipScore:
        return ListenTo(EventToLogic::EVT_CHANGE_SCORE_TIP, Listen<&Self::OnTip>(this));
    case OverConditionType::PassFood:
        return ListenTo(EventToLogic::EVT_PASS_FOOD, Listen<&Self::OnTeamEvent>(this));
    case OverConditionType::GetFood:
    case OverConditionType::GetFoodSecond:
        return ListenTo(EventToLogic::EVT_GET_FOOD, Listen<&Self::GetFoodSource>(this));
    case OverConditionType::CutFood:
    case OverConditionType::CutFoodSecond:
        return ListenTo(EventToLogic::EVT_CUT_FOOD, Listen<&Self::CutFood>(this));
    case OverConditionType::Cook:
    case OverConditionType::CookSecond:
        return ListenTo(EventToLogic::EVT_COOK_FOOD, Listen<&Self::CookFood>(this));
    case OverConditionType::Wash:
    case OverConditionType::WashSecond:
        return ListenTo(EventToLogic::EVT_WASH_PLATE, Listen<&Self::WashPlate>(this));
    case OverConditionType::FinishOrder:
        return ListenTo(EventToLogic::EVT_FINISH_ORDER_LOGIC, Listen<&Self::FinishOrder>(this));
    case OverConditionType::UseSkill:
        return ListenTo(EventToLogic::EVT_USE_SKILL, Listen<&Self::OnTeamEvent>(this));
    default:
        return;
    }
}

void CountingObserver::OnTeamEvent(Team team)
{
    if (team == GetTeam())
        ChangeValue(mValue + 1);
}

void CountingObserver::RecipeExpire(Order* order)
{
    if (order)
        OnTeamEvent(order->GetTeam());
}

void CountingObserver::OnPlayerDeathHandle(int guid)
{
    // A guid that finds nothing is ignored, so the death has to be announced while the chef can
    // still be looked up.
    if (const AbstractMoveable* chef = MoveableManager::Instance()->GetMoveable(guid))
        OnTeamEvent(chef->GetTeam());
}

void CountingObserver::OnToBin(Team team)
{
    // A bin of no team counts against every team.
    OnTeamEvent(team == Team::NoTeam ? GetTeam() : team);
}

// Adds the amount instead of 1, so the limit and the star thresholds are sums of tips: 3 and then
// 4 bring the value to 7.
void CountingObserver::OnTip(int tip, Team team)
{
    if (team == GetTeam())
        ChangeValue(mValue + tip);
}

void CountingObserver::GetFoodSource(Team team, int foodGuid, int time)
{
    if (team == GetTeam() && IsTargetFood(foodGuid))
        CountAt(time);
}

void CountingObserver::CutFood(uint64_t playerId, int time)
{
    // The event names only the player, so the team has to come from the chef.
    const Player* chef = MoveableManager::Instance()->GetPlayerByPlayerId(playerId);
    if (chef && chef->GetTeam() == GetTeam())
        CountAt(time);
}

void CountingObserver::CookFood(int containerGuid, int time)
{
    const AbstractContainer* container = MoveableManager::Instance()->GetContainer(containerGuid);
    // The container is judged at the moment of the event: one that is not working by then does not
    // count.
    if (container && container->GetTeam() == GetTeam() && container->Working())
        CountAt(time);
}

void CountingObserver::WashPlate(Team team, int time)
{
    if (team == GetTeam())
        CountAt(time);
}

void CountingObserver::FinishOrder(Team team, bool, int, int)
{
    OnTeamEvent(team);
}

// Accepts a food with at most one element id and at least one database row, whose source must be
// among the targets. An empty target list matches nothing, so the condition then stays at its
// value.
bool CountingObserver::IsTargetFood(int guid) const
{
    const Food* food = MoveableManager::Instance()->Get<Food>(guid);
    if (!food || food->ElementIds().size() > 1 || food->ElementDbs().empty())
        return false;
    return std::ranges::count(mTargetFoodIds, food->ElementDbs().front()->food_source()) > 0;
}

void CountingObserver::CountAt(int time)
{
    if (!mWindow)
        return ChangeValue(mValue + 1);

    const auto isInside = [&](int earlier) { return time - earlier <= *mWindow; };
    // Drops the times that have left the window. The search stops at the first time still inside,
    // which relies on events arriving in time order. With a window of 5000 and times 1000 and
    // 4000, an event at 6000 keeps both, while one at 6500 drops 1000 and leaves two entries.
    mTimes.erase(mTimes.begin(), std::ranges::find_if(mTimes, isInside));
    mTimes.push_back(time);
    // The maximum keeps the best window reached, so the value does not sink when old events drop
    // out.
    ChangeValue(std::max(mValue, static_cast<int>(mTimes.size())));
}

} // namespace brigade

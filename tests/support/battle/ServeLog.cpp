/*
 * Keeps one record per team from two sources: the finish event adds dishes and resets the pause,
 * and CountPauses lengthens it once per step. Watch drives both by running the battle; whoever
 * runs it himself must call CountPauses after each step.
 */
#include "support/battle/ServeLog.h"

#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "support/battle/LocalBattle.h"

#include "element.pb.h"

namespace brigade
{

ServeLog::ServeLog() : mServes(EventManager.Subscribe(EventToLogic::EVT_FINISH_ORDER, Listen<&ServeLog::OnServe>(this)))
{
}

bool ServeLog::Watch(LocalBattle& battle, const std::function<void()>& beforeStep)
{
    // The limit of 900 seconds ends the loop for a battle that would not finish.
    while (!battle.IsOver() && battle.Step() < Seconds(900))
    {
        if (beforeStep)
            beforeStep();
        battle.Run();
        CountPauses();
    }
    return battle.IsOver();
}

void ServeLog::CountPauses()
{
    const OrderManager& orders = *OrderManager::Instance();
    for (const auto& [team, controller] : TeamManager::Instance()->TeamDataDict())
    {
        // In customer mode the orders are not kept by team, so one open order counts for each team
        // still in play.
        const bool hasOrders =
            orders.CustomerMode() ? !orders.GetOrderCustomer().empty() : !orders.GetOrders(team).empty();
        // The pause stands still here and is not reset: 40 steps with orders, 10 without and 5
        // more with them make 45.
        if (team == Team::NoTeam || !hasOrders || controller->Lose())
            continue;
        Record& record = teams[team];
        // A dish served in this step has already set the pause to 0, so it becomes 1 if orders
        // remain.
        record.longestPause = std::max(record.longestPause, ++record.pause);
    }
}

int ServeLog::LongestPause() const
{
    int longest = 0;
    for (const auto& [team, record] : teams)
        longest = std::max(longest, record.longestPause);
    return longest;
}

int ServeLog::Dishes() const
{
    int dishes = 0;
    for (const auto& [team, record] : teams)
        dishes += record.dishes;
    return dishes;
}

void ServeLog::OnServe(Order* order, StationCustomer* /*table*/, int /*score*/, Player* chef)
{
    Record& record = teams[chef->GetTeam()];
    ++record.dishes;
    record.pause = 0;
    ++dishesByFormula[order->Formula()->id_key()];
}

} // namespace brigade

#pragma once

#include "battle/ai/decisions/AiManager.h"
#include "battle/ai/decisions/CommonCharacterAgent.h"
#include "battle/ai/decisions/PlayerAiComponent.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "support/battle/Kitchen.h"

#include <fmt/core.h>

namespace brigade::robots
{

/// Two sample dishes, by their formulas: boiled tomato and potato, and sliced tomato and cucumber.
enum Dish
{
    Stew = 1,
    Salad = 2
};

/// Rows for a score race that always has so many orders, all for one dish.
inline TableRowTexts OrdersOf(Dish dish, int count, TableRowTexts more = {})
{
    more.emplace_back("battle_order_config",
                      fmt::format("id: 1 single_order_config_array {{ order_id: {} order_weight: 1 order_group_id: -1 }}",
                                  static_cast<int>(dish)));
    more.emplace_back(
        "order", fmt::format("id_key: 1001 first_order_count: {0} min_order_count: {0} max_order_count: {0}", count));
    return more;
}

/// A change to the behaviour of all sample robots.
inline TableRowTexts Behaviour(const std::string& fields)
{
    return {{"robot_behavior_config", "robot_id_key: 1 " + fields}};
}

inline PlayerAiComponent& MindOf(const Kitchen& kitchen, int seat = 0)
{
    return *PlayerAiComponent::Of(&kitchen.Chef(seat));
}

inline std::string_view TreeOf(const Kitchen& kitchen, int seat = 0)
{
    return MindOf(kitchen, seat).Agent()->CurrentTree();
}

inline int DishesOf(const Kitchen& kitchen, int seat)
{
    return GameInfoRecorder::Instance()->GetFinishOrderTimes(kitchen.Chef(seat).PlayerId());
}

} // namespace brigade::robots

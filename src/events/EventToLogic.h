#pragma once

#include "events/DeclaredEvent.h"

#include <cstdint>

namespace brigade
{

class CustomMoveable;
class Food;
class FP;
class Order;
class Player;
class StationCustom;
class StationCustomer;
enum class Team : int;

/// Facts of the simulation for listeners of the logic. EventToLogic.inc declares what each carries.
struct EventToLogic
{
#define EVENT(name, number, ...) static constexpr DeclaredEvent<void(__VA_ARGS__)> name{number};
#define LOGIC_EVENT(name, number, ...) static constexpr LogicEvent<void(__VA_ARGS__)> name{{number}};
#include "events/EventToLogic.inc"
#undef LOGIC_EVENT
#undef EVENT

    // Raised on both buses, with the same numbers.
    static constexpr LogicEvent<void(Team playerTeam, bool inOrder, int time, int orderId)> EVT_FINISH_ORDER_LOGIC{
        {EVT_FINISH_ORDER}};
    static constexpr LogicEvent<void(Order* order)> EVT_ORDER_TIME_OUT_LOGIC{{EVT_ORDER_TIME_OUT}};
};

} // namespace brigade

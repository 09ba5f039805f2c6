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
#include "events/EventToLogic.inc"
#undef EVENT

    /// EVT_FINISH_ORDER as the logic bus has it.
    static constexpr DeclaredEvent<void(Team playerTeam, bool inOrder, int time, int orderId)> EVT_FINISH_ORDER_LOGIC{
        EVT_FINISH_ORDER};
};

} // namespace brigade

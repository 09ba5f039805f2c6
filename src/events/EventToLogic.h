#pragma once

namespace brigade
{

/// Facts of the simulation for listeners of the logic. The note beside a number is what it carries, and on which bus.
struct EventToLogic
{
    static constexpr int EVT_PLAYER_CHOPPING_ACTION = 70001; ///< presentation bus (int, int, FP)
    static constexpr int EVT_PLAYER_PUTIN = 70002;           ///< presentation bus (int, int)
    static constexpr int EVT_ENTITY_TO_BIN = 70003;          ///< logic bus (Team team)
    static constexpr int EVT_FOOD_COOK_OVER = 70004;         ///< logic bus (Team team)
    /// logic bus (int guid); also listened for on the presentation bus with the same arguments
    static constexpr int EVT_PLAYER_DEATH_TO_LOGIC = 70005;
    static constexpr int EVT_PLAYER_UPDATE = 70007;
    static constexpr int EVT_PLAYER_WORK_END = 70008;      ///< presentation bus (int)
    static constexpr int EVT_PLAYER_START_WORK = 70010;    ///< presentation bus (int guid, int state)
    static constexpr int EVT_PLAYER_STOP_WORK = 70011;     ///< presentation bus (int guid)
    static constexpr int EVT_SKILL_END = 70012;            ///< presentation bus (int)
    static constexpr int EVT_FINISH_SPECIAL_ORDER = 70013; ///< presentation bus (Team, Order, uint64)
    static constexpr int EVT_STATION_MOVE = 70014;
    /// presentation bus (Order order, StationCustomer plateStationController, int score, Player playerController);
    /// logic bus (Team playerTeam, bool inOrder, int time, int orderId)
    static constexpr int EVT_FINISH_ORDER = 70015;
    static constexpr int EVT_SEND_FOOD = 70016;
    static constexpr int EVT_ORDER_TIME_OUT = 70017; ///< presentation bus (Order order); logic bus (Order order)
    static constexpr int EVT_END_RESET_STAGE_STATUS = 70018;  ///< presentation bus, no arguments
    static constexpr int EVT_BATTLE_LOST_CONNECT = 70019;     ///< presentation bus, no arguments, listened for only
    static constexpr int EVT_REGENERATE_EVENT_POINT = 70020;  ///< presentation bus, no arguments
    static constexpr int EVT_STATION_RELEASE = 70022;         ///< presentation bus (StationCustom)
    static constexpr int EVT_CUSTOM_MOVEABLE_RELEASE = 70023; ///< presentation bus (CustomMoveable)
    static constexpr int EVT_FOOD_TRANSFORM_FINISH = 70025;   ///< presentation bus (Food, int)
    static constexpr int EVT_CHANGED_SCORE = 70027;           ///< logic bus (int total, Team playerTeam)
    static constexpr int EVT_FOOD_WARNING = 70028;            ///< logic bus (Team team, Food food)
    static constexpr int EVT_PLAYER_SERVE = 70029;        ///< presentation bus (Team team, Food food, bool isSuccess)
    static constexpr int EVT_NEW_ORDER = 70030;           ///< presentation bus (Order)
    static constexpr int EVT_CHANGE_SCORE_LAST_M = 70031; ///< logic bus (int score, Team playerTeam)
    static constexpr int EVT_CHANGE_SCORE_TIP = 70032;    ///< logic bus (int score, Team playerTeam)
    static constexpr int EVT_PASS_FOOD = 70033;           ///< logic bus (Team playerTeam)
    static constexpr int EVT_GET_FOOD = 70034;            ///< logic bus (Team playerTeam, int foodGuid, int time)
    static constexpr int EVT_CUT_FOOD = 70035;            ///< logic bus (uint64 playerId, int time)
    static constexpr int EVT_COOK_FOOD = 70036;           ///< logic bus (int parentGuid, int time)
    static constexpr int EVT_WASH_PLATE = 70037;          ///< logic bus (Team team, int time)
    static constexpr int EVT_USE_SKILL = 70038;           ///< logic bus (Team playerTeam)
    static constexpr int EVT_PLAYER_OPTION = 70039;       ///< logic bus (Player player)
};

} // namespace brigade

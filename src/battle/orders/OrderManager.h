#pragma once

#include "battle/orders/AIOrderModeHelper.h"
#include "battle/types/FightMode.h"
#include "battle/types/Team.h"
#include "core/Singleton.h"
#include "fixedpoint/FP.h"

#include <span>
#include <vector>

namespace RES
{
class PB_Formula;
} // namespace RES

namespace brigade
{

class Food;
class Order;
class OrderBaseMode;
class OrderCustomerMode;
class OrderPVEMode;
class OrderSlotMachineMode;
class Player;
class StationCustomer;

/// The battle's entry to orders: it owns the book of the stage's fight mode. What belongs to one mode answers with an
/// empty value in the others, and everything does without a book. Spans of orders are valid until the book changes.
class OrderManager : public Singleton<OrderManager>
{
public:
    /// Opens the book for a stage; false, and a log line, when the mode's rows are missing. Throws std::out_of_range
    /// for a fight mode that does not exist.
    bool Init(int id, FightMode fightMode);
    void Clear() override;
    void Update(FP deltaTime);

    /// The book; null outside a battle.
    OrderBaseMode* Mode() const { return mMode; }
    FightMode GetFightMode() const;

    /// The book as that of one mode; null in any other.
    OrderCustomerMode* CustomerMode() const;
    OrderSlotMachineMode* SlotMachineMode() const;
    OrderPVEMode* PveMode() const;

    // Generation

    /// Switches generation on.
    void PrepareOrder();

    /// Pauses and resumes it.
    void StopPrepareOrder();
    void ContinuePrepareOrder();

    /// Score race and live race: gives a team its next order at once.
    void RefreshTeamOrder(Team team);

    /// Adds an order for a dish. In the customer race the table defaults to the team's first.
    Order* GenerateOrder(const RES::PB_Formula* formula, Team team, StationCustomer* station, bool isFinal);

    // Queries

    /// A team's orders; in the customer race all orders, hidden final ones included.
    std::span<Order* const> GetOrders(Team team) const;

    /// Fills the list with a team's orders; in the customer race with those on display.
    void GetOrders(Team team, std::vector<Order*>& retBuffer) const;

    /// How many that is.
    int GetOrdersCount(Team team) const;

    Order* GetOrder(int orderId, Team team) const;

    /// The order that a customer table shows, or null.
    Order* GetFirstOrder(const StationCustomer* station) const;

    /// Whether a team has an order for these elements; sorts them, so callers outside the step pass a copy.
    bool HasOrder(Team team, std::span<int> elementIds) const;

    // Serving

    /// The order that a dish fulfils for a team, or null.
    Order* CheckFood(const Food* food, Team team) const;

    /// Scores a serve and takes the order out.
    void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate);

    // Lucky cats, by guid

    bool HasOrder(int guid, std::span<const int> elementIds) const;

    /// The cat's order when the dish fulfils it, else null.
    Order* CheckLuckCatFood(int cat, const Food* food) const;
    void FinishLuckyCatOrder(int guid);

    /// Fills the list with the cats' orders; leaves it untouched in other modes.
    void GetLuckyCatOrders(std::vector<Order*>& retBuffer) const;

    // Customer race

    /// The orders on display, and the one of them with that id.
    std::span<Order* const> GetOrderCustomer() const;
    Order* GetOrder(int index) const;

    /// The order that a dish fulfils at a table, or null.
    Order* CheckFoodByStation(const StationCustomer* station, const Food* food) const;

    std::span<Order* const> GetFinalOrders() const;

    /// A table's final order, once it has served all its normal ones.
    Order* GetFinalOrder(int guid) const;
    bool isNormalOrderinished(int guid) const;

    /// Empties the tables between two rounds.
    void PrepareNextRound();

    /// A debug command: a team serves the first final order.
    void FinishSpeOrder(Team team);

    // Slot machine: see OrderSlotMachineMode

    bool EnableUseSlotMachine(Team team) const;
    Order* RandomOrderHandle(Team team, std::span<int> foods, int qualityNum, int nextOrderId);
    void UseSlotMachine(Team team);
    int SlotRefreshTime() const;
    void OnSlotMachineUpdateOrder(Team team, Order* order);
    FP GetGoldPoolNumber() const;
    int TeamGoldNumber(Team team) const;
    int GetGoldOrderAmount(Team team) const;
    int GetSilverOrderAmount(Team team) const;
    int GetGoldFinishedOrderNumber(Team team) const;
    int GetSilverFinishedOrderNumber(Team team) const;

    // Computer chefs: see AIOrderModeHelper

    CookingFoodAction GetFoodAction(int elementId, const Order* order) const;
    std::span<const CookingFoodAction> GetFoodAction(int elementId) const;
    int GetNextFoodId(int foodId, CookingFoodAction action) const;
    Order* CheckFood(std::span<Order* const> orders, const Food* food) const;
    Order* CheckFood(std::span<Order* const> orders, const Food* food, Team team, std::span<const int> trialIds) const;
    Order* CheckSurfaceFood(const Food* food, Team team, std::span<const int> trialIds) const;
    void GetOrderInContainerIds(const Order* order, AIContainerType type, std::vector<int>& list) const;
    void GetOrderInContainerIdsCustomer(const Order* order, AIContainerType type, const std::vector<int>* guessOrder,
                                        std::vector<int>& list) const;

private:
    std::span<Order* const> DisplayedOrders(Team team) const;

    OrderBaseMode* mMode = nullptr;
    AIOrderModeHelper mHelper;
};

} // namespace brigade

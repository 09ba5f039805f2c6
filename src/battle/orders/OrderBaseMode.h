#pragma once

#include "battle/entities/AbstractEventable.h"
#include "battle/types/FightMode.h"
#include "battle/types/Team.h"
#include "fixedpoint/FP.h"

#include <array>
#include <span>
#include <vector>

namespace RES
{
class PB_Formula;
class SingleOrderConfig;
} // namespace RES

namespace brigade
{

class DataFormula;
class Food;
class Order;
class Player;
class PropertyData;
class StationCustomer;

/// An order book: a list of orders for each team, filled on a countdown by weighted draws. Each fight mode derives its
/// own, which says what a serve and a time-out are worth. Spans of orders are valid until the book changes.
class OrderBaseMode : public AbstractEventable
{
public:
    explicit OrderBaseMode(FightMode fightMode) : mFightMode(fightMode) {}

    /// Opens the book for the teams of the registered chefs. The stage must have the rows of this fight mode.
    virtual void Init(int battleId);
    void Clear() override;

    /// Empties the book and switches generation off; ids start at 1 again.
    void ResetInfo();

    /// Once generation is on: gives the teams that are due their orders, then steps every order.
    virtual void Update(FP deltaTime);

    const DataFormula* Data() const { return mLife.data; }
    FightMode GetFightMode() const { return mFightMode; }

    // Generation

    /// Switches generation on.
    void PrepareOrder() { mLife.isPrepareOrder = true; }

    /// Pauses and resumes it; the orders' clocks run on.
    void StopPrepareOrder() { mLife.isStopOrder = true; }
    void ContinuePrepareOrder() { mLife.isStopOrder = false; }

    /// One step of the teams' countdowns.
    void PrepareOrder(FP deltaTime);

    /// How many orders a team that is due gets now: the opening number once, then 1.
    virtual int GetGenOrderNum();

    /// Gives a team its next order at once, and restarts its countdown.
    void RefreshTeamOrder(Team team);

    /// Does so when the team holds fewer orders than the minimum, unless generation is paused.
    void TeamGenMinOrder(Team team);

    /// Draws the dish for a position in a team's sequence; null when there is none.
    const RES::SingleOrderConfig* GenerateNextFormula(int nextIdx, Team team);

    /// Adds an order for a dish; null without one. Table and mark are for the customer race.
    virtual Order* GenerateOrder(const RES::PB_Formula* formula, Team team, StationCustomer* station, bool isFinal);

    /// The milliseconds from a team's latest order to its next.
    FP CalcuNextOrderTime(Team team) const;

    // Queries

    /// A team's orders, in the order of display and of matching.
    virtual std::span<Order* const> GetOrders(Team team) const;
    virtual Order* GetOrder(int orderId, Team team) const;

    /// The order that a customer table shows, or null.
    virtual Order* GetFirstOrder(const StationCustomer* station) const;

    /// Whether a team has an order for these elements; sorts them when it has any order.
    bool HasOrder(Team team, std::span<int> elementIds) const;

    /// Whether the lucky cat of that guid asks for them.
    virtual bool HasOrder(int guid, std::span<const int> elementIds) const;

    /// The order that a dish fulfils, or null.
    virtual Order* CheckFood(const Food* food, Team team) const;
    Order* CheckFoodIds(std::span<const int> foodMaterialIds, Team team) const;
    virtual Order* CheckLuckCatFood(int cat, const Food* food) const;

    /// The first of these orders that asks for the elements, or null.
    static Order* FirstMatch(std::span<Order* const> orders, std::span<const int> elementIds);

    // Serving and removal

    /// Scores a serve and takes the order out.
    virtual void FinishOrder(Player* player, StationCustomer* table, Order* order, Food* food, bool hasPlate) = 0;

    /// Takes the order of the lucky cat of that guid out.
    virtual void FinishLuckyCatOrder(int /*guid*/) {}

    /// Takes an order out as served or as destroyed; false when its team's list does not hold it.
    virtual bool RemoveOrder(Order* order, bool finish);

    /// Destroys an order and takes it off the display.
    void DeleteOrder(Order* order);
    void DeleteTeamOrder(Team team);

    /// Hears every time-out.
    virtual void OnOrderTimeOut(Order* order);

protected:
    /// What the book keeps for a team.
    struct TeamOrders
    {
        std::vector<Order*> orders;
        bool isOpen = false;
        int generated = 0; ///< orders so far
        int faulty = 0;    ///< the last order, counted like these, that the tables could not give
        FP timer = 0;      ///< milliseconds until the next one
    };

    /// One entry for each team, NoTeam included.
    static constexpr size_t TeamSlots = 5;

    /// A bound on what a damaged table can ask of one step.
    static constexpr int MaxOrdersAtOnce = 1000;

    int BattleId() const { return mLife.battleId; }
    bool IsPrepareOrder() const { return mLife.isPrepareOrder; }
    bool IsStopOrder() const { return mLife.isStopOrder; }
    bool IsFirstOrder() const { return mLife.isFirstOrder; }
    void EndFirstOrder() { mLife.isFirstOrder = false; }

    /// The teams of the chefs, in the order of their first seats.
    std::span<const Team> Teams() const { return mTeams; }

    /// A team's part of the book; null while it has none.
    TeamOrders* FindTeam(Team team);
    const TeamOrders* FindTeam(Team team) const;

    /// The same, opened if need be; null for a number that is no team.
    TeamOrders* OpenTeam(Team team);

    /// An order from the pool, to be reset, and the id for it.
    Order* AllocateOrder();
    int NextOrderId() { return mLife.nextOrderId++; }

    /// Returns an order to the pool before the battle ends. Traced.
    void PoolOrder(Order* order);

    /// The dish for a position in a team's sequence.
    virtual const RES::SingleOrderConfig* NextTeamFormula(int nextIdx, Team team);

    /// The formula that a drawn entry names; null without an entry or a row.
    static const RES::PB_Formula* FormulaOf(const RES::SingleOrderConfig* entry);

    /// The first of these orders with that id, or null.
    static Order* FindById(std::span<Order* const> orders, int orderId);

    /// Steps every order, the newest first.
    void UpdateOrders(FP deltaTime);

    /// Takes an order out of its team's list and the book's; false when the team's list does not hold it.
    bool Unlist(Order* order);

    // Steps of a serve and a time-out, which the modes put together, each in its own order.

    static void ShowPoints(Player* player, StationCustomer* table, FP value, FP tips);
    static void AddScore(Team team, Player* player, FP score);
    static void AnnounceServe(Player* player, StationCustomer* table, Order* order, FP score);
    static void AnnounceTips(Player* player, FP tips);
    void AnnounceServeToConditions(Player* player, const Order* order) const;
    /// The same where the orders that the chef could serve, oldest first, are not his team's.
    static void AnnounceServeToConditions(Player* player, const Order* order, std::span<Order* const> openOrders);
    static void RecordScoreTime(Player* player, FP score);
    void RefillAndRemove(Team refilled, Player* player, Order* order);
    static void ChargeTimeOut(Order* order);

    std::vector<Order*> mAllOrders; ///< of all teams, oldest first

private:
    struct Life
    {
        const DataFormula* data = nullptr;
        int battleId = 0;
        int nextOrderId = 1;
        bool isPrepareOrder = false;
        bool isStopOrder = false;
        bool isFirstOrder = true;
    };

    const FightMode mFightMode;
    Life mLife;
    std::vector<Team> mTeams;
    std::array<TeamOrders, TeamSlots> mTeamOrders;
    std::vector<Order*> mOwned;               ///< all that were taken from the pool, in the book or not
    std::vector<PropertyData*> mOrphanedData; ///< of pooled orders; given back when the battle ends
};

} // namespace brigade

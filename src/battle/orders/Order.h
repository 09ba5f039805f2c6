#pragma once

#include "battle/entities/AbstractGuidObject.h"
#include "battle/orders/OrderQuality.h"
#include "battle/types/AIContainerType.h"
#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "fixedpoint/FP.h"

#include <span>
#include <utility>
#include <vector>

namespace RES
{
class PB_Element;
class PB_Formula;
} // namespace RES

namespace brigade
{

class Player;
class PropertyData;
class StationCustomer;

/// What serving an order earns.
struct OrderGain
{
    FP value;
    FP tips;

    FP Total() const { return value + tips; }
};

/// A dish that a customer asks for, with a clock that runs towards a time-out. One that has left its book stays
/// readable until the round or the battle is cleared; only a lucky cat's goes back to the pool when it is served.
class Order : public AbstractGuidObject
{
public:
    /// Starts a new life with a new guid.
    void Reset(const RES::PB_Formula& formula, Team team, int orderId, bool special);

    /// The same for an order of a customer table in the customer race.
    void Reset(const RES::PB_Formula& formula, Team team, int orderId, StationCustomer* table, bool special);

    /// The same for an order of a lucky cat, which shows its orders itself.
    void ResetLuckyCat(const RES::PB_Formula& formula, Team team, int orderId);

    /// 1, 2, 3 ... within its book.
    int OrderId() const { return mLife.orderId; }
    Team GetTeam() const { return mLife.team; }
    const RES::PB_Formula* Formula() const { return mLife.formula; }

    /// For the scripts: its elements stay those of the formula that it began with.
    void SetFormula(const RES::PB_Formula& formula) { mLife.formula = &formula; }

    /// Its prices and speeds; null once it is destroyed.
    PropertyData* Data() const { return mLife.data; }

    /// Hands them over to the caller, who has to give them back to their pool.
    PropertyData* DetachData() { return std::exchange(mLife.data, nullptr); }

    /// Whether it is the final order of a customer table.
    bool Special() const { return mLife.special; }

    /// Its table in the customer race, else null.
    StationCustomer* PlateStationController() const;
    int TableGuid() const { return mLife.tableGuid; }

    OrderQuality Quality() const { return mLife.quality; }
    void SetQuality(OrderQuality quality) { mLife.quality = quality; }

    /// Where the dish is put together.
    AIContainerType AssContainer() const { return mLife.assContainer; }
    void SetAssContainer(AIContainerType type) { mLife.assContainer = type; }

    /// A value that scripts keep here.
    FP PrimitiveSum() const { return mLife.primitiveSum; }
    void SetPrimitiveSum(FP sum) { mLife.primitiveSum = sum; }

    /// For the scripts; the battle never sets it.
    bool GenerateSkill() const { return false; }

    // The clock

    /// Steps its buffs, announces it if need be, and runs its clock, except in the customer race.
    void Update(FP deltaTime);

    /// Runs the clock, with its warning and its time-out.
    void AddTime(FP deltaTime);
    void ChangeStopTimeCount(bool stopTimeCount) { mLife.stopped = stopTimeCount; }

    /// Counts a time-out and starts the clock again; the book decides what else follows.
    void TimeOut();
    void OrderStartWarning();
    void OrderStopWarning();

    FP Time() const { return mLife.time; }
    void SetTime(FP time) { mLife.time = time; }

    /// The clock's value at which it times out.
    FP OrderWaitTime() const { return mLife.waitTime; }
    void SetOrderWaitTime(FP time) { mLife.waitTime = time; }

    /// Whether the warning is on.
    bool Reminded() const { return mLife.reminded; }
    void SetReminded(bool reminded) { mLife.reminded = reminded; }

    FP TimeOutTimes() const { return mLife.timeOuts; }

    /// The share of its time that has run; 0 after a time-out.
    FP TimePercent() const;

    /// The share of the tips lost by waiting, from 0 to -1; 0 after a time-out.
    FP TipsDegree() const;

    // Announcement and end

    /// Announces it, once.
    void NotifyUiOrder();

    /// Marks it as announced without an event.
    void HasNotifyUIOrder() { mLife.announced = true; }

    /// Finishes or destroys it.
    void Remove(bool isFinish);

    /// Marks it as served, tells the view and destroys it.
    void Finish();
    bool HasFinish() const { return mLife.finished; }

    /// Marks it as destroyed and gives its property data back.
    void OnDestroy();
    bool IsDestroyed() const { return mLife.destroyed; }
    void SetIsDestroyed(bool destroyed) { mLife.destroyed = destroyed; }

    /// What a chef earns by serving it now.
    OrderGain GetGain(Player* player, bool hasPlate) const;

    // The dish

    /// The rows of its elements in the formula's order, none of them null.
    std::span<const RES::PB_Element* const> GetDataElements() const { return mElements; }
    int GetElementsCount() const { return static_cast<int>(mElements.size()); }

    /// Their ids; the second form appends them.
    std::span<const int> ElementIds() const { return mElementIds; }
    void GetDataElementIds(std::vector<int>& ids) const;

    /// The raw food that each element comes from. Scripts may set another list, of any length.
    std::span<const int> ElementSourceIds() const { return mSourceIds; }
    void SetElementSourceIds(std::vector<int> ids) { mSourceIds = std::move(ids); }

    /// Whether these are its elements, in any order, each as often.
    bool Matches(std::span<const int> elementIds) const;

    /// The same, but sorts the given list: callers outside the step pass a copy.
    bool IsElementsEqual(std::span<int> elementIds) const;

    /// What an element is one step before the dish is put together, or 0.
    int GetElementIntermediatedId(int elementId) const;

    /// Appends that for each element which has one.
    void GetElementIntermediatedIds(std::vector<int>& result) const;

    /// The raw food behind such an intermediate element, or 0.
    int GetSourceIdByIntermediateId(int interId) const;

    /// For the order's card, one entry for each element: the icon of its cooking step, or 0, and its own icon.
    std::vector<int> GetElementsAction() const;
    std::vector<int> GetElementsIconPath() const;

    // The final order of a customer table

    /// For each element, the team that it was revealed to. Scripts may set another list, of any length.
    std::span<const Team> TeamArray() const { return mRevealedTo; }
    void SetTeamArray(std::vector<Team> teams) { mRevealedTo = std::move(teams); }

    /// Fills the list with the elements revealed to a team; none for other orders.
    void GetFinalElements(Team team, std::vector<const RES::PB_Element*>& elements) const;

    /// Appends their ids.
    void GetFinalElementIds(Team team, std::vector<int>& ids) const;

    /// How many elements a team does not know; 0 for other orders.
    int UnKnowElementsCount(Team team) const;

    /// Reveals to a chef's team the element that a served normal order stands for.
    void FinalOrderRefresh(const Order* normalOrder, Player* player);

private:
    struct Life
    {
        const RES::PB_Formula* formula = nullptr;
        PropertyData* data = nullptr;
        int tableGuid = 0;
        int orderId = 0;
        Team team = Team::NoTeam;
        OrderQuality quality = OrderQuality::Normal;
        AIContainerType assContainer = AIContainerType::NoType;
        FP time;
        FP waitTime;
        FP tipsStartReduceTime;
        FP timeOuts;
        FP primitiveSum;
        bool special = false;
        bool reminded = false;
        bool stopped = false;
        bool finished = false;
        bool destroyed = false;
        bool announced = false;
    };

    void ReadElements(const RES::PB_Formula& formula);
    bool IsRevealed(size_t element, Team team) const;

    Life mLife;
    std::vector<const RES::PB_Element*> mElements;
    std::vector<int> mElementIds;
    std::vector<int> mSourceIds;
    OrderedMap<int, int> mIntermediateIds; ///< by element id
    std::vector<Team> mRevealedTo;
};

} // namespace brigade

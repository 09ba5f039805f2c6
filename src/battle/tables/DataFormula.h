#pragma once

#include <functional>
#include <string>

namespace RES
{
class BM_School;
class PB_BMCustomer;
class PB_BMEndless;
class PB_BMPVE;
class PB_BMSlotMachine;
class PB_Order;
} // namespace RES

namespace brigade
{

/// Receives the formula id of an order; true stops the walk.
using OnVisitOrderIds = std::function<bool(int orderId)>;

/// The order rules of a stage, in the battle's units.
class DataFormula
{
public:
    explicit DataFormula(const RES::PB_Order& order) : DataFormula(order, Groups::Normal) {}
    virtual ~DataFormula() = default;

    const RES::PB_Order& PBOrder() const { return mOrder; }
    int Id() const;

    /// How many orders a team gets at first, keeps at least, and holds at most.
    int FormulaFirstNum() const;
    int FormulaMinNum() const;
    int FormulaMaxNum() const;

    /// After its k-th order a team waits RefParam1 * e^(-k * RefParam2) + RefParam3 seconds for the next.
    int RefParam1() const;
    int RefParam2() const;
    int RefParam3() const;

    /// The length of the battle or of a round, in milliseconds.
    int BattleTime() const;

    /// For the scripts' clock display, as the table has them.
    int ShowSecondTime() const;
    int CountDownTime() const;

    /// How many milliseconds before the end the final buff starts, and its key.
    int FinalTime() const;
    const std::string& FinalTimeBuffKey() const;

    /// Live race, in milliseconds: what a serve gives its team and takes from the others, and what a time-out costs.
    int FinishIncreaseTime() const;
    int FinishReduceTime() const;
    int OutReduceTime() const;

    /// Visits every dish that the stage can ask for: the normal group, then the special one if the mode uses it.
    void VisitAllOrderIds(const OnVisitOrderIds& visitor) const;

    /// Whether those groups allow a cuisine.
    bool IsContainGroupId(int groupId) const;

protected:
    /// The order groups that a mode draws from.
    enum class Groups
    {
        Normal,
        NormalAndSpecial
    };

    DataFormula(const RES::PB_Order& order, Groups groups) : mOrder(order), mGroups(groups) {}

private:
    const RES::PB_Order& mOrder;
    Groups mGroups;
};

/// The rules of a customer race.
class DataCustomerRace : public DataFormula
{
public:
    DataCustomerRace(const RES::PB_BMCustomer& row, const RES::PB_Order& order)
        : DataFormula(order, Groups::NormalAndSpecial), mRow(row)
    {
    }

    const RES::PB_BMCustomer& PBCustomer() const { return mRow; }

    /// The customers that it takes to win, for the scripts.
    int WinCondition() const;

    /// The number of rounds.
    int Round() const;

    /// Whether a table shows all its normal orders at once.
    bool AllAppear() const;

private:
    const RES::PB_BMCustomer& mRow;
};

/// The rules of a slot-machine battle.
class DataSlotMachine : public DataFormula
{
public:
    DataSlotMachine(const RES::PB_BMSlotMachine& row, const RES::PB_Order& order)
        : DataFormula(order, Groups::NormalAndSpecial), mRow(row)
    {
    }

    const RES::PB_BMSlotMachine& PBSlotMachine() const { return mRow; }

    /// The ingredients that one spin drops.
    int SlotRefreshFood() const;

private:
    const RES::PB_BMSlotMachine& mRow;
};

/// The rules of an endless challenge.
class DataEndless : public DataFormula
{
public:
    DataEndless(const RES::PB_BMEndless& row, const RES::PB_Order& order) : DataFormula(order), mRow(row) {}

    const RES::PB_BMEndless& PBEndless() const { return mRow; }

private:
    const RES::PB_BMEndless& mRow;
};

/// The rules of a player-versus-environment stage.
class DataPVE : public DataFormula
{
public:
    DataPVE(const RES::PB_BMPVE& row, const RES::PB_Order& order) : DataFormula(order), mRow(row) {}

    const RES::PB_BMPVE& PBPVE() const { return mRow; }

private:
    const RES::PB_BMPVE& mRow;
};

/// The rules of a school stage.
class DataSchool : public DataFormula
{
public:
    DataSchool(const RES::BM_School& row, const RES::PB_Order& order) : DataFormula(order), mRow(row) {}

    const RES::BM_School& PBSchool() const { return mRow; }

private:
    const RES::BM_School& mRow;
};

} // namespace brigade

/*
 * Ties each fight mode to its rules, order book, stage mode, order sorting and report part in one
 * constant table. Callers look a mode up with Find and then work through the function pointers and
 * values of its entry, without a switch of their own. Order books are shared and live on, whereas
 * a stage mode is made anew on each call.
 */
#include "battle/stages/FightModeParts.h"

#include "battle/ai/queries/AiOrder.h"
#include "battle/orders/OrderCustomerMode.h"
#include "battle/orders/OrderEndlessMode.h"
#include "battle/orders/OrderLiveRaceMode.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/orders/OrderScoreRaceMode.h"
#include "battle/orders/OrderSlotMachineMode.h"
#include "battle/stages/modes/CustomerRaceMode.h"
#include "battle/stages/modes/EndlessRaceMode.h"
#include "battle/stages/modes/LiveRaceMode.h"
#include "battle/stages/modes/PVERaceMode.h"
#include "battle/stages/modes/ScoreRaceMode.h"
#include "battle/stages/modes/SlotMachineMode.h"
#include "battle/statistics/FighterTasks.h"
#include "battle/tables/BattleTables.h"
#include "battle/tables/DataFormula.h"

#include <algorithm>

#include "battleinfo.pb.h"

namespace brigade
{

namespace
{

/// As a plain table row: of the same type for every mode.
template <auto GetRules>
const DataFormula* Rules(int key)
{
    // The getters return pointers to their own row types, so their addresses do not fit the
    // table's field. Taking the getter as a template argument gives a plain function in which the
    // returned pointer converts to the base type.
    return GetRules(key);
}

/// Never freed, like the manager that uses it.
template <class Book>
OrderBaseMode* TheBook()
{
    // Made on the first call and returned by each later one, one per book class. Whatever a battle
    // leaves in the book is therefore still there for the next user.
    static Book* const book = new Book;
    return book;
}

template <class Mode>
std::unique_ptr<AbstractStageMode> New()
{
    // Each call makes a new object, which the caller owns.
    return std::make_unique<Mode>();
}

using Tables = BattleTables;

// Fields that an entry leaves out keep the defaults of the struct: Pve has no sorting, so its
// pointer stays null and must be checked before a call, and entries without teamSize get 2.
// Designated initialisers have to follow the order in which the fields are declared. A new mode
// needs its own entry here, or Find returns null for it.
const FightModeParts Modes[] = {
    {
        .mode = FightMode::ScoreRace,
        .rules = Tables::GetDataFormula,
        .orderBook = TheBook<OrderScoreRaceMode>,
        .newStageMode = New<ScoreRaceMode>,
        .sortOrders = AiOrder::SortByTimeLeft,
        .addTask = FighterTasks::AddScoreRace,
    },
    {
        .mode = FightMode::CustomerRace,
        .rules = Rules<Tables::GetDataCustomerRace>,
        .orderBook = TheBook<OrderCustomerMode>,
        .newStageMode = New<CustomerRaceMode>,
        .sortOrders = AiOrder::SortOrderInGrab,
        .addTask = FighterTasks::AddCustomerRace,
    },
    {
        .mode = FightMode::LiveRace,
        .rules = Tables::GetDataFormula,
        .orderBook = TheBook<OrderLiveRaceMode>,
        .newStageMode = New<LiveRaceMode>,
        .sortOrders = AiOrder::SortByElementCount,
        .addTask = FighterTasks::AddLiveRace,
        .teamSize = 1,
    },
    {
        .mode = FightMode::Endless,
        .rules = Rules<Tables::GetDataEndless>,
        .orderBook = TheBook<OrderEndlessMode>,
        .newStageMode = New<EndlessRaceMode>,
        .sortOrders = AiOrder::SortByTimeLeft,
        .addTask = FighterTasks::AddEndless,
    },
    {
        .mode = FightMode::SlotMachine,
        .rules = Rules<Tables::GetDataSlotMachine>,
        .orderBook = TheBook<OrderSlotMachineMode>,
        .newStageMode = New<SlotMachineMode>,
        .sortOrders = AiOrder::SortByQuality,
        .addTask = FighterTasks::AddSlotMachine,
        .teamSize = 1,
    },
    {
        .mode = FightMode::Pve,
        .rules = Rules<Tables::GetDataPve>,
        .orderBook = TheBook<OrderPVEMode>,
        .newStageMode = New<PVERaceMode>,
        .addTask = FighterTasks::AddPve,
        .hasDifficulties = true,
    },
};

} // namespace

const FightModeParts* FightModeParts::Find(FightMode mode)
{
    // Compares the mode field of each entry and stops at the first match, so a second entry for
    // the same mode would have no effect. The result points into the constant table and stays
    // valid for the whole run; callers must not free it.
    const auto* const found = std::ranges::find(Modes, mode, &FightModeParts::mode);
    return found == std::end(Modes) ? nullptr : found;
}

int FightModeParts::RulesKey(const RES::PB_BattleInfo& stage, bool isHard) const
{
    // Without difficulties the stage's own id is the key and isHard is ignored. For a stage with
    // id 12, normal_stage 100 and hard_stage 200, Pve yields 100 or 200, and the other modes yield
    // 12 either way.
    if (!hasDifficulties)
        return stage.id();
    return isHard ? stage.hard_stage() : stage.normal_stage();
}

} // namespace brigade

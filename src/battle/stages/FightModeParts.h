#pragma once

#include "battle/types/FightMode.h"
#include "battle/types/Team.h"

#include <memory>
#include <vector>

namespace RES
{
class PB_BattleInfo;
}

namespace brigade
{

class AbstractStageMode;
class DataFormula;
class Order;
class OrderBaseMode;
struct FighterTask;
struct PlayerRecord;

/// What a fight mode is made of, and what sets it apart. A question that only one place asks is answered there.
struct FightModeParts
{
    FightMode mode;

    /// The order rules of a key as the mode wraps them; null without the rows.
    const DataFormula* (*rules)(int key);
    /// The order book, which serves every battle so that its lists stay allocated.
    OrderBaseMode* (*orderBook)();
    std::unique_ptr<AbstractStageMode> (*newStageMode)();

    /// Brings orders into the working order of computer chefs; null when they stay as they come.
    void (*sortOrders)(std::vector<Order*>& orders, Team team) = nullptr;
    /// Adds the mode's part to the report on a player; null when it has none.
    void (*addTask)(FighterTask& task, const PlayerRecord& record, Team team) = nullptr;

    int teamSize = 2;
    bool hasDifficulties = false; ///< a stage has rules for each difficulty

    /// Null for a number that is no fight mode.
    static const FightModeParts* Find(FightMode mode);

    /// The key of a stage's rules.
    int RulesKey(const RES::PB_BattleInfo& stage, bool isHard) const;
};

} // namespace brigade

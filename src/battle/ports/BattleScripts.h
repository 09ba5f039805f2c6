#pragma once

#include "core/Port.h"

namespace brigade
{

/// The script functions that the battle calls. Skills have a port of their own, ILuaSkillManager.
class BattleScripts : public Port<BattleScripts>
{
public:
    /// A battle is being built; the trace already runs.
    virtual void InitLuaBattle() {}

    /// A battle is being cleared; its objects are already released.
    virtual void ClearLuaBattle() {}

    /// How many stages the player has finished in this round, for analytics.
    virtual int get_cur_round_finished_stage_count() { return 0; }
};

} // namespace brigade

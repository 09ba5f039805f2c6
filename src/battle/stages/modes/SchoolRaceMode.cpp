#include "battle/stages/modes/SchoolRaceMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/tables/DataFormula.h"
#include "battle/types/OverConditionWinType.h"

#include <battle_mode_info.pb.h>

namespace brigade
{

void SchoolRaceMode::Initialize(const DataFormula* data)
{
    StarStageMode::Initialize(data);
    const RES::BM_School& row = static_cast<const DataSchool*>(data)->PBSchool();
    for (const RES::PB_OverCondition& condition : row.over_condition_array())
        if (!TakesStars(static_cast<OverConditionWinType>(condition.outcome_type())))
            mStarts += condition.condition_param().star_param_size();
    AddConditions(row);
}

bool SchoolRaceMode::SetDone()
{
    if (!StarStageMode::SetDone())
        return false;

    SetStageWon(GetStarCount() == mStarts);
    return true;
}

void SchoolRaceMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::SchoolRaceModeClear);
    StarStageMode::Clear();
    mStarts = 0;
}

} // namespace brigade

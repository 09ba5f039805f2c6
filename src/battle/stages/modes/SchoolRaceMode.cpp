/*
 * Adds the conditions of the school row to a star stage and counts it as won only with the full
 * number of stars.
 */
#include "battle/stages/modes/SchoolRaceMode.h"

#include "battle/engine/EvolutionManager.h"
#include "battle/tables/DataFormula.h"

#include <battle_mode_info.pb.h>

namespace brigade
{

void SchoolRaceMode::Initialize(const DataFormula* data)
{
    StarStageMode::Initialize(data);
    AddConditions(static_cast<const DataSchool*>(data)->PBSchool());
}

bool SchoolRaceMode::SetDone()
{
    if (!StarStageMode::SetDone())
        return false;

    // With 3 stars to earn, 2 still lose the stage.
    SetStageWon(GetStarCount() == AllStars());
    return true;
}

void SchoolRaceMode::Clear()
{
    EvolutionManager::LogTrack(TraceId::SchoolRaceModeClear);
    StarStageMode::Clear();
}

} // namespace brigade

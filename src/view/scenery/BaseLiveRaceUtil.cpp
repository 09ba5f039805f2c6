/*
 * Finds the chefs whose teams have newly lost, and remembers those teams in _failedTeam so that a
 * later call passes them over.
 */
#include "view/scenery/BaseLiveRaceUtil.h"

#include "battle/entities/AbstractContainer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/stages/TeamController.h"
#include "battle/stages/TeamManager.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

namespace brigade
{

std::vector<MonoPlayer*> BaseLiveRaceUtil::TakeEliminatedChefs()
{
    std::vector<MonoPlayer*> views;
    for (const AbstractContainer* const chef : MoveableManager::Instance()->GetAllContainers(ContainerType::Player))
    {
        const TeamController* const team = TeamManager::Instance()->GetTeamController(chef->GetTeam());
        // The insert stands last, so a team that still plays is not marked. For two chefs of one
        // lost team, the first insert succeeds and the second fails.
        if (team && team->Lose() && _failedTeam.insert(chef->GetTeam()).second)
            if (auto* const view = MonoMoveableManager::Instance()->GetMonoMoveable<MonoPlayer>(chef->GetGuid()))
                views.push_back(view);
    }
    return views;
}

} // namespace brigade

/*
 * Turns the pointers collected in GuideTargets into a flat list of hints that hold guids, so the
 * result can be kept after the objects are gone.
 */
#include "tutorial/hints/NormalGuide.h"

#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"

namespace brigade
{

std::vector<GuideTarget> NormalGuide::PlayerGuide()
{
    const Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    if (!chef || chef->CheckInState(PlayerStateType::Death))
        return {};
    ChooseNextTarget(*chef);

    std::vector<GuideTarget> candidates;
    // All targets share one action type, whereas each destination takes the type it is filed
    // under.
    for (const AbstractMoveable* const target : GuideTargets.Targets())
        candidates.emplace_back(GuideTargets.TargetType(), target, true);
    for (const auto& [type, places] : GuideTargets.Destination())
        for (const AbstractMoveable* const place : places)
            candidates.emplace_back(type, place, false);
    return candidates;
}

} // namespace brigade

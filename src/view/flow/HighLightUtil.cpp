/*
 * Holds the weights for choosing a target and collects scored stations for display. A round starts
 * with BeginUpdateHighLightInfo, which empties the list, goes on with an AddTarget for each
 * candidate, and ends with the sort.
 */
#include "view/flow/HighLightUtil.h"

#include "battle/engine/EngineBattle.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "view/flow/MonoMoveableManager.h"
#include <algorithm>

namespace brigade
{

void HighLightUtil::SetWeights(int degreeWeight, int distanceWeight)
{
    DegreeWeight = degreeWeight;
    DistanceWeight = distanceWeight;

    const LockStepMode mode = EngineBattle::Instance()->GetLockStepMode();
    Player* const chef = MoveableManager::Instance()->GetSelfPlayer();
    // The new values are kept above in any case, but the chef gets them just in these two modes.
    if (!chef || (mode != LockStepMode::Local && mode != LockStepMode::License))
        return;
    chef->GetHighlightOptions().DegreeWeight = degreeWeight;
    chef->GetHighlightOptions().DistanceWeight = distanceWeight;
}

void HighLightUtil::AddTarget(const Station& target, FP degreeValue, FP degreeWeight, FP distanceValue,
                              FP distanceWeight)
{
    const MonoMoveable* const view = MonoMoveableManager::Instance()->GetMonoMoveable(target.GetGuid());
    // A station without a view is still listed, with a null object. The final weight is the sum of
    // the two weights, so 12 and 30 give 42.
    HighLightInfos.push_back({target.GetGuid(), view ? view->sceneObject : nullptr, degreeValue.AsFloat(),
                              degreeWeight.AsFloat(), distanceValue.AsFloat(), distanceWeight.AsFloat(),
                              (degreeWeight + distanceWeight).AsFloat()});
}

void HighLightUtil::EndUpdateHighLightInfo()
{
    // The highest weight ends up last, and equal weights keep the order in which they were added.
    std::ranges::stable_sort(HighLightInfos, {}, &HighLightInfo::FinalWeight);
}

} // namespace brigade

#pragma once

#include "tutorial/hints/GuideShow.h"

#include <utility>
#include <vector>

namespace brigade
{

class Player;

enum class GuideStepType
{
    None,
    HasContent,
    ServeOrder,
    WashPlate,
    GetSourceFood,
    Cut,
    Max
};

/// Lists the candidates of the target hint. It chooses none by itself: they are what was put into GuideTargets.
class NormalGuide
{
public:
    GuideShow GuideTargets;

    /// Targets first, then destinations; none without a living local chef.
    std::vector<GuideTarget> PlayerGuide();

    // The steps of a choice. None is made, so their answers are fixed.
    void ChooseNextTarget(const Player& /*chef*/) {}
    bool ToGetFoodSource(const Player& /*chef*/) const { return false; }
    bool GetSourceFoodToCut(const Player& /*chef*/) const { return true; }

    /// Counts how often in a row the same step was hinted.
    void SetLastStep(GuideStepType type)
    {
        mStepRepeatTimes = std::exchange(mLastStep, type) == type ? mStepRepeatTimes + 1 : 1;
    }
    int StepRepeatTimes() const { return mStepRepeatTimes; }

private:
    GuideStepType mLastStep = GuideStepType::None;
    int mStepRepeatTimes = 0;
};

} // namespace brigade

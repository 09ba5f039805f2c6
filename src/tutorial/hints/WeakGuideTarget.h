#pragma once

#include "tutorial/hints/GuideArrow.h"
#include "tutorial/hints/TargetSelector.h"
#include "tutorial/hints/WeakGuideBase.h"

namespace brigade
{

/// Points at something to take after a wait and, once the local chef has taken it, at where to bring it. The game does
/// not create this guide.
class WeakGuideTarget : public WeakGuideBase
{
public:
    WeakGuideTarget();

    void Clear() override;
    void ShowGuide(bool show) override;

    TargetSelector& Selector() { return mSelector; }
    const GuideArrow& Arrow() const { return mGuideArrow; }

private:
    void AddListener() override;
    void OnEnable() override { Wait(); }
    void OnDisable() override;

    std::optional<GuideTarget> SelectTarget(bool isTakeFoodSuccess);
    /// Shows a destination, with the guide line.
    void ShowGuideSpecialTarget();
    void OnArrowOver() { Wait(); }
    void OnPlayerOption(int guid);
    void OnPlayerStartWork(int guid, int state);
    void OnPlayerStopWork(int guid);
    void Wait();

    const float mTriggerTime;
    TargetSelector mSelector;
    std::optional<GuideTarget> mCurrentTarget;
    GuideArrow mGuideArrow;
    DelayedCall mTriggerTimer;
};

} // namespace brigade

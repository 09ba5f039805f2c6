#pragma once

#include "core/DebugModel.h"
#include "events/Subscription.h"
#include "tutorial/hints/GuideTarget.h"
#include "view/base/DelayedCall.h"
#include "view/guide/HighlightArrow.h"

#include <functional>
#include <memory>
#include <optional>

namespace brigade
{

/// Points at one target three times, with pauses in between, or until a chef takes the target or it leaves the battle.
class GuideArrow
{
public:
    GuideArrow();
    GuideArrow(const GuideArrow&) = delete;
    GuideArrow& operator=(const GuideArrow&) = delete;

    bool ShowLine = false; ///< whether the next showing draws the guide line
    std::function<void()> OnTargetAbort;
    std::function<void()> OnTargetOver;

    /// The seconds of one showing, and of the pause after it.
    void SetTime(float lastTime, float remindTime);

    /// Starts over with this target. Without one, or without its object, nothing is shown.
    void SetTarget(std::optional<GuideTarget> target);

    /// The one that was set last, unless it has been taken since; also while the arrow is hidden.
    const std::optional<GuideTarget>& Target() const { return mTarget; }

    /// Hides the arrow and cancels its timer.
    void ClearTarget();

    /// The same, and stops listening.
    void Clear();

    /// The guid that the arrow points at right now; 0 while it is hidden.
    int ShownGuid() const { return mHighlighter ? mHighlighter->Target() : 0; }

private:
    void ShowGuide();
    void HideGuide();
    void EndShowing();
    void OnContainerChange(int container, int guid, int handler);
    void OnTargetDestroy(int guid);
    void AbortTarget();

    std::unique_ptr<HighlightArrow> mHighlighter;
    std::optional<GuideTarget> mTarget;
    float mLastTime;
    float mRemindTime;
    int mShowTimes = 0;
    DelayedCall mTimer; ///< the end of the showing or of the pause
    DebugModel mLog{"red", "GuideArrowArrow"};
    Subscription mTakeOuts;
    Subscription mRemovals;
};

} // namespace brigade

#pragma once

#include "events/Subscription.h"
#include "platform/scene/VectorMath.h"
#include "view/base/DelayedCall.h"
#include "view/base/PooledObject.h"

#include <optional>
#include <string>
#include <string_view>

namespace brigade
{

/// An arrow that floats over a battle object: with a picture in a bubble, a guide line from the local chef and a tip at
/// the joystick, as asked. All of it ends with the arrow.
class HighlightArrow
{
public:
    /// The node of the arrow's model that carries the picture.
    static constexpr std::string_view GuideBubbleAttachPoint = "Bubble/Opreate_Ani";

    HighlightArrow() = default;
    ~HighlightArrow() { Destroy(); }
    HighlightArrow(const HighlightArrow&) = delete;
    HighlightArrow& operator=(const HighlightArrow&) = delete;

    /// The guid that it points at; 0 for none.
    int Target() const { return mTargetGuid; }
    /// `arrowId` is the resource id of the picture; 0 for a plain arrow.
    void SetTarget(int guid, int arrowId, bool showLine);
    /// An arrow that has a model keeps it, and only changes its picture.
    void LoadArrow(int arrowId);
    /// Moves over the target's view.
    void UpdatePos();
    /// Does so from now on, for a target that moves.
    void EnableUpdate();
    void SetOffset(Vector3 offset);
    /// Hides arrow and line; shows the arrow after `bubbleTime` seconds, and the line `lineTime` later.
    void SetShowTime(float bubbleTime, float lineTime);
    /// Shows a tip at the joystick while the watched chef faces the target.
    void SetJoystickTips(std::string_view joystickType, std::string_view tipsKey);
    void OnHighLightTarget(int playerGuid, int stationGuid);
    void ShowJoystickHint(bool show);
    /// Returns all instances and ends all timers; the arrow is then like a new one.
    void Destroy();

private:
    Routine<> Follow();

    int mTargetGuid = 0;
    Vector3 mOffset;
    PooledObject mHintGo;
    PooledObject mHintContentGo;
    PooledObject mLineGo;
    std::optional<Routine<>> mUpdateTimer;
    DelayedCall mShowHint;
    DelayedCall mShowLine;
    std::string mJoystickPos;
    std::string mJoystickTipsKey;    ///< localised
    bool mIsHighLightTarget = false; ///< the tip is on
    Subscription mHighlightChanges;
};

} // namespace brigade

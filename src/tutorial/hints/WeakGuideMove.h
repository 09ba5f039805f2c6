#pragma once

#include "fixedpoint/FPVector.h"
#include "tutorial/hints/WeakGuideBase.h"
#include "view/base/DelayedCall.h"

namespace brigade
{

struct AxesDirection;

/// Lights the joystick when the local chef has left it alone for a while. The game does not create this guide.
class WeakGuideMove : public WeakGuideBase
{
public:
    WeakGuideMove();

    void ShowGuide(bool show) override;

private:
    void AddListener() override;
    void OnEnable() override { Wait(); }
    void OnDisable() override;

    void OnPlayerMove(const AxesDirection& axes);
    void OnPlayerOption(int guid);
    /// Never called: deaths are raised on the logic bus only.
    void OnPlayerDeath(int guid);
    void OnPlayerReborn(int guid, FPVector position);
    void Wait();

    const float mWaitTime;
    bool mIsShowMoveGuide = false;
    DelayedCall mTimer;
};

} // namespace brigade

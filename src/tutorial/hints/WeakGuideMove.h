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
    void OnPlayerDeath(int guid, int triggerType, FP deathTime, FP rebornTime, FPVector rebornPosition);
    void OnPlayerReborn(int guid, FPVector position);
    void Wait();

    const float mWaitTime;
    bool mIsShowMoveGuide = false;
    DelayedCall mTimer;
};

} // namespace brigade

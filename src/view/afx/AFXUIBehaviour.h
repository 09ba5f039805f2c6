#pragma once

#include "view/afx/AFXSceneBehaviour.h"

namespace brigade
{

/// Keeps a figure of the interface moving: a few idle animations, then a show-off, and so on.
class AFXUIBehaviour : public AFXSceneBehaviour
{
public:
    std::string idleName = "UIIdle";
    std::string randomToName = "UIShowIdle";
    int randomMin = 5; ///< idle plays between two show-offs
    int randomMax = 8;
    std::string winName = "UIWin";
    std::string loseName = "UILose";
    std::string winLoopName = "UIWin_B";
    std::string loseLoopName = "UILose_B";

    using AFXSceneBehaviour::PlayAnimation;
    /// Repeats the animation, or plays it once and goes on with the idle loop that follows from it. Ignored while
    /// disabled.
    void PlayAnimation(const std::string& name, bool loop, bool force);
    void OnAnimationEnd(const std::string& name) override;

protected:
    void Describe(Fields& fields) override;
    void OnEnable() override { DrawIdleTimes(); }

private:
    void DrawIdleTimes() { mIdleTimes = RandomRange(randomMin, randomMax + 1); }

    int mIdleTimes = 0; ///< left before the show-off
    bool mAutoLoop = false;
};

} // namespace brigade

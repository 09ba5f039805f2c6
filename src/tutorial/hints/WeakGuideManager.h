#pragma once

#include "core/Singleton.h"
#include "tutorial/hints/WeakGuideCooking.h"

#include <optional>

namespace brigade
{

/// The hints of ordinary battles: when the local chef hesitates, an arrow points at the next useful object. They run on
/// one client only, and only read the battle.
class WeakGuideManager : public Singleton<WeakGuideManager>
{
public:
    /// Begins a battle.
    void Init();

    /// Ends it.
    void Clear() override;

    /// Whether hints are wanted: by the stage, or by a tutorial's chart.
    bool Enable() const { return mEnable; }
    void SetEnable(bool enable);

    void PauseGuide();
    void ResumeGuide();

    /// The guid that the hint points at; 0 for none.
    int ShownGuid() const { return mGuide ? mGuide->Arrow().ShownGuid() : 0; }

private:
    void OnReadyGo();

    bool mEnable = false;
    bool mIsReadyGo = false; ///< never cleared: later battles do not wait for the signal
    std::optional<WeakGuideCooking> mGuide;
    std::vector<Subscription> mListeners;
};

} // namespace brigade

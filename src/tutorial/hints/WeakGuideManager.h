#pragma once

#include "core/Singleton.h"

namespace brigade
{

/// The hints of ordinary battles: when the local chef hesitates, an arrow points at the next useful object.
class WeakGuideManager : public Singleton<WeakGuideManager>
{
public:
    /// Begins a battle.
    void Init() { IsInit = true; }

    /// Ends it.
    void Clear() override
    {
        IsInit = false;
        SetEnable(false);
    }

    /// Whether hints are wanted: by the stage, or by a tutorial's chart.
    bool Enable() const { return mEnable; }
    void SetEnable(bool enable) { mEnable = enable; }

private:
    bool mEnable = false;
};

} // namespace brigade

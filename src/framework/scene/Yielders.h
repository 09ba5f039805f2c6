#pragma once

#include "platform/scene/Routine.h"

#include <memory>
#include <unordered_map>

namespace brigade
{

/// A cache of shared waits: `co_await *Yielders::GetWaitForSeconds(0.5f)`.
class Yielders
{
public:
    using SharedWait = std::shared_ptr<const Wait>;

    /// While false, every call makes a new wait and keeps none.
    static inline bool Enabled = true;

    /// Until everything else in this frame is done.
    static SharedWait EndOfFrame()
    {
        static const SharedWait shared = std::make_shared<Wait>(brigade::EndOfFrame());
        return Enabled ? shared : std::make_shared<Wait>(brigade::EndOfFrame());
    }

    /// Until the next fixed step.
    static SharedWait FixedStep()
    {
        static const SharedWait shared = std::make_shared<Wait>(brigade::FixedStep());
        return Enabled ? shared : std::make_shared<Wait>(brigade::FixedStep());
    }

    /// So many seconds of game time.
    static SharedWait GetWaitForSeconds(float seconds)
    {
        if (!Enabled)
            return std::make_shared<Wait>(WaitSeconds(seconds));
        SharedWait& wait = sWaits[seconds];
        if (!wait)
            wait = std::make_shared<Wait>(WaitSeconds(seconds));
        return wait;
    }

    static void ClearWaitForSeconds() { sWaits.clear(); }

private:
    static inline std::unordered_map<float, SharedWait> sWaits{100};
};

} // namespace brigade

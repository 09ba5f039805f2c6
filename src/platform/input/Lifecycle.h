#pragma once

#include "platform/scene/Signal.h"

#include <utility>

namespace brigade
{

/// What the system tells the client. The window raises these between two frames.
struct Lifecycle
{
    static inline Signal<bool> OnPause; ///< true when the client goes to the background, false when it is back
    static inline Signal<> OnLowMemory;

    static inline bool IsPaused = false;
    static inline bool IsQuitting = false; ///< the client has asked to end; no further frame runs

    /// Raises OnPause when this is a change.
    static void SetPaused(bool isPaused)
    {
        if (std::exchange(IsPaused, isPaused) != isPaused)
            OnPause.Invoke(isPaused);
    }
};

} // namespace brigade

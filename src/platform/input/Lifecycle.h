#pragma once

#include "platform/scene/Signal.h"

#include <utility>

namespace brigade
{

/// What the system tells the client. The window raises these between two frames.
struct Lifecycle
{
    static inline Signal<bool> OnPause; ///< true when the client goes to the background, false when it is back
    static inline Signal<bool> OnFocus; ///< false when the player has turned to another program, true when he is back
    static inline Signal<> OnLowMemory;

    static inline bool IsPaused = false;
    static inline bool HasFocus = true;
    static inline bool IsQuitting = false; ///< the client has asked to end; no further frame runs

    /// Raises OnPause when this is a change.
    static void SetPaused(bool isPaused)
    {
        if (std::exchange(IsPaused, isPaused) != isPaused)
            OnPause.Invoke(isPaused);
    }

    /// Raises OnFocus when this is a change.
    static void SetFocus(bool hasFocus)
    {
        if (std::exchange(HasFocus, hasFocus) != hasFocus)
            OnFocus.Invoke(hasFocus);
    }

    /// Whether another program is in front: nobody sees the game, or nobody types into it.
    static bool IsInBackground() { return IsPaused || !HasFocus; }
};

} // namespace brigade

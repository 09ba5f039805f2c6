#pragma once

#include "fixedpoint/EngineVectors.h"
#include "platform/scene/Signal.h"

namespace brigade
{

/// Recognizes swipes of one finger or the left mouse button, and pinches of two fingers or the wheel. What begins on
/// the user interface is no gesture.
class Gestures
{
public:
    static inline Signal<> OnSwipeStart;
    static inline Signal<Vector2> OnSwipe; ///< the pixels moved since the last one
    static inline Signal<> OnSwipeEnd;
    static inline Signal<float> OnPinch; ///< how many pixels the fingers moved apart

    /// Looks at the input of this frame. The frame loop calls it.
    static void Update();

    /// Forgets a gesture under way, without telling anybody.
    static void Reset();
};

} // namespace brigade

#pragma once

#include "platform/input/InputEvent.h"

#include <span>

namespace brigade
{

enum class TouchPhase
{
    Began,
    Moved,
    Stationary,
    Ended,
    Canceled
};

/// A finger on the screen.
struct Touch
{
    int fingerId = 0;
    Vector2 position;
    Vector2 deltaPosition; ///< since the last frame
    TouchPhase phase = TouchPhase::Began;

    bool IsDown() const { return phase != TouchPhase::Ended && phase != TouchPhase::Canceled; }
};

/// The keyboard, the mouse and the fingers as of this frame. The first finger also counts as the left mouse button.
class Input
{
public:
    /// Whether the device is played by touch.
    static inline bool TouchSupported = false;

    static bool GetKey(Key key);     ///< is held
    static bool GetKeyDown(Key key); ///< was pressed in this frame
    static bool GetKeyUp(Key key);   ///< was released in this frame

    static bool GetMouseButton(int button);
    static bool GetMouseButtonDown(int button);
    static bool GetMouseButtonUp(int button);

    /// In pixels, from the lower left corner of the screen.
    static Vector2 MousePosition();

    /// The axis "Mouse ScrollWheel": a tenth for each notch that the wheel turned away from the player in this frame.
    static float ScrollWheel();

    /// Oldest first. A finger is listed for at least one frame as begun, and for exactly one as ended.
    static std::span<const Touch> Touches();

    /// What happened for this frame, in order.
    static std::span<const InputEvent> Events();

    /// Queues an event for the next frame. The window calls it, and so may tests.
    static void Post(InputEvent event);

    /// Applies the queued events. The frame loop calls it.
    static void BeginFrame();

    /// Forgets what is held and queued, without telling anybody.
    static void Reset();
};

} // namespace brigade

#include "platform/input/Lifecycle.h"
#include "support/ScreenTest.h"

// Includes Xlib, whose macros are such words as None and Status: no header of ours may come after it.
#include <SDL.h>
#include <SDL_syswm.h>

namespace brigade
{

namespace
{

class CoveredWindow : public ScreenTest
{
protected:
    bool IsPausedAfter(int type, int state)
    {
        SDL_SysWMmsg message{};
        message.subsystem = SDL_SYSWM_X11;
        XEvent& native = message.msg.x11.event;
        native.xvisibility.state = state;
        native.type = type;
        SDL_Event event{.syswm = {.type = SDL_SYSWMEVENT, .timestamp = 0, .msg = &message}};
        SDL_PushEvent(&event);
        screen->PollEvents();
        return Lifecycle::IsPaused;
    }
};

} // namespace

TEST_F(CoveredWindow, PausesTheClient)
{
    EXPECT_TRUE(IsPausedAfter(VisibilityNotify, VisibilityFullyObscured));
    EXPECT_TRUE(IsPausedAfter(MotionNotify, VisibilityUnobscured));
    EXPECT_FALSE(IsPausedAfter(VisibilityNotify, VisibilityPartiallyObscured));
}

} // namespace brigade

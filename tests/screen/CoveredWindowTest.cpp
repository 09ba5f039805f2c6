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
    bool IsCoveredAfter(int type, int state)
    {
        SDL_SysWMmsg message{};
        message.subsystem = SDL_SYSWM_X11;
        XEvent& native = message.msg.x11.event;
        native.xvisibility.state = state;
        native.type = type;
        SDL_Event event{.syswm = {.type = SDL_SYSWMEVENT, .timestamp = 0, .msg = &message}};
        SDL_PushEvent(&event);
        screen->PollEvents();
        return screen->IsCovered();
    }
};

} // namespace

TEST_F(CoveredWindow, IsToldByTheXServer)
{
    EXPECT_FALSE(screen->IsCovered());
    EXPECT_TRUE(IsCoveredAfter(VisibilityNotify, VisibilityFullyObscured));
    EXPECT_TRUE(IsCoveredAfter(MotionNotify, VisibilityUnobscured));
    EXPECT_FALSE(IsCoveredAfter(VisibilityNotify, VisibilityPartiallyObscured));
}

} // namespace brigade

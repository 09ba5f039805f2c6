#include "screen/X11Visibility.h"

// Includes Xlib, whose macros are such words as None and Status: no header of ours may come after it.
#include <SDL.h>
#include <SDL_syswm.h>
#include <dlfcn.h>

namespace brigade
{

#ifdef SDL_VIDEO_DRIVER_X11

void X11Visibility::Watch(SDL_Window* window)
{
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_X11)
        return;

    // SDL has loaded Xlib, and the program does not link it.
    void* const library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
    if (!library)
        return;
    const auto getAttributes =
        reinterpret_cast<decltype(&XGetWindowAttributes)>(dlsym(library, "XGetWindowAttributes"));
    const auto selectInput = reinterpret_cast<decltype(&XSelectInput)>(dlsym(library, "XSelectInput"));
    const auto& [display, id] = info.info.x11;
    XWindowAttributes attributes;
    if (getAttributes && selectInput && getAttributes(display, id, &attributes))
    {
        selectInput(display, id, attributes.your_event_mask | VisibilityChangeMask);
        SDL_EventState(SDL_SYSWMEVENT, SDL_ENABLE);
    }
    dlclose(library);
}

std::optional<bool> X11Visibility::IsCovered(const SDL_Event& event)
{
    if (event.type != SDL_SYSWMEVENT || event.syswm.msg->subsystem != SDL_SYSWM_X11)
        return std::nullopt;
    const XEvent& native = event.syswm.msg->msg.x11.event;
    if (native.type != VisibilityNotify)
        return std::nullopt;
    return native.xvisibility.state == VisibilityFullyObscured;
}

#else

void X11Visibility::Watch(SDL_Window*)
{
}

std::optional<bool> X11Visibility::IsCovered(const SDL_Event&)
{
    return std::nullopt;
}

#endif

} // namespace brigade

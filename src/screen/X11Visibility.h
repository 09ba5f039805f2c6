#pragma once

#include <optional>

struct SDL_Window;
union SDL_Event;

namespace brigade
{

/// Tells when other windows cover the whole of ours, which SDL does not. Only an X server without a compositor reports
/// that.
class X11Visibility
{
public:
    /// Has the X server report it from now on. Does nothing on other systems.
    static void Watch(SDL_Window* window);

    /// Whether the window is covered, if that is what the event tells.
    static std::optional<bool> IsCovered(const SDL_Event& event);
};

} // namespace brigade

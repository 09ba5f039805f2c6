#pragma once

#include "screen/Window.h"

namespace brigade
{

/// Opens a window that is never closed, since what an unloaded driver still holds looks like a leak. False without
/// OpenGL.
inline bool KeepGraphicsDriverLoaded()
{
    // Volatile, or the optimiser drops the pointer and the window itself looks like a leak.
    static const Window* volatile keeper = Window::Open({"Keeper", 1, 1, true}).release();
    return keeper != nullptr;
}

} // namespace brigade

#pragma once

#include <limits>

namespace brigade
{

/// What the client wishes of the program around it. Whoever owns the window looks here.
struct Application
{
    static inline int TargetFrameRate = 30;
    static inline bool NeverSleeps = false;      ///< whether the screen stays bright without any touch
    static inline bool RunsInBackground = false; ///< whether frames go on while another program is in front

    static inline int ScreenWidth = 0; ///< the pixels to draw, stretched to the whole screen; 0 for all it has
    static inline int ScreenHeight = 0;
    static inline int QualityLevel = 0;
    static inline int MaxShaderLod = std::numeric_limits<int>::max(); ///< shaders of a greater detail are not used
};

} // namespace brigade

#pragma once

#include <limits>

namespace brigade
{

/// The client's settings for the window, the renderer and the sound, which read them from here.
struct Application
{
    static inline int targetFrameRate = 30;
    static inline bool neverSleeps = false;      ///< whether the screen stays bright without any touch
    static inline bool runsInBackground = false; ///< whether frames go on while another program is in front

    static inline int maxRenderWidth = 0; ///< of the 3D picture in pixels, stretched to a larger window; 0 for no limit
    static inline int qualityLevel = 2; ///< 0 for a plain and cheap 3D picture, 1 for a better one, 2 for the full look
    static inline int maxShaderLod = std::numeric_limits<int>::max(); ///< shaders of a greater detail are not used
    static inline int maxSounds = 5; ///< how many sounds may play at once, the music aside
};

} // namespace brigade

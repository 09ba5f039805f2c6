#pragma once

namespace brigade
{

/// What the client wishes of the program around it. Whoever owns the window looks here.
struct Application
{
    static inline int TargetFrameRate = 30;
    static inline bool NeverSleeps = false;      ///< whether the screen stays bright without any touch
    static inline bool RunsInBackground = false; ///< whether frames go on while another program is in front
};

} // namespace brigade

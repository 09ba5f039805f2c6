#pragma once

namespace brigade
{

/// The hints' times in seconds, from the client's battle options. One whose row is missing, or divides by 0, is 5.
struct GuideTimes
{
    static float WeakGuideTriggerTime(); ///< the wait before a hint
    static float WeakGuideLastTime();    ///< one showing of the arrow
    static float WeakGuideRemindTime();  ///< the pause between two
};

} // namespace brigade

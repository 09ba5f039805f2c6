#pragma once

namespace brigade
{

/// The hints' times in seconds, from the client's battle options. A missing or zero one has a default.
struct GuideTimes
{
    static float WeakGuideTriggerTime(); ///< the wait before a hint
    static float WeakGuideLastTime();    ///< one showing of the arrow
    static float WeakGuideRemindTime();  ///< the pause between two
};

} // namespace brigade

#pragma once

namespace brigade
{

/// The switch between the simulation and its views.
struct BattleDef
{
    /// While set, battle objects raise their events on the view bus. They trace them either way.
    static inline bool EventEnable = false;
};

} // namespace brigade

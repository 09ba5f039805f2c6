#pragma once

namespace brigade
{

/// Tells the simulation's own calls from those of onlookers (hints, views, tools), which run on one client only.
///
/// Queries fill the caches that the step reads only while a scope is active. The engine holds one for the length of a
/// step. It is suspended while the view bus dispatches, so an onlooker is outside it without doing anything; the few
/// parts of the simulation that listen on the view bus open a scope of their own.
class SimulationScope
{
public:
    SimulationScope();
    ~SimulationScope();
    SimulationScope(const SimulationScope&) = delete;
    SimulationScope& operator=(const SimulationScope&) = delete;

    /// Whether the running code is part of the step, and so runs on every client alike.
    static bool IsActive();

private:
    static constexpr int Closed = -1;

    static inline int sViewDepth = Closed; ///< the view bus's dispatch depth when the innermost scope was opened
    int mOuterViewDepth;
};

} // namespace brigade

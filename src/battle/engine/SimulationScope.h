#pragma once

namespace brigade
{

/// Tells the simulation's own calls from those of onlookers (hints, views, tools), which run on one client only.
///
/// A battle that other clients compute too may change only within a scope, and only there do queries fill the caches
/// that the step reads. The engine holds one for the length of a step. It is suspended while the view bus dispatches,
/// so an onlooker is outside it without doing anything; the simulation's own listeners there resume it (ListenInStep).
class SimulationScope
{
public:
    SimulationScope();
    ~SimulationScope();
    SimulationScope(const SimulationScope&) = delete;
    SimulationScope& operator=(const SimulationScope&) = delete;

    /// For a listener on the view bus: continues the scope that raised the event. An event that an onlooker raised
    /// changes nothing.
    static SimulationScope Resume();

    /// For what the battle's objects ask of scripts: a scope where the battle may change, else the caller's. So a local
    /// battle can be acted on between its steps, and an onlooker of a shared one does not count as the step.
    static SimulationScope WhereAllowed();

    /// Whether the running code is part of the step, and so runs on every client alike.
    static bool IsActive();

    /// Whether the running code may change the battle: between steps only one that no other client computes.
    static bool MayChangeBattle();

private:
    explicit SimulationScope(int viewDepth);

    static constexpr int Closed = -1;

    static inline int sViewDepth = Closed; ///< the view bus's dispatch depth when the innermost scope was opened
    int mOuterViewDepth;
};

} // namespace brigade

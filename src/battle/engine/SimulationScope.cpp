/*
 * Keeps in one static number the dispatch depth at which the step's code runs; a deeper dispatch
 * no longer matches it, which suspends the scope. Each scope saves the number before it and
 * restores it at its end, so scopes must end in reverse order.
 */
#include "battle/engine/SimulationScope.h"

#include "battle/engine/EngineBattle.h"
#include "events/EventBus.h"

#include <utility>

namespace brigade
{

SimulationScope::SimulationScope() : SimulationScope(EventManager.DispatchDepth())
{
}

SimulationScope::SimulationScope(int viewDepth) : mOuterViewDepth(std::exchange(sViewDepth, viewDepth))
{
}

SimulationScope::~SimulationScope()
{
    sViewDepth = mOuterViewDepth;
}

SimulationScope SimulationScope::Resume()
{
    const int depth = EventManager.DispatchDepth();
    // A step opened at depth 0 raises an event, whose listener runs at 1: it resumes. At 2, below
    // an onlooker, it does not. Closed is excluded because -1 would match depth 0.
    const bool raisedInScope = sViewDepth != Closed && sViewDepth == depth - 1;
    return SimulationScope(raisedInScope ? depth : sViewDepth);
}

SimulationScope SimulationScope::WhereAllowed()
{
    return SimulationScope(MayChangeBattle() ? EventManager.DispatchDepth() : sViewDepth);
}

bool SimulationScope::IsActive()
{
    return sViewDepth == EventManager.DispatchDepth();
}

bool SimulationScope::MayChangeBattle()
{
    return IsActive() || !EngineBattle::Instance()->SharedBattleRuns();
}

} // namespace brigade

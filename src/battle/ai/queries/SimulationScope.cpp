/*
 * Records the view bus's dispatch depth while a scope lives and restores the outer one afterwards,
 * so nested scopes must end in reverse order.
 */
#include "battle/ai/queries/SimulationScope.h"

#include "events/EventBus.h"

#include <utility>

namespace brigade
{

SimulationScope::SimulationScope() : mOuterViewDepth(std::exchange(sViewDepth, EventManager.DispatchDepth())) {}

SimulationScope::~SimulationScope()
{
    sViewDepth = mOuterViewDepth;
}

bool SimulationScope::IsActive()
{
    return sViewDepth == EventManager.DispatchDepth();
}

} // namespace brigade

#pragma once

#include "battle/engine/SimulationScope.h"
#include "events/EventListener.h"

namespace brigade
{

struct ResumedStep
{
    SimulationScope scope = SimulationScope::Resume();
};

/// Like Listen, for the simulation's own listeners on the view bus: what they do on an event of the step is part of it.
template <auto Function, class Object>
auto ListenInStep(Object* object)
{
    return Listen<Function, ResumedStep>(object);
}

} // namespace brigade

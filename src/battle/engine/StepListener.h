#pragma once

#include "battle/engine/SimulationScope.h"
#include "events/EventListener.h"

namespace brigade
{

template <auto Function, class Object, class... Parameters>
void CallStepMethod(void* object, EventArguments arguments)
{
    const SimulationScope step = SimulationScope::Resume();
    CallEventMethod<Function, Object, Parameters...>(object, arguments);
}

template <auto Function, class Object, class... Parameters>
inline constexpr EventListener::Method StepMethodOf{&CallStepMethod<Function, Object, Parameters...>,
                                                    &EventSignatureOf<Parameters...>, MemberName<Function>()};

template <auto Function, class Object, class Result, class... Parameters>
EventListener MakeStepListener(std::type_identity_t<Object>* object, Result (Object::*)(Parameters...))
{
    return {object, StepMethodOf<Function, Object, Parameters...>};
}

/// Like Listen, for the simulation's own listeners on the view bus: what they do on an event of the step is part of it.
template <auto Function, class Object>
EventListener ListenInStep(Object* object)
{
    return MakeStepListener<Function>(object, Function);
}

} // namespace brigade

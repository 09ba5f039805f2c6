#pragma once

namespace brigade
{

/// Facts of the simulation for listeners of the logic. EventToLogic.inc tells what each number carries.
struct EventToLogic
{
#define EVENT(name, number) static constexpr int name = number;
#include "events/EventToLogic.inc"
#undef EVENT
};

} // namespace brigade

#pragma once

namespace brigade
{

/// What the simulation tells the views. EventToView.inc tells what each number carries.
struct EventToView
{
#define EVENT(name, number) static constexpr int name = number;
#include "events/EventToView.inc"
#undef EVENT
};

} // namespace brigade

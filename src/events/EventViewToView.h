#pragma once

namespace brigade
{

/// Messages between the parts of the presentation, the battle UI and the tutorial. EventViewToView.inc tells what each
/// number carries.
struct EventViewToView
{
#define EVENT(name, number) static constexpr int name = number;
#include "events/EventViewToView.inc"
#undef EVENT
};

} // namespace brigade

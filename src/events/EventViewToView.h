#pragma once

#include "events/DeclaredEvent.h"

#include <span>
#include <string_view>

namespace brigade
{

class FP;
class MonoFood;
class MonoMoveable;
class Order;
class Transform;

/// Messages between the parts of the presentation, the battle UI and the tutorial. EventViewToView.inc declares what
/// each carries.
struct EventViewToView
{
#define EVENT(name, number, ...) static constexpr DeclaredEvent<void(__VA_ARGS__)> name{number};
#include "events/EventViewToView.inc"
#undef EVENT
};

} // namespace brigade

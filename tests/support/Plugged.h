#pragma once

#include "core/Port.h"

namespace brigade
{

/// Base of a test double that implements ports and is plugged into them while it lives.
template <class... Ports>
class Plugged : public Ports..., private ScopedPlug<Ports>...
{
public:
    Plugged() : ScopedPlug<Ports>(static_cast<Ports&>(*this))... {}
};

} // namespace brigade

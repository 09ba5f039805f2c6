#pragma once

#include "core/Port.h"

#include <tuple>

namespace brigade
{

/// Base of a test double that implements ports and is plugged into them while it lives.
template <class... Ports>
class Plugged : public Ports...
{
public:
    Plugged() : mPlugs(static_cast<Ports&>(*this)...) {}

private:
    std::tuple<ScopedPlug<Ports>...> mPlugs;
};

} // namespace brigade

#pragma once

#include <cstddef>
#include <vector>

namespace brigade::physics
{

/// A buffer that a step fills. Each battle has a new world, so it starts large enough for a kitchen: no step allocates.
template <class T, size_t Capacity = 256>
struct WorkList : std::vector<T>
{
    WorkList() { this->reserve(Capacity); }
};

} // namespace brigade::physics

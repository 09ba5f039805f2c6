#pragma once

namespace brigade
{

/// Whether a plate can take food.
enum class PlateState : int
{
    Clean = 0,
    Dirty = 1
};

} // namespace brigade

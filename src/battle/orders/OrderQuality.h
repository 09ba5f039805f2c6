#pragma once

namespace brigade
{

/// The grade of an order. Only the slot machine draws the better ones, which win a share of its pool.
enum class OrderQuality : int
{
    Normal = 0,
    Silver = 1,
    Gold = 2
};

} // namespace brigade

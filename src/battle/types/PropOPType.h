#pragma once

namespace brigade
{

/// The five accumulators of a property: ((B + BD) * (1 + BP) + D) * (1 + P).
enum class PropOPType : int
{
    B = 0,
    BP = 1,
    BD = 2,
    P = 3,
    D = 4
};

} // namespace brigade

#pragma once

namespace brigade
{

/// The food groups that chefs can be masters of.
enum class ElementGroup : int
{
    Vegetable = 0,
    Seafood = 1,
    Meat = 2,
    Other = 3
};

} // namespace brigade

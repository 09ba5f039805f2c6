#pragma once

#include <functional>

namespace brigade
{

/// One task of a loading. Any action may be empty.
struct AsynchronisedTask
{
    std::function<void()> Start{};  ///< when it becomes the current one
    std::function<void()> Update{}; ///< every frame while it is
    std::function<void()> End{};    ///< when the list moves past it
    float Weight = 0;               ///< its share of the progress
};

} // namespace brigade

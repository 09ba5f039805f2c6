#pragma once

namespace brigade
{

/// The state of a walk.
enum class MoveStatus : int
{
    Invalid = 0, ///< no walk, or its result has been reported
    Success = 1,
    Failure = 2,
    Running = 3
};

} // namespace brigade

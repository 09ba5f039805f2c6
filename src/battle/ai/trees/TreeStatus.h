#pragma once

namespace brigade
{

/// The result of a node of a behaviour tree, and of the operations that its leaves call.
enum class TreeStatus : int
{
    Invalid = 0,
    Success = 1,
    Failure = 2,
    Running = 3
};

/// Success for true, Failure for false.
constexpr TreeStatus SuccessIf(bool condition)
{
    return condition ? TreeStatus::Success : TreeStatus::Failure;
}

} // namespace brigade

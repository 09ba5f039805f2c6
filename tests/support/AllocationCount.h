#pragma once

#include <cstddef>

namespace brigade
{

/// Counts this thread's calls of `operator new`, which the library `allocation_count` replaces for the whole program.
class AllocationCount
{
public:
    AllocationCount();

    /// Since this object was made.
    size_t SoFar() const;

private:
    size_t mStart;
};

} // namespace brigade

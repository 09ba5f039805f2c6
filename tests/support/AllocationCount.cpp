/*
 * Replaces the global `operator new` and `operator delete` with malloc and free, and counts in a
 * thread-local total that each AllocationCount compares with its value at the start.
 */
#include "support/AllocationCount.h"

#include <cstdlib>
#include <new>

namespace
{

thread_local size_t allocations = 0;

} // namespace

brigade::AllocationCount::AllocationCount() : mStart(allocations)
{
}

size_t brigade::AllocationCount::SoFar() const
{
    return allocations - mStart;
}

void* operator new(size_t size, const std::nothrow_t& /*tag*/) noexcept
{
    // Counted before malloc, so a failed attempt counts too.
    ++allocations;
    return std::malloc(size);
}

void* operator new(size_t size)
{
    // The other form does the counting, once per call.
    if (void* const memory = operator new(size, std::nothrow))
        return memory;
    throw std::bad_alloc();
}

// Inlined, the pairs would look ill-matched to the compiler.
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}

[[gnu::noinline]] void operator delete(void* memory, size_t /*size*/) noexcept
{
    std::free(memory);
}

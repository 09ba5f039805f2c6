#include "support/PhysicsKitchen.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <new>

using namespace brigade;

namespace
{

int allocations = 0;

} // namespace

// Counts for the whole test program. Inlined, the pairs would look ill-matched to the compiler.
[[gnu::noinline]] void* operator new(size_t size)
{
    ++allocations;
    if (void* const memory = std::malloc(size))
        return memory;
    throw std::bad_alloc();
}
[[gnu::noinline]] void operator delete(void* memory) noexcept
{
    std::free(memory);
}
[[gnu::noinline]] void operator delete(void* memory, size_t /*size*/) noexcept
{
    std::free(memory);
}

TEST(PhysicsKitchen, WarmStepAllocatesNothing)
{
    PhysicsKitchen kitchen;
    for (int i = 0; i < 4000; ++i)
        kitchen.Step();
    const int before = allocations;
    for (int i = 0; i < 1000; ++i)
        kitchen.Step();
    EXPECT_LE(allocations - before, 1) << "only a list may still have to grow, once";
}

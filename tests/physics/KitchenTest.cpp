/*
 * Warms up a kitchen for 4000 steps, then counts the allocations of 1000 more and allows at most
 * one in all.
 */
#include "support/AllocationCount.h"
#include "support/PhysicsKitchen.h"

#include <gtest/gtest.h>

using namespace brigade;

TEST(PhysicsKitchen, WarmStepAllocatesNothing)
{
    PhysicsKitchen kitchen;
    for (int i = 0; i < 4000; ++i)
        kitchen.Step();
    const AllocationCount allocations;
    for (int i = 0; i < 1000; ++i)
        kitchen.Step();
    EXPECT_LE(allocations.SoFar(), 1u) << "only a list may still have to grow, once";
}

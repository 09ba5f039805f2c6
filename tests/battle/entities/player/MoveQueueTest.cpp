/*
 * Checks the queue that splits a stick command into two frame entries and hands them out step by
 * step. PushStick appends while there is room, and Advance drops voided entries and makes the next
 * one Current. A lasting backlog is shortened by merging two entries at intervals.
 */
#include "battle/entities/player/MoveQueue.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

TEST(MoveQueue, ACommandIsTwoEntriesAndTheLastStaysCurrent)
{
    MoveQueue queue;
    queue.PushStick({FP::Half, 0, 0}, 100);
    for (const int frame : {100, 101, 101})
    {
        // True for the entry that opens the command, false for its second half and for the repeat
        // once nothing waits.
        EXPECT_EQ(queue.Advance(), frame == 100);
        EXPECT_EQ(queue.Current()->ClientFrame, frame);
        EXPECT_EQ(queue.Current()->Axis, FPVector(FP::Half, 0, 0).Normalized());
    }
}

TEST(MoveQueue, TakesACommandWhileAtMost45EntriesWait)
{
    MoveQueue queue;
    // 23 commands make 46 entries, one too many for another. One step later 45 wait, and the next
    // command makes it 47.
    for (int frame = 1; frame < 46; frame += 2)
        ASSERT_TRUE(queue.PushStick(FPVector::UnitX, frame));
    EXPECT_FALSE(queue.PushStick(FPVector::UnitX, 47));
    queue.Advance();
    EXPECT_TRUE(queue.PushStick(FPVector::UnitX, 47));
    EXPECT_EQ(queue.Waiting().size(), 47U);
}

TEST(MoveQueue, EveryThirtySecondStepWithABacklogMergesTwoEntries)
{
    // The directions alternate, so that a merge of two commands shows.
    MoveQueue queue;
    int nextFrame = 1;
    std::vector<int> merges;
    for (int step = 0; step < 70; ++step)
    {
        for (; queue.Waiting().size() < 3; nextFrame += 2)
            queue.PushStick(nextFrame % 4 == 1 ? FPVector::UnitX : FPVector::UnitZ, nextFrame);
        queue.Advance();
        if (queue.Current()->ExecuteExtra)
            merges.push_back(step);
        if (step == 64)
        {
            // Step 32 used up frames 33 and 34, so step 64 takes 66 and 67: the second half of an
            // X command and the first of a Z command. At step 32 both entries came from one
            // command, and a mix of directions would not have shown.
            EXPECT_EQ(queue.Current()->ClientFrame, 67);
            EXPECT_EQ(queue.Current()->AxisOriginal, FPVector::UnitZ.Normalized());
            EXPECT_EQ(queue.Current()->Axis, FPVector::UnitX.Normalized() + FPVector::UnitZ.Normalized());
        }
    }
    EXPECT_EQ(merges, (std::vector{32, 64}));
}

TEST(MoveQueue, VoidedEntriesAreDiscardedButNotOneWithoutAFrame)
{
    MoveQueue queue;
    queue.InvalidateBefore(103);
    queue.PushStick(FPVector::UnitX, 90);
    queue.Replace(FPVector::UnitZ);
    queue.PushStick(FPVector::UnitX, 100);
    queue.PushStick(FPVector::UnitX, 102);

    EXPECT_FALSE(queue.Advance());
    // The entry from Replace carries frame 0, which is below 103, and still gets its turn. Behind
    // it wait 100 to 103, and the next step skips to 103, as the bound itself is not voided.
    EXPECT_EQ(queue.Current()->ClientFrame, 0);
    EXPECT_EQ(queue.Waiting().size(), 4U);
    queue.Advance();
    EXPECT_EQ(queue.Current()->ClientFrame, 103);
}

} // namespace
} // namespace brigade

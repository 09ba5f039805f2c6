/*
 * Feeds a MovePacer with bursts of stick moves and checks which of them come out of Take, frame by
 * frame. Arrive adds moves numbered by step, Pass takes frames and returns the steps that got in,
 * so a test is a chain of the two on one pacer that keeps its state in between. The cases are a
 * steady line, a walk that ends in a stop, a stall and a long silence.
 */
#include "support/standin/MovePacer.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;

/// A player whose moves get into frames, and the steps of those that did.
class PacedMoves : public testing::Test
{
protected:
    /// Moves for every second step from first to last, which arrive at once.
    void Arrive(int first, int last, bool endsInStop = false)
    {
        for (int step = first; step <= last; step += 2)
        {
            ProtoComm::SingleCommand move;
            // Only the last move can be the stop, with both stick values at 0.
            move.add_args(endsInStop && step == last ? 0 : 1000);
            move.add_args(0);
            move.add_args(step);
            pacer.Add(move);
        }
    }

    std::vector<int> Pass(int frames)
    {
        std::vector<int> steps;
        for (; frames > 0; --frames)
            for (const ProtoComm::SingleCommand& move : pacer.Take())
                steps.push_back(move.args(2));
        return steps;
    }

    MovePacer pacer;
};

TEST_F(PacedMoves, OnASteadyLineEachGetsIntoTheNextFrame)
{
    for (int step = 2; step < 60; step += 2)
    {
        Arrive(step, step);
        ASSERT_THAT(Pass(1), ElementsAre(step));
        ASSERT_THAT(Pass(1), ElementsAre());
    }
}

TEST_F(PacedMoves, AWholeWalkIsKeptThoughItComesInParts)
{
    Arrive(2, 14);
    // Seven moves wait, and three frames let four through; the other three come out ahead of the
    // next burst.
    EXPECT_THAT(Pass(3), ElementsAre(2, 4, 6, 8));
    Arrive(16, 20, true);
    EXPECT_THAT(Pass(6), ElementsAre(10, 12, 14, 16, 18, 20));
}

TEST_F(PacedMoves, WhoStillRunsAfterAStallSoonTrailsByNoMoreThanAPortion)
{
    Arrive(2, 30);
    EXPECT_THAT(Pass(8), ElementsAre(2, 4, 6, 8));
    Arrive(32, 38);
    EXPECT_THAT(Pass(1), ElementsAre(32, 34, 36, 38));
}

TEST_F(PacedMoves, MovesDuringWhichHeRanOnByHimselfAreDropped)
{
    Arrive(2, 2);
    Pass(30);
    Arrive(4, 24, true);
    EXPECT_THAT(Pass(1), ElementsAre(18, 20, 22, 24));
}

} // namespace
} // namespace brigade

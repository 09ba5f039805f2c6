/*
 * Checks in which frame a player's moves and button presses leave the CommandPacer, and which
 * moves never do. The fixture adds commands in batches, as if they had arrived together, then
 * calls Take once per frame and lists the step numbers that come out, with 0 for a press. The
 * pacer keeps its state between these calls, so each test is a timeline whose order and frame
 * counts matter.
 */
#include "support/standin/CommandPacer.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;

constexpr int Press = 0; ///< in place of a move's step

/// A player whose moves get into frames, and the steps of those that did.
class PacedCommands : public testing::Test
{
protected:
    /// Moves for every second step from first to last, which arrive at once.
    void Arrive(int first, int last, bool endsInStop = false)
    {
        for (int step = first; step <= last; step += 2)
        {
            ProtoComm::SingleCommand move;
            move.set_command_type(ProtoComm::OPERATE_COMMAND_TYPE_JOYSTICK);
            // A first argument of 0 makes the last move a stop. The loop goes in twos, so last
            // must be as even or odd as first, or no stop is sent.
            move.add_args(endsInStop && step == last ? 0 : 1000);
            move.add_args(0);
            move.add_args(step);
            pacer.Add(move);
        }
    }

    void ArrivePress()
    {
        ProtoComm::SingleCommand press;
        press.set_command_type(ProtoComm::OPERATE_COMMAND_TYPE_OPERATION);
        pacer.Add(press);
    }

    std::vector<int> Pass(int frames)
    {
        std::vector<int> steps;
        // Empty frames leave no trace in the list, so a test that cares about the exact frame has
        // to pass one at a time.
        for (; frames > 0; --frames)
            for (const ProtoComm::SingleCommand& move : pacer.Take())
                steps.push_back(move.args_size() > 2 ? move.args(2) : Press);
        return steps;
    }

    CommandPacer pacer;
};

TEST_F(PacedCommands, OnASteadyLineEachGetsIntoTheNextFrame)
{
    for (int step = 2; step < 60; step += 2)
    {
        Arrive(step, step);
        ASSERT_THAT(Pass(1), ElementsAre(step));
        ASSERT_THAT(Pass(1), ElementsAre());
    }
}

TEST_F(PacedCommands, AWholeWalkIsKeptThoughItComesInParts)
{
    Arrive(2, 14);
    EXPECT_THAT(Pass(3), ElementsAre(2, 4, 6, 8));
    Arrive(16, 20, true);
    EXPECT_THAT(Pass(6), ElementsAre(10, 12, 14, 16, 18, 20));
}

TEST_F(PacedCommands, APressWaitsUntilTheChefHasWalkedThere)
{
    Arrive(2, 14, true);
    ArrivePress();
    Arrive(16, 16);
    EXPECT_THAT(Pass(14), ElementsAre(2, 4, 6, 8, 10, 12, 14));
    EXPECT_THAT(Pass(1), ElementsAre(Press, 16));
    ArrivePress();
    EXPECT_THAT(Pass(1), ElementsAre(Press)) << "on a steady line";
}

TEST_F(PacedCommands, APressWaitsForAShortWalkButNotForJitter)
{
    Arrive(2, 4);
    ArrivePress();
    EXPECT_THAT(Pass(5), ElementsAre(2, 4, Press));
    Arrive(12, 18, true);
    ArrivePress();
    EXPECT_THAT(Pass(8), ElementsAre(12, 14, 16, 18));
    EXPECT_THAT(Pass(1), ElementsAre(Press));
}

TEST_F(PacedCommands, APressBeforeTheEndOfAWalkDoesNotCutIt)
{
    Arrive(2, 20);
    ArrivePress();
    Arrive(22, 24, true);
    EXPECT_THAT(Pass(20), ElementsAre(2, 4, 6, 8, 10, 12, 14, 16, 18, 20));
    EXPECT_THAT(Pass(1), ElementsAre(Press, 22, 24));
}

TEST_F(PacedCommands, NoMoreComeAtOnceThanAChefQueues)
{
    Arrive(2, 48, true);
    const std::vector<int> steps = Pass(1);
    // Of the 24 moves one is left out, but the stop at the end must survive, or the chef would run
    // on.
    EXPECT_EQ(steps.size(), 23u);
    EXPECT_EQ(steps.back(), 48);
}

TEST_F(PacedCommands, WhoStillRunsAfterAStallSoonTrailsByNoMoreThanAPortion)
{
    Arrive(2, 30);
    EXPECT_THAT(Pass(8), ElementsAre(2, 4, 6, 8));
    Arrive(32, 38);
    // The eleven moves from 10 to 30 never come out: the new portion replaces them.
    EXPECT_THAT(Pass(1), ElementsAre(32, 34, 36, 38));
}

TEST_F(PacedCommands, MovesDuringWhichHeRanOnByHimselfAreDropped)
{
    Arrive(2, 2);
    Pass(30);
    Arrive(4, 24, true);
    EXPECT_THAT(Pass(1), ElementsAre(18, 20, 22, 24));
}

TEST_F(PacedCommands, AStepThatCannotBeSpoilsNoLaterWalk)
{
    constexpr int Never = 1'000'000'000;
    Arrive(Never, Never);
    Pass(3);
    Arrive(4, 4, true);
    Pass(30);
    Arrive(40, 50, true);
    // The whole walk has to come through. Had the huge step stayed the measure, these far smaller
    // ones would look long outdated.
    EXPECT_THAT(Pass(1), ElementsAre(40, 42, 44, 46, 48, 50));
}

} // namespace
} // namespace brigade

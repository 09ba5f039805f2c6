/*
 * Checks the store of named values that robots share, whose entries can change to a fallback value
 * after some updates.
 */
#include "battle/ai/decisions/BlackBoard.h"

#include <gtest/gtest.h>

namespace brigade
{
namespace
{

TEST(BlackBoard, LetsEveryTimerRunOutInTheOrderSet)
{
    BlackBoard board;
    board.SetValue("key", 1, 2, 10);
    board.SetValue("key", 2, 2, 20);
    board.SetValue("key", 3, 3, 30);
    // A later write cancels no timer. The second update sets 10 and then 20, the third sets 30.
    board.SetValue("key", 4);

    for (const int expected : {4, 20, 30, 30})
    {
        board.Update();
        EXPECT_EQ(board.GetInt("key"), expected);
    }

    board.SetValue("key", 5, 1, 50);
    board.Clear();
    // The cleared timer must not bring back 50.
    board.Update();
    EXPECT_EQ(board.GetObject("key"), nullptr);
}

TEST(BlackBoard, KeepsTheKindThatAKeyWasLastWrittenWith)
{
    BlackBoard board;
    bool flag = true;
    EXPECT_FALSE(board.GetBool("key", flag));
    // A missing key overwrites the caller's variable too.
    EXPECT_FALSE(flag);

    board.SetValue("key", FP::Half, 1, std::string("gone"));
    EXPECT_EQ(board.GetFp("key"), FP::Half);
    board.Update();
    EXPECT_EQ(board.GetFp("key"), FP::Zero);
    EXPECT_EQ(*board.GetString("key"), "gone");
}

} // namespace
} // namespace brigade

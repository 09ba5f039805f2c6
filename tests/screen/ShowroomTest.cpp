/*
 * Draws a whole furnished kitchen and holds it to limits on colour, draw calls, memory and log
 * lines, and checks how the program ends where no OpenGL can be had.
 */
#include "platform/render/Camera.h"
#include "support/AllocationCount.h"
#include "support/CapturedLog.h"
#include "support/ScreenTest.h"
#include "support/ShowroomKitchen.h"

#include <cstdlib>

namespace brigade
{

namespace
{

class Showroom : public ScreenTest
{
};

} // namespace

TEST_F(Showroom, DrawsAKitchenInFewCallsWithoutAllocating)
{
    CapturedLog log;
    ShowroomKitchen kitchen(assets);
    kitchen.RunFrame("Chefs");
    // The same floor tile must keep its colour, within 0.04, at each level. The last level stays
    // set for the measurements below.
    for (int level = 0; level < std::ssize(QualityGovernor::Levels); ++level)
    {
        screen->FixQualityLevel(level);
        const Vector3 tile = Camera::Main()->WorldToScreenPoint({-5, 0, -1});
        EXPECT_THAT(screen->Capture().GetPixel(tile.x, tile.y), IsColor({0.98f, 0.89f, 0.79f, 1}, 0.04f)) << level;
    }

    // Two full rounds let buffers reach their size first. The counter starts after the last
    // simulated frame, so it sees drawing alone.
    kitchen.RunFrame("Chefs");
    screen->Draw();
    kitchen.RunFrame("Chefs");
    screen->Draw();
    const AllocationCount allocations;
    screen->Draw();
    EXPECT_EQ(allocations.SoFar(), 0u);
    EXPECT_LT(screen->DrawCalls(), 100);
    EXPECT_TRUE(log.lines.empty());
}

TEST(Screen, SaysInOneLineThatThereIsNoOpenGl)
{
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    const auto open = []
    {
        setenv("SDL_VIDEODRIVER", "dummy", 1);
        // Runs in the child process of the death test, so neither the variable nor the exit
        // touches the other tests. _Exit skips destructors and exit handlers, and the pattern then
        // allows exactly one line of output.
        std::_Exit(Screen::Open() ? 0 : Screen::NoGraphicsExitCode);
    };
    EXPECT_EXIT(open(), testing::ExitedWithCode(Screen::NoGraphicsExitCode), "^There is no usable OpenGL[^\n]*\n$");
}

} // namespace brigade

/*
 * Plays the stage options whose names begin with "dish: " and expects that StageOptions::Play
 * reports an empty fault for each.
 */
#include "support/battle/StageOptions.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

/// benchmarks/OptionTable.cpp plays all options.
TEST(StageOptions, RobotsServeDishesThatTheSampleNeverHad)
{
    for (const StageOption& option : StageOptions::All())
    {
        if (option.name.starts_with("dish: "))
        {
            EXPECT_EQ(StageOptions::Play(option).fault, "") << option.name;
        }
    }
}

} // namespace

} // namespace brigade

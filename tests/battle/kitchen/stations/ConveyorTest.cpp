/*
 * Follows items as belts, bins and portals pass them on, one kitchen step at a time. The tests
 * place food on a belt, run the kitchen and check which station holds the item and where it lies.
 * Several of them block the next station first and then free it, because an item waits with its
 * present holder until there is room ahead.
 */
#include "StationKitchen.h"

namespace brigade
{
namespace
{

// A belt moves an item by 0.7 / 30 a step, so 15 steps from the centre make 0.35. The item then
// waits near 0.49, just before the edge at 0.5, while the next belt is occupied.
TEST(Conveyor, CarriesAtItsSpeedAndQueuesBehindAnOccupiedBelt)
{
    Kitchen kitchen(R"(> > T
                       A . .)");
    Food& first = kitchen.PutFood(kitchen.At(">2"), {Tomato});
    Food& second = kitchen.PutFood(kitchen.At(">1"), {Potato});

    kitchen.Run(15);
    EXPECT_NEAR(second.Position().X.AsDouble(), 0.35, 0.001);

    kitchen.Run(Seconds(3));
    EXPECT_EQ(first.Parent(), &kitchen.At(">2")) << "a table takes nothing from a belt";
    EXPECT_EQ(second.Parent(), &kitchen.At(">1"));
    EXPECT_NEAR(second.Position().X.AsDouble(), 0.49, 0.02);

    // It is handed on at once, and not moved again by the next belt in the same step.
    const FP edge = second.Position().X;
    first.Release();
    kitchen.Run();
    EXPECT_EQ(second.Parent(), &kitchen.At(">2"));
    EXPECT_NEAR((second.Position().X - edge).AsDouble(), 0.7 / 30, 0.001);
}

// In five seconds a belt could carry the food 3.5 squares, far past this one and into the bin. It
// has to rest exactly at the attach point instead.
TEST(Conveyor, ACentreBeltStopsWhatArrivesAtItsAttachPoint)
{
    Kitchen kitchen(R"(> e X
                       A . .
                       e: Convey east { actionType: 1 })");
    Food& food = kitchen.PutFood(kitchen.At(">"), {Tomato});
    kitchen.Run(Seconds(5));
    EXPECT_EQ(food.Parent(), &kitchen.At("e"));
    EXPECT_EQ(food.Position(), kitchen.At("e").AttachPointPos());
}

// What arrives by belt stays on top and can be taken out for a while; what is thrown in cannot,
// and is gone after 25 steps. By then the first item is past saving as well, and it drops within
// 25 more.
TEST(Bin, WhatSlidesInCanBeSavedUntilItDrops)
{
    Kitchen kitchen(R"(> X
                       A .)");
    Station& bin = kitchen.At("X");
    Food& food = kitchen.PutFood(kitchen.At(">"), {Tomato});
    ASSERT_TRUE(kitchen.RunUntil([&] { return bin.HasContent(); }));
    EXPECT_TRUE(food.CanTakeOut(nullptr, false));

    // What is thrown in meanwhile goes underneath, and is lost at once.
    Food& thrown = kitchen.PutFood(kitchen.Chef(), {Potato});
    kitchen.Chef().TakeContent(&thrown, 0);
    bin.PutContent(&thrown, 0, true);
    EXPECT_EQ(bin.GetTopContent(), &food);
    EXPECT_FALSE(thrown.CanTakeOut(nullptr, false));
    EXPECT_EQ(StepsUntil(kitchen, [&] { return !thrown.IsAlive(); }), 25);

    EXPECT_FALSE(food.CanTakeOut(nullptr, false));
    EXPECT_TRUE(kitchen.RunUntil([&] { return !bin.HasContent(); }, 25));
}

// The rice blocks the belt behind the exit, so tomato and potato pile up there in this order. Once
// the belt is free, one step moves the potato, the later arrival, and the tomato stays. The chef
// gets nothing from the exit meanwhile.
TEST(Portal, HoldsItemsForItsTimeAndLetsTheLastOutFirst)
{
    Kitchen kitchen(R"(> n T x > T
                       A . . . . .
                       n: PortalEnter east { immediately: 310 }
                       x: PortalExit east { immediately: 110 })");
    Station& exit = kitchen.At("x");
    Station& belt = kitchen.At(">2");
    Food& blocker = kitchen.PutFood(belt, {Rice});

    for (const int element : {Tomato, Potato})
    {
        Food& food = kitchen.PutFood(kitchen.At(">1"), {element});
        ASSERT_TRUE(kitchen.RunUntil([&] { return food.Parent() == &kitchen.At("n"); }));
        EXPECT_EQ(StepsUntil(kitchen, [&] { return food.Parent() == &exit; }), 9);
    }
    kitchen.Run(Seconds(1));
    EXPECT_FALSE(kitchen.Chef().TryMix(&exit, kitchen.Chef().GetGuid(), false, false));

    blocker.Release();
    kitchen.Run();
    EXPECT_THAT(kitchen.ElementsIn(belt), ElementsAre(Potato));
    EXPECT_THAT(kitchen.ElementsIn(exit), ElementsAre(Tomato));
}

TEST(Conveyor, WhatWaitsAtTheEdgeFollowsAMovingBelt)
{
    Kitchen kitchen(R"(> . . .
                       . . . .
                       . . . A)");
    Station& belt = kitchen.At(">");
    Food& food = kitchen.PutFood(belt, {Tomato});
    const auto lead = [&] { return food.Position() - belt.Position(); };

    for (const double expected : {0.35, 0.49, 0.49})
    {
        for (int step = 0; step < 15; ++step)
        {
            // The belt is shifted before the step, and the lead is measured after it, so the food
            // has to catch up within the same step. Its way along the belt must match that on a
            // belt at rest.
            belt.SetPosition(belt.Position() + FPVector(FP::Ratio(1, 50), 0, FP::Ratio(-1, 50)));
            kitchen.Run();
        }
        EXPECT_NEAR(lead().X.AsDouble(), expected, 0.015);
        EXPECT_NEAR(lead().Z.AsDouble(), 0, 0.001);
    }
}

} // namespace
} // namespace brigade

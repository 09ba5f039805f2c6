/*
 * Builds small battles from text maps and checks how the things placed in them behave: walls,
 * platforms, death zones, traps, ponds and trains. A Kitchen starts a battle from the map, the
 * test steps it, and then reads positions, ids, traces or error lines. Items are found through the
 * shared MoveableManager, so a Kitchen has to exist before one is looked up. In a map the column
 * gives x, and the bottom row has z 0.
 */
#include "battle/entities/MoveableManager.h"
#include "battle/map/movers/MoveComponent.h"
#include "battle/stages/items/FixedItems.h"
#include "battle/stages/items/ItemFactory.h"
#include "battle/stages/items/ItemTrain.h"
#include "events/EventToView.h"
#include "physics/PhysicsManager.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"
#include "support/battle/TracedBy.h"

#include <gmock/gmock.h>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::HasSubstr;

// Returns the first item of one kind in the running battle. at(0) throws when the map made none,
// so a wrong map fails here instead of reading past the end.
template <class Kind>
Kind& FirstItem()
{
    std::vector<Kind*> items;
    MoveableManager::Instance()->GetItemsByType(items);
    return *items.at(0);
}

bool IsDead(const Player& chef)
{
    return chef.CheckInState(PlayerStateType::Death);
}

TEST(MapItems, EachKindTracesItsLifeAsOtherClientsDo)
{
    using enum TraceId;
    // Ids run from the most derived class down to the base: a train traces ItemTrainReset,
    // ItemMoveReset, then ItemReset. hasView marks the kinds that end their reset with an event to
    // the view.
    const struct
    {
        MapItemType type;
        std::vector<TraceId> reset;
        std::vector<TraceId> clear;
        bool hasView;
    } kinds[] = {
        {MapItemType::Wall, {ItemWallReset, ItemReset}, {ItemClear}, true},
        {MapItemType::Plane, {ItemPlaneReset, ItemReset}, {ItemPlaneClear, ItemClear}, false},
        {MapItemType::Death, {ItemDeathReset, ItemReset}, {ItemClear}, false},
        {MapItemType::Trap, {ItemTrapReset, ItemReset}, {ItemTrapClear, ItemClear}, false},
        {MapItemType::Move, {ItemMoveReset, ItemReset}, {ItemMoveClear, ItemClear}, true},
        {MapItemType::Train,
         {ItemTrainReset, ItemMoveReset, ItemReset},
         {ItemTrainClear, ItemMoveClear, ItemClear},
         true},
        {MapItemType::Energy, {ItemEnergyReset, ItemReset}, {ItemClear}, true},
        {MapItemType::Fishpond, {ItemFishpondReset, ItemReset}, {ItemClear}, true},
    };
    // Copied, because the map it comes from is a temporary. One record serves for all kinds, as
    // the factory is given the kind separately.
    const PB_MapItem record = Kitchen::MapOf("A .").items(0);
    Kitchen kitchen("A .");
    for (const auto& [type, reset, clear, hasView] : kinds)
    {
        SCOPED_TRACE(static_cast<int>(type));
        Item* item = nullptr;
        const auto begun = TracedBy([&, kind = type] { item = ItemFactory::Get(record, nullptr, kind); });
        std::vector<TraceId> expected = reset;
        expected.push_back(MoveableReset);
        if (hasView)
            expected.push_back(EventIntItemListInt);
        EXPECT_EQ(begun, expected);

        // Cleared by the release, and again by the pool.
        const int guid = item->GetGuid();
        const auto ended = TracedBy([&] { item->Release(); });
        EXPECT_EQ(ended.at(0), ItemRelease);
        EXPECT_FALSE(std::ranges::search(ended, clear).empty());
        EXPECT_EQ(std::ranges::count(ended, clear.front()), 2);
        EXPECT_EQ(MoveableManager::Instance()->GetMoveable(guid), nullptr);
    }
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST(MapItems, WhatHasNoItemIsLeftOut)
{
    auto map = Kitchen::MapOf("A . =\n=: Platform path 0,0 1,0 mover { aroundKeys: ['moat', 'floor1'] }");
    for (const int type : {static_cast<int>(MapItemType::CherryBlossoms), 99})
        map.add_items()->set_itemtype(type);
    const Kitchen kitchen(map);

    EXPECT_TRUE(kitchen.Started());
    const std::string errors = kitchen.Errors();
    const std::string_view unsupported = "Item[type] is not support.";
    // find and rfind agree when the text occurs once, and both give npos when it is absent, so a
    // strict less-than needs at least two lines.
    EXPECT_LT(errors.find(unsupported), errors.rfind(unsupported)) << "one line for each";
    EXPECT_THAT(errors, HasSubstr("Key moat cannt find!!!!"));
    EXPECT_THAT(FirstItem<ItemMove>().AroundIds(), ElementsAre(FirstItem<ItemPlane>().GetGuid()));
}

TEST(MapItems, TheLastDeathZoneBelowTheFloorSaysWhereAndHowAFallKills)
{
    auto map = Kitchen::MapOf("A . ~ ~");
    PB_MapItem& pit = *map.add_items();
    pit.set_itemtype(static_cast<int>(MapItemType::Death));
    pit.set_deathtriggertype(static_cast<int>(DeathTriggerType::Sky));
    pit.mutable_pos()->mutable_position()->set_y(-20);
    Kitchen kitchen(map);
    // The added pit sets this height: y -20 in its record becomes FP::EN1 - 2, a tenth above -2.
    EXPECT_EQ(MoveableManager::Instance()->DeathHeight(), FP::EN1 - 2);

    kitchen.Chef().SetPosition({3, 0, 0});
    ASSERT_TRUE(kitchen.RunUntil([&] { return IsDead(kitchen.Chef()); }, Seconds(2)));
    EXPECT_LT(kitchen.Chef().Position().Y, FP::Ratio(-265, 100));
    EXPECT_EQ(TheRecorder().GetDeathCountByDeathType(1, DeathTriggerType::Sky), 1);
}

TEST(MapItems, ADeathZoneOnTheFloorKillsTheChefWhoWalksIntoIt)
{
    Kitchen kitchen("A . * . .\n*: Death { deathTriggerType: 4 }");
    kitchen.Stick(0, FPVector::Right);

    ASSERT_TRUE(kitchen.RunUntil([&] { return IsDead(kitchen.Chef()); }, Seconds(2)));
    // The zone is at x 2, yet the chef dies near 1.3. Touching its edge is enough; the chef's
    // centre need not get there.
    EXPECT_NEAR(kitchen.Chef().Position().X.AsDouble(), 1.3, 0.25);
    kitchen.Run(5);
    EXPECT_EQ(TheRecorder().GetDeathCountByDeathType(1, DeathTriggerType::Fire), 1);
}

TEST(MapItems, ATrapDragsAChefAlongItsFacingWhileTheyTouch)
{
    Kitchen kitchen(R"(. , , , . . .
                       . A . . . . .
                       ,: Trap east)");
    // Slightly north of its own row the chef touches the trap in the row above without any stick
    // input. Three steps let the contact begin before the drag is measured.
    kitchen.Chef().SetPosition({1, 0, FP::Ratio(11, 100)});
    kitchen.Run(3);
    const FP before = kitchen.Chef().Position().X;
    kitchen.Run(10);
    EXPECT_NEAR((kitchen.Chef().Position().X - before).AsDouble(), 0.5, 0.001);

    kitchen.Run(Seconds(3));
    // Ten steps moved the chef 0.5, so some 90 more would add about 4.5. Ending near 3.7, just
    // past the last trap cell at x 3, shows that the drag stops with the contact.
    EXPECT_NEAR(kitchen.Chef().Position().X.AsDouble(), 3.7, 0.2);
}

TEST(MapItems, AnEnergyWallLetsOnlyItsTeamsThrough)
{
    Kitchen kitchen(R"(B . | . .
                       A . | . .
                       |: Energy { passable_teams: [1, 3] })");
    // Seat 0 plays for a team in passable_teams and crosses the wall at x 2. Seat 1 does not, and
    // is held at 1.1.
    EXPECT_TRUE(kitchen.WalkTo({4, 0, 0}, 0));
    EXPECT_FALSE(kitchen.WalkTo({4, 0, 1}, 1));
    EXPECT_NEAR(kitchen.Chef(1).Position().X.AsDouble(), 1.1, 0.05);
}

TEST(MapItems, APondStopsNobody)
{
    Kitchen kitchen("A . o . .\no: Fishpond { elementId: 60 }");
    const PhysicsComponent& pond = *FirstItem<ItemFishpond>().GetPhysicsComponent();
    EXPECT_TRUE(pond.IsSensor());
    EXPECT_TRUE(pond.ContainsPoint({2, 0, 0}));
    EXPECT_EQ(FirstItem<ItemFishpond>().GetElementId(), Fish);
}

TEST(Platform, CarriesWhoLandsOnItAndNotWhoIsBelow)
{
    for (const auto& [height, rides] : {std::pair{FP::Half, true}, {FP::Zero, true}, {-FP::EN1, false}})
    {
        SCOPED_TRACE(height.ToString());
        Kitchen kitchen("A . . = = ~ ~ ~\n=: Platform path 0,0 3,0 mover { name: 'raft' }", {},
                        {{"move_object_config", "id: 99 battle_info_id: 1001 object_name: 'raft' "
                                                "move_time_period: '0:(1,0|0,90000)' path_using_time: '0:3000'"}});
        const PhysicsComponent& chef = *kitchen.Chef().GetPhysicsComponent();
        kitchen.Chef().SetPosition({FP::Ratio(7, 2), height, 0});
        // Setting a position skips the walk there, so contacts are refreshed before the two steps
        // that decide whether the platform becomes the chef's parent.
        PhysicsManager::Instance()->NotifyRefreshContact();
        kitchen.Run(2);
        EXPECT_EQ(chef.ParentMoveComponent() != nullptr, rides);
        EXPECT_EQ(chef.Position().Y > 0, height > 0) << "it falls, and does not jump";
        if (!rides)
            continue;

        // The path is 3 long and takes 3 seconds, so a chef who starts at 3.5 and rides along ends
        // near 6.5.
        kitchen.Run(Seconds(3));
        EXPECT_FALSE(PhysicsManager::Instance()->IsDroping(chef));
        EXPECT_EQ(chef.Position().Y, 0);
        EXPECT_NEAR(chef.Position().X.AsDouble(), 6.45, 0.1);
    }
}

TEST(Train, RefillsItsHugeFoodsEveryFewStops)
{
    // H is named in huge_foods and gets refilled. h has the same elementId but is not named, so it
    // shows that other foods are left alone.
    Kitchen kitchen(R"(H = = . . h
                       . A . . . .
                       =: Train path 0,0 1,0 path 1,0 0,0 { refresh: 2 huge_foods: "H1" } mover { name: "express" }
                       H: HugeFood on =1 { elementId: 81 }
                       h: HugeFood { elementId: 81 })",
                    {.viewEvents = true},
                    {{"move_object_config", "id: 99 battle_info_id: 1001 object_name: 'express' move_time_period: "
                                            "'0:(1,200|0,200,1,200)' path_using_time: '0:200,1:200'"}});
    const int train = FirstItem<ItemTrain>().GetGuid();

    // A refill takes the progress bars away from all who have begun to cut.
    for (const char* key : {"H", "h"})
    {
        ASSERT_TRUE(kitchen.At(key).TryBeginWork(&kitchen.Chef(), true));
        kitchen.At(key).StopWork(&kitchen.Chef());
    }
    // The listeners start after the cutting above, so that progress events from that work are not
    // counted as refills.
    const HeardNumbers motion(EventToView::EVT_ITEM_MOVING);
    const HeardNumbers refills(EventToView::EVT_UPDATE_OWNER_PROGRESS);

    // Its wait at the start was the first stop.
    std::vector<int> refillStops;
    for (int stop = 2; stop <= 7; ++stop)
    {
        const size_t before = refills.Count();
        // A trip announces twice, on setting off and on stopping, so stop 2 is reached with 2
        // announcements and stop 7 with 12. The last one carries false for standing still.
        ASSERT_TRUE(kitchen.RunUntil([&] { return std::ssize(motion.All()) == 2 * (stop - 1); }, Seconds(1)));
        EXPECT_THAT(motion.All().back(), ElementsAre(train, false));
        if (refills.Count() > before)
            refillStops.push_back(stop);
    }
    EXPECT_THAT(refillStops, ElementsAre(3, 5, 7));
    for (const std::vector<int64_t>& refill : refills.All())
        EXPECT_EQ(refill.front(), kitchen.At("H").GetGuid());
}

} // namespace
} // namespace brigade

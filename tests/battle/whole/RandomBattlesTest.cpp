#include "battle/ai/decisions/AiComponent.h"
#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "support/battle/BattleRules.h"
#include "support/battle/Kitchen.h"
#include "support/battle/RandomChef.h"
#include "support/battle/RestWatch.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "PB_MapStationData.pb.h"

namespace brigade
{

namespace
{

/// Whether a chef touches a table that can be moved. One that was set down there, or came home, may wall him in until
/// somebody takes it away.
bool IsBesideLooseTable(const Player& chef)
{
    return std::ranges::any_of(MoveableManager::Instance()->GetAllStation(),
                               [&](const Station* station)
                               {
                                   const FPVector closest = station->ClosestPointOnBounds(chef.Position());
                                   return station->GetPlayerHandle() != PlayerHandle::None && !station->Parent() &&
                                          FPVector::Distance(closest, chef.Position()) < chef.Radius() + FP::EN1;
                               });
}

/// Whether a chef's stick should move it. One that pushes may be wedged, and lets go with a click.
bool ShouldMove(const Player& chef)
{
    return !chef.Failed() && !chef.AIComponent()->IsRobot() && chef.CheckCanMove() && !chef.PushStation() &&
           !IsBesideLooseTable(chef);
}

/// Steers all chefs in each direction, and expects that nobody stays where he is.
void ExpectNobodyIsFrozen(Kitchen& kitchen)
{
    const auto chefs = MoveableManager::Instance()->GetAllPlayers();
    std::vector<bool> isFree(chefs.size());
    for (const FPVector direction : {FPVector::UnitX, -FPVector::UnitX, FPVector::UnitZ, -FPVector::UnitZ})
    {
        std::vector<FPVector> before;
        for (const Player* chef : chefs)
            before.push_back(chef->Position());
        for (int step = 0; step < 10; step += 2)
        {
            for (int seat = 0; seat < std::ssize(chefs); ++seat)
                if (ShouldMove(*chefs[seat]))
                    kitchen.Stick(seat, direction);
            kitchen.Run(2);
        }
        for (size_t seat = 0; seat < chefs.size(); ++seat)
            if (!ShouldMove(*chefs[seat]) || FPVector::Distance(before[seat], chefs[seat]->Position()) > FP::EN1)
                isFree[seat] = true;
    }
    for (size_t seat = 0; seat < chefs.size(); ++seat)
        EXPECT_TRUE(isFree[seat] || kitchen.IsOver()) << "seat " << seat;
}

/// Whether a table was set down on the floor, where the path finder does not know of it.
bool IsSomeWayBlocked()
{
    return std::ranges::any_of(MoveableManager::Instance()->GetAllStation(),
                               [](const Station* station)
                               {
                                   const FPVector2 place = station->Position().ToXZ();
                                   return station->GetPlayerHandle() != PlayerHandle::None && !station->Parent() &&
                                          PolyPathFindingManager::Instance()->FindNearestFloor(place) == place;
                               });
}

/// Expects that a robot has made a move towards an order for which it has had all that it needs for half a minute.
void ExpectNoRobotIdles(const RestWatch& rests)
{
    for (size_t seat = 0; seat < MoveableManager::Instance()->GetAllPlayers().size(); ++seat)
        EXPECT_TRUE(rests.RestOf(seat) < Seconds(30) || IsSomeWayBlocked()) << "seat " << seat;
}

void PlayAtRandom(int stage, int seed)
{
    SCOPED_TRACE(testing::Message() << "stage " << stage << ", seed " << seed);
    auto map = SampleTables(BRIGADE_SAMPLE_FILES).MapOf(stage);
    RandomChef::LoosenTables(map);

    // In every second battle, a robot plays beside them.
    Kitchen kitchen(map, {.stage = stage,
                          .seed = seed,
                          .robots = seed % 2 == 0 ? "1" : "",
                          .mode = LockStepMode::Replay,
                          .randomEvents = true});
    std::vector<RandomChef> chefs;
    for (int seat = 0; const Player* chef : MoveableManager::Instance()->GetAllPlayers())
    {
        if (!chef->GetRoomPlayer()->IsRobot)
            chefs.emplace_back(kitchen, seat, seed * 10 + seat);
        ++seat;
    }

    RestWatch rests;
    while (!kitchen.IsOver() && !testing::Test::HasFailure())
    {
        for (RandomChef& chef : chefs)
            chef.Play();
        kitchen.Run();
        rests.Observe(kitchen);
        EXPECT_EQ(BattleRules::FirstBreach(), "") << "step " << kitchen.Step();
        ExpectNoRobotIdles(rests);
        if (kitchen.Step() % Seconds(20) == 0)
            ExpectNobodyIsFrozen(kitchen);
    }
    EXPECT_EQ(kitchen.Errors(), "");
}

/// RANDOM_BATTLES is the number of seeds to play, and RANDOM_SEED the first.
TEST(RandomBattles, BreakNoRuleAndFreezeNobody)
{
    const auto number = [](const char* variable, int usual)
    {
        const char* const text = std::getenv(variable);
        return text ? std::atoi(text) : usual;
    };
    const int first = number("RANDOM_SEED", 1);
    for (int seed = first; seed < first + number("RANDOM_BATTLES", 3) && !HasFailure(); ++seed)
        for (const int stage : Stages::All)
            PlayAtRandom(stage, seed);
}

} // namespace

} // namespace brigade

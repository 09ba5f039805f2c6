#include "battle/ai/decisions/AiComponent.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/map/LatticeManager.h"
#include "support/battle/BattleRules.h"
#include "support/battle/Kitchen.h"
#include "support/battle/RandomChef.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cstdlib>

#include "PB_MapStationData.pb.h"

namespace brigade
{

namespace
{

/// Whether a chef's stick should move it. One that pushes may be wedged, and lets go with a click; one that stands
/// where a carried table belongs may be caught below it when it returns, and lifts it.
bool ShouldMove(const Player& chef)
{
    return !chef.Failed() && !chef.AIComponent()->IsRobot() && chef.CheckCanMove() && !chef.PushStation() &&
           !LatticeManager::Instance()->GetStationAtPoint(chef.Position());
}

/// Steers all chefs in each direction, and notes who gets anywhere. Whoever has not may click, too.
void TryToMove(Kitchen& kitchen, std::vector<bool>& isFree, bool clicks)
{
    const auto chefs = MoveableManager::Instance()->GetAllPlayers();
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
        for (int seat = 0; seat < std::ssize(chefs); ++seat)
        {
            if (!ShouldMove(*chefs[seat]) || FPVector::Distance(before[seat], chefs[seat]->Position()) > FP::EN1)
                isFree[seat] = true;
            else if (clicks && !isFree[seat])
                kitchen.Click(seat);
        }
    }
}

void ExpectNobodyIsFrozen(Kitchen& kitchen)
{
    std::vector<bool> isFree(MoveableManager::Instance()->GetAllPlayers().size());
    TryToMove(kitchen, isFree, false);
    // A table that was set down in front of a chef in a corner walls him in until he lifts it.
    if (std::ranges::count(isFree, false) != 0)
        TryToMove(kitchen, isFree, true);
    for (size_t seat = 0; seat < isFree.size(); ++seat)
        EXPECT_TRUE(isFree[seat] || kitchen.IsOver()) << "seat " << seat;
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

    while (!kitchen.IsOver() && !testing::Test::HasFailure())
    {
        for (RandomChef& chef : chefs)
            chef.Play();
        kitchen.Run();
        EXPECT_EQ(BattleRules::FirstBreach(), "") << "step " << kitchen.Step();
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

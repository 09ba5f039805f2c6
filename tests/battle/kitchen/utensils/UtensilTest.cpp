/*
 * Checks what pots, pans and plates accept, when a change of hands counts as robbery, and where a
 * lost utensil comes back. The respawn tests share one course: remove a utensil with ClearContent
 * or Release, run the kitchen for the interval, then look at the stations or at the list of
 * MoveableManager. The place of return depends on the utensil's born station and on which stations
 * have room when the interval ends.
 */
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/utensils/UtensilFactory.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/statistics/GameInfoRecorder.h"
#include "support/battle/Kitchen.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

// Counts the utensils in play on any station or in any hand. One that is lost and waiting to
// return is not included, so 0 means that it has not come back yet.
size_t CountUtensils(ContainerType type)
{
    return MoveableManager::Instance()->GetAllContainers(type).size();
}

/// The wait falls below zero in the 300th step, and a utensil returns in the step after.
constexpr int RespawnSteps = 301;

TEST(Utensil, HoldsOneFoodAndNothingElse)
{
    Kitchen kitchen("T A T");
    Utensil& pot = kitchen.PutUtensil(kitchen.At("T1"), ContainerType::Pot);
    Utensil& pan = kitchen.PutUtensil(kitchen.At("T2"), ContainerType::Pan);
    Food& food = kitchen.PutFood(kitchen.Chef(), {SlicedTomato});

    EXPECT_FALSE(pot.CanPut(&pan, 0));
    EXPECT_FALSE(pot.CanExchange(&pan, 0));
    EXPECT_TRUE(pot.CanPut(&food, 0));
    kitchen.PutFood(pot, {BoiledPotato});
    EXPECT_FALSE(pot.CanPut(&food, 0));

    // A type that is no utensil gives null and an entry in the error log, so callers have to check
    // the result.
    EXPECT_EQ(UtensilFactory::Get(ContainerType::Stove, Team::TeamA), nullptr);
    EXPECT_THAT(kitchen.Errors(), testing::HasSubstr("Utensil[type] is not support."));
}

TEST(Utensil, APlateTakesNoFoodWhileDirtyOrWithACustomer)
{
    Kitchen kitchen("T A G");
    auto& plate = *As<UtensilPlate>(&kitchen.PutUtensil(kitchen.At("T"), ContainerType::Plate));
    Food& food = kitchen.PutFood(kitchen.Chef(), {SlicedTomato});
    EXPECT_EQ(plate.GetTeam(), Team::NoTeam);
    EXPECT_TRUE(plate.CanPut(&food, 0));

    plate.ChangePlateState(PlateState::Dirty);
    EXPECT_FALSE(plate.CanPut(&food, 0));
    EXPECT_FALSE(plate.CanExchange(&food, 0));

    plate.ChangePlateState(PlateState::Clean);
    // The plate leaves the table first, so that it never lies in two containers. The qualified
    // call then runs the base version of PutContent directly, bypassing any override at the
    // counter that might do more than store the plate.
    kitchen.At("T").TakeContent(&plate, 0);
    kitchen.At("G").AbstractContainer::PutContent(&plate, 0, true);
    EXPECT_FALSE(plate.CanPut(&food, 0));
}

// Passing the plate within team A counts for nothing. Laying it on a table in between does not
// hide the change of teams, and the robbery is booked for the team that takes it.
TEST(Utensil, APlateThatChangesTeamsIsARobbery)
{
    Kitchen kitchen("A A T B");
    Utensil& plate = kitchen.PutUtensil(kitchen.Chef(0), ContainerType::Plate);
    plate.PutTo(&kitchen.Chef(1), 0);
    plate.PutTo(&kitchen.At("T"), 0);
    plate.PutTo(&kitchen.Chef(2), 0);

    EXPECT_EQ(GameInfoRecorder::Instance()->GetTeamRobBehaviourCount(Team::TeamA), 0);
    EXPECT_EQ(GameInfoRecorder::Instance()->GetTeamRobBehaviourCount(Team::TeamB), 1);
}

TEST(Respawn, ALostPotReturnsOneStepAfterItsTimeIsUp)
{
    Kitchen kitchen("V A T");
    kitchen.At("V").ClearContent();
    kitchen.Run(RespawnSteps - 1);
    EXPECT_EQ(CountUtensils(ContainerType::Pot), 0u);

    kitchen.Run();
    ASSERT_TRUE(kitchen.At("V").HasContent());
    EXPECT_EQ(kitchen.At("V").GetTopContent()->GetTeam(), Team::TeamA);
}

// The pan blocks the stove, so the pot has to go elsewhere and picks the board, although two
// tables are nearer. When it is lost again it returns to the board even though the stove is now
// free, so the board has become its born station.
TEST(Respawn, APotWhoseStoveIsTakenPrefersABoardToANearerTableAndStaysThere)
{
    Kitchen kitchen(R"(V T T K
                       . A . .)");
    kitchen.At("V").ClearContent();
    kitchen.PutUtensil(kitchen.At("V"), ContainerType::Pan);
    kitchen.Run(RespawnSteps);
    ASSERT_TRUE(kitchen.At("K").HasContent());

    // The pan was born nowhere: it does not come back.
    kitchen.At("V").ClearContent();
    kitchen.At("K").ClearContent();
    kitchen.Run(RespawnSteps);
    EXPECT_TRUE(kitchen.At("K").HasContent());
    EXPECT_EQ(CountUtensils(ContainerType::Pan), 0u);
}

// The first return fails because the pan holds the only place. The stove is cleared right
// afterwards, yet the pot is not back until another full 301 steps have passed.
TEST(Respawn, WithoutRoomItWaitsAnotherWholeInterval)
{
    Kitchen kitchen("V A X");
    kitchen.At("V").ClearContent();
    kitchen.PutUtensil(kitchen.At("V"), ContainerType::Pan);
    kitchen.Run(RespawnSteps);

    kitchen.At("V").ClearContent();
    kitchen.Run(RespawnSteps - 1);
    EXPECT_EQ(CountUtensils(ContainerType::Pot), 0u);
    kitchen.Run();
    EXPECT_EQ(CountUtensils(ContainerType::Pot), 1u);
}

TEST(Respawn, APlateReturnsDirtyToTheSinkOrElseCleanToItsStack)
{
    for (const auto& [plan, place, state] :
         {std::tuple("P A S", "S", PlateState::Dirty), std::tuple("P A T", "P", PlateState::Clean)})
    {
        Kitchen kitchen(plan);
        const int stack = kitchen.At("P").ContentCount();
        kitchen.At("P").GetTopContent()->Release();
        kitchen.Run(RespawnSteps);

        const auto plates = MoveableManager::Instance()->GetAllContainers(ContainerType::Plate);
        ASSERT_EQ(std::ssize(plates), stack);
        // The plate that came back is the newest and therefore the last in the list.
        const auto* plate = As<UtensilPlate>(plates.back());
        EXPECT_EQ(plate->GetPlateState(), state);
        EXPECT_EQ(plate->BornStation(), &kitchen.At(place));
        // A dirty plate has to be washed before it appears as content of the sink, so this may
        // take further steps; on the stack it is there already.
        EXPECT_TRUE(kitchen.RunUntil([&] { return kitchen.At(place).GetTopContent() == plate; }));
    }
}

TEST(Respawn, APlateWhoseTableIsTakenPrefersAStackToATable)
{
    Kitchen kitchen("T A T P");
    // The plates of the stack lose their born station before they are released. Otherwise they
    // would return as well, and the count of 1 at the end would say nothing about the plate under
    // test.
    while (auto* const plate = As<Utensil>(kitchen.At("P").GetTopContent()))
    {
        plate->SetBornStation(nullptr);
        plate->Release();
    }
    Utensil& plate = kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate);
    plate.SetBornStation(&kitchen.At("T1"));
    kitchen.PutFood(kitchen.At("T1"), {Tomato});
    plate.Release();
    kitchen.Run(RespawnSteps);
    EXPECT_EQ(kitchen.At("P").ContentCount(), 1);
}

TEST(Respawn, APlateWithoutABornStationNeedsNoWashAndIsGoneForGood)
{
    Kitchen kitchen("T A S");
    auto& plate = *As<UtensilPlate>(&kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate));
    plate.SetBornStation(nullptr);
    EXPECT_FALSE(plate.NeedWash());

    plate.Release();
    kitchen.Run(RespawnSteps);
    EXPECT_EQ(CountUtensils(ContainerType::Plate), 0u);
    EXPECT_EQ(kitchen.Errors(), "");
}

// A pot whose stove was released is gone for good, leaving the one at V2. That one is lost just
// before the first kitchen ends, so its wait is still open: if it carried over, the next battle
// would show three pots instead of two.
TEST(Respawn, NothingReturnsToAStationThatIsGoneOrInTheNextBattle)
{
    {
        Kitchen kitchen("V A V T");
        kitchen.At("V1").Release();
        kitchen.Run(RespawnSteps);
        EXPECT_EQ(CountUtensils(ContainerType::Pot), 1u);
        kitchen.At("V2").ClearContent();
    }
    Kitchen next("V A V T");
    next.Run(RespawnSteps);
    EXPECT_EQ(CountUtensils(ContainerType::Pot), 2u);
}

} // namespace
} // namespace brigade

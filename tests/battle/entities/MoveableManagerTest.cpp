/*
 * Checks the registry that finds, lists and steps the battle objects: changes in the middle of a
 * pass, skipped chefs, bad guids, queries, and the state after a battle. Each test builds a
 * Kitchen, which fills the registry, and then asks it through Registry(). There is one registry
 * for all battles, so whatever a battle sets in it has to be undone when that battle ends.
 */
#include "EntityTesting.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/properties/PropertyDataFactory.h"

namespace brigade
{
namespace
{

/// Each team has a room; the first two tables belong to one team each, the third to none.
constexpr std::string_view TwoRooms = R"(# t # # # p #
                                         T A . # B . T
                                         # . . T . . #
                                         # # # # # # #)";

TEST(ObjectRegistry, APassSkipsWhatLeavesAndStepsWhatComes)
{
    Kitchen kitchen("T A T");
    CustomMoveable& first = NewToken();
    CustomMoveable& second = NewToken();
    const int guid = second.GetGuid();
    // It leaves without the Release that would cancel its timer, and would return its property set.
    PropertyDataFactory::Put(second.Data());
    second.SetData(nullptr);
    std::string journal;
    second.AddTimer(1, [&] { journal += "gone"; });
    first.AddTimer(1,
                   [&]
                   {
                       CustomFactory::Put(&second);
                       EXPECT_EQ(Registry().GetMoveable(guid), nullptr);
                       // The guid is forgotten at once, but the slot stays in the list until the
                       // pass is over, so the running loop does not lose its place.
                       EXPECT_EQ(Registry().GetAllMoveables().back(), &second);
                       // The new token joins the list during the pass and is still reached by it,
                       // so its timer of 1 ms fires in this very step.
                       NewToken().AddTimer(1, [&] { journal += "new"; });
                   });
    const size_t count = Registry().GetAllMoveables().size();
    kitchen.Run();
    EXPECT_EQ(journal, "new");
    // One object left and one came, and the slot of the first is gone after the pass.
    EXPECT_EQ(Registry().GetAllMoveables().size(), count);
    EXPECT_FALSE(second.IsAlive());
}

TEST(ObjectRegistry, OnlyAChefThatIsSkippedIsTraced)
{
    using enum TraceId;
    Kitchen kitchen("T A T");
    Player& chef = kitchen.Chef();
    // A paused station is skipped too, but without a trace, so the lists below name the chef
    // alone.
    kitchen.At("T").SetPaused(true);
    const auto pass = [] { Registry().Update(33); };

    // None of the three causes is lifted again, so the traces also show which one wins: paused
    // before stopped, and stopped before the won round.
    chef.SetRoundWin(true);
    EXPECT_THAT(TracedBy(pass), ElementsAre(PlayerSkipRoundWin));
    Registry().StopPlayerUpdate(true);
    EXPECT_THAT(TracedBy(pass), ElementsAre(PlayerSkipStopped));
    EXPECT_FALSE(Registry().CheckSelfCanMove() || chef.GetPhysicsComponent()->IsNeedLateUpdate);
    chef.SetPaused(true);
    EXPECT_THAT(TracedBy(pass), ElementsAre(RegistrySkipPlayer));
    EXPECT_THAT(ArgumentsTracedBy(pass), ElementsAre(chef.GetGuid()));
}

TEST(ObjectRegistry, ADoubledOrUnknownGuidIsLoggedAndChangesNothing)
{
    Kitchen kitchen("T A T");
    Station& table = kitchen.At("T");
    Registry().AddStation(&table);
    EXPECT_EQ(Registry().GetAllStation().size(), 2U);

    CustomMoveable& token = NewToken();
    token.Release();
    // The release has already taken the token out of the registry, so this second return meets an
    // unknown guid.
    CustomFactory::Put(&token);
    EXPECT_THAT(kitchen.Errors(), HasSubstr(fmt::format("Station:[{}] is exist.", table.GetGuid())));
    EXPECT_THAT(kitchen.Errors(), HasSubstr(fmt::format("Moveable:[{}] not exist.", token.GetGuid())));

    // The ends of the int range and the guid of a released object have to give null too, not a
    // wrong entry.
    for (const int guid : {0, -1, INT32_MIN, INT32_MAX, token.GetGuid()})
        EXPECT_EQ(Registry().GetMoveable(guid), nullptr) << guid;
}

TEST(ObjectRegistry, ListsContainersByTeamContentAndElement)
{
    Kitchen kitchen(TwoRooms);
    Station* const own = &kitchen.At("T1");
    Station* const shared = &kitchen.At("T3");
    Kitchen::PutFood(*shared, {SlicedTomato});
    const auto listed = [](const auto& query)
    {
        std::vector<AbstractContainer*> list;
        query(list);
        return list;
    };

    const MoveableManager& objects = Registry();
    constexpr auto Table = ContainerType::Table;
    // GetContainers also lists containers of no team, while GetAllTeamContainers wants the exact
    // team. With false, GetContentContainers lists those without content, so shared drops out
    // because of its tomato.
    EXPECT_THAT(listed([&](auto& list) { objects.GetContainers(Table, Team::TeamA, list); }), ElementsAre(own, shared));
    EXPECT_THAT(listed([&](auto& list) { objects.GetAllTeamContainers(Team::TeamA, Table, list); }), ElementsAre(own));
    EXPECT_THAT(listed([&](auto& list) { objects.GetContentContainers(Table, Team::TeamA, false, list); }),
                ElementsAre(own));
    EXPECT_THAT(listed([&](auto& list) { objects.GetFoodContainers(Table, Team::TeamB, SlicedTomato, list); }),
                ElementsAre(shared));
    EXPECT_THAT(
        listed([&](auto& list) { objects.GetFoodContainers(ContainerType::FoodBox, Team::TeamA, Tomato, list); }),
        ElementsAre(&kitchen.At("t")));
    EXPECT_THAT(
        listed([&](auto& list) { objects.GetFoodContainers(ContainerType::FoodBox, Team::TeamA, Potato, list); }),
        IsEmpty());
    EXPECT_EQ(objects.GetStationByID(Table, shared->GetStationId()), shared);
    EXPECT_EQ(objects.GetMoveableByKey("T3"), shared);
}

TEST(ObjectRegistry, KnowsTheSeatsAndEndsWithTheBattle)
{
    {
        Kitchen kitchen(TwoRooms, {.ownSeat = 1});
        // Guids count up from 10000 and the teams take theirs before the first player: with two
        // teams the chef has 10002.
        EXPECT_EQ(kitchen.Chef(0).GetGuid(), 10000 + static_cast<int>(TheTeams().TeamDataDict().size()));
        EXPECT_EQ(Registry().GetPlayerSeatIndex(), 1);
        EXPECT_TRUE(Registry().CheckSelfSameTeam(Team::TeamB));
        EXPECT_EQ(Registry().GetPlayerByIndex(2), nullptr);
        // No player has this number, so there is no own seat and the index becomes -1.
        Registry().SetSelfPlayer(99);
        EXPECT_EQ(Registry().GetPlayerSeatIndex(), -1);

        // Both are moved away from their defaults, so that the checks after the battle can show
        // the reset.
        Registry().SetDeathHeight(-3);
        Registry().SetDeathTrigger(DeathTriggerType::Fire);
    }
    EXPECT_THAT(Registry().GetAllMoveables(), IsEmpty());
    EXPECT_EQ(Registry().GetPlayerSeatIndex(), 0);
    EXPECT_EQ(Registry().DeathHeight(), FP::Zero);
    EXPECT_EQ(Registry().DeathTrigger(), DeathTriggerType::Normal);
    // The numbering starts over as well, so that the next battle counts from 10000 again.
    EXPECT_EQ(AbstractGuidObject::NextGuid, 10000);
}

} // namespace
} // namespace brigade

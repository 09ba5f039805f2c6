/*
 * Checks how the room fills with members: the local player with robots drawn by fight mode, robots
 * fixed by the stage, a batch of robots, and members completed for a match. The fixture acts as
 * the LocalPlayer port itself, so the room builds its own member from info, and tests change info
 * and table rows before they fill the room. Room and engine are shared, so both are cleared around
 * each test.
 */
#include "EngineSupport.h"
#include "battle/ports/LocalPlayer.h"
#include "config/DataManager.h"

#include "battleinfo.pb.h"
#include "chef.pb.h"

namespace brigade
{
namespace
{

class Rooms : public testing::Test, protected KitchenSurroundings, protected LocalPlayer
{
protected:
    Rooms() : KitchenSurroundings({}) { Room().ClearRoom(); }

    void TearDown() override
    {
        // The batch test leaves full tracing on and a battle standing, and neither would go away
        // with the fixture.
        EvolutionManager::SetAllEvolution(false, true);
        Engine().ClearBattle();
        Room().ClearRoom();
    }

    LocalPlayerInfo SelfPlayerInfo() override { return info; }

    /// The id and the team of every member.
    static std::vector<std::pair<int, int>> Seats()
    {
        std::vector<std::pair<int, int>> seats;
        for (const auto& member : Room().GetPlayer())
            seats.emplace_back(member->playerId, member->teamId);
        return seats;
    }

    LocalPlayerInfo info{
        .id = 77, .nickName = "me", .rank = 9, .heroIdInUse = 1, .heroSkinIdInUse = 1, .heroSkinInUsePendantIds = {4}};
    ScopedPlug<LocalPlayer> plug{*this};
};

TEST_F(Rooms, AStandAloneRoomSeatsRobotsByTheFightMode)
{
    // With a single robot in the table every draw gives id 6, which makes the seats predictable.
    tables.Replace("robot", "items { id_key: 6 robot_display_weight { hero_id: 1 } robot_prop_id: 10 }");
    tables.Set("battle_info", "id: 1003 player_count: 4");

    Room().InitStandAloneRoom(Stages::ScoreRace, false);
    // Four seats are filled in each of the first two rooms. ScoreRace fills team 1 with two before
    // it turns to team 2, while LiveRace gives each member a team of its own. Passing true leaves
    // the robots out.
    EXPECT_THAT(Seats(), ElementsAre(Pair(77, 1), Pair(6, 1), Pair(6, 2), Pair(6, 2)));
    Room().InitStandAloneRoom(Stages::LiveRace, false);
    EXPECT_THAT(Seats(), ElementsAre(Pair(77, 1), Pair(6, 2), Pair(6, 3), Pair(6, 4)));
    Room().InitStandAloneRoom(Stages::LiveRace, true);
    EXPECT_THAT(Seats(), ElementsAre(Pair(77, 1)));
}

TEST_F(Rooms, TheLocalMemberWearsItsLookAndOutlastsRoomAndTables)
{
    tables.Set("hero_skin_prop", "Id_key: 1 Advanced: 2");
    tables.Set("hero_skin_prop", "Id_key: 2");
    tables.Replace("noble_option", "items { key_key: NOBLE_OPTION_TYPE_ICON_ID value: 31 }");
    info.heroSkinInUseIsAdvance = info.noble = true;
    info.battlePassLevel = 12;
    Room().InitStandAloneRoom(Stages::ScoreRace, true);
    Room().ClearRoom();
    // Row 2 is rewritten and the manager emptied after the room is cleared. The member must still
    // show the look it was given, while a new lookup finds Order 8.
    tables.Set("hero_skin_prop", "Id_key: 2 Order: 8");
    DataManager::Instance()->Clear();

    const RoomPlayer& self = *Room().GetSelfPlayer();
    // Skin 1 is worn, but its row names 2 as the advanced form and info says that form is in use.
    EXPECT_EQ(self.HeroDisplay->id_key(), 2);
    EXPECT_EQ(DataManager::Instance()->Get<RES::PB_HeroSkinProp>(2)->order(), 8);
    EXPECT_EQ(self.rankGradeId, 5);
    EXPECT_EQ(self.PlayerNobleIcon, 31);
    EXPECT_EQ(self.BattlePassLevel, -1);
    EXPECT_EQ(self.props.size(), 47u);
    EXPECT_EQ((*self.props.Find(1))[0], 100);
}

TEST_F(Rooms, FixedRobotsLeaveSeatsWithoutARowEmpty)
{
    tables.Set("battle_info", "id: 1001 player_count: 6 team_robot_id: 0 enemy_robot_id: [2, 404, 3]");
    Room().StageId = Stages::ScoreRace;
    Room().InitLicenseRobot();
    // Entry 404 has no row, and its gap is not closed: the entry behind it still gets player id 4
    // and team 3. The 0 for the team's own robot seats nobody either.
    EXPECT_THAT(Seats(), ElementsAre(Pair(2, 2), Pair(4, 3)));
}

TEST_F(Rooms, ABatchIsFastAndFullyTraced)
{
    Room().InitBatchTest(*DataManager::Instance()->Get<RES::PB_BattleInfo>(Stages::ScoreRace), std::array{3, 404, 1});
    EXPECT_THAT(Seats(), ElementsAre(Pair(3, 1), Pair(1, 2)));
    // The local player 77 is not in this room, so one of the robots has to stand in as the self
    // member.
    EXPECT_EQ(Room().GetPlayer(Room().GetSelfPlayer()->playerId), Room().GetSelfPlayer());

    Engine().SetLockStepMode(LockStepMode::Batch);
    ASSERT_TRUE(Engine().InitBattle(tables.MapOf(Stages::ScoreRace)));
    EXPECT_EQ(Engine().GetEnginePeriod(), EnginePeriod::Start);
    EXPECT_EQ(Engine().FrameSpeed(), 20);
    EXPECT_TRUE(EvolutionManager::GetAllEvolutionStatus());
}

TEST_F(Rooms, AMatchIsFinishedByRankGradeAndTeamMate)
{
    tables.Set(
        "rank_grade",
        "rank_grade_id_key: 1 team_mate_iq_id: 11 warm_team_mate_iq_id: 12 enemy_iq_id: 13 warm_enemy_iq_id: 14");
    const auto add = [](int team, bool robot, bool mate, int warmType)
    {
        RoomPlayer& member = *Room().GetNewRoomPlayer(0, 0, team);
        // GetNewRoomPlayer has already added the member, so the size gives ids from 1 upwards
        // without repeats.
        member.playerId = Room().GetPlayer().size();
        member.rankGradeId = 1;
        member.IsRobot = robot;
        member.SetRoomPlayerData(mate, warmType, 1, 1);
        return &member;
    };
    RoomPlayer* const human = add(1, false, true, 2);
    const RoomPlayer* const mate = add(1, true, true, 2);
    const RoomPlayer* const enemy = add(2, true, false, 1);
    const RoomPlayer* const warmEnemy = add(2, true, false, 2);
    EXPECT_EQ(human->props[1][0], 0);
    human->props[1] = {250, 50, 2500, 100, 5000};
    Room().StageId = Stages::Pve;
    Room().LocalStageId = 404;
    Room().SetTeamMateData();

    // Human and mate differ only in IsRobot: the human takes 12 and the robot 11. The enemies are
    // both robots and differ in warmType, where 1 gives 13 and 2 gives 14.
    EXPECT_THAT((std::array{human->IqLevel, mate->IqLevel, enemy->IqLevel, warmEnemy->IqLevel}),
                ElementsAre(12, 11, 13, 14));
    // The first, second and fourth values are divided by 100 and the other two by 10000: 250
    // becomes 5/2 and 2500 becomes 1/4. The robot mate's first value still reads 100.
    EXPECT_THAT(human->props[1], ElementsAre(FP::Ratio(5, 2), FP::Half, FP::Ratio(1, 4), FP::One, FP::Half));
    EXPECT_EQ((*mate->props.Find(1))[0], 100);
    EXPECT_EQ(Room().StageId, Stages::Pve);
    // The local stage 404 is dropped to 0, while the room's real stage stays.
    EXPECT_EQ(Room().LocalStageId, 0);
}

} // namespace
} // namespace brigade

/*
 * Checks which station a chef aims at under the three selection modes: by score, which is the
 * default, by side cells (type 1) and by a point ahead of him (type 2). Most checks go through
 * AimedAt, which passes a place and an angle without moving the chef. Angle 0 looks up the plan,
 * towards larger z, and 90 looks right. Options and switched-off stations carry over from line to
 * line within a test, so the order of the checks matters.
 */
#include "../EntityTesting.h"
#include "battle/engine/room/RoomPlayer.h"

namespace brigade
{
namespace
{

/// The key of the station that a chef would aim at from a place given in hundredths; empty for none.
std::string AimedAt(Player& chef, int x, int z, int angle)
{
    const Station* const target = chef.GetHighLightTarget({FP::Ratio(x, 100), 0, FP::Ratio(z, 100)}, angle);
    return target ? target->Key() : "";
}

/// Around (2, 1): a table to the north, a board to the east, and a bin diagonally to the south-west.
constexpr std::string_view AimingPlan = R"(. . T . .
                                           . . A K .
                                           . X . . .)";

TEST(Aim, ByScoreWeighsFacingAgainstClosenessWithinItsLimits)
{
    Kitchen kitchen(AimingPlan);
    Player& chef = kitchen.Chef();
    // Table and board are equally far away here, so the choice flips at 45 degrees.
    EXPECT_EQ(AimedAt(chef, 200, 100, 40), "T1");
    EXPECT_EQ(AimedAt(chef, 200, 100, 50), "K1");
    EXPECT_EQ(AimedAt(chef, 200, 100, 225), "X1");
    EXPECT_EQ(AimedAt(chef, 400, 0, 135), "");

    // Nearer to the board, but facing the table.
    EXPECT_EQ(AimedAt(chef, 210, 80, 10), "T1");
    chef.GetHighlightOptions().DegreeWeight = 0;
    // The board's centre is 0.92 away and the table's 1.20, so with closeness alone the board
    // wins.
    EXPECT_EQ(AimedAt(chef, 210, 80, 10), "K1");

    // On equal scores the later station wins.
    chef.GetHighlightOptions().DistanceWeight = 0;
    EXPECT_GT(kitchen.At("K").GetGuid(), kitchen.At("T").GetGuid());
    EXPECT_EQ(AimedAt(chef, 200, 100, 10), "K1");

    kitchen.At("K").ChangeActive(false, true);
    EXPECT_EQ(AimedAt(chef, 200, 100, 80), "T1");
    chef.GetHighlightOptions().MaxDetectDistance = FP::Ratio(55, 100);
    // The table's centre is a full 1.0 away and still passes a limit of 0.55, which fits a
    // distance to its near edge at 0.5.
    EXPECT_EQ(AimedAt(chef, 200, 100, 0), "T1");
    chef.GetHighlightOptions().MaxDetectDegreeCosValue = FP::Ratio(19, 10);
    // Read as one plus the cosine, facing 30 degrees aside gives 1.87, which is under the limit of
    // 1.9.
    EXPECT_EQ(AimedAt(chef, 200, 100, 30), "");
}

TEST(Aim, AStationInACornerLosesToTheNextBestAndCountsNotAmongConveyors)
{
    Kitchen kitchen(R"(. > T
                       . A ^)");
    Player& chef = kitchen.Chef();
    EXPECT_EQ(AimedAt(chef, 100, 0, 40), ">1");
    // The table lies at 45 degrees and is faced best at both angles, but conveyors on either side
    // put it in a corner. The choice falls to the conveyor nearer to the chef's angle.
    EXPECT_EQ(AimedAt(chef, 100, 0, 50), "^1");
    Kitchen::PutFood(kitchen.At(">"), {Tomato});
    // The load now outweighs the angle. The table in the corner does not keep the choice from
    // being one among conveyors.
    EXPECT_EQ(AimedAt(chef, 100, 0, 50), ">1");
}

TEST(Aim, AStationOfTwoCellsIsFacedByItsBetterHalf)
{
    Kitchen kitchen(AimingPlan);
    Player& chef = kitchen.Chef();
    chef.GetHighlightOptions().MaxDetectDegreeCosValue = FP::Ratio(198, 100);
    EXPECT_EQ(AimedAt(chef, 200, 100, 333), "");
    kitchen.At("T").SetTransformSize({2, 1, 1});
    // The halves of the wide table lie at about 27 degrees to either side. Facing one of them
    // passes the strict limit, while looking between them at 0 misses both.
    EXPECT_EQ(AimedAt(chef, 200, 100, 333), "T1");
    EXPECT_EQ(AimedAt(chef, 200, 100, 27), "T1");
    EXPECT_EQ(AimedAt(chef, 200, 100, 0), "");
}

TEST(Aim, AmongConveyorsFreeHandsPreferALoadedOne)
{
    Kitchen kitchen(R"(. > > .
                       . A . .)");
    Player& chef = kitchen.Chef();
    EXPECT_EQ(AimedAt(chef, 140, 0, 0), ">1");
    Kitchen::PutFood(kitchen.At(">2"), {Tomato});
    // The second conveyor is 0.6 to the side and the first 0.4, so without its load it would lose.
    // With full hands the load no longer counts, and the nearer one is back.
    EXPECT_EQ(AimedAt(chef, 140, 0, 0), ">2");
    Kitchen::PutFood(chef, {Tomato});
    EXPECT_EQ(AimedAt(chef, 140, 0, 0), ">1");
}

TEST(Aim, BySideCellsTakesTheNearerOfTwoThatAreFacedAlike)
{
    Kitchen kitchen(AimingPlan);
    Player& chef = kitchen.Chef();
    chef.GetRoomPlayer()->PlayerHighLightType = 1;

    // From here the table lies at -5 degrees and the nearer board at 77.
    EXPECT_EQ(AimedAt(chef, 210, 80, 20), "T1");
    EXPECT_EQ(AimedAt(chef, 210, 80, 30), "K1");

    // Even what lies behind him comes before a diagonal cell.
    kitchen.At("K").ChangeActive(false, true);
    EXPECT_EQ(AimedAt(chef, 200, 100, 225), "T1");
    kitchen.At("T").ChangeActive(false, true);
    EXPECT_EQ(AimedAt(chef, 200, 100, 0), "X1");
}

TEST(Aim, ByLookAheadTakesTheNearestToAPointInFront)
{
    Kitchen kitchen(AimingPlan);
    Player& chef = kitchen.Chef();
    chef.GetRoomPlayer()->PlayerHighLightType = 2;
    chef.GetHighlightOptions().HighLightOffsetDistance = FP::Ratio(3, 10);
    // The point is (2.1, 1.3), which is 0.71 from the table and 0.95 from the board. Turned round
    // it is (2.1, 0.7), and the board is nearest. The last check shows that neither facing nor
    // distance rules a station out.
    EXPECT_EQ(AimedAt(chef, 210, 100, 0), "T1");
    EXPECT_EQ(AimedAt(chef, 210, 100, 180), "K1");
    EXPECT_EQ(AimedAt(chef, 0, 100, 0), "X1");
}

TEST(Aim, TheStepKeepsItsFirstAnswerAndAnOnlookerDoesNotGiveIt)
{
    Kitchen kitchen(AimingPlan);
    Player& chef = kitchen.Chef();
    chef.SetAngle(0);
    EXPECT_EQ(chef.GetHighLightTarget(), &kitchen.At("T"));

    chef.SetAngle(90);
    std::vector<bool> facesBoard;
    // The timer runs inside the step, where the first answer is kept although the chef turns away.
    // The answer asked for before the step was the table and is not reused, and a question after
    // the step is worked out afresh.
    chef.AddTimer(1,
                  [&]
                  {
                      facesBoard.push_back(chef.CheckHighLightIsChoppingBoard());
                      chef.SetAngle(0);
                      facesBoard.push_back(chef.CheckHighLightIsChoppingBoard());
                  });
    kitchen.Run();
    facesBoard.push_back(chef.CheckHighLightIsChoppingBoard());
    EXPECT_THAT(facesBoard, ElementsAre(true, true, false));
}

} // namespace
} // namespace brigade

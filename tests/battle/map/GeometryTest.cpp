/*
 * Checks the arithmetic beneath the map with small worked cases: turning and clamping points,
 * segments against circles, points in polygons, event points of areas and places along a path. The
 * functions are called directly and compared with values that can be worked out by hand, some
 * within a thousandth and some exactly. Only the area test touches shared state, the AreaManager,
 * and clears it at its end.
 */
#include "MapTesting.h"
#include "battle/map/AreaManager.h"
#include "battle/map/FixLinerMath.h"
#include "battle/map/bodies/PhysicsCroushedData.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/map/movers/MovePathData.h"

namespace brigade
{
namespace
{

// A full circle stays 360, while two full circles and a negative one become 0. Callers that
// compare angles therefore have two values for the same direction.
TEST(PhysicsHelper, BringsAnglesIntoACircleThatIncludes360)
{
    for (const auto& [angle, expected] : {std::pair{360, 360}, {720, 0}, {361, 1}, {-90, 270}, {-360, 0}, {-450, 270}})
        EXPECT_EQ(PhysicsHelper::FormatAngle(angle), expected) << angle;
    EXPECT_TRUE(PhysicsHelper::IsForward(FP::Ratio(179, 2)));
    EXPECT_TRUE(PhysicsHelper::IsForward(FP::Ratio(-181, 2)));
    EXPECT_FALSE(PhysicsHelper::IsForward(FP::Ratio(181, 2)));
}

// At 90 degrees the local Z of 1 is added to X, so (0, 2, 1) from (5, 0, 5) lands at (6, 2, 5). In
// the plane the second coordinate plays the part of Z.
TEST(PhysicsHelper, TurnsZTowardsXInSpaceAndInThePlane)
{
    EXPECT_THAT(PhysicsHelper::TransformPoint({5, 0, 5}, 90, {0, 2, 1}), IsCloseTo(6, 2, 5));
    EXPECT_THAT(PhysicsHelper::InverseTransformPoint({5, 0, 5}, 90, {6, 2, 5}), IsCloseTo(0, 2, 1));
    EXPECT_THAT(FPVector(PhysicsHelper::Transform(90, {0, 1}, {5, 5})), IsCloseTo(6, 5, 0));
    EXPECT_THAT(PhysicsHelper::TransformSize({2, 1, 1}, 90), IsCloseTo(1, 1, 2));
}

// Compares for equality and not within a tolerance, because a shortcut that rounds differently in
// the last digit would already change the simulation. Thirds, sevenths and ninths make such
// rounding visible, at 193 angles that are 3.75 degrees apart.
TEST(PhysicsHelper, TurnsAVectorExactlyAsTheEulerQuaternionDoes)
{
    const FPVector vector(FP::Ratio(7, 3), FP::Ratio(-1, 7), FP::Ratio(-13, 9));
    for (FP angle = -360; angle <= 360; angle += FP::Ratio(15, 4))
        EXPECT_EQ(PhysicsHelper::Transform(vector, angle), FPQuaternion::Euler(0, angle, 0) * vector) << angle.AsInt();
}

// With isMiddle a point straight before a side gives the middle of that side, but a point beyond
// two sides still gives the corner. For the box turned by 45 degrees, (3, 3) meets the edge where
// X + Z is 1.414, hence 0.7071 each.
TEST(PhysicsHelper, FindsTheClosestPointOfABox)
{
    const struct
    {
        FPVector from;
        FP size;
        FP angle;
        bool isMiddle;
        FPVector expected;
    } cases[] = {
        {Point(5, 3, 0.5), 2, 0, false, Point(1, 0, 0.5)},
        {Point(5, 3, 0.5), 2, 0, true, Point(1, 0, 0)},
        {Point(-5, 3, 5), 2, 90, true, Point(-1, 0, 1)},
        {Point(0.5, 0, -1), 2, 0, false, Point(0.5, 0, -1)},
        // From inside, to the side of the point's triangle.
        {Point(0.3, 0, 0.1), 1, 0, false, Point(0.5, 0, 0.1)},
        {Point(0.1, 0, 0.3), 1, 0, false, Point(0.1, 0, 0.5)},
        {Point(-0.3, 0, 0.1), 1, 0, true, Point(-0.5, 0, 0)},
        {Point(0.1, 0, -0.3), 1, 0, false, Point(0.1, 0, -0.5)},
        // A turned box keeps what is inside, and limits the height.
        {Point(0.3, 0, 0.1), 2, 45, true, Point(0.3, 0, 0.1)},
        {Point(3, 3, 3), 2, 45, false, Point(0.7071, 1, 0.7071)},
    };
    // A centre away from the origin shows up any step that forgets to subtract or add it.
    const FPVector center(10, 0, 20);
    for (const auto& [from, size, angle, isMiddle, expected] : cases)
        EXPECT_THAT(PhysicsHelper::ClosestPointOnBounds(center + from, center, FPVector(size), angle, isMiddle) -
                        center - expected,
                    IsCloseTo(0, 0, 0))
            << from.ToString();
}

// The slanting segment passes the centre at 0.707 and counts. A distance of exactly 1 does not,
// nor does a segment whose nearest point is its own end, which also rules out one without length.
TEST(PhysicsCroushedData, ASegmentMustPassStrictlyWithinTheRadiusAndBetweenItsEnds)
{
    const std::tuple<FPVector, FPVector, bool> cases[] = {
        {{-1, 0, 0}, {1, 0, 0}, true},  {{0, 0, -1}, {0, 0, 1}, true}, {{-2, 0, -1}, {1, 0, 2}, true},
        {{-1, 0, 1}, {1, 0, 1}, false}, {{0, 0, 0}, {1, 0, 0}, false}, {{0, 0, 0}, {0, 0, 0}, false}};
    for (const auto& [from, to, expected] : cases)
        EXPECT_EQ(PhysicsCroushedData::SegOnCircle(from, to, {}, 1), expected) << from.ToString() << to.ToString();
}

TEST(FixLinerMath, CountsEdgesAsInsideAndEndsItsRayAtMinusTen)
{
    const std::vector<FPVector2> triangle{{0, 0}, {4, 2}, {0, 4}};
    EXPECT_TRUE(FixLinerMath::InsidePolygon(triangle, {2, 2}));
    EXPECT_TRUE(FixLinerMath::InsidePolygon(triangle, {2, 1}));
    EXPECT_FALSE(FixLinerMath::InsidePolygon(triangle, {5, 2}));
    EXPECT_FALSE(FixLinerMath::InsidePolygon({}, {0, 0}));

    // The ray runs from X -5 towards the left edge at -20 but stops at -10. It meets no edge, and
    // the point counts as outside.
    const std::vector<FPVector2> wide{{-20, 0}, {0, 0}, {0, 10}, {-20, 10}};
    EXPECT_FALSE(FixLinerMath::InsidePolygon(wide, {-5, 5}));
}

// Of the four records the second "hall" is refused for its key. The first becomes the plane area,
// "cart" the block area, and "other" is kept but is neither.
TEST(AreaManager, GeneratesPointsAroundBlockAreasWhereTheyAreNow)
{
    CapturedLog log;
    AreaManager& areas = *AreaManager::Instance();
    areas.Init(RecordOf<PB_MapStations>(R"(
        mapEventList { key: "hall" points_1: [{}, {X: 30}, {X: 30 Z: 20}, {Z: 20}] eventPoints { X: 99 }
            childArea { position { position { X: 50 } rotation { Y: 900 } } points_1: [{}, {X: 10}, {X: 10 Z: 10}, {Z: 10}] } }
        mapEventList { key: "cart" pathType: 1 team: 2 points_1: [{}, {X: 15}, {X: 15 Z: 20}, {Z: 20}] }
        mapEventList { key: "other" pathType: 2 }
        mapEventList { key: "hall" pathType: 1 })"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "hall"));
    EXPECT_EQ(areas.AllAreaData().size(), 3);
    ASSERT_EQ(areas.AllPlaneAreaData().size(), 1);
    ASSERT_EQ(areas.AllBlockArea().size(), 1);
    AreaData& hall = *areas.AllPlaneAreaData()[0];
    AreaData& cart = *areas.TeamAreaDict().Find(Team::TeamB)->at(0);
    EXPECT_THAT(hall.GenerateEventFixPoint(), testing::ElementsAre(IsCloseTo(9.9, 0, 0)));

    // The hall of 3 by 2 has six unit squares. The cart covers X 0 to 1.5, and a centre on its
    // edge is covered too, so only the two at X 2.5 remain. The child, turned by 90 degrees at X
    // 5, adds (5.5, -0.5).
    hall.GeneratePoint();
    EXPECT_THAT(hall.GenerateEventFixPoint(),
                testing::ElementsAre(IsCloseTo(2.5, 0, 0.5), IsCloseTo(2.5, 0, 1.5), IsCloseTo(5.5, 0, -0.5)));
    // Now the cart covers only the centre (2.5, 1.5), which leaves five squares and the child's.
    // Each call replaces the earlier points.
    cart.SetPosition({2, 0, 1});
    hall.GeneratePoint();
    EXPECT_EQ(hall.GenerateEventFixPoint().size(), 6);
    areas.RemoveArea(cart);
    hall.GeneratePoint();
    EXPECT_EQ(hall.GenerateEventFixPoint().size(), 7);
    areas.Clear();
}

// Lengths of 10 and 20 split 3000 ms into 1000 and 2000. At 1500 ms a quarter of the second
// segment is done, 0.5 of its 2 units. Times past the end stay at the end, and a duration of 0
// stays at the start.
TEST(MovePathData, SharesTheTimeOutByLength)
{
    const MovePathData line(RecordOf<PB_MapBezierInfo>(
        "pos { position { Z: 50 } } enableMove: true points: [{}, {X: 10}, {X: 10 Z: 20}] pathLengths: [10, 20]"));
    EXPECT_THAT(line.GetPos(0, 3000), IsCloseTo(0, 0, 5));
    EXPECT_THAT(line.GetPos(1500, 3000), IsCloseTo(1, 0, 5.5));
    EXPECT_EQ(line.GetPos(9000, 3000), FPVector(1, 0, 7));
    EXPECT_THAT(line.GetPosAndDir(1000, 3000).direction, IsCloseTo(1, 0, 0)) << "a boundary ends the earlier segment";
    EXPECT_THAT(line.GetPos(33, 0), IsCloseTo(0, 0, 5));

    // Two cubic curves share their middle point and so need 7 points. At 750 of 1000 the second is
    // half done: X = (3 + 9 + 15 + 5) / 8 = 4 and Z = (12 + 12) / 8 = 3.
    auto record = RecordOf<PB_MapBezierInfo>(R"(enableMove: true pathType: 2 pathLengths: [30, 30]
        points: [{}, {X: 10}, {X: 20}, {X: 30}, {X: 30 Z: 40}, {X: 50 Z: 40}, {X: 50}])");
    EXPECT_THAT(MovePathData(record).GetPos(750, 1000), IsCloseTo(4, 0, 3));
    record.mutable_points()->RemoveLast();
    EXPECT_FALSE(MovePathData(record).IsValid());
}

} // namespace
} // namespace brigade

/*
 * Checks manifolds, polygon building, ray casts, the box tree, pair finding, distance and time of
 * impact against results that can be worked out by hand. The manifold tests place two shapes with
 * At, let CollisionUtils fill a Manifold and pass it through ToWorld to read normal, points and
 * separations in world space. The tree test compares a random run with a plain search over the
 * same ids. Box takes half extents, so Box(1, 1) is a square of side 2. No state passes from one
 * test to the next.
 */
#include "physics/PhysicsWorld.h"
#include "physics/collision/BroadPhase.h"
#include "physics/collision/CollisionUtils.h"
#include "physics/collision/TimeOfImpact.h"

#include <gmock/gmock.h>

#include <random>
#include <set>

using namespace brigade;
using namespace brigade::physics;

namespace
{

// The angle is in radians.
Transform At(FP x, FP y, FP angle = 0)
{
    return {{x, y}, Rotation(angle)};
}

// Takes the same transforms and shape order that the manifold was computed with; others would
// describe a different pose. The resulting normal points from a towards b.
WorldManifold ToWorld(const Manifold& manifold, const Shape& a, const Transform& atA, const Shape& b,
                      const Transform& atB)
{
    WorldManifold world;
    world.Initialize(manifold, atA, a.Radius, atB, b.Radius);
    return world;
}

} // namespace

TEST(Collision, CirclesPushAlongTheirCentres)
{
    const CircleShape circle(1);
    Manifold manifold;
    // The radii add up to 2 and so does the distance, which still counts as touching. The second
    // call lengthens the distance by EN8 and gets no point.
    CollisionUtils::CollideCircles(manifold, circle, At(0, 0), circle, At(0, 2));
    EXPECT_EQ(manifold.PointCount, 1) << "just touching";
    EXPECT_EQ(ToWorld(manifold, circle, At(0, 0), circle, At(0, 2)).Normal, FPVector2(0, 1));
    CollisionUtils::CollideCircles(manifold, circle, At(0, 0), circle, At(0, 2 + FP::EN8));
    EXPECT_EQ(manifold.PointCount, 0);

    // With no distance, or one too small to give a direction, the normal falls back to the x axis,
    // although the tiny offset is along y.
    for (const FP apart : {FP::Zero, FP::FromRaw(1 << 15)})
    {
        CollisionUtils::CollideCircles(manifold, circle, At(0, 0), circle, At(0, apart));
        EXPECT_EQ(manifold.PointCount, 1);
        EXPECT_EQ(ToWorld(manifold, circle, At(0, 0), circle, At(0, apart)).Normal, FPVector2::UnitX);
    }
}

TEST(Collision, CircleMeetsFaceCornerOrInside)
{
    const PolygonShape box = Box(1, 1);
    const CircleShape circle(FP::Half);
    struct Case
    {
        FPVector2 center, normal;
        int points;
    };
    const FP diagonal = FP::One / FP::Sqrt_2;
    // The centre (1.4, 0.5) is 0.4 from the right face, within the radius of 0.5. (1.3, 1.3) is
    // about 0.42 from the corner, so the normal is diagonal. (1.4, 1.4) is about 0.57 from the
    // corner and misses. (0, 0.5) lies inside and is pushed out through the top, its nearest face.
    for (const Case& c : {Case{{FP::Ratio(14, 10), FP::Half}, {1, 0}, 1},
                          Case{{FP::Ratio(13, 10), FP::Ratio(13, 10)}, {diagonal, diagonal}, 1},
                          Case{{FP::Ratio(14, 10), FP::Ratio(14, 10)}, {}, 0}, Case{{0, FP::Half}, {0, 1}, 1}})
    {
        Manifold manifold;
        CollisionUtils::CollidePolygonAndCircle(manifold, box, At(0, 0), circle, At(c.center.X, c.center.Y));
        EXPECT_EQ(manifold.PointCount, c.points) << c.center.ToString();
        // This also runs for the case without points, where the normal has to stay zero.
        const FPVector2 normal = ToWorld(manifold, box, At(0, 0), circle, At(c.center.X, c.center.Y)).Normal;
        EXPECT_LT(FPVector2::Distance(normal, c.normal), FP::EN3) << c.center.ToString();
    }
}

TEST(Collision, BoxesTouchWithTwoPointsOfTheReferenceFace)
{
    const PolygonShape small = Box(FP::Half, FP::Half);
    const PolygonShape large = Box(2, 2);
    const FP half = FP::Half;
    const FP deep = FP::EN1;

    // Alike from both sides: the face of A counts.
    Manifold manifold;
    CollisionUtils::CollidePolygons(manifold, small, At(0, 0), small, At(1, 0));
    EXPECT_EQ(manifold.Type, ManifoldType::FaceA);
    EXPECT_EQ(manifold.PointCount, 2);

    for (const FP turn : {FP::Zero, FP::PiOver2, FP::Pi})
    {
        const Transform atA = At(3, 4, turn);
        // B is placed in A's own frame, so the three turns repeat one layout. Its centre at x =
        // 2.4 puts its near face at 1.9, 0.1 inside A's face at 2. In y it spans 0.5 to 1.5,
        // within A's face, so both of its corners count.
        const Transform atB{atA.ToWorld({2 + half - deep, 1}), Rotation(turn)};
        CollisionUtils::CollidePolygons(manifold, large, atA, small, atB);
        ASSERT_EQ(manifold.PointCount, 2);
        const WorldManifold world = ToWorld(manifold, large, atA, small, atB);
        EXPECT_LT(FPVector2::Distance(world.Normal, atA.Rotation.XAxis()), FP::EN3);
        for (int i = 0; i < 2; ++i)
        {
            // Separation is measured between the skins: the overlap of 0.1 plus one PolygonRadius
            // for either box.
            EXPECT_TRUE(IsNear(world.Separations[i], -deep - 2 * PhysicsSettings::PolygonRadius));
            // A world point lies midway between the two surfaces, here between 2 and 1.9, at 1.95.
            // The equal skins cancel out.
            EXPECT_TRUE(IsNear(atA.ToLocal(world.Points[i]).X, 2 - deep / 2, FP::EN2));
        }

        // The same from the other side: normal turned round, features exchanged.
        Manifold other;
        CollisionUtils::CollidePolygons(other, small, atB, large, atA);
        ASSERT_EQ(other.PointCount, 2);
        EXPECT_LT(FPVector2::Distance(ToWorld(other, small, atB, large, atA).Normal, -world.Normal), FP::EN3);
    }

    // A gap of 0.03 is wider than both skins together.
    CollisionUtils::CollidePolygons(manifold, small, At(0, 0), small, At(1 + FP::Ratio(3, 100), 0));
    EXPECT_EQ(manifold.PointCount, 0);
}

TEST(Collision, CornerOfATurnedBoxIsOneOrTwoPoints)
{
    const PolygonShape box = Box(1, 1);
    Manifold manifold;
    // Turned by 45 degrees, the box reaches the square root of 2 from its centre, so its corner
    // stands at x = 0.99, just inside A's face at 1. A second point is allowed, so the test places
    // the first one alone.
    CollisionUtils::CollidePolygons(manifold, box, At(0, 0), box, At(1 + FP::Sqrt_2 - FP::EN2, 0, FP::Pi / 4));
    ASSERT_GE(manifold.PointCount, 1);
    EXPECT_EQ(manifold.Type, ManifoldType::FaceA);
    const WorldManifold world = ToWorld(manifold, box, At(0, 0), box, At(1 + FP::Sqrt_2 - FP::EN2, 0, FP::Pi / 4));
    EXPECT_LT(FPVector2::Distance(world.Points[0], {1, 0}), FP::EN1);
}

TEST(Collision, PointStatesFollowTheFeatures)
{
    Manifold before;
    before.PointCount = 2;
    before.Points[0].Id.IndexA = 1;
    before.Points[1].Id.IndexA = 2;
    // The copy keeps the second id and changes the first from 1 to 3. Points are matched by id:
    // state1 tells what became of the old ones (1 removed, 2 kept), state2 where the new ones come
    // from (3 added, 2 kept).
    Manifold after = before;
    after.Points[0].Id.IndexA = 3;
    FixedArray<PointState, 2> state1, state2;
    CollisionUtils::GetPointStates(state1, state2, before, after);
    EXPECT_THAT(state1.values, testing::ElementsAre(PointState::RemoveState, PointState::PersistState));
    EXPECT_THAT(state2.values, testing::ElementsAre(PointState::AddState, PointState::PersistState));
    EXPECT_THROW(state1[2], std::out_of_range);
}

TEST(PolygonShape, WrapsPointsAndRefusesLines)
{
    PolygonShape polygon;
    // The corners of a square, with points the hull has to drop: (1, 1) is inside, (1, 0) lies on
    // the bottom edge and (0, EN4) on the left edge, a hair above a corner.
    const FPVector2 cloud[] = {{0, 0}, {2, 0}, {1, 1}, {2, 2}, {0, 2}, {1, 0}, {0, FP::EN4}};
    polygon.Set(cloud);
    ASSERT_EQ(polygon.Count, 4);
    // The hull starts at the greatest x, at the lower point on a tie, and runs counter-clockwise.
    // Edge 0 therefore goes up from (2, 0), and its outward normal is (1, 0).
    EXPECT_EQ(polygon.Vertices[0], FPVector2(2, 0));
    EXPECT_LT(FPVector2::Distance(polygon.Centroid, {1, 1}), FP::EN3);
    EXPECT_EQ(polygon.Normals[0], FPVector2(1, 0));

    const FPVector2 line[] = {{0, 0}, {1, 1}, {2, 2}};
    // Two points, then three on one line, enclose no area. Set does not throw, and the polygon
    // afterwards has four corners and the mass of a 2 by 2 square of density 1.
    for (const std::span<const FPVector2> points : {std::span(cloud).first(2), std::span(line).first(3)})
    {
        polygon.Set(points);
        EXPECT_EQ(polygon.Count, 4);
        EXPECT_EQ(polygon.ComputeMass(1).Mass, 4);
    }
}

TEST(Shape, RaysEnterFromOutside)
{
    const PolygonShape box = Box(1, 1);
    const CircleShape circle(1);
    for (const Shape* shape : {static_cast<const Shape*>(&box), static_cast<const Shape*>(&circle)})
    {
        // A ray is its start, its end and the largest fraction of the way to follow. From x = -3
        // to 1 it is 4 long and meets either shape at -1, after 2 of 4. Cut to a tenth, it ends at
        // -2.6.
        const auto hit = shape->RayCast({{-3, 0}, {1, 0}, 1}, At(0, 0), 0);
        ASSERT_TRUE(hit);
        EXPECT_EQ(hit->Normal, FPVector2(-1, 0));
        EXPECT_TRUE(IsNear(hit->Fraction, FP::Half));
        EXPECT_FALSE(shape->RayCast({{-3, 0}, {1, 0}, FP::EN1}, At(0, 0), 0)) << "too short";
        EXPECT_FALSE(shape->RayCast({{-3, 2}, {1, 2}, 1}, At(0, 0), 0)) << "passes by";
        EXPECT_FALSE(shape->RayCast({{0, 0}, {5, 0}, 1}, At(0, 0), 0)) << "starts inside";
    }
}

TEST(DynamicTree, FindsWhatASimpleSearchFinds)
{
    // The fixed seed lets a failing run be repeated.
    std::mt19937 random(1);
    const auto number = [&](int below) { return static_cast<int>(random() % static_cast<uint32_t>(below)); };
    FixtureProxy data;
    DynamicTree tree;
    std::vector<int> ids;
    const auto box = [&]
    {
        const FPVector2 corner(number(100), number(100));
        return AABB{corner, corner + FPVector2(1 + number(5), 1 + number(5))};
    };
    for (int i = 0; i < 2000; ++i)
    {
        // With 20 boxes or more, a third of the steps create, two ninths destroy and four ninths
        // move, so the tree slowly grows while leaves come and go.
        if (ids.size() < 20 || number(3) == 0)
            ids.push_back(tree.CreateProxy(box(), &data));
        else if (const size_t at = static_cast<size_t>(number(static_cast<int>(ids.size()))); number(3) == 0)
        {
            tree.DestroyProxy(ids[at]);
            // The id has to leave the list too, since later steps move, destroy or look up
            // whatever is listed.
            ids.erase(ids.begin() + static_cast<std::ptrdiff_t>(at));
        }
        else
            tree.MoveProxy(ids[at], box(), {number(3) - 1, number(3) - 1});
        // 1500 is a multiple of 50, so the rebuilt tree is checked in this same step, with the ids
        // handed out before the rebuild.
        if (i == 1500)
            tree.RebuildBottomUp();

        if (i % 50 != 0)
            continue;
        tree.Validate();
        const AABB area = box();
        std::set<int> found, expected;
        // True lets the search go on; an id reported twice would answer false.
        tree.Query([&](int id) { return found.insert(id).second; }, area);
        // The tree searches its fattened boxes, so the plain search must compare those and not the
        // boxes passed in.
        for (const int id : ids)
            if (CollisionUtils::TestOverlap(tree.GetFatAABB(id), area))
                expected.insert(id);
        EXPECT_EQ(found, expected);
    }
    // A gain of about one box in nine steps leaves somewhat over 200. Balanced, they need about 8
    // levels; a tree decayed into a list would be far higher than 20.
    EXPECT_LT(tree.GetHeight(), 20);
}

TEST(BroadPhase, ReportsPairsOfMovedBoxesOnceAndInOrder)
{
    FixtureProxy proxies[3];
    BroadPhase boxes;
    const AABB box{{0, 0}, {1, 1}};
    for (FixtureProxy& proxy : proxies)
        proxy.ProxyId = boxes.CreateProxy(box, &proxy);
    std::vector<std::pair<int, int>> pairs;
    const auto collect = [&]
    {
        pairs.clear();
        // Creating a proxy counts as a move. UpdatePairs uses up the moves noted so far, so a
        // later call does not repeat their pairs.
        boxes.UpdatePairs([&](const FixtureProxy& a, const FixtureProxy& b)
                          { pairs.emplace_back(a.ProxyId, b.ProxyId); });
        return pairs;
    };
    using Pairs = std::vector<std::pair<int, int>>;
    // The second and third leaf each came with a parent between them.
    EXPECT_EQ(collect(), (Pairs{{0, 1}, {0, 3}, {1, 3}}));

    // The fat box reaches EN1 beyond the given one, to x = 1.1, exactly where the moved box ends.
    boxes.MoveProxy(0, {{FP::EN1, 0}, {FP::Ratio(11, 10), 1}}, {FP::EN1, 0});
    EXPECT_EQ(collect(), Pairs{}) << "still inside its fat box";
    boxes.MoveProxy(0, {{FP::Half, 0}, {FP::Ratio(15, 10), 1}}, {FP::Half, 0});
    // Boxes 1 and 3 still overlap, but neither has moved, so their pair is not told again.
    EXPECT_EQ(collect(), (Pairs{{0, 1}, {0, 3}}));
    // The box ends at 1.5, plus a margin of 0.1, plus twice the move of 0.5, which makes 2.6. The
    // trailing side gets the margin alone.
    EXPECT_EQ(boxes.GetFatAABB(0).UpperBound.X, FP::Ratio(15, 10) + FP::EN1 + 1) << "two steps ahead";
    EXPECT_EQ(boxes.GetFatAABB(0).LowerBound.X, FP::Half - FP::EN1);
}

TEST(DistanceAlgorithm, MeasuresBetweenSkins)
{
    const PolygonShape box = Box(1, 1);
    const CircleShape circle(FP::Half);
    struct Case
    {
        const Shape* a;
        const Shape* b;
        Transform atB;
        FP distance;
    };
    const FP skin = PhysicsSettings::PolygonRadius;
    // Worked out in turn: 5 less two half extents is 3; from the corner (1, 1) to (4, 5) is 5;
    // centres 5 apart less two radii of 0.5 is 4; the turned box has its corner the square root of
    // 2 from the face; the last two overlap, which gives 0 and not a negative distance.
    for (const Case& c : {Case{&box, &box, At(5, 0), 3 - 2 * skin}, Case{&box, &circle, At(4, 5), 5 - skin - FP::Half},
                          Case{&circle, &circle, At(3, 4), 4},
                          Case{&box, &box, At(2 + 2 * FP::Sqrt_2 - 1, 0, FP::Pi / 4), FP::Sqrt_2 - 2 * skin},
                          Case{&box, &box, At(FP::Half, FP::Half, 1), 0}})
    {
        SimplexCache cache;
        for (int i = 0; i < 2; ++i) // the second time with the corners of the first
        {
            const DistanceOutput output = DistanceAlgorithm::Distance(
                cache, {c.a->GetDistanceProxy(0), c.b->GetDistanceProxy(0), At(0, 0), c.atB, true});
            EXPECT_TRUE(IsNear(output.Distance, c.distance)) << output.Distance.ToString();
            EXPECT_TRUE(IsNear(FPVector2::Distance(output.PointA, output.PointB), c.distance));
        }
    }
}

TEST(TimeOfImpact, FindsTheFirstTouch)
{
    using State = ToiOutput::ToiState;
    const PolygonShape box = Box(1, 1);
    const CircleShape circle(FP::Half);
    const auto find = [&](const Shape& moving, FPVector2 from, FPVector2 to, FP turn)
    {
        Sweep still, sweep;
        // The shape goes from C0 at time 0 to C at time 1 while it turns from 0 to A. The box
        // stays at the origin with the default sweep.
        sweep.C0 = from;
        sweep.C = to;
        sweep.A = turn;
        return TimeOfImpact::ComputeTimeOfImpact(
            {box.GetDistanceProxy(0), moving.GetDistanceProxy(0), still, sweep, 1});
    };

    // The skins end up 3 slops inside each other.
    const FP gap = FP::Half + PhysicsSettings::PolygonRadius - 3 * PhysicsSettings::LinearSlop;
    ToiOutput output = find(circle, {-5, 0}, {5, 0}, 0);
    EXPECT_EQ(output.State, State::Touching);
    // The centre starts 4 from the box's left face and travels 10 in all, so it is gap away from
    // the face at (4 - gap) / 10, near 0.35.
    EXPECT_TRUE(IsNear(output.Time, (4 - gap) / 10, FP::EN3)) << output.Time.ToString();
    EXPECT_EQ(find(circle, {-5, 2}, {5, 2}, 0).State, State::Separated);
    // An overlap at the start is reported as such, even though the box then moves away.
    EXPECT_EQ(find(box, {0, FP::Half}, {5, 0}, 0).State, State::Overlapped);

    // A long box that turns hits with its end.
    output = find(Box(3, FP::EN1), {0, 5}, {0, 5}, FP::PiOver2);
    EXPECT_EQ(output.State, State::Separated);
    output = find(Box(5, FP::EN1), {0, 5}, {0, 5}, FP::PiOver2);
    EXPECT_EQ(output.State, State::Touching);
    // The bar turns about (0, 5), and the box's corner (-1, 1) is about 4.12 from there. A half
    // length of 3 falls short of it; one of 5 gets there after some 75 of 90 degrees, near time
    // 0.83.
    EXPECT_TRUE(output.Time > FP::Half && output.Time < 1) << output.Time.ToString();
}

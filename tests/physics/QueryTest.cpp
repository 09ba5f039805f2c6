/*
 * Checks the world's queries against slower but simpler answers. The fixture scatters 200 bodies
 * with a seeded generator; box and ray queries are compared with a loop over all bodies, and shape
 * casts with distances sampled along the way. The remaining tests work on hand-made figures: rays
 * against a single box, and the calls a drawer receives. Counts of hits and misses at the end of
 * the random tests make sure that the interesting cases did occur.
 */
#include "physics/PhysicsWorld.h"
#include "physics/collision/DistanceAlgorithm.h"
#include "physics/collision/ShapeCast.h"
#include "physics/common/IDrawer.h"
#include "physics/joints/WeldJoint.h"
#include "physics/shapes/ChainShape.h"
#include "support/CapturedLog.h"

#include <gmock/gmock.h>

#include <random>
#include <set>

using namespace brigade;
using namespace brigade::physics;

namespace
{

/// Boxes and circles all over a field of 40 by 40.
class Queries : public testing::Test
{
protected:
    Queries()
    {
        // Even rounds make boxes and odd ones circles, a hundred of each.
        for (int i = 0; i < 200; ++i)
        {
            const FPVector2 place = Place();
            if (i % 2 == 0)
                World.AddBox(Number(1) + FP::EN1, Number(1) + FP::EN1, place);
            else
                World.AddCircle(Number(1) + FP::EN1, place);
        }
    }

    // The generator's 32 random bits become the raw bits of a fixed-point fraction below 1, so
    // Number(40) stays below 40.
    FP Number(int end) { return FP::FromRaw(static_cast<int64_t>(mRandom())) * end; }
    FPVector2 Place()
    {
        // Drawn in a statement of its own, which settles that the first number is x.
        const FP x = Number(40);
        return {x, Number(40)};
    }

    PhysicsWorld World;

private:
    // A fixed seed gives the same field and the same queries in each run.
    std::mt19937 mRandom{1};
};

} // namespace

TEST_F(Queries, FindWhatLiesInABox)
{
    for (int i = 0; i < 50; ++i)
    {
        const FPVector2 corner = Place();
        const AABB box{corner, corner + FPVector2(Number(9), Number(9))};
        std::set<int> found;
        // The callback goes on only while it returns true. A body reported twice would return
        // false and end the query early, and the loop below would then miss others.
        World.World.QueryAABB([&](Fixture& fixture) { return found.insert(fixture.GetBody().GUID).second; }, box);
        // Only one direction is exact: whatever overlaps must be found, but the query may also
        // report bodies close by. The limit of 100 out of 200 keeps it from simply reporting
        // everything.
        for (const Body& body : World.World.Bodies())
            EXPECT_TRUE(found.contains(body.GUID) || !body.GetAABB().Overlaps(box)) << body.GUID;
        EXPECT_LT(found.size(), 100U);
    }
}

TEST_F(Queries, LockTheWorldWhileTheyReport)
{
    const CapturedLog log;
    const auto tryAll = [&](const Fixture& fixture)
    {
        // The query is still walking through the world here, so changes must be refused. The body
        // count below shows that none got through.
        EXPECT_EQ(World.World.CreateBody({}), nullptr);
        EXPECT_FALSE(World.World.DestroyBody(fixture.GetBody()));
        return true;
    };
    World.World.QueryAABB(tryAll, {{0, 0}, {40, 40}});
    World.World.RayCast([&](const Fixture& fixture, auto&&...) { return tryAll(fixture) ? 1 : 0; }, {0, 0}, {40, 40});
    EXPECT_EQ(World.World.BodyCount(), 200);
    EXPECT_FALSE(World.World.IsLocked());
}

TEST_F(Queries, RayFindsTheNearestOrAll)
{
    int hits = 0;
    for (int i = 0; i < 200; ++i)
    {
        const FPVector2 from = Place();
        const FPVector2 to = Place();
        FP nearest = 1;
        std::set<int> all;
        // The reference answer: each body has one fixture, which is asked directly, without the
        // world's search.
        for (const Body& body : World.World.Bodies())
            if (const auto hit = body.Fixtures().First()->RayCast({from, to, 1}, 0))
            {
                nearest = FPMath::Min(nearest, hit->Fraction);
                all.insert(body.GUID);
            }

        FP found = 1;
        World.World.RayCast(
            [&](Fixture& fixture, FPVector2 point, FPVector2 normal, FP fraction)
            {
                found = fraction;
                // The box is enlarged by one percent to forgive rounding at its edge; a box from
                // point to point stands for the point itself.
                EXPECT_TRUE(fixture.GetBody().GetAABB(1 + FP::EN2).Overlaps({point, point}));
                EXPECT_LT(normal * (to - from), FP::Zero);
                // Returning the fraction cuts the ray there, so later reports can only be nearer
                // and the last one is the nearest.
                return fraction;
            },
            from, to);
        EXPECT_EQ(found, nearest);
        hits += nearest < 1;

        // Both 1 and -1 mean going on without shortening the ray, so each has to show all the
        // bodies.
        for (const FP goOn : {1, -1})
        {
            std::set<int> seen;
            World.World.RayCast(
                [&](Fixture& fixture, FPVector2, FPVector2, FP)
                {
                    seen.insert(fixture.GetBody().GUID);
                    return goOn;
                },
                from, to);
            EXPECT_EQ(seen, all);
        }
        int calls = 0;
        // Counts the call and returns zero, which ends the ray after its first report.
        World.World.RayCast([&](auto&&...) { return FP(++calls * 0); }, from, to);
        EXPECT_EQ(calls, all.empty() ? 0 : 1);
    }
    EXPECT_GT(hits, 100);
}

TEST_F(Queries, ShapeStopsWhereItTouches)
{
    int hits = 0;
    int misses = 0;
    PolygonShape box;
    box.SetAsBox(1, FP::Half);
    const CircleShape circle(FP::Half);
    const Shape* shapes[] = {&box, &circle};
    for (int i = 0; i < 400; ++i)
    {
        // The two indexes go through all four pairs: box and box, circle and box, box and circle,
        // circle and circle.
        ShapeCastInput input{shapes[i % 2]->GetDistanceProxy(0), shapes[i / 2 % 2]->GetDistanceProxy(0), {}, {}, {}};
        input.TransformA = {{20, 20}, Rotation(Number(6))};
        input.TransformB = {Place(), Rotation(Number(6))};
        // Aims at a point up to 2 units beyond the centre of A on both axes and doubles the way.
        // From (0, 20) towards (21, 21) this is (42, 2), so B is at the aimed point at 0.5 and
        // flies on. Some throws therefore miss.
        input.TranslationB = 2 * (FPVector2(20 + Number(2), 20 + Number(2)) - input.TransformB.Position);

        const auto distanceAt = [&](FP lambda)
        {
            // A fresh cache for each call keeps one sample from influencing the next.
            SimplexCache cache;
            DistanceInput pair{input.ProxyA, input.ProxyB, input.TransformA, input.TransformB, true};
            pair.TransformB.Position += lambda * input.TranslationB;
            return DistanceAlgorithm::Distance(cache, pair).Distance;
        };
        // Shapes that touch from the start have no way to stop on.
        if (distanceAt(0) == 0)
            continue;
        const auto hit = ShapeCast::Cast(input);
        FP smallest = FP::MaxValue;
        // Samples hundredths of the way, up to the hit or, after a miss, to the end. A distance of
        // zero among them would mean that the cast reported the touch too late or not at all.
        for (int part = 0; part <= 100; ++part)
            if (!hit || FP::Ratio(part, 100) < hit->Lambda)
                smallest = FPMath::Min(smallest, distanceAt(FP::Ratio(part, 100)));
        EXPECT_GT(smallest, FP::Zero);
        ++(hit ? hits : misses);
        if (hit)
        {
            EXPECT_LE(distanceAt(hit->Lambda), PhysicsSettings::LinearSlop);
            EXPECT_LT(hit->Normal * input.TranslationB, FP::Zero);
        }
    }
    EXPECT_GT(hits, 100);
    EXPECT_GT(misses, 10);
}

TEST(AABB, RayEntersThroughASide)
{
    const AABB box{{1, 1}, {3, 2}};
    struct Case
    {
        RayCastInput ray;
        FPVector2 normal;
        FP fraction;
    };
    // The first ray meets the side y = 1 after 1 of 4 units, the second the side x = 3 after 2 of
    // 4. The fourth could hit at a half but may only go a tenth; the fifth passes beside the box,
    // and the last begins inside, which does not count as entering.
    for (const Case& c :
         {Case{{{2, 0}, {2, 4}, 1}, {0, -1}, FP::Ratio(1, 4)}, Case{{{5, 1}, {1, 1}, 1}, {1, 0}, FP::Half},
          Case{{{2, 4}, {2, 0}, 1}, {0, 1}, FP::Half}, Case{{{2, 4}, {2, 0}, FP::EN1}, {}, 0},
          Case{{{0, 0}, {0, 4}, 1}, {}, 0}, Case{{{2, FP::Ratio(3, 2)}, {9, 9}, 1}, {}, 0}})
    {
        const auto hit = box.RayCast(c.ray);
        // A zero normal in the table marks a ray that must miss.
        EXPECT_EQ(hit.has_value(), c.normal != FPVector2::Zero) << c.ray.P1.ToString();
        if (hit)
        {
            EXPECT_EQ(hit->Normal, c.normal);
            EXPECT_EQ(hit->Fraction, c.fraction);
        }
    }
}

TEST(World, DrawsWhatIsAskedFor)
{
    struct Counter : IDrawer
    {
        std::string Seen;

        void DrawPolygon(std::span<const FPVector2>, Color) override { Seen += 'p'; }
        void DrawSolidPolygon(std::span<const FPVector2>, Color) override { Seen += 'P'; }
        void DrawCircle(FPVector2, FP, Color) override { Seen += 'c'; }
        void DrawSolidCircle(FPVector2, FP, FPVector2, Color) override { Seen += 'C'; }
        void DrawSegment(FPVector2, FPVector2, Color) override { Seen += 's'; }
        void DrawTransform(const Transform&) override { Seen += 't'; }
        void DrawPoint(FPVector2, FP, Color) override { Seen += '.'; }
        void DrawLabel(FPVector2, std::string_view) override { Seen += 'l'; }
    };

    PhysicsWorld world;
    Counter drawer;
    // No drawer is set yet, and drawing must put up with that.
    world.World.DrawDebugData();
    world.World.Drawer = &drawer;
    ChainShape chain;
    chain.CreateChain(std::vector<FPVector2>{{0, 0}, {1, 0}, {2, 1}});
    Body& ground = world.Add(chain, {0, 0}, BodyType::StaticBody);
    world.AddCircle(1, {0, 3});
    WeldJointDef weld;
    weld.Initialize(ground, world.AddBox(1, 1, {4, 3}), {0, 0});
    world.World.CreateJoint(weld);

    // Bodies are drawn newest first: the box P, the circle C, then the two segments of the chain.
    // The chain has a bounding box for each segment, hence four p for three bodies, but only one
    // transform per body.
    const std::pair<uint32_t, const char*> expected[] = {{IDrawer::DrawShape, "PCss"},
                                                         {IDrawer::DrawAABB, "pppp"},
                                                         {IDrawer::DrawCenterOfMass, "ttt"},
                                                         {IDrawer::DrawJoint, "sss"}};
    for (const auto& [flag, seen] : expected)
    {
        drawer.Flags = flag;
        drawer.Seen.clear();
        world.World.DrawDebugData();
        EXPECT_EQ(drawer.Seen, seen);
    }
}

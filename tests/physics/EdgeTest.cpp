/*
 * Checks edges and chains: contact from either side and at the ends, ray casts, the neighbours
 * that a chain hands to its edges, and bodies moving along or inside a chain. The first tests call
 * the collision and shape functions directly. The last two run a whole world and judge the outcome
 * by speed, energy and position, which would show a body caught on a seam or slipping through.
 */
#include "physics/PhysicsWorld.h"
#include "physics/collision/CollisionUtils.h"
#include "physics/shapes/ChainShape.h"

#include <gmock/gmock.h>

using namespace brigade;
using namespace brigade::physics;

namespace
{

// Uses CreateChain, which leaves the ends open; a closed outline needs CreateLoop.
ChainShape Chain(std::initializer_list<FPVector2> vertices)
{
    ChainShape chain;
    chain.CreateChain(std::vector(vertices));
    return chain;
}

} // namespace

TEST(Edge, PushesToTheSideOnWhichABodyIs)
{
    const EdgeShape edge({-1, 0}, {1, 0});
    const CircleShape circle(1);
    const PolygonShape box = Box(1, 1);
    struct Case
    {
        FPVector2 position, normal;
        int circlePoints, boxPoints;
    };
    const FP near = FP::Ratio(9, 10);
    const FP diagonal = FP::One / FP::Sqrt_2;
    // The normal points from the edge to the body, so it flips when the body is below. At (1.9, 0)
    // the circle is 0.9 from the end and the box overlaps it by 0.1, so both are pushed along the
    // edge. At (1.6, 0.6) the circle is about 0.85 from the end, on the diagonal. A box count of
    // -1 leaves the box out.
    for (const Case& c : {
             Case{{0, near}, {0, 1}, 1, 2}, Case{{0, -near}, {0, -1}, 1, 2}, Case{{0, 2}, {}, 0, 0},
             Case{{1 + near, 0}, {1, 0}, 1, 1},                                        // at its end
             Case{{FP::Ratio(16, 10), FP::Ratio(6, 10)}, {diagonal, diagonal}, 1, -1}, // across its end
         })
    {
        const Transform at{c.position, {}};
        Manifold manifold;
        WorldManifold world;
        CollisionUtils::CollideEdgeAndCircle(manifold, edge, {}, circle, at);
        // An empty transform is the identity, so the edge lies in world space as written. For the
        // case out of reach the normal stays zero.
        world.Initialize(manifold, {}, edge.Radius, at, circle.Radius);
        EXPECT_EQ(manifold.PointCount, c.circlePoints) << c.position.ToString();
        EXPECT_LT(FPVector2::Distance(world.Normal, c.normal), FP::EN3) << c.position.ToString();

        if (c.boxPoints < 0)
            continue;
        CollisionUtils::CollideEdgeAndPolygon(manifold, edge, {}, box, at);
        world.Initialize(manifold, {}, edge.Radius, at, box.Radius);
        EXPECT_EQ(manifold.PointCount, c.boxPoints) << c.position.ToString();
        EXPECT_LT(FPVector2::Distance(world.Normal, c.normal), FP::EN3) << c.position.ToString();
    }
}

TEST(Edge, RayMeetsItFromBothSides)
{
    const ChainShape chain = Chain({{0, 0}, {2, 0}, {2, 2}});
    const Transform at{{10, 0}, Rotation(FP::PiOver2)}; // now from (10, 0) to (10, 2) to (8, 2)
    // Child 1 is the second edge, which lies at y = 2 between x = 8 and 10. The ray covers 2 of
    // its 4 units before it. The normal faces the side the ray came from.
    const auto up = chain.RayCast({{9, 0}, {9, 4}, 1}, at, 1);
    ASSERT_TRUE(up);
    EXPECT_TRUE(IsNear(up->Fraction, FP::Half));
    EXPECT_LT(FPVector2::Distance(up->Normal, {0, -1}), FP::EN3);
    const auto down = chain.RayCast({{9, 4}, {9, 0}, 1}, at, 1);
    ASSERT_TRUE(down);
    EXPECT_LT(FPVector2::Distance(down->Normal, {0, 1}), FP::EN3);

    EXPECT_FALSE(chain.RayCast({{9, 0}, {9, 4}, FP::EN1}, at, 1)) << "ends before it";
    EXPECT_FALSE(chain.RayCast({{7, 0}, {7, 4}, 1}, at, 1)) << "passes beside it";
    EXPECT_FALSE(chain.RayCast({{0, 2}, {20, 2}, 1}, at, 1)) << "runs along it";
}

TEST(Chain, EdgesKnowTheirNeighbours)
{
    const ChainShape open = Chain({{0, 0}, {1, 0}, {1, 1}});
    EXPECT_EQ(open.GetChildCount(), 2);
    EXPECT_EQ(open.GetChildEdge(0).Vertex0, std::nullopt);
    // Vertex0 and Vertex3 are the chain's vertices before and after the edge. An open chain has
    // none beyond its ends.
    EXPECT_EQ(open.GetChildEdge(0).Vertex3, FPVector2(1, 1));
    EXPECT_EQ(open.GetChildEdge(1).Vertex3, std::nullopt);

    ChainShape loop;
    loop.CreateLoop(open.Vertices);
    EXPECT_EQ(loop.GetChildCount(), 3);
    EXPECT_EQ(loop.GetChildEdge(0).Vertex0, FPVector2(1, 1));
    // The third edge closes the loop from (1, 1) to (0, 0), and the vertex after it is (1, 0), the
    // second of the list.
    EXPECT_EQ(loop.GetChildEdge(2).Vertex2(), FPVector2(0, 0));
    EXPECT_EQ(loop.GetChildEdge(2).Vertex3, FPVector2(1, 0));

    // A loop needs more than two vertices, and a chain more than one.
    EXPECT_THROW(loop.CreateLoop(std::span(open.Vertices).first(2)), std::invalid_argument);
    EXPECT_THROW(loop.CreateChain(std::span(open.Vertices).first(1)), std::invalid_argument);
}

TEST(Chain, BodiesSlideOverItsCorners)
{
    // A floor of many edges, touched from either side, that bends up or down in the middle.
    for (const int side : {1, -1})
        for (const int bend : {0, 1, -1})
        {
            PhysicsWorld world;
            // Gravity pulls towards the floor from the chosen side; with side -1 the bodies hang
            // against it from below.
            world.World.Gravity = {0, -10 * side};
            FixtureDef smooth;
            smooth.Friction = 0;
            ChainShape floor;
            for (int x = -10; x <= 10; ++x)
                floor.Vertices.push_back({x, x > 0 ? bend * x * FP::EN1 : FP::Zero});
            world.Add(floor, {0, 0}, BodyType::StaticBody, smooth);

            // The body's half height plus the skins of floor and body, so that both start just
            // resting and do not drop.
            const FP height = side * (FP::Half + 2 * PhysicsSettings::PolygonRadius);
            Body& box = world.AddBox(FP::Half, FP::Half, {-5, height}, BodyType::DynamicBody, smooth);
            Body& ball = world.AddCircle(FP::Half, {-7, height}, BodyType::DynamicBody, smooth);
            for (Body* body : {&box, &ball})
                body->SetLinearVelocity({4, 0});
            // One second at speed 4 takes the box to x = -1 and the ball to -3, over several seams
            // but short of the bend at 0. A seam that caught them would change their speed.
            world.Step(30);
            for (const Body* body : {&box, &ball})
            {
                EXPECT_TRUE(IsNear(body->LinearVelocity().X, 4, FP::EN2)) << side << bend;
                EXPECT_TRUE(IsNear(body->LinearVelocity().Y, 0, FP::EN2)) << side << bend;
            }
            // In another second and a half both pass the bend.
            world.Step(45);
            for (const Body* body : {&box, &ball})
            {
                // Energy per unit of mass: at the start half of 4 squared, 8, with height counted
                // from the start. A rise of 0.3 against gravity, for example, takes 3 of it, so
                // speed may change but the sum may not.
                const FP energy =
                    FP::Half * body->LinearVelocity().LengthSquared() + 10 * side * (body->GetPosition().Y - height);
                EXPECT_TRUE(IsNear(energy, 8, FP::Half)) << side << bend << energy.ToString();
                EXPECT_TRUE(IsNear(body->GetPosition().Y, height + bend * body->GetPosition().X * FP::EN1, FP::EN1))
                    << side << bend << body->GetPosition().ToString();
            }
        }
}

TEST(Chain, HoldsBodiesInARoom)
{
    PhysicsWorld world;
    ChainShape room;
    // The vertex (2, 2) makes a notch from above, a corner that points into the room.
    room.CreateLoop(std::vector<FPVector2>{{0, 0}, {4, 0}, {4, 4}, {2, 2}, {0, 4}});
    world.Add(room, {0, 0}, BodyType::StaticBody);
    Body& box = world.AddBox(FP::Half, FP::Half, {1, 1});
    Body& ball = world.AddCircle(FP::Half, {3, 1});
    for (int i = 0; i < 40; ++i)
    {
        // Steps of 97 radians scatter the headings around the circle. At speed 8, ten steps cover
        // up to 2.7 units, enough to drive a body into the walls again and again.
        const FP heading = i * 97;
        for (Body* body : {&box, &ball})
            body->SetLinearVelocity(8 * FPVector2(FPMath::Cos(heading), FPMath::Sin(heading)));
        world.Step(10);
        for (const Body* body : {&box, &ball})
        {
            const FPVector2 place = body->GetPosition();
            // A body half a unit wide to either side may come 0.1 nearer to a wall than its size
            // allows, but no further.
            EXPECT_TRUE(place.X > FP::Ratio(4, 10) && place.X < FP::Ratio(36, 10) && place.Y > FP::Ratio(4, 10) &&
                        place.Y < 4 - FP::Half)
                << place.ToString();
        }
    }
}

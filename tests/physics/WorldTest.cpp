/*
 * Runs small scenes through World.Step and checks motion, sleep, mass, fast bodies and the rules
 * for changes during a step. Most expected numbers follow from the step of a thirtieth used by
 * PhysicsWorld: a speed of 59 covers 1.97 units, just under the limit of 2 per step. Such speeds
 * would carry a small body past a thin wall unless the world looks along its whole way. Listeners
 * are also used to attempt changes or to throw in the middle of a step.
 */
#include "physics/PhysicsWorld.h"
#include "physics/joints/WeldJoint.h"
#include "support/CapturedLog.h"

#include <gmock/gmock.h>

using namespace brigade;
using namespace brigade::physics;
using testing::ElementsAre;

TEST(World, TiltedBoxFallsAndComesToRestFlat)
{
    PhysicsWorld world;
    world.World.Gravity = {0, -10};
    // With a half height of 1 around y = -1, the top of the ground is at 0, so a resting box has
    // its centre at 0.5.
    world.AddBox(10, 1, {0, -1}, BodyType::StaticBody);
    Body& box = world.AddBox(FP::Half, FP::Half, {0, 3});
    box.SetTransform({0, 3}, FP::Half);
    world.Step(150);
    EXPECT_FALSE(box.IsAwake());
    EXPECT_TRUE(IsNear(box.GetPosition().Y, FP::Half, FP::EN2 * 2)) << box.GetPosition().ToString();
    // Sin takes degrees here. The sine of twice the angle is zero at each quarter turn, so the box
    // may come to rest on whichever side it likes: 90 degrees gives sin 180 = 0.
    EXPECT_TRUE(IsNear(FP::Abs(FPMath::Sin(box.GetAngle() * FP::Rad2Deg * 2)), 0, FP::EN2));
}

TEST(World, StackStands)
{
    PhysicsWorld world;
    world.World.Gravity = {0, -10};
    world.AddBox(10, 1, {0, -1}, BodyType::StaticBody);
    Body* stack[5];
    // Each box starts 0.01 above the one below, at 0.5, 1.51, 2.52 and so on, and has to settle on
    // it.
    for (int i = 0; i < 5; ++i)
        stack[i] = &world.AddBox(FP::Half, FP::Half, {0, FP::Half + i + FP::EN2 * i});
    world.Step(300);
    for (int i = 0; i < 5; ++i)
    {
        EXPECT_TRUE(IsNear(stack[i]->GetPosition().X, 0, FP::EN2));
        EXPECT_TRUE(IsNear(stack[i]->GetPosition().Y, FP::Half + i, FP::EN1)) << stack[i]->GetPosition().ToString();
    }
}

TEST(World, FrictionBrakesAndRestitutionBounces)
{
    PhysicsWorld world;
    world.World.Gravity = {0, -10};
    FixtureDef ground;
    ground.Friction = FP::Half;
    world.AddBox(50, 1, {0, -1}, BodyType::StaticBody, ground);
    // Shares the ground's definition, so both surfaces have the friction of 0.5 used in the
    // formula below.
    Body& sliding = world.AddBox(FP::Half, FP::Half, {0, FP::Half}, BodyType::DynamicBody, ground);
    sliding.SetLinearVelocity({5, 0});

    FixtureDef rubber;
    rubber.Restitution = 1;
    Body& ball = world.AddCircle(FP::Half, {-10, 3}, BodyType::DynamicBody, rubber);
    ball.SetFixedRotation(true);

    // v^2 / (2 * friction * gravity) = 2.5
    world.Step(60);
    EXPECT_TRUE(IsNear(sliding.GetPosition().X, FP::Ratio(5, 2), FP::EN1 * 2)) << sliding.GetPosition().ToString();
    FP highest = 0;
    // The ball falls 2.5 units in about 0.71, so a full bounce takes 1.41. These 60 steps last 2
    // and must therefore contain a highest point; a ball without bounce would lie at 0.5.
    for (int i = 0; i < 60; ++i)
    {
        world.Step();
        highest = FPMath::Max(highest, ball.GetPosition().Y);
    }
    EXPECT_GT(highest, 2);
}

TEST(World, OnlyStillBodiesFallAsleep)
{
    PhysicsWorld world;
    Body& chef = world.AddCircle(1, {0, 0});
    Body& item = world.AddCircle(1, {10, 0});
    chef.IsAlwaysAwake = true;
    const FPVector2 creeping(FP::EN3, 0);
    chef.SetLinearVelocity(creeping);
    item.SetLinearVelocity(creeping);
    // Sleep comes after about half a unit of time: 14 steps are 0.47, 16 are 0.53. The chef creeps
    // just as slowly and differs only in IsAlwaysAwake.
    world.Step(14);
    EXPECT_TRUE(item.IsAwake());
    world.Step(2);
    EXPECT_FALSE(item.IsAwake());
    EXPECT_EQ(item.LinearVelocity(), FPVector2::Zero);
    EXPECT_TRUE(chef.IsAwake());
    EXPECT_EQ(chef.LinearVelocity(), creeping);

    // A push wakes the sleeper.
    chef.SetLinearVelocity({30, 0});
    world.Step(10);
    EXPECT_TRUE(item.IsAwake());
    EXPECT_GT(item.GetPosition().X, 10);
}

TEST(World, MassComesFromFixturesOrIsOne)
{
    PhysicsWorld world;
    Body& box = world.AddBox(1, 2, {0, 0});
    EXPECT_EQ(box.Mass(), 8);
    // Mass times the sum of the squared sides, over 12: 8 * (4 + 16) / 12 = 13.33.
    EXPECT_TRUE(IsNear(box.Inertia(), FP::Ratio(8 * 20, 12), FP::EN2));
    EXPECT_TRUE(IsNear(world.AddCircle(2, {0, 0}).Mass(), 4 * FP::Pi));

    BodyDef def;
    def.BodyType = BodyType::DynamicBody;
    Body& hollow = *world.World.CreateBody(def);
    // Without density there is no mass to add up, so a dynamic body falls back to 1; a mass set to
    // 0 by hand does the same. Only the static body really has 0.
    hollow.CreateFixture(CircleShape(1), 0);
    EXPECT_EQ(hollow.Mass(), 1);
    hollow.SetMassData({0, {}, 0});
    EXPECT_EQ(hollow.Mass(), 1);
    hollow.SetBodyType(BodyType::StaticBody);
    EXPECT_EQ(hollow.Mass(), 0);
}

TEST(World, LimitsTheWayOfOneStep)
{
    PhysicsWorld world;
    Body& body = world.AddCircle(1, {0, 0});
    body.SetLinearVelocity({90, 0});
    world.Step();
    // 90 would mean 3 units in one step. The way is cut to 2, and the velocity is lowered to
    // match: 2 * 30 = 60.
    EXPECT_TRUE(IsNear(body.GetPosition().X, 2));
    EXPECT_TRUE(IsNear(body.LinearVelocity().X, 60));
}

TEST(World, StepWithoutTimeOnlyCollides)
{
    PhysicsWorld world;
    Body& body = world.AddCircle(1, {0, 0});
    world.AddBox(1, 1, {1, 0}, BodyType::StaticBody);
    body.SetLinearVelocity({1, 0});
    world.World.Step(0, 4, 3);
    // The overlap is found and reported even though no time passes and nothing moves.
    EXPECT_THAT(world.Events, ElementsAre("begin 2 1"));
    EXPECT_EQ(body.GetPosition(), FPVector2::Zero);
}

TEST(World, FastBodiesStopAtWalls)
{
    struct Case
    {
        bool isBullet;
        BodyType wall;
        bool isStopped;
    };
    // A static wall stops any fast body, but a moving one stops only a bullet.
    for (const Case& c : {Case{false, BodyType::StaticBody, true}, Case{false, BodyType::DynamicBody, false},
                          Case{true, BodyType::DynamicBody, true}})
    {
        PhysicsWorld world;
        Body& wall = world.AddBox(FP::EN2, 5, {3, 0}, c.wall);
        // So heavy that the hit hardly moves the wall and its place can be taken as 3.
        wall.SetMassData({1000000, {}, 0});
        Body& body = world.AddCircle(FP::EN1, {2, 0});
        body.SetBullet(c.isBullet);
        // One step would take the body from 2 to 3.97, clean over a wall only 0.02 thick.
        body.SetLinearVelocity({59, 0});
        world.Step(2);
        EXPECT_EQ(body.GetPosition().X < 3, c.isStopped) << body.GetPosition().ToString();
    }
}

TEST(World, BodyMadeStaticStandsInTheWay)
{
    // Late in its last step, a thin wall runs into something at its far end.
    PhysicsWorld world;
    world.AddCircle(FP::Half, {FP::Ratio(45, 10), -4}, BodyType::StaticBody);
    Body& wall = world.AddBox(FP::EN2, 5, {3, 0});
    wall.SetFixedRotation(true);
    // The step would take the wall to 4.07, but the circle's near side is at x = 4, so they touch
    // after about 0.93 of it.
    wall.SetLinearVelocity({32, 0});
    world.Step();
    // Being stopped partway through its last step must not affect the wall once it is static: the
    // chef's whole next step has to be checked against it.
    wall.SetBodyType(BodyType::StaticBody);

    Body& chef = world.AddCircle(FP::EN1, {FP::Ratio(27, 10), 3});
    chef.SetLinearVelocity({59, 0});
    world.Step(2);
    EXPECT_LT(chef.GetPosition().X, wall.GetPosition().X);
}

TEST(World, RefusesChangesWhileLocked)
{
    CapturedLog log;
    PhysicsWorld world;
    Body& a = world.AddCircle(1, {0, 0});
    Body& b = world.AddCircle(1, {1, 0});
    int calls = 0;
    // The circles overlap, so this runs inside the step, with the world locked. Each attempt must
    // be refused with a message; those about a body end with its guid, here 1.
    world.OnPreSolve = [&](Contact&)
    {
        ++calls;
        EXPECT_EQ(world.World.CreateBody({}), nullptr);
        EXPECT_FALSE(world.World.DestroyBody(a));
        EXPECT_EQ(a.CreateFixture(CircleShape(1), 1), nullptr);
        WeldJointDef weld;
        weld.Initialize(a, b, {});
        EXPECT_EQ(world.World.CreateJoint(weld), nullptr);
        a.SetTransform({100, 0}, 0);
        a.SetActive(false);
        a.SetBodyType(BodyType::StaticBody);
        a.SetMassData({});
        a.DestroyFixture(*a.Fixtures().First());
    };
    world.Step();
    EXPECT_EQ(calls, 1);
    // The overlap may push the body a little, but the SetTransform to 100 must have had no effect.
    EXPECT_LT(a.GetPosition().X, 1);
    EXPECT_TRUE(a.IsActive());
    for (const char* text :
         {"[CreateBody] Error IsLocked", "[DestroyBody] Error IsLocked 1", "[CreateFixture] Error IsLocked 1",
          "[CreateJoint] Error IsLocked", "[SetTransform] Error IsLocked 1", "[SetActive] Error IsLocked 1",
          "[SetBodyType] Error IsLocked 1", "[SetMassData] Error IsLocked 1", "[DestroyFixture] Error IsLocked 1"})
        EXPECT_TRUE(log.Has(LogLevel::Error, text)) << text;
}

TEST(World, GoesOnAfterAListenerThrew)
{
    PhysicsWorld world;
    Body& chef = world.AddCircle(1, {0, 0});
    world.AddBox(1, 5, {2, 0}, BodyType::StaticBody);
    const auto fail = [] { throw std::runtime_error("listener"); };
    world.OnPreSolve = [&](Contact&) { fail(); };
    // The exception leaves the step halfway. The lock and the deferring of events have to be
    // undone on the way out, or later steps could not work normally.
    EXPECT_THROW(world.Step(), std::runtime_error);
    world.OnPreSolve = {};
    world.OnPostSolve = fail;
    EXPECT_THROW(world.Step(), std::runtime_error);
    world.OnPostSolve = {};
    EXPECT_FALSE(world.World.IsLocked());
    EXPECT_FALSE(world.World.GetDeferredEventManager().IsEnable);

    for (int i = 0; i < 10; ++i)
    {
        // Ten steps at 5 would cover 1.67 units, but the chef touches the wall from the start, so
        // he may gain less than 0.1.
        chef.SetLinearVelocity({5, 0});
        world.Step();
    }
    EXPECT_LT(chef.GetPosition().X, FP::EN1) << "the wall still holds";
    EXPECT_EQ(world.Events.front(), "begin 2 1") << "what was queued is not lost";
}

TEST(World, BodyBoxFollowsActivityAndScale)
{
    PhysicsWorld world;
    Body& body = world.AddBox(1, 2, {10, 0}, BodyType::StaticBody);
    const FP skin = PhysicsSettings::PolygonRadius;
    // The box of a polygon is wider than its corners by the skin on each side: 10 - 1 - skin at
    // the left.
    EXPECT_EQ(body.GetAABB().LowerBound, FPVector2(9 - skin, -2 - skin));
    EXPECT_TRUE(IsNear(body.GetAABB(FP::Half).UpperBound.Y, 1, FP::EN2));
    body.SetActive(false);
    // An inactive body has no extent at all, not its last one.
    EXPECT_EQ(body.GetAABB().UpperBound, FPVector2::Zero);
}

TEST(World, ShiftedWorldGoesOnAsBefore)
{
    PhysicsWorld world;
    Body& body = world.AddCircle(FP::EN1, {100, 0});
    world.AddBox(FP::EN2, 5, {103, 0}, BodyType::StaticBody);
    world.World.ShiftOrigin({100, 0});
    body.SetLinearVelocity({59, 0});
    world.Step(60);
    // After the shift the body starts at 0 and the wall stands at 3, so it stops near 2.89. If the
    // collision search had kept the old places, the body would fly on.
    EXPECT_TRUE(IsNear(body.GetPosition().X, 3, FP::EN1 * 2)) << body.GetPosition().ToString();
}

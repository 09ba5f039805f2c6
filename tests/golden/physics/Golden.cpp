// Runs bodies of all kinds for a long time and prints one digest of where they went.

#include "golden/Digest.h"
#include "physics/collision/ShapeCast.h"
#include "physics/joints/DistanceJoint.h"
#include "physics/joints/FrictionJoint.h"
#include "physics/joints/GearJoint.h"
#include "physics/joints/MotorJoint.h"
#include "physics/joints/MouseJoint.h"
#include "physics/joints/PrismaticJoint.h"
#include "physics/joints/PulleyJoint.h"
#include "physics/joints/RevoluteJoint.h"
#include "physics/joints/RopeJoint.h"
#include "physics/joints/WeldJoint.h"
#include "physics/joints/WheelJoint.h"
#include "physics/shapes/ChainShape.h"
#include "support/PhysicsKitchen.h"

using namespace brigade;
using namespace brigade::physics;

namespace
{

void AddTo(Digest& digest, const World& world)
{
    // Static bodies do not move and are left out. The digest depends on order, so the order of the
    // body list counts as well as the numbers. Velocities show a difference that positions do not
    // have yet.
    for (const Body& body : world.Bodies())
        if (body.GetBodyType() != BodyType::StaticBody)
            digest.Add(body.GetPosition(), body.GetAngle(), body.LinearVelocity(), body.AngularVelocity());
}

/// The scene of the benchmark.
void RunKitchen(Digest& digest, int steps)
{
    PhysicsKitchen kitchen;
    for (int i = 0; i < steps; ++i)
    {
        kitchen.Step();
        AddTo(digest, *PhysicsManager::Instance()->WorldSpace());
    }
}

/// What lies on the way of a ray, and where the newest body would touch it.
void AddViews(Digest& digest, const World& world, int step)
{
    // Neither the body nor its first fixture is checked, so the world must have both at the head
    // of its list. RunRain sees to it by adding a body in step 0, before the first call.
    const Body& thrown = *world.Bodies().First();
    const auto look = [&](const Fixture& fixture, FPVector2 point, FPVector2 normal, FP fraction)
    {
        digest.Add(point, normal, fraction);
        // Sweeps the newest body from where it is towards the point that the ray hit. Only child 0
        // of each shape takes part: of the bowl that is its first edge, the left wall. A miss adds
        // nothing to the digest.
        const auto hit = ShapeCast::Cast(
            {fixture.GetShape().GetDistanceProxy(0), thrown.Fixtures().First()->GetShape().GetDistanceProxy(0),
             fixture.GetBody().GetTransform(), thrown.GetTransform(), point - thrown.GetPosition()});
        if (hit)
            digest.Add(hit->Point, hit->Normal, hit->Lambda);
        // By the Box2D convention, returning the fraction cuts the ray off at this hit, so later
        // calls report only what is nearer.
        return fraction;
    };
    // Both ends lie outside the walls at -12 and 12, so the ray crosses the whole bowl. The
    // heights repeat after 20 steps: step 3 looks from height 3 to height 1.
    world.RayCast(look, {-14, step % 20}, {14, step * 7 % 20});
}

/// Polygons, circles and bullets rain into a bowl, bounce, slide, come to rest and are replaced.
void RunRain(Digest& digest)
{
    World world({0, -10});
    ChainShape bowl;
    const FPVector2 outline[] = {{-12, 30}, {-12, 3}, {-5, 0}, {5, 1}, {12, 4}, {12, 30}};
    bowl.CreateChain(outline);
    Body& ground = *world.CreateBody({});
    FixtureDef fixtureDef;
    fixtureDef.Shape = &bowl;
    fixtureDef.Friction = FP::Half;
    // In Box2D, fixtures that share a positive group index collide regardless of their other
    // filter bits. addBody reuses this definition, so the rain has the same index as the bowl.
    fixtureDef.Filter.GroupIndex = 1;
    ground.CreateFixture(fixtureDef);

    uint32_t random = 1;
    const auto number = [&random](int below)
    {
        // Unsigned arithmetic wraps alike on every platform. The low bits of such a generator
        // repeat soon, so they are shifted out. The first draw makes 1015568748, then 3967065, and
        // below 1000 that gives 65: the first body falls at X = 16 * 0.065 - 8 = -6.96.
        random = random * 1664525 + 1013904223;
        return static_cast<int>(random >> 8) % below;
    };
    const auto fraction = [&number] { return FP::Ratio(number(1000), 1000); };
    const auto addBody = [&]
    {
        BodyDef bodyDef;
        bodyDef.BodyType = BodyType::DynamicBody;
        bodyDef.Position.X = 16 * fraction() - 8;
        bodyDef.Position.Y = 15 + 10 * fraction();
        bodyDef.Angle = 6 * fraction();
        bodyDef.AngularVelocity = 10 * fraction();
        bodyDef.Bullet = number(4) == 0;
        PolygonShape polygon;
        FPVector2 points[PhysicsSettings::MaxPolygonVertices];
        for (FPVector2& point : points)
        {
            point.X = fraction();
            point.Y = fraction();
        }
        polygon.Set(points);
        // Both shapes are built though only one is used, so each body takes the same number of
        // draws. The centre lies off the body's origin, which makes circles roll unevenly.
        const CircleShape circle(FP::EN1 + FP::Half * fraction(), {FP::EN1, 0});

        fixtureDef.Shape = number(3) == 0 ? static_cast<const Shape*>(&circle) : &polygon;
        fixtureDef.Density = 1;
        fixtureDef.Friction = fraction();
        fixtureDef.Restitution = FP::Half * fraction();
        world.CreateBody(bodyDef)->CreateFixture(fixtureDef);
    };

    for (int i = 0; i < 6000; ++i)
    {
        if (i % 20 == 0 && world.BodyCount() < 60)
            addBody();
        // Starts in step 1000, when the 51st body has joined the ground. At most 39 bodies are
        // skipped and the newest come first, so the ground, at the far end of more than 50, is
        // never picked. Raising 40 above that limit would endanger it.
        if (i % 100 == 0 && world.BodyCount() > 50)
            for (int skip = number(40); Body & body : world.Bodies())
                if (skip-- == 0)
                {
                    world.DestroyBody(body);
                    // The loop must end here, since its position in the list belongs to the
                    // destroyed body.
                    break;
                }
        world.Step(FP::One / 30, 4, 3);
        AddTo(digest, world);
        AddViews(digest, world, i);
    }
}

/// A chef welds himself to one station after the other and pushes it about.
void RunPushing(Digest& digest)
{
    PhysicsBattle battle;
    PhysicsManager& manager = *PhysicsManager::Instance();
    PhysicsDummy& chef = battle.AddChef({0, 0});
    PhysicsDummy* const stations[] = {&battle.AddPushedStation({1, 0}), &battle.AddPushedStation({4, 1}),
                                      &battle.AddCarriedStation({2, 3})};
    battle.AddFixed({7, 0}, 1, 10);
    std::shared_ptr<Joint> joint;
    for (int i = 0; i < 3000; ++i)
    {
        if (i % 100 == 0)
        {
            WeldJointDef weld;
            // Step 0 picks the first station, step 100 the second, step 200 the third and step 300
            // the first again. The weld holds them at whatever distance they have by then.
            weld.Initialize(*chef.Body(), *stations[i / 100 % 3]->Body(), chef.Body()->GetPosition());
            joint = manager.CreateJoint(weld);
        }
        // Integer division keeps the heading for 14 or 15 steps and then turns it by 50 degrees: 0
        // up to step 14, 50 from step 15.
        const FP heading = i * 7 / 100 * 50;
        chef.Body()->SetLinearVelocity(3 * FPVector2(FPMath::Cos(heading), FPMath::Sin(heading)));
        manager.AppendDragDirection(stations[0]->GUID(), {0, 0, i % 400 < 200 ? 1 : -1});
        battle.Step();
        // The weld lasts for 71 steps, as this one has already run with it. For the other 29 the
        // chef moves freely.
        if (i % 100 == 70)
            manager.DestroyJoint(*joint);
        AddTo(digest, *manager.WorldSpace());
    }
}

/// Every kind of joint at work on a row of boxes that swing, slide, turn and knock against each other.
void RunMachines(Digest& digest)
{
    World world({0, -10});
    Body& ground = *world.CreateBody({});
    FixtureDef fixtureDef;
    fixtureDef.Density = 1;
    fixtureDef.Filter.GroupIndex = 1;
    PolygonShape box;
    box.SetAsBox(40, 1);
    fixtureDef.Shape = &box;
    ground.CreateFixture(fixtureDef);
    box.SetAsBox(FP::Half, FP::Ratio(3, 10));
    std::vector<Body*> boxes;
    for (int i = 0; i < 14; ++i)
    {
        BodyDef bodyDef;
        bodyDef.BodyType = BodyType::DynamicBody;
        bodyDef.Position = {FP::Ratio(3 * i, 2) - 10, 3 + i % 2};
        boxes.push_back(world.CreateBody(bodyDef));
        boxes.back()->CreateFixture(fixtureDef);
    }
    const auto above = [&](int i) { return boxes[i]->GetPosition() + FPVector2(1, 2); };

    RevoluteJointDef hinge;
    hinge.Initialize(ground, *boxes[0], above(0));
    hinge.EnableLimit = hinge.EnableMotor = true;
    hinge.LowerAngle = -2;
    hinge.UpperAngle = 1;
    hinge.MotorSpeed = 1;
    hinge.MaxMotorTorque = 5;
    PrismaticJointDef slider;
    slider.Initialize(ground, *boxes[1], above(1), {FP::Ratio(6, 10), FP::Ratio(8, 10)});
    // A gear couples two joints that exist already, so hinge and slider are created first. Both
    // have the ground as their first body, as Box2D gears expect.
    GearJointDef gear;
    gear.Joint1 = world.CreateJoint(hinge);
    gear.Joint2 = world.CreateJoint(slider);
    gear.Ratio = FP::Half;
    world.CreateJoint(gear);

    DistanceJointDef spring;
    spring.Initialize(ground, *boxes[2], above(2), boxes[2]->GetPosition());
    spring.FrequencyHz = 1;
    world.CreateJoint(spring);
    PulleyJointDef pulley;
    pulley.Initialize(*boxes[3], *boxes[4], above(3), above(4), boxes[3]->GetPosition(), boxes[4]->GetPosition(), 2);
    world.CreateJoint(pulley);
    WheelJointDef wheel;
    wheel.Initialize(*boxes[5], *boxes[6], boxes[6]->GetPosition(), {0, 1});
    wheel.EnableMotor = true;
    wheel.MotorSpeed = -8;
    wheel.MaxMotorTorque = 20;
    world.CreateJoint(wheel);
    FrictionJointDef friction;
    friction.Initialize(ground, *boxes[7], boxes[7]->GetPosition());
    friction.MaxForce = 4;
    friction.MaxTorque = 1;
    world.CreateJoint(friction);
    RopeJointDef rope;
    rope.BodyA = boxes[8];
    rope.BodyB = boxes[9];
    rope.MaxLength = 3;
    world.CreateJoint(rope);
    MotorJointDef motor;
    motor.Initialize(*boxes[10], *boxes[11]);
    motor.MaxForce = 30;
    world.CreateJoint(motor);
    WeldJointDef weld;
    weld.Initialize(*boxes[12], *boxes[13], above(12));
    weld.FrequencyHz = 3;
    weld.DampingRatio = FP::EN1;
    world.CreateJoint(weld);
    MouseJointDef mouse;
    mouse.BodyA = &ground;
    mouse.BodyB = boxes[12];
    mouse.Target = boxes[12]->GetPosition();
    mouse.MaxForce = 100;
    auto& hand = static_cast<MouseJoint&>(*world.CreateJoint(mouse));

    for (int i = 0; i < 3000; ++i)
    {
        const FP turn = i % 360;
        // X goes round once while Y goes up and down twice, so the hand draws a figure eight lying
        // on its side around (0, 5), dragging box 12 and, through the weld, box 13.
        hand.SetTarget({10 * FPMath::Cos(turn), 5 + 3 * FPMath::Sin(2 * turn)});
        world.Step(FP::One / 30, 4, 3);
        AddTo(digest, world);
    }
}

Digest RunAll(int kitchenSteps)
{
    Digest digest;
    RunMachines(digest);
    RunRain(digest);
    RunPushing(digest);
    RunKitchen(digest, kitchenSteps);
    return digest;
}

} // namespace

// Two short runs are compared within one process before the long one is printed. If they differ, a
// message takes the place of the digest.
int main()
{
    // A second battle must not know of the first.
    if (RunAll(5000) == RunAll(5000))
        RunAll(100000).Print();
    else
        std::puts("the second battle differs");
}

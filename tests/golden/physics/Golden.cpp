// Runs bodies of all kinds for a long time and prints one digest of where they went.

#include "golden/Digest.h"
#include "physics/ChainShape.h"
#include "physics/WeldJoint.h"
#include "support/PhysicsKitchen.h"

using namespace brigade;
using namespace brigade::physics;

namespace
{

void AddTo(Digest& digest, const World& world)
{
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
    fixtureDef.Filter.GroupIndex = 1;
    ground.CreateFixture(fixtureDef);

    uint32_t random = 1;
    const auto number = [&random](int below)
    {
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
        if (i % 100 == 0 && world.BodyCount() > 50)
            for (int skip = number(40); Body & body : world.Bodies())
                if (skip-- == 0)
                {
                    world.DestroyBody(body);
                    break;
                }
        world.Step(FP::One / 30, 4, 3);
        AddTo(digest, world);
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
            weld.Initialize(*chef.Body(), *stations[i / 100 % 3]->Body(), chef.Body()->GetPosition());
            joint = manager.CreateJoint(weld);
        }
        const FP heading = i * 7 / 100 * 50;
        chef.Body()->SetLinearVelocity(3 * FPVector2(FPMath::Cos(heading), FPMath::Sin(heading)));
        manager.AppendDragDirection(stations[0]->GUID(), {0, 0, i % 400 < 200 ? 1 : -1});
        battle.Step();
        if (i % 100 == 70)
            manager.DestroyJoint(*joint);
        AddTo(digest, *manager.WorldSpace());
    }
}

Digest RunAll(int kitchenSteps)
{
    Digest digest;
    RunRain(digest);
    RunPushing(digest);
    RunKitchen(digest, kitchenSteps);
    return digest;
}

} // namespace

int main()
{
    // A second battle must not know of the first.
    if (RunAll(5000) == RunAll(5000))
        RunAll(100000).Print();
    else
        std::puts("the second battle differs");
}

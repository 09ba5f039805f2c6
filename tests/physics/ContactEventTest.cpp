/*
 * Checks which contact and position events a world tells, in what order, and how filters and
 * sensors change them. The PhysicsWorld helper records events as text holding body GUIDs, which
 * count from 1 in order of creation. TakeEvents hands over the record and empties it, so a test
 * drains it before the step it wants to look at. OnEvent runs while an event is being told, which
 * lets a test act from within a step.
 */
#include "physics/PhysicsWorld.h"
#include "physics/common/PhysicsConfig.h"
#include "physics/dynamics/DefaultContactFilter.h"

#include <gmock/gmock.h>

using namespace brigade;
using namespace brigade::physics;
using testing::ElementsAre;
using testing::IsEmpty;

namespace
{

struct ContactEvents : testing::Test
{
    // A new world for each test, so the GUIDs in the expected texts start again at 1.
    PhysicsWorld World;
};

} // namespace

TEST_F(ContactEvents, FollowTheTouch)
{
    Body& chef = World.AddCircle(1, {0, 0});
    Body& wall = World.AddBox(1, 1, {2, 0}, BodyType::StaticBody);
    World.Step();
    // The polygon comes first, whichever was created first.
    EXPECT_THAT(World.TakeEvents(), ElementsAre("begin 2 1"));
    World.Step(2);
    EXPECT_THAT(World.TakeEvents(), ElementsAre("stay 2 1", "stay 2 1"));
    // A gap of 0.2 ends the touch while the fattened boxes still overlap.
    chef.SetTransform({-FP::EN1 * 2, 0}, 0);
    World.Step();
    EXPECT_THAT(World.TakeEvents(), ElementsAre("end 2 1"));

    // Far apart, the contact is destroyed, and tells its end while the world is locked.
    chef.SetTransform({0, 0}, 0);
    World.Step();
    bool wasLocked = false;
    // The flag is overwritten by each event, so it holds for the last one. That is enough here, as
    // the step tells a single event.
    World.OnEvent = [&](const std::string& event) { wasLocked = event == "end 2 1" && World.World.IsLocked(); };
    chef.SetTransform({-5, 0}, 0);
    World.TakeEvents();
    World.Step();
    EXPECT_THAT(World.TakeEvents(), ElementsAre("end 2 1"));
    EXPECT_TRUE(wasLocked);
    EXPECT_EQ(wall.ContactEdges().Count(), 0);
}

TEST_F(ContactEvents, PositionsAreToldAfterTheStepThatSolvedThem)
{
    Body& chef = World.AddCircle(1, {0, 0});
    Body& wall = World.AddBox(1, 1, {2, 0}, BodyType::StaticBody);
    Body& far = World.AddBox(1, 1, {10, 0}, BodyType::StaticBody);
    for (Body* body : {&chef, &wall, &far})
        body->PositionUpdated = &World;

    far.SetTransform({11, 0}, 0);
    EXPECT_THAT(World.Events, IsEmpty()) << "a new world waits for its first step";
    World.Step();
    // The move made before the first step is told at its start, ahead of the contact. The two
    // touching bodies follow once they are solved. From then on, SetTransform outside a step tells
    // at once.
    EXPECT_THAT(World.TakeEvents(), ElementsAre("position 3", "begin 2 1", "position 1", "position 2"));
    far.SetTransform({12, 0}, 0);
    EXPECT_THAT(World.TakeEvents(), ElementsAre("position 3"));

    // A listener may move a body: it is told in the same pass.
    World.OnEvent = [&](const std::string& event)
    {
        if (event == "stay 2 1")
            far.SetTransform({13, 0}, 0);
    };
    World.Step();
    EXPECT_THAT(World.TakeEvents(), ElementsAre("stay 2 1", "position 1", "position 2", "position 3"));
}

TEST_F(ContactEvents, SensorsAreAskedForEachGuid)
{
    Body& chef = World.AddCircle(1, {0, 0});
    Body& other = World.AddCircle(1, {1, 0});
    Fixture& fixture = *chef.Fixtures().First();

    // Makes the fixture a sensor towards this one body and leaves it solid for others.
    fixture.SetSpecialSensor(other.GUID, true);
    chef.SetAwake(false);
    other.SetAwake(false);
    World.Step();
    EXPECT_FALSE(chef.IsAwake() || other.IsAwake()) << "the new contact wakes nobody";
    other.SetAwake(true);
    World.Step(2);
    EXPECT_THAT(World.TakeEvents(), ElementsAre("begin 1 2", "stay 1 2"));
    // The circles overlap by 1, yet nothing pushes them apart, and the sensor contact has no
    // normal.
    EXPECT_EQ(other.GetPosition(), FPVector2(1, 0));
    EXPECT_EQ(World.World.Contacts().First()->GetWorldManifold().Normal, FPVector2::Zero);

    // A sensor for all may be solid for one.
    fixture.SetSensor(true);
    // The entry for a GUID outranks the general setting, so the overlap is now solved and pushes
    // the other body beyond x = 1.
    fixture.SetSpecialSensor(other.GUID, false);
    World.Step(10);
    EXPECT_GT(other.GetPosition().X, 1);
}

TEST_F(ContactEvents, ListenerMayDestroyWhatItHearsOf)
{
    World.AddCircle(1, {0, 0});
    Body& other = World.AddCircle(1, {1, 0});
    other.PositionUpdated = &World;
    World.Step();
    World.TakeEvents();

    // The end is told on the way out, when it is too late to ask for the same again. The position comes no more.
    std::vector<bool> answers;
    // The calls nest: "stay" destroys the body, which ends the contact and tells "end" before the
    // outer call returns. The inner call finds the body already on its way out and gets false. Its
    // answer is stored first, the outer true second.
    World.OnEvent = [&](const std::string&) { answers.push_back(World.World.DestroyBody(other)); };
    World.Step();
    EXPECT_THAT(World.Events, ElementsAre("stay 1 2", "end 1 2"));
    EXPECT_THAT(answers, ElementsAre(false, true));
    EXPECT_EQ(World.World.BodyCount(), 1);
    EXPECT_EQ(World.World.ContactCount(), 0);
}

TEST_F(ContactEvents, FilterAsksGroupsThenGameThenLayers)
{
    struct Case
    {
        int16_t groupA, groupB;
        uint32_t layerA, layerB;
        bool isRefused, collides;
    };
    const uint32_t chef = 4, wall = 1, ground = 32, station = 1024, dropped = 2048;
    // Equal groups other than 0 decide alone: 3 and 3 collide despite the callback's refusal and
    // the layers, -3 and -3 do not collide. Groups of 0 or unequal ones, such as 3 and 4, leave it
    // to the callback, where true refuses, and then to the layers. A layer of 0 collides with
    // nothing here.
    for (const Case& c : {Case{0, 0, chef, wall, false, true}, Case{0, 0, chef, wall, true, false},
                          Case{0, 0, wall, wall, false, false}, Case{0, 0, chef, dropped, false, false},
                          Case{0, 0, chef, ground, false, true}, Case{0, 0, ground, station, false, true},
                          Case{0, 0, ground, wall, false, false}, Case{0, 0, chef, 0, false, false},
                          Case{3, 3, wall, dropped, true, true}, Case{-3, -3, chef, wall, false, false},
                          Case{3, 4, chef, wall, false, true}})
    {
        DefaultContactFilter filter;
        filter.SetFilterCallback([&](Fixture&, Fixture&) { return c.isRefused; });
        // The world is not stepped; the filter is asked directly, so the bodies left from earlier
        // cases do not matter.
        Fixture& a = *World.AddCircle(1, {0, 0}).Fixtures().First();
        Fixture& b = *World.AddCircle(1, {0, 0}).Fixtures().First();
        a.SetFilter({c.groupA, c.layerA});
        b.SetFilter({c.groupB, c.layerB});
        EXPECT_EQ(filter.ShouldCollide(a, b), c.collides)
            << c.groupA << " " << c.groupB << " " << c.layerA << " " << c.layerB;
    }
}

TEST_F(ContactEvents, NewFilterEndsOrAllowsAContact)
{
    Body& a = World.AddCircle(1, {0, 0});
    World.AddCircle(1, {1, 0}).GetWorld();
    World.Step();
    // The new filter takes effect in the next step, which ends the standing contact.
    a.Fixtures().First()->SetFilter({0, 2048});
    World.TakeEvents();
    World.Step();
    EXPECT_THAT(World.TakeEvents(), ElementsAre("end 1 2"));
    a.Fixtures().First()->SetFilter({0, 4});
    a.SetTransform({0, 0}, 0);
    World.Step(2);
    EXPECT_THAT(World.TakeEvents(), testing::Contains("begin 1 2"));
}

TEST(PhysicsLayerConfig, KeepsTheUpperTriangle)
{
    struct Case
    {
        uint32_t a, b;
        size_t cell;
    };
    // The cells fit row * 32 - row * (row - 1) / 2 + column, counting layers by their bit. Layers
    // 4 and 2 are bits 2 and 1; the smaller value gives the row, so 32 + 2 = 34. As an int32_t,
    // bit 31 is negative and thus the smaller value: paired with layer 1 it is row 31, column 0,
    // which gives 992 - 465 = 527.
    for (const Case& c : {Case{1, 2, 1}, Case{4, 2, 34}, Case{1U << 31, 1U << 31, 558}, Case{1U << 31, 1, 527}})
    {
        PhysicsLayerConfig config;
        config.LayerCollisionMatrix[c.cell] = true;
        EXPECT_TRUE(config.CollisionEnabled(static_cast<int32_t>(c.a), static_cast<int32_t>(c.b))) << c.cell;
    }
}

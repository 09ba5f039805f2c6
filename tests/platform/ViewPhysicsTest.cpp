/*
 * Moves an upright capsule through small scenes of boxes and other capsules, casts rays at them,
 * and checks the contact messages that both sides get. Helpers create the colliders with known
 * sizes, so that each expected position can be worked out by hand. Movement happens at once in
 * Move, whereas contacts are reported by the fixed update that follows. A logging component turns
 * those messages into lines of text whose order is compared.
 */
#include "platform/collision/ViewPhysics.h"
#include "platform/collision/BoxCollider.h"
#include "platform/collision/CharacterController.h"
#include "platform/scene/Plane.h"
#include "platform/scene/Transform.h"
#include "support/Scene.h"

#include <gmock/gmock.h>

#include <string>
#include <vector>

namespace brigade
{
namespace
{

using testing::ElementsAre;

// Added to an object beside its collider, it notes each contact with the name of the other object.
class ContactLog : public Component, public ContactHandler
{
public:
    void OnTriggerEnter(Component& other) override { Add("enter", other); }
    void OnTriggerStay(Component& other) override { Add("inside", other); }
    void OnTriggerExit(Component& other) override { Add("leave", other); }
    void OnCollisionStay(const Collision& collision) override { Add("lean on", *collision.collider); }
    void OnCollisionExit(const Collision& collision) override { Add("let go of", *collision.collider); }
    void OnCollisionEnter(const Collision& collision) override
    {
        Add("hit", *collision.collider);
        normal = collision.normal;
    }

    std::vector<std::string> lines;
    // Set when a collision begins and left unchanged by staying or ending contacts.
    Vector3 normal;

private:
    void Add(const std::string& verb, Component& other) { lines.push_back(verb + " " + other.Object().Name()); }
};

class ViewPhysicsTest : public SceneTest
{
protected:
    static BoxCollider& Box(Vector3 position, Vector3 size = {1, 2, 1}, Vector3 degrees = {}, const char* name = "box")
    {
        auto& box = SceneObject::Create(name).AddComponent<BoxCollider>();
        box.size = size;
        box.GetTransform().SetPosition(position);
        box.GetTransform().SetEulerAngles(degrees);
        return box;
    }

    static CharacterController& Chef(Vector3 position = {})
    {
        auto& chef = SceneObject::Create("chef").AddComponent<CharacterController>();
        // Half the height, so the capsule stands with its lowest point at the object's position.
        chef.center = {0, 0.7f, 0};
        chef.radius = 0.4f;
        chef.height = 1.4f;
        chef.skinWidth = 0.0001f;
        chef.GetTransform().SetPosition(position);
        return chef;
    }
};

TEST_F(ViewPhysicsTest, ACapsuleSlidesAlongWhatItMeets)
{
    // Ends follow from the faces met less the radius of 0.4: the thin wall's face is at 1.99, so
    // the capsule stops at 1.59. The kerb's top is at 0.16, 0.24 below the centre of the lower
    // sphere, which leaves 0.32 sideways, and 1.5 - 0.32 = 1.18. Two capsules keep 0.8 apart.
    const struct
    {
        const char* what;
        void (*arrange)();
        Vector3 motion;
        Vector3 end;
    } cases[] = {
        {"nothing", [] {}, {1, 2, 3}, {1, 2, 3}},
        {"a thin wall, at speed",
         [] {
             Box({2, 0, 0}, {0.02f, 2, 4});
         },
         {20, 0, 0},
         {1.59f, 0, 0}},
        {"a row of counters",
         []
         {
             // The boxes touch side by side. Sliding along them must not catch on the seams.
             for (float x = 4; x >= 0; --x)
                 Box({x, 0, 1});
         },
         {3, 0, 3},
         {3, 0, 0.1f}},
        {"an inner corner",
         []
         {
             Box({1, 0, 0}, {1, 2, 4});
             Box({0, 0, 2}, {4, 2, 1});
         },
         {3, 0, 3},
         {0.1f, 0, 1.1f}},
        {"a turned wall",
         [] {
             Box({1, 0, 0}, {9, 2, 1}, {0, 90, 0});
         },
         {1, 0, 1},
         {0.1f, 0, 1}},
        {"a wall on its side",
         [] {
             Box({1, 0, 0}, {4, 1, 4}, {0, 0, 90});
         },
         {1, 0, 1},
         {0.1f, 0, 1}},
        {"a kerb, which it does not climb",
         [] {
             Box({2, 0, 0}, {1, 0.32f, 4});
         },
         {3, 0, 0},
         {1.18f, 0, 0}},
        {"the floor under its feet",
         [] {
             Box({0, -0.5f, 0}, {9, 1, 9});
         },
         {2, 0, 0},
         {2, 0, 0}},
        {"another capsule",
         [] {
             Chef({2, 0, 0});
         },
         {3, 0, 0},
         {1.2f, 0, 0}},
        {"a capsule that it overlaps",
         [] {
             // The centres are 0.5 apart, less than the 0.8 of both radii. Moving deeper is
             // refused, but the next case shows that moving out is allowed.
             Chef({0.5f, 0, 0});
         },
         {1, 0, 0},
         {0, 0, 0}},
        {"the same, moving away",
         [] {
             Chef({0.5f, 0, 0});
         },
         {-0.01f, 0, 0},
         {-0.01f, 0, 0}},
        {"a trigger",
         [] {
             Box({1, 0, 0}).isTrigger = true;
         },
         {2, 0, 0},
         {2, 0, 0}},
        {"a box that is off",
         [] {
             Box({1, 0, 0}).SetEnabled(false);
         },
         {2, 0, 0},
         {2, 0, 0}},
        {"a destroyed box",
         [] {
             // The collider has to be ignored at once, before any end of frame has run.
             Box({1, 0, 0}).Object().Destroy();
         },
         {2, 0, 0},
         {2, 0, 0}},
    };
    for (const auto& [what, arrange, motion, end] : cases)
    {
        // Each case builds its own scene, so what the previous one left would be in the way.
        SceneManager::Clear();
        arrange();
        CharacterController& chef = Chef();
        chef.Move(motion);
        const Vector3 at = chef.GetTransform().Position();
        // The tolerance is wider than the skin of 0.0001 that the capsule keeps.
        EXPECT_LT(Length(at - end), 0.002f) << what << ": " << at.x << ' ' << at.y << ' ' << at.z;
    }
}

TEST_F(ViewPhysicsTest, ACapsuleDoesNotSqueezeThroughANarrowGap)
{
    // The inner faces lie at 0.35 and -0.35, a gap of 0.7 for a capsule 0.8 wide. Resting against
    // both edges at x = 1.5, it is about 0.19 short of them, near 1.3. The sixty steps would carry
    // it to 9 if it slipped through.
    Box({2, 0, 0.85f});
    Box({2, 0, -0.85f});
    CharacterController& chef = Chef({0, 0, 0.1f});
    for (int i = 0; i < 60; ++i)
        chef.Move({0.15f, 0, 0});
    EXPECT_NEAR(chef.GetTransform().Position().x, 1.3f, 0.1f);
}

TEST_F(ViewPhysicsTest, ARayFindsTheNearestColliderOfItsLayers)
{
    BoxCollider& far = Box({0, 0, 9});
    // The negative scale still gives a box four deep, so its front is at 9 - 2 = 7.
    far.GetTransform().SetLocalScale({1, 1, -4});
    far.Object().SetLayer(Layers::NameToLayer("UI"));
    // Turned by 45 degrees, the cube points an edge at the ray, half a diagonal or 0.7071 before
    // its centre: 4 - 0.7071 = 3.2929.
    BoxCollider& near = Box({0, 0, 4}, {1, 1, 1}, {0, 45, 0});
    Box({0, 0, 2}).Object().SetLayer(Layers::Untouchable);
    Box({0, 0, 0}); // around the origin
    Box({0, 0, -3});

    const Ray ray;
    // Passes over the box that the ray starts in, the one behind it and the one on the untouchable
    // layer.
    EXPECT_EQ(ViewPhysics::Raycast(ray).value().collider.Get(), &near);
    EXPECT_NEAR(ViewPhysics::Raycast(ray).value().point.z, 3.2929f, 1e-3);
    EXPECT_FALSE(ViewPhysics::Raycast(ray, 3));
    // Just beside the turned cube, whose edge reaches to 0.7071.
    EXPECT_FALSE(ViewPhysics::Raycast({{0.8f, 0, 0}, {0, 0, 1}}));
    EXPECT_NEAR(ViewPhysics::Raycast(ray, 99, Layers::MaskOf(Layers::NameToLayer("UI"))).value().distance, 7, 1e-3);

    Chef({5, 0, 5});
    // The ray runs 0.24 beside the axis, so it meets the round side 0.32 before the centre, at
    // 4.68. The last ray is 0.35 off on both axes, about 0.495 from the axis: inside the square
    // around the capsule but outside its circle.
    EXPECT_NEAR(ViewPhysics::Raycast({{5.24f, 0.7f, 0}, {0, 0, 1}}).value().distance, 4.68f, 1e-3);
    EXPECT_FALSE(ViewPhysics::Raycast({{5.35f, 9, 5.35f}, {0, -1, 0}}));
}

TEST(Plane, IsMetOnlyAhead)
{
    // The normal comes first, then a point, so this is the level y = 1. The normal has length 2,
    // yet the distance from 4 is the true 3.
    const Plane floor{{0, 2, 0}, {7, 1, 7}};
    EXPECT_EQ(floor.Raycast({{0, 4, 0}, {0, -1, 0}}), 3);
    EXPECT_FALSE(floor.Raycast({{0, 4, 0}, {0, 1, 0}}));
    EXPECT_FALSE(floor.Raycast({{0, 0, 0}, {1, 0, 0}}));
}

TEST_F(ViewPhysicsTest, BothSidesHearOfTouches)
{
    Box({1, 0, 0}, {1, 2, 1}, {}, "mat").isTrigger = true;
    // This is the log on the wall's object, not its collider.
    auto& wall = Box({3, 0, 0}, {1, 2, 1}, {}, "wall").Object().AddComponent<ContactLog>();
    CharacterController& chef = Chef();
    auto& log = chef.Object().AddComponent<ContactLog>();
    SceneManager::Update();

    // The second step enters the mat and the fourth is stopped by the wall at x = 2.1. Steps of 0
    // keep the contact, -0.1 breaks it and 0.2 meets the wall again. Turning the capsule off then
    // ends that contact as well.
    for (const float step : {0.0f, 1.0f, 0.0f, 5.0f, 0.0f, -0.1f, 0.2f})
    {
        chef.Move({step, 0, 0});
        SceneManager::FixedUpdate();
    }
    chef.SetEnabled(false);
    EXPECT_THAT(log.lines, ElementsAre("enter mat", "inside mat", "leave mat", "hit wall", "lean on wall",
                                       "let go of wall", "hit wall", "let go of wall"));
    EXPECT_THAT(wall.lines, ElementsAre("hit chef", "lean on chef", "let go of chef", "hit chef", "let go of chef"));
    // Each side gets the normal that points towards itself, so the two are opposite.
    EXPECT_NEAR(log.normal.x, -1, 1e-4);
    EXPECT_NEAR(wall.normal.x, 1, 1e-4);

    // Two capsules tell each other once; one that is destroyed is forgotten.
    wall.Object().Destroy();
    log.lines.clear();
    chef.SetEnabled(true);
    // The first capsule stands at 2.1, so the two overlap at a distance of 0.6, and it no longer
    // reaches the mat. The new object is also named chef, which is the name in the log.
    CharacterController& other = Chef({1.5f, 0, 0});
    SceneManager::Update();
    SceneManager::FixedUpdate();
    other.Object().Destroy();
    SceneManager::EndFrame();
    SceneManager::FixedUpdate();
    // No parting is reported for the destroyed capsule, in contrast to one that is turned off.
    EXPECT_THAT(log.lines, ElementsAre("hit chef"));
}

} // namespace
} // namespace brigade

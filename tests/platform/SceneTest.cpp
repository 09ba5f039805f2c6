/*
 * Checks the life of scene objects and components, their places in the world, and the vector and
 * rotation functions below them. Diary components write their callbacks into one static list,
 * which the tests take and compare after changes and frames. Destroy ends an object for its
 * handles at once, while its last callbacks and the release of its memory wait for the end of the
 * frame. Several tests interfere from inside callbacks, where that delay matters most.
 */
#include "support/Scene.h"
#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"
#include "support/CapturedLog.h"

#include <gmock/gmock.h>
#include <stdexcept>
#include <string>
#include <vector>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::IsEmpty;

/// Writes down each moment of its life.
class Diary : public Component
{
public:
    // Shared by all diaries, so that it shows the order between objects. It outlives a test, which
    // is why the fixture empties it.
    static inline std::vector<std::string> entries;

    static std::vector<std::string> Take() { return std::exchange(entries, {}); }

protected:
    void Awake() override { Write("awake"); }
    void Start() override { Write("start"); }
    void OnEnable() override { Write("enable"); }
    void OnDisable() override { Write("disable"); }
    void Update() override { Write("update"); }
    void LateUpdate() override { Write("late"); }
    void OnDestroy() override { Write("destroy"); }

private:
    void Write(const char* what) { entries.push_back(Object().Name() + " " + what); }
};

class SceneObjects : public SceneTest
{
protected:
    SceneObjects() { Diary::Take(); }
};

TEST_F(SceneObjects, LiveThroughTheirMomentsInOrderOfCreation)
{
    SceneObject& a = SceneObject::Create("a");
    SceneObject& b = SceneObject::Create("b", &a.GetTransform());
    b.AddComponent<Diary>();
    Diary& diary = a.AddComponent<Diary>();
    // The child got its component first and so comes first: the order is that of the components,
    // not of the hierarchy. Awake and enable already happen inside AddComponent.
    EXPECT_THAT(Diary::Take(), ElementsAre("b awake", "b enable", "a awake", "a enable"));
    Run();
    EXPECT_THAT(Diary::Take(), ElementsAre("b start", "a start", "b update", "a update", "b late", "a late"));

    a.SetActive(false);
    EXPECT_FALSE(b.ActiveInHierarchy());
    EXPECT_TRUE(b.ActiveSelf());
    Run();
    // Here the parent comes first, as switching off goes down the tree. The frame that follows
    // adds nothing.
    EXPECT_THAT(Diary::Take(), ElementsAre("a disable", "b disable"));

    diary.SetEnabled(false);
    a.SetActive(true);
    Run();
    // Start does not come again after a pause. The parent's diary was disabled while its object
    // was inactive, so it stays silent throughout.
    EXPECT_THAT(Diary::Take(), ElementsAre("b enable", "b update", "b late"));
}

TEST_F(SceneObjects, AreDeadToTheirHandlesAtOnceAndFreedAtTheEndOfTheFrame)
{
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& child = SceneObject::Create("child", &parent.GetTransform());
    const Handle<Component> diary = child.AddComponent<Diary>();
    const Handle<SceneObject> handle = child;
    Run();
    Diary::Take();

    parent.Destroy();
    EXPECT_FALSE(handle);
    EXPECT_FALSE(diary);
    EXPECT_EQ(diary, nullptr);
    EXPECT_EQ(child.Name(), "child") << "the memory stays until the end of the frame";
    EXPECT_THAT(Diary::Take(), IsEmpty());
    EXPECT_EQ(SceneManager::FindComponent<Diary>(), nullptr);
    Run();
    EXPECT_THAT(Diary::Take(), ElementsAre("child disable", "child destroy"));

    SceneObject& other = SceneObject::Create("other");
    other.AddComponent<Diary>();
    // Unlike Destroy, this makes the last callbacks before it returns, and the next frame must not
    // repeat them.
    other.DestroyImmediate();
    EXPECT_THAT(Diary::Take(), ElementsAre("other awake", "other enable", "other disable", "other destroy"));
    Run();
    EXPECT_THAT(Diary::Take(), IsEmpty());
}

TEST_F(SceneObjects, LoseASingleComponent)
{
    SceneObject& object = SceneObject::Create("pan");
    Diary& first = object.AddComponent<Diary>();
    Diary& second = object.AddComponent<Diary>();
    EXPECT_EQ(object.GetComponent<Diary>(), &first);
    first.Destroy();
    EXPECT_EQ(object.GetComponent<Diary>(), &second);
    Run();
    EXPECT_EQ(second.GetComponent<Diary>(), &second);
    EXPECT_THAT(object.GetComponentsInChildren<Diary>(), ElementsAre(&second));
}

/// Does something awkward in the middle of a frame.
class Troublemaker : public Component
{
public:
    // Has to be set before the first update, since calling an empty std::function throws.
    std::function<void(Troublemaker&)> trouble;

protected:
    void Update() override { trouble(*this); }
};

TEST_F(SceneObjects, SurviveWhatCallbacksDoToThem)
{
    CapturedLog log;
    auto& thrower = SceneObject::Create("thrower").AddComponent<Troublemaker>();
    thrower.trouble = [](auto&) { throw std::runtime_error("burnt"); };
    auto& killer = SceneObject::Create("killer").AddComponent<Troublemaker>();
    SceneObject& victim = SceneObject::Create("victim");
    victim.AddComponent<Diary>();
    // This function lives inside the component whose object it destroys. It can go on to create
    // the newcomer only because the memory stays until the end of the frame.
    killer.trouble = [&](Troublemaker& self)
    {
        victim.Destroy();
        self.Object().Destroy();
        SceneObject::Create("newcomer", &victim.GetTransform()).AddComponent<Diary>();
    };

    Run();
    EXPECT_TRUE(log.Has(LogLevel::Error, "runtime_error: A component of thrower failed: burnt"));
    // The victim's update would come after the killer's, and by then it is dead. The newcomer
    // wakes at once but starts in the next frame, and it does not die with the parent it was
    // given.
    EXPECT_THAT(Diary::Take(), ElementsAre("victim awake", "victim enable", "victim start", "newcomer awake",
                                           "newcomer enable", "victim disable", "victim destroy"));
    Run();
    EXPECT_THAT(Diary::Take(), ElementsAre("newcomer start", "newcomer update", "newcomer late"));
    EXPECT_EQ(SceneManager::Find("victim"), nullptr);
    EXPECT_NE(SceneManager::Find("newcomer"), nullptr);
}

/// Takes others along when it ends.
class Farewell : public Component
{
public:
    Handle<SceneObject> object;
    Handle<Component> component;

protected:
    // Runs while the dead are being cleared away at the end of a frame, so that work has to take
    // in what is added to it meanwhile. Both handles are used unchecked and must be alive.
    void OnDestroy() override
    {
        object->Destroy();
        component->Destroy();
    }
};

TEST_F(SceneObjects, MayEndOthersInTheirLastCallbacks)
{
    SceneObject& going = SceneObject::Create("going");
    SceneObject& staying = SceneObject::Create("staying");
    auto& farewell = SceneObject::Create("farewell").AddComponent<Farewell>();
    going.AddComponent<Diary>();
    farewell.object = going;
    farewell.component = staying.AddComponent<Diary>();
    Run();
    Diary::Take();

    farewell.Object().Destroy();
    Run();
    // The others still get their update, because the farewell's last callback comes after it. All
    // of it ends within the same frame.
    EXPECT_THAT(Diary::Take(),
                testing::UnorderedElementsAre("going update", "going late", "staying update", "staying late",
                                              "going disable", "going destroy", "staying disable", "staying destroy"));
    EXPECT_TRUE(staying.IsAlive());
    EXPECT_EQ(staying.GetComponent<Diary>(), nullptr);
    EXPECT_EQ(SceneManager::ObjectCount(), 1u);
}

void ExpectNear(Vector3 actual, Vector3 expected)
{
    EXPECT_LT(Length(actual - expected), 1e-3f) << actual.x << ", " << actual.y << ", " << actual.z;
}

TEST_F(SceneObjects, PlaceEachOtherInTheWorld)
{
    Transform& parent = SceneObject::Create("parent").GetTransform();
    parent.SetPosition({10, 0, 0});
    parent.SetEulerAngles({0, 90, 0});
    parent.SetLocalScale({2, 2, 2});
    Transform& child = SceneObject::Create("child", &parent).GetTransform();
    child.SetLocalPosition({0, 0, 1});
    // The parent's turn of 90 degrees points z along x, and its scale doubles the distance: 10 + 2
    // * 1 = 12.
    ExpectNear(child.Position(), {12, 0, 0});
    ExpectNear(child.Forward(), {1, 0, 0});
    ExpectNear(child.InverseTransformPoint({12, 4, 0}), {0, 2, 0});

    // By default the place in the world is kept and the local values change. With false it is the
    // other way round: the local x of 12 is doubled and turned towards negative z, which gives
    // -24.
    child.SetParent(nullptr);
    ExpectNear(child.LocalPosition(), {12, 0, 0});
    ExpectNear(child.LocalScale(), {2, 2, 2});
    child.SetParent(&parent, false);
    ExpectNear(child.Position(), {10, 0, -24});

    parent.SetParent(&child);
    EXPECT_EQ(parent.Parent(), nullptr) << "no object hangs below itself";

    Transform& hand = SceneObject::Create("hand", &child).GetTransform();
    // A slash goes down one level. A bare name is looked for among the direct children only, so
    // "hand" alone is not found.
    EXPECT_EQ(parent.Find("child/hand"), &hand);
    EXPECT_EQ(parent.Find("hand"), nullptr);
    EXPECT_EQ(parent.GetChild(0), &child);
    EXPECT_EQ(parent.GetChild(1), nullptr);
}

TEST(VectorMath, TurnsAgreeWithTheirAngles)
{
    // Looking straight up or down, at 90 or 270 degrees about x, y and z turn about the same axis.
    // Only then could other angles mean the same turn, so those cases have z = 0 and expect it
    // back.
    for (const Vector3 degrees :
         {Vector3{0, 0, 0}, {10, 20, 30}, {350, 355, 5}, {90, 40, 0}, {270, 200, 0}, {45, 180, 270}})
        ExpectNear(ToEuler(FromEuler(degrees)), degrees);

    // The last two directions are parallel to the up axis, where a plain cross product with it
    // would be zero.
    for (const Vector3 forward : {Vector3{0, 0, 1}, {0, 0, -1}, {1, 0, 0}, {-3, 2, 1}, {0, 1, 0}, {0, -1, 0}})
        ExpectNear(LookRotation(forward) * Vector3{0, 0, 1}, Normalized(forward));
    ExpectNear(LookRotation({1, 0, 1}) * Vector3{0, 1, 0}, {0, 1, 0});

    // Goes the short way across 0, to 10 degrees. The mean of the plain numbers would be 190.
    const Quaternion half = Lerp(FromEuler({0, 350, 0}), FromEuler({0, 30, 0}), 0.5f);
    ExpectNear(ToEuler(half), {0, 10, 0});
}

TEST_F(SceneObjects, AChildTakenOffItsDestroyedParentStillGetsItsFinalCallbacks)
{
    SceneObject& parent = SceneObject::Create("parent");
    SceneObject& child = SceneObject::Create("child", &parent.GetTransform());
    child.AddComponent<Diary>();
    Diary::Take();

    parent.Destroy();
    // The child's end was settled when its parent was destroyed, so leaving now must not save it
    // or cost it its callbacks.
    child.GetTransform().SetParent(nullptr);
    Run();
    EXPECT_THAT(Diary::Take(), ElementsAre("child disable", "child destroy"));
}

/// Leaves its parent when it is disabled, as a list item that returns to its pool does.
class Leaver : public Diary
{
    void OnDisable() override
    {
        Diary::OnDisable();
        // Comes before leaving the parent: without one, only the object's own state counts, and an
        // object still active would be enabled again.
        Object().SetActive(false);
        GetTransform().SetParent(nullptr);
    }
};

TEST_F(SceneObjects, ChildrenThatLeaveInOnDisableDoNotHideTheirSiblings)
{
    const auto panelOfThree = []() -> SceneObject&
    {
        SceneObject& panel = SceneObject::Create("panel");
        for (const char* name : {"a", "b", "c"})
            SceneObject::Create(name, &panel.GetTransform()).AddComponent<Leaver>();
        Diary::Take();
        return panel;
    };

    // Each child takes itself out of the list while the panel goes through it. Stepping on by
    // index in the live list would pass over b.
    panelOfThree().SetActive(false);
    Run();
    EXPECT_THAT(Diary::Take(), ElementsAre("a disable", "b disable", "c disable"));

    // The children are destroyed although they leave the panel on the way, each one completely
    // before the next.
    panelOfThree().DestroyImmediate();
    EXPECT_THAT(Diary::Take(),
                ElementsAre("a disable", "a destroy", "b disable", "b destroy", "c disable", "c destroy"));
}

} // namespace
} // namespace brigade

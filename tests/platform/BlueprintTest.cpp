/*
 * Checks that JSON blueprints become living object trees, and that scenes made of them replace or
 * join each other. NameTag is the probe: its Describe names the fields to be filled from JSON, and
 * its Awake notes what was already in place. The tests parse a blueprint, instantiate it and
 * inspect the result, once also by way of a copy taken from a living object. The scene test hands
 * blueprints to SceneManager by name and follows who keeps them alive.
 */
#include "platform/scene/Blueprint.h"
#include "platform/scene/ComponentTypes.h"
#include "platform/scene/Fields.h"
#include "platform/scene/RectTransform.h"
#include "platform/scene/VectorMath.h"
#include "support/CapturedLog.h"
#include "support/Scene.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;

/// Holds one value of each kind, and what it saw when it woke.
class NameTag : public Component
{
public:
    struct Line
    {
        std::string text;
        Handle<NameTag> next;

        void Describe(Fields& fields)
        {
            fields("text", text);
            fields("next", next);
        }
    };

    int size = 12;
    float weight = 1;
    bool isBold = false;
    Color color;
    Handle<SceneObject> target;
    std::vector<Line> lines;
    std::string targetAtAwake;

protected:
    void Describe(Fields& fields) override
    {
        fields("size", size);
        fields("weight", weight);
        fields("isBold", isBold);
        fields("color", color);
        fields("target", target);
        fields("lines", lines);
    }

    // Keeps the name as it was at waking, which shows whether the handles had been filled by then.
    // Later changes to target do not alter it.
    void Awake() override { targetAtAwake = target ? target->Name() : "none"; }
};

class BlueprintTest : public SceneTest
{
protected:
    // Blueprints find component types by name, so NameTag has to be known before a test
    // instantiates one.
    BlueprintTest() { ComponentTypes::Register<NameTag>(); }
};

TEST_F(BlueprintTest, MakesTreesThatKnowEachOther)
{
    // References are written as paths from the root, and the kind of handle decides what they lead
    // to: the same Arm/Hand gives target the object and next the NameTag on it.
    const auto blueprint = Blueprint::Parse(R"({
        "name": "Sign", "layer": 5,
        "components": [
            {"type": "Transform", "position": [1, 2, 3], "rotation": [0, 90, 0]},
            {"type": "NameTag", "size": 20, "weight": 0.5, "isBold": true, "color": [1, 0, 0, 0.5], "target": "Arm/Hand",
             "lines": [{"text": "a", "next": "Arm/Hand"}, {"text": "b", "next": ""}]}],
        "children": [{"name": "Arm", "active": false, "children": [
            {"name": "Hand", "components": [{"type": "NameTag", "enabled": false}]}]}]})");
    Transform& parent = SceneObject::Create("parent").GetTransform();
    SceneObject& sign = blueprint->Instantiate(&parent);

    // Serves the original and its copy alike. A failed ASSERT leaves only this lambda, and the
    // test goes on after the call.
    const auto check = [](SceneObject& object)
    {
        Transform* const hand = object.GetTransform().Find("Arm/Hand");
        ASSERT_NE(hand, nullptr);
        EXPECT_FALSE(hand->Object().ActiveInHierarchy());
        EXPECT_FALSE(hand->GetComponent<NameTag>()->Enabled());
        EXPECT_EQ(object.Layer(), 5);
        EXPECT_EQ(object.GetTransform().LocalPosition(), (Vector3{1, 2, 3}));
        // A turn of 90 degrees about y takes forward from the z axis to the x axis, with a little
        // rounding.
        EXPECT_LT(Length(object.GetTransform().Forward() - Vector3{1, 0, 0}), 1e-5f);

        NameTag& label = *object.GetComponent<NameTag>();
        EXPECT_EQ(label.size, 20);
        EXPECT_EQ(label.weight, 0.5f);
        EXPECT_TRUE(label.isBold);
        EXPECT_EQ(label.color, (Color{1, 0, 0, 0.5f}));
        EXPECT_EQ(label.targetAtAwake, "Hand");
        ASSERT_EQ(label.lines.size(), 2u);
        EXPECT_EQ(label.lines[0].next, hand->GetComponent<NameTag>());
        EXPECT_EQ(label.lines[1].next, &label);
    };
    check(sign);

    // A copy of the living object refers to its own parts, and still to what lies outside.
    sign.GetTransform().Find("Arm/Hand")->GetComponent<NameTag>()->target = parent.Object();
    SceneObject& copy = Blueprint::Of(sign)->Instantiate();
    check(copy);
    EXPECT_EQ(copy.GetTransform().Find("Arm/Hand")->GetComponent<NameTag>()->target, &parent.Object());

    // The copy is moved away first, so that Place can be seen to put an existing transform back
    // where the blueprint has it.
    copy.GetTransform().SetLocalPosition({9, 9, 9});
    blueprint->Place(copy.GetTransform());
    EXPECT_EQ(copy.GetTransform().LocalPosition(), (Vector3{1, 2, 3}));
}

TEST_F(BlueprintTest, LeavesOutWhatItCannotRead)
{
    // One bad part does not spoil the object. An unknown component type is logged and passed over,
    // a field of the wrong kind is logged and keeps its default of 12, and a position with two
    // numbers instead of three stays at zero.
    CapturedLog log;
    const auto blueprint = Blueprint::Parse(R"({"name": "Sign", "components": [
        {"type": "Ghost"}, {"type": "NameTag", "size": "huge", "weight": 3}, {"type": "Transform", "position": [1, 2]}]})");
    SceneObject& sign = blueprint->Instantiate();
    EXPECT_TRUE(log.Has(LogLevel::Error, "Ghost"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "huge"));
    EXPECT_EQ(sign.GetComponent<NameTag>()->size, 12);
    EXPECT_EQ(sign.GetTransform().LocalPosition(), Vector3{});
    EXPECT_ANY_THROW(Blueprint::Parse("{"));

    // As deep as the JSON parser lets a damaged file make it.
    std::string deep;
    // Each round opens an object and an array, so 250 rounds nest 500 levels deep.
    for (int i = 0; i < 250; ++i)
        deep += R"({"children":[)";
    for (int i = 0; i < 250; ++i)
        deep += "]}";
    Blueprint::Parse(deep)->Instantiate();
    EXPECT_FALSE(Blueprint::Parse(deep)->HasActive("NameTag"));
}

TEST_F(BlueprintTest, FindsActiveComponentTypes)
{
    const auto blueprint = Blueprint::Parse(R"({"children": [
        {"active": false, "children": [{"components": [{"type": "NameTag"}]}]},
        {"children": [{"components": [{"type": "RectTransform"}]}]}]})");
    EXPECT_TRUE(blueprint->HasActive("RectTransform"));
    // The object with the NameTag is not switched off itself, but its parent is, and that is
    // enough to rule it out.
    EXPECT_FALSE(blueprint->HasActive("NameTag"));
}

TEST_F(BlueprintTest, AnchorsRectangles)
{
    auto& canvas = SceneObject::Create("canvas").AddComponent<RectTransform>();
    canvas.sizeDelta = {1000, 500};
    SceneObject& object = Blueprint::Parse(R"({"components": [{"type": "RectTransform", "anchorMin": [0, 1],
        "anchorMax": [1, 1], "pivot": [0.5, 1], "sizeDelta": [-100, 50], "anchoredPosition": [0, -10]}]})")
                              ->Instantiate(&canvas);
    auto& bar = static_cast<RectTransform&>(object.GetTransform());
    // The anchors span the full width of the canvas, so the bar is 1000 - 100 = 900 wide.
    // Vertically they meet at the top edge, which leaves the 50 of sizeDelta alone.
    EXPECT_EQ(bar.Size(), (Vector2{900, 50}));
    // From the centre of the canvas the top edge is at 250, and 10 below that is 240.
    EXPECT_EQ(bar.LocalPosition(), (Vector3{0, 240, 0}));
    bar.SetLocalPosition({5, 250, 1});
    // Setting the local position is turned back into an offset from the anchor, 250 - 250 = 0. The
    // bar therefore follows the top edge to 300 when the canvas grows to a height of 600.
    EXPECT_EQ(bar.anchoredPosition, (Vector2{5, 0}));
    canvas.sizeDelta = {1000, 600};
    EXPECT_EQ(bar.LocalPosition(), (Vector3{5, 300, 1}));

    // The rectangle takes the place of the plain transform, and its children stay.
    SceneObject& plain = SceneObject::Create("plain", &canvas);
    SceneObject& child = SceneObject::Create("child", &plain.GetTransform());
    // The object's transform is exchanged here, so a reference to the plain one must not be used
    // afterwards. The checks below ask for parent and child anew; the bar is child 0 of the
    // canvas, so this one is child 1.
    auto& rect = plain.AddComponent<RectTransform>();
    Run();
    EXPECT_EQ(canvas.GetChild(1), &rect);
    EXPECT_EQ(child.GetTransform().Parent(), &rect);
    EXPECT_EQ(plain.GetComponent<Transform>(), &rect);
}

TEST_F(BlueprintTest, ScenesReplaceEachOtherButForWhatIsKept)
{
    // Stove refers to Pot, which comes after it in the list, so the whole tree has to stand before
    // the first Awake runs.
    const auto kitchen = Blueprint::Parse(
        R"({"children": [{"name": "Stove", "components": [{"type": "NameTag", "target": "Pot"}]}, {"name": "Pot"}]})");
    SceneManager::AddScene("kitchen", kitchen);
    auto cellar = Blueprint::Parse(R"({"children": [{"name": "Barrel"}]})");
    SceneManager::AddScene("cellar", cellar);
    SceneObject& old = SceneObject::Create("old");
    // The kept object is a child whose root is not marked itself, and it has to survive all the
    // same.
    SceneObject& kept = SceneObject::Create("kept", &SceneObject::Create("keptRoot").GetTransform());
    kept.KeepAcrossScenes();

    const Handle<SceneObject> oldHandle = old;
    EXPECT_TRUE(SceneManager::LoadScene("kitchen"));
    // A handle turns empty when its object is gone, so it can still be asked where the plain
    // reference no longer can.
    EXPECT_FALSE(oldHandle);
    EXPECT_TRUE(kept.IsAlive());
    EXPECT_EQ(SceneManager::ActiveScene(), "kitchen");
    SceneObject* const stove = SceneManager::Find("Stove");
    ASSERT_NE(stove, nullptr);
    // The blueprint's root only holds the scene together; its children stand at the top level.
    EXPECT_EQ(stove->GetTransform().Parent(), nullptr);
    EXPECT_EQ(stove->GetComponent<NameTag>()->targetAtAwake, "Pot");

    const auto loading = SceneManager::LoadSceneAsync("cellar", LoadSceneMode::Additive);
    // SceneManager does not keep a blueprint alive by its name alone, but a load under way does.
    // Letting go of the last reference here must not stop it, and only the later LoadScene fails.
    cellar = nullptr;
    EXPECT_EQ(loading->Progress(), 0);
    Run();
    EXPECT_TRUE(loading->IsDone());
    EXPECT_NE(SceneManager::Find("Barrel"), nullptr);
    EXPECT_NE(SceneManager::Find("Stove"), nullptr);

    CapturedLog log;
    EXPECT_FALSE(SceneManager::LoadScene("cellar")) << "nobody holds it any more";
    EXPECT_EQ(SceneManager::LoadSceneAsync("attic"), nullptr);
    EXPECT_TRUE(log.Has(LogLevel::Error, "attic"));
    // A load that fails leaves the present scene standing.
    EXPECT_NE(SceneManager::Find("Stove"), nullptr);
}

} // namespace
} // namespace brigade

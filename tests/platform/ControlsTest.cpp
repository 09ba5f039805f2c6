#include "platform/input/Clipboard.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Dropdown.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/LoopScrollRect.h"
#include "platform/ui/controls/Slider.h"
#include "platform/ui/controls/Toggle.h"
#include "support/CapturedLog.h"
#include "support/ControlsPanel.h"
#include "support/UiScene.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;

/// Writes down what the pointers do on its element.
class PointerLog : public Component, public PointerHandler, public DragHandler
{
public:
    std::vector<std::string> heard;

    void OnPointerEnter(const PointerEvent&) override { heard.push_back("enter"); }
    void OnPointerExit(const PointerEvent&) override { heard.push_back("exit"); }
    void OnPointerDown(const PointerEvent&) override { heard.push_back("down"); }
    void OnPointerUp(const PointerEvent&) override { heard.push_back("up"); }
    void OnBeginDrag(const PointerEvent&) override { heard.push_back("begin"); }
    void OnDrag(const PointerEvent&) override { heard.push_back("drag"); }
    void OnEndDrag(const PointerEvent&) override { heard.push_back("end"); }
    void OnDrop(const PointerEvent&) override { heard.push_back("drop"); }
};

class ControlsTest : public UiSceneTest
{
protected:
    ControlsTest()
    {
        Show(ControlsPanel);
        Get<Button>("Button").onClick.AddListener([this] { ++clicks; });
    }

    static PointerLog& Listen(std::string_view name) { return Get(name).Object().AddComponent<PointerLog>(); }

    /// Fills the list of orders; each item is named after its index.
    static LoopScrollRect& Orders(int count)
    {
        auto& list = Get<LoopScrollRect>("Orders");
        list.onFillItem.AddListener([](SceneObject* item, int index) { item->SetName(std::to_string(index)); });
        list.SetTotalCount(count);
        return list;
    }

    /// How far the top of a cell is above that of the list's view.
    static float Above(std::string_view cell) { return RectOf(cell).max.y - RectOf("Viewport").max.y; }

    int clicks = 0;
};

TEST_F(ControlsTest, AClickBeginsAndEndsOnAButtonThatAnswers)
{
    const Vector2 on = RectOf("Button").Center();
    Input::Post({.kind = Kind::PointerDown, .position = on});
    Point(Kind::PointerUp, on);
    Click(on, 0);
    EXPECT_EQ(clicks, 2);

    Drag(on, {-500, 0});
    Drag(on - Vector2{500, 0}, {500, 0});
    for (const Kind kind : {Kind::PointerDown, Kind::PointerUp})
        Input::Post({.kind = kind, .position = on, .button = 1});
    Run();
    Get<Button>("Button").interactable = false;
    Click(on);
    EXPECT_EQ(clicks, 2);
}

TEST_F(ControlsTest, AListenerMayThrowOrDestroyItsPanel)
{
    CapturedLog log;
    Get<Button>("Button").onClick.AddListener(
        []
        {
            Get("Canvas").Object().DestroyImmediate();
            throw std::runtime_error("burnt");
        });
    const Vector2 on = RectOf("Button").Center();
    Click(on);
    Click(on);
    EXPECT_EQ(clicks, 1);
}

TEST_F(ControlsTest, OneFingerDragsWhileAnotherClicks)
{
    const PointerLog &stick = Listen("Title"), &target = Listen("Timer");
    const Vector2 start = RectOf("Title").Center();
    Point(Kind::PointerDown, start, 0);
    Point(Kind::PointerMove, start + Vector2{3, 0}, 0);
    Click(RectOf("Button").Center(), 1);
    Point(Kind::PointerMove, RectOf("Timer").Center(), 0);
    Point(Kind::PointerUp, RectOf("Timer").Center(), 0);

    EXPECT_EQ(clicks, 1);
    EXPECT_THAT(stick.heard, ElementsAre("enter", "down", "exit", "begin", "drag", "up", "end"));
    EXPECT_THAT(target.heard, ElementsAre("enter", "drop", "exit"));
}

TEST_F(ControlsTest, SwitchingInputOffLetsGoOfWhatIsHeld)
{
    const PointerLog& stick = Listen("Title");
    Point(Kind::PointerDown, RectOf("Title").Center(), 0);
    Point(Kind::PointerDown, RectOf("Button").Center(), 1);
    EventSystem::Enabled = false;
    Click("Button");
    EventSystem::Enabled = true;
    Point(Kind::PointerUp, RectOf("Button").Center(), 1);

    EXPECT_EQ(clicks, 0);
    EXPECT_THAT(stick.heard, ElementsAre("enter", "down", "up", "exit"));
}

TEST_F(ControlsTest, TogglesOfAGroupTakeTurns)
{
    Click("Toggle");
    EXPECT_TRUE(SceneManager::Find("On") && !SceneManager::Find("Off"));
    Click("Toggle");
    EXPECT_FALSE(Get<Toggle>("Toggle").IsOn());

    ShowOnCanvas(R"({"ToggleGroup": {}, "children": [
        {"name": "A", "size": 50, "Image": {}, "Toggle": {"isOn": true}},
        {"name": "B", "size": 50, "at": [60, 0], "Image": {}, "Toggle": {}}]})");
    std::string heard;
    for (const std::string name : {"A", "B"})
        Get<Toggle>(name).onValueChanged.AddListener([&heard, name](bool isOn) { heard += name + (isOn ? "+" : "-"); });
    for (const char* name : {"A", "B", "B"})
        Click(name);
    EXPECT_EQ(heard, "A-B+");
}

TEST_F(ControlsTest, ASliderFollowsThePointerOnAScaledCanvas)
{
    Resize(1920, 1080);
    Run();
    Slider& slider = Get<Slider>("Slider");
    slider.maxValue = 10;
    slider.wholeNumbers = true;
    Run();
    std::vector<float> values;
    slider.onValueChanged.AddListener([&](float value) { values.push_back(value); });

    const UiRect track = RectOf("Track");
    Click(track.At({0.72f, 0.5f}));
    EXPECT_NEAR(RectOf("Handle").Center().x, track.At({0.7f, 0}).x, 0.1);
    EXPECT_NEAR(RectOf("Fill").max.x, track.At({0.7f, 0}).x, 0.1);
    Drag(RectOf("Handle").Center(), {-1500, 200});
    slider.SetValue(99);
    EXPECT_THAT(values, ElementsAre(7, 0, 10));
}

TEST_F(ControlsTest, ADropdownOpensInFrontAndClosesOnAPressElsewhere)
{
    Dropdown& dropdown = Get<Dropdown>("Dropdown");
    std::vector<int> values;
    dropdown.onValueChanged.AddListener([&](int value) { values.push_back(value); });
    Click("Dropdown");
    Click("Item 1");
    EXPECT_THAT(values, ElementsAre(1));
    EXPECT_EQ(Get<Label>("Label").text, "简体中文");
    EXPECT_FALSE(dropdown.IsOpen());

    Click("Dropdown");
    EXPECT_EQ(Get("List").ChildCount(), 4);
    Click({10, 10});
    EXPECT_FALSE(dropdown.IsOpen());
    dropdown.SetOptions({});
    EXPECT_THAT(values, ElementsAre(1, 0));
}

TEST_F(ControlsTest, AFieldIsEditedByCharactersNotBytes)
{
    Clipboard clipboard;
    const ScopedPlug<Clipboard> plug(clipboard);
    InputField& field = Get<InputField>("Name");
    Type("unheard");
    Click("Name");
    EXPECT_TRUE(EventSystem::IsTyping());
    Type("a番茄z");
    EXPECT_FALSE(SceneManager::Find("Placeholder"));

    Press(Key::LeftArrow);
    Press(Key::Backspace);
    Press(Key::LeftArrow, true);
    Press(Key::X, false, true);
    EXPECT_EQ(clipboard.Text(), "番");
    Press(Key::Home);
    Press(Key::V, false, true);
    Press(Key::Delete);
    EXPECT_EQ(field.Text(), "番z");

    // The text begins 14 pixels in, and its first character is 20 wide.
    Click(RectOf("Name").At({0, 0.5f}) + Vector2{32, 0});
    Type("!");
    std::vector<std::string> ended;
    field.onEndEdit.AddListener([&](const std::string& text) { ended.push_back(text); });
    Press(Key::Return);
    Type("unheard");
    EXPECT_THAT(ended, ElementsAre("番!z"));
    EXPECT_EQ(field.Text(), "番!z");
    EXPECT_FALSE(EventSystem::IsTyping());
}

TEST_F(ControlsTest, AFieldChecksEachCharacter)
{
    InputField& field = Get<InputField>("Name");
    field.characterLimit = 4;
    field.onValidateInput = [](const std::string& text, char32_t typed) { return typed != 'x' || text.empty(); };
    field.Activate();
    Type("xx\n番茄汤好");
    EXPECT_EQ(field.Text(), "x番茄汤");
    Press(Key::A, false, true);
    Type("ok");
    EXPECT_EQ(field.Text(), "ok");
}

TEST_F(ControlsTest, ADragOnAnItemScrollsItsListAndIsNoClick)
{
    Orders(1000);
    Get<Button>("0").onClick.AddListener([this] { ++clicks; });
    Drag(RectOf("0").Center(), {0, 10});
    EXPECT_NEAR(Above("0"), 10, 0.01);
    EXPECT_EQ(clicks, 0);
    Click("0");
    EXPECT_EQ(clicks, 1);

    Input::Post({.kind = Kind::Wheel, .wheel = -2});
    Run();
    EXPECT_NEAR(Above("3"), 10, 0.01);
}

TEST_F(ControlsTest, AListSpringsBackAndGlidesOnUntilItIsTouched)
{
    Orders(1000);
    const Vector2 start = RectOf("0").Center();
    Point(Kind::PointerDown, start);
    Point(Kind::PointerMove, start - Vector2{0, 200});
    EXPECT_THAT(Above("0"), testing::AllOf(testing::Lt(-10), testing::Gt(-100)));
    Point(Kind::PointerUp, start - Vector2{0, 200});
    Run(10);
    EXPECT_NEAR(Above("0"), 0, 0.01);

    Point(Kind::PointerDown, start);
    Point(Kind::PointerMove, start + Vector2{0, 100});
    Point(Kind::PointerUp, start + Vector2{0, 100});
    Run(4);
    Point(Kind::PointerDown, start);
    const float rest = Get("Content").anchoredPosition.y;
    Run();
    EXPECT_GT(rest, 300);
    EXPECT_EQ(Get("Content").anchoredPosition.y, rest);
}

TEST_F(ControlsTest, ALongListHasOnlyTheItemsInView)
{
    LoopScrollRect& list = Orders(1000);
    EXPECT_NEAR(list.NormalizedPosition().y, 1, 1e-4);
    list.ScrollToCell(500);
    EXPECT_NEAR(Above("500"), 0, 0.01);
    list.SetNormalizedPosition({0, 0});
    Run();
    EXPECT_NEAR(RectOf("999").min.y, RectOf("Viewport").min.y, 0.01);
    EXPECT_LT(Get("Content").ChildCount(), 8);

    list.SetTotalCount(1);
    EXPECT_NEAR(Above("0"), 0, 0.01);
    EXPECT_EQ(list.Object().GetComponentsInChildren<Button>().size(), 1u);
}

TEST_F(ControlsTest, AListOfSeveralLanesRunsToTheRightAndFindsItsItemWhenItIsFilled)
{
    SceneManager::Clear();
    SceneObject& canvas = ShowOnCanvas(R"({"name": "Shelf", "active": false, "size": [300, 110],
        "LoopScrollRect": {"horizontal": true, "vertical": false, "lanes": 2, "spacing": 10}, "Graphic": {},
        "children": [{"name": "Content"}]})");
    LoopScrollRect& list = *canvas.GetComponentsInChildren<LoopScrollRect>(true).at(0);
    Blueprint::Parse(R"({"name": "Item", "size": [90, 50]})")->Instantiate(list.Content());
    list.onFillItem.AddListener([](SceneObject* item, int index) { item->SetName(std::to_string(index)); });
    list.SetTotalCount(101);
    list.Object().SetActive(true);
    Run();
    const UiRect view = RectOf("Shelf");
    EXPECT_EQ(RectOf("3").min - view.min, (Vector2{100, 0}));

    Drag(view.Center(), {-400, 0});
    EXPECT_NEAR(RectOf("8").min.x, view.min.x, 1);
    list.ScrollToCell(100);
    EXPECT_NEAR(RectOf("100").max.x, view.max.x, 0.01);
    EXPECT_NEAR(RectOf("100").max.y, view.max.y, 0.01);
    EXPECT_LE(Get("Content").ChildCount(), 9);
}

TEST_F(ControlsTest, WhatOnlyTakesDragsHearsOfADrop)
{
    struct Tray : Component, DragHandler
    {
        int drops = 0;
        void OnDrop(const PointerEvent&) override { ++drops; }
    };
    SceneManager::Clear();
    ShowOnCanvas(
        R"({"name": "From", "anchor": "left", "size": 99, "Graphic": {}}, {"name": "To", "size": 99, "Graphic": {}})");
    Get("From").Object().AddComponent<Tray>();
    const Tray& tray = Get("To").Object().AddComponent<Tray>();
    Drag(RectOf("From").Center(), RectOf("To").Center() - RectOf("From").Center());
    EXPECT_EQ(tray.drops, 1);
}

} // namespace
} // namespace brigade

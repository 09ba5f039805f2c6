#include "platform/input/SystemLanguage.h"
#include "support/UiScene.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using InputTest = UiSceneTest;

TEST_F(InputTest, AKeyIsPressedForOneFrameHoweverItRepeats)
{
    const auto state = []
    { return std::tuple(Input::GetKeyDown(Key::W), Input::GetKey(Key::W), Input::GetKeyUp(Key::W)); };
    Input::Post({.kind = Kind::KeyDown, .key = Key::W});
    Run();
    EXPECT_EQ(state(), std::tuple(true, true, false));
    Input::Post({.kind = Kind::KeyDown, .key = Key::W});
    Run();
    EXPECT_EQ(state(), std::tuple(false, true, false));
    Input::Post({.kind = Kind::FocusLost});
    Run();
    EXPECT_EQ(state(), std::tuple(false, false, true));

    Press(Key::W);
    EXPECT_EQ(state(), std::tuple(true, false, true)) << "within one frame";
    Press(static_cast<Key>(500));
    EXPECT_FALSE(Input::GetMouseButton(-1));
}

TEST_F(InputTest, TwoQuickTapsShowEveryPhase)
{
    for (const Kind kind : {Kind::PointerDown, Kind::PointerUp, Kind::PointerDown, Kind::PointerUp})
        Input::Post({.kind = kind, .position = {5, 6}, .pointerId = 0});
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended, TouchPhase::Began, TouchPhase::Ended})
    {
        Run();
        ASSERT_EQ(Input::Touches().size(), 1u);
        EXPECT_EQ(Input::Touches()[0].phase, phase);
        EXPECT_EQ(Input::GetMouseButton(0), phase == TouchPhase::Began);
    }
    Run();
    EXPECT_TRUE(Input::Touches().empty());
}

TEST_F(InputTest, OnlyTheFirstFingerMovesTheMouse)
{
    Point(Kind::PointerDown, {10, 10}, 0);
    Point(Kind::PointerDown, {50, 50}, 1);
    Point(Kind::PointerMove, {53, 54}, 1);
    EXPECT_EQ(Input::MousePosition(), (Vector2{10, 10}));
    EXPECT_EQ(Input::Touches()[0].phase, TouchPhase::Stationary);
    EXPECT_EQ(Input::Touches()[1].phase, TouchPhase::Moved);
    EXPECT_EQ(Input::Touches()[1].deltaPosition, (Vector2{3, 4}));
}

TEST_F(InputTest, SwipesAndPinchesBeginBesideTheInterface)
{
    Component* const owner = &ShowOnCanvas(R"({"anchor": "topRight", "size": 100, "Image": {}})").GetTransform();
    std::vector<std::string> heard;
    Gestures::OnSwipeStart.AddListener([&] { heard.push_back("start"); }, owner);
    Gestures::OnSwipe.AddListener([&](Vector2 by) { heard.push_back(fmt::format("{:.0f} {:.0f}", by.x, by.y)); },
                                  owner);
    Gestures::OnSwipeEnd.AddListener([&] { heard.push_back("end"); }, owner);
    Gestures::OnPinch.AddListener([&](float by) { heard.push_back(fmt::format("pinch {:.0f}", by)); }, owner);

    Drag({1250, 700}, {-300, 0});
    Drag({100, 100}, {4, 0});
    EXPECT_THAT(heard, ElementsAre());

    Point(Kind::PointerDown, {100, 100}, 0);
    Point(Kind::PointerMove, {130, 100}, 0);
    Point(Kind::PointerMove, {130, 98}, 0);
    Point(Kind::PointerDown, {230, 98}, 1);
    Point(Kind::PointerMove, {270, 98}, 1);
    EXPECT_THAT(heard, ElementsAre("start", "30 0", "0 -2", "end", "pinch 40"));
}

TEST_F(InputTest, ListenersMayEndEachOtherAndEndWithTheirOwner)
{
    SceneObject& owner = SceneObject::Create("owner");
    Signal<> signal;
    std::string heard;
    int second = 0;
    signal.AddListener([&] { heard += 'a', signal.RemoveListener(second); });
    second = signal.AddListener([&] { heard += 'b'; });
    signal.AddListener([&] { heard += 'c'; }, &owner.GetTransform());
    signal.Invoke();
    owner.Destroy();
    signal.Invoke();
    EXPECT_EQ(heard, "aca");
}

TEST(SystemLanguage, FollowsTheRegionForChinese)
{
    EXPECT_EQ(LanguageOfLocale("zh", "CN"), SystemLanguage::ChineseSimplified);
    EXPECT_EQ(LanguageOfLocale("zh", "TW"), SystemLanguage::ChineseTraditional);
    EXPECT_EQ(LanguageOfLocale("th", "TH"), SystemLanguage::Thai);
    EXPECT_EQ(LanguageOfLocale("de", "CN"), SystemLanguage::Unknown);
}

} // namespace
} // namespace brigade

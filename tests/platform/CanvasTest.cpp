/*
 * Checks how a canvas places, layers, clips, lays out and draws its elements, by building small
 * scenes from text and comparing screen positions in whole pixels. A test shows a scene, may
 * resize the screen or change a component, and then reads rectangles through Edges(), presses
 * through Hit(), or quads from a UiDrawList. The expected numbers rest on a reference size of 1280
 * by 720, with the origin at the bottom left.
 */
#include "platform/render/Camera.h"
#include "platform/render/Sprite.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Image.h"
#include "platform/ui/Label.h"
#include "platform/ui/PressFilter.h"
#include "support/AllocationCount.h"
#include "support/ControlsPanel.h"
#include "support/UiScene.h"

#include <fmt/format.h>

namespace brigade
{
namespace
{

class CanvasTest : public UiSceneTest
{
protected:
    /// "left bottom right top", in whole pixels.
    static std::string Edges(const UiRect& rect)
    {
        return fmt::format("{} {} {} {}", std::lround(rect.min.x), std::lround(rect.min.y), std::lround(rect.max.x),
                           std::lround(rect.max.y));
    }

    static std::string Edges(std::string_view name) { return Edges(RectOf(name)); }

    // An empty name stands for no element at that point.
    static std::string Hit(float x, float y)
    {
        const SceneObject* const element = EventSystem::ElementAt({x, y});
        return element ? element->Name() : "";
    }
};

TEST_F(CanvasTest, PlacesRectanglesAsTheShorthandSays)
{
    // A size without an anchor is centred: 200 by 100 gives 640 ± 100 and 360 ± 50. With neither,
    // the element fills the canvas less its margins, given as left, bottom, right, top: 1280 - 3 =
    // 1277 and 720 - 4 = 716. In the last case the quarter turn about the left edge sends the
    // doubled length of 200 up from 360 to 560, and spreads the doubled height of 40 around x = 0.
    const std::pair<const char*, const char*> cases[] = {
        {R"("Image": {})", "0 0 1280 720"},
        {R"("size": [200, 100])", "540 310 740 410"},
        {R"("anchor": "topRight", "size": 100, "at": [-10, -20])", "1170 600 1270 700"},
        {R"("margin": [1, 2, 3, 4], "pivot": [0, 1])", "1 2 1277 716"},
        {R"("anchor": "fillBottom", "size": [0, 50], "margin": 10, "at": [0, 5])", "10 5 1270 55"},
        {R"("anchor": "left", "size": [100, 20], "rotation": [0, 0, 90], "scale": 2)", "-20 360 20 560"},
    };
    for (const auto& [members, edges] : cases)
    {
        SceneObject& canvas = ShowOnCanvas(fmt::format(R"({{"name": "It", "Graphic": {{}}, {}}})", members));
        EXPECT_EQ(Edges("It"), edges) << members;
        const Placement drawn = Canvas::Collect().back().placement;
        EXPECT_EQ(Edges(drawn.frame.Bounds(drawn.rect)), edges) << members;
        canvas.Destroy();
    }
}

TEST_F(CanvasTest, KeepsItsReferenceOnScreensOfAnyShape)
{
    // The smaller of the two screen ratios sets the scale: min(1.875, 1.5) = 1.5 turns 100 into
    // 150, and min(0.5, 0.67) = 0.5 turns it into 50.
    ShowOnCanvas(R"({"name": "Corner", "anchor": "topRight", "size": 100})");
    Resize(2400, 1080);
    Run();
    EXPECT_EQ(Edges("Corner"), "2250 930 2400 1080");
    Resize(640, 480);
    Run();
    EXPECT_EQ(Edges("Corner"), "590 430 640 480");
}

TEST_F(CanvasTest, StandsInTheViewOfItsCamera)
{
    Resize(1920, 1080);
    Show(R"({"children": [
        {"name": "Eye", "position": [3, 4, 5], "rotation": [20, 30, 0], "Camera": {"isOrthographic": true}},
        {"anchor": "fill", "Canvas": {"camera": "Eye"}, "children": [{"name": "It", "size": 10, "at": [100, 50]}]}]})");
    // The scale is 1.5, so the offset [100, 50] lands at 960 + 150 and 540 + 75. The camera's
    // projection and the rectangle must agree on that.
    const Vector3 seen = Get<Camera>("Eye").WorldToScreenPoint(Get("It").Position());
    EXPECT_NEAR(seen.x, 1110, 0.1);
    EXPECT_NEAR(seen.y, 615, 0.1);
    EXPECT_EQ(RectOf("It").Center(), (Vector2{1110, 615}));
}

TEST_F(CanvasTest, HitsWhatIsInFrontAndNotClippedOrSwitchedOff)
{
    ShowOnCanvas(R"(
        {"name": "Back", "Image": {}},
        {"name": "Window", "anchor": "bottomLeft", "size": 100, "Mask": {}, "CanvasGroup": {}, "children": [
          {"name": "Wide", "anchor": "bottomLeft", "size": [300, 50], "Image": {}},
          {"name": "Popup", "anchor": "bottomLeft", "at": [400, 0], "size": 50, "Image": {}, "Canvas": {"sortingOrder": 1}}]},
        {"name": "Late", "anchor": "bottomLeft", "at": [420, 0], "size": 50, "Image": {}},
        {"name": "Words", "Label": {"text": "no target"}})");
    // The mask cuts Wide at x = 100, so 150 falls through to Back. Popup lies outside that mask,
    // but its own canvas frees it from the clipping and puts it above Late, which it overlaps from
    // 420 to 450. Words comes last and still takes no press.
    EXPECT_EQ(Hit(50, 20), "Wide");
    EXPECT_EQ(Hit(150, 20), "Back");
    EXPECT_EQ(Hit(430, 20), "Popup");

    Get<Canvas>("Popup").SetEnabled(false);
    EXPECT_EQ(Hit(430, 20), "Late");
    Get<CanvasGroup>("Window").blocksRaycasts = false;
    EXPECT_EQ(Hit(50, 20), "Back");
    Get("Back").SetAsLastSibling();
    EXPECT_EQ(Hit(430, 20), "Back");
    Get("Back").SetLocalScale({0, 0, 0});
    EXPECT_EQ(Hit(640, 360), "");
}

TEST_F(CanvasTest, APressFilterLetsPressesThroughWhatIsBelowIt)
{
    struct Opening : UiComponent, PressFilter
    {
        // Declines points inside the element, which spans x from 590 to 690. A press at 640
        // therefore passes its child Veil as well and reaches Back, while 700 hits Veil.
        bool CatchesPress(Vector2 point) const override { return !ContainsScreenPoint(point); }
    };
    ShowOnCanvas(R"({"name": "Back", "Image": {}},
                    {"name": "Opening", "size": 100, "children": [{"name": "Veil", "size": 2000, "Image": {}}]})");
    auto& opening = Get("Opening").Object().AddComponent<Opening>();
    EXPECT_EQ(Hit(640, 360), "Back");
    EXPECT_EQ(Hit(700, 360), "Veil");
    opening.SetEnabled(false);
    EXPECT_EQ(Hit(640, 360), "Veil");
}

TEST_F(CanvasTest, RowsColumnsAndGridsSettleInOneFrame)
{
    ShowOnCanvas(R"(
        {"name": "Column", "anchor": "topLeft", "size": [220, 0], "ContentSizeFitter": {"vertical": true},
         "VerticalLayoutGroup": {"padding": 10, "spacing": 5, "stretches": true}, "children": [
          {"size": [0, 40], "HorizontalLayoutGroup": {"spacing": 20, "childAlignment": "bottom"}, "children": [
            {"name": "Fixed", "size": 30}, {"size": 99, "active": false},
            {"size": 99, "LayoutElement": {"ignoreLayout": true}},
            {"name": "Rest", "size": 10, "LayoutElement": {"flexible": 1}}]},
          {"GridLayoutGroup": {"cellSize": 60, "spacing": 10}, "ContentSizeFitter": {"vertical": true},
           "children": [{}, {}, {"name": "Third"}, {"name": "Fourth"}]},
          {"name": "Words", "ContentSizeFitter": {"vertical": true},
           "Label": {"text": "番茄汤番茄汤番茄汤番茄汤", "fontSize": 20}}]})");
    // The column's content runs from x = 10 to 210 and down from y = 710. Inactive and ignored
    // children take neither room nor spacing, so Rest starts at 10 + 30 + 20 = 60. Three cells and
    // two gaps fill the width of 200, which sends Fourth to a second row. Twelve characters of 20
    // need 240, so Words wraps into two lines.
    EXPECT_EQ(Edges("Fixed"), "10 670 40 700");
    EXPECT_EQ(Edges("Rest"), "60 670 210 680");
    EXPECT_EQ(Edges("Third"), "150 605 210 665");
    EXPECT_EQ(Edges("Fourth"), "10 535 70 595");
    EXPECT_EQ(Edges("Words"), "10 480 210 530");
    EXPECT_EQ(Edges("Column"), "0 470 220 720");
}

TEST_F(CanvasTest, ALabelShrinksUntilItFits)
{
    ShowOnCanvas(R"({"name": "It", "size": [100, 60], "Label": {"text": "Go", "fontSize": 40, "autoSize": true}})");
    Label& label = Get<Label>("It");
    // The given font size is the upper bound: a text that fits is not enlarged.
    EXPECT_EQ(label.Lines().Glyphs()[0].size, 40);
    label.text = "Strawberry";
    EXPECT_EQ(label.Lines().Lines().size(), 1u);
    EXPECT_NEAR(label.Lines().Size().x, 97, 4);
}

TEST_F(CanvasTest, ASlicedSpriteKeepsItsCornersAndIsCutByItsFill)
{
    ShowOnCanvas(R"({"name": "It", "anchor": "bottomLeft", "size": [200, 100], "Image": {"slice": 10}})");
    Image& image = Get<Image>("It");
    image.sprite = std::make_shared<Sprite>(40, 40);
    image.fillAmount = 0.5f;
    UiDrawList list;
    Canvas::DrawAll(list);

    // The fill cuts at x = 100, before the right column that starts at 190, so two columns of
    // three rows remain, listed row by row from the bottom. The middle keeps 90 of its 180 pixels,
    // and its part of the sprite shrinks alike, from 10 to 30 down to 10 to 20.
    ASSERT_EQ(list.Quads().size(), 6u);
    const UiQuad &corner = list.Quads()[0], &middle = list.Quads()[3];
    EXPECT_EQ(Edges(corner.frame.Bounds(corner.area)), "0 0 10 10");
    EXPECT_EQ(Edges(middle.frame.Bounds(middle.area)), "10 10 100 90");
    EXPECT_EQ(Edges({middle.uv.min * 40, middle.uv.max * 40}), "10 10 20 30");
}

TEST_F(CanvasTest, AWholePanelIsOneBatchAndAllocatesNothingAtRest)
{
    Show(ControlsPanel);
    UiDrawList list;
    Canvas::DrawAll(list);
    Run();

    // Counting starts after one drawing and one more frame, so that buffers have already grown to
    // their size.
    const AllocationCount allocations;
    Run();
    Canvas::DrawAll(list);
    EXPECT_EQ(allocations.SoFar(), 0u);
    EXPECT_GT(list.Quads().size(), 100u);
    EXPECT_EQ(list.Batches().size(), 1u);
}

} // namespace
} // namespace brigade

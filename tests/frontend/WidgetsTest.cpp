/*
 * Tests single widgets by the input they get and the state they reach: a turning ring, revealed
 * text, nested lists, timed movements, shuffled toys and panels. Pointer drags and frames drive
 * most of them, and names in the JSON scene lead to the objects to check. Scripts take part
 * through callbacks that set Lua globals. One test calls in from another thread, to show that
 * Android broadcasts wait for the next frame.
 */
#include "frontend/FrontendPorts.h"
#include "frontend/FrontendTest.h"
#include "frontend/widgets/CircleScrollRect.h"
#include "frontend/widgets/Curve.h"
#include "frontend/widgets/NewFunctionUnlock.h"
#include "frontend/widgets/RefillSlider.h"
#include "frontend/widgets/SceneExtensions.h"
#include "frontend/widgets/VHScrollRect.h"
#include "frontend/widgets/WorldTypeHelper.h"
#include "platform/device/AndroidHost.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/Label.h"
#include "support/RecordingSdk.h"

#include "keywords.pb.h"

#include <numbers>
#include <set>
#include <thread>

namespace brigade
{
namespace
{

using Widgets = FrontendTest;

TEST_F(Widgets, ARingTurnsByDragsAndSnapsTheShortWay)
{
    StartScripts();
    ShowOnCanvas(
        R"({"name": "Ring", "size": 600, "Image": {}, "CircleLayoutGroup": {"RadiusX": 200, "RadiusY": 100}, "CircleScrollRect": {},
                     "children": [{"name": "A", "size": 9}, {"name": "B", "size": 9}, {"name": "C", "size": 9}, {"name": "D", "size": 9}]})");
    CircleLayoutGroup& ring = Get<CircleLayoutGroup>("Ring");
    Give("ring", ring);
    Lua(R"(scroll = ring:GetComponent('CircleScrollRect')
           scroll.circleListGroup = ring
           scroll.OnChildSelect = function(index) selected = index end)");
    // A ring without items must ignore the drag and keep its angle.
    Drag({640, 360}, {100, 0});
    EXPECT_EQ(ring.GetAngleOffset(), 0);

    // Of the four items C is in front: it is the current one, lies lowest at y -100 and is the
    // last sibling, so it is drawn over the others. B is a quarter turn away, at x 200 and scaled
    // to 0.6.
    Lua("local t = ring.transform ring:BatchAddItem{t:Find'A', t:Find'B', t:Find'C', t:Find'D'}");
    EXPECT_EQ(ring.CurrentIndex(), 2);
    EXPECT_EQ(Get("C").SiblingIndex(), 3);
    EXPECT_NEAR(Get("B").anchoredPosition.x, 200, 0.01);
    EXPECT_NEAR(Get("B").LocalScale().x, 0.6, 0.001);
    EXPECT_NEAR(Get("C").anchoredPosition.y, -100, 0.01);

    // One radian backwards: the next item is nearest, a quarter turn back.
    Drag({640, 360}, {200, 0});
    // The choice is announced only when the snap is done. From -1 radian the offset goes on to -pi
    // / 2, 0.57 away, and not back to 0; as a positive angle that is 1.5 pi.
    Lua("assert(selected == nil)");
    Run(8);
    Lua("assert(selected == 3)");
    EXPECT_NEAR(ring.GetAngleOffset(), 1.5 * std::numbers::pi, 0.001);

    // Choosing an index by script turns the ring at once and does not call OnChildSelect, so
    // selected is still 3.
    Lua("scroll:SetSelectIndex(0) assert(ring:CurrentIndex() == 0 and selected == 3)");
    // Twenty pixels are a tenth of a radian, too little to reach the next item. The ring returns
    // to item 0 and announces it all the same.
    Drag({640, 360}, {-20, 0});
    Run(4);
    Lua("assert(scroll.currentIndex == 0 and selected == 0)");

    // A choice ends the snap that is under way.
    Drag({640, 360}, {200, 0});
    Lua("assert(scroll._snapRoutine) scroll:SetSelectIndex(1) assert(not scroll._snapRoutine)");
    Run(8);
    EXPECT_EQ(ring.CurrentIndex(), 1);
    Get("B").Object().Destroy();
    ring.RemoveItem(&Get("A"));
    EXPECT_EQ(ring.GetItemCount(), 3);
}

TEST_F(Widgets, ARevealedTextKeepsItsTagsBalanced)
{
    // Each case gives the text, its length without tags, the number of characters to show and the
    // result. Tags cost nothing and are closed again, even when no character is shown. If they do
    // not pair up they count as plain text: 3 + 1 + 15 = 19. The emoji counts as two, and a cut
    // through its middle drops it whole. A count beyond the end gives the whole text.
    const std::tuple<const char*, int, int, const char*> cases[] = {
        {"<b>ab</b>cd", 4, 1, "<b>a</b>"},
        {"<b>ab</b>cd", 4, 3, "<b>ab</b>c"},
        {"<color=#ff0000>a<i>b</i></color><b>c</b>", 3, 0, "<color=#ff0000><i></i></color>"},
        {"<size=12>你好</size>", 2, 1, "<size=12>你</size>"},
        {"<u>a<color=#FF0000>", 19, 2, "<u"},
        {"a😀b", 4, 2, "a"},
        {"ab", 2, 9, "ab"}};
    for (const auto& [text, length, count, shown] : cases)
    {
        // Init leaves the text in static state, which RawLength and GetWord then refer to.
        WorldTypeHelper::Init(text);
        EXPECT_EQ(WorldTypeHelper::RawLength, length) << text;
        EXPECT_EQ(WorldTypeHelper::GetWord(count), shown);
    }
}

TEST_F(Widgets, ADragGoesToTheListAlongWhichItBegins)
{
    ShowOnCanvas(R"({"name": "Outer", "size": 400, "ScrollRect": {"horizontal": true, "vertical": false}, "children": [
        {"name": "Content", "size": [2000, 400], "children": [
            {"name": "Inner", "size": 400, "Image": {}, "VHScrollRect": {}, "VHScrollRectHelper": {"isVertical": true},
             "children": [{"name": "Content", "size": [400, 2000]}]}]}]})");
    const RectTransform& outer = *Get<ScrollRect>("Outer").Content();
    const RectTransform& inner = *Get<ScrollRect>("Inner").Content();
    // The drag starts on the inner list both times. Its larger component decides: upwards moves
    // the inner list, sideways is passed on to the outer one.
    Drag({640, 360}, {10, 100});
    EXPECT_GT(inner.anchoredPosition.y, 40);
    EXPECT_EQ(outer.anchoredPosition.x, 0);
    Drag({640, 360}, {100, 10});
    EXPECT_GT(outer.anchoredPosition.x, 40);
}

TEST_F(Widgets, MovesAndFillsRunOverTime)
{
    ShowOnCanvas(R"({"name": "Order", "size": 9, "Curve": {"AnimationCurve": [0, 1]}}, {"name": "Bar", "Slider": {}},
        {"name": "Icon", "size": 9, "NewFunctionUnlock": {}}, {"name": "Shop", "size": 9, "at": [300, 0], "Button": {}, "CanvasGroup": {"alpha": 0}})");
    Get<Curve>("Order").OrderLerp({100, 0});
    // The second refill replaces the first on the same slider: after a quarter of a second it is
    // half full, as 0.5 seconds demand, and not 9.
    for (const float seconds : {9.0f, 0.5f})
        RefillSlider::Instance()->Refill(&Get<Slider>("Bar"), seconds);
    bool isOver = false;
    Get<NewFunctionUnlock>("Icon").Set(&Get<Button>("Shop"), [&] { isOver = true; });
    Run();
    EXPECT_NEAR(Get("Order").anchoredPosition.x, 50, 0.01);
    EXPECT_NEAR(Get<Slider>("Bar").Value(), 0.5, 0.01);

    // The new target takes over while the move to (100, 0) is still half done.
    Get<Curve>("Order").OrderLerp({0, 70});
    // After 4.75 seconds in all the icon has reached the shop, whose CanvasGroup is gone, but the
    // callback is still to come. It follows within another 1.5 seconds.
    Run(18);
    EXPECT_EQ(Get("Order").anchoredPosition, (Vector2{0, 70}));
    EXPECT_EQ(Get<Slider>("Bar").Value(), 1);
    EXPECT_NEAR(Get("Icon").anchoredPosition.x, 300, 0.01);
    EXPECT_FALSE(isOver || Get("Shop").GetComponent<CanvasGroup>());
    Run(6);
    EXPECT_TRUE(isOver);
}

TEST_F(Widgets, ToysAreDealtAnewEachTime)
{
    SceneObject& machine = Show(
        R"({"name": "M", "PendantGacha": {"toyPoints": ["A", "B", "C"], "toys": ["A/x", "B/y", "C/z"]}, "children": [
        {"name": "A", "children": [{"name": "x"}]}, {"name": "B", "children": [{"name": "y"}]}, {"name": "C", "children": [{"name": "z"}]}]})");
    std::set<std::string> places;
    // Each activation deals again, and every point must hold exactly one toy. With even chances, x
    // would miss one of the three places in 100 rounds with a probability of about 7e-18, so the
    // test does not depend on luck.
    for (int i = 0; i < 100; ++i)
    {
        machine.SetActive(false);
        machine.SetActive(true);
        ASSERT_EQ(Get<Transform>("x").Parent()->ChildCount(), 1);
        places.insert(SceneExtensions::GetPath(&Get<Transform>("x")));
    }
    EXPECT_THAT(places, testing::ElementsAre("/M/A/x", "/M/B/x", "/M/C/x"));
}

TEST_F(Widgets, AnElementTakesItsPivotsAndPlaceEachTimeItIsEnabled)
{
    // The flags set the pivot of the element and of its parent: Frame starts at (0, 0) and ends up
    // centred. Both flags give (0, 0.5), SetY alone gives (0.5, 1).
    ShowOnCanvas(R"({"name": "Frame", "size": 100, "pivot": [0, 0], "children": [
        {"name": "Wide", "size": 10, "SetRectPos": {"SetX": true, "SetY": true, "localPosition": [7, 8, 0]}},
        {"name": "High", "size": 10, "SetRectPos": {"SetY": true}}]})");
    auto& wide = Get<RectTransform>("Wide");
    EXPECT_EQ(Get<RectTransform>("Frame").pivot, (Vector2{0.5f, 0.5f}));
    EXPECT_EQ(wide.pivot, (Vector2{0, 0.5f}));
    EXPECT_EQ(Get<RectTransform>("High").pivot, (Vector2{0.5f, 1}));

    // Enabling applies the configured place again, so a position set in between is lost.
    wide.SetLocalPosition({});
    wide.Object().SetActive(false);
    wide.Object().SetActive(true);
    EXPECT_EQ(wide.LocalPosition(), (Vector3{7, 8, 0}));
}

TEST_F(Widgets, AScriptFillsABubbleAndHearsOfAListsDrags)
{
    StartScripts();
    LocalizationManager::Instance()->ChangeLanguage(RES::LANGUAGE_TYPE_ENGLISH);
    Give("panel",
         Show(R"({"anchor": "fill", "Canvas": {}, "Dialog": {}, "Image": {}, "LuaEventScrollRect": {"horizontal": true},
        "children": [{"name": "Content", "size": 4000},
                     {"name": "Image", "children": [
                         {"name": "_txt_content", "RichLabel": {}, "LocalizationText": {"ExampleContent": "?"}}]}]})"));
    Lua(R"(local list = panel:GetComponent("LuaEventScrollRect")
           list.onBeginDrag = function() panel:GetComponent("Dialog"):Init("hello") end
           list.onEndDrag = function(pointer) released = pointer.position.x end)");
    Drag({100, 100}, {200, 0});
    const auto& label = Get<RichLabel>("_txt_content");
    // Showing the label again must not bring back its own example text in place of what Init set.
    label.Object().SetActive(false);
    label.Object().SetActive(true);
    EXPECT_EQ(label.text, "Hello");
    EXPECT_EQ(Lua<float>("return released"), 300);
    EXPECT_GT(Get("Content").anchoredPosition.x, 90);
}

TEST_F(Widgets, BroadcastsArriveOnTheMainThread)
{
    struct Android : brigade::Plugged<AndroidHost>
    {
        // The second constructor argument is the object Android calls for each broadcast. Keeping
        // it lets the test make that call itself.
        AndroidObject::Pointer Construct(std::string_view, const std::vector<AndroidObject::Value>& arguments) override
        {
            proxy = std::get<AndroidObject::Pointer>(arguments.at(1));
            return receiver;
        }
        AndroidObject::Pointer proxy;
        std::shared_ptr<RecordingObject> receiver = std::make_shared<RecordingObject>();
    } android;
    const FrontendPorts ports;
    int heard = 0;
    AndroidBroadcasts::Instance().ListenToBroadcasts({"plug"}, [&](const auto&) { ++heard; });
    // Joining the thread ensures that the call has returned before the test goes on, so a count of
    // 0 means the intent is waiting and not merely late.
    const auto send = [&](AndroidObject::Pointer intent)
    { std::thread([&] { android.proxy->Call("onReceive", AndroidObject::Pointer(), intent); }).join(); };

    send(std::make_shared<AndroidObject>());
    // A null intent is logged and never reaches the listener, so two calls are heard as one.
    send(nullptr);
    EXPECT_EQ(heard, 0);
    Run();
    EXPECT_EQ(heard, 1);
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Intent is null!!"));

    // Clearing also drops a broadcast that has arrived but was not yet handed over.
    send(std::make_shared<AndroidObject>());
    AndroidBroadcasts::Instance().ClearBroadcastReceivers();
    Run();
    EXPECT_EQ(heard, 1);
    EXPECT_THAT(android.receiver->calls, testing::ElementsAre("AddReceiver('plug')", "Clear()"));
}

TEST_F(Widgets, TheStatusPanelsButtonsShowDataOrControlsButNeverBoth)
{
    Show(R"({"anchor": "fill", "PanelStatus": {"_dataPanel": "Data", "_controlClick": "Controls",
                                               "statusButton": "Status", "controlButton": "Control"},
        "children": [{"name": "Data", "active": false}, {"name": "Controls", "active": false},
                     {"name": "Status", "Button": {}}, {"name": "Control", "Button": {}}]})");
    // Find sees only active objects, so the pair tells which of the two panels is open after the
    // press.
    const auto press = [](const char* name)
    {
        Get<Button>(name).onClick.Invoke();
        return std::pair(SceneManager::Find("Data") != nullptr, SceneManager::Find("Controls") != nullptr);
    };
    EXPECT_EQ(press("Status"), std::pair(true, false));
    // Pressing the other button swaps the panels, and pressing the same one again closes its
    // panel.
    EXPECT_EQ(press("Control"), std::pair(false, true));
    EXPECT_EQ(press("Control"), std::pair(false, false));
}

} // namespace
} // namespace brigade

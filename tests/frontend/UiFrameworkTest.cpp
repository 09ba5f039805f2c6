/*
 * Runs views, pooled items and script access to controls through their whole life, from creation
 * to destruction. A controller builds a view from a model, switches its stages and lets go of it
 * when the close button is clicked. Items come from a model or from the pool and land on the
 * pop-up canvas unless a parent is given. Much of the checking concerns listeners: which are
 * called, and that none outlives its item.
 */
#include "frontend/FrontendTest.h"
#include "frontend/ui/BaseController.h"
#include "frontend/ui/ItemBrokenLineLoading.h"
#include "platform/ui/GraphicRaycaster.h"
#include "platform/ui/Label.h"
#include "platform/ui/controls/Button.h"
#include "platform/ui/controls/Toggle.h"

namespace brigade
{
namespace
{

using UiFramework = FrontendTest;

// Keeps the stages reported to ChangeStageCallBack in order, so a test can tell which changes were
// announced.
class StagedView : public BaseView
{
public:
    std::vector<int> stages;

protected:
    void StartEx() override {}
    void OnDestroyEx() override {}
    void ChangeStageCallBack(int stage) override { stages.push_back(stage); }
};

TEST_F(UiFramework, AViewShowsOneStageAndClosesByItsButton)
{
    // Children of Stage named Stage and a number are shown one at a time. Tips has no number and
    // stays visible in every stage.
    AddResource(1, "UI/Screen.model",
                R"({"name": "Screen", "anchor": "fill", "children": [{"name": "ROOT", "anchor": "fill", "children": [
        {"name": "base", "anchor": "fill", "children": [{"name": "_btn_close", "size": 80, "Image": {}, "Button": {}}]},
        {"name": "Stage", "children": [{"name": "Stage0"}, {"name": "Tips"},
                                       {"name": "Stage1", "children": [{"name": "Title", "RichLabel": {}}]}]}]}]})");
    assets.Open();
    UIManager& root = ShowUiRoot();
    BaseController controller;
    controller.Init<StagedView>(1, nullptr);
    Run();
    StagedView& view = *controller.GetView<StagedView>();
    EXPECT_EQ(view.GetTransform().Parent(), root.NormalCanvas());
    EXPECT_TRUE(view.GetComponent<GraphicRaycaster>());
    EXPECT_FALSE(SceneManager::Find("Stage1"));

    controller.ChangeStage(1);
    // There is no Stage2, so the call is logged and stage 1 stays on, without reaching the
    // callback.
    view.ChangeStage(2, true);
    EXPECT_TRUE(log.Has(LogLevel::Error, "INVALID STAGE: 2"));
    EXPECT_TRUE(SceneManager::Find("Stage1") && SceneManager::Find("Tips") && !SceneManager::Find("Stage0"));
    view.SetText("Title", "Soup", false);
    view.SetText("Nothing", "Soup", false);
    EXPECT_EQ(Get<RichLabel>("Title").text, "Soup");
    EXPECT_TRUE(log.Has(LogLevel::Error, "找不到组件：Nothing"));
    // With false as the second argument the stage changes unannounced. The record holds the 0 from
    // the start and the 1 from the controller.
    view.ChangeStage(0, false);
    EXPECT_EQ(view.stages, (std::vector{0, 1}));

    Click("_btn_close");
    EXPECT_FALSE(controller.GetActive() || controller.GetView<StagedView>() || SceneManager::Find("Screen"));
}

TEST_F(UiFramework, AFaultyModelIsLoggedAndStillShown)
{
    ShowUiRoot();
    // This model has no ROOT, no Stage and no close button. The first two are logged, the button
    // is not, and the object stays without a parent.
    SceneObject& screen = Show(R"({"name": "Bare", "anchor": "fill", "Canvas": {}})");
    screen.AddComponent<StagedView>();
    BaseController controller;
    // The view added beforehand is used; a second StagedView must not appear beside it.
    controller.Init<StagedView>(&screen, nullptr);
    Run();
    EXPECT_FALSE(screen.GetTransform().Parent());
    EXPECT_EQ(screen.GetComponents<StagedView>().size(), 1u);
    EXPECT_TRUE(log.Has(LogLevel::Error, "PLS CHECK TEMPLATE:Bare"));
    EXPECT_TRUE(log.Has(LogLevel::Warning, "CAN NOT FIND STAGE IN TEMPLATE: Bare"));
    EXPECT_EQ(CountLogged("_btn_close"), 0);
}

TEST_F(UiFramework, APooledItemStartsAfreshEvenWithinTheFrame)
{
    AddResource(2, "UI/Item.model", R"({"anchor": "fill", "children": [
        {"name": "Ok", "size": 80, "Image": {}, "Button": {}, "children": [{"name": "Text", "RichLabel": {}}]}]})");
    assets.Open();
    UIManager& root = ShowUiRoot();
    std::string clicks;
    BaseItem* const first = BaseItem::CreateFromPool<ItemBrokenLineLoading>(2, nullptr);
    first->SetButton("Ok", [&] { clicks += "old"; });
    SceneObject& object = first->Object();
    // Closing puts the object back into the pool, and the next call gets the same one before a
    // frame has run. The old listener must be gone by then, and only one item component may remain
    // after the frame.
    first->DoClose();

    BaseItem* const second = BaseItem::CreateFromPool<ItemBrokenLineLoading>(2, nullptr);
    second->SetButton(
        "Ok", [&] { clicks += "new"; }, "Fine");
    ASSERT_EQ(&second->Object(), &object);
    Run();
    Click("Ok");
    EXPECT_EQ(clicks, "new");
    EXPECT_EQ(object.GetComponents<BaseItem>().size(), 1u);
    EXPECT_EQ(Get<RichLabel>("Text").text, "Fine");
    EXPECT_EQ(object.GetTransform().Parent(), root.PopUpCanvas());
}

TEST_F(UiFramework, ClearingEndsOnlyThePopUps)
{
    // Written as a plain file under Resources, the model is created by its name and not by a
    // resource id.
    Files::Write(assets.Folder() / "package/Resources/Note.model", R"({"name": "Note", "size": 80, "children": [
        {"name": "Group", "ToggleGroup": {}, "children": [{"name": "A", "Toggle": {}}]}]})");
    UIManager& root = ShowUiRoot();
    const auto create = [](Transform* parent)
    { return Handle(BaseItem::Create<ItemBrokenLineLoading>("Note", parent)); };
    // The first two go to the pop-up canvas for want of a parent, so Clear ends them. The third
    // lies on the loading canvas and survives.
    const auto first = create(nullptr), second = create(nullptr), other = create(root.LoadingCanvas());
    EXPECT_FALSE(BaseItem::Create<ItemBrokenLineLoading>("Missing", nullptr));

    // An item that ends takes all listeners of the control with it.
    Toggle& toggle = *other->GetUIComponent<Toggle>("Group/A");
    int calls = 0;
    first->SetToggle(&toggle, [&](bool) { ++calls; });
    toggle.onValueChanged.AddListener([&](bool) { ++calls; });
    toggle.onValueChanged.Invoke(true);
    EXPECT_EQ(calls, 2);
    root.Clear();
    Run();
    // The toggle belongs to the surviving item, but the first item had registered on it. Its end
    // also removed the listener added directly, so the count stays at 2.
    toggle.onValueChanged.Invoke(true);
    EXPECT_EQ(calls, 2);
    EXPECT_FALSE(first || second);
    ASSERT_TRUE(other);

    // The listener hears the initial value within SetToggle itself, without a click or a frame.
    bool heard = false;
    other->SetToggle(
        "Group", "A", [&](bool isOn) { heard = isOn; }, true);
    EXPECT_TRUE(heard);
}

TEST_F(UiFramework, ScriptsListenToControlsAndSurviveTheirEnd)
{
    StartScripts();
    SceneObject& canvas = ShowOnCanvas(
        R"({"name": "Ok", "size": 80, "Image": {}, "Button": {}}, {"name": "Mute", "at": [200, 0], "Toggle": {}})");
    Give("canvas", canvas);
    // AddListener returns what RemoveListener needs. Had the second listener stayed, the click
    // would leave 100 in clicks and not 1.
    Lua(R"(clicks = 0
           event = LuaUtils.GetComponentInChildren(canvas, 'Ok', 'Button').onClick
           event:AddListener(function() clicks = clicks + 1 end)
           event:RemoveListener(event:AddListener(function() clicks = 100 end))
           local toggle = canvas.transform:Find('Mute'):GetComponent('Toggle')
           toggle.onValueChanged:AddListener(function(isOn) heard = isOn end)
           toggle.isOn = true)");
    Click("Ok");
    canvas.Destroy();
    Run();
    // The script still holds the event of a destroyed button. Using it must raise a Lua error,
    // which pcall catches, and not touch the dead control.
    Lua("assert(clicks == 1 and heard and not pcall(event.RemoveAllListeners, event))");
}

TEST_F(UiFramework, ScriptsSearchForBaseClassesButCreateNone)
{
    StartScripts();
    // Each pair names a base class and a class derived from it. Adding the base must fail and
    // leave nothing on the object. After the derived class is added, a search for the base finds
    // that same component, by its name as well as by the class itself.
    Lua(R"(for base, class in pairs {
               Renderer = 'MeshRenderer', Selectable = 'Button', LinearLayoutGroup = 'VerticalLayoutGroup',
               LuaPointerSlots = 'LuaEventHandler', BaseUI = 'ItemBrokenLineLoading',
               BaseItem = 'ItemBrokenLineLoading' } do
               local object = SceneObject.Create(class)
               assert(not object:AddComponent(base) and not object:GetComponent(base), base)
               local component = object:AddComponent(class)
               assert(object:GetComponent(base) == component and component:GetComponent(_G[base]) == component, base)
           end)");
    EXPECT_TRUE(log.Has(LogLevel::Error, "A component cannot be of the base class BaseItem"));
}

} // namespace
} // namespace brigade

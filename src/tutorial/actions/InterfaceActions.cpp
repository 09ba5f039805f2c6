/*
 * Carries out the chart's actions on dialogs, bubbles, highlights, interface views and player
 * input, by calling Lua, dispatching events or setting flags of the tutorial's managers. The
 * actions that wait for a press at a station leave a trigger in TutorialManager::StationCheckMgr
 * under the station's id, and it stays until one of the clearing actions removes it. Showing or
 * hiding a view also records its state in GameStateHelper, which NpcTalk and ShowImageGuide push
 * and hide as a whole.
 */
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "core/Debugger.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "frontend/settings/LocalizationManager.h"
#include "tutorial/GameStateHelper.h"
#include "tutorial/TutorialCallLua.h"
#include "tutorial/TutorialEventCounter.h"
#include "tutorial/TutorialHelper.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/actions/ActionArguments.h"
#include "tutorial/actions/TutorialAction.h"
#include "tutorial/chart/ChartError.h"
#include "tutorial/chart/InterfaceTrans.h"
#include "tutorial/chart/InvokeEntity.h"
#include "tutorial/hints/WeakGuideManager.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/stations/MonoCustomer.h"

namespace brigade
{

namespace
{

// Takes null and hands it on, so the result of a scene lookup can be passed in without a test.
Transform* FindBelow(const SceneObject* object, std::string_view path)
{
    return object ? object->GetTransform().Find(path) : nullptr;
}

// A chef with the speaker's number comes first; only when there is none is the number compared
// with the two special speakers. Any missing link, from table to view to bubble point, ends in
// null, which ShowBubble reports.
Transform* BubbleTarget(int speaker)
{
    constexpr int Customer = 5;
    constexpr int Teacher = 102;

    if (const MonoPlayer* const chef = TutorialHelper::GetMonoPlayer(speaker))
        return chef->transform.Get();
    // The teacher is found by the name of a scene object, so he can speak only in a scene that
    // contains it.
    if (speaker == Teacher)
        return FindBelow(SceneManager::Find("newbie1_2"), "PositionPoint/00_OldMaster_Position");
    if (speaker != Customer)
        return nullptr;

    // No particular customer can be chosen: the bubble goes to the one at the first customer table
    // of TeamA.
    const auto* const table = MoveableManager::Instance()->GetFirstContainer(ContainerType::CustomerTable, Team::TeamA);
    const auto* const view = table ? MonoMoveableManager::Instance()->Find<MonoCustomer>(table->GetGuid()) : nullptr;
    return view ? FindBelow(view->Npc(), "BubblePoint") : nullptr;
}

/// Runs an action, with the arguments after the first two, at each press at the station of those two.
void AddActionTrigger(std::string_view action, const std::string& stepId, const ChartArguments& args)
{
    const Station* const station = TutorialHelper::GetStation(args, 0);
    if (!station)
        return;
    // Arguments 0 and 1 name the station, so the action's own are cut out to count from 0 again.
    // The call is built once, now, and shared by all later presses. GetFunction's result is
    // dereferenced at once, so the name has to be that of a registered action.
    const auto call =
        std::make_shared<InvokeEntity>(*InterfaceTrans::GetFunction(TutorialAction::Name, action), args.SubArray(2));
    // The step's id is captured by value, because the press comes after the referenced string may
    // have gone.
    TutorialManager::StationCheckMgr.AddTrigger(station->GetGuid(), [call, stepId] { call->Call(stepId); });
}

// The event goes out for any name, but a state is recorded only for names that GameStateHelper
// knows.
void SwitchView(int event, const std::string& name, bool shown)
{
    EventManager.DispatchEvent(event, name);
    if (const std::optional<StateName> state = GameStateHelper::FindName(name))
        GameStateHelper::SetState(*state, shown);
}

} // namespace

void TutorialAction::LogAction(Args args)
{
    for (const std::string& text : args.Texts())
        Debugger::Log(text);
}

void TutorialAction::NpcTalk(Args args)
{
    // A skipped dialog returns before the states are pushed, so it leaves them untouched.
    // HideSkipButton sets the flag back to false, after which dialogs appear again.
    if (TutorialManager::SkipDialog)
        return;
    // The time is given in milliseconds: 2500 becomes 2.5 seconds. All arguments from index 3 on
    // are lines of the dialog, and with none the list is empty and its count 0.
    const int speaker = args.Int(0);
    const float seconds = args.Float(2) / 1000;
    std::vector<std::string> lines;
    for (int i = 3; i < args.Count(); ++i)
        lines.emplace_back(args.Trimmed(i));

    GameStateHelper::PushAndHideAll();
    TutorialCallLua::TutorialNpcTalk(speaker, args.Trimmed(1), seconds, lines, static_cast<int>(lines.size()));
}

void TutorialAction::StopNpcTalk()
{
    Debugger::Log("{0}: End NPC Talk", Clock::Time());
}

void TutorialAction::ClearEvent()
{
    TutorialEventCounter::ClearEvent();
}

void TutorialAction::ShowSkipButton()
{
    TutorialCallLua::TutorialShowSkipButton();
}

void TutorialAction::HideSkipButton()
{
    // Without this, every later NpcTalk would go on being skipped.
    TutorialManager::SkipDialog = false;
    TutorialCallLua::TutorialHideSkipButton();
}

void TutorialAction::ShowDialogCorner(Args args)
{
    // The last argument is optional and read in tenths; 0 stands in when it is left out.
    TutorialCallLua::tutorial_show_dialog_corner(args.Text(0), args.Int(1), args.Text(2), args.Int(3),
                                                 args.Has(4) ? args.FloatTenths(4) : 0);
}

void TutorialAction::HideDialogCorner()
{
    TutorialCallLua::tutorial_close_dialog_corner();
}

void TutorialAction::ShowBigDialog(Args args)
{
    // The time is optional, and 0 is passed when the chart gives none.
    TutorialCallLua::tutorial_show_big_dialogue(args.Int(0), args.Text(1), args.Text(2),
                                                args.Has(3) ? args.Seconds(3) : 0);
}

void TutorialAction::CloseBigDialog()
{
    TutorialCallLua::tutorial_close_big_dialogue();
}

void TutorialAction::ShowImageGuide(Args args)
{
    TutorialCallLua::TutorialImageGuide(args.Text(0), args.Has(1) ? args.Seconds(1) : 0);
    GameStateHelper::PushAndHideAll();
}

void TutorialAction::CloseImageGuide()
{
    TutorialCallLua::tutorial_close_image_guide();
}

void TutorialAction::ShowBubble(Args args)
{
    Transform* const target = BubbleTarget(args.Int(0));
    // Reached for an unknown number as well as for a customer or teacher who is not in the scene.
    if (!target)
        return Debugger::LogError("Can not find player: {0}", args.Text(0));
    // The flag at 4 is optional. The vector takes arguments 5 and 6 together, so the later one is
    // tested: with 5 alone it stays zero.
    TutorialHelper::ShowBubble(args.FloatTenths(1), args.FloatTenths(2), target, args.Text(3),
                               args.Has(4) && args.Bool(4),
                               args.Has(6) ? TutorialHelper::ParseVec2(args, 5) : Vector2{});
}

void TutorialAction::HideBubble()
{
    TutorialHelper::HideBubble();
}

void TutorialAction::StartMission(Args args)
{
    // The count is checked first, so the argument is not read at all when the count is wrong.
    // Either failure is logged and gives an empty optional, and then Lua is not called. ShowPlot
    // and SetChangeScene work the same way.
    if (const auto mission = CheckArgumentCount(args, 1) ? CheckedInt(args, 0) : std::nullopt)
        TutorialCallLua::tutorial_start_mission(*mission);
}

void TutorialAction::ShowPlot(Args args)
{
    if (const auto plot = CheckArgumentCount(args, 1) ? CheckedInt(args, 0) : std::nullopt)
        TutorialCallLua::tutorial_show_plot(*plot);
}

void TutorialAction::SetChangeScene(Args args)
{
    if (const auto change = CheckArgumentCount(args, 1) ? CheckedBool(args, 0) : std::nullopt)
        TutorialCallLua::tutorial_set_change_scene(*change);
}

void TutorialAction::ShowOrderGuide(Args args)
{
    TutorialCallLua::TutorialShowOrderGuide(args.Int(0), args.Int(1), args.Text(2), args.Text(3), args.Float(4));
}

void TutorialAction::ShowOrderGenerate(Args args)
{
    if (CheckArgumentCount(args, 2))
        TutorialCallLua::tutorial_show_order_generate(args.Text(0), args.Int(1));
}

void TutorialAction::HideOrderBubble()
{
    TutorialCallLua::tutorial_close_order_bubble();
}

void TutorialAction::TableTriggerOrderTips(Args args)
{
    // A wrong count skips the station lookup and ends in the same null as a place without a
    // station.
    const Station* const station = CheckArgumentCount(args, 4) ? TutorialHelper::GetStation(args, 0) : nullptr;
    if (!station)
        return;
    // Integer division drops the fraction: 2500 becomes 2 seconds, and anything from 0 to 999
    // becomes 0.
    const int wholeSeconds = args.Int(3) / 1000;
    // The key is copied into the closure, since the arguments belong to this call and the press
    // comes later.
    TutorialManager::StationCheckMgr.AddTrigger(
        station->GetGuid(), [key = args.Text(2), wholeSeconds]
        { TutorialCallLua::tutorial_show_order_bubble(key, static_cast<float>(wholeSeconds)); });
}

void TutorialAction::TableTriggerBubble(StepId stepId, Args args)
{
    // Arguments 0 and 1 are the station, so the speaker of ShowBubble stands at 2 here, and each
    // of its other arguments is likewise moved up by two.
    AddActionTrigger("ShowBubble", stepId, args);
}

void TutorialAction::TableTriggerDialogCorner(StepId stepId, Args args)
{
    // Moved up by two as well: the optional time, argument 4 of ShowDialogCorner, is argument 6
    // here.
    AddActionTrigger("ShowDialogCorner", stepId, args);
}

void TutorialAction::ClearTableTrigger(Args args)
{
    // Removal goes by the station alone, whichever action added the trigger: bubble, dialog or
    // order tips.
    if (const Station* const station = CheckArgumentCount(args, 2) ? TutorialHelper::GetStation(args, 0) : nullptr)
        TutorialManager::StationCheckMgr.RemoveTrigger(station->GetGuid());
}

void TutorialAction::ClearAllTableTrigger(Args args)
{
    // This action takes no arguments; a stray one is logged and the triggers stay.
    if (CheckArgumentCount(args, 0))
        TutorialManager::StationCheckMgr.RemoveAllTrigger();
}

void TutorialAction::UiShowView(Args args)
{
    SwitchView(EventViewToView::EVT_SHOW_UI_VIEW, args.Text(0), true);
}

void TutorialAction::UiHideView(Args args)
{
    SwitchView(EventViewToView::EVT_HIDE_UI_VIEW, args.Text(0), false);
}

void TutorialAction::UiHighlight(Args args)
{
    TutorialCallLua::TutorialTutorialHighlightUi(args.Text(0));
}

void TutorialAction::AddUiHighlight(Args args)
{
    // The first word decides how the rest is read: "Order" takes a number at 1, the joystick and
    // buttons take nothing more, and "GameObject" takes a place at 1 and 2 and two numbers at 3
    // and 4. An unknown word throws instead of being logged.
    const std::string& kind = args.Text(0);
    if (kind == "Order")
        TutorialCallLua::TutorialAddUiHoleOrder(args.Int(1), false);
    else if (kind == "Joystick" || kind == "ButtonA" || kind == "ButtonB")
        TutorialCallLua::TutorialAddUiHoleUi(kind, true);
    else if (kind == "GameObject")
        TutorialCallLua::TutorialAddUiHoleGo(
            TutorialHelper::Vector2To3(TutorialHelper::ParseFPVector2_10(args, 1)).GetVector(), args.Int(3),
            args.Int(4));
    else
        throw ChartError(fmt::format("nothing to highlight is named {0}", kind));
}

void TutorialAction::HighlightOperation(Args args)
{
    EventManager.DispatchEvent(EventViewToView::EVT_HIGHLIGHT_OP_BTN, args.Text(0), args.Bool(1));
}

void TutorialAction::InitShowFormula(Args args)
{
    EventManager.DispatchEvent(EventViewToView::EVT_INIT_SHOW_FORMULA, args.Text(0));
}

void TutorialAction::ShowJoystickTips(Args args)
{
    // The second argument is a localisation key. It is looked up here, so the listener receives
    // the finished text.
    EventManager.DispatchEvent(EventViewToView::EVT_SHOW_TUTORIAL_JOYSTICK_TIPS, args.Text(0),
                               LocalizationManager::GetString(args.Text(1)));
}

void TutorialAction::SetShowMagnify(Args args)
{
    // The exact text "true" shows it; any other text hides it.
    EventManager.DispatchEvent(EventViewToView::EVT_SET_SHOW_MAGNIGY, args.Text(0) == "true");
}

void TutorialAction::SetOrderAutoHide(Args args)
{
    // The event asks the opposite question, whether the tutorial controls the order, hence the
    // negation: auto-hide true sends false.
    EventManager.DispatchEvent(EventViewToView::EVT_SET_TUTORIAL_CONTROL_ORDER, !args.Bool(0));
}

void TutorialAction::DisableInput()
{
    EventManager.DispatchEvent(EventToView::EVT_DISABLE_PLAYER_INPUT);
}

void TutorialAction::EnableInput()
{
    EventManager.DispatchEvent(EventViewToView::EVT_ENABLE_PLAYER_INPUT);
}

void TutorialAction::HidePlayerArrow()
{
    TutorialManager::Instance()->ShowPlayerArrow = false;
}

void TutorialAction::EnableWeakGuide(Args args)
{
    WeakGuideManager::Instance()->SetEnable(args.Bool(0));
}

void TutorialAction::ShowEmptyContainerCapacity(Args args)
{
    // A utensil on top of the station takes precedence, so the capacity shown is the utensil's and
    // not that of the station below it.
    const AbstractContainer* const holder = UtensilOrStation(args);
    // The empty span stands for no food at all, so the icon depends on the capacity alone. Without
    // a holder or a view nothing is sent.
    if (MonoMoveable* const view =
            holder ? MonoMoveableManager::Instance()->GetMonoMoveable(holder->GetGuid()) : nullptr)
        EventManager.DispatchEvent(EventViewToView::EVT_CREATE_FOOD_ICON, view, std::span<const int>(),
                                   holder->Capacity());
}

} // namespace brigade

/*
 * Runs the actions and conditions of tutorial charts by their text, against a real local battle.
 * Start begins a battle with an optional chart, Do runs one action and returns the script calls it
 * caused, Holds asks a condition, and Errors gives what was logged. Places in a chart are written
 * in tenths of a cell, so 70,60 is the cell 7,6, and its chefs count from 1 where the battle's
 * seats count from 0. Many tests call Start a second time to show that nothing of one tutorial
 * reaches the next.
 */
#include "battle/ai/decisions/AiComponent.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/GNS.h"
#include "battle/engine/InputManager.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/food/Food.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/utensils/Utensil.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/ports/BattleServer.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/ISkill.h"
#include "battle/properties/PropertyData.h"
#include "battle/stages/LogicStageManager.h"
#include "core/Clock.h"
#include "events/EventToLogic.h"
#include "events/EventViewToView.h"
#include "platform/FrameLoop.h"
#include "platform/animation/Animator.h"
#include "platform/animation/CameraPath.h"
#include "platform/animation/TimelinePlayer.h"
#include "platform/render/Camera.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/TutorialTest.h"
#include "tutorial/chart/InterfaceTrans.h"
#include "tutorial/hints/WeakGuideManager.h"
#include "view/camera/CameraControl.h"
#include "view/flow/MonoMoveableManager.h"

#include <random>

namespace brigade
{
namespace
{

using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;

class Actions : public TutorialTest
{
protected:
    // Locked for the local chef: the station keeps its restrictions by the chef's id.
    bool IsLocked(int x, int z) const { return At(x, z).HasRestrictHandler(battle->Chef().GetGuid()); }
    static Food& FoodAt(int x, int z) { return Existing(As<Food>(At(x, z).GetInsideContent())); }
    static size_t OrdersOf(Team team) { return OrderManager::Instance()->GetOrders(team).size(); }

    /// Lets the local chef stand at a place, looking in a direction.
    void Stand(const std::string& place, int degrees)
    {
        Do("InitPlayer(" + place + ")");
        Do(fmt::format("SetOrientation(1,{0})", degrees));
        battle->Play(8);
    }
};

TEST_F(Actions, ReachTheScriptsWithTheirArgumentsConverted)
{
    // The cases run in this order in one battle, and some depend on those before: the second
    // ShowBubble first hides the bubble that is still shown, and the second HideBubble finds none
    // and calls nothing. Lengths are divided by ten, 35 becoming 3.5, and milliseconds by a
    // thousand. The reading of true differs by action: SetChangeScene takes " TRUE",
    // SetShowMagnify takes "True" for false. SetOrderAutoHide passes on the opposite of its
    // argument. EndGame stands last because it ends the battle the others act on.
    const std::pair<const char*, Lines> cases[] = {
        {"ShowDialogCorner(a,1,b,2,35)", {"show_dialog_corner(a,1,b,2,3.5)"}},
        {"ShowDialogCorner(a, 1, b,2)", {"show_dialog_corner(a,1, b,2,0.0)"}},
        {"HideDialogCorner", {"close_dialog_corner()"}},
        {"NpcTalk(3, who ,1500.0, a , b)",
         {"80007(Joystick)", "80007(ButtonA)", "80007(ButtonB)", "NpcTalk(3,who,1.5,{a;b},2)"}},
        {"ShowImageGuide(pic,2500)", {"ImageGuide(pic,2.5)", "80007(Joystick)", "80007(ButtonA)", "80007(ButtonB)"}},
        {"CloseImageGuide", {"close_image_guide()"}},
        {"ShowBigDialog(1,a,b,500)", {"show_big_dialogue(1,a,b,0.5)"}},
        {"CloseBigDialog", {"close_big_dialogue()"}},
        {"ShowSkipButton", {"show_skip_button()"}},
        {"HideSkipButton", {"hide_skip_button()"}},
        {"StartMission(4)", {"start_mission(4)"}},
        {"ShowPlot(5)", {"show_plot(5)"}},
        {"SetChangeScene( TRUE)", {"set_change_scene(true)"}},
        {"ShowOrderGuide(1,2,a,b,0.25)", {"show_order_guide(1,2,a,b,0.25)"}},
        {"ShowOrderGenerate(a,7)", {"show_order_generate(a,7)"}},
        {"HideOrderBubble", {"close_order_bubble()"}},
        {"ShowBubble(1,20,10,key,true,5,7)", {"show_guide_dialogue(object,key,true,<5 7>)"}},
        {"ShowBubble( 5,20,10,key,false,5)", {"hide_guide_dialogue()", "show_guide_dialogue(object,key,false,<0 0>)"}},
        {"HideBubble", {"hide_guide_dialogue()"}},
        {"HideBubble", {}},
        {"UiShowView(Orders)", {"80006(Orders)"}},
        {"UiHideView(ButtonB)", {"80007(ButtonB)"}},
        {"UiHighlight(Show)", {"TutorialHighlightUi(Show)"}},
        {"AddUiHighlight(Order,2)", {"add_ui_hole_order(2,false)"}},
        {"AddUiHighlight(ButtonA)", {"add_ui_hole_ui(ButtonA,true)"}},
        {"AddUiHighlight(GameObject,35,120,4,5)", {"add_ui_hole_go(<3.5 0 12>,4,5)"}},
        {"HighlightOperation(ButtonA,true)", {"80008(ButtonA,true)"}},
        {"InitShowFormula(a)", {"80016(a)"}},
        {"ShowJoystickTips(Left,)", {"80004(Left,)"}},
        {"SetShowMagnify(true)", {"80002(true)"}},
        {"SetShowMagnify(True)", {"80002(false)"}},
        {"SetOrderAutoHide(false)", {"80038(true)"}},
        {"DisableInput", {"60121()"}},
        {"EnableInput", {"80033()"}},
        {"ShowReadyGo", {"60102()"}},
        {"HideOrder", {}},
        {"EndGame", {"80046(false)"}},
    };
    Start();
    for (const auto& [action, calls] : cases)
        EXPECT_EQ(Do(action), calls) << action;
    EXPECT_THAT(Errors(), IsEmpty());

    // The capacity set here comes back as the last argument of the call below.
    Do("SetContainerCapacity(70,60,3)");
    EXPECT_THAT(Do("ShowEmptyContainerCapacity(70,60)"), ElementsAre(testing::EndsWith(",{},3)")));
    EXPECT_TRUE(battle->RunToEnd(3));
}

TEST_F(Actions, ThatAreWrittenWronglySaySoAndDoNothing)
{
    // Some messages are in Chinese; the first says that the number of arguments is 0 and should be
    // 1. The expected text is a part of the logged one. Several cases name an existing place or
    // chef and fail at a later argument, so the arguments have to be checked before anything is
    // done.
    const std::pair<const char*, const char*> cases[] = {
        {"StartMission", "参数个数是0; 应该是1."},
        {"ShowPlot(x)", "参数错误: x"},
        {"SetChangeScene(1)", "参数错误: 1"},
        {"ShowOrderGenerate(a)", "参数个数是1; 应该是2."},
        {"ClearAllTableTrigger(1)", "参数个数是1; 应该是0."},
        {"TableTriggerOrderTips(0,50,key)", "参数个数是3; 应该是4."},
        {"ChangeStationActive(0,50,no)", "参数错误: no"},
        {"ChangeBoardActive(0,50)", "参数个数是2; 应该是3."},
        {"ShowBubble(102,1,1,key)", "Can not find player: 102"},
        {"EmergeUtensil(Station,0)", "参数个数是2; 应该是3或4"},
        {"EmergeUtensil(Floor,0,30,Pot)", "类型错误，传入类型是：Floor, 可以是：Player、Station"},
        {"EmergeUtensil(Player,1,pot)", "厨具错误，传入类型是：pot"},
        {"EmergeFoodToPlayer(1,x)", "Wrong Element Id: x"},
        {"PlayEffect(Player,1)", "参数个数是2; 应该是5或6"},
        {"PlayCustomerAnim(40,0)", "参数个数是2; 应该是3！"},
        {"PlayCustomerAnim(30,30,Happy)", "没有找到工作台，位置: (30,30)"},
        {"PlayCustomerAnim(0,30,Happy)", "没有找到交菜口，位置: (0,30)"},
        {"PlayCustomerAnim(40,0,Dance)", "没有找到NPC动作: (Dance)"},
        {"NpcTalk(1,who,nan,a)", "argument 3 is \"nan\", not a number"},
        {"ShowImageGuide(pic,soon)", "argument 2"},
        {"EmergeOrder(1,,TeamE)", "not a Team"},
        {"ChangFireType(7)", "not a FireType"},
        {"HighlightStation(0,50,,,,1,x)", "argument 7"},
        {"HighlightStation(30,30)", "there is no station at 30,30"},
        {"AddUiHighlight(ButonA)", "nothing to highlight is named ButonA"},
        {"CloseGate(Gate1,0,0,40)", "there are only 4 arguments"},
        {"CameraCloseUp(Start,Nowhere,100)", "the scene has no CameraPath \"Nowhere\""},
        {"EndGame(maybe)", "not true or false"},
        {"InitPlayer(70,130108)", "there is no place 70,130108"},
    };
    Start();
    const uint64_t hash = battle->Hash();
    for (const auto& [action, error] : cases)
    {
        EXPECT_THAT(Do(action), IsEmpty()) << action;
        EXPECT_THAT(Errors(), Contains(HasSubstr(error))) << action;
    }
    // One comparison after all cases: had any wrong action touched the simulation, the hash would
    // differ.
    EXPECT_EQ(battle->Hash(), hash);
    EXPECT_FALSE(SceneManager::Find("GuideArrow"));
}

// Expects nothing but to come through without a crash, whatever is passed. Errors are allowed and
// thrown away after every round.
TEST_F(Actions, AndConditionsSurviveAnyArgumentsInEveryFightMode)
{
    const char* const words[] = {"0",     "1",    "2",     "10",     "11",      "30",         "50",          "60",
                                 "70",    "-1",   "",      "x",      "true",    "2147483647", "-2147483648", "Pot",
                                 "Plate", "Stop", "TeamC", "Player", "Station", "Position"};
    // A fixed seed, so that a failure comes back in the next run with the same calls.
    std::minstd_rand random(3);
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE(stage);
        Start({.stage = stage, .robots = "1"});
        for (int round = 0; round < 24; ++round)
        {
            for (const CommonInterface& function : InterfaceTrans::InterfaceList())
            {
                // These two would end the battle or change its pace for the rounds that follow.
                if (function.Group == "DemoFunction" || function.Name == "EndGame" || function.Name == "SetTimeSpeed")
                    continue;
                // Mostly small numbers, so that many calls get as far as a chef or a station.
                std::vector<std::string> texts(random() % 7);
                // One text in three is drawn from the whole list, the others from its first nine
                // words, the numbers 0 to 70. The largest and smallest int are in the list to
                // provoke overflow in the conversion to cells.
                for (std::string& text : texts)
                    text = words[random() % (random() % 3 == 0 ? std::size(words) : 9)];
                const InvokeEntity call(function, ChartArguments(texts));
                // Every function is used both ways, as an action and as a condition, with the same
                // arguments.
                call.Call("step");
                call.Try("step", 1);
            }
            battle->Play(2, 2);
            log.lines.clear();
        }
    }
}

TEST_F(Actions, PrepareAKitchenWhereOnlyTheChartGivesOrders)
{
    // The chart runs these three one after the other as the battle starts. Together they lock the
    // stations, hold the clock and stop the battle from giving orders itself, which the
    // expectations below check one by one.
    Start({}, chart::Chain(
                  {"Action:PrepareTutorial", "Action:ChangeStageTimeCount(false)", "Action:ChangFireType(NotBurn)"}));
    const int timeLeft = LogicStageManager::Instance()->RaceMode()->Seconds();
    EXPECT_TRUE(IsLocked(10, 60));
    EXPECT_FALSE(CameraControl::Instance()->EnableDrag);
    EXPECT_EQ(LogicStageManager::Instance()->GetFireType(), FireType::NotBurn);
    EXPECT_EQ(OrdersOf(Team::TeamA), 0u);

    // Of the three orders two appear: one for TeamA, the default, and one for TeamB. The unknown
    // order 999 adds nothing.
    EXPECT_THAT(Do("EmergeOrder(1)"), ElementsAre(testing::StartsWith("60132")));
    Do("EmergeOrderNow(2,any,TeamB)");
    Do("EmergeOrder(999)");
    battle->Play(Seconds(1), 10);
    EXPECT_EQ(OrdersOf(Team::TeamB), 1u);
    ASSERT_EQ(OrdersOf(Team::TeamA), 1u);
    EXPECT_EQ(OrderManager::Instance()->GetOrders(Team::TeamA)[0]->Time(), FP(0));
    EXPECT_EQ(LogicStageManager::Instance()->RaceMode()->Seconds(), timeLeft);

    // Gives the orders back to the battle, so TeamA soon has more than the chart's one.
    Do("SetOrderManagerState(true)");
    battle->Play(2);
    EXPECT_GT(OrdersOf(Team::TeamA), 1u);
}

TEST_F(Actions, AServedOrderOfTeamAIsHiddenAtTheChartsWordAndForgottenByTheNextTutorial)
{
    Start({}, chart::Chain({"Action:PrepareTutorial", "Action:EmergeOrder(2)", "Action:EmergeOrder(2,,TeamB)"}));
    // Gives a chef a filled plate, puts him one cell above the counter at x,0 and turns him to
    // face it. The plate must come before the food that goes onto it. The chef is counted from 1
    // here, so his seat is one less, and the operated place is x times ten. Empty hands at the end
    // prove that the counter took the plate.
    const auto serve = [&](int chef, int x)
    {
        Do(fmt::format("EmergeUtensil(Player,{0},Plate)", chef));
        Do(fmt::format("EmergeFoodToPlayer({0},11, 31)", chef));
        battle->Chef(chef - 1).SetPosition({x, 0, 1});
        Do(fmt::format("SetOrientation({0},180)", chef));
        battle->Play(2);
        Do(fmt::format("PlayerOperation({0},{1},0)", chef, x * 10));
        battle->Play(2);
        EXPECT_FALSE(battle->Chef(chef - 1).HasContent());
    };
    Do("EnableStations");
    // Chef 3 serves the other team's order, which must satisfy no condition of the tutorial and
    // leave HideOrder nothing to hide.
    serve(3, 12);
    EXPECT_FALSE(Holds("OrderFinish"));
    EXPECT_FALSE(Holds("WaiteForPoints(1)"));
    EXPECT_THAT(Do("HideOrder"), IsEmpty());
    // The elements are named in another order than on the plate, with a 0 between them that does
    // not count.
    EXPECT_TRUE(Holds("HasOrder(31,0,11)"));

    serve(1, 4);
    // Serving for TeamA locks the counter again, although EnableStations had opened it.
    EXPECT_TRUE(IsLocked(40, 0));
    EXPECT_TRUE(Holds("OrderFinish"));
    EXPECT_TRUE(Holds("WaiteForPoints(30)"));
    EXPECT_FALSE(Holds("HasOrder(31,0,11)"));
    EXPECT_THAT(Do("HideOrder"), ElementsAre(testing::StartsWith("80040")));

    // The served order is remembered until a new tutorial starts, after which HideOrder has
    // nothing to hide.
    Start();
    EXPECT_THAT(Do("HideOrder"), IsEmpty());
}

TEST_F(Actions, MakeFoodAndTakeItThroughItsStates)
{
    Start();
    const auto foods = [] { return MoveableManager::Instance()->GetAllFood().size(); };
    // The station takes the first element and refuses the second.
    Do("EmergeFood(0,30,10,20)");
    EXPECT_THAT(FoodAt(0, 30).ElementIds(), ElementsAre(10));
    EXPECT_EQ(foods(), 1u) << "the refused potato is released";
    Do("ClearStation(0,30)");
    EXPECT_EQ(foods(), 0u);

    Do("EmergeFood(70,60,11,21)");
    Food& stew = FoodAt(70, 60);
    // In the pot both elements change to their next form, 11 to 12 and 21 to 22.
    EXPECT_THAT(stew.ElementIds(), ElementsAre(12, 22));
    Do("StopStationUpdate(70,60)");
    EXPECT_FALSE(stew.Working());
    Do("ResumeStationUpdate(70,60)");
    Do("SetBoilSpeed(70,60,2900)");
    // Cooking now takes about two seconds, so 1.9 s is some 95 percent: nine full tenths, not ten.
    // By 2.1 s it is over.
    battle->Play(Seconds(1.9), 10);
    EXPECT_TRUE(Holds("WaiteForCook(70,60,9)"));
    EXPECT_FALSE(Holds("WaiteForCook(70,60,10)"));
    EXPECT_FALSE(Holds("WaiteForCookOver(70,60)"));
    battle->Play(Seconds(0.2));
    EXPECT_TRUE(Holds("WaiteForCookOver(70,60)"));

    Do("SetToNotFire(70,60)");
    // Long enough for food to burn, so that staying complete is the effect of SetToNotFire.
    battle->Run(Seconds(40));
    EXPECT_EQ(stew.WorkingState(), KitchenUtensilState::Complete);
    // The last two numbers are a fraction: three quarters of the whole warning time, which is the
    // base value plus the extra one.
    Do("LeftWarningRatio(70,60,3,4)");
    const FP warning = stew.GetAttribute(AppendAttributeType::ToOverValue, &stew) +
                       stew.GetAttribute(AppendAttributeType::ExtraWarningValue, &stew);
    EXPECT_EQ(stew.FoodWarningValue(), warning * 3 / 4);
    EXPECT_THAT(Do("FoodToFire(70,60)"), Contains("80024(object)"));
    EXPECT_TRUE(stew.CheckGarbage());

    for (const char* const action : {"CookOver(70,60)", "CutOver(any,70,60)"})
    {
        // Removes the stew, so the reference to it must not be used from here on and each food is
        // looked up anew.
        TopAt<Utensil>(70, 60).ClearContent();
        Do("EmergeFood(70,60,11)");
        Do(action);
        EXPECT_EQ(FoodAt(70, 60).WorkingState(), KitchenUtensilState::Complete) << action;
    }
    // Works on the finished food that the last round of the loop left in the pot.
    Do("ToWarning(70,60)");
    EXPECT_EQ(FoodAt(70, 60).WorkingState(), KitchenUtensilState::Warning);

    const FP speed = At(70, 60).Data()->GetPropertyValue(CPropType::StationBoilValue);
    // Adds the given multiple of the present value: v + 2v = 3v.
    Do("ChangSpeedCook(70,60,StationBoilValue,2)");
    EXPECT_EQ(At(70, 60).Data()->GetPropertyValue(CPropType::StationBoilValue), speed * 3);
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Actions, MakeUtensilsThatComeBackToTheRightStation)
{
    Start();
    Do("EmergeUtensil(Station,0,30,Plate)");
    // The utensil may be given by its number as well as by its name.
    Do("EmergeUtensil(Station,0,20,50)");
    Do("EmergeUtensil(Player,1,Pot)");
    // The plate was put down at 0,30 but belongs to the station at 1,0, whereas the pot belongs to
    // the station where it appeared.
    EXPECT_EQ(TopAt<Utensil>(0, 30).BornStation(), &At(10, 0));
    EXPECT_EQ(TopAt<UtensilPot>(0, 20).BornStation(), &At(0, 20));
    EXPECT_EQ(battle->Chef().GetTopContent()->GetTeam(), Team::TeamA);
    EXPECT_TRUE(battle->Chef().CheckInState(PlayerStateType::Serve));
}

TEST_F(Actions, AnArrowUnlocksItsStationUntilTheNextOne)
{
    Start();
    Do("DisableStations");
    // Unlocks the station it points to, and the next highlight locks that one again. At most one
    // station is open this way.
    Do("HighlightStation(10,60)");
    EXPECT_FALSE(IsLocked(10, 60));
    // With an extra word the hint is a bubble and not an arrow. It stands at z 5, the cell of 50.
    Do("HighlightStation(0,50,Knife)");
    EXPECT_TRUE(IsLocked(10, 60));
    EXPECT_FALSE(SceneManager::Find("GuideArrow"));
    ASSERT_TRUE(SceneManager::Find("GuideBubble"));
    EXPECT_EQ(SceneManager::Find("GuideBubble")->GetTransform().Position().z, 5);

    // The argument keeps the station open after the hint has gone; the two locks that follow are
    // therefore new ones.
    Do("EndHighlightStation(EnableStation)");
    EXPECT_FALSE(SceneManager::Find("GuideBubble"));
    EXPECT_FALSE(IsLocked(0, 50));
    Do("DisableStation(0,50)");
    Do("DisableStation(0,50)");
    Do("EnableStation(0,50)");
    EXPECT_TRUE(IsLocked(0, 50)) << "locks add up";

    // The second marker replaces the first, so one clear is enough.
    Do("HighlightPos(30,0,20)");
    Do("HighlightPos(40,0,20)");
    EXPECT_EQ(SceneManager::Find("GuideMarker")->GetTransform().Position().x, 4);
    Do("ClearHighlightPos");
    EXPECT_FALSE(SceneManager::Find("GuideMarker"));
}

// Covers the locks on all stations and the one on a single station. Since locks add up, ending the
// tutorial has to take off as many as were put on. It is ended from a script, as the game's
// scripts do.
TEST_F(Actions, ATutorialThatEndsInMidBattleLeavesNoStationLocked)
{
    Start({}, chart::Chain({"Action:PrepareTutorial"}));
    Do("DisableStations");
    Do("DisableStation(0,50)");
    scripts.Run("TutorialManager.Instance:Clear()", "script");
    EXPECT_FALSE(IsLocked(10, 60));
    EXPECT_FALSE(IsLocked(0, 50));
}

TEST_F(Actions, AGateHoldsTheChefWhicheverCornersNameIt)
{
    Start();
    // Starts at x 2, walks to the right for 50 steps and reports whether the chef got beyond x 4.
    // It may be called again, as it first puts him back.
    const auto walksThrough = [&]
    {
        Stand("20,20", 90);
        for (int i = 0; i < 25; ++i)
        {
            battle->Stick(0, {1, 0, 0});
            battle->Run(2);
        }
        battle->Stick(0, {});
        battle->Run(4);
        return battle->Chef().Position().X > FP(4);
    };
    // The corners are 4.5,0.5 and 3.5,5.5, so the larger x comes first; the gate must still span x
    // 3.5 to 4.5. The chef stops before its near edge, short of x 3.3.
    Do("CloseGate(Gate1,45,5,35,55)");
    EXPECT_FALSE(walksThrough());
    EXPECT_LT(battle->Chef().Position().X, FP::Ratio(33, 10));
    Do("CloseGateNoAnim(Gate1,35,5,45,55)");
    // Opens one of the two gates with this name. A name that belongs to no gate is ignored without
    // an error.
    Do("OpenGate(Gate1)");
    Do("OpenGate(Other)");
    EXPECT_FALSE(walksThrough()) << "the second gate of that name stands";
    Do("OpenGate(Gate1)");
    EXPECT_TRUE(walksThrough());
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Actions, TriggersRunAtEachPressAtTheirStationUntilRemoved)
{
    Start();
    const auto press = [&]
    {
        // Empties the list first, so that the result holds just what the press itself caused.
        Calls();
        InputManager::Instance()->OnButtonADown();
        return Calls();
    };
    // The time is cut to whole seconds here: 2500 ms arrive as 2.0.
    Do("TableTriggerOrderTips(0,30,key,2500)");
    Do("TableTriggerDialogCorner(0,30,a,1,b,2)");
    // Is short of arguments on purpose. It must neither stop the two triggers before it nor fill
    // the log: two presses leave one error.
    Do("TableTriggerBubble(0,30,1,bad)");
    Do("TableTriggerBubble(0,20,1,10,10,key)");
    // One cell to the right of the station at 0,30 and turned towards it. The trigger at 0,20
    // stays silent from here.
    Stand("10,30", 270);
    const Lines both{"show_order_bubble(key,2.0)", "show_dialog_corner(a,1,b,2,0.0)"};
    EXPECT_EQ(press(), both);
    EXPECT_EQ(press(), both);
    EXPECT_THAT(Errors(), ElementsAre(HasSubstr("Action:ShowBubble")));

    Do("ClearTableTrigger(0,30)");
    EXPECT_THAT(press(), IsEmpty());
    Stand("10,20", 270);
    EXPECT_THAT(press(), ElementsAre("show_guide_dialogue(object,key,false,<0 0>)"));
    Do("ClearAllTableTrigger");
    EXPECT_THAT(press(), IsEmpty());

    // Set once more so that there is something to forget; the new battle must not inherit it.
    Do("TableTriggerBubble(0,20,1,10,10,key)");
    Start();
    Stand("10,20", 270);
    EXPECT_THAT(press(), IsEmpty()) << "it was another battle's";
}

TEST_F(Actions, ATalkHidesAllAndItsEndBringsBackWhatWasOn)
{
    Start({.robots = "123"});
    const auto mayPlay = [&](int seat) { return battle->Chef(seat).AIComponent()->TutorialAiEnable(); };
    // Before the talk the joystick is on and ButtonB off, and only computer chef 3, at seat 2, may
    // act. The end of the talk must restore exactly this and not switch everything on.
    Do("UiShowView(Joystick)");
    Do("UiShowView(ButtonB)");
    Do("UiHideView(ButtonB)");
    Do("SetAiState(3,true)");
    Do("NpcTalk(1,who,0)");
    EXPECT_FALSE(mayPlay(2));
    EXPECT_FALSE(Holds("WaiteForClick"));

    EventManager.DispatchEvent(EventViewToView::EVT_END_NPC_TALK);
    EXPECT_THAT(Calls(), ElementsAre("80006(Joystick)"));
    EXPECT_TRUE(mayPlay(2));
    EXPECT_FALSE(mayPlay(1));
    // A click is used up by the condition that sees it, so asking again gives false.
    EXPECT_TRUE(Holds("WaiteForClick"));
    EXPECT_FALSE(Holds("WaiteForClick"));

    // Skipping closes the running talk and lasts: later talks are not shown, and their wait for a
    // click is over at once, until the skip button is hidden.
    TutorialHelper::SkipDialog();
    EXPECT_THAT(Calls(), ElementsAre("close_NpcTalk()"));
    EXPECT_THAT(Do("NpcTalk(1,who,0)"), IsEmpty());
    EXPECT_TRUE(Holds("WaiteForClick"));
    Do("HideSkipButton");
    EXPECT_FALSE(Holds("WaiteForClick"));
}

TEST_F(Actions, ABubbleBlinksUntilTheBattleEnds)
{
    Start();
    Do("ShowBubble(1,20,10,key)");
    std::string shown;
    for (int frame = 0; frame < 12; ++frame)
    {
        // Each frame lasts half a second and adds one character: the first letter of the call it
        // caused, or a dot. The result reads as hidden after 2 s, shown again at 3 s, and the same
        // once more.
        FrameLoop::Run(0.5);
        const Lines calls = Calls();
        shown += calls.empty() ? '.' : calls[0][0];
    }
    EXPECT_EQ(shown, "...h.s...h.s");

    Do("EndGame");
    // The end of the battle hides the bubble once and forgets it, so HideBubble has nothing left
    // to do.
    battle->Play(5);
    EXPECT_THAT(Calls(), ElementsAre("hide_guide_dialogue()"));
    EXPECT_THAT(Do("HideBubble"), IsEmpty());
}

TEST_F(Actions, ABubbleEndsWhenAScriptClearsWhileItIsShownOrHidden)
{
    for (const std::string call : {"show_guide_dialogue", "hide_guide_dialogue"})
    {
        Start();
        // Clears the tutorial from inside the very script call that shows or hides the bubble, so
        // the bubble's state is reset while its own code is still running. The blinking must not
        // write that state back.
        scripts.Run("hooks = { " + call + " = function() TutorialManager.Instance:Clear() end }", "hook");
        TutorialHelper::ShowBubble(1, 0, nullptr, "key", false, {});
        // Three seconds, in which a bubble that was still blinking would be shown a second time.
        for (int frame = 0; frame < 6; ++frame)
            FrameLoop::Run(0.5);
        EXPECT_EQ(std::ranges::count_if(Calls(), [](const auto& line) { return line.starts_with("show_guide"); }), 1)
            << call;
        EXPECT_EQ(TutorialHelper::_showBubble, 0);
    }
}

TEST_F(Actions, SendAComputerChefOnErrands)
{
    Start({.robots = "1"}, chart::Chain({"Action:PrepareTutorial"}));
    // The target is 8,1, and the rectangle reaches half a cell around it.
    Do("AiCommand(2,MoveToPosition,80,10)");
    EXPECT_TRUE(battle->RunUntil([] { return Holds("PlayerInRect(2,75,5,85,15)"); }, Seconds(6)));
    Do("AiCommand(2,MoveToStationClick,30,60)");
    EXPECT_TRUE(battle->RunUntil([] { return Holds("PlayerWithFood(2,30)"); }, Seconds(10)));
}

TEST_F(Actions, StopTheBeltAndTheClocks)
{
    Start({.stage = Stages::LiveRace});
    Do("StopFoodCreater");
    EXPECT_TRUE(At(0, 40).Paused());
    EXPECT_EQ(GNS::ConveySpeedFactor, FP(0));
    Do("StartCreateFood");
    EXPECT_FALSE(At(0, 40).Paused());
    EXPECT_EQ(GNS::ConveySpeedFactor, FP::Ratio(1, 4));
    // The factor is given in thousandths, so 1500 is three halves. The usual factor of a quarter
    // returns with StartCreateFood.
    Do("ChangSpeedConvey(1500)");
    EXPECT_EQ(GNS::ConveySpeedFactor, FP::Ratio(3, 2));
    Do("StopFoodCreater");
    // The belt has been stopped again just before, and clearing the tutorial must set it going.
    TutorialManager::Instance()->Clear();
    EXPECT_FALSE(At(0, 40).Paused()) << "the battle may go on without its tutorial";

    Do("PauseGame");
    EXPECT_TRUE(EngineBattle::Instance()->Paused());
    Do("ResumeGame");
    EXPECT_FALSE(EngineBattle::Instance()->Paused());
    Do("SetTimeSpeed(50)");
    EXPECT_EQ(Clock::TimeScale(), 0.5f);
    // The time scale belongs to the process and not to the battle, so it is put back to 100
    // percent for the tests that follow.
    Do("SetTimeSpeed(100)");
    Do("EnableWeakGuide(true)");
    EXPECT_TRUE(WeakGuideManager::Instance()->Enable());
    Do("ChangeStationActive(0,70,false)");
    EXPECT_FALSE(LocalBattle::StationOf("K1").ActiveSelf());

    struct Server : Plugged<BattleServer>
    {
        std::vector<std::pair<bool, bool>> ends;
        void SendMissionEnd(bool win, bool quit) override { ends.emplace_back(win, quit); }
    } server;
    Do("EndMission");
    EXPECT_THAT(server.ends, ElementsAre(std::pair(true, false)));
}

TEST_F(Actions, FixWhatASlotMachineGives)
{
    Start({.stage = Stages::SlotMachine});
    // Fixes what the machine at 4,0 will give, and the next line makes it turn the result into an
    // order. The chef stands one cell above the machine and faces it.
    Do("EmergeSlotOrder(40,0,0,14)");
    Do("SetSlotGenerateOrder(40,0,true)");
    Stand("40,10", 180);
    EXPECT_FALSE(Holds("WaitForSlot"));
    battle->Click(0);
    battle->Play(Seconds(5), 10);
    EXPECT_TRUE(Holds("WaitForSlot"));
    EXPECT_TRUE(Holds("WaiteForOrder"));
    ASSERT_EQ(OrdersOf(Team::TeamA), 1u);
    EXPECT_THAT(OrderManager::Instance()->GetOrders(Team::TeamA)[0]->ElementIds(), ElementsAre(11));

    // A place without a machine is a warning here and not an error.
    Do("SetSlotGenerateOrder(0,40,true)");
    EXPECT_TRUE(log.Has(LogLevel::Warning, "Not Found Food Creator In Pos0, 40"));
}

TEST_F(Actions, GiveACustomerRaceItsFinalOrder)
{
    Start({.stage = Stages::CustomerRace}, chart::Chain({"Action:PrepareTutorial"}));
    const size_t before = OrderManager::Instance()->GetFinalOrders().size();
    Do("EmergeFinalOrder(6)");
    ASSERT_EQ(OrderManager::Instance()->GetFinalOrders().size(), before + 1);

    Order* const order = OrderManager::Instance()->GetFinalOrders().back();
    // Reports the order as finished directly, without cooking or serving anything.
    EventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER, order, order->PlateStationController(), 1,
                               &battle->Chef());
    // Hiding a final order takes two events, where an ordinary one takes 80040 alone.
    EXPECT_THAT(Do("HideOrder"), ElementsAre("80039(object)", "80040(object)"));
}

TEST_F(Actions, ChargeASkillAndHaveAComputerChefReleaseIt)
{
    struct Skill : ISkill
    {
        FP energy;
        int releases = 0;
        void charge_energy(FP more) override { energy += more; }
        bool check_release_condition(bool) override { return energy > 0; }
        int click_down_action() override { return ++releases, 0; }
    };
    struct Skills : Plugged<ILuaSkillManager>
    {
        std::shared_ptr<Skill> skill = std::make_shared<Skill>();
        // Gives out the same skill for any chef and number, so the test can read what the battle
        // did to it.
        std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable*, int) override { return skill; }
    } skills;
    Start({.robots = "0"}, chart::Chain({"Action:PrepareTutorial"}));
    battle->Chef().InitializeSkill(1);
    // Only the first action counts. One without an amount, one with a word for it and one for a
    // chef that does not exist add nothing and log no error.
    for (const char* const action :
         {"AddSkillEnergy(1,40)", "AddSkillEnergy(1)", "AddSkillEnergy(1,x)", "AddSkillEnergy(9,5)"})
        Do(action);
    EXPECT_EQ(skills.skill->energy, FP(40));

    // The two numbers are a direction, here along x, and the chef has to turn that way as he
    // releases the skill.
    Do("AiCommand(1,ReleaseSkill,10,0)");
    battle->Play(10);
    EXPECT_EQ(skills.skill->releases, 1);
    EXPECT_GT(battle->Chef().Direction().X, FP::Ratio(9, 10));
    EXPECT_THAT(Errors(), IsEmpty());
    // The battle belongs to the fixture and would outlive the local skills, so it is ended while
    // they still exist.
    battle.reset();
}

TEST_F(Actions, MoveWhatTheSceneOfTheCookingClassOffers)
{
    Start({.stage = 1000});
    const Animator& door =
        *SceneManager::Find("DecorateRoot")->GetTransform().Find("Door/Door")->GetComponent<Animator>();
    // The expected pair is the door's Close and Open flag. The door follows Gate1 alone and
    // ignores a closing without animation, so it moves with the last case and not before.
    const std::pair<const char*, std::pair<bool, bool>> closeAndOpen[] = {
        {"OpenGate(Gate1)", {false, true}},
        {"CloseGate(Gate2,0,0,5,5)", {false, true}},
        {"CloseGateNoAnim(Gate1,0,0,5,5)", {false, true}},
        {"CloseGate(Gate1,0,0,5,5)", {true, false}}};
    for (const auto& [action, expected] : closeAndOpen)
    {
        Do(action);
        EXPECT_EQ(std::pair(door.GetBool("Close"), door.GetBool("Open")), expected) << action;
    }

    const MonoMoveable& board = *MonoMoveableManager::Instance()->Find(At(80, 50).GetGuid());
    Do("ChangeBoardActive(80,50,false)");
    EXPECT_FALSE(TutorialHelper::GetBindPoint(board.sceneObject.Get(), "Board")->Object().ActiveSelf());
    Do("PlayCustomerAnim(80,0,Cheer_L)");
    EXPECT_TRUE(
        TutorialHelper::GetCustomerNpc()->Object().GetComponentsInChildren<Animator>().at(0)->GetBool("Cheer_L"));
    // In the kitchen of the test above, 102 is a player that cannot be found; in this scene it has
    // something to show a bubble on.
    EXPECT_THAT(Do("ShowBubble(102,10,10,key)"), ElementsAre("show_guide_dialogue(object,key,false,<0 0>)"));

    Do("LogAction(one, two)");
    EXPECT_TRUE(log.Has(LogLevel::Info, ":  two"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Actions, MoveTheCameraAndPutItBack)
{
    Start();
    CameraControl& camera = *CameraControl::Instance();
    Transform& pose = camera.GetTransform();
    // By station the camera gets a target to glide to; by position it jumps there at once, with
    // 180 becoming 18.
    Do("SwitchCamera(Station,70,60)");
    EXPECT_EQ(camera.Mode(), CameraMode::LerpMove);
    EXPECT_EQ(camera.TargetTransform->Position().x, 7);
    Do("SwitchCamera(Position,5,180,0)");
    EXPECT_EQ(pose.Position(), (Vector3{0.5f, 18, 0}));

    const Quaternion rotation = pose.Rotation();
    // From the origin to 2,2,2. The action gives it 1000 ms, so half a second is 50 percent of the
    // way.
    SceneObject::Create("Path").AddComponent<CameraPath>().points = {{}, {{2, 2, 2}, {}}};
    Do("CameraCloseUp(Start,Path,1000)");
    EXPECT_EQ(camera.Mode(), CameraMode::CameraCloseUp);
    FrameLoop::Run(0.5);
    Do("CameraCloseUp(Pause,Path)");
    // The path is paused, so this half second must not move it beyond 50.
    FrameLoop::Run(0.5);
    EXPECT_TRUE(Holds("WaiteCameraPathValue(50,Path)"));
    EXPECT_FALSE(Holds("WaiteCameraPathValue(51,Path)"));
    Do("CameraCloseUp(Resume,Path)");
    FrameLoop::Run(0.5);
    Do("CameraCloseUp(Stop,Path)");
    EXPECT_EQ(camera.Mode(), CameraMode::None);
    // Stopping restores the rotation from before the path but not the position.
    EXPECT_NEAR(pose.Rotation().x, rotation.x, 1e-5);
    EXPECT_NEAR(pose.Position().y, 2, 1e-4) << "it stays where the path ended";

    SceneObject::Create("Film").AddComponent<TimelinePlayer>();
    Do("PlayTimeLine(Film,true)");
    ASSERT_TRUE(Camera::Main());
    // Moves the camera as a film would. Ending the timeline must give the field of view of 24 and
    // the height of 2 that the camera had when it began.
    Camera::Main()->fieldOfView = 80;
    pose.SetPosition({});
    Do("PlayTimeLine(Film,false)");
    EXPECT_EQ(Camera::Main()->fieldOfView, 24);
    EXPECT_NEAR(pose.Position().y, 2, 1e-4);
}

TEST_F(Actions, AnEffectGoesBackAfterItsTimeOrWithTheTutorial)
{
    Start();
    // Counts what hangs on the attach point of an object's view, which is where the effects are
    // put.
    const auto foams = [](const AbstractMoveable& object)
    {
        const MonoMoveable& view = Existing(MonoMoveableManager::Instance()->Find(object.GetGuid()));
        return Existing(TutorialHelper::GetBindPoint(view.sceneObject.Get(), "AttachPoint")).ChildCount();
    };
    // This effect lasts 1.5 s: it is there at 1.4 s and gone at 1.6 s. The duration 0 of the next
    // one sets no end, so it stays until the tutorial is over.
    Do("PlayEffect(Station,0,30,AttachPoint,130108,1500)");
    Do("PlayEffect(Player,1,AttachPoint,130108,0)");
    FrameLoop::Run(1.4);
    EXPECT_EQ(foams(At(0, 30)), 1);
    FrameLoop::Run(0.2);
    EXPECT_EQ(foams(At(0, 30)), 0);
    EXPECT_EQ(foams(battle->Chef()), 1);

    Start();
    for (int seat = 0; seat < 4; ++seat)
        EXPECT_EQ(foams(battle->Chef(seat)), 0);
}

} // namespace
} // namespace brigade

/*
 * Plays tutorial charts in test battles and judges them by the traces they leave: calls and events
 * the scripts noted, error lines, and the state of TutorialManager. Start files the chart text,
 * builds the battle, plays the steps asked for and throws away the calls made so far, so a test
 * reads what came after. Calls and Errors empty what they return, which makes the order of reads
 * matter. TutorialManager is one shared instance, so whatever a battle leaves in it would show in
 * the next.
 */
#include "tutorial/TutorialManager.h"

#include "battle/engine/GNS.h"
#include "battle/entities/player/Player.h"
#include "platform/FrameLoop.h"
#include "platform/ui/controls/Button.h"
#include "support/RecordingSdk.h"
#include "support/UiScene.h"
#include "tutorial/GameStateHelper.h"
#include "tutorial/TutorialTest.h"
#include "view/camera/CameraControl.h"

namespace brigade
{
namespace
{

using testing::AllOf;
using testing::Contains;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;

using Tutorials = TutorialTest;

// Frames of one second give ten steps of 0.1 each. One step of the first frame shows no plot, so
// nine come, and the tenth takes the first step of the second frame. At most 0.9 seconds of the
// wait pass there and 1.0 in the third, short of 2, so the last plot comes in the fourth. If a
// step got the whole frame's time, the wait would end in the second frame.
TEST_F(Tutorials, AFrameTakesTenStepsWithATenthOfItsTimeEach)
{
    const char* const plot = "Action:ShowPlot(1)";
    Start({},
          chart::Chain(
              {plot, plot, plot, plot, plot, plot, plot, plot, plot, plot, "Condition:WaiteForSeconds(2000)", plot}),
          0);
    // The comma runs the frame before Calls takes the list, so each count covers one frame.
    const auto plots = [&] { return FrameLoop::Run(1), std::ranges::count(Calls(), "show_plot(1)"); };
    EXPECT_EQ(plots(), 9);
    EXPECT_EQ(plots(), 1);
    EXPECT_EQ(plots(), 0);
    EXPECT_EQ(plots(), 1);
    EXPECT_FALSE(TutorialManager::Instance()->IsRunning());
}

TEST_F(Tutorials, TheBattleGoesOnWithoutABadChart)
{
    for (const auto& [text, error] : {std::pair("", "Empty graphml file: test"), std::pair("<graphml", "is refused")})
    {
        Start({}, text);
        EXPECT_THAT(Errors(), ElementsAre(HasSubstr(error)));
        EXPECT_FALSE(TutorialManager::Instance()->Gate());
        // All the steps that Start asks for were played despite the error, and the battle stands
        // at the next one.
        EXPECT_EQ(battle->Step(), Seconds(3.2) + 1);
    }
}

TEST_F(Tutorials, AScriptMayClearFromInsideAnAction)
{
    using namespace chart;
    // The recorder notes a call before it runs the hook, so show_plot(1) comes ahead of the calls
    // that Clear makes.
    scripts.Run("function hooks.show_plot() TutorialManager.Instance:Clear() end", "hook");
    Start({},
          Chart(Node("a", "rectangle", "Action:ShowPlot(1)") + Node("b", "rectangle", "Action:StartMission(2)") +
                Edge("s", "a") + Edge("s", "b") + Edge("a", "b")),
          0);
    FrameLoop::Run(0.1);
    // Node b has edges from both s and a, yet StartMission must not follow the clear; a second
    // frame shows that nothing resumes later.
    FrameLoop::Run(0.1);
    EXPECT_THAT(Calls(), ElementsAre("show_plot(1)", "TutorialHighlightUi(Hide)", "Close_ImageGuide()",
                                     "close_dialog_corner()"));
    EXPECT_THAT(Errors(), IsEmpty());
}

TEST_F(Tutorials, TheClearUpLeavesNothingWhetherTheKitchenStillStandsOrNot)
{
    // The final wait of 99 seconds outlasts the 3.2 seconds that Start plays, so the chart is
    // still running when the clear-up comes.
    const std::string busy =
        chart::Chain({"Action:PrepareTutorial", "Action:HighlightStation(0,50)", "Action:HighlightPos(30,0,30)",
                      "Action:StopFoodCreater", "Action:ShowBubble(1,100,10,key)", "Action:CloseGate(Gate1,35,5,45,55)",
                      "Action:HidePlayerArrow", "Action:UiShowView(Joystick)", "Action:NpcTalk(1,a,0)",
                      "Condition:WaiteForSeconds(99000)"});
    for (const bool kitchenStands : {true, false})
    {
        Start({}, busy);
        TutorialManager::SkipDialog = true;
        // Drops the lines of the start, so that the level check at the end of the round judges the
        // clear-up alone.
        log.lines.clear();
        if (kitchenStands)
        {
            TutorialManager::Instance()->Clear();
            EXPECT_FALSE(At(10, 60).HasRestrictHandler(battle->Chef().GetGuid()));
        }
        else
            battle.reset();

        EXPECT_THAT(Calls(), Contains("hide_guide_dialogue()"));
        for (const char* const name : {"GuideArrow", "GuideMarker", "Gate1"})
            EXPECT_FALSE(SceneManager::Find(name)) << name;
        // These values live outside the battle, so its end does not reset them by itself.
        EXPECT_EQ(GNS::ConveySpeedFactor, FP(1));
        EXPECT_TRUE(CameraControl::Instance()->EnableDrag);
        EXPECT_TRUE(TutorialManager::Instance()->ShowPlayerArrow);
        EXPECT_FALSE(TutorialManager::Instance()->IsRunning());

        // A late event must find no tutorial listener. Calls was emptied above, so the list would
        // show a reaction to it.
        scripts.Run("TutorialHelper.ReceiveMessage(80009)", "talk");
        GameStateHelper::PopAndApply();
        EXPECT_THAT(Calls(), IsEmpty());
        EXPECT_FALSE(Holds("WaiteForClick"));
        EXPECT_TRUE(Holds("WaiteForSeconds(0)"));
        EXPECT_TRUE(std::ranges::all_of(log.lines, [](const auto& line) { return line.level == LogLevel::Info; }));
    }
}

TEST_F(Tutorials, BetweenBattlesAScriptMayClearButStartNoChart)
{
    GraphContent::SetContent("test", chart::Chain({"Condition:WaiteForClick"}));
    // No battle exists here, as Start was not called. Clear must still work and reset SkipDialog,
    // while StartTutorial must raise an error that pcall catches, although a chart is on file.
    scripts.Run(R"(TutorialManager.SkipDialog = true
                   TutorialManager.Instance:Clear()
                   assert(not TutorialManager.SkipDialog)
                   assert(not pcall(function() TutorialManager.Instance:StartTutorial() end)))",
                "lobby");
    EXPECT_FALSE(TutorialManager::Instance()->IsRunning());
}

TEST_F(Tutorials, ScriptsRaiseEventsWithUpToFourArguments)
{
    struct Listener
    {
        std::string heard;
        void Hear(std::string_view text, int number, float part, bool flag)
        {
            heard += fmt::format("{0} {1} {2} {3}", text, number, part, flag);
        }
    } listener;
    const Subscription subscription = EventManager.Subscribe(1, Listen<&Listener::Hear>(&listener));
    // The outer table is spread into arguments, so the inner { 7, 8 } arrives as one table. The
    // last message has five values and must reach no listener, which is why a single 80016 is
    // noted.
    scripts.Run(R"(TutorialHelper.ReceiveMessage(1, { "a", 2, 0.5, true })
                   TutorialHelper.ReceiveMessage(80016, { { 7, 8 }, Vector2(1, 2) })
                   TutorialHelper.ReceiveMessage(80016, { 1, 2, 3, 4, 5 }))",
                "raise");
    EXPECT_EQ(listener.heard, "a 2 0.5 true");
    EXPECT_THAT(Calls(), ElementsAre("80016({7;8},<1 2>)"));
}

TEST_F(Tutorials, ScriptsUseTheHelpersAndCannotKeepTheGates)
{
    Start();
    // The 1 given to GetStation skips "any", and "70", "60" are tenths, which makes the place 7,
    // 6. SubArray counts from zero and takes -1 as up to the end, so 2 yields "cd"; asking for two
    // of one element is an error. The gates object fetched before Clear must refuse use
    // afterwards.
    scripts.Run(R"(
        local stove = TutorialHelper.GetStation({ "any", "70", "60" }, 1)
        assert(stove == TutorialHelper.GetStation(7, 6))
        TutorialHelper.DisableStation(stove:GetGuid())
        assert(stove:HasRestrictHandler(TutorialHelper.GetPlayer("1"):GetGuid()))
        assert(TutorialHelper.GetPlayer(0) == nil)
        assert(table.concat(TutorialHelper.SubArray({ "a", "b", "c", "d" }, 2, -1)) == "cd")
        assert(not pcall(TutorialHelper.SubArray, { "a" }, 0, 2))
        assert(not pcall(GameStateHelper.SetState, "Max_Number", true))
        TutorialHelper.GenerateOrder(Team.TeamA, 3, true)

        local gates = TutorialManager.Instance.Gate
        gates:AddGate("a", FPVector(3, 0, 3), FPVector(1, 1, 1))
        TutorialManager.Instance:Clear()
        assert(not pcall(function() gates:RemoveGate("a") end)))",
                "helpers");
    EXPECT_TRUE(Holds("HasOrder(42,52)"));
}

using Holes = UiSceneTest;

TEST_F(Holes, LetOnlyPressesInsideThemThroughTheShade)
{
    const TutorialPorts ports;
    // The shade is a child of the hole and spreads 2000 past it on every side, so it covers the
    // button at both clicked points. The hole alone decides which press gets through.
    ShowOnCanvas(R"({"name": "Behind", "anchor": "fill", "Graphic": {}, "Button": {}},
                    {"size": [100, 100], "Hole": {}, "children": [{"anchor": "fill", "margin": -2000, "Graphic": {}}]})");
    int presses = 0;
    Get<Button>("Behind").onClick.AddListener([&] { ++presses; });
    Click({800, 360});
    EXPECT_EQ(presses, 0);
    Click({660, 360});
    EXPECT_EQ(presses, 1);
}

using StepReports = RecordingSdkTest;

TEST_F(StepReports, GoToThreeChannelsAndMarkTheFirst)
{
    Start();
    TutorialManager::SaveStep(0);
    EXPECT_THAT(monitoring, IsEmpty());

    // Step 0 was not reported and did not use up the first-time mark either, so 7 still carries it
    // and 8 does not.
    TutorialManager::SaveStep(7);
    EXPECT_THAT(monitoring,
                Contains(AllOf(HasSubstr("START_GUIDE_EVENT"), HasSubstr(R"("guide_id":7,"first_time":true)"))));
    EXPECT_THAT(bridge->TakeRequests(), testing::IsSupersetOf({"traceEvent(2, 'Start_Guide_7', '{}')",
                                                               R"(traceEvent(6, 'start_guide', '{"guide_id":"7"}'))"}));
    monitoring.clear();
    TutorialManager::SaveStep(8);
    EXPECT_THAT(monitoring, Contains(AllOf(HasSubstr(R"("guide_id":8)"), Not(HasSubstr("first_time")))));
}

} // namespace
} // namespace brigade

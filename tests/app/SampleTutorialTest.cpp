/*
 * Plays the tutorial in the running application, mostly by key presses, and judges it by which
 * named objects are on the screen and what they say. The fixture holds the recurring moves:
 * reading a talk to its end, fetching the text of the current task and walking to the marker. The
 * first test goes the whole way from the offer to the banner, task by task. The others open the
 * tutorial by its button or set a chart of their own, and then skip, leave, queue talks or call
 * single actions.
 */
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/stages/TeamManager.h"
#include "support/app/AppTest.h"
#include "support/app/KeyboardChef.h"
#include "tutorial/ChartText.h"
#include "tutorial/TutorialManager.h"
#include "tutorial/chart/GraphContent.h"
#include "tutorial/chart/GraphmlParser.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::HasSubstr;

class SampleTutorial : public AppTest
{
protected:
    static bool IsShown(const std::string& name) { return RunningApp::Find(name) != nullptr; }

    /// Does what a chart might do now.
    static void Act(const char* action) { GraphmlParser::ParseFunction("Action", action)->Call("step"); }

    /// Waits for a talk, and reads it to its end. A press that still belonged to the work before does not end it
    /// unread.
    void Listen()
    {
        // A failed ASSERT in this helper leaves the helper alone, not the test that called it, so
        // later failures may merely follow from the first one reported.
        ASSERT_TRUE(app->RunUntil([] { return IsShown("Talk"); }, 5));
        // These presses come at once after the talk has appeared and must not end it. The pause
        // below then lets it accept the presses that read it.
        for (int press = 0; press < 3; ++press)
            app->Press(Key::Space);
        ASSERT_TRUE(IsShown("Talk"));
        app->Run(0.6);
        // Five presses are the limit, so a talk that does not close cannot hang the test. If
        // another talk was waiting, the loop may end with that one on the screen.
        for (int line = 0; line < 5 && IsShown("Talk"); ++line)
            app->Press(Key::Space);
    }

    /// The text of a key as the tutorial shows it, with the names of the controls.
    static std::string Explained(const std::string& key)
    {
        // The key is pasted between single quotes in the script, so it must contain neither a
        // quote nor a backslash.
        return RunningApp::Lua("return require('@Lua.tutorial.controls').Explain('" + key + "')");
    }

    /// The text of the task, once the chart has caught up.
    std::string Task()
    {
        // Each call lets the game run on for 0.1 seconds. Without a task on the screen the result
        // is empty, so a comparison fails with a readable message instead of looking for a missing
        // text.
        app->Run(0.1);
        return IsShown("Task") ? RunningApp::TextOf("Task/Card/Text") : "";
    }

    /// Runs into the closed gate, and then to the marker.
    void WalkThroughTheYard()
    {
        app->Hold(Key::D);
        app->Run(1.5);
        app->Release(Key::D);
        // After 1.5 seconds of walking right the chef must still be below 4, because the gate
        // holds him back. That makes the walk up to the marker begin from a known side.
        EXPECT_LT(KeyboardChef::Chef().Position().X, FP(4));
        app->Hold(Key::W);
        ASSERT_TRUE(app->RunUntil([] { return !IsShown("GuideMarker"); }, 2));
        app->Release(Key::W);
    }
};

TEST_F(SampleTutorial, IsOfferedAtTheFirstStartAndPlayedToItsEndByKeysAlone)
{
    Start({.offersTutorial = true}).EnterLobby();
    ASSERT_TRUE(app->RunUntil([] { return IsShown("Dialog"); }, 1));
    app->Press(Key::Return);

    // However slowly it loads, the stage makes no order before the chart has told it not to.
    for (int frame = 0; frame < 200 && !IsShown("Talk"); ++frame)
        app->Frame(0.2);
    EXPECT_FALSE(IsShown("Order"));
    Listen();
    EXPECT_EQ(Task(), Explained("tutorial_task_walk"));
    // Comparing with Explained alone would also pass if both sides still had an unfilled
    // placeholder, so the names of the keys are looked for once in plain text.
    EXPECT_THAT(Task(), HasSubstr("W A S D"));
    WalkThroughTheYard();

    // A key that is held when a talk begins does not carry the chef away.
    app->Hold(Key::A);
    ASSERT_TRUE(app->RunUntil([] { return IsShown("Spotlight"); }, 2));
    app->Run(0.3);
    // The key is still down here. The direction must nevertheless be zero while the spotlight is
    // shown.
    EXPECT_EQ(KeyboardChef::Chef().MoveDirection(), FPVector());
    app->Release(Key::A);
    Listen();

    KeyboardChef chef(*app);
    EXPECT_FALSE(chef.Use("p1", 2)) << "only the station under the arrow answers";
    ASSERT_TRUE(chef.WalkTo("t1"));
    EXPECT_EQ(RunningApp::TextOf("ControlTip"), app->Text("tutorial_tip_take"));

    // Each pair is the task expected before the step and the station that fulfils it. The potato
    // takes two uses of K1 under one task, so its pair stands twice, while the two uses for the
    // tomato are separate tasks.
    const std::pair<const char*, const char*> stew[] = {
        {"tomato", "t1"}, {"board", "K1"},       {"chop", "K1"},        {"pot", "V1"},
        {"potato", "p1"}, {"chop_potato", "K1"}, {"chop_potato", "K1"}, {"pot_again", "V1"},
        {"plate", "P1"},  {"wait", "V1"},        {"serve", "G1"}};
    for (const auto& [task, station] : stew)
    {
        EXPECT_EQ(Task(), Explained(std::string("tutorial_task_") + task));
        // Waiting is the one step that may go without a guide line; the others must show the way.
        EXPECT_TRUE(IsShown("GuideLine") || std::string_view(task) == "wait") << task;
        ASSERT_TRUE(chef.Use(station)) << task;
    }
    Listen();
    EXPECT_GT(TeamManager::Instance()->GetScore(Team::TeamA), 0);
    EXPECT_EQ(Task(), Explained("tutorial_task_dirty"));
    ASSERT_TRUE(chef.Use("G1"));
    EXPECT_EQ(Task(), Explained("tutorial_task_sink"));
    ASSERT_TRUE(chef.Use("S1"));
    app->Run(4.5);
    // The washing task must still stand after 4.5 seconds, before the closing talk is read.
    EXPECT_EQ(Task(), Explained("tutorial_task_washing")) << "it can be read";
    Listen();

    // The banner outlasts the end of the battle.
    app->Run(4);
    // The tutorial has already stopped while its banner is still up, so Return must work without a
    // running chart.
    EXPECT_FALSE(TutorialManager::Instance()->IsRunning());
    EXPECT_EQ(RunningApp::TextOf("Banner/Card/Title"), app->Text("tutorial_passed"));
    app->Press(Key::Return);
    app->WaitForState("GameMain");
    app->Run(0.2);
    EXPECT_TRUE(IsShown("Learn"));
    EXPECT_FALSE(IsShown("Dialog")) << "it is offered once";

    app->Click("Learn");
    ASSERT_TRUE(app->RunUntil([] { return IsShown("Talk"); }));
    // A player who has passed the tutorial and opens it again is greeted with a different text.
    EXPECT_EQ(RunningApp::TextOf("Talk/Words"), Explained("tutorial_hello_again"));
}

TEST_F(SampleTutorial, ItsTalksCanBeSkippedAndLeavingItMidwayLeavesNothingBehind)
{
    Start().EnterLobby();
    app->Click("Learn");
    app->WaitForState("GamePlay");
    ASSERT_TRUE(app->RunUntil([] { return IsShown("Talk"); }));
    // Opening and closing the menu in the middle of a talk must leave the talk there, since Skip
    // is clicked right afterwards.
    app->Press(Key::Escape);
    app->Click("Resume");
    app->Click("Skip");
    WalkThroughTheYard();
    // The time gives a later talk or spotlight the chance to appear. One click on Skip has to hold
    // for those too.
    app->Run(1.5);
    EXPECT_FALSE(IsShown("Talk"));
    EXPECT_FALSE(IsShown("Spotlight"));
    KeyboardChef chef(*app);
    ASSERT_TRUE(chef.Use("t1"));

    app->Press(Key::Escape);
    app->Click("Leave");
    app->WaitForState("GameMain");
    app->EnterBattle(1001);
    for (const char* const name : {"Task", "ControlTip", "GuideArrow", "GuideLine"})
        EXPECT_FALSE(IsShown(name)) << name;
    // In the tutorial this station refused the chef while the arrow pointed elsewhere. In an
    // ordinary battle it must answer, which shows that the restriction went with the tutorial.
    EXPECT_TRUE(chef.Use("p1"));
}

TEST_F(SampleTutorial, OneThatEndsWithoutABannerLeadsBackToTheLobby)
{
    Start().EnterLobby();
    app->Click("Learn");
    ASSERT_TRUE(app->RunUntil([] { return IsShown("Talk"); }));
    // The action ends the tutorial directly, so there is no banner whose Return key could lead to
    // the lobby. The way back has to come by itself.
    Act("EndGame");
    app->WaitForState("GameMain");
    EXPECT_TRUE(IsShown("Learn"));
}

TEST_F(SampleTutorial, AChartMayTalkBeforeItHasNamedAnyControl)
{
    Start().EnterBattle(1001);
    // The chart is a single talk, set within an ordinary battle, so no earlier step has prepared
    // anything for it.
    GraphContent::SetContent("talk", chart::Chain({"Action:NpcTalk(220101,tutorial_teacher,0,tutorial_hello)"}));
    TutorialManager::Instance()->StartTutorial();
    Listen();
    EXPECT_TRUE(KeyboardChef(*app).Use("p1"));
}

TEST_F(SampleTutorial, ATalkWhoseTextIsFaultyCanBeEnded)
{
    Start().EnterBattle(1001);
    // The faulty placeholder is expected to be reported as an error. What the test asks beyond
    // that is that the talk still opens, can be read away and gives the keys back to the chef.
    app->ExpectError("{9}");
    GraphContent::SetContent("talk", chart::Chain({"Action:NpcTalk(220101,tutorial_teacher,0,No {9} here)"}));
    TutorialManager::Instance()->StartTutorial();
    Listen();
    EXPECT_TRUE(KeyboardChef(*app).Use("p1"));
}

TEST_F(SampleTutorial, ATalkThatAnOlderChartCallsOpensBeginsWithItsFirstLine)
{
    Start().EnterBattle(1001);
    // Next is called straight after Open, with two lines at hand. It must bring the first line and
    // not pass over it to the second.
    app->Lua(R"(
        local lines = { "tutorial_hello", "tutorial_hello_2" }
        require("@Lua.tutorial.talk_panel"):Open(220101, "tutorial_teacher", 0, lines, false):Next())");
    EXPECT_EQ(RunningApp::TextOf("Talk/Words"), Explained("tutorial_hello"));
}

TEST_F(SampleTutorial, ATalkThatComesDuringAnotherIsReadNextOrSkippedWithIt)
{
    Start().EnterLobby();
    app->Click("Learn");
    ASSERT_TRUE(app->RunUntil([] { return IsShown("Talk"); }));
    const std::string first = RunningApp::TextOf("Talk/Words");
    Act("NpcTalk(220101,tutorial_teacher,0,tutorial_served)");
    // The second talk must wait: the words on the screen are still those of the first.
    EXPECT_EQ(RunningApp::TextOf("Talk/Words"), first);
    Listen();
    EXPECT_EQ(RunningApp::TextOf("Talk/Words"), Explained("tutorial_served"));
    // The joystick stays hidden from one talk to the next and returns after the last of them.
    EXPECT_FALSE(IsShown("Joystick"));
    Listen();
    EXPECT_TRUE(IsShown("Joystick"));

    // Each action is done twice, so two talks and two pictures are pending. The pictures take two
    // presses, whereas a single Skip does away with both talks.
    for (const char* const action : {"NpcTalk(220101,tutorial_teacher,0,tutorial_hello)", "ShowImageGuide(220102)"})
        for (int times = 0; times < 2; ++times)
            Act(action);
    EXPECT_TRUE(IsShown("Talk") && IsShown("PictureGuide")) << "it may be about the picture";
    app->Run(0.1);
    app->Press(Key::Space);
    EXPECT_TRUE(IsShown("PictureGuide"));
    app->Press(Key::Space);
    EXPECT_FALSE(IsShown("PictureGuide"));
    app->Click("Skip");
    EXPECT_FALSE(IsShown("Talk"));
    EXPECT_TRUE(IsShown("Joystick"));
}

TEST_F(SampleTutorial, ItsScriptsAlsoAnswerWhatItsOwnChartNeverAsks)
{
    Start().EnterLobby();
    app->Click("Learn");
    ASSERT_TRUE(app->RunUntil([] { return IsShown("Talk"); }));
    app->Click("Skip");
    app->Run(0.5);

    // The first pass closes the picture with a key. The second gives it 1000 as its time and
    // presses nothing: it is still there after 0.5 seconds and gone after 0.5 + 0.7 = 1.2.
    for (const bool isSeenOff : {true, false})
    {
        Act(isSeenOff ? "ShowImageGuide(220102)" : "ShowImageGuide(220102,1000)");
        app->Run(0.5);
        EXPECT_TRUE(IsShown("PictureGuide"));
        EXPECT_FALSE(IsShown("Joystick"));
        if (isSeenOff)
            app->Press(Key::Space);
        app->Run(0.7);
        EXPECT_FALSE(IsShown("PictureGuide"));
        EXPECT_TRUE(IsShown("Joystick"));
    }

    // The board is bare.
    Act("ShowEmptyContainerCapacity(80,50)");
    app->Run(0.1);
    EXPECT_TRUE(IsShown("FoodRoom"));
    // Food that appears at the same place takes away the mark for the free room.
    Act("EmergeFood(80,50,10)");
    app->Run(0.1);
    EXPECT_FALSE(IsShown("FoodRoom"));
}

} // namespace
} // namespace brigade

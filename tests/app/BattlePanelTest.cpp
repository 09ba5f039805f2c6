/*
 * Plays whole battles through the running app and checks what the player sees and hears: the menu,
 * touch and keys, marks over food, orders, rounds, the result and the layout on odd screens. Enter
 * takes a test from the lobby into a stage with a fixed seed and returns once the chef can be
 * steered. It uses an app that is already running, so a test may call Start with its own screen
 * size first, or call Enter several times. The checks read the UI by object name and compare it
 * with the battle's own state.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderBaseMode.h"
#include "battle/orders/OrderManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "battle/stages/modes/CustomerRaceMode.h"
#include "client/states/GameStateManager.h"
#include "core/Clock.h"
#include "events/EventBus.h"
#include "events/EventViewToView.h"
#include "framework/sound/AudioManager.h"
#include "platform/input/Input.h"
#include "platform/input/KeyboardLayout.h"
#include "platform/input/Lifecycle.h"
#include "platform/render/Camera.h"
#include "platform/scene/RectTransform.h"
#include "platform/scene/SceneManager.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"
#include "platform/ui/Canvas.h"
#include "platform/ui/CanvasGroup.h"
#include "platform/ui/PointerHandler.h"
#include "support/Plugged.h"
#include "support/app/AppTest.h"
#include "support/app/KeyboardChef.h"
#include "support/battle/LocalBattle.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"

#include <iostream>

namespace brigade
{
namespace
{

class BattlePanel : public AppTest
{
protected:
    enum class Company
    {
        Alone,
        Robots ///< the stage's fixed ones, so that the battle is the same each time
    };

    /// Runs until play has begun.
    void Enter(int stage, Company company)
    {
        (app ? *app : Start()).EnterLobby();
        // The test tables go in before the room is set up, so that the room and the battle are
        // made from them.
        UseTestTables();
        GameRoom::Instance()->InitStandAloneRoom(stage, true);
        // With the same seed and the same robots, two battles run alike, which the comparison of
        // hashes needs.
        GameRoom::Instance()->Seed = 7;
        if (company == Company::Robots)
            GameRoom::Instance()->InitLicenseRobot();
        GameStateManager::Instance()->ChangeState2GamePlay(LockStepMode::Local);
        app->WaitForState("GamePlay");
        // A failed ASSERT leaves Enter alone, not the test that called it.
        ASSERT_TRUE(app->RunUntil([] { return Engine().CheckCanInput(); }));
        app->Run(0.2);
    }

    static EngineBattle& Engine() { return *EngineBattle::Instance(); }

    static constexpr int PotBoils = 190232, ButtonClicks = 170101;

    // Starts the sound anew and reads its loudness. It tells whether such a sound can be heard
    // now, not whether one was already playing.
    static float LoudnessOf(int sound) { return AudioManager::Instance()->PlaySound(sound, false, 0)->Loudness(); }

    bool Appears(const std::string& name, double seconds)
    {
        return app->RunUntil([&] { return RunningApp::Find(name) != nullptr; }, seconds);
    }

    bool Announces(const std::string& text, double seconds)
    {
        // The banner is looked for first, since it comes and goes and its text can be read just
        // while it is there.
        return app->RunUntil([&] { return RunningApp::Find("Banner") && RunningApp::TextOf("Banner") == text; },
                             seconds);
    }
};

TEST_F(BattlePanel, TheMenuStopsALocalBattleAndForgetsWhatIsPressedMeanwhile)
{
    Enter(1001, Company::Alone);
    ASSERT_TRUE(KeyboardChef(*app).WalkTo("t1"));

    app->Click("Menu");
    // Read after the menu has opened, so the steps up to then do not count.
    const int step = Engine().StepCountClient();
    // The chef stands at t1, where this key would take food. The check for empty hands after the
    // pause shows that the press was not kept.
    app->Press(Key::J);
    app->Run(3);
    EXPECT_EQ(Engine().StepCountClient(), step);
    EXPECT_EQ(LoudnessOf(PotBoils), 0);
    EXPECT_GT(LoudnessOf(ButtonClicks), 0);

    app->Press(Key::Escape);
    app->Run(1);
    // One second of play gives about 32 steps. Catching up on the 3 seconds of the pause would
    // give about 128.
    EXPECT_NEAR(Engine().StepCountClient(), step + 32, 3) << "the pause is not caught up on";
    EXPECT_GT(LoudnessOf(PotBoils), 0);
    EXPECT_FALSE(KeyboardChef::Chef().HasContent());

    // Opens the menu again, so that the battle is left while it is stopped. Time and sound must
    // still run in the lobby.
    app->Press(Key::Escape);
    app->Click("Leave");
    app->WaitForState("GameMain");
    EXPECT_EQ(Clock::TimeScale(), 1);
    EXPECT_GT(LoudnessOf(PotBoils), 0);
    EXPECT_FALSE(RunningApp::Find("Scoreboard"));
}

TEST_F(BattlePanel, ALocalBattleThatIsLeftAloneWaitsInItsMenu)
{
    // Counts the battle steps that pass while the app runs for that long.
    const auto stepsIn = [&](double seconds)
    {
        const int step = Engine().StepCountClient();
        app->Run(seconds);
        return Engine().StepCountClient() - step;
    };
    Enter(1001, Company::Alone);
    // Both ways of leaving are tried with false for away and true for back. SetPaused means the
    // reverse, so a lambda turns its argument round; the plus makes it a function pointer, which
    // gives both entries one type.
    for (const auto leave : {&Lifecycle::SetFocus, +[](bool isBack) { Lifecycle::SetPaused(!isBack); }})
    {
        leave(false);
        EXPECT_EQ(stepsIn(3), 0);
        leave(true);
        EXPECT_EQ(stepsIn(1), 0) << "until the player resumes";
        app->Click("Resume");
        // Well below the 32 or so steps of a full second, which leaves room for the resuming
        // itself.
        EXPECT_GT(stepsIn(1), 20);
    }

    // Whoever leaves while it loads misses nothing either.
    app->EnterLobby();
    GameRoom::Instance()->InitStandAloneRoom(1001, true);
    GameStateManager::Instance()->ChangeState2GamePlay(LockStepMode::Local);
    // One frame lets the change of state begin, so the focus is lost during loading and not before
    // it.
    app->Frame();
    Lifecycle::SetFocus(false);
    app->WaitForState("GamePlay");
    EXPECT_EQ(stepsIn(3), 0);
    Lifecycle::SetFocus(true);
    app->Click("Resume");
    EXPECT_GT(stepsIn(1), 20);
}

TEST_F(BattlePanel, OneFingerSteersWhileAnotherPresses)
{
    Enter(1001, Company::Alone);
    // Each event gets a frame of its own, so that the game handles them one after the other.
    const auto touch = [&](InputEvent::Kind kind, int finger, Vector2 position)
    {
        Input::Post({.kind = kind, .position = position, .pointerId = finger});
        app->Frame();
    };
    using enum InputEvent::Kind;

    // Up to the crates.
    const FP start = KeyboardChef::Chef().Position().Z;
    // Finger 0 stays down from here to the end. Its move by 60 upwards steers the chef towards
    // greater Z, while finger 1 presses and lifts on the button.
    touch(PointerDown, 0, {200, 200});
    touch(PointerMove, 0, {200, 260});
    app->Run(1);
    touch(PointerDown, 1, RunningApp::MiddleOf("ButtonA"));
    touch(PointerUp, 1, RunningApp::MiddleOf("ButtonA"));
    app->Run(0.5);
    EXPECT_GT(KeyboardChef::Chef().Position().Z, start + 1);
    EXPECT_TRUE(KeyboardChef::Chef().HasContent());

    // A stick that the tutorial takes away is let go.
    touch(PointerMove, 0, {200, 140});
    // The stick now points down, so the chef is walking when it is taken away.
    app->Run(0.1);
    EventManager.DispatchEvent(EventViewToView::EVT_HIDE_UI_VIEW, "Joystick");
    app->Run(0.3);
    // The position is taken 0.3 seconds after the stick went, which gives the chef time to halt.
    // From then on it must not change at all.
    const FPVector stop = KeyboardChef::Chef().Position();
    app->Run(0.5);
    EXPECT_EQ(KeyboardChef::Chef().Position(), stop);
    EXPECT_FALSE(RunningApp::Find("Joystick"));

    // The finger is still on the stick.
    EventManager.DispatchEvent(EventViewToView::EVT_SHOW_UI_VIEW, "Joystick");
    app->Run(0.4);
    // No new PointerDown has been sent, so the chef moves because the finger that is still held
    // counts again.
    EXPECT_NE(KeyboardChef::Chef().Position(), stop);
}

// A layout that prints Z on the W key and Q on the A key; the other keys keep their usual letters.
struct FrenchKeyboard : Plugged<KeyboardLayout>
{
    std::string LetterOn(Key key) const override
    {
        return key == Key::W ? "Z" : key == Key::A ? "Q" : KeyboardLayout::LetterOn(key);
    }
};

TEST_F(BattlePanel, NamesTheKeysAsTheKeyboardHasThemPrinted)
{
    // Made before the battle, so the labels are built with this layout.
    const FrenchKeyboard keyboard;
    Enter(1001, Company::Alone);
    std::string caps;
    // Read in this order the caps spell Z, Q, S, D and then J for the button.
    for (const char* const cap : {"Joystick/W", "Joystick/A", "Joystick/S", "Joystick/D", "ButtonA/Keys"})
        caps += app->TextOf(cap);
    EXPECT_EQ(caps, "ZQSDJ");
    app->Press(Key::Escape);
    // A position of 0 means that the card's text begins with this line, whatever follows it.
    EXPECT_EQ(app->TextOf("Card/Keys").find(app->Text("battle_help_keys", {"Z Q S D", "J", "K"})), 0u);
}

TEST_F(BattlePanel, MarksFollowAPotFromRawToBurntAndGoWithTheFood)
{
    Enter(1001, Company::Alone);
    KeyboardChef chef(*app);
    // The food goes to V1 straight from t1 first. There the key brings up a speech bubble instead
    // of starting to cook, and after K1 the same place accepts it.
    ASSERT_TRUE(chef.Use("t1") && chef.WalkTo("V1"));
    app->Press(Key::J);
    ASSERT_TRUE(Appears("Speech", 1));
    EXPECT_EQ(app->TextOf("Speech"), app->Text("Battle_Error_Prompt_5"));

    ASSERT_TRUE(chef.Use("K1") && chef.Use("K1") && chef.Use("V1"));
    EXPECT_TRUE(Appears("ProgressBar", 1));
    EXPECT_TRUE(Appears("FoodIcons", 1));
    // Awaited in this order, with up to 30 seconds for each. A missing mark ends the test here, as
    // the later ones depend on it.
    for (const char* const state : {"Status/Done", "Status/Warning", "Status/Burnt"})
        ASSERT_TRUE(Appears(state, 30)) << state;

    // Takes the burnt food out of V1 and away to X1. The marks belong to the food, so none may
    // stay behind at V1.
    ASSERT_TRUE(chef.Use("V1") && chef.Use("X1"));
    app->Run(2);
    for (const char* const mark : {"ProgressBar", "FoodIcons", "Status", "Speech"})
        EXPECT_FALSE(RunningApp::Find(mark)) << mark;
}

TEST_F(BattlePanel, ABubbleNearTheUpperEdgeLeavesTheOrdersLegibleAndPointsAtItsSpeaker)
{
    Enter(1007, Company::Alone);
    const auto areaOf = [](const char* name)
    { return RunningApp::AreaOf(*RunningApp::Find(name)->GetComponent<RectTransform>()); };
    const MonoMoveableManager& views = *MonoMoveableManager::Instance();
    MonoMoveable& table = *views.Find(LocalBattle::StationOf("T1").GetGuid());
    // Called on the view directly, so the bubble appears without any play that would lead to it.
    table.OnShowDialogTips("Interactive_Prompts_8");
    app->Run(0.5);
    // Screen heights grow upwards: the bubble's top must stay under the cards' lower edge, and the
    // tail must reach below the bubble yet end above the table.
    EXPECT_LT(areaOf("Speech/Bubble").max.y, areaOf("OwnOrders/Card").min.y);
    EXPECT_LT(areaOf("Speech/Tail").min.y, areaOf("Speech/Bubble").min.y);
    EXPECT_GT(areaOf("Speech/Tail").min.y, Camera::Main()->WorldToScreenPoint(table.Position()).y);
}

TEST_F(BattlePanel, FiveOrdersAreHardlySmallerThanTwoAndKeepTheirSizeWhileOneIsReplaced)
{
    Enter(1001, Company::Alone);
    const auto orders = [] { return OrderManager::Instance()->GetOrders(Team::TeamA); };
    // Repeats the first order's formula until there are five, so at least one order must be left
    // when this is called.
    const auto fillUp = [&]
    {
        while (orders().size() < 5)
            OrderManager::Instance()->GenerateOrder(orders().front()->Formula(), Team::TeamA, nullptr, false);
    };
    const auto iconSize = []
    { return RunningApp::AreaOf(*RunningApp::Find("OwnOrders/Known/Icon")->GetComponent<RectTransform>()).Size().x; };

    ASSERT_EQ(orders().size(), 2U);
    const float large = iconSize();
    fillUp();
    app->Run(1);
    const float size = iconSize();
    // If the icons are 100 wide with two orders, they must be more than 80 wide with five.
    EXPECT_GT(size, 0.8F * large);

    // The next order comes a second after a serve.
    OrderManager::Instance()->Mode()->RemoveOrder(orders()[1], true);
    // Four orders remain until frame 30, when the fifth returns. The icons may not change by more
    // than 1 in that gap, neither growing for four nor jumping at the refill.
    for (int frame = 0; frame < 60; ++frame)
    {
        if (frame == 30)
            fillUp();
        app->Frame();
        EXPECT_NEAR(iconSize(), size, 1) << frame;
    }
    // The removed order's card must be gone by now, or the row would have six.
    EXPECT_EQ(RunningApp::Find("OwnOrders")->GetTransform().ChildCount(), 5);

    while (orders().size() > 2)
        OrderManager::Instance()->Mode()->RemoveOrder(orders().back(), true);
    // Once the row stays at two orders, the icons have time to grow back to their first size.
    app->Run(4);
    EXPECT_NEAR(iconSize(), large, 1);
}

TEST_F(BattlePanel, ACustomerRaceKeepsItsSecretAndCountsItsRounds)
{
    Enter(1002, Company::Robots);
    const Transform& row = RunningApp::Find("OwnOrders")->GetTransform();
    // Searches the description of the whole UI, so the secret's text counts wherever it is shown.
    const auto showsSecret = []
    { return RunningApp::DescribeUi().find(RunningApp::Text("battle_order_secret")) != std::string::npos; };
    EXPECT_TRUE(showsSecret());
    EXPECT_TRUE(RunningApp::Find("Wish"));
    EXPECT_EQ(app->TextOf("Scoreboard/Caption"), app->Text("battle_round_of", {"1", "3"}));
    // The secret comes out during the round, and the last check finds a secret again in round 2.
    EXPECT_TRUE(app->RunUntil([&] { return !showsSecret(); }, 120));

    ASSERT_TRUE(Announces(app->Text("battle_round", {"2"}), 130));
    // The caption, the score and the cards are read 2 seconds after the banner's text appears,
    // when the new round is in place.
    app->Run(2);
    EXPECT_EQ(app->TextOf("Scoreboard/Caption"), app->Text("battle_round_of", {"2", "3"}));
    EXPECT_EQ(app->TextOf("Rival/Value"), std::to_string(TeamManager::Instance()->GetScore(Team::TeamB)));
    EXPECT_EQ(row.ChildCount(), std::ssize(OrderManager::Instance()->GetOrders(Team::TeamA)));
    EXPECT_TRUE(showsSecret());
}

TEST_F(BattlePanel, ACurtainHidesHowANewRoundIsSetUp)
{
    Enter(1002, Company::Robots);
    auto& race = dynamic_cast<CustomerRaceMode&>(*LogicStageManager::Instance()->RaceMode());
    const auto darkness = []
    {
        SceneObject* const curtain = RunningApp::Find("Curtain");
        // A missing curtain counts as fully clear.
        return curtain ? curtain->GetComponent<CanvasGroup>()->alpha : 0;
    };

    // In frames as long as these, the battle falls behind the clock.
    race.SetSeconds(100);
    float before = 0;
    // The round has to change within 200 frames of 0.1, which is 20 seconds.
    for (int frame = 0; frame < 200 && race.CurrentRound() == 1; ++frame)
    {
        // Read ahead of the frame, so when the loop ends this is how dark it was just before the
        // round changed. It must be 1: the curtain was fully closed by then.
        before = darkness();
        app->Frame(0.1);
    }
    EXPECT_EQ(race.CurrentRound(), 2);
    EXPECT_EQ(before, 1);
    app->Run(1);
    EXPECT_EQ(darkness(), 0);

    // A battle that ends meanwhile has no next round.
    race.SetSeconds(100);
    ASSERT_TRUE(app->RunUntil([&] { return darkness() == 1; }, 10));
    // Ends the battle while the curtain is closed. It has to open even though no round follows.
    Engine().SetEnginePeriod(EnginePeriod::FlagEnd);
    app->Run(1);
    EXPECT_EQ(darkness(), 0);
}

TEST_F(BattlePanel, WhoeverIsOutOfALiveRaceMayWatchOrGoToTheResult)
{
    Enter(1003, Company::Robots);
    ASSERT_TRUE(Announces(app->Text("battle_you_are_out"), 100));
    EXPECT_EQ(app->TextOf("Clock"), "0:00");
    EXPECT_FALSE(RunningApp::Find("ButtonA"));

    // The camera hardly moves, since the picture shows all four kitchens.
    const auto watched = [&]
    {
        // The expected text comes from the chef whom the player's own view observes now, so label
        // and camera target are checked against each other.
        const int guid = MonoMoveableManager::Instance()->GetSelfPlayer()->ObserverTargetGuid;
        const auto* const chef = dynamic_cast<const Player*>(MoveableManager::Instance()->GetMoveable(guid));
        return chef ? app->Text("battle_watching", {chef->GetRoomPlayer()->playerName}) : "nobody";
    };
    app->Run(6);
    const std::string first = app->TextOf("Out/Watch");
    EXPECT_EQ(first, watched());
    app->Click("Watch");
    app->Frame();
    // The click must lead to another chef, and the label must name that one.
    EXPECT_NE(app->TextOf("Out/Watch"), first);
    EXPECT_EQ(app->TextOf("Out/Watch"), watched());
    app->Click("Finish");
    app->WaitForState("GameMain");
    EXPECT_TRUE(Appears("Continue", 1));
}

TEST_F(BattlePanel, AnAdventureShowsItsStarsAndTheCatsOrder)
{
    Enter(1006, Company::Alone);
    EXPECT_EQ(app->TextOf("Goal/Value"), "0 / 30");
    // The 40 points pass the first goal of 30, so the next goal of 150 is shown.
    TeamManager::Instance()->AddScore(Team::TeamA, 40, 0);
    app->Run(0.2);
    EXPECT_EQ(app->TextOf("Goal/Value"), "40 / 150");
    EXPECT_TRUE(Appears("Wish", 125));
}

TEST_F(BattlePanel, ChangesNoHash)
{
    // Plays a stage for at least 600 steps, with a script run at the start. The step count is
    // returned along with the hash, since hashes can be compared just for the same step.
    const auto hashAfterAWhile = [&](int stage, const char* script)
    {
        Enter(stage, Company::Robots);
        RunningApp::Lua(script);
        EXPECT_TRUE(app->RunUntil([] { return Engine().StepCountClient() >= 600; }));
        return std::pair(Engine().StepCountClient(), EvolutionManager::GetCurrentFrameHash());
    };
    // The two runs of a stage differ in the script alone, so unequal results mean that the panel
    // has reached into the battle.
    for (const int stage : {1001, 1002, 1005})
        EXPECT_EQ(hashAfterAWhile(stage, ""), hashAfterAWhile(stage, "BackPanel(30001027)")) << stage;
}

TEST_F(BattlePanel, ANarrowScreenShowsTheWholeKitchen)
{
    // Started here so that Enter finds this app and keeps its 4:3 screen.
    Start({.width = 1024, .height = 768});
    Enter(1001, Company::Alone);
    ASSERT_TRUE(Camera::Main());
    for (const Station* const station : MoveableManager::Instance()->GetAllStation())
    {
        const FPVector place = station->Position();
        // Just the sideways place matters, so a fixed height of 1 stands in for the station's own.
        const float x = Camera::Main()->WorldToScreenPoint({place.X.AsFloat(), 1, place.Z.AsFloat()}).x;
        EXPECT_TRUE(x > 0 && x < 1024) << station->Key();
    }
}

/// The buttons of the login, the lobby and a battle that a long screen's notch would cover.
std::string ButtonsUnderANotch()
{
    // Buttons have to lie between 62 and 1498, as either side may have the notch.
    constexpr int Width = 1560, Notch = 62;
    RunningApp app({.width = Width});
    std::string covered;
    const auto look = [&]
    {
        app.Run(2);
        // The search serves as a loop: the predicate returns false each time, so it goes on
        // through the components and collects names on the way.
        SceneManager::FindComponent<Component>(
            [&](const Component& component)
            {
                const auto* const rect = component.Object().GetComponent<RectTransform>();
                // A button is an active component that handles the pointer and has a place on the
                // screen.
                if (!rect || !component.IsActiveAndEnabled() || !dynamic_cast<const PointerHandler*>(&component))
                    return false;
                const UiRect area = RunningApp::AreaOf(*rect);
                if (area.min.x < Notch || area.max.x > Width - Notch)
                    covered += component.Object().Name() + ' ';
                return false;
            });
    };
    app.WaitForState("GameLogin");
    look();
    app.EnterLobby();
    look();
    app.EnterBattle(1001);
    look();
    return covered;
}

TEST_F(BattlePanel, ALongScreenKeepsItsButtonsClearOfTheNotch)
{
    // In this style the child process starts the test program afresh instead of going on from a
    // copy of this one.
    GTEST_FLAG_SET(death_test_style, "threadsafe"); // a process asks for the notch only once
    // The child prints the covered buttons and leaves at once. The pattern allows nothing after
    // the colon and space, so a single name fails the test and shows up in its message.
    EXPECT_EXIT((std::cerr << "covered: " << ButtonsUnderANotch(), std::_Exit(0)), testing::ExitedWithCode(0),
                "covered: $");
}

} // namespace
} // namespace brigade

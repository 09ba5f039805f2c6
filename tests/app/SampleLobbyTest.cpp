/*
 * Drives the running app from login through lobby, battle, result and restaurant, with keys,
 * clicks, taps and script snippets in place of a person. The fixture starts the app, steers the
 * focus ring and ends battles with chosen scores; the tests then read labels, scene objects,
 * script values and the log. Starting again with the same data folder stands for a restart, which
 * is how lasting settings are checked. The online tests put a local socket server behind the
 * gateway setting and must update it in turn with the app's frames, or no answer would arrive.
 */
#include "battle/engine/EngineBattle.h"
#include "framework/sound/AudioManager.h"
#include "platform/audio/AudioSource.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/scene/Transform.h"
#include "platform/ui/EventSystem.h"
#include "support/TemporaryFolder.h"
#include "support/app/AppTest.h"
#include "support/battle/LocalBattle.h"
#include "support/net/WireServer.h"

#include <fmt/format.h>
#include <gtest/gtest.h>

#include <thread>

#include "msg.pb.h"

namespace brigade
{
namespace
{

class SampleLobby : public AppTest
{
protected:
    // Starts the app afresh on each call, so a test may call it repeatedly. What is meant to last
    // between two calls has to lie in the data folder passed in the options.
    void LogIn(AppOptions options = {})
    {
        Start(std::move(options)).WaitForState("GameLogin");
        app->Click("Guest");
        app->WaitForState("GameMain");
    }

    void Press(std::initializer_list<Key> keys)
    {
        for (const Key key : keys)
            app->Press(key);
    }

    /// Presses arrows until the ring is on that control.
    void GoTo(const std::string& control)
    {
        // The ring is a child of the control that has the focus, so its parent's name tells where
        // it is.
        const auto isThere = [&]
        { return app->Find("FocusRing")->GetTransform().Parent()->Object().Name() == control; };
        // Thirty presses are the limit, so a control out of reach fails the expectation below
        // instead of looping on.
        for (int presses = 0; presses < 30 && !isThere(); ++presses)
        {
            // Goes along the longer distance first: a way of (120, -40) presses the right arrow,
            // (30, -40) the down arrow. The way is measured anew before each press, since a press
            // may also scroll the list.
            const Vector2 way = RunningApp::MiddleOf(control) - RunningApp::MiddleOf("FocusRing");
            if (std::abs(way.x) > std::abs(way.y))
                app->Press(way.x > 0 ? Key::RightArrow : Key::LeftArrow);
            else
                app->Press(way.y > 0 ? Key::UpArrow : Key::DownArrow);
        }
        EXPECT_TRUE(isThere()) << control;
    }

    void Tap(Vector2 position)
    {
        // Down and up fall into separate frames at the same place, which makes it a tap and not a
        // drag.
        for (const auto kind : {InputEvent::Kind::PointerDown, InputEvent::Kind::PointerUp})
        {
            Input::Post({.kind = kind, .position = position, .pointerId = 0});
            app->Frame();
        }
    }

    /// Ends the battle that is loading with these scores, and waits until its result has been counted up. The deed is
    /// what `player`, whose chef is `chef`, did in it.
    void EndBattleWith(int ownScore, int rivalScore, const std::string& deed)
    {
        app->WaitForState("GamePlay");
        ASSERT_TRUE(app->RunUntil([] { return EngineBattle::Instance()->CheckCanInput(); }));
        // Provides the names deeds, player, chef and mate as locals for the snippet that follows
        // in the same chunk. An empty deed just leaves them unused.
        app->Lua("local deeds, player = GameInfoRecorder.Instance, GameRoom.Instance.SelfPlayer.playerId "
                 "local chef, mate = MoveableManager.Instance:GetPlayerByIndex(0), "
                 "MoveableManager.Instance:GetPlayerByIndex(1) " +
                 deed);
        // A deed may set timers, as the fetching ones do. They have to go off before the battle is
        // ended below.
        app->Run(0.5);
        app->Lua(fmt::format("TeamManager.Instance:AddScore(Team.TeamA, {}, 0) "
                             "TeamManager.Instance:AddScore(Team.TeamB, {}, 0) "
                             "LogicStageManager.Instance.RaceMode:SetDone()",
                             ownScore, rivalScore));
        app->WaitForState("GameMain");
        app->Run(1.5);
    }

    /// The server's sockets are real, so its answers may take any number of frames.
    void RunUntil(WireServer& server, const std::function<bool()>& isDone)
    {
        // Gives up after 2500 frames. With a sleep of a millisecond in each, the sockets get at
        // least two and a half seconds of real time, however fast the frames are.
        for (int frames = 0; frames < 2500 && !isDone(); ++frames)
        {
            server.Update();
            app->Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        EXPECT_TRUE(isDone());
    }

    static int StarsShown(const std::string& row)
    {
        const auto nodes = RunningApp::Find(row)->GetComponentsInChildren<Transform>();
        // A star that has been earned has a node called "Won" somewhere below the row, so counting
        // these gives the stars. The row itself must exist, as the result of Find is used
        // unchecked.
        return std::ranges::count(nodes, "Won", [](const Transform* node) { return node->Object().Name(); });
    }
};

TEST_F(SampleLobby, KeysAloneChooseAChefAndAStageAndOnlyThePanelInFrontHearsThem)
{
    Start().WaitForState("GameLogin");
    // Fixes the chosen stage before the lobby opens, so that the arrow presses below start from a
    // known place.
    app->Lua("require('@Lua.core.profile').ChooseStage(1001)");
    app->Run(1);
    EXPECT_EQ(app->Find("Guest")->GetTransform().LocalScale().x, 1) << "the title has made its entrance";
    Press({Key::Return});
    app->WaitForState("GameMain");
    app->Run(1);

    // Return answers the dialog, not the Play button behind it.
    Press({Key::Escape});
    app->Run(0.5);
    // The left arrow moves to the dialog's other answer, and Return takes it. The dialog goes away
    // and the state stays the same, so neither key reached the panel behind.
    Press({Key::LeftArrow, Key::Return});
    EXPECT_FALSE(app->Find("Dialog"));
    EXPECT_EQ(app->State(), "GameMain");

    // From Play up to the switch, on to the cards, and past them to the chef's arrow.
    Press({Key::UpArrow, Key::Space, Key::UpArrow});
    EXPECT_EQ(app->Lua("return require('@Lua.lobby.stages').wantsSolo"), "true");
    GoTo("Next");
    Press({Key::Return});
    GoTo(fmt::format("Stage{}", Stages::Endless));
    Press({Key::Return, Key::Return});
    app->WaitForState("GamePlay");
    // Several results of a script come back joined by tabs: the stage, a single player because of
    // the solo switch, and whether his skin is that of the second chef, which one press on the
    // arrow has chosen.
    EXPECT_EQ(app->Lua("local room, second = GameRoom.Instance, require('@Lua.core.profile').Chefs[2] "
                       "return room.StageId, #room:GetPlayer(), room.SelfPlayer.HeroDisplay.Id_key == second.skin"),
              fmt::format("{}\t1\ttrue", Stages::Endless));
}

TEST_F(SampleLobby, AnEmblemSwingsWhileItsStageIsChosenAndThenStandsUpright)
{
    LogIn();
    const std::string first = fmt::format("Stage{}", Stages::ScoreRace);
    app->Click(first);
    app->Run(0.4);
    // The reference is kept across the next click, so choosing another stage must not rebuild the
    // first card.
    const Transform& emblem = app->Find(first + "/Emblem")->GetTransform();
    EXPECT_NE(emblem.LocalRotation(), Quaternion());
    app->Click(fmt::format("Stage{}", Stages::LiveRace));
    // There is no waiting between the click and this check: the emblem has to be upright at once
    // and not swing out.
    EXPECT_EQ(emblem.LocalRotation(), Quaternion());
}

TEST_F(SampleLobby, ManyStagesScrollAndTheChosenOneShows)
{
    Start().WaitForState("GameLogin");
    // Puts twenty more rows in front of the last one, while the app is still at the login, so that
    // the last card ends up outside the visible part. The list grows as it is copied: with three
    // rows left, i = 4 reads the copy that i = 1 has just added.
    const std::string last = "Stage" + app->Lua(R"(
        local all = require("@Lua.lobby.stages").All
        local last = table.remove(all)
        for i = 1, 20 do
            table.insert(all, { id = all[i].id, color = all[i].color })
        end
        table.insert(all, last)
        return last.id)");
    app->EnterLobby();
    app->Run(1);
    EXPECT_FALSE(app->CanClick(last));

    // From Play past the switch into the list, and down to its end.
    Press({Key::UpArrow, Key::UpArrow});
    GoTo(last);
    EXPECT_TRUE(app->CanClick(last));
    Press({Key::Return});

    // Opening the panel again must bring the chosen card into view without any key being pressed.
    app->Lua("require('@Lua.lobby.lobby_panel'):Open()");
    app->Run(1);
    EXPECT_TRUE(app->CanClick(last));
    Press({Key::UpArrow});
    GoTo("Settings");
    EXPECT_FALSE(app->CanClick(last)) << "the arrows leave the list only at its top";

    // A drag pulls the list and presses nothing; a finger that slips a little does.
    const Vector2 card = app->MiddleOf("Restaurant");
    app->Drag(card, card + Vector2{0, -60});
    EXPECT_LT(app->MiddleOf("Restaurant").y, card.y);
    app->Run(1);
    // Starts from the point measured before the first drag, so within the second that has passed
    // the card must have come back under it. Ten units are too few for a drag and count as a
    // press, sixty were not.
    app->Drag(card, card + Vector2{0, -10});
    app->WaitForState("GameRestaurant");
    // The threshold is static and outlives the panel, so leaving the lobby has to restore the
    // default for the other screens.
    EXPECT_EQ(EventSystem::DragThreshold, EventSystem::DefaultDragThreshold);
}

TEST_F(SampleLobby, NobodyHasADoubleInTheOwnTeam)
{
    LogIn();
    // Plays the stage thirty times, to catch a double that turns up in just some line-ups. The key
    // joins team and picture, so the same look in the rival team is no double; three equal members
    // of one team would count as two. The second result shows that there really were four players
    // to compare.
    EXPECT_EQ(app->Lua(R"(
        local doubles = 0
        for _ = 1, 30 do
            require("@Lua.lobby.stages").Play(1001)
            local looks = {}
            for _, member in ipairs(GameRoom.Instance:GetPlayer()) do
                local look = member.teamId .. " " .. member.HeroDisplay.Image
                doubles = doubles + (looks[look] or 0)
                looks[look] = 1
            end
        end
        return doubles, #GameRoom.Instance:GetPlayer())"),
              "0\t4");
}

TEST_F(SampleLobby, SettingsActAtOnceAndOutliveARestart)
{
    const TemporaryFolder data;
    LogIn({.dataFolder = data.Path(), .width = 1400});
    OfferTwoLanguages();
    // Remembered before the language changes, to prove later that the label has become a different
    // one.
    const std::string englishPlay = app->TextOf("Play");
    app->Click("Previous");
    app->Click("Stage1002");
    app->Click("Settings");
    app->Click("Language1");
    app->Click("Music/Slider");
    app->Click("Done");

    // The same checks run right after the clicks and after the restart. They look the expected
    // texts up anew, in the language then in force. The last chef is expected because Previous was
    // pressed on the first.
    const auto expectSettings = [&]
    {
        EXPECT_TRUE(IsChinese());
        EXPECT_EQ(app->TextOf("Play"), app->Text("lobby_play"));
        EXPECT_NE(app->TextOf("Play"), englishPlay);
        EXPECT_EQ(app->TextOf("Details/Mode"), app->Lua(R"(
            local row = require("@Lua.lobby.stages").Row(1002)
            return require("@Lua.core.texts").Get("mode_" .. row.battle_mode, row.player_count))"));
        EXPECT_EQ(app->TextOf("Chef/Card/Title"), app->Lua(R"(
            local chefs = require("@Lua.core.profile").Chefs
            return require("@Lua.core.texts").Get(chefs[#chefs].name))"));
        EXPECT_EQ(app->Lua("return GetSettingSystemValue(SettingItemType.VolumeMusic)"), "125");
    };
    expectSettings();
    // The same folder but not the same width: what is checked next can come only from what was
    // saved.
    LogIn({.dataFolder = data.Path()});
    expectSettings();

    app->Click("Settings");
    app->Click("LogOut");
    app->WaitForState("GameLogin");
    EXPECT_EQ(app->TextOf("Guest"), app->Text("login_guest"));
}

TEST_F(SampleLobby, OneButtonGoesThroughManyLanguages)
{
    LogIn();
    // Replaces the global DataManager just while the panel opens and puts it back in the same
    // chunk, so that nothing else sees the invented rows. A language that LanguageType does not
    // know gets the key 9.
    app->Lua(R"(
        local tables, rows = DataManager, {}
        for _, name in ipairs { "English", "Chinese", "Thai", "German" } do
            table.insert(rows, { type_key = LanguageType[name] or 9, is_show_in_setting = true, show_text = name })
        end
        DataManager = { Instance = { GetAll = function() return rows end } }
        require("@Lua.lobby.settings_panel"):Open()
        DataManager = tables)");
    app->Run(0.5);
    Press({Key::UpArrow});
    GoTo("Next");
    Press({Key::Return});
    // The rows are gone through in their order, English, Chinese, Thai, and the button shows the
    // language now in force.
    EXPECT_EQ(app->TextOf("Options/Next"), "Chinese");
    EXPECT_TRUE(IsChinese());
    EXPECT_EQ(app->TextOf("Play"), app->Text("lobby_play"));
    Press({Key::Return});
    EXPECT_EQ(app->TextOf("Options/Next"), "Thai");
}

TEST_F(SampleLobby, AQuestionWaitsForTheOneBeforeAndComesBackUntilItIsAnswered)
{
    const TemporaryFolder data;
    const auto awaitDialog = [&]
    {
        EXPECT_TRUE(app->RunUntil([&] { return app->Find("Dialog") != nullptr; }, 10));
        return app->TextOf("Dialog/Card");
    };
    // The connection to this gateway fails, which raises the first dialog. The tutorial's offer
    // has to wait behind it instead of covering it or getting lost.
    Start({.localConfig = {{"gateway", "127.0.0.1:1"}}, .dataFolder = data.Path(), .offersTutorial = true});
    app->ExpectError("ConnectError");
    app->EnterLobby();
    EXPECT_EQ(awaitDialog(), app->Text("online_unreachable"));
    app->Press(Key::Escape);
    EXPECT_EQ(awaitDialog(), app->Text("tutorial_offer"));

    // The offer was shown in the first run but not answered, so it must return after the restart.
    // Escape counts as an answer, and the third start shows no dialog.
    LogIn({.dataFolder = data.Path(), .offersTutorial = true});
    EXPECT_EQ(awaitDialog(), app->Text("tutorial_offer"));
    app->Press(Key::Escape);
    LogIn({.dataFolder = data.Path(), .offersTutorial = true});
    app->Run(1);
    EXPECT_FALSE(app->Find("Dialog"));

    // Both are asked for before a frame passes, so the second has to queue and appear when the
    // first is dismissed.
    for (const char* const text : {"online_lost", "online_unreachable"})
        app->Lua(fmt::format("require('@Lua.ui.dialog').Tell('{}', 'ui_ok')", text));
    EXPECT_EQ(awaitDialog(), app->Text("online_lost"));
    app->Press(Key::Escape);
    EXPECT_EQ(awaitDialog(), app->Text("online_unreachable"));
}

TEST_F(SampleLobby, APanelThatFailsToOpenLeavesTheOneBehindItUsable)
{
    Start().EnterLobby();
    app->ExpectError("the second time fails");
    // Wraps the panel's own OnOpen. The first opening succeeds; the second does all its work and
    // then raises an error before the lamp is set, which leaves a panel that is only half
    // prepared.
    app->Lua(R"(
        local SettingsPanel, times = require "@Lua.lobby.settings_panel", 0
        local open = SettingsPanel.OnOpen
        function SettingsPanel:OnOpen()
            open(self)
            times = times + 1
            assert(times == 1, "the second time fails")
            self.lamp = { isOn = true }
        end
        function SettingsPanel:OnClose()
            self.lamp.isOn = false
        end)");
    app->Click("Settings");
    app->Run(0.5);
    app->Press(Key::Escape);
    app->Click("Settings");
    // One trace in the log means that the first opening went well and the second failed once. The
    // click on Play further down then shows that the lobby can still be used.
    EXPECT_EQ(app->CountInLog("in function '@Lua.lobby.settings_panel.OnOpen'"), 1);

    // A battle's own panel is not behind anything: without it there would be no way out.
    app->ExpectError("a late fault");
    // Here the error comes after the original OnOpen has finished, so the panel has its controls.
    // It must stay, for the test leaves the battle through it.
    app->Lua(R"(
        local BattlePanel = require "@Lua.battle.battle_panel"
        local open = BattlePanel.OnOpen
        function BattlePanel:OnOpen()
            open(self)
            error("a late fault")
        end)");
    app->Click("Play");
    app->WaitForState("GamePlay");
    app->Run(1);
    app->Press(Key::Escape);
    app->Click("Leave");
    app->WaitForState("GameMain");
}

TEST_F(SampleLobby, APanelThatFailsToCloseIsGoneAllTheSame)
{
    Start().EnterLobby();
    app->ExpectError("a faulty clean-up");
    app->ExpectError("a faulty end");
    // One failing clean-up is deferred before the panel's own work and a counting one after it,
    // and OnClose fails as well. The counter can rise only if none of these errors keeps the
    // remaining clean-ups from running.
    app->Lua(R"(
        local SettingsPanel = require "@Lua.lobby.settings_panel"
        local open, close = SettingsPanel.OnOpen, SettingsPanel.OnClose
        function SettingsPanel:OnOpen()
            self:Defer(function() error("a faulty clean-up") end)
            open(self)
            self:Defer(function() cleanUps = (cleanUps or 0) + 1 end)
        end
        function SettingsPanel:OnClose()
            close(self)
            error("a faulty end")
        end)");
    // The second round shows that the panel can be opened again and that old clean-ups are not
    // kept: if the first round's were run once more, the counter would stand at 3 and not at 2.
    for (int times = 1; times <= 2; ++times)
    {
        app->Click("Settings");
        app->Run(0.5);
        // Closes and reads the counter in one chunk, so the clean-ups must have run by the time
        // Close returns.
        EXPECT_EQ(app->Lua("require('@Lua.lobby.settings_panel'):Close() return cleanUps"), std::to_string(times));
        app->Run(0.1);
        EXPECT_FALSE(app->Find("Graphics"));
        EXPECT_EQ(app->CountInLog("a faulty clean-up"), times);
        EXPECT_EQ(app->CountInLog("a faulty end"), times);
    }
}

TEST_F(SampleLobby, TheResultJudgesEachBattleAndTheLobbyKeepsTheBest)
{
    const std::string cooks = "deeds:MixFood(player)";
    const std::string washes = "deeds:RecorderWashPlate(chef:GetGuid())";
    // Puts food into the chef's hands and lets the mate finish an order with it later. The chef's
    // share is the fetching alone, and that is enough not to be called idle.
    const std::string fetches = R"(
        local food = FoodFactory.Get(10, ContainerType.Table, Team.TeamA)
        food:PutTo(chef, 0)
        chef:AddTimer(300, function()
            deeds:RecordPlayerFinishOrder(mate, OrderManager.Instance:GetOrders(Team.TeamA)[1], 0, 0, food)
        end))";
    // The chef is offline when the food comes to him and online again at 100, well before the
    // order is finished at 300. What was done for him while he was away must not count as his
    // deed.
    const std::string robotFetches = "chef:SetOffline() chef:AddTimer(100, function() chef:SetOnline() end)" + fetches;
    const struct
    {
        int own, rival;
        const char* verdict;
        int stars;
        bool isRecord;
        // Stars do not hang on the verdict: a draw at 50 brings two and a defeat at 120 one.
        // Idleness cancels them, so the victory with 130 shows none and sets no record, and the 90
        // before it remains the best.
        std::string deed;
    } battles[] = {{0, 0, "result_draw", 0, false, cooks},          {70, 40, "result_won", 0, false, ""},
                   {90, 40, "result_won", 3, true, washes},         {120, 200, "result_lost", 1, false, fetches},
                   {130, 40, "result_won", 0, false, robotFetches}, {50, 50, "result_draw", 2, false, cooks}};

    LogIn();
    UseTestTables();
    app->Click("Stage1001");
    for (const auto& battle : battles)
    {
        SCOPED_TRACE(battle.own);
        // Comparing addresses finds the first row of the table. That battle starts from the lobby,
        // the later ones from the result of the one before.
        app->Click(&battle == battles ? "Play" : "Again");
        EndBattleWith(battle.own, battle.rival, battle.deed);
        EXPECT_EQ(app->TextOf("Result/Title"), app->Text(battle.verdict));
        EXPECT_EQ(app->TextOf("Team1/Score"), std::to_string(battle.own));
        // The rival is first in a tie too: 50 to 50 gives place 1, while 70 to 40 gives place 2.
        EXPECT_EQ(app->TextOf("Team2/Place"), battle.rival >= battle.own ? "1" : "2");
        EXPECT_EQ(StarsShown("Result/Stars"), battle.stars);
        EXPECT_EQ(app->Find("Result/Record") != nullptr, battle.isRecord);
        const bool isIdle = battle.deed.empty() || battle.deed == robotFetches;
        EXPECT_EQ(app->TextOf("Result/Stage"), app->Text(isIdle ? "result_idle" : "stage_first_kitchen"));
    }

    EXPECT_TRUE(AudioManager::Instance()->GetBgmSource()->IsPlaying()) << "the lobby is silent after a battle";

    // The lobby's Play comes to lie where Continue was: a double click must not start a battle.
    const Vector2 button = app->MiddleOf("Continue");
    app->Click(button);
    app->Run(0.2);
    app->Click(button);
    app->Run(0.5);
    EXPECT_EQ(app->TextOf("Best"), "90") << "only a victory counts";
    EXPECT_EQ(StarsShown("Stage1001/Stars"), 3);

    // A battle that is left has no result, and does not bring the last one back.
    app->Click("Play");
    app->WaitForState("GamePlay");
    app->Lua("LuaUtils.LeaveRoom()");
    app->WaitForState("GameMain");
    EXPECT_FALSE(app->Find("Result"));
}

TEST_F(SampleLobby, AGuestWalksRoundTheFurnitureToTheTappedTableAndPays)
{
    LogIn({.width = 1024, .height = 768});
    app->Click("Restaurant");
    app->WaitForState("GameRestaurant");

    // Notes where anybody walks. The table at (7, 4) lies behind the hedge, seen from the door.
    app->Lua(R"(
        trodden = {}
        local Floor = require "@Lua.manager.restaurant.floor"
        local room = RestaurantManager.Instance.RootTrans[1]
        local walk, walkers = Floor.Walk, {}
        function Floor.Walk(walker, ...)
            table.insert(walkers, walker)
            walk(walker, ...)
        end
        stopWatching = require("@Lua.core.signals").Frame:Connect(function()
            for _, walker in ipairs(walkers) do
                if not walker:IsNull() then
                    local place = room:InverseTransformPoint(walker.position)
                    trodden[math.floor(place.x + 0.5) .. "," .. math.floor(place.z + 0.5)] = true
                end
            end
        end)
        tablePoint = Camera.main:WorldToScreenPoint(room:TransformPoint(Vector3(7, 0.7, 4))))");
    const Vector2 table{std::stof(app->Lua("return tablePoint.x")), std::stof(app->Lua("return tablePoint.y"))};
    app->Drag(table, table + Vector2{20, 0});
    EXPECT_FALSE(app->Find("Guest")) << "a drag only moves the camera";
    Tap(table);

    // Takings other than zero mean that the guest has come, eaten and paid, so the way to the
    // table has been noted by now.
    ASSERT_TRUE(app->RunUntil([&] { return app->TextOf("Takings") != "0"; }));
    const auto wasTrodden = [&](const char* cell)
    { return app->Lua(fmt::format("return trodden['{}']", cell)) == "true"; };
    // The cell beside the table must have been used, or the checks on the furniture would also
    // pass for a guest who never got there.
    EXPECT_TRUE(wasTrodden("7,5"));
    for (const char* const furniture : {"6,2", "7,2", "8,2", "7,4", "5,6", "7,6", "9,6"})
        EXPECT_FALSE(wasTrodden(furniture)) << furniture;
    // Disconnects the watcher before the restaurant is left, since it goes on using the room's
    // transform on each frame.
    app->Lua("stopWatching()");

    // Leaving in the middle of a visit ends it without an error, and the next begins afresh.
    app->Click("Invite");
    // Read right after the invitation and compared after coming back: the visit that was broken
    // off must neither pay nor wipe out what was earned before.
    const std::string takings = app->TextOf("Takings");
    app->Click("Back");
    app->WaitForState("GameMain");
    app->Click("Restaurant");
    app->WaitForState("GameRestaurant");
    EXPECT_TRUE(app->RunUntil([&] { return app->Find("Pins/Order") != nullptr; }));
    EXPECT_EQ(app->TextOf("Takings"), takings) << "they last";
}

TEST_F(SampleLobby, AServerThatNeverAnswersOrNeverEndsTheLoginHoldsNobody)
{
    WireServer server;
    int answers = 0;
    LogIn({.localConfig = {{"gateway", fmt::format("127.0.0.1:{}", server.Port())}}});
    RunUntil(server, [&] { return !server.Peers().empty(); });
    app->Click("Online");
    app->Click("Waiting/Cancel");
    EXPECT_FALSE(app->Find("Waiting"));

    // No message handler is set yet, so the request stays unanswered and the app has to give up by
    // itself.
    app->Click("Online");
    RunUntil(server, [&] { return app->Find("Dialog") != nullptr; });
    EXPECT_EQ(app->TextOf("Dialog/Card"), app->Text("online_unreachable"));
    EXPECT_FALSE(app->Find("Waiting"));

    // This time it answers each request, but never sends the player's record.
    server.OnMessage = [&](WireServer::PeerId peer, std::string_view packet, Channel)
    {
        ProtoPkg::Msg msg;
        ASSERT_TRUE(msg.ParseFromString(std::string(packet)));
        // The request is turned into its own answer. The body holds one message at a time, so
        // setting the response drops the request, and the kind must be asked for first. The head
        // stays as it came, apart from the command, which is the number of the new body.
        if (msg.cs_body().has_login_req())
            msg.mutable_cs_body()->mutable_login_rsp();
        else
            msg.mutable_cs_body()->mutable_query_game_svr_rsp()->set_conn_svr_port(server.Port());
        msg.mutable_head()->set_cmd(msg.cs_body().cs_body_case());
        server.Send(peer, Channel::Stream, msg.SerializeAsString());
        ++answers;
    };
    app->Click("Dialog/Yes");
    // Two answers are the one about the game server and the one to the login. The dialog must stay
    // away until then, and come when the player's record fails to follow.
    RunUntil(server, [&] { return answers == 2; });
    EXPECT_FALSE(app->Find("Dialog"));
    RunUntil(server, [&] { return app->Find("Dialog") != nullptr; });
    EXPECT_EQ(app->TextOf("Dialog/Card"), app->Text("online_unreachable"));

    // A login that begins by itself holds the lobby once the gateway has answered, and shows itself a little later.
    LogIn({.localConfig = {{"gateway", fmt::format("127.0.0.1:{}", server.Port())}}});
    // The server is not updated during this half second and cannot answer, so the lobby is still
    // free.
    app->Run(0.5);
    EXPECT_TRUE(app->CanClick("Play"));
    // The count runs on from the two answers before, so the third is the gateway's reply to the
    // app just started.
    RunUntil(server, [&] { return answers == 3; });
    app->Frame();
    EXPECT_FALSE(app->CanClick("Play"));
    EXPECT_EQ(app->TextOf("Waiting/Card"), "");
    // While the lobby is held without a visible notice, both keys must be swallowed: Return must
    // not start a battle, and Escape must not raise a dialog. Once the notice shows, Escape
    // cancels the wait.
    app->Press(Key::Return);
    app->Press(Key::Escape);
    EXPECT_FALSE(app->Find("Dialog"));
    app->Run(0.5);
    EXPECT_EQ(app->TextOf("Waiting/Card"), app->Text("online_connecting"));
    app->Press(Key::Escape);
    EXPECT_TRUE(app->CanClick("Play"));
}

TEST_F(SampleLobby, WhatIsCancelledStaysSoAndAServerThatFallsSilentIsGivenUp)
{
    // It logs everybody in and has a battle to watch, but answers no wish for a match.
    WireServer server;
    std::vector<int> requests;
    server.OnMessage = [&](WireServer::PeerId peer, std::string_view packet, Channel)
    {
        ProtoPkg::Msg request;
        ASSERT_TRUE(request.ParseFromString(std::string(packet)));
        requests.push_back(request.cs_body().cs_body_case());
        // Takes the answer by value, so one message can be sent, altered and sent again, as the
        // login does. The command is derived from whichever body is set at that moment.
        const auto send = [&](ProtoPkg::Msg answer)
        {
            answer.mutable_head()->set_cmd(answer.cs_body().cs_body_case());
            server.Send(peer, Channel::Stream, answer.SerializeAsString());
        };
        ProtoPkg::Msg answer;
        *answer.mutable_head() = request.head();
        ProtoPkg::CSBody& body = *answer.mutable_cs_body();
        if (request.cs_body().has_query_game_svr_req())
            body.mutable_query_game_svr_rsp()->set_conn_svr_port(server.Port());
        else if (request.cs_body().has_get_observer_battle_data_list_req())
        {
            ProtoComm::MatchInfo match;
            match.set_battle_id(1001);
            body.mutable_get_observer_battle_data_list_rsp()->add_observer_battle_data_info()->set_match_info(
                match.SerializeAsString());
        }
        else if (request.cs_body().has_login_req())
        {
            body.mutable_login_rsp();
            send(answer);
            // The player's record is a notice and no reply, so it goes out without the request's
            // sequence number. Setting it replaces the login response in the same body; the common
            // send at the end then delivers it.
            answer.mutable_head()->clear_seq();
            body.mutable_player_info_ntf()->mutable_player_info()->mutable_account_info()->set_uid(100'001);
        }
        else
            return;
        send(answer);
    };
    const auto hasHeard = [&](const std::string& notice) { return app->Lua("return heard." + notice) == "true"; };
    LogIn({.localConfig = {{"gateway", fmt::format("127.0.0.1:{}", server.Port())}}});
    app->Lua(R"(heard = {}
                for _, name in ipairs {"player_info_ntf", "get_observer_battle_data_list_rsp"} do
                    require("@Lua.online.server").On(name):Connect(function() heard[name] = true end)
                end)");

    app->Click("Online");
    app->Click("Waiting/Cancel");
    int frames = 0;
    // The condition counts its own calls: checks 1 to 100 each let a frame pass and the 101st ends
    // the loop. That is time enough for a login that was not really cancelled to reach the server.
    RunUntil(server, [&] { return ++frames > 100; });
    EXPECT_TRUE(requests.empty()) << "the login";

    app->Click("Watch");
    RunUntil(server, [&] { return app->Find("Watch/Card") != nullptr; });
    app->Press(Key::Escape);
    // The first visit has already set the mark for this answer. The handlers look the global up
    // when they run, so they write into the new table.
    app->Lua("heard = {}");
    app->Click("Watch");
    app->Click("Waiting/Cancel");
    // Waits until the late answer has truly arrived. Otherwise the missing card would prove merely
    // that nothing had come yet.
    RunUntil(server, [&] { return hasHeard("get_observer_battle_data_list_rsp"); });
    EXPECT_EQ(std::ranges::count(requests, ProtoPkg::CSBody::kMakeMatchReq), 0);
    EXPECT_FALSE(app->Find("Watch/Card")) << "the list of battles";

    app->ExpectError("There is no server message");
    // Listens for and requests names that the server's messages do not contain, twice each. The
    // mistake must be reported once for each name, not at every use.
    app->Lua(R"(local Server = require("@Lua.online.server")
                for _ = 1, 2 do
                    Server.On("player_info_nft"):Connect(print)
                    Server.Request(ESessionType.Game, "make_match_rqe", {})
                end)");
    EXPECT_EQ(app->CountInLog("player_info_nft"), 1);
    EXPECT_EQ(app->CountInLog("make_match_rqe"), 1);

    // The player is logged in by now, so this click leads to the wish for a match, which the
    // handler leaves unanswered. A single request in the list shows that the app gives up without
    // repeating it.
    app->Click("Online");
    RunUntil(server, [&] { return app->Find("Dialog") != nullptr; });
    EXPECT_EQ(app->TextOf("Dialog/Card"), app->Text("online_lost"));
    EXPECT_EQ(std::ranges::count(requests, ProtoPkg::CSBody::kMakeMatchReq), 1);
    EXPECT_FALSE(app->Find("Waiting"));
}

TEST_F(SampleLobby, EveryTextExistsInEachLanguageWithTheSamePlaceholders)
{
    Start().WaitForState("GameLogin");
    // Reduces each text to its sorted placeholders, so "{1} of {0}" and "{0} of {1}" are equal
    // although the word order differs. Keys are taken from both the English and the translated
    // table, so one missing on either side gives nil there and is listed. The result names table
    // and key, which tells a translator where to look.
    EXPECT_EQ(app->Lua(R"(
        local function Read(name)
            local file = ResManager.LoadLua("Data/@db/" .. name .. ".bytes", ResLoaderType.Add)
            local placeholders = {}
            for _, row in ipairs(require("pb").decode("RES.PB_KeyWordArray", file.bytes).items) do
                local found = {}
                for placeholder in row.text:gmatch("{%d}") do
                    table.insert(found, placeholder)
                end
                table.sort(found)
                placeholders[row.key] = table.concat(found)
            end
            return placeholders
        end
        for _, device in pairs(SystemLanguage) do
            DataManager.Instance:Get("PB_Language", LocalizationManager.Instance:SysLanguageMapping(device))
        end
        local english, differing = Read "keyword_en", {}
        for _, language in ipairs(DataManager.Instance:GetAll("PB_Language")) do
            local translated = Read(language.keyword_table)
            for _, texts in ipairs { english, translated } do
                for key in pairs(texts) do
                    differing[#differing + 1] = english[key] ~= translated[key] and language.keyword_table .. "/" .. key or nil
                end
            end
        end
        return table.concat(differing, " "))"),
              "");
}

TEST_F(SampleLobby, AScriptCapturesTheScreen)
{
    LogIn({.width = 320, .height = 180});
    const TemporaryFolder pictures;
    app->Lua("CaptureScreenshot.Instance:Init()");
    // The photo is expected after a drawn picture and not straight after the script's call; a
    // little over a second later it has to be gone again.
    app->Draw(pictures / "lobby.png");
    EXPECT_TRUE(RunningApp::Find("Photo"));
    app->Run(1.2);
    EXPECT_FALSE(RunningApp::Find("Photo"));
}

} // namespace
} // namespace brigade

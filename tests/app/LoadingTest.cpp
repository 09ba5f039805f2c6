/*
 * Drives the loading between login, lobby and battle through cancellation, lost connections,
 * missing content and late servers. The fixture wraps script functions so that what the client
 * tells the scripts is collected in one list and what it sends over the emulated network in
 * another. Tests ask for a state change, run frames up to a chosen task of the loading, disturb it
 * there, and compare the lists, the progress bar and the engine's period. Reading a list empties
 * it, so every check covers just what happened since the last read.
 */
#include "app/Game.h"
#include "app/ShellTest.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "client/config/ChannelManager.h"
#include "client/dialogs/Common.h"
#include "client/net/LocalNetwork.h"
#include "client/net/NetManager.h"
#include "client/states/GameLogin.h"
#include "client/states/GameMain.h"
#include "client/states/GamePlay.h"
#include "client/states/LoadingScene.h"
#include "events/EventBus.h"
#include "events/EventToLogic.h"
#include "events/EventViewToView.h"
#include "frontend/lua/LuaManager.h"
#include "platform/device/Application.h"
#include "platform/input/Lifecycle.h"
#include "platform/ui/EventSystem.h"
#include "support/net/WireServer.h"
#include "view/flow/MonoEngineBattle.h"

#include <google/protobuf/text_format.h>

#include <thread>

#include "common.pb.h"
#include "msg.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;

class Loading : public ShellTest
{
protected:
    /// Goes to the lobby, and from there on notes what the scripts are told. They call `hook` with each line.
    void StartInLobby()
    {
        Start().EnterLobby();
        // Each wrapper notes its line, calls the original and then the hook, so a hook runs after
        // the scripts have handled the call. An event's line joins its name and argument, as in
        // "BeginState GameMain"; for the others it is the first argument.
        app->Lua(R"(
            told, sent = {}, {}
            for _, name in ipairs {"EventTrigger", "OpenItem", "OpenTip", "OnApplicationPause"} do
                local original = _G[name]
                _G[name] = function(first, ...)
                    local line = name == "EventTrigger" and first .. " " .. ... or tostring(first)
                    told[#told + 1] = line
                    original(first, ...)
                    if hook then hook(line) end
                end
            end
            function local_network_receive(session, packet) sent[#sent + 1] = packet end)");
        LuaManager& host = *LuaManager::Instance();
        // The host holds functions it fetched earlier. Without fetching them again it would go on
        // calling the originals, and nothing would be noted.
        const auto fetch = [&](auto&... slots) { (slots.Fetch(*host.luaEnv()), ...); };
        fetch(host.EventTrigger, host.OpenItem, host.OpenTip, host.OnApplicationPause);
        LocalNetwork::InitLua(*host.luaEnv());
    }

    // Puts an empty table in place of the list within the same script, so no line is lost or
    // returned twice.
    static Lines Take(const std::string& list)
    {
        return LuaManager::Instance()->luaEnv()->Run<Lines>(fmt::format("local t = {0} {0} = {{}} return t", list),
                                                            "t");
    }

    // This only asks for the battle. The loading needs frames to go on, so a test can still change
    // things before the first one.
    void AskForBattle(int stage, LockStepMode mode = LockStepMode::Local)
    {
        GameRoom::Instance()->InitStandAloneRoom(1001, false);
        GameRoom::Instance()->StageId = stage;
        states.ChangeState2GamePlay(mode);
    }

    // The step alone is not enough: the driver must also be loading. A failed assertion leaves
    // this helper but not the test that called it.
    void RunToTask(int task)
    {
        ASSERT_TRUE(app->RunUntil([&] { return Driver().IsLoading() && Driver().Step() == task; }));
    }

    void ExpectOneTipAndOneReturn(const std::string& tip)
    {
        app->WaitForState("GameMain");
        // The three extra seconds give a second tip or a second return time to appear, so the
        // counts of one mean something.
        app->Run(3);
        const Lines told = Take("told");
        EXPECT_EQ(std::ranges::count(told, tip), 1) << testing::PrintToString(told);
        EXPECT_EQ(std::ranges::count(told, "BeginState GameMain"), 1);
        EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::None);
    }

    /// From the battle server.
    static void Arrive(const std::string& body)
    {
        // The body is protobuf text, such as "battle_start_ntf {}". The command in the head is
        // taken from whichever body field was set, so the two cannot disagree.
        ProtoPkg::Msg msg;
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString("cs_body {" + body + "}", &msg));
        msg.mutable_head()->set_cmd(msg.cs_body().cs_body_case());
        const std::string packet = msg.SerializeAsString();
        NetManager::Instance()->OnReceive(ESessionType::Battle, packet, packet.size(), 0);
    }

    // Both ends are included. Tests leave steps out or send them out of order to hold the battle
    // back.
    static void ArriveSteps(int first, int last)
    {
        for (int step = first; step <= last; ++step)
            Arrive(fmt::format("battle_frame_ntf {{ frame: {} }}", step));
    }

    // Packets that are no loading report are skipped, but they are removed from the list as well.
    static std::vector<int> TakeReportedProgress()
    {
        std::vector<int> values;
        for (const std::string& packet : Take("sent"))
            if (ProtoPkg::Msg msg; msg.ParseFromString(packet) && msg.cs_body().has_report_loading_req())
                values.push_back(msg.cs_body().report_loading_req().loading_value());
        return values;
    }

    static LoadingScene& Driver() { return *LoadingScene::Instance(); }
    static bool HasViews() { return SceneManager::FindComponent<MonoEngineBattle>() != nullptr; }

    EngineBattle& engine = *EngineBattle::Instance();
    // Tests switch this static flag on and do not set it back themselves, so its first value is
    // kept here.
    const SavedValue<bool> emulation{LocalNetwork::Enable};
};

TEST_F(Loading, LeadsFromTheLobbyIntoABattleAndBack)
{
    StartInLobby();
    LocalNetwork::Enable = true;
    app->Lua("require('@Lua.core.settings').Set(SettingItemType.SavePowerMode, 1)");
    EXPECT_TRUE(GameMain::FirstGameMain);
    // The question is asked from inside the change, because its answer holds only then: after the
    // arrival the same call returns false.
    app->Lua(R"(function hook(line)
                    if line == "BeginState GamePlay" then fromLobby = GameStateManager.Instance:FromGameMain2GamePlay() end
                end)");
    AskForBattle(1001);
    EXPECT_FALSE(EventSystem::Enabled);
    RunToTask(1);
    // The whole bar is worth 7.2 units, and the first task begins at 0.2 of them, which is about 3
    // percent.
    EXPECT_FLOAT_EQ(Driver().GetTaskProcess(), 0.2f / 7.2f);
    float shown = 0;
    app->RunUntil(
        [&]
        {
            // The exchange stores the new value and hands back the previous one, so each frame is
            // compared with the frame before: 0.3 after 0.1 passes, 0.1 after 0.3 fails.
            EXPECT_GE(Driver().LoadValue, std::exchange(shown, Driver().LoadValue));
            return !Driver().IsLoading();
        });
    EXPECT_EQ(shown, 1);
    EXPECT_TRUE(EventSystem::Enabled && HasViews());
    EXPECT_EQ(Application::targetFrameRate, 60);
    EXPECT_TRUE(states.IsLastState<GameMain>());
    EXPECT_EQ(app->Lua("return fromLobby"), "true");
    EXPECT_FALSE(states.FromGameMain2GamePlay());
    EXPECT_THAT(TakeReportedProgress(), ElementsAre());
    // Nothing is pending now, so this call must add no line to the list checked next.
    states.ChangeNextState();
    EXPECT_THAT(Take("told"), ElementsAre("EndState GameMain", "BeginState GameLoading", "10002105",
                                          "EndState GameLoading", "BeginState GamePlay"));

    states.ChangeState2GameMain();
    EXPECT_TRUE(states.FromGamePlay2GameMain());
    app->WaitForState("GameMain");
    EXPECT_THAT(Take("told"), ElementsAre("EndState GamePlay", "BeginState GameLoading", "10002104",
                                          "EndState GameLoading", "BeginState GameMain"));
    EXPECT_FALSE(GameMain::FirstGameMain);
    EXPECT_EQ(Application::targetFrameRate, 30);

    GameLogin::Logout();
    app->WaitForState("GameLogin");
    app->EnterLobby();
    EXPECT_TRUE(GameMain::FirstGameMain);
    for (const int type : {13, 2, 15})
        GameLogin::Login(type, {});
    EXPECT_THAT(PointsUntil("SDKLoginTWTR", "SDKLoginGSI"), ElementsAre("SDKLoginGSI", "SDKLoginTWTR"));
}

TEST_F(Loading, ANewLoadingCancelsTheRunningOneInWhicheverFrame)
{
    StartInLobby();
    // Each round cancels the loading after more frames, until it finishes before it can be
    // cancelled. The counts run 0 to 5 and then about double: 5 becomes 10 and the loop makes it
    // 11, then 23 and 47.
    for (int frames = 0;; ++frames)
    {
        SCOPED_TRACE(frames);
        AskForBattle(1001);
        for (int i = 0; i < frames; ++i)
            app->Frame();
        // In the first round no frame has run yet, so a driver that is not loading does not mean
        // that the loading is over.
        if (frames > 0 && !Driver().IsLoading())
            break;
        Take("told");
        states.ChangeState2GameMain();
        app->Frame();
        EXPECT_EQ(SceneManager::ActiveScene(), "SE_StepLoading");
        app->WaitForState("GameMain");
        app->Run(0.2);
        // Only the start of the first line is checked, since the state that ends may differ with
        // the frame.
        EXPECT_THAT(Take("told"), ElementsAre(testing::StartsWith("EndState"), "BeginState GameLoading", "10002104",
                                              "EndState GameLoading", "BeginState GameMain"));
        EXPECT_FALSE(HasViews());
        // The frames of the preloading are all alike.
        frames += frames > 4 ? frames : 0;
    }
}

TEST_F(Loading, AScriptMayHurryALogoutAlong)
{
    StartInLobby();
    for (int frames = 0; frames < 4; ++frames)
    {
        SCOPED_TRACE(frames);
        // The pending change is pushed on by hand after zero to three frames. It must still arrive
        // at the login, from which the lobby is entered for the next round.
        GameLogin::Logout();
        for (int i = 0; i < frames; ++i)
            app->Frame();
        states.ChangeNextState();
        app->WaitForState("GameLogin");
        app->EnterLobby();
    }
}

TEST_F(Loading, TheWindowMayCloseInAnyTask)
{
    // Each new start takes down a client that is in the middle of the given task. The battle at
    // the end shows that nothing left over from them disturbs a normal start.
    for (const int task : {1, 2, 3})
    {
        StartInLobby();
        AskForBattle(1001, LockStepMode::Server);
        RunToTask(task);
    }
    Start().EnterBattle(1001);
    EXPECT_TRUE(HasViews());
}

TEST_F(Loading, AScriptMayChangeTheStateWhileItHearsOfAChange)
{
    StartInLobby();
    for (const std::string moment :
         {"BeginState GameLoading", "10002105", "EndState GameLoading", "BeginState GamePlay"})
    {
        SCOPED_TRACE(moment);
        // The hook removes itself before it acts. The return to the lobby passes through the
        // loading state too, so its lines would otherwise set the hook off again.
        app->Lua("function hook(line) if line == '" + moment +
                 "' then hook = nil GameStateManager.Instance:ChangeState2GameMain() end end");
        AskForBattle(1001);
        app->WaitForState("GameMain");
        EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::None);
        EXPECT_EQ(states.GetNextState(), nullptr);
        EXPECT_EQ(std::ranges::count(Take("told"), "BeginState GameMain"), 1);
    }
}

TEST_F(Loading, AStageSceneOrMapThatCannotLoadEndsInOneTipAndTheLobby)
{
    LoseBundle("scenes_fish_market");
    StartInLobby();
    app->ExpectError("");
    AskForBattle(1002);
    ExpectOneTipAndOneReturn("Loading_Failed");
    AskForBattle(4711);
    ExpectOneTipAndOneReturn("Loading_Failed");

    AskForBattle(1001);
    // The next state already exists, but no frame has run since the request, so the path can still
    // be replaced before the map is read.
    app->Lua("GameStateManager.Instance:GetNextState().SceneDataPath = 'Data/Map/none.bytes'");
    ExpectOneTipAndOneReturn("Loading_Failed");
    EXPECT_EQ(app->CountInLog("场景没有导出数据 Data/Map/none.bytes !!!"), 1);

    // Whoever leaves before the two seconds are over is not sent to the lobby again.
    AskForBattle(4711);
    // One second lies within the delay and the four that follow reach past its end, so a return
    // left over from the failed loading would show up as the wrong state.
    app->Run(1);
    AskForBattle(1001);
    app->Run(4);
    EXPECT_TRUE(states.IsState<GamePlay>() && HasViews());
}

TEST_F(Loading, ALobbyThatCannotLoadEndsInADialogThatQuits)
{
    LoseBundle("scenes_kitchenui_kitchenui");
    Start().ExpectError("");
    app->Click("Guest");
    app->Click("_btn_yes1");
    EXPECT_EQ(app->TextOf("_txt_title"), app->Text("Lobby_Failed"));
    EXPECT_TRUE(Lifecycle::IsQuitting);
}

TEST_F(Loading, AConnectionLostInAnyTaskEndsInOneTipAndTheLobby)
{
    StartInLobby();
    for (const int task : {1, 2, 3})
    {
        SCOPED_TRACE(task);
        AskForBattle(1001, LockStepMode::Server);
        RunToTask(task);
        EventManager.DispatchEvent(EventToLogic::EVT_BATTLE_LOST_CONNECT);
        app->Run(1);
        // The second loss arrives while the first is already leading back to the lobby. It must
        // add neither a tip nor a return.
        EventManager.DispatchEvent(EventToLogic::EVT_BATTLE_LOST_CONNECT);
        EXPECT_FALSE(HasViews());
        ExpectOneTipAndOneReturn("Common_Disconnected");
    }
}

TEST_F(Loading, ReportsToTheServerAndWaitsUntilTheBattleHasCaughtUp)
{
    StartInLobby();
    LocalNetwork::Enable = true;
    AskForBattle(1001, LockStepMode::Server);
    app->Frame();
    app->Frame(1.1);
    RunToTask(3);
    EXPECT_TRUE(Game::HasPendingWork());
    app->Run(3);
    // Work is pending while the client itself still loads, but not while it merely waits for
    // others.
    EXPECT_FALSE(Game::HasPendingWork()) << "other players are awaited";
    EXPECT_THAT(TakeReportedProgress(), ElementsAre(2, 100));
    EXPECT_FLOAT_EQ(Driver().LoadValue, 6.2f / 7.2f);

    Arrive("battle_start_ntf {}");
    ArriveSteps(1, 1);
    // Step 42 tells the client how far the battle has got, but 2 to 41 are still missing, so it
    // cannot play on.
    ArriveSteps(42, 42);
    app->Run(0.2);
    ArriveSteps(2, 31);
    app->Run(0.2);
    // Steps 32 to 41 are absent, so the battle stands short of 42 and the bar at 6.95 of 7.2
    // units, about 0.965. The views have to wait until the gap is filled.
    EXPECT_FLOAT_EQ(Driver().LoadValue, (6.2f + 0.75f) / 7.2f);
    EXPECT_TRUE(Game::HasPendingWork());
    EXPECT_FALSE(HasViews());

    ArriveSteps(32, 41);
    app->Run(0.2);
    EXPECT_TRUE(HasViews());
    EXPECT_FALSE(Driver().IsLoading());
    EXPECT_FALSE(Game::HasPendingWork());

    // After an outage it catches up in view of the player.
    engine.SetEngineLoadingReady(false);
    ArriveSteps(43, 44);
    EXPECT_TRUE(Game::HasPendingWork());
    app->Run(0.2);
    EXPECT_FALSE(Game::HasPendingWork());
}

TEST_F(Loading, AServerThatStartsTooEarlyIsStillToldThatTheLoadingIsDone)
{
    StartInLobby();
    LocalNetwork::Enable = true;
    AskForBattle(1001, LockStepMode::Server);
    // The start comes before the loading has run a frame. The report of 100 must still go out,
    // though not within the first two seconds of the third task.
    Arrive("battle_start_ntf {}");
    RunToTask(3);
    app->Run(2);
    EXPECT_THAT(TakeReportedProgress(), ElementsAre());
    app->Run(5);
    EXPECT_THAT(TakeReportedProgress(), ElementsAre(100));
    ArriveSteps(1, 1);
    app->Run(0.2);
    EXPECT_TRUE(HasViews());
}

TEST_F(Loading, TheWayBackFromABattleThatNeverBeganReportsNothing)
{
    StartInLobby();
    LocalNetwork::Enable = true;
    AskForBattle(1001, LockStepMode::Server);
    RunToTask(3);
    // Reports from the way in are thrown away, so anything found later belongs to the way back.
    Take("sent");
    app->EnterLobby();
    EXPECT_THAT(TakeReportedProgress(), ElementsAre());
}

TEST_F(Loading, ABattleIsLeftBehindWhicheverLoadingIsCancelled)
{
    StartInLobby();
    app->Lua("require('@Lua.online.server').Close = function() end"); // or the sample would do it for the client
    WireServer server;
    NetManager& network = *NetManager::Instance();
    network.AddIPAddr(ESessionType::Battle, "127.0.0.1", server.Port());
    const auto isConnected = [&] { return network.IsConnected(ESessionType::Battle); };
    // The socket is real, so this polls in real time, for at least ten seconds before giving up.
    // It runs no app frames, and both ends are updated by hand.
    const auto connect = [&]
    {
        network.AsyncMultiIPConnect(ESessionType::Battle, {});
        // The clock stands still, so nothing times out.
        for (int polls = 0; polls < 10'000 && !isConnected(); ++polls)
        {
            server.Update();
            network.Update();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        ASSERT_TRUE(isConnected());
    };

    // The way back is asked for twice. A number that still waits for its answer would be refused.
    app->EnterBattle(1001);
    connect();
    // This request stays unanswered. That the same number is accepted again after the return shows
    // that closing the connection also dropped the waiting request.
    network.SendLua(ESessionType::Battle, "owed", 4, 1'000'000);
    states.ChangeState2GameMain();
    // One frame lets the first return begin, so the second request cancels a loading that already
    // leads to the lobby.
    app->Frame();
    states.ChangeState2GameMain();
    EXPECT_TRUE(states.FromGamePlay2GameMain());
    app->WaitForState("GameMain");
    EXPECT_FALSE(isConnected());
    EXPECT_NO_THROW(network.SendLua(ESessionType::Battle, "owed", 4, 1'000'000));

    app->EnterBattle(1001);
    connect();
    GameLogin::Logout();
    EXPECT_FALSE(isConnected());
    app->EnterLobby();

    // The battle state never begins.
    connect();
    // The loading is left in its first task, before the battle state has begun, so the connection
    // cannot be closed by that state's end.
    AskForBattle(1001, LockStepMode::Server);
    RunToTask(1);
    app->EnterLobby();
    EXPECT_FALSE(isConnected());
}

TEST_F(Loading, AServerThatKeepsABattleWaitingIsNamedAndMayBeLeft)
{
    StartInLobby();
    for (const LockStepMode mode : {LockStepMode::Server, LockStepMode::Observer})
        for (const bool isConnected : {true, false})
        {
            SCOPED_TRACE(testing::Message() << static_cast<int>(mode) << " " << isConnected);
            // With the emulation on, the client counts as connected and the notice speaks of
            // waiting. With it off, it speaks of reconnecting.
            LocalNetwork::Enable = isConnected;
            AskForBattle(1001, mode);
            RunToTask(3);
            // The notice has to appear between 7 and 9 seconds after the third task is reached.
            app->Run(7);
            EXPECT_EQ(app->Find("Stall"), nullptr);
            app->Run(2);
            EXPECT_EQ(app->TextOf("Stall"), app->Text(isConnected ? "battle_waiting" : "battle_reconnecting"));
            app->Press(Key::Escape);
            app->WaitForState("GameMain");
            EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::None);
        }

    // Others play already, but not all steps get through.
    LocalNetwork::Enable = true;
    AskForBattle(1001, LockStepMode::Server);
    RunToTask(3);
    app->Run(9);
    Arrive("battle_start_ntf {}");
    ArriveSteps(1, 1);
    for (int second = 1; second < 10; ++second)
    {
        // Steps 40, 80 and so on arrive while step 2 is missing, so the battle cannot move. Such
        // steps must not put the notice off: it may show from second 8 and must be there after
        // second 9.
        ArriveSteps(40 * second, 40 * second);
        app->Run(1);
        EXPECT_TRUE(second > 7 || !app->Find("Stall")) << "the start is progress";
    }
    EXPECT_EQ(app->TextOf("Stall"), app->Text("battle_reconnecting"));
}

TEST_F(Loading, ABattleThatIsSettledMeanwhileGetsNoViews)
{
    StartInLobby();
    struct Listener
    {
        void OnEndGame() { ++ends; }
        int ends = 0;
    } listener;
    // The subscription is declared after the listener it points to, so it is destroyed first.
    const Subscription ends =
        EventManager.Subscribe(EventViewToView::EVT_END_GAME, Listen<&Listener::OnEndGame>(&listener));
    for (const int task : {3, 1})
    {
        SCOPED_TRACE(task);
        AskForBattle(1001, LockStepMode::Server);
        RunToTask(task);
        Arrive("battle_report_ntf {}");
        EXPECT_TRUE(app->RunUntil([] { return !Driver().IsLoading(); }, 10));
        // Exactly one end is reported, and the exchange sets the count back to zero for the next
        // round.
        EXPECT_EQ(std::exchange(listener.ends, 0), 1);
        EXPECT_FALSE(HasViews());
        app->EnterLobby();
    }
}

TEST_F(Loading, ABattleOutlivesAPauseAndLowMemory)
{
    StartInLobby();
    app->ExpectError("OnLowMemory");
    auto& channel = const_cast<RES::PB_Channel&>(*ChannelManager::Instance()->GetPB());
    // The channel's settings are shared, so a copy is kept before the flag is changed.
    const SavedValue saved(channel);
    channel.set_xqsdk_rum(true);
    app->EnterBattle(1001);
    Take("told");
    Lifecycle::SetPaused(true);
    EXPECT_FALSE(engine.EngineLoadingReady());
    EXPECT_TRUE(Files::Exists(data + "/preferences.json"));
    Lifecycle::SetPaused(false);
    EXPECT_THAT(Take("told"), ElementsAre("true", "false"));
    app->Click("Resume");

    // The clock alone moves on, so that the battle does not end.
    for (const auto& [second, first, later] : {std::tuple{30, 0, 0}, {61, 1, 0}, {100, 1, 0}, {125, 1, 1}})
    {
        // The clock is moved by the difference, so it stands exactly at the given second: from 30
        // to 61 it advances by 31. The first event is counted once by second 61 and not again, and
        // the other is added between 100 and 125.
        Clock::NextFrame(second - Clock::RealTime());
        Lifecycle::OnLowMemory.Invoke();
        EXPECT_EQ(events["LOW_MEMORY_EVENT"], first) << second;
        EXPECT_EQ(events["LOW_MEMORY1"], later) << second;
    }
    const int step = engine.StepCountClient();
    app->Run(8);
    // More than 200 steps in eight seconds means over 25 a second, so the battle really runs again
    // after the pause.
    EXPECT_GT(engine.StepCountClient(), step + 200);
}

TEST_F(Loading, AServerErrorIsShownByItsTextOrElseByItsNumber)
{
    StartInLobby();
    Common::OpenServerError(115);
    Common::OpenServerError(7777);
    // Error 115 has a text of its own. 7777 has none, so the number itself is shown after a
    // general message.
    EXPECT_THAT(Take("told"), ElementsAre("Common_Disconnected", "unknow error  7777"));
}

} // namespace
} // namespace brigade

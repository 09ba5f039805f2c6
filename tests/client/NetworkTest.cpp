/*
 * Drives the client's network layer against servers on loopback, from connecting and resending to
 * what a received message does to the scripts, the room and the battle engine. The Network fixture
 * owns one recording server per session type and a clock that Pass advances in steps of 10 ms, so
 * nothing is exchanged unless a test passes time. Tests send through SendMsg or NetManager and
 * read the server's side with Take, or inject a server message with Answer or Arrive and look at
 * its effects. NetManager, the engine and other singletons outlive a test, which is why the
 * fixture sets them up and tears them down.
 */
#include "battle/engine/AxesDirection.h"
#include "battle/engine/BattleDef.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/ports/BattleTelemetry.h"
#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/net/BytePool.h"
#include "client/net/LocalNetwork.h"
#include "client/net/NetManager.h"
#include "client/net/NetworkMgr.h"
#include "client/net/NetworkPorts.h"
#include "client/net/NetworkState.h"
#include "client/net/RecvHandler.h"
#include "client/net/SelectServerAddr.h"
#include "client/net/SendMsg.h"
#include "client/player/PlayerInfoManager.h"
#include "client/player/PlayerPorts.h"
#include "client/records/ObserverRecording.h"
#include "data/BattleStatistics.h"
#include "data/MatchInfo.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "framework/ports/LoadingIndicator.h"
#include "frontend/lua/LuaManager.h"
#include "platform/script/ScriptMachine.h"
#include "sdk/XQManager.h"
#include "support/Plugged.h"
#include "support/RunFrames.h"
#include "support/Scene.h"
#include "support/TemporaryFolder.h"
#include "support/battle/Kitchen.h"
#include "support/net/LoopbackClock.h"
#include "support/net/WireServer.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

#include "msg.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::IsEmpty;

/// A server on loopback that keeps what it gets from its latest client.
struct RecordingServer : WireServer
{
    // The handlers capture this, so a server must stay at its address once it is built. An entry
    // in got has its sequence number at the same index in numbers, and zero there means that the
    // message was not numbered.
    RecordingServer()
    {
        OnConnect = [this](PeerId id) { peer = id; };
        OnResume = [this](PeerId) { ++resumes; };
        OnMessage = [this](PeerId, std::string_view packet, Channel channel)
        {
            ProtoPkg::Msg msg;
            EXPECT_TRUE(msg.ParseFromString(std::string(packet)));
            // The command number in the head has to match the body that is set, for messages built
            // by the client as well as by Packet.
            EXPECT_EQ(msg.head().cmd(), msg.cs_body().cs_body_case());
            got.push_back((channel == Channel::Kcp ? "kcp " : "tcp ") + msg.cs_body().ShortDebugString());
            numbers.push_back(msg.head().seq());
        };
    }

    PeerId peer = 0;
    int resumes = 0;
    std::vector<std::string> got;
    std::vector<uint64_t> numbers;
};

TEST(BytePool, RecyclesMemoryWithoutItsOldBytes)
{
    // More often than the pool has buffers, so that each has been used.
    for (int round = 0; round < 200; ++round)
    {
        // The sizes run from 1 to 9 and start over, so buffers are reused for requests of other
        // lengths. The fill with x below makes a leftover byte show up as something other than
        // zero.
        const size_t size = 1 + round % 9;
        BytePool::Buffer buffer = BytePool::Get(size);
        ASSERT_EQ(buffer.View(), std::string(size, '\0'));
        std::ranges::fill(buffer.Bytes(), 'x');
    }
    EXPECT_THROW(BytePool::Get(0), std::invalid_argument);
}

class Network : public SceneTest, protected Plugged<LoadingIndicator>
{
protected:
    using enum ESessionType;

    // The scripts stand in for the lobby. GetCMD appends what it gets to one string, so a test
    // sees both the content and the order of forwarded messages. The functions have to be defined
    // before LuaManager fetches them from the machine.
    Network()
    {
        const KitchenSurroundings tables({});
        Files::Write(folder / "pre_config.bytes", "[CONFIG]\nselect_server_list=a|b");
        Device::Current().assumedReachability = NetworkReachability::LocalArea;
        *NetworkState::Instance() = NetworkState();
        net.Init();
        scripts.Run<void>(R"(function GetCMD(bytes) received = (received or "") .. bytes end
                             function NotifyLoadingProgress(who, value) progress = (progress or "") .. who .. ":" .. value .. " " end
                             function OpenTipOkLoading(key, button, action) confirm = action end
                             function GetHeroSkinIdInUse() return 44 end)",
                          "lobby");
        LuaManager& host = *LuaManager::Instance();
        host.GetCMD.Fetch(scripts);
        host.NotifyLoadingProgress.Fetch(scripts);
        host.OpenTipOkLoading.Fetch(scripts);
        host.GetHeroSkinIdInUse.Fetch(scripts);
    }

    // The network is shut down first, while the servers, the clock and the scripts still exist,
    // since members are destroyed only after this body. The singletons are then emptied so that
    // the next test starts without handlers, a room or a configuration from this one.
    ~Network() override
    {
        net.Shutdown();
        net.IsInit = false;
        RecvHandler::ClearHandlers();
        GameRoom::Instance()->ClearRoom();
        ConfigServer::Shutdown();
        Config::Unload();
        XQManager::Shutdown();
    }

    /// A message from the text of its body, and of the rest of its head.
    static std::string Packet(const std::string& body, const std::string& head = "")
    {
        ProtoPkg::Msg msg;
        EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString("head {" + head + "} cs_body {" + body + "}", &msg));
        // The command is derived from the body, so a test names the body alone. The head text can
        // add fields such as "seq: 5" or "ret: 1".
        msg.mutable_head()->set_cmd(msg.cs_body().cs_body_case());
        return msg.SerializeAsString();
    }

    // The enum's value is the index, so its values must stay below the array's size of three; at()
    // throws otherwise.
    RecordingServer& Server(ESessionType type) { return servers.at(static_cast<size_t>(type)); }

    /// Runs the client's network and the servers in frames of 10 ms.
    void Pass(int ms = 100)
    {
        // The client goes before the servers in a frame, so what it sends can be handled in the
        // same step. A time that is no multiple of 10 is rounded up to a whole frame.
        for (; ms > 0; ms -= 10)
        {
            clock.Advance(10);
            net.Update();
            for (RecordingServer& server : servers)
                server.Update();
        }
    }

    /// The session's connection codes go to `codes`.
    void Connect(ESessionType type)
    {
        // Clearing the addresses first lets a test connect the same session again without
        // collecting duplicates. A failed assertion returns from this helper only, and the test
        // itself goes on.
        net.ClearIPAddr(type);
        net.AddIPAddr(type, "127.0.0.1", Server(type).Port());
        net.AsyncMultiIPConnect(type, [this](int code) { codes.push_back(code); });
        Pass();
        ASSERT_TRUE(net.IsConnected(type));
    }

    /// What the server has got since the last time.
    std::vector<std::string> Take(ESessionType type)
    {
        // Time passes before the list is emptied, so messages still under way are included.
        Pass();
        return std::exchange(Server(type).got, {});
    }

    /// What the server gets when the stream breaks and the client comes back.
    std::vector<std::string> ResentAfterABreak(ESessionType type)
    {
        // This first Take throws away what arrived before the break, so that the result holds only
        // what came after it.
        Take(type);
        Server(type).BreakStream(Server(type).peer);
        return Take(type);
    }

    void Answer(ESessionType type, const std::string& packet)
    {
        Server(type).Send(Server(type).peer, Channel::Stream, packet);
    }

    /// From the battle server.
    void Arrive(const std::string& body, const std::string& head = "")
    {
        // Several notices make the client leave the battle server, so the connection is made anew
        // when it is gone. A test can therefore send one notice after another without looking at
        // the connection.
        if (!net.IsConnected(Battle))
            Connect(Battle);
        Answer(Battle, Packet(body, head));
        Pass();
    }

    /// The bytes that the scripts have received since the last time.
    std::string TakeReceived()
    {
        return scripts.Run<std::string>("local bytes = received or ''; received = nil; return bytes", "take");
    }

    static int LastStoredStep() { return LockStepActionManager::Instance()->StepCountServer(); }

    // The fixture is itself the loading indicator and counts how often a wait is ended.
    void CloseCmdLoading() override { ++waitsEnded; }

    static constexpr const char* Plan = "T T T T T\nT A . B T\nT T T T T";
    TemporaryFolder folder;
    CapturedLog log;
    NetworkPorts ports;
    NetManager& net = *NetManager::Instance();
    EngineBattle& engine = *EngineBattle::Instance();
    LoopbackClock clock;
    std::array<RecordingServer, 3> servers;
    std::vector<int> codes;
    ScriptMachine scripts;
    int waitsEnded = 0;
};

TEST_F(Network, ATransparentReconnectionResendsWhatIsUnanswered)
{
    Connect(Game);
    RecordingServer& game = Server(Game);
    SendMsg::GM("a");
    SendMsg::GM("b");
    // The number 0 marks a request that is not kept for resending, which is why it is missing from
    // the resent ones below.
    net.SendLua(Game, Packet("gm_cmd_req { gm_cmd: 'unnumbered' }"), 1, 0);
    EXPECT_EQ(Take(Game).size(), 3u);

    // The answer to "b" is lost with the stream, and "c" is asked while there is none.
    game.Faults(game.peer).isCut = true;
    // The second message that the server got is "b", so its number is the one answered.
    Answer(Game, Packet("gm_cmd_rsp {}", "seq: " + std::to_string(game.numbers[1])));
    game.BreakStream(game.peer);
    Pass();
    const uint64_t seq = net.GetSequenceGame(Game);
    // The number goes both into the head, where the server reads it, and into the call, by which
    // the client remembers the request.
    net.SendLua(Game, Packet("gm_cmd_req { gm_cmd: 'c' }", "seq: " + std::to_string(seq)), 1, seq);
    EXPECT_TRUE(log.Has(LogLevel::Warning, "SendError session:Game ret:1 use tcp"));

    game.Faults(game.peer).isCut = false;
    // "b" is not resent although the stream that carried its answer went down. "c" arrives here
    // for the first time, since its first attempt failed with the warning above.
    EXPECT_THAT(Take(Game), ElementsAre(R"(tcp gm_cmd_req { gm_cmd: "a" })", R"(tcp gm_cmd_req { gm_cmd: "c" })"));
    // The break stays hidden from the caller: the callback has heard the success code -1 once and
    // nothing since.
    EXPECT_THAT(codes, ElementsAre(-1));
}

TEST_F(Network, EachLobbyRequestIsAnsweredToTheScriptsOnceThoughTheStreamKeepsBreaking)
{
    Connect(Game);
    RecordingServer& game = Server(Game);
    game.Faults(game.peer) = {.roundTripMs = 150, .jitterMs = 50, .loss = 0.1};
    const auto answerTo = [](uint64_t seq) { return Packet("proc_battle_rsp {}", "seq: " + std::to_string(seq)); };

    // This server answers whatever it gets, and at once: an answer then precedes the welcome of the next resumption, so
    // a request that came twice would show.
    const auto record = game.OnMessage;
    // The recording handler is copied before it is replaced, and it must run first, because the
    // answer takes its number from the entry just recorded.
    game.OnMessage = [&](WireServer::PeerId peer, std::string_view packet, Channel channel)
    {
        record(peer, packet, channel);
        Answer(Game, answerTo(game.numbers.back()));
    };
    std::string expected;
    for (int request = 0; request < 300; ++request)
    {
        if (request < 200)
        {
            const uint64_t seq = net.GetSequenceGame(Game);
            net.SendLua(Game, Packet("gm_cmd_req {}", "seq: " + std::to_string(seq)), 0, seq);
            expected += answerTo(seq);
            // Of the 200 requests, those at 0, 13, 26 and so on to 195 disturb the connection.
            // That makes 16 disturbances, in which switching the network alternates with breaking
            // the stream.
            if (request % 13 == 0)
                request % 2 ? game.BreakStream(game.peer) : NetworkMgr::Instance()->SwitchNetwork();
        }
        // The 100 rounds after the last request give 7 seconds in which late answers can still
        // arrive.
        Pass(70);
    }
    EXPECT_GE(game.resumes, 8);
    // The answers are compared as one string, so a lost, doubled or reordered one fails alike.
    EXPECT_TRUE(TakeReceived() == expected);
    EXPECT_THAT(codes, ElementsAre(-1));
    EXPECT_THAT(ResentAfterABreak(Game), IsEmpty());
}

TEST_F(Network, TheResendCacheWarnsBeyondFiftyAndRefusesANumberTwice)
{
    const std::string request = Packet("gm_cmd_req {}");
    // The log is looked at before each send, so the check in the last round still covers just
    // fifty cached requests. The send of number 51 then brings the warning. No connection is
    // needed, as requests are cached without one.
    for (uint64_t seq = 1; seq <= 51; ++seq)
    {
        EXPECT_FALSE(log.Has(LogLevel::Warning, "Sequence"));
        net.SendLua(Game, request, 0, seq);
    }
    EXPECT_TRUE(log.Has(LogLevel::Warning, "当前:51，最大:50"));
    EXPECT_THROW(net.SendLua(Game, request, 0, 7), std::invalid_argument);
}

TEST_F(Network, AfterAnEndOnlyTheBattleSessionKeepsItsRequests)
{
    for (const ESessionType type : {Game, Battle})
    {
        codes.clear();
        Connect(type);
        // Both requests are numbered and stay unanswered. The server then closes the connection
        // for good, which the callback hears as 2, unlike a broken stream, which it does not hear
        // of.
        type == Game ? SendMsg::GM("a") : SendMsg::ReportLoadingReq(50);
        Server(type).Close(Server(type).peer);
        Pass();
        Connect(type);
        EXPECT_THAT(codes, ElementsAre(-1, 2, -1));
        // The new connection is broken once more to make the client resend. The battle session
        // still has its loading report, while the lobby session has forgotten its request.
        EXPECT_EQ(ResentAfterABreak(type).size(), type == Battle ? 1u : 0u);
    }
}

TEST_F(Network, TheScriptsHearOfAConnectThatFailsOrIsClosed)
{
    const auto note = [this](int code) { codes.push_back(code); };
    // No address has been added yet, so the lookup fails, and the callback gets 13 in the next
    // frame.
    net.AsyncMultiIPConnect(Game, note);
    Pass();
    EXPECT_TRUE(log.Has(LogLevel::Error, "GameSession OnConnectFini: GetAddrInfoError"));

    net.AddIPAddr(Game, "127.0.0.1", Server(Game).Port());
    net.AsyncMultiIPConnect(Game, note);
    // The list still holds only the 13 of the failed lookup, because the code of this close is
    // queued. The Connect that follows begins a new connection before it can be delivered.
    net.Close(Game);
    net.Close(Game);
    EXPECT_THAT(codes, ElementsAre(13)) << "codes wait for the next frame";
    Connect(Game);
    EXPECT_THAT(codes, ElementsAre(13, -1)) << "a new connection does not hear of the old one's end";

    // Not even when it is begun amid the codes of one frame.
    net.Close(Game);
    codes.clear();
    net.AsyncMultiIPConnect(Game,
                            [&](int code)
                            {
                                note(code);
                                net.AsyncMultiIPConnect(Game, note);
                            });
    // One frame at a time, so that the loop stops when the session is connected but its success
    // code has not yet been delivered.
    while (!net.IsConnected(Game))
        Pass(10);
    EXPECT_THAT(codes, IsEmpty());
    // This queues the end of the first connection behind its success. In the next frame the
    // callback hears -1 and begins a second connection, whose own -1 is the next code; the queued
    // end is heard by neither.
    net.Close(Game);
    Pass();
    EXPECT_THAT(codes, ElementsAre(-1, -1));
}

TEST_F(Network, AConnectCallbackMayCauseCodesAndReleaseItsSession)
{
    net.AddIPAddr(Game, "127.0.0.1", Server(Game).Port());
    net.AsyncMultiIPConnect(Game,
                            [&](int code)
                            {
                                // The success closes the session, which causes code 1, and that
                                // one shuts the whole manager down from inside the callback. The
                                // code is noted after the call, so codes delivered in a nested
                                // call would appear as 1, -1. The capture is still used after
                                // Shutdown, so the callable has to outlive its own call.
                                code == -1 ? net.Close(Game) : net.Shutdown();
                                codes.push_back(code);
                            });
    Pass();
    EXPECT_THAT(codes, ElementsAre(-1, 1));
    EXPECT_THAT(Server(Game).Peers(), IsEmpty());

    // With no session left, sending does nothing, and the queries give false, 0 and -1.
    SendMsg::GM("nowhere");
    EXPECT_FALSE(net.IsConnected(Game));
    EXPECT_EQ(net.GetSequenceGame(Game), 0u);
    EXPECT_EQ(net.Traceroute(Game, "a", 1, {}), -1);
}

TEST_F(Network, TheScriptsGetExactlyWhatTheClientIsNotDoneWith)
{
    for (const auto& [body, isForwarded] : std::map<std::string, bool>{{"proc_battle_rsp {}", true},
                                                                       {"battle_stage_ntf {}", true},
                                                                       {"make_match_ntf {}", true},
                                                                       {"someone_report_battle_ntf {}", false},
                                                                       {"battle_frame_ntf { frame: 1 }", false}})
    {
        Arrive(body);
        // A forwarded message has to reach the scripts with the very bytes that were sent. The
        // notices marked false are used up by the client itself.
        EXPECT_EQ(TakeReceived(), isForwarded ? Packet(body) : "") << body;
    }
    // Each of these bytes announces another one, so the first field number never ends and the
    // message cannot be parsed. It must not be forwarded.
    Answer(Battle, "\xFF\xFF\xFF");
    Pass();
    EXPECT_EQ(TakeReceived(), "");

    // The second item has no uid, so its seat index 2 names it in the progress: 77:30 and then
    // 2:100.
    Arrive("report_loading_ntf { report_loading_item { uid: 77 loading_value: 30 seat_index: 1 }"
           "report_loading_item { loading_value: 100 seat_index: 2 } }");
    EXPECT_EQ(scripts.Global<std::string>("progress"), "77:30 2:100 ");

    EXPECT_EQ(waitsEnded, 0);
    Arrive("gm_cmd_rsp {}", "ret: 200");
    EXPECT_EQ(waitsEnded, 1);
}

TEST_F(Network, InputsAndHashesGoUnnumberedOverKcp)
{
    const auto input = [](const std::string& fields)
    { return "kcp proc_battle_req { operate_command { cmds { " + fields + " } } }"; };
    SendMsg::SendSkill(1); // dropped, since there is no connection
    Connect(Battle);
    AxesDirection axes;
    // The three values become the arguments in this order: X, Z, and the predicted frame.
    axes.X = -707, axes.Z = 707, axes.PredictionFrame = 120;
    SendMsg::SendSyncLockMove(axes);
    BattleServer::Instance().SendStatusHash(30, 99);
    SendMsg::SendAction(2, 0);
    EXPECT_THAT(Take(Battle),
                ElementsAre(input("command_type: 1 args: -707 args: 707 args: 120"),
                            testing::StartsWith("kcp proc_battle_req { frame_status {"), input("command_type: 2")));
    // Zero numbers mean that none of these inputs is remembered, so a break must not bring an old
    // input back.
    EXPECT_THAT(Server(Battle).numbers, testing::Each(0u));

    // From here on a skill carries a start_time, which the inputs compared above do not. The ping
    // message has none even now.
    Files::Write(folder / "pre_configserver.bytes", "[CONFIG]\nfps_show=true");
    ConfigServer::Init([](bool) {});
    SendMsg::SendSkill(4);
    SendMsg::SendPingMsg(10001, 10050, 2);
    EXPECT_THAT(Take(Battle),
                ElementsAre(testing::ContainsRegex("start_time: 6[0-9]{17} "),
                            input("command_type: 5 sub_command_type: 1 args: 10001 args: 10050 ping_type: 2")));

    EXPECT_THAT(ResentAfterABreak(Battle), IsEmpty());
}

TEST_F(Network, EachRequestGoesToItsServerOverTheStream)
{
    Connect(Game);
    Connect(Battle);
    SendMsg::ReportHistoryReq(1, 2);
    SendMsg::ReportBattleReq(1, UINT64_MAX, 3);
    SendMsg::SendVoiceCtrlReq(false, true);
    // Fields that are false or zero do not show in the printed text, so the voice request has only
    // its earphone flag. The hash has its full 64-bit range, as UINT64_MAX shows.
    EXPECT_THAT(Take(Battle),
                ElementsAre("tcp get_history_frame_req { start_frame: 1 count: 2 }",
                            "tcp report_battle_req { battle_statistics { win_team_flag: 1 report_svr_frame: 3 "
                            "status_hash: 18446744073709551615 } }",
                            "tcp voice_ctrl_req { earphone: 1 }"));

    // These four go to the lobby server although two of them are about battles. The network field
    // in the last one is not among the arguments; the client fills it in.
    SendMsg::SendMissionEnd(false, true);
    SendMsg::GetObserverBattleDataReq(1, 2, 3, true);
    SendMsg::ReportBattleCheckStatReq("u", "v", 1, "c");
    SendMsg::MonitFightLatencyReq({"o", "t", 1, 2, 3, 4, 5, 6, "r", "p"});
    EXPECT_THAT(
        Take(Game),
        ElementsAre(
            "tcp school_stage_end_req { force_quit: true }",
            "tcp get_observer_battle_data_req { battle_uid: 1 start_frame: 2 frame_count: 3 pull_match_info_flag: true "
            "}",
            R"(tcp report_battle_check_stat_req { uuid: "u" version: "v" hash_code: 1 comment: "c" })",
            R"(tcp monit_fight_latency_req { origin_ip: "o" target_ip: "t" network: "WIFI" flag: 1 ping_max: 2 )"
            R"(ping_min: 3 ping_avg: 4 fps_high: 5 fps_low: 6 server_region: "r" server_provider: "p" })"));
}

TEST_F(Network, AWatchedBattleGivesItsResultToTheScripts)
{
    struct Hearer
    {
        void OnReport(int kind, std::span<const uint8_t> packet)
        {
            heard.emplace_back(kind, std::string(packet.begin(), packet.end()));
        }
        std::vector<std::pair<int, std::string>> heard;
    } hearer;
    const Kitchen kitchen(Plan, {.mode = LockStepMode::Observer});
    // The subscription is declared after the hearer it points to, so it is destroyed first.
    const Subscription listening =
        EventManager.Subscribe(EventToView::EVT_BATTLE_REPORT, Listen<&Hearer::OnReport>(&hearer));
    const SavedValue saved(BattleDef::EventEnable);
    for (const bool isEnabled : {false, true})
    {
        // Disabled comes first, and one entry at the end proves that only the enabled round was
        // heard. The assertion on the list guards the access to its first element below.
        BattleDef::EventEnable = isEnabled;
        BattleServer::Instance().SendResult({});
    }
    ProtoPkg::Msg msg;
    ASSERT_THAT(hearer.heard, ElementsAre(testing::Key(1)));
    EXPECT_TRUE(msg.ParseFromString(hearer.heard[0].second) && msg.cs_body().has_report_battle_req());
}

TEST_F(Network, TheRoomLearnsOfANewMatchAndOfOneToReturnTo)
{
    struct : Plugged<BattleTelemetry>
    {
        void SetMatchInfo(const MatchInfo& match) override { stages.push_back(match.battleId); }
        std::vector<int> stages;
    } telemetry;
    const SavedValue saved(*PlayerInfoManager::Instance());
    Arrive("make_match_ntf { match_info { battle_id: 1 } }");
    // Battle 2 comes without a match type and is not passed on. Battle 3 has one and counts as a
    // match to return to, so the stages are 1 and 3.
    Arrive("player_info_ntf { player_info { account_info {} match_info { battle_id: 2 } } }");
    Arrive("player_info_ntf { player_info { account_info {} match_info { battle_id: 3 match_type: 1 } } }");
    EXPECT_THAT(telemetry.stages, ElementsAre(1, 3));
}

TEST_F(Network, OnlyAServerBattleSendsItsResultAndTheReportNoticeRetiresIt)
{
    Connect(Battle);
    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::Observer, LockStepMode::Server})
    {
        const Kitchen kitchen(Plan, {.mode = mode});
        BattleServer::Instance().SendResult({});
        // The result sent in the server battle stays unanswered, which leaves it in the resend
        // cache for the last check of this test.
        EXPECT_EQ(Take(Battle).size(), mode == LockStepMode::Server ? 1u : 0u);
    }

    const Kitchen kitchen(Plan, {.mode = LockStepMode::Server});
    for (const char* const allowance : {"left", "spent"})
    {
        // Each notice makes the client leave the server, so the second round connects again. The
        // count of re-entries is 1 after the first round and must not grow in the second.
        Arrive("battle_report_ntf { battle_statistics { win_team_flag: -1 } }");
        EXPECT_THAT(Server(Battle).Peers(), IsEmpty()) << allowance;
        EXPECT_EQ(engine.ReEnterTimes(), 1) << allowance;
    }
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::Settle);
    engine.SetEnginePeriod(EnginePeriod::FlagEnd);
    Arrive("battle_report_ntf {}");
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::FlagEnd) << "the battle has yet to end here";
    Connect(Battle);
    // A result still in the cache would be resent here, so an empty list means that the notice has
    // retired it.
    EXPECT_THAT(ResentAfterABreak(Battle), IsEmpty());
}

TEST_F(Network, StepsAreStoredUntilTheBattleEnds)
{
    const Kitchen kitchen(Plan, {.mode = LockStepMode::Server});
    Arrive("battle_start_ntf {}");
    EXPECT_TRUE(engine.AutoBeginBattle());
    // The flag tells that a request for old steps is under way. The response stores steps 2 and 3
    // and has to clear it.
    engine.SetFlagHistoryRequesting(true);
    Arrive("get_history_frame_rsp { battle_frame_ntf_array { frame: 2 } battle_frame_ntf_array { frame: 3 } }");
    EXPECT_EQ(LastStoredStep(), 3);
    EXPECT_FALSE(engine.FlagHistoryRequesting());

    // A battle that is flagged to end still takes step 4, but once it settles step 5 is dropped
    // and the last one stays 4.
    engine.SetEnginePeriod(EnginePeriod::FlagEnd);
    Arrive("battle_frame_ntf { frame: 4 }");
    engine.SetEnginePeriod(EnginePeriod::Settle);
    Arrive("battle_frame_ntf { frame: 5 }");
    EXPECT_EQ(LastStoredStep(), 4);
}

TEST_F(Network, ADesyncOffersToEnterTheBattleAgainOnce)
{
    const Kitchen kitchen(Plan, {.mode = LockStepMode::Server});
    engine.SetEngineLoadingReady(true);
    // This notice does not ask for a reconnection, but it counts against the allowance all the
    // same, so the next one offers nothing.
    Arrive("battle_hash_inconsistent_ntf { frame: 30 }");
    Arrive("battle_hash_inconsistent_ntf { frame: 60 reconnect: true }");
    EXPECT_FALSE(scripts.Global<ScriptFunction>("confirm")) << "the first notice spent the allowance";

    // The allowance is given back before each of the two cases. Without that, the spent count
    // alone would stop the offer, and the effect of the loading flag could not be seen.
    engine.SetReEnterTimes(0);
    engine.SetEngineLoadingReady(false);
    Arrive("battle_hash_inconsistent_ntf { frame: 90 reconnect: true }");
    EXPECT_NE(engine.GetEnginePeriod(), EnginePeriod::None) << "it still catches up";

    engine.SetReEnterTimes(0);
    engine.SetEngineLoadingReady(true);
    Arrive("battle_hash_inconsistent_ntf { frame: 90 reconnect: true }");
    // With loading done the battle is torn down, and the scripts get the action that would enter
    // it again.
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::None);
    EXPECT_TRUE(scripts.Global<ScriptFunction>("confirm"));
}

TEST_F(Network, EveryObserverPageAllowsTheNextRequest)
{
    const auto page = [](const std::string& fields) { return "get_observer_battle_data_rsp {" + fields + "}"; };
    // The raw string hands its escapes on to the text format, which turns them into the bytes of a
    // nested message. Once that message is stored, the last step is 2.
    const std::string stepTwo = R"(battle_frame_info_array: "\010\002" frame_end: true )";
    ObserverRecording& recording = *ObserverRecording::Instance();
    const SavedValue isRecording(recording.RecordFrame);
    recording.RecordFrame = true;
    Arrive(page(stepTwo));
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::None) << "a page starts no battle";
    EXPECT_EQ(recording.RecordData(), "") << "nor the next recording";
    {
        // The inner scope ends this local battle before the observer battle is built.
        const Kitchen own(Plan, {.mode = LockStepMode::Local});
        const EnginePeriod period = engine.GetEnginePeriod();
        Arrive(page(stepTwo));
        EXPECT_LT(LastStoredStep(), 2) << "a late page must not reach the battle that the player has begun since";
        EXPECT_EQ(engine.GetEnginePeriod(), period);
    }

    const Kitchen kitchen(Plan, {.mode = LockStepMode::Observer});
    Arrive(page(stepTwo + "match_info: 'x' start_timestamp: 8"));
    // The start time is set back to 0 as it is read. This page also carries step 2, but the checks
    // in the loop below rely on its not having been stored.
    EXPECT_EQ(std::exchange(GameRoom::Instance()->StartTime, 0), 8);
    // One page has an error code in its head, the other a broken entry ahead of a good one.
    // Neither may store a step, not even the good entry, but both must clear the flag, or no
    // further page would be requested.
    for (const auto& [fields, head] :
         {std::pair(stepTwo, "ret: 1"), std::pair(R"(battle_frame_info_array: "\377" )" + stepTwo, "")})
    {
        engine.SetFlagHistoryRequesting(true);
        Arrive(page(fields), head);
        EXPECT_FALSE(engine.FlagHistoryRequesting());
        EXPECT_LT(LastStoredStep(), 2);
    }
    Arrive(page(stepTwo));
    EXPECT_EQ(LastStoredStep(), 2);
    EXPECT_NE(recording.RecordData(), "");
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::WaitEnd);

    for (const EnginePeriod pending : {EnginePeriod::FlagReset, EnginePeriod::FlagEnd})
    {
        // A reset or an end that is already pending takes precedence over the WaitEnd that the
        // last page would set.
        engine.SetEnginePeriod(pending);
        Arrive(page(stepTwo));
        EXPECT_EQ(engine.GetEnginePeriod(), pending) << "the last page must not cancel it";
    }
    // The recording is a singleton, and another test may expect it to be empty.
    recording.Clear();
}

TEST_F(Network, ThePlayerNoticeTellsWhoPlaysAlsoAfterARestart)
{
    const SavedValue saved(*PlayerInfoManager::Instance());
    const PlayerPorts player;
    Arrive("player_info_ntf { player_info { account_info { uid: 18446744073709551615 } } asn: 64 }");
    // The largest 64-bit id shows that no step on the way narrows or signs it, and the number asn
    // arrives as text.
    EXPECT_EQ(PlayerAccount::Instance().PlayerId(), UINT64_MAX);
    EXPECT_EQ(PlayerOrigin::Instance().Origin().asn, "64");
    EXPECT_EQ(LocalPlayer::Instance().SelfPlayerInfo().heroSkinIdInUse, 0) << "no scripts run yet";
    // The skin in use is asked of the scripts, but only while they are marked as running. Before
    // that it is 0, and afterwards it is the 44 that the fixture's function returns.
    LuaManager::Instance()->IsInit = true;
    EXPECT_EQ(LocalPlayer::Instance().SelfPlayerInfo().heroSkinIdInUse, 44);
    LuaManager::Instance()->IsInit = false;
    // This also empties what the scripts have received, so the last check sees the second notice
    // alone.
    EXPECT_NE(TakeReceived(), "");

    // A notice without an account changes nothing, and the scripts do not log in by it.
    Arrive("player_info_ntf { player_info {} asn: 65 }");
    EXPECT_EQ(PlayerOrigin::Instance().Origin().asn, "64");
    // A newly built manager has the id as well, as after a restart of the client, so the id does
    // not live in the singleton alone.
    EXPECT_EQ(PlayerInfoManager().SelfPlayerInfo.Id, UINT64_MAX);
    EXPECT_EQ(TakeReceived(), "");
}

TEST_F(Network, TheEmulationGetsAllTraffic)
{
    scripts.Run<void>("function local_network_receive(type, bytes) got = type .. ' ' .. bytes end "
                      "function local_network_begin_connect(type, answer) answer(-1) end",
                      "emulation");
    LocalNetwork::InitLua(scripts);
    // The real connection is made before the emulation is switched on, so that traffic leaking
    // past the emulation would show on the server.
    Connect(Game);
    const SavedValue saved(LocalNetwork::Enable);
    LocalNetwork::Enable = true;

    int code = 0;
    // The script answers within the call, so the code is there without any time passing.
    net.AsyncMultiIPConnect(Game, [&](int answer) { code = answer; });
    SendMsg::GM("a");
    net.Close(Game);
    LocalNetwork::Save();
    const std::string answer = Packet("proc_battle_rsp {}");
    // The length is shorter than the buffer, and the padding behind it must not reach the scripts.
    net.OnReceive(Game, answer + "padding", static_cast<int>(answer.size()), 0);

    EXPECT_EQ(code, -1);
    EXPECT_EQ(scripts.Global<std::string>("got"), "1 " + Packet("gm_cmd_req { gm_cmd: 'a' }"));
    EXPECT_EQ(TakeReceived(), answer);
    EXPECT_THAT(Take(Game), IsEmpty());
    // The close went to the emulation as well, so the real server still has its client.
    EXPECT_EQ(Server(Game).Peers().size(), 1u);
    EXPECT_EQ(net.GetPing(Battle), 30);
    EXPECT_EQ(net.Traceroute(Game, "a", 1, {}), -1);
    // The fixture destroys the scripts after the test, so the emulation has to let go of them
    // first.
    LocalNetwork::DropLua();
}

TEST_F(Network, ARefusedProbeKeepsTheCallbackBefore)
{
    std::vector<int> numbers;
    const auto note = [&](const std::string&, int clientSeq) { numbers.push_back(clientSeq); };
    size_t started = 0;
    // Probes are started until one is refused, and only the accepted ones are counted.
    while (net.Traceroute(Battle, "127.0.0.1", 7, note) == 0)
        ++started;
    EXPECT_EQ(net.Traceroute(Battle, "127.0.0.1", 8, [](const std::string&, int) {}), 1);
    // If the refused probe had replaced the callback, the answers would go to its empty one and
    // the count would never be reached.
    EXPECT_TRUE(RunFramesUntil([&] { return net.Update(), numbers.size() == started; }));
    EXPECT_THAT(numbers, testing::Each(7));
}

TEST_F(Network, APingIsAnsweredOrSaysWhyNot)
{
    std::optional<int> latency;
    ASSERT_EQ(net.Ping(Game, "127.0.0.1", 1, [&](const std::string&, int time) { latency = time; }), 0);
    ASSERT_TRUE(RunFramesUntil([&] { return net.Update(), latency.has_value(); }));
    // The system may not permit a ping, so either outcome passes, but a latency of -1 must come
    // with the logged error and a real one without it.
    EXPECT_EQ(latency == -1, log.Has(LogLevel::Error, "Game:Cannot ping 127.0.0.1"));
}

TEST_F(Network, TheFirstServerIsSelectedUntilOneIsMeasured)
{
    int64_t rtt = 0;
    // The list in the fixture's configuration is a|b, so the first entry is taken, with 2000 as
    // its round trip while nothing has been measured.
    EXPECT_EQ(SelectServerAddr().GetServerAddr(rtt), "a");
    EXPECT_EQ(rtt, 2000);
}

TEST_F(Network, LiveConnectionsMoveToANewNetworkAtTheNextPoll)
{
    using enum NetworkReachability;
    Connect(Game);
    std::string resumes;
    // The state is polled about once a second, so a change shows in the second half of its round.
    // The rounds give 00, 01, 11, 12 and 22: losing the network moves nothing, an unchanged one
    // moves nothing, and the move to the carrier and the one back to the local network count once
    // each.
    for (const NetworkReachability reachability : {None, Carrier, Carrier, LocalArea, None})
    {
        Device::Current().assumedReachability = reachability;
        for (const int ms : {500, 510})
        {
            Pass(ms);
            resumes += std::to_string(Server(Game).resumes);
        }
    }
    EXPECT_EQ(resumes, "0001111222");
    EXPECT_THAT(codes, ElementsAre(-1));
}

TEST_F(Network, TheFacadeTellsHowTheConnectionFares)
{
    net.SetDebug(true);
    net.SetFastUDPIPAddr(Battle, "127.0.0.1", Server(Battle).FastPort());
    Connect(Battle);
    EXPECT_TRUE(log.Has(LogLevel::Info, "Battle:ConnClient ConnectSuccessCB"));
    EXPECT_EQ(net.GetClientIP(Battle), "127.0.0.1");
    EXPECT_EQ(net.GetServerRegion(Battle), "local");
    EXPECT_EQ(net.GetServerProvider(Battle), "loopback");

    int longestSilence = 0;
    for (int frame = 0; frame < 600; ++frame)
    {
        Pass(10);
        // Over 6 idle seconds the server hears from the client about every 2000 ms, so the
        // connection is kept alive without requests.
        longestSilence = std::max(longestSilence, Server(Battle).SilentMs(1));
    }
    EXPECT_NEAR(longestSilence, 2000, 100);

    Server(Battle).Faults(1).roundTripMs = 200;
    // The pings get 90 simulated seconds to settle after the change. The fast path then shows
    // about half of the ordinary round trip, and GetPing prefers it.
    Pass(90'000);
    EXPECT_NEAR(net.GetInternetPing(Battle), 200, 20);
    EXPECT_NEAR(net.GetFastPing(Battle), 100, 20);
    EXPECT_EQ(net.GetPing(Battle), net.GetFastPing(Battle));
    EXPECT_TRUE(net.IsEnableFastMode(Battle) && net.IsFastModeInUse(Battle));

    net.StartRecordNetworkTraffic(Battle);
    net.SendLua(Battle, Packet("gm_cmd_req {}"), 0, 0);
    EXPECT_EQ(net.GetUploadPacketCount(Battle), 1);
    // Five bytes are counted on top of the message itself. No frame runs between the send and
    // these checks, so the download is still 0.
    EXPECT_EQ(net.GetUploadBytes(Battle), int(5 + Packet("gm_cmd_req {}").size()));
    EXPECT_EQ(net.GetDownloadBytes(Battle), 0);

    net.SetNetworkBIBattleUid(Battle, "77");
    net.SetNetworkBISamplingDuration(Battle, 1000);
    // Four whole periods of 1000 ms fit into 4500 ms, and the report counts one sample more than
    // that.
    Pass(4500);
    net.FinishNetworkBI(Battle);
    EXPECT_TRUE(log.Has(LogLevel::Info, "battle=77 network= samples=5 outages=0 min=1"));
    net.Close(Battle);
    EXPECT_TRUE(log.Has(LogLevel::Info, "Battle:ConnClient FiniCB:Self"));
    EXPECT_EQ(net.GetPing(Battle), 0);
}

} // namespace
} // namespace brigade

#include "battle/engine/AxesDirection.h"
#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "client/config/Config.h"
#include "client/config/ConfigServer.h"
#include "client/net/BytePool.h"
#include "client/net/LocalNetwork.h"
#include "client/net/NetManager.h"
#include "client/net/NetworkPorts.h"
#include "client/net/NetworkState.h"
#include "client/net/RecvHandler.h"
#include "client/net/SelectServerAddr.h"
#include "client/net/SendMsg.h"
#include "client/player/PlayerInfoManager.h"
#include "client/player/PlayerPorts.h"
#include "client/ports/BattleState.h"
#include "data/BattleStatistics.h"
#include "framework/ports/LoadingIndicator.h"
#include "frontend/lua/LuaManager.h"
#include "platform/script/ScriptMachine.h"
#include "sdk/XQManager.h"
#include "support/Plugged.h"
#include "support/Scene.h"
#include "support/TemporaryFolder.h"
#include "support/battle/Kitchen.h"

#include <gmock/gmock.h>
#include <google/protobuf/text_format.h>

#include "msg.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::IsEmpty;

/// A connection that keeps what is sent; the test raises its callbacks.
struct RecordingConnection : ConnClient
{
    int SendTcpMsg(std::string_view packet) override { return Record("tcp ", packet); }
    int SendKcpMsg(std::string_view packet) override { return Record("kcp ", packet); }
    bool IsConnected() override { return isUp; }
    void Close() override { isUp = false; }
    void SwitchNetwork() override { ++switches; }
    int Traceroute(const std::string&, int clientSeq) override { return clientSeq < 0 ? 9 : 0; }

    int Record(const std::string& channel, std::string_view packet)
    {
        if (!isUp)
            return 3;
        ProtoPkg::Msg msg;
        EXPECT_TRUE(msg.ParseFromString(std::string(packet)));
        EXPECT_EQ(msg.head().cmd(), msg.cs_body().cs_body_case());
        sent.push_back(channel + msg.cs_body().ShortDebugString());
        numbers.push_back(msg.head().seq());
        return 0;
    }

    std::vector<std::string> Take() { return std::exchange(sent, {}); }

    bool isUp = true;
    int switches = 0;
    std::vector<std::string> sent;
    std::vector<uint64_t> numbers;
};

TEST(BytePool, RecyclesMemoryWithoutItsOldBytes)
{
    // More often than the pool has buffers, so that each has been used.
    for (int round = 0; round < 200; ++round)
    {
        const size_t size = 1 + round % 9;
        BytePool::Buffer buffer = BytePool::Get(size);
        ASSERT_EQ(buffer.View(), std::string(size, '\0'));
        std::ranges::fill(buffer.Bytes(), 'x');
    }
    EXPECT_THROW(BytePool::Get(0), std::invalid_argument);
}

class Network : public SceneTest, protected Plugged<ConnClientFactory, BattleState, LoadingIndicator>
{
protected:
    using enum ESessionType;

    Network()
    {
        const KitchenSurroundings tables({});
        Files::Write(folder / "pre_config.bytes", "[CONFIG]\nselect_server_list=a|b");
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
        msg.mutable_head()->set_cmd(msg.cs_body().cs_body_case());
        return msg.SerializeAsString();
    }

    RecordingConnection& Link(ESessionType type) { return *connections.at(static_cast<size_t>(type)); }
    void Arrive(const std::string& body, const std::string& head = "")
    {
        Link(Battle).OnReceive(Packet(body, head), 5);
    }
    /// The bytes that the scripts have received since the last time.
    std::string TakeReceived()
    {
        return scripts.Run<std::string>("local bytes = received or ''; received = nil; return bytes", "take");
    }

    static int LastStoredStep() { return LockStepActionManager::Instance()->StepCountServer(); }

    std::unique_ptr<ConnClient> Create() override
    {
        auto connection = std::make_unique<RecordingConnection>();
        connections.push_back(connection.get());
        return connection;
    }

    void ChangeState2GamePlay(LockStepMode mode) override { entered.push_back(mode); }
    void CloseCmdLoading() override { ++waitsEnded; }

    static constexpr const char* Plan = "T T T T T\nT A . B T\nT T T T T";
    TemporaryFolder folder;
    CapturedLog log;
    NetworkPorts ports;
    NetManager& net = *NetManager::Instance();
    EngineBattle& engine = *EngineBattle::Instance();
    std::vector<RecordingConnection*> connections;
    ScriptMachine scripts;
    std::vector<LockStepMode> entered;
    int waitsEnded = 0;
};

TEST_F(Network, ATransparentReconnectionResendsWhatIsUnanswered)
{
    std::vector<int> codes;
    net.AsyncMultiIPConnect(Game, [&](int code) { codes.push_back(code); });
    RecordingConnection& game = Link(Game);
    game.OnConnectSuccess();
    SendMsg::GM("a");
    SendMsg::GM("b");
    net.SendLua(Game, Packet("gm_cmd_req { gm_cmd: 'unnumbered' }"), 1, 0);
    game.isUp = false;
    const uint64_t seq = net.GetSequenceGame(Game);
    net.SendLua(Game, Packet("gm_cmd_req { gm_cmd: 'c' }", "seq: " + std::to_string(seq)), 1, seq);
    game.OnReceive(Packet("gm_cmd_rsp {}", "seq: " + std::to_string(game.numbers[1])), 0);
    EXPECT_EQ(game.Take().size(), 3u);

    game.isUp = true;
    game.OnReconnectSuccess();
    net.Update();
    EXPECT_THAT(game.Take(), ElementsAre(R"(tcp gm_cmd_req { gm_cmd: "a" })", R"(tcp gm_cmd_req { gm_cmd: "c" })"));
    EXPECT_THAT(codes, ElementsAre(-1));
    EXPECT_TRUE(log.Has(LogLevel::Warning, "SendError session:Game ret:3 use tcp"));
}

TEST_F(Network, TheResendCacheWarnsBeyondFiftyAndRefusesANumberTwice)
{
    const std::string request = Packet("gm_cmd_req {}");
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
    SendMsg::GM("a");
    SendMsg::ReportLoadingReq(50);
    for (const ESessionType type : {Game, Battle})
    {
        std::vector<int> codes;
        net.SetAsyncCallback(type, [&](int code) { codes.push_back(code); });
        Link(type).Take();
        Link(type).OnFini(FiniReason::ReconnectTimeout);
        Link(type).OnReconnectSuccess();
        EXPECT_THAT(codes, IsEmpty());
        net.Update();
        EXPECT_THAT(codes, ElementsAre(5, -1));
        Link(type).OnReconnectSuccess();
        EXPECT_EQ(Link(type).Take().size(), type == Battle ? 1u : 0u);
    }
}

TEST_F(Network, AConnectCallbackMayCauseCodesAndReleaseItsSession)
{
    std::vector<int> codes;
    net.SetAsyncCallback(Game,
                         [&](int code)
                         {
                             code == -1 ? Link(Game).OnFini(FiniReason::Self) : net.Shutdown();
                             codes.push_back(code);
                         });
    Link(Game).OnConnectSuccess();
    net.Update();
    EXPECT_THAT(codes, ElementsAre(-1));
    net.Update();
    EXPECT_THAT(codes, ElementsAre(-1, 1));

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
        EXPECT_EQ(TakeReceived(), isForwarded ? Packet(body) : "") << body;
    }
    Link(Game).OnReceive("\xFF\xFF\xFF", 0);
    EXPECT_EQ(TakeReceived(), "");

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
    RecordingConnection& battle = Link(Battle);
    AxesDirection axes;
    axes.X = -707, axes.Z = 707, axes.PredictionFrame = 120;
    SendMsg::SendSyncLockMove(axes);
    BattleServer::Instance().SendStatusHash(30, 99);
    SendMsg::SendAction(2, 0);
    EXPECT_THAT(battle.Take(),
                ElementsAre(input("command_type: 1 args: -707 args: 707 args: 120"),
                            testing::StartsWith("kcp proc_battle_req { frame_status {"), input("command_type: 2")));
    EXPECT_THAT(battle.numbers, testing::Each(0u));

    Files::Write(folder / "pre_configserver.bytes", "[CONFIG]\nfps_show=true");
    ConfigServer::Init([](bool) {});
    SendMsg::SendSkill(4);
    SendMsg::SendPingMsg(10001, 10050, 2);
    EXPECT_THAT(battle.Take(),
                ElementsAre(testing::ContainsRegex("start_time: 6[0-9]{17} "),
                            input("command_type: 5 sub_command_type: 1 args: 10001 args: 10050 ping_type: 2")));

    battle.OnConnectSuccess();
    battle.OnReconnectSuccess();
    EXPECT_THAT(battle.Take(), IsEmpty());
}

TEST_F(Network, OnlyAServerBattleSendsItsResultAndTheReportNoticeRetiresIt)
{
    RecordingConnection& battle = Link(Battle);
    battle.OnConnectSuccess();
    for (const LockStepMode mode : {LockStepMode::Local, LockStepMode::Observer, LockStepMode::Server})
    {
        const Kitchen kitchen(Plan, {.mode = mode});
        BattleServer::Instance().SendResult({});
        EXPECT_EQ(battle.Take().size(), mode == LockStepMode::Server ? 1u : 0u);
    }

    const Kitchen kitchen(Plan, {.mode = LockStepMode::Server});
    for (const char* const allowance : {"left", "spent"})
    {
        battle.isUp = true;
        Arrive("battle_report_ntf { battle_statistics { win_team_flag: -1 } }");
        EXPECT_FALSE(battle.isUp) << allowance;
        EXPECT_EQ(engine.ReEnterTimes(), 1) << allowance;
    }
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::Settle);
    battle.isUp = true;
    battle.OnReconnectSuccess();
    EXPECT_THAT(battle.Take(), IsEmpty());
}

TEST_F(Network, StepsAreStoredUntilTheBattleEnds)
{
    const Kitchen kitchen(Plan, {.mode = LockStepMode::Server});
    Arrive("battle_start_ntf {}");
    EXPECT_TRUE(engine.AutoBeginBattle());
    engine.SetFlagHistoryRequesting(true);
    Arrive("get_history_frame_rsp { battle_frame_ntf_array { frame: 2 } battle_frame_ntf_array { frame: 3 } }");
    EXPECT_EQ(LastStoredStep(), 3);
    EXPECT_FALSE(engine.FlagHistoryRequesting());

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
    Arrive("battle_hash_inconsistent_ntf { frame: 30 }");
    Arrive("battle_hash_inconsistent_ntf { frame: 60 reconnect: true }");
    EXPECT_FALSE(scripts.Global<ScriptFunction>("confirm")) << "the first notice spent the allowance";

    engine.SetReEnterTimes(0);
    Arrive("battle_hash_inconsistent_ntf { frame: 90 reconnect: true }");
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::None);
    scripts.Run<void>("confirm()", "click");
    EXPECT_THAT(entered, ElementsAre(LockStepMode::Server));
}

TEST_F(Network, EveryObserverPageAllowsTheNextRequest)
{
    const auto page = [](const std::string& fields) { return "get_observer_battle_data_rsp {" + fields + "}"; };
    const std::string stepTwo = R"(battle_frame_info_array: "\010\002" frame_end: true )";
    Arrive(page(stepTwo));
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::None) << "a page starts no battle";

    const Kitchen kitchen(Plan, {.mode = LockStepMode::Observer});
    Arrive(page(stepTwo + "match_info: 'x' start_timestamp: 8"));
    EXPECT_EQ(std::exchange(GameRoom::Instance()->StartTime, 0), 8);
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
    EXPECT_EQ(engine.GetEnginePeriod(), EnginePeriod::WaitEnd);
}

TEST_F(Network, ThePlayerNoticeTellsWhoPlaysAlsoAfterARestart)
{
    const SavedValue saved(*PlayerInfoManager::Instance());
    const PlayerPorts player;
    Arrive("player_info_ntf { player_info { account_info { uid: 18446744073709551615 } } asn: 64 }");
    EXPECT_EQ(PlayerAccount::Instance().PlayerId(), UINT64_MAX);
    EXPECT_EQ(PlayerOrigin::Instance().Origin().asn, "64");
    EXPECT_EQ(LocalPlayer::Instance().SelfPlayerInfo().heroSkinIdInUse, 0) << "no scripts run yet";
    LuaManager::Instance()->IsInit = true;
    EXPECT_EQ(LocalPlayer::Instance().SelfPlayerInfo().heroSkinIdInUse, 44);
    LuaManager::Instance()->IsInit = false;
    EXPECT_EQ(PlayerInfoManager().SelfPlayerInfo.Id, UINT64_MAX);
    EXPECT_NE(TakeReceived(), "");
}

TEST_F(Network, TheEmulationGetsAllTraffic)
{
    scripts.Run<void>("function local_network_receive(type, bytes) got = type .. ' ' .. bytes end "
                      "function local_network_begin_connect(type, answer) answer(-1) end",
                      "emulation");
    LocalNetwork::InitLua(scripts);
    const SavedValue saved(LocalNetwork::Enable);
    LocalNetwork::Enable = true;

    int code = 0;
    net.AsyncMultiIPConnect(Game, [&](int answer) { code = answer; });
    SendMsg::GM("a");
    net.Close(Game);
    LocalNetwork::Save();
    const std::string answer = Packet("proc_battle_rsp {}");
    net.OnReceive(Game, answer + "padding", static_cast<int>(answer.size()), 0);

    EXPECT_EQ(code, -1);
    EXPECT_EQ(scripts.Global<std::string>("got"), "1 " + Packet("gm_cmd_req { gm_cmd: 'a' }"));
    EXPECT_EQ(TakeReceived(), answer);
    EXPECT_TRUE(Link(Game).isUp && Link(Game).sent.empty());
    EXPECT_EQ(net.GetPing(Battle), 30);
    EXPECT_EQ(net.Traceroute(Game, "a", 1, {}), -1);
    LocalNetwork::DropLua();
}

TEST_F(Network, ARefusedProbeKeepsTheCallbackBefore)
{
    std::string route;
    EXPECT_EQ(net.Traceroute(Battle, "a", 1, [&](const std::string& text, int) { route = text; }), 0);
    EXPECT_EQ(net.Traceroute(Battle, "a", -1, [](const std::string&, int) {}), 9);
    Link(Battle).OnTracerouteTool("hops", 1);
    EXPECT_EQ(route, "hops");

    int64_t rtt = 0;
    EXPECT_EQ(SelectServerAddr().GetServerAddr(rtt), "a");
    EXPECT_EQ(rtt, 2000);
}

TEST_F(Network, OnlyLiveConnectionsMoveToANewNetwork)
{
    NetworkState state;
    Link(Gateway).isUp = false;
    using enum NetworkReachability;
    for (const NetworkReachability reachability : {None, Carrier, Carrier, LocalArea, None})
        state.SetCurNetworkState(reachability);
    EXPECT_EQ(Link(Game).switches, 2);
    EXPECT_EQ(Link(Gateway).switches, 0);
}

} // namespace
} // namespace brigade

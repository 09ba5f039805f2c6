/*
 * Runs the telemetry classes against recorded doubles and compares the exact text of what they
 * send. Client answers for the rest of the game, RecordingSdkTest collects what reaches the SDK
 * bridge and the monitoring channel, and Reports filters both by event name. Most tests open a
 * LocalBattle in server mode, feed PerformanceMonitoring its frames and counts, and then read the
 * events back. The monitor is a singleton that outlives a test, so the fixture clears it at the
 * end. The last test uploads a trace to a small FTP server on loopback sockets.
 */
#include "telemetry/Telemetry.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/LockStepManager.h"
#include "battle/engine/room/GameRoom.h"
#include "data/MatchInfo.h"
#include "framework/device/Platform.h"
#include "framework/ports/ConfigValues.h"
#include "framework/ui/TweenUtil.h"
#include "platform/input/Input.h"
#include "platform/ui/Label.h"
#include "support/AllocationCount.h"
#include "support/LoopbackServer.h"
#include "support/RecordingSdk.h"
#include "support/RunFrames.h"
#include "support/battle/Recording.h"
#include "support/battle/SampleTables.h"
#include "telemetry/APMManager.h"
#include "telemetry/DataStatManager.h"
#include "telemetry/FPSCounter.h"
#include "telemetry/FTPUpload.h"
#include "telemetry/PerformanceMonitoring.h"
#include "telemetry/SystemInfoMgr.h"
#include "telemetry/ports/ClientPhase.h"
#include "telemetry/ports/ConnectionFigures.h"
#include "telemetry/ports/Distribution.h"
#include "telemetry/ports/LatencyReports.h"
#include "telemetry/ports/PlayerOrigin.h"

#include <atomic>

#include "PB_MapStationData.pb.h"
#include "common.pb.h"

namespace brigade
{

namespace
{

using testing::AllOf;
using testing::ElementsAre;
using testing::EndsWith;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Not;
using testing::StartsWith;

/// The rest of the client, as the reports see it.
struct Client : Plugged<ClientPhase, ConfigValues, ConnectionFigures, Distribution, LatencyReports, PlayerOrigin>
{
    Phase Current() override { return phase; }
    // The environment comes back as "dev", which the analysed events carry as their "env". Every
    // other key yields "tok", so an event that needs a configured token shows up as 'tok' in the
    // bridge calls.
    std::string LocalConfig(std::string_view key) override { return key == "server_channel" ? "dev" : "tok"; }
    bool ServerConfigBool(std::string_view) override { return showsFps; }
    Figures OfBattleSession() override { return figures; }
    int GameSessionPing() override { return figures.internetPing; }
    void Traceroute(const std::string& ip, int, std::function<void(const std::string&)> callback) override
    {
        callback("to " + ip);
    }
    // Null until a test fills the optional, which lets a test cover both a client without a
    // channel row and one with flags set.
    const RES::PB_Channel* Channel() override { return channel ? &*channel : nullptr; }
    std::string ApkVersion() override { return "1.2"; }
    void MonitFightLatencyReq(const LatencyReport& report) override { latencies.push_back(report); }
    Facts Origin() override { return {"NL", "Delft", "isp", "64500", "192.0.2.1", "lobby", "host"}; }

    Phase phase = Phase::Other;
    bool showsFps = false;
    Figures figures{.ping = 40, .internetPing = 50, .fastPing = 30, .jitter = 3, .isFastModeEnabled = true};
    std::optional<RES::PB_Channel> channel;
    std::vector<LatencyReport> latencies;
};

// The constructor starts the recorder, loads the test tables and gives the room its match. The
// battle uid is the largest unsigned 64-bit number, so a report that passed it through a signed
// integer or a double would show different digits.
class Reports : public RecordingSdkTest
{
protected:
    Reports()
    {
        Start();
        tables.UseTestTables();
        GameRoom::Instance()->SetMatchInfo({.matchType = 3,
                                            .battleUid = UINT64_MAX,
                                            .serverIp = "192.0.2.9",
                                            .serverRegion = "eu",
                                            .serverProvider = "p",
                                            .members = {}});
    }
    // This body runs before the members are destroyed, so the monitor is emptied while the client
    // and the telemetry still exist.
    ~Reports() override { monitor.Clear(); }

    /// The parameters of each monitoring event of that name.
    Lines Monitored(const std::string& name) const
    {
        Lines found;
        // Keeps what follows the 12 characters of "pvp_event": up to the end of the line. Whatever
        // closes the outer object stays attached, so tests should match the start or a part of the
        // result, not the whole. A matching line has to contain that key.
        for (const std::string& line : monitoring)
            if (line.starts_with("raw " + name + " "))
                found.push_back(line.substr(line.find("\"pvp_event\":") + 12));
        return found;
    }

    /// And of each event on the business-intelligence channel.
    Lines Analysed(const std::string& name) const
    {
        Lines found;
        // The number 6 selects the channel, and the two characters cut from the end are the
        // closing quote and bracket. What remains is the bare JSON, which a test may compare as a
        // whole.
        const std::string start = "traceEvent(6, '" + name + "', '";
        for (const std::string& call : bridge->calls)
            if (call.starts_with(start))
                found.push_back(call.substr(start.size(), call.size() - start.size() - 2));
        return found;
    }

    void Frames(std::initializer_list<double> milliseconds)
    {
        for (const double frame : milliseconds)
            monitor.Update(frame);
    }

    Client client;
    Telemetry telemetry;
    PerformanceMonitoring& monitor = *PerformanceMonitoring::Instance();
    // Must stay above the map, since members are initialised in the order of their declaration and
    // the map is read from these tables.
    SampleTables tables{BRIGADE_SAMPLE_FILES};
    const PB_MapStationData::PB_MapStations map = tables.MapOf(Stages::ScoreRace);
};

TEST_F(Reports, AServerBattleReportsItsCourseAndKeepsItsHash)
{
    const Recording recording = Recording::OfFirstKitchen(map);
    uint64_t unmonitoredHash;
    {
        // Stands in for the real telemetry during this block, so the first run gives the hash of a
        // battle that nothing observes. The same recording is then played with the reports on, and
        // equal hashes show that monitoring does not change the simulation.
        BattleTelemetry nobody;
        const ScopedPlug<BattleTelemetry> plug(nobody);
        LocalBattle battle(map, {});
        while (!battle.IsOver())
            recording.PlayStep(battle);
        unmonitoredHash = battle.Hash();
    }
    // Drops what was recorded so far, so that the expectations below see the second battle alone.
    bridge->calls.clear();
    monitoring.clear();

    // The server's steps come in time; the client draws a frame every 20 ms.
    LocalBattle battle(map, {.mode = LockStepMode::Server});
    monitor.MonitorLoading(2);
    monitor.MonitorReconnect(17);
    for (int frame = 0, step = 1; !battle.IsOver() && frame < 20000; ++frame)
    {
        // Steps come at 3/5 per frame, that is 30 a second at 50 frames a second, and stay two
        // ahead. Frame 0 delivers steps 1 and 2, frame 5 has delivered up to step 5. The limit of
        // 20000 frames, 400 seconds, keeps a battle that never ends from hanging the test.
        for (; step <= frame * 3 / 5 + 2; ++step)
            LockStepActionManager::Instance()->AddLockStepAction(recording.FrameOf(step));
        // Slightly more than 20 ms, so that 50 frames add up to 1.000005 s and complete a second.
        // With exactly 0.02, rounding could leave the sum just short and put a 51st frame into the
        // count of 50.
        Clock::NextFrame(0.0200001);
        LockStepManager::Instance()->Update();
    }
    ASSERT_TRUE(battle.IsOver());
    EXPECT_EQ(battle.Hash(), unmonitoredHash);

    // The uid is written as a string, in quotes, and not as a JSON number.
    const std::string uid = R"("battle_uid":"18446744073709551615")";
    EXPECT_THAT(
        Monitored("BATTLE_START_EVENT"),
        ElementsAre(AllOf(
            StartsWith("{" + uid + R"(,"network":")"),
            HasSubstr(R"("country":"NL","match_type":3,"battle_mode":1,"map_id":1001,"device":)"),
            HasSubstr(
                R"("server_ip":"192.0.2.9","fps_h_mode":0,"fast_mode":1,"isp":"isp","asn":"64500","city":"Delft","client_ip":"192.0.2.1","hero_id":1,)"))));
    EXPECT_THAT(
        Analysed("battle_start"),
        ElementsAre(AllOf(
            StartsWith(R"({"env":"dev",)" + uid),
            HasSubstr(
                R"("fight_mode":"ScoreRace","map_id":"1001","device_quality":"","graphics_quality":"","system_memory_size":)"),
            HasSubstr(R"("fast_mode":"False")"))));
    EXPECT_THAT(Analysed("battle_traceroute"),
                ElementsAre("{" + uid + R"(,"traceroute":"to 192.0.2.9","flag":"START"})"));
    EXPECT_THAT(Analysed("battle_loading"), ElementsAre(R"({"env":"dev",)" + uid + R"(,"time":"2"})"));
    EXPECT_THAT(Monitored("BATTLE_RECON_EVENT"), ElementsAre(StartsWith("{" + uid + R"(,"frame_count":17,)")));
    EXPECT_THAT(Analysed("battle_settle"), testing::Each(StartsWith("{" + uid)));

    // The battle lasts 180 seconds and a performance event covers one minute, hence three. The
    // address count of 60 in each is one per second of that minute.
    ASSERT_EQ(Monitored("BATTLE_PERF_EVENT").size(), 3u);
    EXPECT_THAT(
        Monitored("BATTLE_PERF_EVENT"),
        testing::Each(AllOf(
            StartsWith(
                "{" + uid +
                R"(,"match_type":3,"battle_mode":1,"fps_h_mode":0,"fps_max":50,"fps_p95":50,"fps_p90":50,"fps_p85":50,"fps_p80":50,"fps_avg":50,"fps_min":50,"jank_count":0,"big_jank_count":0,"stutter":0,"latency_max":40,)"),
            HasSubstr(
                R"("fast_latency_min":30,"internet_addr_use_count":60,"latency_jitter_max":3,"latency_jitter_avg":3,)"),
            HasSubstr("cache_frame_count"), HasSubstr("battle_logic_cost"), Not(HasSubstr("avg_op_latency")))));
    EXPECT_THAT(Analysed("battle_perf"), testing::Each(HasSubstr(R"("fight_mode":"1")")));
    // The single reconnect from before the battle is counted here. Unlike the monitoring events,
    // this channel writes its numbers as strings and the fight mode by name.
    EXPECT_THAT(Analysed("battle_end"),
                ElementsAre(AllOf(
                    StartsWith(R"({"env":"dev",)" + uid +
                               R"(,"total_time":"180","recon_count":"1","match_type":"3","fight_mode":"ScoreRace",)"),
                    EndsWith(R"("latency_jitter_avg":"3","pre_failed_rate":"0"})"))));
}

// With the default mode there is no server battle, so neither the loading time nor a battle played
// to its end may produce an event.
TEST_F(Reports, ALocalBattleReportsNothing)
{
    LocalBattle battle(map, {});
    monitor.MonitorLoading(1);
    ASSERT_TRUE(battle.RunToEnd());
    EXPECT_THAT(Monitored("BATTLE_START_EVENT"), IsEmpty());
    EXPECT_THAT(Monitored("BATTLE_LOADING_EVENT"), IsEmpty());
    EXPECT_THAT(Monitored("BATTLE_END_EVENT"), IsEmpty());
}

TEST_F(Reports, ABattleThatIsEnteredAgainKeepsItsFiguresAndAnotherDoesNot)
{
    const LocalBattle battle(map, {.mode = LockStepMode::Server});
    // Beginning with a new uid resets the figures, beginning again with the same one keeps them.
    // The three reconnects therefore end as 2: the first belonged to battle "1". A monitor that
    // never reset would say 3, one that reset at each begin would say 1. The uid has to be set
    // before MonitorBegin.
    for (const char* const uid : {"1", "2", "2"})
    {
        monitor.ServerBattleUid = uid;
        monitor.MonitorBegin();
        monitor.MonitorReconnect(5);
    }
    monitor.MonitorDone();
    EXPECT_THAT(Monitored("BATTLE_END_EVENT"), ElementsAre(HasSubstr(R"("recon_count":2,)")));
}

// The three frames before a frame form its yardstick. 100 after three of 16 is a jank and 200 a
// big one, but the last 100 follows 16, 16 and 200, whose mean is 77, and does not reach twice
// that. The stutter is the time in janks over the tested time, in ten-thousandths: 300 of 204 +
// 348 = 552 ms gives 5434.
TEST_F(Reports, JankIsALongFrameAfterThreeShortOnes)
{
    const LocalBattle battle(map, {.mode = LockStepMode::Server});
    Frames({500, 16, 16});             // not tested
    Frames({16, 40, 16, 16, 16, 100}); // too short, and a jank
    Frames({16, 16, 16, 200, 100});    // a big one, and one that is not twice the mean
    // After a restart three frames must pass again before one is tested, so the 300 that comes
    // third counts neither as a jank nor in the stutter.
    monitor.RestartStuckMonitor();
    Frames({16, 16, 300});
    // More than a second of frames has passed, yet no fps figures are expected. The tests below
    // that do expect them first call SetEngineLoadingReady(true).
    monitor.MonitorDone();
    EXPECT_THAT(Monitored("BATTLE_END_EVENT"),
                ElementsAre(AllOf(HasSubstr(R"("fps_h_mode":0,"jank_count":1,"big_jank_count":1,"stutter":5434,)"),
                                  Not(HasSubstr("fps_max")))));
}

TEST_F(Reports, PercentilesCountFromTheBadEndAndEachMinuteStartsAfresh)
{
    const LocalBattle battle(map, {.mode = LockStepMode::Server});
    EngineBattle::Instance()->SetEngineLoadingReady(true);
    // The present in ticks of 100 ns, on the same scale as an option's start time.
    const int64_t now =
        std::chrono::system_clock::now().time_since_epoch() / std::chrono::nanoseconds(100) + 621355968000000000;
    // 10,000,000,000 ticks are 1000 seconds, so the average latency must be a little over
    // 1,000,000 ms: seven digits that begin with 1. The option of seat 1 has to be ignored, as its
    // start at tick 1 would push the average far beyond that.
    monitor.OptionMonitor(0, {.startTime = now - 10'000'000'000});
    monitor.OptionMonitor(1, {.startTime = 1});
    // The argument is true for a prediction that held. Ten of the 1000 fail, and the rate is given
    // in ten-thousandths, so 100 is expected.
    for (int i = 0; i < 1000; ++i)
        monitor.FailedPredictionMonitor(i >= 10);
    // The average of 5 and 2 is cut to 3.
    monitor.SelfPredictionCountMonitor(5);
    monitor.SelfPredictionCountMonitor(2);
    monitor.FrameEmptyMonitor();

    // Second n has n frames and a round trip of n ms.
    for (int second = 1; second <= 60; ++second)
    {
        client.figures.ping = second;
        for (int frame = 1; frame < second; ++frame)
            monitor.Update(1);
        monitor.Update(1001 - second);
    }
    // One frame as long as a minute closes the second report. It shows fps 1 and a failure rate of
    // 0, so nothing of the first minute has carried over.
    monitor.Update(60000);
    EXPECT_THAT(
        Monitored("BATTLE_PERF_EVENT"),
        ElementsAre(
            AllOf(
                HasSubstr(
                    R"("fps_max":60,"fps_p95":4,"fps_p90":7,"fps_p85":10,"fps_p80":13,"fps_avg":30,"fps_min":1,)"),
                HasSubstr(
                    R"("latency_max":60,"latency_p95":58,"latency_p90":55,"latency_p85":52,"latency_p80":49,"latency_avg":30,"latency_min":1,)"),
                testing::ContainsRegex(
                    R"("avg_op_latency":1[0-9]{6},"empty_frame_count":1,"self_pre_frame_count_max":5,"self_pre_frame_count_avg":3,"pre_failed_rate":100,)")),
            AllOf(HasSubstr(R"("fps_max":1,)"), HasSubstr(R"("latency_jitter_avg":3,"pre_failed_rate":0,)"))));
}

TEST_F(Reports, WarmProbesAllocateNothingAndTheOverlayShowsTheirSecond)
{
    client.showsFps = true;
    const LocalBattle battle(map, {.mode = LockStepMode::Server});
    EngineBattle::Instance()->SetEngineLoadingReady(true);
    const auto probe = [&]
    {
        monitor.LogicCostMonitorBegin();
        for (const char* section : {"Physics", "Skill", "Ai", "Logic"})
        {
            monitor.TimeCostMonitorBegin(section);
            monitor.TimeCostMonitorEnd(section);
        }
        monitor.FrameEmptyMonitor();
        monitor.FrameCacheMonitor();
        monitor.RecvAxisCountMonitor(4);
        monitor.PredictionCountMonitor(2);
        monitor.FailedPredictionMonitor(false);
        monitor.Update(250);
    };
    // Four probes of 250 ms complete one second, so anything that is allocated on first use has
    // been by the time the count starts. The 200 that follow cross 50 more second boundaries, and
    // none of those may allocate either.
    for (int i = 0; i < 4; ++i)
        probe();
    const AllocationCount allocations;
    for (int i = 0; i < 200; ++i)
        probe();
    EXPECT_EQ(allocations.SoFar(), 0u);

    SceneObject& object = SceneObject::Create("fps");
    const Label& label = object.AddComponent<Label>();
    object.AddComponent<FPSCounter>();
    FrameLoop::Run(0);
    EXPECT_EQ(label.text, "");
    // The overlay shows figures per second: four probes fell into the last one, hence 4 empty
    // frames. Every prediction failed, which reads 10000 in ten-thousandths, and frames of equal
    // length give no jank.
    Run(8);
    EXPECT_EQ(label.text, "8.00 FPS\n1 Client\n0 Server\n0 View\n3 Ping Jitter\n4 AxisCount\n2 Other Prediction\n0 "
                          "Self Prediction\n10000 Failed Prediction\n0 Option\n0 Recv\n4 Empty\n0 Cache\n0.00 "
                          "Physics\n0.00 Skill\n0.00 Ai\n0.00 Logic\n0 Jank\n0 Stutter");
    Input::Post({.kind = InputEvent::Kind::KeyDown, .key = Key::P});
    Run();
    // The input state is shared by the process, so the pressed key is taken back before another
    // test runs.
    Input::Reset();
    EXPECT_FALSE(label.Enabled());
}

TEST_F(Reports, TheLatencyRecordIsSentOnlyFromWhereItsFlagSays)
{
    SystemInfoMgr& sampler = *SystemInfoMgr::Instance();
    // The frames add up to 1.001 s, just over a second, so that rounding cannot leave the sample
    // incomplete.
    const auto second = [&](int frames, int ping)
    {
        client.figures.internetPing = ping;
        for (int i = 0; i < frames; ++i)
            FrameLoop::Run(1.001 / frames);
    };
    client.phase = ClientPhase::Phase::Loading;
    second(5, 110);
    client.phase = ClientPhase::Phase::Lobby;
    // Calls that do not fit are refused without using up the figures: the 110 measured while
    // loading is still in the average below, (110 + 120 + 130 + 200) / 4 = 140.
    sampler.SendPerformanceData("a", "b", 2);
    second(15, 120);
    second(20, 130);
    second(25, 200);
    sampler.SendPerformanceData("a", "b", 1);
    ASSERT_TRUE(client.latencies.empty());

    sampler.SendPerformanceData("a", "b", 2);
    // The second call finds the figures already sent and adds nothing.
    sampler.SendPerformanceData("a", "b", 2);
    ASSERT_EQ(client.latencies.size(), 1u);
    EXPECT_EQ(client.latencies[0].serverRegion, "lobby");
    // The shares of 33 percent are one second in three: of the lobby's 15, 20 and 25 frames, whose
    // mean is 20, one lies above and one below. The 5 frames of the loading phase are left out,
    // since with four seconds no share could be 33.
    EXPECT_THAT(
        bridge->TakeRequests().back(),
        R"(traceEvent(2, 'MonitFightLatencyReq', '{"origin_ip":"a","target_ip":"b","flag":2,"ping_max":200,"ping_min":100,"ping_avg":140,"fps_high":33,"fps_low":33}'))");
}

TEST_F(Reports, FirstTimesAreMarkedOnceAndTheChannelRowChoosesTheRoads)
{
    DataStatManager& analytics = *DataStatManager::Instance();
    // The first call sends an extra event with the prefix FT_ ahead of the event itself. The same
    // call further down sends the plain event alone.
    analytics.LogAppEventWithStart("open_app");
    EXPECT_THAT(bridge->TakeRequests(),
                ElementsAre("traceEvent(2, 'FT_open_app', '{}')", "traceEvent(2, 'open_app', '{}')"));
    EXPECT_THAT(std::exchange(monitoring, {}),
                ElementsAre(StartsWith("FT_open_app "), StartsWith(R"(open_app {"msg_type":"open_app")")));

    // With a row that sets this flag alone, open_app goes to monitoring and no longer to the
    // bridge, and "login" goes to neither. Without a row, as above, both channels got the event.
    client.channel.emplace().set_xqsdk_rum(true);
    analytics.LogAppEventWithStart("open_app");
    analytics.Track("login");
    EXPECT_THAT(std::exchange(monitoring, {}), ElementsAre(StartsWith("open_app ")));
    analytics.LogAppQdaEventWithStart("x", true);
    // An added parameter goes out with the next event. The boolean is written "True", whereas
    // first_time is written in small letters.
    analytics.AddQdaParam("flag", true);
    analytics.LogAppQdaEvent("x", true);
    EXPECT_THAT(bridge->TakeRequests(), ElementsAre(R"(traceEvent(6, 'x', '{"first_time":"true"}'))",
                                                    R"(traceEvent(6, 'x', '{"first_time":"false","flag":"True"}'))"));

    APMManager::Instance()->LogAppDeviceInfo();
    APMManager::Instance()->LogAppDeviceInfo();
    EXPECT_EQ(Monitored("DEVICE_INFO_EVENT").size(), 1u);
    EXPECT_THAT(bridge->TakeRequests(),
                ElementsAre(StartsWith(R"(traceEvent(6, 'device_info', '{"operating_system":"Linux)")));

    client.channel->set_xqsdk_adjust(true);
    // A name that is not known is reported as an exception and not thrown to the caller.
    analytics.Track("no such event");
    // Asked for twice, the event is still sent once. It is due after 1800 seconds: nothing at
    // 1799, one at 1801. Killing the tweens in between must not cancel it.
    analytics.NewComerOver30min();
    analytics.NewComerOver30min();
    TweenUtil::KillAll(false);
    FrameLoop::Run(1799);
    EXPECT_THAT(bridge->TakeRequests(), ElementsAre(StartsWith("recordException(")));
    FrameLoop::Run(2);
    EXPECT_THAT(bridge->TakeRequests(), ElementsAre("traceEvent(3, 'tok', '{}')"));
}

TEST_F(Reports, TheDescriptionOfTheDeviceHasTheSdksBasicsAndProperties)
{
    // The number 7 has to arrive as the string "7", next to the property from the second answer in
    // one flat object.
    bridge->answers["getQDABasics"] = R"({"app_id":7})";
    bridge->answers["getQDAProperties"] = R"({"os":"o"})";
    EXPECT_THAT(Platform::GetDeviceSystemInfo(), AllOf(HasSubstr(R"("app_id":"7")"), HasSubstr(R"("os":"o")")));
}

TEST_F(Reports, ATraceArrivesAtTheFtpServerOfTheTable)
{
    // Without content nothing is tried, so the missing address is not noticed. With content the
    // same state of the tables is logged as an error.
    FTPUpload::UploadFTPFile("empty.bin", "");
    EXPECT_FALSE(log.Has(LogLevel::Error, ""));
    FTPUpload::UploadFTPFile("a.bin", "x");
    EXPECT_TRUE(log.Has(LogLevel::Error, "COMMON_FTP_ADDRESS"));

    std::string commands, stored;
    std::atomic<bool> isStored = false;
    const LoopbackServer data(
        [&](auto& connection)
        {
            while (connection.Receive(stored))
                continue;
            // Set after the last write to the string. The test reads the string only once it has
            // seen the flag, so it finds all 100000 bytes there.
            isStored = true;
        });
    const std::string trace(100000, 't');
    {
        // It hangs up after the upload, which the client would otherwise keep the connection beyond.
        const LoopbackServer control(
            [&](auto& connection)
            {
                // Keyed by the first four characters of a command, so "PWD\r" includes the line
                // end of a command without arguments. A command that is not listed makes at()
                // throw.
                std::map<std::string, std::string> answers{{"USER", "331 Go on"},
                                                           {"PASS", "230 In"},
                                                           {"PWD\r", "257 \"/\""},
                                                           {"CWD ", "550 Missing"},
                                                           {"MKD ", "550 Another client has just created it"},
                                                           {"EPSV", fmt::format("229 Passive (|||{}|)", data.Port())},
                                                           {"TYPE", "200 Binary"},
                                                           {"STOR", "150 Send it"}};
                connection.Send("220 Ready\r\n");
                // The appending stands in the loop's step, so the STOR line is also recorded
                // before the condition ends the loop.
                for (std::string line; !line.starts_with("STOR"); commands += line)
                {
                    for (line.clear(); !line.ends_with('\n');)
                        if (!connection.Receive(line))
                            return;
                    // The folder named after the version is missing at first, and creating it is
                    // refused because another client was quicker. The uploader has to try to enter
                    // it again in spite of that refusal, and from then on succeeds.
                    connection.Send(answers.at(line.substr(0, 4)) + "\r\n");
                    if (line.starts_with("MKD"))
                        answers["CWD "] = "250 There";
                }
                // Confirms the upload once the data connection has been read to its end, but waits
                // ten seconds at most.
                for (int wait = 0; !isStored && wait < 10000; ++wait)
                    std::this_thread::sleep_for(std::chrono::milliseconds(1));
                connection.Send("226 Stored\r\n");
            });
        tables.Set("common_option",
                   fmt::format(R"(common_key: COMMON_FTP_ADDRESS value_str: ["127.0.0.1", "{}", "chef", "p@ss"])",
                               control.Port()));
        // The folder part of the name must not reach the server, while the blank in it must: STOR
        // a b.bin.
        FTPUpload::UploadFTPFile("../a b.bin", trace);
        ASSERT_TRUE(RunFramesUntil([&] { return isStored.load(); }));
    }
    EXPECT_EQ(stored, trace);
    EXPECT_THAT(commands, AllOf(StartsWith("USER chef\r\nPASS p@ss\r\n"), HasSubstr("MKD 1.2\r\nCWD 1.2\r\nEPSV"),
                                EndsWith("STOR a b.bin\r\n")));

    // By now the server has gone.
    FTPUpload::UploadFTPFile("late.bin", trace);
    // The call itself returns before the outcome is known, so frames run until the error is
    // logged. The log must never contain the password.
    EXPECT_TRUE(RunFramesUntil([&] { return log.Has(LogLevel::Error, "late.bin is not uploaded: "); }));
    EXPECT_FALSE(Logged("p@ss"));
}

} // namespace

} // namespace brigade

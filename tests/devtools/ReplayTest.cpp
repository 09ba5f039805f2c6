#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "config/ConfigSource.h"
#include "core/Clock.h"
#include "devtools/DeveloperTest.h"
#include "devtools/harness/Cheats.h"
#include "devtools/harness/GameTestOB.h"
#include "events/EventBus.h"
#include "events/EventToView.h"
#include "platform/io/Files.h"
#include "platform/ui/controls/Button.h"
#include "protocol/BattleCodec.h"
#include "support/standin/StandInServer.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "common_struct.pb.h"
#include "noble.pb.h"

namespace brigade
{
namespace
{

using Page = ProtoPkg::GetObserverBattleDataRsp;

/// What the steps of a battle led to, one entry a step.
struct Course
{
    // Both lists grow together in CourseLog::OnStep, so an index means the same step in each.
    // ExpectObserverToFollow relies on that.
    std::vector<uint64_t> hashes;
    std::vector<std::pair<int, int>> scores;
};

class CourseLog
{
public:
    // Leaves an empty course behind, so each call returns just the steps since the one before and
    // a single log serves several showings in a row.
    Course Take() { return std::exchange(mCourse, {}); }

private:
    void OnStep()
    {
        const TeamManager& teams = *TeamManager::Instance();
        mCourse.hashes.push_back(EvolutionManager::GetCurrentFrameHash());
        mCourse.scores.emplace_back(teams.GetScore(Team::TeamA), teams.GetScore(Team::TeamB));
    }

    Course mCourse;
    // Declared after the course, so it is destroyed first and no step can arrive for a course that
    // is gone.
    Subscription mStep =
        EventManager.Subscribe(EventToView::EVT_BATTLE_PREDICTION_REVISE, Listen<&CourseLog::OnStep>(this));
};

/// An observer's trace also holds a tip for each serve, so its hashes are the players' only until the first.
void ExpectObserverToFollow(const Course& watched, const Course& played)
{
    // Equal scores also mean equally many steps, which the comparison of hashes below builds on.
    EXPECT_EQ(watched.scores, played.scores);
    const auto firstServe = std::ranges::find_if(played.scores, [](auto scores) { return scores != std::pair(0, 0); });
    // With scores 0:0, 0:0, 1:0 the first serve is at index 2, so the hashes must agree at 0 and 1
    // and may differ from 2 on. If nobody scores, all of them must agree.
    EXPECT_GE(std::ranges::mismatch(played.hashes, watched.hashes).in1 - played.hashes.begin(),
              firstServe - played.scores.begin());
}

/// Runs the server in the application's frames, also in those of a click.
struct ServerPump : Component
{
    // Not owned. It must be set before the first Update, which uses it without a check;
    // StartOnline does so right after adding the component.
    StandInServer* server = nullptr;

    void Update() override { server->Update(); }
};

class Replays : public DeveloperTest
{
protected:
    // Closes while the server still exists: members are destroyed after this body but before the
    // base class, and the pump holds a pointer to the server.
    ~Replays() override { Close(); }

    void StartOnline()
    {
        Clock::DriveByHand();
        server.emplace(StandInServer::Settings{.wire = {}, .robotSeconds = 0, .seed = 1});
        StartInLobby({.localConfig = {{"gateway", "127.0.0.1:" + std::to_string(server->Port())}}});
        SceneObject& pump = SceneObject::Create("Server");
        // The way from the lobby into the battle changes the state of the application, and the
        // server has to be updated all along it.
        pump.KeepAcrossScenes();
        pump.AddComponent<ServerPump>().server = &*server;
        // The console's "Skip Guide" is off, so the lobby offers the tutorial.
        app->Run(1);
        app->Press(Key::Escape);
        app->Click("Online");
        app->WaitForState("GamePlay");
        // A failed assertion here leaves only this helper, not the test that called it.
        ASSERT_TRUE(app->RunUntil([&] { return engine.CheckCanInput(); }));
    }

    void OpenPanel()
    {
        app->EnterLobby();
        // The overlay's button also closes an open panel, so it is clicked only when the panel is
        // not there.
        if (!app->Find("GameTestOB"))
            ClickOverlay("BattleOB");
        app->Frame();
    }

    void Replay(const std::string& name)
    {
        OpenPanel();
        Type("FileName", name);
        app->Click("StartButton2");
    }

    void Download(const std::string& uid)
    {
        OpenPanel();
        Type("BattleUidToFile", uid);
        app->Click("StartButton3");
    }

    // Expects a showing that has already been asked for, and ends in the lobby, from where the
    // next one can be started.
    void WatchToTheEnd()
    {
        app->WaitForState("GamePlay");
        EXPECT_EQ(engine.GetLockStepMode(), LockStepMode::Observer);
        engine.SetFrameSpeed(8);
        EXPECT_TRUE(app->RunUntil([&] { return engine.EngineDoneSelf(); }, 60));
        app->EnterLobby();
    }

    /// A battle of robots, which needs no commands.
    static Page RobotBattle(int stage, int frames, const std::function<void(ProtoComm::MatchInfo&)>& change = {})
    {
        ProtoComm::MatchInfo match = MatchMaker().MakeMatch(stage, {});
        // Changes come before the match is turned into bytes, so they end up in the recording.
        if (change)
            change(match);
        Page page;
        page.set_match_info(match.SerializeAsString());
        ProtoComm::BattleFrameInfo frame;
        // Frames count from 1 without a gap: 9 frames carry the numbers 1 to 9, and the frame at
        // index 4 has number 5.
        for (int step = 1; step <= frames; ++step)
        {
            frame.set_frame(step);
            page.add_battle_frame_info_array(frame.SerializeAsString());
        }
        return page;
    }

    static void Save(const std::string& name, const std::string& bytes)
    {
        Files::Write(ObserverRecording::PathOf(name), bytes);
    }

    std::optional<StandInServer> server;
};

// Shows one battle four times: played live, watched by an observer who records it, replayed from
// that file, and downloaded after the file was deleted. The live course is the measure for the
// observer, and the observer's course and file are the measure for the other two.
TEST_F(Replays, AWatchedOrDownloadedBattleReplaysToTheSameHashes)
{
    // Listens before the battle begins, so that the course has its first steps.
    CourseLog log;
    StartOnline();

    // A cheat that went through would make all the others differ.
    for (const char* cheat : {"TeamBAddScore", "TeamCAddScore", "Settings"})
        ClickOverlay(cheat);
    app->Click("PauseBattle");
    app->Click("ExitBattle");
    Cheats::SpeedUp(100);
    EXPECT_LT(LogicStageManager::Instance()->RaceMode()->Seconds(), 1'000'000);
    // Gives the battle input from a player, a move in each direction and a key press after it, so
    // that there is more to reproduce than idle frames.
    for (const Key key : {Key::A, Key::W, Key::D, Key::S})
    {
        app->Hold(key);
        app->Run(3);
        app->Release(key);
        app->Press(Key::K);
    }
    // The victory goes through the server and so reaches observers as well, unlike the cheats
    // clicked above.
    server->Battles().back().AddCommand(0, ProtoComm::OPERATE_COMMAND_TYPE_GM, ProtoComm::GM_COMMAND_TYPE_VICTORY);
    ASSERT_TRUE(app->RunUntil([&] { return server->Battles().back().IsOver(); }));
    EXPECT_EQ(TeamManager::Instance()->GetWinnerTeam(), Team::TeamA);
    // Also empties the log, so the next course starts with the observer's first step.
    const Course played = log.Take();
    ASSERT_GT(played.hashes.size(), 400) << "more than a download's first page";
    const std::string uid = std::to_string(server->Battles().back().Uid());
    const std::string path = ObserverRecording::PathOf(uid);

    OpenPanel();
    // Both recordings are switched on before the start button, so the file gets the match as well
    // as its frames.
    app->Click("RecordMatchInfo");
    app->Click("RecordFrame");
    Type("BattleUid", uid);
    // The highest index the panel takes; ThePanelChecksWhatIsTyped has 5 refused.
    Type("PlayerIndex1", "4");
    app->Click("StartButton1");
    WatchToTheEnd();
    const Course watched = log.Take();
    ExpectObserverToFollow(watched, played);
    const std::string saved = Files::Read(path).value();

    Replay(uid);
    WatchToTheEnd();
    // Here all hashes must agree, not just those before the first serve, since both showings are
    // an observer's.
    EXPECT_EQ(log.Take().hashes, watched.hashes);
    EXPECT_TRUE(Files::Read(path) == saved) << "a replay is not recorded over its file";
    EXPECT_FALSE(Files::Exists(ObserverRecording::PathOf("0"))) << "nor beside it";

    // Without this, the file compared below could still be the observer's instead of the
    // downloaded one.
    std::filesystem::remove(path);
    Download(uid);
    // The flag stays set while pages are being fetched and falls when the download is done.
    ASSERT_TRUE(app->RunUntil([&] { return !recording.GetFrameData; }));
    EXPECT_TRUE(Files::Read(path) == saved);
    EXPECT_FALSE(recording.RecordFrame || recording.RecordMatchInfo);
}

TEST_F(Replays, ADownloadEndsOnAnErrorOrWithItsPanel)
{
    StartOnline();
    const std::string uid = std::to_string(server->Battles().back().Uid());
    // An ended download has dropped its flags and its collected data. The missing folder shows
    // that no partial recording was written either.
    const auto expectEnded = [&]
    {
        EXPECT_FALSE(recording.GetFrameData || recording.RecordFrame || recording.RecordMatchInfo);
        app->Run(1);
        EXPECT_EQ(recording.RecordData(), "");
        EXPECT_FALSE(std::filesystem::exists(app->DataFolder() + "/ob"));
    };

    app->ExpectError("The download of the battle 4711 failed");
    Download("4711");
    ASSERT_TRUE(app->RunUntil([&] { return app->CountInLog("battle 4711 failed") == 1; }, 1));
    expectEnded();

    // The battle goes on, so each page brings more.
    Download(uid);
    // CurFrame is one past the frames received so far, as in ScriptsReachTheRecording, so above 1
    // means that the panel closes on a download that already holds data.
    ASSERT_TRUE(app->RunUntil([&] { return recording.CurFrame > 1; }, 1));
    app->Find("TestOverlay/BattleOB")->GetComponent<Button>()->onClick.Invoke();
    expectEnded();
}

TEST_F(Replays, ThePanelChecksWhatIsTyped)
{
    StartInLobby();
    OpenPanel();
    // Each case has one wrong field: the first three pair a good uid with a bad index, the last
    // two a good index with a bad uid.
    const struct
    {
        const char *uid, *index, *tip;
    } cases[] = {{"7", "5", "player index 有误"},
                 {"7", "-1", "player index 有误"},
                 {"7", "x", "player index 有误"},
                 {"", "0", "battle uid 有误"},
                 {"-7", "0", "battle uid 有误"}};
    for (const auto& [uid, index, tip] : cases)
    {
        Type("BattleUid", uid);
        Type("PlayerIndex1", index);
        // Typing must clear the tip of the case before, or an equal tip would let the next case
        // pass unchecked.
        EXPECT_EQ(app->TextOf("Tip1"), "");
        app->Click("StartButton1");
        EXPECT_EQ(app->TextOf("Tip1"), tip) << uid << " " << index;
    }
    Download("x");
    EXPECT_EQ(app->TextOf("Tip2"), "battle uid 有误");
    EXPECT_FALSE(recording.GetFrameData);
}

TEST_F(Replays, DamagedOnesAreRefused)
{
    using Match = ProtoComm::MatchInfo;
    StartInLobby();
    app->ExpectError("is refused");
    // The two helpers do damage at different depths: this one inside the match, which is itself
    // stored as bytes in the page, the other in the page around it.
    const auto withMatch = [](void (*change)(Match&)) { return RobotBattle(1001, 9, change).SerializeAsString(); };
    const auto withPage = [](void (*change)(Page&))
    {
        Page page = RobotBattle(1001, 9);
        change(page);
        return page.SerializeAsString();
    };
    const std::string whole = RobotBattle(1001, 9).SerializeAsString();
    // Each entry has a single fault. A lone 0xFF is the start of an unfinished number, so it
    // cannot be parsed as a message; "gap" leaves the frames 1 to 4 and 6 to 9; the last two hold
    // a whole recording, so only their names can be the reason.
    const std::pair<std::string, std::string> files[] = {
        {"empty", ""},
        {"cut", whole.substr(0, whole.size() - 1)},
        {"no match", withPage([](Page& page) { page.clear_match_info(); })},
        {"bad match", withPage([](Page& page) { page.set_match_info("\xFF"); })},
        {"no frames", withPage([](Page& page) { page.clear_battle_frame_info_array(); })},
        {"bad frame", withPage([](Page& page) { page.set_battle_frame_info_array(4, "\xFF"); })},
        {"gap", withPage([](Page& page) { page.mutable_battle_frame_info_array()->DeleteSubrange(4, 1); })},
        {"no stage", withMatch([](Match& match) { match.set_battle_id(4711); })},
        {"nobody", withMatch([](Match& match) { match.clear_fighter(); })},
        {"no hero", withMatch([](Match& match) { match.mutable_fighter(2)->clear_player_info(); })},
        {"../outside", whole},
        {"back\\slash", whole}};
    for (const auto& [name, bytes] : files)
    {
        Save(name, bytes);
        Replay(name);
        EXPECT_EQ(app->CountInLog("The replay " + name + " is refused"), 1) << name;
        // Stops at the first replay that does start, because the next ones need the lobby.
        ASSERT_EQ(app->State(), "GameMain") << name;
    }
    Replay("missing");
    // A file that does not exist is not reported as a refused one.
    EXPECT_EQ(app->CountInLog("missing is refused"), 0);

    // This one only the engine refuses, and the next battle must not get its frames.
    app->ExpectError("Common_Disconnected");
    Save("no team", withMatch([](Match& match) { match.mutable_fighter(1)->set_team_flag(9); }));
    Replay("no team");
    app->WaitForState("GameMain");
    EXPECT_EQ(app->CountInLog("is in team 9"), 1);
    EnterRunningBattle(1001);
    // Zero shows that the refused replay has left no end time behind for this ordinary battle.
    EXPECT_EQ(engine.ObserverEndTime(), 0);
}

TEST_F(Replays, OneThatBreaksOffEndsAtItsLastFrameAlsoAfterANewRound)
{
    StartInLobby();
    Save("short", RobotBattle(1002, 400).SerializeAsString());
    // Whatever player this asks for, the room's first one is taken as the own player, as checked
    // below.
    room.ObserverPlayerId = 4711;
    Replay("short");
    app->WaitForState("GamePlay");
    EXPECT_EQ(room.GetSelfPlayer(), room.GetPlayer().front().get());
    engine.SetFrameSpeed(8);
    ASSERT_TRUE(app->RunUntil([&] { return engine.StepCountClient() > 200; }));
    // Scores in the middle of the recording, so that the battle is reset with about half of the
    // frames still to come.
    ClickOverlay("TeamAAddScore");
    ASSERT_TRUE(app->RunUntil([&] { return engine.EngineDoneSelf(); }));
    EXPECT_EQ(app->CountInLog("ResetBattle End"), 1);
    // One past the 400 recorded frames: the count runs on through the reset instead of starting
    // again.
    EXPECT_EQ(engine.StepCountClient(), 401);
}

/// The sample knows no nobility, so this adds the icon to its tables.
struct TableOfNobles : ConfigSource
{
    // Answers for the one table itself and passes every other path on to the source that was there
    // before.
    std::shared_ptr<const std::string> Read(const std::string& path) override
    {
        if (!path.ends_with("/noble_option.bytes"))
            return next.Read(path);
        RES::PB_NobleOptionArray options;
        options.add_items()->set_key_key(RES::NOBLE_OPTION_TYPE_ICON_ID);
        options.mutable_items(0)->set_value(31);
        return std::make_shared<std::string>(options.SerializeAsString());
    }

    // Must stay above the plug. Members are initialised in this order, and once this object is
    // plugged in, Instance would return it and Read would call itself without end.
    ConfigSource& next = ConfigSource::Instance();
    ScopedPlug<ConfigSource> plug{*this};
};

// Fills the room twice from the same match, first through the Lua code of the live battle and then
// through the observer's way, and compares the players seat by seat.
TEST_F(Replays, HaveTheSameRoomAsTheLiveBattle)
{
    StartInLobby();
    app->ExpectError("PB_HeroSkinProp NO FIND key: 0"); // the sample has no advanced skins
    const TableOfNobles nobles;
    const MatchMaker maker;
    ProtoComm::PlayerInfo player = maker.MakePlayer(7, "cook");
    auto& hero = player.mutable_hero_system_info()->mutable_hero_info_map()->begin()->second;
    // Slots go in out of order, and slot 1 is merely unlocked. The ids are 66, 22 and 11, of which
    // the room must list 22 and 66: the active ones, sorted by slot.
    for (const int slot : {6, 2, 1})
    {
        ProtoComm::HeroPotentialInfo& potential = (*hero.mutable_potential_info())[slot];
        potential.set_potential_id(slot * 11);
        potential.set_potential_state(slot == 1 ? ProtoComm::POTENTIAL_STATE_TYPE_UNLOCK
                                                : ProtoComm::POTENTIAL_STATE_TYPE_ACTIVE);
    }
    auto& skin = player.mutable_hero_skin_system_info()->mutable_hero_skin_info_map()->begin()->second;
    skin.set_advanced(true);
    // Out of order again, since a protobuf map promises no order and both ways have to sort the
    // pendants themselves.
    for (const int part : {40, 1, 300, 2})
        (*skin.mutable_pendants())[part] = 1000 + part;
    player.mutable_battle_pass_system_info()->set_enable_advanced(true);
    player.mutable_battle_pass_system_info()->set_level(12);
    // The latest possible time, so the nobility has not expired whenever the test runs.
    player.mutable_noble_system_info()->set_expire_timestamp(INT64_MAX);
    const std::string match = maker.MakeMatch(1001, {&player, 1}).SerializeAsString();

    std::string literal;
    // Writes each byte as an escape, 10 as \x0a for instance, so that zeros, quotes and line ends
    // survive inside the Lua literal.
    for (const unsigned char byte : match)
        literal += fmt::format("\\x{:02x}", byte);
    app->Lua("require '@Lua.online.room'.Fill(require 'pb'.decode('ProtoComm.MatchInfo', '" + literal + "'), 7)");
    // A copy, because the second filling changes the room's own list, to which the reference below
    // is bound.
    const GameRoom::Members live = room.GetPlayer();

    GameTestOB::MakeLocalMatchInfo(BattleCodec::DecodeMatch(match).value());
    room.SetTeamMateData();
    const GameRoom::Members& replayed = room.GetPlayer();
    ASSERT_EQ(live.size(), replayed.size());
    for (size_t seat = 0; seat < live.size(); ++seat)
    {
        const auto contents = [](const RoomPlayer& it)
        {
            return std::tie(it.playerId, it.playerName, it.playerGender, it.RobotNameKey, it.teamId, it.level,
                            it.rankGradeId, it.pendant_ids, it.HeroData, it.PbSkill, it.HeroDisplay, it.IsAdvance,
                            it.IsRobot, it.IqLevel, it.PotentialIds, it.BattlePassLevel, it.PlayerNobleIcon);
        };
        EXPECT_TRUE(contents(*live[seat]) == contents(*replayed[seat])) << seat;
        EXPECT_TRUE(std::ranges::equal(live[seat]->props, replayed[seat]->props)) << seat;
    }
    // Fixed values, since the comparison above would also pass if both ways left the same thing
    // out.
    EXPECT_THAT(live[0]->PotentialIds, testing::ElementsAre(22, 66));
    EXPECT_THAT(live[0]->pendant_ids, testing::ElementsAre(1001, 1002, 1040, 1300));
    EXPECT_EQ(live[0]->PlayerNobleIcon, 31);
}

TEST_F(Replays, ScriptsReachTheRecording)
{
    StartInLobby();
    room.BattleUUID = 7;
    const std::string path = ObserverRecording::PathOf("7");
    app->Lua("EvolutionManager.RecordFrame = true EvolutionManager.RecordObserverBin()");
    EXPECT_FALSE(Files::Exists(path)) << "nothing was recorded";

    // Only RecordFrame is on, so the match is dropped and the two frames are kept. The page is
    // then taken out, cleared and read back in, which leaves CurFrame at 3, one past the two
    // frames.
    EXPECT_EQ(app->Lua(R"(local trace = EvolutionManager
        trace.AddMatchInfo("not kept")
        trace.AddFrames { "a\0", "b" }
        local page = trace.recordData
        trace.recordData = ""
        trace.RecordFrameData(page)
        trace.RecordObserverBin()
        return trace.CurFrame, trace.GetFrameData)"),
              "3\tfalse");
    Page page;
    ASSERT_TRUE(page.ParseFromString(Files::Read(path).value()));
    EXPECT_EQ(page.match_info(), "");
    // The length is given because the frame contains a zero byte, at which a plain literal would
    // end.
    EXPECT_THAT(page.battle_frame_info_array(), testing::ElementsAre(std::string("a\0", 2), "b"));
}

} // namespace
} // namespace brigade

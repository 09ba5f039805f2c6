#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/engine/LockStepActionManager.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/properties/PropertyData.h"
#include "client/config/Config.h"
#include "client/ports/TraceUpload.h"
#include "client/records/DeviceBattleFiles.h"
#include "client/records/ObserverRecording.h"
#include "client/records/TraceDump.h"
#include "framework/io/PlayerprefsConst.h"
#include "framework/io/PlayerprefsManager.h"
#include "framework/ports/ConfigValues.h"
#include "protocol/BattleCodec.h"
#include "support/Plugged.h"
#include "support/TemporaryFolder.h"
#include "support/battle/Kitchen.h"

#include <bzlib.h>
#include <filesystem>
#include <gmock/gmock.h>

#include "cs_observer.pb.h"

namespace brigade
{
namespace
{

using namespace std::string_literals;

constexpr std::string_view Plan = R"(T t T T T
                                     T . A . T
                                     T . B . T
                                     T T T T T)";

class Records : public testing::Test, protected Plugged<TraceUpload, ConfigValues>
{
protected:
    void SetUp() override { Files::Write(folder / "pre_config.bytes", "[CONFIG]\nres_ver=57"); }

    void TearDown() override
    {
        Config::Unload();
        PlayerprefsManager::Clear();
        EvolutionManager::SetAllEvolution(false, true);
        EvolutionManager::Clear();
    }

    void UploadFTPFile(const std::string& name, std::string bytes) override { uploads.emplace_back(name, bytes); }
    std::string ServerConfig(std::string_view) override { return ftpStatus; }
    int ServerConfigInt(std::string_view key) override { return key == "ftp_battle_key_filter" ? filter : 1; }

    static RoomSetup Cached(int handle)
    {
        const auto name = [handle]
        {
            GameRoom::Instance()->ServerID = 0x01020304;
            GameRoom::Instance()->BattleHandle = handle;
        };
        return {.mode = LockStepMode::LocalServerTime, .beforeInit = name};
    }

    static int LastCachedStep() { return LockStepActionManager::Instance()->StepCountServer(); }

    std::string ftpStatus = "true";
    int filter = 10;
    std::vector<std::pair<std::string, std::string>> uploads;
    TemporaryFolder folder;
    DeviceBattleFiles files;
    brigade::ScopedPlug<BattleFiles> filesPlug{files};
};

TEST_F(Records, ABattleStartedAgainReplaysItsCachedSteps)
{
    uint64_t hash = 0;
    std::string whileRunning;
    {
        Kitchen first(Plan, Cached(9));
        first.Run();
        first.Stick(0, FPVector::Left);
        first.Stick(1, FPVector::Right);
        first.Run(4);
        first.Click(0, first.At("t").GetGuid());
        first.Run();
        hash = first.Hash();
        whileRunning = Files::Read(FrameCacheManager::Path()).value();
    }
    EXPECT_THAT(whileRunning, testing::StartsWith("\1\2\3\4\0\0\0\x09\0\0\0"s));
    EXPECT_EQ(Files::Read(FrameCacheManager::Path()), whileRunning);

    for (int run = 0; run < 2; ++run)
    {
        Kitchen again(Plan, Cached(9));
        EXPECT_TRUE(EngineBattle::Instance()->TryUpdateToRealFrame(100));
        EXPECT_EQ(again.Step(), 8);
        EXPECT_EQ(again.Hash(), hash);
    }

    Kitchen other(Plan, Cached(10));
    EXPECT_EQ(LastCachedStep(), 0);
    EXPECT_EQ(Files::Read(FrameCacheManager::Path()), "\1\2\3\4\0\0\0\x0a"s);
}

TEST_F(Records, ADamagedCacheKeepsTheStepsBeforeTheDamage)
{
    const auto record = [](int step)
    {
        BattleFrame frame;
        frame.step = step;
        std::string body;
        BattleCodec::EncodeFrame(frame, body);
        return "\0\0\0"s + static_cast<char>(body.size()) + body;
    };
    for (const std::string& damage : {"\0\0"s, "\xff\xff\xff\xff"s + record(9), "\0\0\0\1\xff"s + record(9),
                                      record(2'000'000'000), record(2) + record(9)})
    {
        Files::Write(FrameCacheManager::Path(), "\1\2\3\4\0\0\0\x09"s + record(3) + damage);
        Kitchen kitchen(Plan, Cached(9));
        EXPECT_EQ(LastCachedStep(), 3);
        EXPECT_THAT(kitchen.Errors(), testing::HasSubstr("damaged after step 3"));
    }
}

TEST_F(Records, ABattleGoesOnWithoutItsCache)
{
    std::filesystem::create_directory(FrameCacheManager::Path());
    Kitchen kitchen(Plan, Cached(9));
    kitchen.Click(0);
    kitchen.Run();
    EXPECT_EQ(kitchen.Step(), 3);
    EXPECT_THAT(kitchen.Errors(), testing::HasSubstr("frame_local.bin"));
}

TEST_F(Records, ADumpIsItsRecordsInLittleEndian)
{
    EvolutionManager::Init();
    EvolutionManager::LogTrack(TraceId::PlayerSkipStopped, -2);
    EvolutionManager::LogLuaTrack("abc");
    EvolutionManager::NextFrame();
    EvolutionManager::LogResult("r");

    const std::string closed = "\0\0\0\0"s + "\x0e\1\0\0\0\0\0\0"s + "\2\0\0\0\x0c\1\x0f\x27"s +
                               "\1\0\0\0\xfe\xff\xff\xff\xff\xff\xff\xff"s + "\1\0\0\0\3\0\0\0abc"s + "\0\0\0\0"s;
    const std::string open = "\1\0\0\0"s + std::string(20, '\0') + "\1\0\0\0r"s;
    EXPECT_EQ(TraceDump::Bytes(), closed + open);
}

TEST_F(Records, TheFullTraceIsWrittenWhenTheBattleIsCleared)
{
    Kitchen(Plan).Run();
    EXPECT_FALSE(std::filesystem::exists(folder / "evo"));

    PlayerprefsManager::SetBool(PlayerprefsConst::T_KEY_OPEN_ALL_LOG, true);
    Kitchen kitchen(Plan);
    const std::string soFar = TraceDump::Bytes();
    EngineBattle::Instance()->ClearBattle();
    const std::string file = Files::Read(folder / "evo/1001_57_1_2.bin").value();
    EXPECT_GT(file.size(), soFar.size());
    EXPECT_EQ(file.substr(0, 100), soFar.substr(0, 100));
}

TEST_F(Records, ADesyncUploadsTheTraceAsOftenAsTheServerAllows)
{
    Kitchen kitchen(Plan, Cached(9));
    const auto desync = [&](uint32_t roomId)
    {
        GameRoom::Instance()->RoomId = roomId;
        TraceDump::OnHashInconsistent(30);
        return uploads.size();
    };
    ftpStatus = "false";
    EXPECT_EQ(desync(20), 0u);
    ftpStatus = "true";
    EXPECT_EQ(desync(25), 0u);
    filter = 0;
    EXPECT_EQ(desync(20), 0u);
    filter = 10;
    ASSERT_EQ(desync(20), 1u);
    EXPECT_EQ(desync(4'000'000'000), 2u);
    EXPECT_EQ(desync(30), 2u);

    auto& [name, packed] = uploads[0];
    EXPECT_THAT(name, testing::MatchesRegex("16909060_57_1001_1_[0-9]{8}_[0-9]{6}\\.bin"));
    std::string unpacked(1 << 20, '\0');
    auto size = static_cast<unsigned>(unpacked.size());
    ASSERT_EQ(BZ2_bzBuffToBuffDecompress(unpacked.data(), &size, packed.data(), packed.size(), 0, 0), BZ_OK);
    EXPECT_EQ(unpacked.substr(0, size), TraceDump::Bytes());
}

TEST_F(Records, TheToolNamesTheStepAndWhatDiffersFirst)
{
    const auto compare = [&](void (*change)(Kitchen&))
    {
        for (const bool isChanged : {false, true})
        {
            Kitchen kitchen(Plan);
            kitchen.Run(20);
            if (isChanged)
                change(kitchen);
            kitchen.Stick(0, FPVector::Right);
            kitchen.Run(5);
            Files::Write(folder / (isChanged ? "b.bin" : "a.bin"), TraceDump::Bytes());
        }
        const std::string command = "cd '" + folder.Path() + "' && '" BRIGADE_COMPARE_TRACES "' a.bin b.bin > told";
        EXPECT_NE(std::system(command.c_str()), 0);
        return Files::Read(folder / "told").value();
    };
    EXPECT_THAT(compare([](Kitchen& kitchen) { kitchen.Click(1); }),
                testing::ContainsRegex("^step 22\n.*\n  B:[^\n]*CommandOperation"));

    const auto speedUp = [](Kitchen& kitchen)
    { kitchen.Chef().Data()->SetPropOpValue(CPropType::PlayerMoveSpeed, PropOPType::P, FP::Ratio(1, 100)); };
    EXPECT_THAT(
        compare(speedUp),
        testing::ContainsRegex("\n  A \\| B: EVT_SYNC_POSITION, guid 1[0-9]+, x [0-9.]+ \\| [0-9.]+, y 0.0000, z"));
}

TEST_F(Records, AnObservedBattlesPagesBecomeOneFile)
{
    ObserverRecording& recording = *ObserverRecording::Instance();
    GameRoom::Instance()->BattleUUID = 18'000'000'000'000'000'000U;
    const std::string path = folder / "ob/18000000000000000000.bytes";
    ProtoPkg::GetObserverBattleDataRsp page;
    page.set_match_info("match");
    page.add_battle_frame_info_array("one");
    recording.RecordFrameData(page);
    files.RecordObserverBin();
    EXPECT_FALSE(Files::Exists(path));

    // What cannot be written, since a file is in the folder's way, gets into no later file.
    recording.RecordMatchInfo = recording.RecordFrame = true;
    recording.RecordFrameData(page);
    Files::Write(folder / "ob", "");
    files.RecordObserverBin();
    std::filesystem::remove(folder / "ob");

    recording.RecordFrameData(page);
    recording.AddFrames(std::array{"two"s, "three"s});
    EXPECT_EQ(recording.CurFrame, 4);
    recording.RecordFrameData({});
    EXPECT_EQ(recording.CurFrame, 0);

    Kitchen(Plan).Run();
    recording.RecordMatchInfo = recording.RecordFrame = false;

    ASSERT_TRUE(page.ParseFromString(Files::Read(path).value()));
    EXPECT_EQ(page.match_info(), "match");
    EXPECT_THAT(page.battle_frame_info_array(), testing::ElementsAre("one", "two", "three"));
}

} // namespace
} // namespace brigade

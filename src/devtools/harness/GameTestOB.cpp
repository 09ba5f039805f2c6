/*
 * Turns the panel's input into one of three actions: watching a battle through Lua, replaying a
 * file, or downloading a battle into a file. For a replay, the file is checked before the room is
 * filled, then the player to follow is chosen, the game state changes and the frames are left with
 * GameTestManager. A download is a routine that asks for one page at a time and waits while the
 * handler of the answers moves ObserverRecording on. Its flags and frames are shared with ordinary
 * recording, which is why EndDownload resets them.
 */
#include "devtools/harness/GameTestOB.h"

#include "battle/engine/room/GameRoom.h"
#include "client/config/IniValues.h"
#include "client/net/SendMsg.h"
#include "client/player/PlayerInfoManager.h"
#include "client/records/ObserverRecording.h"
#include "client/states/GameStateManager.h"
#include "config/DataManager.h"
#include "core/Debugger.h"
#include "devtools/harness/GameTestManager.h"
#include "devtools/harness/ReplayFile.h"
#include "framework/scene/UtilsTime.h"
#include "frontend/lua/LuaManager.h"
#include "platform/ui/controls/InputField.h"
#include "platform/ui/controls/Toggle.h"
#include "telemetry/DataStatManager.h"

#include <algorithm>

#include "noble.pb.h"

namespace brigade
{

namespace
{

// The icon is one setting for all nobles, not a value of the fighter. -1 means none, either
// because the title has expired or because the setting has no row.
int NobleIconOf(const MatchMember& fighter)
{
    if (fighter.nobleExpireTimestamp < UtilsTime::GetGameServerTime())
        return -1;
    const auto* const icon = DataManager::Instance()->Get<RES::PB_NobleOption>(RES::NOBLE_OPTION_TYPE_ICON_ID);
    return icon ? icon->value() : -1;
}

void AddFighter(GameRoom& room, const MatchInfo& match, int seat)
{
    const MatchMember& fighter = match.members[seat];
    const int robotId = fighter.isRobot ? fighter.robotId : 0;
    RoomPlayer& member = *room.GetNewRoomPlayer(seat, robotId, fighter.team);
    // A robot with an id skips these fields. One without an id is filled from the match like a
    // human, but stays marked as a robot.
    if (robotId == 0)
    {
        member.IsRobot = fighter.isRobot;
        member.playerId = fighter.playerId;
        member.playerName = fighter.nickname;
        member.playerGender = fighter.gender;
        member.level = fighter.level;
        member.rankGradeId = fighter.rankGradeId;
    }
    if (fighter.isRobot)
        member.RobotNameKey = fighter.nickname;
    // This choice is provisional in a replay: OnStart2 sets the self player again once all seats
    // are filled.
    if (fighter.playerId == PlayerInfoManager::Instance()->SelfPlayerInfo.Id)
        room.SetSelfPlayer(&member);

    member.PotentialIds = fighter.potentialIds;
    member.IsAdvance = fighter.isAdvancedSkin;
    member.pendant_ids = fighter.pendantIds;
    member.BattlePassLevel = fighter.battlePassLevel;
    member.PlayerNobleIcon = NobleIconOf(fighter);

    // The search includes the fighter himself, so it is true for every human. It is false only for
    // a robot whose whole team is robots.
    const auto isHumanMate = [&](const MatchMember& other) { return other.team == fighter.team && !other.isRobot; };
    member.SetRoomPlayerData(std::ranges::any_of(match.members, isHumanMate), match.warmBattleType, fighter.heroId,
                             fighter.skinId);
    if (fighter.isRobot)
        return;
    // Only humans get the saved properties, and an id that the player's props do not know is
    // skipped.
    for (const MemberProperty& property : fighter.properties)
        if (RoomPlayer::PropertyParts* const parts = member.props.Find(property.id))
            std::ranges::copy(property.parts, parts->begin());
}

} // namespace

GameTestOB& GameTestOB::CreateInstanceOB(Transform& container)
{
    return Instantiate<GameTestOB>(10000603, container);
}

void GameTestOB::Start()
{
    OnInput("BattleUid", std::bind_front(&GameTestOB::OnBattleUidChanged1, this));
    OnInput("PlayerIndex1", std::bind_front(&GameTestOB::OnPlayerIndexChanged1, this));
    OnInput("FileName", [this](const std::string& text) { TargetFileName = text; });
    OnInput("BattleUidToFile", std::bind_front(&GameTestOB::OnBattleUidChanged2, this));
    OnSwitch("RecordMatchInfo", ObserverRecording::Instance()->RecordMatchInfo);
    OnSwitch("RecordFrame", ObserverRecording::Instance()->RecordFrame);
    OnClick("StartButton1", [this] { OnStart1(); });
    OnClick("StartButton2", [this] { OnStart2(); });
    OnClick("StartButton3", [this] { OnStart3(); });
    Control<Label>("Tip1").text.clear();
    Control<Label>("Tip2").text.clear();
}

void GameTestOB::Close()
{
    EndDownload();
    HarnessPanel::Close();
}

void GameTestOB::OnInput(std::string_view field, std::function<void(const std::string&)> action)
{
    Control<InputField>(field).onValueChanged.AddListener(std::move(action), this);
}

// Ties a toggle to a variable. The listener keeps a reference, so the variable must outlive the
// panel's listeners. A change made elsewhere does not show on the toggle.
void GameTestOB::OnSwitch(std::string_view toggle, bool& value)
{
    Control<Toggle>(toggle).SetIsOn(value);
    Control<Toggle>(toggle).onValueChanged.AddListener([&value](bool isOn) { value = isOn; }, this);
}

void GameTestOB::OnBattleUidChanged1(const std::string& text)
{
    Control<Label>("Tip1").text.clear();
    // Text that cannot be read becomes 0, which OnStart1 refuses as no uid.
    TargetBattleUid1 = IniValues::UInt64(text).value_or(0);
}

void GameTestOB::OnPlayerIndexChanged1(const std::string& text)
{
    Control<Label>("Tip1").text.clear();
    // Unreadable text and 5 both end as -1, which OnStart1 refuses, while 4 is kept.
    const int index = IniValues::PlainInt(text).value_or(-1);
    TargetPlayerIndex1 = index >= 0 && index <= 4 ? index : -1;
}

void GameTestOB::OnBattleUidChanged2(const std::string& text)
{
    Control<Label>("Tip2").text.clear();
    TargetBattleUid2 = IniValues::UInt64(text).value_or(0);
}

void GameTestOB::OnStart1()
{
    if (TargetBattleUid1 == 0)
        Control<Label>("Tip1").text = "battle uid 有误";
    else if (TargetPlayerIndex1 == -1)
        Control<Label>("Tip1").text = "player index 有误";
    else
    {
        Close();
        LuaManager::Instance()->StartObTest(TargetBattleUid1);
    }
}

void GameTestOB::OnStart2()
{
    // Reading comes before any change, so a refused file leaves the panel open and the room as it
    // was.
    const std::optional<ReplayFile> replay = ReplayFile::Read(TargetFileName);
    if (!replay)
        return;
    Close();
    MakeLocalMatchInfo(replay->match);

    // The player who was followed last may have been in another battle.
    GameRoom& room = *GameRoom::Instance();
    if (!room.GetPlayer(room.ObserverPlayerId))
        room.ObserverPlayerId = 0;
    // With nobody to follow, the view falls to the first player. There is one, because ReplayFile
    // refuses a match without members.
    room.SetSelfPlayer(room.ObserverPlayerId != 0 ? room.GetPlayer(room.ObserverPlayerId) : room.GetPlayer()[0].get());
    room.SetTeamMateData();

    GameStateManager::Instance()->ChangeState2GamePlay(LockStepMode::Observer);
    DataStatManager::Instance()->LogAppEventChangeState2GamePlay("GameTestOB", "OnStart2");
    // CloseGameMain resets this pointer, so frames stored before the lobby closes would be lost.
    // FeedReplay picks them up later.
    GameTestManager::Instance->OBTestFromFileFrame = replay->frames;
}

void GameTestOB::MakeLocalMatchInfo(const MatchInfo& matchInfo)
{
    GameRoom& room = *GameRoom::Instance();
    room.ClearRoom();
    room.StageId = matchInfo.battleId;
    room.ServerID = matchInfo.fightServerId;
    room.BattleHandle = matchInfo.battleHandle;
    room.BattleUUID = 0; // no server adds frames to a replay, and no recording replaces its file
    room.RoomId = matchInfo.battleKey;
    room.Seed = matchInfo.randSeed;
    room.CurMatchType = matchInfo.matchType;
    room.SpecFightMode = matchInfo.specFightMode;
    room.FramesPerSecond = matchInfo.framesPerSecond;
    room.HasRandomEvent = matchInfo.isRandBattle;
    room.PVEStageId = matchInfo.pveStageId;
    room.PVEDifficulty = matchInfo.pveDifficulty;
    room.ServerRegion = matchInfo.serverRegion;
    room.ServerProvider = matchInfo.serverProvider;
    // The position in the member list is the seat, so the order in the file decides who sits
    // where.
    for (int seat = 0; seat < std::ssize(matchInfo.members); ++seat)
        AddFighter(room, matchInfo, seat);
}

// A click during a download starts nothing: two routines would share the one ObserverRecording and
// mix their pages.
void GameTestOB::OnStart3()
{
    if (TargetBattleUid2 == 0)
        Control<Label>("Tip2").text = "battle uid 有误";
    else if (!mIsDownloading)
        StartRoutine(GetBattleData(TargetBattleUid2));
}

Routine<> GameTestOB::GetBattleData(uint64_t battleUid)
{
    constexpr int FirstPage = 400;
    constexpr int LaterPage = 1000;

    ObserverRecording& record = *ObserverRecording::Instance();
    record.Clear();
    // CurFrame is the next frame to ask for. When it turns 0 while GetFrameData still holds, the
    // download is complete.
    record.CurFrame = 1;
    mIsDownloading = record.GetFrameData = record.RecordFrame = record.RecordMatchInfo = true;

    // The handler of the answers moves CurFrame on, and at an error ends GetFrameData.
    while (record.GetFrameData && record.CurFrame != 0)
    {
        // While CurFrame equals this value, the answer is still to come. The first request asks
        // for 400 frames from 1; if the answer moves CurFrame to 401, the next asks for 1000 from
        // there.
        const int expected = record.CurFrame;
        SendMsg::GetObserverBattleDataReq(battleUid, expected, expected == 1 ? FirstPage : LaterPage, expected == 1);
        while (record.GetFrameData && record.CurFrame == expected)
            co_await NextFrame();
    }

    if (record.GetFrameData)
    {
        // The uid is in the room only while the file is saved, and the room returns to having
        // none.
        GameRoom::Instance()->BattleUUID = battleUid;
        record.RecordObserverBin();
        GameRoom::Instance()->BattleUUID = 0;
    }
    else
        Debugger::LogError("The download of the battle {0} failed", battleUid);
    // Has to follow the save, because it clears the recorded frames.
    EndDownload();
    // EndDownload has switched the flags off directly, which the toggles do not notice, so they
    // are brought into line here.
    Control<Toggle>("RecordMatchInfo").SetIsOn(false);
    Control<Toggle>("RecordFrame").SetIsOn(false);
}

void GameTestOB::EndDownload()
{
    // Without this check, closing the panel with no download running would switch off the
    // recording chosen with the toggles and clear what it holds.
    if (!std::exchange(mIsDownloading, false))
        return;
    ObserverRecording& record = *ObserverRecording::Instance();
    record.GetFrameData = record.RecordFrame = record.RecordMatchInfo = false;
    record.Clear();
}

} // namespace brigade

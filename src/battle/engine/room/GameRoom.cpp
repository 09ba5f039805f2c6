/*
 * Fills, queries and empties the list of a battle's members. The local set-ups first clear the
 * room through ResetForLocalBattle and then append members; a matched room is filled member by
 * member and finished by SetTeamMateData. The room shares ownership of its members, and the plain
 * pointers it hands out own nothing. A member must be in the list before SetSelfPlayer can accept
 * it.
 */
#include "battle/engine/room/GameRoom.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/ports/BattleTelemetry.h"
#include "battle/ports/LocalPlayer.h"
#include "battle/stages/FightModeParts.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include <algorithm>
#include <random>
#include <stdexcept>
#include <utility>

#include "battleinfo.pb.h"
#include "rank.pb.h"
#include "robot_behavior_config.pb.h"

namespace brigade
{

namespace
{

/// The seats of a stage; a number beyond all reason is a slip in the table.
int SeatCount(const RES::PB_BattleInfo& stage)
{
    constexpr int MaxSeats = 64;
    // Only the upper end is limited; a count of 0 or less simply gives the loops over seats
    // nothing to do.
    return std::min(stage.player_count(), MaxSeats);
}

Team TeamOfSeat(int seat, const RES::PB_BattleInfo& stage)
{
    const FightModeParts* const mode = FightModeParts::Find(static_cast<FightMode>(stage.battle_mode()));
    // Seats fill the teams in blocks: with a team size of 2, seats 0 and 1 give team 1, seats 2
    // and 3 team 2. A mode that is not found counts as teams of two.
    return static_cast<Team>(seat / (mode ? mode->teamSize : 2) + 1);
}

/// One item of a list that is not empty. Not from the battle's streams: no other client repeats this draw.
template <class T>
const T& DrawAny(const std::vector<T>& items)
{
    std::random_device source;
    // The distribution includes both its ends, hence the 1 subtracted; with an empty list that
    // would wrap around.
    return items[std::uniform_int_distribution<size_t>(0, items.size() - 1)(source)];
}

} // namespace

RoomPlayer* GameRoom::GetPlayer(uint64_t playerId) const
{
    const auto found = std::ranges::find(mPlayers, playerId, &RoomPlayer::playerId);
    return found == mPlayers.end() ? nullptr : found->get();
}

std::vector<RoomPlayer*> GameRoom::GetPlayerByTeam(Team team) const
{
    std::vector<RoomPlayer*> members;
    for (const auto& member : mPlayers)
    {
        if (member->GetTeam() == team)
            members.push_back(member.get());
    }
    return members;
}

// The player is left out by id, not by address, so two members with the same id are never mates of
// each other.
int GameRoom::GetTeamMate(const RoomPlayer& player) const
{
    const auto isMate = [&](const auto& other)
    { return other->teamId == player.teamId && other->playerId != player.playerId; };
    const auto found = std::ranges::find_if(mPlayers, isMate);
    return found == mPlayers.end() ? -1 : static_cast<int>(found - mPlayers.begin());
}

void GameRoom::SetSelfPlayer(RoomPlayer* player)
{
    // Searches by address to get the shared pointer behind the plain one; holding that is what
    // keeps the member alive after ClearRoom. If the search fails, the previous local player
    // stays.
    const auto found = std::ranges::find(mPlayers, player, &std::shared_ptr<RoomPlayer>::get);
    if (found == mPlayers.end())
    {
        Debugger::LogError("The local player is no member of the room");
        return;
    }
    mSelfPlayer = *found;
    TeamManager::Instance()->SetSelfTeam(player->GetTeam());
}

// The pointer survives later additions, because the list moves only the shared pointers. Unlike
// AddRobot, this appends a member even if the robot has no row.
RoomPlayer* GameRoom::GetNewRoomPlayer(int index, int robotId, int team)
{
    return mPlayers.emplace_back(std::make_shared<RoomPlayer>(index, robotId, team)).get();
}

RoomPlayer* GameRoom::GetLicensePlayer(int heroId, int displayId)
{
    return mPlayers.emplace_back(std::make_shared<RoomPlayer>(heroId, displayId)).get();
}

// Reads StageId, which must be set before. Seat 0 is left to the player.
void GameRoom::InitLicenseRobot()
{
    const auto* const stage = DataManager::Instance()->Get<RES::PB_BattleInfo>(StageId);
    if (!stage)
        return;

    // The braces make a list of one id; parentheses would make that many zeros.
    std::vector<int> robotIds{stage->team_robot_id()};
    robotIds.insert(robotIds.end(), stage->enemy_robot_id().begin(), stage->enemy_robot_id().end());
    // Seat 1 takes the team's robot and seat 2 the first enemy. The shorter of the seats and the
    // list ends the loop.
    for (int seat = 1; seat < SeatCount(*stage) && seat <= std::ssize(robotIds); ++seat)
    {
        const int robotId = robotIds[seat - 1];
        // A robot without a valid id or row is left out, but those after it keep their own seat
        // numbers and teams.
        if (const auto* robot = robotId > 0 ? DataManager::Instance()->Get<RES::PB_Robot>(robotId) : nullptr)
            mPlayers.push_back(std::make_shared<RoomPlayer>(*robot, seat, TeamOfSeat(seat, *stage)));
    }
}

void GameRoom::InitStandAloneRoom(int battleInfoId, bool singleMode)
{
    // With the seed 0, RandomManager takes the clock in a local mode.
    ResetForLocalBattle(battleInfoId, 0);
    mPlayers.push_back(std::make_shared<RoomPlayer>(LocalPlayer::Instance().SelfPlayerInfo(), Team::TeamA));
    SetSelfPlayer(mPlayers.back().get());
    if (singleMode)
        return;

    DataManager& tables = *DataManager::Instance();
    const auto* const stage = tables.Get<RES::PB_BattleInfo>(StageId);
    std::vector<int> robotIds;
    for (const RES::PB_Robot& robot : tables.GetIntALL<RES::PB_Robot>())
        robotIds.push_back(robot.id_key());
    if (!stage || robotIds.empty())
        return;
    // The draws are independent, so one robot may fill several seats.
    for (int seat = 1; seat < SeatCount(*stage); ++seat)
        AddRobot(DrawAny(robotIds), TeamOfSeat(seat, *stage));
}

void GameRoom::InitBatchTest(const RES::PB_BattleInfo& battleInfo, std::span<const int> aiList)
{
    constexpr int BatchSeed = 123456789;
    constexpr float BatchSpeed = 20;

    ResetForLocalBattle(battleInfo.id(), BatchSeed);
    for (int seat = 0; seat < std::ssize(aiList); ++seat)
        AddRobot(aiList[seat], TeamOfSeat(seat, battleInfo));
    // Which member is the local one may differ from run to run, although the seed is fixed.
    if (!mPlayers.empty())
        SetSelfPlayer(DrawAny(mPlayers).get());

    EvolutionManager::SetAllEvolution(true, true);
    EngineBattle::Instance()->SetFrameSpeed(BatchSpeed);
}

void GameRoom::SetTeamMateData()
{
    DataManager& tables = *DataManager::Instance();
    // The exchange uses up the choice even if its stage has no row; StageId then stays as it was.
    if (const int chosen = std::exchange(LocalStageId, 0); chosen != 0 && tables.Has<RES::PB_BattleInfo>(chosen))
        StageId = chosen;

    for (const auto& member : mPlayers)
    {
        const int mate = GetTeamMate(*member);
        // Beside a person, a member takes the level that its own rank grade sets for team mates.
        // Others keep theirs.
        if (mate != -1 && !mPlayers[mate]->IsRobot)
        {
            if (const auto* grade = tables.Get<RES::PB_RankGrade>(member->rankGradeId))
                member->IqLevel = grade->team_mate_iq_id();
        }
        // Scales a person's properties in place, so a second pass would divide them again.
        member->AdjustProp();
    }
}

void GameRoom::SetMatchInfo(const MatchInfo& matchInfo)
{
    BattleTelemetry::Instance().SetMatchInfo(matchInfo);
}

// Fields not named here, such as StageId, Seed and the local player, keep their values. Plain
// pointers to members must not be used afterwards unless something else holds the member.
void GameRoom::ClearRoom()
{
    mPlayers.clear();
    CustomerID = 0;
    HasRandomEvent = false;
    CurMatchType = 0;
    IsSceneList = false;
    MissionId = 0;
    IsRequired = true;
    IsTutorial = false;
    HasPVEStory = false;
    PVEStageId = 0;
    PVEDifficulty = 0;
    ServerRegion.clear();
    ServerProvider.clear();

    EngineBattle& engine = *EngineBattle::Instance();
    engine.SetAutoBeginBattle(false);
    engine.SetLockStepMode(LockStepMode::None);
    engine.SetReEnterTimes(0);
    // A report that came after the end of its battle is not about the next.
    if (engine.GetEnginePeriod() == EnginePeriod::Settle)
        engine.SetEnginePeriod(EnginePeriod::None);
}

void GameRoom::Clear()
{
    throw std::logic_error("GameRoom::Clear is not implemented");
}

void GameRoom::ResetForLocalBattle(int stageId, int seed)
{
    // Must come first, since it resets two of the flags that are set below.
    ClearRoom();
    StageId = stageId;
    RoomId = 0;
    FramesPerSecond = 30;
    Seed = seed;
    HasRandomEvent = true;
    IsSceneList = true;
}

/// Appends a robot under the id of its row, if there is one.
void GameRoom::AddRobot(int robotId, Team team)
{
    DataManager& tables = *DataManager::Instance();
    if (tables.Has<RES::PB_Robot>(robotId))
        mPlayers.push_back(std::make_shared<RoomPlayer>(*tables.Get<RES::PB_Robot>(robotId), robotId, team));
}

} // namespace brigade

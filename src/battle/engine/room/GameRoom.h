#pragma once

#include "battle/engine/room/RoomPlayer.h"
#include "core/Singleton.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <vector>

namespace RES
{
class PB_BattleInfo;
} // namespace RES

namespace brigade
{

struct MatchInfo;

/// The battle that is about to start or is running: its stage, seed and pace, and who takes part. Scripts read and
/// write the fields by these names.
class GameRoom : public Singleton<GameRoom>
{
public:
    using Members = std::vector<std::shared_ptr<RoomPlayer>>;

    int MissionId = 0; ///< the school mission; 0 for none
    bool IsRequired = false;
    bool IsTutorial = false;
    int PVEStageId = 0;
    int PVEDifficulty = 0; ///< 1 normal, 2 hard
    bool HasPVEStory = false;
    int StageId = 0;     ///< the key of the stage's PB_BattleInfo
    uint32_t RoomId = 0; ///< the battle key
    bool HasRandomEvent = false;
    int CustomerID = 0; ///< the customer of every table; 0 lets each draw its own
    int ServerID = 0;
    int BattleHandle = 0;
    int Seed = 0;
    int FramesPerSecond = 30;
    int CurMatchType = 0;
    int SpecFightMode = 0;
    uint64_t ObserverPlayerId = 0; ///< whom an observer follows; 0 for the whole kitchen
    uint64_t BattleUUID = 0;
    int64_t StartTime = 0; ///< of an observed battle
    std::string ServerRegion;
    std::string ServerProvider;
    int LocalStageId = 0;     ///< the debug console's choice, applied by SetTeamMateData
    bool IsSceneList = false; ///< started from the developers' list, or as a batch

    /// Whether the battle is played by the school's rules.
    bool IsSchool() const { return MissionId != 0 && IsRequired && !IsTutorial; }

    /// Whether an adventure takes its hard stage.
    bool IsHard() const { return PVEDifficulty == 2; }

    /// The members in seat order: the list itself.
    Members& GetPlayer() { return mPlayers; }

    /// The first member with that id, or null.
    RoomPlayer* GetPlayer(uint64_t playerId) const;

    /// The members of a team in seat order.
    std::vector<RoomPlayer*> GetPlayerByTeam(Team team) const;

    /// The seat of the first other member of the same team, or -1.
    int GetTeamMate(const RoomPlayer& player) const;

    /// The local player's member; it outlasts ClearRoom. Null before the first.
    RoomPlayer* GetSelfPlayer() const { return mSelfPlayer.get(); }

    /// Makes a member of the room the local player's, and its team the local one.
    void SetSelfPlayer(RoomPlayer* player);

    /// Appends a seat of a team: the robot of that row, or for robotId 0 a member that the caller fills.
    RoomPlayer* GetNewRoomPlayer(int index, int robotId, int team);

    /// Appends a member with a hero and a skin; the caller gives it its id, name and team.
    RoomPlayer* GetLicensePlayer(int heroId, int displayId);

    /// Appends the stage's fixed robots, from seat 1 on.
    void InitLicenseRobot();

    /// Fills the room with the local player and, unless in single mode, robots drawn at random.
    void InitStandAloneRoom(int battleInfoId, bool singleMode);

    /// Fills the room with robots only, to be played fast and with a full trace.
    void InitBatchTest(const RES::PB_BattleInfo& battleInfo, std::span<const int> aiList);

    /// Finishes a room that was filled from a match, once.
    void SetTeamMateData();

    /// Tells the performance monitor where the match runs.
    void SetMatchInfo(const MatchInfo& matchInfo);

    /// Removes the members and resets the flags, the engine's lockstep mode among them.
    void ClearRoom();

    /// Not supported: throws std::logic_error. The room is emptied by ClearRoom.
    void Clear() override;

private:
    void ResetForLocalBattle(int stageId, int seed);
    void AddRobot(int robotId, Team team);

    Members mPlayers;
    std::shared_ptr<RoomPlayer> mSelfPlayer;
};

} // namespace brigade

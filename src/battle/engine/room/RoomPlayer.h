#pragma once

#include "battle/types/Team.h"
#include "core/OrderedMap.h"
#include "events/EventObject.h"
#include "fixedpoint/FP.h"

#include <array>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace RES
{
class PB_HeroProp;
class PB_HeroSkinProp;
class PB_Robot;
class PB_Skill;
} // namespace RES

namespace brigade
{

struct LocalPlayerInfo;

/// One member of the room, human or robot, with the hero and the property values that its chef gets. Scripts read and
/// write the fields by these names.
class RoomPlayer : public EventObject, public std::enable_shared_from_this<RoomPlayer>
{
public:
    /// The accumulators of a property, in the order B, BD, BP, D, P.
    using PropertyParts = std::array<FP, 5>;

    RoomPlayer() = default;

    /// A seat of a team: the robot of that row, or for robotId 0 a member that the caller fills.
    RoomPlayer(int index, int robotId, int teamNumber);

    /// A hero in a skin, with all properties at zero.
    RoomPlayer(int heroId, int displayId);

    /// The robot of a row.
    RoomPlayer(const RES::PB_Robot& robot, uint64_t id, Team side);

    /// The local player, as a room without a server takes them.
    RoomPlayer(const LocalPlayerInfo& info, Team side);

    /// Fills the member from a robot's row.
    void InitByRobotData(const RES::PB_Robot& robot, uint64_t id, Team side);

    /// Takes a hero and a skin, and from the member's rank grade its IQ and, for a robot, its properties. A warmType of
    /// 2 or more is a warm-up battle.
    void SetRoomPlayerData(bool isTeamMate, int warmType, int heroId, int skinId);

    /// Finishes the member, once: translates a robot's name, scales a human's properties from the server's integers.
    void AdjustProp();

    /// The team, which teamId holds as a number.
    Team GetTeam() const { return static_cast<Team>(teamId); }
    void SetTeam(Team side) { teamId = static_cast<int>(side); }

    uint64_t playerId = 0; ///< the account; for a robot its seat or its row
    std::string playerName;
    int playerGender = 0;
    std::string RobotNameKey;
    int teamId = 0;
    int level = 0;
    int rankGradeId = 0;
    bool isFriendWithSelf = false;
    OrderedMap<int, PropertyParts> props; ///< by CPropType
    std::vector<int> pendant_ids;

    // Rows stay readable whatever happens to the tables; each is null when its id named none.
    std::shared_ptr<const RES::PB_HeroProp> HeroData;
    std::shared_ptr<const RES::PB_Skill> PbSkill;
    std::shared_ptr<const RES::PB_HeroSkinProp> HeroDisplay;

    bool IsAdvance = false; ///< the skin is the advanced one
    bool IsRobot = false;
    int IqLevel = 0; ///< the behaviour row by which the computer plays this chef
    std::vector<int> DeputyPropertiesInfos{-1, -1, -1};
    std::vector<int> PotentialIds;
    int BattlePassLevel = -1;
    int PlayerNobleIcon = -1;
    int PlayerHighLightType = 0;

private:
    void TakeHero(int heroId);
    void TakeSkin(int skinId);
    void ResetProps();
    void FillProps(int groupId);
};

} // namespace brigade

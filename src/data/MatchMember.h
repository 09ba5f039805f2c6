#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <vector>

namespace brigade
{

/// One battle property of a player, in the whole numbers of the servers.
struct MemberProperty
{
    int32_t id = 0;                 ///< a CPropType
    std::array<int32_t, 5> parts{}; ///< B, BD, BP, D and P; BP and P in ten-thousandths, the others in hundredths
};

/// One fighter of a match.
struct MatchMember
{
    uint64_t playerId = 0;
    std::string nickname; ///< a text key when it is a robot
    int32_t gender = 0;
    int32_t level = 0;
    int32_t rankGradeId = 0;
    int32_t team = 0; ///< a Team; members of one team have the same
    bool isRobot = false;
    int32_t robotId = 0; ///< the robot's row; 0 for none

    int32_t heroId = 0;
    int32_t skinId = 0; ///< 0 when the hero is not among the player's heroes
    bool isAdvancedSkin = false;
    std::vector<int32_t> pendantIds;
    std::vector<int32_t> potentialIds; ///< only the active ones
    std::vector<MemberProperty> properties;

    int32_t battlePassLevel = -1;     ///< -1 without the advanced pass
    int64_t nobleExpireTimestamp = 0; ///< seconds of the game server's clock
};

} // namespace brigade

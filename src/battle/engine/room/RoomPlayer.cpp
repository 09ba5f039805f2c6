/*
 * Builds a member from a robot's row, the local player's data or the choices of a match. The usual
 * path takes the hero, then the skin, then makes empty properties and fills them from a group.
 * TakeSkin reads IsAdvance, so that flag has to be set earlier, and FillProps writes only to
 * entries that ResetProps made. AdjustProp is the last step for a room that came from a match.
 */
#include "battle/engine/room/RoomPlayer.h"

#include "battle/ports/BattleTexts.h"
#include "battle/ports/LocalPlayer.h"
#include "battle/types/CPropType.h"
#include "config/DataManager.h"
#include "core/Debugger.h"

#include "battleinfo.pb.h"
#include "chef.pb.h"
#include "noble.pb.h"
#include "rank.pb.h"
#include "robot_behavior_config.pb.h"

namespace brigade
{

namespace
{

/// A row that keeps its table's memory. It does not hold the tables current: a member outlasts battles and updates.
template <class Row>
std::shared_ptr<const Row> KeepRow(int key)
{
    const Row* const row = DataManager::Instance()->Get<Row>(key);
    // The result points to the row but counts as an owner of its table's memory, so the row stays
    // valid for as long as the member holds it. A missing key gives null.
    return row ? std::shared_ptr<const Row>(DataManager::Instance()->OwnerOf(*row), row) : nullptr;
}

/// From the integers of tables and servers: hundredths, and ten-thousandths for the two per-cent parts.
RoomPlayer::PropertyParts Scaled(const RoomPlayer::PropertyParts& parts)
{
    // A first part of 250 becomes 2.5, and a third part of 500 becomes 0.05.
    return {parts[0] / 100, parts[1] / 100, parts[2] / 10000, parts[3] / 100, parts[4] / 10000};
}

/// How a rank grade has the computer play a chef.
struct GradeSettings
{
    int iqLevel;
    int propGroup;
};

GradeSettings SettingsOf(const RES::PB_RankGrade& grade, bool isTeamMate, bool isWarmUp)
{
    // The case with both flags comes first; after either single test it would never be reached.
    if (isTeamMate && isWarmUp)
        return {grade.warm_team_mate_iq_id(), grade.warm_teammate_prop_id()};
    if (isTeamMate)
        return {grade.team_mate_iq_id(), grade.teammate_prop_id()};
    if (isWarmUp)
        return {grade.warm_enemy_iq_id(), grade.warm_enemy_prop_id()};
    return {grade.enemy_iq_id(), grade.enemy_prop_id()};
}

} // namespace

RoomPlayer::RoomPlayer(int index, int robotId, int teamNumber) : teamId(teamNumber), IsRobot(robotId != 0)
{
    if (!IsRobot)
        return;
    // Set before the lookup, so that a robot without a row still has its id. Such a robot gets no
    // name, hero or properties.
    playerId = index;
    if (const auto* robot = DataManager::Instance()->Get<RES::PB_Robot>(robotId))
        InitByRobotData(*robot, index, GetTeam());
}

// Leaves every property at zero, as no group is given.
RoomPlayer::RoomPlayer(int heroId, int displayId)
{
    TakeHero(heroId);
    TakeSkin(displayId);
    ResetProps();
}

RoomPlayer::RoomPlayer(const RES::PB_Robot& robot, uint64_t id, Team side)
{
    InitByRobotData(robot, id, side);
}

RoomPlayer::RoomPlayer(const LocalPlayerInfo& info, Team side)
{
    // Without a server, everybody plays at one rank and with one set of abilities.
    constexpr int LocalRankGrade = 5;
    constexpr int LocalPropGroup = 10;

    playerId = info.id;
    playerName = info.nickName;
    SetTeam(side);
    level = info.level;
    rankGradeId = LocalRankGrade;

    // Must precede TakeSkin, which chooses between the plain and the advanced skin by it.
    IsAdvance = info.heroSkinInUseIsAdvance;
    TakeHero(info.heroIdInUse);
    TakeSkin(info.heroSkinIdInUse);
    pendant_ids = info.heroSkinInUsePendantIds;
    ResetProps();
    FillProps(LocalPropGroup);

    if (info.battlePassAdvanced)
        BattlePassLevel = info.battlePassLevel;
    const auto* const icon =
        info.noble ? DataManager::Instance()->Get<RES::PB_NobleOption>(RES::NOBLE_OPTION_TYPE_ICON_ID) : nullptr;
    if (icon)
        PlayerNobleIcon = icon->value();
}

void RoomPlayer::InitByRobotData(const RES::PB_Robot& robot, uint64_t id, Team side)
{
    playerId = id;
    playerName = BattleTexts::Instance().GetString(robot.nickname(), true);
    // Kept so that AdjustProp can look the name up again.
    RobotNameKey = robot.nickname();
    SetTeam(side);
    level = robot.level();
    IsRobot = true;
    playerGender = robot.gender();
    rankGradeId = robot.rank_level();
    IqLevel = robot.iq_level();

    // Cleared before the skin is taken, so a robot wears its hero's default skin itself and not
    // the advanced form.
    IsAdvance = false;
    // Only the first entry is used; its weight plays no part here.
    if (robot.robot_display_weight().empty())
        Debugger::LogError("Robot {0} has no hero", robot.id_key());
    else
        TakeHero(robot.robot_display_weight(0).hero_id());
    if (HeroData)
        TakeSkin(HeroData->defaultdisplayid());

    ResetProps();
    FillProps(robot.robot_prop_id());
}

// Needs rankGradeId and IsRobot to be set before. Without a row for the grade, IqLevel stays as it
// was and the properties stay zero.
void RoomPlayer::SetRoomPlayerData(bool isTeamMate, int warmType, int heroId, int skinId)
{
    TakeHero(heroId);
    TakeSkin(skinId);
    ResetProps();

    const auto* const grade = DataManager::Instance()->Get<RES::PB_RankGrade>(rankGradeId);
    if (!grade)
        return;
    // A warmType of 2 or more selects the warm-up settings; 0 and 1 do not.
    const GradeSettings settings = SettingsOf(*grade, isTeamMate, warmType >= 2);
    IqLevel = settings.iqLevel;
    // A person's properties stay zero here and take no group.
    if (IsRobot)
        FillProps(settings.propGroup);
}

// A robot's properties were scaled by FillProps, so only its name is renewed. A person's are
// scaled here and must pass only once: 250 would become 2.5 and then 0.025.
void RoomPlayer::AdjustProp()
{
    if (IsRobot)
    {
        playerName = BattleTexts::Instance().GetString(RobotNameKey, false);
        return;
    }
    for (auto& [id, parts] : props)
        parts = Scaled(parts);
}

void RoomPlayer::TakeHero(int heroId)
{
    HeroData = KeepRow<RES::PB_HeroProp>(heroId);
    // The skill follows the hero, so an unknown hero also clears the skill of the one before.
    PbSkill = HeroData ? KeepRow<RES::PB_Skill>(HeroData->skillid()) : nullptr;
}

void RoomPlayer::TakeSkin(int skinId)
{
    HeroDisplay = KeepRow<RES::PB_HeroSkinProp>(skinId);
    // The plain skin's row names the advanced one. If that has no row, the member ends up with no
    // skin rather than the plain one.
    if (HeroDisplay && IsAdvance)
        HeroDisplay = KeepRow<RES::PB_HeroSkinProp>(HeroDisplay->advanced());
}

void RoomPlayer::ResetProps()
{
    props.clear();
    // Ids run from 1 to one below Max, each with five zero parts.
    for (int id = 1; id < static_cast<int>(CPropType::Max); ++id)
        props.Add(id, {});
}

void RoomPlayer::FillProps(int groupId)
{
    const auto* const group = DataManager::Instance()->Get<RES::PB_RobotPropGroup>(groupId);
    if (!group)
        return;
    for (const RES::CProp& prop : group->prop_configs())
    {
        // A type without an entry is skipped, and if a group lists a type twice, the later values
        // replace the earlier ones.
        if (PropertyParts* const parts = props.Find(prop.type()))
            *parts = Scaled({prop.cprop_b(), prop.cprop_bd(), prop.cprop_bp(), prop.cprop_d(), prop.cprop_p()});
    }
}

} // namespace brigade

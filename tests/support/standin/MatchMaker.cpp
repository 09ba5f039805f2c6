/*
 * Builds player and match records from four tables that are read once, at construction, and not
 * changed afterwards. MakePlayer and MakeMatch both go through SetHero, so players and robots get
 * their heroes in the same way. MakeMatch fills the seats in order, and the choice of a robot
 * looks at the fighters already seated, so the result depends on that order.
 */
#include "support/standin/MatchMaker.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "battleinfo.pb.h"
#include "chef.pb.h"
#include "common_struct.pb.h"
#include "robot_behavior_config.pb.h"

namespace brigade
{

namespace
{

constexpr int PlayerRankGrade = 5;
constexpr int PlayerPropGroup = 10;

template <class Table>
Table ReadTable(const std::string& table)
{
    const std::string path = BRIGADE_SAMPLE_FILES "/Data/@db/" + table + ".bytes";
    std::ifstream file(path, std::ios::binary);
    Table rows;
    // An empty table counts as unreadable: MakePlayer takes the first hero and RobotOfSeat divides
    // by the number of robots, so both need at least one row.
    if (!file || !rows.ParseFromIstream(&file) || rows.items().empty())
        throw std::runtime_error("cannot read " + path);
    return rows;
}

// Searches row by row and returns a pointer into the table, valid as long as the table is, or null
// when no row has the key.
template <class Table, class Row>
const Row* FindRow(const Table& table, int32_t (Row::*keyOf)() const, int key)
{
    const auto row = std::ranges::find(table.items(), key, keyOf);
    return row == table.items().end() ? nullptr : &*row;
}

} // namespace

struct MatchMaker::Tables
{
    RES::PB_BattleInfoArray stages = ReadTable<RES::PB_BattleInfoArray>("battle_info");
    RES::PB_HeroPropArray heroes = ReadTable<RES::PB_HeroPropArray>("hero_prop");
    RES::PB_RobotArray robots = ReadTable<RES::PB_RobotArray>("robot");
    RES::PB_RobotPropGroupArray propGroups = ReadTable<RES::PB_RobotPropGroupArray>("robot_prop_group");

    /// The robots take turns, but for those whose hero already plays in that team: nobody could tell the two apart.
    const RES::PB_Robot& RobotOfSeat(const ProtoComm::MatchInfo& match, int seat) const
    {
        // Compares the first hero that the robot may display with those of the seat's team. A
        // robot without any gets -1, which matches no hero of the tables, so it can be seated.
        const auto hasDouble = [&](const RES::PB_Robot& robot)
        {
            const int hero = robot.robot_display_weight().empty() ? -1 : robot.robot_display_weight(0).hero_id();
            return std::ranges::any_of(match.fighter(),
                                       [&](const ProtoComm::FighterInfo& other)
                                       {
                                           return other.team_flag() == match.fighter(seat).team_flag() &&
                                                  other.player_info().fight_data_info().fight_hero_id() == hero;
                                       });
        };
        // Starts at the seat's own turn and goes round once: with 10 robots, seat 8 tries 8, 9, 0
        // and so on up to 7. If all of them are doubles, the seat takes its own turn's robot after
        // all.
        const int count = robots.items_size();
        for (int turn = seat; turn < seat + count; ++turn)
            if (const RES::PB_Robot& robot = robots.items(turn % count); !hasDouble(robot))
                return robot;
        return robots.items(seat % count);
    }
};

MatchMaker::MatchMaker() : mTables(std::make_unique<Tables>())
{
}

// Defined here because the unique_ptr needs the complete Tables to delete it, and the header only
// declares that type.
MatchMaker::~MatchMaker() = default;

int MatchMaker::SeatCount(int stage) const
{
    const auto* const row = FindRow(mTables->stages, &RES::PB_BattleInfo::id, stage);
    return row ? row->player_count() : 0;
}

ProtoComm::PlayerInfo MatchMaker::MakePlayer(uint64_t uid, const std::string& nickname) const
{
    ProtoComm::PlayerInfo player;
    player.mutable_account_info()->set_uid(uid);
    player.mutable_role_info()->set_nickname(nickname);
    player.mutable_role_info()->set_role_level(1);
    player.mutable_fight_data_info()->set_rank_grade_id(PlayerRankGrade);
    SetHero(player, mTables->heroes.items(0).id_key());

    // Without that group in the table, the player simply has no abilities.
    if (const auto* const group = FindRow(mTables->propGroups, &RES::PB_RobotPropGroup::id_key, PlayerPropGroup))
        for (const RES::CProp& ability : group->prop_configs())
        {
            ProtoComm::CPropInfo& property = *player.mutable_fight_data_info()->add_cprop();
            property.set_cprop_id(ability.type());
            property.set_cprop_b(ability.cprop_b());
            property.set_cprop_bd(ability.cprop_bd());
            property.set_cprop_bp(ability.cprop_bp());
            property.set_cprop_d(ability.cprop_d());
            property.set_cprop_p(ability.cprop_p());
        }
    return player;
}

bool MatchMaker::SetHero(ProtoComm::PlayerInfo& player, int hero) const
{
    // Looked up before anything is written, so an unknown hero leaves the player as he was. Heroes
    // and skins he already has stay in the maps.
    const auto* const row = FindRow(mTables->heroes, &RES::PB_HeroProp::id_key, hero);
    if (!row)
        return false;
    player.mutable_fight_data_info()->set_fight_hero_id(hero);
    ProtoComm::HeroInfo& owned = (*player.mutable_hero_system_info()->mutable_hero_info_map())[hero];
    owned.set_hero_id(hero);
    owned.set_cur_skin_id(row->defaultdisplayid());
    auto& skins = *player.mutable_hero_skin_system_info()->mutable_hero_skin_info_map();
    skins[row->defaultdisplayid()].set_hero_skin_id(row->defaultdisplayid());
    return true;
}

ProtoComm::MatchInfo MatchMaker::MakeMatch(int stage, std::span<const ProtoComm::PlayerInfo> players) const
{
    // The stage must exist, since its row is used at once; SeatCount returns 0 for one that does
    // not.
    const RES::PB_BattleInfo& row = *FindRow(mTables->stages, &RES::PB_BattleInfo::id, stage);
    const bool isPve = row.battle_mode() == RES::FIGHT_MODE_PVE;
    const bool playsAlone =
        row.battle_mode() == RES::FIGHT_MODE_LIVE_RACE || row.battle_mode() == RES::FIGHT_MODE_SLOT_MACHINE;

    ProtoComm::MatchInfo match;
    match.set_battle_id(stage);
    match.set_fight_mode(row.battle_mode());
    match.set_spec_fight_mode(isPve ? int(RES::SPEC_FIGHT_MODE_PVE) : int(row.battle_mode()));
    match.set_match_type(isPve ? RES::MATCH_TYPE_PVE : RES::MATCH_TYPE_ROOM);
    match.set_pve_stage_difficulty(isPve ? RES::PVE_STAGE_DIFFICULTY_EASY : 0);
    match.set_is_rand_battle(true);

    for (int seat = 0; seat < row.player_count(); ++seat)
    {
        ProtoComm::FighterInfo& fighter = *match.add_fighter();
        // Teams count from 1. In pairs, seats 0 and 1 are team 1 and seats 2 and 3 team 2; where
        // each plays alone, seat 3 is team 4.
        fighter.set_team_flag(seat / (playsAlone ? 1 : 2) + 1);
        if (seat < std::ssize(players))
        {
            *fighter.mutable_player_info() = players[seat];
            continue;
        }

        // The fighter is already in the match with its team set, which RobotOfSeat reads to find
        // the team mates.
        const RES::PB_Robot& robot = mTables->RobotOfSeat(match, seat);
        fighter.set_is_robot(true);
        fighter.set_robot_id(robot.id_key());
        fighter.mutable_player_info()->mutable_role_info()->set_nickname(robot.nickname());
        if (!robot.robot_display_weight().empty())
            SetHero(*fighter.mutable_player_info(), robot.robot_display_weight(0).hero_id());
    }
    return match;
}

} // namespace brigade

/*
 * Translates battle steps and match descriptions between protobuf messages and plain records.
 * Steps from a live notice, a history reply or stored bytes all go through ReadStep, which checks
 * each seat and hands its commands to ReadCommand; EncodeFrame and WriteCommand go the other way.
 * ArgumentCount serves both directions, so a kind of command that it does not know is dropped on
 * reading and written without arguments. Matches pass through ToPlain, which makes one member
 * record per fighter.
 */
#include "protocol/BattleCodec.h"

#include "core/Debugger.h"
#include "core/TextRepair.h"
#include "protocol/Envelope.h"

#include <msg.pb.h>

#include <algorithm>
#include <cstddef>
#include <map>

namespace brigade
{

namespace
{

using google::protobuf::Arena;

// Command types cross between the two enumerations by a plain cast, so their numbers must agree.
// The build stops when one of the values compared here drifts.
static_assert(static_cast<int>(OperateCommandType::Gm) == ProtoComm::OPERATE_COMMAND_TYPE_GM);
static_assert(static_cast<int>(SignalCommandType::Ping) == ProtoComm::SIGNAL_COMMAND_TYPE_PING);

/// An arena for one short-lived message, whose first block is on the stack.
class Scratch
{
public:
    template <typename T>
    T& Make()
    {
        // The arena owns the message, so the reference is good only while this Scratch lives, and
        // nobody deletes it.
        return *Arena::CreateMessage<T>(&mArena);
    }

private:
    alignas(std::max_align_t) char mFirstBlock[4096];
    // Must stay declared after mFirstBlock: it works in that block from its construction until its
    // destruction.
    Arena mArena{mFirstBlock, sizeof mFirstBlock};
};

/// How many arguments a command has; -1 when nobody knows its kind.
int ArgumentCount(OperateCommandType type, int32_t subType)
{
    switch (type)
    {
    case OperateCommandType::Joystick:
        return 3;
    case OperateCommandType::Operation:
    case OperateCommandType::Skill:
        return 1;
    case OperateCommandType::Signal:
        switch (static_cast<SignalCommandType>(subType))
        {
        case SignalCommandType::QuickChat:
            return 1;
        case SignalCommandType::Ping:
            return 2;
        }
        // An unknown signal ends up at -1 like an unknown type, while the sub type of the other
        // kinds is not looked at.
        break;
    case OperateCommandType::Status:
    case OperateCommandType::Gm:
        return 0;
    case OperateCommandType::Invalid:
        break;
    }
    return -1;
}

/// False when no client can run the command.
bool ReadCommand(const ProtoComm::SingleCommand& message, SingleCommand& command)
{
    command.type = static_cast<OperateCommandType>(message.command_type());
    command.subType = message.sub_command_type();
    command.pingType = static_cast<int32_t>(message.ping_type());
    command.startTime = message.start_time();

    // The buttons may come without their argument: it is 0 then.
    const int count = ArgumentCount(command.type, command.subType);
    // A negative count means an unknown kind, and is refused even for these. A joystick command
    // with 2 of its 3 arguments is refused too, but a skill with none passes.
    const bool mayLack = command.type == OperateCommandType::Operation || command.type == OperateCommandType::Skill;
    if (count < 0 || (message.args_size() < count && !mayLack))
        return false;
    // The smaller count guards both ends: a skill without arguments copies min(1, 0) = 0 values,
    // and a joystick command with 5 copies only its 3. What is not copied keeps the value that the
    // caller's command came with, so the caller passes a fresh one.
    std::copy_n(message.args().begin(), std::min(count, message.args_size()), command.args.begin());
    return true;
}

/// Reads a frame notice, or a stored step, which has the same fields under another name.
void ReadStep(int32_t step, const google::protobuf::RepeatedPtrField<ProtoComm::MultiFightFrameData>& seats,
              int32_t chefCount, int64_t receiveTime, BattleFrame& frame)
{
    frame.step = step;
    frame.Clear();
    for (const ProtoComm::MultiFightFrameData& seat : seats)
    {
        if (!seat.has_operate_command())
            continue;
        // With 4 chefs the valid seats are 0 to 3. The index comes from the message, so it is
        // checked before the frame sees it.
        if (seat.seat_index() < 0 || seat.seat_index() >= chefCount)
        {
            Debugger::LogWarning("Skipped seat {0} in step {1}: there are {2}", seat.seat_index(), step, chefCount);
            continue;
        }

        // AddCommand takes no seat, so the seat has to be added before its commands. It stays in
        // the frame even if all of them are skipped.
        frame.AddSeat(seat.seat_index());
        for (const ProtoComm::SingleCommand& message : seat.operate_command().cmds())
        {
            SingleCommand command;
            command.receiveTime = receiveTime;
            if (ReadCommand(message, command))
                frame.AddCommand(command);
            else
                Debugger::LogWarning("Skipped a command of seat {0} in step {1}: type {2}, sub type {3}, {4} arguments",
                                     seat.seat_index(), step, message.command_type(), message.sub_command_type(),
                                     message.args_size());
        }
    }
}

void ReadHero(const ProtoComm::PlayerInfo& player, MatchMember& member)
{
    const auto& heroes = player.hero_system_info().hero_info_map();
    const auto hero = heroes.find(member.heroId);
    // A fighter whose chosen hero is not in the map keeps the skin, potentials and pendants of a
    // new record.
    if (hero == heroes.end())
        return;
    member.skinId = hero->second.cur_skin_id();
    // Looking the slots up by number puts the active potentials in slot order, whatever order the
    // map has. Empty or inactive slots leave no gap in the list.
    for (int32_t slot = 1; slot <= 6; slot++)
    {
        const auto potential = hero->second.potential_info().find(slot);
        if (potential != hero->second.potential_info().end() &&
            potential->second.potential_state() == ProtoComm::POTENTIAL_STATE_TYPE_ACTIVE)
            member.potentialIds.push_back(potential->second.potential_id());
    }

    const auto& skins = player.hero_skin_system_info().hero_skin_info_map();
    // Relies on the skinId that was read from the hero just above.
    const auto skin = skins.find(member.skinId);
    if (skin == skins.end())
        return;
    member.isAdvancedSkin = skin->second.advanced();
    // A protobuf map's iteration order is not deterministic.
    for (const auto& [part, pendant] : std::map(skin->second.pendants().begin(), skin->second.pendants().end()))
        member.pendantIds.push_back(pendant);
}

MatchMember ReadMember(const ProtoComm::FighterInfo& fighter)
{
    const ProtoComm::PlayerInfo& player = fighter.player_info();
    MatchMember member;
    member.playerId = player.account_info().uid();
    member.nickname = player.role_info().nickname();
    member.gender = player.role_info().gender();
    member.level = player.role_info().role_level();
    member.rankGradeId = player.fight_data_info().rank_grade_id();
    member.team = fighter.team_flag();
    member.isRobot = fighter.is_robot();
    member.robotId = fighter.robot_id();
    member.heroId = player.fight_data_info().fight_hero_id();
    // Must follow the line that sets heroId, since ReadHero looks the hero up by it.
    ReadHero(player, member);
    for (const ProtoComm::CPropInfo& property : player.fight_data_info().cprop())
        member.properties.push_back(
            {property.cprop_id(),
             {property.cprop_b(), property.cprop_bd(), property.cprop_bp(), property.cprop_d(), property.cprop_p()}});
    // The level is taken over only for an enabled advanced pass; otherwise the member keeps its
    // default.
    if (player.battle_pass_system_info().enable_advanced())
        member.battlePassLevel = player.battle_pass_system_info().level();
    member.nobleExpireTimestamp = player.noble_system_info().expire_timestamp();
    return member;
}

MatchInfo ToPlain(const ProtoComm::MatchInfo& message)
{
    // A frame rate outside 1 to 1000 is ignored, and the record keeps the one it was made with.
    // That way a rate of 0 cannot become a divisor.
    MatchInfo match;
    match.battleId = message.battle_id();
    match.randSeed = message.rand_seed();
    // A step's length is a second divided by this.
    if (message.frames_per_second() >= 1 && message.frames_per_second() <= 1000)
        match.framesPerSecond = message.frames_per_second();
    match.isRandBattle = message.is_rand_battle();
    match.matchType = message.match_type();
    match.specFightMode = message.spec_fight_mode();
    match.warmBattleType = message.warm_battle_type();
    match.pveStageId = message.pve_stage_id();
    match.pveDifficulty = message.pve_stage_difficulty();
    match.startTime = message.start_time();
    match.battleUid = message.battle_uid();
    match.battleKey = message.battle_key();
    match.battleHandle = message.battle_handle();
    match.fightServerId = message.fight_svr_id();
    match.serverIp = message.ip();
    match.serverRegion = message.server_region();
    match.serverProvider = message.server_provider();
    for (const ProtoComm::FighterInfo& fighter : message.fighter())
        match.members.push_back(ReadMember(fighter));
    return match;
}

} // namespace

bool BattleCodec::ReadFrame(const Envelope& notice, int32_t chefCount, int64_t receiveTime, BattleFrame& frame)
{
    const ProtoPkg::CSBody* body = notice.BodyOf(ProtoPkg::CSBody::kBattleFrameNtf);
    // The frame is not touched on this path, so it still holds whatever the caller had in it.
    if (!body)
        return false;
    const ProtoPkg::BattleFrameNtf& message = body->battle_frame_ntf();
    ReadStep(message.frame(), message.battle_frame_data(), chefCount, receiveTime, frame);
    return true;
}

std::vector<BattleFrame> BattleCodec::ReadHistory(const Envelope& reply, int32_t chefCount)
{
    std::vector<BattleFrame> frames;
    // The steps get a receive time of 0, unlike those of a live notice. An envelope with another
    // body gives an empty list, the same as a reply without steps.
    if (const ProtoPkg::CSBody* body = reply.BodyOf(ProtoPkg::CSBody::kGetHistoryFrameRsp))
        for (const ProtoPkg::BattleFrameNtf& message : body->get_history_frame_rsp().battle_frame_ntf_array())
            ReadStep(message.frame(), message.battle_frame_data(), chefCount, 0, frames.emplace_back());
    return frames;
}

bool BattleCodec::DecodeFrame(std::string_view bytes, int32_t chefCount, BattleFrame& frame)
{
    Scratch scratch;
    auto& message = scratch.Make<ProtoComm::BattleFrameInfo>();
    // Parsing comes before ReadStep clears the frame, so malformed bytes leave the caller's frame
    // as it was.
    if (!TextRepair::Parse(message, bytes))
        return false;
    ReadStep(message.frame(), message.fight_frame_data(), chefCount, 0, frame);
    return true;
}

void BattleCodec::EncodeFrame(const BattleFrame& frame, std::string& bytes)
{
    Scratch scratch;
    auto& message = scratch.Make<ProtoComm::BattleFrameInfo>();
    message.set_frame(frame.step);
    for (size_t i = 0; i < frame.SeatCount(); i++)
    {
        const SeatCommands seat = frame.Seat(i);
        ProtoComm::MultiFightFrameData& entry = *message.add_fight_frame_data();
        entry.set_seat_index(seat.seat);
        // Asking for the mutable message marks it as present even when the seat has no commands.
        // ReadStep skips seats without it, so this keeps an idle seat in the step when it is read
        // back.
        ProtoComm::OperateCommand& commands = *entry.mutable_operate_command();
        for (const SingleCommand& command : seat.commands)
            WriteCommand(command, *commands.add_cmds());
    }
    message.SerializeToString(&bytes);
}

void BattleCodec::WriteCommand(const SingleCommand& command, ProtoComm::SingleCommand& message)
{
    message.set_command_type(static_cast<int32_t>(command.type));
    message.set_sub_command_type(command.subType);
    // Writes exactly as many arguments as ReadCommand expects: 2 for a ping, and none for an
    // unknown kind, whose count is -1. A skill that was read without its argument is written with
    // an explicit 0.
    for (int i = 0; i < ArgumentCount(command.type, command.subType); i++)
        message.add_args(command.args[i]);
    message.set_start_time(command.startTime);
    message.set_ping_type(command.pingType);
}

std::optional<MatchInfo> BattleCodec::ReadMatch(const Envelope& notice)
{
    const ProtoPkg::CSBody* body = notice.BodyOf(ProtoPkg::CSBody::kMakeMatchNtf);
    // Reading an absent protobuf field yields a default message rather than an error, so without
    // this check a notice without a match would become a match full of defaults.
    if (!body || !body->make_match_ntf().has_match_info())
        return std::nullopt;
    return ToPlain(body->make_match_ntf().match_info());
}

std::optional<MatchInfo> BattleCodec::DecodeMatch(std::string_view bytes)
{
    ProtoComm::MatchInfo message;
    // Zero bytes are a valid protobuf encoding of a message with nothing set, so emptiness has to
    // be tested apart from parsing.
    if (bytes.empty() || !TextRepair::Parse(message, bytes))
        return std::nullopt;
    return ToPlain(message);
}

} // namespace brigade

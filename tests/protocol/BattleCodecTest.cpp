/*
 * Checks how battle traffic turns into structs and back. Packets are written as protobuf text,
 * decoded by an Envelope and handed to BattleCodec, whose result is compared field by field; in
 * the other direction the encoded bytes must equal those of a message parsed from text. Steps,
 * histories and matches are read, steps are also stored as bytes, and BattleRequest builds what
 * the client sends. The number passed to ReadFrame, ReadHistory and DecodeFrame behind their input
 * is how many seats the battle has, so valid seats run from 0 to one less.
 */
#include "protocol/BattleCodec.h"

#include "protocol/BattleRequest.h"
#include "protocol/MessageText.h"
#include "support/CapturedLog.h"

#include <gmock/gmock.h>

namespace brigade
{

using testing::ElementsAre;

// A command that cannot be run must vanish whole, with a warning, and must not take its neighbour
// along. Each row is pasted in front of a second, valid command, which has to survive in both
// outcomes.
TEST(BattleCodec, SkipsWholeWhatNoClientCanRun)
{
    // Arguments come out as exactly three: a fourth is cut off, and absent ones become 0 where the
    // command type allows it. Type 1 needs all three, type 5 needs one, or two with sub type 1;
    // with fewer, the command is skipped. So "5 args: 7" gives {7, 0, 0}, while a bare 5 gives
    // nothing.
    const struct
    {
        const char* command;
        std::vector<int32_t> args; ///< empty: skipped
    } cases[] = {
        {"command_type: 1 args: [-707, 707, 120]", {-707, 707, 120}},
        {"command_type: 1 args: [-707, 707, 120, 9]", {-707, 707, 120}},
        {"command_type: 1 args: [-707, 707]", {}},
        {"command_type: 2 args: 10050", {10050, 0, 0}},
        {"command_type: 2", {0, 0, 0}},
        {"command_type: 3", {0, 0, 0}},
        {"command_type: 4 sub_command_type: 1", {0, 0, 0}},
        {"command_type: 5 args: 7", {7, 0, 0}},
        {"command_type: 5", {}},
        {"command_type: 5 sub_command_type: 1 args: [10001, 10050]", {10001, 10050, 0}},
        {"command_type: 5 sub_command_type: 1 args: 10001", {}},
        {"command_type: 5 sub_command_type: 2 args: [10001, 10050]", {}},
        {"command_type: 6 sub_command_type: 1", {0, 0, 0}},
        {"args: 1", {}},
        {"command_type: 7 args: 1", {}},
        {"command_type: -1", {}},
    };
    for (const auto& [command, args] : cases)
    {
        SCOPED_TRACE(command);
        // A fresh log for each row, or the warning of an earlier skipped row would still be found
        // in a later one.
        CapturedLog log;
        Envelope notice;
        ASSERT_TRUE(notice.Decode(Packet("head { cmd: 2 } cs_body { battle_frame_ntf { frame: 9 battle_frame_data {"
                                         "  seat_index: 1 operate_command { cmds {" +
                                         std::string(command) +
                                         "} cmds { command_type: 4 start_time: 5 recv_time: 3 } } } } }")));
        BattleFrame frame;
        // Two seats make seat 1 valid. 1234 is the local time of arrival, which reappears below as
        // receiveTime.
        ASSERT_TRUE(BattleCodec::ReadFrame(notice, 2, 1234, frame));

        EXPECT_EQ(frame.step, 9);
        ASSERT_EQ(frame.SeatCount(), 1);
        const SeatCommands seat = frame.Seat(0);
        EXPECT_EQ(seat.seat, 1);
        ASSERT_EQ(seat.commands.size(), args.empty() ? 1 : 2) << "the next command runs";
        EXPECT_EQ(log.Has(LogLevel::Warning, "seat 1 in step 9"), args.empty());
        // In a skipped row commands[0] is already the follower, whose arguments say nothing about
        // the row.
        if (!args.empty())
        {
            EXPECT_THAT(seat.commands[0].args, testing::ElementsAreArray(args));
        }
        // The last command is the follower in both outcomes. Its start time of 5 passes through,
        // while its recv_time of 3 gives way to the 1234 handed in.
        EXPECT_EQ(seat.commands.back().startTime, 5);
        EXPECT_EQ(seat.commands.back().receiveTime, 1234) << "our own clock, not the server's";
    }
}

// Of the five entries in step 3 only seats 2 and 0 remain. With three seats, 3 and -1 are out of
// range, and seat 1 has no operate_command, which means that it did not act. An empty
// operate_command does count as acting.
TEST(BattleCodec, KeepsTheSeatsThatActed)
{
    CapturedLog log;
    Envelope reply;
    ASSERT_TRUE(
        reply.Decode(Packet("head { cmd: 5018 } cs_body { get_history_frame_rsp {"
                            "  battle_frame_ntf_array { frame: 3"
                            "    battle_frame_data { seat_index: 2 operate_command { cmds { command_type: 4 } } }"
                            "    battle_frame_data { seat_index: 3 operate_command {} }"
                            "    battle_frame_data { seat_index: -1 operate_command {} }"
                            "    battle_frame_data { seat_index: 1 }"
                            "    battle_frame_data { operate_command {} } }"
                            "  battle_frame_ntf_array { frame: 4 } } }")));
    const std::vector<BattleFrame> frames = BattleCodec::ReadHistory(reply, 3);

    ASSERT_EQ(frames.size(), 2);
    EXPECT_EQ(frames[0].SeatCount(), 2);
    EXPECT_EQ(frames[0].Seat(0).seat, 2);
    // The last entry names no seat_index, and protobuf reads an absent number as 0.
    EXPECT_EQ(frames[0].Seat(1).seat, 0);
    EXPECT_EQ(frames[0].Seat(1).commands.size(), 0) << "a seat without commands still acted";
    // Three entries were dropped but two lines logged, so one kind of drop is silent.
    EXPECT_EQ(log.lines.size(), 2);
    // A step in which nobody acted is still a step and must not be left out of the history.
    EXPECT_EQ(frames[1].step, 4);
    EXPECT_EQ(frames[1].SeatCount(), 0);

    BattleFrame untouched;
    // The reply carries a history, not a single frame, so ReadFrame has to refuse it.
    EXPECT_FALSE(BattleCodec::ReadFrame(reply, 3, 0, untouched));
}

// The stored form must match BattleFrameInfo byte for byte, and survive a round trip.
TEST(BattleCodec, StoresStepsAsBytes)
{
    BattleFrame frame;
    frame.step = 120;
    // AddSeat opens a seat and the AddCommand calls after it fill that seat, so the order of these
    // calls matters: both commands belong to seat 0, and seat 3 stays empty.
    frame.AddSeat(0);
    frame.AddCommand({.type = OperateCommandType::Joystick, .args = {707, -707, 42}});
    frame.AddCommand({.type = OperateCommandType::Signal, .subType = 1, .args = {10001, 10050}, .pingType = 2});
    frame.AddSeat(3);
    // Old contents show that EncodeFrame replaces the string instead of appending to it.
    std::string bytes = "old";
    BattleCodec::EncodeFrame(frame, bytes);

    // Seat 0 has no seat_index in the text because the default value is not written. Seat 3 keeps
    // an empty operate_command, which tells a seat that acted from one that did not.
    EXPECT_EQ(bytes,
              FromText<ProtoComm::BattleFrameInfo>(
                  "frame: 120 fight_frame_data { operate_command { cmds { command_type: 1 args: [707, -707, 42] }"
                  "  cmds { command_type: 5 sub_command_type: 1 args: [10001, 10050] ping_type: 2 } } }"
                  "fight_frame_data { seat_index: 3 operate_command {} }")
                  .SerializeAsString());

    BattleFrame read;
    // A leftover seat: if DecodeFrame did not clear the frame first, seat 9 would turn up in the
    // second encoding.
    read.AddSeat(9);
    ASSERT_TRUE(BattleCodec::DecodeFrame(bytes, 4, read));
    std::string again;
    BattleCodec::EncodeFrame(read, again);
    EXPECT_EQ(again, bytes);
    // Without its last byte the final record is shorter than its length says, and the parse must
    // fail rather than return half a step.
    EXPECT_FALSE(BattleCodec::DecodeFrame(bytes.substr(0, bytes.size() - 1), 4, read));
}

// One request object is used over and over, so whatever the previous call put into it must be
// gone: a command travels without a hash, and a hash without a command.
TEST(BattleCodec, RequestsCarryEitherACommandOrAHash)
{
    BattleRequest request;
    const auto sent = [](const Envelope& envelope)
    {
        std::string packet;
        envelope.Encode(packet);
        return packet;
    };

    // The second round matters most. Only there does a command follow a status, and a repeated
    // command would show up twice if the list were not emptied.
    for (int repeat = 0; repeat < 2; repeat++)
    {
        EXPECT_EQ(sent(request.WithCommand({.type = OperateCommandType::Joystick, .args = {-707, 707, 120}})),
                  Packet("head { cmd: 3 } cs_body { proc_battle_req { operate_command {"
                         "  cmds { command_type: 1 args: [-707, 707, 120] } } } }"));
        EXPECT_EQ(
            sent(request.WithStatus(30, 300)),
            Packet("head { cmd: 3 } cs_body { proc_battle_req { frame_status { frame: 30 status_hash: 300 } } }"));
    }
}

TEST(BattleCodec, ReadsTheMatchAndItsMembers)
{
    // The skin is found by a chain of keys: fight_hero_id 101 picks the hero, its cur_skin_id 2001
    // picks the skin record, and that one holds the pendants. Map entries are out of order on
    // purpose, since the results are expected in order of their keys.
    const std::string match = R"(
        battle_id: 12 rand_seed: -5 frames_per_second: 15 battle_uid: 18446744073709551615 server_region: "eu"
        fighter {
          team_flag: 1
          player_info {
            account_info { uid: 77 }
            role_info { nickname: "cook" role_level: 9 gender: 2 }
            fight_data_info { rank_grade_id: 4 fight_hero_id: 101 cprop { cprop_id: 9 cprop_b: 100 cprop_bp: 2500 } }
            hero_system_info { hero_info_map { key: 101 value { cur_skin_id: 2001
              potential_info { key: 6 value { potential_state: 3 potential_id: 66 } }
              potential_info { key: 2 value { potential_state: 3 potential_id: 22 } }
              potential_info { key: 1 value { potential_state: 2 potential_id: 11 } }
              potential_info { key: 7 value { potential_state: 3 potential_id: 77 } } } } }
            hero_skin_system_info { hero_skin_info_map { key: 2001 value { advanced: true
              pendants { key: 4 value: 1004 } pendants { key: 1 value: 1001 } pendants { key: 3 value: 1003 } } } }
            battle_pass_system_info { level: 12 }
            noble_system_info { expire_timestamp: 1700000000 } } }
        fighter { team_flag: 2 is_robot: true robot_id: 1001
          player_info { battle_pass_system_info { level: 12 enable_advanced: true } } })";
    Envelope notice;
    ASSERT_TRUE(notice.Decode(Packet("head { cmd: 9004 } cs_body { make_match_ntf { match_info {" + match + "} } }")));
    const std::optional<MatchInfo> read = BattleCodec::ReadMatch(notice);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->battleId, 12);
    EXPECT_EQ(read->randSeed, -5);
    EXPECT_EQ(read->framesPerSecond, 15);
    EXPECT_EQ(read->battleUid, UINT64_MAX);
    EXPECT_EQ(read->serverRegion, "eu");
    ASSERT_EQ(read->members.size(), 2);

    const MatchMember& player = read->members[0];
    EXPECT_EQ(player.playerId, 77);
    EXPECT_EQ(player.nickname, "cook");
    EXPECT_EQ(player.skinId, 2001);
    EXPECT_TRUE(player.isAdvancedSkin);
    EXPECT_THAT(player.pendantIds, ElementsAre(1001, 1003, 1004));
    // Only state 3 counts, which drops 11. Keys 2 and 6 give 22 and 66 in that order, and key 7 is
    // left out although its state is 3.
    EXPECT_THAT(player.potentialIds, ElementsAre(22, 66));
    ASSERT_EQ(player.properties.size(), 1);
    // Absent parts stay 0 in their places, so 2500 remains third and does not move up behind 100.
    EXPECT_THAT(player.properties[0].parts, ElementsAre(100, 0, 2500, 0, 0));
    // Both members have level 12, but a level counts only with enable_advanced; without it the
    // value is -1.
    EXPECT_EQ(player.battlePassLevel, -1);
    EXPECT_EQ(player.nobleExpireTimestamp, 1700000000);

    const MatchMember& robot = read->members[1];
    EXPECT_TRUE(robot.isRobot);
    EXPECT_EQ(robot.robotId, 1001);
    EXPECT_EQ(robot.skinId, 0);
    EXPECT_EQ(robot.battlePassLevel, 12);

    // An absent, negative or too high pace falls back to 30 instead of making the match
    // unreadable; the 15 above is kept as it is.
    for (const char* pace : {"battle_id: 12", "frames_per_second: -1", "frames_per_second: 1001"})
        EXPECT_EQ(BattleCodec::DecodeMatch(FromText<ProtoComm::MatchInfo>(pace).SerializeAsString())->framesPerSecond,
                  30);
    ASSERT_TRUE(notice.Decode(Packet("head { cmd: 9004 } cs_body { make_match_ntf {} }")));
    // A notice without match_info gives no match at all, rather than one full of defaults.
    EXPECT_FALSE(BattleCodec::ReadMatch(notice));
    EXPECT_FALSE(BattleCodec::DecodeMatch(""));
}

} // namespace brigade

#include "support/EncodedMessage.h"

#include <google/protobuf/descriptor.h>
#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

namespace brigade
{

TEST(Schemas, EncodeAsTheServersDo)
{
    const struct
    {
        const char* message;
        const char* text;
        const char* bytes;
        const char* received = nullptr; ///< what a peer may send instead
    } cases[] = {
        // An empty message still names the command; keys take up to three bytes.
        {"ProtoPkg.Msg", "head { cmd: 3 } cs_body { proc_battle_req {} }", "0A 02 08 03 12 02 1A 00"},
        {"ProtoPkg.Msg", "head { cmd: 5017 seq: 1000 } cs_body { get_history_frame_req {} }",
         "0A 06 08 99 27 18 E8 07 12 04 CA B9 02 00"},
        {"ProtoPkg.CSBody", "cs_start_cmd: 0", "08 00"},
        {"ProtoPkg.CSBody", "cs_end_cmd: -1", "F8 F0 04 FF FF FF FF FF FF FF FF FF 01"},
        // Of two commands in one body the later one counts.
        {"ProtoPkg.CSBody", "battle_frame_ntf { frame: 120 }", "12 02 08 78", "1A 00 12 02 08 78"},

        // Arguments are zigzag and packed, and may come one by one; the list around them has the number 8.
        {"ProtoComm.OperateCommand", "cmds { command_type: 1 args: [707, -707, 42] }",
         "42 09 08 01 22 05 86 0B 85 0B 54", "42 0A 08 01 20 86 0B 20 85 0B 20 54"},
        {"ProtoComm.MultiFightFrameData", "operate_command {}", "12 00"},
        {"ProtoComm.FrameStatus", "status_hash: 9223372036854775808", "10 80 80 80 80 80 80 80 80 80 01"},
        {"ProtoComm.FighterTask", "score_over_opponent: -5 pve_star_index: [1, 3]",
         "08 FB FF FF FF FF FF FF FF FF 01 AA 02 02 01 03"},

        // Maps: of numbers, of records, with wide keys; the later of two entries counts.
        {"ProtoComm.FightDataInfo", "rank_grade_fight_rank_count_map { key: 3 value: 7 }", "6A 04 08 03 10 07",
         "6A 04 08 03 10 01 6A 04 08 03 10 07"},
        {"ProtoComm.FightDataInfo", "recently_fighter_info_map { key: 5 value { uid: 5 fight_together_count: 2 } }",
         "DA 01 08 08 05 12 04 08 05 10 02"},
        {"ProtoComm.ProsecuteUserInfo", "prosecute_user_info_map { key: 18446744073709551615 value {} }",
         "0A 0D 08 FF FF FF FF FF FF FF FF FF 01 12 00"},
        {"ProtoPkg.UpdateRestaurantFurnitureReq",
         "restaurant_id: 1 restaurant_plane_info_map { key: 2 value { plane_id: 2 } }",
         "08 01 12 06 08 02 12 02 08 02"},

        // Bytes keep their empty elements, which belong to the keys beside them.
        {"ProtoComm.UpdateMapMessageInfo", "tag1: 5 tag2: 1 map_key: [7, 9] str: '\\001' str: ''",
         "08 05 10 01 1A 02 07 09 22 01 01 22 00", "08 05 10 01 18 07 18 09 22 01 01 22 00"},
        // A member of the one oneof is written at 0 too.
        {"ProtoComm.MailInfo", "mail_id: 1 mail_prop_id: 0", "08 01 30 00", "08 01 38 05 30 00"},

        // Numbers and types that are easily taken for others.
        {"ProtoComm.LimitSystemInfo",
         "limit_exp_info { last_timestamp: 5 } limit_currency_map { key: 1 value { cur_accumulated_currency: 7 } }",
         "0A 02 08 05 12 06 08 01 12 02 10 07"},
        {"ProtoComm.CampSystemInfo", "time_id: 4294967296", "08 80 80 80 80 10"},
        {"ProtoComm.LoginAwardSystemInfo", "seven_days_login_info { total_days: 3 already_get_award_info: [1, 2] }",
         "12 06 10 03 1A 02 01 02"},
        {"ProtoPkg.ChatSendReq", "chat_type: 4 target_uid: 5", "08 04 10 05"},
        {"ProtoPkg.ChatAccuseReq", "chat_type: 4 target_uid: 5", "08 05 10 04"},
        {"ProtoPkg.PayReq", "pay_id: 5 pay_extra_id: 9", "10 05 18 09"},
        {"ProtoPkg.CancelPayReq", "pay_seq: 4294967295", "08 FF FF FF FF 0F"},

        // What a newer server adds comes back behind the rest.
        {"ProtoComm.AccountInfo", nullptr, "10 01 38 05", "38 05 10 01"},
        {"ProtoPkg.CSBody", nullptr, "BA B8 02 01 78", "BA B8 02 01 78"},
    };
    for (const auto& example : cases)
    {
        SCOPED_TRACE(std::string(example.message) + " " + example.bytes);
        const auto message = MakeMessage(example.message);
        ASSERT_TRUE(message);
        if (example.text)
        {
            ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(example.text, message.get()));
            EXPECT_EQ(Hexadecimal(message->SerializeAsString()), example.bytes);
        }
        for (const char* received : {example.bytes, example.received})
        {
            if (!received)
                continue;
            EXPECT_TRUE(message->ParseFromString(Bytes(received)));
            EXPECT_EQ(Hexadecimal(message->SerializeAsString()), example.bytes);
        }
    }
}

TEST(Schemas, AreBuiltInEvenIfNoOtherImportsThem)
{
    for (const char* schema : {"cs_lucky_spin", "cs_mission", "cs_new_year", "cs_prosecute", "cs_telent"})
        EXPECT_TRUE(google::protobuf::DescriptorPool::generated_pool()->FindFileByName(std::string(schema) + ".proto"))
            << schema;
}

} // namespace brigade

/*
 * Checks that messages made by name are written as exactly the expected bytes and read back from
 * them. Each case gives a message type, its content in protobuf's text format, and the bytes in
 * hexadecimal; one loop tries both directions.
 */
#include "support/EncodedMessage.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

namespace brigade
{

TEST(Encoding, OfRecordsIsThatOfTheTableFiles)
{
    // A field begins with its number times 8 plus its wire type: 0A is field 1 with a length after
    // it. Larger values go 7 bits at a time, lowest first, so 300 is AC 02, and the tag A0 06 is
    // 800, field 100 as a plain number.
    constexpr struct
    {
        const char* message;
        const char* text;
        const char* bytes;
    } cases[] = {
        // Defaults take no space, but an element or a record that is there does.
        {"RES.PB_ActivityOption", "", ""},
        {"RES.PB_ActivityOptionArray", "items {}", "0A 00"},
        {"RES.PB_HeroSkinProp", "convert_asset {}", "F2 01 00"},
        {"RES.PB_BattlePassOption", "battle_pass_option_type_key: BATTLE_PASS_OPTION_MAX_LEVEL", "08 07"},
        {"PB_AFXData.PB_AFXEffect", "position {}", "1A 00"},

        // Fields come in the order of their numbers.
        {"RES.PB_BattlePassLevel", "season_key: 3 level_key: 1", "08 01 40 03"},
        {"RES.PB_Report", R"(id_key: 3 key_name: "ab")", "2A 02 61 62 A0 06 03"},
        {"RES.PB_HeroSkinProp", "Id_key: 7 Rarity: 3", "08 07 90 01 03"},
        {"RES.PB_HeroSkinProp", "HeroId: 2 Order: 1 Prop {}", "10 02 42 00 48 01"},
        {"RES.PB_TutorialRes", R"(type_key: TutorialResType_Arrow name_key: "a" resId: 5)", "08 01 12 01 61 18 05"},

        // Lists of numbers are packed.
        {"RES.PB_BattlePassSeason", "quest_id: [1, 2]", "1A 02 01 02"},
        {"RES.PveChapterStages", "stage_id: [3, 5, 300]", "12 04 03 05 AC 02"},
        {"PB_MapStationData.PB_MapItem", "passable_teams: [1, 2]", "52 02 01 02"},
        {"PB_AIStrategyData.PB_AIStrategy", "step: 1 condition: [3, 4] action: 7 true_step: 2",
         "08 01 12 02 03 04 18 07 20 02"},

        // Numbers take as many bytes as they need, negative ones ten.
        {"RES.EndlessOptionArray", "items { id_key: 13 value: 180 }", "0A 05 08 0D 10 B4 01"},
        {"RES.PB_PayOption", "type_key: 3 value: 4294967296", "08 03 10 80 80 80 80 10"},
        {"PB_MapStationData.PB_MapDataVec3", "X: -1", "08 FF FF FF FF FF FF FF FF FF 01"},
        {"PB_AFXData.PB_AFXVector", "x: 1", "0D 00 00 80 3F"},
        {"RES.PveChapter", "locked: true", "40 01"},
        {"RES.PB_GuideClient", "hide_mask: true", "98 01 01"},
        {"RES.PveStageDifficultyInfo", "pve_stage_difficulty_key: 7", "10 07"},
    };
    for (const auto& [name, text, bytes] : cases)
    {
        SCOPED_TRACE(name);
        const auto message = MakeMessage(name);
        // A failed ASSERT ends the whole test, so the later cases do not run; the trace tells
        // which message it was.
        ASSERT_TRUE(google::protobuf::TextFormat::ParseFromString(text, message.get()));
        EXPECT_EQ(Hexadecimal(message->SerializeAsString()), bytes);

        const auto read = MakeMessage(name);
        // Reading starts from the expected bytes and not from those just written, so a mistake in
        // writing cannot hide the same one in reading.
        ASSERT_TRUE(read->ParseFromString(Bytes(bytes)));
        EXPECT_EQ(read->DebugString(), message->DebugString());
    }
}

} // namespace brigade

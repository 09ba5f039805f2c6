/*
 * Runs the DataManager against small table packages written in protobuf text form. A test adds
 * tables, calls Open to make them the current package, and then asks for rows, which are loaded on
 * demand and handed out as pointers into the loaded table. The manager is one shared instance, so
 * what a test sees depends on the last Open and on whether someone holds the tables. Failed
 * lookups give null and a log line, so many tests check the captured log as closely as the rows.
 */
#include "config/DataManager.h"

#include "support/CapturedLog.h"
#include "support/PackedTables.h"

#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"
#include "common.pb.h"
#include "element.pb.h"
#include "item.pb.h"
#include "language.pb.h"
#include "text.pb.h"
#include "tutorial.pb.h"

#include <gmock/gmock.h>

namespace brigade
{

namespace
{

using testing::ElementsAre;

DataManager& Data()
{
    return *DataManager::Instance();
}

// Lists the keys in the order in which the table hands out its rows, so a test can check order and
// dropped rows at once.
template <class Row>
std::vector<int> Ids()
{
    std::vector<int> ids;
    for (const Row& row : Data().GetIntALL<Row>())
        ids.push_back(row.id_key());
    return ids;
}

} // namespace

TEST(DataManager, KnowsARecordWithItsKeysForEachTable)
{
    using google::protobuf::DescriptorPool;
    // The registry names records and key fields as plain strings, which the compiler can't check.
    // Looking them up in the descriptors linked into the program finds a misspelt or renamed one
    // here, not at the first lookup in a running game.
    for (const TableEntry& entry : RegisteredTables())
    {
        SCOPED_TRACE(entry.table);
        const auto* record =
            DescriptorPool::generated_pool()->FindMessageTypeByName(std::string("RES.") + entry.record);
        // Has to end the test at once, since the next checks call through this pointer.
        ASSERT_TRUE(record);
        // An entry without a key name is checked for a field with number 1 instead.
        EXPECT_TRUE(entry.key ? record->FindFieldByName(entry.key) : record->FindFieldByNumber(1));
        EXPECT_TRUE(!entry.subKey || record->FindFieldByName(entry.subKey));
    }
}

TEST(DataManager, FindsRowsByEveryShapeOfKey)
{
    PackedTables tables;
    tables.AddTable("station", "items { type: CONTAINER_TYPE_STOVE to_warn_speed: 5 }");
    tables.AddTable("device", "items { name_key: 'Phone X' Level: Max }");
    // Both rows have the id 1001, so only the pair of type and id tells the bun from the chef.
    tables.AddTable("asset_prop", "items { asset_type_key: ASSET_TYPE_ITEM asset_id_key: 1001 name: 'bun' }"
                                  "items { asset_type_key: ASSET_TYPE_HERO asset_id_key: 1001 name: 'chef' }");
    // The same with a text as the second key: two rows are named 'pot', and the type decides.
    tables.AddTable("tutorial_res", "items { type_key: TutorialResType_Arrow name_key: 'pot' resId: 1 }"
                                    "items { type_key: TutorialResType_Panel name_key: 'pot' resId: 2 }");
    tables.Open();

    EXPECT_EQ(Data().Get<RES::PB_Station>(RES::CONTAINER_TYPE_STOVE)->to_warn_speed(), 5);
    EXPECT_EQ(Data().Get<RES::PB_Device>("Phone X")->level(), RES::Max);
    EXPECT_EQ(Data().Get<RES::PB_AssetProp>(RES::ASSET_TYPE_HERO, 1001)->name(), "chef");
    EXPECT_EQ(Data().Get<RES::PB_TutorialRes>(RES::TutorialResType_Panel, "pot")->resid(), 2);
    EXPECT_TRUE(Data().Has<RES::PB_Station>(RES::CONTAINER_TYPE_STOVE));
    EXPECT_FALSE(Data().Has<RES::PB_Station>(RES::CONTAINER_TYPE_SINK));
}

TEST(DataManager, GivesWholeTablesInTheOrderOfTheirFiles)
{
    PackedTables tables;
    // The keys run downwards so that a table sorted by key would fail the check for 5, 3.
    tables.AddTable("tip", "items { id_key: 5 } items { id_key: 3 }");
    tables.AddTable("device", "items { name_key: 'Phone X' }");
    // Key 2 appears twice with another row in between, so a group has to be gathered from rows
    // that are not neighbours.
    tables.AddTable("station_sakura", "items { id_key: 2 station_key: 9 } items { id_key: 1 station_key: 7 }"
                                      "items { id_key: 2 station_key: 4 }");
    tables.Open();

    CapturedLog log;
    const auto tips = Data().GetIntALL<RES::PB_Tip>();
    EXPECT_THAT(Ids<RES::PB_Tip>(), ElementsAre(5, 3));
    // Find by key and access by position lead to the same row object, not to a copy: key 3 stands
    // at position 1.
    EXPECT_EQ(tips.Find(3), &tips[1]);
    EXPECT_FALSE(tips.Find(4));
    EXPECT_EQ(Data().GetStringALL<RES::PB_Device>().size(), 1u);

    const auto trees = Data().GetDoubleIntALL<RES::PB_SakuraStation>();
    ASSERT_EQ(trees.size(), 3u);
    // The group holds pointers to the rows of the whole table, in file order, here positions 0 and
    // 2.
    EXPECT_THAT(Data().GetDoubleIntALL<RES::PB_SakuraStation>(2), ElementsAre(&trees[0], &trees[2]));
    // An unknown first key gives an empty group without a log line, unlike a failed Get.
    EXPECT_TRUE(Data().GetDoubleIntALL<RES::PB_SakuraStation>(3).empty());
    EXPECT_TRUE(Data().GetDoubleIntALL<RES::PB_SakuraStation>(-1).empty());
    EXPECT_TRUE(log.lines.empty());
}

TEST(DataManager, TellsWhatIsMissing)
{
    PackedTables tables;
    // The row has id 1 and id_key 7, and the lookup of 7 below misses: this table does not go by
    // id_key.
    tables.AddTable("battle_info", "items { id: 1 id_key: 7 }");
    tables.AddTable("device", "");
    tables.AddTable("station_sakura", "items { id_key: 1 station_key: 2 }");
    tables.Open();

    CapturedLog log;
    // The key -1 and an empty second key mean that nothing is wanted, so they give null in
    // silence. The table tutorial_res is not even in the package, which would be logged if the
    // call got as far as loading it.
    EXPECT_FALSE(Data().Get<RES::PB_BattleInfo>(-1));
    EXPECT_FALSE(Data().Get<RES::PB_SakuraStation>(-1, 2));
    EXPECT_FALSE(Data().Get<RES::PB_TutorialRes>(1, ""));
    EXPECT_TRUE(log.lines.empty());

    // Expects exactly one line, so a lookup that reports twice fails too, and then empties the log
    // for the next case.
    const auto expect = [&](LogLevel level, const char* text)
    {
        EXPECT_EQ(log.lines.size(), 1) << text;
        EXPECT_TRUE(log.Has(level, text)) << text;
        log.lines.clear();
    };
    EXPECT_FALSE(Data().Get<RES::PB_BattleInfo>(7));
    expect(LogLevel::Error, "_GetInt:PB_BattleInfo NO FIND key: 7");
    // Missing::IsWarning changes only the level of the line; the text and the null result stay the
    // same.
    EXPECT_FALSE(Data().Get<RES::PB_BattleInfo>(7, Missing::IsWarning));
    expect(LogLevel::Warning, "_GetInt:PB_BattleInfo NO FIND key: 7");
    EXPECT_FALSE(Data().Get<RES::PB_Device>("phone"));
    expect(LogLevel::Error, "_GetString:PB_Device NO FIND key: phone");
    // An empty text as the only key is an error even where a missing row is just a warning.
    EXPECT_FALSE(Data().Get<RES::PB_Device>("", Missing::IsWarning));
    expect(LogLevel::Error, "DBManager Get PB_Device ");
    // With two keys, the leniency covers only the second one. Nothing under the first key 9 is
    // still an error, while key 1 without the subkey 9 is a warning.
    EXPECT_FALSE(Data().Get<RES::PB_SakuraStation>(9, 2, Missing::IsWarning));
    expect(LogLevel::Error, "Get:PB_SakuraStation key: 9");
    EXPECT_FALSE(Data().Get<RES::PB_SakuraStation>(1, 9, Missing::IsWarning));
    expect(LogLevel::Warning, "Get:PB_SakuraStation key: 1 subkey: 9");
    // PB_UIView has no entry in the registry, so there is no file to look for; the message asks
    // for the table to be registered.
    EXPECT_FALSE(Data().Get<RES::PB_UIView>(1));
    expect(LogLevel::Error, "需要在DataManager@LoadPB的Init中Register表 RES.PB_UIView");

    // A file that is not there is asked for again each time.
    for (int time = 0; time < 2; ++time)
    {
        EXPECT_EQ(Data().GetIntALL<RES::PB_Skill>().size(), 0);
        expect(LogLevel::Error, "MISSING Data/@db/skill.bytes");
    }
}

TEST(DataManager, ReadsWhatItCanOfADamagedTable)
{
    PackedTables tables;
    // Of two rows with key 3 the first stays and the second is dropped with an error. The row
    // without fields is kept under key 0, the protobuf default, so four rows become three.
    tables.AddTable(
        "tip", "items { id_key: 3 tips: 'first' } items { id_key: 2 } items { id_key: 3 tips: 'second' } items {}");
    // The space after the last escape matters in C++: a hex escape takes in every hex digit that
    // follows, so the letter d or a directly behind it would become part of the number.
    tables.AddTableFile("res", "\x0A\x7F damaged");
    tables.AddTableFile("res_sprite", "\x0A\x07\x08\x05\x22\x03 a\xE4");
    tables.Open();

    CapturedLog log;
    EXPECT_THAT(Ids<RES::PB_Tip>(), ElementsAre(3, 2, 0));
    EXPECT_EQ(Data().Get<RES::PB_Tip>(3)->tips(), "first");
    EXPECT_TRUE(log.Has(LogLevel::Error, "tip"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "key 3"));

    // A file that can't be parsed gives no rows, and the error names its path. The program goes
    // on.
    EXPECT_FALSE(Data().Get<RES::PB_Res>(1));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Data/@db/res.bytes"));
    EXPECT_EQ(Data().Get<RES::PB_ResSprite>(5)->name(), " a?") << "a text that was cut inside a character";

    // The failure lasts only until the next Open, after which the replaced file is read afresh.
    tables.AddTable("res", "items { id_key: 1 }");
    tables.Open();
    EXPECT_TRUE(Data().Get<RES::PB_Res>(1));
}

TEST(DataManager, LinksRowsOfOtherTables)
{
    PackedTables tables;
    tables.AddTable("battle_order_config", "items { id: 4 formula_group_ids: 9 }");
    // Order 1 names one group that exists and one, 5, that doesn't; order 2 names none. Only the
    // missing 5 may be reported.
    tables.AddTable("order", "items { id_key: 1 order_group_id: 4 spec_order_group_id: 5 } items { id_key: 2 }");
    tables.AddTable("formulagroup", "items { id: 2 mat_array: 7 }");
    tables.AddTable("formula", "items { id_key: 1 formula_group_id: 2 } items { id_key: 2 formula_group_id: 3 }");
    tables.AddTable("bm_slotmachine_performance", "items { id: 1 element_id: 10 } items { id: 2 element_id: 20 }");
    // Performance 8 does not exist. It is left out and the others close up in their order, so the
    // ids 2, 8, 1 become an array of 2 and 1.
    tables.AddTable("bm_slotmachine",
                    "items { id: 1 gold_order_performance_id: [2, 8, 1] sliver_order_performance_id: 1 }");
    tables.AddTable("bm_endless_time", "items { id: 3 single_endless_time_config_array { begin_time: 60 } }");
    tables.AddTable("bm_overcondition",
                    "items { id_key: 6 condition_type: OVER_CONDITION_TYPE_SCORE tip_icon: 'cup' }");
    // What the three modes take of the same conditions: one with stars, one without, one without an id.
    const std::string conditions = "over_condition_param_array { condition_id: 6 condition_param: 100 star_param: 50 }"
                                   "over_condition_param_array { condition_id: 6 condition_param: 200 }"
                                   "over_condition_param_array { star_param: 1 }";
    tables.AddTable("bm_endless", "items { id_key: 1 time_config_group_id: 3 " + conditions + "}");
    tables.AddTable("bm_pve", "items { id_key: 1 " + conditions + "}");
    tables.AddTable("bm_school", "items { id_key: 1 " + conditions + "}");
    tables.Open();

    CapturedLog log;
    // The linked row is found inside the order itself, so callers need no second lookup. They do
    // have to check has_..., as a link to a missing row stays unset.
    EXPECT_THAT(Data().Get<RES::PB_Order>(1)->order_group().formula_group_ids(), ElementsAre(9));
    EXPECT_FALSE(Data().Get<RES::PB_Order>(1)->has_spec_order_group());
    EXPECT_TRUE(log.Has(LogLevel::Error, "PB_BattleOrderConfigGroup NO FIND key: 5"));
    EXPECT_FALSE(Data().Get<RES::PB_Order>(2)->has_order_group());
    EXPECT_FALSE(log.Has(LogLevel::Error, "key: 0")) << "an order without a group names none";

    EXPECT_THAT(Data().Get<RES::PB_Formula>(1)->formula_group().mat_array(), ElementsAre(7));
    EXPECT_FALSE(Data().Get<RES::PB_Formula>(2)->has_formula_group());

    const auto* machine = Data().Get<RES::PB_BMSlotMachine>(1);
    ASSERT_EQ(machine->gold_order_performance_array_size(), 2);
    EXPECT_EQ(machine->gold_order_performance_array(0).id(), 2);
    EXPECT_EQ(machine->gold_order_performance_array(1).id(), 1);
    EXPECT_EQ(machine->sliver_order_performance_array_size(), 1);

    const auto* endless = Data().Get<RES::PB_BMEndless>(1);
    EXPECT_EQ(endless->time_config_group().single_endless_time_config_array(0).begin_time(), 60);
    // Two of the three conditions arrive, since the one without an id is left out.
    ASSERT_EQ(endless->over_condition_array_size(), 2);
    // Each linked condition is the row from bm_overcondition with the mode's own parameters nested
    // in it. Both entries use row 6, so the parameter 200 has to land in a copy of its own and not
    // in the shared row.
    EXPECT_EQ(endless->over_condition_array(1).ShortDebugString(),
              "id_key: 6 condition_type: OVER_CONDITION_TYPE_SCORE tip_icon: \"cup\" "
              "condition_param { condition_id: 6 condition_param: 200 }");
    EXPECT_EQ(Data().Get<RES::PB_BMPVE>(1)->over_condition_array_size(), 1);
    // Earlier lookups have logged missing rows, so the log is emptied to judge the school table
    // alone.
    log.lines.clear();
    EXPECT_EQ(Data().Get<RES::BM_School>(1)->over_condition_array_size(), 2);
    EXPECT_TRUE(log.lines.empty()) << "a condition without an id is not looked up";
}

TEST(DataManager, NeverPullsARowFromUnderWhoeverHoldsTheTables)
{
    PackedTables tables;
    tables.AddTable("tip", "items { id_key: 1 tips: 'old' }");
    tables.AddTable("res", "items { id_key: 1 }");
    tables.Open();

    // While this handle lives, loaded tables stay as they are, even if a new package is opened.
    // Without it, a pointer such as tip may not be kept across Open.
    auto held = Data().HoldTables();
    const auto* tip = Data().Get<RES::PB_Tip>(1);
    tables.AddTable("tip", "items { id_key: 1 tips: 'new' }");
    tables.Open();
    EXPECT_EQ(tip->tips(), "old");
    EXPECT_EQ(Data().Get<RES::PB_Tip>(1), tip) << "a battle never mixes old rows with new ones";
    // This table was not loaded before the second Open, so a hold does not freeze the set of
    // tables: those still unread can join it.
    EXPECT_TRUE(Data().Get<RES::PB_Res>(1)) << "held tables go on loading";
    // Whoever holds the tables at the same time shares one set, so two holders can't see different
    // rows.
    EXPECT_EQ(Data().HoldTables(), held);

    // Letting go of the last hold lets the next Get read the new package. The pointer tip must not
    // be used from here on.
    held.reset();
    EXPECT_EQ(Data().Get<RES::PB_Tip>(1)->tips(), "new");

    // The result tells whether there was something to drop: false for a table that was never
    // loaded, true for tip, and false again once it is gone.
    EXPECT_FALSE(Data().Clear<RES::PB_Skill>()) << "not loaded";
    EXPECT_TRUE(Data().Clear<RES::PB_Tip>());
    EXPECT_FALSE(Data().Clear<RES::PB_Tip>());
}

TEST(DataManager, ReadsTheTextsOfTheCurrentLanguage)
{
    PackedTables tables;
    tables.AddTable("lan_config", "items { type_key: LANGUAGE_TYPE_THAI keyword_table: 'keyword_tai' }");
    // The record type is named here because several tables, one for each language, share
    // PB_KeyWord.
    tables.AddTable("keyword_en", "PB_KeyWord", "items { key: 'Play' text: 'Cook!' }");
    tables.AddTable("keyword_tai", "PB_KeyWord", "items { key: 'Play' text: 'ทำอาหาร' }");
    tables.Open();

    CapturedLog log;
    EXPECT_FALSE(Data().Get<RES::PB_KeyWord>("Play")) << "no language yet";
    EXPECT_TRUE(log.Has(LogLevel::Error, "RES.PB_KeyWord"));

    // The language leads to its row in lan_config, and keyword_table there names the table to
    // read: Thai leads to keyword_tai.
    Data().InitPB_KeyWord(RES::LANGUAGE_TYPE_THAI);
    // Stays alive to the end of the test, so the checks below show that texts change even while
    // the other tables are held.
    const auto held = Data().HoldTables();
    EXPECT_EQ(Data().Get<RES::PB_KeyWord>("Play")->text(), "ทำอาหาร");

    Data().InitPB_KeyWord(RES::LANGUAGE_TYPE_CHINESE);
    EXPECT_TRUE(log.Has(LogLevel::Error, "_GetInt:PB_Language NO FIND key: 1"));
    EXPECT_EQ(Data().Get<RES::PB_KeyWord>("Play")->text(), "Cook!") << "a language without a row reads English texts";

    tables.AddTable("keyword_en", "PB_KeyWord", "items { key: 'Play' text: 'Let us cook!' }");
    tables.Open();
    // A row of texts may be replaced by any Open or change of language, hold or not, so callers
    // should take the text and not keep the pointer.
    EXPECT_EQ(Data().Get<RES::PB_KeyWord>("Play")->text(), "Let us cook!") << "nobody holds texts";
}

TEST(DataManager, GivesBattleOptionsAsExactFractions)
{
    PackedTables tables;
    // The value is arg1 / arg2, so 3 and 4 give 0.75. The second row leaves out arg2, which then
    // reads as 0, and a fixed-point division by zero gives -1. An option without a row gives 0 and
    // an error.
    tables.AddTable("battle_option_client", "items { id_key: BATTLE_OPTION_CLIENT_TYPE_DRAG_FACTOR arg1: 3 arg2: 4 }"
                                            "items { id_key: BATTLE_OPTION_CLIENT_TYPE_MOVE_FORCE arg1: 3 }");
    tables.Open();

    CapturedLog log;
    EXPECT_EQ(Data().GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_DRAG_FACTOR), FP(3) / FP(4));
    EXPECT_EQ(Data().GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_MOVE_FORCE), FP(-1));
    EXPECT_EQ(Data().GetBattleOptionValue(RES::BATTLE_OPTION_CLIENT_TYPE_WASH_LIMIT), FP(0));
    EXPECT_TRUE(log.Has(LogLevel::Error, "_GetInt:PB_BattleOptionClient NO FIND key: 17"));
}

TEST(DataManager, PreloadsWhatABattleWouldStopFor)
{
    CapturedLog log;
    // No package is opened here, so each table that is asked for leaves one line about its missing
    // file. The log thus spells out the preload list in order; a change to that list has to be
    // repeated below.
    Data().PreloadPBRes();
    std::vector<std::string> missing;
    for (const auto& line : log.lines)
        missing.push_back(line.text);
    EXPECT_THAT(missing,
                ElementsAre("MISSING Data/@db/player_state.bytes", "MISSING Data/@db/elements_model.bytes",
                            "MISSING Data/@db/elements_transform.bytes", "MISSING Data/@db/battle_order_config.bytes",
                            "MISSING Data/@db/skill_missile.bytes", "MISSING Data/@db/button_location.bytes",
                            "MISSING Data/@db/tutorial_res.bytes"));
}

} // namespace brigade

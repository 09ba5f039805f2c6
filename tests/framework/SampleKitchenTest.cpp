/*
 * Checks the sample data in the folder BRIGADE_SAMPLES rather than the code that reads it: tables
 * must parse, needed numbers must be set, and the dishes must be possible to cook. The fixture
 * opens the samples and reads them through the shared DataManager. Two tables carry the rules
 * about food: PB_ElementsTransform tells what an element becomes, and PB_ElementsModel which
 * elements can lie together in a holder. The helpers of the fixture search both, and the cooking
 * tests combine them.
 */
#include "config/ConfigTable.h"
#include "config/DataManager.h"
#include "config/TableRegistry.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"

#include "PB_MapStationData.pb.h"
#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"
#include "element.pb.h"
#include "keywords_client.pb.h"
#include "language.pb.h"

#include <algorithm>
#include <filesystem>
#include <fmt/format.h>
#include <fmt/ranges.h>
#include <gtest/gtest.h>
#include <set>

namespace brigade
{

namespace
{

class SampleKitchen : public testing::Test
{
protected:
    SampleKitchen()
    {
        PackedAssets::Open(BRIGADE_SAMPLES);
        // DataManager is a singleton, so tables that an earlier test read would otherwise stand in
        // for the samples.
        tables.Clear();
    }

    ~SampleKitchen() override
    {
        tables.Clear();
        // Runs after each test of the fixture, so an error logged while reading samples fails the
        // test during which it came. The message is built only on failure, when lines has at least
        // one entry.
        EXPECT_FALSE(log.Has(LogLevel::Error, "")) << log.lines.back().text;
    }

    /// Whether these elements can lie together in that kind of holder.
    bool HasForm(const std::vector<int>& elements, int holder)
    {
        const auto models = tables.GetIntALL<RES::PB_ElementsModel>();
        return std::any_of(models.begin(), models.end(),
                           [&](const auto& model)
                           {
                               // Compares length and order as well: a row with {1, 2} matches
                               // neither {1} nor {2, 1}.
                               return model.container_type() == holder &&
                                      std::equal(model.element_ids().begin(), model.element_ids().end(),
                                                 elements.begin(), elements.end());
                           });
    }

    void ExpectForm(const std::vector<int>& elements, int holder)
    {
        EXPECT_TRUE(HasForm(elements, holder))
            << fmt::format("elements_model has no row with element_ids: [{}] container_type: {}",
                           fmt::join(elements, ", "), RES::ContainerType_Name(holder));
    }

    /// What an element becomes in that kind of holder; itself where that changes nothing.
    int CookedIn(int holder, int element)
    {
        // Takes the first row that fits and goes one step only. The kind of holder and the
        // transform type are compared as plain numbers, here and in SourceOf.
        for (const auto& step : tables.GetIntALL<RES::PB_ElementsTransform>())
            if (step.element_id() == element && step.transform_type() == holder)
                return step.result_element_id();
        return element;
    }

    /// The raw food that an element is made of, going back step by step.
    int SourceOf(int element)
    {
        // With rows that turn 1 into 2 and 2 into 3, SourceOf(3) gives 1. The rows must not form a
        // circle, or the recursion would not end. On the way it also checks that each result can
        // lie alone in the holder where it is made.
        for (const auto& step : tables.GetIntALL<RES::PB_ElementsTransform>())
            if (step.result_element_id() == element)
            {
                EXPECT_TRUE(HasForm({element}, step.transform_type())) << "element " << element;
                return SourceOf(step.element_id());
            }
        return element;
    }

    CapturedLog log;
    PackedAssets assets;
    DataManager& tables = *DataManager::Instance();
};

bool HasFoodBox(const PB_MapStationData::PB_MapStations& map, int team, int element)
{
    return std::any_of(map.stations().begin(), map.stations().end(),
                       [&](const auto& station) { return station.team() == team && station.elementid() == element; });
}

} // namespace

TEST_F(SampleKitchen, HasTablesThatLoad)
{
    for (const std::string& name :
         ResManager::LoadBundle("assets_abresources_data_@db.bundle", ResLoaderType::Add)->AssetNames())
    {
        // Leaves the bare table name, so data/@db/res.bytes becomes res.
        const std::string table = std::filesystem::path(name).stem();
        if (table.starts_with("keyword_"))
            continue;
        const auto known = RegisteredTables();
        const auto entry =
            std::find_if(known.begin(), known.end(), [&](const TableEntry& other) { return table == other.table; });
        // Has to be an ASSERT, because entry is dereferenced next.
        ASSERT_NE(entry, known.end()) << table;
        EXPECT_TRUE(ConfigTable::Read(*entry, ResManager::Load<TextAsset>(name, ResLoaderType::Add)->Bytes())) << table;
    }
}

TEST_F(SampleKitchen, HasTheNumbersWithoutWhichNothingIsServed)
{
    for (const auto& rules : tables.GetIntALL<RES::PB_Order>())
    {
        const int stage = rules.id_key(); // a hard stage has a row here, and none in battle_info
        // Has comes first, so that Get is not dereferenced for a stage without a row. Such a stage
        // has no chart and therefore needs its own max_order_count.
        const bool hasChart =
            tables.Has<RES::PB_BattleInfo>(stage) && !tables.Get<RES::PB_BattleInfo>(stage)->tutorial_file().empty();
        EXPECT_TRUE(rules.max_order_count() > 0 || hasChart) << "order " << stage << " needs a max_order_count";
    }
    for (const auto& dish : tables.GetIntALL<RES::PB_Formula>())
        EXPECT_GT(dish.order_count_down_time(), 0) << "formula " << dish.id_key() << " needs an order_count_down_time";
    for (const auto& step : tables.GetIntALL<RES::PB_ElementsTransform>())
    {
        const int result = step.result_element_id();
        ASSERT_TRUE(tables.Has<RES::PB_Element>(result))
            << "elements_transform " << step.id() << " needs a result_element_id that elements has";
        EXPECT_GT(tables.Get<RES::PB_Element>(result)->transform_value(), 0)
            << "elements " << result << " needs a transform_value";
    }
}

TEST_F(SampleKitchen, OffersNoLanguageTwice)
{
    std::set<std::string> offered;
    // The second member of what insert returns is false when the table name was already there. A
    // language that is not shown in the settings is never inserted, so it may share its table with
    // one that is.
    for (const auto& language : tables.GetIntALL<RES::PB_Language>())
        EXPECT_TRUE(!language.is_show_in_setting() || offered.insert(language.keyword_table()).second)
            << "lan_config offers " << language.keyword_table() << " twice, also as " << language.show_text();
}

TEST_F(SampleKitchen, CanServeEveryOrder)
{
    const auto& battle = *tables.Get<RES::PB_BattleInfo>(1001);
    PB_MapStationData::PB_MapStations map;
    // The battle row leads by state_id to the stage row, and its data_path to the map, a protobuf
    // message in binary form. Without the map the checks below would mean nothing, so the test
    // ends here if it does not parse.
    ASSERT_TRUE(map.ParseFromString(
        ResManager::Load<TextAsset>(tables.Get<RES::PB_Stage>(battle.state_id())->data_path())->Bytes()));
    EXPECT_EQ(map.players_size(), battle.player_count());

    const auto& orders = tables.Get<RES::PB_Order>(battle.id())->order_group().single_order_config_array();
    EXPECT_FALSE(orders.empty());
    for (const auto& order : orders)
    {
        const auto& dish = *tables.Get<RES::PB_Formula>(order.order_id());
        EXPECT_TRUE(dish.has_formula_group());

        // The map need not offer the element itself, only the raw food that SourceOf traces it
        // back to, and that once for each team.
        for (const int element : dish.element_ids())
            for (const int team : {1, 2})
                EXPECT_TRUE(HasFoodBox(map, team, SourceOf(element)))
                    << "stage 1001 has no raw food for element " << element << ", team " << team;
    }
}

TEST_F(SampleKitchen, LetsChefsPutEveryDishTogetherInAnyOrder)
{
    for (const auto& dish : tables.GetIntALL<RES::PB_Formula>())
    {
        SCOPED_TRACE(fmt::format("formula {}", dish.id_key()));
        EXPECT_EQ(dish.mix_element_ids_size(), dish.element_ids_size());
        ExpectForm({dish.element_ids().begin(), dish.element_ids().end()}, RES::CONTAINER_TYPE_PLATE);

        // For a dish mixed as dough, the parts are looked up as lying on a table.
        int holder = dish.mix_container_type();
        if (holder == RES::AICONTAINER_TYPE_DOUGH)
            holder = RES::CONTAINER_TYPE_TABLE;
        std::vector<int> parts;
        for (const int element : dish.mix_element_ids())
            parts.push_back(CookedIn(holder, element));
        // Each number stands for one non-empty choice of parts, a bit for each part. With three
        // parts it runs from 1 to 7, and 5, binary 101, takes the first and the third. The parts
        // must be fewer than the bits of an unsigned.
        for (unsigned chosen = 1; chosen < 1U << parts.size(); ++chosen)
        {
            std::vector<int> together;
            // Going upwards keeps the parts in the order of mix_element_ids. HasForm minds the
            // order, so a choice needs one row in that order, whichever part a chef puts down
            // first.
            for (size_t i = 0; i < parts.size(); ++i)
                if (chosen >> i & 1U)
                    together.push_back(parts[i]);
            ExpectForm(together, holder);
        }
    }
}

TEST_F(SampleKitchen, LetsChefsCutWhatTheyCanCarry)
{
    for (const auto& step : tables.GetIntALL<RES::PB_ElementsTransform>())
    {
        // Only food that can lie on a table is checked. It has to fit on the board before and
        // after the cut, and on a table again afterwards, or the chef could not put it down.
        if (step.transform_type() != RES::COOKING_FOOD_ACTION_CUT ||
            !HasForm({step.element_id()}, RES::CONTAINER_TYPE_TABLE))
            continue;
        ExpectForm({step.element_id()}, RES::CONTAINER_TYPE_CHOPPING_BOARD);
        ExpectForm({step.result_element_id()}, RES::CONTAINER_TYPE_CHOPPING_BOARD);
        ExpectForm({step.result_element_id()}, RES::CONTAINER_TYPE_TABLE);
    }
}

} // namespace brigade

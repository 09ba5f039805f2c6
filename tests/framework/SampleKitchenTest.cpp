#include "config/ConfigTable.h"
#include "config/DataManager.h"
#include "config/TableRegistry.h"
#include "support/CapturedLog.h"
#include "support/PackedAssets.h"

#include "PB_MapStationData.pb.h"
#include "battle_mode_info.pb.h"
#include "battleinfo.pb.h"
#include "element.pb.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>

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
        tables.Clear();
    }

    ~SampleKitchen() override
    {
        tables.Clear();
        EXPECT_FALSE(log.Has(LogLevel::Error, "")) << log.lines.back().text;
    }

    /// Whether these elements can lie together in that kind of holder.
    bool HasForm(const std::vector<int>& elements, int holder)
    {
        const auto models = tables.GetIntALL<RES::PB_ElementsModel>();
        return std::any_of(models.begin(), models.end(),
                           [&](const auto& model)
                           {
                               return model.container_type() == holder &&
                                      std::equal(model.element_ids().begin(), model.element_ids().end(),
                                                 elements.begin(), elements.end());
                           });
    }

    /// The raw food that an element is made of, going back step by step.
    int SourceOf(int element)
    {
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
        const std::string table = std::filesystem::path(name).stem();
        if (table.starts_with("keyword_"))
            continue;
        const auto known = RegisteredTables();
        const auto entry =
            std::find_if(known.begin(), known.end(), [&](const TableEntry& other) { return table == other.table; });
        ASSERT_NE(entry, known.end()) << table;
        EXPECT_TRUE(ConfigTable::Read(*entry, ResManager::Load<TextAsset>(name, ResLoaderType::Add)->Bytes())) << table;
    }
}

TEST_F(SampleKitchen, CanServeEveryOrder)
{
    const auto& battle = *tables.Get<RES::PB_BattleInfo>(1001);
    PB_MapStationData::PB_MapStations map;
    ASSERT_TRUE(map.ParseFromString(
        ResManager::Load<TextAsset>(tables.Get<RES::PB_Stage>(battle.state_id())->data_path())->Bytes()));
    EXPECT_EQ(map.players_size(), battle.player_count());

    const auto& orders = tables.Get<RES::PB_Order>(battle.id())->order_group().single_order_config_array();
    EXPECT_FALSE(orders.empty());
    for (const auto& order : orders)
    {
        const auto& dish = *tables.Get<RES::PB_Formula>(order.order_id());
        EXPECT_TRUE(dish.has_formula_group());

        const std::vector<int> elements(dish.element_ids().begin(), dish.element_ids().end());
        for (const int element : elements)
            for (const int team : {1, 2})
                EXPECT_TRUE(HasFoodBox(map, team, SourceOf(element))) << "element " << element << ", team " << team;

        EXPECT_TRUE(HasForm(elements, dish.mix_container_type())) << "dish " << dish.id_key();
        EXPECT_TRUE(HasForm(elements, RES::CONTAINER_TYPE_PLATE)) << "dish " << dish.id_key();
    }
}

} // namespace brigade

/*
 * Checks how food element ids become lookup keys and forms, and how an exit's weight table becomes
 * the random food it hands out. The lookups are static and depend on the tables and battle that a
 * KitchenSurroundings or Kitchen object sets up, so that object has to stay alive while they are
 * called. Rows given to it as text come on top of the sample tables. The exit tests build such
 * rows with ExitWith, fetch the config by stage and exit key, and then read its lists or draw from
 * it.
 */
#include "battle/entities/food/ElementData.h"

#include "battle/entities/food/FoodCreatorConfig.h"
#include "support/battle/Kitchen.h"
#include "support/battle/TracedBy.h"

#include <gmock/gmock.h>

#include "element.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;

TEST(ElementData, MergesTheSecondListIntoTheFirstAsItIs)
{
    EXPECT_EQ(ElementData::GetMixId(std::vector{3, 12, 305}), 3'012'305u);
    // An id takes three decimal digits. Ids of the second list go one after another in front of
    // the first larger id: 11 ends up behind 9, then 5 lands between 2 and 9.
    EXPECT_EQ(ElementData::GetMixId(std::vector{2, 9}, std::vector{11, 5}), 2'005'009'011u);
    // The first list is not sorted on the way: 5 goes in front of 9, and 2 stays last.
    EXPECT_EQ(ElementData::GetMixId(std::vector{9, 2}, std::vector{5}), 5'009'002u);
}

TEST(ElementData, TheFirstOfTwoRowsForOneFormHolds)
{
    const KitchenSurroundings samples(
        TableRowTexts{{"elements_model", "id: 19000 element_ids: [12, 22] container_type: CONTAINER_TYPE_POT"}});

    // The sample row 10232 already answers for 12 and 22 in a pot, so row 19000 is dropped and
    // logged. The container belongs to the key, which is why a pan finds nothing.
    EXPECT_EQ(ElementData::GetElementsModel(std::vector{12, 22}, ContainerType::Pot)->id(), 10232);
    EXPECT_EQ(ElementData::GetElementsModel(std::vector{12, 22}, ContainerType::Pan), nullptr);
    EXPECT_TRUE(samples.log.Has(LogLevel::Error, "Table ElementsModel:[19000] is exist."));
}

TEST(ElementData, AFormOfACuisineExistsOnlyWhereTheOrdersAllowIt)
{
    const TableRowTexts sushiOnly = {{"elements_model", "id: 10452 formula_group_ids: [99, 2]"}};
    // 61'072 is the mix id of the elements 61 and 72. The lookup runs anew at each call, because
    // its answer changes with the kitchen that is alive.
    const auto exists = [] { return ElementData::GetElementsModel(61'072, ContainerType::Plate) != nullptr; };
    for (const int stage : {Stages::LiveRace, Stages::ScoreRace})
    {
        const Kitchen kitchen("T A G B T", {.stage = stage}, sushiOnly);
        EXPECT_EQ(exists(), stage == Stages::LiveRace);
    }

    // What lies ready at the start is made before the orders.
    TableRowTexts readySushi = sushiOnly;
    readySushi.emplace_back("battle_info", "id: 1003 battle_element_init_id: 1");
    readySushi.emplace_back("battle_element_init",
                            R"(id: 1 single_element_init_config_array { scene_container_id: "1"
                               container_type: CONTAINER_TYPE_TABLE element_container_type: CONTAINER_TYPE_TABLE
                               element_id_array: 10 })");
    readySushi.emplace_back("elements_model", "id: 10010 formula_group_ids: 2");
    EXPECT_TRUE(Kitchen("T A G B T", {.stage = Stages::LiveRace}, readySushi).At("T").HasContent());

    const KitchenSurroundings outsideABattle(sushiOnly);
    EXPECT_FALSE(exists());
}

/// A stage whose exit 7 has foods with these weights.
TableRowTexts ExitWith(const std::vector<std::pair<int, int>>& weights)
{
    std::string row = "id: 50 foodcreator_id: 7";
    for (const auto& [id, weight] : weights)
        row += " element_id_weights_array { element_id: " + std::to_string(id) +
               " element_weight: " + std::to_string(weight) + " }";
    return {{"battle_element_exit", row}, {"battle_info", "id: 1001 battle_element_exit_id_array: [1, 50]"}};
}

TEST(FoodCreatorConfig, RepeatsIdsByTheirWeightRelativeToTheSmallest)
{
    const KitchenSurroundings samples(ExitWith({{10, 2}, {20, 7}, {30, 0}, {40, -5}, {1000, 4}, {10441, 4}}));
    const auto config = FoodCreatorConfigData::GetFoodCreatorConfig(Stages::ScoreRace, "7");

    // The smallest positive weight is 2, so 10 appears once and 20 appears 7 / 2 = 3 times,
    // rounded down. Weights of zero or less drop out. The model 10441 goes to a list of its own
    // with 4 / 2 = 2 entries, and 1000 lands in neither list.
    EXPECT_TRUE(std::ranges::equal(config->ElementIds(), std::vector{10, 20, 20, 20}));
    EXPECT_TRUE(std::ranges::equal(config->ElementModelIds(), std::vector{10441, 10441}));
    EXPECT_FALSE(FoodCreatorConfigData::GetFoodCreatorConfig(Stages::ScoreRace, "8"));
    EXPECT_FALSE(FoodCreatorConfigData::GetFoodCreatorConfig(Stages::ScoreRace, "7a"));
    EXPECT_TRUE(samples.log.Has(LogLevel::Error, "场景出菜口Id配置错误"));
}

TEST(FoodCreatorConfig, TheLastTwoFoodsLoseAUnitOfWeight)
{
    const Kitchen kitchen("T A T", {}, ExitWith({{10, 1}, {20, 1}, {30, 1}}));
    auto config = FoodCreatorConfigData::GetFoodCreatorConfig(Stages::ScoreRace, "7");

    // Of three foods only one is left each time: they take turns.
    std::vector<int> drawn;
    for (int i = 0; i < 9; ++i)
        drawn.push_back(config->GetRandomFoodId(Team::TeamA));
    EXPECT_THAT(std::vector(drawn.begin(), drawn.begin() + 3), testing::UnorderedElementsAre(10, 20, 30));
    // Compares each draw with the one three places earlier, so the order of the first round has to
    // repeat in the later ones.
    EXPECT_TRUE(std::equal(drawn.begin() + 3, drawn.end(), drawn.begin()));
}

TEST(FoodCreatorConfig, ASingleFoodStillTakesADrawAndNoFoodNone)
{
    using enum TraceId;
    const Kitchen kitchen("T A T", {}, ExitWith({{10, 1}}));
    auto config = FoodCreatorConfigData::GetFoodCreatorConfig(Stages::ScoreRace, "7");
    // The loss of weight must not empty a list of one: the same food comes three times in a row,
    // and each time a random number is used up.
    for (int i = 0; i < 3; ++i)
        EXPECT_THAT(TracedBy([&] { EXPECT_EQ(config->GetRandomFoodId(Team::TeamA), 10); }),
                    ElementsAre(FoodCreatorDraw, RandomRange));

    config->Dispose();
    EXPECT_THAT(TracedBy([&] { EXPECT_EQ(config->GetRandomFoodId(Team::TeamA), 0); }), ElementsAre());
}

} // namespace
} // namespace brigade

/*
 * Checks the data a stage gathers from the tables: the foods its orders need, the ways in which
 * one food turns into another, and the choice of stage and mission. Tests that change a table do
 * so before the stage or battle is prepared, since the data is built at that point. The stage
 * manager is a singleton, so the fixture clears it after each test.
 */
#include "battle/engine/DbStageManager.h"

#include "EngineSupport.h"
#include "battle/engine/DbManager.h"

#include "element.pb.h"
#include "mission.pb.h"

namespace brigade
{
namespace
{

using Action = CookingFoodAction;

class StageData : public testing::Test, protected KitchenSurroundings
{
protected:
    StageData() : KitchenSurroundings({}) {}
    // Runs before the fixture is destroyed, so the stage lets go of its data while the tables
    // around it still exist.
    void TearDown() override { stage.Clear(); }

    std::vector<int> SourceFoods() const
    {
        return {stage.UsefulSourceFoodId().begin(), stage.UsefulSourceFoodId().end()};
    }

    DbStageManager& stage = *DbStageManager::Instance();
};

TEST_F(StageData, HoldsWhatTheOrdersNeedAndGarbage)
{
    ASSERT_TRUE(stage.InitStageData(Stages::ScoreRace, true));
    EXPECT_THAT(SourceFoods(), testing::IsSupersetOf({Tomato, Potato, Cucumber, Berries, Milk}));
    EXPECT_NE(stage.GetElement(BakedTomato), nullptr);
    EXPECT_NE(stage.GetElement(Ash), nullptr);
    // Fish exists in the tables, as a later test shows, but no order of this stage leads to it.
    EXPECT_EQ(stage.GetElement(Fish), nullptr);

    // An empty list would let the loop below pass without checking anything.
    ASSERT_THAT(stage.ElementModels(), testing::Not(IsEmpty()));
    for (const RES::PB_ElementsModel* model : stage.ElementModels())
        for (const int element : model->element_ids())
            EXPECT_NE(stage.GetElement(element), nullptr) << element;
}

TEST_F(StageData, FollowsTransformsForwardsAndBackwards)
{
    ASSERT_TRUE(stage.InitStageData(Stages::ScoreRace, true));
    EXPECT_EQ(stage.GetNextElementId(Tomato, Action::Cut), SlicedTomato);
    EXPECT_EQ(stage.GetNextElementId(Tomato, Action::Boil), 0);
    // The answer is the first action on the way to the goal, however many follow: a tomato is cut
    // before it can be boiled. Against the direction of the transforms there is no way at all.
    EXPECT_EQ(stage.GetElementAction(Tomato, BoiledTomato), Action::Cut);
    EXPECT_EQ(stage.GetElementAction(SlicedTomato, BoiledTomato), Action::Boil);
    EXPECT_EQ(stage.GetElementAction(BoiledTomato, Tomato), Action::NoAction);
    EXPECT_EQ(stage.GetElementPreTransform(stage.GetElement(BoiledTomato))->element_id(), SlicedTomato);
    EXPECT_TRUE(stage.CheckElementAndNextCanPutIn(Action::Freeze, Berries));
    EXPECT_FALSE(stage.CheckElementAndNextCanPutIn(Action::Fry, Tomato));

    // Only the inverse knows the foods of other stages.
    EXPECT_EQ(stage.GetElementAction(Fish, FriedFish), Action::NoAction);
    // The inverse takes the result first and the source second, the other way round from the call
    // above.
    EXPECT_EQ(stage.GetInvertElementTransformAction(FriedFish, Fish), Action::Cut);
}

TEST_F(StageData, OfTwoWaysToAnElementTheStageTakesTheFirstAndTheInverseTheLast)
{
    // Adds a second transform from sliced (11) to boiled tomato (12), next to the existing one by
    // boiling.
    tables.Set("elements_transform",
               "id: 99 element_id: 11 transform_type: COOKING_FOOD_ACTION_STEAM result_element_id: 12");
    ASSERT_TRUE(stage.InitStageData(Stages::ScoreRace, true));
    EXPECT_EQ(stage.GetElementAction(SlicedTomato, BoiledTomato), Action::Boil);
    EXPECT_EQ(stage.GetInvertElementTransformAction(BoiledTomato, SlicedTomato), Action::Steam);
}

TEST_F(StageData, ACycleIsLoggedAndTrapsNoWalk)
{
    // Closes the ring 10, 11, 12 and back to 10. The questions below have no answer inside it, so
    // a walk that did not notice the ring would go round without end.
    tables.Set("elements_transform",
               "id: 99 element_id: 12 transform_type: COOKING_FOOD_ACTION_FREEZE result_element_id: 10");
    ASSERT_TRUE(stage.InitStageData(Stages::ScoreRace, true));
    EXPECT_TRUE(log.Has(LogLevel::Error, "element 10 form a cycle"));
    EXPECT_EQ(stage.GetElementAction(Potato, BoiledTomato), Action::NoAction);
    EXPECT_EQ(stage.GetInvertElementTransformAction(BoiledTomato, Potato), Action::NoAction);
    EXPECT_FALSE(stage.CheckElementAndNextCanPutIn(Action::Fry, Tomato));
}

TEST_F(StageData, OnlyDifficultyTwoTakesTheHardStage)
{
    // There is no data for stage 4242, so a failing PrepareBattle reveals that the hard stage was
    // chosen. Difficulty 3 takes the normal stage again.
    tables.Set("battle_info", "id: 1006 hard_stage: 4242");
    Room().StageId = Stages::Pve;
    for (const int difficulty : {0, 1, 2, 3})
    {
        Room().PVEDifficulty = difficulty;
        EXPECT_EQ(Engine().PrepareBattle(), difficulty != 2) << difficulty;
    }
    EXPECT_TRUE(log.Has(LogLevel::Error, "4242"));
    // The engine and the room are shared with the tests that follow, so both are reset here.
    Engine().ClearBattle();
    Room().ClearRoom();
}

TEST_F(StageData, AStageFindsItsFirstMission)
{
    // The first mission is the first in the table, not the one with the lowest key: 8 stands
    // before 3 and wins.
    tables.Replace("mission_prop", "items { mission_id_key: 8 battle_id: 5 } items { mission_id_key: 3 battle_id: 5 }");
    EXPECT_EQ(DbManager::Instance()->GetMissionByStageId(5), DbManager::Instance()->GetMission(8));
    EXPECT_EQ(DbManager::Instance()->GetMissionByStageId(5)->mission_id_key(), 8);
    EXPECT_EQ(DbManager::Instance()->GetMissionByStageId(6), nullptr);
}

} // namespace
} // namespace brigade

/*
 * Checks what is loaded ahead of a scene: ResourceLoader works through its queue in batches and
 * reports progress, PreloadHelper passes on a stage's tutorial chart, and ResourceFinder gathers a
 * battle's resources from its tables. MissionHelper's verdicts on a fresh battle are checked as
 * well.
 */
#include "framework/resources/InstancePoolManager.h"
#include "frontend/FrontendTest.h"
#include "frontend/helpers/MissionHelper.h"
#include "frontend/ports/TutorialCharts.h"
#include "frontend/preload/ResourceLoader.h"
#include "support/battle/Kitchen.h"

namespace brigade
{
namespace
{

using Preloading = FrontendTest;

TEST_F(Preloading, LoadsEightAssetsAFrameAndThenFillsThePools)
{
    for (int id = 1; id <= 16; ++id)
        AddResource(id, fmt::format("@things/{}.model", id), R"({"name": "Thing"})");
    StartScripts();
    // The queue holds 17 entries: resources 1 to 16 and sprite 99. The ids -1 and 0 are left out,
    // and the second 3 is a duplicate. Instance counts for one id add up instead, so 2 + 1 makes
    // the three pooled things counted below.
    Lua(R"(local loader = ResourceLoader.Instance
           loader:Clear()
           for id = -1, 16 do loader:AddPreLoadResources(id) end
           loader:AddPreLoadResources(3)
           loader:AddPreLoadSprites(99)
           loader:AddPreInstanceResources(3, 2)
           loader:AddPreInstanceResources(3, 1))");
    std::vector<float> reports;
    bool isOver = false;
    const Routine<> step = ResourceLoader::Instance()->CoPreLoadResourceAsync(
        GameStates::State::Main, 0, [&](float fraction) { reports.push_back(fraction); }, [&] { isOver = true; });
    // Added while loading runs, this sprite must not change the total, so the fractions stay in
    // seventeenths.
    ResourceLoader::Instance()->AddPreLoadSprites(98);
    EXPECT_EQ(reports.back(), 8.0f / 17);
    Run();
    // The first batch of 8 ran within the call itself; each frame adds another, and the last one
    // holds the single remaining entry.
    EXPECT_EQ(reports.back(), 16.0f / 17);
    EXPECT_FALSE(isOver);
    Run();
    EXPECT_TRUE(isOver);
    EXPECT_EQ(reports.size(), 19u);

    const auto pooled = InstancePoolManager::Instance()->Object().GetComponentsInChildren<Transform>(true);
    EXPECT_EQ(
        std::ranges::count_if(pooled, [](const Transform* node) { return node->Object().Name().starts_with("Thing"); }),
        3);
    ResourceLoader::Instance()->Clear();
}

TEST_F(Preloading, AStageWithoutAChartForgetsTheOneBefore)
{
    struct Charts : brigade::Plugged<TutorialCharts>
    {
        void SetContent(const std::string& file, const std::string& chart) override { content = file + chart; }
        std::string content;
    } charts;
    // The third name is misspelt on purpose: its row names a chart that is not among the assets,
    // which has to be logged and still passed on by name.
    assets.AddTable("battle_info", R"(items { id: 1 tutorial_file: "first" } items { id: 2 }
                                       items { id: 3 tutorial_file: "frist" })");
    assets.Add("Data/@TutorialChart/first.bytes", "{}");
    assets.Open();
    PreloadHelper::CoPreLoadTutorialGraph(1);
    EXPECT_EQ(charts.content, "first{}");
    // An empty name and chart have to be sent too, or the chart of stage 1 would stay in use.
    PreloadHelper::CoPreLoadTutorialGraph(2);
    EXPECT_EQ(charts.content, "");
    PreloadHelper::CoPreLoadTutorialGraph(3);
    EXPECT_EQ(charts.content, "frist") << "the tutorial names what is missing";
    EXPECT_EQ(CountLogged("Data/@TutorialChart/frist.bytes"), 1);
}

TEST(StageResources, AreGatheredFromTheBattleAndItsRows)
{
    const CapturedLog log;
    const Kitchen kitchen(
        RoomSetup{},
        {{"kitchenutensil",
          R"(id: 1 normal_material: "dish" differentiate_team: true theme_type: STAGE_THEME_TYPE_GIANTVEGE)"},
         {"res_preload",
          "stage_id: 1001 preload_data { res_id: 7 preload_count: 2 } preload_data { res_id: 8 preload_type: 1 }"},
         {"res_preload", "stage_id: 1 preload_data { res_id: 7 preload_count: 3 }"}});
    ResourceFinder finder;
    finder.ReadStageResource(Stages::ScoreRace);

    std::vector<std::string> materials;
    for (const char* const suffix :
         {"TeamA", "TeamB", "TeamA_HighLight", "TeamB_HighLight", "Dirty_HighLight", "Dirty"})
        materials.push_back(fmt::format("Environment/@Giantvege/Materials/dish_{}.mat", suffix));
    // The battle brings resources of its own, hence a superset. Team variants exist for the clean
    // dish and its highlight, but the dirty one is shared by both teams.
    EXPECT_THAT(finder.PreLoadResources, testing::IsSupersetOf(materials));
    // Both preload rows count for this stage, and their numbers for resource 7 add up: 2 + 3 = 5.
    // The entry with preload_type 1 goes to the sprites.
    EXPECT_EQ(finder.PreInstanceResources[7], 5);
    EXPECT_EQ(finder.PreInstanceResources[41000000], 1);
    EXPECT_THAT(finder.PreLoadSprites, testing::Contains(8));
}

TEST(Missions, AreJudgedByTheLeadOverTheSecondTeam)
{
    const Kitchen kitchen(RoomSetup{});
    // The helper is given no battle, so it reads the one that the kitchen has set up. Nobody has
    // scored there: a tie meets a required lead of 0 but is no win. Keys may be names or numbers,
    // and an unknown key counts as failed.
    EXPECT_TRUE(MissionHelper::IsMissionSuccess("CondKey_Training_Win_ScoreMoreX", 0, 0));
    EXPECT_FALSE(MissionHelper::IsMissionSuccess("3", 0, 1));
    EXPECT_FALSE(MissionHelper::IsMissionSuccess("CondKey_Training_Win", 0, 0));
    EXPECT_TRUE(MissionHelper::IsMissionSuccess("1", 0, 0));
    EXPECT_FALSE(MissionHelper::IsMissionSuccess("Other", 0, 0));
}

} // namespace
} // namespace brigade

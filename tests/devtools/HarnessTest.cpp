/*
 * Clicks through the panels of GameTestManager and checks the choice of stages and robots, the
 * batches of battles made from it, and the cheats. The choice is one text in the preferences,
 * written when the panel closes and read when it opens. StartGame begins a single battle, while
 * StartTest works through a queue of them. "SceneList" both opens and closes the panel, so the
 * number of clicks on it matters.
 */
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/TeamManager.h"
#include "config/DataManager.h"
#include "devtools/DeveloperTest.h"
#include "devtools/harness/GameTestManager.h"
#include "framework/io/PlayerprefsManager.h"
#include "platform/ui/controls/Toggle.h"
#include "screen/DebugWindow.h"
#include "support/TemporaryFolder.h"

#include <gmock/gmock.h>

#include "battleinfo.pb.h"

namespace brigade
{
namespace
{

using testing::ElementsAre;

class Harness : public DeveloperTest
{
protected:
    static constexpr const char* Preference = "HISTORY_SELETCT_KEY";

    // The default shows that no choice has been stored at all.
    static std::string Stored() { return PlayerprefsManager::GetString(Preference, "nothing"); }
    static bool IsOn(const std::string& toggle) { return RunningApp::Find(toggle)->GetComponent<Toggle>()->IsOn(); }

    void Click(std::initializer_list<const char*> controls)
    {
        for (const char* control : controls)
            app->Click(std::string("GameTestManager/") + control);
    }

    /// What the panel stores when it is closed; it is then opened again.
    std::string Selection()
    {
        // The panel must be open already: the first click closes it, which stores the choice, and
        // the second opens it again.
        Click({"SceneList", "SceneList"});
        app->Frame();
        return Stored();
    }
};

TEST_F(Harness, ExistsOnlyUnderItsSwitch)
{
    // Plain Start leaves "gm" unset, unlike StartInLobby.
    Start().EnterLobby();
    EXPECT_FALSE(GameTestManager::Instance);
    EXPECT_FALSE(app->Find("TestOverlay"));
    EXPECT_TRUE(DebugWindow::All().empty());
}

TEST_F(Harness, KeepsItsSelectionOnTheDevice)
{
    const TemporaryFolder device;
    StartInLobby({.dataFolder = device.Path()});
    // With nothing chosen, the tips ask for a stage first and, once there is one, for a robot.
    Click({"SceneList", "StartGame", "StartTest"});
    EXPECT_EQ(app->TextOf("TestTipsTxt"), "选择场景");
    EXPECT_EQ(Selection(), "nothing");

    Click({"Row1005", "StartTest"});
    EXPECT_EQ(app->TextOf("TestTipsTxt"), "选择AI");
    app->Hold(Key::LeftShift);
    // With Shift held, a click takes the rows since the last one: from 1005 to 1002 it adds 1003
    // and 1004, then 1002 itself. Row3 belongs to the robots, so no range is drawn to it. In the
    // stored text "#" marks where the robots begin.
    Click({"Row1002", "Row3"});
    app->Release(Key::LeftShift);
    EXPECT_EQ(app->TextOf("GameTipsTxt"), "目标ID：1002");
    EXPECT_EQ(Selection(), "1005;1003;1004;1002;#3;") << "a range stays within its list";

    Click({"AISelectAll"});
    EXPECT_TRUE(IsOn("AISelectAll"));
    // Taking one robot out is enough to clear the toggle for all.
    Click({"Chip1/Remove", "Row1003"});
    EXPECT_FALSE(IsOn("AISelectAll"));
    EXPECT_FALSE(IsOn("Row1/Toggle"));

    // Only the customer race shows.
    Click({"FightModeDropdown", "Item 2", "Chip1005/Remove", "BtnRandomScene"});
    // The filter hides the row but does not drop the stage: 1004 is still in the text stored
    // below.
    EXPECT_FALSE(app->Find("Row1004"));
    EXPECT_TRUE(IsOn("Row1002/Toggle"));

    StartInLobby({.dataFolder = device.Path()});
    EXPECT_EQ(Stored(), "1002;1004;#3;2;") << "quitting saves it, and two stages always swap";
    Click({"SceneList", "TogSingleMode", "StartGame"});
    app->WaitForState("GamePlay");
    // The target is the last stage of the choice "1002;1004".
    EXPECT_EQ(room.StageId, 1004);
    EXPECT_EQ(room.GetPlayer().size(), 1);
    EXPECT_FALSE(app->Find("GameTestMain"));
}

TEST_F(Harness, IgnoresADamagedSelection)
{
    StartInLobby();
    // In turn: a word in place of a number, a second "#", a number too large for an int, and ids
    // that are not in the lists. One bad part discards the whole choice, so even the valid robot 1
    // gets no chip.
    for (const char* damaged : {"1001;x;#1;", "1001;#1;#2;", "99999999999;#1;", "4711;#4711;"})
    {
        PlayerprefsManager::SetString(Preference, damaged);
        Click({"SceneList"});
        app->Frame();
        EXPECT_EQ(app->TextOf("GameTipsTxt"), "请选择目标") << damaged;
        EXPECT_FALSE(app->Find("Chip1") || app->Find("Chip4711")) << damaged;
        Click({"SceneList"});
    }
}

TEST_F(Harness, ABatchSeatsEveryRobotOnEveryStage)
{
    StartInLobby();
    // Flattens the queue for comparison: each battle becomes its stage id followed by its robots.
    const auto plan = [](std::vector<int> stages, std::vector<int> robots)
    {
        std::vector<std::vector<int>> battles;
        for (auto queue = GameTestMainVo::Plan(stages, robots); !queue.empty(); queue.pop())
        {
            battles.push_back(queue.front().aiList);
            battles.back().insert(battles.back().begin(), queue.front().battleInfo->id());
        }
        return battles;
    };
    // Robots are dealt in turn until each has played, and the last battle is filled up from the
    // front. Five robots on two seats make three battles, 1 2, 3 4 and 5 1; on four seats they
    // make two, 1 2 3 4 and 5 1 2 3. Each stage starts again at the first robot.
    EXPECT_EQ(plan({1004, 1001}, {1, 2, 3, 4, 5}),
              (std::vector<std::vector<int>>{
                  {1004, 1, 2}, {1004, 3, 4}, {1004, 5, 1}, {1001, 1, 2, 3, 4}, {1001, 5, 1, 2, 3}}));

    app->ExpectError("4711");
    // Changes the loaded table itself to get a stage without seats.
    const_cast<RES::PB_BattleInfo*>(DataManager::Instance()->Get<RES::PB_BattleInfo>(1004))->set_player_count(0);
    // The unknown stage and the one without seats are left out, and a lone robot takes all four
    // seats of the last.
    EXPECT_THAT(plan({4711, 1004, 1001}, {2}), ElementsAre(ElementsAre(1001, 2, 2, 2, 2)));
}

TEST_F(Harness, ABatchRunsByItself)
{
    StartInLobby();
    app->ExpectError("Frame Evolution To Log");
    Click({"SceneList", "Row1006", "Row1", "Row2", "Row3", "StartTest"});

    std::vector<std::vector<uint64_t>> seats;
    // Three robots on two seats make two battles; the robots' numbers reappear as player ids.
    for (int battle = 0; battle < 2; ++battle)
    {
        app->WaitForState("GamePlay");
        EXPECT_EQ(engine.GetLockStepMode(), LockStepMode::Batch);
        seats.push_back({room.GetPlayer().at(0)->playerId, room.GetPlayer().at(1)->playerId});
        ASSERT_TRUE(app->RunUntil([&] { return engine.EngineDoneSelf(); }, 20)) << "at twenty times the speed";
        EXPECT_GT(TeamManager::Instance()->GetScore(Team::TeamA), 0);
        // Without waiting for the end of this state, the next round could take the finished battle
        // for a new one.
        ASSERT_TRUE(app->RunUntil([&] { return app->State() != "GamePlay"; }));
    }
    EXPECT_THAT(seats, ElementsAre(ElementsAre(1, 2), ElementsAre(3, 1)));

    app->WaitForState("GameMain");
    // Time for a third battle to begin, if the queue were not empty.
    app->Run(1);
    EXPECT_EQ(app->State(), "GameMain");
    EXPECT_EQ(app->CountInLog("Frame Evolution To Log"), 2) << "each leaves its trace";
    EXPECT_FALSE(app->Find("Continue")) << "the robots' result is not the player's";
}

TEST_F(Harness, CheatsChangeALocalBattle)
{
    StartInLobby();
    const auto clickAll = [&]
    {
        Click({"Settings", "HighLight", "TeamAAddScore", "TeamBAddScore", "TeamCAddScore", "TeamDAddScore"});
        app->Frame();
    };
    // In the lobby there is no battle to change, so the same clicks must have no effect; the label
    // keeps its first text.
    clickAll();
    Click({"Win", "Lose"});
    EXPECT_FALSE(app->Find("GameTestPlay"));
    EXPECT_EQ(app->TextOf("HighLight"), "Highlight");

    EnterRunningBattle(1003);
    // During a battle these two buttons open nothing.
    Click({"SceneList", "BattleOB"});
    EXPECT_FALSE(app->Find("GameTestMain") || app->Find("GameTestOB"));
    clickAll();
    EXPECT_EQ(app->TextOf("HighLight"), "版本0");
    EXPECT_EQ(TeamManager::Instance()->GetScore(Team::TeamA), 1);
    // A day is 86'400'000, so the bound leaves 400'000 to spare.
    EXPECT_GT(LogicStageManager::Instance()->RaceMode()->Seconds(), 86'000'000);
    EXPECT_EQ(app->CountInLog(": TeamD"), 1);

    // The pause outlasts its panel.
    Click({"PauseBattle", "Settings", "Settings"});
    const int step = engine.StepCountClient();
    app->Run(1);
    EXPECT_EQ(engine.StepCountClient(), step);
    EXPECT_EQ(app->TextOf("PauseBattle"), "Resume");
    Click({"PauseBattle"});
    app->Run(1);
    EXPECT_GT(engine.StepCountClient(), step);

    // Leaving must work from a paused battle too.
    Click({"PauseBattle", "ExitBattle"});
    app->WaitForState("GameMain");
    EXPECT_FALSE(app->Find("GameTestPlay"));
    // Once more without a battle, this time after one has ended, so the cheats must not reach for
    // the old one.
    clickAll();

    EnterRunningBattle(1006);
    Click({"TeamBAddScore"});
    const auto conditions = LogicStageManager::Instance()->GetOverObservers();
    EXPECT_EQ(conditions.front()->Limit(), 86'400'000) << "else enough points end the battle";
    // Both the first and the last condition for the end are moved out to a day.
    EXPECT_EQ(conditions.back()->Limit(), 86'400'000);

    EnterRunningBattle(1001);
    // Losing ends the battle at once, with the other team as the winner.
    Click({"Lose"});
    ASSERT_TRUE(app->RunUntil([&] { return engine.EngineDoneSelf(); }, 1));
    EXPECT_EQ(TeamManager::Instance()->GetWinnerTeam(), Team::TeamB);
}

} // namespace
} // namespace brigade

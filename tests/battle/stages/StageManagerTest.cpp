/*
 * Checks how a battle's stage picks its mode, runs the clock and decides the end. A test builds a
 * Kitchen, whose options and extra table rows fix the stage, and then acts on the running battle
 * through TheMode, TheStage and TheTeams. The room and the engine are singletons, so settings that
 * steer the choice of mode are made in beforeInit, before the stage is set up. A step lasts 33 ms,
 * and one step has already been counted when a test first calls Run.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/orders/OrderBaseMode.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/stages/FightModeParts.h"
#include "battle/stages/modes/PVERaceMode.h"
#include "battle/stages/modes/SchoolRaceMode.h"
#include "battle/stages/modes/ScoreRaceMode.h"
#include "battle/types/FightModeNames.h"
#include "core/Enumerators.h"
#include "events/EventToView.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"
#include "support/battle/TracedBy.h"

#include <gtest/gtest.h>

namespace brigade
{

namespace
{

constexpr std::string_view EmptyKitchen = R"(T T T T T
                                             T A . B T
                                             T T T T T)";

TEST(FightModes, HaveAllTheirParts)
{
    // Reaches beyond the last mode, so that a new one is found.
    for (const auto& [name, number] : EnumeratorsUpTo<FightMode{99}>())
    {
        const auto mode = static_cast<FightMode>(number);
        // The number indexes FightModeNames on the next line, so a mode without a name has to stop
        // the test here.
        ASSERT_LT(number, FightModeNames.size()) << name << " is missing in FightModeNames.h";
        EXPECT_EQ(FightModeNames[number], name);
        // Invalid needs a name but no row of parts.
        if (mode == FightMode::Invalid)
            continue;
        const FightModeParts* const parts = FightModeParts::Find(mode);
        ASSERT_TRUE(parts) << name << " has no row in FightModeParts.cpp";
        EXPECT_EQ(parts->orderBook()->GetFightMode(), mode);
    }
}

TEST(StageManager, PlaysAMissionByTheSchoolsRulesUnlessItIsATutorial)
{
    {
        Kitchen kitchen(EmptyKitchen, {.stage = Stages::School});
        EXPECT_NO_THROW(TheMode<SchoolRaceMode>());
    }
    // The block above has closed, so its kitchen is gone before this one sets up the same
    // GameRoom.
    Kitchen kitchen(EmptyKitchen,
                    {.stage = Stages::School, .beforeInit = [] { GameRoom::Instance()->IsTutorial = true; }});
    EXPECT_NO_THROW(TheMode<ScoreRaceMode>());
}

TEST(StageManager, TakesTheHardStageOnlyForDifficultyTwo)
{
    // Difficulty 3 shows that the shorter time belongs to 2 alone and not to 2 and above.
    for (const auto& [difficulty, battleTime] : {std::pair{0, 180000}, {1, 180000}, {2, 150000}, {3, 180000}})
    {
        const auto choose = [level = difficulty] { GameRoom::Instance()->PVEDifficulty = level; };
        Kitchen kitchen(EmptyKitchen, {.stage = Stages::Pve, .beforeInit = choose});
        EXPECT_EQ(TheMode<PVERaceMode>().GetBattleTime(), battleTime) << difficulty;
    }
}

TEST(StageManager, RefusesAMissionWithoutASchoolRow)
{
    const auto makeMission = []
    {
        GameRoom::Instance()->MissionId = 1;
        GameRoom::Instance()->IsRequired = true;
    };
    // No stage is given, so 1001 applies, which has no school row. The start has to fail and name
    // that id in the log.
    Kitchen kitchen(EmptyKitchen, {.beforeInit = makeMission});
    EXPECT_FALSE(kitchen.Started());
    EXPECT_TRUE(kitchen.log.Has(LogLevel::Error, "1001"));
}

TEST(StageManager, CountsWholeMillisecondsWhileTheClockRuns)
{
    Kitchen kitchen(EmptyKitchen);
    kitchen.Run(29);
    // The 29 steps and the one before them make 30 * 33 = 990 ms.
    EXPECT_EQ(TheMode().ElapsedTime(), 990);

    TheStage().ChangeCountDown(false);
    kitchen.Run(10);
    // With the countdown off, ten more steps change neither value: 179010 ms stay left and the
    // timeout observer stays at 990.
    EXPECT_EQ(TheMode().Seconds(), 180000 - 990);
    EXPECT_EQ(TheStage().GetObserverValue(OverConditionType::Timeout), 990);
}

TEST(StageManager, SoundsEachOfTheLastFiveSecondsOnce)
{
    Kitchen kitchen(EmptyKitchen, {.viewEvents = true});
    const HeardNumbers sounds(EventToView::EVT_PLAY_SOUND);
    TheMode().SetSeconds(5100);
    // Eight seconds outlast the 5.1 that are left, so a sound that was repeated or went on after
    // zero would show up as a further call.
    kitchen.Run(Seconds(8));
    EXPECT_EQ(sounds.All(), (HeardNumbers::Calls{{30003023}, {30003023}, {30003023}, {30003023}, {30001083}}));
}

TEST(StageManager, BuffsEveryTeamForTheFinalTime)
{
    struct Buffs : ILuaSkillManager
    {
        void CreateStageState(std::string_view key, PropertyData*) override { keys.emplace_back(key); }
        std::vector<std::string> keys;
    } buffs;
    const ScopedPlug<ILuaSkillManager> plug(buffs);
    Kitchen kitchen(EmptyKitchen, {},
                    {{"order", R"(id_key: 1001 battle_time: 5 final_time: 3500 final_time_buff_id_str: "rush")"}});

    // The final time starts when 3500 of the 5000 ms are left. After 41 steps 5000 - 1353 = 3647
    // are left, after 47 steps 3449.
    kitchen.Run(40);
    EXPECT_FALSE(TheMode().InSuperMode());
    kitchen.Run(6);
    EXPECT_TRUE(TheMode().InSuperMode());
    EXPECT_EQ(buffs.keys, std::vector<std::string>(3, "rush")); // that of no team too
}

TEST(StageManager, EachModeTracesItsEndAsOtherClientsDo)
{
    using enum TraceId;
    // The order counts: a mode with a trace of its own writes it before the two shared ones.
    const std::pair<int, std::vector<TraceId>> modes[] = {
        {Stages::ScoreRace, {StageModeClear, EventableClear}},
        {Stages::CustomerRace, {CustomerRaceModeClear, StageModeClear, EventableClear}},
        {Stages::LiveRace, {LiveRaceModeClear, StageModeClear, EventableClear}},
        {Stages::Endless, {EndlessRaceModeClear, StageModeClear, EventableClear}},
        {Stages::SlotMachine, {StageModeClear, EventableClear}},
        {Stages::Pve, {PVERaceModeClear, StageModeClear, EventableClear}},
        {Stages::School, {SchoolRaceModeClear, StageModeClear, EventableClear}}};
    for (const auto& [stage, expected] : modes)
    {
        Kitchen kitchen(EmptyKitchen, {.stage = stage});
        EXPECT_EQ(TracedBy([] { TheMode().Clear(); }), expected) << stage;
    }
}

TEST(StageManager, DecidesTheEndOnlyOnce)
{
    Kitchen kitchen(EmptyKitchen);
    EXPECT_TRUE(TheMode().SetDone());
    kitchen.Run();
    // These points come after the decision. It fell at 0 to 0, so the winner stays NoTeam although
    // TeamB now leads.
    TheTeams().AddScore(Team::TeamB, 5, 0);

    EXPECT_FALSE(TheMode().SetDone());
    EXPECT_EQ(EngineBattle::Instance()->GetEnginePeriod(), EnginePeriod::Settle);
    EXPECT_EQ(TheTeams().GetWinnerTeam(), Team::NoTeam);
}

} // namespace

} // namespace brigade

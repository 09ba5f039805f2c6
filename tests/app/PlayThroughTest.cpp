/*
 * Plays the whole application through its interface, once from the guest login to a change of
 * language and once by touch on a long screen. Both tests go from the lobby into a battle through
 * EnterStage and cook the same dish through ServeSalad, which is handed the chef, by keys or by
 * touch. The first test comes back to the lobby in two ways, by letting a battle run out and by
 * LeaveStage. The order matters: EnterStage needs the stage buttons of the lobby, LeaveStage a
 * running battle.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/GameRoom.h"
#include "battle/entities/player/Player.h"
#include "battle/stages/TeamManager.h"
#include "support/app/AppTest.h"
#include "support/app/KeyboardChef.h"
#include "support/battle/LocalBattle.h"

namespace brigade
{
namespace
{

/// A player's first evening. It acts by clicks and keys alone, and every error line fails it.
class PlayThrough : public AppTest
{
protected:
    // Returns once the battle takes input, so that a key pressed next is not lost. A failed ASSERT
    // leaves only this method, which is why the callers wrap it in ASSERT_NO_FATAL_FAILURE.
    void EnterStage(int stage)
    {
        app->Click("Stage" + std::to_string(stage));
        app->Click("Play");
        app->WaitForState("GamePlay");
        ASSERT_EQ(GameRoom::Instance()->StageId, stage);
        ASSERT_TRUE(app->RunUntil([] { return EngineBattle::Instance()->CheckCanInput(); }));
    }

    void LeaveStage()
    {
        app->Press(Key::Escape);
        app->Click("Leave");
        app->WaitForState("GameMain");
    }

    /// The first order of the first kitchen: sliced tomato and cucumber on a plate.
    static void ServeSalad(KeyboardChef& chef)
    {
        // The plate is laid on T6 first, so that the chopped pieces can be added to it there; the
        // last line takes it up again and serves it. The && stops a line at the first step that
        // does not work.
        ASSERT_TRUE(chef.Use("P1") && chef.Use("T6"));
        ASSERT_TRUE(chef.FetchAndChop("t1", "K1") && chef.Use("T6"));
        ASSERT_TRUE(chef.FetchAndChop("c1", "K1") && chef.Use("T6"));
        ASSERT_TRUE(chef.Use("T6") && chef.Use("G1"));
    }
};

TEST_F(PlayThrough, LogsInCooksPlaysEveryStageVisitsTheRestaurantAndChangesTheLanguage)
{
    Start().WaitForState("GameLogin");
    app->Click("Guest");
    app->WaitForState("GameMain");
    UseTestTables();

    // Alone: the room draws its computer chefs at random, and a teammate would take the tomato off the board.
    app->Click("Stage1001");
    app->Click("Solo");
    ASSERT_NO_FATAL_FAILURE(EnterStage(1001));
    KeyboardChef chef(*app);
    ASSERT_NO_FATAL_FAILURE(ServeSalad(chef));
    ASSERT_TRUE(app->RunUntil([] { return TeamManager::Instance()->GetScore(Team::TeamA) > 0; }, 5));
    app->Frame();
    EXPECT_EQ(app->TextOf("Own/Value"), std::to_string(TeamManager::Instance()->GetScore(Team::TeamA)));

    // Must be empty before the key is pressed, or the wait below would prove nothing.
    EXPECT_EQ(app->TextOf("ButtonB/Face/Seconds"), "");
    app->Press(Key::K);
    EXPECT_TRUE(app->RunUntil([&] { return app->TextOf("ButtonB/Face/Seconds") != ""; }, 2));
    EXPECT_TRUE(KeyboardChef::Chef().IsSkillInCD());

    ASSERT_TRUE(app->RunUntil([] { return EngineBattle::Instance()->GetEnginePeriod() >= EnginePeriod::End; }, 900));
    app->Frame();
    EXPECT_EQ(app->TextOf("Banner"), app->Text("battle_time_up"));
    app->WaitForState("GameMain");
    EXPECT_EQ(app->TextOf("Card/Stage"), app->Text("stage_first_kitchen"));
    app->Click("Continue");
    // This second click on Solo takes back the first, since the rooms below are expected to hold
    // more than one player.
    app->Click("Solo");

    tables.reset();
    for (const int stage : Stages::All)
    {
        SCOPED_TRACE(stage);
        ASSERT_NO_FATAL_FAILURE(EnterStage(stage));
        EXPECT_GT(GameRoom::Instance()->GetPlayer().size(), 1u);
        app->Press(Key::K);
        app->Run(5);
        LeaveStage();
    }

    OfferTwoLanguages();
    app->Click("Restaurant");
    app->WaitForState("GameRestaurant");
    app->Run(3);
    app->Click("Back");
    app->WaitForState("GameMain");

    app->Click("Settings");
    app->Click("Language1");
    app->Click("Done");
    app->Frame();
    EXPECT_TRUE(IsChinese());
    EXPECT_EQ(app->TextOf("Stage1001/Text"), app->Text("stage_first_kitchen"));
    ASSERT_NO_FATAL_FAILURE(EnterStage(1001));
    app->Run(1);
    EXPECT_EQ(app->TextOf("OwnOrders"), app->Text("dish_2"));
}

TEST_F(PlayThrough, TwoFingersCookOnALongPhone)
{
    StartWithTestTables({.width = 2200, .height = 1080});
    app->Click("Stage1001");
    app->Click("Solo");
    ASSERT_NO_FATAL_FAILURE(EnterStage(1001));
    TouchChef chef(*app);
    ASSERT_NO_FATAL_FAILURE(ServeSalad(chef));
    EXPECT_TRUE(app->RunUntil([] { return TeamManager::Instance()->GetScore(Team::TeamA) > 0; }, 5));
    app->WaitForState("GameMain", 900);
    EXPECT_EQ(app->TextOf("Card/Stage"), app->Text("stage_first_kitchen"));
}

} // namespace
} // namespace brigade

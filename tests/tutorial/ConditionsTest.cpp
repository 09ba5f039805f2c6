/*
 * Asks the tutorial's textual conditions about a running battle and compares the answers with
 * tables. Each test calls Start before it asks, brings the battle into a state by textual actions,
 * dispatched events or direct calls, and then reads the answer through Holds. Some conditions only
 * look at the present state. Others keep a mark or a count between two questions, so for them the
 * number and order of the Holds calls are part of the test.
 */
#include "battle/engine/InputManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/stages/modes/CustomerRaceMode.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "tutorial/TutorialTest.h"

namespace brigade
{
namespace
{

using Conditions = TutorialTest;

TEST_F(Conditions, TellWhatAChefHolds)
{
    const Lines all{"WaiteForPlayerPickUp(1)", "WaiteForPlayerPutDown(1)", "PlayerHandEmpty(1)",
                    "PlayerWithoutFood(1)",    "PlayerWithFood(1)",        "PlayerWithFood(1,11)",
                    "PlayerWithFood(1,31,11)", "PlayerWithCleanPlate(1)",  "PlayerWithDirtyPlate(1)",
                    "PlayerWithPot(1)",        "PlayerWithCleanPot(1)",    "PlayerWithFood(1,31,31)"};
    // Gives one letter per entry of the list above, in its order, so a reordered list needs new
    // strings. "Y---Y-YY----" for a plate with 11 and 31 means: picked up, with food, with food 31
    // and 11, with a clean plate. The order of the ids does not matter, but the whole content must
    // match, so neither 11 alone nor 31 twice holds.
    const auto holding = [&]
    {
        std::string answers;
        for (const std::string& condition : all)
            answers += Holds(condition) ? 'Y' : '-';
        return answers;
    };
    const std::pair<Lines, const char*> cases[] = {
        {{}, "-YYY--------"},
        {{"EmergeFoodToPlayer(1,11)"}, "Y---YY------"},
        {{"EmergeUtensil(Player,1,Pot)"}, "Y--Y-----YY-"},
        {{"EmergeUtensil(Player,1,Pot)", "EmergeFoodToPlayer(1,11)"}, "Y---Y----Y--"},
        {{"EmergeUtensil(Player,1,Plate)", "EmergeFoodToPlayer(1,11,31)"}, "Y---Y-YY----"},
        {{"EmergeUtensil(Player,1,Plate)"}, "Y--Y---Y----"},
    };
    Start();
    for (const auto& [actions, answers] : cases)
    {
        // Empties his hands so that no row depends on what the row before left there.
        battle->Chef().ClearContent();
        for (const std::string& action : actions)
            Do(action);
        EXPECT_EQ(holding(), answers) << testing::PrintToString(actions);
    }
    // Relies on the last row of the table, which leaves an empty plate in his hands. A row added
    // after it would have to end the same way.
    As<UtensilPlate>(battle->Chef().GetTopContent())->ChangePlateState(PlateState::Dirty);
    EXPECT_EQ(holding(), "Y--Y----Y---");

    // Conditions about a lack are false too when there is no such chef.
    for (const char* const ofNobody : {"PlayerHandEmpty(0)", "PlayerWithoutFood(5)", "WaiteForPlayerPutDown(-1)"})
        EXPECT_FALSE(Holds(ofNobody)) << ofNobody;
}

TEST_F(Conditions, TellWhatIsWhere)
{
    Start();
    for (const char* const action : {"EmergeUtensil(Station,0,30,Plate)", "EmergeFood(0,30,11,31)",
                                     "EmergeFood(0,20,10)", "InitPlayer(10,30)", "SetOrientation(1,270)"})
        Do(action);
    // Listed food need only be among what lies there: 31 is found beside 11, while 31 with 10 is
    // not. The chef stands at 10,30, and the border of a rectangle is outside, so one that begins
    // at 10 misses him. The largest int as a time must not wrap round to a negative one.
    const std::pair<const char*, bool> cases[] = {
        {"StationHasContent(0,30)", true},
        {"StationHasContent(0,50)", false},
        {"StationHasContent(30,30)", false},
        {"StationHasFood(0,30,31)", true},
        {"StationHasFood(0,30,31,10)", false},
        {"StationHasFood(0,20)", true},
        {"StationHasFood(70,60)", false},
        {"StationHasFood(20,0)", false},
        {"PlayerInRect(1,9,29,11,31)", true},
        {"PlayerInRect(1,10,29,11,31)", false},
        {"PlayerInRect(1,9,29,11,30)", false},
        {"PlayerInRect(1,11,29,9,31)", false},
        {"CheckHighlight(1,0,30)", true},
        {"CheckHighlight(1,0,20)", false},
        {"CheckHighlight(2,30,30)", false},
        {"TimeLeftLess(1800)", true},
        {"TimeLeftLess(1700)", false},
        {"TimeLeftLess(2147483647)", true},
        {"IsRoundNumber(1)", true},
        {"IsRoundNumber(2)", false},
        {"FakeCondition", true},
        {"NpcFollow", true},
        {"IsPlayingPlot", false},
        {"WaiteCameraPathValue(0,Sun)", false},
    };
    for (const auto& [condition, holds] : cases)
        EXPECT_EQ(Holds(condition), holds) << condition;

    scripts.Run("function hooks.is_101_first_game() return true end", "hook");
    EXPECT_TRUE(Holds("Is101FirstGame"));

    // Starts a second battle, because the cast to a reference throws if the race has another mode.
    Start({.stage = Stages::CustomerRace});
    dynamic_cast<CustomerRaceMode&>(*LogicStageManager::Instance()->RaceMode()).SetCurrentRound(2);
    EXPECT_TRUE(Holds("IsRoundNumber(2)"));
    EXPECT_THAT(Errors(), testing::IsEmpty());
}

TEST_F(Conditions, FollowACut)
{
    Start();
    for (const char* const action : {"EmergeFood(0,50,10)", "InitPlayer(10,50)", "SetOrientation(1,270)"})
        Do(action);
    battle->Run(2);
    battle->Click(0);

    Lines order;
    // The conditions are asked in the reverse of the expected order. Two that began to hold in the
    // same step would be noted the wrong way round, so the test also proves that each begins later
    // than the one before.
    for (int step = 0; step < Seconds(6); ++step, battle->Run())
        for (const std::string condition : {"WaiteForCutOver(0,50)", "WaiteForCut(0,50,500)", "WaiteForCut(0,50,0)",
                                            "WaiteForCutStart(0,50)", "WaiteForCutStart(0,40)"})
            if (Holds(condition) && std::ranges::count(order, condition) == 0)
                order.push_back(condition);
    EXPECT_EQ(order, (Lines{"WaiteForCutStart(0,50)", "WaiteForCut(0,50,0)", "WaiteForCut(0,50,500)",
                            "WaiteForCutOver(0,50)"}));
}

TEST_F(Conditions, ConsumeTheMarkOfAnEventOnce)
{
    Start();
    // Drops marks that the start may have left, or the first question could already be answered
    // with yes.
    Do("ClearEvent");
    const std::pair<const char*, std::function<void()>> cases[] = {
        {"WaiteForOrder", [&] { Do("EmergeOrder(1)"); }},
        {"WaiteForReleaseSkill", [] { InputManager::Instance()->OnButtonBDown(); }},
        {"WaiteForPlayerOpt", [] { EventManager.DispatchEvent(EventToView::EVT_PLAYER_OPTION, 1); }},
        {"WaiteForEvent(80005)", [] { TutorialHelper::ReceiveMessage(EventViewToView::EVT_END_UI_HIGHLIGHT, {}); }},
    };
    for (const auto& [condition, raise] : cases)
    {
        EXPECT_FALSE(Holds(condition)) << condition;
        // Raised twice, yet only one question is answered with yes: a mark is set, not counted.
        raise();
        raise();
        EXPECT_TRUE(Holds(condition)) << condition;
        EXPECT_FALSE(Holds(condition)) << condition;
    }

    EventManager.DispatchEvent(EventToView::EVT_PLAYER_SLOT, battle->Chef(1).GetGuid());
    EXPECT_FALSE(Holds("WaitForSlot")) << "only the watched chef counts";
}

TEST_F(Conditions, AWaitCountsFromItsSecondPollAndThenStartsAnew)
{
    Start({}, chart::Chart(""), 0);
    std::string answers;
    // The first poll adds nothing, and the next four add a quarter each, which makes the full
    // second at the fifth. The sixth begins at nothing again, hence the second Y at the tenth.
    for (int poll = 0; poll < 10; ++poll)
        answers += Holds("WaiteForSeconds(1000)", FP::Ratio(1, 4)) ? 'Y' : '-';
    EXPECT_EQ(answers, "----Y----Y");
    EXPECT_TRUE(Holds("WaiteForSeconds(-1)"));
}

} // namespace
} // namespace brigade

/*
 * Drives the chopping board, the sink, the huge food and the fishing rod through small kitchens
 * and checks what chefs, food and stations look like afterwards. A text plan places the stations
 * and chefs, and extra table rows change the rules for a single test. The tests act through Use,
 * TryBeginWork or WorkStop, then let time pass with Run, RunUntil or StepsUntil. Step counts are
 * compared exactly, and Use takes one step itself, so adding or dropping a call shifts the
 * expected numbers.
 */
#include "StationKitchen.h"
#include "battle/ai/decisions/Action.h"
#include "battle/kitchen/stations/StationAutoSink.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationHugeFood.h"
#include "battle/properties/PropertyData.h"

namespace brigade
{
namespace
{

/// Each chop of the chef is worth exactly 1, and comes after that many milliseconds.
void ChopSteadily(Player& chef, int period)
{
    PropertyData& data = *chef.Data();
    // The properties are changed by a difference, not set, so the current value is subtracted
    // first: if the crit stood at 0.2, -0.2 would be added to reach 0. The period is stored in
    // seconds, so 310 becomes 0.31.
    for (const auto& [id, value] : {std::pair(CPropType::PlayerChopCrit, FP(0)), std::pair(CPropType::ChopValue, FP(1)),
                                    std::pair(CPropType::PlayerChopTimePeriod, FP::Ratio(period, 1000))})
        data.AddPropOpValue(id, PropOPType::D, value - data.GetPropertyValue(id));
}

// Two chefs share one tomato, and their chops go into the same total: five chops of 1 finish it,
// whoever makes them. The work ends once, with a single done event, and releases the chefs from
// cutting.
TEST(ChoppingBoard, ChopsComeByEachChefsOwnClockAndAddUp)
{
    Kitchen kitchen("A K A", {.viewEvents = true});
    Station& board = kitchen.At("K");
    Food& tomato = kitchen.PutFood(board, {Tomato});
    // The listeners must exist before the first press, or the early chops would be missing from
    // the count.
    HeardEvents<int, int, FP> chops(EventToLogic::EVT_PLAYER_CHOPPING_ACTION);
    HeardEvents<int, Team> done(EventToView::EVT_STATION_WORK_DONE);
    ChopSteadily(kitchen.Chef(0), 310);
    ChopSteadily(kitchen.Chef(1), 310);

    // Ten steps cover the period; the test for it comes in the eleventh.
    kitchen.Use("K", 0);
    // Use has already taken the first step, so nine more make ten and the single Run below is the
    // eleventh.
    kitchen.Run(9);
    EXPECT_THAT(chops.events, IsEmpty());
    kitchen.Run();
    EXPECT_EQ(tomato.FoodOperationValue(), 1);

    kitchen.Use("K", 1);
    // A chef who is already cutting here cannot begin a second time, which would otherwise let him
    // count twice.
    EXPECT_FALSE(board.TryBeginWork(&kitchen.Chef(1), false));
    EXPECT_EQ(StepsUntil(kitchen, [&] { return !board.CheckWorking(); }), 19);
    EXPECT_EQ(chops.events.size(), 5U);
    EXPECT_THAT(kitchen.ElementsIn(board), ElementsAre(SlicedTomato));
    EXPECT_EQ(done.events.size(), 1U);
    EXPECT_FALSE(kitchen.Chef(0).CheckInState(PlayerStateType::Cut));
    // The slices are complete and no order asks for a finer cut, so the board refuses new work.
    EXPECT_FALSE(board.TryBeginWork(&kitchen.Chef(0), false));
}

// The chef leaves before his first chop lands. The food still counts as begun, with a value of 0,
// and the two seconds show that no chop arrives from a chef who has gone.
TEST(ChoppingBoard, AChefWhoWalksOffLeavesTheFoodBegun)
{
    Kitchen kitchen("K A . .");
    Food& tomato = kitchen.PutFood(kitchen.At("K"), {Tomato});
    kitchen.Use("K");
    kitchen.WalkTo({3, 0, 0});
    kitchen.Run(Seconds(2));

    EXPECT_FALSE(kitchen.At("K").CheckWorking());
    EXPECT_EQ(tomato.WorkingState(), KitchenUtensilState::Working);
    EXPECT_EQ(tomato.FoodOperationValue(), 0);
}

// Nobody calls WorkStop for the first board here, so it has to notice by itself, within a step,
// that its chef works elsewhere. In letting him go it must not wipe the station and the Cut state
// he has just gained at the second board.
TEST(ChoppingBoard, AChefWhoIsPushedToTheNextBoardLeavesTheFirst)
{
    Kitchen kitchen("K K\nA .");
    // A letter that occurs several times in the plan is addressed with a number, counted from 1.
    for (const auto* board : {"K1", "K2"})
        kitchen.PutFood(kitchen.At(board), {Tomato});
    kitchen.Use("K1");
    kitchen.StandAt("K2");
    ASSERT_TRUE(kitchen.At("K2").TryBeginWork(&kitchen.Chef(), true));

    kitchen.Run();
    EXPECT_FALSE(kitchen.At("K1").CheckWorking());
    EXPECT_EQ(kitchen.Chef().OperationStation(), &kitchen.At("K2"));
    EXPECT_TRUE(kitchen.Chef().CheckInState(PlayerStateType::Cut));
}

// The added rows let slices be cut once more into element 914, and dish 90 consists of that
// element alone. The order row has all its counts at 0, so the orders that matter are those the
// test places itself.
TEST(ChoppingBoard, CutsACompleteFoodAgainOnlyForAnOrder)
{
    constexpr int dicedTomato = 914, slices = 14, dices = 90;
    Kitchen kitchen("t A K A", {},
                    {{"order", "id_key: 1001 first_order_count: 0 min_order_count: 0 max_order_count: 0"},
                     {"elements", "id: 914 food_source: 10 transform_value: 4"},
                     RecipeRow(SlicedTomato, "CUT", dicedTomato),
                     {"elements_model", "id: 20001 element_ids: 914 container_type: CONTAINER_TYPE_CHOPPING_BOARD"},
                     {"elements_model", "id: 20002 element_ids: 914 container_type: CONTAINER_TYPE_TABLE"},
                     {"formula", "id_key: 90 element_ids: 914"}});
    Station& board = kitchen.At("K");
    Player& mate = kitchen.Chef(1);
    const auto order = [](int dish)
    {
        OrderManager::Instance()->GenerateOrder(DataManager::Instance()->Get<RES::PB_Formula>(dish), Team::TeamA,
                                                nullptr, false);
    };
    // One press followed by four seconds, enough for a cut to finish. It returns what then lies on
    // the board, so an empty result means that the chef has taken the food.
    const auto click = [&]
    {
        kitchen.Use("K");
        // While the board works, the mate must not get at the food. The && skips his attempt on an
        // idle board, where it could succeed and spoil the following clicks.
        EXPECT_FALSE(board.CheckWorking() && mate.TryMix(&board, mate.GetGuid(), false, false));
        kitchen.Run(Seconds(4));
        EXPECT_FALSE(board.CheckWorking());
        return kitchen.ElementsIn(board);
    };

    // Nobody wants it finer: the next click takes it.
    kitchen.Use("t");
    EXPECT_THAT(click(), ElementsAre(SlicedTomato));
    EXPECT_THAT(click(), IsEmpty());
    EXPECT_THAT(click(), ElementsAre(SlicedTomato));

    // An order does.
    order(dices);
    EXPECT_THAT(click(), ElementsAre(dicedTomato));
    EXPECT_THAT(click(), IsEmpty());
    kitchen.Chef().ClearContent();

    // Where another takes it as it is, the chef decides: a click takes it, and putting it back cuts it.
    order(slices);
    kitchen.Use("t");
    EXPECT_THAT(click(), ElementsAre(SlicedTomato));
    EXPECT_THAT(click(), IsEmpty());
    EXPECT_THAT(click(), ElementsAre(dicedTomato));
}

// Element 915 can be reached by two routes: boiled tomato that is cut, or dices that are boiled.
// The loop swaps the two rows, since a lookup that kept just the last recipe for a product would
// pass with one order and fail with the other.
TEST(ChoppingBoard, CutsForADishWhicheverOfItsRecipesTheTableNamesLast)
{
    // Boil and dice, or dice and boil.
    constexpr int diced = 914, dicedAndBoiled = 915;
    const auto cutBoiled = RecipeRow(BoiledTomato, "CUT", dicedAndBoiled);
    const auto boilDiced = RecipeRow(diced, "BOIL", dicedAndBoiled);
    for (const auto& [first, last] : {std::pair(cutBoiled, boilDiced), std::pair(boilDiced, cutBoiled)})
    {
        Kitchen kitchen("K A K", {},
                        {{"order", "id_key: 1001 first_order_count: 0 min_order_count: 0 max_order_count: 0"},
                         {"elements", "id: 914 food_source: 10 transform_value: 4"},
                         {"elements", "id: 915 food_source: 10 transform_value: 4"},
                         RecipeRow(SlicedTomato, "CUT", diced),
                         first,
                         last,
                         {"elements_model", "id: 20001 element_ids: 12 container_type: CONTAINER_TYPE_CHOPPING_BOARD"},
                         {"elements_model", "id: 20002 element_ids: 914 container_type: CONTAINER_TYPE_CHOPPING_BOARD"},
                         {"elements_model", "id: 20003 element_ids: 915 container_type: CONTAINER_TYPE_CHOPPING_BOARD"},
                         {"elements_model", "id: 20004 element_ids: 12 container_type: CONTAINER_TYPE_TABLE"},
                         {"formula", "id_key: 90 element_ids: 915"}});
        OrderManager::Instance()->GenerateOrder(DataManager::Instance()->Get<RES::PB_Formula>(90), Team::TeamA, nullptr,
                                                false);
        const auto use = [&](const char* board)
        {
            kitchen.Use(board);
            kitchen.Run(Seconds(4));
            return Kitchen::ElementsIn(kitchen.At(board));
        };
        // This food never went through a pot, so it is marked complete by hand before the board
        // may treat it as boiled. The failure messages print the last recipe row to show which
        // order of the table was in use.
        Kitchen::PutFood(kitchen.Chef(), {BoiledTomato}).ChangeWorkingState(KitchenUtensilState::Complete);
        EXPECT_THAT(use("K1"), ElementsAre(dicedAndBoiled)) << last.second;

        // A click hands out the slices, to be boiled, and putting them back dices them.
        Kitchen::PutFood(kitchen.Chef(), {Tomato});
        EXPECT_THAT(use("K2"), ElementsAre(SlicedTomato)) << last.second;
        EXPECT_THAT(use("K2"), IsEmpty()) << last.second;
        EXPECT_THAT(use("K2"), ElementsAre(diced)) << last.second;
    }
}

// Puts a new plate into the chef's hand, dirties it and moves it to the sink. The state is changed
// before the move so that the plate arrives dirty, and the hand is free again for the next call.
UtensilPlate& SoakPlate(Kitchen& kitchen)
{
    auto& plate = static_cast<UtensilPlate&>(kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate));
    plate.ChangePlateState(PlateState::Dirty);
    plate.PutTo(&kitchen.At("S"), kitchen.Chef().GetGuid());
    return plate;
}

// Plates still waiting do not count as content of the sink; a plate shows up there once it is
// washed. The one washed first stays on top when the second joins it.
TEST(Sink, WashesInTheOrderOfArrivalWithOrWithoutAChef)
{
    Kitchen kitchen("S A T");
    auto& sink = kitchen.At<StationAutoSink>("S");
    EXPECT_FALSE(sink.TryBeginWork(&kitchen.Chef(), false));
    const UtensilPlate& first = SoakPlate(kitchen);
    const UtensilPlate& second = SoakPlate(kitchen);

    const int alone = StepsUntil(kitchen, [&] { return sink.HasContent(); });
    EXPECT_EQ(first.GetPlateState(), PlateState::Clean);
    EXPECT_EQ(second.GetPlateState(), PlateState::Dirty);

    kitchen.Use("S");
    EXPECT_TRUE(kitchen.Chef().CheckInState(PlayerStateType::Wash));
    // Use has already spent one step of this wash, hence the 1. The sum equals the time without a
    // chef, so his help does not shorten the wash.
    EXPECT_EQ(1 + StepsUntil(kitchen, [&] { return sink.ContentCount() == 2; }), alone);
    EXPECT_EQ(sink.GetTopContent(), &first);
    EXPECT_FALSE(kitchen.Chef().CheckInState(PlayerStateType::Wash));
}

// One plate is released while it still waits in the sink. The reset must release the other one
// without touching the first again, and the log is emptied beforehand so that an error can come
// only from the reset.
TEST(Sink, ReleasesWaitingPlatesOnceEach)
{
    Kitchen kitchen("S A T");
    UtensilPlate& gone = SoakPlate(kitchen);
    const UtensilPlate& waiting = SoakPlate(kitchen);
    gone.Release();
    kitchen.log.lines.clear();

    kitchen.At("S").RoundReset();
    EXPECT_FALSE(waiting.IsAlive());
    EXPECT_FALSE(kitchen.At("S").CheckCanWork());
    EXPECT_EQ(kitchen.Errors(), "");
}

using HugeFoodState = StationHugeFood::HugeFoodState;

// Cuts one portion and returns the size that is left. The hand is emptied at the end because the
// wait for the next portion ends as soon as the chef holds something. If nothing comes within five
// seconds, the check for the pumpkin fails.
HugeFoodState CutPortion(Kitchen& kitchen)
{
    kitchen.Use("H");
    kitchen.RunUntil([&] { return kitchen.Chef().HasContent(); }, Seconds(5));
    EXPECT_THAT(kitchen.ElementsIn(kitchen.Chef()), ElementsAre(Pumpkin));
    kitchen.Chef().ClearContent();
    return kitchen.At<StationHugeFood>("H").CurState();
}

TEST(HugeFood, ShrinksByItsRowUnlessItIsInfinite)
{
    using enum StationHugeFood::HugeFoodState;
    // Each list holds the state after portions one to six. With [1, 2] the first portion leaves
    // HALF and the third TINY; with [2] the second leaves HALF and the fourth TINY. Both are used
    // up by the sixth, while the infinite food stays FULL.
    const struct
    {
        std::string record;
        std::string sizes;
        std::vector<HugeFoodState> states;
    } cases[] = {
        {"", "[1, 2]", {HALF, HALF, TINY, TINY, TINY, NOTHING}},
        {"", "[2]", {FULL, HALF, HALF, TINY, TINY, NOTHING}},
        {"infinite_food: true", "[2]", {FULL, FULL, FULL, FULL, FULL, FULL}},
    };
    for (const auto& [record, sizes, expected] : cases)
    {
        Kitchen kitchen("H A T\nH: HugeFood { elementId: 81 " + record + " }", {},
                        {{"station", "type: CONTAINER_TYPE_HUGE_FOOD stage_change_values: " + sizes}});
        std::vector<HugeFoodState> states;
        while (states.size() < expected.size())
            states.push_back(CutPortion(kitchen));
        EXPECT_EQ(states, expected) << record << sizes;

        auto& pumpkin = kitchen.At<StationHugeFood>("H");
        // On the infinite food this call succeeds and leaves the chef at work. The reset below
        // ends that work, so the next portion begins in the same way in all three cases.
        EXPECT_EQ(pumpkin.TryBeginWork(&kitchen.Chef(), false), expected.back() != NOTHING);
        pumpkin.ResetHugeFood();
        EXPECT_EQ(CutPortion(kitchen), expected.front());
    }
}

// The row gives the food two portions. The slow chef collects progress over two visits, then works
// beside the quick one, who takes both portions and so ends the work of both.
TEST(HugeFood, EachChefKeepsHisOwnProgressUntilTheLastPortionIsGone)
{
    Kitchen kitchen("A H A\nH: HugeFood { elementId: 81 }", {.viewEvents = true},
                    {{"station", "type: CONTAINER_TYPE_HUGE_FOOD output_total_value: 2"}});
    Player& quick = kitchen.Chef(0);
    Player& slow = kitchen.Chef(1);
    ChopSteadily(quick, 110);
    ChopSteadily(slow, 1010);
    HeardEvents<int, int, FP> progress(EventToView::EVT_UPDATE_OWNER_PROGRESS);

    // A stay of 1.5 seconds holds one chop, at 1.01 seconds, worth a quarter of a portion. The
    // second visit reports 50 and not 25, so the progress survives WorkStop.
    for (const int percent : {25, 50})
    {
        progress.events.clear();
        kitchen.Use("H", 1);
        kitchen.Run(Seconds(1.5));
        EXPECT_THAT(progress.Column<2>(), ElementsAre(percent));
        slow.WorkStop();
    }

    kitchen.Use("H", 1);
    // The slow chef still needs two chops, more than two seconds, while the quick one makes his
    // eight at 110 milliseconds apiece well before that. The first portion frees just the chef who
    // got it.
    CutPortion(kitchen);
    EXPECT_TRUE(slow.CheckInState(PlayerStateType::Cut));
    EXPECT_FALSE(quick.CheckInState(PlayerStateType::Cut));
    EXPECT_EQ(CutPortion(kitchen), HugeFoodState::NOTHING);
    EXPECT_FALSE(slow.CheckInState(PlayerStateType::Cut));
    EXPECT_FALSE(slow.HasContent());
}

// Progress left over from one portion would make the second series start higher or run shorter
// than the first, so the two are compared as a whole.
TEST(HugeFood, EachPortionIsCutFromTheStart)
{
    Kitchen kitchen("H A T\nH: HugeFood { elementId: 81 }", {.viewEvents = true});
    ChopSteadily(kitchen.Chef(), 110);
    HeardEvents<int, int, FP> progress(EventToView::EVT_UPDATE_OWNER_PROGRESS);
    CutPortion(kitchen);
    const std::vector<FP> first = progress.Column<2>();
    progress.events.clear();
    CutPortion(kitchen);
    EXPECT_EQ(progress.Column<2>(), first);
}

TEST(HugeFood, ARefillEndsTheWorkAndANewPressBeginsIt)
{
    Kitchen kitchen("H A T\nH: HugeFood { elementId: 81 }");
    kitchen.Use("H");
    ASSERT_TRUE(kitchen.Chef().CheckInState(PlayerStateType::Cut));
    kitchen.At<StationHugeFood>("H").ResetHugeFood();
    // Both traces of the work have to go: the state of the chef and his link to the station. If
    // either stayed, he might be taken for busy at the next press.
    EXPECT_FALSE(kitchen.Chef().CheckInState(PlayerStateType::Cut) || kitchen.Chef().OperationStation());
    CutPortion(kitchen);
}

using FishingRodState = StationFishingRod::FishingRodState;

// Rod j lies next to the pond o, while J has a table above it and no pond in reach.
constexpr std::string_view FishingPlan = R"(T o T T
                                            A j A J
                                            o: Fishpond { elementId: 60 }
                                            j: FishingRod west
                                            J: FishingRod west)";

// A rod cannot be worked before the fish bites, which takes 60 steps. The pull then lasts 33 steps
// beyond the one Use takes, and afterwards the rod is back at START for the next wait.
TEST(FishingRod, LandsTheFishOfItsPondForOneChefAtATime)
{
    Kitchen kitchen(FishingPlan);
    auto& rod = kitchen.At<StationFishingRod>("j");
    EXPECT_FALSE(rod.TryBeginWork(&kitchen.Chef(), false));
    EXPECT_EQ(StepsUntil(kitchen, [&] { return rod.AbleWork(); }), 60);
    EXPECT_EQ(kitchen.At<StationFishingRod>("J").FishingState(), FishingRodState::START) << "it has no pond";

    kitchen.Use("j");
    EXPECT_FALSE(rod.TryBeginWork(&kitchen.Chef(1), false));
    EXPECT_EQ(StepsUntil(kitchen, [&] { return kitchen.Chef().HasContent(); }), 33);
    EXPECT_THAT(kitchen.ElementsIn(kitchen.Chef()), ElementsAre(Fish));
    EXPECT_EQ(rod.FishingState(), FishingRodState::START);
}

// Both rods have a pond here, so the second has a fish ready while the chef pulls at the first. It
// must refuse him during the pull, and must not hand him a second fish later.
TEST(FishingRod, AChefHoldsOnlyOne)
{
    Kitchen kitchen(R"(T o o T
                       A j J T
                       o: Fishpond { elementId: 60 }
                       j: FishingRod west
                       J: FishingRod west)");
    auto& next = kitchen.At<StationFishingRod>("J");
    kitchen.RunUntil([&] { return next.AbleWork(); });
    kitchen.Use("j");

    // A robot does so when it comes to face the next rod.
    EXPECT_FALSE(next.TryBeginWork(&kitchen.Chef(), true));
    ASSERT_TRUE(kitchen.RunUntil([&] { return kitchen.Chef().HasContent(); }, Seconds(3)));
    kitchen.Run(Seconds(3));
    EXPECT_EQ(kitchen.Chef().ContentCount(), 1);
    EXPECT_TRUE(next.AbleWork());
    kitchen.StandAt("J");
    // With a fish in hand the robot's action reports Success without starting a pull, so the
    // second rod stays ready.
    EXPECT_EQ(Action::Fishing(&kitchen.Chef()), TreeStatus::Success);
    EXPECT_TRUE(next.AbleWork());
}

TEST(FishingRod, AnInterruptedPullYieldsNothingAndStartsOver)
{
    Kitchen kitchen(FishingPlan);
    auto& rod = kitchen.At<StationFishingRod>("j");
    kitchen.RunUntil([&] { return rod.AbleWork(); });
    kitchen.Use("j");
    // Fifteen steps are well inside the pull of 33, so the stop comes before the fish is landed.
    kitchen.Run(15);
    ASSERT_EQ(rod.FishingState(), FishingRodState::WORKING);

    kitchen.Chef().WorkStop();
    // The whole wait is due again and takes 61 steps, one more than the 60 of a fresh rod.
    EXPECT_EQ(StepsUntil(kitchen, [&] { return rod.AbleWork(); }), 61);
    EXPECT_FALSE(kitchen.Chef().HasContent());
}

// Turning the rod away pauses the wait without resetting it: 20 steps before the turn and 40 after
// it make the usual 60. The five seconds between are longer than a full wait, so the fish would
// have bitten had they counted.
TEST(FishingRod, ALureOutOfTheWaterKeepsItsWait)
{
    Kitchen kitchen(FishingPlan);
    auto& rod = kitchen.At<StationFishingRod>("j");
    const FP overThePond = rod.Angle();
    kitchen.Run(20);
    rod.SetAngle(overThePond + 180);
    kitchen.Run(Seconds(5));
    rod.SetAngle(overThePond);
    EXPECT_EQ(StepsUntil(kitchen, [&] { return rod.AbleWork(); }), 40);
}

} // namespace
} // namespace brigade

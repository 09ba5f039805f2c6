/*
 * Checks which hint is chosen, and then when and how it is shown. The first tests build up a
 * kitchen piece by piece and ask SpecialGuide1_2 for the next action and object, so most
 * expectations rest on the lines above them. The tests on Hints run a shown battle, in which
 * WeakGuideManager, the arrow and the two other guides react to events and to the passing of time.
 * The last test plays battles with and without hints and compares their hashes, because asking for
 * a hint must leave the battle as it was.
 */
#include "battle/engine/AxesDirection.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "config/DataManager.h"
#include "events/EventToLogic.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/resources/InstancePoolManager.h"
#include "support/Existing.h"
#include "support/battle/Kitchen.h"
#include "support/battle/LoggedBattle.h"
#include "tutorial/TutorialPorts.h"
#include "tutorial/hints/GuideTimes.h"
#include "tutorial/hints/LogicInterface.h"
#include "tutorial/hints/SpecialGuide1_2.h"
#include "tutorial/hints/WeakGuideManager.h"
#include "tutorial/hints/WeakGuideMove.h"
#include "tutorial/hints/WeakGuideTarget.h"

#include <PB_MapStationData.pb.h>
#include <element.pb.h>
#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::StartsWith;

/// The first kitchen, whose first order is a salad of tomato and cucumber. The local team has its left half.
class HintTargets : public testing::Test
{
protected:
    // The parameter says as what a food box counts when things are put down. By default it counts
    // as a table, so food may be laid on it.
    explicit HintTargets(const std::string& formOfFoodOnBoxes = "CONTAINER_TYPE_TABLE")
        : kitchen(RoomSetup{}, {{"station_kitchen", "container_type: CONTAINER_TYPE_FOOD_BOX virtual_container_type: " +
                                                        formOfFoodOnBoxes}})
    {
        // By then the first order is open, which the tests need for their first hint.
        kitchen.Run(Seconds(5));
    }

    /// The action, and the key of the station that the hint's object is or lies on.
    std::pair<GuideActionType, std::string> Hint() const
    {
        const std::optional<GuideTarget> hint = SpecialGuide1_2::GetTarget();
        AbstractMoveable* const object =
            hint ? MoveableManager::Instance()->GetMoveable(hint->GetTargetGuid()) : nullptr;
        const Station* const station = object ? As<Station>(object->GetRoot()) : nullptr;
        // An empty key has two meanings: there is no hint, or its object has no station as its
        // root, as with food in a chef's hands. The action tells them apart.
        return {hint ? hint->GuideType() : GuideActionType::None, station ? station->PbMapStation()->key() : ""};
    }

    // Takes away the free places of one type on the team's side by putting a raw tomato on each.
    // The list is complete before the first is filled, so filling cannot disturb the search.
    void Fill(ContainerType type)
    {
        std::vector<AbstractContainer*> empty;
        MoveableManager::Instance()->GetContentContainers(type, Team::TeamA, false, empty);
        for (AbstractContainer* const container : empty)
            Kitchen::PutFood(*container, {Tomato});
    }

    Kitchen kitchen;
};

TEST_F(HintTargets, LeadThroughASalad)
{
    using enum GuideActionType;
    EXPECT_THAT(Hint(), Pair(Get, "t1"));
    kitchen.Use("t1");
    EXPECT_THAT(Hint(), Pair(Cut, "K1"));
    // The press only begins the cut. After five seconds the slices are done, and the hint goes on
    // to the second ingredient.
    kitchen.Use("K1");
    kitchen.Run(Seconds(5));
    EXPECT_THAT(Hint(), Pair(Get, "c1"));

    // A raw cucumber that lies about is taken before a new one.
    Food& cucumber = Kitchen::PutFood(kitchen.At("T1"), {Cucumber});
    EXPECT_THAT(Hint(), Pair(Cook, "T1"));
    cucumber.Release();
    // The same raw cucumber on a board needs no fetching, so the hint is to cut it where it lies.
    Kitchen::PutFood(kitchen.At("K3"), {Cucumber});
    EXPECT_THAT(Hint(), Pair(Cut, "K3"));
    kitchen.At("K3").ClearContent();
    // Ready slices take the place of a second cut. With both ingredients done, the plate comes
    // first, then the two boards, then the counter.
    Kitchen::PutFood(kitchen.At("K3"), {SlicedCucumber});

    EXPECT_THAT(Hint(), Pair(Cook, "P1"));
    kitchen.Use("P1");
    EXPECT_THAT(Hint(), Pair(Cook, "K1"));
    kitchen.Use("K1");
    EXPECT_THAT(Hint(), Pair(Cook, "K3"));
    kitchen.Use("K3");
    EXPECT_THAT(Hint(), Pair(Serve, "G1"));
    // The counter follows the chef: where he stands decides between two that would both do.
    kitchen.StandAt("G2");
    EXPECT_THAT(Hint(), Pair(Serve, "G2"));
    EXPECT_TRUE(LogicInterface::GetServeDish(kitchen.Chef()));

    // Puts the finished dish down. The hint now leads to the plate on the table, and the two
    // queries swap their answers, one being about a dish in his hands and the other about a dish
    // that he could fetch.
    kitchen.Use("T2");
    EXPECT_THAT(Hint(), Pair(Serve, "T2"));
    EXPECT_FALSE(LogicInterface::GetServeDish(kitchen.Chef()));
    EXPECT_TRUE(LogicInterface::GetCanServePlate(kitchen.Chef()));
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST_F(HintTargets, FindAPlaceForWhatCannotBeUsed)
{
    using enum GuideActionType;
    // An empty plate has no use while nothing is cut, so it goes back to where it came from. With
    // slices on it, it may only go to a table.
    kitchen.Use("P1");
    EXPECT_THAT(Hint(), Pair(Put, "P1"));
    Food& slices = Kitchen::PutFood(Existing(As<AbstractContainer>(kitchen.Chef().GetTopContent())), {SlicedTomato});
    EXPECT_THAT(Hint(), Pair(Put, StartsWith("T")));
    slices.Release();
    kitchen.Use("P1");

    kitchen.Use("t1");
    EXPECT_TRUE(LogicInterface::PlayerHasFoodSourceToCut(kitchen.Chef()));
    // The places are used up in turn: with boards and boxes full a table is left, and with the
    // tables full too only X1 remains.
    Fill(ContainerType::ChoppingBoard);
    Fill(ContainerType::FoodBox);
    EXPECT_THAT(Hint(), Pair(Put, StartsWith("T")));
    Fill(ContainerType::Table);
    EXPECT_THAT(Hint(), Pair(Put, "X1"));

    // Slices make room for the next food once there is a table for them; first those that nobody wants.
    kitchen.Use("X1");
    // The order wants tomato but no potato, so the potato on K1 is the one to clear away.
    for (const auto& [board, element] : {std::pair("K1", SlicedPotato), std::pair("K3", SlicedTomato)})
    {
        kitchen.At(board).ClearContent();
        Kitchen::PutFood(kitchen.At(board), {element});
    }
    // He stands at the other board, so K1 cannot be chosen merely for being near.
    kitchen.StandAt("K3");
    // The tables are still full from above, and slices without a place to go give no hint.
    EXPECT_EQ(Hint().first, None);
    for (AbstractContainer* const table : MoveableManager::Instance()->GetAllContainers(ContainerType::Table))
        table->ClearContent();
    EXPECT_THAT(Hint(), Pair(Get, "K1"));

    // A covered box is better than none.
    for (AbstractContainer* const board : MoveableManager::Instance()->GetAllContainers(ContainerType::ChoppingBoard))
        board->ClearContent();
    // The boxes still carry the tomatoes from Fill, and yet the hint leads to one.
    EXPECT_THAT(Hint(), Pair(Get, "t1"));
}

TEST_F(HintTargets, LeaveServedDishesAloneAndSendDirtyPlatesToTheSink)
{
    using enum GuideActionType;
    // A complete salad that lies on the counter counts as served. It must not satisfy the open
    // order, so the hints begin with a new tomato.
    auto& plate = dynamic_cast<UtensilPlate&>(
        Kitchen::PutUtensil(kitchen.At("G1"), ContainerType::Plate, {SlicedTomato, SlicedCucumber}));
    EXPECT_THAT(Hint(), Pair(Get, "t1"));
    Kitchen::PutFood(kitchen.At("K1"), {SlicedTomato});
    Kitchen::PutFood(kitchen.At("K3"), {SlicedCucumber});
    // Even from right beside the served dish, the hint is to fetch another plate.
    kitchen.StandAt("G1");
    EXPECT_THAT(Hint(), Pair(Cook, "P1"));

    // The plate is emptied before it turns dirty, and picking it up from the counter then makes
    // the sink the next goal.
    plate.GetInsideContent()->Release();
    plate.ChangePlateState(PlateState::Dirty);
    kitchen.Use("G1");
    EXPECT_THAT(Hint(), Pair(Wash, "S1"));
}

struct HintTargetsWithClosedBoxes : HintTargets
{
    // Here a box counts as a box only, so food cannot be laid on it.
    HintTargetsWithClosedBoxes() : HintTargets("CONTAINER_TYPE_FOOD_BOX") {}
};

TEST_F(HintTargetsWithClosedBoxes, AreNeitherBoxesNorCorners)
{
    kitchen.Use("t1");
    Fill(ContainerType::ChoppingBoard);
    // Without an earlier hint to hold on to, the choice may fall on another table each time, so
    // one good answer would prove little. StandAt throws for a table that no chef can stand at,
    // and it also moves him, so later rounds ask from other places.
    for (int i = 0; i < 30; ++i)
    {
        const auto [action, table] = Hint();
        EXPECT_EQ(action, GuideActionType::Put);
        EXPECT_THAT(table, StartsWith("T"));
        EXPECT_NO_THROW(kitchen.StandAt(table)) << "a corner";
        EXPECT_EQ(kitchen.At(table).GetTeam(), Team::TeamA) << "rivals reach " << table;
    }

    // The arrow does not jump from table to table while he walks.
    const std::optional<GuideTarget> first = SpecialGuide1_2::GetTarget();
    // Passing the earlier hint keeps its target.
    for (int i = 0; i < 10; ++i)
        EXPECT_EQ(SpecialGuide1_2::GetTarget(first)->GetTargetGuid(), first->GetTargetGuid());
}

TEST_F(HintTargets, CountWhatATeamMateCarriesButNothingOfTheRivalsNorWhatIsCooked)
{
    using enum GuideActionType;
    // None of these four may stand in for the salad's sliced tomato, so the hint still begins at
    // the tomato box. The same slices in the hands of chef 1, a team mate, do count, and the
    // cucumber is next.
    Kitchen::PutFood(kitchen.Chef(2), {SlicedTomato});
    Kitchen::PutFood(kitchen.At("T3"), {SlicedTomato});
    Kitchen::PutUtensil(kitchen.At("T8"), ContainerType::Plate, {SlicedTomato});
    Kitchen::PutUtensil(kitchen.At("T1"), ContainerType::Pot, {BoiledTomato});
    EXPECT_THAT(Hint(), Pair(Get, "t1"));
    Kitchen::PutFood(kitchen.Chef(1), {SlicedTomato});
    EXPECT_THAT(Hint(), Pair(Get, "c1"));

    // Nobody can take it out of his hands.
    kitchen.Chef(1).ClearContent();
    Kitchen::PutFood(kitchen.Chef(1), {Tomato});
    Kitchen::PutFood(kitchen.At("T2"), {SlicedCucumber});
    // Only the key is compared, so both no hint and a hint to something that is on no station
    // would pass.
    EXPECT_EQ(Hint().second, "");

    // What is cut already is not sent to a board again.
    Kitchen::PutFood(kitchen.Chef(), {SlicedCucumber});
    EXPECT_EQ(Hint().first, Put);
}

TEST(HintBoxes, TheNearestFreeOneIsChosenAndOfTwoAsNearTheFirst)
{
    // The chef starts in the third column, with t1 and t2 one column to either side, so the first
    // of the two wins. At t3 he is nearest to that box. Once a plate covers it, t2 is two columns
    // away and t1 four.
    Kitchen kitchen(R"(T t T t T t T
                       T . . . . . T
                       T . A . . . T
                       T T T G T K T)");
    kitchen.Run(Seconds(5));
    // Reading the value of a missing hint throws, so the test fails instead of comparing with
    // nothing.
    const auto isHinted = [&](std::string_view key)
    { return SpecialGuide1_2::GetTarget().value().GetTargetGuid() == kitchen.At(key).GetGuid(); };
    EXPECT_TRUE(isHinted("t1"));
    kitchen.StandAt("t3");
    EXPECT_TRUE(isHinted("t3"));
    Kitchen::PutUtensil(kitchen.At("t3"), ContainerType::Plate);
    EXPECT_TRUE(isHinted("t2"));
}

TEST(HintOrder, IsTheMostUrgentThatNeedsNoCooker)
{
    constexpr int stew = 1, salad = 2;
    // With all counts at zero no orders come by themselves, and only those that the test generates
    // are open.
    Kitchen kitchen("T t c K P V A", {},
                    {{"order", "id_key: 1001 first_order_count: 0 min_order_count: 0 max_order_count: 0"}});
    const auto order = [](int dish)
    {
        OrderManager::Instance()->GenerateOrder(DataManager::Instance()->Get<RES::PB_Formula>(dish), Team::TeamA,
                                                nullptr, false);
    };
    const auto hinted = []
    {
        // Zero stands for no hint.
        const std::optional<GuideTarget> hint = SpecialGuide1_2::GetTarget();
        return hint ? hint->GetTargetGuid() : 0;
    };
    Kitchen::PutFood(kitchen.At("T"), {SlicedTomato});
    // The kitchen has nothing to boil in, so the stew alone gives no hint.
    order(stew);
    EXPECT_EQ(hinted(), 0);

    // The stew runs out first.
    kitchen.Run(Seconds(35));
    // The stew is 35 seconds older and thus more urgent, but it is passed over. As sliced tomato
    // lies ready, the salad's next need is a cucumber.
    order(salad);
    EXPECT_EQ(hinted(), kitchen.At("c").GetGuid());
}

TEST(HintOrder, ThatNeedsACookerIsServedAllTheSame)
{
    constexpr int stew = 1;
    Kitchen kitchen("T K P S G\n. . A . .", {},
                    {{"order", "id_key: 1001 first_order_count: 0 min_order_count: 0 max_order_count: 0"}});
    OrderManager::Instance()->GenerateOrder(DataManager::Instance()->Get<RES::PB_Formula>(stew), Team::TeamA, nullptr,
                                            false);
    const auto hinted = [] { return SpecialGuide1_2::GetTarget().value().GetTargetGuid(); };
    // The boiled food is there already, so no cooker is needed any more. The hint leads to the
    // finished plate, and to the counter once he carries it.
    Utensil& plate = Kitchen::PutUtensil(kitchen.At("T"), ContainerType::Plate, {BoiledTomato, BoiledPotato});
    EXPECT_EQ(hinted(), plate.GetGuid());
    plate.PutTo(&kitchen.Chef(), 0);
    EXPECT_EQ(hinted(), kitchen.At("G").GetGuid());

    // The plate stays in his hands while it is emptied and turns dirty, which changes the goal
    // from the counter to the sink.
    plate.ClearContent();
    As<UtensilPlate>(&plate)->ChangePlateState(PlateState::Dirty);
    EXPECT_EQ(hinted(), kitchen.At("S").GetGuid());
}

TEST(HintOrder, ACycleOfRecipesHangsNothing)
{
    constexpr int stew = 1;
    // The extra row lets a cut turn element 11 into 10 and so closes a ring of recipes. A search
    // that asked what each element is made of without noticing the ring would not end.
    const Kitchen kitchen("T t c K P V A", {},
                          {{"order", "id_key: 1001 first_order_count: 0 min_order_count: 0 max_order_count: 0"},
                           {"elements_transform", "id: 90 element_id: 11 transform_type: COOKING_FOOD_ACTION_CUT "
                                                  "result_element_id: 10"}});
    OrderManager::Instance()->GenerateOrder(DataManager::Instance()->Get<RES::PB_Formula>(stew), Team::TeamA, nullptr,
                                            false);
    EXPECT_FALSE(SpecialGuide1_2::GetTarget());
}

TEST(HintTimes, MayBeZeroAndHaveADefaultForADivisionByZero)
{
    SampleGame game;
    game.Tables().Set("battle_option_client",
                      "id_key: BATTLE_OPTION_CLIENT_TYPE_WEAK_GUIDE_TRIGGER_TIME arg1: 3 arg2: 2");
    game.Tables().Set("battle_option_client", "id_key: BATTLE_OPTION_CLIENT_TYPE_WEAK_GUIDE_LAST_TIME arg2: 0");
    game.Tables().Set("battle_option_client", "id_key: BATTLE_OPTION_CLIENT_TYPE_WEAK_GUIDE_REMIND_TIME arg1: 0");
    // The time is arg1 divided by arg2, here 3 / 2. A divisor of zero gives the default of 5,
    // while a zero as arg1 is a valid time and stays zero.
    EXPECT_EQ(GuideTimes::WeakGuideTriggerTime(), 1.5f);
    EXPECT_EQ(GuideTimes::WeakGuideLastTime(), 5);
    EXPECT_EQ(GuideTimes::WeakGuideRemindTime(), 0);
}

TEST_F(HintTargets, OnlyTheTeamsDirtyPlatesOutsideTheSinkNeedWashing)
{
    const auto dirtyPlateOn = [](AbstractContainer& holder)
    {
        auto& plate = dynamic_cast<UtensilPlate&>(Kitchen::PutUtensil(holder, ContainerType::Plate));
        plate.ChangePlateState(PlateState::Dirty);
        return &plate;
    };
    // Three dirty plates that do not count: on the rivals' side, in the sink already, and in the
    // chef's own hands. The last is the matter of PlayerHasDirtyPlate.
    dirtyPlateOn(kitchen.At("T3"));
    dirtyPlateOn(kitchen.At("S1"));
    dirtyPlateOn(kitchen.Chef());
    std::vector<AbstractMoveable*> plates;
    EXPECT_FALSE(LogicInterface::NeedWashPlate(kitchen.Chef(), plates));
    EXPECT_TRUE(LogicInterface::PlayerHasDirtyPlate(kitchen.Chef()));

    AbstractMoveable* const own = dirtyPlateOn(kitchen.At("T1"));
    EXPECT_TRUE(LogicInterface::NeedWashPlate(kitchen.Chef(), plates));
    // The list holds the counted plate alone, so the other three were not even collected.
    EXPECT_THAT(plates, ElementsAre(own));
}

/// The first kitchen with its views and the hints of its row, just after the signal to start.
class Hints : public testing::Test
{
protected:
    Hints()
    {
        battle.Play(Seconds(4));
        // Pausing and resuming starts the wait anew, so the seconds in the tests count from the
        // end of this constructor.
        manager.PauseGuide();
        manager.ResumeGuide();
    }

    void TearDown() override { EXPECT_EQ(battle.Errors(), ""); }

    static int GuidOf(std::string_view key) { return LocalBattle::StationOf(key).GetGuid(); }

    // Time adds up over the calls: 2.8 and then 0.4 ask at 3.2 seconds. With zero it tells the
    // present state.
    bool IsShownAfter(double seconds)
    {
        battle.Play(Seconds(seconds));
        return manager.ShownGuid() != 0;
    }

    // Only reports that a chef has done something; nothing in the kitchen changes.
    void Operate(int seat) { EventManager.DispatchEvent(EventToView::EVT_PLAYER_OPTION, battle.Chef(seat).GetGuid()); }

    /// Sets a chef down at an offset from a station, facing it by an angle, and presses its action button.
    void Use(int seat, std::string_view key, FPVector offset, FP degrees)
    {
        // With an offset of -1 along z, an angle of 0 faces the station; with +1 along x it is
        // 270. The steps before the click let the new place and direction take effect, and those
        // after it let the press do so.
        battle.Chef(seat).SetPosition(LocalBattle::StationOf(key).Position() + offset);
        battle.Chef(seat).SetPlayerDegree(degrees);
        battle.Play(2);
        battle.Click(seat);
        battle.Play(2);
    }

    // The order of these members matters: the ports are there before the battle is made and go
    // after it, and the manager is asked for once the battle exists.
    TutorialPorts ports;
    LoggedBattle battle;
    WeakGuideManager& manager = *WeakGuideManager::Instance();
};

TEST_F(Hints, ComeWhenTheChefHesitatesAndStayOnceNobodyServes)
{
    EXPECT_FALSE(IsShownAfter(2.8));
    // What a mate does leaves the chef's wait alone, so the hint comes at 3.2 seconds in all.
    Operate(1);
    EXPECT_TRUE(IsShownAfter(0.4));
    EXPECT_EQ(manager.ShownGuid(), GuidOf("t1"));
    // His own actions start the wait anew. Five rounds of two seconds stay below it each time, but
    // they bring the time without a served dish to 13.2 seconds. The next two pass fifteen, and
    // from then on his actions no longer drive the hint away.
    for (int round = 0; round < 5; ++round)
    {
        Operate(0);
        EXPECT_FALSE(IsShownAfter(2));
    }
    Operate(0);
    EXPECT_TRUE(IsShownAfter(2)) << "fifteen seconds are over";
    Operate(0);
    EXPECT_TRUE(IsShownAfter(0));
    battle.Play(Seconds(2));

    // The casts give the null arguments the pointer types that the event's listeners take. The
    // finished order sets the fifteen seconds back: no hint at 14.5, but one at 15.5.
    EventManager.DispatchEvent(EventToLogic::EVT_FINISH_ORDER, static_cast<Order*>(nullptr),
                               static_cast<StationCustomer*>(nullptr), 10, &battle.Chef(2));
    Operate(1);
    EXPECT_FALSE(IsShownAfter(14.5));
    EXPECT_TRUE(IsShownAfter(1));

    // Between the two events of a reset nothing is shown, even after more than the usual wait,
    // which begins only with the second event.
    EventManager.DispatchEvent(EventToView::EVT_PREPARE_RESET_STAGE_STATUS);
    EXPECT_FALSE(IsShownAfter(4));
    EventManager.DispatchEvent(EventToLogic::EVT_END_RESET_STAGE_STATUS);
    EXPECT_TRUE(IsShownAfter(3.2));
    // Resuming does not undo the disabling, and 16 seconds are longer than both waits.
    manager.SetEnable(false);
    manager.ResumeGuide();
    EXPECT_FALSE(IsShownAfter(16));
}

TEST_F(Hints, FollowWhatAnyChefDoesRestWhileTheChefCutsAndEndWithTheGame)
{
    // Past fifteen seconds the hint stays through actions, so each change below can be checked at
    // once.
    ASSERT_TRUE(IsShownAfter(15.5));
    EXPECT_EQ(manager.ShownGuid(), GuidOf("t1"));
    // The mate takes the tomato, and so the chef's own hint moves on to the cucumber.
    Use(1, "t1", {0, 0, -1}, 0);
    EXPECT_EQ(manager.ShownGuid(), GuidOf("c1"));

    Use(0, "c1", {0, 0, -1}, 0);
    EXPECT_EQ(manager.ShownGuid(), GuidOf("K1"));
    EXPECT_TRUE(SceneManager::Find("CutHint"));
    Use(0, "K1", {1, 0, 0}, 270);
    ASSERT_TRUE(battle.Chef().CheckInState(PlayerStateType::Cut));
    EXPECT_FALSE(IsShownAfter(0.5));
    ASSERT_TRUE(battle.RunUntil([&] { return !battle.Chef().CheckInState(PlayerStateType::Cut); }));
    EXPECT_FALSE(IsShownAfter(0)) << "the tomato is in the mate's hands";
    // The hint points at the tomato itself and not at the table beneath it.
    Use(1, "T2", {0, 0, -1}, 0);
    EXPECT_EQ(manager.ShownGuid(), Existing(LocalBattle::StationOf("T2").GetTopContent()).GetGuid());

    EventManager.DispatchEvent(EventViewToView::EVT_END_GAME);
    Operate(0);
    EXPECT_FALSE(IsShownAfter(4));
}

TEST_F(Hints, WaitForReadyGoInTheFirstBattleOnly)
{
    // Clears the battle's own manager, so that only the new one reacts. The new one has not yet
    // seen a battle begin.
    manager.Clear();
    WeakGuideManager fresh;
    // The comma plays 3.2 seconds first and then yields whether a hint is shown.
    const auto isShownSoon = [&] { return battle.Play(Seconds(3.2)), fresh.ShownGuid() != 0; };
    fresh.Init();
    fresh.SetEnable(true);
    EXPECT_FALSE(isShownSoon());
    EventManager.DispatchEvent(EventViewToView::EVT_ENABLE_PLAYER_INPUT);
    EXPECT_TRUE(isShownSoon());

    // Clearing and initialising again stands for the next battle. It needs no signal, so what the
    // manager learned must outlast Clear.
    fresh.Clear();
    fresh.Init();
    fresh.SetEnable(true);
    EXPECT_TRUE(isShownSoon());
}

TEST(HintsForObservers, AreNone)
{
    const TutorialPorts ports;
    LoggedBattle battle(RoomSetup{.mode = LockStepMode::Observer});
    battle.Play(Seconds(4));
    // The signal is given and both waits pass, so only the observer's mode can be what keeps the
    // hints away.
    EventManager.DispatchEvent(EventViewToView::EVT_ENABLE_PLAYER_INPUT);
    battle.Play(Seconds(16));
    EXPECT_EQ(WeakGuideManager::Instance()->ShownGuid(), 0);
}

TEST_F(Hints, TheArrowShowsThreeTimesUnlessItsTargetIsTaken)
{
    GuideArrow arrow;
    int overs = 0, aborts = 0;
    arrow.OnTargetOver = [&] { ++overs; };
    arrow.OnTargetAbort = [&] { ++aborts; };
    arrow.SetTime(1, 1);
    const GuideTarget target(GuideActionType::Wash, &battle.Chef(1), true);

    // The first showing's timer must not cut the second target's short.
    arrow.SetTarget(target);
    battle.Play(Seconds(0.7));
    // Set again at 0.7 seconds, so the first timer would run out 0.3 into the second target. The
    // samples fall at 0.6, 1.6, 2.6 seconds and so on: shown in the first, third and fifth second,
    // then no more. The replaced target reports no end, so one is counted.
    arrow.SetTarget(target);
    battle.Play(Seconds(0.6));
    std::string seen;
    for (int second = 0; second < 8; ++second, battle.Play(Seconds(1)))
        seen += arrow.ShownGuid() ? '#' : '.';
    EXPECT_EQ(seen, "#.#.#...");
    EXPECT_EQ(overs, 1);

    // Without a pause it does not flicker.
    arrow.SetTime(1, 0);
    arrow.SetTarget(target);
    int frames = 0;
    // Three showings of a second join into three seconds. The limit of nine keeps a stuck arrow
    // from hanging the test.
    for (; arrow.ShownGuid() && frames < Seconds(9); ++frames)
        battle.Play();
    EXPECT_NEAR(frames, Seconds(3), 4);
    EXPECT_EQ(overs, 2);

    arrow.SetTarget(target);
    // A takeout whose last argument is 0 leaves the arrow alone; any other value here, such as 7,
    // ends it as aborted.
    EventManager.DispatchEvent(EventToView::EVT_CONTAINER_TAKEOUT, GuidOf("T1"), target.GetTargetGuid(), 0);
    EXPECT_NE(arrow.ShownGuid(), 0);
    EventManager.DispatchEvent(EventToView::EVT_CONTAINER_TAKEOUT, GuidOf("T1"), target.GetTargetGuid(), 7);
    EXPECT_EQ(arrow.ShownGuid(), 0);
    EXPECT_EQ(aborts, 1);

    arrow.SetTarget(target);
    EventManager.DispatchEvent(EventToView::EVT_ENTITY_REMOVE, 1);
    EXPECT_NE(arrow.ShownGuid(), 0);
    // Taking the target away hides the arrow without counting as an abort; the next one counted is
    // the second.
    arrow.SetTarget(std::nullopt);
    EXPECT_EQ(arrow.ShownGuid(), 0);

    Food& food = Kitchen::PutFood(battle.Chef(), {Tomato});
    arrow.SetTarget(GuideTarget(GuideActionType::Get, &food, true));
    food.Release();
    EXPECT_EQ(aborts, 2);

    Station& table = LocalBattle::StationOf("T1");
    Utensil& plate = Kitchen::PutUtensil(table, ContainerType::Plate, {SlicedTomato});
    arrow.SetTarget(GuideTarget(GuideActionType::Cook, plate.GetTopContent(), true));
    // Only the plate is named as taken, yet the arrow pointed at the slices on it and must notice
    // that they left too.
    table.TakeContent(&plate, battle.Chef(1).GetGuid());
    EXPECT_EQ(arrow.ShownGuid(), 0) << "it went with its plate";
    EXPECT_EQ(aborts, 3);

    arrow.SetTarget(target);
    arrow.Clear();
    EXPECT_EQ(arrow.ShownGuid(), 0);
    // At 2.5 seconds the second showing would be under way, so a timer that outlived Clear would
    // be seen here.
    battle.Play(Seconds(2.5));
    EXPECT_EQ(arrow.ShownGuid(), 0);
}

TEST_F(Hints, TheJoystickLightsWhileItIsLeftAlone)
{
    struct Joystick
    {
        void OnHighlight(std::string_view, bool on) { changes += on ? '+' : '-'; }
        std::string changes;
    } joystick;
    const auto listener =
        EventManager.Subscribe(EventViewToView::EVT_HIGHLIGHT_OP_BTN, Listen<&Joystick::OnHighlight>(&joystick));
    WeakGuideMove guide;
    guide.EnableGuide(true);
    battle.Play(Seconds(5.5));
    AxesDirection pushed;
    // Any direction but zero means that the stick is held. The light goes out and stays out for
    // the next six seconds, although no further event comes.
    pushed.X = 1000;
    EventManager.DispatchEvent(EventToView::EVT_PLAYER_MOVE, pushed);
    Operate(0);
    battle.Play(Seconds(6));
    EXPECT_EQ(joystick.changes, "+-");
    // A zero direction means that he let go, and the wait starts from there.
    EventManager.DispatchEvent(EventToView::EVT_PLAYER_MOVE, AxesDirection::zero);
    battle.Play(Seconds(5.5));
    EXPECT_EQ(joystick.changes, "+-+");
    battle.Chef().OnDeath(DeathTriggerType::Water);
    EXPECT_EQ(joystick.changes, "+-+-");
    // The wait does not run during his death. It begins with his return, so the light needs
    // another 5.5 seconds.
    ASSERT_TRUE(battle.RunUntil([&] { return !battle.Chef().CheckInState(PlayerStateType::Death); }));
    EXPECT_EQ(joystick.changes, "+-+-") << "it waits for the chef's return";
    battle.Play(Seconds(5.5));
    guide.Clear();
    EXPECT_EQ(joystick.changes, "+-+-+-");
}

TEST_F(Hints, TheTargetGuideLeadsOnFromWhatWasTakenToItsDestination)
{
    // Silences the usual hints, which would otherwise show an arrow of their own.
    manager.SetEnable(false);
    Station& table = LocalBattle::StationOf("T1");
    Food& food = Kitchen::PutFood(table, {Tomato});
    WeakGuideTarget guide;
    GuideShow::Objects targets{&food, &food}, boards{&LocalBattle::StationOf("K1")};
    guide.Selector().guide.GuideTargets.SetTarget(GuideActionType::Get, targets);
    guide.Selector().guide.GuideTargets.SetDestination(GuideActionType::Cut, boards);
    // The food was listed twice, and SetTarget removes the double from the caller's own list.
    EXPECT_EQ(targets.size(), 1u);

    guide.EnableGuide(true);
    battle.Play(Seconds(5.5));
    EXPECT_EQ(guide.Arrow().ShownGuid(), food.GetGuid());
    // Moves the food by hand as a pick-up would. The guide changes over to the destination when it
    // hears of the chef's action.
    table.TakeContent(&food, battle.Chef().GetGuid());
    battle.Chef().PutContent(&food, battle.Chef().GetGuid(), true);
    Operate(0);
    EXPECT_EQ(guide.Arrow().ShownGuid(), GuidOf("K1"));
    EXPECT_TRUE(guide.Arrow().ShowLine);

    // Three showings and two pauses take 29 seconds; then the wait begins anew.
    battle.Play(Seconds(32), 10);
    EXPECT_EQ(guide.Arrow().ShownGuid(), 0);
    battle.Play(Seconds(4), 10);
    // The new round starts with the first target again, although he still carries it, and so
    // without the line.
    EXPECT_EQ(guide.Arrow().ShownGuid(), food.GetGuid());
    EXPECT_FALSE(guide.Arrow().ShowLine);
}

class HintedStage : public testing::TestWithParam<int>
{
};

TEST_P(HintedStage, EndsWithTheHashThatItHasWithoutHints)
{
    const CapturedLog log;
    SampleGame game;
    const RoomSetup setup = ShownBattle::ByRobots(GetParam());
    uint64_t hash;
    {
        // The block ends this battle before the next one is made. Both have the same map and
        // setup, so their hashes can only differ through the hints.
        LocalBattle plain(game.Tables().MapOf(GetParam()), setup);
        plain.RunToEnd();
        hash = plain.Hash();
    }

    // Besides the hints that come by themselves, one is chosen whenever something is taken, in the middle of a step.
    struct Asker
    {
        // Must only read, since it runs while the step is still changing the kitchen. It counts
        // the hints found, and the check at the end makes sure that there were some.
        void OnTakeOut(int, int, int) { targets += SpecialGuide1_2::GetTarget().has_value(); }
        int targets = 0;
    } asker;
    const TutorialPorts ports;
    {
        ShownBattle battle(game, setup);
        const auto listener =
            EventManager.Subscribe(EventToView::EVT_CONTAINER_TAKEOUT, Listen<&Asker::OnTakeOut>(&asker));
        WeakGuideManager::Instance()->SetEnable(true);
        battle.Play(Seconds(900), 10);
        EXPECT_EQ(battle.Hash(), hash);
    }
    EXPECT_FALSE(log.Has(LogLevel::Error, "outside the step"));
    EXPECT_GT(asker.targets, 0);
    // Asked after the battle is gone: by then all pooled instances, those of the hints included,
    // must have been given back.
    EXPECT_THAT(InstancePoolManager::Instance()->PathsOfInstancesOut(), IsEmpty());
}

INSTANTIATE_TEST_SUITE_P(Samples, HintedStage, testing::ValuesIn(Stages::All), testing::PrintToStringParamName());

} // namespace
} // namespace brigade

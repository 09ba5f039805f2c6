/*
 * Serves dishes at customer tables and at the lucky cat in small simulated kitchens, then checks
 * where the plate ends up, what the team scores and which events go out. A test builds a Kitchen
 * from a text plan whose letters name the stations, fills a chef's hands, serves with Use and lets
 * the simulation step on. The order must exist before the serving, so HandOrderedSalad creates it
 * together with the plate, and HandTheCatsDish reads it from the cat. Orders, scores and plates
 * live in singletons that the tests ask directly. A HeardEvents listener records only from its
 * creation on, so its place in a test decides what is counted.
 */
#include "StationKitchen.h"
#include "battle/kitchen/stations/StationAutoSink.h"
#include "battle/kitchen/stations/StationCustomer.h"
#include "battle/kitchen/stations/StationLuckyCat.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderBaseMode.h"
#include "battle/orders/OrderPVEMode.h"
#include "battle/stages/TeamManager.h"
#include "battle/statistics/GameInfoRecorder.h"

namespace brigade
{
namespace
{

int ScoreOfTeamA()
{
    return TeamManager::Instance()->GetScore(Team::TeamA);
}

TEST(CustomerTable, SendsThePlateToItsHomeAfterTwoSeconds)
{
    // Each row gives the plan, the station on which the plate is born, the station where it must
    // end and its state there. In the third row a plate born on a table still ends at P, while in
    // the second, without a P, it returns to its table.
    const struct
    {
        const char* plan;
        const char* born;
        const char* home;
        PlateState state;
    } cases[] = {
        {"P A G", "P", "P", PlateState::Clean},
        {"T A G", "T", "T", PlateState::Clean},
        {"T A G\nT P T", "T", "P", PlateState::Clean},
        {"P A G\nT S T", "P", "G", PlateState::Dirty},     // the team's own table keeps it for washing
        {"P A G B\nT S T T", "P", "P", PlateState::Dirty}, // a neutral one does not
    };
    for (const auto& [plan, born, home, state] : cases)
    {
        SCOPED_TRACE(plan);
        Kitchen kitchen(plan);
        const UtensilPlate& plate = HandOrderedSalad(kitchen, &kitchen.At(born));
        kitchen.Use("G");
        // The points come with the serving, before the meal is over.
        EXPECT_GT(ScoreOfTeamA(), 0);
        // While the customer eats, the plate cannot be taken out.
        EXPECT_FALSE(kitchen.At("G").CanTakeOut(nullptr, false));

        // Sixty steps are the two seconds of the test's name, so a second has thirty. No further
        // step follows before the next checks, so the plate must be at its home, in its final
        // state, in the very step in which it is emptied.
        EXPECT_EQ(StepsUntil(kitchen, [&] { return !plate.HasContent(); }), 60);
        EXPECT_EQ(kitchen.At(home).GetBottomContent(), &plate);
        EXPECT_EQ(plate.GetPlateState(), state);
    }
}

TEST(CustomerTable, APlateFromATableGoesToTheSinkAndNotToTheStack)
{
    // This kitchen has both a sink and a plate stack. The plate is born on a plain table, and it
    // must still choose S over P.
    Kitchen kitchen("T A G B\nP S T T");
    // The case depends on the table belonging to no team, as a team's own table would keep the
    // dirty plate.
    ASSERT_EQ(kitchen.At("G").GetTeam(), Team::NoTeam);
    const UtensilPlate& plate = HandOrderedSalad(kitchen, &kitchen.At("T1"));
    kitchen.Use("G");
    // The sink has nothing to wash yet, so its being able to work later proves that the plate
    // arrived there.
    ASSERT_FALSE(kitchen.At("S").CheckCanWork());
    kitchen.Run(Seconds(2));
    EXPECT_EQ(plate.GetPlateState(), PlateState::Dirty);
    EXPECT_TRUE(kitchen.At("S").CheckCanWork());
}

TEST(CustomerTable, ADirtyPlateBlocksTheTableUntilItIsLifted)
{
    Kitchen kitchen("P A G\nT S T");
    const UtensilPlate& first = HandOrderedSalad(kitchen, &kitchen.At("P"));
    kitchen.Use("G");
    // Three seconds outlast the meal of two, so the first plate now lies dirty on the table.
    kitchen.Run(Seconds(3));

    UtensilPlate& second = HandOrderedSalad(kitchen, &kitchen.At("P"));
    // The dirty plate makes a plain put impossible. The serving further down therefore has to be
    // an exchange, in which the chef gets the first plate back for the second.
    EXPECT_FALSE(kitchen.At("G").CanPut(&second, kitchen.Chef().GetGuid()));
    // A closed table refuses the exchange too, and the chef keeps the dish for the next attempt.
    kitchen.At<StationCustomer>("G").SetNotAccept(true);
    kitchen.Use("G");
    EXPECT_EQ(kitchen.Chef().GetTopContent(), &second) << "closed";
    kitchen.At<StationCustomer>("G").SetNotAccept(false);
    kitchen.Use("G");
    EXPECT_EQ(kitchen.Chef().GetTopContent(), &first) << "swapped";
    EXPECT_EQ(kitchen.At("G").GetTopContent(), &second);
}

TEST(CustomerTable, ASecondDishSendsTheFirstPlateHomeAtOnce)
{
    Kitchen kitchen("P A G");
    const UtensilPlate& first = HandOrderedSalad(kitchen, &kitchen.At("P"));
    kitchen.Use("G");
    // Thirty steps are half of the meal, so the first plate is still in use when the second dish
    // comes.
    kitchen.Run(30);
    const UtensilPlate& second = HandOrderedSalad(kitchen, &kitchen.At("P"));
    kitchen.Use("G");

    EXPECT_EQ(first.Parent(), &kitchen.At("P"));
    // The second meal gets its full sixty steps from its own serving, not the thirty that were
    // left of the first.
    EXPECT_EQ(StepsUntil(kitchen, [&] { return second.Parent() == &kitchen.At("P"); }), 60);
}

TEST(CustomerTable, APlateWithoutAHomeIsReleased)
{
    Kitchen kitchen("T A G\nT S T");
    // Only the guid is kept, because the plate is released during the test and a reference to it
    // would dangle.
    const int plate = HandOrderedSalad(kitchen, nullptr).GetGuid();
    kitchen.Use("G");
    // Fifteen seconds go far beyond the meal, so a plate that is released late would still pass,
    // but one that is left behind would not.
    kitchen.Run(Seconds(15));
    EXPECT_EQ(MoveableManager::Instance()->GetMoveable(plate), nullptr);
    // The plan has no plate stack, so the salad's plate was the only one and none may remain,
    // although a sink is there.
    EXPECT_THAT(MoveableManager::Instance()->GetAllContainers(ContainerType::Plate), IsEmpty());
}

TEST(CustomerTable, APlateSnatchedInMidMealDoesNotGoHomeAsWell)
{
    Kitchen kitchen("P A G");
    UtensilPlate& plate = HandOrderedSalad(kitchen, &kitchen.At("P"));
    kitchen.Use("G");
    // The plate leaves the table at once, by a direct PutTo, while the customer's two seconds are
    // still running.
    plate.PutTo(&kitchen.Chef(), 0);
    kitchen.Run(Seconds(3));

    // The meal still ends for the snatched plate: its content goes, but its place in the chef's
    // hands stays.
    EXPECT_FALSE(plate.HasContent());
    EXPECT_EQ(plate.Parent(), &kitchen.Chef());
    // The parent alone would not show a plate that is held twice, so the list of the stack is
    // searched as well.
    EXPECT_THAT(kitchen.At("P").GetContents(), testing::Not(testing::Contains(&plate)));
}

TEST(CustomerTable, SkillsCanCloseItOrTakeTheScoreAway)
{
    Kitchen kitchen("P A G");
    auto& table = kitchen.At<StationCustomer>("G");
    const UtensilPlate& plate = HandOrderedSalad(kitchen, &kitchen.At("P"));

    table.SetNotAccept(true);
    // The refused salad stays in the chef's hands, which is why the second Use below can serve it
    // without a new order.
    kitchen.Use("G");
    EXPECT_FALSE(table.HasContent());

    table.SetNotAccept(false);
    // Without score the meal runs as usual and the plate goes home, but the team stays at zero.
    table.SetAcceptWithoutScore(true);
    kitchen.Use("G");
    kitchen.Run(Seconds(3));
    EXPECT_EQ(plate.Parent(), &kitchen.At("P"));
    EXPECT_EQ(ScoreOfTeamA(), 0);
}

TEST(CustomerTable, RefusesAndExplainsWhatNobodyOrdered)
{
    Kitchen kitchen("P A G", {.viewEvents = true});
    // The listeners are made after this step, so nothing announced in it is counted.
    kitchen.Run();
    HeardEvents<Team, Food*, bool> serves(EventToLogic::EVT_PLAYER_SERVE);
    HeardEvents<int, int, std::string_view, int> pictures(EventToView::EVT_SHOW_DIALOG_IMAGE_TIPS);
    HeardEvents<int, int, std::string_view> tips(EventToView::EVT_SHOW_DIALOG_TIPS);

    kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate, {SlicedFish});
    kitchen.Use("G");
    EXPECT_FALSE(kitchen.At("G").HasContent());
    // The refused serving is reported to the logic as well, with false as its result, while the
    // view gets a tip with a picture.
    EXPECT_THAT(serves.Column<2>(), ElementsAre(false));
    EXPECT_THAT(pictures.Column<2>(), ElementsAre("Battle_Error_Prompt_1"));

    // The second half has an order for formula 4 but brings the fish without a plate. The answer
    // changes from the picture to a plain text tip.
    kitchen.Chef().ClearContent();
    OrderManager::Instance()->GenerateOrder(DataManager::Instance()->Get<RES::PB_Formula>(4), Team::TeamA, nullptr,
                                            false);
    kitchen.PutFood(kitchen.Chef(), {SlicedFish});
    kitchen.Use("G");
    EXPECT_THAT(tips.Column<2>(), ElementsAre("Battle_Error_Prompt_3"));
}

TEST(CustomerTable, AGuestOfAllTeamsAnswersByTheChefsOrdersAndNoHashKnowsOfIt)
{
    Kitchen kitchen("P A G\nT B T", {.viewEvents = true});
    // The table belongs to no team, so the answer has to come from the orders of the chef who
    // asks, here one of team B.
    ASSERT_EQ(kitchen.At("G").GetTeam(), Team::NoTeam);
    HeardEvents<int, int, std::string_view, int> pictures(EventToView::EVT_SHOW_DIALOG_IMAGE_TIPS);
    HeardEvents<int, int, std::string_view> tips(EventToView::EVT_SHOW_DIALOG_TIPS);
    Player& chef = kitchen.Chef(1);
    const auto* const dish = DataManager::Instance()->Get<RES::PB_Formula>(4);
    // Orders that team B may already have are removed, so the icon compared below can only come
    // from this dish.
    OrderManager::Instance()->Mode()->DeleteTeamOrder(Team::TeamB);
    OrderManager::Instance()->GenerateOrder(dish, Team::TeamB, nullptr, false);

    // The question is put through ShowTips directly, so the trace holds nothing of a walk or a
    // click. One plain event is all that may appear in it.
    const auto offer = [&] { kitchen.At("G").ShowTips(&chef); };
    kitchen.PutFood(chef, {SlicedFish});
    EXPECT_THAT(TracedBy(offer), ElementsAre(TraceId::EventPlain));
    EXPECT_THAT(tips.Column<2>(), ElementsAre("Battle_Error_Prompt_3"));

    chef.ClearContent();
    kitchen.PutUtensil(chef, ContainerType::Plate, {SlicedTomato});
    EXPECT_THAT(TracedBy(offer), ElementsAre(TraceId::EventPlain));
    EXPECT_THAT(pictures.Column<3>(), ElementsAre(dish->order_icon()));

    const GameInfoRecorder& recorder = *GameInfoRecorder::Instance();
    // The two offers are counted apart: the fish without a plate as one that needs a plate, the
    // tomato as a wrong order.
    EXPECT_EQ(recorder.GetOrderNeedPlateCount(chef.PlayerId()), 1);
    EXPECT_EQ(recorder.GetErrorOrderCount(chef.PlayerId()), 1);
}

TEST(CustomerTable, DrawsItsCustomerFromTheStage)
{
    // The third argument replaces rows of the config tables. Both entries of the array are 7, so
    // the result is the same whichever one is drawn.
    Kitchen kitchen("P A G", {}, {{"battle_info", "id: 1001 customer_id_array: [7, 7]"}});
    EXPECT_EQ(kitchen.At<StationCustomer>("G").CustomerId(), 7);
}

// The cat at U puts its food on the two tables T1 and T2, so a full batch has two pieces. P is
// there as a home for plates.
constexpr std::string_view LuckyCatPlan = R"(U P T T
                                             A . . G
                                             U: LuckyCat { stationId: "3" team_a_convey { key: "T1" } team_a_convey { key: "T2" } })";

UtensilPlate& HandTheCatsDish(Kitchen& kitchen)
{
    // The cat must have asked already, because its current order is read here without a check. The
    // dish is made of exactly the elements of that order. The plate gets no born station, so a
    // test that wants it back has to set one.
    const Order* const order = OrderManager::Instance()->PveMode()->GetLuckCatOrder(kitchen.At("U").GetGuid());
    Utensil& plate = kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate,
                                        {order->ElementIds().begin(), order->ElementIds().end()});
    return static_cast<UtensilPlate&>(plate);
}

TEST(LuckyCat, PaysItsDishWithBatchesOfFoodAndThenAsksAgain)
{
    // The cat asks after about one second and pays over five.
    Kitchen kitchen(LuckyCatPlan, {.stage = Stages::Pve, .viewEvents = true},
                    {OptionRow("LUCKY_CAT_ORDER_TIME", 1010), OptionRow("LUCKY_CAT_CREATE_FOOD_TIME", 5000)});
    HeardEvents<Order*, int> asked(EventToView::EVT_NEW_LUCKY_CAT_ORDER);
    HeardEvents<int, int, bool> arm(EventToView::EVT_SHOW_LUCKY_CAT_ARM);
    HeardEvents<int, int> smoke(EventToView::SHOW_LUCKY_CAT_SMOKE);
    EXPECT_EQ(StepsUntil(kitchen, [&] { return !asked.events.empty(); }), 30);

    UtensilPlate& plate = HandTheCatsDish(kitchen);
    // With a home the plate goes back to P as soon as the cat has the dish; without one it would
    // be released.
    plate.SetBornStation(&kitchen.At("P"));
    kitchen.Use("U");
    EXPECT_EQ(kitchen.At("P").GetBottomContent(), &plate);
    // The cat pays in food, not in points.
    EXPECT_EQ(ScoreOfTeamA(), 0);

    // Five seconds make three batches of two; the second waits for a free square.
    kitchen.Run(Seconds(10));
    // Two puffs of smoke are the two pieces of the first batch. Both tables are then full, yet the
    // second order has been asked although the reward is not fully paid.
    EXPECT_EQ(smoke.events.size(), 2U);
    EXPECT_EQ(asked.events.size(), 2U);
    for (int round = 0; round < 3; ++round)
    {
        // Only T1 is cleared and T2 keeps its piece. Three rounds bring just two more puffs, from
        // 2 to 4, so the reward runs out before the rounds do.
        kitchen.At("T1").ClearContent();
        kitchen.Run(Seconds(3));
    }
    EXPECT_EQ(smoke.events.size(), 4U);
    // The arm event comes once with true and once with false, however long the payment was held up
    // in between.
    EXPECT_THAT(arm.Column<2>(), ElementsAre(true, false));
}

TEST(LuckyCat, ASecondDishBeforeTheRewardIsPaidRenewsIt)
{
    Kitchen kitchen(LuckyCatPlan, {.stage = Stages::Pve, .viewEvents = true},
                    {OptionRow("LUCKY_CAT_ORDER_TIME", 1010), OptionRow("LUCKY_CAT_CREATE_FOOD_TIME", 5000)});
    HeardEvents<Order*, int> asked(EventToView::EVT_NEW_LUCKY_CAT_ORDER);
    HeardEvents<int, int> smoke(EventToView::SHOW_LUCKY_CAT_SMOKE);
    // Both tables are filled beforehand, so nothing of the first reward can be laid down before
    // the second dish is served.
    for (const char* output : {"T1", "T2"})
        Kitchen::PutFood(kitchen.At(output), {Tomato});
    for (const size_t dish : {1, 2})
    {
        // The n-th dish can be made only after the n-th order was asked, since its elements come
        // from that order.
        ASSERT_TRUE(kitchen.RunUntil([&] { return asked.events.size() == dish; }));
        HandTheCatsDish(kitchen);
        kitchen.Use("U");
    }
    for (int step = 0; step < Seconds(20); ++step)
    {
        // Both tables are emptied before each step, so a full one never holds up the payment.
        for (const char* output : {"T1", "T2"})
            kitchen.At(output).ClearContent();
        kitchen.Run();
    }
    // Two rewards added together would give twelve pieces. Six show that the second one replaced
    // the first.
    EXPECT_EQ(smoke.events.size(), 6U) << "three batches of two";
}

TEST(LuckyCat, TakesOnlyItsOwnDishAndReleasesAHomelessPlate)
{
    Kitchen kitchen(LuckyCatPlan, {.stage = Stages::Pve, .viewEvents = true},
                    {OptionRow("LUCKY_CAT_ORDER_TIME", 1000)});
    HeardEvents<int, int, std::string_view> tips(EventToView::EVT_SHOW_DIALOG_TIPS);
    kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate, {SlicedFish});
    // The same fish is offered twice. The first time the cat has not asked yet, and two seconds
    // later it wants something else, which gives two different tips.
    kitchen.Use("U");
    kitchen.Run(Seconds(2));
    kitchen.Use("U");
    EXPECT_THAT(tips.Column<2>(), ElementsAre("Tips_PlutusCat_none", "Tips_PlutusCat_Wrong"));

    kitchen.Chef().ClearContent();
    // The guid outlives the plate, which has no home and is released as soon as the cat takes the
    // dish.
    const int plate = HandTheCatsDish(kitchen).GetGuid();
    kitchen.Use("U");
    EXPECT_EQ(MoveableManager::Instance()->GetMoveable(plate), nullptr);
    EXPECT_FALSE(kitchen.At("U").HasContent());
}

TEST(LuckyCat, AsksAgainWhenNobodyCameAndThatCostsNoTeam)
{
    using enum TraceId;
    Kitchen kitchen(LuckyCatPlan, {.stage = Stages::Pve, .viewEvents = true},
                    {OptionRow("LUCKY_CAT_ORDER_TIME", 1010)});
    HeardEvents<Order*, int> asked(EventToView::EVT_NEW_LUCKY_CAT_ORDER);
    ASSERT_TRUE(kitchen.RunUntil([&] { return !asked.events.empty(); }));
    // The team starts with 25 points, so that a penalty for the missed order would show.
    TeamManager::Instance()->AddScore(Team::TeamA, 25, 0);

    Order& order = *asked.Column<0>().front();
    // The order is timed out by hand instead of waiting for it. The matcher ignores the order of
    // the entries and allows others, but the two EventPlain entries need two separate events.
    EXPECT_THAT(TracedBy([&] { order.TimeOut(); }),
                testing::IsSupersetOf({OrderTimeOut, OrderBookTimeOut, PveBookTimeOut, EventPlain, EventObjectInt,
                                       EventPlain, EventObject}));
    EXPECT_EQ(ScoreOfTeamA(), 25);
    // The wait of 1010 milliseconds is slightly longer than thirty steps, so the next order comes
    // in the 31st.
    EXPECT_EQ(StepsUntil(kitchen, [&] { return asked.events.size() == 2; }), 31);
}

TEST(CustomerTable, AServeIsTracedInTheOrderOfPutScoreAndRemoval)
{
    using enum TraceId;
    Kitchen kitchen("P A G");
    kitchen.Run();
    UtensilPlate& plate = HandOrderedSalad(kitchen, &kitchen.At("P"));
    // The plate is put directly, without a click, so that the trace begins with the put itself.
    std::vector<TraceId> trace = TracedBy([&] { plate.PutTo(&kitchen.At("G"), kitchen.Chef().GetGuid()); });

    // The plate, the table and the station; then the points, the finished order and the customer's pleasure.
    const std::vector<TraceId> marks = {UtensilPutTo,      CustomerTablePutContent, StationPutContent,
                                        PlateChangeParent, EventIntIntIntTeamTeam,  EventObject,
                                        EventInt};
    // What lies between the first entry and the table's own put is cut out, so marks that occur
    // there do not count. If the table's put were missing, all but the first entry would go and
    // the comparison would fail.
    trace.erase(trace.begin() + 1, std::ranges::find(trace, CustomerTablePutContent));
    // Other ids are dropped, but a mark that occurs twice stays in and fails the comparison, so
    // the count is checked along with the order.
    std::erase_if(trace, [&](TraceId id) { return std::ranges::find(marks, id) == marks.end(); });
    EXPECT_EQ(trace, marks);
}

} // namespace
} // namespace brigade

/*
 * Runs foods through a small kitchen and checks their life: cooking from Idle to OverCooked,
 * mixing, moving between holders, and release. The fixture builds the kitchen from a plan, and
 * derived fixtures pass table rows that must be in place before the kitchen exists. Tests either
 * let the kitchen run, so that stoves add the heat, or call CookTo to push a food straight to a
 * state. The mixing and placing calls take a flag that tells a mere question from carrying it out,
 * and many checks only ask, so that the same foods can serve several questions.
 */
#include "battle/entities/food/Food.h"

#include "battle/entities/MoveableManager.h"
#include "battle/stages/LogicStageManager.h"
#include "battle/statistics/FoodTrack.h"
#include "events/EventToView.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"
#include "support/battle/TracedBy.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using enum KitchenUtensilState;

class Cooking : public testing::Test
{
protected:
    explicit Cooking(const TableRowTexts& rows = {})
        : kitchen(R"(T V V K O T
                     t . A . . m
                     T X T F p T)",
                  {.viewEvents = true}, rows)
    {
    }

    // The stove must have a utensil on it, since the result of the cast is dereferenced unchecked.
    Utensil& PotOn(std::string_view stove) const { return *As<Utensil>(kitchen.At(stove).GetTopContent()); }

    /// Takes a food to a state with so much of that state's value; its stove does not run.
    static Food& CookTo(Food& food, KitchenUtensilState state, FP value)
    {
        // The first call adds nothing and just moves the food from Idle to Working; after that it
        // advances by units of 1, which meet the limits of 6, 6, 8 and 2 exactly. States only go
        // forward here, so a food already past the wanted state is left there. A food that cannot
        // reach the state would keep the loop running forever.
        while (food.WorkingState() < state)
            food.AddFoodValue(food.WorkingState() == Idle ? 0 : 1);
        food.AddFoodValue(value);
        return food;
    }

    Kitchen kitchen;
};

TEST_F(Cooking, BoilsKeepsWarnsAndBurnsOnTime)
{
    Food& food = kitchen.PutFood(PotOn("V"), {BoiledTomato});
    kitchen.Run();
    EXPECT_EQ(food.WorkingState(), Working);
    EXPECT_GT(food.FoodOperationValue(), 0);

    // Six seconds of work, six of keeping, eight of warning and two of grace.
    for (const auto& [state, seconds] : {std::pair(Complete, 6), {Warning, 6}, {OverCooked, 10}})
    {
        const int start = kitchen.Step();
        ASSERT_TRUE(kitchen.RunUntil([&] { return food.WorkingState() == state; }));
        EXPECT_NEAR(kitchen.Step() - start, Seconds(seconds), 1);
        EXPECT_EQ(kitchen.At("V").WorkingState(), state);
    }
    EXPECT_THAT(food.ElementIds(), ElementsAre(Ash));
    EXPECT_EQ(kitchen.Errors(), "");
}

TEST_F(Cooking, NothingBurnsWithoutFireOrWithEndlessKeeping)
{
    Food& kept = kitchen.PutFood(PotOn("V1"), {BoiledTomato});
    // Half a minute would be enough for ash, which otherwise takes 6 + 6 + 10 = 22 seconds.
    kept.SetFoodCompleteKeeping(FP::MaxValue);
    kitchen.Run(Seconds(30));
    EXPECT_EQ(kept.WorkingState(), Complete);

    LogicStageManager::Instance()->SetFireType(FireType::NotBurn);
    Food& food = kitchen.PutFood(PotOn("V2"), {BoiledTomato});
    kitchen.Run(Seconds(30));
    EXPECT_EQ(food.WorkingState(), Complete);
    // Without burning, the keeping time does not even begin to count.
    EXPECT_EQ(food.FoodCompleteValue(), 0);
}

struct WarningBar
{
    void OnProgress(int, FP percent) { shown.push_back(percent); }
    std::vector<FP> shown;
};

TEST_F(Cooking, TheWarningBarKeepsASliverThroughTheGrace)
{
    Food& food = CookTo(kitchen.PutFood(PotOn("V"), {BoiledTomato}), Warning, 0);
    WarningBar bar;
    // Subscribed after the food has reached Warning, so that the events of the way there stay out
    // of the list. The bar is declared first and therefore outlives the subscription.
    const auto listening =
        EventManager.Subscribe(EventToView::EVT_UPDATE_PROGRESS_WARNING, Listen<&WarningBar::OnProgress>(&bar));

    for (const int heat : {2, 6, 1, 1})
        food.AddFoodValue(heat);
    // The bar shows what is left of eight: 2 leaves 75 percent and 6 more leave 0. The first unit
    // of grace shows 1, and the second ends it with 0.
    EXPECT_THAT(bar.shown, ElementsAre(75, 0, 1, 0, 0)) << "turning into ash shows it once more";
    EXPECT_TRUE(food.CheckGarbage());
}

TEST_F(Cooking, AMixTakesOverWhatBothFoodsHaveBuiltUp)
{
    struct Case
    {
        KitchenUtensilState mine;
        KitchenUtensilState theirs;
        KitchenUtensilState state;
        FP complete;
        FP warning;
    };
    // The mix takes the earlier of the two states and the smaller of each value. In the second
    // case a warning food, with 6 of keeping and 3 of warning, meets a complete one with 2 and 0,
    // which gives Complete with 2 and 0.
    for (const Case& mix : {Case{Warning, Warning, Warning, 6, 2}, Case{Warning, Complete, Complete, 2, 0},
                            Case{Complete, Warning, Complete, 3, 0}, Case{Complete, Working, Working, 0, 0},
                            Case{Working, Complete, Working, 0, 0}})
    {
        SCOPED_TRACE(testing::Message() << int(mix.mine) << " with " << int(mix.theirs));
        Food& food = CookTo(kitchen.PutFood(PotOn("V1"), {BoiledTomato}), mix.mine, 3);
        Food& other = CookTo(kitchen.PutFood(PotOn("V2"), {BoiledPotato}), mix.theirs, 2);
        // Work and history are read before the mix, because afterwards the other food has been
        // absorbed and its pot is empty. The work is added up, unlike the keeping and warning
        // values.
        const FP work = food.FoodOperationValue() + other.FoodOperationValue();
        const FoodTrack* const history = other.GetFoodTrack();

        ASSERT_TRUE(food.TryMix(&PotOn("V2"), 0, true, false));
        EXPECT_THAT(food.ElementIds(), ElementsAre(BoiledTomato, BoiledPotato));
        EXPECT_EQ(food.WorkingState(), mix.state);
        EXPECT_EQ(food.FoodOperationValue(), work);
        EXPECT_EQ(food.FoodCompleteDuration(), 12);
        EXPECT_EQ(food.FoodCompleteValue(), mix.complete);
        EXPECT_EQ(food.FoodWarningValue(), mix.warning);
        EXPECT_FALSE(PotOn("V2").HasContent());
        EXPECT_EQ(food.GetFoodTrack()->OldFoodTracks().back(), history);
        // Empties the first pot for the next case.
        food.Release();
    }
}

TEST_F(Cooking, AFreshIngredientStartsTheCookingAgainAndKeepsTheWorkDone)
{
    Food& food = CookTo(kitchen.PutFood(PotOn("V"), {BoiledTomato}), Warning, 3);
    kitchen.PutFood(kitchen.Chef(), {SlicedPotato});
    kitchen.Use("V");

    EXPECT_THAT(food.ElementIds(), ElementsAre(BoiledTomato, BoiledPotato));
    EXPECT_EQ(food.WorkingState(), Working);
    // The six units of work already done now stand against the twelve that two ingredients need,
    // hence 50 percent.
    EXPECT_EQ(food.GetCookProgress().AsInt(), 50);
    EXPECT_EQ(food.FoodWarningValue(), 0);
}

TEST_F(Cooking, RefusedMixesAndQuestionsLeaveNoTrace)
{
    Food& soup = kitchen.PutFood(PotOn("V"), {BoiledTomato});
    Food& slices = kitchen.PutFood(kitchen.At("T1"), {SlicedPotato});
    Food& raw = kitchen.PutFood(kitchen.At("K"), {Potato});
    Food& halfBaked = CookTo(kitchen.PutFood(kitchen.At("O"), {BakedDough}), Working, 1);
    Food& burnt = CookTo(kitchen.PutFood(PotOn("V2"), {BoiledPotato}), OverCooked, 0);
    Food& plated = kitchen.PutFood(kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate), {SlicedTomato});

    const auto ask = [&]
    {
        // The first three would be allowed, but with the third argument false they only ask. The
        // mixes below them are told to go ahead and are refused, and neither kind may write to the
        // trace.
        EXPECT_TRUE(soup.TryMix(&slices, 0, false, false));
        EXPECT_TRUE(slices.TryPutTo(&kitchen.At("K"), 0, false));
        EXPECT_TRUE(Food::TryGenContentTo(&soup, SlicedPotato, 0, false));
        EXPECT_FALSE(soup.TryMix(&raw, 0, true, false));
        EXPECT_FALSE(soup.TryMix(&kitchen.At("p"), 0, true, false));
        EXPECT_FALSE(soup.TryMix(&soup, 0, true, false));
        EXPECT_FALSE(burnt.TryMix(&plated, 0, true, false));
        EXPECT_FALSE(plated.TryMix(&halfBaked, 0, true, false));
    };
    // All eight calls share one trace, so a single side effect in any of them fails the check.
    EXPECT_THAT(TracedBy(ask), ElementsAre());
}

TEST_F(Cooking, AHalfCookedFoodOffTheFireLeavesAFinishedOneOnIt)
{
    Food& cold =
        CookTo(kitchen.PutFood(kitchen.PutUtensil(kitchen.At("T"), ContainerType::Pot), {BoiledTomato}), Working, 1);
    Food& hot = CookTo(kitchen.PutFood(PotOn("V"), {BoiledPotato}), Complete, 0);
    // Only asks, so both foods are still in their pots for the second question, when the cold one
    // is done.
    EXPECT_FALSE(cold.TryMix(&hot, 0, false, false));
    CookTo(cold, Complete, 0);
    EXPECT_TRUE(cold.TryMix(&hot, 0, false, false));
}

TEST_F(Cooking, WhereAFoodMayGo)
{
    Utensil& plate = kitchen.PutUtensil(kitchen.At("T1"), ContainerType::Plate);
    Station& table = kitchen.At("T2");
    Station& bin = kitchen.At("X");

    Food& onBoard = kitchen.PutFood(kitchen.At("K"), {Tomato});
    // An uncut tomato has to stay on the board until the cutting is complete and has turned it
    // into slices.
    EXPECT_FALSE(onBoard.CanPutTo(&table));
    CookTo(onBoard, Complete, 0);
    EXPECT_THAT(onBoard.ElementIds(), ElementsAre(SlicedTomato));
    EXPECT_TRUE(onBoard.CanPutTo(&table));

    Food& stew = CookTo(kitchen.PutFood(PotOn("V"), {BoiledTomato, BoiledPotato}), Working, 1);
    // The same stew is taken further from check to check, Working, Complete, OverCooked, and the
    // order cannot be changed because CookTo never goes back. The plate must be empty until the
    // last of these questions.
    EXPECT_FALSE(stew.CanPutTo(&plate));
    EXPECT_TRUE(stew.CanPutTo(&bin));
    EXPECT_TRUE(CookTo(stew, Complete, 0).CanPutTo(&plate));

    // Ash goes onto a plate only from a station.
    EXPECT_FALSE(CookTo(stew, OverCooked, 0).CanPutTo(&plate));
    EXPECT_TRUE(stew.CanPutTo(&bin));
    EXPECT_TRUE(CookTo(kitchen.PutFood(kitchen.At("O"), {BakedDough}), OverCooked, 0).CanPutTo(&plate));

    Food& plated = kitchen.PutFood(plate, {SlicedTomato});
    // Once on a plate, the food may not go back to a bare table, but a place that cooks still
    // takes it.
    EXPECT_FALSE(plated.CanPutTo(&table));
    EXPECT_TRUE(plated.CanPutTo(&kitchen.At("O")));
    EXPECT_TRUE(plated.CanPutTo(&PotOn("V2")));
}

TEST_F(Cooking, AHolderThatTransformsAFoodStartsItAfresh)
{
    Food& food = CookTo(kitchen.PutFood(kitchen.At("K"), {Tomato}), Complete, 0);
    food.PutTo(&kitchen.At("T"), 0);
    // A table leaves the slices as they are, so their state survives the move.
    EXPECT_EQ(food.WorkingState(), Complete);

    food.PutTo(&PotOn("V"), 0);
    // The element names the form a food has in its holder, not its progress: slices become
    // BoiledTomato on entering the pot, and the boiling begins at zero.
    EXPECT_THAT(food.ElementIds(), ElementsAre(BoiledTomato));
    EXPECT_EQ(food.WorkingState(), Idle);
    EXPECT_EQ(food.FoodOperationValue(), 0);
}

TEST_F(Cooking, ABoxFillsABowlDirectlyUnlessItsFoodMustBeCut)
{
    Utensil& bowl = kitchen.PutUtensil(kitchen.Chef(), ContainerType::MixingBowl);
    // Raw berries would have to be cut first, so the box cannot put them straight into the bowl.
    EXPECT_FALSE(Food::TryGenContentTo(&bowl, Berries, 0, true));
    kitchen.Use("m");
    EXPECT_THAT(kitchen.ElementsIn(bowl), ElementsAre(BlendedMilk));

    EXPECT_TRUE(Food::TryGenContentTo(bowl.GetTopContent(), SlicedBerries, 0, true));
    // The berries came second but stand first: the ids are kept in order, not by arrival.
    EXPECT_THAT(kitchen.ElementsIn(bowl), ElementsAre(BlendedBerries, BlendedMilk));
}

TEST_F(Cooking, TwoFoodsSwapHoldersAndForms)
{
    Food& held = kitchen.PutFood(kitchen.Chef(), {SlicedPotato});
    Food& other = kitchen.PutFood(kitchen.At("T"), {Tomato});

    // The target is the table, and the food to swap with is found on it.
    ASSERT_TRUE(held.TryExchange(&kitchen.At("T"), 0, true));
    EXPECT_EQ(held.Parent(), &kitchen.At("T"));
    EXPECT_EQ(other.Parent(), &kitchen.Chef());
}

TEST_F(Cooking, HintsNameAnActionOnlyWhenTheKitchenOffersJustOne)
{
    const auto actionOf = [&](int element)
    { return kitchen.PutFood(kitchen.At("T"), {element}).GetOnlyOneCookingAction(Team::TeamA); };

    EXPECT_EQ(actionOf(SlicedPotato), CookingFoodAction::Boil);
    EXPECT_EQ(actionOf(SlicedTomato), CookingFoodAction::NoAction);
    EXPECT_EQ(actionOf(Rice), CookingFoodAction::NoAction);
}

TEST_F(Cooking, AReleasedFoodIsClearedTwiceAndGoesOnlyOnce)
{
    using enum TraceId;
    Food& food = kitchen.PutFood(kitchen.At("T"), {Tomato});
    const auto trace = TracedBy([&] { food.Release(); });

    EXPECT_EQ(trace.front(), FoodRelease);
    // Clearing runs twice within one release, while the second Release does nothing at all. It is
    // called through the same reference, so a released food has to remain a valid object.
    EXPECT_EQ(std::ranges::count(trace, FoodClear), 2);
    EXPECT_TRUE(MoveableManager::Instance()->GetAllFood().empty());
    EXPECT_THAT(TracedBy([&] { food.Release(); }), ElementsAre());
}

/// Flat dough that other food is laid on, raw or once it is baked.
struct CookingWithBread : Cooking
{
    CookingWithBread() : Cooking({{"elements_model", "id: 10091 is_food_container: true"}}) {}
};

TEST_F(CookingWithBread, BreadTakesOtherFoodInAndNeverTheOtherWayRound)
{
    Food& bread = kitchen.PutFood(kitchen.At("T1"), {RolledDough});
    Food& tomato = kitchen.PutFood(kitchen.At("T2"), {SlicedTomato});
    // Both directions are only asked, so the tomato still lies on its table for the second one.
    EXPECT_TRUE(bread.TryMix(&tomato, 0, false, false));
    EXPECT_FALSE(tomato.TryMix(&bread, 0, false, false));
}

/// Boiled tomatoes that other food is laid in.
struct CookingWithSauce : Cooking
{
    CookingWithSauce() : Cooking({{"elements_model", "id: 10212 is_food_container: true"}}) {}
};

TEST_F(CookingWithSauce, ADishThatMustCookTakesInOnlyWhatIsDone)
{
    Food& sauce = kitchen.PutFood(PotOn("V"), {BoiledTomato});
    Food& potato = kitchen.PutFood(kitchen.At("T1"), {SlicedPotato});
    // An ordinary soup accepts freshly sliced potato, as the refusal test above shows. As a food
    // container, the sauce wants the potato finished in its own right first.
    EXPECT_FALSE(sauce.TryMix(&potato, 0, false, false));
    CookTo(potato, Complete, 0);
    EXPECT_TRUE(sauce.TryMix(&potato, 0, false, false));
}

class CookingWithoutGarbage : public Cooking
{
protected:
    // Points the utensil at a garbage entry that cannot be found, so there is no ash to turn into.
    CookingWithoutGarbage() : Cooking({{"kitchenutensil", "id: 2 garbage_id: 8"}}) {}
};

TEST_F(CookingWithoutGarbage, AFoodBurnsInTheFormItHas)
{
    const Food& food = CookTo(kitchen.PutFood(PotOn("V"), {BoiledTomato}), OverCooked, 0);
    // The state still reaches OverCooked; just the change of form is skipped, and the failed
    // lookup is logged.
    EXPECT_THAT(food.ElementIds(), ElementsAre(BoiledTomato));
    EXPECT_THAT(kitchen.Errors(), testing::HasSubstr("Garbage 8"));
}

} // namespace
} // namespace brigade

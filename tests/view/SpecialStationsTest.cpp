/*
 * Puts single stations of the sample stages into a state and checks what a player sees and hears
 * of it: meshes, effects, hints, progress bars, animator triggers. Logic gives the station in the
 * battle and ViewOf the view for the same key; a test either drives the battle and lets the view
 * follow, or calls the view or raises its event directly. Battle steps and frames are separate
 * clocks, and some tests let only one of them go on to tell which one an effect obeys. After
 * BuildViews the tests look views up again instead of keeping a reference.
 */
#include "ShownStations.h"
#include "battle/engine/EngineBattle.h"
#include "battle/kitchen/stations/StationFishingRod.h"
#include "battle/kitchen/stations/StationSakura.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/io/PlayerprefsManager.h"
#include "platform/render/SpriteRenderer.h"
#include "view/characters/MonoPlayer.h"
#include "view/factories/MonoFoodFactory.h"
#include "view/food/MonoFood.h"
#include "view/stations/MonoBonfire.h"
#include "view/stations/MonoFishingRod.h"
#include "view/stations/MonoHugeFood.h"
#include "view/stations/MonoLuckyCat.h"
#include "view/stations/MonoSakura.h"
#include "view/stations/MonoSlime.h"
#include "view/stations/MonoSlotMachine.h"

#include <set>

namespace brigade
{
namespace
{

/// Follows the progress bars.
struct ShownBar
{
    // Takes reports from whichever bar sends them, as the transform is ignored; a test has to see
    // to it that only the bar it means is moving.
    void OnUpdate(Transform*, float progress, bool) { value = progress; }
    void OnClear(Transform*) { value.reset(); }

    // The last progress reported, where 50 is half. Empty before the first report and after a
    // clear, so a bar that is gone differs from one at zero.
    std::optional<float> value;
    Subscription updates =
        EventManager.Subscribe(EventViewToView::EVT_UPDATE_SLIDER, Listen<&ShownBar::OnUpdate>(this));
    Subscription clears = EventManager.Subscribe(EventViewToView::EVT_CLEAR_SLIDER, Listen<&ShownBar::OnClear>(this));
};

// Adds to the fixture a count over the whole scene, needed for hints and effects that are not
// looked for below one view, and a prepared start for the tests about fishing.
class SpecialStationViews : public ShownStations
{
protected:
    static constexpr int RodStart = 1, RodWaiting = 2, RodWorking = 3;
    static constexpr int PotGrowing = 0, PotRipe = 1, PotWilted = 2;

    /// How many objects of that name are switched on in the scene.
    static int Showing(std::string_view name)
    {
        // The predicate counts as a side effect and accepts no node, so the search has to go on
        // through the whole scene. Names match by their beginning, and an object under a parent
        // that is switched off does not count.
        int count = 0;
        SceneManager::FindComponent<Transform>(
            [&](const Transform& node)
            {
                count += node.Object().ActiveInHierarchy() && node.Object().Name().starts_with(name);
                return false;
            });
        return count;
    }

    /// Runs the fish market up to its first order, which needs fish unless said otherwise; the secret dish always does.
    void StartFishing(int guidedUses, int element = SlicedFish, LockStepMode mode = LockStepMode::Local)
    {
        // The old battle ends before the saved count and the tables change, so that only the new
        // one works with them.
        battle.reset();
        PlayerprefsManager::SetInt("T_FISHING_ROD_USE_NUMBER", guidedUses);
        // Both dishes on the menu get the same element, so whichever is ordered first, the test
        // knows what it needs.
        for (const int dish : {4, 5})
            game.Tables().Set("formula", fmt::format("id_key: {} element_ids: [{}]", dish, element));
        game.Tables().Set("battle_order_config", MenuRow(2, {4, 5}).second);
        Start({.stage = Stages::CustomerRace, .mode = mode});
        EventManager.AddEventListener(EventToView::EVT_NEW_ORDER, Listen<&SpecialStationViews::OnOrder>(this));
        // Must be empty before the run: an order left from an earlier battle would end RunUntil at
        // once and keep OnOrder from taking the new one.
        firstOrder = nullptr;
        battle->RunUntil([this] { return firstOrder; });
        EventManager.RemoveListener(EventToView::EVT_NEW_ORDER, Listen<&SpecialStationViews::OnOrder>(this));
    }

    // Keeps the first order that is not special. If a special one comes first, the field stays
    // null and the run goes on; the next ordinary order is taken, and later ones change nothing.
    void OnOrder(Order* order) { firstOrder = firstOrder || order->Special() ? firstOrder : order; }

    Order* firstOrder = nullptr;
};

TEST_F(SpecialStationViews, ARodShowsItsCatchAndTheMeshInItsHolder)
{
    Start({.stage = Stages::CustomerRace});
    battle->Play();
    auto& rod = ViewOf<MonoFishingRod>("j1");
    rod.OnChangeState(RodWaiting);
    const Transform* const hook = rod.AttachPoint.Get();
    ASSERT_EQ(hook->ChildCount(), 1);
    // The reference is kept through the changes of state below. That this same object is switched
    // off and on, with one child on the hook at the end, shows that the catch is reused and not
    // added a second time.
    const SceneObject& model = hook->GetChild(0)->Object();

    rod.OnChangeState(RodWorking);
    EXPECT_FALSE(Visible(rod, "FishingRod_Mesh"));
    rod.OnChangeState(RodStart);
    EXPECT_TRUE(Visible(rod, "FishingRod_Mesh"));
    EXPECT_FALSE(model.ActiveSelf());
    rod.OnChangeState(RodWaiting);
    EXPECT_TRUE(model.ActiveSelf());
    EXPECT_EQ(hook->ChildCount(), 1);
}

TEST_F(SpecialStationViews, ViewsBuiltAnewShowTheFishThatHasBitten)
{
    Start({.stage = Stages::CustomerRace});
    const auto& rod = dynamic_cast<StationFishingRod&>(Logic("j1"));
    ASSERT_TRUE(battle->RunUntil([&] { return rod.FishingState() == StationFishingRod::FishingRodState::WAITING; }));

    // Only the views are built anew, in this order; the battle keeps its state. The fish on the
    // new hook can therefore come only from the rod's state in the battle, not from an event that
    // was seen.
    MonoMoveableManager::Instance()->Clear();
    MonoMoveableManager::Instance()->Initialize();
    EngineBattle::Instance()->Rebuild();

    const Transform& hook = *ViewOf("j1").AttachPoint;
    ASSERT_EQ(hook.ChildCount(), 1);
    EXPECT_TRUE(hook.GetChild(0)->Object().ActiveSelf());
}

TEST_F(SpecialStationViews, WhoComesBackSeesAFisherWithHisRodAndCatch)
{
    Start({.stage = Stages::CustomerRace});
    auto& rod = dynamic_cast<StationFishingRod&>(Logic("j1"));
    ASSERT_TRUE(battle->RunUntil([&] { return rod.AbleWork(); }));
    ASSERT_TRUE(rod.TryBeginWork(&battle->Chef(), true));
    battle->Play();
    // Looks up the player's view on each call, because BuildViews comes between the calls.
    const auto shownCatch = [this]
    {
        const Transform* const hook = ViewOf<MonoPlayer>(battle->Chef()).FishingRodNode();
        return hook && hook->ChildCount() == 1 && hook->GetChild(0)->Object().ActiveInHierarchy();
    };
    battle->BuildViews();
    EXPECT_FALSE(shownCatch()) << "he only reaches for it";

    battle->Play(Seconds(0.5));
    EXPECT_TRUE(shownCatch());
    battle->BuildViews();
    EXPECT_TRUE(shownCatch());
    // With the half second before, this goes past the end of the work, so the catch must be gone
    // from his rod.
    battle->Play(Seconds(1));
    EXPECT_FALSE(shownCatch());
}

TEST_F(SpecialStationViews, WhatIsInAPortalStaysHiddenFromWhoComesBack)
{
    Start({.stage = Stages::LiveRace});
    const Station& entry = Logic("n1");
    ASSERT_TRUE(battle->RunUntil([&] { return entry.HasContent(); }));
    // Held by itself because the entry is empty by the time the food has to be visible again.
    const AbstractMoveable& food = *entry.GetTopContent();
    battle->Play();
    battle->BuildViews();
    EXPECT_FALSE(ViewOf<MonoMoveable>(food).sceneObject->ActiveSelf());

    ASSERT_TRUE(battle->RunUntil([&] { return !entry.HasContent(); }));
    EXPECT_TRUE(ViewOf<MonoMoveable>(food).sceneObject->ActiveSelf());
}

TEST_F(SpecialStationViews, OwnRodsShowAHintUntilTheyHaveBeenUsedOftenEnough)
{
    StartFishing(3);
    EXPECT_TRUE(Visible(ViewOf("j1"), "OperateRing"));
    EXPECT_FALSE(Visible(ViewOf("j3"), "OperateRing"));
    EXPECT_EQ(Showing("FishingHint"), 0);
    Wait(1.2);
    EXPECT_FALSE(Visible(ViewOf("j1"), "OperateRing"));
    EXPECT_EQ(Showing("FishingHint"), 2);

    // Raised by hand, so the rod in the battle does not start. The view alone takes the hints away
    // and counts the use, from 3 to 4.
    EventManager.DispatchEvent(EventToView::EVT_FISHING_CHANGE_STATE, Logic("j1").GetGuid(), RodStart, FP(0),
                               battle->Chef().GetGuid());
    EXPECT_EQ(Showing("FishingHint"), 0);
    ASSERT_EQ(PlayerprefsManager::GetInt("T_FISHING_ROD_USE_NUMBER", 0), 4);

    // Sets the count back to 3, the last value that still gives a hint; 4, as tried below, gives
    // none. The views are rebuilt after 0.1 seconds, before the hint is due.
    StartFishing(3);
    Wait(0.1);
    battle->BuildViews();
    Wait(1.2);
    EXPECT_EQ(Showing("FishingHint"), 2) << "also to who comes back in mid-round";

    StartFishing(4);
    Wait(1.2);
    EXPECT_EQ(Showing("FishingHint"), 0);
}

TEST_F(SpecialStationViews, ARodShowsNoHintToAnObserverNorForADishThatIsStillSecret)
{
    // A count of 0 would give the hint to a player, so its absence is due to the observer mode
    // here and to the order without fish below.
    StartFishing(0, SlicedFish, LockStepMode::Observer);
    Wait(1.2);
    EXPECT_EQ(Showing("FishingHint"), 0);
    StartFishing(0, SlicedCucumber);
    Wait(1.2);
    EXPECT_EQ(Showing("FishingHint"), 0);

    // Once the guest asks for it, everybody sees it.
    OrderManager& orders = *OrderManager::Instance();
    // Finishes the orders at the front one after another and stops at the special one, which stays
    // open so that its need for fish can show.
    for (Order* order = firstOrder; !order->Special(); order = orders.GetOrderCustomer().front())
        orders.FinishOrder(&battle->Chef(), order->PlateStationController(), order, nullptr, true);
    Wait(1.2);
    EXPECT_EQ(Showing("FishingHint"), 2);
}

TEST_F(SpecialStationViews, ARodsHintBeginsAnewInEachRound)
{
    StartFishing(0);
    // Uses the rod once, which hides the hint for this round. The count is then 1, still low
    // enough for a hint in the next.
    EventManager.DispatchEvent(EventToView::EVT_FISHING_CHANGE_STATE, Logic("j1").GetGuid(), RodStart, FP(0),
                               battle->Chef().GetGuid());
    OrderManager::Instance()->FinishSpeOrder(Team::TeamB);
    battle->Run(Seconds(5));
    Wait(1.2);
    EXPECT_EQ(Showing("FishingHint"), 2);
}

TEST_F(SpecialStationViews, ARodsHintGoesWithItsOrder)
{
    StartFishing(0);
    Wait(1.2);
    auto& rod = ViewOf<MonoFishingRod>("j1");
    // Gives this rod something other than what is ordered. When the order ends, its hint goes and
    // does not return, while the other rod keeps its own: two become one.
    rod.SetElementId(Milk);
    rod.OnOrderFinished(firstOrder);
    Wait(1.2);
    EXPECT_EQ(Showing("FishingHint"), 1);

    battle.reset();
    EXPECT_EQ(Showing("FishingHint"), 0);
}

TEST_F(SpecialStationViews, TheSprayIsPointedAtWhileAnyOfItsPotsIsWilted)
{
    struct Change
    {
        std::string pot;
        int state;
        std::string triggers;
        int hints;
    };
    Start({.stage = Stages::Pve});
    // The replaced controllers have no transition that would use up a trigger, so what a view sets
    // can still be read after the event.
    for (const char* const pot : {"w1", "w2"})
        KeepTriggers(AnimatorOf(ViewOf(pot)), R"(["GrowUp", "Close", "Withered", "Watering"])");
    // The rows build on each other. With both pots wilted there is still one hint; it stays when
    // w1 recovers, because w2 is wilted, and goes with w2. "Watering" is due only when a pot grows
    // again after wilting: in the last row w1 was ripe, so "Close" comes alone.
    for (const auto& [pot, state, triggers, hints] : std::vector<Change>{{"w1", PotWilted, "Withered", 1},
                                                                         {"w2", PotWilted, "Withered", 1},
                                                                         {"w1", PotGrowing, "Close Watering", 1},
                                                                         {"w2", PotGrowing, "Close Watering", 0},
                                                                         {"w1", PotRipe, "GrowUp", 0},
                                                                         {"w1", PotGrowing, "Close", 0}})
    {
        Wait(0.1);
        EventManager.DispatchEvent(EventToView::EVT_FLOWERPOT_CHANGE_STEATE, Logic(pot).GetGuid(), state);
        EXPECT_EQ(TakeTriggers(AnimatorOf(ViewOf(pot)), {"GrowUp", "Close", "Withered", "Watering"}), triggers);
        EXPECT_EQ(Showing("WateringHint"), hints);
    }
}

TEST_F(SpecialStationViews, TheBarsOfRodAndSprayCountStepsAndNotFrames)
{
    // Runs half the steps, then lets only frames pass. For the rod that is 18 of 36 steps and then
    // half a second of frames; a bar that counted frames would have moved well past 50. The second
    // run goes 4 steps beyond the end, by when the bar must be cleared.
    const auto expectHalf = [this](Station& station, int stepsOfHalf)
    {
        // Built before the work begins, so that it hears the first report.
        const ShownBar bar;
        SCOPED_TRACE(station.Key());
        // A failure here leaves only this lambda, and the test goes on with the next station.
        ASSERT_TRUE(station.TryBeginWork(&battle->Chef(), true));
        battle->Run(stepsOfHalf);
        Wait(0.5);
        EXPECT_NEAR(bar.value.value_or(0), 50, 3);
        battle->Run(stepsOfHalf + 4);
        Wait(0.1);
        EXPECT_FALSE(bar.value);
    };
    Start({.stage = Stages::CustomerRace});
    auto& rod = dynamic_cast<StationFishingRod&>(Logic("j1"));
    ASSERT_TRUE(battle->RunUntil([&] { return rod.AbleWork(); }));
    expectHalf(rod, 3 + 15);

    battle.reset();
    Start({.stage = Stages::Pve});
    battle->Run(Seconds(4));
    battle->Chef().SetPosition({6, 0, 5});
    battle->Chef().SetAngle(0);
    Station& spray = Logic("Q1");
    expectHalf(spray, 22);

    // The predicate itself starts the work: it tries again after each step until the spray
    // accepts.
    ASSERT_TRUE(battle->RunUntil([&] { return spray.TryBeginWork(&battle->Chef(), true); }));
    const ShownBar bar;
    // This ends just after the full bar, at twice 22 steps, and before the 48 after which
    // expectHalf has seen it cleared. In that gap the spray is still working and the bar has to
    // stay.
    battle->Run(Seconds(1.5));
    Wait(0.1);
    EXPECT_EQ(spray.WorkingState(), KitchenUtensilState::Working);
    EXPECT_TRUE(bar.value) << "until the water comes";
}

TEST_F(SpecialStationViews, TheSpraySprinklesAudibly)
{
    Start({.stage = Stages::Pve});
    MonoStation& spray = ViewOf("Q1");
    EXPECT_FALSE(Visible(spray, "Water"));
    spray.ChangeState(KitchenUtensilState::Complete);
    Wait(1.5);
    EXPECT_TRUE(Visible(spray, "Water"));
    EXPECT_TRUE(Sounds("Sprinkle"));
    // No frame passes before the next check, so the change of state itself has to end the sound.
    spray.ChangeState(KitchenUtensilState::Idle);
    EXPECT_FALSE(Sounds("Sprinkle"));
}

TEST_F(SpecialStationViews, TheLuckyCatWavesForEachTeamAndTimesItsEffectsBySteps)
{
    Start({.stage = Stages::Pve});
    auto& cat = ViewOf<MonoLuckyCat>("U1");
    cat.ShowCatArm(Team::TeamA, true);
    // Four seconds of frames raise the arm and its token, but the hearts stay. They go only after
    // 3.2 seconds of battle below, as does the puff, which appears at the named station and not at
    // the cat.
    Wait(4);
    const Transform* const token = Visible(cat, "Blue");
    ASSERT_TRUE(token);
    EXPECT_EQ(token->Parent(), Visible(cat, "RightArm"));
    EXPECT_GT(token->Position().y, token->Parent()->Position().y);
    EXPECT_FALSE(Visible(cat, "Red"));
    EXPECT_TRUE(Visible(cat, "Hearts"));

    cat.ShowCatSmoke(Logic("T1").GetGuid());
    EXPECT_TRUE(Visible(ViewOf("T1"), "GoldPuff"));
    battle->Play(Seconds(3.2), 30);
    EXPECT_FALSE(Visible(cat, "Hearts"));
    EXPECT_FALSE(Visible(ViewOf("T1"), "GoldPuff"));

    cat.ShowCatArm(Team::TeamA, false);
    EXPECT_FALSE(Visible(cat, "Blue"));
    EXPECT_FALSE(Visible(cat, "Hearts"));

    // Effects that are still out go back with the battle.
    cat.ShowCatArm(Team::TeamB, true);
    cat.ShowCatSmoke(Logic("T1").GetGuid());
    EXPECT_EQ(Visible(cat, "Red")->Parent(), Visible(cat, "LeftArm"));
    battle.reset();
    // Neither count can be negative, so a sum of 0 means that both effects are gone.
    EXPECT_EQ(Showing("Hearts") + Showing("GoldPuff"), 0);
}

TEST_F(SpecialStationViews, ABonfireShowsItsLevelWhateverItCooks)
{
    Start({.stage = Stages::Endless});
    auto& fire = ViewOf<MonoBonfire>("N1");
    // Listens from before the first change. An empty value after ResetProgress then means that the
    // fire sent no progress to a bar.
    ShownBar bar;
    fire.ChangeWorkingState(3);
    fire.ChangeState(KitchenUtensilState::Working);
    fire.ResetProgress(50, false);
    EXPECT_TRUE(Visible(fire, "HighFire"));
    EXPECT_FALSE(Visible(fire, "LowFire"));
    EXPECT_FALSE(bar.value);
    fire.ChangeWorkingState(0);
    EXPECT_FALSE(Visible(fire, "HighFire"));
}

TEST_F(SpecialStationViews, AHugeFoodShowsOneSizeAtATime)
{
    Start({.stage = Stages::Endless});
    auto& pumpkin = ViewOf<MonoHugeFood>("H1");
    for (const int state : {1, 2, 3, 0})
    {
        pumpkin.OnChangeState(state);
        // A state of 7 must leave the size as the call before has set it. State 3 shows none of
        // the three sizes, and 0 comes last to show that the full one returns.
        pumpkin.OnChangeState(7);
        EXPECT_EQ(Visible(pumpkin, "Full") != nullptr, state == 0);
        EXPECT_EQ(Visible(pumpkin, "Half") != nullptr, state == 1);
        EXPECT_EQ(Visible(pumpkin, "Tiny") != nullptr, state == 2);
    }
    EXPECT_TRUE(Sounds("Split") && Sounds("SplitAgain"));
}

TEST_F(SpecialStationViews, EachLifeOfASlimeHasANewBodyThatCarriesItsFood)
{
    Start({.stage = Stages::Pve});
    auto& slime = ViewOf<MonoSlime>("s1");
    const Transform* const node = &slime.sceneObject->GetTransform();
    const auto carriesFood = [&]
    {
        // Searched for on each call, as the body changes with each life while the view and its
        // node stay. Besides a visible body there must be food, and it must hang below that body.
        const Transform* const body = Visible(slime, "Jelly");
        return body && slime.GetTopContent() && slime.GetTopContent()->transform->IsBelow(*body);
    };
    EXPECT_TRUE(carriesFood());

    Logic("s1").OnDeath({});
    ASSERT_TRUE(battle->RunUntil([&] { return slime.IsDeath(); }));
    EXPECT_EQ(Showing("Jelly"), 0);

    ASSERT_TRUE(battle->RunUntil([&] { return !slime.IsDeath(); }));
    battle->Play();
    EXPECT_TRUE(carriesFood());
    EXPECT_EQ(slime.transform.Get(), node);
    // The new body has to stand where the battle has the slime, not where the last one fell.
    EXPECT_LT(Length(Visible(slime, "Rig")->Position() - Logic("s1").Position().GetVector()), 0.01F);
    EXPECT_EQ(Showing("Jelly"), 1);

    battle.reset();
    EXPECT_EQ(Showing("Jelly"), 0);
}

TEST_F(SpecialStationViews, TheFoodOnASlimeLeavesNoIconBehind)
{
    struct Icons
    {
        // Food is noted by its address as a MonoMoveable; OnClear converts its MonoFood to the
        // same base, so both mean the same entry.
        void OnCreate(MonoMoveable* food, std::span<const int>, int) { shown.insert(food); }
        void OnClear(MonoFood* food) { shown.erase(food); }

        std::set<const MonoMoveable*> shown;
    } icons;
    Start({.stage = Stages::Pve});
    // Both subscriptions are declared after the set, so they are destroyed before it.
    const Subscription creates =
        EventManager.Subscribe(EventViewToView::EVT_CREATE_FOOD_ICON, Listen<&Icons::OnCreate>(&icons));
    const Subscription clears =
        EventManager.Subscribe(EventViewToView::EVT_CLEAR_FOOD_ICON, Listen<&Icons::OnClear>(&icons));
    auto& food = dynamic_cast<MonoFood&>(*ViewOf("s1").GetTopContent());
    MonoFoodFactory::Rebind(food, std::vector<int>{SlicedTomato}, ContainerType::Table);
    // Without an icon to begin with, its absence after the clearing would prove nothing.
    ASSERT_TRUE(icons.shown.contains(&food));

    ViewOf("s1").ClearIcon();
    ViewOf("s1").MonoClear();
    EXPECT_FALSE(icons.shown.contains(&food));
    EXPECT_EQ(Showing("Jelly"), 0);
}

TEST_F(SpecialStationViews, TheReelsStopTogetherAfterTwoSeconds)
{
    constexpr int SoupIcon = 192001, SaladIcon = 192002;
    Start({.stage = Stages::SlotMachine});
    auto& machine = ViewOf<MonoSlotMachine>("z1");
    const auto reels = machine.sceneObject->GetComponentsInChildren<SpriteRenderer>();
    machine.BeginSlotMachine(std::vector{SoupIcon, SoupIcon, SoupIcon, SoupIcon});
    Wait(1.9);
    EXPECT_FALSE(reels.at(0)->sprite);

    // Comes 1.9 seconds into the first draw and replaces only the reels it names. The check
    // follows at 2.1 seconds, so the clock was not started again: reel 0 shows the new icon, reel
    // 1 is empty for -1, and reel 2 keeps the soup of the first call.
    machine.BeginSlotMachine(std::vector{SaladIcon, -1});
    Wait(0.2);
    EXPECT_EQ(reels.at(0)->sprite, ResManager::LoadAtlasSprite(SaladIcon));
    EXPECT_FALSE(reels.at(1)->sprite);
    EXPECT_EQ(reels.at(2)->sprite, ResManager::LoadAtlasSprite(SoupIcon));
}

TEST_F(SpecialStationViews, TheReelsShowTheLastDrawToWhoComesBack)
{
    Start({.stage = Stages::SlotMachine});
    battle->Run(Seconds(4));
    ASSERT_TRUE(Logic("z1").TryBeginWork(&battle->Chef(), true));
    // Finds the machine's view only after the wait, so it also works on views that have just been
    // rebuilt. Sprites are compared by address.
    const auto reelsAfter = [](double seconds)
    {
        Wait(seconds);
        std::vector<const Sprite*> sprites;
        for (const SpriteRenderer* const reel : ViewOf("z1").sceneObject->GetComponentsInChildren<SpriteRenderer>())
            sprites.push_back(reel->sprite.get());
        return sprites;
    };
    const auto drawn = reelsAfter(2.5);
    EXPECT_TRUE(drawn.at(0));

    battle->BuildViews();
    // A tenth of a second is too short for a new spin, so equal sprites mean that the result is
    // shown at once.
    EXPECT_EQ(reelsAfter(0.1), drawn);
    EXPECT_FALSE(Visible(ViewOf("z1"), "Drums"));
}

TEST_F(SpecialStationViews, TheNinjaCatIsAsHappyAsItHasCut)
{
    Start({.stage = Stages::Pve});
    auto& sakura = ViewOf<MonoSakura>("k1");
    const auto& station = dynamic_cast<StationSakura&>(Logic("k1"));
    // Waits for the cat in the battle and for its smoke in the view, since the cat's own view is
    // looked up next.
    ASSERT_TRUE(battle->RunUntil([&] { return station.GetNpcGuid() != 0 && Visible(sakura, "CatSmoke"); }));
    const Animator& cat = AnimatorOf(*MonoMoveableManager::Instance()->Find(station.GetNpcGuid()));
    for (const auto& [cuts, mood] : {std::pair{0, "BlackCatAnger"}, {1, "BlackCatHappy01"}, {2, "BlackCatHappy02"}})
    {
        // Effect 2 sets the mood that belongs to the number of cuts, and effect 3 with the same
        // number takes it back, so each turn starts without the mood of the last.
        sakura.OnShowEffect(2, cuts);
        EXPECT_TRUE(cat.GetBool(mood)) << mood;
        sakura.OnShowEffect(3, cuts);
        EXPECT_FALSE(cat.GetBool(mood)) << mood;
    }
}

} // namespace
} // namespace brigade

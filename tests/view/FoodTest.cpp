/*
 * Checks how foods, plates and utensils look and sound while a battle runs, and that the sample
 * tables name resources which can be loaded. FoodIcons listens to the events meant for the
 * interface and keeps what would be on screen, so the tests can compare marks and bars without
 * drawing them. FoodViews holds one battle with its pot, stove and table; tests change the
 * battle's objects or their views and then read views, icons and audio sources. Several tests
 * discard the views and build them again from the running battle, which must bring back the same
 * picture.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/StationUtensilData.h"
#include "battle/kitchen/utensils/UtensilPlate.h"
#include "config/DataManager.h"
#include "events/EventToView.h"
#include "events/EventViewToView.h"
#include "framework/resources/Theme.h"
#include "platform/render/MeshRenderer.h"
#include "platform/render/ParticleSystem.h"
#include "support/Existing.h"
#include "support/battle/Kitchen.h"
#include "support/battle/LoggedBattle.h"
#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/food/MonoFood.h"
#include "view/food/MonoUtensilPlate.h"

#include "battleinfo.pb.h"
#include "element.pb.h"

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <map>
#include <set>

namespace brigade
{

namespace
{

using testing::ElementsAre;
using testing::IsEmpty;
using testing::Pair;
using testing::SizeIs;

/// What the battle's interface would draw above the foods, from their events.
class FoodIcons
{
public:
    FoodIcons()
    {
        using Event = EventViewToView;
        // Each handler records or removes one kind of icon. The letter in Show and Hide is what
        // Marks later reports for it.
        On(Event::EVT_CREATE_FOOD_ICON, Listen<&FoodIcons::ShowIngredients>(this));
        On(Event::EVT_CLEAR_FOOD_ICON, Listen<&FoodIcons::HideIngredients>(this));
        On(Event::EVT_CREAT_COMPLETE_ICON, Listen<&FoodIcons::Show<'C'>>(this));
        On(Event::EVT_CLEAR_COMPLETE_ICON, Listen<&FoodIcons::Hide<'C'>>(this));
        On(Event::EVT_CREATE_BURN_ICON, Listen<&FoodIcons::Show<'B'>>(this));
        On(Event::EVT_CLEAR_BURN_ICON, Listen<&FoodIcons::Hide<'B'>>(this));
        On(Event::EVT_UPDATE_WARNING_ICON, Listen<&FoodIcons::ShowWarning>(this));
        On(Event::EVT_CLEAR_WARNING_ICON, Listen<&FoodIcons::Hide<'W'>>(this));
        On(Event::EVT_UPDATE_SLIDER, Listen<&FoodIcons::ShowBar>(this));
        On(Event::EVT_CLEAR_SLIDER, Listen<&FoodIcons::HideBar>(this));
    }

    /// The marks over any transform: B for burnt, C for complete, W for the warning.
    std::string Marks() const
    {
        // The set is ordered by letter first, so the result does not depend on the order of
        // events: a burnt and a complete food give BC. Two foods with the same mark give its
        // letter twice.
        std::string marks;
        for (const auto& [mark, transform] : mMarks)
            marks += mark;
        return marks;
    }

    std::map<const MonoMoveable*, std::vector<int>> ingredients;
    std::map<const Transform*, float> redBars;
    int capacity = 0;
    // Starts at -1 so that a warning of 0 percent can be told from none at all.
    int warningPercent = -1;
    bool isWarningOurs = false;

private:
    void On(auto event, const auto& listener) { mSubscriptions.push_back(EventManager.Subscribe(event, listener)); }

    void ShowIngredients(MonoMoveable* food, std::span<const int> icons, int holderCapacity)
    {
        // Copies the icons, because a span does not keep its elements alive after the event.
        ingredients[food].assign(icons.begin(), icons.end());
        capacity = holderCapacity;
    }
    void HideIngredients(MonoFood* food) { ingredients.erase(food); }

    template <char Mark>
    void Show(Transform* transform)
    {
        mMarks.insert({Mark, transform});
    }
    template <char Mark>
    void Hide(Transform* transform)
    {
        mMarks.erase({Mark, transform});
    }
    void ShowBar(Transform* transform, float percent, bool isRed)
    {
        // Bars that are not red are left out, and such an update does not remove a red one stored
        // earlier. HideBar does that.
        if (isRed)
            redBars[transform] = percent;
    }
    void HideBar(Transform* transform) { redBars.erase(transform); }
    void ShowWarning(Transform* transform, int percent, bool isOurs)
    {
        // May arrive again with a new percentage; the set keeps a single W while the numbers are
        // replaced.
        Show<'W'>(transform);
        warningPercent = percent;
        isWarningOurs = isOurs;
    }

    std::set<std::pair<char, Transform*>> mMarks;
    // Declared last and therefore destroyed first, before the containers that the listeners write
    // to.
    std::vector<Subscription> mSubscriptions;
};

/// The first kitchen, where nobody cooks but the test.
class FoodViews : public testing::Test
{
protected:
    void TearDown() override
    {
        // Applies to each test of this fixture: an error in the log fails it even if its own
        // checks pass.
        for (const auto& line : log.lines)
            EXPECT_NE(line.level, LogLevel::Error) << line.text;
    }

    static AbstractContainer& First(ContainerType type, Team team = Team::TeamA)
    {
        return Existing(MoveableManager::Instance()->GetFirstContainer(type, team));
    }

    template <class View>
    static View& ViewOf(const AbstractMoveable& object)
    {
        // Looks the view up by the battle object's id. After views are built anew this finds the
        // new one, while a reference kept from before must not be used.
        return Existing(MonoMoveableManager::Instance()->GetMonoMoveable<View>(object.GetGuid()));
    }

    static void Move(AbstractMoveable& object, AbstractContainer& to)
    {
        // The object has to be in a container already, since its parent is used unchecked. Taking
        // it out first keeps it from being in two places.
        object.Parent()->TakeContent(&object, 0);
        to.PutContent(&object, 0, true);
    }

    static bool IsHeard(int sound)
    {
        // Compares clips by identity, so it relies on a second Load giving the same clip that the
        // source is playing.
        const auto clip = ResManager::Load<AudioClip>(sound);
        return SceneManager::FindComponent<AudioSource>([&](const AudioSource& source)
                                                        { return source.IsPlaying() && source.Clip() == clip; });
    }

    static int IconOf(int element) { return DataManager::Instance()->Get<RES::PB_Element>(element)->icon(); }

    /// The name of the pot's state effect, if any.
    std::string Effect() const
    {
        const auto systems = ViewOf<MonoUtensil>(pot).sceneObject->GetComponentsInChildren<ParticleSystem>();
        // Reports the first particle system below the pot's view. The tests join this name with
        // the marks, so DoneC reads as the effect Done together with the mark C.
        return systems.empty() ? "" : systems.front()->Object().Name();
    }

    void PlayUntil(KitchenUtensilState state)
    {
        // Stops after 40 seconds of battle at the latest. The assertion below leaves just this
        // helper, and the calling test goes on after a failure.
        for (int i = 0; i < Seconds(40) && pot.WorkingState() != state; ++i)
            battle.Play(1, 10);
        ASSERT_EQ(pot.WorkingState(), state);
    }

    void BuildViewsAnew()
    {
        // Clearing has to withdraw the marks and red bars through their events. Without that the
        // old ones would stay on screen beside those which Rebuild produces.
        MonoMoveableManager::Instance()->Clear();
        EXPECT_EQ(icons.Marks(), "");
        EXPECT_THAT(icons.redBars, IsEmpty());
        MonoMoveableManager::Instance()->Initialize();
        EngineBattle::Instance()->Rebuild();
    }

    CapturedLog log;
    SampleGame game;
    // Stands before the battle so that icons shown while the battle is being built are heard too.
    // The references below need the battle and come after it.
    FoodIcons icons;
    ShownBattle battle{game, {}, Seconds(6)};
    AbstractContainer& stove = First(ContainerType::Stove);
    AbstractContainer& table = First(ContainerType::Table);
    AbstractContainer& pot = Existing(As<AbstractContainer>(stove.GetTopContent()));
    const RES::PB_KitchenUtensil& potRow = *StationUtensilData::GetUtensil(ContainerType::Pot);
};

TEST(SampleFood, HasItsModelsIconsEffectsAndSounds)
{
    LoggedBattle battle({}, TablesOf::Sample);
    DataManager& tables = *DataManager::Instance();
    // The table, row and column appear in the failure text, so a missing icon can be traced to its
    // cell.
    const auto expectIcon = [](int icon, const char* table, int row, const char* column)
    { EXPECT_TRUE(ResManager::LoadAtlasSprite(icon)) << fmt::format("{} {}: {} {}", table, row, column, icon); };

    for (const auto& form : tables.GetIntALL<RES::PB_ElementsModel>())
    {
        SCOPED_TRACE(fmt::format("elements_model {}", form.id()));
        const PooledObject model(form.model_path());
        ASSERT_TRUE(model) << "model_path";
        EXPECT_EQ(model->GetComponentsInChildren<Renderer>().size(), 1U) << "only the first is highlighted";
        // Normal and highlighted materials are kept in separate lists, and the first entry of each
        // must load.
        for (const auto* const materials : {&form.mat_arrays(), &form.mat_h_arrays()})
            EXPECT_TRUE(!materials->empty() && ResManager::Load<Material>(materials->Get(0)));
    }
    for (const auto& element : tables.GetIntALL<RES::PB_Element>())
    {
        expectIcon(element.icon(), "elements", element.id(), "icon");
        // An element may have no order icon, written as 0. Its ordinary icon is required.
        if (element.order_icon() != 0)
            expectIcon(element.order_icon(), "elements", element.id(), "order_icon");
    }
    for (const auto& formula : tables.GetIntALL<RES::PB_Formula>())
    {
        expectIcon(formula.order_icon(), "formula", formula.id_key(), "order_icon");
        // One operation icon belongs to each ingredient, so the two lists have to be equally long.
        EXPECT_EQ(formula.element_operation_icon_size(), formula.element_ids_size()) << "formula " << formula.id_key();
        for (const int icon : formula.element_operation_icon())
            expectIcon(icon, "formula", formula.id_key(), "element_operation_icon");
    }
    for (const auto& row : tables.GetIntALL<RES::PB_KitchenUtensil>())
    {
        SCOPED_TRACE(fmt::format("kitchenutensil {}", row.id()));
        // Placing the utensil in the chef's hands is enough to have its view made. It is taken out
        // again further down so that his hands are free for the next row.
        const auto& utensil = Kitchen::PutUtensil(battle.Chef(), static_cast<ContainerType>(row.type()));
        const auto* const view = MonoMoveableManager::Instance()->GetMonoMoveable<MonoUtensil>(utensil.GetGuid());
        EXPECT_TRUE(view && view->AttachPoint) << "mode_path";
        battle.Chef().TakeContent(battle.Chef().GetTopContent(), 0);
        for (const int effect :
             {row.particle_working(), row.particle_complete(), row.particle_warning(), row.particle_overcooked()})
            EXPECT_TRUE(effect == 0 || PooledObject(effect)) << effect;
        for (const int sound : {row.start_work_audio(), row.working_audio()})
            EXPECT_TRUE(sound == 0 || ResManager::Load<AudioClip>(sound)) << sound;
    }
    EXPECT_EQ(battle.Errors(), "");
}

TEST_F(FoodViews, APotOnTheStoveShowsEachStateUntilItsFoodIsAsh)
{
    Food& food = Kitchen::PutFood(pot, {BoiledTomato, BoiledPotato});
    const MonoFood& view = ViewOf<MonoFood>(food);
    battle.Play(Seconds(1));
    EXPECT_EQ(view.transform->Parent(), ViewOf<MonoUtensil>(pot).AttachPoint.Get());
    // The pot holds boiled pieces, but the icons are those of the raw elements they came from.
    EXPECT_THAT(icons.ingredients[&view], ElementsAre(IconOf(Tomato), IconOf(Potato)));
    EXPECT_EQ(icons.capacity, pot.Capacity());
    EXPECT_EQ(Effect() + icons.Marks(), "Boil");
    EXPECT_TRUE(IsHeard(potRow.working_audio()));

    PlayUntil(KitchenUtensilState::Complete);
    EXPECT_EQ(Effect() + icons.Marks(), "DoneC");
    EXPECT_FALSE(IsHeard(potRow.working_audio()));

    PlayUntil(KitchenUtensilState::Warning);
    // Lets the warning advance, so that the percentage compared below belongs to a warning well
    // under way.
    battle.Play(Seconds(2), 10);
    EXPECT_EQ(Effect() + icons.Marks(), "ScorchW");
    EXPECT_EQ(icons.warningPercent, food.GetWarningProgress().AsInt());
    EXPECT_TRUE(icons.isWarningOurs);

    Move(pot, table);
    // Away from the stove the warning disappears, though the food is not rescued: back on the heat
    // it goes on to burn.
    battle.Play();
    EXPECT_EQ(icons.Marks(), "") << "off the heat";
    Move(pot, stove);

    PlayUntil(KitchenUtensilState::OverCooked);
    EXPECT_EQ(Effect() + icons.Marks(), "SmokeB");
    EXPECT_EQ(ViewOf<MonoFood>(*pot.GetTopContent()).sceneObject->Name(), "BurntPot");

    AbstractMoveable* const ash = pot.GetTopContent();
    pot.TakeContent(ash, 0);
    // Taking the ash out and releasing it must remove the smoke, the burnt mark and the
    // ingredients entry together.
    ash->Release();
    EXPECT_EQ(Effect() + icons.Marks(), "");
    EXPECT_THAT(icons.ingredients, IsEmpty());
}

TEST_F(FoodViews, APotTakenOffFallsSilentWhoeverIsWatchedAndHoweverSoon)
{
    Kitchen::PutFood(pot, {BoiledTomato, BoiledPotato});
    // Three steps are enough for the starting sound but not for the loop that comes after it.
    // Taking the pot off now must cancel the loop still to come, which is why a second passes
    // before listening.
    battle.Play(3);
    EXPECT_TRUE(IsHeard(potRow.start_work_audio()));
    Move(pot, table);
    battle.Play(Seconds(1));
    EXPECT_FALSE(IsHeard(potRow.working_audio())) << "the loop was yet to start";
    EXPECT_EQ(Effect(), "");

    Move(pot, stove);
    battle.Play(Seconds(1));
    EXPECT_TRUE(IsHeard(potRow.working_audio()));
    // Watches a chef of the other team while the pot is already sounding. The loop has to stop for
    // whoever is being watched, or it would be left playing.
    MonoMoveableManager::Instance()->ChangeLookPlayer(battle.Chef(2).GetGuid());
    Move(pot, table);
    battle.Play();
    EXPECT_FALSE(IsHeard(potRow.working_audio()));
}

TEST_F(FoodViews, OnlyTheActingChefHearsFoodGoInAndAPotPlaysOnlyItsOwnSound)
{
    MonoUtensil& plate = ViewOf<MonoUtensil>(Existing(First(ContainerType::PlateTable).GetTopContent()));
    MonoUtensil& potView = ViewOf<MonoUtensil>(pot);
    MonoFood& food = ViewOf<MonoFood>(Kitchen::PutFood(table, {SlicedTomato}));
    for (const int seat : {0, 1})
    {
        for (MonoUtensil* const utensil : {&plate, &potView})
        {
            // Takes the food back from wherever the previous round left it. Stopping the sounds as
            // well makes sure that what is heard next belongs to this round.
            food.MonoParent()->TakeContent(food, 0);
            MonoSoundManager::Instance()->StopSound();
            utensil->PutContent(food, battle.Chef(seat).GetGuid(), true);
            EXPECT_EQ(food.MonoParent(), utensil);
            // Seat 0 is the player's own chef. For seat 1 both expectations are false, and for
            // seat 0 exactly one is true, depending on the utensil.
            EXPECT_EQ(IsHeard(DB_RES_CONST::PutIntoUtensil), seat == 0 && utensil == &plate);
            EXPECT_EQ(IsHeard(DB_RES_CONST::PutIntoPot), seat == 0 && utensil == &potView);
        }
    }
}

TEST_F(FoodViews, WhatIsBinnedSinksAndShrinks)
{
    auto& plate = ViewOf<MonoUtensilPlate>(Existing(First(ContainerType::PlateTable).GetTopContent()));
    const float height = plate.Position().y;
    plate.OnDrop(1);
    battle.Play(5);
    EXPECT_LT(plate.Position().y, height - 0.01f);
    EXPECT_LT(plate.Scale().x, 0.9f);
}

TEST_F(FoodViews, APlatesMaterialTellsDirtAndHighlight)
{
    auto& plate = ViewOf<MonoUtensilPlate>(Existing(First(ContainerType::PlateTable).GetTopContent()));
    const Renderer& renderer = *plate.sceneObject->GetComponent<Renderer>();
    // Compares the material itself and not its look, so a copy made for this plate would not
    // count.
    const auto shows = [&](const char* name) { return renderer.SharedMaterial() == Theme::GetCommonMaterial(name); };

    plate.ChangePlateState(PlateState::Dirty);
    EXPECT_TRUE(shows("Plate_Dirty"));
    // The second argument asks for the red outline, 1 instead of 0.22. Dirt and highlight are
    // independent, which makes four materials in all.
    plate.SetHighLight(true, true, nullptr);
    EXPECT_TRUE(shows("Plate_Dirty_HighLight"));
    EXPECT_EQ(renderer.PropertyBlock().GetColor("_OutlineColor").r, 1);
    plate.ChangePlateState(PlateState::Clean);
    EXPECT_TRUE(shows("Plate_HighLight"));
    // Becoming clean keeps the highlight but renews its outline, which drops from 1 to 0.22
    // without another SetHighLight.
    EXPECT_EQ(renderer.PropertyBlock().GetColor("_OutlineColor").r, 0.22F);
    plate.SetHighLight(false, false, nullptr);
    EXPECT_TRUE(shows("Plate"));
}

TEST_F(FoodViews, ViewsBuiltAnewFindWaitingPlatesInTheSinkAndMarksOnTheFood)
{
    Kitchen::PutFood(pot, {BoiledTomato});
    PlayUntil(KitchenUtensilState::Complete);
    // Remembers the battle's plates and not their views, since the views are about to be replaced
    // while the plates live on.
    std::vector<std::pair<const UtensilPlate*, Vector3>> places;
    for (int i = 0; i < 2; ++i)
    {
        auto& plate = Existing(As<UtensilPlate>(First(ContainerType::PlateTable).GetTopContent()));
        plate.ChangePlateState(PlateState::Dirty);
        Move(plate, First(ContainerType::Sink));
        places.emplace_back(&plate, ViewOf<MonoUtensilPlate>(plate).Position());
    }

    BuildViewsAnew();
    // The food was complete before these views existed, so the effect and mark come from its
    // present state and not from a change.
    EXPECT_EQ(Effect() + icons.Marks(), "DoneC");
    for (const auto& [plate, place] : places)
    {
        EXPECT_EQ(ViewOf<MonoUtensilPlate>(*plate).GetPlateState(), PlateState::Dirty);
        EXPECT_NEAR(Length(ViewOf<MonoUtensilPlate>(*plate).Position() - place), 0, 1e-4);
    }
}

TEST_F(FoodViews, ViewsBuiltAnewShowHowBurntAPotIsAwayFromTheFire)
{
    Food& food = Kitchen::PutFood(pot, {BoiledTomato});
    PlayUntil(KitchenUtensilState::Warning);
    battle.Play(Seconds(2), 10);
    Move(pot, table);
    battle.Play();
    ASSERT_THAT(icons.redBars, SizeIs(1));
    // The bar shows how far the food has burnt. It must return with exactly this value, now over
    // the new view's transform.
    const float percent = icons.redBars.begin()->second;

    BuildViewsAnew();
    EXPECT_THAT(icons.redBars, ElementsAre(Pair(ViewOf<MonoFood>(food).transform.Get(), percent)));

    // The food keeps its history on the plate, but a rebuilt view must not show a bar there: it
    // belongs to food still in a pot.
    Move(food, Existing(As<AbstractContainer>(First(ContainerType::PlateTable).GetTopContent())));
    BuildViewsAnew();
    EXPECT_THAT(icons.redBars, IsEmpty()) << "on a plate";
}

TEST_F(FoodViews, APingMarksAStationForThreeSecondsAndOnlyForTheOwnTeam)
{
    const auto isMarked = [this] { return ViewOf<MonoContainer>(table).AttachPoint->Find("Ping") != nullptr; };
    // Chef 2 plays for the other team, so his ping leaves no mark here. Chef 1 is a team mate, and
    // his is both seen and heard.
    EventManager.DispatchEvent(EventToView::EVT_SHOW_PING_EFFECT, battle.Chef(2).GetGuid(), table.GetGuid());
    EXPECT_FALSE(isMarked());

    EventManager.DispatchEvent(EventToView::EVT_SHOW_PING_EFFECT, battle.Chef(1).GetGuid(), table.GetGuid());
    EXPECT_TRUE(IsHeard(DB_RES_CONST::ping_point));
    // Looks at 2.8 and at 3.2 seconds, shortly before and after the ping's end at 3.
    battle.Play(Seconds(2.8), 10);
    EXPECT_TRUE(isMarked());
    battle.Play(Seconds(0.4), 10);
    EXPECT_FALSE(isMarked());
}

TEST_F(FoodViews, ACutFoodKeepsItsPlaceAndHighlightAndGetsAnIcon)
{
    AbstractContainer& board = First(ContainerType::ChoppingBoard);
    Food& food = Kitchen::PutFood(board, {Tomato});
    MonoFood& view = ViewOf<MonoFood>(food);
    view.SetHighLight(true, false, nullptr);
    // Refers to the renderer of the whole tomato. That model goes back to the pool when the food
    // is cut, and the last checks look at it there.
    const Renderer& whole = *view.sceneObject->GetComponent<Renderer>();
    const Vector3 place = view.Position();
    EXPECT_THAT(icons.ingredients, IsEmpty()) << "a raw food needs none";

    ASSERT_TRUE(food.TryCompleteTransform());
    // The view stays the same object and exchanges the model below it. Place and highlight must
    // therefore be carried over from the old model to the new one.
    EXPECT_EQ(view.sceneObject->Name(), "TomatoSlices");
    EXPECT_NEAR(Length(view.Position() - place), 0, 1e-4);
    EXPECT_THAT(icons.ingredients[&view], ElementsAre(IconOf(Tomato)));
    EXPECT_EQ(view.sceneObject->GetComponent<Renderer>()->SharedMaterial()->GetShader().ShaderName(), "Outline");
    EXPECT_FALSE(whole.IsActiveAndEnabled());
    // The highlight has to be taken off the old model before it is returned, or the next tomato
    // from the pool would appear outlined.
    EXPECT_EQ(whole.SharedMaterial()->GetShader().ShaderName(), "Lit") << "it is in the pool as it came";
}

} // namespace

} // namespace brigade

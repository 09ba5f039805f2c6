/*
 * Checks the rules that stations share: how the factory builds them, who may use them, what they
 * take, how fast they cook, which tips they show and what a release leaves behind. Several tests
 * walk through enumerators, case tables or all stages, so a new kind of station is covered without
 * a new test. The factory turns a record or a builder into a registered station, which then takes
 * part in the steps of the kitchen until its release. Trace tests record the calls and events of a
 * piece of code, and for a mere question or a repeated release the trace must be empty.
 */
#include "StationKitchen.h"
#include "battle/engine/EvolutionManager.h"
#include "battle/kitchen/StationFactory.h"
#include "battle/kitchen/stations/StationCooker.h"
#include "battle/kitchen/stations/StationCustom.h"
#include "battle/map/LatticeManager.h"
#include "battle/properties/PropertyData.h"
#include "battle/types/KindTraits.h"
#include "core/Enumerators.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

/// Reaches beyond the last kind, so that a new one is found before it has any row.
constexpr int AnyNumber = 999;

TEST(StationKinds, HaveAllTheirRows)
{
    Kitchen kitchen("T A T");
    // The record of a real table is copied and serves as the template for each kind built below.
    const auto record = *kitchen.At("T").PbMapStation();
    const Utensil& pot = kitchen.PutUtensil(kitchen.Chef(), ContainerType::Pot);
    const auto stationTypes = EnumeratorsUpTo<StationType{AnyNumber}>();

    for (const auto& [name, number] : EnumeratorsUpTo<ContainerType{AnyNumber}>())
    {
        const auto type = static_cast<ContainerType>(number);
        // Number 0 is exempt from needing a row.
        EXPECT_TRUE(number == 0 || KindTraits::Find(type)) << name << " has no row in KindTraits.h";
        // Container kinds with these traits also need a station type of the same number.
        if (KindTraits::Has(type, KindTraits::CooksItself | KindTraits::UsedByRobots))
        {
            EXPECT_THAT(stationTypes, testing::Contains(testing::Pair(testing::_, number)))
                << name << " is missing in StationType.h";
        }
    }
    for (const auto& [name, number] : stationTypes)
    {
        const auto type = static_cast<StationType>(number);
        // These two are no stations that can be built; the wall is checked on its own at the end.
        if (type == StationType::NoType || type == StationType::Wall)
            continue;
        // The true is found again in the record of the new station as ismovestation.
        const Station* const station = StationFactory::Get(type, record, true, 0);
        ASSERT_TRUE(station) << name << " has no row in StationFactory.cpp";
        // A station type and its container type share one number, which lets code cast between
        // them.
        EXPECT_EQ(static_cast<int>(station->GetContainerType()), number);
        EXPECT_TRUE(station->PbMapStation()->ismovestation());
        if (const auto* const cooker = As<StationCooker>(station))
        {
            // Each cooker needs a default speed for a pot, whatever utensil it normally carries.
            EXPECT_GT(cooker->GetDefaultCookingSpeed(&pot), 0) << name << " has no row in StationCooker.cpp";
        }
    }

    // Most of them have no rows in this stage's tables.
    kitchen.Run(Seconds(130));

    // Messages from the long run are dropped, so what follows is judged alone. A wall gives null
    // without an error, while an unknown kind gives null and one error with its number.
    kitchen.log.lines.clear();
    EXPECT_EQ(StationFactory::Get(StationType::Wall, record, false, 0), nullptr);
    EXPECT_EQ(kitchen.Errors(), "");
    EXPECT_EQ(StationFactory::Get(static_cast<StationType>(ContainerType::Pot), record, false, 0), nullptr);
    EXPECT_THAT(kitchen.Errors(), HasSubstr("Station[50] is not support."));
}

TEST(StationFactory, BuildsACustomStationWhoseDeathIsFinal)
{
    Kitchen kitchen("T A . .", {.viewEvents = true});
    HeardEvents<int, Team, StationType, int> made(EventToView::EVT_STATION_CUSTOM_NEW);
    HeardEvents<Station*> released(EventToLogic::EVT_STATION_RELEASE);

    StationBuilder builder = StationFactory::GetStationBuilder();
    // The record keeps positions in tenths, rounded down: 3.25 becomes 32 and -0.25 becomes -3,
    // not -2.
    builder.SetStationType(260).SetTeam(1).SetPos({FP::Ratio(325, 100), 0, FP::Ratio(-1, 4)}).SetSize(FPVector::One);
    Station* const station = StationFactory::Get(builder, 77);
    // Changing the builder afterwards must not move the station, whose record is read below.
    builder.SetPos({});

    // The guid is taken now, to look for the station after its death.
    const int guid = station->GetGuid();
    EXPECT_THAT(made.events, ElementsAre(std::tuple(guid, Team::TeamA, StationType::StationCustom, 77)));
    EXPECT_EQ(station->PbMapStation()->pos().position().x(), 32);
    EXPECT_EQ(station->PbMapStation()->pos().position().z(), -3);

    station->OnDeath(DeathTriggerType::Water);
    // A second death does nothing that the trace would show, and the release is announced just
    // once.
    EXPECT_THAT(TracedBy([&] { station->OnDeath(DeathTriggerType::Fire); }), IsEmpty());
    EXPECT_EQ(MoveableManager::Instance()->GetMoveable(guid), nullptr);
    EXPECT_THAT(released.Column<0>(), ElementsAre(station));
}

TEST(StationFactory, AStationBuiltInMidBattleServesUntilItsRelease)
{
    Kitchen kitchen("A . . . .");
    Player& chef = kitchen.Chef();
    const Grid& cell = *LatticeManager::Instance()->GetGridByPos(2, 0);
    StationBuilder builder;
    builder.SetStationType(60).SetTeam(1).SetPos({2, 0, 0}).SetSize(FPVector::One);
    Station& board = *StationFactory::Get(builder, 77);
    // The new station has to enter its grid square at once, or walkers would plan their way
    // through it.
    EXPECT_THAT(cell.Stations(), ElementsAre(&board));
    EXPECT_FALSE(cell.IsWalkAble());

    Kitchen::PutFood(chef, {Tomato});
    // The walk must fail, since the board blocks the square. It brings the chef beside the board,
    // where his click puts the tomato down and starts the cut.
    ASSERT_FALSE(kitchen.WalkTo({2, 0, 0}));
    kitchen.Click(0);
    kitchen.Run(2);
    EXPECT_THAT(Kitchen::ElementsIn(board), ElementsAre(Tomato));
    ASSERT_EQ(chef.OperationStation(), &board);

    // The release comes in the middle of the cut, so the chef, his state and the square must all
    // be freed by it.
    board.Release();
    EXPECT_FALSE(chef.OperationStation() || chef.CheckInState(PlayerStateType::Cut));
    EXPECT_THAT(cell.Stations(), IsEmpty());
    EXPECT_TRUE(cell.IsWalkAble());
    // The way to the far end leads across the square of the board, so this walk works only if
    // nothing of it is left.
    EXPECT_TRUE(kitchen.WalkTo({4, 0, 0}));
}

TEST(Station, TracesAPutAndIsClearedTwiceOnRelease)
{
    using enum TraceId;
    Kitchen kitchen("> A T");
    Station& belt = kitchen.At(">");
    Food& food = kitchen.PutFood(kitchen.At("T"), {Tomato});
    // The tomato is taken off the table first, so the trace of the put does not contain its
    // removal from there.
    kitchen.At("T").TakeContent(&food, 0);

    const auto put = TracedBy([&] { belt.PutContent(&food, 0, true); });
    // The put runs from the most derived class down to the base: belt, station, container.
    EXPECT_THAT(std::span(put).first(3), ElementsAre(ConveyPutContent, StationPutContent, ContainerPutContent));
    EXPECT_THAT(std::span(put).last(2), ElementsAre(EventIntVector, EventIntVector));

    // The belt is emptied beforehand, so the trace of the release holds no food.
    belt.ClearContent();
    // The four clearing ids are listed twice, and each needs its own entry, so a single clearing
    // would fail. Their order is not checked here.
    EXPECT_THAT(TracedBy([&] { belt.Release(); }),
                testing::IsSupersetOf({StationRelease, ContainerRelease, ContainerClearContent, MoveableRelease,
                                       ConveyClear, ConveyActionClear, StationClear, ContainerClear, ConveyClear,
                                       ConveyActionClear, StationClear, ContainerClear}));
    EXPECT_THAT(TracedBy([&] { belt.Release(); }), IsEmpty());
}

TEST(Station, TakesTheUtensilsOfItsRowAndIsStricterWhileNeutral)
{
    Kitchen kitchen("T A V B T");
    Station& stove = kitchen.At("V");
    ASSERT_EQ(stove.GetTeam(), Team::NoTeam);
    Utensil& neutralPot = *As<Utensil>(stove.GetTopContent());
    Utensil& teamPot = kitchen.PutUtensil(kitchen.Chef(), ContainerType::Pot);

    EXPECT_TRUE(stove.CanPutUtensil(&neutralPot));
    // A neutral stove takes its own neutral pot but not a team's, and no plate at all.
    EXPECT_FALSE(stove.CanPutUtensil(&teamPot));
    EXPECT_FALSE(stove.CanPutUtensil(&kitchen.PutUtensil(kitchen.At("T1"), ContainerType::Plate)));

    EXPECT_FALSE(stove.CanPut(&neutralPot, 0)) << "it is occupied";
    // Empty refers to what is in the pot. A stove with an empty pot is occupied for a put and
    // still counts as empty.
    EXPECT_TRUE(stove.CheckEmpty());
    kitchen.PutFood(neutralPot, {BoiledTomato});
    EXPECT_FALSE(stove.CheckEmpty());
    EXPECT_TRUE(stove.HasInsideContent(ContainerType::Pot));
    EXPECT_FALSE(stove.HasInsideContent(ContainerType::Pan));
}

TEST(Station, BarsOtherTeamsAndRestrictedChefsButTablesServeAll)
{
    Kitchen kitchen(R"(t A A T # B
                       T T T T # T)");
    Station& box = kitchen.At("t");
    Player& stranger = kitchen.Chef(2);
    EXPECT_FALSE(box.CheckSameTeam(&stranger, stranger.GetGuid()));
    ASSERT_EQ(kitchen.At("T1").GetTeam(), Team::TeamA);
    // Asked from the chef's side, a table of the other team is open to him, unlike the box.
    EXPECT_TRUE(stranger.CheckSameTeam(&kitchen.At("T1"), stranger.GetGuid()));

    const int first = kitchen.Chef(0).GetGuid();
    // Restrictions are counted. After two additions and one removal the chef is still barred, and
    // the second removal frees him, while his team mate was never affected.
    box.AddRestrictHandler(first);
    box.AddRestrictHandler(first);
    box.RemoveRestrictHandler(first);
    kitchen.Use("t");
    EXPECT_FALSE(kitchen.Chef(0).HasContent());
    EXPECT_TRUE(box.CheckSameTeam(&kitchen.Chef(1), kitchen.Chef(1).GetGuid()));

    box.RemoveRestrictHandler(first);
    kitchen.Use("t");
    EXPECT_THAT(kitchen.ElementsIn(kitchen.Chef(0)), ElementsAre(Tomato));
}

TEST(StationPlateTable, StacksOnlyOnAnEmptyPlate)
{
    Kitchen kitchen("P A T");
    Station& plates = kitchen.At("P");
    Utensil& another = kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate);
    EXPECT_TRUE(plates.CanPut(&another, 0));
    kitchen.PutFood(*As<Utensil>(plates.GetTopContent()), {SlicedTomato});
    // The stack now has food on its top plate, and another plate would cover it.
    EXPECT_FALSE(plates.CanPut(&another, 0));
}

TEST(StationCooker, EachKindCooksAtTheRateOfItsOwnProperty)
{
    Kitchen kitchen(R"(V F Y O R L E I
                       A . . . . . . .)");
    // Each station is paired with the property that governs its speed. V and R share the one for
    // boiling.
    const std::pair<const char*, CPropType> kinds[] = {
        {"V", CPropType::StationBoilValue},  {"F", CPropType::StationFryValue},     {"Y", CPropType::StationFriedValue},
        {"O", CPropType::StationRoastValue}, {"R", CPropType::StationBoilValue},    {"L", CPropType::StationOtherValue},
        {"E", CPropType::StationSteamValue}, {"I", CPropType::StationFreezingValue}};
    for (const auto& [key, rate] : kinds)
    {
        Station& station = kitchen.At(key);
        EXPECT_EQ(station.GetAttributeRatio(AppendAttributeType::CookingSpeed), 1) << key;
        // Adding 1 to the property's ratio doubles the speed from 1 to 2. A station that read
        // another property would stay at 1.
        station.Data()->AddPropOpValue(rate, PropOPType::P, 1);
        EXPECT_EQ(station.GetAttributeRatio(AppendAttributeType::CookingSpeed), 2) << key;
        // The property is stored in thousandths of the speed.
        EXPECT_EQ(station.GetAttribute(AppendAttributeType::CookingSpeed, station.GetTopContent()),
                  station.Data()->GetPropertyValue(rate) / 1000)
            << key;
    }
    // A utensil that the stove does not cook with gets the speed 0.
    EXPECT_EQ(kitchen.At<StationStove>("V").GetCookingSpeed(ContainerType::MixingBowl), 0);
    EXPECT_EQ(kitchen.At("I").GetAttributeRatio(AppendAttributeType::ToWarningSpeed), 1) << "its default is 0";
}

/// A chef comes with an empty plate for what a pot holds.
template <Element Food, KitchenUtensilState State>
void WantToPlate(Kitchen& kitchen, Station& stove)
{
    // Food and state are template arguments because the setups are plain function pointers, which
    // cannot carry captured values.
    kitchen.PutFood(*As<Utensil>(stove.GetTopContent()), {Food}).ChangeWorkingState(State);
    kitchen.PutUtensil(kitchen.Chef(), ContainerType::Plate);
}

TEST(StationTips, ExplainAClickThatDidNothing)
{
    using Setup = void (*)(Kitchen&, Station&);
    const Setup asItIs = [](Kitchen&, Station&) {};
    const Setup emptied = [](Kitchen&, Station& station) { station.ClearContent(); };
    const Setup cooking = [](Kitchen& kitchen, Station& station)
    {
        kitchen.PutFood(*As<Utensil>(station.GetTopContent()), {BoiledTomato});
        // Two steps let the pot start its work before the chef asks.
        kitchen.Run(2);
    };
    const struct
    {
        const char* station;
        Setup setup;
        // Zero means that the loop puts nothing into the chef's hands, so whatever the setup gave
        // him stays there.
        int held;
        std::vector<std::string_view> tips;
    } cases[] = {
        {"T", asItIs, 0, {}},
        {"V", emptied, SlicedPotato, {"Interactive_Prompts_13"}},
        {"V", cooking, SlicedPotato, {"Interactive_Prompts_12"}},
        {"V", cooking, 0, {"Interactive_Prompts_2"}},
        {"V", WantToPlate<BoiledTomato, KitchenUtensilState::Complete>, 0, {"Interactive_Prompts_7"}},
        {"V", WantToPlate<Ash, KitchenUtensilState::OverCooked>, 0, {"Interactive_Prompts_4"}},
        {"V", asItIs, Tomato, {"Battle_Error_Prompt_5"}},
        {"V", asItIs, 0, {"Interactive_Prompts"}},
        {"Y", emptied, SlicedPotato, {"Interactive_Prompts_11"}},
        {"R", emptied, Rice, {"Interactive_Prompts_10"}},
        {"O", asItIs, Rice, {"Interactive_Prompts_8"}},
        {"L", emptied, Milk, {"Interactive_Prompts_9"}},
        {"L", asItIs, Milk, {}},
        {"E", asItIs, Rice, {"Battle_Error_Prompt_13"}},
        {"E", asItIs, SlicedCucumber, {"Battle_Error_Prompt_3"}},
        {"E", asItIs, Firewood, {"Battle_Error_Prompt_4"}},
        {"K",
         [](Kitchen& kitchen, Station& board) { kitchen.PutFood(board, {Tomato}); },
         Rice,
         {"Interactive_Prompts_6"}},
        {"K",
         [](Kitchen& kitchen, Station& board) {
             kitchen.PutFood(board, {SlicedTomato, RolledDough});
         },
         Rice,
         {"Interactive_Prompts_1"}},
        {"T",
         [](Kitchen& kitchen, Station& table) { kitchen.PutFood(table, {Firewood}); },
         Firewood,
         {"Interactive_Prompts_1"}},
        {"P",
         [](Kitchen&, Station& plates)
         { As<UtensilPlate>(plates.GetTopContent())->ChangePlateState(PlateState::Dirty); },
         Rice,
         {"Interactive_Prompts_3"}},
        {"X", asItIs, 0, {}},
    };
    for (const auto& [key, setup, held, tips] : cases)
    {
        // Each case gets a new kitchen, so no case sees the leftovers of another.
        Kitchen kitchen(R"(T V Y R O L E K P X
                           A . . . . . . . . .)",
                        {.viewEvents = true});
        setup(kitchen, kitchen.At(key));
        if (held)
            kitchen.PutFood(kitchen.Chef(), {held});

        // The listener comes after the setup, so just the answer to the chef's question is
        // recorded. An empty list in the table means that no tip may appear.
        HeardEvents<int, int, std::string_view> shown(EventToView::EVT_SHOW_TIPS);
        kitchen.At(key).ShowTips(&kitchen.Chef());
        EXPECT_EQ(shown.Column<2>(), tips) << key << " with " << held;
    }
}

TEST(StationGeometry, FindsPlacesAtFreeSidesOnly)
{
    Kitchen kitchen(R"(. . . . .
                       . T K . .
                       . . T . A)");
    const Station& board = kitchen.At("K");
    // Half a square reaches the edge of the board, and the rest keeps the place clear of it.
    const FP beside = FP::Half + FP::EN1 * 3;

    // The list starts with a leftover value, which the call has to remove. The board at (2, 1) has
    // tables to its west and south, so the east and the north remain.
    std::vector<FPVector> places{FPVector::One};
    board.AllClosestPointOnBoundsMiddle(places);
    EXPECT_THAT(places, ElementsAre(FPVector(2 + beside, 0, 1), FPVector(2, 0, 1 + beside)));

    // Without the extra distance the middle of the edge itself is returned. A point in the east
    // gives (2.5, 1), and one in the west gives the north side, (2, 1.5).
    EXPECT_EQ(board.ClosestPointOnBoundsMiddle({4, 0, FP::Ratio(12, 10)}), FPVector(2 + FP::Half, 0, 1));
    EXPECT_EQ(board.ClosestPointOnBoundsMiddle({0, 0, 1}), FPVector(2, 0, 1 + FP::Half)) << "the west is blocked";
}

TEST(Station, MereQuestionsLeaveNoTraceAtAnyKind)
{
    using Hand = void (*)(Player&);
    // The chef asks with nothing, with loose food, with a dish on a plate and with an empty pot,
    // since the answer depends on what he holds.
    const Hand hands[] = {
        [](Player&) {},
        [](Player& chef) { Kitchen::PutFood(chef, {SlicedTomato}); },
        [](Player& chef) {
            Kitchen::PutUtensil(chef, ContainerType::Plate, {SlicedTomato, SlicedCucumber});
        },
        [](Player& chef) { Kitchen::PutUtensil(chef, ContainerType::Pot); },
    };
    for (const int stage : Stages::All)
    {
        Kitchen kitchen(RoomSetup{.stage = stage});
        // Three seconds let the stations of the stage start up before they are asked.
        kitchen.Run(Seconds(3));
        Player& chef = kitchen.Chef();
        for (const Hand fill : hands)
        {
            chef.ClearContent();
            fill(chef);
            for (Station* const station : MoveableManager::Instance()->GetAllStation())
            {
                const auto ask = [&]
                {
                    // The false in these calls means ask without acting. A trace entry would show
                    // that a question sent an event or changed something on its way to the answer.
                    station->TryBeginWork(&chef, false);
                    station->TryMix(&chef, chef.GetGuid(), false, false);
                    chef.TryMix(station, chef.GetGuid(), false, false);
                    chef.TryExchange(station, chef.GetGuid(), false);
                };
                EXPECT_THAT(TracedBy(ask), IsEmpty()) << station->Key() << " of stage " << stage;
            }
        }
    }
}

} // namespace
} // namespace brigade

/*
 * Checks the property sets of chefs, teams, stations, orders and foods: how a value is put
 * together from its parts, how sets derive values from one another, and how the registry and the
 * text helpers behave. Most tests build a Kitchen with changed definition rows and fill the room
 * players' abilities in its beforeInit hook, because the sets take these over while the battle is
 * set up. After that they change one set and read another to see which links are live and which
 * were copied once. The registry test without a kitchen has to init and clear the registry itself.
 */
#include "battle/engine/room/GameRoom.h"
#include "battle/orders/Order.h"
#include "battle/orders/OrderManager.h"
#include "battle/properties/PropUtils.h"
#include "battle/properties/PropertyDataFactory.h"
#include "battle/properties/PropertyManager.h"
#include "battle/properties/TeamData.h"
#include "battle/stages/TeamManager.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"

#include <gmock/gmock.h>

#include "element.pb.h"

namespace brigade
{
namespace
{

using Id = CPropType;
using Op = PropOPType;

/// Two chefs of TeamA with the stove V1, one of TeamB, and V2 that nobody reaches.
constexpr std::string_view TwoTeams = R"(T V T T T T V
                                         T A A T B T T
                                         T T T T T T T)";

// Gives the parts of one ability of the player at a seat, indexed by the property's id. Writing
// here helps only before the kitchen's init, which is why the tests do it inside beforeInit.
RoomPlayer::PropertyParts& Ability(int seat, Id id)
{
    return GameRoom::Instance()->GetPlayer()[seat]->props[static_cast<int>(id)];
}

PropertyData& TeamSet(Team team)
{
    return *TeamManager::Instance()->GetTeamController(team)->Data();
}

// Builds one row for the property definitions. The fields are plain text appended to the id, so a
// test names just what it wants to change.
std::pair<std::string, std::string> Definition(int id, const std::string& fields)
{
    return {"cprop", "prop_type_key: " + std::to_string(id) + " " + fields};
}

// Bounds and initial values are written in hundredths, so this allows a million either way and
// keeps clamping out of a test's results.
const std::string Unbounded = " min_value: -100000000 max_value: 100000000 ";

TEST(Property, CombinesItsAccumulatorsWithinWholeBounds)
{
    const auto fill = [] { Ability(0, Id::PlayerAttackValue) = {2, 1, FP::Half, 1, FP::Ratio(1, 4)}; };
    Kitchen kitchen(TwoTeams, {.beforeInit = fill}, {Definition(41, "min_value: 150 max_value: 950")});
    PropertyData& chef = *kitchen.Chef().Data();
    // The parts combine in their order as ((2 + 1) * (1 + 0.5) + 1) * (1 + 0.25) = 6.875.
    EXPECT_EQ(chef.GetPropertyValue(Id::PlayerAttackValue), FP::Ratio(6875, 1000));

    chef.AddPropOpValue(Id::PlayerAttackValue, Op::D, 100);
    // The upper bound of 950 is 9.5, but it is cut to a whole 9; in the same way the lower bound
    // of 1.5 acts as 1.
    EXPECT_EQ(chef.GetPropertyValue(Id::PlayerAttackValue), 9);
    chef.SubPropOpValue({Id::PlayerAttackValue, Op::D, 200});
    EXPECT_EQ(chef.GetPropertyValue(Id::PlayerAttackValue), 1);
    // The default value ignores changes made after the set-up, and so keeps the 6.875.
    EXPECT_EQ(chef.GetDefaultPropertyValue(Id::PlayerAttackValue), FP::Ratio(6875, 1000));
}

TEST(Property, EachOwnerHasExactlyItsOwnIds)
{
    using testing::ElementsAre;
    using testing::Pair;
    Kitchen kitchen(TwoTeams);
    const auto rangesOf = [](PropertyData* data)
    {
        std::vector<std::pair<int, int>> ranges;
        // The scan starts below zero and runs past the highest id, and it crosses the gaps between
        // the ranges. A lookup of an id that the set lacks must answer null there and not reach
        // into a neighbour.
        for (int id = -200; id < 1100; ++id)
        {
            if (!data->GetPropertyGroup().GetProperty(static_cast<Id>(id)))
                continue;
            // Neighbouring ids are merged: a new range begins when the id does not follow the last
            // one, and otherwise the current range grows by one.
            if (ranges.empty() || ranges.back().second != id - 1)
                ranges.emplace_back(id, id);
            ranges.back().second = id;
        }
        return ranges;
    };
    EXPECT_THAT(rangesOf(kitchen.Chef().Data()), ElementsAre(Pair(1, 47), Pair(102, 122)));
    EXPECT_THAT(rangesOf(&TeamSet(Team::TeamA)), ElementsAre(Pair(201, 229)));
    EXPECT_THAT(rangesOf(kitchen.At("V").Data()), ElementsAre(Pair(401, 413)));
    // The container on the stove has a set as well, but one without any property.
    EXPECT_THAT(rangesOf(kitchen.At("V").GetTopContent()->Data()), ElementsAre());
    EXPECT_EQ(Kitchen::PutFood(kitchen.At("T"), {Tomato}).Data()->ToString(), "FoodBasePrice:0\r\n");
}

TEST(Property, EveryChangeIsAnnouncedUntraced)
{
    struct Listener
    {
        void OnChange(int, int id) { ids.push_back(id); }
        std::vector<int> ids;
    } listener;
    Kitchen kitchen(TwoTeams);
    const uint64_t hash = kitchen.Hash();
    const int guid = kitchen.Chef().GetGuid();
    EventManager.AddPropListener(guid, Listen<&Listener::OnChange>(&listener));

    PropertyData& chef = *kitchen.Chef().Data();
    // Adding nothing is still announced, and so is an unknown operation. The team's property is
    // not, as a chef has none, and neither is a change made on the property itself, past the set.
    chef.AddPropOpValue(Id::ChopValue, Op::B, 0);
    chef.SetPropOpValue(Id::MoveAbility, Op{9}, 1);
    chef.SetPropOpValue(Id::TeamWashAbility, Op::B, 1);
    chef.GetPropertyGroup().GetProperty(Id::ChopValue)->AddPropertyValue({1, 0, 0, 0, 0});
    // The listener lives on the stack, so it has to be taken off before the test ends.
    EventManager.RemovePropListener(guid, Listen<&Listener::OnChange>(&listener));

    EXPECT_THAT(listener.ids, testing::ElementsAre(2, 8));
    EXPECT_EQ(chef.GetPropertyValue(Id::ChopValue), 2);
    // None of the changes may enter the battle's trace, or its hash would differ.
    EXPECT_EQ(kitchen.Hash(), hash);
}

TEST(PropertySets, AChefsValuesDeriveFromItsAbilities)
{
    TableRowTexts rows;
    for (int id = 102; id <= 113; ++id)
        rows.push_back(Definition(id, Unbounded + R"(param_array: ["8", "2", "4", "0.5"])"));
    // Of the initial parts B and P count but D does not: 117 stays at 1.5 despite its 700, while
    // 115 becomes 1.5 * (1 + 1) = 3.
    rows.push_back(Definition(117, Unbounded + "init_prop_value { CPROP_B: 150 CPROP_D: 700 }"));
    rows.push_back(Definition(115, Unbounded + "init_prop_value { CPROP_B: 150 CPROP_P: 10000 }"));
    const auto fill = []
    {
        for (const auto& [id, value] :
             {std::pair{1, 6}, {3, 3}, {4, 1}, {7, 5}, {8, 3}, {10, 2}, {13, 14}, {14, 5}, {32, 10}})
            Ability(0, static_cast<Id>(id)) = {value};
    };
    Kitchen kitchen(TwoTeams, {.beforeInit = fill}, rows);
    PropertyData& chef = *kitchen.Chef().Data();

    for (const auto& [id, value] : {std::pair{102, 0.5},
                                    {103, 8},
                                    {105, 8},
                                    {108, 24},
                                    {109, 6.5},
                                    {110, 1.5},
                                    {113, 3},
                                    {14, 20},
                                    {20, 10},
                                    {115, 3},
                                    {117, 1.5}})
        EXPECT_EQ(chef.GetPropertyValue(static_cast<Id>(id)).AsDouble(), value) << id;

    // Derived values are not frozen at the start: one more point of the ability shows up at the
    // next reading.
    chef.AddPropOpValue(Id::ChopCritAbility, Op::B, 1);
    EXPECT_EQ(chef.GetPropertyValue(Id::PlayerChopOtherCrit), 28);
}

TEST(PropertySets, ATeamTakesItsBestChefAndItsStationsFollowIt)
{
    const auto fill = []
    {
        // Seats 0 and 1 belong to TeamA and seat 2 to TeamB. Its 50 is far above the others, so it
        // would show at once if it leaked into TeamA's best.
        for (const auto& [seat, boil, charm, ratio] : {std::array{0, 3, 40, 1}, {1, 7, 8, 5}, {2, 50, 0, 0}})
        {
            Ability(seat, Id::PlayerCookAbility) = {};
            Ability(seat, Id::PlayerBoilAbility) = {0, boil};
            Ability(seat, Id::PlayerCharmValue) = {charm};
            Ability(seat, Id::PlayerBasePriceRatio) = {ratio};
            Ability(seat, Id::PlayerOtherMaster) = {boil};
            Ability(seat, Id::PlayerExtraTipsAbility) = {boil};
        }
    };
    Kitchen kitchen(TwoTeams, {.beforeInit = fill},
                    {Definition(14, "no_team_station_prop_B: 300"), Definition(210, R"(param_array: ["2", "4", "5"])"),
                     Definition(212, R"(param_array: ["4", "2"])"), Definition(229, R"(param_array: ["2", "1"])"),
                     Definition(402, R"(param_array: ["1", "16", "1", "1"])")});
    PropertyData& team = TeamSet(Team::TeamA);
    // The best chef counts and not the sum, so 3 and 7 give 7.
    EXPECT_EQ(team.GetPropertyValue(Id::TeamBoilAbility), 7);
    EXPECT_EQ(team.GetPropertyValue(Id::TeamExtraTipsRatio), 2);
    EXPECT_EQ(team.GetPropertyValue(Id::TeamIncomeRatio), 9);
    EXPECT_EQ(team.GetPropertyValue(Id::TeamOtherBasePriceRatio), FP::Ratio(5, 2));
    // Nobody reaches V2, so it takes the 300 hundredths of no_team_station_prop_B as its ability.
    // The numbers follow 1 + 16 * a / (a + 1): 13 for an ability of 3, and 15 for the team's 7.
    EXPECT_EQ(kitchen.At("V2").Data()->GetPropertyValue(Id::StationBoilValue), 13);

    const PropertyData& stove = *kitchen.At("V1").Data();
    kitchen.Chef().Data()->AddPropOpValue(Id::PlayerBoilAbility, Op::B, 100);
    // The team took its chefs' abilities once, so a chef's later gain does not reach the stove. A
    // change of the team's own property does: 7 + 8 = 15 gives 1 + 16 * 15 / 16 = 16.
    EXPECT_EQ(stove.GetPropertyValue(Id::StationBoilValue), 15);
    team.AddPropOpValue(Id::TeamBoilAbility, Op::D, 8);
    EXPECT_EQ(stove.GetPropertyValue(Id::StationBoilValue), 16);
    EXPECT_EQ(stove.GetDefaultPropertyValue(Id::StationBoilValue), 15);
}

TEST(PropertySets, AnOrderHasItsDishsPricesAndItsTeamsRatios)
{
    Kitchen kitchen(TwoTeams);
    // A fresh battle may not have an order yet, and the next line takes the first one without
    // checking.
    ASSERT_TRUE(kitchen.RunUntil([] { return !OrderManager::Instance()->GetOrders(Team::TeamB).empty(); }));
    const Order& order = *OrderManager::Instance()->GetOrders(Team::TeamB)[0];
    EXPECT_EQ(order.Data()->GetPropertyValue(Id::FormulaBasePrice), order.Formula()->order_base_price());
    EXPECT_EQ(order.Data()->GetPropertyValue(Id::FormulaBaseTipsValue), order.Formula()->order_tips_price());

    for (const auto& [own, teams] : {std::pair{301, 213}, {303, 210}, {305, 215}})
    {
        // The amount is the team property's own id, so it differs from pair to pair. The order is
        // read after the change, so it has to follow its team and not keep a copy from its
        // creation.
        TeamSet(Team::TeamB).AddPropOpValue(static_cast<Id>(teams), Op::D, teams);
        EXPECT_EQ(order.Data()->GetPropertyValue(static_cast<Id>(own)),
                  TeamSet(Team::TeamB).GetPropertyValue(static_cast<Id>(teams)));
    }
}

TEST(PropertySets, AtSchoolStationsWarnAtTheirOwnPace)
{
    for (const bool tutorial : {false, true})
    {
        Kitchen kitchen(
            TwoTeams, {.stage = Stages::School, .beforeInit = [&] { GameRoom::Instance()->IsTutorial = tutorial; }},
            {{"station", "type: CONTAINER_TYPE_STOVE to_warn_speed: 2 warning_speed: 3 warning_speed_school: 5"}});
        const PropertyData& stove = *kitchen.At("V").Data();
        // Outside the tutorial the school's own speed of 5 replaces the 2 before the warning, and
        // the warning itself stands still at 0. In the tutorial the two ordinary speeds apply.
        EXPECT_EQ(stove.GetPropertyValue(Id::StationBeforeWarningSpeed), tutorial ? 2 : 5);
        EXPECT_EQ(stove.GetPropertyValue(Id::StationWarningSpeed), tutorial ? 3 : 0);
    }
}

TEST(PropertySets, BadDefinitionsAndIdsAreLoggedOnce)
{
    // Three kinds of mistake at once: too few parameters, a parameter that is no number, and a
    // station's property given to a chef. The battle has to start all the same.
    Kitchen kitchen(TwoTeams, {.beforeInit = [] { Ability(0, Id::StationBoilValue) = {1}; }},
                    {Definition(403, R"(param_array: ["7"])"), Definition(404, R"(param_array: ["soup"])")});
    ASSERT_TRUE(kitchen.Started());
    EXPECT_EQ(kitchen.At("V").Data()->GetPropertyValue(Id::StationRoastValue), 0);
    for (const std::string line : {"Property 403 needs 4", "Property 404 has no definition", "no property 402"})
    {
        EXPECT_THAT(kitchen.Errors(), testing::HasSubstr(line));
        // The first and the last place found must be the same, which means that the line was
        // logged a single time although the kitchen has more than one stove.
        EXPECT_EQ(kitchen.Errors().find(line), kitchen.Errors().rfind(line));
    }
}

TEST(PropertyRegistry, AnOperationReachesTheGroupOfItsDefinition)
{
    Kitchen kitchen(TwoTeams, {}, {Definition(41, "prop_group: PROP_GROUP_PLAYER_PROP")});
    // Without a team the operation reaches the chefs of both sides, and with one it reaches that
    // side alone: TeamA keeps 5 and TeamB gets 5 - 2 = 3. The undefined id 77 changes nothing.
    PropertyManager::Instance()->AddProperty({Id::PlayerAttackValue, Op::B, 5});
    PropertyManager::Instance()->SubProperty({Id::PlayerAttackValue, Op::B, 2}, Team::TeamB);
    PropertyManager::Instance()->AddProperty({Id{77}, Op::B, 5});
    EXPECT_EQ(kitchen.Chef(1).Data()->GetPropertyValue(Id::PlayerAttackValue), 5);
    EXPECT_EQ(kitchen.Chef(2).Data()->GetPropertyValue(Id::PlayerAttackValue), 3);
}

TEST(PropertyRegistry, ANewcomerTakesAFreedPlaceButNotItsHandle)
{
    PropertyManager& registry = *PropertyManager::Instance();
    const auto make = [] { return PropertyDataFactory::Get(PropGroup::NoGroup, Team::TeamA, nullptr); };
    registry.Init();
    PropertyData* const first = make();
    PropertyData* const second = make();
    const PropertyDataHandle handle = registry.HandleOf(*first);
    // Registering a set a second time must neither replace its handle nor list it twice.
    registry.AddPropertyData(first);
    EXPECT_EQ(registry.Resolve(handle), first);

    first->AddRestrictType(PlayerStateType::Run);
    first->AddImmunityLabel(PlayerImmunityLabel::ImmunityAll);
    PropertyDataFactory::Put(first);
    PropertyData* const recycled = make();
    // The factory hands out the same object again, so the address alone cannot tell the old owner
    // from the new one. The old handle must therefore resolve to null, and restrictions and
    // immunities must not carry over.
    ASSERT_EQ(recycled, first);
    EXPECT_EQ(registry.Resolve(handle), nullptr);
    EXPECT_FALSE(recycled->CheckRestrictState(PlayerStateType::Run));
    EXPECT_FALSE(recycled->ContainImmunityLabel(PlayerImmunityLabel::ImmunityAll));

    std::vector<PropertyData*> sets;
    registry.GetAllPropertyDataByType(PropGroup::NoGroup, sets);
    // The newcomer stands before the second set, in the place that the first one left.
    EXPECT_THAT(sets, testing::ElementsAre(recycled, second));
    registry.Clear();
    std::ranges::for_each(sets, PropertyDataFactory::Put);
}

TEST(PropUtils, ReadsOperations)
{
    const auto read = [](std::string_view text)
    {
        const COMPropOpValue operation = PropUtils::StringToPropOpValue(text).value();
        return std::tuple(static_cast<int>(operation.PropType), operation.PropOpType, operation.Value.AsDouble());
    };
    EXPECT_EQ(read("PlayerMoveSpeed_P:0.25"), std::tuple(109, Op::P, 0.25));
    // What follows a second colon is ignored.
    EXPECT_EQ(read("PlayerSkillEnhance2_BD:-1.5:9"), std::tuple(36, Op::BD, -1.5));
    EXPECT_EQ(read("402_BP:3"), std::tuple(402, Op::BP, 3.0));
    // An operation in the wrong case does not throw but becomes B with 0, which changes nothing
    // when added. A property name in the wrong case does throw.
    EXPECT_EQ(read("PlayerMoveSpeed_p:0.25"), std::tuple(109, Op::B, 0.0));
    // An empty text is no mistake but gives an empty result, unlike the malformed ones below.
    EXPECT_FALSE(PropUtils::StringToPropOpValue(""));
    for (const char* text : {"PlayerMoveSpeed_P", "PlayerMoveSpeed:1", "playerMoveSpeed_P:1", "PlayerMoveSpeed_P:x"})
        EXPECT_THROW(PropUtils::StringToPropOpValue(text), std::invalid_argument) << text;
}

TEST(PropUtils, WritesNumbersAsScriptExpressions)
{
    for (const auto& [text, expression] : std::vector<std::pair<std::string, std::string>>{{"12", "FP.FromInt(12)"},
                                                                                           {"1.05", "FP.Mix(1,5,100)"},
                                                                                           {"-1.5", "FP.Mix(-1,-5,10)"},
                                                                                           {"-0.5", "FP.Ratio(-5,10)"},
                                                                                           {"abc", "abc"},
                                                                                           {"", ""}})
        EXPECT_EQ(PropUtils::FloatStrToFixStr(text), expression);
    // Text without a point passes through unread, as abc does, but what stands around a point has
    // to be a number.
    EXPECT_THROW(PropUtils::FloatStrToFixStr("1.x"), std::invalid_argument);
}

} // namespace
} // namespace brigade

/*
 * Runs short battles with a given event table and checks when props are launched, where they fall
 * and what is drawn for them. NotingLauncher takes the place of the Lua skill port and notes each
 * missile with its step. EventKitchen joins it to a Kitchen: a test builds one with its own
 * columns, runs steps, then reads the noted steps or the event traces of the last step.
 */
#include "battle/engine/RandomEventManager.h"

#include "EngineSupport.h"
#include "battle/map/AreaData.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/stages/LogicStageManager.h"

namespace brigade
{
namespace
{

struct NotingLauncher : ILuaSkillManager
{
    struct Missile
    {
        int step;
        std::string key;
        FPVector start, direction, target;
    };

    void GenerateRandomEventMissile(std::string_view key, FPVector start, FPVector direction, FPVector target) override
    {
        missiles.push_back({Engine().StepCountClient(), std::string(key), start, direction, target});
    }

    std::vector<int> Steps() const
    {
        std::vector<int> steps;
        for (const Missile& missile : missiles)
            steps.push_back(missile.step);
        return steps;
    }

    std::vector<Missile> missiles;
    // Plugs this launcher in while it lives. EventKitchen names it before Kitchen among its bases,
    // so it is built before the battle and destroyed after it.
    ScopedPlug<ILuaSkillManager> plug{*this};
};

/// The first kitchen, which has the event areas 1 and 2, at steps of 100 ms. Its guests are given, so that only
/// the events draw random numbers.
struct EventKitchen : NotingLauncher, Kitchen
{
    explicit EventKitchen(const std::string& row, bool allowed = true)
        : Kitchen({.randomEvents = allowed, .beforeInit = [] { Room().FramesPerSecond = 10; }},
                  {{"battle_info_event", "id: 1001 " + row},
                   {"battle_option", "id_key: BATTLE_OPTION_TYPE_EVENT_CUSTOMER_ID value: 130001"}})
    {
    }

    std::vector<TraceId> NextStepTraced()
    {
        using enum TraceId;
        Run();
        return LastStepTraced({RandomEventTrigger, RandomEventRandomPosPoint, RandomEventRandomPosPool,
                               RandomEventFixPosPool, RandomEventFixAreaPoint, RandomEventFixAreaPool});
    }
};

// Default group -1: mode 0 sends prop 1 to point 0 of area 1, so an event is one missile and draws
// nothing.
const std::string OneBanana = R"x( prop_config: "-1,0:(1[0:1])" )x";

TEST(RandomEvents, ComeAtTheIntervalWhichAFactorStretches)
{
    EventKitchen kitchen("prop_interval: 2000" + OneBanana);
    kitchen.Run(41);
    RandomEventManager::Instance()->SetEventIntervalFactor(2);
    kitchen.Run(45);
    // A gap is one step longer than the interval: 2000 ms take 21 steps, and doubled to 4000 ms
    // they take 41, so 42 + 41 = 83.
    EXPECT_THAT(kitchen.Steps(), ElementsAre(21, 42, 83));
}

TEST(RandomEvents, NoneComesWithinASecondOfAnotherOrInAStopSlot)
{
    // 500 gives step 6. 1400 is less than a second later and is lost, 1550 gives 17, and 3500 lies
    // in the stop slot. The fixed events do not restart the interval, which comes after its 51
    // steps plus the 10 of the slot.
    EventKitchen kitchen(
        R"x(prop_interval: 5000 prop_fix_time: "500;1400;1550;3500" prop_stop_time_slot: "(3000,3900)")x" + OneBanana);
    kitchen.Run(70);
    // The ten steps of the slot do not count towards the interval.
    EXPECT_THAT(kitchen.Steps(), ElementsAre(6, 17, 61));
}

TEST(RandomEvents, OneThatComesTooSoonIsLostAndTheIntervalBeginsAnew)
{
    // The interval's event is due at step 21, only 500 ms after the fixed one at 16. It is
    // dropped, not postponed, and the next is due 21 steps on, at 42.
    EventKitchen kitchen("prop_interval: 2000 prop_fix_time: '1500'" + OneBanana);
    kitchen.Run(45);
    EXPECT_THAT(kitchen.Steps(), ElementsAre(16, 42));
}

TEST(RandomEvents, NoneComesUnlessTheRoomAllowsThem)
{
    EventKitchen kitchen("prop_interval: 100" + OneBanana, false);
    kitchen.Run(20);
    EXPECT_THAT(kitchen.missiles, IsEmpty());
}

TEST(RandomEvents, WaitForAnOpeningStoryToEndButForNoTutorial)
{
    for (const bool isStory : {true, false})
    {
        EventKitchen kitchen("prop_interval: 2000" + OneBanana);
        Room().HasPVEStory = isStory;
        LogicStageManager::Instance()->ChangeCountDown(false);
        kitchen.Run(30);
        EXPECT_EQ(kitchen.missiles.size(), isStory ? 0U : 1U);
        // With a story the interval starts counting here, so 30 steps bring one event. Without
        // one, the events of steps 21 and 42 have both come.
        LogicStageManager::Instance()->ChangeCountDown(true);
        kitchen.Run(30);
        EXPECT_EQ(kitchen.missiles.size(), isStory ? 1U : 2U);
    }
}

TEST(RandomEvents, AFixedPropFallsStraightOntoItsPoint)
{
    using enum TraceId;
    // Area 9 is unknown and only logged. In area 2, point 3 gets prop 2, and point 6 draws its
    // prop because of the -1, which makes the one pool trace. Prop 0, prop 77 and point 9999
    // launch nothing.
    EventKitchen kitchen(
        R"x(prop_interval: 100 prop_init_pos: 6 prop_config: "1,0:(9[0:1],2[3:2,4:0,5:77,9999:1,6:-1])")x");
    EXPECT_THAT(kitchen.NextStepTraced(), ElementsAre(RandomEventTrigger, RandomEventFixPosPool));

    const auto& points = RandomEventManager::Instance()->AllArea()[1]->GenerateEventFixPoint();
    ASSERT_EQ(kitchen.missiles.size(), 2u);
    EXPECT_EQ(kitchen.missiles[0].key, "coffee");
    EXPECT_EQ(kitchen.missiles[0].target, points[3]);
    EXPECT_EQ(kitchen.missiles[0].start, points[3] + FPVector(0, 6, 0));
    EXPECT_NEAR(kitchen.missiles[0].direction.Y.AsDouble(), -1, 1e-6);
    EXPECT_EQ(kitchen.missiles[1].target, points[6]);
    EXPECT_THAT(kitchen.Errors(), HasSubstr("Not Found Area Id9"));

    // There is no group for later events.
    kitchen.Run(30);
    EXPECT_EQ(RandomEventManager::Instance()->EventCount(), 2);
}

TEST(RandomEvents, DrawnPointsAndPropsAreTracedByKind)
{
    using enum TraceId;
    struct Case
    {
        std::string config;
        std::vector<TraceId> traced;
        size_t missiles;
    };
    constexpr TraceId event = RandomEventTrigger;
    constexpr TraceId point = RandomEventRandomPosPoint, pool = RandomEventRandomPosPool;
    constexpr TraceId areaPoint = RandomEventFixAreaPoint, areaPool = RandomEventFixAreaPool;
    // A prop of -1 is drawn from the pool, and 0 launches none. Mode 1 visits both areas, so 2
    // points in each make 4 missiles. Mode 2 takes a number of the listed areas, so 1 area with 3
    // points makes 3. Asking for 9999 points, or for 3 areas out of 2, draws nothing.
    for (const Case& one : std::vector<Case>{
             {"1:2:(-1)", {event, point, pool, point, pool, point, pool, point, pool}, 4},
             {"1:1:(0)", {event, point, point}, 0},
             {"1:9999:(1)", {event}, 0},
             {"2:(1,2):1:3:(-1)", {event, areaPoint, areaPool, areaPoint, areaPool, areaPoint, areaPool}, 3},
             {"2:(1,9):2:1:(2)", {event, areaPoint}, 1},
             {"2:(1,2):3:1:(2)", {event}, 0},
         })
    {
        // The event's own group wins over the default.
        EventKitchen kitchen("prop_interval: 100 prop_config: \"-1,0:(1[0:1]);1," + one.config + "\"");
        EXPECT_EQ(kitchen.NextStepTraced(), one.traced) << one.config;
        EXPECT_EQ(kitchen.missiles.size(), one.missiles) << one.config;
    }
}

} // namespace
} // namespace brigade

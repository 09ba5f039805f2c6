/*
 * Feeds small GraphML charts to the tutorial chart code and checks which log ids come out, in
 * which order, and what is logged. Most tests build a chart as text, hand it to
 * GraphRuntime::Start, and advance it with Update. A callback passed to the runtime collects the
 * ids. Others call the label parser, the function registry, or GraphLoader with StepManager
 * directly. The functions that charts call share the static DemoFunctions::count, so its value
 * carries over between runtimes within a test.
 */
#include "support/AllocationCount.h"
#include "support/CapturedLog.h"
#include "tutorial/ChartText.h"
#include "tutorial/chart/DemoFunctions.h"
#include "tutorial/chart/GraphDemo.h"
#include "tutorial/chart/GraphRuntime.h"
#include "tutorial/chart/GraphmlParser.h"
#include "tutorial/chart/InterfaceTrans.h"

#include <gmock/gmock.h>
#include <random>

namespace brigade
{
namespace
{

using namespace chart;
using testing::ElementsAre;
using testing::IsEmpty;

class Charts : public testing::Test
{
protected:
    // The count is static and outlives the fixture, so without this reset a test would begin with
    // what the previous one added.
    ~Charts() override { DemoFunctions::count = 0; }

    /// A step that does nothing but report its number.
    static std::string Step(const std::string& id, int logId)
    {
        return Node(id, "rectangle", fmt::format("LogId:{0}", logId));
    }

    /// The log ids that so many updates report.
    std::vector<int> Update(int times = 1)
    {
        for (int i = 0; i < times; ++i)
            runtime.Update(FP::Ratio(1, 100));
        // Taking the ids out leaves the list empty, so consecutive calls in a test each see only
        // what is new.
        return std::exchange(reported, {});
    }

    CapturedLog log;
    // Declared before the runtime, whose callback writes here, so it is built earlier and
    // destroyed later.
    std::vector<int> reported;
    GraphRuntime runtime{[this](int logId) { reported.push_back(logId); }};
};

TEST_F(Charts, LabelsGiveALogIdAndTheLastFunction)
{
    struct Case
    {
        const char* label;
        int logId;
        std::string_view function;
        std::vector<std::string> arguments;
    };
    // Keys and names are trimmed, ideographic and no-break spaces included, but arguments only at
    // the outer ends of the list: "( 1, 2,,x )" keeps the space in " 2" and the empty third
    // argument. The last LogId wins, and -1 means there is none. An unknown function after a known
    // one leaves the label with no function at all.
    const Case cases[] = {
        {"LogId: 1203\nR: wait for the cut\n  Condition : WaiteForCut (1) ", 1203, "WaiteForCut", {"1"}},
        {"Action:LogAction( 1, 2,,x )", -1, "LogAction", {"1", " 2", "", "x"}},
        {"Action:PauseGame()\r\nLogId:7\r\nLogId:8", 8, "PauseGame", {}},
        {"Action:PauseGame", -1, "PauseGame", {}},
        {"\u3000Action:\u00A0PauseGame\u3000\u00A0", -1, "PauseGame", {}},
        {"Action:LogAction(a:b)(c)", -1, "LogAction", {"a:b"}},
        {"Action:PauseGame\nAction:Unknown(2)", -1, "", {}},
        {"R:Action:PauseGame\n:Action:PauseGame\nPauseGame", -1, "", {}},
        {"", -1, "", {}},
    };
    for (const Case& expected : cases)
    {
        SCOPED_TRACE(expected.label);
        const GraphmlParser::NodeText text = GraphmlParser::ParseNodeText(expected.label);
        EXPECT_EQ(text.logId, expected.logId);
        EXPECT_EQ(text.function ? text.function->Method->Name : "", expected.function);
        EXPECT_EQ(text.function ? text.function->OriParams.Texts() : std::vector<std::string>(), expected.arguments);
    }
    // The expected number agrees with 3 * 10000 + 12; an id without a group is just its number,
    // sign included.
    EXPECT_EQ(GraphmlParser::TutorialId("n3::n12"), 30012);
    EXPECT_EQ(GraphmlParser::TutorialId("-4"), -4);
}

TEST_F(Charts, TheRegistryHasEachFunctionOnceAndInItsForm)
{
    std::map<std::string_view, int> actions, conditions;
    for (const CommonInterface& function : InterfaceTrans::InterfaceList())
    {
        // Comparing addresses also catches duplicates: if two entries shared a group and name, the
        // lookup could return only one of them and the other would fail here.
        EXPECT_EQ(InterfaceTrans::GetFunction(function.Group, function.Name), &function) << function.Name;
        ++(function.condition ? conditions : actions)[function.Group];
    }
    using testing::Pair;
    // The totals are exact, so adding or removing a registered function means changing them. A
    // group may hold both forms, as DemoFunction does.
    EXPECT_THAT(actions, ElementsAre(Pair("Action", 98), Pair("DemoFunction", 5)));
    EXPECT_THAT(conditions, ElementsAre(Pair("Condition", 35), Pair("DemoFunction", 2)));

    // Lookup is case sensitive, and an unknown group is logged differently from an unknown method
    // in a known group.
    EXPECT_FALSE(InterfaceTrans::GetFunction("action", "LogAction"));
    EXPECT_FALSE(InterfaceTrans::GetFunction("Action", "Clear"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Not Found method group: action"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Not Found method: Clear"));
}

// Edge order, not node order, hands out the slots: the edge to b comes first, so 2 is reported
// before 3 although a is written first. The start node has no log id and reports -1.
TEST_F(Charts, PathsRunSideBySideInTheOrderOfTheirSlots)
{
    // When 2 ends, 3 takes its own slot for 4 and the one of 2 for 5.
    ASSERT_TRUE(runtime.Start("c", Chart(Step("a", 3) + Step("b", 2) + Step("c", 4) + Step("d", 5) + Edge("s", "b") +
                                         Edge("s", "a") + Edge("a", "c") + Edge("a", "d"))));
    EXPECT_THAT(Update(), ElementsAre(-1));
    EXPECT_THAT(Update(), ElementsAre(2, 3));
    EXPECT_THAT(Update(), ElementsAre(5, 4));
    EXPECT_FALSE(runtime.IsRunning());
    EXPECT_THAT(Update(), IsEmpty());
}

// The count grows by 2 a lap; 40 is not yet big, so the loop ends at 42. "Yes" is not "Y", so that
// edge is the way back while the condition is false. Of the two "Y" edges, the later one must
// supply the last id.
TEST_F(Charts, ABranchLoopsUntilItsConditionHoldsWithoutAllocating)
{
    ASSERT_TRUE(
        runtime.Start("c", Chart(Node("add", "rectangle", "DemoFunction:AddCount(2)") +
                                 Node("big", "diamond", "DemoFunction:IsCountBig( 40 )") + Step("wrong", 1) +
                                 Step("end", 2) + Edge("s", "add") + Edge("add", "big") + Edge("big", "wrong", "Y") +
                                 Edge("big", "end", "Y") + Edge("big", "add", "Yes"))));
    // Room for every report, 21 laps of two steps plus start and end making 44, so that push_back
    // does not allocate while allocations are counted.
    reported.reserve(100);
    // These updates come before the counter exists, so anything allocated while the chart gets
    // going is not held against the loop.
    for (int i = 0; i < 4; ++i)
        runtime.Update(0);
    const AllocationCount allocations;
    while (runtime.IsRunning())
        runtime.Update(0);
    EXPECT_EQ(allocations.SoFar(), 0u);
    EXPECT_EQ(DemoFunctions::count, 42);
    EXPECT_EQ(reported.back(), 2);
}

// Each shape copes differently with a function of the wrong form. The rectangle reports and moves
// on, the diamond takes the exit not marked "Y", and the hexagon waits for good without reporting
// its 2. None of this is logged.
TEST_F(Charts, AFunctionInTheWrongShapeIsNotCalled)
{
    ASSERT_TRUE(runtime.Start("c", Chart(Node("a", "rectangle", "LogId:1\nDemoFunction:IsTrue") +
                                         Node("b", "diamond", "DemoFunction:AddCount(1)") +
                                         Node("c", "hexagon", "LogId:2\nDemoFunction:AddCount(1)") + Step("yes", 3) +
                                         Edge("s", "a") + Edge("a", "b") + Edge("b", "yes", "Y") + Edge("b", "c"))));
    EXPECT_THAT(Update(20), ElementsAre(-1, 1, -1));
    EXPECT_TRUE(runtime.IsRunning());
    EXPECT_EQ(DemoFunctions::count, 0);
    EXPECT_THAT(log.lines, IsEmpty());
}

// Both a and b lead to the waiting step, which must run once: a second copy would double the ids
// below. The diamond has no exit, which ends its own path while the others carry on.
TEST_F(Charts, PathsThatMeetDoNotStartARunningStepAgainAndAMissingExitEndsOnlyItsPath)
{
    ASSERT_TRUE(runtime.Start("c", Chart(Step("a", 1) + Step("b", 2) + Node("open", "diamond", "") +
                                         Node("wait", "hexagon", "LogId:3\nDemoFunction:IsCountBig(0)") +
                                         Edge("s", "a") + Edge("s", "open") + Edge("s", "b") + Edge("a", "wait") +
                                         Edge("b", "wait") + Edge("wait", "wait"))));
    EXPECT_THAT(Update(5), ElementsAre(-1, 1, -1, 2));
    EXPECT_TRUE(log.Has(LogLevel::Info, "Not Find Node in: c, id: "));
    DemoFunctions::count = 1;
    // One id per update shows that a single copy is running, and that a step with an edge to
    // itself can start again once it has finished.
    EXPECT_THAT(Update(2), ElementsAre(3, 3));
}

// Both steps finish in the same update. With a in the first slot, b has not had its turn when a
// ends, yet it must still run again, so a step that finishes in this update may not count as
// running when successors are started.
TEST_F(Charts, AStepThatFinishesWithItsPredecessorRunsAgainWhicheverWasFirst)
{
    for (const auto& [first, second] : {std::pair("a", "b"), {"b", "a"}})
    {
        GraphRuntime pair([this](int logId) { reported.push_back(logId); });
        ASSERT_TRUE(pair.Start(
            "c", Chart(Step("a", 1) + Step("b", 2) + Edge("s", first) + Edge("s", second) + Edge("a", "b"))));
        while (pair.IsRunning())
            pair.Update(0);
        EXPECT_EQ(std::ranges::count(std::exchange(reported, {}), 2), 2) << first;
    }
}

TEST_F(Charts, AGroupIsAStepTooAndItsOwnStepsFindEachOther)
{
    const std::string text =
        Chart(Group("g", Step("g::a", 1) + Step("g::b", 2) + Step("g::c", 3) + Edge("g::a", "g::b")) + Edge("s", "g") +
              Edge("s", "g::a") + Edge("g::b", "g::c"));
    ASSERT_TRUE(runtime.Start("c", text));
    // From the start node the group reports a single id; 1 and 2 stay out although s also has an
    // edge to g::a.
    EXPECT_THAT(Update(5), ElementsAre(-1, 3));

    // Loading by hand lets the run begin at an inner step. The edge from g::b to g::c stands
    // outside the group, yet it links them just as the one inside links g::a to g::b. A chart name
    // can be loaded only once.
    GraphLoader loader;
    ASSERT_TRUE(loader.LoadFile("c", text));
    EXPECT_FALSE(loader.LoadFile("c", text));
    StepManager steps(loader, [this](int logId) { reported.push_back(logId); });
    steps.Run(*loader.GetNext("c", "g::a"));
    while (steps.IsRunning())
        steps.Update(0);
    EXPECT_THAT(reported, ElementsAre(1, 2, 3));
    EXPECT_FALSE(loader.GetNext("c", "other::a"));

    GraphDemo::Test(text);
    EXPECT_TRUE(log.Has(LogLevel::Info, "Start..6"));
}

// The chart still starts. Nodes of unknown or absent shape are dropped along with the paths into
// them, and nothing behind the second start runs, so 3 is not reported.
TEST_F(Charts, UnknownShapesAndASecondStartAreLoggedAndLeftOut)
{
    ASSERT_TRUE(runtime.Start("c", Chart(Node("round", "roundrectangle", "LogId:1") + R"(<node id="plain"/>)" +
                                         Node("s2", "ellipse", "Start") + Step("a", 2) + Step("b", 3) +
                                         Edge("s", "round") + Edge("s", "plain") + Edge("s", "a") + Edge("s2", "b"))));
    EXPECT_THAT(Update(5), ElementsAre(-1, 2));
    EXPECT_TRUE(log.Has(LogLevel::Error, "Unknown NodeType: id: round,\ttype: UnKnow,\ttext: LogId:1"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "gragh has more than one start node!"));
}

TEST_F(Charts, ABadArgumentIsLoggedOnceAndItsConditionIsFalse)
{
    ASSERT_TRUE(
        runtime.Start("c", Chart(Node("a", "rectangle", "LogId:1\nDemoFunction:AddCount(2x)") +
                                 Node("w", "hexagon", "DemoFunction:IsTrue") + Edge("s", "a") + Edge("a", "w"))));
    // The action with the bad argument still reports and passes on, while the hexagon waits. It is
    // polled on many of these updates, so two log lines in total prove that each complaint is made
    // once.
    EXPECT_THAT(Update(30), ElementsAre(-1, 1));
    EXPECT_EQ(log.lines.size(), 2u);
    EXPECT_TRUE(log.Has(LogLevel::Error, R"(step a, DemoFunction:AddCount: argument 1 is "2x", not an integer)"));
    EXPECT_TRUE(log.Has(LogLevel::Error, "step w, DemoFunction:IsTrue: argument 1 is missing"));
}

TEST_F(Charts, ABadChartIsRefusedWithALine)
{
    // The fourth text has no start node, since a start needs both the ellipse and the exact text
    // "Start", without a trailing space. Step("s", 1) repeats the id of the start node that Chart
    // supplies.
    const std::string texts[] = {
        "no xml",
        "<graphml><graph></graphml>",
        "<graphml/>",
        "<graphml><graph>" + Node("a", "rectangle", "Start") + Node("b", "ellipse", "Start ") + "</graph></graphml>",
        Chart("<node/>"),
        Chart(R"(<node id="a"><y:Shape/></node>)"),
        Chart(R"(<edge id="e" source="s" target="s"/>)"),
        Chart(R"(<edge id="e" source="s"><y:Arrows target="none"/></edge>)"),
        Chart(Node("a", "rectangle", "Action:LogAction)(")),
        Chart(Node("a", "rectangle", "Action:LogAction(1")),
        Chart(Node("a", "rectangle", "LogId:99999999999")),
        Chart(Step("s", 1)),
        Chart(R"(<node id="a"><graph id="g:"/><graph id="g:"/></node>)"),
    };
    for (const std::string& text : texts)
    {
        log.lines.clear();
        GraphRuntime refused([](int) {});
        EXPECT_FALSE(refused.Start("bad", text)) << text;
        EXPECT_TRUE(log.Has(LogLevel::Error, "The chart bad is refused")) << text;
        // A refused runtime must stay idle and still accept updates.
        refused.Update(1);
        EXPECT_FALSE(refused.IsRunning());
    }
}

TEST_F(Charts, DamagedAndAbsurdChartsNeitherCrashNorHang)
{
    const std::string sound = Chart(Node("a", "rectangle", "LogId:1\nDemoFunction:AddCount(1)") +
                                    Node("b", "diamond", "DemoFunction:IsCountBig(3)") + Group("g", Step("g::a", 2)) +
                                    Edge("s", "a") + Edge("a", "b") + Edge("b", "a") + Edge("b", "g", "Y"));
    // A fixed seed makes a failing round repeatable.
    std::minstd_rand random(1);
    int started = 0;
    for (int round = 0; round < 2000; ++round)
    {
        std::string text = sound;
        const size_t place = random() % text.size();
        // Even rounds overwrite one byte; odd rounds replace up to 11 characters with up to 11
        // taken from elsewhere in the sound chart, which more often leaves readable but wrong
        // structure.
        if (round % 2 == 0)
            text[place] = static_cast<char>(random());
        else
            text.replace(place, random() % 12, sound.substr(random() % sound.size(), random() % 12));

        GraphRuntime damaged([](int) {});
        started += damaged.Start("damaged", text);
        for (int update = 0; update < 20; ++update)
            damaged.Update(1);
    }
    // Guards the test itself: if nearly all the damaged texts were refused, the updates above
    // would exercise nothing.
    EXPECT_GT(started, 100);

    // Nesting this deep could exhaust the stack of a reader that recurses once per level, both
    // inside a label and directly inside a node.
    std::string opening, closing;
    for (int depth = 0; depth < 100'000; ++depth)
    {
        opening += "<a>";
        closing += "</a>";
    }
    EXPECT_TRUE(runtime.Start(
        "deep", Chart(Node("a", "rectangle", opening + closing) + R"(<node id="b">)" + opening + closing + "</node>")));
}

} // namespace
} // namespace brigade

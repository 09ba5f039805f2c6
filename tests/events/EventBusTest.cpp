/*
 * Checks how the event bus matches listeners to the arguments of a dispatch, and what happens when
 * listeners come, go or throw while it runs. Compile-time checks cover declared events; the tests
 * then use numbered ones, whose arguments are compared at run time and whose mismatches are
 * logged. Ear writes down its calls and can act from within one, and FakeScript stands for a
 * script's listener. A removal during a dispatch leaves its entry listed until
 * RemoveListenerOnFrameEnd, so several tests purge before they count what DumpAllListener logs.
 */
#include "events/EventBus.h"
#include "support/CapturedLog.h"

#include <functional>
#include <gmock/gmock.h>
#include <stdexcept>
#include <string>

namespace brigade
{
namespace
{

using testing::ElementsAre;
using testing::Field;
using testing::HasSubstr;
using testing::IsEmpty;

enum class Team
{
    TeamA = 1
};

struct Station : EventObject
{
};
struct StationCustomer : Station
{
};
// Shares only the base class with Station, so a dispatch with the two swapped can be told from a
// right one.
struct Order : EventObject
{
};

// What a declared event lets compile: the same types, and objects of derived classes, but no conversion.
static_assert(EventListFits<void(int, Team, StationCustomer*), void(int, Team, Station*)>);
static_assert(!EventListFits<void(Station*), void(StationCustomer*)>);
static_assert(!EventListFits<void(std::nullptr_t), void(Station*)>);
static_assert(!EventListFits<void(Team), void(int)> && !EventListFits<void(int), void(float)>);
// The number of arguments has to be the same too; a listener can neither ignore one nor miss one.
static_assert(!EventListFits<void(int), void()> && !EventListFits<void(), void(int)>);

// Holds only if both subscribing and dispatching compile, so a bus that allowed just one of them
// would not satisfy it.
template <class Bus, class Event>
concept CarriesInt = requires(Bus& bus, Event event, const ListenerOf<int>& listener)
{
    bus.Subscribe(event, listener);
    bus.DispatchEvent(event, 1);
};

// A listener on the wrong bus would never be called, so it does not compile.
static_assert(CarriesInt<EventBus, DeclaredEvent<void(int)>> && !CarriesInt<EventBus, LogicEvent<void(int)>>);
static_assert(CarriesInt<LogicEventBus, LogicEvent<void(int)>>);
static_assert(!CarriesInt<LogicEventBus, DeclaredEvent<void(int)>> && !CarriesInt<LogicEventBus, int>);

/// Writes down what it hears; what else it does in answer is up to the test.
struct Ear
{
    void OnNothing() { Hear("nothing"); }
    void OnInt(int value) { Hear("int " + std::to_string(value)); }
    void OnTeam(int guid, Team team) { Hear("team " + std::to_string(guid) + " " + std::to_string(int(team))); }
    void OnProperty(int guid, int type) { Hear("property " + std::to_string(guid) + " " + std::to_string(type)); }
    void OnStation(Order* order, const Station* station) { Hear(order && station ? "station" : "null"); }
    void OnText(const std::string& text, std::span<const int> list) { Hear(text + std::to_string(list.size())); }

    // Notes the call before answering, so an answer can tell from the size of the list which call
    // it is in.
    void Hear(std::string what)
    {
        heard.push_back(std::move(what));
        if (answer)
            answer();
    }

    std::vector<std::string> heard;
    std::function<void()> answer;
};

class EventBusTest : public testing::Test
{
protected:
    EventBus bus;
    Ear ear;
    CapturedLog log;
};

// Five listeners with different parameters share one event. Each of the first five dispatches
// suits exactly one of them, so the other four are logged each time, 20 lines in all.
TEST_F(EventBusTest, CallsListenersWhoseArgumentsMatchAndReportsOthers)
{
    StationCustomer station;
    Order order;
    bus.AddEventListener(1, Listen<&Ear::OnNothing>(&ear));
    bus.AddEventListener(1, Listen<&Ear::OnInt>(&ear));
    bus.AddEventListener(1, Listen<&Ear::OnTeam>(&ear));
    bus.AddEventListener(1, Listen<&Ear::OnStation>(&ear));
    bus.AddEventListener(1, Listen<&Ear::OnText>(&ear));

    bus.DispatchEvent(1);
    bus.DispatchEvent(1, 7);
    bus.DispatchEvent(1, 7, Team::TeamA);
    bus.DispatchEvent(1, &order, &station);
    // A literal reaches a string parameter and a vector reaches a span, so these types need not be
    // identical.
    bus.DispatchEvent(1, "pan", std::vector<int>{1, 2});
    EXPECT_THAT(ear.heard, ElementsAre("nothing", "int 7", "team 7 1", "station", "pan2"));
    EXPECT_EQ(log.lines.size(), 5u * 4);

    log.lines.clear();
    // Nobody fits the next two: the pointers are swapped, and a plain 1 is not a Team. All five
    // listeners are logged for each, which makes 10 lines.
    bus.DispatchEvent(1, &station, &order);
    bus.DispatchEvent(1, 7, 1);
    EXPECT_EQ(ear.heard.size(), 5u);
    EXPECT_EQ(log.lines.size(), 2u * 5);
    EXPECT_THAT(log.lines[0].text, testing::MatchesRegex("Listener Method.*Ear::OnNothing.* Not Match Event:1 "));
}

TEST_F(EventBusTest, RemovesTheEarliestRegistrationOfTheSameMethodAndObject)
{
    Ear other;
    bus.AddEventListener(1, Listen<&Ear::OnInt>(&ear));
    bus.AddEventListener(1, Listen<&Ear::OnInt>(&other));
    bus.AddEventListener(1, Listen<&Ear::OnInt>(&ear));
    // Neither of these two removes anything, since the first has another method and the second
    // another event.
    bus.RemoveListener(1, Listen<&Ear::OnNothing>(&ear));
    bus.RemoveListener(2, Listen<&Ear::OnInt>(&ear));
    bus.RemoveListener(1, Listen<&Ear::OnInt>(&ear));

    // Proves which entry went: of ear, other, ear the first is gone, so other is called while ear
    // has heard nothing.
    other.answer = [&] { EXPECT_THAT(ear.heard, IsEmpty()); };
    bus.DispatchEvent(1, 7);
    EXPECT_THAT(ear.heard, ElementsAre("int 7"));
    EXPECT_THAT(other.heard, ElementsAre("int 7"));
}

TEST_F(EventBusTest, ListenersComeAndGoDuringADispatch)
{
    Ear leaver, late;
    // The first listener is replaced by a new registration at the end, one leaves before its turn, many more make the
    // list grow, and the purge that a listener asks for waits.
    ear.answer = [&]
    {
        // The listener registers itself again and is called once more in the same dispatch, so
        // without this it would go on forever.
        if (ear.heard.size() > 1)
            return;
        bus.RemoveListener(1, Listen<&Ear::OnInt>(&ear));
        bus.AddEventListener(1, Listen<&Ear::OnInt>(&ear));
        // A dispatch within the dispatch, even one without listeners, must not be taken for the
        // end of the outer one when it returns.
        bus.DispatchEvent(2);
        bus.RemoveListener(1, Listen<&Ear::OnInt>(&leaver));
        bus.RemoveListenerOnFrameEnd();
        for (int i = 0; i < 100; ++i)
            bus.AddEventListener(1, Listen<&Ear::OnInt>(&late));
    };
    bus.AddEventListener(1, Listen<&Ear::OnInt>(&ear));
    bus.AddEventListener(1, Listen<&Ear::OnInt>(&leaver));
    bus.DispatchEvent(1, 7);
    // Entries added during a dispatch still get their turn in it: ear is called by its old and its
    // new registration, and late 100 times.
    EXPECT_EQ(ear.heard.size(), 2u);
    EXPECT_THAT(leaver.heard, IsEmpty());
    EXPECT_EQ(late.heard.size(), 100u);

    bus.DispatchEvent(1, 8);
    // Now the list is stable, so each remaining entry is called once: ear goes from 2 to 3 and
    // late from 100 to 200.
    EXPECT_EQ(ear.heard.size(), 3u);
    EXPECT_EQ(late.heard.size(), 200u);
}

// The listener removes itself during its own call. Its entry is still dumped next to the property
// listener, which gives two lines; after the purge only the property listener is left.
TEST_F(EventBusTest, RemovedEntriesStayListedUntilThePurge)
{
    ear.answer = [&] { bus.RemoveListener(1, Listen<&Ear::OnNothing>(&ear)); };
    bus.AddEventListener(1, Listen<&Ear::OnNothing>(&ear));
    bus.AddPropListener(5, Listen<&Ear::OnProperty>(&ear));
    bus.DispatchEvent(1);

    bus.DumpAllListener();
    EXPECT_EQ(log.lines.size(), 2u);
    log.lines.clear();
    bus.RemoveListenerOnFrameEnd();
    bus.DumpAllListener();
    EXPECT_THAT(log.lines, ElementsAre(Field(&CapturedLog::Line::text, HasSubstr("属性监听事件未清除："))));
}

TEST_F(EventBusTest, AThrowingListenerIsLoggedAndTheOthersStillHear)
{
    Ear second;
    ear.answer = [] { throw std::runtime_error("burnt"); };
    bus.AddEventListener(1, Listen<&Ear::OnNothing>(&ear));
    bus.AddEventListener(1, Listen<&Ear::OnNothing>(&second));
    bus.DispatchEvent(1);
    EXPECT_EQ(second.heard.size(), 1u);
    EXPECT_THAT(log.lines.at(0).text,
                testing::MatchesRegex(".*-: runtime_error: Listener .*Ear::OnNothing of event 1 failed: burnt"));

    // The exception must not leave the bus believing that a dispatch is still running, or this
    // removal would be put off and two lines would be dumped.
    log.lines.clear();
    bus.RemoveListener(1, Listen<&Ear::OnNothing>(&ear));
    bus.DumpAllListener();
    EXPECT_EQ(log.lines.size(), 1u) << "removed at once, since no dispatch runs any more";
}

TEST_F(EventBusTest, ASubscriptionEndsWithItsOwnerEvenDuringADispatch)
{
    struct View
    {
        Ear ear;
        Subscription event, property;
    };
    auto view = std::make_unique<View>();
    bus.AddEventListener(1, Listen<&Ear::OnNothing>(&ear));
    view->event = bus.Subscribe(1, Listen<&Ear::OnNothing>(&view->ear));
    // Assigning ends the subscription held before, so the view hears the event once. With the
    // property event that makes two calls.
    view->event = bus.Subscribe(1, Listen<&Ear::OnNothing>(&view->ear)); // replaces the first
    view->property = bus.SubscribeProp(5, Listen<&Ear::OnProperty>(&view->ear));
    bus.DispatchEvent(1);
    bus.DispatchPropEvent(5, 1);
    EXPECT_EQ(view->ear.heard.size(), 2u);

    // The hand-added listener comes first and destroys the view before its turn. The dispatch must
    // then skip the entry, whose object no longer exists.
    ear.answer = [&] { view.reset(); };
    bus.DispatchEvent(1);
    bus.RemoveListenerOnFrameEnd();
    bus.DumpAllListener();
    EXPECT_EQ(log.lines.size(), 1u) << "only the listener that was added by hand is left";
}

/// A script's function, known by a number.
class FakeScript : public ScriptListener
{
public:
    // The list may be left out only for an object that serves as a key for RemoveListener, since
    // Call writes to it without a check.
    explicit FakeScript(int function, std::vector<EventValue>* heard = nullptr) : mFunction(function), mHeard(heard) {}

    void Call(std::span<const EventValue> arguments) override
    {
        mHeard->insert(mHeard->end(), arguments.begin(), arguments.end());
    }

    bool Equals(const ScriptListener& other) const override
    {
        // The cast presumes that no other kind of script listener is on the same bus.
        return mFunction == static_cast<const FakeScript&>(other).mFunction;
    }

private:
    int mFunction;
    std::vector<EventValue>* mHeard;
};

TEST_F(EventBusTest, ScriptsHearNumberedEventsAfterTheOthers)
{
    std::vector<EventValue> heard;
    // The script is registered first, yet must still have heard nothing when the ordinary listener
    // is called.
    ear.answer = [&] { EXPECT_THAT(heard, IsEmpty()); };
    bus.AddEventListener(1, std::make_shared<FakeScript>(1, &heard));
    bus.AddEventListener(1, Listen<&Ear::OnTeam>(&ear));
    bus.DispatchEvent(1, 7, Team::TeamA);
    ASSERT_EQ(heard.size(), 2u);
    EXPECT_EQ(std::get<int64_t>(heard[0]), 7);
    EXPECT_EQ(std::get<int64_t>(heard[1]), 1);

    StationCustomer station;
    // Goes to scripts alone, so ear stays at one call. The values arrive in a few wide types:
    // float as double, a derived pointer as EventObject*, and the top bit of an unsigned number as
    // the smallest int64_t.
    bus.DispatchLuaEvent(1, true, 0.5f, &station, uint64_t(1) << 63);
    EXPECT_EQ(ear.heard.size(), 1u);
    ASSERT_EQ(heard.size(), 6u);
    EXPECT_TRUE(std::get<bool>(heard[2]));
    EXPECT_EQ(std::get<double>(heard[3]), 0.5);
    EXPECT_EQ(*std::get<EventReference>(heard[4]).type, typeid(EventObject*));
    EXPECT_EQ(std::get<int64_t>(heard[5]), INT64_MIN);

    // Scripts are compared by Equals and not by address: number 2 matches nothing, while a fresh
    // object with number 1 removes the registered one below.
    bus.RemoveListener(1, FakeScript(2));
    bus.DispatchLuaEvent(1, 1);
    EXPECT_EQ(heard.size(), 7u);
    bus.RemoveListener(1, FakeScript(1));
    bus.DispatchLuaEvent(1, 1);
    EXPECT_EQ(heard.size(), 7u);
}

// The number 10000 serves as an event and as an object here. The two kinds of listener are kept
// apart, so neither the script nor the ordinary registration hears a property event.
TEST_F(EventBusTest, PropertyEventsReachOnlyTheListenersOfTheirObject)
{
    std::vector<EventValue> scripts;
    bus.AddEventListener(10000, std::make_shared<FakeScript>(1, &scripts));
    bus.AddEventListener(10000, Listen<&Ear::OnProperty>(&ear));
    bus.AddPropListener(10000, Listen<&Ear::OnProperty>(&ear));
    bus.AddPropListener(10000, Listen<&Ear::OnInt>(&ear));
    bus.DispatchPropEvent(10000, 3);
    // An object without listeners is passed over silently; the single log line comes from OnInt,
    // which does not fit the dispatch before.
    bus.DispatchPropEvent(10001, 3);
    EXPECT_THAT(ear.heard, ElementsAre("property 10000 3"));
    EXPECT_THAT(scripts, IsEmpty());
    EXPECT_THAT(log.lines, ElementsAre(Field(&CapturedLog::Line::text,
                                             testing::MatchesRegex("Prop Listener Method.* Not Match Event:10000 "))));

    bus.RemovePropListener(10000, Listen<&Ear::OnProperty>(&ear));
    bus.DispatchPropEvent(10000, 3);
    EXPECT_EQ(ear.heard.size(), 1u);
}

} // namespace
} // namespace brigade

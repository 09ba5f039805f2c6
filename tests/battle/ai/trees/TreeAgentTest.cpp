/*
 * Checks the behaviour tree language and the agent that runs it, from parsing to events. Small
 * trees are written as text, parsed against a vocabulary of scripted leaves, and ticked by a
 * Rehearsal. The leaves write their names into a journal, so one string shows which nodes ran, in
 * which order, and how each tick ended. Leaves are static functions and find their journal through
 * a static pointer, so one Rehearsal should be alive at a time. The last test feeds faulty trees
 * to the parser and looks for the message of the exception.
 */
#include "battle/ai/trees/TreeAgent.h"

#include "battle/ai/trees/TreeVocabulary.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

namespace brigade
{
namespace
{

/// An agent whose leaves follow scripts and write their names into a journal. `Do("a", "RS")` runs at its first call
/// and succeeds from then on; `Ask("c", "TF")` is true, then false.
class Rehearsal
{
public:
    explicit Rehearsal(const std::vector<TreeText>& trees)
        : mLibrary(TreeLibrary::Parse(mWords, "field int n\nfield list<int> list", trees)), mAgent(mLibrary)
    {
        // Must come before the first tick, because the leaves reach the journal and their scripts
        // through this pointer. If parsing throws, neither this body nor the destructor runs, so
        // the frame counter stays untouched.
        sCurrent = this;
        TreeAgent::SetFrameCounter(100);
        mAgent.SetCurrentTree(trees.front().name);
    }

    explicit Rehearsal(const char* root) : Rehearsal(std::vector<TreeText>{{"root", root}}) {}

    ~Rehearsal() { TreeAgent::SetFrameCounter(-1); }

    TreeAgent* operator->() { return &mAgent; }

    /// The journal of so many ticks, each closed by the first letter of its status.
    std::string Ticks(int count)
    {
        for (int i = 0; i < count; ++i)
        {
            const TreeStatus status = mAgent.Tick();
            // The letters stand in the numeric order of TreeStatus, and Do looks its result up in
            // the same string. Both must change if the enum does.
            Note(std::string(1, "ISFR"[static_cast<int>(status)]));
            // The counter is moved by hand, one frame a tick, so that waits measured in frames
            // have an exact length.
            TreeAgent::SetFrameCounter(TreeAgent::FrameCounter() + 1);
        }
        return Journal();
    }

    // Hands the journal over and empties it, so the next check sees just what was written since.
    std::string Journal() { return std::exchange(mJournal, ""); }

private:
    static void Note(std::string_view word)
    {
        sCurrent->mJournal += (sCurrent->mJournal.empty() ? "" : " ") + std::string(word);
    }

    static char Next(std::string_view name, std::string_view script)
    {
        // The position in a script is kept by name, not by node: two leaves with the same name
        // share it, and it survives a restart of the tree. Past its end a script repeats its last
        // letter, so "RS" gives R, S, S. A script needs at least one letter, as the index is taken
        // from its size minus one.
        Note(name);
        return script[std::min(sCurrent->mCalls[std::string(name)]++, script.size() - 1)];
    }

    static TreeStatus Do(std::string_view name, std::string_view script)
    {
        return static_cast<TreeStatus>(std::string_view("ISFR").find(Next(name, script)));
    }

    static bool Ask(std::string_view name, std::string_view script) { return Next(name, script) == 'T'; }
    static void Show(int number) { Note(std::to_string(number)); }
    static void ShowX(FPVector point) { Show(point.X.AsInt()); }
    static void Fill(std::vector<int>& list) { list = {7, 8}; }
    static void Empty(std::vector<int>& list) { list.clear(); }
    // Lets a tree ask from inside a tick or an effector for the root to take over, the way an
    // event tree gives control back.
    static void Return() { sCurrent->mAgent.SetCurrentTree("root"); }
    // Fires from within a leaf, while the agent is in the middle of its own tick.
    static void Fire(std::string_view event) { sCurrent->mAgent.FireEvent({event}); }

    static TreeVocabulary Words()
    {
        TreeVocabulary words;
        words.Add("Note", &Note);
        words.Add("Do", &Do);
        words.Add("Ask", &Ask);
        words.Add("Show", &Show);
        words.Add("ShowX", &ShowX);
        words.Add("Fill", &Fill);
        words.Add("Empty", &Empty);
        words.Add("Return", &Return);
        words.Add("Fire", &Fire);
        return words;
    }

    static inline Rehearsal* sCurrent = nullptr;

    // The vocabulary must be declared before the library, which is parsed from it, and the library
    // before the agent, which is built on it.
    TreeVocabulary mWords = Words();
    TreeLibrary mLibrary;
    TreeAgent mAgent;
    std::map<std::string, size_t> mCalls;
    std::string mJournal;
};

// Cases that a title explains less well: in the loop with "SRF", the passes end with S, F and F,
// while the R in between just prolongs the second pass, which makes four ticks for three passes.
// In the list that shrinks, the second pass finds no element and shows nothing, yet it counts and
// the loop succeeds. "wait 3 frames" takes three ticks, as its first frame counts. A failed
// precondition under "invert" gives F, not the inverted S, and runs no effector.
TEST(TreeAgent, TicksEachKindOfNodeByItsRule)
{
    const struct
    {
        const char* rule;
        int ticks;
        // The words of the leaves in the order of their calls, with a status letter closing each
        // tick. An abort therefore shows up as the word of its exit effector.
        const char* journal;
        const char* tree;
    } cases[] = {
        {"a sequence resumes its running child, and starts again when it has finished", 3, "a b R b c F a b c F", R"(
sequence
  do Do("a", "S")
  do Do("b", "RS")
  do Do("c", "F"))"},
        {"a selector does not return to an earlier child", 2, "a b R b c S", R"(
selector
  do Do("a", "FS")
  do Do("b", "RF")
  do Do("c", "S"))"},
        {"an if keeps its choice until that ends", 4, "c R c a R a S c b F", R"(
if
  do Do("c", "RSF")
  then do Do("a", "RS")
  else do Do("b", "F"))"},
        {"an if without an else succeeds", 1, "S", R"(
if n > 0
  then do Do("a", "F"))"},
        {"a parallel asks its guard at every tick, and aborts the walk", 2, "c a R c a aborted F", R"(
parallel
  check Ask("c", "TF")
  do Do("a", "R")
    on success Note("arrived")
    on exit Note("aborted"))"},
        {"a guard that fails beats a walk that arrives", 1, "a c F", R"(
parallel
  do Do("a", "S")
  check Ask("c", "F"))"},
        {"always success leaves its child running in the background", 3, "c a b R a b R a b aborted F", R"(
parallel
  always success
    do Do("a", "R")
      requires Ask("c", "TF")
      on exit Note("aborted")
  do Do("b", "RRF"))"},
        {"a priority aborts its case for an earlier one, and passes a failure on", 2, "c b R c aborted a b R", R"(
priority
  case Ask("c", "FT")
    do Do("a", "F")
  case true
    do Do("b", "R")
      on exit Note("aborted"))"},
        {"a loop makes one pass a tick, whatever its result", 4, "a R a R a R a S", R"(
repeat 3 times
  do Do("a", "SRF"))"},
        {"a try stops at a success, and succeeds without one", 5, "a R a S a R a R a S", R"(
try 3 times
  do Do("a", "FSF"))"},
        {"a loop of no passes fails without effectors", 1, "F", R"(
repeat n times
  on exit Note("exit")
  succeed)"},
        {"a loop over a list takes an element for each pass, not for each tick", 3, "7 a R 7 a R 8 a S", R"(
sequence
  do Fill(list)
  repeat for n in list
    parallel
      do Show(n)
      do Do("a", "RSF"))"},
        {"a try over a list stops at a success, and starts again at the first element", 3, "7 R 8 S 7 R", R"(
sequence
  do Fill(list)
  try for n in list
    sequence
      do Show(n)
      check n == 8)"},
        {"a loop over an empty list fails", 1, "F", R"(
repeat for n in list
  do Show(n))"},
        {"a pass beyond the end of a list that has shrunk fails", 2, "7 R S", R"(
sequence
  do Fill(list)
  repeat for n in list
    sequence
      do Show(n)
      do Empty(list))"},
        {"a wait counts the frame in which it starts", 4, "a R R S a R", R"(
sequence
  wait 0 frames
  wait 1 frames
  do Note("a")
  wait 3 frames)"},
        {"a negative wait fails", 1, "F", "wait -1 frames"},
        {"all preconditions are asked, and only on entry", 3, "c d F c d a R a exit F", R"(
invert
  requires Ask("c", "FT")
  requires Ask("d", "T")
  on success Note("success")
  on exit Note("exit")
  do Do("a", "RS"))"},
        {"an index outside a list reads as 0", 1, "8 0 0 S", R"(
sequence
  do Fill(list)
  set n = 1
  do Show(list[n])
  do Show(list[2])
  do Show(list[-1]))"},
        {"comparisons at their edges", 1, "S", R"(
all of
  check n <= 0
  check n >= 0
  check n != 1
  invert
    any of
      check n < 0
      check n > 0
      check n == 1
      check !true)"},
    };
    // A new agent for each case resets the scripts, the fields and the frame counter, so the cases
    // do not depend on their order.
    for (const auto& it : cases)
        EXPECT_EQ(Rehearsal(it.tree).Ticks(it.ticks), it.journal) << it.rule;
}

TEST(TreeAgent, RunsASubtreeFromItsStartButKeepsItsLocals)
{
    Rehearsal agent({{"root", R"(
sequence
  run sub(1)
  run sub(2))"},
                     {"sub", R"(
local int last
handler call(int param0)
  sequence
    do Show(last)
    set last = param0
    always success
      do Do("a", "R")
        requires Ask("entered", "T"))"}});

    // The local outlives a run: the first tick shows 0 and then the 1 stored by the first call,
    // and the second tick starts with the 2 stored by the second call. "entered" appears in each
    // run although "a" was still running in the background, so the subtree was started anew and
    // not resumed.
    EXPECT_EQ(agent.Ticks(2), "0 entered a 1 entered a S 2 entered a 1 entered a S");
}

// The root waits for "alarm" while it runs, and "work" inside it waits for "order". As rescue runs
// "work" too, it can be left by "order" but not by "alarm". Both event trees ask for the root in
// an exit effector, so they do so when they finish and also when they are aborted.
const std::vector<TreeText> RootWithEvents = {{"root", R"(
sequence
  on alarm -> rescue
  on exit Note("left root")
  do Note("start")
  run work)"},
                                              {"work", R"(
do Do("work", "R")
  on order -> obey
  on exit Note("left work"))"},
                                              {"rescue", R"(
handler alarm(int param0, FPVector param1)
  sequence
    on exit Return()
    on exit Note("left rescue")
    do Show(param0)
    do ShowX(param1)
    run work)"},
                                              {"obey", R"(
handler order()
  do Do("obey", "RS")
    on exit Return())"}};

TEST(TreeAgent, TakesOnlyTheEventsThatARunningNodeWaitsFor)
{
    Rehearsal agent(RootWithEvents);
    EXPECT_FALSE(agent->FireEvent({"alarm"})) << "the root has not been entered";
    EXPECT_FALSE(agent->SetCurrentTree("no such tree"));
    agent.Ticks(1);
    EXPECT_FALSE(agent->FireEvent({"unknown"}));

    // Making the running tree current changes nothing.
    agent->SetCurrentTree("root");
    // A restart would have written "start" and the exit words first.
    EXPECT_EQ(agent.Ticks(1), "work R");

    EXPECT_TRUE(agent->FireEvent({"alarm", {5, FPVector(6, 0, 0)}}));
    // The abort goes from the inside out, "work" before the root. The new tree has already run its
    // first leaves when FireEvent returns, without waiting for the next tick.
    EXPECT_EQ(agent.Journal(), "left work left root 5 6 work");
    EXPECT_FALSE(agent->FireEvent({"alarm"})) << "only the root waits for it";
}

TEST(TreeAgent, GoesFromOneEventTreeToAnotherAndBackToTheRoot)
{
    Rehearsal agent(RootWithEvents);
    agent.Ticks(1);
    agent->FireEvent({"alarm", {5}});
    // Throws away what the alarm wrote, so that the check below sees the second change alone.
    agent.Journal();

    // The aborted tree's effector asks for the root, but the event wins.
    EXPECT_TRUE(agent->FireEvent({"order"}));
    EXPECT_EQ(agent.Journal(), "left work left rescue obey");
    EXPECT_EQ(agent->CurrentTree(), "obey");

    // In this tick "obey" succeeds and its effector asks for the root, which starts with the tick
    // after it.
    agent.Ticks(1);
    EXPECT_EQ(agent.Ticks(1), "start work R");

    agent->FireEvent({"alarm"});
    // The 5 is left from the first alarm. The point was passed in neither, so its X shows the
    // initial 0.
    EXPECT_EQ(agent.Journal(), "left work left root 5 0 work") << "a missing argument keeps its value";
}

TEST(TreeAgent, DropsTheRestOfATickInWhichALeafFiresAnEvent)
{
    Rehearsal agent({{"root", R"(
parallel
  on alarm -> rescue
  sequence
    if Ask("first", "TF")
      then do Fire("alarm")
    do Do("a", "R")
  do Do("b", "R"))"},
                     {"rescue", R"(
do Note("rescue")
  on exit Return())"}});

    // Neither "a" nor "b" runs in the first tick, because the event has aborted the tree around
    // them. Rescue finishes at once and asks for the root, yet the tick reports R, and the root
    // starts again in the second tick.
    EXPECT_EQ(agent.Ticks(2), "first rescue R first a b R");
}

TEST(TreeLibrary, NamesTheLineOfASlip)
{
    // Each pair holds a tree and a part of the expected message. Lines count from 1 and include
    // comments and blank lines, hence "root:3" for the unknown operation. A level is indented by
    // two spaces, so three and four are both wrong. The last tree clashes with the field n that
    // Rehearsal declares.
    const std::pair<const char*, const char*> cases[] = {
        {"", "root: no root"},
        {"sequence\n  sucede", "root:2: unknown node 'sucede'"},
        {"sequence\n   succeed", "root:2: wrong indentation"},
        {"sequence\n    succeed", "root:2: wrong indentation"},
        {"succeed\n  succeed", "root:1: wrong number of children"},
        {"# a comment\n\ndo Nothing()", "root:3: unknown operation 'Nothing'"},
        {"do Show(m)", "unknown name 'm'"},
        {"do Show(list)", "expected int, found list<int>"},
        {"check n", "expected bool, found int"},
        {"do Show()", "too few arguments"},
        {"do Show(1, 2)", "too many arguments"},
        {"do Show(1", "expected ')'"},
        {"wait 1 frames more", "unexpected 'more'"},
        {"run other", "unknown tree 'other'"},
        {"if true\n  succeed", "expected 'then'"},
        {"priority\n  succeed", "root:2: cases"},
        {"repeat for list in list\n  succeed", "only an int"},
        {"repeat for n in n\n  succeed", "expected list<int>, found int"},
        {"local int n\nsucceed", "'n' is declared twice"},
    };
    for (const auto& it : cases)
    {
        const auto parse = [&] { Rehearsal agent(it.first); };
        EXPECT_THAT(parse, testing::ThrowsMessage<std::invalid_argument>(testing::HasSubstr(it.second))) << it.first;
    }
}

} // namespace
} // namespace brigade

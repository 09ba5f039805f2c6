/*
 * Checks the rules that battle objects share: view events and their traces, holding and releasing,
 * teams, exchanges, directions, pooling and timers. Crates and tokens from EntityTesting.h are
 * mostly used, since they add few rules of their own, and the order of traces shows the order of
 * the work inside a call. The fixture gives each test a kitchen with view events on, and fails a
 * test that has logged an error.
 */
#include "EntityTesting.h"
#include "battle/engine/BattleDef.h"
#include "battle/entities/EntityUtil.h"
#include "battle/entities/ObjectHandle.h"
#include "events/EventToView.h"

namespace brigade
{
namespace
{

class BattleObjects : public testing::Test
{
protected:
    void TearDown() override { EXPECT_EQ(kitchen.Errors(), ""); }

    Kitchen kitchen{R"(T T K S t
                       X . A . T
                       T T T T T)",
                    {.viewEvents = true}};
};

TEST_F(BattleObjects, AnEventIsTracedByItsArgumentTypesWhetherOrNotItIsRaised)
{
    using enum TraceId;
    // Dispatches the same event with events off and then on, and compares the kind and the
    // arguments of its trace. Off comes first, so that events are on again after the loop.
    const auto expect = [](TraceId id, const std::vector<int64_t>& traced, const auto&... arguments)
    {
        const auto dispatch = [&] { AbstractEventable::DispatchEvent(60999, arguments...); };
        for (const bool enabled : {false, true})
        {
            BattleDef::EventEnable = enabled;
            const HeardNumbers heard(60999);
            EXPECT_THAT(TracedBy(dispatch), ElementsAre(id));
            EXPECT_EQ(heard.Count(), enabled ? 1U : 0U);
        }
        EXPECT_EQ(ArgumentsTracedBy(dispatch), traced) << id;
    };

    const std::vector<int> list{1, 2};
    expect(EventPlain, {60999});
    expect(EventIntBool, {60999, -7, 1}, -7, true);
    expect(EventIntVector, {60999, 7, 4, 5, 6}, 7, FPVector(Raw(4), Raw(5), Raw(6)));
    expect(EventIntTeamId, {60999, 7, 2}, 7, Team::TeamB, uint64_t{99});
    // Text and floats decide the kind of trace but leave no number in it: only 7 and 3 are kept.
    // The same goes for the 99 above and for the list and the objects below.
    expect(EventIntTextIntFloat, {60999, 7, 3}, 7, std::string_view("text"), 3, 1.5F);
    expect(EventIntListContainer, {60999, 7, 10}, 7, std::span<const int>(list), ContainerType::Table);
    expect(EventTeamObjectIntObject, {60999, 1, 3}, Team::TeamA, &kitchen.At("T"), 3, &kitchen.Chef());
}

TEST_F(BattleObjects, HasOneListenerForAKeyUntilItIsCleared)
{
    using enum TraceId;
    struct Ear
    {
        void Hear() { ++count; }
        int count = 0;
    } first, second;

    AbstractEventable source;
    source.AddEventListener(60999, Listen<&Ear::Hear>(&first));
    // The key is already taken for this source, so the first listener stays and this one is not
    // added.
    source.AddEventListener(60999, Listen<&Ear::Hear>(&second));
    EventManager.DispatchEvent(60999);
    EXPECT_THAT(TracedBy([&] { source.Clear(); }), ElementsAre(EventableClear));
    EventManager.DispatchEvent(60999);
    EXPECT_EQ(first.count, 1);
    EXPECT_EQ(second.count, 0);
}

TEST_F(BattleObjects, PutTakeAndReleaseAreTracedInTheirOrder)
{
    using enum TraceId;
    Crate& crate = Crate::New();
    CustomMoveable* token = nullptr;
    EXPECT_THAT(TracedBy([&] { token = CustomFactory::Get(5, Team::TeamA); }),
                ElementsAre(CustomMoveableReset, MoveableReset, EventIntTeamInt));
    const int outer = crate.GetGuid();
    const int inner = token->GetGuid();
    EXPECT_EQ(inner, outer + 1);

    EXPECT_THAT(TracedBy([&] { token->PutTo(&crate, 7); }),
                ElementsAre(CustomMoveablePutTo, ContainerPutContent, EventIntIntIntBool, MoveableChangeParent,
                            MoveableChangeWorking, EventIntBool));
    // 60024 reports the working flag, 60042 a take and 60041 a put, the latter two with holder,
    // content and handler. A take reports the flag before itself, a put after itself.
    EXPECT_THAT(ArgumentsTracedBy([&] { crate.TakeContent(token, 7); }),
                ElementsAre(7, 0, 60024, inner, 0, 60042, outer, inner, 7));
    EXPECT_THAT(ArgumentsTracedBy([&] { crate.PutContent(token, 7, false); }),
                ElementsAre(7, 0, 60041, outer, inner, 7, 0, 0, 60024, inner, 0));

    // The content goes first. Each is cleared twice: by its release, and by its pool.
    EXPECT_THAT(TracedBy([&] { crate.Release(); }),
                ElementsAre(ContainerRelease, ContainerClearContent, CustomMoveableRelease, MoveableRelease,
                            ContainerTakeContent, MoveableUnlinkParent, MoveableChangeWorking, EventIntBool,
                            EventIntIntInt, EventInt, CustomMoveableClear, MoveableClear, EventableClear,
                            CustomMoveableClear, MoveableClear, EventableClear, //
                            MoveableRelease, EventInt, ContainerClear, MoveableClear, EventableClear, ContainerClear,
                            MoveableClear, EventableClear));
}

// A flag set on a holder reaches its contents, and also what is put in later, as top shows. A
// state climbs instead: the holders report it first, beginning with the outermost, and setting the
// same state again returns false and reports nothing.
TEST_F(BattleObjects, TheWorkingFlagGoesDownTheHoldersAndTheStateUp)
{
    Crate& outer = Crate::New();
    Crate& inner = outer.Hold(Crate::New());
    CustomMoveable& bottom = inner.Hold(NewToken());
    outer.ChangeWorking(true);
    CustomMoveable& top = inner.Hold(NewToken());
    EXPECT_TRUE(bottom.Working() && top.Working());

    const HeardNumbers states(EventToView::EVT_ENTITY_STATE);
    EXPECT_TRUE(bottom.ChangeWorkingState(KitchenUtensilState::Working));
    EXPECT_FALSE(bottom.ChangeWorkingState(KitchenUtensilState::Working));
    EXPECT_EQ(states.All(), (Calls{{outer.GetGuid(), 2}, {inner.GetGuid(), 2}, {bottom.GetGuid(), 2}}));

    // Any take makes the holders idle, whatever stays in them.
    inner.TakeContent(&top, 0);
    EXPECT_FALSE(top.Working() || outer.CheckWorking());
    EXPECT_TRUE(bottom.CheckWorking());
}

TEST_F(BattleObjects, AHandlerIsRecordedUpToTheFirstHolderThatNamesIt)
{
    Crate& outer = Crate::New();
    Crate& inner = outer.Hold(Crate::New());
    CustomMoveable& top = NewToken();
    inner.PutContent(&top, 7, true);
    EXPECT_EQ(outer.LastHandler(), 7);

    outer.SetLastHandler(8);
    CustomMoveable& bottom = NewToken();
    // The handler is passed up until a holder already has that number. Inner still has 7 from the
    // first put, so the way ends there and outer keeps its 8.
    inner.PutContent(&bottom, 7, false);
    EXPECT_EQ(outer.LastHandler(), 8);
    // With false the content goes beneath the others. GetInsideContent follows the topmost content
    // down, here from outer through inner to top.
    EXPECT_THAT(inner.GetContents(), ElementsAre(&bottom, &top));
    EXPECT_EQ(outer.GetInsideContent(), &top);
    EXPECT_EQ(top.GetRoot(), &outer);
    EXPECT_THAT(EventsTracedBy([&] { inner.Rebuild2(); }), ElementsAre(60024, 60023, 60041, 60041));

    inner.ClearContent();
    EXPECT_EQ(outer.GetInsideContent(), &inner);
    EXPECT_EQ(inner.GetInsideContent(), nullptr);
}

TEST_F(BattleObjects, TeamsMatterWhereEitherSideSaysSoAndAlongAllHolders)
{
    using enum InteractiveAuthority;
    const struct
    {
        InteractiveAuthority own, other;
        Team otherTeam;
        bool allowed;
    } cases[] = {{All, All, Team::TeamB, true},       {SameTeam, All, Team::TeamB, false},
                 {All, SameTeam, Team::TeamB, false}, {SameTeam, SameTeam, Team::NoTeam, true},
                 {Not, All, Team::TeamA, false},      {SameTeam, SameTeam, Team::TeamA, true},
                 {All, Not, Team::TeamA, false}};
    // SameTeam on one side is enough to refuse the other team, NoTeam still matches, and Not
    // refuses even the own team.
    for (const auto& [own, other, otherTeam, allowed] : cases)
    {
        CustomMoveable& first = NewToken(Team::TeamA);
        CustomMoveable& second = NewToken(otherTeam);
        first.SetInteractiveAuthority(own);
        second.SetInteractiveAuthority(other);
        EXPECT_EQ(first.CheckSameTeam(&second, 0), allowed) << int(own) << int(other) << int(otherTeam);
    }

    // CheckSameTeam looks up through the holders, so a token of no team refuses TeamB while it
    // lies in a crate of TeamA. CheckInsideSameTeam looks down instead: the token passes, but the
    // neutral crate below is refused for the crate of TeamA that it holds.
    CustomMoveable& held = Crate::New(Team::TeamA).Hold(NewToken());
    CustomMoveable& stranger = NewToken(Team::TeamB);
    EXPECT_FALSE(held.CheckSameTeam(&stranger, 0));
    EXPECT_TRUE(held.CheckInsideSameTeam(&stranger, 0));

    Crate& neutral = Crate::New();
    neutral.Hold(Crate::New(Team::TeamA));
    EXPECT_TRUE(neutral.CheckSameTeam(&stranger, 0));
    EXPECT_FALSE(neutral.CheckInsideSameTeam(&stranger, 0));
}

TEST_F(BattleObjects, AnExchangeTakesBothBeforeItPutsEitherAndOnlyAsksUnlessValid)
{
    Crate& left = Crate::New();
    Crate& right = Crate::New();
    Crate& first = left.Hold(Crate::New());
    Crate& second = right.Hold(Crate::New());

    // Holders that lie nowhere pass the exchange on to what they hold.
    EXPECT_THAT(TracedBy([&] { EXPECT_TRUE(left.TryExchange(&right, 0, false)); }), IsEmpty());
    // Both takes come before both puts, so neither holder has two contents at any time. Working
    // events are left out because they fall in between.
    std::vector<int64_t> events = EventsTracedBy([&] { left.TryExchange(&right, 0, true); });
    std::erase(events, EventToView::EVT_ENTITY_WORKING);
    EXPECT_THAT(events, ElementsAre(60042, 60042, 60041, 60041));
    EXPECT_EQ(first.Parent(), &right);
    EXPECT_EQ(second.Parent(), &left);
    // The new crate is empty, and with nothing to give back there is no exchange.
    EXPECT_FALSE(left.TryExchange(&Crate::New(), 0, true));
}

TEST_F(BattleObjects, ACustomObjectIsCarriedPutDownAndSwappedButNeverMixed)
{
    Player& chef = kitchen.Chef();
    CustomMoveable& first = NewToken();
    CustomMoveable& second = NewToken();
    // With false this only asks, so first still has no parent after it and after the refusal by S.
    EXPECT_TRUE(first.TryPutTo(&kitchen.At("K"), 0, false));
    EXPECT_FALSE(first.TryPutTo(&kitchen.At("S"), 0, true));
    EXPECT_EQ(first.Parent(), nullptr);

    first.PutTo(&kitchen.At("T5"), 0);
    // T3 is still empty, so this use gives the chef nothing to hold.
    kitchen.Use("T3");
    second.PutTo(&kitchen.At("T3"), 0);
    EXPECT_TRUE(chef.TryMix(&kitchen.At("T5"), 0, true, false));
    EXPECT_EQ(EntityUtil::GetOwnPlayer(first.Parent()), &chef);
    EXPECT_EQ(EntityUtil::GetOwnPlayer(second.Parent()), nullptr);

    kitchen.Use("T3");
    EXPECT_EQ(first.Parent(), &kitchen.At("T3"));
    EXPECT_EQ(second.Parent(), &chef);
}

// A difference that reaches half a circle is turned back by a full one: 10 - 350 = -340 becomes
// 20. Exactly 180 counts as reached, so it becomes -180, and -180 becomes 180.
TEST_F(BattleObjects, TheShorterTurnWrapsAtHalfACircle)
{
    for (const auto& [from, to, turn] :
         {std::array{350, 10, 20}, {10, 350, -20}, {0, 180, -180}, {180, 0, 180}, {90, 90, 0}})
        EXPECT_EQ(AbstractMoveable::GetRotationDegree(from, to), FP(turn)) << from << " to " << to;
}

TEST_F(BattleObjects, AFixedObjectKeepsTheDirectionThatTheStepFirstReadButNotAnOnlookers)
{
    Station& table = kitchen.At("T");
    // This reading is made outside a step and is not kept, so the timer still finds the angle of
    // 90, with X near 1. The timer's reading is kept, even against the angle of 180, until the
    // table is allowed to move.
    table.Direction();
    table.SetAngle(90);
    FPVector first;
    table.AddTimer(1, [&] { first = table.Direction(); });
    kitchen.Run();
    EXPECT_GT(first.X, FP::Ratio(9, 10));

    table.SetAngle(180);
    EXPECT_EQ(table.Direction(), first);
    table.SetEnableMoved(true);
    EXPECT_LT(table.Direction().Z, FP::Ratio(-9, 10));
}

TEST_F(BattleObjects, WhatIsCarriedAlongIsSwitchedAndWarnedOnce)
{
    CustomMoveable& raft = NewToken();
    CustomMoveable& cargo = NewToken();
    raft.AddMoveChild(&cargo);
    // Adding the same child again changes nothing, so the calls below reach cargo once.
    raft.AddMoveChild(&cargo);
    EXPECT_THAT(ArgumentsTracedBy([&] { raft.OnMoveWaring(MoveSystemStepType{1}, 500); }),
                ElementsAre(60028, raft.GetGuid(), 1, 500, 60028, cargo.GetGuid(), 1, 500));
    EXPECT_THAT(ArgumentsTracedBy([&] { raft.ChangeActive(false, true); }),
                ElementsAre(60027, raft.GetGuid(), 0, 1, 60027, cargo.GetGuid(), 0, 1));

    // The raft is already inactive, so switching it off again is no change and is not passed on,
    // although cargo is active.
    cargo.ChangeActive(true, true);
    EXPECT_THAT(TracedBy([&] { raft.ChangeActive(false, true); }), IsEmpty());
}

TEST_F(BattleObjects, ARecycledObjectStartsLikeANewOneButNotInTheSameStep)
{
    Crate& crate = Crate::New(Team::TeamA);
    const ObjectHandle<Crate> handle(&crate);
    std::string callbacks;
    crate.AddReleaseCallback([&](AbstractMoveable*) { callbacks += "a"; });
    crate.AddReleaseCallback([&](AbstractMoveable*) { callbacks += "b"; });
    crate.SetInteractiveAuthority(InteractiveAuthority::Not);
    crate.ChangeActive(false, false);
    EXPECT_EQ(handle.Get(), &crate);

    crate.Release();
    crate.SetLastHandler(7);
    // An object is not handed out again in the step of its release, so a pointer kept during that
    // step does not suddenly show a new object.
    EXPECT_NE(&Crate::New(), &crate);
    kitchen.Run();

    ASSERT_EQ(&Crate::New(), &crate);
    // The address is in use again, but the handle stays empty because it belongs to the object's
    // former life.
    EXPECT_FALSE(handle);
    EXPECT_TRUE(crate.ActiveSelf());
    EXPECT_EQ(crate.GetInteractiveAuthority(), InteractiveAuthority::SameTeam);
    EXPECT_EQ(crate.LastHandler(), 0);
    // Reuse has dropped the old callbacks, so this second release adds nothing to the text.
    crate.Release();
    EXPECT_EQ(callbacks, "ab");
}

TEST_F(BattleObjects, TimersFireYoungestFirstAndOneAddedMeanwhileWaits)
{
    CustomMoveable& token = NewToken();
    std::string fired;
    token.AddTimer(10, [&] { fired += "a"; });
    token.AddTimer(1, 10,
                   [&](FixTimer&)
                   {
                       fired += "b";
                       // Key 1 stays taken while its timer fires, so a second timer under it is
                       // refused with null.
                       EXPECT_EQ(token.AddTimer(1, 10, nullptr), nullptr);
                       token.AddTimer(10, [&] { fired += "c"; });
                   });
    token.AddTimer(2, 10, [&](FixTimer&) { fired += "cancelled"; })->Cancel();
    token.AddTimer(3, 0, [&](FixTimer&) { fired += "never"; });
    token.AddTimer(0, [&] { fired += "0"; });

    // From the last added to the first: the timer of 0 without a key fires, 3 only counts because
    // a keyed timer of 0 does not fire, 2 is cancelled, then come b and a. The timer c was added
    // during this update and starts with the next.
    token.Update(10);
    EXPECT_EQ(fired, "0ba");
    token.Update(10);
    EXPECT_EQ(fired, "0bac");
    EXPECT_FALSE(token.GetTimer(1) || token.GetTimer(2));
    EXPECT_EQ(token.GetTimer(3)->ElapsedDuration(), FP(20));
}

TEST_F(BattleObjects, ATimerMayRemoveTimersOrReleaseItsObject)
{
    CustomMoveable& token = NewToken();
    std::string fired;
    token.AddTimer(10, [&] { fired += "after the release"; });
    token.AddTimer(10,
                   [&]
                   {
                       // The release ends the token's timers, so the older one is not fired any
                       // more. The running action itself has to stay alive until it returns, as
                       // its next line still uses what it captured.
                       token.Release();
                       fired += "b";
                   });
    token.AddTimer(1, 10, [&](FixTimer&) { fired += "removed"; });
    token.AddTimer(2, 10,
                   [&](FixTimer&)
                   {
                       // Timer 1 would be next and is taken out before its turn, while timer 2
                       // removes itself during its own action.
                       token.RemoveTimer(1);
                       token.RemoveTimer(2);
                       fired += "a";
                   });
    kitchen.Run(2);
    EXPECT_EQ(fired, "ab");
    EXPECT_FALSE(token.IsAlive());
}

} // namespace
} // namespace brigade

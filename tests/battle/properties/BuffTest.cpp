/*
 * Checks how a property set keeps its buffs: how they stack, run out, end and may change the set
 * from inside their own callbacks. The fixture takes one set from the factory, and its helpers add
 * buffs that write into a shared journal, so a test compares the exact order of calls as one
 * string. Reading the journal also empties it, so an expectation covers what happened since the
 * last reading. Numbers in the journal are the buffs' uuids, given out from 1 in the order of
 * adding.
 */
#include "battle/properties/PlayerData.h"
#include "battle/properties/PropertyDataFactory.h"
#include "support/battle/Kitchen.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

/// Stands in for a script's buff, and writes what it is told into a journal.
struct NotingBuff : IState
{
    int _id() const override { return 0; }
    int _uuid() const override { return uuid; }
    std::string_view _state_id() const override { return key; }
    Superposition _superposition() const override { return rule; }
    int _buff_level() const override { return 2; }
    int _priority() const override { return priority; }
    int _status() const override { return 1; }
    bool HasEffectType(EffectType type) const override { return type == effect; }
    bool _forever() const override { return forever; }
    // Differs from the initial fullTime of 1000 so that a test can tell which of the two an
    // extension adds.
    FP _default_full_time() const override { return 300; }
    FP _full_time() const override { return fullTime; }
    void SetFullTime(FP time) override { fullTime = time; }
    FP _exist_time() const override { return existTime; }
    void SetExistTime(FP time) override { existTime = time; }
    void SetLeftTime(FP time) override { leftTime = time; }
    void enter_state() override { Note("enter"); }
    void level_up(int level) override { Note("level" + std::to_string(level) + "of"); }
    void anim_action() override { Note("anim"); }

    void update_state(FP) override
    {
        ++updates;
        onUpdate();
    }

    void end_state() override
    {
        Note("end");
        onEnd();
    }

    void Note(const std::string& what) const { *journal += what + std::to_string(uuid) + " "; }

    std::string* journal = nullptr;
    int uuid = 0;
    std::string key;
    Superposition rule = Superposition::Add;
    int priority = 0;
    EffectType effect = EffectType::CookFaster;
    bool forever = false;
    FP fullTime = 1000, existTime, leftTime;
    int updates = 0;
    std::function<void()> onUpdate = [] {}, onEnd = [] {};
};

class Buffs : public testing::Test
{
protected:
    // Two tests put the set back themselves and leave data null, so Put is also called with null
    // here.
    void TearDown() override { PropertyDataFactory::Put(data); }

    std::shared_ptr<NotingBuff> Add(const std::string& key, Superposition rule = Superposition::Add,
                                    PropertyData* target = nullptr)
    {
        const auto buff = std::make_shared<NotingBuff>();
        buff->journal = &journal;
        buff->uuid = ++lastUuid;
        buff->key = key;
        buff->rule = rule;
        (target ? target : data)->AddState(buff);
        return buff;
    }

    void Step(int count = 1)
    {
        // The pointer is read afresh for each step. A buff that releases the set and nulls data
        // must do so in the last step, or the next one calls through null.
        for (int i = 0; i < count; ++i)
            data->UpdateState(50);
    }

    std::string Journal() { return std::exchange(journal, {}); }

    std::string journal;
    int lastUuid = 0;
    PropertyData* data = PropertyDataFactory::Get(PropGroup::NoGroup, Team::TeamA, nullptr);
};

TEST_F(Buffs, StackByTheirRule)
{
    const auto first = Add("hot", Superposition::Extend);
    Add("hot", Superposition::Add);
    Add("cold", Superposition::LevelUp);
    EXPECT_EQ(Journal(), "enter1 enter2 enter3 ");

    // None of these three enters. Extend adds the default time to the oldest of the key, 1000 +
    // 300 = 1300; LevelUp raises that same buff from level 2 to 3; an unknown rule drops the
    // newcomer silently.
    Add("hot", Superposition::Extend);
    Add("hot", Superposition::LevelUp);
    Add("hot", Superposition{7});
    EXPECT_EQ(Journal(), "level3of1 ");
    EXPECT_EQ(first->fullTime, 1300);

    Add("hot", Superposition::Replace);
    // Replace ends the old ones from the newest to the oldest before the new one enters.
    EXPECT_EQ(Journal(), "end2 end1 enter7 ");
    // An ended buff stays in the list until the next step and can still be found there. That step
    // removes it without updating it.
    EXPECT_EQ(data->FindStateInst("hot"), first.get());
    Step();
    EXPECT_EQ(data->FindAllStateInst("hot").size(), 1u);
    EXPECT_EQ(first->updates, 0);
}

TEST_F(Buffs, EndAStepAfterTheirTimeAndTakeTheirKindAlong)
{
    const auto older = Add("hot");
    Add("cold")->forever = true;
    Step(20);
    Add("hot");
    // 20 steps of 50 use up the 1000 exactly, yet the buff is still there: it ends in the step
    // that finds no time left.
    EXPECT_EQ(older->leftTime, 0);
    Journal();

    Step();
    // The younger buff of the same key ends too, although its own time has barely begun.
    EXPECT_EQ(Journal(), "end1 end3 ");
    Step(100);
    EXPECT_EQ(data->States().size(), 1u);
}

TEST_F(Buffs, EndOnceWhoeverEndsThem)
{
    Add("hot");
    Add("hot");
    // Both run out in the same step and each would take the other along, but neither may end
    // twice.
    Step(21);
    EXPECT_EQ(Journal(), "enter1 enter2 end1 end2 ");

    Add("cold")->effect = EffectType::Deceleration;
    // The set is captured by value because the exchange below nulls data before this callback
    // runs. Its call re-enters the removal that is already going on.
    Add("wet")->onEnd = [set = data] { set->RemoveAllState(); };
    Add("dry");
    Journal();
    data->DeleteAllState(EffectType::Deceleration);
    // Buff 3 was ended just before, so deleting it by uuid must not end it again.
    data->DeleteState(3);
    EXPECT_EQ(Journal(), "end3 ");
    PropertyDataFactory::Put(std::exchange(data, nullptr));
    EXPECT_EQ(Journal(), "end4 end5 ");
}

TEST_F(Buffs, MayAddOthersOrReleaseTheirSetWhileTheyRun)
{
    std::shared_ptr<NotingBuff> child;
    Add("parent")->onUpdate = [&]
    {
        if (child)
            PropertyDataFactory::Put(std::exchange(data, nullptr));
        else
            child = Add("child");
    };
    // Step one adds the child, step two releases the set in the middle of its own update. The
    // child gets one update in all and is ended together with its parent.
    Step(2);
    EXPECT_EQ(child->updates, 1);
    EXPECT_EQ(Journal(), "enter1 enter2 end1 end2 ");
}

TEST_F(Buffs, OneThatEndsWithItsSetMayPutTheSetBackAgain)
{
    // The callback puts the set back while the outer Put is still ending its buffs.
    Add("fuse")->onEnd = [&] { PropertyDataFactory::Put(data); };
    PropertyDataFactory::Put(data);
    EXPECT_EQ(Journal(), "enter1 end1 ");

    data = PropertyDataFactory::Get(PropGroup::NoGroup, Team::TeamA, nullptr);
    PropertyData* const next = PropertyDataFactory::Get(PropGroup::NoGroup, Team::TeamA, nullptr);
    // Had the set gone back into the pool twice, both calls could hand out the same object to two
    // owners.
    ASSERT_NE(next, data);
    PropertyDataFactory::Put(next);
}

TEST_F(Buffs, AChefPlaysTheAnimationOfItsForemostOnce)
{
    Kitchen kitchen("T A T");
    for (const int priority : {5, 1, 1})
        Add("buff", Superposition::Add, kitchen.Chef().Data())->priority = priority;
    Journal();
    kitchen.Run(3);
    // The lowest priority number is foremost, and among equals the one added first. Three steps
    // play it once; the next in line plays as soon as it is gone.
    EXPECT_EQ(Journal(), "anim2 ");

    kitchen.Chef().Data()->DeleteState(2);
    kitchen.Run(3);
    EXPECT_EQ(Journal(), "end2 anim3 ");
}

TEST_F(Buffs, ARestrictionRemovedTooOftenIsLoggedAndStaysInDebt)
{
    const CapturedLog log;
    data->RemoveRestrictType(PlayerStateType::Run);
    EXPECT_TRUE(log.Has(LogLevel::Error, "Run: remove"));
    // The surplus removal leaves the count at -1, so the first restriction brings it to 0 and the
    // second is the one that takes effect.
    data->AddRestrictType(PlayerStateType::Run);
    EXPECT_FALSE(data->CheckRestrictState(PlayerStateType::Run));
    data->AddRestrictType(PlayerStateType::Run);
    EXPECT_TRUE(data->CheckRestrictState(PlayerStateType::Run));
}

} // namespace
} // namespace brigade

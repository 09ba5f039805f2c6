/*
 * Checks the computer-run characters of a stage: the plain Npc, the marmot and the ninja cat. The
 * same map record gives a different kind in each stage, so the stage option picks what is tested.
 * Tests give orders straight to the NPC, step the Kitchen, and compare its place, contents and
 * announced states. Timed actions finish on the first step at or after their duration, which is
 * why the step counts are exact.
 */
#include "battle/ai/decisions/AiComponent.h"
#include "battle/entities/MoveableManager.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/ISkill.h"
#include "battle/stages/npcs/NpcMarmot.h"
#include "battle/stages/npcs/NpcNinjaCat.h"
#include "events/EventToView.h"
#include "support/FixedPoint.h"
#include "support/battle/Kitchen.h"
#include "support/battle/StageProbes.h"
#include "support/battle/TracedBy.h"

#include <gmock/gmock.h>

namespace brigade
{
namespace
{

using testing::ElementsAre;

// Finds the NPC with id 1. The cast to a reference throws if it is not of the wanted kind, while
// Kind = Npc accepts derived kinds too.
template <class Kind>
Kind& TheNpc()
{
    return dynamic_cast<Kind&>(*MoveableManager::Instance()->GetNpcByNpcId(1));
}

/// The states that NPCs have announced, each repetition once.
std::vector<NpcState> Changes(const HeardNumbers& announced)
{
    std::vector<NpcState> states;
    for (const std::vector<int64_t>& call : announced.All())
    {
        // Compares with the last kept state alone, so a state that returns later is kept: Idle,
        // Idle, Stop, Idle becomes Idle, Stop, Idle.
        if (states.empty() || states.back() != static_cast<NpcState>(call.at(1)))
            states.push_back(static_cast<NpcState>(call.at(1)));
    }
    return states;
}

TEST(Npc, OfNoKindStandsWhereTheMapPutsItAndFacesSouth)
{
    Kitchen kitchen("A . M T T\nM: Npc");
    kitchen.Run(Seconds(1));

    Npc& npc = TheNpc<Npc>();
    // The cast in TheNpc would also let a derived kind through, so the exact type is checked here.
    EXPECT_EQ(typeid(npc), typeid(Npc));
    EXPECT_LT(FPVector::Distance(npc.Position(), {2, 0, 0}), FP::EN2);
    EXPECT_NEAR(npc.Angle().AsDouble(), 180, 0.001);
    EXPECT_TRUE(npc.IsHighLightTarget(&kitchen.At("T1")));
    EXPECT_FALSE(npc.IsHighLightTarget(&kitchen.At("T2")));
    EXPECT_FALSE(npc.DealClick(&kitchen.At("T1")));
}

TEST(Npc, StandsStillAgainAfterAChefHasRunIntoIt)
{
    Kitchen kitchen("A . M . . .\nM: Npc");
    const Npc& npc = TheNpc<Npc>();
    kitchen.Stick(0, FPVector::Right);
    ASSERT_TRUE(kitchen.RunUntil([&] { return npc.Position().X > FP::Ratio(21, 10); }, Seconds(1)));
    kitchen.Stick(0, {});
    kitchen.Run(Seconds(1));

    const FPVector place = npc.Position();
    kitchen.Run(Seconds(1));
    EXPECT_LT(FPVector::Distance(npc.Position(), place), FP::EN2);
}

TEST(Npc, EachKindTracesItsEndAsOtherClientsDo)
{
    using enum TraceId;
    // Clear ids run from the derived class to the base. NpcClear is expected twice below, as the
    // release and the pool both clear.
    for (const auto& [stage, clear] : {std::pair{Stages::ScoreRace, std::vector{NpcClear}},
                                       {Stages::Endless, {MarmotClear, NpcClear}},
                                       {Stages::Pve, {NinjaCatClear, NpcClear}}})
    {
        Kitchen kitchen("A . M\nM: Npc", {.stage = stage});
        const auto ended = TracedBy([] { TheNpc<Npc>().Release(); });
        EXPECT_FALSE(std::ranges::search(ended, clear).empty()) << stage;
        EXPECT_EQ(std::ranges::count(ended, NpcClear), 2);
        kitchen.Run();
        EXPECT_TRUE(MoveableManager::Instance()->GetAllContainers(ContainerType::Npc).empty());
    }
}

/// A marmot whose tree is switched off. It takes 400 ms to get down, and 500 ms to put or take.
class Marmot : public testing::Test
{
protected:
    Marmot() { marmot.AIComponent()->Clear(); }

    // Members are built in this order: marmot is looked up in the running kitchen, and announced
    // hears nothing from before that. The constructor body comes last and stops the tree before a
    // test gives orders.
    Kitchen kitchen{R"(. w N . N . .
                       . M . . . . .
                       . . . . . . A
                       w: FoodBasket { elementId: 100 }
                       N: Bonfire
                       M: Npc { bonfires: [2, 7, 1] })",
                    {.stage = Stages::Endless, .viewEvents = true}};
    NpcMarmot& marmot = TheNpc<NpcMarmot>();
    HeardNumbers announced{EventToView::EVT_NPC_CHANGE_STATE};
};

TEST_F(Marmot, KnowsTheBonfiresOfItsRecordInThatOrder)
{
    // The record lists 2, 7, 1. There is no seventh bonfire, so that entry is skipped and the
    // other two keep their order.
    EXPECT_THAT(marmot.TargetBonfires(), ElementsAre(&kitchen.At("N2"), &kitchen.At("N1")));
}

TEST_F(Marmot, GetsDownBeforeItWalksAndStopsAtOnce)
{
    marmot.MoveInDirection(FPVector::Right);
    kitchen.Run(6);
    marmot.MoveInDirection({1, 0, FP::Ratio(9, 100)}); // too like the last to count
    kitchen.Run(6);
    EXPECT_EQ(marmot.Position().X, 1);

    // Twelve steps are 396 ms, just short of the 400 ms for getting down. These ten then cover one
    // cell at 0.1 a step, which would fall short if the second order had restarted the wait.
    kitchen.Run(10);
    EXPECT_NEAR(marmot.Position().X.AsDouble(), 2, 0.001);
    EXPECT_NEAR(marmot.Position().Z.AsDouble(), 1, 0.01);
    EXPECT_NEAR(marmot.Angle().AsDouble(), 90, 0.01);

    // On all fours it turns without a pause.
    marmot.MoveInDirection(FPVector::Left);
    kitchen.Run(3);
    marmot.MoveInDirection({});
    kitchen.Run(3);
    EXPECT_NEAR(marmot.Position().X.AsDouble(), 1.7, 0.001);
    EXPECT_THAT(Changes(announced), ElementsAre(NpcState::Idle, NpcState::Stop, NpcState::Run, NpcState::Stop));
}

TEST_F(Marmot, TakesAndPutsWhenItsAnimationHasPlayed)
{
    EXPECT_FALSE(marmot.DealClick(nullptr));
    ASSERT_TRUE(marmot.DealClick(&kitchen.At("w")));
    // Fifteen steps are 495 ms, so the 500 ms animation is still playing. The sixteenth step, at
    // 528 ms, hands over the firewood.
    kitchen.Run(15);
    EXPECT_FALSE(marmot.HasContent());
    kitchen.Run();
    EXPECT_THAT(Kitchen::ElementsIn(marmot), ElementsAre(Firewood));

    Kitchen::PutFood(kitchen.At("w"), {Tomato});
    EXPECT_FALSE(marmot.DealClick(&kitchen.At("w"))) << "no room";
    EXPECT_FALSE(marmot.DealClick(&kitchen.At("N2"))) << "out of reach";
    ASSERT_TRUE(marmot.DealClick(&kitchen.At("N1")));
    kitchen.Run(16);
    EXPECT_FALSE(marmot.HasContent());
    EXPECT_EQ(marmot.Target(), nullptr);

    using enum NpcState;
    EXPECT_THAT(Changes(announced), ElementsAre(Take, Stop, Idle, Stop, Put, Stop, Idle, Stop));
}

TEST_F(Marmot, LeavesAStationAloneThatIsOutOfReachByThen)
{
    ASSERT_TRUE(marmot.DealClick(&kitchen.At("w")));
    marmot.SetPosition({1, 0, FP::Ratio(4, 10)});
    // Reach is tested again when the animation ends. The marmot is then 1.6 from the basket, so it
    // takes nothing, and its target is not reset as it is after a finished action.
    kitchen.Run(Seconds(1));

    EXPECT_FALSE(marmot.HasContent());
    EXPECT_EQ(marmot.Target(), &kitchen.At("w"));
}

TEST(NinjaCat, ReleasesItsSkillWithoutAskingAndHoldsNothing)
{
    struct Slash : ISkill
    {
        int click_down_action() override { return ++releases; }
        int releases = 0;
    };
    struct Skills : ILuaSkillManager
    {
        std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable*, int skillId) override
        {
            return skillId == 77 ? slash : nullptr;
        }
        std::shared_ptr<Slash> slash = std::make_shared<Slash>();
    } skills;
    // In place before the kitchen is built, so that the NPC's skill 77 comes from this manager,
    // and removed after the kitchen is gone.
    const ScopedPlug<ILuaSkillManager> plug(skills);
    Kitchen kitchen("A . M T\nM: Npc { skill_id: 77 }", {.stage = Stages::Pve, .viewEvents = true});
    const HeardNumbers announced(EventToView::EVT_NPC_CHANGE_STATE);
    NpcNinjaCat& cat = TheNpc<NpcNinjaCat>();

    cat.BeforeSkillAnim();
    EXPECT_TRUE(cat.ReleaseSkill(0));
    cat.SetCutFoodNumber(3); // nobody listens
    cat.OnSkillReleaseEnd();
    kitchen.Run(3);

    EXPECT_EQ(skills.slash->releases, 1);
    EXPECT_THAT(Changes(announced), ElementsAre(NpcState::SkillStart, NpcState::SkillEnd));
    Kitchen::PutFood(kitchen.At("T"), {Tomato});
    EXPECT_FALSE(cat.TryMix(&kitchen.At("T"), cat.GetGuid(), true, false));
}

} // namespace
} // namespace brigade

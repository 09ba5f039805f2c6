/*
 * Runs a robot chef in a small kitchen and checks when it casts its skill and how it behaves under
 * harmful states. A test describes the skill and the robot's skill level as table rows, builds a
 * Kitchen from them, runs it for some steps, and then reads either the flag that a cast sets or
 * the name of the running tree. The skill source is plugged in before the kitchen is built and
 * outlives it, because the skills it hands out write into its flag.
 */
#include "battle/ai/decisions/Condition.h"
#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/IMissile.h"
#include "battle/ports/ISkill.h"
#include "battle/stages/TeamManager.h"

#include <gtest/gtest.h>

namespace brigade::robots
{
namespace
{

/// Gives every chef a skill that can be used once.
class OneShotSkills : public ILuaSkillManager
{
public:
    // Skills made here share one flag by reference, so a cast by one chef puts the skills of the
    // others on cooldown too. The object must therefore outlive the skills it made.
    std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable*, int) override { return std::make_shared<Skill>(used); }

    void AllMissile(std::vector<IMissile*>& missiles) override { missiles.push_back(&missile); }

    struct Missile : IMissile
    {
        std::string_view _missile_id() const override { return id; }

        std::string_view id = "Rope";
    };

    bool used = false;
    Missile missile; ///< always in the air

private:
    struct Skill : ISkill
    {
        explicit Skill(bool& flag) : used(flag) {}
        bool check_release_condition(bool) override { return true; }
        // A property whose name ends in "speed" reads as 5 and any other as 1000, so a tree gets a
        // usable number whatever it asks for.
        std::optional<FP> _read_prop(std::string_view name) override { return name.ends_with("speed") ? 5 : 1000; }
        // The cooldown goes from 0 to 1 with the first cast and is not counted down, which is what
        // makes the skill usable just once.
        FP _left_cd() const override { return used ? 1 : 0; }
        FP _curr_charge_point_count() const override { return 1; }
        int click_down_action() override
        {
            used = true;
            return 0;
        }

        bool& used;
    };

    ScopedPlug<ILuaSkillManager> mPlug{*this};
};

/// Seat 0 is the robot, seat 1 its mate far away, seat 2 an enemy nearby. Nothing can be cooked.
constexpr std::string_view Arena = R"(T T T T T T T T T T
                                      T A . B . . . . . T
                                      T . . . . . . . A T
                                      T T T T T T T T T T)";

// Builds the rows that tie a robot to a skill: its level, the skill's own row with optional extra
// fields, and the hero row 1 that points to that skill. The id in the skill row and the one in the
// hero row must agree, so both come from the same enum value.
TableRowTexts Skilled(TalentSkillType skill, int level, std::string_view fields = "")
{
    TableRowTexts rows = Behaviour(fmt::format("iq_skill: {}", level));
    rows.emplace_back("skill", fmt::format("skill_id_key: {} {}", static_cast<int>(skill), fields));
    rows.emplace_back("hero_prop", fmt::format("Id_key: 1 SkillId: {}", static_cast<int>(skill)));
    return OrdersOf(Salad, 1, rows);
}

TEST(SkillTrees, UseASkillOnlyWhenItsMomentHasCome)
{
    using enum TalentSkillType;
    using Change = void (*)(Kitchen&);
    // The changes capture nothing, so they convert to plain function pointers. That lets a case
    // hold nullptr, and lets the loop recognise the empty change by comparing pointers.
    const Change enemyHasDish = [](Kitchen& it) {
        Kitchen::PutUtensil(it.Chef(2), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    };
    const Change enemyLeads = [](Kitchen&) { TeamManager::Instance()->AddScore(Team::TeamB, 1, 0); };
    const Change mateSuffers = [](Kitchen& it) { Afflict(it.Chef(1), "Slow"); };
    const Change orderWaits = [](Kitchen& it) { it.Run(Seconds(5)); };
    const Change holdsTomato = [](Kitchen& it) { Kitchen::PutFood(it.Chef(), {Tomato}); };
    const Change holdsDish = [](Kitchen& it) {
        Kitchen::PutUtensil(it.Chef(), ContainerType::Plate, {SlicedTomato, SlicedCucumber});
    };
    const Change never = [](Kitchen&) {};

    // A case without a moment fires at once.
    const struct
    {
        TalentSkillType skill;
        int level;
        Change moment;
    } cases[] = {{Sprint, 0, never},         {Sprint, 1, nullptr},
                 {Bubble, 3, never},         {Potatochips, 2, orderWaits},
                 {Potatochips, 5, never},    {StealingPoints, 2, enemyHasDish},
                 {Bat, 1, nullptr},          {Bat, 2, enemyHasDish},
                 {Dancing, 2, enemyHasDish}, {Cowboy, 2, mateSuffers},
                 {Wolf, 1, enemyLeads},      {Icechain, 2, nullptr},
                 {Sandstorm, 1, nullptr},    {GenerateFood, 1, never},
                 {Catpaw, 1, holdsTomato},   {Refused, 1, nullptr},
                 {Overload, 2, never},       {Princess, 2, holdsDish}};

    for (const auto& it : cases)
    {
        SCOPED_TRACE(fmt::format("skill {} at level {}", static_cast<int>(it.skill), it.level));
        OneShotSkills skills;
        Kitchen kitchen(Arena, {.robots = "0"}, Skilled(it.skill, it.level));
        kitchen.Run(Seconds(3));
        if (it.moment)
        {
            // The skill must still be unused here, or a cast that came too early would pass as an
            // answer to the change.
            EXPECT_FALSE(skills.used);
            it.moment(kitchen);
            kitchen.Run(Seconds(1));
        }
        // A null moment differs from the empty change as well, so it expects a cast within the
        // first three seconds. Sprint at level 0 has the empty change and must stay unused after
        // the extra second too.
        EXPECT_EQ(skills.used, it.moment != never);
    }
}

TEST(SkillTrees, ThrowARopeOnlyAtFoodWithinItsLength)
{
    // The rope is five units long. Only the enemy can walk up to the tables.
    for (const auto& [table, thrown] : {std::pair{"T1", false}, {"T2", true}, {"T3", false}})
    {
        OneShotSkills skills;
        Kitchen kitchen(R"(# # # # T T # T
                           # # A # . B . .
                           # # # # # # # #)",
                        {.robots = "0"}, Skilled(TalentSkillType::Rope, 2));
        Kitchen::PutFood(kitchen.At(table), {Tomato});
        kitchen.Run(Seconds(1));
        EXPECT_EQ(skills.used, thrown) << table;
    }
}

TEST(SkillTrees, CastForAsLongAsTheSkillsRowSays)
{
    OneShotSkills skills;
    Kitchen kitchen(
        Arena, {.robots = "0"},
        Skilled(TalentSkillType::Ink, 1,
                "skill_before_release_time: 100 skill_release_total_time: 800 skill_after_release_time: 110"));
    // Stops at the step of the cast, so that the steps below are counted from there. The three
    // times of the row, 100, 800 and 110, add up to the 1010 ms.
    ASSERT_TRUE(kitchen.RunUntil([&] { return skills.used; }));

    // 1010 ms are 31 steps, and two are added.
    kitchen.Run(33);
    EXPECT_EQ(TreeOf(kitchen), "BT_CastSkill");
    kitchen.Run();
    EXPECT_EQ(TreeOf(kitchen), "CommonCharacter");
}

TEST(SkillTrees, InkAndChargeStunARobotByItsLevel)
{
    const struct
    {
        const char* state;
        int level;
        bool stunned;
    } cases[] = {{"Ink", 0, false}, {"Ink", 1, true}, {"ElectricCharge", 2, true}, {"ElectricCharge", 3, false}};
    for (const auto& [state, level, stunned] : cases)
    {
        Kitchen kitchen(Arena, {.robots = "0"}, Skilled(TalentSkillType::Ink, level));
        Afflict(kitchen.Chef(), state);
        kitchen.Run(3);
        // With the state gone, a robot that is still in the influence tree is held there by the
        // tree's own duration. The checks place its end between 90 and 110 steps after this line.
        kitchen.Chef().Data()->RemoveAllState();

        kitchen.Run(90);
        EXPECT_EQ(TreeOf(kitchen) == "BT_OnSkillInfluence", stunned) << state << level;
        kitchen.Run(20);
        EXPECT_EQ(TreeOf(kitchen), "CommonCharacter");
    }
}

TEST(SkillTrees, MindBubblesOnlyWhenARobotBlowsThemAndOneIsFlying)
{
    OneShotSkills skills;
    const std::vector blowers{TalentSkillType::Ink, TalentSkillType::Bubble};
    // The flying missile is still a "Rope" here, so a skill that blows bubbles does not suffice.
    // The last check has the bubble in the air but leaves just Ink in the list.
    EXPECT_FALSE(Condition::CheckNeedDealBubble(blowers));
    skills.missile.id = "Bubble";
    EXPECT_TRUE(Condition::CheckNeedDealBubble(blowers));
    EXPECT_FALSE(Condition::CheckNeedDealBubble(std::span(blowers).first(1)));
}

TEST(SkillTrees, OnlyACleverRobotWarmsUpAtItsMate)
{
    for (const int level : {1, 2})
    {
        Kitchen kitchen(Arena, {.robots = "0"}, Skilled(TalentSkillType::Ink, level));
        kitchen.Chef(2).SetPosition({6, 0, 2});
        Afflict(kitchen.Chef(), "Cold");
        kitchen.Run(3);
        EXPECT_EQ(TreeOf(kitchen), "BT_OnSkillInfluence");

        kitchen.Run(Seconds(4));
        // The two start seven columns apart, so a distance below 2 means that the robot has walked
        // over to its mate.
        EXPECT_EQ(FPVector::Distance(kitchen.Chef().Position(), kitchen.Chef(1).Position()) < 2, level == 2);
    }
}

} // namespace
} // namespace brigade::robots

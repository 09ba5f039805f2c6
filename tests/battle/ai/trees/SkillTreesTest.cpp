#include "battle/ai/decisions/RobotKitchen.h"
#include "battle/ports/ILuaSkillManager.h"
#include "battle/ports/ISkill.h"
#include "battle/ports/IState.h"
#include "battle/properties/PropertyData.h"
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
    std::shared_ptr<ISkill> GenerateSkill(AbstractMoveable*, int) override { return std::make_shared<Skill>(used); }

    bool used = false;

private:
    struct Skill : ISkill
    {
        explicit Skill(bool& flag) : used(flag) {}
        bool check_release_condition(bool) override { return true; }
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

/// A debuff that does nothing but stay.
struct Affliction : IState
{
    explicit Affliction(std::string_view stateId) : id(stateId) {}
    int _id() const override { return 1; }
    int _uuid() const override { return 1; }
    std::string_view _state_id() const override { return id; }
    Superposition _superposition() const override { return Superposition::Replace; }
    int _buff_level() const override { return 1; }
    int _priority() const override { return 0; }
    int _status() const override { return -1; }
    bool HasEffectType(EffectType) const override { return false; }
    bool _forever() const override { return true; }
    FP _default_full_time() const override { return 0; }
    FP _full_time() const override { return 0; }
    void SetFullTime(FP) override {}
    FP _exist_time() const override { return 0; }
    void SetExistTime(FP) override {}
    void SetLeftTime(FP) override {}
    void enter_state() override {}
    void update_state(FP) override {}
    void level_up(int) override {}
    void end_state() override {}
    void anim_action() override {}

    std::string_view id;
};

/// Seat 0 is the robot, seat 1 its mate far away, seat 2 an enemy nearby. Nothing can be cooked.
constexpr std::string_view Arena = R"(T T T T T T T T T T
                                      T A . B . . . . . T
                                      T . . . . . . . A T
                                      T T T T T T T T T T)";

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
    const Change enemyHasDish = [](Kitchen& it)
    { Kitchen::PutUtensil(it.Chef(2), ContainerType::Plate, {SlicedTomato, SlicedCucumber}); };
    const Change enemyLeads = [](Kitchen&) { TeamManager::Instance()->AddScore(Team::TeamB, 1, 0); };
    const Change mateSuffers = [](Kitchen& it) { it.Chef(1).Data()->AddState(std::make_shared<Affliction>("Slow")); };
    const Change orderWaits = [](Kitchen& it) { it.Run(Seconds(5)); };
    const Change never = [](Kitchen&) {};

    // A case without a moment fires at once.
    const struct
    {
        TalentSkillType skill;
        int level;
        Change moment;
    } cases[] = {{Sprint, 0, never},           {Sprint, 1, nullptr},     {Bubble, 3, never},
                 {Potatochips, 2, orderWaits}, {Potatochips, 5, never},  {StealingPoints, 2, enemyHasDish},
                 {Bat, 1, nullptr},            {Bat, 2, enemyHasDish},   {Dancing, 2, enemyHasDish},
                 {Cowboy, 2, mateSuffers},     {Wolf, 1, enemyLeads},    {Icechain, 2, nullptr},
                 {Sandstorm, 1, nullptr},      {GenerateFood, 1, never}};

    for (const auto& it : cases)
    {
        SCOPED_TRACE(fmt::format("skill {} at level {}", static_cast<int>(it.skill), it.level));
        OneShotSkills skills;
        Kitchen kitchen(Arena, {.robots = "0"}, Skilled(it.skill, it.level));
        kitchen.Run(Seconds(3));
        if (it.moment)
        {
            EXPECT_FALSE(skills.used);
            it.moment(kitchen);
            kitchen.Run(Seconds(1));
        }
        EXPECT_EQ(skills.used, it.moment != never);
    }
}

TEST(SkillTrees, CastForAsLongAsTheSkillsRowSays)
{
    OneShotSkills skills;
    Kitchen kitchen(Arena, {.robots = "0"},
                    Skilled(TalentSkillType::Ink, 1,
                            "skill_before_release_time: 100 skill_release_total_time: 800 skill_after_release_time: 110"));
    ASSERT_TRUE(kitchen.RunUntil([&] { return skills.used; }));

    // 1010 ms are 31 steps, and two are added.
    kitchen.Run(33);
    EXPECT_EQ(TreeOf(kitchen), "BT_CastSkill");
    kitchen.Run();
    EXPECT_EQ(TreeOf(kitchen), "CommonCharacter");
}

TEST(SkillTrees, OnlyACleverRobotWarmsUpAtItsMate)
{
    for (const int level : {1, 2})
    {
        Kitchen kitchen(Arena, {.robots = "0"}, Skilled(TalentSkillType::Ink, level));
        kitchen.Chef(2).SetPosition({6, 0, 2});
        kitchen.Chef().Data()->AddState(std::make_shared<Affliction>("Cold"));
        kitchen.Run(3);
        EXPECT_EQ(TreeOf(kitchen), "BT_OnSkillInfluence");

        kitchen.Run(Seconds(4));
        EXPECT_EQ(FPVector::Distance(kitchen.Chef().Position(), kitchen.Chef(1).Position()) < 2, level == 2);
    }
}

} // namespace
} // namespace brigade::robots

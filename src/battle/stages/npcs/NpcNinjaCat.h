#pragma once

#include "battle/stages/npcs/Npc.h"

namespace brigade
{

/// The cat that a sakura tree calls out to cut food with its skill.
class NpcNinjaCat final : public Npc
{
public:
    void Clear() override;
    bool CanPut(AbstractMoveable* /*content*/, int /*handler*/) override { return false; }

    /// Asks no condition; always true.
    bool ReleaseSkill(int frame) override;
    void BeforeSkillAnim() override { NpcChangeState(NpcState::SkillStart); }
    void OnSkillReleaseEnd() override;
    void PlayAnimator(std::string_view name, int animatorType, bool arg) override;

    /// Who wants to know how many foods the skill cut.
    void SetGetCutFoodNumberCallback(std::function<void(int)> callback) { mOnCutFoodNumber = std::move(callback); }
    /// The skill reports that number.
    void SetCutFoodNumber(int num);

private:
    std::function<void(int)> mOnCutFoodNumber;
};

} // namespace brigade

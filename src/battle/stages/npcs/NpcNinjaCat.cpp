/*
 * Connects a skill to the view and to one listener: the skill's start and end become state
 * changes, and the number of foods cut goes to the callback.
 */
#include "battle/stages/npcs/NpcNinjaCat.h"

#include "battle/ports/ISkill.h"
#include "events/EventToView.h"

namespace brigade
{

void NpcNinjaCat::Clear()
{
    EvolutionManager::LogTrack(TraceId::NinjaCatClear);
    // Dropped so that a later life does not report to this life's listener.
    mOnCutFoodNumber = nullptr;
    Npc::Clear();
}

bool NpcNinjaCat::ReleaseSkill(int /*frame*/)
{
    if (ISkill* const skill = TalentSkill())
        skill->click_down_action();
    // True even when there is no skill to trigger.
    return true;
}

void NpcNinjaCat::OnSkillReleaseEnd()
{
    SetPrepareReleaseSkill(false);
    NpcChangeState(NpcState::SkillEnd);
}

void NpcNinjaCat::PlayAnimator(std::string_view name, int animatorType, bool arg)
{
    DispatchEvent(EventToView::EVT_PLAYER_NPC_ANIMATION_BOOL, GetGuid(), name, animatorType, arg);
}

void NpcNinjaCat::SetCutFoodNumber(int num)
{
    if (mOnCutFoodNumber)
        mOnCutFoodNumber(num);
}

} // namespace brigade

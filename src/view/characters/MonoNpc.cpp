/*
 * Shows an NPC's state through its animator and through events about what it holds. ChangeNpcState
 * turns a new state into bool parameters, and hides or shows the held thing's icon as a run starts
 * or stops.
 */
#include "view/characters/MonoNpc.h"

#include "battle/stages/npcs/Npc.h"
#include "events/EventViewToView.h"
#include "view/characters/AnimatorParameters.h"

namespace brigade
{

MonoNpc::MonoNpc() : MonoContainer(ContainerType::Npc), mNpcState(NpcState::Idle)
{
}

void MonoNpc::Update()
{
    MonoContainer::Update();
    // Keeps the yaw and zeroes pitch and roll, so that the held thing stays upright whatever the
    // hand does.
    if (MonoMoveable* const held = GetTopContent())
        held->SetRotation(FromEuler({0, held->Rotation().y, 0}));
}

void MonoNpc::ChangeNpcState(NpcState state)
{
    // A repeated state does nothing; the first Idle is one, as the constructor starts there.
    if (std::exchange(mNpcState, state) == state)
        return;

    switch (state)
    {
    // Each of the three sets both bools: Take gives true and false, Put false and true, Idle
    // clears both.
    case NpcState::Take:
    case NpcState::Put:
    case NpcState::Idle:
        PlayAnimator(NpcAnimationConfig::Take, AnimatorKind::Bool, state == NpcState::Take);
        return PlayAnimator(NpcAnimationConfig::Throw, AnimatorKind::Bool, state == NpcState::Put);
    case NpcState::Run:
        PlayAnimator(NpcAnimationConfig::RunBool, AnimatorKind::Bool, true);
        return DispatchForContent(EventViewToView::EVT_HIDE_ICON);
    case NpcState::Stop:
        PlayAnimator(NpcAnimationConfig::RunBool, AnimatorKind::Bool, false);
        return DispatchForContent(EventViewToView::EVT_SHOW_ICON);
    default:
        return;
    }
}

void MonoNpc::DispatchForContent(int key)
{
    if (MonoMoveable* const held = GetTopContent())
        DispatchEvent(key, held);
}

void MonoNpc::PlayAnimator(std::string_view name, int kind, bool value)
{
    SetAnimatorFlag(mAnimator.Get(), name, kind, value);
}

} // namespace brigade

/*
 * Shows the model that fits the size of a giant ingredient, with a puff and a sound as it shrinks.
 * A reset finds the three models and makes the puff, so it has to come before the first change of
 * state.
 */
#include "view/stations/MonoHugeFood.h"

#include "battle/kitchen/stations/StationHugeFood.h"
#include "platform/animation/Animator.h"
#include "view/base/DB_RES_CONST.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointType.h"

namespace brigade
{

void MonoHugeFood::MonoReset(KitchenUtensilState state)
{
    MonoStation::MonoReset(state);
    constexpr std::array Paths{"Animation/Full", "Animation/Half", "Animation/Tiny"};
    for (std::size_t i = 0; i < mSizes.size(); ++i)
    {
        Transform* const size = transform->Find(Paths[i]);
        mSizes[i] = size ? &size->Object() : nullptr;
    }
    mPuff = ParticleEffect(DB_RES_CONST::FinishPuff_2, GetBindPoint(BindPointType::VFXPoint));
    CutAudioResId = DB_RES_CONST::cut_big;
}

void MonoHugeFood::MonoClear()
{
    mPuff = {};
    MonoStation::MonoClear();
}

void MonoHugeFood::OnChangeState(int targetState)
{
    using State = StationHugeFood::HugeFoodState;
    const auto state = static_cast<State>(targetState);
    if (state < State::FULL || state > State::NOTHING)
        return;

    // The number of the state is the index of the model, so the paths in MonoReset must keep the
    // order of the states. A 1 shows mSizes[1] alone, and a 3 hides all three.
    for (int size = 0; size < std::ssize(mSizes); ++size)
        Show(mSizes[size].Get(), size == targetState);
    // The whole food has lost nothing yet and gets no puff. NOTHING gets the puff, but no sound,
    // as the next test ends there.
    if (state != State::FULL)
        mPuff.Play();
    if (state != State::HALF && state != State::TINY)
        return;

    const int sound = state == State::HALF ? DB_RES_CONST::big_change01 : DB_RES_CONST::big_change02;
    // Without a team there is none to play the sound for, so it goes straight to the sound
    // manager.
    if (GetBindTeam() == Team::NoTeam)
        MonoSoundManager::Instance()->PlaySound(sound, false);
    else
        PlayTeamSound(sound);
}

void MonoHugeFood::OnMoving(bool move)
{
    if (mAnimator)
        mAnimator->SetBool("MoveIdle", move);
}

} // namespace brigade

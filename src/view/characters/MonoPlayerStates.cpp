/*
 * Turns the states, deaths and rebirths of the battle into animation, effects, sound and camera
 * moves. OnChangeState sets the animator's flags, while ChangeToPreState shows a guess ahead of
 * the server that the next fitting state or a timer ends. Both share the upper body layer, whose
 * weight decides whether the arms move apart from the legs. A death hides the chef, at once or
 * after a delay, then shows a countdown at the place of rebirth; OnRebornHandle undoes all this,
 * and steps still pending from an earlier death are dropped.
 */
#include "battle/engine/EngineBattle.h"
#include "battle/entities/player/Player.h"
#include "events/EventViewToView.h"
#include "platform/collision/CharacterController.h"
#include "platform/render/ParticleSystem.h"
#include "view/base/DB_RES_CONST.h"
#include "view/camera/CameraControl.h"
#include "view/characters/AnimatorParameters.h"
#include "view/characters/MonoPlayer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointType.h"

#include <algorithm>
#include <cmath>

namespace brigade
{
namespace
{

using ChefNames = NewPlayerAnimationConfig;

constexpr float LongestPreAnimation = 1; ///< in seconds; a confirmation takes less

/// How a death looks and sounds.
struct DeathShow
{
    int effect; ///< 0 for none
    float effectHeight;
    int sound;
};

DeathShow DeathShowOf(DeathTriggerType kind)
{
    using Res = DB_RES_CONST;
    switch (kind)
    {
    case DeathTriggerType::Normal:
        return {Res::PFB_Eff_DeathSmoke, 0, Res::UI_CommonDeath};
    case DeathTriggerType::Water:
        return {Res::PFB_Eff_DeathWater_001, 0.5f, Res::UI_Sink};
    case DeathTriggerType::Electrocution:
        return {Res::PFB_Eff_DeathElec_001, 0, Res::UI_Electric};
    case DeathTriggerType::Fire:
        return {Res::PFB_Eff_DeathFire_001, 0.5f, Res::UI_Magma};
    case DeathTriggerType::Sky:
    case DeathTriggerType::Trap:
        return {0, 0, Res::UI_Trap};
    default:
        return {0, 0, Res::UI_CommonDeath};
    }
}

PooledObject ChefEffectAt(int resId, Vector3 position)
{
    PooledObject effect(resId);
    if (effect)
        effect->GetTransform().SetPosition(position);
    return effect;
}

void PlayForChefsTeam(int sound, Team team)
{
    MonoSoundManager::Instance()->PlaySound(sound, PB_SoundVisibility::SELF_TEAM, static_cast<int>(team), false);
}

} // namespace

void MonoPlayer::OnChangeState(PlayerStateType state, bool show)
{
    // Kept even when the state is ending, since UpdateState and ExitState choose by it.
    MonoStateType = state;
    switch (state)
    {
    case PlayerStateType::Wash:
    {
        // Comes before the layer is opened, because ending a pre-animation sets the layer's weight
        // to 0.
        RemovePreState();
        OpenLayerUpperBody();
        // When the state ends, the null chef makes the flag false without asking what he faces.
        Player* const chef = show ? Chef() : nullptr;
        return SetAnimatorBool(ChefNames::WashBool,
                               chef && (chef->CheckHighLightIsSink() || chef->CheckHighLightIsSpray()));
    }
    case PlayerStateType::Cut:
        RemovePreState();
        if (mKnifeSceneObject)
            mKnifeSceneObject->SetActive(show);
        // Chopping takes the whole body, so the layer for carrying is switched off.
        PlayAnimatorLayer(ChefNames::UpperBodyLayer, 0);
        return SetAnimatorBool(ChefNames::CutBool, show);
    case PlayerStateType::Death:
    case PlayerStateType::Push:
        return RemovePreState();
    case PlayerStateType::Idle:
    case PlayerStateType::Serve:
        RemovePreState();
        return ShowCarrying(GetTopContent() != nullptr);
    // Run and Dash leave a pre-animation going, so a chef who moves on after a press does not lose
    // it.
    case PlayerStateType::Run:
        return OnRunState(show);
    case PlayerStateType::Dash:
        return SetAnimatorBool(ChefNames::DashBool, show);
    case PlayerStateType::Fishing:
        RemovePreState();
        if (SceneObject* const rod = FishingRod())
            rod->SetActive(show);
        return SetAnimatorBool(ChefNames::FishingUp, show);
    default:
        return;
    }
}

void MonoPlayer::OnRunState(bool show)
{
    // The prediction has started and stopped the local chef's run long before.
    if (!EngineBattle::Instance()->CheckPredictionEnable() || !IsLocal())
        SetAnimatorBool(ChefNames::RunBool, show);
}

void MonoPlayer::ExitState(bool value)
{
    switch (MonoStateType)
    {
    case PlayerStateType::Wash:
        return SetAnimatorBool(ChefNames::WashBool, value);
    case PlayerStateType::Cut:
        return SetAnimatorBool(ChefNames::CutBool, value);
    // Goes through OnRunState, so that the flag of a predicted run is not overruled here.
    case PlayerStateType::Run:
        return OnRunState(value);
    case PlayerStateType::Dash:
        return SetAnimatorBool(ChefNames::DashBool, value);
    default:
        return;
    }
}

void MonoPlayer::UpdateState()
{
    RemovePreState();
    // A chef who chops with empty hands only loses the carrying flag; the layer is left to the Cut
    // state. In all other cases the hands decide both.
    if (GetTopContent() || MonoStateType != PlayerStateType::Cut)
        ShowCarrying(GetTopContent() != nullptr);
    else
        SetAnimatorBool(ChefNames::Catch, false);
}

void MonoPlayer::ShowCarrying(bool carrying)
{
    PlayAnimatorLayer(ChefNames::UpperBodyLayer, carrying ? 1 : 0);
    SetAnimatorBool(ChefNames::Catch, carrying);
}

void MonoPlayer::WolfCut(bool start)
{
    SetAnimatorBool(ChefNames::CutBool, start);
    SetAnimatorBool(ChefNames::IsWolf, start);
}

void MonoPlayer::PlayAnimatorLayer(int layer, int weight)
{
    if (mAnimator)
        mAnimator->SetLayerWeight(layer, static_cast<float>(weight));
}

void MonoPlayer::OpenLayerUpperBody()
{
    PlayAnimatorLayer(ChefNames::UpperBodyLayer, 1);
}

void MonoPlayer::ChangeToPreState(std::string_view name)
{
    // Pressing again neither restarts the animation nor extends its time.
    if (name == mRunningPreAnimation)
        return;
    RemovePreState();
    mRunningPreAnimation = name;
    OpenLayerUpperBody();
    SetAnimatorBool(name, true);
    // When nothing was confirmed in time, UpdateState ends the guess and fits the arms to what the
    // hands really hold.
    mPreAnimationEnd.Start(LongestPreAnimation, [this] { UpdateState(); });
}

void MonoPlayer::RemovePreState()
{
    // Without a running pre-animation nothing is touched, so the state changes can call this at
    // any time without closing the layer of a carrying chef.
    if (mRunningPreAnimation.empty())
        return;
    SetAnimatorBool(mRunningPreAnimation, false);
    mRunningPreAnimation.clear();
    // On a timeout this runs inside the timer's own callback, by way of UpdateState.
    mPreAnimationEnd.Cancel();
    PlayAnimatorLayer(ChefNames::UpperBodyLayer, 0);
}

void MonoPlayer::SetAnimatorBool(std::string_view name, bool value)
{
    PlayAnimator(name, AnimatorKind::Bool, value);
}

void MonoPlayer::PlayAnimator(std::string_view name, int kind, bool value)
{
    SetAnimatorFlag(mAnimator.Get(), name, kind, value);
}

void MonoPlayer::PlayAnimator(std::string_view name, int kind, int value)
{
    // The kind, not the argument's type, decides what the animator gets: a 3 with the kind Float
    // is set as 3.0. The two overloads hand over to each other at most once, and other kinds are
    // ignored.
    if (kind == AnimatorKind::Float)
        PlayAnimator(name, kind, static_cast<float>(value));
    else if (kind == AnimatorKind::Int && mAnimator)
        mAnimator->SetInteger(name, value);
}

void MonoPlayer::PlayAnimator(std::string_view name, int kind, float value)
{
    // Converting a float outside the range of int is undefined, so 5e9 becomes 2000000000, just
    // below the largest int. NaN would pass through the clamp, hence the check before it.
    if (kind == AnimatorKind::Int && std::isfinite(value))
        PlayAnimator(name, kind, static_cast<int>(std::clamp(value, -2e9f, 2e9f)));
    else if (kind == AnimatorKind::Float && mAnimator)
        mAnimator->SetFloat(name, value);
}

void MonoPlayer::OnDeathHandle(DeathTriggerType kind, FP deathTime, FP resurrectionTime, FPVector rebornPosition)
{
    IsDead = true;
    // Counted before any AfterDeath below, which takes the number along.
    ++mDeathCount;
    SetIndicatorArrowActive(false);
    if (mCharacterController)
        mCharacterController->SetEnabled(false);

    const DeathShow show = DeathShowOf(kind);
    if (show.effect != 0)
    {
        const Transform* const point = GetBindPoint(BindPointType::VFXPoint);
        // Without a bind point for effects, the view's own position serves.
        const Vector3 position = (point ? point->Position() : Position()) + Vector3{0, show.effectHeight, 0};
        DestroyDelay(ChefEffectAt(show.effect, position), deathTime);
    }
    PlayForChefsTeam(show.sound, GetBindTeam());

    // A chef who falls or is struck by lightning is seen a little longer.
    if (kind == DeathTriggerType::Sky || kind == DeathTriggerType::Trap)
    {
        ChangeAnimation(ChefNames::Dead);
        // With a death time of 2000 the body vanishes after 1000, and the countdown still starts
        // at 2000.
        AfterDeath(deathTime / 2, [this] { HideDeadChef(); });
    }
    else if (kind == DeathTriggerType::Electrocution)
    {
        SetAnimatorBool(ChefNames::HitLightning, true);
        AfterDeath(deathTime, [this] { HideDeadChef(); });
    }
    else
        HideDeadChef();

    // The camera stays at the place of death until the countdown lets it glide to the place of
    // rebirth.
    if (HasCamera())
        CameraControl::Instance()->Stop();
    // The values are copied, as the step runs long after this call has returned.
    AfterDeath(deathTime, [=, this] { ShowRebornCountDown(resurrectionTime, rebornPosition.GetVector()); });
}

void MonoPlayer::AfterDeath(FP delay, std::function<void()> step)
{
    Delay(delay,
          [this, death = mDeathCount, step = std::move(step)]
          {
              // IsDead alone would not do: a chef who was reborn and died again within the delay
              // is dead too, but his count has gone from 1 to 2, so the old step is dropped.
              if (IsDead && death == mDeathCount)
                  step();
          });
}

void MonoPlayer::HideDeadChef()
{
    DispatchEvent(EventViewToView::EVT_HIDE_PLAYER_NAME, BindGuid);
    sceneObject->SetActive(false);
}

void MonoPlayer::ShowRebornCountDown(FP resurrectionTime, Vector3 position)
{
    CameraControl& camera = *CameraControl::Instance();
    if (!mWaitForRebornTrans)
        mWaitForRebornTrans = SceneObject::Create("WaitForReborn").GetTransform();
    // The told position comes first, as FollowRebornPlace changes it only when there is a carrier
    // with a view.
    mWaitForRebornTrans->SetPosition(position);
    FollowRebornPlace();
    if (PooledObject countDown{DB_RES_CONST::PFB_EFF_Reborn_CountDown, mWaitForRebornTrans.Get()})
    {
        countDown->GetTransform().SetEulerAngles({0, camera.GetTransform().EulerAngles().y, 0});
        // The animator counts in seconds: 5000 ms become 5.
        if (Animator* const animator = countDown->GetComponent<Animator>())
            animator->SetFloat("CountDown", resurrectionTime.AsFloat() / 1000);
        DestroyDelay(std::move(countDown), resurrectionTime);
    }
    if (HasCamera())
        camera.AttachLerp(mWaitForRebornTrans.Get());
    // Moves from before the death must not be replayed. With the queue empty, SetPosition moves
    // the capsule directly again.
    ClearPredictionData();
}

void MonoPlayer::FollowRebornPlace()
{
    const Player* const chef = Chef();
    const AbstractMoveable* const carrier = chef ? chef->RebornCarrier() : nullptr;
    // The model glides, where the simulation has it only at each step.
    if (const MonoMoveable* const view = carrier ? MonoMoveableManager::Instance()->Find(carrier->GetGuid()) : nullptr;
        view && mWaitForRebornTrans)
        mWaitForRebornTrans->SetPosition(view->Position());
}

void MonoPlayer::OnRebornHandle(FPVector rebornPosition)
{
    // A rebirth may come before the chef was hidden; switching the model off is what ends its death pose.
    if (std::exchange(IsDead, false))
        sceneObject->SetActive(false);
    // Moved while both model and capsule are still switched off, so that he never shows up where
    // he died.
    SetForcePosition(rebornPosition);
    sceneObject->SetActive(true);
    if (mCharacterController)
        mCharacterController->SetEnabled(true);
    SetIndicatorArrowActive(true);
    DispatchEvent(EventViewToView::EVT_SHOW_PLAYER_NAME, BindGuid);
    // Jumps to the chef without a glide, unlike the move to the place of rebirth.
    if (HasCamera())
        CameraControl::Instance()->AttachNoLerp(this);

    if (PooledObject smoke = ChefEffectAt(DB_RES_CONST::BigSmoke, Position()))
    {
        if (ParticleSystem* const particles = smoke->GetComponent<ParticleSystem>())
            particles->Play();
        DestroyDelay(std::move(smoke), 1000);
    }
    PlayForChefsTeam(DB_RES_CONST::UI_Born, GetBindTeam());
    SetAnimatorBool(ChefNames::BombBool, false);
}

} // namespace brigade

#pragma once

#include "events/Subscription.h"
#include "fixedpoint/FP.h"
#include "platform/animation/AnimationEventHandler.h"
#include "view/characters/AnimatorParameters.h"
#include "view/characters/MonoPlayer.h"

#include <string>
#include <vector>

namespace brigade
{

/// Sits beside a chef's animator: answers the events of its clips with effects, sounds and footprints, and has a call
/// for each of its parameters.
class NewPlayerAnimator : public Component, public AnimationEventHandler
{
    using Names = NewPlayerAnimationConfig;

public:
    /// The chop period, in milliseconds, at which the clip plays at its own speed.
    static constexpr float DefaultCutTime = Names::FrameTime * 20;

    Handle<MonoPlayer> Player; ///< the view that it works for; null after Clear
    int CutEffectResId = 0;
    std::string CutEffectAttachPoint;
    int CutCritEffectResId = 0;
    int CutAudioResId = 0; ///< 0 leaves the sound to the station

    /// Takes the default effects, and begins to listen.
    void Init();
    /// Stops listening, and returns the effects and footprints that are still out.
    void Clear();

    Animator* AnimatorCtrl() const { return mAnimator.Get(); }
    /// Fits the animation to a chop every so many milliseconds.
    void AdjustCurrentSpeed(FP period);

    void OnAnimationEvent(const AnimationEvent& event) override;
    void PlayKnifeChop();
    void Foot_L() { LeaveFootprints("Bip001 L Toe0"); }
    void Foot_R() { LeaveFootprints("Bip001 R Toe0"); }
    void OnPlayerChopCrit(int guid);

    void PlayerCutAction() { SetBool(Names::CutBool, true); }
    void PlayerStopCut() { SetBool(Names::CutBool, false); }
    void PlayerDashAction() { SetBool(Names::DashBool, true); }
    void PlayerStopDash() { SetBool(Names::DashBool, false); }
    void PlayerWalkAction() { SetBool(Names::RunBool, true); }
    void PlayerStopWalkAction() { SetBool(Names::RunBool, false); }
    void PlayerWashAction() { SetBool(Names::WashBool, true); }
    void PlayerStopWashAction() { SetBool(Names::WashBool, false); }
    void PlayerDizzyAction() { SetBool(Names::DizzyBool, true); }
    void PlayerStopDizzyAction() { SetBool(Names::DizzyBool, false); }
    void PlayerBomb() { SetBool(Names::BombBool, true); }
    void StopPlayerBomb() { SetBool(Names::BombBool, false); }
    void PlayerHitPoPo() { SetBool(Names::HitPoPoBool, true); }
    void PlayerExitHitPoPo() { SetBool(Names::HitPoPoBool, false); }
    void PlayerEnterServerMode() { SetFloat(Names::ServerModeFloat, 1); }
    /// Leaves a dance alone.
    void PlayerExitServerMode();
    void PlayerEnterDanceModel() { SetFloat(Names::ServerModeFloat, 2); }
    void PlayerExitDanceModel() { SetFloat(Names::ServerModeFloat, 0); }
    void PlayerThrowAction() { SetTrigger(Names::ThrowTrigger, true); }
    void PlayerFallAction();
    void PlayerStandUpAction() { SetTrigger(Names::StandUpTirgger, true); }
    void PlayerHurtAction() { SetTrigger(Names::HurtTrigger, true); }
    void PlayerWaveAction() { SetTrigger(Names::WaveTrigger, true); }
    void PlayerDead();

protected:
    void OnDestroy() override { mChopCrit.Cancel(); }

private:
    void SetBool(std::string_view name, bool on) { SetAnimatorFlag(AnimatorCtrl(), name, AnimatorKind::Bool, on); }
    void SetTrigger(std::string_view name, bool on)
    {
        SetAnimatorFlag(AnimatorCtrl(), name, AnimatorKind::Trigger, on);
    }
    void SetFloat(std::string_view name, float value);
    /// An instance that goes back to the pool after so many seconds; null when there is none.
    SceneObject* Show(int resId, Transform* parent, double seconds);
    Routine<> ReturnLater(const SceneObject* instance, double seconds);
    /// A pendant on a toe leaves a copy of itself on the floor.
    void LeaveFootprints(std::string_view toe);

    Handle<Animator> mAnimator;
    std::vector<PooledObject> mAllSceneObjects;
    Subscription mChopCrit;
};

} // namespace brigade

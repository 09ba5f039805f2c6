#pragma once

#include "battle/types/KitchenUtensilState.h"
#include "battle/types/Team.h"
#include "view/base/MonoPredictable.h"
#include "view/base/PooledObject.h"
#include <array>
#include <functional>
#include <string_view>
#include <vector>

namespace brigade
{

class AbstractMoveable;
class Animator;
class AudioSource;
class BindPointGroup;
class MaterialConfig;
class MonoContainer;
class Theme;
class TweenStationMoveWarning;

/// The progress bar that a view shows.
enum class MonoProgressType
{
    None,
    Blue, ///< rises to 100
    Red   ///< falls to 0
};

/// The view of one battle object. It only reads the simulation.
///
/// A derived view returns what it took in MonoClear, which runs once, on release and when the battle is cleared; the
/// battle's objects may be gone by then. The registry destroys the view afterwards, which returns a pooled model.
class MonoMoveable : public MonoPredictable
{
public:
    Handle<Transform> AttachPoint; ///< where contents and the state effect hang
    bool Lighting = false;         ///< highlighted
    bool Working = false;

    // Life cycle, in this order

    void SetBind(int guid, Team team);
    void MonoRebind(SceneObject& object) override;
    virtual void MonoReset(KitchenUtensilState state);
    /// Every frame.
    virtual void Update();
    /// The battle object is gone: clears the view and leaves the registry, which destroys it after the call.
    virtual void MonoRelease();
    void MonoClear() override;

    Team GetBindTeam() const { return mTeam; }
    void SetBindTeam(Team team) { mTeam = team; }
    /// The battle object, looked up by its guid; null when it is gone.
    AbstractMoveable* LogicSelf() const;
    /// Calls back after so many milliseconds of battle time, unless the view is cleared first.
    void Delay(FP milliseconds, std::function<void()> action);

    // Placement

    /// The container that holds the view, and the outermost one; null when it is free.
    MonoContainer* MonoParent() const;
    MonoContainer* MonoRoot() const;
    void SetMonoRoot(MonoContainer* root);
    virtual void SetMonoParent(MonoContainer* parent, MonoContainer* root);
    /// Hangs the model at the parent's origin with its own scale and yaw; null detaches it and remembers the yaw.
    virtual void SetParent(Transform* parent, bool worldPositionStays);
    virtual void SetScale(Vector3 scale);
    using MonoPredictable::SetRotation;
    virtual void SetRotation(Quaternion rotation) { transform->SetRotation(rotation); }
    virtual void SetLocalRotation(Quaternion rotation) { transform->SetLocalRotation(rotation); }
    Vector3 Position() const { return transform->Position(); }
    /// Euler angles in degrees.
    Vector3 Rotation() const { return transform->EulerAngles(); }
    Vector3 Scale() const { return transform->LocalScale(); }

    // State; the changes answer whether anything changed.

    virtual bool ActiveSelf() const { return mActiveSelf; }
    /// Sets only the flag.
    virtual void SetActiveSelf(bool active) { mActiveSelf = active; }
    virtual bool OnActiveChanged(bool active);
    virtual bool ChangeWorking(bool working);
    virtual bool ChangeState(KitchenUtensilState state);
    KitchenUtensilState GetWorkingState() const { return WorkingState; }

    // Bind points and materials

    /// The named point, else AttachPoint; null when the model has no bind points at all.
    virtual Transform* GetBindPoint(std::string_view name);
    void RefreshBindPoint();
    virtual void LoadTheme(const Theme* theme);
    /// Shows the highlight or the normal materials, as Lighting says.
    virtual void AdjustSkin(bool forbidden);
    virtual void SetHighLight(bool highLight, bool forbidden, MonoContainer* mono);
    virtual void ClearIcon() {}

    // The progress bar, which the battle's interface draws

    virtual void ResetProgress(FP progress, bool red);
    void ClearProgress();
    /// Keeps one chef's progress, and shows it while that chef is watched.
    void ResetOwnerProgress(int guidOwner, FP progress, bool red);
    void ResendOwnerProgress(int guidOwner);
    /// Hides the bar; the value stays.
    void RemoveOwnerProgress(int guidOwner);

    // Sounds, effects and tips

    /// Replaces the looped sound of a state; an id below 1 only stops it.
    void ChangeLoopAudio(KitchenUtensilState state, int soundResId);
    void StopAllLoopAudio();
    /// Replaces the state effect under AttachPoint; an id below 1 only removes it.
    void ChangeFx(int id);
    /// Sets a trigger of the animator.
    void ChangeAnimation(std::string_view name);
    /// Shrinks and sinks for so many seconds.
    void OnDrop(float deadSecond);
    /// Returns an instance after so many milliseconds of battle time, or when the view is cleared.
    void DestroyDelay(PooledObject object, FP time);
    void ShowPingEffect(Team team);
    void ShowMoveWarning(int stepType, int warningTime);
    virtual void OnShowDialogTips(std::string_view tips);
    virtual void OnShowDialogImageTips(std::string_view tips, int img);

protected:
    Handle<BindPointGroup> mBindPointGroup;
    Handle<Animator> mAnimator; ///< found by containers
    std::vector<Handle<MaterialConfig>> MaterialConfigs;
    KitchenUtensilState WorkingState = KitchenUtensilState::Idle;
    Quaternion mViewRotation; ///< in the world, applied when it is attached
    Vector3 mViewScale{1, 1, 1};
    MonoProgressType mProgressType = MonoProgressType::None;
    PooledObject mFx;

private:
    struct OwnerProgress
    {
        int owner;
        FP value;
    };

    static constexpr float DropDownSpeed = 1.5F;
    static constexpr float ScaleTweenSpeed = 3;
    static constexpr Vector3 DropScaleEnd{0.3F, 0.3F, 0.3F};

    OwnerProgress* FindOwnerProgress(int guidOwner);

    Team mTeam = Team::NoTeam;
    Handle<MonoContainer> mMonoParent;
    Handle<MonoContainer> mMonoRoot;
    bool mActiveSelf = false;
    bool mDropping = false;
    float mDropTime = 0;
    std::array<Handle<AudioSource>, static_cast<int>(KitchenUtensilState::OverCooked) + 1> mLoopAudios; ///< by state
    std::vector<Handle<TweenStationMoveWarning>> mMoveWarningConfigs;
    std::vector<OwnerProgress> mOwnerProgressMulti;
    std::vector<PooledObject> mWaitToDestroyObjs;
};

} // namespace brigade

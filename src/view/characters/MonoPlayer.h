#pragma once

#include "battle/types/DeathTriggerType.h"
#include "battle/types/PlayerStateType.h"
#include "view/base/MonoContainer.h"

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace brigade
{

class CharacterController;
class Material;
class NewPlayerAnimator;
class Player;
class Renderer;
class RoomPlayer;
class Station;

/// The view of a chef. Positions go to a collision capsule, on which the local chef's unconfirmed moves are replayed;
/// the model follows the capsule. Its sources are split by concern: MonoPlayer.cpp (life cycle, model, hands),
/// MonoPlayerAttachments.cpp, MonoPlayerStates.cpp (animation, death) and MonoPlayerPrediction.cpp.
class MonoPlayer final : public MonoContainer
{
public:
    template <class T>
    using ByBindPoint = std::map<std::string, std::vector<T>, std::less<>>;

    MonoPlayer() : MonoContainer(ContainerType::Player) {}
    ~MonoPlayer() override;

    bool LiveRaceSelfGameOver = false;                     ///< the local chef is out of a live race
    int ObserverTargetGuid = -1;                           ///< the chef that it watches from then on
    PlayerStateType MonoStateType = PlayerStateType::Idle; ///< the last one that the simulation told
    bool IsDead = false;

    // Life cycle

    /// Takes the member's id, skin and pendants; before the model is bound.
    void Reset(const RoomPlayer* roomPlayer);
    void MonoRebind(SceneObject& model) override;
    void MonoReset(KitchenUtensilState state) override;
    void MonoClear() override;
    void Update() override;

    uint64_t PlayerId() const { return mPlayerId; }
    /// The battle object; null when it is gone.
    Player* Chef() const;

    // Model

    /// Shows another model in place of the chef's own until ResumeModel. Null when there is no such model.
    SceneObject* ReplaceModel(int resId);
    void ResumeModel();
    /// A replacement with bind points of its own is asked first.
    Transform* GetBindPoint(std::string_view name) override;
    const std::vector<Handle<Renderer>>& MeshRenderers() const { return mMeshRenderers; }
    /// Covers the whole model with one material, until the view is cleared.
    void SetMaterial(const std::shared_ptr<Material>& material);
    /// Lets the camera glide to a target.
    void OnCameraHandle(Transform* target);

    // Attachments

    SceneObject* Knife() const { return mKnifeSceneObject.Get(); }
    /// Takes over another knife; the one before is the caller's from then on.
    void SetKnife(SceneObject* knife);
    /// Made on first use.
    SceneObject* FishingRod();
    /// The rod's tip, where a catch hangs; null without a rod.
    Transform* FishingRodNode() const { return mFishingRodNode.Get(); }
    const ByBindPoint<PooledObject>& PendantObjectDict() const { return mPendantObjects; }
    const ByBindPoint<int>& PendantResIdDict() const { return mPendantResIds; }
    void SetIndicatorArrowActive(bool show);

    // Hands

    // The arms follow the hands at once: no state tells of what a running chef takes or gives.
    void PutContent(MonoMoveable& content, int handler, bool top) override;
    void TakeContent(MonoMoveable& content, int handler) override;
    void ResetContentsTransform() override;
    void HideHandContent() { SetHandContentActive(false); }
    void ShowHandContent() { SetHandContentActive(true); }
    void ResetAttachPointPosition(float x, float y, float z);
    /// The station that the watched chef's model faces; null for none, and for other chefs.
    MonoMoveable* GetSelectedStation() const { return mStationSelected.Get(); }

    // Chopping

    /// An empty attach point keeps the current one.
    void ReplaceCutEffect(int resId, std::string_view attachPoint);
    void ReplaceCutAudio(int resId);
    void ReplaceCutCritEffect(int resId);
    /// Fits the animation to a chop every so many milliseconds.
    void AdjustCurrentSpeed(FP period);

    // States

    void OnChangeState(PlayerStateType state, bool show);
    /// Sets the animator's flag of the current state.
    void ExitState(bool value);
    /// Fits the arms to what the hands hold.
    void UpdateState();
    void WolfCut(bool start);
    void PlayAnimatorLayer(int layer, int weight);
    /// Starts the animation of a press that the server has yet to confirm. It ends by itself when nothing comes of it.
    void ChangeToPreState(std::string_view name);
    void RemovePreState();
    /// The kind is 1 for a bool, 2 for a trigger, 3 for a float and 4 for an integer.
    void PlayAnimator(std::string_view name, int kind, bool value);
    void PlayAnimator(std::string_view name, int kind, int value);
    void PlayAnimator(std::string_view name, int kind, float value);

    // Death; times are milliseconds of the battle

    void OnDeathHandle(DeathTriggerType kind, FP deathTime, FP resurrectionTime, FPVector rebornPosition);
    void OnRebornHandle(FPVector rebornPosition);
    /// Marks where the chef will be reborn; null before the first death.
    Transform* WaitForRebornTrans() const { return mWaitForRebornTrans.Get(); }

    // Prediction and smoothing

    void PredictionReset() override;
    void ClearPredictionData() override;
    void OnPredictionAxisBegin() override;
    void OnPredictionAxisRevise() override;
    void OnPredictionAxisEnd() override;
    void CachePredictionData(Vector3 axis, int stepCount) override;
    void SetPosition(FPVector position) override;
    void SetForcePosition(FPVector position) override;
    using MonoContainer::SetRotation;
    void SetRotation(FP angle) override;
    void SetForceRotation(FP angle) override { SetSelfRotation(angle); }
    /// The yaw that the model turns towards.
    void SetSelfRotation(FP angle);
    float GetRadius() const { return mRadius; }
    /// Puts the capsule back where the simulation has the chef.
    void OnResetLogicPosition();
    /// Pushes the two capsules a little apart when they overlap.
    void OnSqueeze(MonoPlayer& other);
    /// Moves and turns the model towards the capsule.
    void OnFlowTransform();
    void OnPredictionButtonADown();
    void OnPredictionButtonBDown() {}

private:
    /// The materials that a renderer had when the model was bound.
    struct CoveredRenderer
    {
        Handle<Renderer> renderer;
        std::vector<std::shared_ptr<Material>> materials;
    };

    bool IsWatched() const;
    bool IsLocal() const;
    /// Whether the camera goes where this chef goes; not once he is out of a live race and watches another.
    bool HasCamera() const;
    void TakeAnimatorDriver();
    void OnModelSwapped();
    void RestoreOwnModel();
    void RestoreMaterials();
    void SetHandContentActive(bool active);
    /// What a press of this chef would reach for; null while he is dead or out.
    Station* FacedStation() const;
    void SelectStation();

    void MonoResetAttach();
    void MonoClearAttach();
    void MonoGenKnife();
    void MonoGenShadows();
    void MonoGenHeadArrow();
    void MonoGenIndicatorArrow();
    void MonoGenPendant();
    void ResetFishingRodTransform();

    void SetAnimatorBool(std::string_view name, bool value);
    void OpenLayerUpperBody();
    void ShowCarrying(bool carrying);
    void OnRunState(bool show);
    void AfterDeath(FP delay, std::function<void()> step);
    void HideDeadChef();
    void ShowRebornCountDown(FP resurrectionTime, Vector3 position);
    void FollowRebornPlace();

    void CreateCapsule();
    void PredictionSelfAxis();
    void PredictionOtherAxis();
    void SetPredictedRun(bool running);
    /// Drops the moves up to a frame, and compares that frame's with what the simulation did.
    void RemovePredictionAxis(int frame, Vector3 axis);

    uint64_t mPlayerId = 0;
    int mSkinId = 0;
    std::vector<int> mPendantIds;

    Handle<NewPlayerAnimator> mPlayerAnimator;
    Handle<SceneObject> mOwnRig; ///< switched off while a replacement is shown
    PooledObject mReplacement;
    std::vector<Handle<Renderer>> mMeshRenderers;
    std::vector<CoveredRenderer> mCoveredRenderers;

    PooledObject mKnifeSceneObject;
    PooledObject mShadowSceneObject;
    PooledObject mHandArrowSceneObject;
    PooledObject mIndicatorArrowSceneObject;
    PooledObject mFishingRod;
    Handle<Transform> mFishingRodNode;
    DelayedCall mHeadArrowTimer;
    ByBindPoint<PooledObject> mPendantObjects;
    ByBindPoint<int> mPendantResIds;

    Handle<MonoMoveable> mStationSelected;
    std::string mRunningPreAnimation;
    DelayedCall mPreAnimationEnd;
    int mDeathCount = 0; ///< tells the delays of the current death from those of an earlier one
    Handle<Transform> mWaitForRebornTrans;

    Handle<CharacterController> mCharacterController;
    float mRadius = 0;
    bool mPredictionAxes = false;   ///< "Run" was switched on by the prediction
    bool mIsAhead = false;          ///< the simulation has yet to run the stick's last move
    float mPredictionSpeed = 0;     ///< the distance of a step at the default speed
    float mNormalOffsetSqrHalf = 0; ///< the tolerance of a confirmed move
    int mPredictionViewNextFrame = 0;
    FP mRealAngle;
    Quaternion mRealRotation;
};

} // namespace brigade

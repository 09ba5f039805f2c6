/*
 * Presents a chef: his model and its temporary replacements, the things in his hands, and the
 * marker on the station he faces. MonoReset registers the view for prediction and MonoClear undoes
 * this before the model returns to its pool. In between, Update refreshes the marker from the
 * simulation's chef, found by BindGuid. A model swap hides the own rig, moves mAnimator to the
 * replacement and then renews what depends on the rig: animator driver, bind points and held
 * contents.
 */
#include "view/characters/MonoPlayer.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/room/RoomPlayer.h"
#include "battle/entities/MoveableManager.h"
#include "battle/entities/player/Player.h"
#include "battle/kitchen/Station.h"
#include "core/Debugger.h"
#include "events/EventToView.h"
#include "platform/collision/CharacterController.h"
#include "platform/render/Renderer.h"
#include "view/base/DB_RES_CONST.h"
#include "view/camera/CameraControl.h"
#include "view/characters/NewPlayerAnimator.h"
#include "view/flow/BaseMonoManager.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointGroup.h"
#include "view/model/BindPointType.h"
#include "view/prediction/MonoPredictableManager.h"

#include "chef.pb.h"

namespace brigade
{
namespace
{

// Goes through the receiver's parameters, so one that the source alone has is passed over.
// Triggers are not carried over, and a float unknown to the source's controller keeps the
// receiver's value.
void CopyAnimatorValues(const Animator& from, Animator& to)
{
    for (const AnimatorParameter& parameter : to.Parameters())
    {
        if (parameter.type == AnimatorParameterType::Bool)
            to.SetBool(parameter.id, from.GetBool(parameter.id));
        else if (parameter.type == AnimatorParameterType::Int)
            to.SetInteger(parameter.id, from.GetInteger(parameter.id));
        else if (parameter.type == AnimatorParameterType::Float && from.Controller() &&
                 from.Controller()->FindParameter(parameter.id) != AnimatorController::None)
            to.SetFloat(parameter.id, from.GetFloat(parameter.id));
    }
}

} // namespace

MonoPlayer::~MonoPlayer()
{
    // A script may have the view removed without clearing it.
    MonoPredictableManager::Instance()->RemovePlayer(this);
}

// Null leaves the ids as they were; a player without HeroDisplay gets skin 0.
void MonoPlayer::Reset(const RoomPlayer* roomPlayer)
{
    if (!roomPlayer)
        return;
    mPlayerId = roomPlayer->playerId;
    mSkinId = roomPlayer->HeroDisplay ? roomPlayer->HeroDisplay->id_key() : 0;
    mPendantIds = roomPlayer->pendant_ids;
}

void MonoPlayer::MonoRebind(SceneObject& model)
{
    // Both must come before the rebind: the remembered rig and materials still belong to the
    // previous model, and the lists are filled anew below.
    RestoreOwnModel();
    RestoreMaterials();
    MonoContainer::MonoRebind(model);

    // Several skins may share a model, and so its pool.
    for (Renderer* const renderer : model.GetComponentsInChildren<Renderer>(true))
        mCoveredRenderers.push_back({renderer, renderer->SharedMaterials()});
    mMeshRenderers.clear();
    for (Renderer* const renderer : model.GetComponentsInChildren<Renderer>())
        mMeshRenderers.emplace_back(renderer);
    TakeAnimatorDriver();
    MonoResetAttach();
}

void MonoPlayer::MonoReset(KitchenUtensilState state)
{
    MonoContainer::MonoReset(state);
    if (const auto& root = BaseMonoManager::Instance()->SceneRoot)
        transform->SetParent(&root->GetTransform());
    // The capsule is created before the view is registered, so prediction gets a view that has
    // gone through this step.
    CreateCapsule();
    MonoPredictableManager::Instance()->AddPlayer(this);
}

void MonoPlayer::MonoClear()
{
    // The destructor removes the view once more, so RemovePlayer must accept a view that it no
    // longer has.
    MonoPredictableManager::Instance()->RemovePlayer(this);
    if (mCharacterController)
        mCharacterController->Object().Destroy();
    if (mStationSelected)
        mStationSelected->SetHighLight(false, false, this);
    if (mPlayerAnimator)
        mPlayerAnimator->Clear();
    MonoClearAttach();

    // The pool gets the model back as it gave it.
    RestoreOwnModel();
    RestoreMaterials();
    MonoContainer::MonoClear();
    if (mWaitForRebornTrans)
        mWaitForRebornTrans->Object().Destroy();
}

void MonoPlayer::Update()
{
    MonoContainer::Update();
    if (IsDead)
        FollowRebornPlace();
    // When the chef stops being watched, his marker is taken off once; the exchange empties the
    // handle, so later frames have nothing to do.
    if (IsWatched())
        SelectStation();
    else if (mStationSelected)
        std::exchange(mStationSelected, nullptr)->SetHighLight(false, false, this);

    if (MonoMoveable* const held = GetTopContent())
        held->SetRotation(FromEuler({0, held->Rotation().y, 0}));
}

Player* MonoPlayer::Chef() const
{
    return MoveableManager::Instance()->Get<Player>(BindGuid);
}

bool MonoPlayer::IsWatched() const
{
    return MonoMoveableManager::Instance()->CheckLookPlayer(BindGuid);
}

bool MonoPlayer::IsLocal() const
{
    return MonoMoveableManager::Instance()->CheckSelfPlayer(BindGuid);
}

// The watched chef has the camera as long as ObserverTargetGuid is -1; another value there takes
// it from him.
bool MonoPlayer::HasCamera() const
{
    return IsWatched() && ObserverTargetGuid == -1;
}

// Asks the simulation's chef for a target, then decides whether the marker may stay on its present
// station. Null, for a missing, failed or dead chef, makes SelectStation take the marker off.
Station* MonoPlayer::FacedStation() const
{
    Player* const chef = Chef();
    if (!chef || chef->Failed() || IsDead)
        return nullptr;

    // A press names what the predicted model faces. At rest that is too coarse: in a corner, the least difference from
    // the simulation marks another station. And whoever pushes one would leave it behind.
    const bool isAhead = mIsAhead && !chef->PushStation();
    // Position and angle come from the same source; a predicted position with a simulated angle
    // would describe a stance that neither side has.
    const FPVector position = isAhead ? FPVector(Position()) : chef->Position();
    const FP angle = isAhead ? mRealAngle : chef->Angle();
    Station* const target = chef->GetHighLightTarget(position, angle);

    // There two stations may be equally near, and the marker would jump while his body settles: so it stays where a
    // millionth of a cell would bring it back. Without a server, a press takes what the simulation's chef faces.
    Station* const marked =
        mStationSelected ? MoveableManager::Instance()->Get<Station>(mStationSelected->BindGuid) : nullptr;
    // With no target the marker goes at once; the tie-break below needs two different stations and
    // prediction switched on.
    if (!marked || !target || marked == target || !EngineBattle::Instance()->CheckPredictionEnable())
        return target;
    const FPVector towardsMarked = (marked->Position() - position).Normalized() * FP::Ratio(1, 1000000);
    return chef->GetHighLightTarget(position + towardsMarked, angle) == marked ? marked : target;
}

void MonoPlayer::SelectStation()
{
    Station* const target = FacedStation();
    // A station without a view counts as none: the old marker goes, and the event reports 0.
    MonoMoveable* const view = target ? MonoMoveableManager::Instance()->Find(target->GetGuid()) : nullptr;
    const bool changes = mStationSelected.Get() != view;
    if (changes)
    {
        if (mStationSelected)
            mStationSelected->SetHighLight(false, false, this);
        mStationSelected = view;
    }
    // Repeated each frame, even on the same station, because the team check behind the second flag
    // may change its answer meanwhile.
    if (view)
        view->SetHighLight(true, !target->CheckInsideSameTeam(Chef(), BindGuid), this);
    if (changes)
        EventManager.DispatchEvent(EventToView::EVT_PLAYER_HIGH_LIGHT_OBJ, BindGuid, view ? target->GetGuid() : 0);
}

// Run again after a rebind or swap, since the driver sits on the animator's object. The former
// driver is cleared first, even when the same one is found again; without an animator, the view's
// own object carries it.
void MonoPlayer::TakeAnimatorDriver()
{
    if (mPlayerAnimator)
        mPlayerAnimator->Clear();
    SceneObject& rig = mAnimator ? mAnimator->Object() : *sceneObject;
    mPlayerAnimator = rig.GetComponent<NewPlayerAnimator>();
    if (!mPlayerAnimator)
        mPlayerAnimator = rig.AddComponent<NewPlayerAnimator>();
    mPlayerAnimator->Init();
    mPlayerAnimator->Player = this;
}

SceneObject* MonoPlayer::ReplaceModel(int resId)
{
    PooledObject replacement(resId, transform.Get());
    // Nothing has been changed yet at this point, so a failed replacement leaves the current model
    // in use.
    if (!replacement || !mAnimator)
        return nullptr;

    // This may be an earlier replacement, whose pose the new one then takes over.
    const Transform& before = mAnimator->GetTransform();
    Transform& after = replacement->GetTransform();
    after.SetLocalPosition(before.LocalPosition());
    after.SetRotation(before.Rotation());
    after.SetLocalScale(before.LocalScale());
    // Remembered at the first replacement alone. If B replaces the chef's own A and then C
    // replaces B, this still holds A, which RestoreOwnModel must bring back.
    if (!mOwnRig)
        mOwnRig = mAnimator->Object();
    mOwnRig->SetActive(false);

    // A replacement before this one goes back only when nothing hangs on it any more.
    const auto animators = replacement->GetComponentsInChildren<Animator>(true);
    mAnimator = animators.empty() ? &replacement->AddComponent<Animator>() : animators.front();
    // From here the local variable holds the earlier replacement, or nothing the first time. It
    // lives until the return, while OnModelSwapped moves the contents to the new model.
    std::swap(mReplacement, replacement);
    if (replacement)
        replacement->GetTransform().SetParent(nullptr);
    OnModelSwapped();
    return mReplacement.Get();
}

// Logs an error and changes nothing when the main rig's node is missing; does nothing when the
// chef already wears his own model.
void MonoPlayer::ResumeModel()
{
    if (!transform->Find("Main_Scale/Rig_MainModel"))
        return Debugger::LogError("未找到Rig_MainModel");
    if (!mOwnRig)
        return;
    RestoreOwnModel();
    OnModelSwapped();
}

// A replacement's own points win; a missing group or an unknown name falls back to the base
// lookup.
Transform* MonoPlayer::GetBindPoint(std::string_view name)
{
    const BindPointGroup* const group = mReplacement ? mReplacement->GetComponent<BindPointGroup>() : nullptr;
    Transform* const point = group ? group->GetPoint(name) : nullptr;
    return point ? point : MonoContainer::GetBindPoint(name);
}

// Does nothing without a replacement, so rebinding and clearing may call it at any time. It does
// not renew the driver or AttachPoint; ResumeModel does that through OnModelSwapped.
void MonoPlayer::RestoreOwnModel()
{
    if (!mOwnRig)
        return;
    mOwnRig->SetActive(true);
    Animator* const own = std::exchange(mOwnRig, nullptr)->GetComponent<Animator>();
    // Carries the current state over, so that a chef who is running on the replacement goes on
    // running on his own rig.
    if (own && mAnimator)
        CopyAnimatorValues(*mAnimator, *own);
    mAnimator = own;

    // What the hands hold must not go into the pool with the replacement.
    for (const auto& content : Contents())
        if (content && content->transform && transform)
            content->transform->SetParent(transform.Get());
    mReplacement.Reset();
    // Must follow the reset: until then GetBindPoint would still answer with points of the
    // replacement.
    RefreshBindPoint();
}

// The order matters: AttachPoint must belong to the new model before the contents are placed
// again.
void MonoPlayer::OnModelSwapped()
{
    TakeAnimatorDriver();
    RefreshBindPoint();
    AttachPoint = GetBindPoint(BindPointType::AttachPoint);
    ResetContentsTransform();
    UpdateState();
}

void MonoPlayer::SetMaterial(const std::shared_ptr<Material>& material)
{
    for (const auto& renderer : mMeshRenderers)
        if (renderer)
            renderer->SetSharedMaterial(material);
}

void MonoPlayer::RestoreMaterials()
{
    // The exchange empties the list first, so a second call does nothing; renderers that are gone
    // meanwhile are skipped.
    for (CoveredRenderer& covered : std::exchange(mCoveredRenderers, {}))
        if (covered.renderer)
            covered.renderer->SetSharedMaterials(std::move(covered.materials));
}

void MonoPlayer::OnCameraHandle(Transform* target)
{
    CameraControl::Instance()->AttachLerp(target);
}

void MonoPlayer::PutContent(MonoMoveable& content, int handler, bool top)
{
    MonoContainer::PutContent(content, handler, top);
    MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::Item_PickUp0, PB_SoundVisibility::SELF, handler, false);
    UpdateState();
}

void MonoPlayer::TakeContent(MonoMoveable& content, int handler)
{
    MonoContainer::TakeContent(content, handler);
    UpdateState();
}

void MonoPlayer::ResetContentsTransform()
{
    MonoContainer::ResetContentsTransform();
    ResetFishingRodTransform();
}

void MonoPlayer::SetHandContentActive(bool active)
{
    for (const auto& content : Contents())
        if (content && content->sceneObject)
            content->sceneObject->SetActive(active);
}

void MonoPlayer::ResetAttachPointPosition(float x, float y, float z)
{
    if (AttachPoint)
        AttachPoint->SetLocalPosition({x, y, z});
}

// The values are kept by the driver of the current rig; an empty attachPoint leaves the previous
// one in force.
void MonoPlayer::ReplaceCutEffect(int resId, std::string_view attachPoint)
{
    if (!mPlayerAnimator)
        return;
    mPlayerAnimator->CutEffectResId = resId;
    if (!attachPoint.empty())
        mPlayerAnimator->CutEffectAttachPoint = attachPoint;
}

void MonoPlayer::ReplaceCutAudio(int resId)
{
    if (mPlayerAnimator)
        mPlayerAnimator->CutAudioResId = resId;
}

void MonoPlayer::ReplaceCutCritEffect(int resId)
{
    if (mPlayerAnimator)
        mPlayerAnimator->CutCritEffectResId = resId;
}

void MonoPlayer::AdjustCurrentSpeed(FP period)
{
    if (mPlayerAnimator)
        mPlayerAnimator->AdjustCurrentSpeed(period);
}

} // namespace brigade

/*
 * Carries what the views of movable objects share: model binding, theme and highlight, parent
 * links, progress bars, loop sounds, effects and the drop animation. SetBind gives the guid and
 * team that later lookups and theming use, MonoRebind attaches a model, and MonoReset prepares the
 * view for use. State changes then come in through the setters, many of which act just on a real
 * change. MonoRelease ends the view: it clears everything and then takes it out of the manager.
 */
#include "view/base/MonoMoveable.h"

#include "battle/entities/MoveableManager.h"
#include "core/Clock.h"
#include "events/EventViewToView.h"
#include "platform/animation/Animator.h"
#include "platform/scene/VectorMath.h"
#include "view/base/BattleDelays.h"
#include "view/base/DB_RES_CONST.h"
#include "view/base/MonoContainer.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointGroup.h"
#include "view/model/BindPointType.h"
#include "view/model/MaterialConfig.h"
#include "view/model/ThemeManager.h"
#include "view/scenery/TweenStationMoveWarning.h"
#include <algorithm>
#include <utility>

namespace brigade
{

// Must come before MonoReset, as LoadTheme hands mTeam to the materials.
void MonoMoveable::SetBind(int guid, Team team)
{
    BindGuid = guid;
    mTeam = team;
}

void MonoMoveable::MonoRebind(SceneObject& object)
{
    // The old model goes back to the pool as it came.
    if (Lighting)
        for (const auto& config : MaterialConfigs)
            if (config)
                config->OffHighlight();

    MonoPredictable::MonoRebind(object);
    mBindPointGroup = object.GetComponent<BindPointGroup>();
    const auto configs = object.GetComponentsInChildren<MaterialConfig>(true);
    MaterialConfigs.assign(configs.begin(), configs.end());
    const auto warnings = object.GetComponentsInChildren<TweenStationMoveWarning>(true);
    mMoveWarningConfigs.assign(warnings.begin(), warnings.end());
    // A first bind leaves theme and skin to MonoReset. On a later one Lighting still holds its
    // value, so AdjustSkin lights the new model if the old one was lit.
    if (Rebinded)
    {
        LoadTheme(ThemeManager::Instance()->CurrentTheme());
        AdjustSkin(false);
    }
    SetActiveSelf(true);
}

void MonoMoveable::MonoReset(KitchenUtensilState state)
{
    mViewRotation = {};
    mViewScale = {1, 1, 1};
    mProgressType = MonoProgressType::None;
    WorkingState = state;
    LoadTheme(ThemeManager::Instance()->CurrentTheme());
    AdjustSkin(false);
    PredictionReset();
}

void MonoMoveable::Update()
{
    if (!mDropping)
        return;
    const float deltaTime = Clock::DeltaTime();
    mDropTime -= deltaTime;
    // Once the time is used up the view stays as it is; mDropping remains set until MonoClear.
    if (mDropTime < 0)
        return;

    // The cap at 1 matters after a long frame: a product of 1.5 would carry the scale past
    // DropScaleEnd, while 1 lands on it.
    transform->SetLocalScale(Lerp(Scale(), DropScaleEnd, std::min(deltaTime * ScaleTweenSpeed, 1.0F)));
    const Vector3 above = transform->Parent() ? transform->Parent()->Position() : Position();
    AppendPosition({above.x, -DropDownSpeed * deltaTime, above.z});
}

void MonoMoveable::MonoRelease()
{
    ClearIcon();
    SetHighLight(false, false, nullptr);
    // A model of the scene stays where it is. After a stall, drop and removal come in one frame, before it has shrunk.
    if (mDropping && sceneObject)
        sceneObject->SetActive(false);
    MonoClear();
    // Last, because the registry owns the view and nothing here may touch it after its removal.
    MonoMoveableManager::Instance()->RemoveMoveable(BindGuid);
}

void MonoMoveable::MonoClear()
{
    PredictionClear();
    // Pending delays capture this view, so they are dropped before the state that they would use.
    BattleDelays::Instance()->Cancel(*this);
    StopAllLoopAudio();
    ClearProgress();
    // Named by class so that the override in MonoContainer doesn't run and pass the change on to
    // the contents. It must come before MaterialConfigs is cleared, since AdjustSkin reaches the
    // materials through that list.
    MonoMoveable::SetHighLight(false, false, nullptr);
    if (mMonoParent)
        mMonoParent->ForgetContent(*this);

    mTeam = Team::NoTeam;
    WorkingState = KitchenUtensilState::Idle;
    Working = false;
    mDropping = false;
    mMonoParent = nullptr;
    mMonoRoot = nullptr;
    MaterialConfigs.clear();
    // The loop runs over a list already taken out of the member, so the member is empty while the
    // warnings are put to rest.
    for (const auto& warning : std::exchange(mMoveWarningConfigs, {}))
        if (warning)
            warning->Rest();
    mOwnerProgressMulti.clear();
    mWaitToDestroyObjs.clear();
    mFx.Reset();
    MonoPredictable::MonoClear();
}

AbstractMoveable* MonoMoveable::LogicSelf() const
{
    return MoveableManager::Instance()->GetMoveable(BindGuid);
}

void MonoMoveable::Delay(FP milliseconds, std::function<void()> action)
{
    BattleDelays::Instance()->Add(*this, milliseconds, std::move(action));
}

MonoContainer* MonoMoveable::MonoParent() const
{
    return mMonoParent.Get();
}

MonoContainer* MonoMoveable::MonoRoot() const
{
    return mMonoRoot.Get();
}

void MonoMoveable::SetMonoRoot(MonoContainer* root)
{
    mMonoRoot = root;
}

void MonoMoveable::SetMonoParent(MonoContainer* parent, MonoContainer* root)
{
    mMonoParent = parent;
    mMonoRoot = root;
}

// With a parent, the local position, scale and rotation are set whatever worldPositionStays says;
// the flag decides whether gliding stops and how the transform is attached. Without one, the view
// is left where the transform puts it.
void MonoMoveable::SetParent(Transform* parent, bool worldPositionStays)
{
    if (!worldPositionStays)
        StopGliding();
    // Just the turn about y is kept for the next parent: a rotation of (30, 90, 0) is remembered
    // as (0, 90, 0), so a tilt is not carried over.
    if (!parent)
        mViewRotation = FromEuler({0, Rotation().y, 0});
    transform->SetParent(parent, worldPositionStays);
    if (!parent)
        return;

    SetLocalPosition({});
    transform->SetLocalScale(mViewScale);
    transform->SetRotation(mViewRotation);
}

void MonoMoveable::SetScale(Vector3 scale)
{
    // Remembered because SetParent applies it again on each new parent. The shrinking in Update
    // goes straight to the transform and leaves this value alone.
    mViewScale = scale;
    transform->SetLocalScale(scale);
}

bool MonoMoveable::OnActiveChanged(bool active)
{
    if (active == ActiveSelf())
        return false;
    SetActiveSelf(active);
    sceneObject->SetActive(active);
    return true;
}

bool MonoMoveable::ChangeWorking(bool working)
{
    // The exchange returns the old value, so the result is true just when the flag has really
    // changed.
    return std::exchange(Working, working) != working;
}

bool MonoMoveable::ChangeState(KitchenUtensilState state)
{
    return std::exchange(WorkingState, state) != state;
}

Transform* MonoMoveable::GetBindPoint(std::string_view name)
{
    // Without a group the result is null even if AttachPoint is set; the fallback below is for a
    // group that lacks the name. Callers have to handle null, as ShowPingEffect does.
    if (!mBindPointGroup)
        return nullptr;
    Transform* const point = mBindPointGroup->GetPoint(name);
    return point ? point : AttachPoint.Get();
}

void MonoMoveable::RefreshBindPoint()
{
    if (mBindPointGroup)
        mBindPointGroup->RefreshBindPoint();
}

void MonoMoveable::LoadTheme(const Theme* theme)
{
    for (const auto& config : MaterialConfigs)
        if (config)
            config->LoadTheme(theme, true, mTeam);
}

void MonoMoveable::AdjustSkin(bool forbidden)
{
    for (const auto& config : MaterialConfigs)
    {
        if (config && Lighting)
            config->OnHighlight(forbidden);
        else if (config)
            config->OffHighlight();
    }
}

void MonoMoveable::SetHighLight(bool highLight, bool forbidden, MonoContainer* /*mono*/)
{
    // The materials are touched just when highLight changes, so repeated calls with the same value
    // cost nothing.
    if (std::exchange(Lighting, highLight) != highLight)
        AdjustSkin(forbidden);
}

// Blue fills up and is over at 100, while red runs down and is over at 0. A bar that is over is
// cleared and not drawn again, unless the colour changes in the same call: going from blue at 40
// to red at 0 clears the blue bar and still sends one red update with 0. A second red 0 then
// clears that one.
void MonoMoveable::ResetProgress(FP progress, bool red)
{
    const MonoProgressType type = red ? MonoProgressType::Red : MonoProgressType::Blue;
    const bool changesColor = mProgressType != MonoProgressType::None && mProgressType != type;
    const bool isOver = red ? progress <= FP(0) : progress >= FP(100);
    if (changesColor || isOver)
        ClearProgress();
    if (changesColor || !isOver)
    {
        mProgressType = type;
        DispatchEvent(EventViewToView::EVT_UPDATE_SLIDER, transform.Get(), progress.AsFloat(), red);
    }
}

void MonoMoveable::ClearProgress()
{
    if (std::exchange(mProgressType, MonoProgressType::None) != MonoProgressType::None)
        DispatchEvent(EventViewToView::EVT_CLEAR_SLIDER, transform.Get());
}

// Points into the vector, so the result must not be kept across a push_back or a clear.
MonoMoveable::OwnerProgress* MonoMoveable::FindOwnerProgress(int guidOwner)
{
    const auto found = std::ranges::find(mOwnerProgressMulti, guidOwner, &OwnerProgress::owner);
    return found == mOwnerProgressMulti.end() ? nullptr : &*found;
}

void MonoMoveable::ResetOwnerProgress(int guidOwner, FP progress, bool /*red*/)
{
    // The value is stored for each owner, watched or not, so that ResendOwnerProgress can show it
    // when the view switches to that player.
    if (OwnerProgress* const kept = FindOwnerProgress(guidOwner))
        kept->value = progress;
    else
        mOwnerProgressMulti.push_back({guidOwner, progress});
    if (MonoMoveableManager::Instance()->CheckLookPlayer(guidOwner))
        ResendOwnerProgress(guidOwner);
}

void MonoMoveable::ResendOwnerProgress(int guidOwner)
{
    if (const OwnerProgress* const kept = FindOwnerProgress(guidOwner))
        ResetProgress(kept->value, false);
}

void MonoMoveable::RemoveOwnerProgress(int guidOwner)
{
    if (FindOwnerProgress(guidOwner))
        ClearProgress();
}

void MonoMoveable::ChangeLoopAudio(KitchenUtensilState state, int soundResId)
{
    MonoSoundManager& sounds = *MonoSoundManager::Instance();
    // There is one loop for each state, and just the one of this state is replaced. A state
    // outside the array makes at() throw.
    Handle<AudioSource>& loop = mLoopAudios.at(static_cast<int>(state));
    sounds.StopSound(loop);
    loop = sounds.PlaySound(soundResId, true);
}

void MonoMoveable::StopAllLoopAudio()
{
    for (Handle<AudioSource>& loop : mLoopAudios)
        MonoSoundManager::Instance()->StopSound(std::exchange(loop, nullptr));
}

void MonoMoveable::ChangeFx(int id)
{
    // The old effect goes first in each case, so an id of 0 or less simply removes it.
    mFx.Reset();
    if (id > 0)
        mFx = PooledObject(id, AttachPoint.Get());
}

void MonoMoveable::ChangeAnimation(std::string_view name)
{
    if (mAnimator)
        mAnimator->SetTrigger(name);
}

void MonoMoveable::OnDrop(float deadSecond)
{
    // A repeated drop must not restart the countdown that Update is running.
    if (mDropping)
        return;
    ClearIcon();
    mDropping = true;
    mDropTime = deadSecond;
}

void MonoMoveable::DestroyDelay(PooledObject object, FP time)
{
    if (!object)
        return;
    // Read before the move, which leaves the parameter empty. The id finds the object again later,
    // when its index may have shifted because others were removed.
    const int id = object->InstanceId();
    mWaitToDestroyObjs.push_back(std::move(object));
    const auto isDue = [id](const PooledObject& waiting) { return !waiting || waiting->InstanceId() == id; };
    // The time is in milliseconds of battle time. MonoClear cancels this delay and empties the
    // list, so an object waiting there is let go early.
    Delay(time, [this, isDue] { std::erase_if(mWaitToDestroyObjs, isDue); });
}

void MonoMoveable::ShowPingEffect(Team team)
{
    Transform* parent = GetBindPoint(BindPointType::PingAimRoot);
    // Tries the ping point, then the attach point, and at last the view's own transform, so that
    // the effect has a parent even on a model without bind points.
    if (!parent)
        parent = AttachPoint ? AttachPoint.Get() : transform.Get();
    DestroyDelay(PooledObject(DB_RES_CONST::PFB_EFF_aim_buff, parent), 3000);
    MonoSoundManager::Instance()->PlaySound(DB_RES_CONST::ping_point, PB_SoundVisibility::SELF_TEAM,
                                            static_cast<int>(team), false);
}

void MonoMoveable::ShowMoveWarning(int stepType, int warningTime)
{
    for (const auto& warning : mMoveWarningConfigs)
        if (warning)
            warning->OnStationMoveWarning(stepType, warningTime);
}

void MonoMoveable::OnShowDialogTips(std::string_view tips)
{
    // The text is borrowed from the caller, so a receiver that keeps it beyond the call has to
    // copy it.
    DispatchEvent(EventViewToView::EVT_BATTLE_DIALOG_TIPS, transform.Get(), tips);
}

void MonoMoveable::OnShowDialogImageTips(std::string_view tips, int img)
{
    DispatchEvent(EventViewToView::EVT_BATTLE_DIALOG_TIPS_IMAGE, transform.Get(), tips, img);
}

} // namespace brigade

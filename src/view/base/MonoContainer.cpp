/*
 * Keeps the list of views that a container holds in step with the scene hierarchy, and plays the
 * container's working sounds. Putting and taking change the list, the transform's parent and the
 * content's links to its parent and root together. Binding a new model carries the contents over
 * to the new attach point. The working loop is remembered along with whether its team was watched,
 * so that it can be started or ended later when the watched team changes.
 */
#include "view/base/MonoContainer.h"

#include "battle/entities/AbstractContainer.h"
#include "battle/entities/MoveableManager.h"
#include "events/EventViewToView.h"
#include "platform/animation/Animator.h"
#include "view/flow/MonoMoveableManager.h"
#include "view/flow/MonoSoundManager.h"
#include "view/model/BindPointType.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{
namespace
{

/// Whether a view is the other one, or holds it however deeply.
bool IsOrHolds(const MonoMoveable* view, const MonoMoveable& other)
{
    // The cast gives null for a view that holds nothing, which ends the recursion there.
    // ListContent refuses cycles, so the walk down the contents comes to an end.
    const auto* const container = dynamic_cast<const MonoContainer*>(view);
    return view == &other || (container && std::ranges::any_of(container->Contents(), [&](const auto& content)
                                                               { return IsOrHolds(content.Get(), other); }));
}

} // namespace

MonoContainer::MonoContainer(ContainerType type) : _containerType(type)
{
    _contents.reserve(1);
}

void MonoContainer::MonoRebind(SceneObject& object)
{
    // The contents must not go to the pool with the old model, nor the attach point stay on it.
    if (transform)
    {
        for (const auto& content : _contents)
            if (content)
                content->transform->SetParent(nullptr);
        // GetBindPoint falls back to AttachPoint when the new model lacks the point, and would
        // then return one on the old model.
        AttachPoint = nullptr;
    }

    MonoMoveable::MonoRebind(object);
    AttachPoint = GetAttachPoint();
    ResetContentsTransform();

    if (const Transform* const rig = transform->Find("Main_Scale/Rig_MainModel"))
        mAnimator = rig->GetComponent<Animator>();
    else
    {
        // Without that rig node, the first animator found in the model serves, or null if there is
        // none.
        const auto animators = object.GetComponentsInChildren<Animator>(true);
        mAnimator = animators.empty() ? nullptr : animators.front();
    }
}

void MonoContainer::MonoReset(KitchenUtensilState state)
{
    MonoMoveable::MonoReset(state);
    // A container starts as its own root, and hands its root on to what is put into it. When
    // SetMonoParent gives it a parent, the root passed there takes the place of this one.
    SetMonoRoot(this);
}

void MonoContainer::MonoClear()
{
    StopAllSound();
    // Set by hand so that ClearProgress in the base finds no bar and doesn't send the clear event
    // a second time.
    mProgressType = MonoProgressType::None;
    DispatchEvent(EventViewToView::EVT_CLEAR_SLIDER, transform.Get());

    // Contents that outlive their container must not go to the pool with its model.
    for (const auto& content : _contents)
        if (content && content->transform && content->MonoParent() == this)
        {
            // The links are cut here without TakeContent, which would erase from the list during
            // the loop. Contents that name another parent by now are left alone.
            content->transform->SetParent(nullptr);
            content->SetMonoParent(nullptr, nullptr);
        }
    MonoMoveable::MonoClear();
}

bool MonoContainer::ChangeState(KitchenUtensilState state)
{
    // Setting the same state again reports no change and leaves its sounds running. Start the
    // sounds of a new state after this call, or they are stopped with the old ones.
    const bool hasChanged = MonoMoveable::ChangeState(state);
    if (hasChanged)
        StopAllSound();
    return hasChanged;
}

void MonoContainer::ClearIcon()
{
    for (const auto& content : _contents)
        if (content)
            content->ClearIcon();
}

void MonoContainer::SetHighLight(bool highLight, bool forbidden, MonoContainer* mono)
{
    MonoMoveable::SetHighLight(highLight, forbidden, mono);
    for (const auto& content : _contents)
        if (content)
            content->SetHighLight(highLight, forbidden, mono);
}

Transform* MonoContainer::GetAttachPoint()
{
    return GetBindPoint(BindPointType::AttachPoint);
}

void MonoContainer::ResetContentsTransform()
{
    for (const auto& content : _contents)
    {
        if (!content)
            continue;
        content->SetParent(AttachPoint.Get(), false);
        content->SetMonoParent(this, MonoRoot());
    }
}

void MonoContainer::PutContent(MonoMoveable& content, int /*handler*/, bool top)
{
    // Comes first because it may throw, and the content's parent and prediction are then still
    // untouched.
    ListContent(content, top);
    if (IsConveyor)
        content.SetPredictionEnable(true);
    else
        content.ClearPredictionData();
    content.SetParent(AttachPoint.Get(), IsConveyor);
    content.SetMonoParent(this, MonoRoot());
    // The content takes over the container's present highlight, since SetHighLight reached just
    // the contents listed at that time.
    content.SetHighLight(Lighting, false, nullptr);
}

void MonoContainer::TakeContent(MonoMoveable& content, int /*handler*/)
{
    if (IsConveyor)
        content.SetPredictionEnable(false);
    else
        content.ClearPredictionData();
    content.SetParent(nullptr, true);
    content.SetMonoParent(nullptr, nullptr);
    ForgetContent(content);
}

void MonoContainer::ListContent(MonoMoveable& content, bool top)
{
    // Only a script can ask for this.
    if (IsOrHolds(&content, *this))
        throw std::invalid_argument("a container cannot be put into itself");
    // The back of the list is the top: with [A, B], adding C on top gives [A, B, C], and otherwise
    // [C, A, B].
    _contents.insert(top ? _contents.end() : _contents.begin(), content);
}

void MonoContainer::ForgetContent(const MonoMoveable& content)
{
    std::erase_if(_contents, [&](const auto& listed) { return listed.Get() == &content; });
}

int MonoContainer::Capacity() const
{
    const AbstractContainer* const container = MoveableManager::Instance()->GetContainer(BindGuid);
    return container ? container->Capacity() : 0;
}

void MonoContainer::PlayStartLoopSound(KitchenUtensilState state, int startAudio, int workingAudio)
{
    const bool isWatched = MonoMoveableManager::Instance()->CheckLookSameTeam(BindGuid);
    // Recorded even when the team isn't watched, so that RefreshWorkingSound can start the loop
    // later.
    mWorkingSound = {state, workingAudio, isWatched};
    if (!isWatched || startAudio < 1)
    {
        // Whoever may hear it, the loop before ends, and one that was yet to start never does.
        mWorkingAudioTimer.Cancel();
        ChangeLoopAudio(state, isWatched ? workingAudio : 0);
        return;
    }

    MonoSoundManager::Instance()->PlaySound(startAudio, false);
    // The timer is a member and is cancelled when it is destroyed, so the captured this can't
    // outlive the container.
    mWorkingAudioTimer.Start(0.5F, [this, state, workingAudio] { ChangeLoopAudio(state, workingAudio); });
}

void MonoContainer::PlaySound(KitchenUtensilState /*state*/, int soundResId)
{
    if (MonoMoveableManager::Instance()->CheckLookSameTeam(BindGuid))
        MonoSoundManager::Instance()->PlaySound(soundResId, false);
}

void MonoContainer::StopAllSound()
{
    StopAllLoopAudio();
    mWorkingAudioTimer.Cancel();
    // With the resource id back at 0, RefreshWorkingSound has nothing to bring back.
    mWorkingSound = {};
}

void MonoContainer::RefreshWorkingSound()
{
    // A copy, because PlayStartLoopSound overwrites mWorkingSound. The start sound is passed as 0,
    // so the loop begins at once without it.
    const auto [state, resId, wasWatched] = mWorkingSound;
    if (resId > 0 && wasWatched != MonoMoveableManager::Instance()->CheckLookSameTeam(BindGuid))
        PlayStartLoopSound(state, 0, resId);
}

} // namespace brigade

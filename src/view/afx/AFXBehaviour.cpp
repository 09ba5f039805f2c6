/*
 * Runs the clips of an effect on one clock. AddClip files a clip in mFxAll and then starts it,
 * queues it or leaves it unstarted; Update moves due clips from the queue to mPlayingClips,
 * advances them and stops those past their end. Clearing works from mFxAll, whichever list a clip
 * has reached. Independently of the clock, each changed renderer has a stack of material entries,
 * to which material clips add and from which they remove their own.
 */
#include "view/afx/AFXBehaviour.h"

#include "core/Clock.h"
#include "platform/animation/Animator.h"
#include "platform/scene/EngineRandom.h"
#include "platform/scene/Transform.h"
#include "view/afx/AFXClips.h"
#include <algorithm>
#include <cmath>
#include <stdexcept>

namespace brigade
{

namespace
{

constexpr float ShortestClip = 1e-5F;
// Above the 0 of a renderer's own materials, so that an animation's change shows over them.
constexpr int AnimationMaterialPriority = 1;

// Marked as not returning so that hooks with a result can end in this call without a return
// statement.
[[noreturn]] void ThrowMissingHook()
{
    throw std::logic_error("This effect player has no resources: use an AFXSceneBehaviour");
}

} // namespace

void AFXBehaviour::Awake()
{
    const auto animators = Object().GetComponentsInChildren<Animator>(!Object().ActiveInHierarchy());
    AfxAnimator = animators.empty() ? nullptr : animators.front();
}

// The loops go by index and hold their clip, since a clip may disable the player and so clear the lists.
void AFXBehaviour::Update()
{
    const float deltaTime = Clock::DeltaTime();
    mElapsedTime += deltaTime;

    // The queue is sorted, so the first clip that is not yet due ends the loop: at 0.5 s, clips
    // set for 0.2 and 0.4 start and one set for 0.7 stays.
    while (!mWaitPlayClips.empty() && mWaitPlayClips.front()->StartTime <= mElapsedTime)
    {
        auto clip = std::move(mWaitPlayClips.front());
        // Removed before it starts, because Start may clear the queue and the erase would then
        // have nothing valid to remove.
        mWaitPlayClips.erase(mWaitPlayClips.begin());
        StartClip(std::move(clip));
    }

    for (const auto& clip : mPlayingClips)
        clip->Update(deltaTime);
    for (std::size_t i = 0; i < mPlayingClips.size(); ++i)
        if (const auto clip = mPlayingClips[i]; clip->EndTime() <= mElapsedTime)
            clip->Stop();
    // Also drops material clips that RevertMaterial has stopped, since it does not touch
    // mPlayingClips itself.
    std::erase_if(mPlayingClips, [](const auto& clip) { return clip->Done(); });

    if (const auto animation = mCurAnimClip; animation && animation->EndTime() <= mElapsedTime)
    {
        animation->Stop();
        OnAnimationEnd(mAnimName);
    }
}

void AFXBehaviour::PlayAnimation(const PB_AFXData::PB_AFXAnimation& animation)
{
    // Has to come first: it resets the clock and stops what was scheduled, which would include the
    // clips added below. Without an animator it does neither, and the new clips join those already
    // on the clock.
    PlayOnlyAnimation(animation.name(), false);
    for (const auto& record : animation.actives())
        PlayActive(record);
    for (const auto& record : animation.fxs())
        PlayFx(record);
    for (const auto& record : animation.materials())
        PlayChangeMaterial(record, AnimationMaterialPriority);
    for (const auto& record : animation.scales())
        PlayScale(record);
    for (const auto& record : animation.audios())
        PlayAudio(record);
}

void AFXBehaviour::PlayOnlyAnimation(const std::string& name, bool force)
{
    if (!AfxAnimator)
        return;
    ClearAnimation();
    // Kept out of AddClip, which would never start a clip of length 0; an animation without an
    // override has that length, yet its trigger must still be set.
    mCurAnimClip = std::make_shared<AFXBehaviourClipAnim>(*this, name, force);
    mAnimName = name;
    mCurAnimClip->Start();
}

void AFXBehaviour::PlayActive(const PB_AFXData::PB_AFXActive& record)
{
    AddClip(std::make_shared<AFXBehaviourClipActive>(*this, record));
}

void AFXBehaviour::PlayFx(const PB_AFXData::PB_AFXEffect& record)
{
    AddClip(std::make_shared<AFXBehaviourClipFx>(*this, record));
}

void AFXBehaviour::PlayScale(const PB_AFXData::PB_AFXScale& record)
{
    AddClip(std::make_shared<AFXBehaviourClipScale>(*this, record));
}

void AFXBehaviour::PlayAudio(const PB_AFXData::PB_AFXAudio& record)
{
    AddClip(std::make_shared<AFXBehaviourClipAudio>(*this, record));
}

void AFXBehaviour::PlayAudio(const PB_AFXData::PB_AFXRandomAudio& record)
{
    AddClip(std::make_shared<AFXBehaviourClipRandomAudio>(*this, record));
}

int AFXBehaviour::PlayChangeMaterial(const PB_AFXData::PB_AFXChangeMaterial& record, int priority)
{
    const auto clip = std::make_shared<AFXBehaviourClipChangeMaterial>(*this, record, priority);
    AddClip(clip);
    // The id also works while the clip is still waiting; RevertMaterial then takes it out of the
    // queue.
    return clip->InstanceID;
}

int AFXBehaviour::ChangeMaterial(const std::string& node, bool changeChild, const std::string& materialName,
                                 int priority)
{
    if (!GetTransform().Find(node))
        return -1;
    PB_AFXData::PB_AFXChangeMaterial record;
    record.set_name(node);
    record.set_changechild(changeChild);
    record.add_materials(materialName);
    const auto change = std::make_shared<AFXBehaviourClipChangeMaterial>(*this, record, priority);
    // Started directly and kept in its own list, so that no end time is checked and ClearAnimation
    // does not reach it. Only RevertMaterial and Clear stop it.
    mLastingChanges.push_back(change);
    change->Start();
    return change->InstanceID;
}

bool AFXBehaviour::RevertMaterial(int changeId)
{
    for (Clips* const clips : {&mLastingChanges, &mFxAll})
    {
        const auto found = std::ranges::find(*clips, changeId, &AFXBehaviourClip::InstanceID);
        // Ids are shared by all kinds of clip, so the cast turns down an id that belongs to
        // another kind.
        if (found == clips->end() || !dynamic_cast<AFXBehaviourClipChangeMaterial*>(found->get()))
            continue;
        // This copy keeps the clip alive past the erase, until Stop has put the materials back.
        const auto change = *found;
        clips->erase(found);
        // Left in the queue, the clip would still start later, and as it is already done, no
        // second Stop would revert its materials.
        std::erase(mWaitPlayClips, change);
        change->Stop();
        return true;
    }
    return false;
}

void AFXBehaviour::AddClip(std::shared_ptr<AFXBehaviourClip> clip)
{
    if (!clip)
        return;
    // Filed before the checks, so that even a clip that never starts gets its Stop when the player
    // is cleared.
    mFxAll.push_back(clip);
    // The negated comparison also turns down a NaN start time, which would upset the order of the
    // queue.
    if (std::abs(clip->Duration) < ShortestClip || !(clip->StartTime >= 0))
        return;
    if (clip->StartTime == 0)
        return StartClip(std::move(clip));

    // Among equal start times the newest goes first: with 0.2 and 0.5 waiting, another 0.5 is
    // placed between them.
    const auto place = std::ranges::lower_bound(mWaitPlayClips, clip->StartTime, {}, &AFXBehaviourClip::StartTime);
    mWaitPlayClips.insert(place, std::move(clip));
}

void AFXBehaviour::StartClip(std::shared_ptr<AFXBehaviourClip> clip)
{
    // Listed before it starts: if Start clears the player, the clip is removed with the others
    // instead of being added afterwards. The parameter keeps it alive meanwhile.
    mPlayingClips.push_back(clip);
    clip->Start();
}

void AFXBehaviour::Clear()
{
    ClearAnimation();
    for (const auto& change : std::exchange(mLastingChanges, {}))
        change->Stop();
}

void AFXBehaviour::ClearAnimation()
{
    mElapsedTime = 0;
    // Neither list needs stops of its own, because whatever enters them was filed in mFxAll first.
    mWaitPlayClips.clear();
    mPlayingClips.clear();
    // The exchange empties the member before the first Stop, so a Stop that leads back here cannot
    // alter the list being walked.
    for (const auto& clip : std::exchange(mFxAll, {}))
        clip->Stop();
}

void AFXBehaviour::AnimationStop(const std::string& /*name*/)
{
    EndClips(&AFXBehaviourClip::IsAnimStopStop);
}

void AFXBehaviour::OnAnimationEnd(const std::string& /*name*/)
{
    EndClips(&AFXBehaviourClip::IsAnimEndStop);
}

void AFXBehaviour::EndClips(bool AFXBehaviourClip::*flag)
{
    const auto isFlagged = [flag](const auto& clip) { return (*clip).*flag; };
    // Waiting clips have nothing to undo yet, so they are dropped without a Stop; they remain in
    // mFxAll and get it at the next clear.
    std::erase_if(mWaitPlayClips, isFlagged);
    for (std::size_t i = 0; i < mPlayingClips.size(); ++i)
        if (const auto clip = mPlayingClips[i]; isFlagged(clip))
            clip->Stop();
    std::erase_if(mPlayingClips, isFlagged);
}

AFXBehaviour::MaterialStack* AFXBehaviour::FindStack(const Renderer& renderer)
{
    const auto stack =
        std::ranges::find(mMaterialStacks, &renderer, [](const auto& own) { return own.renderer.Get(); });
    // Points into the vector, so it holds only until another stack is added.
    return stack == mMaterialStacks.end() ? nullptr : &*stack;
}

void AFXBehaviour::ChangeMaterial(Renderer& renderer, std::shared_ptr<const ChangeMaterialInfo> info)
{
    MaterialStack* stack = FindStack(renderer);
    if (!stack)
    {
        // The renderer's present materials become an entry of priority 0 and time 0. It is not
        // handed out, so nobody can revert it and the stack never runs empty.
        const auto own =
            std::make_shared<const ChangeMaterialInfo>(ChangeMaterialInfo{0, 0, renderer.SharedMaterials()});
        stack = &mMaterialStacks.emplace_back(MaterialStack{renderer, {own}});
    }

    const auto rank = [](const auto& entry) { return std::pair(entry->Priority, entry->Time); };
    // Finds the first entry that does not rank higher. With (1, 8.0) and (0, 0) in the stack, (1,
    // 9.5) goes to the front and is shown, while (0, 9.5) goes between them and leaves the
    // renderer as it is.
    const auto place = std::ranges::lower_bound(stack->entries, rank(info), std::greater<>(), rank);
    if (place == stack->entries.begin())
        renderer.SetSharedMaterials(info->Materials);
    stack->entries.insert(place, std::move(info));
}

bool AFXBehaviour::RevertMaterial(Renderer& renderer, const ChangeMaterialInfo& info)
{
    MaterialStack* const stack = FindStack(renderer);
    if (!stack)
        return false;
    // Read before the erase, which may bring another entry to the front. Removing a hidden entry
    // does not change what is shown.
    const bool wasShown = stack->entries.front().get() == &info;
    if (std::erase_if(stack->entries, [&](const auto& entry) { return entry.get() == &info; }) == 0)
        return false;
    if (wasShown)
        renderer.SetSharedMaterials(stack->entries.front()->Materials);
    return true;
}

float AFXBehaviour::GetAnimationLength(const Animator& animator, std::string_view name)
{
    if (animator.Controller())
        for (const auto& replaced : animator.Controller()->Overrides())
            if (replaced.name == name)
                return replaced.clip ? replaced.clip->Length() : 0;
    return 0;
}

float AFXBehaviour::GetBindAnimLength(std::string_view name) const
{
    return AfxAnimator ? GetAnimationLength(*AfxAnimator, name) : 0;
}

PB_AFXData::PB_AFXKeyframe AFXBehaviour::KeyframeToPB(const Keyframe& key)
{
    PB_AFXData::PB_AFXKeyframe record;
    record.set_time(key.time);
    record.set_value(key.value);
    record.set_intangent(key.inTangent);
    record.set_outtangent(key.outTangent);
    record.set_inweight(key.inWeight);
    record.set_outweight(key.outWeight);
    record.set_weightedmode(static_cast<int>(key.weightedMode));
    record.set_tangentmode(key.tangentMode);
    return record;
}

Keyframe AFXBehaviour::KeyframeToEngine(const PB_AFXData::PB_AFXKeyframe& key)
{
    // Matched to Keyframe's fields by position, so this order must follow the struct's.
    return {key.time(),
            key.value(),
            key.intangent(),
            key.outtangent(),
            key.inweight(),
            key.outweight(),
            static_cast<WeightedMode>(key.weightedmode()),
            key.tangentmode()};
}

SceneObject* AFXBehaviour::CreateSceneObject(const std::string& /*name*/)
{
    ThrowMissingHook();
}

void AFXBehaviour::ReleaseSceneObject(SceneObject& /*object*/)
{
    ThrowMissingHook();
}

std::shared_ptr<Material> AFXBehaviour::CreateMaterial(const std::string& /*name*/)
{
    ThrowMissingHook();
}

std::shared_ptr<AudioClip> AFXBehaviour::CreateAudioClip(const std::string& /*name*/)
{
    ThrowMissingHook();
}

AudioSource* AFXBehaviour::PlayAudioClip(const std::shared_ptr<AudioClip>& /*clip*/, float /*volume*/,
                                         float /*fadeInTime*/)
{
    // Does not throw, unlike the hooks above: the audio clip accepts a null source and then has
    // nothing to stop.
    return nullptr;
}

int AFXBehaviour::RandomRange(int min, int max)
{
    return EngineRandom::Range(min, max);
}

} // namespace brigade

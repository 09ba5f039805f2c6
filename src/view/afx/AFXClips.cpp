/*
 * Gives each kind of clip its effect. Start applies it, through the player's hooks or on nodes
 * found by name below the player, and keeps what OnStop needs to take it back. As a clip may be
 * stopped without having started, each OnStop here has to cope with members that Start never
 * filled. A node that is not found makes the clip do nothing.
 */
#include "view/afx/AFXClips.h"

#include "core/Clock.h"
#include "core/Debugger.h"
#include "platform/animation/Animator.h"
#include "platform/audio/AudioSource.h"
#include "platform/render/MeshRenderer.h"
#include "platform/scene/Transform.h"
#include "platform/scene/VectorMath.h"
#include "view/art/FollowPosition.h"
#include "view/art/FollowRotation.h"

namespace brigade
{

namespace
{

Vector3 VectorOf(const PB_AFXData::PB_AFXVector& vector)
{
    return {vector.x(), vector.y(), vector.z()};
}

/// An axis without keys holds the scale 1.
AnimationCurve ScaleCurveOf(const google::protobuf::RepeatedPtrField<PB_AFXData::PB_AFXKeyframe>& records)
{
    std::vector<Keyframe> keys;
    for (const auto& record : records)
        keys.push_back(AFXBehaviour::KeyframeToEngine(record));
    if (keys.empty())
        keys.push_back({.value = 1});
    return AnimationCurve(std::move(keys));
}

/// Answers the follower when it had to be added.
template <class Follower>
Component* Follow(SceneObject& object, Transform& target, Vector3 offset)
{
    // A follower already on the object is reused and merely given a new target; the null answer
    // then tells the caller that it is not the one to destroy it.
    Follower* const own = object.GetComponent<Follower>();
    Follower& follower = own ? *own : object.AddComponent<Follower>();
    follower.SetFollowTarget(&target, offset);
    return own ? nullptr : &follower;
}

} // namespace

AFXBehaviourClipAnim::AFXBehaviourClipAnim(AFXBehaviour& player, std::string animName, bool force)
    : AFXBehaviourClip(player), mAnimName(std::move(animName)), mIsForce(force)
{
    // There is no record to take times from: the start stays 0 and the length is that of the
    // animator's override, or 0 without one.
    Duration = player.GetBindAnimLength(mAnimName);
}

void AFXBehaviourClipAnim::Start()
{
    // The animator is not checked here because PlayOnlyAnimation, which makes this clip, returns
    // early without one.
    if (mIsForce)
        Afx.AfxAnimator->Play(std::string_view(mAnimName));
    else
        Afx.AfxAnimator->SetTrigger(std::string_view(mAnimName));
}

AFXBehaviourClipActive::AFXBehaviourClipActive(AFXBehaviour& player, const PB_AFXData::PB_AFXActive& record)
    : AFXBehaviourClip(player, record), mTransform(player.GetTransform().Find(record.name())), mActive(record.active())
{
    // Only reports the clash: mTransform stays set, so the node is switched all the same.
    if (mTransform && mTransform->GetComponent<AFXBehaviour>())
        Debugger::LogError("[Error] " + record.name() + " Cannot be use  AFXBehaviourClipActive !!! ");
}

void AFXBehaviourClipActive::Switch(bool active)
{
    if (mTransform)
        mTransform->Object().SetActive(active);
}

void AFXBehaviourClipFx::Start()
{
    mFx = Afx.CreateSceneObject(mPb.name());
    if (!mFx)
        return;

    Transform& owner = Afx.GetTransform();
    Transform& effect = mFx->GetTransform();
    Transform* const bone = owner.Find(mPb.attachbone());
    const Vector3 position = VectorOf(mPb.position());
    const Vector3 rotation = VectorOf(mPb.rotation());
    // With both flags the effect becomes a child of the bone, or of the player if there is no
    // bone, and moves with it. Otherwise it is placed in world space beside the player, and a
    // follower is attached for the single flag that is set.
    if (mPb.positionbybone() && mPb.rotationbybone())
    {
        effect.SetParent(bone ? bone : &owner);
        effect.SetLocalPosition(position);
        effect.SetLocalEulerAngles(rotation);
    }
    else
    {
        effect.SetParent(owner.Parent());
        // With the bone at (1, 2, 0) and an offset of (0, 1, 0) the effect starts at (1, 3, 0);
        // the offset is not turned with the bone. Without a bone the offset itself is the world
        // position.
        effect.SetPosition(bone ? bone->Position() + position : position);
        effect.SetEulerAngles(rotation);
        if (bone && mPb.positionbybone())
            mFollower = Follow<FollowPosition>(*mFx, *bone, position);
        else if (bone && mPb.rotationbybone())
            mFollower = Follow<FollowRotation>(*mFx, *bone, rotation);
    }
    // Comes after SetParent in both branches, because a local scale is relative to the parent.
    effect.SetLocalScale(VectorOf(mPb.scale()));
}

void AFXBehaviourClipFx::OnStop()
{
    // The instance's next user must not find it following this bone.
    if (mFollower)
        mFollower->Destroy();
    if (mFx)
        Afx.ReleaseSceneObject(*mFx);
}

void AFXBehaviourClipChangeMaterial::Start()
{
    const Transform* const node = Afx.GetTransform().Find(mPb.name());
    if (!node)
        return;

    // One entry serves all the renderers. OnStop hands back this same object, since the player
    // finds entries by address and not by content.
    mEntry = std::make_shared<ChangeMaterialInfo>();
    mEntry->Priority = mPriority;
    mEntry->Time = static_cast<float>(Clock::Time());
    for (const std::string& path : mPb.materials())
        mEntry->Materials.push_back(Afx.CreateMaterial(path));

    const SceneObject& object = node->Object();
    for (Renderer* const renderer :
         mPb.changechild() ? object.GetComponentsInChildren<MeshRenderer>() : object.GetComponents<MeshRenderer>())
    {
        mRenderers.push_back(renderer);
        Afx.ChangeMaterial(*renderer, mEntry);
    }
}

void AFXBehaviourClipChangeMaterial::OnStop()
{
    // A clip that never started has no renderers here, so the null mEntry is not read.
    for (const auto& renderer : mRenderers)
        if (renderer)
            Afx.RevertMaterial(*renderer, *mEntry);
    mEntry.reset();
}

AFXBehaviourClipScale::AFXBehaviourClipScale(AFXBehaviour& player, const PB_AFXData::PB_AFXScale& record)
    : AFXBehaviourClip(player, record), mNodeName(record.nodename()), mCurveX(ScaleCurveOf(record.scalexkeys())),
      mCurveY(ScaleCurveOf(record.scaleykeys())), mCurveZ(ScaleCurveOf(record.scalezkeys()))
{
}

void AFXBehaviourClipScale::Start()
{
    mTransform = Afx.GetTransform().Find(mNodeName);
    if (mTransform)
        mPreScale = mTransform->LocalScale();
}

void AFXBehaviourClipScale::Update(float deltaTime)
{
    // A stopped clip must not write again, since OnStop has already put the old scale back.
    if (!mTransform || Done())
        return;
    // The curves are read over the clip's share from 0 to 1: 0.5 s into a clip of 2 s reads them
    // at 0.25. AddClip starts no clip with a length near 0, which keeps this division valid.
    const float time = mDelta / Duration;
    mTransform->SetLocalScale({mCurveX.Evaluate(time), mCurveY.Evaluate(time), mCurveZ.Evaluate(time)});
    mDelta += deltaTime;
}

void AFXBehaviourClipScale::OnStop()
{
    // Only Start sets mTransform, so a clip that never started does not write a scale it has not
    // saved.
    if (mTransform)
        mTransform->SetLocalScale(mPreScale);
}

// Creates the sound together with the clip, so Start has only to play it. The constructor for
// random sounds leaves mClip unset, as the choice is made in Start.
AFXBehaviourClipAudio::AFXBehaviourClipAudio(AFXBehaviour& player, const PB_AFXData::PB_AFXAudio& record)
    : AFXBehaviourClip(player, record), mClip(player.CreateAudioClip(record.audiopath())), mVolume(record.volume()),
      mFadeInTime(record.fadeintime()), mFadeOutTime(record.fadeouttime())
{
}

AFXBehaviourClipAudio::AFXBehaviourClipAudio(AFXBehaviour& player, const PB_AFXData::PB_AFXRandomAudio& record)
    : AFXBehaviourClip(player, record), mVolume(record.volume()), mFadeInTime(record.fadeintime()),
      mFadeOutTime(record.fadeouttime())
{
}

void AFXBehaviourClipAudio::Start()
{
    mSource = Afx.PlayAudioClip(mClip, mVolume, mFadeInTime);
}

void AFXBehaviourClipAudio::OnStop()
{
    // A source that has finished may be playing another's sound by now.
    if (mSource && mSource->Clip() == mClip)
        Afx.StopAudioClip(*mSource, mFadeOutTime);
}

void AFXBehaviourClipRandomAudio::Start()
{
    // With no paths there is no index to draw; mSource is then left unset and the stop does
    // nothing.
    if (mPaths.empty())
        return;
    // Must be set before the base Start, which plays mClip; OnStop later compares the source's
    // sound with it.
    mClip = Afx.CreateAudioClip(mPaths.at(Afx.RandomRange(0, static_cast<int>(mPaths.size()))));
    AFXBehaviourClipAudio::Start();
}

} // namespace brigade

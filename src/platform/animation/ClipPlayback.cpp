/*
 * Plays a clip on an object by turning elapsed seconds into normalised time, applying the sampled
 * pose and then sending the events passed since the previous call.
 */
#include "platform/animation/ClipPlayback.h"

#include "platform/animation/AnimationEventHandler.h"

namespace brigade
{

// The members are initialised in the order of their declaration: the clip is bound to the rig
// before the rest pose is copied.
ClipPlayback::ClipPlayback(std::shared_ptr<const AnimationClip> clip, SceneObject& animated)
    : mClip(std::move(clip)), mAnimated(animated), mBinding(mRig.Bind(animated.GetTransform(), *mClip)),
      mPose(mRig.RestPose())
{
}

void ClipPlayback::AdvanceTo(double seconds)
{
    const double before = std::exchange(mNormalizedTime, seconds / mClip->Length());
    std::vector<const AnimationEvent*> events;
    mClip->CollectEvents(before, mNormalizedTime, events);

    AnimationRig::Sample(*mClip, mBinding, mClip->TimeAt(mNormalizedTime), mPose);
    mRig.Apply(mPose);
    // The handle is tested before each event, since the handler of an earlier one may have removed
    // the object.
    for (const AnimationEvent* const event : events)
        if (mAnimated)
            AnimationEventHandler::Send(*mAnimated, *event);
}

} // namespace brigade

#pragma once

#include "platform/animation/AnimationRig.h"

#include <memory>
#include <vector>

namespace brigade
{

/// One clip running on one object, without blending.
class ClipPlayback
{
public:
    /// The object is taken to be at rest.
    ClipPlayback(std::shared_ptr<const AnimationClip> clip, SceneObject& animated);

    /// Moves on to so many seconds after the start, and sends the events on the way.
    void AdvanceTo(double seconds);

    /// Whether the end of a clip that does not loop has been passed.
    bool IsFinished() const { return !mClip->IsLooping() && mNormalizedTime > 1; }

    void Rewind() { mNormalizedTime = 0; }

    /// Puts the object back to rest; nothing moves it afterwards.
    void Release() { mRig.Release(); }

private:
    std::shared_ptr<const AnimationClip> mClip;
    Handle<SceneObject> mAnimated;
    AnimationRig mRig;
    AnimationRig::Binding mBinding;
    std::vector<float> mPose;
    double mNormalizedTime = 0;
};

} // namespace brigade

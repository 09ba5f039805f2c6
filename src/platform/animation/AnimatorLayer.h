#pragma once

#include "platform/animation/AnimationRig.h"
#include "platform/animation/AnimatorController.h"
#include "platform/animation/StateMachineBehaviour.h"

#include <memory>
#include <span>
#include <vector>

namespace brigade
{

/// One state machine of one animator. It covers the channels that its clip has, and lets the layers below show in the
/// others. A cross-fade leads from the pose in which the state before was left.
class AnimatorLayer
{
public:
    /// What a layer has to tell once the pose is in place: of a behaviour's state, or else of an event.
    struct Notice
    {
        StateMachineBehaviour* behaviour = nullptr;
        bool isEntering = false;
        const AnimationEvent* event = nullptr;
    };

    /// Adds its clips to the rig. The controller must outlive it.
    AnimatorLayer(const AnimatorController& controller, int index, AnimationRig& rig, SceneObject& animated);

    float weight = 1;

    const AnimatorController::Layer& Definition() const { return *mDefinition; }
    const AnimatorController::State& CurrentState() const { return mDefinition->states[mState]; }
    double NormalizedTime() const { return mNormalizedTime; }

    /// Of the current state, in seconds; 1 when it has no clip.
    float Length() const { return Clip() ? Clip()->Length() : 1; }

    /// Starts over in the first state, without any exit notice.
    void Reset();

    void Enter(int state, double normalizedTime, float fade, const AnimationRig& rig);

    /// The transition that is due; null when the layer stays in its state.
    const AnimatorController::Transition* Choose(std::span<const double> parameters) const;

    /// Lets time pass. Whether its pose may have changed.
    bool Advance(float seconds, std::span<const double> parameters);

    /// Lays its pose over that of the layers below.
    void Blend(std::span<float> pose);

    /// Moves the notices that are waiting to the end of a list.
    void TakeNotices(std::vector<Notice>& notices);

private:
    /// A pose that lets some of what is below show through.
    struct PartialPose
    {
        std::vector<float> values; ///< premultiplied by the coverage
        std::vector<float> coverage;
    };

    struct StateInstance
    {
        const AnimationClip* clip = nullptr;
        AnimationRig::Binding binding;
        std::vector<std::unique_ptr<StateMachineBehaviour>> behaviours;
    };

    const AnimationClip* Clip() const { return mStates[mState].clip; }
    void Sample(std::size_t channelCount);
    void QueueStateNotices(bool isEntering);

    const AnimatorController::Layer* mDefinition;
    std::vector<StateInstance> mStates;
    int mState = 0;
    double mNormalizedTime = 0;
    float mFadeTime = 0; ///< seconds that are left of it
    float mFadeDuration = 0;
    PartialPose mPose;
    PartialPose mFadingPose;
    std::vector<Notice> mNotices;
    std::vector<const AnimationEvent*> mEvents; ///< scratch
};

} // namespace brigade

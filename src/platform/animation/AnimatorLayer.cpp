/*
 * Runs one layer: it keeps a current state with its normalised time and turns them into a pose
 * that is mixed over what lies below. Advance moves the time and collects events, Choose merely
 * reports which transition is due, Enter carries out a change of state, and Blend samples and
 * mixes. Events and the notices of behaviours share one queue in the order in which they arise,
 * until TakeNotices empties it. The instances made in the constructor stand at the same indices as
 * the states of the definition.
 */
#include "platform/animation/AnimatorLayer.h"

#include "core/Console.h"
#include "platform/scene/Fields.h"
#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <cmath>
#include <exception>

namespace brigade
{
namespace
{

// Parameters of every type arrive as doubles, so a set bool or trigger is simply one that is not
// 0. Equality is exact.
bool Holds(const AnimatorController::Condition& condition, std::span<const double> parameters)
{
    const double value = parameters[condition.parameter];
    switch (condition.comparison)
    {
    case '<':
        return value < condition.value;
    case '>':
        return value > condition.value;
    case '=':
        return value == condition.value;
    default:
        return value != condition.value;
    }
}

/// What cannot be made is logged and left out.
std::vector<std::unique_ptr<StateMachineBehaviour>> MakeBehaviours(const JsonValue& json, SceneObject& animated)
{
    std::vector<std::unique_ptr<StateMachineBehaviour>> behaviours;
    for (const auto& [type, values] : json.GetObject())
    {
        // The try is inside the loop, so one failure costs only that behaviour. It joins the list
        // last, once described, so none that is half set up gets in.
        try
        {
            auto behaviour = StateMachineBehaviour::Create(type.GetString());
            if (!behaviour)
                throw std::runtime_error("there is no such class");
            Fields fields(values, animated);
            behaviour->Describe(fields);
            behaviours.push_back(std::move(behaviour));
        }
        catch (const std::exception& error)
        {
            Console::Write(LogLevel::Error, "The state behaviour " + type.Get<std::string>() + " of " +
                                                animated.Name() + " is left out: " + error.what());
        }
    }
    return behaviours;
}

} // namespace

// The layer keeps plain pointers to the controller's layer and clips, and owns only its bindings
// and behaviours.
AnimatorLayer::AnimatorLayer(const AnimatorController& controller, int index, AnimationRig& rig, SceneObject& animated)
    : mDefinition(&controller.GetLayers()[index])
{
    for (const AnimatorController::State& state : mDefinition->states)
    {
        StateInstance& instance = mStates.emplace_back();
        if (state.clip != AnimatorController::None)
            instance.clip = controller.Clips()[state.clip].clip.get();
        // Asks again, because a state can have a clip index whose clip is null; it then plays
        // nothing and covers no channel.
        if (instance.clip)
            instance.binding = rig.Bind(animated.GetTransform(), *instance.clip);
        if (state.behaviours)
            instance.behaviours = MakeBehaviours(*state.behaviours, animated);
    }
    Reset();
}

// Also undoes changes made to the weight and drops the notices still waiting, so events already
// collected are not sent.
void AnimatorLayer::Reset()
{
    weight = mDefinition->weight;
    mState = 0;
    mNormalizedTime = 0;
    mFadeTime = 0;
    mNotices.clear();
    QueueStateNotices(true);
}

void AnimatorLayer::Enter(int state, double normalizedTime, float fade, const AnimationRig& rig)
{
    if (fade > 0)
    {
        // Has to run before the state changes, as it samples the state being left. A fade still in
        // progress is included, so an interrupted one continues from the mixture instead of
        // jumping.
        Sample(rig.RestPose().size());
        std::swap(mPose, mFadingPose);

        // A spin is left by the shorter way.
        for (std::size_t i = 0; i < mFadingPose.values.size(); ++i)
            if (rig.IsAngle(i))
                mFadingPose.values[i] = std::remainder(mFadingPose.values[i], 360.0f);
    }
    // With a fade of 0 the old pose is ignored from here on, since Sample returns before it
    // divides by the duration.
    mFadeTime = mFadeDuration = fade;

    // Goes by mState, so the exit must be queued before the assignment and the entry after it.
    // Entering the current state again gives both.
    QueueStateNotices(false);
    mState = state;
    mNormalizedTime = normalizedTime;
    QueueStateNotices(true);
}

const AnimatorController::Transition* AnimatorLayer::Choose(std::span<const double> parameters) const
{
    const bool isOneShot = Clip() && !Clip()->IsLooping();
    for (const AnimatorController::Transition& transition : mDefinition->transitions)
    {
        if (!transition.from.empty() && std::ranges::find(transition.from, mState) == transition.from.end())
            continue;
        if (!std::ranges::all_of(transition.conditions, [&](const auto& one) { return Holds(one, parameters); }))
            continue;
        // The layer is already where this transition leads, so the search ends and those of lower
        // priority cannot pull it away. One with a trigger restarts the state instead.
        if (transition.to == mState && !transition.hasTrigger)
            return nullptr;

        // Beyond the exit time, not at it: an event at the very end of the clip has been sent by then.
        const float exitTime = transition.exitTime.value_or(isOneShot && !transition.hasTrigger ? 1 : 0);
        // The time is not wrapped when a clip loops: with an exit time of 0.75, a layer at 1.2 may
        // leave at once. A transition that is still too early does not block the ones after it.
        if (exitTime <= 0 || mNormalizedTime > exitTime)
            return &transition;
    }
    return nullptr;
}

bool AnimatorLayer::Advance(float seconds, std::span<const double> parameters)
{
    // Noted before the subtraction, so that the step in which the fade runs out still counts as a
    // change.
    const bool wasFading = mFadeTime > 0;
    mFadeTime -= seconds;

    const AnimatorController::State& state = CurrentState();
    const double factor = state.speedParameter == AnimatorController::None ? 1 : parameters[state.speedParameter];
    const double step = seconds * state.speed * factor / Length();
    // Half a second at speed 2 in a clip of 4 seconds is a step of 0.25. Written this way the test
    // also stops NaN; a zero or negative speed holds the time still, though the fade goes on.
    if (!(step > 0) || !std::isfinite(step))
        return wasFading;

    const double before = std::exchange(mNormalizedTime, mNormalizedTime + step);
    // A state without a clip still counts its time, in seconds as its length is 1, so exit times
    // work there too.
    if (!Clip())
        return wasFading;
    mEvents.clear();
    Clip()->CollectEvents(before, mNormalizedTime, mEvents);
    for (const AnimationEvent* const event : mEvents)
        mNotices.push_back({.event = event});
    // A clip that does not loop counts up to and including the step that passes its end; after
    // that its pose stands still.
    return wasFading || Clip()->IsLooping() || before < 1;
}

// Channels that the clip does not bind stay at value 0 and coverage 0, which lets the layers below
// through.
void AnimatorLayer::Sample(std::size_t channelCount)
{
    mPose.values.assign(channelCount, 0);
    mPose.coverage.assign(channelCount, 0);
    if (const StateInstance& state = mStates[mState]; state.clip)
    {
        AnimationRig::Sample(*state.clip, state.binding, state.clip->TimeAt(mNormalizedTime), mPose.values);
        for (const int channel : state.binding)
            if (channel != AnimationRig::Unbound)
                mPose.coverage[channel] = 1;
    }

    if (mFadeTime <= 0)
        return;
    // Falls from 1 to 0: with 0.05 of 0.2 seconds left, the old pose still has a quarter. Coverage
    // fades along with the values, so a channel that only one of the two states moves passes
    // smoothly to or from what is below.
    const float remaining = mFadeTime / mFadeDuration;
    for (std::size_t i = 0; i < mFadingPose.values.size(); ++i)
    {
        mPose.values[i] = Lerp(mPose.values[i], mFadingPose.values[i], remaining);
        mPose.coverage[i] = Lerp(mPose.coverage[i], mFadingPose.coverage[i], remaining);
    }
}

void AnimatorLayer::Blend(std::span<float> pose)
{
    if (weight == 0)
        return;
    Sample(pose.size());
    // The value already contains its coverage and is scaled by the weight alone. A channel at 90
    // with coverage 0.25 is stored as 22.5; at weight 1 over a pose of 40 it gives 40 * 0.75 +
    // 22.5 = 52.5.
    for (std::size_t i = 0; i < pose.size(); ++i)
        pose[i] = pose[i] * (1 - mPose.coverage[i] * weight) + mPose.values[i] * weight;
}

void AnimatorLayer::TakeNotices(std::vector<Notice>& notices)
{
    // What does not show makes no sound either.
    for (const Notice& notice : mNotices)
        if (notice.behaviour || weight > 0)
            notices.push_back(notice);
    // Events held back at weight 0 are dropped too, and do not come later when the weight rises.
    mNotices.clear();
}

void AnimatorLayer::QueueStateNotices(bool isEntering)
{
    for (const auto& behaviour : mStates[mState].behaviours)
        mNotices.push_back({behaviour.get(), isEntering});
}

} // namespace brigade

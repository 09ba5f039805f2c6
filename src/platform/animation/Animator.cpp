/*
 * Runs a controller's layers on one model through a Machine, which holds the rig, the layers and
 * the parameter values. An update takes transitions and advances time, applies the blended pose
 * where needed, lets an AnimatorIKHandler aim on top of it, and sends notices at the end. The
 * Machine is made on demand and dropped when the controller changes, so code that runs callbacks
 * keeps its own shared pointer to it. Parameters are stored as doubles whatever their type, in the
 * controller's order, and a trigger counts as set while it is not 0.
 */
#include "platform/animation/Animator.h"

#include "core/Clock.h"
#include "platform/animation/AnimationEventHandler.h"
#include "platform/animation/AnimatorLayer.h"
#include "platform/scene/Fields.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace brigade
{

/// A controller at work on one model.
struct Animator::Machine
{
    Machine(std::shared_ptr<const AnimatorController> ownController, SceneObject& animated)
        : controller(std::move(ownController))
    {
        for (int i = 0; i < std::ssize(controller->GetLayers()); ++i)
            layers.emplace_back(*controller, i, rig, animated);
        Reset();
    }

    // Keeps the rig with its bindings and rest pose; only parameters and layers start over.
    void Reset()
    {
        parameters.clear();
        for (const AnimatorParameter& parameter : controller->Parameters())
            parameters.push_back(parameter.defaultValue);
        for (AnimatorLayer& layer : layers)
            layer.Reset();
        isPoseStale = true;
    }

    AnimatorLayer* FindLayer(int index) { return index >= 0 && index < std::ssize(layers) ? &layers[index] : nullptr; }

    /// Each layer takes one transition at most, and all of them see a trigger before it is used up.
    void TakeTransitions()
    {
        taken.clear();
        for (AnimatorLayer& layer : layers)
            if (const auto* const transition = layer.Choose(parameters))
            {
                layer.Enter(transition->to, 0, transition->fade, rig);
                taken.push_back(transition);
                isPoseStale = true;
            }
        // Only the triggers of transitions that were taken are used up; the others stay set until
        // a transition needs them or they are reset.
        for (const auto* const transition : taken)
            for (const AnimatorController::Condition& condition : transition->conditions)
                if (controller->Parameters()[condition.parameter].type == AnimatorParameterType::Trigger)
                    parameters[condition.parameter] = 0;
    }

    bool HasTrigger() const
    {
        for (std::size_t i = 0; i < parameters.size(); ++i)
            if (parameters[i] != 0 && controller->Parameters()[i].type == AnimatorParameterType::Trigger)
                return true;
        return false;
    }

    void Advance(float seconds)
    {
        // Transitions go before time, so a state entered here already receives the seconds of this
        // step.
        TakeTransitions();
        for (AnimatorLayer& layer : layers)
            isPoseStale |= layer.Advance(seconds, parameters);
    }

    void ApplyPose()
    {
        // Cleared before the rig is applied, since a listener of a switched object may call Play
        // and make the pose stale again.
        isPoseStale = false;
        // Starting from rest sends a channel that no layer writes back to its rest value.
        pose = rig.RestPose();
        for (AnimatorLayer& layer : layers)
            layer.Blend(pose);
        rig.Apply(pose);
    }

    void SendNotices(SceneObject& animated)
    {
        // Collected from all layers before the first call, so a handler that changes a state does
        // not alter the list being walked.
        notices.clear();
        for (AnimatorLayer& layer : layers)
            layer.TakeNotices(notices);
        for (const AnimatorLayer::Notice& notice : notices)
        {
            if (notice.event)
                AnimationEventHandler::Send(animated, *notice.event);
            else if (notice.isEntering)
                notice.behaviour->OnStateEnter(animated);
            else
                notice.behaviour->OnStateExit(animated);
        }
    }

    std::shared_ptr<const AnimatorController> controller;
    AnimationRig rig;
    std::vector<AnimatorLayer> layers;
    std::vector<double> parameters;
    bool isPoseStale = true;
    bool isLookAtBound = false;

    // Scratch, kept for its memory.
    std::vector<float> pose;
    std::vector<const AnimatorController::Transition*> taken;
    std::vector<AnimatorLayer::Notice> notices;
};

Animator::Machine* Animator::GetMachine() const
{
    if (!mMachine && mController)
        mMachine = std::make_shared<Machine>(mController, Object());
    return mMachine.get();
}

void Animator::SetController(std::shared_ptr<AnimatorController> controller)
{
    mController = std::move(controller);
    // The old rig puts the model back to rest before a new one binds, because a new rig takes the
    // state it finds for the rest pose.
    if (const auto machine = std::exchange(mMachine, nullptr))
        machine->rig.Release();
}

std::span<const AnimatorParameter> Animator::Parameters() const
{
    return mController ? mController->Parameters() : std::span<const AnimatorParameter>();
}

double Animator::Get(AnimatorId name) const
{
    const int index = mController ? mController->FindParameter(name) : AnimatorController::None;
    return index == AnimatorController::None ? 0 : GetMachine()->parameters[index];
}

void Animator::Set(AnimatorId name, double value)
{
    const int index = mController ? mController->FindParameter(name) : AnimatorController::None;
    // NaN and infinity are dropped, and the parameter keeps its value.
    if (index != AnimatorController::None && std::isfinite(value))
        GetMachine()->parameters[index] = value;
}

void Animator::SetTrigger(AnimatorId name)
{
    // A trigger that still waits gets its transitions now. When two are set in one frame, the
    // first moves the layer on, and the second is then judged from the new state instead of
    // competing with the first.
    if (Machine* const machine = GetMachine(); machine && machine->HasTrigger())
        machine->TakeTransitions();
    Set(name, 1);
}

int Animator::GetInteger(AnimatorId name) const
{
    using Limits = std::numeric_limits<int>;
    // Clamped while still a double, because converting a number outside the range of int is
    // undefined: 3e9 becomes 2147483647. Fractions are cut off.
    return static_cast<int>(std::clamp<double>(Get(name), Limits::min(), Limits::max()));
}

bool Animator::Play(AnimatorId state, int layer, std::optional<float> normalizedTime)
{
    Machine* const machine = GetMachine();
    // With AnyLayer, the first layer that has the state takes it and later ones are left alone.
    for (int i = 0; machine && i < std::ssize(machine->layers); ++i)
    {
        AnimatorLayer& candidate = machine->layers[i];
        const int index = AnimatorController::FindState(candidate.Definition(), state);
        if ((layer != AnyLayer && layer != i) || index == AnimatorController::None)
            continue;
        if (normalizedTime || candidate.CurrentState().id != state)
        {
            candidate.Enter(index, normalizedTime.value_or(0), 0, machine->rig);
            // Makes the next update show the jump even when speed is 0 and no time passes.
            machine->isPoseStale = true;
        }
        return true;
    }
    return false;
}

AnimatorStateInfo Animator::GetCurrentAnimatorStateInfo(int layer) const
{
    const AnimatorLayer* const found = GetMachine() ? mMachine->FindLayer(layer) : nullptr;
    if (!found)
        return {};
    const AnimatorController::State& state = found->CurrentState();
    return {state.id, static_cast<float>(found->NormalizedTime()), found->Length(), state.speed};
}

float Animator::GetLayerWeight(int layer) const
{
    const AnimatorLayer* const found = GetMachine() ? mMachine->FindLayer(layer) : nullptr;
    return found ? found->weight : 0;
}

void Animator::SetLayerWeight(int layer, float weight)
{
    if (AnimatorLayer* const found = GetMachine() ? mMachine->FindLayer(layer) : nullptr)
    {
        // The comparison also turns NaN into 0.
        found->weight = weight > 0 ? std::min(weight, 1.0f) : 0;
        mMachine->isPoseStale = true;
    }
}

// Update zeroes the weights right before OnAnimatorIK, so values set at another moment are lost
// before they are used.
void Animator::SetLookAtWeight(float weight, float bodyWeight, float headWeight, float eyesWeight, float clampWeight)
{
    mLookAt.weights = {weight, bodyWeight, headWeight, eyesWeight, clampWeight};
}

void Animator::Describe(Fields& fields)
{
    fields("controller", mController);
    fields("speed", speed);
}

void Animator::OnEnable()
{
    // The model may be drawn before its first update.
    if (GetMachine())
        std::shared_ptr(mMachine)->ApplyPose();
}

void Animator::OnDisable()
{
    // Disabling just the component keeps states and parameters. After a reset, OnEnable applies
    // the fresh pose.
    if (mMachine && !Object().ActiveInHierarchy())
        mMachine->Reset();
}

void Animator::RunAhead(float seconds)
{
    // Short steps leave room for several transitions in a row. The time is rounded up to whole
    // steps, so 0.25 seconds run as three steps, and speed is not applied.
    constexpr float Step = 0.1F;
    if (Machine* const machine = GetMachine())
        for (; seconds > 0; seconds -= Step)
            machine->Advance(Step);
}

void Animator::Update()
{
    if (!GetMachine())
        return;
    const auto machine = mMachine;

    if (speed > 0)
        machine->Advance(Clock::DeltaTime() * speed);

    auto* const aimer = GetComponent<AnimatorIKHandler>();
    // The flag belongs to the machine, so a new controller with its empty rig is bound again.
    if (aimer && !std::exchange(machine->isLookAtBound, true))
        mLookAt.Bind(GetTransform(), machine->rig);
    // With an aimer the pose is written every frame, even at speed 0, so that aiming starts from
    // the animation and not from the aim of the frame before.
    if (machine->isPoseStale || aimer)
        machine->ApplyPose();
    if (aimer)
    {
        mLookAt.weights = {};
        aimer->OnAnimatorIK();
        mLookAt.Apply();
        // Aiming has moved the model off its pose, so the next update must write it again, even if
        // the handler is gone by then.
        machine->isPoseStale = true;
    }
    // Last, so handlers find the model in its finished pose and may replace the controller without
    // cutting the update short.
    machine->SendNotices(Object());
}

} // namespace brigade

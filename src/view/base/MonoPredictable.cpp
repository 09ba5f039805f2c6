/*
 * Keeps the logic position of a view and moves its model after it, in one of two ways. A view that
 * is not registered takes a short move as a goal, which Glide approaches until the model arrives.
 * A registered view records the position, queues the moves it expects in OnPredictionAxisBegin,
 * drops the oldest in OnPredictionAxisRevise and heads for the sum in OnPredictionAxisEnd.
 * Registration ends a glide, so the two never steer the model together.
 */
#include "view/base/MonoPredictable.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "core/Clock.h"
#include "core/Debugger.h"
#include "platform/scene/VectorMath.h"
#include "view/prediction/MonoPredictableManager.h"

#include <algorithm>

namespace brigade
{

namespace
{

constexpr std::size_t MaxExtrapolatedSteps = 16;

bool IsPredictionOn()
{
    return EngineBattle::Instance()->CheckPredictionEnable();
}

} // namespace

MonoPredictable::~MonoPredictable()
{
    // A script may have the view removed without clearing it.
    MonoPredictableManager::Instance()->Remove(this);
}

void MonoPredictable::SetPredictionEnable(bool enable)
{
    // A registered view may always leave, even after prediction was switched off.
    if (!IsPredictionOn() && (enable || !PredictableNode))
        return;
    if (enable == PredictableNode)
    {
        if (enable)
            Debugger::LogError("Predictable:[{0}] is exist.", BindGuid);
        else
            Debugger::LogError("Predictable:[{0}] not exist.", BindGuid);
        return;
    }

    PredictableNode = enable;
    StopGliding();
    if (enable)
        MonoPredictableManager::Instance()->Add(this);
    else
        MonoPredictableManager::Instance()->Remove(this);
}

void MonoPredictable::PredictionReset()
{
    if (IsPredictionOn())
        ClearPredictionData();
}

void MonoPredictable::PredictionClear()
{
    // SetPredictionEnable leaves the queue alone, so it is emptied here; a leftover move would
    // keep SetLocalPosition from acting and AppendPosition from moving the model.
    ClearPredictionData();
    if (PredictableNode)
        SetPredictionEnable(false);
}

void MonoPredictable::ClearPredictionData()
{
    RealPositionPrevious = {};
    RealPositionUpdateFrame = 0;
    PredictionViewQueue.clear();
    StopGliding();
}

void MonoPredictable::OnPredictionAxisBegin()
{
    if (const Vector3 axis = GetPredictionAxis(); axis != Vector3{})
        CachePredictionData(axis, LockStepActionManager::Instance()->StepCountAxes());
}

void MonoPredictable::OnPredictionAxisRevise()
{
    if (!PredictionViewQueue.empty())
        PredictionViewQueue.erase(PredictionViewQueue.begin());
    ForgetDeltaWhenStill();
}

void MonoPredictable::OnPredictionAxisEnd()
{
    // With the logic position at x 2.0 and three queued moves of 0.1, the goal is 2.3.
    Vector3 target = RealPositionCurrent;
    for (const PredictionViewData& move : PredictionViewQueue)
        target = target + move.PredictionAxis;
    SmoothTowards(target);
}

void MonoPredictable::CachePredictionData(Vector3 axis, int stepCount)
{
    // At the limit the new move is dropped, which bounds how far the model can run ahead.
    if (PredictionViewQueue.size() < MaxExtrapolatedSteps)
        PredictionViewQueue.push_back({stepCount, axis, 0, {}});
}

Vector3 MonoPredictable::GetPredictionAxis() const
{
    // A zero previous position means unknown; subtracting it would turn the whole distance from
    // the origin into one step.
    return RealPositionPrevious == Vector3{} ? Vector3{} : RealPositionCurrent - RealPositionPrevious;
}

void MonoPredictable::SetPosition(FPVector position)
{
    constexpr float LongestStep = 0.3F;

    const Vector3 next = position.GetVector();
    if (PredictableNode)
    {
        RecordPosition(position);
        // OnPredictionAxisEnd adds the queue to the recorded position; placing the model here
        // would pull it back from its predicted place.
        if (!PredictionViewQueue.empty())
            return;
    }
    else if (Length(next - (mGlide ? mGlide->position : transform->Position())) < LongestStep)
    {
        // The step is measured from the previous goal, not from the lagging model: with the goal
        // at 1.0 and the model at 0.9, a move to 1.25 is 0.25 long and still glides. The goal's
        // rotation is kept, since SetRotation may have set it ahead of the model.
        mGlide = {next, mGlide ? mGlide->rotation : transform->Rotation()};
        RealPositionCurrent = next;
        return;
    }
    StopGliding();
    transform->SetPosition(next);
}

void MonoPredictable::Glide()
{
    constexpr float Arrived = 0.0001F;

    if (!mGlide || !transform)
        return;
    SmoothTowards(mGlide->position);
    TurnTowards(mGlide->rotation);
    if (Length(transform->Position() - mGlide->position) < Arrived)
        StopGliding();
}

void MonoPredictable::StopGliding()
{
    if (!mGlide)
        return;
    // While gliding, SetRotation changes only the goal, so the last yaw has to reach the model
    // here.
    if (transform)
        transform->SetRotation(mGlide->rotation);
    mGlide.reset();
    PositionDampVelocity = {};
}

void MonoPredictable::SetRotation(FP angle)
{
    const Vector3 angles = transform->EulerAngles();
    const Quaternion next = FromEuler({angles.x, angle.AsFloat(), angles.z});
    if (mGlide)
        mGlide->rotation = next;
    else
        transform->SetRotation(next);
}

void MonoPredictable::SetForcePosition(FPVector position)
{
    StopGliding();
    RealPositionCurrent = position.GetVector();
    transform->SetPosition(RealPositionCurrent);
}

void MonoPredictable::SetForceRotation(FP angle)
{
    MonoPredictable::SetRotation(angle);
}

void MonoPredictable::SetLocalPosition(Vector3 position)
{
    if (mGlide || !PredictionViewQueue.empty() || !transform->Parent())
        return;
    transform->SetLocalPosition(position);
    RealPositionCurrent = transform->Position();
}

void MonoPredictable::AppendPosition(Vector3 position)
{
    RealPositionCurrent = {position.x, RealPositionCurrent.y + position.y, position.z};
    if (!PredictionViewQueue.empty())
        return;
    StopGliding();
    transform->SetPosition(RealPositionCurrent);
}

void MonoPredictable::RecordPosition(FPVector position)
{
    // If step 7 ends at 1.0 and step 8 brings 1.2 and then 1.3, the previous position stays 1.0
    // and the delta becomes 0.3.
    if (const int step = EngineBattle::Instance()->StepCountClient(); RealPositionUpdateFrame != step)
    {
        RealPositionPrevious = RealPositionCurrent;
        RealPositionUpdateFrame = step;
    }
    RealPositionCurrent = position.GetVector();
}

void MonoPredictable::SmoothTowards(Vector3 target)
{
    const float deltaTime = Clock::DeltaTime();
    const float omega = 2 / PositionSmoothDampTime;
    const float x = omega * deltaTime;
    // Approximates exp(-x). For a frame of 0.02 seconds and a smooth time of 0.04, x is 1 and
    // decay about 0.37, so an offset of 0.1 shrinks from rest to about 0.074.
    const float decay = 1 / (1 + x + 0.48F * x * x + 0.235F * x * x * x);

    const Vector3 offset = transform->Position() - target;
    const Vector3 pull = (PositionDampVelocity + offset * omega) * deltaTime;
    const Vector3 nextOffset = (offset + pull) * decay;
    const bool overshoots = Dot(offset, nextOffset) < 0;
    PositionDampVelocity = overshoots ? Vector3{} : (PositionDampVelocity - pull * omega) * decay;
    transform->SetPosition(overshoots ? target : target + nextOffset);
}

void MonoPredictable::TurnTowards(Quaternion target)
{
    constexpr float TurnRate = 25;
    transform->SetRotation(Lerp(transform->Rotation(), target, std::min(Clock::DeltaTime() * TurnRate, 1.0F)));
}

void MonoPredictable::ForgetDeltaWhenStill()
{
    if (RealPositionUpdateFrame != EngineBattle::Instance()->StepCountClient())
        RealPositionPrevious = {};
}

} // namespace brigade

#include "view/base/MonoPredictable.h"

#include "battle/engine/EngineBattle.h"
#include "battle/engine/LockStepActionManager.h"
#include "core/Clock.h"
#include "core/Debugger.h"
#include "platform/scene/VectorMath.h"
#include "view/prediction/MonoPredictableManager.h"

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
    ClearPredictionData();
    if (PredictableNode)
        SetPredictionEnable(false);
}

void MonoPredictable::ClearPredictionData()
{
    RealPositionPrevious = {};
    RealPositionUpdateFrame = 0;
    PredictionViewQueue.clear();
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
    Vector3 target = RealPositionCurrent;
    for (const PredictionViewData& move : PredictionViewQueue)
        target = target + move.PredictionAxis;
    SmoothTowards(target);
}

void MonoPredictable::CachePredictionData(Vector3 axis, int stepCount)
{
    if (PredictionViewQueue.size() < MaxExtrapolatedSteps)
        PredictionViewQueue.push_back({stepCount, axis, 0, {}});
}

Vector3 MonoPredictable::GetPredictionAxis() const
{
    return RealPositionPrevious == Vector3{} ? Vector3{} : RealPositionCurrent - RealPositionPrevious;
}

void MonoPredictable::SetPosition(FPVector position)
{
    if (PredictableNode)
        RecordPosition(position);
    if (!PredictableNode || PredictionViewQueue.empty())
        transform->SetPosition(position.GetVector());
}

void MonoPredictable::SetRotation(FP angle)
{
    const Vector3 angles = transform->EulerAngles();
    transform->SetEulerAngles({angles.x, angle.AsFloat(), angles.z});
}

void MonoPredictable::SetForcePosition(FPVector position)
{
    RealPositionCurrent = position.GetVector();
    transform->SetPosition(RealPositionCurrent);
}

void MonoPredictable::SetForceRotation(FP angle)
{
    MonoPredictable::SetRotation(angle);
}

void MonoPredictable::SetLocalPosition(Vector3 position)
{
    if (!PredictionViewQueue.empty() || !transform->Parent())
        return;
    transform->SetLocalPosition(position);
    RealPositionCurrent = transform->Position();
}

void MonoPredictable::AppendPosition(Vector3 position)
{
    RealPositionCurrent = {position.x, RealPositionCurrent.y + position.y, position.z};
    if (PredictionViewQueue.empty())
        transform->SetPosition(RealPositionCurrent);
}

void MonoPredictable::RecordPosition(FPVector position)
{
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
    const float decay = 1 / (1 + x + 0.48F * x * x + 0.235F * x * x * x);

    const Vector3 offset = transform->Position() - target;
    const Vector3 pull = (PositionDampVelocity + offset * omega) * deltaTime;
    const Vector3 nextOffset = (offset + pull) * decay;
    const bool overshoots = Dot(offset, nextOffset) < 0;
    PositionDampVelocity = overshoots ? Vector3{} : (PositionDampVelocity - pull * omega) * decay;
    transform->SetPosition(overshoots ? target : target + nextOffset);
}

void MonoPredictable::ForgetDeltaWhenStill()
{
    if (RealPositionUpdateFrame != EngineBattle::Instance()->StepCountClient())
        RealPositionPrevious = {};
}

} // namespace brigade

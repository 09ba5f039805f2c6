/*
 * Turns logic positions, which come by step, into motion by frame. RecordPosition and
 * ForgetDeltaWhenStill keep the pair of positions whose difference is the logic delta, and
 * SmoothTowards carries the model to a goal with a velocity kept between frames.
 */
#include "battle/engine/EngineBattle.h"
#include "core/Clock.h"
#include "view/base/MonoPredictable.h"

namespace brigade
{

void MonoPredictable::RecordPosition(FPVector position)
{
    const int step = EngineBattle::Instance()->StepCountClient();
    if (std::exchange(RealPositionUpdateFrame, step) != step)
        RealPositionPrevious = RealPositionCurrent;
    RealPositionCurrent = position.GetVector();
}

void MonoPredictable::ForgetDeltaWhenStill()
{
    if (RealPositionUpdateFrame != EngineBattle::Instance()->StepCountClient())
        RealPositionPrevious = {};
}

void MonoPredictable::SmoothTowards(Vector3 target)
{
    const float seconds = Clock::DeltaTime();
    const float frequency = 2 / PositionSmoothDampTime;
    const float x = frequency * seconds;
    const float decay = 1 / (1 + x + 0.48f * x * x + 0.235f * x * x * x); // approximates exp(-x)

    const Vector3 offset = transform->Position() - target;
    const Vector3 drift = (PositionDampVelocity + offset * frequency) * seconds;
    const Vector3 rest = (offset + drift) * decay;
    // A negative product means that the model would land beyond the target; it stops there
    // instead, without speed, so it does not swing back.
    const bool overshoots = Dot(offset, rest) < 0;
    PositionDampVelocity = overshoots ? Vector3{} : (PositionDampVelocity - drift * frequency) * decay;
    transform->SetPosition(overshoots ? target : target + rest);
}

} // namespace brigade

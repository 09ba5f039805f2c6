/*
 * Turns the time since enabling into a position within a pass and hands it to Apply.
 */
#include "view/art/CurveEffect.h"

#include "core/Clock.h"
#include "platform/scene/Fields.h"

namespace brigade
{

void CurveEffect::Describe(Fields& fields)
{
    fields("mGraphTimeMultiplier", mGraphTimeMultiplier);
    fields("mGraphIntensityMultiplier", mGraphIntensityMultiplier);
    fields("mIsLoap", mIsLoap);
}

void CurveEffect::OnEnable()
{
    mStartTime = Clock::Time();
    mCanUpdate = true;
}

void CurveEffect::Update()
{
    if (!mCanUpdate)
        return;
    const auto elapsed = static_cast<float>(Clock::Time() - mStartTime);
    // Applied before the end check, so the final position is shown: 2.1 seconds of a 2 second pass
    // give 1.05.
    Apply(mGraphTimeMultiplier > 0 ? elapsed / mGraphTimeMultiplier : 1);
    if (elapsed >= mGraphTimeMultiplier)
    {
        mStartTime = Clock::Time();
        mCanUpdate = mIsLoap;
    }
}

} // namespace brigade

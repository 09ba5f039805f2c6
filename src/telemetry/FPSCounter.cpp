/*
 * Counts frames and unscaled time, and writes the rate to the label about twice a second. The
 * appended lines are static, hence shared by all counters, and are repeated at each refresh until
 * ClearAppend.
 */
#include "telemetry/FPSCounter.h"

#include "core/Clock.h"
#include "platform/input/Input.h"
#include "platform/scene/SceneObject.h"
#include "platform/ui/Label.h"

#include <fmt/core.h>
#include <iterator>

namespace brigade
{

void FPSCounter::AppendCount(std::string_view key, int times)
{
    fmt::format_to(std::back_inserter(mStringBuilder), "\n{} {}", times, key);
}

void FPSCounter::AppendFrameCost(std::string_view key, double milliseconds)
{
    fmt::format_to(std::back_inserter(mStringBuilder), "\n{:.2f} {}", milliseconds, key);
}

void FPSCounter::Update()
{
    Label* const label = Object().GetComponent<Label>();
    if (!label)
        return;
    if (Input::GetKeyDown(Key::P))
    {
        // Hiding skips the rest of this one frame; later frames go on counting.
        label->SetEnabled(!label->Enabled());
        if (!label->Enabled())
            return;
    }

    ++mFpsAccumulator;
    mTimeAccumulator += Clock::UnscaledDeltaTime();
    mTimeLeft -= Clock::UnscaledDeltaTime();
    // The second test prevents a division by zero when no time has passed yet.
    if (mTimeLeft > 0 || mTimeAccumulator <= 0)
        return;

    // 30 frames in 0.5 seconds give "60.00 FPS".
    label->text = fmt::format("{0:.2f} FPS{1}", static_cast<float>(mFpsAccumulator) / mTimeAccumulator, mStringBuilder);
    // Adding keeps the rhythm: after an overshoot of 0.02 the next period is 0.48.
    mTimeLeft += FpsMeasurePeriod;
    mFpsAccumulator = 0;
    mTimeAccumulator = 0;
}

} // namespace brigade

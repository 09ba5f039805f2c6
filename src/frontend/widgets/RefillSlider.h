#pragma once

#include "core/Clock.h"
#include "framework/scene/ComponentSingleton.h"
#include "platform/ui/controls/Slider.h"

#include <map>
#include <stdexcept>

namespace brigade
{

/// Fills sliders up over time.
class RefillSlider : public SceneComponentSingleton<RefillSlider>
{
public:
    /// Takes a slider from its value to 1 in so many seconds; without a time, in that of the last call. The slider's
    /// earlier movement ends.
    void Refill(Slider* slider, float time)
    {
        if (time > 0)
            sFillTime = time;
        if (!slider)
            return;
        int& routine = mRoutines[slider->InstanceId()];
        StopRoutine(routine);
        routine = StartRoutine(Fill(slider, sFillTime));
    }

    void Clear() override { throw std::logic_error("RefillSlider::Clear is not implemented"); }

private:
    static Routine<> Fill(Handle<Slider> slider, float time)
    {
        const float start = slider ? slider->Value() : 0;
        for (float elapsed = 0; elapsed < time && slider;)
        {
            elapsed += Clock::DeltaTime();
            slider->SetValue(start + elapsed * (1 - start) / time);
            co_await NextFrame();
        }
    }

    static inline float sFillTime = 1;

    std::map<int, int> mRoutines; ///< by the slider's instance id
};

} // namespace brigade

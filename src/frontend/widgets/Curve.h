#pragma once

#include "core/Clock.h"
#include "platform/scene/AnimationCurve.h"
#include "platform/scene/Fields.h"
#include "platform/ui/UiComponent.h"

#include <algorithm>

namespace brigade
{

/// Moves a UI element to a new place along a curve.
class Curve : public UiComponent
{
public:
    brigade::AnimationCurve AnimationCurve; ///< the progress over a time from 0 to 1
    float _time = 0.5f;

    /// Moves from wherever it is to an anchored position, unless it is inactive.
    void OrderLerp(Vector2 pos)
    {
        Routines::StopAll(*this);
        if (Object().ActiveInHierarchy())
            StartRoutine(MoveTo(pos));
    }

protected:
    void Describe(Fields& fields) override
    {
        fields("AnimationCurve", AnimationCurve);
        fields("_time", _time);
    }

private:
    Routine<> MoveTo(Vector2 target)
    {
        const Vector2 start = GetRectTransform().anchoredPosition;
        for (float elapsed = 0; elapsed < _time;)
        {
            elapsed += Clock::DeltaTime();
            const float progress = std::clamp(AnimationCurve.Evaluate(elapsed / _time), 0.0f, 1.0f);
            GetRectTransform().anchoredPosition = Lerp(start, target, progress);
            co_await NextFrame();
        }
        GetRectTransform().anchoredPosition = target;
    }
};

} // namespace brigade

#pragma once

#include "platform/scene/AnimationCurve.h"
#include "platform/scene/Component.h"

namespace brigade
{

/// The timing of the curve effects: a pass begins whenever the component is enabled.
class CurveEffect : public Component
{
public:
    float mGraphTimeMultiplier = 1;      ///< the seconds of one pass
    float mGraphIntensityMultiplier = 1; ///< multiplies the curves' values
    bool mIsLoap = false;                ///< whether passes repeat

protected:
    static AnimationCurve DefaultCurve() { return AnimationCurve::EaseInOut(0, 0, 1, 1); }

    /// Shows the effect at a position of its pass, from 0 to 1 or a little beyond.
    virtual void Apply(float position) = 0;
    float Value(const AnimationCurve& curve, float position) const
    {
        return curve.Evaluate(position) * mGraphIntensityMultiplier;
    }

    void Describe(Fields& fields) override;
    void OnEnable() override;
    void Update() override;

private:
    bool mCanUpdate = false;
    double mStartTime = 0;
};

} // namespace brigade

/*
 * Drives an object's local scale or position from curves by way of the Apply hook of CurveEffect.
 * Awake records the transform as the object was made, OnEnable puts that value back, and Apply
 * works from the recorded value and not from the current one, so calls don't build on each other.
 * Awake must therefore run before the other two.
 */
#include "view/art/TransformCurves.h"

#include "platform/scene/Fields.h"
#include "platform/scene/Transform.h"

namespace brigade
{

void UEff_ScaleCurves::Describe(Fields& fields)
{
    CurveEffect::Describe(fields);
    fields("mFloatCurves", mFloatCurves);
}

void UEff_ScaleCurves::Awake()
{
    mStartScale = GetTransform().LocalScale();
}

// The start scale is set after the base has run, so it is what stands when this returns, even if
// an earlier run stopped halfway along its curve.
void UEff_ScaleCurves::OnEnable()
{
    CurveEffect::OnEnable();
    GetTransform().SetLocalScale(mStartScale);
}

// A start scale of (2, 2, 2) and a curve value of 0.5 give (1, 1, 1), however often this is
// called.
void UEff_ScaleCurves::Apply(float position)
{
    GetTransform().SetLocalScale(mStartScale * Value(mFloatCurves, position));
}

void UEff_ScaleCurves_NonUniform::Describe(Fields& fields)
{
    // Its three curves take the place of the one.
    CurveEffect::Describe(fields); // NOLINT(bugprone-parent-virtual-call)
    // mFloatCurves is still inherited but is neither described nor read here, since Apply is
    // replaced too. Awake and OnEnable of the parent stay in use.
    fields("mCurveX", mCurveX);
    fields("mCurveY", mCurveY);
    fields("mCurveZ", mCurveZ);
}

void UEff_ScaleCurves_NonUniform::Apply(float position)
{
    const Vector3 factors{Value(mCurveX, position), Value(mCurveY, position), Value(mCurveZ, position)};
    // Works axis by axis: a start scale of (2, 1, 1) with factors (0.5, 3, 1) gives (1, 3, 1).
    GetTransform().SetLocalScale(Scale(mStartScale, factors));
}

void UEff_TranslateCurves::Describe(Fields& fields)
{
    CurveEffect::Describe(fields);
    fields("mCurvesX", mCurvesX);
    fields("mCurvesY", mCurvesY);
    fields("mCurvesZ", mCurvesZ);
}

void UEff_TranslateCurves::Awake()
{
    mStartPos = GetTransform().LocalPosition();
}

void UEff_TranslateCurves::OnEnable()
{
    CurveEffect::OnEnable();
    GetTransform().SetLocalPosition(mStartPos);
}

void UEff_TranslateCurves::Apply(float position)
{
    // Curve values are offsets in the parent's space, so 0 on all three axes leaves the object at
    // its start position.
    const Vector3 offset{Value(mCurvesX, position), Value(mCurvesY, position), Value(mCurvesZ, position)};
    GetTransform().SetLocalPosition(mStartPos + offset);
}

} // namespace brigade

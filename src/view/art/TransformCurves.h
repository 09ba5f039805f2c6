#pragma once

#include "platform/scene/VectorMath.h"
#include "view/art/CurveEffect.h"

namespace brigade
{

/// Multiplies the scale that the object was made with by a curve.
class UEff_ScaleCurves : public CurveEffect
{
public:
    AnimationCurve mFloatCurves = DefaultCurve();

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnEnable() override;
    void Apply(float position) override;

    Vector3 mStartScale;
};

/// The same with a curve for each axis.
class UEff_ScaleCurves_NonUniform final : public UEff_ScaleCurves
{
public:
    AnimationCurve mCurveX = DefaultCurve();
    AnimationCurve mCurveY = DefaultCurve();
    AnimationCurve mCurveZ = DefaultCurve();

protected:
    void Describe(Fields& fields) override;
    void Apply(float position) override;
};

/// Adds curves to the local position that the object was made with.
class UEff_TranslateCurves final : public CurveEffect
{
public:
    AnimationCurve mCurvesX = DefaultCurve();
    AnimationCurve mCurvesY = DefaultCurve();
    AnimationCurve mCurvesZ = DefaultCurve();

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void OnEnable() override;
    void Apply(float position) override;

private:
    Vector3 mStartPos;
};

} // namespace brigade

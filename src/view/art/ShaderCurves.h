#pragma once

#include "platform/render/Material.h"
#include "platform/scene/Gradient.h"
#include "view/art/CurveEffect.h"

#include <memory>

namespace brigade
{

/// The material properties that effects can drive.
enum class EShaderProperties
{
    _TintColor,
    _MainColor,
    _Cutoff,
    _Color,
    _EmissionColor,
    _EmissionPower,
    _MaskPow,
    _Speed,
    _DissolveAmount,
    _JRimPower,
    _JRimIntensity,
    _JRimColor
};

/// A curve effect on one property of the object's material. It does nothing when the material lacks the property.
class ShaderCurveEffect : public CurveEffect
{
public:
    /// Whether it changes the material that others use too, which it restores when it is disabled.
    bool mUseSharedMaterial = false;

protected:
    /// Declares the field that names the property.
    void DescribeProperty(Fields& fields, std::string_view name, EShaderProperties& property);
    void Bind(EShaderProperties property);
    void OnDisable() override;

    std::shared_ptr<Material> mMaterial; ///< null when there is nothing to drive
    PropertyId mPropertyID = 0;
    Color mStartValue;
};

/// Drives a number of the material by a curve.
class UEff_ShaderKeywordCurves final : public ShaderCurveEffect
{
public:
    EShaderProperties eShaderProperties = EShaderProperties::_Cutoff;
    AnimationCurve mKeywordCurves = DefaultCurve();

protected:
    void Describe(Fields& fields) override;
    void Awake() override { Bind(eShaderProperties); }
    void OnEnable() override;
    void Apply(float position) override;
};

/// Multiplies a colour of the material by a gradient.
class UEff_ShaderColorGradient final : public ShaderCurveEffect
{
public:
    EShaderProperties eShaderColorProperties = EShaderProperties::_TintColor;
    Gradient mColor;

protected:
    void Describe(Fields& fields) override;
    void Awake() override;
    void Apply(float position) override;
};

} // namespace brigade

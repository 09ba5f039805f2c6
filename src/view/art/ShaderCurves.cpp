/*
 * Drives one material property over the passes timed by CurveEffect. Bind, called from Awake,
 * chooses the material and records its starting value; Apply then writes a number from a curve or
 * a tinted colour.
 */
#include "view/art/ShaderCurves.h"

#include "platform/render/Renderer.h"
#include "platform/scene/Fields.h"

namespace brigade
{

namespace
{

// Indexed by EShaderProperties, so the order must match the enum: _Cutoff has the value 2 and is
// the third name here.
const std::initializer_list<std::string_view> ShaderPropertyNames{
    "_TintColor", "_MainColor", "_Cutoff",         "_Color",     "_EmissionColor", "_EmissionPower",
    "_MaskPow",   "_Speed",     "_DissolveAmount", "_JRimPower", "_JRimIntensity", "_JRimColor"};

} // namespace

void ShaderCurveEffect::DescribeProperty(Fields& fields, std::string_view name, EShaderProperties& property)
{
    CurveEffect::Describe(fields);
    fields(name, property, ShaderPropertyNames);
    fields("mUseSharedMaterial", mUseSharedMaterial);
}

void ShaderCurveEffect::Bind(EShaderProperties property)
{
    auto* const renderer = GetComponent<Renderer>();
    const auto index = static_cast<std::size_t>(property);
    if (!renderer || index >= ShaderPropertyNames.size())
        return;
    mPropertyID = ShaderPropertyNames.begin()[index];
    // The shared material is checked first, so the object's own one is requested only when the
    // property exists. Otherwise mMaterial stays null and Apply does nothing.
    if (const auto shared = renderer->SharedMaterial(); shared && shared->HasProperty(mPropertyID))
    {
        mMaterial = mUseSharedMaterial ? shared : renderer->OwnMaterial();
        mStartValue = mMaterial->GetColor(mPropertyID);
    }
}

void ShaderCurveEffect::OnDisable()
{
    if (mMaterial && mUseSharedMaterial)
        mMaterial->SetColor(mPropertyID, mStartValue);
}

void UEff_ShaderKeywordCurves::Describe(Fields& fields)
{
    DescribeProperty(fields, "eShaderProperties", eShaderProperties);
    fields("mKeywordCurves", mKeywordCurves);
}

void UEff_ShaderKeywordCurves::OnEnable()
{
    CurveEffect::OnEnable();
    // Shows the start of the curve at once instead of waiting for the first Update.
    Apply(0);
}

void UEff_ShaderKeywordCurves::Apply(float position)
{
    if (mMaterial)
        mMaterial->SetFloat(mPropertyID, Value(mKeywordCurves, position));
}

void UEff_ShaderColorGradient::Describe(Fields& fields)
{
    DescribeProperty(fields, "eShaderColorProperties", eShaderColorProperties);
    fields("mColor", mColor);
}

void UEff_ShaderColorGradient::Awake()
{
    Bind(eShaderColorProperties);
    Apply(0);
}

void UEff_ShaderColorGradient::Apply(float position)
{
    if (!mMaterial)
        return;
    // The tint multiplies the recorded start value, not the current colour, so repeated frames do
    // not compound: 0.5 on a start of 0.8 stays 0.4.
    const Color tint = mColor.Evaluate(position);
    mMaterial->SetColor(
        mPropertyID, {tint.r * mStartValue.r, tint.g * mStartValue.g, tint.b * mStartValue.b, tint.a * mStartValue.a});
}

} // namespace brigade

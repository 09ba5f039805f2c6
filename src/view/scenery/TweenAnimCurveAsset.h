#pragma once

#include "platform/assets/Asset.h"
#include "platform/scene/AnimationCurve.h"
#include "platform/scene/Fields.h"

namespace brigade
{

/// A shake, as curves of the time in seconds. The scale multiplies the rest pose, the others are added to it.
struct TweenAnimCurveAsset final : Asset
{
    AnimationCurve ScaleCurve{{Keyframe{.value = 1}}};
    AnimationCurve PositionXCurve, PositionYCurve, PositionZCurve;
    AnimationCurve RotationXCurve, RotationYCurve, RotationZCurve;

    static std::shared_ptr<TweenAnimCurveAsset> Read(const JsonValue& json)
    {
        auto asset = std::make_shared<TweenAnimCurveAsset>();
        Fields fields(json);
        fields("ScaleCurve", asset->ScaleCurve);
        fields("PositionXCurve", asset->PositionXCurve);
        fields("PositionYCurve", asset->PositionYCurve);
        fields("PositionZCurve", asset->PositionZCurve);
        fields("RotationXCurve", asset->RotationXCurve);
        fields("RotationYCurve", asset->RotationYCurve);
        fields("RotationZCurve", asset->RotationZCurve);
        return asset;
    }
};

} // namespace brigade

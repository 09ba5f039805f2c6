#pragma once

#include "platform/io/Json.h"

#include <vector>

namespace brigade
{

/// Which tangents of a key have a weight of their own. Effect files hold these numbers.
enum class WeightedMode
{
    None,
    In,
    Out,
    Both
};

/// One key of a curve. Tangents are slopes; an infinite one makes its segment a step.
struct Keyframe
{
    float time = 0;
    float value = 0;
    float inTangent = 0;
    float outTangent = 0;
    float inWeight = 1.0f / 3; ///< how far the tangent reaches, as a fraction of its segment
    float outWeight = 1.0f / 3;
    WeightedMode weightedMode = WeightedMode::None;
    int tangentMode = 0; ///< of the editor that the key came from; only carried along
};

/// A value over time, by cubic segments between keys. It is written in one of three ways:
///
///     0.5                          a constant
///     [0, 1, 0.8]                  values at even distances from time 0 to 1
///     [[0, 0], [0.2, 1, 0, -2]]    keys: time and value, then optionally both tangents, both weights, weighted mode
///
/// Keys without tangents are passed smoothly, and never overshot.
class AnimationCurve
{
public:
    /// How the keys without tangents are joined.
    enum class Interpolation
    {
        Smooth,
        Linear,
        Step
    };

    /// How a written curve is laid out in time.
    struct Layout
    {
        float length = 1;       ///< what evenly spaced values are spread over
        bool isLooping = false; ///< whether it comes back to its first value at `length`
        Interpolation interpolation = Interpolation::Smooth;
    };

    AnimationCurve() = default;
    explicit AnimationCurve(std::vector<Keyframe> keys);

    static AnimationCurve EaseInOut(float startTime, float startValue, float endTime, float endValue);

    /// Throws when the value is no curve.
    static AnimationCurve FromJson(const JsonValue& json, const Layout& layout);
    static AnimationCurve FromJson(const JsonValue& json) { return FromJson(json, Layout()); }
    JsonValue ToJson(JsonDocument::AllocatorType& allocator) const;

    /// In the order of their times.
    const std::vector<Keyframe>& Keys() const { return mKeys; }

    /// Beyond its ends the curve keeps their values; without keys it is 0.
    float Evaluate(float time) const;

private:
    std::vector<Keyframe> mKeys;
};

} // namespace brigade

/*
 * Stores a curve as keys in order of time and evaluates it as cubic Bezier segments between
 * neighbours. FromJson first reads keys, marking missing tangents as NaN, then sorts them, closes
 * a loop and at last chooses the open tangents; that needs the final neighbours, so the order of
 * these steps matters. Evaluate finds the segment by binary search, which relies on the sorted
 * keys.
 */
#include "platform/scene/AnimationCurve.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <stdexcept>

namespace brigade
{
namespace
{

/// Marks a tangent that is still to be chosen.
constexpr float OpenTangent = std::numeric_limits<float>::quiet_NaN();

float CubicBezier(float p0, float p1, float p2, float p3, float u)
{
    const float v = 1 - u;
    return v * v * v * p0 + 3 * v * v * u * p1 + 3 * v * u * u * p2 + u * u * u * p3;
}

/// The parameter at which the Bezier curve through 0, p1, p2 and 1 has that value. By bisection: the curve only rises.
float BezierParameter(float p1, float p2, float value)
{
    float low = 0;
    float high = 1;
    // Each pass halves the range, so as many passes as a float has binary digits bring it down to
    // the precision of a float near 1.
    for (int i = 0; i < std::numeric_limits<float>::digits; ++i)
    {
        const float middle = (low + high) / 2;
        (CubicBezier(0, p1, p2, 1, middle) <= value ? low : high) = middle;
    }
    return low;
}

float EvaluateSegment(const Keyframe& a, const Keyframe& b, float time)
{
    // This must come before the arithmetic, which an infinite or open tangent would turn into
    // infinities or NaN. The value of the first key holds for the whole segment.
    if (!std::isfinite(a.outTangent) || !std::isfinite(b.inTangent))
        return a.value;

    const bool isOutWeighted = a.weightedMode == WeightedMode::Out || a.weightedMode == WeightedMode::Both;
    const bool isInWeighted = b.weightedMode == WeightedMode::In || b.weightedMode == WeightedMode::Both;
    const float outWeight = isOutWeighted ? std::clamp(a.outWeight, 0.0f, 1.0f) : 1.0f / 3;
    const float inWeight = isInWeighted ? std::clamp(b.inWeight, 0.0f, 1.0f) : 1.0f / 3;

    // With both weights at a third, time runs evenly along the segment: it is the Hermite spline.
    const float duration = b.time - a.time;
    // Evaluate only passes neighbours with a.time <= time < b.time, so the duration is never zero.
    const float progress = (time - a.time) / duration;
    // Weights bend time as well, so the parameter has to be searched for. The second control point
    // is measured back from the end, hence 1 - inWeight.
    const float u = isOutWeighted || isInWeighted ? BezierParameter(outWeight, 1 - inWeight, progress) : progress;
    const float rise = b.value - a.value;
    // From value 0 at time 0 to 4 at time 2 with flat tangents, the control points are 0, 0, 4, 4;
    // at time 1, u is 0.5 and the result is 2.
    return a.value +
           CubicBezier(0, outWeight * duration * a.outTangent, rise - inWeight * duration * b.inTangent, rise, u);
}

float Slope(const Keyframe& a, const Keyframe& b)
{
    // Two keys at the same time form a jump, which has no slope to pass on.
    return b.time > a.time ? (b.value - a.value) / (b.time - a.time) : 0;
}

void ChooseTangents(std::vector<Keyframe>& keys, const AnimationCurve::Layout& layout)
{
    if (keys.empty())
        return;
    const std::size_t last = keys.size() - 1;
    const bool wraps = layout.isLooping && last > 0;
    for (std::size_t i = 0; i <= last; ++i)
    {
        Keyframe& key = keys[i];
        // A tangent that was written in the file stays as it is.
        if (!std::isnan(key.inTangent))
            continue;
        // In a loop the first key takes the slope of the last segment as the one before it, and
        // the last key that of the first segment as the one after it, so the curve runs smoothly
        // through the seam.
        const float before = i > 0 ? Slope(keys[i - 1], key) : wraps ? Slope(keys[last - 1], keys[last]) : 0;
        const float after = i < last ? Slope(key, keys[i + 1]) : wraps ? Slope(keys[0], keys[1]) : 0;
        switch (layout.interpolation)
        {
        // Slopes 1 and 3 give 2 * 1 * 3 / 4 = 1.5. Slopes of opposite signs, or a flat one, give
        // 0, so a peak stays at its key.
        case AnimationCurve::Interpolation::Smooth:
            // The harmonic mean keeps the spline monotonic between its keys.
            key.inTangent = key.outTangent = before * after > 0 ? 2 * before * after / (before + after) : 0;
            break;
        case AnimationCurve::Interpolation::Linear:
            key.inTangent = before;
            key.outTangent = after;
            break;
        case AnimationCurve::Interpolation::Step:
            key.inTangent = 0;
            key.outTangent = std::numeric_limits<float>::infinity();
            break;
        }
    }
}

Keyframe ReadKey(const JsonValue& json)
{
    const auto numbers = json.GetArray();
    const auto count = numbers.Size();
    if (count != 2 && count != 4 && count != 6 && count != 7)
        throw std::runtime_error("a key of a curve has 2, 4, 6 or 7 numbers");

    // The open mark survives only in a key of two numbers; longer ones overwrite it. Six numbers
    // include weights but no mode, so both weights count.
    Keyframe key{.inTangent = OpenTangent, .weightedMode = count == 6 ? WeightedMode::Both : WeightedMode::None};
    float* const fields[] = {&key.time, &key.value, &key.inTangent, &key.outTangent, &key.inWeight, &key.outWeight};
    for (rapidjson::SizeType i = 0; i < count && i < std::size(fields); ++i)
        *fields[i] = numbers[i].GetFloat();
    if (count == 7)
        key.weightedMode = static_cast<WeightedMode>(numbers[6].GetInt());
    return key;
}

void SortByTime(std::vector<Keyframe>& keys)
{
    // A NaN time would break the order that sorting and searching need.
    std::erase_if(keys, [](const Keyframe& key) { return !std::isfinite(key.time) || !std::isfinite(key.value); });
    // Being stable, this keeps keys of equal time as written: the curve arrives at the first of
    // them and goes on from the last.
    std::ranges::stable_sort(keys, {}, &Keyframe::time);
}

} // namespace

AnimationCurve::AnimationCurve(std::vector<Keyframe> keys) : mKeys(std::move(keys))
{
    SortByTime(mKeys);
}

AnimationCurve AnimationCurve::EaseInOut(float startTime, float startValue, float endTime, float endValue)
{
    return AnimationCurve({{startTime, startValue}, {endTime, endValue}});
}

AnimationCurve AnimationCurve::FromJson(const JsonValue& json, const Layout& layout)
{
    if (json.IsNumber())
        return AnimationCurve({Keyframe{0, json.GetFloat()}});

    const auto elements = json.GetArray();
    // Three values lie at 0, 0.5 and 1 of the length, but in a loop at 0, 1/3 and 2/3, as the last
    // third leads back to the start. The minimum of 1 avoids a division by zero for a single
    // value.
    const float segments = std::max(1.0f, static_cast<float>(elements.Size()) - (layout.isLooping ? 0 : 1));
    std::vector<Keyframe> keys;
    for (const JsonValue& element : elements)
    {
        const float evenTime = layout.length * (static_cast<float>(keys.size()) / segments);
        keys.push_back(element.IsNumber() ? Keyframe{evenTime, element.GetFloat(), OpenTangent} : ReadKey(element));
    }
    SortByTime(keys);

    if (layout.isLooping && !keys.empty() && keys.back().time < layout.length)
    {
        // The copy of the first key at the end makes the curve return to its first value.
        keys.push_back(keys.front());
        keys.back().time = layout.length;
    }
    ChooseTangents(keys, layout);
    return AnimationCurve(std::move(keys));
}

JsonValue AnimationCurve::ToJson(JsonDocument::AllocatorType& allocator) const
{
    JsonValue json(rapidjson::kArrayType);
    for (const Keyframe& key : mKeys)
    {
        JsonValue numbers(rapidjson::kArrayType);
        for (const float number : {key.time, key.value, key.inTangent, key.outTangent, key.inWeight, key.outWeight})
            numbers.PushBack(number, allocator);
        json.PushBack(numbers.PushBack(static_cast<int>(key.weightedMode), allocator), allocator);
    }
    return json;
}

float AnimationCurve::Evaluate(float time) const
{
    if (mKeys.empty())
        return 0;
    // This is the first key later than the time, so exactly at a key that key already counts.
    const auto next = std::ranges::upper_bound(mKeys, time, {}, &Keyframe::time);
    if (next == mKeys.begin())
        return next->value;
    if (next == mKeys.end())
        return mKeys.back().value;
    return EvaluateSegment(*(next - 1), *next, time);
}

} // namespace brigade

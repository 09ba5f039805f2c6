#pragma once

#include "platform/io/Json.h"
#include "platform/scene/Color.h"

#include <vector>

namespace brigade
{

/// A colour over time, blended linearly between keys. It is written in one of three ways:
///
///     "gold"                             one colour
///     ["gold", "tomato/0"]               colours at even distances from time 0 to 1
///     [[0.2, "gold"], [1, "tomato/0"]]   keys of a time and a colour
class Gradient
{
public:
    Gradient() = default;

    /// Throws unless the times rise and there is one for each colour, or none at all.
    explicit Gradient(std::vector<Color> colors, std::vector<float> times = {});

    /// Beyond its ends the gradient keeps their colours; without keys it is white.
    Color Evaluate(float time) const;

    /// Throws when the value is no gradient.
    static Gradient FromJson(const JsonValue& json);
    JsonValue ToJson(JsonDocument::AllocatorType& allocator) const;

private:
    std::vector<Color> mColors;
    std::vector<float> mTimes;
};

} // namespace brigade

/*
 * Blends colours over time from two parallel lists, the colours and their times. The constructor
 * makes sure that the lists match in length and that the times never fall, and the search in
 * Evaluate relies on both. FromJson brings its notations down to these lists, while ToJson writes
 * keys of time and colour.
 */
#include "platform/scene/Gradient.h"

#include "platform/scene/Fields.h"
#include "platform/scene/VectorMath.h"

#include <algorithm>
#include <stdexcept>

namespace brigade
{

Gradient::Gradient(std::vector<Color> colors, std::vector<float> times)
    : mColors(std::move(colors)), mTimes(std::move(times))
{
    // Three colours get the times 0, 0.5 and 1. The first is set apart because a single colour
    // would divide 0 by 0.
    if (mTimes.empty())
        for (std::size_t i = 0; i < mColors.size(); ++i)
            mTimes.push_back(i == 0 ? 0 : static_cast<float>(i) / static_cast<float>(mColors.size() - 1));
    if (mTimes.size() != mColors.size() || !std::ranges::is_sorted(mTimes))
        throw std::invalid_argument("a gradient needs rising times, one for each colour");
}

Color Gradient::Evaluate(float time) const
{
    if (mColors.empty())
        return {};
    // The first key later than the time, so the divisor below is above zero even where keys share
    // a time. With times 0, 0.5 and 1, a time of 0.75 gives next 2 and t 0.5.
    const std::size_t next = std::ranges::upper_bound(mTimes, time) - mTimes.begin();
    if (next == 0 || next == mTimes.size())
        return next == 0 ? mColors.front() : mColors.back();

    const Color& a = mColors[next - 1];
    const Color& b = mColors[next];
    const float t = (time - mTimes[next - 1]) / (mTimes[next] - mTimes[next - 1]);
    return {Lerp(a.r, b.r, t), Lerp(a.g, b.g, t), Lerp(a.b, b.b, t), Lerp(a.a, b.a, t)};
}

Gradient Gradient::FromJson(const JsonValue& json)
{
    if (json.IsString())
        return Gradient({Fields::ValueOf<Color>(json)});

    std::vector<Color> colors;
    std::vector<float> times;
    for (const JsonValue& key : json.GetArray())
    {
        // A colour has three or four numbers, so a list of two must be a time and a colour. Mixing
        // keys with and without times leaves too few times, and the constructor throws.
        const bool hasTime = key.IsArray() && key.Size() == 2;
        if (hasTime)
            times.push_back(key[0].GetFloat());
        colors.push_back(Fields::ValueOf<Color>(hasTime ? key[1] : key));
    }
    return Gradient(std::move(colors), std::move(times));
}

JsonValue Gradient::ToJson(JsonDocument::AllocatorType& allocator) const
{
    JsonValue json(rapidjson::kArrayType);
    for (std::size_t i = 0; i < mColors.size(); ++i)
    {
        JsonValue color(rapidjson::kArrayType);
        for (const float part : {mColors[i].r, mColors[i].g, mColors[i].b, mColors[i].a})
            color.PushBack(part, allocator);
        JsonValue key(rapidjson::kArrayType);
        json.PushBack(key.PushBack(mTimes[i], allocator).PushBack(color, allocator), allocator);
    }
    return json;
}

} // namespace brigade

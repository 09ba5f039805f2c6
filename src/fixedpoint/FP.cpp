/*
 * Converts fixed-point numbers from and to text and computes their roots and trigonometric
 * functions. Sine and cosine share one range reduction and a table of the first quadrant, and
 * cosine is a shifted sine. The arc cosine goes through the square root and the arc tangent, and
 * the arc sine through the arc cosine. Where a root starts from a floating-point guess, an integer
 * residual corrects it.
 */
#include "fixedpoint/FP.h"

#include "fixedpoint/TrigTables.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <optional>
#include <stdexcept>

namespace brigade
{

namespace
{

/// An integer with white space around it and a sign before it, if the text is exactly that.
std::optional<int> ParseInt(std::string_view text)
{
    constexpr std::string_view whiteSpace = " \t\n\v\f\r";
    // For blank text the search gives npos, so the minimum drops everything, and from_chars then
    // refuses the empty rest.
    text.remove_prefix(std::min(text.find_first_not_of(whiteSpace), text.size()));
    text.remove_suffix(text.size() - (text.find_last_not_of(whiteSpace) + 1));
    // from_chars takes a minus but no plus. "+-5" keeps its plus so that it is refused rather than
    // read as -5.
    if (text.starts_with('+') && !text.starts_with("+-"))
        text.remove_prefix(1);

    int value = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    if (error != std::errc{} || end != text.data() + text.size())
        return std::nullopt;
    return value;
}

} // namespace

FP FP::FromDecimal(long double value)
{
    long double scaled = value * 0x1p32L;
    // Negated so that NaN, which fails both comparisons, throws as well.
    if (!(scaled >= -0x1p63L && scaled < 0x1p63L))
        throw std::overflow_error("Value does not fit into a fixed-point number");
    return FromRaw(static_cast<int64_t>(scaled));
}

FP FP::StringToFix(std::string_view text)
{
    size_t point = text.find('.');
    if (point == std::string_view::npos)
    {
        if (std::optional<int> value = ParseInt(text))
            return *value;
        throw std::invalid_argument("Not a whole number: " + std::string(text));
    }
    if (point == 0)
        throw std::invalid_argument("No digits before the point: " + std::string(text));

    std::string_view fractionText = text.substr(point + 1);
    // A second point ends the fraction: "1.5.9" reads as 1.5.
    fractionText = fractionText.substr(0, fractionText.find('.'));
    std::optional<int> integer = ParseInt(text.substr(0, point));
    std::optional<int> fraction = ParseInt(fractionText);
    if (!integer || !fraction)
        return Zero;

    // Ten places and more share one denominator: that is how all clients read them.
    int64_t denominator = 1;
    for (size_t i = 0; i < fractionText.size(); ++i)
        denominator = std::min<int64_t>(denominator * 10, INT32_MAX);

    // The sign comes from the text because the whole part of "-0.5" parses as plain 0. "-3.5"
    // becomes 3 + 5/10, which is then negated.
    int sign = text.starts_with('-') ? -1 : 1;
    FP value = Mix(*integer * sign, *fraction, static_cast<int>(denominator));
    return sign < 0 ? -value : value;
}

std::string FP::ToString() const
{
    // Negated as unsigned, since the lowest raw value has no positive counterpart in 64 signed
    // bits.
    uint64_t magnitude = mRaw < 0 ? 0 - static_cast<uint64_t>(mRaw) : static_cast<uint64_t>(mRaw);
    std::string text = (mRaw < 0 ? "-" : "") + std::to_string(magnitude >> 32);
    uint64_t fraction = magnitude & FRACTION_MASK;
    if (fraction != 0)
        text += '.';
    // Each round moves one decimal digit above bit 32, and the mask then removes it. Multiplying
    // by ten also shifts out a factor of two, so at most 32 rounds are needed.
    for (; fraction != 0; fraction &= FRACTION_MASK)
    {
        fraction *= 10;
        text += static_cast<char>('0' + (fraction >> 32));
    }
    return text;
}

std::string FP::ToString(std::string_view format) const
{
    size_t point = format.find('.');
    size_t decimals = point == std::string_view::npos ? 0 : format.size() - point - 1;
    // "F" without a readable number means two decimals.
    if (format.starts_with('F') || format.starts_with('f'))
        decimals = static_cast<size_t>(ParseInt(format.substr(1)).value_or(2));

    std::array<char, 64> text;
    int precision = static_cast<int>(std::min<size_t>(decimals, FRACTIONAL_BITS));
    auto end = std::to_chars(text.begin(), text.end(), AsDouble(), std::chars_format::fixed, precision).ptr;
    return {text.begin(), end};
}

FP FP::Sqrt(FP x)
{
    if (x == Zero)
        return Zero;
    if (x < Zero)
        throw std::out_of_range("x: Negative value passed to Sqrt");

    // The floating-point root is off by one at most. The residual tells, and fits into 64 bits although the square does
    // not.
    int64_t root = std::lrint(std::sqrt(static_cast<double>(x.mRaw)) * 0x1p16);
    // The nearest root leaves a residual above -root and at most root; outside of that, the
    // branches below move the root by one and keep the residual in step, as the last correction
    // reads it again.
    int64_t missing = (x.mRaw << 32) - root * root;
    if (missing > root)
    {
        missing -= 2 * root + 1;
        ++root;
    }
    else if (missing <= -root)
    {
        missing += 2 * root - 1;
        --root;
    }

    // Beyond 2^30, when the whole part leaves much over, all clients take the root of slightly less and can so end one
    // below the nearest.
    if (x.mRaw >> 62 != 0)
    {
        int64_t whole = root >> 16;
        bool muchLeft = static_cast<uint64_t>(x.mRaw - whole * whole) >= FRACTION_RANGE;
        if (muchLeft && missing - (1 << 30) <= -root)
            --root;
    }
    return FromRaw(root);
}

int64_t FP::ClampSinValue(int64_t angle, bool& flipHorizontal, bool& flipVertical)
{
    // The remainder has the sign of the angle, so a negative one needs a turn added.
    int64_t clamped = angle % PI_TIMES_2;
    if (angle < 0)
        clamped += PI_TIMES_2;

    // Twice, since a whole turn is one step more than two halves. Cheaper than a remainder.
    flipVertical = clamped >= PI;
    clamped -= flipVertical ? PI : 0;
    clamped -= clamped >= PI ? PI : 0;

    // In the second quadrant the sine falls again, so callers read the table from its end. Minus a
    // quarter turn ends up with both flips and index 0: the last entry, negated.
    flipHorizontal = clamped >= PI_OVER_2;
    return clamped - (flipHorizontal ? PI_OVER_2 : 0);
}

FP FP::SinRadian(FP x)
{
    bool flipHorizontal = false;
    bool flipVertical = false;
    FP clamped = FromRaw(ClampSinValue(x.mRaw, flipHorizontal, flipVertical));

    int index = Round(clamped * LutInterval).AsInt();
    int64_t value = SinLut(flipHorizontal ? LUT_SIZE - 1 - index : index);
    return FromRaw(flipVertical ? -value : value);
}

FP FP::FastSin(FP x)
{
    bool flipHorizontal = false;
    bool flipVertical = false;
    int64_t clamped = ClampSinValue(x.mRaw, flipHorizontal, flipVertical);

    // The shift counts 131072 entries in a radian, slightly more than the table has, so the end of
    // the quadrant would give index 205887, one too far.
    int index = std::min(static_cast<int>(clamped >> 15), LUT_SIZE - 1);
    int64_t value = SinLut(flipHorizontal ? LUT_SIZE - 1 - index : index);
    return FromRaw(flipVertical ? -value : value);
}

FP FP::CosRadian(FP x)
{
    // Both shifts give the same sine; subtracting from positive angles keeps the sum from
    // overflowing near the maximum.
    return SinRadian(x > Zero ? x - FromRaw(PI + PI_OVER_2) : x + PiOver2);
}

FP FP::FastCos(FP x)
{
    return FastSin(x > Zero ? x - FromRaw(PI + PI_OVER_2) : x + PiOver2);
}

FP FP::Tan(FP x)
{
    FP clamped = x % Pi;
    bool flip = clamped < Zero;
    clamped = Abs(clamped);
    if (clamped > PiOver2)
    {
        // tan(pi - a) = -tan(a), so the table need only reach a quarter turn.
        flip = !flip;
        clamped = Pi - clamped;
    }

    FP position = clamped * LutInterval;
    FP nearestPosition = Round(position);
    FP error = position - nearestPosition;
    int index = nearestPosition.AsInt();
    FP nearest = FromRaw(TanLut[index]);
    FP second = FromRaw(TanLut[index + Sign(error)]);
    // The error's sign gives the direction and the absolute difference the step: position 10.75
    // takes entry 11 and goes a quarter of the way back to entry 10.
    FP value = nearest + error * FastAbs(nearest - second);
    return flip ? -value : value;
}

FP FP::Atan(FP z)
{
    if (z == Zero)
        return Zero;

    bool negative = z < Zero;
    if (negative)
        z = -z;
    // atan(z) = pi/2 - atan(1/z). With z at most 1, each term of the series is less than about
    // half the one before, so few rounds suffice.
    bool invert = z > One;
    if (invert)
        z = One / z;

    // Euler's series.
    FP square = z * z;
    FP squarePlusOne = square + One;
    FP dividendStep = 2 * square;
    FP divisorStep = 2 * squarePlusOne;
    FP dividend = dividendStep;
    FP divisor = 3 * squarePlusOne;
    FP result = One;
    FP term = One;
    for (int i = 2; i < 30; ++i)
    {
        term *= dividend / divisor;
        result += term;
        if (term == Zero)
            break;
        dividend += dividendStep;
        divisor += divisorStep;
    }
    result = result * z / squarePlusOne;

    if (invert)
        result = PiOver2 - result;
    return negative ? -result : result;
}

FP FP::Atan2(FP y, FP x)
{
    if (x == Zero)
    {
        if (y == Zero)
            return Zero;
        return y > Zero ? PiOver2 : -PiOver2;
    }

    constexpr FP c = FromRaw(0x47AE147C); // 0.28
    FP z = y / x;
    FP scaledSquare = c * z * z;
    if (scaledSquare + One == MaxValue)
        return y < Zero ? -PiOver2 : PiOver2;

    if (Abs(z) < One)
    {
        FP angle = z / (One + scaledSquare);
        if (x > Zero)
            return angle;
        // The quotient loses the quadrant. For y = 1 and x = -2 the angle is about -0.467, and
        // adding pi gives 2.674.
        return y < Zero ? angle - Pi : angle + Pi;
    }
    FP angle = PiOver2 - z / (z * z + c);
    return y < Zero ? angle - Pi : angle;
}

FP FP::Asin(FP x)
{
    return PiOver2 - Acos(x);
}

FP FP::Acos(FP x)
{
    if (-(EN5 + One) < x && x < NegativeOne)
        x = NegativeOne;
    // Values this close to an end snap to it, so that 1 - x * x below cannot turn negative and
    // make Sqrt throw.
    if ((x - One).IsFloatZero())
        x = One;
    if ((x + One).IsFloatZero())
        x = NegativeOne;
    if (x < NegativeOne || x > One)
        throw std::out_of_range("x: " + x.ToString() + " Must between -FP.One and FP.One");

    if (x == Zero)
        return PiOver2;
    FP result = Atan(Sqrt(One - x * x) / x);
    // Atan gives a negative angle for negative x: -0.5 leads to about -1.047, and adding pi gives
    // 2.094.
    return x < Zero ? result + Pi : result;
}

} // namespace brigade

#pragma once

#include <bit>
#include <cmath>
#include <compare>
#include <concepts>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

namespace brigade
{

/// The simulation's number: Q32.32 fixed point in a signed 64-bit integer, deterministic on every device.
///
/// Lockstep needs bit-identical results, so the rounding, wrapping and saturation of every operation are fixed: sums
/// and products wrap, products round down, quotients round to nearest and saturate.
class FP
{
public:
    constexpr FP() = default;
    /// Only an int converts implicitly; everything else goes through a named function.
    template <std::same_as<int> T>
    constexpr FP(T value) : mRaw(int64_t{value} << 32)
    {
    }

    /// The number whose 64 bits are given.
    static constexpr FP FromRaw(int64_t raw);
    static constexpr FP FromInt(int value) { return value; }
    /// Wraps: a value outside the 32-bit range loses its high bits.
    static constexpr FP FromLong(int64_t value) { return FromRaw(value << 32); }
    /// Truncates; a value out of range saturates, NaN gives zero.
    static constexpr FP FromFloat(float value) { return FromDouble(value); }
    static constexpr FP FromDouble(double value);
    /// Truncates, and throws std::overflow_error for a value out of range.
    static FP FromDecimal(long double value);
    /// numerator / denominator.
    static constexpr FP Ratio(int numerator, int denominator);
    /// integer + numerator / denominator.
    static constexpr FP Mix(int integer, int numerator, int denominator);
    /// Reads "7" or "-3.5" as configuration texts write it. Text that cannot be read throws std::invalid_argument;
    /// if it has a point after the first character, it is zero.
    static FP StringToFix(std::string_view text);

    constexpr int64_t RawValue() const { return mRaw; }
    /// Rounds down, as do AsInt and ToInt.
    constexpr int64_t AsLong() const { return mRaw >> 32; }
    constexpr int AsInt() const { return static_cast<int>(mRaw >> 32); }
    static constexpr int ToInt(FP value) { return value.AsInt(); }
    /// Floats are for presentation only: they would desync a battle.
    constexpr float AsFloat() const { return static_cast<float>(mRaw) * 0x1p-32F; }
    static constexpr float ToFloat(FP value) { return value.AsFloat(); }
    constexpr double AsDouble() const { return static_cast<double>(mRaw) * 0x1p-32; }
    constexpr long double AsDecimal() const { return static_cast<long double>(mRaw) * 0x1p-32L; }
    /// All digits of the exact value: "-0.5", "12".
    std::string ToString() const;
    /// Rounded to the decimals that the format shows: "F2" and "0.00" both ask for two.
    std::string ToString(std::string_view format) const;

    friend constexpr FP operator+(FP x, FP y) { return FromRaw(x.mRaw + y.mRaw); }
    friend constexpr FP operator-(FP x, FP y) { return FromRaw(x.mRaw - y.mRaw); }
    friend constexpr FP operator*(FP x, FP y);
    /// A quotient out of range gives MaxValue or MinValue, a zero divisor gives -1.
    friend constexpr FP operator/(FP x, FP y);
    /// Has the sign of x; a zero divisor gives x.
    friend constexpr FP operator%(FP x, FP y);
    /// The lowest raw value cannot be negated and gives MaxValue.
    friend constexpr FP operator-(FP x);
    constexpr FP& operator+=(FP other) { return *this = *this + other; }
    constexpr FP& operator-=(FP other) { return *this = *this - other; }
    constexpr FP& operator*=(FP other) { return *this = *this * other; }
    constexpr FP& operator/=(FP other) { return *this = *this / other; }
    constexpr FP& operator%=(FP other) { return *this = *this % other; }

    static constexpr FP FastAdd(FP x, FP y) { return x + y; }
    static constexpr FP FastSub(FP x, FP y) { return x - y; }
    static constexpr FP FastMul(FP x, FP y) { return x * y; }
    static constexpr FP FastMod(FP x, FP y) { return x % y; }
    /// Saturating sum, difference and product.
    static constexpr FP OverflowAdd(FP x, FP y);
    static constexpr FP OverflowSub(FP x, FP y);
    static constexpr FP OverflowMul(FP x, FP y);
    /// The wrapped sum; sets overflow when an odd number of x, y and the sum is negative, and never clears it.
    static constexpr int64_t AddOverflowHelper(int64_t x, int64_t y, bool& overflow);
    static constexpr int CountLeadingZeroes(uint64_t x) { return std::countl_zero(x); }

    static constexpr FP Floor(FP x) { return FromRaw(x.mRaw & INTEGER_MASK); }
    static constexpr FP Ceiling(FP x);
    /// To the nearest integer, halves upwards.
    static constexpr FP Round(FP x);
    static constexpr int Sign(FP x) { return (x.mRaw > 0) - (x.mRaw < 0); }
    static constexpr FP Abs(FP x) { return x.mRaw < 0 ? -x : x; }
    /// As Abs, but the lowest raw value stays as it is.
    static constexpr FP FastAbs(FP x);

    friend constexpr bool operator==(FP x, FP y) = default;
    friend constexpr auto operator<=>(FP x, FP y) { return x.mRaw <=> y.mRaw; }
    constexpr bool Equals(FP other) const { return *this == other; }
    constexpr int CompareTo(FP other) const { return (mRaw > other.mRaw) - (mRaw < other.mRaw); }
    constexpr int GetHashCode() const { return static_cast<int>(mRaw ^ (mRaw >> 32)); }
    static constexpr bool IsInfinity(FP x);
    static constexpr bool IsNaN(FP x);
    /// Whether the number is at most FloatZero, or zeroDelta, away from zero.
    constexpr bool IsFloatZero() const;
    constexpr bool IsFloatZero(FP zeroDelta) const { return -zeroDelta <= *this && *this <= zeroDelta; }
    /// Becomes zero when it is nearly zero.
    constexpr void CheckFloatZero();

    /// Throws std::out_of_range for a negative value.
    static FP Sqrt(FP x);

    // Angles are in radians here and in degrees in FPMath.
    static FP SinRadian(FP x);
    static FP CosRadian(FP x);
    /// Sine and cosine that may pick the table's entry next to the nearest one.
    static FP FastSin(FP x);
    static FP FastCos(FP x);
    /// Range reduction: brings a raw angle into the first quadrant and says how it was mirrored.
    static int64_t ClampSinValue(int64_t angle, bool& flipHorizontal, bool& flipVertical);
    static FP Tan(FP x);
    static FP Atan(FP z);
    /// A quick approximation, wrong by up to 0.005.
    static FP Atan2(FP y, FP x);
    /// Asin and Acos forgive values up to 0.001 outside of [-1, 1] and throw std::out_of_range beyond.
    static FP Asin(FP x);
    static FP Acos(FP x);

    // Raw values and bit counts.
    static constexpr int64_t MAX_VALUE = INT64_MAX;
    static constexpr int64_t MIN_VALUE = INT64_MIN;
    static constexpr int NUM_BITS = 64;
    static constexpr int FRACTIONAL_PLACES = 32;
    static constexpr int INTEGER_BITS = 32;
    static constexpr int FRACTIONAL_BITS = 32;
    static constexpr int64_t ONE = 0x100000000;
    static constexpr int64_t TEN = 0xA00000000;
    static constexpr int64_t HALF = 0x80000000;
    static constexpr int64_t PI_TIMES_2 = 0x6487ED511;
    static constexpr int64_t PI = 0x3243F6A88;
    static constexpr int64_t PI_OVER_2 = 0x1921FB544;
    static constexpr int64_t LN2 = 0xB17217F7;
    static constexpr int64_t LOG2MAX = 0x1F00000000;
    static constexpr int64_t LOG2MIN = -0x2000000000;
    static constexpr int64_t E_RAW = 0x2B7E15162;
    static constexpr int64_t EPOW4 = 0x3699205C4E;
    static constexpr int64_t FRACTION_MASK = 0xFFFFFFFF;
    static constexpr int64_t INTEGER_MASK = ~FRACTION_MASK;
    static constexpr int64_t FRACTION_RANGE = 0x100000000;
    static constexpr int LUT_SIZE = 205887;

    static constexpr long double Precision = 0x1p-32L; ///< the value of FPrecision
    static const FP FPrecision;                        ///< the smallest step
    static const FP MaxValue, MinValue;                ///< the ends of the ordinary range
    static const FP PositiveInfinity, NegativeInfinity, NaN;
    static const FP Zero, One, NegativeOne, Two, Ten, Half;
    static const FP EN1, EN2, EN3, EN4, EN5, EN6, EN7, EN8; ///< 0.1, 0.01 and so on
    static const FP Epsilon, FloatZero;                     ///< 0.001, the tolerance of all geometry
    static const FP Pi, PiOver2, PiTimes2, PiInv, PiOver2Inv;
    static const FP Deg2Rad, Rad2Deg;
    static const FP LutInterval; ///< table entries in a radian
    static const FP Log2Max, Log2Min, Ln2, E, EPow4;
    static const FP FP0_2, FP0_5, FP0_7, Sqrt_2;

private:
    [[gnu::cold]] static constexpr FP DivideExactly(FP x, FP y);

    int64_t mRaw = 0;
};

constexpr FP FP::FromRaw(int64_t raw)
{
    FP result;
    result.mRaw = raw;
    return result;
}

inline constexpr FP FP::FPrecision = FromRaw(1);
inline constexpr FP FP::MaxValue = FromRaw(MAX_VALUE - 1);
inline constexpr FP FP::MinValue = FromRaw(MIN_VALUE + 2);
inline constexpr FP FP::PositiveInfinity = FromRaw(MAX_VALUE);
inline constexpr FP FP::NegativeInfinity = FromRaw(MIN_VALUE + 1);
inline constexpr FP FP::NaN = FromRaw(MIN_VALUE);
inline constexpr FP FP::Zero = 0;
inline constexpr FP FP::One = 1;
inline constexpr FP FP::NegativeOne = -1;
inline constexpr FP FP::Two = 2;
inline constexpr FP FP::Ten = 10;
inline constexpr FP FP::Half = FromRaw(HALF);
inline constexpr FP FP::EN1 = FromRaw(0x1999999A);
inline constexpr FP FP::EN2 = FromRaw(0x28F5C29);
inline constexpr FP FP::EN3 = FromRaw(0x418937);
inline constexpr FP FP::EN4 = FromRaw(0x68DB9);
inline constexpr FP FP::EN5 = FromRaw(0xA7C6);
inline constexpr FP FP::EN6 = FromRaw(0x10C7);
inline constexpr FP FP::EN7 = FromRaw(0x1AD);
inline constexpr FP FP::EN8 = FromRaw(0x2B);
inline constexpr FP FP::Epsilon = EN3;
inline constexpr FP FP::FloatZero = EN3;
inline constexpr FP FP::Pi = FromRaw(PI);
inline constexpr FP FP::PiOver2 = FromRaw(PI_OVER_2);
inline constexpr FP FP::PiTimes2 = FromRaw(PI_TIMES_2);
inline constexpr FP FP::PiInv = FromRaw(0x517CC1B7);
inline constexpr FP FP::PiOver2Inv = FromRaw(0xA2F9836E);
inline constexpr FP FP::Deg2Rad = FromRaw(0x477D1A9);
inline constexpr FP FP::Rad2Deg = FromRaw(0x394BB834D1);
inline constexpr FP FP::LutInterval = FromRaw(0x1FFFF19349798);
inline constexpr FP FP::Log2Max = FromRaw(LOG2MAX);
inline constexpr FP FP::Log2Min = FromRaw(LOG2MIN);
inline constexpr FP FP::Ln2 = FromRaw(LN2);
inline constexpr FP FP::E = FromRaw(E_RAW);
inline constexpr FP FP::EPow4 = FromRaw(EPOW4);
inline constexpr FP FP::FP0_2 = FromRaw(0x33333333);
inline constexpr FP FP::FP0_5 = Half;
inline constexpr FP FP::FP0_7 = FromRaw(0xB3333333);
inline constexpr FP FP::Sqrt_2 = FromRaw(0x16A09E668);

constexpr FP FP::FromDouble(double value)
{
    // The scaling is exact. The tests come first because an out-of-range conversion differs between processors.
    double scaled = value * 0x1p32;
    if (scaled != scaled)
        return Zero;
    if (scaled >= 0x1p63)
        return FromRaw(MAX_VALUE);
    if (scaled < -0x1p63)
        return FromRaw(MIN_VALUE);
    return FromRaw(static_cast<int64_t>(scaled));
}

constexpr FP operator-(FP x)
{
    return x == FP::NaN ? FP::MaxValue : FP::FromRaw(-x.mRaw);
}

constexpr FP operator*(FP x, FP y)
{
    return FP::FromRaw(static_cast<int64_t>((static_cast<__int128>(x.mRaw) * y.mRaw) >> 32));
}

constexpr FP operator/(FP x, FP y)
{
    if (!std::is_constant_evaluated())
    {
        // Fast path: the floating-point quotient is nearly always right. It counts only when its remainder proves it,
        // so the result stays deterministic; the bounds keep the remainder from overflowing.
        int64_t quotient = std::lrint(static_cast<double>(x.mRaw) * (0x1p32 / static_cast<double>(y.mRaw)));
        int64_t rest = (x.mRaw << 32) - quotient * y.mRaw;
        int64_t half = (y.mRaw < 0 ? -y.mRaw : y.mRaw) >> 1;
        constexpr int64_t bound = int64_t{1} << 50;
        if (-bound < quotient && quotient < bound && -half < rest && rest < half) [[likely]]
            return FP::FromRaw(quotient);
    }
    return FP::DivideExactly(x, y);
}

constexpr FP FP::DivideExactly(FP x, FP y)
{
    if (y.mRaw == 0)
        return NegativeOne;

    bool negative = (x.mRaw ^ y.mRaw) < 0;
    uint64_t dividend = x.mRaw < 0 ? 0 - static_cast<uint64_t>(x.mRaw) : static_cast<uint64_t>(x.mRaw);
    uint64_t divisor = y.mRaw < 0 ? 0 - static_cast<uint64_t>(y.mRaw) : static_cast<uint64_t>(y.mRaw);
    if (dividend >> 31 >= divisor)
        return negative ? MinValue : MaxValue;

    // Halves round away from zero.
    auto scaled = static_cast<unsigned __int128>(dividend) << 32;
    auto quotient = static_cast<int64_t>((scaled + divisor / 2) / divisor);
    return FromRaw(negative ? -quotient : quotient);
}

constexpr FP operator%(FP x, FP y)
{
    if (y.mRaw == 0)
        return x;
    // The lowest raw value by -1 would trap.
    return y.mRaw == -1 ? FP::Zero : FP::FromRaw(x.mRaw % y.mRaw);
}

constexpr FP FP::Ratio(int numerator, int denominator)
{
    return FP(numerator) / FP(denominator);
}

constexpr FP FP::Mix(int integer, int numerator, int denominator)
{
    return integer + Ratio(numerator, denominator);
}

constexpr FP FP::OverflowAdd(FP x, FP y)
{
    int64_t sum = 0;
    if (!__builtin_add_overflow(x.mRaw, y.mRaw, &sum))
        return FromRaw(sum);
    return FromRaw(x.mRaw > 0 ? MAX_VALUE : MIN_VALUE);
}

constexpr FP FP::OverflowSub(FP x, FP y)
{
    int64_t difference = 0;
    if (!__builtin_sub_overflow(x.mRaw, y.mRaw, &difference))
        return FromRaw(difference);
    return FromRaw(x.mRaw >= 0 ? MAX_VALUE : MIN_VALUE);
}

constexpr int64_t FP::AddOverflowHelper(int64_t x, int64_t y, bool& overflow)
{
    int64_t sum = x + y;
    overflow |= (x ^ y ^ sum) < 0;
    return sum;
}

constexpr FP FP::OverflowMul(FP x, FP y)
{
    int64_t xLow = x.mRaw & FRACTION_MASK;
    int64_t yLow = y.mRaw & FRACTION_MASK;
    int64_t xHigh = x.mRaw >> 32;
    int64_t yHigh = y.mRaw >> 32;
    int64_t highHigh = xHigh * yHigh;

    bool overflow = false;
    auto lowLow = static_cast<int64_t>(static_cast<uint64_t>(xLow * yLow) >> 32);
    int64_t sum = AddOverflowHelper(lowLow, xLow * yHigh, overflow);
    sum = AddOverflowHelper(sum, xHigh * yLow, overflow);
    sum = AddOverflowHelper(sum, highHigh << 32, overflow);

    bool sameSign = (x.mRaw ^ y.mRaw) >= 0;
    if (sameSign && (sum < 0 || (overflow && x > Zero)))
        return MaxValue;
    if (!sameSign && sum > 0)
        return MinValue;

    int64_t beyond = highHigh >> 32;
    if (beyond != 0 && beyond != -1)
        return sameSign ? MaxValue : MinValue;

    if (!sameSign)
    {
        FP larger = x > y ? x : y;
        FP smaller = x > y ? y : x;
        if (sum > smaller.mRaw && smaller < NegativeOne && larger > One)
            return MinValue;
    }
    return FromRaw(sum);
}

constexpr FP FP::Ceiling(FP x)
{
    return FromRaw((x.mRaw + FRACTION_MASK) & INTEGER_MASK);
}

constexpr FP FP::Round(FP x)
{
    return FromRaw((x.mRaw + HALF) & INTEGER_MASK);
}

constexpr FP FP::FastAbs(FP x)
{
    int64_t sign = x.mRaw >> 63;
    return FromRaw((x.mRaw + sign) ^ sign);
}

constexpr bool FP::IsInfinity(FP x)
{
    return x == PositiveInfinity || x == NegativeInfinity;
}

constexpr bool FP::IsNaN(FP x)
{
    return x == NaN;
}

constexpr bool FP::IsFloatZero() const
{
    return IsFloatZero(FloatZero);
}

constexpr void FP::CheckFloatZero()
{
    if (IsFloatZero())
        *this = Zero;
}

} // namespace brigade

/*
 * Pins the arithmetic of FP, a signed 64-bit number with 32 fractional bits, and the functions
 * FPMath builds on it. Most tests hand a list of CASE entries to Check, which compares raw values,
 * so a deviation of a single step fails. The expected values record what the functions return,
 * including table errors and odd edge cases, not the mathematically best result. A more precise
 * formula is therefore a change of behaviour and would make clients disagree.
 */
#include "fixedpoint/FPMath.h"

#include "support/FixedPoint.h"

#include <gtest/gtest.h>

#include <limits>
#include <stdexcept>

using namespace brigade;

namespace
{

// Its negative does not fit 64 bits, so negation, absolute value, division and remainder each need
// a rule for it.
constexpr int64_t Lowest = INT64_MIN;

// The text of the operation is kept beside its result, since raw numbers alone would not tell
// which entry failed.
struct Case
{
    const char* Operation;
    FP Result;
    int64_t Expected;
};

/// One line for each kind of behaviour: what is computed, and the raw value that all clients get.
void Check(std::initializer_list<Case> cases)
{
    for (const Case& c : cases)
        EXPECT_EQ(c.Result, Raw(c.Expected)) << c.Operation;
}

} // namespace

// The operation is both evaluated and turned into text. Commas in it must stand inside
// parentheses, or the preprocessor would split it. The cast lets expected values of any integer
// type into the braces.
#define CASE(operation, expected)                                                                                      \
    Case                                                                                                               \
    {                                                                                                                  \
#operation, operation, static_cast < int64_t>(expected)                                                        \
    }

TEST(FP, OnlyAnIntConvertsByItself)
{
    // Other number types are refused because a 64-bit integer could be meant as a value or as a
    // raw one, and a double would lose precision unnoticed. The named functions make that choice
    // visible.
    static_assert(std::is_convertible_v<int, FP>);
    static_assert(!std::is_constructible_v<FP, int64_t> && !std::is_constructible_v<FP, double>);
    static_assert(!std::is_constructible_v<FP, bool> && !std::is_constructible_v<FP, unsigned>);
    static_assert(std::is_trivially_copyable_v<FP> && sizeof(FP) == 8);
}

TEST(FP, ConstantsFollowFromTheirDefinitions)
{
    FP power = 1;
    for (FP constant : {FP::EN1, FP::EN2, FP::EN3, FP::EN4, FP::EN5, FP::EN6, FP::EN7, FP::EN8})
    {
        power *= 10;
        // The constants are rounded the way division rounds, so they equal 1 / 10, 1 / 100 and so
        // on to the last bit.
        EXPECT_EQ(constant, 1 / power);
    }
    EXPECT_EQ(FP::Deg2Rad, FP::Pi / 180);
    EXPECT_EQ(FP::Rad2Deg, 180 / FP::Pi);
    // Table entries per radian: with one less than the table size, a right angle falls on the last
    // entry.
    EXPECT_EQ(FP::LutInterval, (FP::LUT_SIZE - 1) / FP::PiOver2);
    EXPECT_EQ(FP::PiInv, FP::FromDecimal(0.3183098861837906715L));
    EXPECT_EQ(FP::PiOver2Inv, FP::FromDecimal(0.6366197723675813431L));
    EXPECT_EQ(FP::FP0_2, FP::Ratio(2, 10));
    EXPECT_EQ(FP::FP0_7, FP::Ratio(7, 10));
    EXPECT_EQ(FP::Sqrt_2, FP::Sqrt(2));
}

TEST(FP, RoundsWrapsAndSaturates)
{
    // Multiplication rounds down, so half of raw -1 is -1 and half of raw 1 is 0, and it wraps:
    // MaxValue is 2^63 - 2 raw, twice that is 2^64 - 4, which reads as -4. Division rounds to the
    // nearest, halves away from zero, and saturates. A remainder by zero returns the dividend.
    // Round takes halves upwards, so -2.5 becomes -2. Ceiling wraps when the next whole number is
    // 2^31, and FastAbs leaves the lowest value negative where Abs saturates.
    Check({
        CASE(Raw(-1) * FP::Half, -1),
        CASE(Raw(1) * FP::Half, 0),
        CASE(FP::MaxValue * 2, -4),

        CASE(FP::One / 3, 0x55555555),
        CASE(FP::Two / 3, 0xAAAAAAAB),
        CASE(Raw(1) / 2, 1),
        CASE(Raw(-1) / 2, -1),
        CASE(FP::Zero / 0, -FP::ONE),
        CASE(FP::MaxValue / FP::Half, FP::MAX_VALUE - 1),
        CASE(Raw(Lowest) / 1, Lowest + 2),
        CASE(Raw(Lowest) / -1, FP::MAX_VALUE - 1),

        CASE(FP::Mix(-5, -1, 2) % 2, -3 * FP::HALF),
        CASE(FP::Ten % 0, FP::TEN),
        CASE(Raw(Lowest) % Raw(-1), 0),

        CASE(-Raw(Lowest), FP::MAX_VALUE - 1),
        CASE(-FP::MinValue, FP::MAX_VALUE - 1),
        CASE(-FP::NegativeInfinity, FP::MAX_VALUE),
        CASE(FP::Abs(Raw(Lowest)), FP::MAX_VALUE - 1),
        CASE(FP::FastAbs(Raw(Lowest)), Lowest),
        CASE(FP::FastAbs(-3), 3 * FP::ONE),

        CASE(FP::Round(FP::Mix(2, 1, 2)), 3 * FP::ONE),
        CASE(FP::Round(FP::Mix(-3, 1, 2)), -2 * FP::ONE),
        CASE(FP::Floor(-FP::Half), -FP::ONE),
        CASE(FP::Ceiling(-FP::Half), 0),
        CASE(FP::Ceiling(2), 2 * FP::ONE),
        CASE(FP::Ceiling(Raw(0x7FFFFFFF00000001)), Lowest),
    });
}

TEST(FP, OverflowOperationsStopAtTheEndsOfTheRange)
{
    // Sums and differences stop at the very ends of 64 bits, products one step below the top and
    // two above the bottom. The last two products leave the range narrowly, with 2^31 and -3 *
    // 2^30, where a plain 64-bit result would have the wrong sign.
    Check({
        CASE(FP::OverflowAdd(FP::MaxValue, 1), FP::MAX_VALUE),
        CASE(FP::OverflowAdd(FP::MinValue, -1), Lowest),
        CASE(FP::OverflowAdd(2, -3), -FP::ONE),
        CASE(FP::OverflowSub(0, Raw(Lowest)), FP::MAX_VALUE),
        CASE(FP::OverflowSub(-2, FP::MaxValue), Lowest),

        CASE(FP::OverflowMul(-3, FP::Half), -3 * FP::HALF),
        CASE(FP::OverflowMul(1 << 20, 1 << 20), FP::MAX_VALUE - 1),
        CASE(FP::OverflowMul(-(1 << 20), 1 << 20), Lowest + 2),
        CASE(FP::OverflowMul(1 << 16, 1 << 15), FP::MAX_VALUE - 1),
        CASE(FP::OverflowMul(-(1 << 16), 3 << 14), Lowest + 2),
    });
}

TEST(FP, RootsAndAnglesMatchTheOtherClients)
{
    // Square roots work on the raw value: raw 1 is 2^-32, its root 2^-16, which is 0x10000 raw.
    // Atan and Atan2 are not interchangeable: for 45 degrees the first is within a few raw steps,
    // the second about 0.004 radians too large. The tangent of a right angle is a huge finite
    // number, not infinity.
    Check({
        CASE(FP::Sqrt(0), 0),
        CASE(FP::Sqrt(Raw(1)), 0x10000),
        CASE(FP::Sqrt(Raw(0x531C1322D703108A)), 0x91DCFB0AF1E4), // one below the nearest

        CASE(FP::SinRadian(1), 0xD76A9DA9),
        CASE(FP::SinRadian(FP::PiOver2), FP::ONE),
        CASE(FP::SinRadian(-FP::PiTimes2), 0),
        CASE(FP::CosRadian(1), 0x8A514B18),
        CASE(FP::CosRadian(FP::Pi), -FP::ONE),
        CASE(FP::FastSin(FP::PiOver2), FP::ONE),
        CASE(FP::FastCos(0), FP::ONE),

        CASE(FP::Tan(1), 0x18EB245CB),
        CASE(FP::Tan(-1), -0x18EB245CB),
        CASE(FP::Tan(FP::PiOver2), 0x7FFFFFFF8001FFFE),

        CASE(FP::Atan(1), 0xC90FDA93),
        CASE(FP::Atan2(1, 1), 0xCA1FB545),
        CASE(FP::Atan2(0, -1), FP::PI),
        CASE(FP::Atan2(-1, 0), -FP::PI_OVER_2),

        CASE(FP::Acos(FP::Half), 0x10C152387),
        CASE(FP::Acos(1 + FP::EN4), 0), // close enough to one
        CASE(FP::Acos(-1 - FP::EN6), FP::PI),
    });
    EXPECT_THROW(FP::Sqrt(Raw(-1)), std::out_of_range);
    // Acos forgives an overshoot of 0.0001, as rounding in a dot product may cause, but not one of
    // 0.01.
    EXPECT_THROW(FP::Acos(FP::One + FP::EN2), std::out_of_range);
    EXPECT_THROW(FP::Asin(-2), std::out_of_range);
}

TEST(FP, TakesAnyFloat)
{
    constexpr float infinity = std::numeric_limits<float>::infinity();
    // Floats convert exactly where they can: 0.1F is slightly more than a tenth, so it ends in A0
    // where the nearest raw value to a tenth would be 0x1999999A. Values outside the range
    // saturate and NaN becomes 0, so nothing throws here.
    Check({
        CASE(FP::FromFloat(0.1F), 0x199999A0),
        CASE(FP::FromFloat(-0.1F), -0x199999A0),
        CASE(FP::FromFloat(1e30F), FP::MAX_VALUE),
        CASE(FP::FromFloat(0x1p31F), FP::MAX_VALUE),
        CASE(FP::FromFloat(-0x1p31F), Lowest),
        CASE(FP::FromFloat(-infinity), Lowest),
        CASE(FP::FromFloat(std::numeric_limits<float>::quiet_NaN()), 0),
        CASE(FP::FromDouble(1e300), FP::MAX_VALUE),
    });
    EXPECT_EQ(FP::Mix(-2, 1, 4).AsDouble(), -1.75);
    // A float has too few bits for MaxValue and rounds it up to 2^31, so converting there and back
    // gives MAX_VALUE instead.
    EXPECT_EQ(FP::MaxValue.AsFloat(), 0x1p31F);
    EXPECT_EQ(FP::FromDecimal(Raw(Lowest).AsDecimal()), Raw(Lowest));
    // Unlike the float conversions, this one throws when the value does not fit.
    EXPECT_THROW(FP::FromDecimal(0x1p31L), std::overflow_error);
}

TEST(FP, WholePartsRoundDown)
{
    EXPECT_EQ((-FP::Half).AsInt(), -1);
    EXPECT_EQ(FP::Mix(7, 9, 10).AsLong(), 7);
    // The upper half of the 64-bit integer is lost without an error: 2^32 + 5 leaves 5.
    EXPECT_EQ(FP::FromLong((int64_t{1} << 32) + 5), 5);
}

TEST(FP, ReadsAndWritesText)
{
    // Without a point the text must be a valid int. With one, an unreadable part can turn the
    // whole into 0 instead of throwing, and what follows a second point is ignored. With ten
    // places the divisor stops at INT32_MAX, so 0.1000000000 reads as about 0.466.
    Check({
        CASE(FP::StringToFix("7"), 7 * FP::ONE),
        CASE(FP::StringToFix(" -7 "), -7 * FP::ONE),
        CASE(FP::StringToFix("3.5"), 7 * FP::HALF),
        CASE(FP::StringToFix("-0.5"), -FP::HALF),
        CASE(FP::StringToFix("3.05"), FP::Mix(3, 5, 100).RawValue()),
        CASE(FP::StringToFix("1.2.3"), FP::Mix(1, 2, 10).RawValue()),
        CASE(FP::StringToFix("0.1000000000"), FP::Ratio(1000000000, INT32_MAX).RawValue()), // ten places are too many
        CASE(FP::StringToFix("3."), 0),
        CASE(FP::StringToFix("x.5"), 0),
    });
    // The fourth text is one more than an int holds.
    for (const char* text : {"", "abc", "+-7", "2147483648", ".5"})
        EXPECT_THROW(FP::StringToFix(text), std::invalid_argument) << text;

    EXPECT_EQ(FP(-12).ToString(), "-12");
    EXPECT_EQ((-FP::Half).ToString(), "-0.5");
    // Plain text shows the exact value, here 2^-32 with all its 32 places; a format rounds.
    EXPECT_EQ(Raw(1).ToString(), "0.00000000023283064365386962890625");
    EXPECT_EQ(Raw(Lowest).ToString(), "-2147483648");
    EXPECT_EQ(FP::Ratio(2, 3).ToString("F2"), "0.67");
    EXPECT_EQ(FP::Ratio(2, 3).ToString("0.0"), "0.7");
}

TEST(FP, ComparesRawValues)
{
    // NaN is an ordinary raw value that sorts below MinValue and equals itself, so sorting works
    // but a comparison with itself does not detect it.
    EXPECT_EQ(FP::NaN.CompareTo(FP::MinValue), -1);
    EXPECT_EQ(FP::One.CompareTo(1), 0);
    // The upper and lower halves are both 1 and cancel out, so different values may share a hash.
    EXPECT_EQ(Raw(0x100000001).GetHashCode(), 0);
    EXPECT_TRUE(FP::IsInfinity(FP::NegativeInfinity) && !FP::IsInfinity(FP::MaxValue) && FP::IsNaN(FP::NaN));
    // The bound itself still counts as zero, on either side.
    EXPECT_TRUE(FP::FloatZero.IsFloatZero() && (-FP::FloatZero).IsFloatZero());
    EXPECT_FALSE((FP::FloatZero + Raw(1)).IsFloatZero());
}

TEST(FPMath, WorksInDegrees)
{
    // Degrees pass through radians and the tables, which shows in the last bits: the sine of 30 is
    // slightly over one half, and the arc cosine of 0 is one raw step under 90. Code that compares
    // angles must allow for this.
    Check({
        CASE(FPMath::Sin(90), FP::ONE),
        CASE(FPMath::Sin(30), 0x800024F3),
        CASE(FPMath::Sin(45), 0xB504F333),
        CASE(FPMath::Sin(-90), -FP::ONE),
        CASE(FPMath::Cos(0), FP::ONE),
        CASE(FPMath::Cos(90), 0),
        CASE(FPMath::Cos(180), -FP::ONE),
        CASE(FPMath::Acos(0), 0x59FFFFFFFF),
        CASE(FPMath::Acos(-1), 0xB3FFFFFFFF),
        CASE(FPMath::Atan2(1, 1), 0x2D3CD816F5),
    });
}

TEST(FPMath, TurnsTheShorterWay)
{
    // The two differ at a half turn: from 0 to 180 GetRotationDegree answers -180, while
    // DeltaAngle keeps a difference of 180 positive. MoveTowardsAngle does not wrap its result, so
    // 350 + 15 stays 365. Repeat brings negative values up into the range, and a length of zero
    // returns the value as it is.
    Check({
        CASE(FPMath::DeltaAngle(350, 10), 20 * FP::ONE),
        CASE(FPMath::DeltaAngle(10, 350), -20 * FP::ONE),
        CASE(FPMath::DeltaAngle(180, 0), 180 * FP::ONE),
        CASE(FPMath::GetRotationDegree(10, 350), -20 * FP::ONE),
        CASE(FPMath::GetRotationDegree(350, 10), 20 * FP::ONE),
        CASE(FPMath::GetRotationDegree(0, 180), -180 * FP::ONE),
        CASE(FPMath::GetRotationDegree(180, 0), 180 * FP::ONE),
        CASE(FPMath::GetRotationDegree(90, 0), -90 * FP::ONE),
        CASE(FPMath::MoveTowardsAngle(350, 20, 15), 365 * FP::ONE),
        CASE(FPMath::Repeat(-1, 360), 359 * FP::ONE),
        CASE(FPMath::Repeat(5, 0), 5 * FP::ONE),
    });
}

TEST(FPMath, MovesBetweenValues)
{
    FP velocity = 0;
    // Velocity is passed by reference and changed while this list is built, so it is checked after
    // the call. Lerp limits its amount to 1, and InverseLerp answers 0 for equal ends instead of
    // dividing by zero. Barycentric starts at the first value and adds weighted differences: 1 +
    // 1/2 + 3/2 = 3.
    Check({
        CASE(FPMath::Clamp(5, 10, 0), 10 * FP::ONE), // the lower bound goes first
        CASE(FPMath::Clamp(20, 10, 0), 0),
        CASE(FPMath::Lerp(0, 10, 2), 10 * FP::ONE),
        CASE(FPMath::InverseLerp(5, 5, 7), 0),
        CASE(FPMath::InverseLerp(0, 10, 5), FP::HALF),
        CASE(FPMath::MoveTowards(0, 10, 3), 3 * FP::ONE),
        CASE(FPMath::MoveTowards(0, 10, 10), 10 * FP::ONE),
        CASE(FPMath::MoveTowards(0, -10, 3), -3 * FP::ONE),
        CASE(FPMath::SmoothStep(0, 10, FP::Half), 5 * FP::ONE),
        CASE(FPMath::Hermite(1, 100, 2, 100, 1), 2 * FP::ONE),
        CASE(FPMath::CatmullRom(0, 1, 2, 3, FP::Half), 3 * FP::HALF),
        CASE(FPMath::Barycentric(1, 2, 4, FP::Half, FP::Half), 3 * FP::ONE),
        CASE(FPMath::SmoothDamp(0, 10, velocity, 1, FP::MaxValue, FP::EN2), 0x7C8BC3),
    });
    EXPECT_EQ(velocity, Raw(0x645F820D));
    // The tolerance is 0.001 and excluded, so one raw step decides.
    EXPECT_FALSE(FPMath::EqualAbs(1, 1 + FP::EN3));
    EXPECT_TRUE(FPMath::EqualAbs(1, 1 + FP::EN3 - Raw(1)));
}

TEST(FPMath, SmoothDampWithoutLimitReachesItsTarget)
{
    // Velocity has to live outside the loop: each step continues with the speed the last one left.
    FP velocity = 0;
    FP value = 0;
    for (int step = 0; step < 3000; ++step)
        value = FPMath::SmoothDamp(value, 10, velocity, 3);
    EXPECT_TRUE(FPMath::EqualAbs(value, 10));
}

TEST(FPMath, PowersAndLogarithms)
{
    // Powers of two saturate at MaxValue, and 2^-31 is just 2 raw. A negative base works with a
    // whole exponent, and zero to a negative power gives MaxValue rather than an error. The
    // logarithm of e falls two raw steps short of one.
    Check({
        CASE(FPMath::Pow2(1), 2 * FP::ONE),
        CASE(FPMath::Pow2(-1), FP::HALF),
        CASE(FPMath::Pow2(3), 8 * FP::ONE),
        CASE(FPMath::Pow2(FP::Half), 0x16A09E666),
        CASE(FPMath::Pow2(31), FP::MAX_VALUE - 1),
        CASE(FPMath::Pow2(-31), 2),
        CASE(FPMath::Log2(8), 3 * FP::ONE),
        CASE(FPMath::Log2(FP::Half), -FP::ONE),
        CASE(FPMath::Log2(3), 0x195C01A39),
        CASE(FPMath::Ln(FP::E), 0xFFFFFFFE),
        CASE(FPMath::Pow(2, 10), 1024 * FP::ONE),
        CASE(FPMath::Pow(2, -2), FP::ONE / 4),
        CASE(FPMath::Pow(-2, 3), -8 * FP::ONE),
        CASE(FPMath::Pow(0, -1), FP::MAX_VALUE - 1),
        CASE(FPMath::Exp(1), FP::E_RAW),
        CASE(FPMath::Exp(2), 0x763992E32),
    });
    // Logarithms of zero and fractional powers of a negative base have no real value and throw.
    EXPECT_THROW(FPMath::Log2(0), std::out_of_range);
    EXPECT_THROW(FPMath::Pow(-2, FP::Half), std::out_of_range);
}

/*
 * Evaluates interpolation curves, a damped spring, and powers and logarithms in fixed-point
 * arithmetic. Pow ties the last group together: it multiplies whole exponents out by squaring and
 * sends fractional ones through Log2 and Pow2. The spring keeps no state of its own between calls
 * beyond the velocity that the caller hands back in.
 */
#include "fixedpoint/FPMath.h"

#include <stdexcept>

namespace brigade
{

FP FPMath::CatmullRom(FP value1, FP value2, FP value3, FP value4, FP amount)
{
    FP square = amount * amount;
    FP cube = square * amount;
    FP linear = value3 - value1;
    FP quadratic = 2 * value1 - 5 * value2 + 4 * value3 - value4;
    FP cubic = 3 * value2 - value1 - 3 * value3 + value4;
    // Amount 0 gives value2 and amount 1 gives value3; amounts outside that range are not clamped.
    // For 0, 10, 20, 30 the quadratic and cubic terms vanish, so amount 0.5 gives half of 20 + 20
    // * 0.5, which is 15.
    return FP::Half * (2 * value2 + linear * amount + quadratic * square + cubic * cube);
}

FP FPMath::Hermite(FP value1, FP tangent1, FP value2, FP tangent2, FP amount)
{
    if (amount == 0)
        return value1;
    if (amount == 1)
        return value2;

    FP square = amount * amount;
    FP cube = square * amount;
    FP quadratic = 3 * value2 - 3 * value1 - 2 * tangent1 - tangent2;
    FP cubic = 2 * value1 - 2 * value2 + tangent2 + tangent1;
    return value1 + tangent1 * amount + quadratic * square + cubic * cube;
}

FP FPMath::SmoothDamp(FP current, FP target, FP& currentVelocity, FP smoothTime, FP maxSpeed, FP deltaTime)
{
    // Keeps the divisor of omega above zero.
    smoothTime = Max(FP::EN4, smoothTime);
    FP omega = 2 / smoothTime;
    FP x = omega * deltaTime;
    constexpr FP k1 = FP::FromRaw(0x7AE14780); // 0.48
    constexpr FP k2 = FP::FromRaw(0x3C28F5C0); // 0.235
    // Approximates e to the power -x without a call to Exp. A smoothTime of 0.1 and a deltaTime of
    // 0.01 make x 0.2 and decay about 0.819.
    FP decay = 1 / (1 + x + x * (x * k1) + x * (x * (x * k2)));

    FP maxChange = maxSpeed * smoothTime;
    // Limiting the gap to the target limits the speed; from here on, current - change acts as the
    // target.
    FP change = Clamp(current - target, -maxChange, maxChange);
    FP step = (currentVelocity + omega * change) * deltaTime;
    currentVelocity = (currentVelocity - omega * step) * decay;
    FP result = current - change + (step + change) * decay;

    // Compares with the real target, not the limited one. Passing it, from either side, ends the
    // motion there at zero velocity.
    bool overshot = (target - current > 0) == (result > target);
    if (!overshot)
        return result;
    currentVelocity = FP::Zero / deltaTime;
    return target;
}

FP FPMath::SmoothDamp(FP current, FP target, FP& currentVelocity, FP smoothTime)
{
    // As fast as can be without the product of speed and time wrapping.
    FP maxSpeed = FP::FromInt(1 << 30) / Max(1, smoothTime);
    return SmoothDamp(current, target, currentVelocity, smoothTime, maxSpeed);
}

FP FPMath::Pow2(FP x)
{
    if (x == 0)
        return 1;
    bool negative = x < 0;
    if (negative)
        x = -x;
    if (x == 1)
        return negative ? FP::Half : FP::Two;
    // Saturates before the shift below could push bits out of the number.
    if (x >= FP::Log2Max)
        return negative ? 1 / FP::MaxValue : FP::MaxValue;

    // The power series for the fraction, a shift for the rest.
    FP fraction = Frac(x);
    FP result = 1;
    FP term = 1;
    // Ends once a term is too small for the fixed-point format. For x = 2.5 the series gives about
    // 1.4142 for the fraction 0.5, and the shift by 2 makes it 5.657; -2.5 yields the reciprocal,
    // about 0.177.
    for (int i = 1; term != 0; ++i)
    {
        term = fraction * term * FP::Ln2 / i;
        result += term;
    }
    result = FP::FromRaw(result.RawValue() << x.AsInt());
    return negative ? 1 / result : result;
}

FP FPMath::Log2(FP x)
{
    if (x <= 0)
        throw std::out_of_range("x: Non-positive value passed to Ln");

    int64_t z = x.RawValue();
    int64_t result = 0;
    // Scales z into [1, 2) while counting the whole part: 10 becomes 1.25 with a result of 3.
    // Squaring then gives 1.5625, so no half, and 2.44, so a quarter is added.
    for (; z < FP::ONE; z <<= 1)
        result -= FP::ONE;
    for (; z >= 2 * FP::ONE; z >>= 1)
        result += FP::ONE;

    // Each squaring yields the next binary digit.
    for (int64_t bit = FP::HALF; bit != 0; bit >>= 1)
    {
        z = (FP::FromRaw(z) * FP::FromRaw(z)).RawValue();
        if (z >= 2 * FP::ONE)
        {
            z >>= 1;
            result += bit;
        }
    }
    return FP::FromRaw(result);
}

FP FPMath::Pow(FP base, FP exponent)
{
    // Comes before the test for a zero base, so zero to the power of zero is 1.
    if (base == 1 || exponent == 0)
        return 1;
    if (base == 0)
        return exponent < 0 ? FP::MaxValue : FP::Zero;
    if (Frac(exponent) != 0)
        return Pow2(exponent * Log2(base));

    FP half = exponent + FP::Half;
    int count = half.AsInt();
    if (half < 0)
    {
        base = 1 / base;
        count = -count;
    }
    FP result = 1;
    // Walks the exponent's bits from the lowest: 5 is binary 101, so base and its fourth power are
    // multiplied in and the square is passed over.
    for (; count > 0; count >>= 1)
    {
        if (count & 1)
            result *= base;
        base *= base;
    }
    return result;
}

} // namespace brigade

/*
 * Builds rotations from angles, axes, directions and matrices, reads angles back, and moves from
 * one rotation to another. The builders from angles work with half angles, because a quaternion
 * holds the sine and cosine of half its turn. Slerp and RotateTowards share two helpers:
 * TakeShorterArc comes first, since Between needs both its angle and the sign it may have changed.
 * Lerp takes the signs as they come.
 */
#include "fixedpoint/FPQuaternion.h"

#include "fixedpoint/FPMatrix.h"
#include "fixedpoint/VectorText.h"

namespace brigade
{

namespace
{

/// Slerp between two rotations whose quaternions are theta apart.
FPQuaternion Between(FPQuaternion from, FPQuaternion to, FP theta, FP t)
{
    // The weights are sin((1 - t) * theta) and sin(t * theta) over sin(theta), so t = 0 gives
    // `from` and t = 1 gives `to`, up to rounding.
    const FPQuaternion sum = FPQuaternion::Multiply(from, FP::SinRadian((1 - t) * theta)) +
                             FPQuaternion::Multiply(to, FP::SinRadian(t * theta));
    return FPQuaternion::Multiply(sum, 1 / FP::SinRadian(theta));
}

/// Makes `to` the one of its two quaternions that is nearer to `from`, and returns the cosine between them.
FP TakeShorterArc(FPQuaternion from, FPQuaternion& to)
{
    const FP cosine = FPQuaternion::Dot(from, to);
    if (cosine >= 0)
        return cosine;
    // A quaternion and its negative are the same rotation, so flipping all four signs changes only
    // the path.
    to = FPQuaternion::Multiply(to, -1);
    return -cosine;
}

} // namespace

std::string FPQuaternion::ToString() const
{
    return VectorText({X, Y, Z, W});
}

FPQuaternion FPQuaternion::Euler(FP x, FP y, FP z)
{
    // The order changes here: Y is the yaw and goes first, X is the pitch.
    return CreateFromYawPitchRoll(y * FP::Deg2Rad, x * FP::Deg2Rad, z * FP::Deg2Rad);
}

FPQuaternion FPQuaternion::CreateFromYawPitchRoll(FP yaw, FP pitch, FP roll)
{
    const FP sr = FP::SinRadian(roll * FP::Half), cr = FP::CosRadian(roll * FP::Half);
    const FP sp = FP::SinRadian(pitch * FP::Half), cp = FP::CosRadian(pitch * FP::Half);
    const FP sy = FP::SinRadian(yaw * FP::Half), cy = FP::CosRadian(yaw * FP::Half);
    // The product of yaw, pitch and roll quaternions, multiplied out; the rightmost, roll, turns
    // first.
    return {cy * sp * cr + sy * cp * sr, sy * cp * cr - cy * sp * sr, cy * cp * sr - sy * sp * cr,
            cy * cp * cr + sy * sp * sr};
}

FPQuaternion FPQuaternion::AngleAxis(FP angle, FPVector axis)
{
    // Scaling the axis first changes nothing but the rounding of the normalised one.
    const FPVector unitAxis = (axis * FP::Deg2Rad).Normalized();
    const FP halfAngle = angle * FP::Deg2Rad * FP::Half;
    const FPVector part = unitAxis * FP::SinRadian(halfAngle);
    return {part.X, part.Y, part.Z, FP::CosRadian(halfAngle)};
}

FPQuaternion FPQuaternion::FromToRotation(FPVector fromVector, FPVector toVector)
{
    const FPVector cross = FPVector::Cross(fromVector, toVector);
    // Both the dot product and this root grow with the two lengths, so the inputs need not be
    // normalised. From X to Y, both of length 1, the sum is (0, 0, 1, 1), which normalises to 90
    // degrees about Z.
    const FP lengths = FP::Sqrt(fromVector.SqrMagnitude() * toVector.SqrMagnitude());
    FPQuaternion result(cross.X, cross.Y, cross.Z, FPVector::Dot(fromVector, toVector) + lengths);
    result.Normalize();
    return result;
}

void FPQuaternion::SetFromToRotation(FPVector fromDirection, FPVector toDirection)
{
    *this = FromToRotation(fromDirection, toDirection);
}

FPQuaternion FPQuaternion::LookRotation(FPVector forward, FPVector upwards)
{
    return CreateFromMatrix(FPMatrix::LookAt(forward, upwards));
}

FPQuaternion FPQuaternion::CreateFromMatrix(const FPMatrix& m)
{
    // Starts from the largest of the four components, whose root is the most exact.
    if (m.Trace() > 0)
    {
        // The root is twice W, and k is 1 / (4 * W). The identity has trace 3, hence root 2, W = 1
        // and k = 0.25.
        const FP root = FP::Sqrt(m.Trace() + 1);
        const FP k = FP::Half / root;
        return {(m.M23 - m.M32) * k, (m.M31 - m.M13) * k, (m.M12 - m.M21) * k, root * FP::Half};
    }
    if (m.M11 >= m.M22 && m.M11 >= m.M33)
    {
        // Here the root is twice X. A half turn about X has the diagonal 1, -1, -1, so the root is
        // 2, X = 1 and W = 0.
        const FP root = FP::Sqrt(1 + m.M11 - m.M22 - m.M33);
        const FP k = FP::Half / root;
        return {root * FP::Half, (m.M12 + m.M21) * k, (m.M13 + m.M31) * k, (m.M23 - m.M32) * k};
    }
    if (m.M22 > m.M33)
    {
        const FP root = FP::Sqrt(1 + m.M22 - m.M11 - m.M33);
        const FP k = FP::Half / root;
        return {(m.M21 + m.M12) * k, root * FP::Half, (m.M32 + m.M23) * k, (m.M31 - m.M13) * k};
    }
    const FP root = FP::Sqrt(1 + m.M33 - m.M11 - m.M22);
    const FP k = FP::Half / root;
    return {(m.M31 + m.M13) * k, (m.M32 + m.M23) * k, root * FP::Half, (m.M12 - m.M21) * k};
}

FPVector FPQuaternion::EulerAngles() const
{
    // Rounding can push the sine just past 1, where no arc sine exists.
    const FP sine = FPMath::Clamp(-2 * (X * Z + W * Y), -1, 1);
    const FPVector angles(FPMath::Atan2(2 * (Y * Z - W * X), -2 * (X * X + Y * Y) + 1), FPMath::Asin(sine),
                          FPMath::Atan2(2 * (X * Y - W * Z), -2 * (Y * Y + Z * Z) + 1));
    // The formulas above give the angles with opposite signs: 90 degrees about X comes out as -90
    // before this.
    return angles * -1;
}

FPQuaternion FPQuaternion::Lerp(FPQuaternion a, FPQuaternion b, FP t)
{
    return LerpUnclamped(a, b, FPMath::Clamp01(t));
}

FPQuaternion FPQuaternion::LerpUnclamped(FPQuaternion a, FPQuaternion b, FP t)
{
    FPQuaternion result = Multiply(a, 1 - t) + Multiply(b, t);
    result.Normalize();
    return result;
}

FPQuaternion FPQuaternion::Slerp(FPQuaternion from, FPQuaternion to, FP t)
{
    // Stays a statement of its own before the call to Between, which must see `to` after its
    // possible flip.
    const FP theta = FP::Acos(TakeShorterArc(from, to));
    return Between(from, to, theta, FPMath::Clamp01(t));
}

FPQuaternion FPQuaternion::RotateTowards(FPQuaternion from, FPQuaternion to, FP maxDegreesDelta)
{
    const FP theta = FP::Acos(TakeShorterArc(from, to));
    // Theta lies between the quaternions and is half the angle of the rotation. For rotations 90
    // degrees apart theta is 45, so a limit of 30 gives t = 30 / 90.
    const FP wholeTurn = theta * 2;
    const FP turn = maxDegreesDelta * FP::Deg2Rad;
    return turn >= wholeTurn ? to : Between(from, to, theta, turn / wholeTurn);
}

FP FPQuaternion::Angle(FPQuaternion a, FPQuaternion b)
{
    // W of the rotation from a to b is the cosine of half its angle. A negative W gives more than
    // 180, which the next line folds back: 270 becomes 90.
    const FP angle = FP::Acos((b * Inverse(a)).W) * 2 * FP::Rad2Deg;
    return angle > 180 ? 360 - angle : angle;
}

} // namespace brigade

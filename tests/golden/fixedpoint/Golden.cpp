// Computes with everything the fixed-point library has, millions of times, and prints one digest of all results.

#include "fixedpoint/FPLine.h"
#include "fixedpoint/FPLineSegment.h"
#include "fixedpoint/FPMatrix.h"
#include "fixedpoint/FPMatrix4x4.h"
#include "fixedpoint/FPPlane.h"
#include "fixedpoint/FPPolygon.h"
#include "fixedpoint/FPQuaternion.h"
#include "fixedpoint/FPRandom.h"
#include "fixedpoint/FPTrans2.h"
#include "fixedpoint/FPTrans3.h"
#include "fixedpoint/FPTriangle.h"
#include "fixedpoint/FPVector4.h"
#include "golden/Digest.h"

using namespace brigade;

namespace
{

/// The numbers to compute with.
///
/// Compilers differ in the order in which they compute a function's arguments: draws stand alone or in braces.
class Source
{
public:
    /// Any 64 bits, small magnitudes as often as large ones.
    FP Any()
    {
        // The bits and the shift are drawn in two statements, so the bits get the first number. A
        // shift by 63 leaves just 0 or -1, so zero turns up regularly.
        auto bits = static_cast<int64_t>(mRandom());
        return FP::FromRaw(bits >> (mRandom() & 63));
    }
    /// What a battle computes with: up to 32 either way.
    FP Ordinary() { return FP::FromRaw(static_cast<int64_t>(mRandom()) >> 26); }
    FP Angle() { return Ordinary() * 12; }
    FP Fraction() { return FPMath::Frac(Ordinary()); }
    // Initialisers in braces are evaluated from left to right: X gets the first draw, Y the second
    // and Z the third. Parentheses would leave that order to the compiler.
    FPVector Point() { return {Ordinary(), Ordinary(), Ordinary()}; }
    FPVector Direction() { return Point().Normalized(); }

private:
    // The standard prescribes the sequence of this engine for a given seed, but not what its
    // distributions make of it, so the methods above shift raw bits. One draw more or fewer
    // changes the numbers of everything after it.
    std::mt19937_64 mRandom{1};
};

// Feeds the basic operations with the full range of numbers, including sums and products that
// overflow and divisors of zero. What comes out then is part of the digest too.
void Numbers(Source& source, Digest& digest)
{
    FP x = source.Any();
    FP y = source.Any();
    digest.Add(x + y, x - y, x * y, x / y, x % y, -x, x < y, x.GetHashCode(), x.AsInt());
    digest.Add(FP::OverflowAdd(x, y), FP::OverflowSub(x, y), FP::OverflowMul(x, y));
    digest.Add(FP::Floor(x), FP::Ceiling(x), FP::Round(x), FP::Abs(x), FP::FastAbs(x), FP::Sign(x));
    // Digest rejects float and double at compile time, since their bytes do not represent values
    // uniquely. The results therefore go back to FP before they are added.
    digest.Add(FP::FromFloat(x.AsFloat()), FP::FromDouble(x.AsDouble()), FP::FromDouble(x.AsDouble() * y.AsDouble()));
    digest.Add(FP::Sqrt(FP::Abs(x)), FP::SinRadian(x), FP::CosRadian(x), FP::FastSin(x), FP::FastCos(x), FP::Tan(x));
    digest.Add(FP::Atan(x), FP::Atan2(x, y));
    digest.Add(FPMath::Log2(FP::Abs(x) + FP::FPrecision), FPMath::Pow2(x));
}

void Functions(Source& source, Digest& digest)
{
    FP x = source.Ordinary();
    FP y = source.Ordinary();
    FP z = source.Ordinary();
    FP amount = source.Fraction();
    // Doubling and subtracting one stretches a fraction between 0 and 1 over the range from -1 to
    // 1, where arc cosine and arc sine are defined: 0.25 becomes -0.5.
    digest.Add(FP::Acos(2 * amount - 1), FP::Asin(2 * amount - 1), FPMath::Pow(FP::Abs(x), amount), FPMath::Pow(x, 5));
    digest.Add(FPMath::Lerp(x, y, amount), FPMath::InverseLerp(x, y, z), FPMath::Barycentric(x, y, z, amount, amount));
    digest.Add(FPMath::CatmullRom(x, y, z, x, amount), FPMath::Hermite(x, y, z, x, amount));
    // Ordinary numbers reach 32 either way, so twelve times as much reaches 384 degrees, more than
    // a full turn, and wrapping is exercised in both directions.
    digest.Add(FPMath::Repeat(x, y), FPMath::DeltaAngle(12 * x, 12 * y), FPMath::GetRotationDegree(12 * x, 12 * y));
    digest.Add(FPMath::MoveTowardsAngle(12 * x, 12 * y, FP::Abs(z)));

    FP velocity = z;
    // Add takes references and reads them only after its arguments have been computed, so velocity
    // is folded in as it stands after SmoothDamp, whatever order the compiler chooses. The queries
    // with d, d2 and found rely on the same.
    digest.Add(FPMath::SmoothDamp(x, y, velocity, amount, 8, FP::EN2), velocity);
}

void Vectors(Source& source, Digest& digest)
{
    FPVector a = source.Point();
    FPVector b = source.Point();
    FPVector normal = source.Direction();
    FP amount = source.Fraction();
    digest.Add(a + b, a - b, a * amount, a / b.X, a * b, a % b, a.Normalized(), FPVector::Distance(a, b));
    digest.Add(FPVector::Angle(a, b), FPVector::Project(a, b), FPVector::ProjectOnPlane(a, normal));
    digest.Add(a.Reflect(normal), a.Refract(normal, 1, 1 + amount), a.Perpendicular(), FPVector::ClampMagnitude(a, 3));

    FPVector2 flatA = a.ToXZ();
    FPVector2 flatB = b.ToXZ();
    digest.Add(flatA / amount, flatA.Normalized(), flatA.Cross(flatB), FPVector2::Angle(flatA, flatB));
    digest.Add(FPVector2::SmoothStep(flatA, flatB, amount), FPVector2::ClampMagnitude(flatA, 3));

    FPVector4 wide(a.X, a.Y, a.Z, amount);
    digest.Add(wide.Normalized(), wide / b.X, FPVector4::Distance(wide, b.ToFPVector4()));

    digest.Add(FPMath::GetDegree(a), FPMath::GetDegree(a, b), FPMath::GetDirection(12 * a.X));
    digest.Add(FPMath::GetPoint(a, b, normal, amount), FPMath::GetFirstDerivative(a, b, normal, a, amount));
}

void Rotations(Source& source, Digest& digest)
{
    FPVector point = source.Point();
    FPVector scale = source.Point();
    FPVector angles = source.Point() * 12;
    FP amount = source.Fraction();
    FPQuaternion from = FPQuaternion::Euler(angles);
    FPQuaternion to = FPQuaternion::AngleAxis(angles.X, source.Direction());
    digest.Add(from, to, from * to, from * point, FPQuaternion::Inverse(from), from.EulerAngles());
    digest.Add(FPQuaternion::Lerp(from, to, amount), FPQuaternion::Slerp(from, to, amount));
    digest.Add(FPQuaternion::RotateTowards(from, to, 5), FPQuaternion::Angle(from, to));
    digest.Add(FPQuaternion::LookRotation(point), FPQuaternion::FromToRotation(point, scale));

    FPMatrix matrix = FPMatrix::CreateFromQuaternion(from);
    digest.Add(matrix, matrix * matrix, matrix.Determinant(), FPMatrix::Invert(matrix), FPMatrix::Inverse(matrix));
    digest.Add(matrix.EulerAngles(), FPMatrix::LookAt(point, FPVector::Up), FPQuaternion::CreateFromMatrix(matrix));

    FPMatrix4x4 wide = FPMatrix4x4::TRS(point, from, scale);
    digest.Add(wide, wide * wide, FPMatrix4x4::Inverse(wide), FPMatrix4x4::Transform(point, wide));

    FPTrans2 flat = FPTrans2::MakeRotation(angles.X).Scale(scale.ToXZ()).Translate(point.ToXZ());
    FPTrans3 full(point, scale, angles);
    digest.Add(flat * flat, flat * point.ToXZ(), full * full, full * point);
}

void Geometry(Source& source, Digest& digest)
{
    FPVector point = source.Point();
    FPVector found;
    // Both start at zero because they are folded in whether or not a query finds something. If a
    // query leaves them untouched, the value from the query before counts again, and that too must
    // be the same everywhere.
    FP d = 0;
    FP d2 = 0;
    FPLine line{source.Point(), source.Direction()};
    FPLineSegment segment{source.Point(), source.Point()};
    digest.Add(line.ClosestPoint(point, d), d);
    digest.Add(line.ClosestPoint(segment, d, d2), d, d2);
    digest.Add(segment.ClosestPoint(point, d), d);
    digest.Add(segment.Distance(line, d, d2), d, d2);

    FPPlane plane{source.Point(), source.Direction()};
    digest.Add(plane, plane.SignedDistance(point), plane.Project(point), plane.Mirror(point));
    digest.Add(plane.Intersects(segment, d), d, plane.ClosestPoint(segment));

    FPTriangle triangle{source.Point(), source.Point(), source.Point()};
    digest.Add(triangle.Area(), triangle.BarycentricUVW(point), triangle.Contains(point), triangle.ClosestPoint(point));
    digest.Add(triangle.Intersects(line, d, found), d, found);
    digest.Add(triangle.ClosestPoint(segment, found), found);

    // A work area on the floor.
    FP width = 1 + source.Fraction() * 8;
    FPVector corner(point.X, 0, point.Z);
    // Seen from above, a trapezoid with parallel sides of length width and 3, which lie width
    // apart. Its area is width * (width + 3) / 2, so 20 for a width of 5.
    FPPolygon area(
        {corner, corner + FPVector(0, 0, width), corner + FPVector(width, 0, 3), corner + FPVector(width, 0, 0)});
    // The point lies in the square of side width, not necessarily in the area. With a width of 5
    // and an offset of 4.5 both ways it is outside, as the slanted edge has come down to 3.2
    // there. Contains thus has to give both answers.
    FPVector inside = corner + FPVector{source.Fraction(), 0, source.Fraction()} * width;
    digest.Add(area.Area(), area.Contains(inside), area.ClosestPoint(segment.a), area.IsConvex(), area.Centroid());
}

void Crossings(Source& source, Digest& digest)
{
    FP d = 0;
    FP d2 = 0;
    FPLineSegment segment{source.Point(), source.Point()};
    FPLineSegment otherSegment{source.Point(), source.Point()};
    digest.Add(segment.Distance(otherSegment, d, d2), d, d2, segment.Intersects(otherSegment));

    FPPlane plane{source.Point(), source.Direction()};
    FPPlane otherPlane{source.Point(), source.Direction()};
    FPPlane thirdPlane{source.Point(), source.Direction()};
    FPVector found;
    FPLine line;
    digest.Add(plane.Intersects(otherPlane, line), line);
    digest.Add(plane.Intersects(otherPlane, thirdPlane, line, found), found);

    FPTriangle triangle{segment.a, segment.b, source.Point()};
    FPTriangle otherTriangle{otherSegment.a, otherSegment.b, source.Point()};
    digest.Add(triangle.Intersects(otherTriangle, segment), segment);
    digest.Add(triangle.ClosestPoint(otherTriangle, found), found, plane.SignedDistance(triangle));

    // As many corners as a star with five points, so that some turn clockwise.
    std::vector<FPVector> corners;
    // Ten steps of 36 degrees make one turn. Even corners lie 2 to 3 from the centre, odd ones 5
    // to 6. A line between neighbouring tips passes the corner between them at 5 * cos 36 = 4.05
    // or farther out, so the inner corners do bend inwards.
    for (int i = 0; i < 10; ++i)
        corners.push_back(FPMath::GetDirection(i * -36) * (2 + (i & 1) * 3 + source.Fraction()));
    FPPolygon star(corners);
    for (const FPTriangle& part : star.Triangulate())
        digest.Add(part);
    FP amount = source.Fraction();
    digest.Add(star.PointOnEdge(amount), star.Contains(corners[1] * amount), star.IsSimple());
}

// A draw changes the generator, so each has a statement of its own. As arguments of one Add, the
// compiler could choose which comes first.
void Draws(FPRandom& random, Digest& digest)
{
    digest.Add(random.Next());
    digest.Add(random.Next(-5, 20));
    digest.Add(random.Next(-1.5F, 2.25F));
    digest.Add(random.NextFP());
}

} // namespace

int main()
{
    Source source;
    FPRandom random = FPRandom::New(1);
    Digest digest;
    // The generators and the digest live on through all rounds, and the groups share one source,
    // so swapping two calls changes the result as much as a wrong number does.
    for (int round = 0; round < 50'000; ++round)
    {
        Numbers(source, digest);
        Functions(source, digest);
        Vectors(source, digest);
        Rotations(source, digest);
        Geometry(source, digest);
        Crossings(source, digest);
        Draws(random, digest);
    }
    digest.Print();
}

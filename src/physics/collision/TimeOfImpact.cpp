#include "physics/collision/TimeOfImpact.h"

#include "physics/common/MathExtensions.h"

#include <algorithm>

namespace brigade::physics
{

namespace
{

constexpr int MaxIterations = 20;
constexpr int MaxRootIterations = 50;

/// A shape with its sweep.
class MovingShape
{
public:
    MovingShape(const DistanceProxy& proxy, const Sweep& sweep) : proxy(proxy), mSweep(sweep)
    {
        // A circle around the centre of mass stays the same however it turns.
        const bool isRound = proxy.Count == 1 && proxy.GetVertex(0) == sweep.LocalCenter;
        mTurns = sweep.A0 != sweep.A && !isRound;
        if (mTurns)
            mSweep.Normalize();
        else if (!isRound)
            mRotation.Set(sweep.A);
    }

    bool Turns() const { return mTurns; }
    FPVector2 Translation() const { return mSweep.C - mSweep.C0; }

    Transform At(FP time) const
    {
        if (mTurns)
            return mSweep.GetTransform(time);
        return {mSweep.C0 + time * (mSweep.C - mSweep.C0) - mRotation.Rotate(mSweep.LocalCenter), mRotation};
    }

    const DistanceProxy& proxy;

private:
    Sweep mSweep;
    Rotation mRotation; ///< at all times, of a shape that does not turn
    bool mTurns;
};

/// Whether one face of a polygon separates the other shape by more than the limit during the whole step.
bool HasSeparatingFace(const MovingShape& polygon, const MovingShape& other, FP limit)
{
    if (!polygon.proxy.Normals || polygon.Turns() || other.Turns())
        return false;
    const Transform start = polygon.At(0);
    const Transform otherStart = other.At(0);
    const FPVector2 translation = start.Rotation.InverseRotate(other.Translation() - polygon.Translation());
    FPVector2 corners[PhysicsSettings::MaxPolygonVertices];
    for (int i = 0; i < other.proxy.Count; ++i)
        corners[i] = start.ToLocal(otherStart.ToWorld(other.proxy.GetVertex(i)));

    for (int side = 0; side < polygon.proxy.Count; ++side)
    {
        const FPVector2 normal = polygon.proxy.Normals[side];
        const FP closest = limit + normal * polygon.proxy.GetVertex(side) - FPMath::Min(normal * translation, 0);
        if (std::all_of(corners, corners + other.proxy.Count,
                        [&](FPVector2 corner) { return normal * corner > closest; }))
            return true;
    }
    return false;
}

/// The separation of two moving shapes over time, along an axis chosen at one time.
class SeparationFunction
{
public:
    SeparationFunction(const SimplexCache& cache, const MovingShape& a, const MovingShape& b, FP time) : mA(a), mB(b)
    {
        const Transform transformA = a.At(time);
        const Transform transformB = b.At(time);
        const FPVector2 cornerA = a.proxy.GetVertex(cache.IndexA[0]);
        const FPVector2 cornerB = b.proxy.GetVertex(cache.IndexB[0]);
        if (cache.Count == 1)
        {
            mType = Type::Points;
            mAxis = Direction(transformB.ToWorld(cornerB) - transformA.ToWorld(cornerA));
            return;
        }

        // Two vertices of one shape make a face; the axis is its normal on the other shape's side.
        const bool isFaceB = cache.IndexA[0] == cache.IndexA[1];
        mType = isFaceB ? Type::FaceB : Type::FaceA;
        const FPVector2 start = isFaceB ? cornerB : cornerA;
        const FPVector2 end = isFaceB ? b.proxy.GetVertex(cache.IndexB[1]) : a.proxy.GetVertex(cache.IndexA[1]);
        const Transform& face = isFaceB ? transformB : transformA;
        const FPVector2 other = isFaceB ? transformA.ToWorld(cornerA) : transformB.ToWorld(cornerB);
        mLocalPoint = FP::Half * (start + end);
        mAxis = Direction(ClockwiseNormal(end - start));
        if ((other - face.ToWorld(mLocalPoint)) * face.Rotation.Rotate(mAxis) < 0)
            mAxis = -mAxis;
    }

    /// Finds the deepest vertices along the axis.
    FP FindMinSeparation(FP time)
    {
        const Transform transformA = mA.At(time);
        const Transform transformB = mB.At(time);
        const FPVector2 axis = WorldAxis(transformA, transformB);
        if (mType != Type::FaceA)
            mIndexA = mA.proxy.GetSupport(transformA.Rotation.InverseRotate(mType == Type::FaceB ? -axis : axis));
        if (mType != Type::FaceB)
            mIndexB = mB.proxy.GetSupport(transformB.Rotation.InverseRotate(-axis));
        return Separation(transformA, transformB, axis);
    }

    /// Of the vertices found last.
    FP Evaluate(FP time) const
    {
        const Transform transformA = mA.At(time);
        const Transform transformB = mB.At(time);
        return Separation(transformA, transformB, WorldAxis(transformA, transformB));
    }

private:
    enum class Type : uint8_t
    {
        Points,
        FaceA,
        FaceB
    };

    FPVector2 WorldAxis(const Transform& transformA, const Transform& transformB) const
    {
        if (mType == Type::Points)
            return mAxis;
        return (mType == Type::FaceA ? transformA : transformB).Rotation.Rotate(mAxis);
    }

    FP Separation(const Transform& transformA, const Transform& transformB, FPVector2 axis) const
    {
        const FPVector2 pointA = transformA.ToWorld(mType == Type::FaceA ? mLocalPoint : mA.proxy.GetVertex(mIndexA));
        const FPVector2 pointB = transformB.ToWorld(mType == Type::FaceB ? mLocalPoint : mB.proxy.GetVertex(mIndexB));
        return (mType == Type::FaceB ? pointA - pointB : pointB - pointA) * axis;
    }

    const MovingShape& mA;
    const MovingShape& mB;
    Type mType;
    FPVector2 mAxis;       ///< in the world, or in the frame of the shape with the face
    FPVector2 mLocalPoint; ///< the middle of the face
    int mIndexA = 0, mIndexB = 0;
};

/// The root finder: the time in an interval at which the separation reaches the target; its end when that fails.
FP FindRoot(const SeparationFunction& separation, FP early, FP late, FP separationEarly, FP separationLate, FP target,
            FP tolerance, int& iterations)
{
    const FP latest = late;
    for (iterations = 0; iterations < MaxRootIterations;)
    {
        // Alternates bisection, which is safe, and the secant step, which is fast.
        const FP time = iterations % 2 == 1
                            ? early + (target - separationEarly) * (late - early) / (separationLate - separationEarly)
                            : FP::Half * (early + late);
        ++iterations;
        const FP now = separation.Evaluate(time);
        if (FP::Abs(now - target) < tolerance)
            return time;
        (now > target ? early : late) = time;
        (now > target ? separationEarly : separationLate) = now;
    }
    return latest;
}

} // namespace

ToiOutput TimeOfImpact::ComputeTimeOfImpact(const ToiInput& input, ToiProfile* toiProfile, GJkProfile* gjkProfile)
{
    using State = ToiOutput::ToiState;
    const MovingShape a(input.ProxyA, input.SweepA);
    const MovingShape b(input.ProxyB, input.SweepB);

    // The shapes are to end up with their skins a little inside each other, so that the next step finds them touching.
    const FP radius = input.ProxyA.Radius + input.ProxyB.Radius;
    const FP target = FPMath::Max(PhysicsSettings::LinearSlop, radius - 3 * PhysicsSettings::LinearSlop);
    constexpr FP tolerance = FP::Half * FP::Half * PhysicsSettings::LinearSlop;

    // Early exit: mostly a body slides along another one, or passes by.
    if (HasSeparatingFace(a, b, target + tolerance))
        return {State::Separated, input.Tmax};

    ToiProfile work;
    work.ToiCalls = 1;
    const auto search = [&]() -> ToiOutput
    {
        FP early = 0;
        SimplexCache cache;
        for (; work.ToiIters < MaxIterations; ++work.ToiIters)
        {
            const FP distance =
                DistanceAlgorithm::Distance(cache, {a.proxy, b.proxy, a.At(early), b.At(early)}, gjkProfile).Distance;
            if (distance <= 0)
                return {State::Overlapped, 0};
            if (distance < target + tolerance)
                return {State::Touching, early};

            // Along the current separating axis, shortens the interval until no vertex is deeper than the target.
            SeparationFunction separation(cache, a, b, early);
            FP late = input.Tmax;
            for (int pass = 0; pass < PhysicsSettings::MaxPolygonVertices; ++pass)
            {
                const FP separationLate = separation.FindMinSeparation(late);
                if (separationLate > target + tolerance)
                    return {State::Separated, input.Tmax};
                if (separationLate > target - tolerance)
                {
                    early = late;
                    break;
                }
                const FP separationEarly = separation.Evaluate(early);
                if (separationEarly < target - tolerance)
                    return {State::Failed, early};
                if (separationEarly <= target + tolerance)
                    return {State::Touching, early};

                int rootIterations = 0;
                late = FindRoot(separation, early, late, separationEarly, separationLate, target, tolerance,
                                rootIterations);
                work.ToiRootIters += rootIterations;
                work.ToiMaxRootIters = std::max(work.ToiMaxRootIters, rootIterations);
            }
        }
        return {State::Failed, early};
    };

    const ToiOutput output = search();
    if (toiProfile)
    {
        toiProfile->ToiCalls += work.ToiCalls;
        toiProfile->ToiIters += work.ToiIters;
        toiProfile->ToiMaxIters = std::max(toiProfile->ToiMaxIters, work.ToiIters);
        toiProfile->ToiRootIters += work.ToiRootIters;
        toiProfile->ToiMaxRootIters = std::max(toiProfile->ToiMaxRootIters, work.ToiMaxRootIters);
    }
    return output;
}

} // namespace brigade::physics

#include "physics/collision/TimeOfImpact.h"

#include "physics/common/MathExtensions.h"

#include <algorithm>

namespace brigade::physics
{

namespace
{

constexpr int MaxIterations = 20;
constexpr int MaxRootIterations = 50;

/// A shape on its way through the step.
class MovingShape
{
public:
    MovingShape(const DistanceProxy& proxy, const Sweep& sweep) : Proxy(proxy), mSweep(sweep)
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
    FPVector2 Way() const { return mSweep.C - mSweep.C0; }

    Transform At(FP time) const
    {
        if (mTurns)
            return mSweep.GetTransform(time);
        return {mSweep.C0 + time * (mSweep.C - mSweep.C0) - mRotation.Turn(mSweep.LocalCenter), mRotation};
    }

    const DistanceProxy& Proxy;

private:
    Sweep mSweep;
    Rotation mRotation; ///< at all times, of a shape that does not turn
    bool mTurns;
};

/// Whether the other shape stays in front of one side of a polygon, farther than the limit, from the start to the end.
bool HasPartingSide(const MovingShape& polygon, const MovingShape& other, FP limit)
{
    if (!polygon.Proxy.Normals || polygon.Turns() || other.Turns())
        return false;
    const Transform start = polygon.At(0);
    const Transform otherStart = other.At(0);
    const FPVector2 way = start.Rotation.TurnBack(other.Way() - polygon.Way());
    FPVector2 corners[PhysicsSettings::MaxPolygonVertices];
    for (int i = 0; i < other.Proxy.Count; ++i)
        corners[i] = start.ToLocal(otherStart.ToWorld(other.Proxy.GetVertex(i)));

    for (int side = 0; side < polygon.Proxy.Count; ++side)
    {
        const FPVector2 normal = polygon.Proxy.Normals[side];
        const FP closest = limit + normal * polygon.Proxy.GetVertex(side) - FPMath::Min(normal * way, 0);
        if (std::all_of(corners, corners + other.Proxy.Count,
                        [&](FPVector2 corner) { return normal * corner > closest; }))
            return true;
    }
    return false;
}

/// Tells how far two moving shapes are apart along an axis that was the best one at a certain time.
class SeparationFunction
{
public:
    SeparationFunction(const SimplexCache& cache, const MovingShape& a, const MovingShape& b, FP time) : mA(a), mB(b)
    {
        const Transform transformA = a.At(time);
        const Transform transformB = b.At(time);
        const FPVector2 cornerA = a.Proxy.GetVertex(cache.IndexA[0]);
        const FPVector2 cornerB = b.Proxy.GetVertex(cache.IndexB[0]);
        if (cache.Count == 1)
        {
            mType = Type::Points;
            mAxis = Direction(transformB.ToWorld(cornerB) - transformA.ToWorld(cornerA));
            return;
        }

        // Two corners of one shape make a face; the axis is its normal on the other shape's side.
        const bool isFaceB = cache.IndexA[0] == cache.IndexA[1];
        mType = isFaceB ? Type::FaceB : Type::FaceA;
        const FPVector2 start = isFaceB ? cornerB : cornerA;
        const FPVector2 end = isFaceB ? b.Proxy.GetVertex(cache.IndexB[1]) : a.Proxy.GetVertex(cache.IndexA[1]);
        const Transform& face = isFaceB ? transformB : transformA;
        const FPVector2 other = isFaceB ? transformA.ToWorld(cornerA) : transformB.ToWorld(cornerB);
        mLocalPoint = FP::Half * (start + end);
        mAxis = Direction(ClockwiseNormal(end - start));
        if ((other - face.ToWorld(mLocalPoint)) * face.Rotation.Turn(mAxis) < 0)
            mAxis = -mAxis;
    }

    /// Remembers the corners that are nearest along the axis.
    FP FindMinSeparation(FP time)
    {
        const Transform transformA = mA.At(time);
        const Transform transformB = mB.At(time);
        const FPVector2 axis = WorldAxis(transformA, transformB);
        if (mType != Type::FaceA)
            mIndexA = mA.Proxy.GetSupport(transformA.Rotation.TurnBack(mType == Type::FaceB ? -axis : axis));
        if (mType != Type::FaceB)
            mIndexB = mB.Proxy.GetSupport(transformB.Rotation.TurnBack(-axis));
        return Separation(transformA, transformB, axis);
    }

    /// Of the corners found last.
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
        return (mType == Type::FaceA ? transformA : transformB).Rotation.Turn(mAxis);
    }

    FP Separation(const Transform& transformA, const Transform& transformB, FPVector2 axis) const
    {
        const FPVector2 pointA = transformA.ToWorld(mType == Type::FaceA ? mLocalPoint : mA.Proxy.GetVertex(mIndexA));
        const FPVector2 pointB = transformB.ToWorld(mType == Type::FaceB ? mLocalPoint : mB.Proxy.GetVertex(mIndexB));
        return (mType == Type::FaceB ? pointA - pointB : pointB - pointA) * axis;
    }

    const MovingShape& mA;
    const MovingShape& mB;
    Type mType;
    FPVector2 mAxis;       ///< in the world, or in the frame of the shape with the face
    FPVector2 mLocalPoint; ///< the middle of the face
    int mIndexA = 0, mIndexB = 0;
};

/// The time between two others at which the separation reaches the target; the later one when the search fails.
FP FindRoot(const SeparationFunction& separation, FP early, FP late, FP separationEarly, FP separationLate, FP target,
            FP tolerance, int& iterations)
{
    const FP latest = late;
    for (iterations = 0; iterations < MaxRootIterations;)
    {
        // Halving always gets there; every other time a straight line gets there sooner.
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

    // Mostly a body slides along another one, or passes by.
    if (HasPartingSide(a, b, target + tolerance))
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
                DistanceAlgorithm::Distance(cache, {a.Proxy, b.Proxy, a.At(early), b.At(early)}, gjkProfile).Distance;
            if (distance <= 0)
                return {State::Overlapped, 0};
            if (distance < target + tolerance)
                return {State::Touching, early};

            // Along the axis that parts the shapes now, pull the end of the time in until nothing has passed the
            // target.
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

/*
 * Answers where a station's box lies, where a chef can stand beside it and which way it faces.
 * Sides turns position and transform size into the middles of four sides on the floor and asks
 * LatticeManager who stands next to each. SideOrder fixes the order in which sides are tried, and
 * so the result when several would do. Box queries go through mLife.box and give zero or false
 * without one.
 */
#include "battle/kitchen/Station.h"

#include "battle/ai/navigation/PolyPathFindingManager.h"
#include "battle/map/Direction.h"
#include "battle/map/LatticeManager.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/bodies/PhysicsHelper.h"
#include "battle/map/movers/MoveComponentManager.h"
#include "core/Debugger.h"
#include "fixedpoint/FpVectorExt.h"

#include <algorithm>
#include <array>

namespace brigade
{

namespace
{

/// The sides of a station's box in the world, seen from above.
class Sides
{
public:
    // Centre and half size are read once, so a Sides describes the station as it was at
    // construction and must be rebuilt after a move.
    explicit Sides(const Station& station)
        : mStation(station), mCenter(station.Position()), mHalf(station.TransformSize() * FP::Half)
    {
    }

    /// The middle of a side on the floor, moved outwards by a margin.
    FPVector Middle(Direction side, FP margin = 0) const
    {
        // With centre X 4, half size 0.5 and margin 0.3, NegX gives X 3.2 and PosX gives 4.8. The
        // height is 0 in each case, and PosZ is the default.
        switch (side)
        {
        case Direction::NegX:
            return {mCenter.X - mHalf.X - margin, 0, mCenter.Z};
        case Direction::PosX:
            return {mCenter.X + mHalf.X + margin, 0, mCenter.Z};
        case Direction::NegZ:
            return {mCenter.X, 0, mCenter.Z - mHalf.Z - margin};
        default:
            return {mCenter.X, 0, mCenter.Z + mHalf.Z + margin};
        }
    }

    /// Whether the point lies on the line through that side.
    bool Touches(Direction side, FPVector point) const
    {
        // Only the distance across the side counts, not the position along it, so a point at a
        // corner touches two sides.
        const FPVector away = point - Middle(side);
        return FP::Abs(IsAlongZ(side) ? away.X : away.Z) < FP::EN2;
    }

    Station* Neighbour(Direction side) const
    {
        return LatticeManager::Instance()->GetNextStation(mStation, side, false);
    }

    static bool IsAlongZ(Direction side) { return side == Direction::NegX || side == Direction::PosX; }

private:
    const Station& mStation;
    FPVector mCenter;
    FPVector mHalf;
};

/// A side, and those to try in its place when it is blocked.
struct SideFallbacks
{
    Direction side;
    std::array<Direction, 3> others;
};

// The order matters: a corner point is matched to the X side first. The fallbacks begin with the
// two adjoining sides and end with the opposite one.
constexpr SideFallbacks SideOrder[] = {
    {Direction::NegX, {Direction::PosZ, Direction::NegZ, Direction::PosX}},
    {Direction::PosX, {Direction::PosZ, Direction::NegZ, Direction::NegX}},
    {Direction::NegZ, {Direction::NegX, Direction::PosX, Direction::PosZ}},
    {Direction::PosZ, {Direction::NegX, Direction::PosX, Direction::NegZ}},
};

// Calls the predicate only with a real neighbour; a side without one is free. The points come in
// SideOrder, four at most, and the list is empty when each side is blocked.
template <class Predicate>
void FindStandingPlaces(const Station& station, std::vector<FPVector>& points, const Predicate& blocks)
{
    constexpr FP StandingDistance = FP::EN1 * 3;

    points.clear();
    const Sides sides(station);
    for (const SideFallbacks& entry : SideOrder)
    {
        const Station* const neighbour = sides.Neighbour(entry.side);
        if (!neighbour || !blocks(neighbour))
            points.push_back(sides.Middle(entry.side, StandingDistance));
    }
}

} // namespace

FPVector Station::Size() const
{
    return mLife.box ? mLife.box->Size() : FPVector::Zero;
}

FPVector Station::TransformSize() const
{
    return mLife.box ? mLife.box->TransSize() : FPVector::Zero;
}

void Station::SetTransformSize(FPVector size)
{
    if (mLife.box)
        mLife.box->SetTransSize(size);
}

physics::AABB Station::BoundingBox() const
{
    return mLife.box ? mLife.box->BoundingBox() : physics::AABB::Zero;
}

// A station that can move has its attach point worked out from its present position and angle; for
// others the stored world position is used.
FPVector Station::AttachPointPos() const
{
    return EnableMoved() ? PhysicsHelper::TransformPoint(Position(), Angle(), mLife.attachPoint) : mLife.attachPointPos;
}

bool Station::ContainsPoint(FPVector point) const
{
    return mLife.box && mLife.box->ContainsPoint(point);
}

FPVector Station::ClosestPointOnBounds(FPVector origin) const
{
    return PhysicsHelper::ClosestPointOnBounds(origin, Position(), TransformSize(), Angle(), false);
}

FPVector Station::ClosestPointOnBoundsMiddle(FPVector origin) const
{
    const FPVector center = Position();
    FPVector point = PhysicsHelper::ClosestPointOnBounds(origin, center, TransformSize(), Angle(), true);
    point.Y = 0;

    // First choice is a free side that the closest point touches. The point slides to the middle
    // of that side: with centre (4, 4), a point (3.5, 4.3) on NegX becomes (3.5, 4).
    const Sides sides(*this);
    for (const auto& [side, others] : SideOrder)
    {
        if (sides.Touches(side, point) && !sides.Neighbour(side))
            return Sides::IsAlongZ(side) ? FPVector(point.X, 0, center.Z) : FPVector(center.X, 0, point.Z);
    }

    // A free side that cannot be reached still becomes the point, and so decides which fallbacks come next.
    for (const auto& [side, others] : SideOrder)
    {
        if (!sides.Touches(side, point))
            continue;
        // Reached only when the touched side has a neighbour. A fallback must be free and share a
        // navigation polygon with the origin. The enum needs its namespace here, because inside
        // Station the plain name finds the Direction() method.
        for (const brigade::Direction other : others)
        {
            if (sides.Neighbour(other))
                continue;
            point = sides.Middle(other);
            if (PolyPathFindingManager::Instance()->InTheSamePoly(origin, point))
                return point;
        }
    }
    // Either the last free side that was tried, though it did not share the origin's polygon, or
    // the first closest point when no fallback was free.
    return point;
}

void Station::AllClosestPointOnBoundsMiddle(std::vector<FPVector>& points) const
{
    FindStandingPlaces(*this, points, [](const Station*) { return true; });
}

void Station::AllClosestPointIgnoreMovingTables(std::vector<FPVector>& points) const
{
    // Neighbours found among the moving stations do not block a side, as they may ride away;
    // others still do.
    const std::span<Station* const> riders = MoveComponentManager::Instance()->AllMoveStation();
    FindStandingPlaces(*this, points,
                       [&](const Station* neighbour) { return std::ranges::find(riders, neighbour) == riders.end(); });
}

FPVector Station::GetDirVec(brigade::Direction worldDir) const
{
    const FPVector facing = const_cast<Station*>(this)->Direction();
    // The argument is read relative to the station's facing: PosZ is the facing itself, and the X
    // directions are its two perpendiculars.
    switch (worldDir)
    {
    case brigade::Direction::PosZ:
        return facing;
    case brigade::Direction::NegZ:
        return -facing;
    case brigade::Direction::PosX:
        return FpVectorExt::Vertical(facing, true);
    case brigade::Direction::NegX:
        return FpVectorExt::Vertical(facing, false);
    default:
        Debugger::LogError("[GetDirVec] {dir} Not support!!!");
        return FPVector::One;
    }
}

Station* Station::StationInFront() const
{
    return LatticeManager::Instance()->GetNextStation(*this, brigade::Direction::PosZ, true);
}

} // namespace brigade

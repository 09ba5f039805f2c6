/*
 * Reports a death when a round body is squeezed between things that move differently. Each lasting
 * contact with a station or an item wall leaves its latest point under the guid of that object.
 * Once one of the objects is a death trigger, the points are tested in pairs: the two need
 * different carriers, and the line between them must cut the circle with the centre between its
 * ends.
 */
#include "battle/map/bodies/PhysicsCroushedData.h"

#include "battle/entities/MoveableManager.h"
#include "battle/kitchen/Station.h"
#include "battle/map/bodies/PhysicsComponent.h"
#include "battle/stages/items/FixedItems.h"

#include <algorithm>
#include <tuple>

#include "PB_MapStationData.pb.h"

namespace brigade
{
namespace
{

// Null for an object without a carrier as well as for a missing one, so two things that stand
// still count as carried alike and squeeze nothing.
const MoveComponent* CarrierOf(int guid)
{
    const AbstractMoveable* const object = MoveableManager::Instance()->GetMoveable(guid);
    const PhysicsComponent* const body = object ? object->GetPhysicsComponent() : nullptr;
    return body ? body->ParentMoveComponent() : nullptr;
}

} // namespace

bool PhysicsCroushedData::SegOnCircle(FPVector point1, FPVector point2, FPVector center, FP radius)
{
    // The line through both points is b * x + a * z + c = 0.
    FP b = point1.Z - point2.Z;
    FP a = point2.X - point1.X;
    FP c = point1.X * point2.Z - point1.Z * point2.X;
    // Lines along an axis get unit factors, which spares them rounding. Two equal points also land
    // here and fail in liesAhead, where their direction is zero.
    if (point1.X == point2.X)
        std::tie(b, a, c) = std::tuple(1, 0, -point1.X);
    else if (point1.Z == point2.Z)
        std::tie(b, a, c) = std::tuple(0, 1, -point1.Z);

    // Not yet divided by the line's length, so squares are compared and no root is needed. Points
    // (0, 0) and (4, 3) with centre (2, 1) give -2; for radius 0.5, 4 is less than 25 * 0.25 =
    // 6.25, so the line cuts the circle.
    const FP distance = b * center.X + a * center.Z + c;
    if (distance * distance >= (b * b + a * a) * radius * radius)
        return false;

    const auto liesAhead = [&](FPVector from, FPVector to) { return (center - from).ToXZ() * (to - from).ToXZ() > 0; };
    return liesAhead(point1, point2) && liesAhead(point2, point1);
}

void PhysicsCroushedData::OnCollisionStay(int guid, FPVector position, FPVector normal)
{
    // A contact without points is not one at the origin.
    if (normal == FPVector::Zero)
        return;
    const AbstractMoveable* const other = MoveableManager::Instance()->GetMoveable(guid);
    if (!As<Station>(other) && !As<ItemWall>(other))
        return;
    if ((PhysicsComp()->Position() - position).ToXZ().LengthSquared() > mRadius * mRadius)
        return;

    mContactPoints[guid] = position;
    if (!TouchesDeathTrigger() || !IsSqueezed())
        return;
    // Emptied first, so that these points cannot report a second death. Nothing here is touched
    // after OnDeath, whose callback may destroy the body.
    mContactPoints.clear();
    PhysicsComp()->OnDeath(DeathTriggerType::Sky);
}

bool PhysicsCroushedData::TouchesDeathTrigger() const
{
    return std::ranges::any_of(mContactPoints,
                               [](const auto& contact)
                               {
                                   const Station* station = MoveableManager::Instance()->Get<Station>(contact.first);
                                   return station && station->PbMapStation() && station->PbMapStation()->deathtrigger();
                               });
}

bool PhysicsCroushedData::IsSqueezed() const
{
    // Both orders of a pair, since they round differently.
    for (const auto& [guidA, pointA] : mContactPoints)
        for (const auto& [guidB, pointB] : mContactPoints)
            if (CarrierOf(guidA) != CarrierOf(guidB) && SegOnCircle(pointA, pointB, PhysicsComp()->Position(), mRadius))
                return true;
    return false;
}

} // namespace brigade

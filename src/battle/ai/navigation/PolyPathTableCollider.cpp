/*
 * Works out the rectangle that a station covers on the floor. The constructor takes offset and
 * size from the map record and stores a first rectangle, which serves whenever the object cannot
 * be found; otherwise Rectangle() derives a new one from the object's position at each call.
 */
#include "battle/ai/navigation/PolyPathTableCollider.h"

#include "battle/ai/navigation/PolyPathMath.h"
#include "battle/engine/SimulationScope.h"
#include "battle/entities/MoveableManager.h"
#include "battle/map/bodies/PhysicsBoxComponent.h"
#include "battle/map/bodies/PhysicsHelper.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

std::array<FPVector2, 4> PathRectangle::Corners() const
{
    const FPVector2 half(size.X / 2, size.Y / 2);
    const FPVector2 min = center - half;
    const FPVector2 max = center + half;
    // The corners run around the outline, so neighbours form its edges. Center (5, 3) with size
    // (4, 2) gives (3, 2), (7, 2), (7, 4), (3, 4).
    return {min, {max.X, min.Y}, max, {min.X, max.Y}};
}

bool PathRectangle::Contains(FPVector2 point) const
{
    return PolyPathMath::CheckInsidePolygon(Corners(), point);
}

PolyPathTableCollider::PolyPathTableCollider(const PB_MapPathDataList& record, int guid)
    : mGuid(guid), mOffset(MapRecords::FromTenths(record.offsetx()), MapRecords::FromTenths(record.offsetz()))
{
    mAtStart.size = {MapRecords::FromTenths(record.polyx()), MapRecords::FromTenths(record.polyy())};
    // The size has to be set first, because Rectangle() returns it for an object without a box.
    mAtStart = Rectangle();
}

PathRectangle PolyPathTableCollider::Rectangle() const
{
    const AbstractMoveable* const object = MoveableManager::Instance()->GetMoveable(mGuid);
    if (!object)
        return mAtStart;

    const FPVector2 center = object->Position().ToXZ() + mOffset;
    PhysicsBoxComponent* const box = object->GetPhysicsComponent() ? object->GetPhysicsComponent()->AsBox() : nullptr;
    if (!box)
        return {center, mAtStart.size};

    // A box that has turned relies on this to renew its extents, which the step reads; an onlooker must not.
    if (SimulationScope::IsActive())
        box->ResetTransSize();
    const FPVector size = PhysicsHelper::TransformSize(box->Size(), FP::Round(box->Angle()));
    // Only a box's sides are rounded to whole numbers; the record's size is used as it stands.
    return {center, {FP::Round(size.X), FP::Round(size.Z)}};
}

} // namespace brigade

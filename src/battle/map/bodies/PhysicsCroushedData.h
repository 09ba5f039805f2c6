#pragma once

#include "battle/map/bodies/PhysicsData.h"
#include "core/OrderedMap.h"

namespace brigade
{

/// Reports the death of a body that is squeezed between two stations or walls which do not ride the same mover, while a
/// station that crushes touches it.
class PhysicsCroushedData final : public PhysicsData
{
public:
    /// Only contact points this close to the body's centre count.
    explicit PhysicsCroushedData(FP radius) : PhysicsData(PhysicsDataID::Crouch), mRadius(radius) {}

    FP CrushedDeathRadius() const { return mRadius; }
    /// Whether the segment passes closer than the radius, with the centre strictly between its ends. Ignores heights.
    static bool SegOnCircle(FPVector point1, FPVector point2, FPVector center, FP radius);

    void OnCollisionStay(int guid, FPVector position, FPVector normal) override;
    void OnCollisionExit(int guid) override { mContactPoints.Remove(guid); }
    void Clear() override { mContactPoints.clear(); }

private:
    bool TouchesDeathTrigger() const;
    bool IsSqueezed() const;

    FP mRadius;
    OrderedMap<int, FPVector> mContactPoints; ///< the last one within the radius, by guid
};

} // namespace brigade

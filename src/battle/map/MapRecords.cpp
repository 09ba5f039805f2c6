/*
 * Turns protobuf placements and boxes into fixed-point vectors by putting each number through the
 * same division by ten, so that 15 becomes 1.5.
 */
#include "battle/map/MapRecords.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

FPVector MapRecords::FromTenths(const PB_MapDataVec3& tenths)
{
    return {FromTenths(tenths.x()), FromTenths(tenths.y()), FromTenths(tenths.z())};
}

FPVector MapRecords::Position(const PB_MapPositionInfo& placement)
{
    return FromTenths(placement.position());
}

FPVector MapRecords::Euler(const PB_MapPositionInfo& placement)
{
    return FromTenths(placement.rotation());
}

FP MapRecords::Angle(const PB_MapPositionInfo& placement)
{
    return FromTenths(placement.rotation().y());
}

FPVector MapRecords::Size(const PB_MapDTMInfo& box)
{
    return FromTenths(box.dtmsize());
}

FPTrans3 MapRecords::LocalToWorld(FPVector position, FPVector euler)
{
    // The right-hand factor acts on a point first. Swapped, the turn would also swing the position
    // about the world's origin.
    return FPTrans3::MakeTranslation(position) * FPTrans3::MakeRotation(euler);
}

} // namespace brigade

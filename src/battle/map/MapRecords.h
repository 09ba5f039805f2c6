#pragma once

#include "fixedpoint/FPTrans3.h"

namespace PB_MapStationData
{
class PB_MapBezierInfo;
class PB_MapDataVec3;
class PB_MapDTMInfo;
class PB_MapEventDataList;
class PB_MapItem;
class PB_MapMoveDataList;
class PB_MapNpc;
class PB_MapPathDataList;
class PB_MapPlayer;
class PB_MapPositionInfo;
class PB_MapStation;
class PB_MapStations;
class PB_MapTrain;
} // namespace PB_MapStationData

namespace brigade
{

using PB_MapStationData::PB_MapBezierInfo;
using PB_MapStationData::PB_MapDataVec3;
using PB_MapStationData::PB_MapDTMInfo;
using PB_MapStationData::PB_MapEventDataList;
using PB_MapStationData::PB_MapItem;
using PB_MapStationData::PB_MapMoveDataList;
using PB_MapStationData::PB_MapNpc;
using PB_MapStationData::PB_MapPathDataList;
using PB_MapStationData::PB_MapPlayer;
using PB_MapStationData::PB_MapPositionInfo;
using PB_MapStationData::PB_MapStation;
using PB_MapStationData::PB_MapStations;
using PB_MapStationData::PB_MapTrain;

/// Reads the records of a map file, which count in tenths of a unit and tenths of a degree. Absent records read as
/// zero.
class MapRecords
{
public:
    /// Units or degrees.
    static constexpr FP FromTenths(int tenths) { return FP(tenths) / 10; }
    static FPVector FromTenths(const PB_MapDataVec3& tenths);

    static FPVector Position(const PB_MapPositionInfo& placement);
    /// All three angles, in degrees.
    static FPVector Euler(const PB_MapPositionInfo& placement);
    /// The angle about the vertical axis, in degrees.
    static FP Angle(const PB_MapPositionInfo& placement);
    /// The full extents of a box.
    static FPVector Size(const PB_MapDTMInfo& box);

    /// From a local frame to the world: turns by the Euler angles, then moves.
    static FPTrans3 LocalToWorld(FPVector position, FPVector euler);
};

} // namespace brigade

#pragma once

#include "plans/Cell.h"

#include "PB_MapStationData.pb.h"

namespace brigade
{

/// Map files count in tenths of a unit.
inline constexpr int TenthsPerCell = 10;

inline void SetTenths(PB_MapStationData::PB_MapDataVec3& vector, int x, int y, int z)
{
    vector.set_x(x);
    vector.set_y(y);
    vector.set_z(z);
}

inline void SetCentre(PB_MapStationData::PB_MapDataVec3& vector, const CellRect& rect)
{
    SetTenths(vector, (rect.min.x + rect.max.x) * TenthsPerCell / 2, 0, (rect.min.z + rect.max.z) * TenthsPerCell / 2);
}

/// Sets a vector to the lower left corner of a cell.
inline void SetCorner(PB_MapStationData::PB_MapDataVec3& vector, Cell cell)
{
    SetTenths(vector, cell.x * TenthsPerCell - TenthsPerCell / 2, 0, cell.z * TenthsPerCell - TenthsPerCell / 2);
}

/// Appends the outline of connected cells to a polygon.
inline void AddOutline(google::protobuf::RepeatedPtrField<PB_MapStationData::PB_MapDataVec3>& polygon,
                       const CellSet& cells)
{
    for (const Cell corner : OutlineOf(cells))
        SetCorner(*polygon.Add(), corner);
}

inline void AddOutline(google::protobuf::RepeatedPtrField<PB_MapStationData::PB_MapDataVec3>& polygon,
                       const CellRect& rect)
{
    const auto cells = rect.Cells();
    AddOutline(polygon, CellSet(cells.begin(), cells.end()));
}

} // namespace brigade
